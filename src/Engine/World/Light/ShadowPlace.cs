using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>
/// Where on the ground the map of shadows lies. It stays while one goes a short way: then so do the shadows of what stands still.
/// </summary>
/// <param name="followsFlights">An eye that flies sees other shadows in each frame. Then they may be coarser, and reach further ahead.</param>
sealed class ShadowPlace(bool followsFlights)
{
    enum Flight { None, Down, Up }

    Vector3 _center;
    float _reach;
    Flight _flight;
    /// <summary>What was asked for last, the last frame in which that was another reach than before, and the last in which it kept changing.</summary>
    (float Reach, int NewIn, int FlownIn) _wanted;

    /// <summary>The map for an eye that sees so much of the ground.</summary>
    /// <param name="size">Its points, in each direction.</param>
    public SunView Find(Vector3 center, float reach, Vector3 toSun, int size)
    {
        const float Step = 0.25f, Around = 0.15f;           // of the reach; more than half a step, or whoever trembles on a border would cross it each time
        const float Same = 0.07f, Coarse = 2;               // of the reach: whoever comes closer sees the same shadows for some frames
        const float Ahead = 1.3f, Above = 1.5f;             // times the reach; who rises sees more and more
        const float Soon = 1.2f;                            // and needs the next ones before these end
        Watch(reach);
        float far = SunView.Way(center, _center), end = _reach * (1 + Around);
        var isEnough = _flight == Flight.None
            ? far + _reach < end && MathF.Abs(reach - _reach) < _reach * Same
            : (far + reach) * (_flight == Flight.Up ? Soon : 1) < end && _reach < reach * Coarse;
        if (!isEnough)
        {
            _reach = reach * _flight switch { Flight.Up => Above, Flight.Down => Ahead, _ => 1 };
            _center = Vector3.Round(center / (_reach * Step)) * _reach * Step;
        }
        return SunView.Of(_center, _reach * (1 + Around), toSun, size);
    }

    /// <summary>Who flies sees more or less of the ground in each frame.</summary>
    void Watch(float reach)
    {
        const float Trembles = 0.002f;                      // of the reach
        const int Halt = 3;                                 // frames
        var (frame, last) = (Host.Current.frame, _wanted);
        var isNew = MathF.Abs(reach - last.Reach) > reach * Trembles;
        if (isNew) _wanted = (reach, frame, frame - last.NewIn is 1 or 2 ? frame : last.FlownIn);
        if (!followsFlights || frame - _wanted.FlownIn is < 0 or >= Halt) _flight = Flight.None;
        else if (isNew) _flight = reach > last.Reach ? Flight.Up : Flight.Down;
    }
}

/// <summary>A square of the ground as the sun sees it.</summary>
/// <param name="Reach">From its center to its sides.</param>
/// <param name="FromGround">The way into the sun's own space.</param>
readonly record struct SunView(Vector3 Center, float Reach, Matrix4x4 FromGround)
{
    public static SunView Of(Vector3 center, float reach, Vector3 toSun, int size)
    {
        var point = reach * 2 / size;
        var way = Matrix4x4.CreateLookAtLeftHanded(center + toSun * reach * 2, center, Vector3.UnitY);
        way.M41 = MathF.Round(way.M41 / point) * point;     // moving by whole points keeps edges still
        way.M42 = MathF.Round(way.M42 / point) * point;
        return new(center, reach, way);
    }

    Matrix4x4 projection => Raymath.MatrixOrtho(-Reach, Reach, -Reach, Reach, 0.1, Reach * 4);

    public Matrix4x4 From(Vector3 ground) => Matrix4x4.CreateTranslation(-ground) * FromGround;

    /// <summary>From the world onto what is drawn, from -1 to 1.</summary>
    public Matrix4x4 OnScreen(Vector3 ground) => Pass.OnScreen(From(ground), projection);

    /// <summary>From the world into the texture, from 0 to 1.</summary>
    public Matrix4x4 OnMap(Vector3 ground) => Matrix4x4.CreateTranslation(-ground)
        * (Pass.OnScreen(FromGround, projection) * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f));

    /// <summary>It shows all that an eye sees, but for a narrow border: nobody misses a shadow there for some frames.</summary>
    public bool Holds(Vector3 center, float reach) => Way(center, Center) + reach < Reach * 1.02f;

    /// <summary>Along the axis on which it is longest.</summary>
    public static float Way(Vector3 place, Vector3 from) => Vector3.Abs(place - from) is var way ? MathF.Max(way.X, MathF.Max(way.Y, way.Z)) : 0;
}
