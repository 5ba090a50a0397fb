using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>
/// Where the sun arrives: the scene's depth as seen from there. What stands still is drawn once and kept; what moves is
/// drawn onto a copy of that whenever it has moved.
/// </summary>
sealed class SunShadows
{
    readonly List<DepthPlate.Sheet> _spare = [];
    readonly DepthPlate _still, _all;
    readonly WorldShader _depth = new("depth.vs", null);
    int _size, _usedIn;
    /// <summary>Those whose shadows are there, and the way from the ground to them.</summary>
    HashSet<long> _drawn = [];
    /// <summary>Those whose shadows are in the last whole picture, while the next one is drawn piece by piece.</summary>
    HashSet<long> _drawnLast = [];
    bool _showsLast;
    int _drawnTown;
    Matrix4x4 _drawnFrom;
    (long, Vector3?) _moved;
    bool _isDone;
    /// <summary>Of all that is drawn, seen from the ground. It stays while one goes a short way: then so do the shadows of what stands still.</summary>
    Vector3 _center;
    float _reach;
    /// <summary>What was asked for last, the last frame in which that was another reach than before, and the last in which it kept changing.</summary>
    (float Reach, int NewIn, int FlownIn) _wanted;

    public uint texture { get; private set; }
    /// <summary>From the world into the texture, 0 to 1.</summary>
    public Matrix4x4 matrix { get; private set; }
    /// <summary>The size of one point of the texture, in itself and in the world; 0 while there are no shadows.</summary>
    public float texel => _size > 0 ? 1f / _size : 0;
    public float texelInWorld { get; private set; }

    readonly bool _followsFlights, _isSlow = Easel.isPlain;

    /// <param name="followsFlights">For a window: an eye that flies sees other shadows in each frame. Then they may be coarser, and reach further ahead.</param>
    public SunShadows(bool followsFlights = false) => (_still, _all, _followsFlights) = (new(_spare), new(_spare), followsFlights);

    /// <summary>Draws what throws shadows within reach of a point. Ends on the window.</summary>
    /// <param name="ground">Whatever moves along with it counts as still.</param>
    /// <param name="size">How many points the texture has in each direction; 0 for no shadows.</param>
    /// <param name="figure">Stands in a <see cref="SunnySpot"/>.</param>
    /// <param name="eye">The way from the world to the picture.</param>
    /// <param name="isAhead">Nobody sees it yet, so that what stands still may take several calls.</param>
    /// <param name="mayWait">All of the picture is drawn anew now, and the last shadows will do for some frames.</param>
    /// <returns>Whether all shadows are there.</returns>
    public bool Draw(List<Sight.Seen> models, Vector3 toSun, Vector3 center, float reach, Vector3 ground, int size, Vector3? figure,
        Matrix4x4 eye, bool isAhead, bool mayWait)
    {
        const float Step = 0.25f, Most = 0.6f;              // of the reach; of that, for whoever trembles on a border would cross it each time
        const float Ahead = 1.3f, Above = 1.5f;             // times the reach; who rises sees more and more
        const float Share = 4, Border = 1.02f;              // milliseconds of a frame; of the reach, where nobody misses a shadow for so long
        Resize(size);
        _usedIn = Host.Current.frame;
        if (_size == 0) return true;
        var floor = Movers.GroundAt(center, ground.Y);
        center -= ground;
        if (!Covers(center, reach, _reach * (1 + Step * Most)))
        {
            _reach = !isFlying ? reach : reach * (_isRising ? Above : Ahead);
            _center = Vector3.Round(center / (_reach * Step)) * _reach * Step;
        }
        var isEnough = texture == _all.texture && WayTo(center, _shown.Center) + reach < _shown.Reach * Border;
        var lastInWorld = texelInWorld;
        reach = _reach * (1 + Step * Most);
        texelInWorld = reach * 2 / _size;
        var fromGround = Matrix4x4.CreateLookAtLeftHanded(_center + toSun * reach * 2, _center, Vector3.UnitY);
        fromGround.M41 = MathF.Round(fromGround.M41 / texelInWorld) * texelInWorld;     // moving by whole points keeps edges still
        fromGround.M42 = MathF.Round(fromGround.M42 / texelInWorld) * texelInWorld;
        var view = Matrix4x4.CreateTranslation(-ground) * fromGround;
        var projection = Raymath.MatrixOrtho(-reach, reach, -reach, reach, 0.1, reach * 4);
        var onScreen = Pass.OnScreen(view, projection);
        var onMap = Pass.OnScreen(fromGround, projection) * Matrix4x4.CreateScale(0.5f) * Matrix4x4.CreateTranslation(0.5f, 0.5f, 0.5f);
        matrix = Matrix4x4.CreateTranslation(-ground) * onMap;

        var (moving, isRight, hasMore) = Sort(models, view, reach, eye, toSun, floor, figure);
        var isBeside = fromGround != _drawnFrom && _isDone && _followsFlights && !mayWait && !isAhead;
        isRight &= fromGround == _drawnFrom;
        if (isRight && _isDone && _isTownOther && _followsFlights && _isSlow && !isAhead)
        {
            _otherSince ??= Host.Current.frame;
            (isRight, hasMore) = (!areLate, false);
        }
        else
        {
            isRight &= !_isTownOther || !_isDone || isAhead;
            _otherSince = null;
        }
        if (isRight && !hasMore && _isDone && (moving, figure) == _moved) return true;
        Pass.Enter();
        Rlgl.Viewport(0, 0, _size, _size);
        if (!isRight)
        {
            _still.Begin();
            Rlgl.ClearScreenBuffers();
            if (_isDone) (_drawn, _drawnLast) = (_drawnLast, _drawn);
            _drawn.Clear();
            (_drawnTown, _otherSince) = (0, null);
            _drawnFrom = fromGround;
        }
        var (wasDone, wasBegun) = (isRight && _isDone, isRight && !_isDone);
        var isSpread = _isSlow && mayWait && isEnough && !wasDone && !isAhead;
        _isDone = isRight && !hasMore || DrawStill(models, onScreen, reach, eye, toSun, floor, isAhead ? Budget : isSpread ? Share : float.PositiveInfinity);
        if (_isDone && (moving != 0 || figure is not null))
        {
            _all.BeginOver(_still);
            if (figure is { } place) SunnySpot.Free(place, matrix, _size);
            _depth.Begin(onScreen);
            foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
                if (model.Shadow == ShadowKind.Moving) Draw(model, reach);
        }
        Pass.Leave();
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        _showsLast = isSpread && !_isDone;
        if (_showsLast)
        {
            (matrix, texelInWorld) = (Matrix4x4.CreateTranslation(-ground) * _shown.OnMap, lastInWorld);
            return false;
        }
        if (!wasDone) _shown = (_center, reach, onMap);
        if (isSpread && wasBegun || isBeside) _madeIn = Host.Current.frame;
        (_moved, texture) = ((moving, figure), moving != 0 || figure is not null ? _all.texture : _still.texture);
        return _isDone;
    }

    /// <summary>
    /// What the last whole picture shows. Who flies sees it for some frames more, while the next one is drawn piece by piece: where
    /// the processor draws, all shadows of a town take as long as the rest of a frame.
    /// </summary>
    (Vector3 Center, float Reach, Matrix4x4 OnMap) _shown;
    int _madeIn = -1;

    /// <summary>
    /// Pieces of the town have been made anew. Where the processor draws, their old shadows will do for some frames: a flight down
    /// begins with that, and has enough to do.
    /// </summary>
    bool _isTownOther;
    int? _otherSince;

    /// <summary>Some of the town may stand in shadows that it threw in another form: a flat roof lies lower once one sees its inner sides.</summary>
    public bool areOld => _showsLast || _otherSince is not null;

    /// <summary>While they are old: whether that is so for this one.</summary>
    public bool IsNew(in Sight.Seen model) => model.IsTown && model.throwsShadow && !(_showsLast ? _drawnLast : _drawn).Contains(PrintOf(model));

    /// <summary>It is time: they will be right again when all of the picture is drawn anew.</summary>
    public bool areLate
    {
        get
        {
            const int Most = 10;                            // frames
            return Host.Current.frame - _otherSince is < 0 or >= Most;
        }
    }

    /// <summary>Parts of the picture may still show the last ones: after a flight, the next ones are finer.</summary>
    public bool areNew => _madeIn == Host.Current.frame - 1;

    bool isFlying => _followsFlights && Host.Current.frame - _wanted.FlownIn is >= 0 and < 3;
    bool _isRising;

    /// <summary>Whether what has been drawn will do for an eye.</summary>
    bool Covers(Vector3 center, float reach, float drawn)
    {
        const float Same = 0.07f, Coarse = 2;               // of the reach: whoever comes closer sees the same shadows for some frames
        const float Trembles = 0.002f, Soon = 1.2f;         // who rises needs the next ones before these end
        var frame = Host.Current.frame;
        if (MathF.Abs(reach - _wanted.Reach) > reach * Trembles)
            (_isRising, _wanted) = (reach > _wanted.Reach, (reach, frame, frame - _wanted.NewIn is 1 or 2 ? frame : _wanted.FlownIn));
        var far = WayTo(center, _center);
        return isFlying ? (far + reach) * (_isRising ? Soon : 1) < drawn && _reach < reach * Coarse
            : far + _reach < drawn && MathF.Abs(reach - _reach) < _reach * Same;
    }

    static float WayTo(Vector3 place, Vector3 from) => Vector3.Abs(place - from) is var way ? MathF.Max(way.X, MathF.Max(way.Y, way.Z)) : 0;

    /// <summary>A large town throws more shadows than fit into a frame.</summary>
    const float Budget = 10;                                // milliseconds

    /// <summary>Adds the shadows that may be seen now. True when all of them are there.</summary>
    bool DrawStill(List<Sight.Seen> models, Matrix4x4 onScreen, float reach, Matrix4x4 eye, Vector3 toSun, float ground, float budget)
    {
        var start = Stopwatch.GetTimestamp();
        _still.Begin();
        _depth.Begin(onScreen);
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
        {
            if (model.Shadow != ShadowKind.Still || _drawn.Contains(PrintOf(model)) || !IsSeen(model, eye, toSun, ground)) continue;
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > budget) return false;
            Draw(model, reach);
            _drawn.Add(PrintOf(model));
            if (model.IsTown) _drawnTown++;
        }
        return true;
    }

    /// <summary>Makes its textures ahead, one a call: a large one takes as long as a frame may. True once there is none left to make.</summary>
    /// <param name="hasMovers">Else one is enough.</param>
    public bool Prepare(int size, bool hasMovers = true)
    {
        if (size == _size) return !hasMovers || !_all.Fit(size);
        Resize(size);
        return size == 0;
    }

    /// <summary>Gives the textures back until the next time, once nobody has looked for some frames.</summary>
    public void Rest(int after)
    {
        if (Host.Current.frame - _usedIn <= after) return;
        Resize(0);
        foreach (var sheet in _spare) Rlgl.UnloadFramebuffer(sheet.FrameBuffer);           // the texture goes with it
        _spare.Clear();
    }

    void Resize(int size)
    {
        if (size == _size) return;
        (_size, _drawnFrom, _isDone) = (size, default, false);
        _still.Fit(size);
        _all.Fit(0);                                        // until something moves
    }

    static bool IsNear(in Sight.Seen model, Matrix4x4 view, float reach)
    {
        if (model.Radius < reach / 200) return false;       // an eyelid: few points of the map, and those of its face
        if (!model.IsThere || !model.throwsShadow) return false;
        var middle = Vector3.Transform(Vector3.Transform(model.Meshes.bounds.middle, model.Place), view);
        return MathF.Max(MathF.Abs(middle.X), MathF.Abs(middle.Y)) <= reach + model.Radius;
    }

    /// <summary>Finds out who throws which shadow. Those that move and that nobody sees are left out.</summary>
    /// <returns>
    /// A number that stands for all that moves, whether those that have been drawn are still there, and whether others are seen now.
    /// </returns>
    (long Moving, bool IsRight, bool HasMore) Sort(List<Sight.Seen> models, Matrix4x4 view, float reach, Matrix4x4 eye, Vector3 toSun, float ground, Vector3? figure)
    {
        const float Own = 2;                                // metres around the figure: it keeps its own shadow, however long it stands
        var (moving, there, town, hasMore) = (0L, 0, 0, false);
        foreach (ref var model in CollectionsMarshal.AsSpan(models))
        {
            model.Shadow = ShadowKind.None;
            if (!IsNear(model, view, reach)) continue;
            var print = PrintOf(model);
            if (model.IsStill && !IsAt(figure, model.Place.Translation, Own))
            {
                model.Shadow = ShadowKind.Still;
                if (_drawn.Contains(print))
                {
                    there++;
                    if (model.IsTown) town++;
                }
                else hasMore = hasMore || IsSeen(model, eye, toSun, ground);
            }
            else if (IsSeen(model, eye, toSun, ground))
            {
                model.Shadow = ShadowKind.Moving;
                moving += print;
            }
        }
        _isTownOther = town < _drawnTown;
        return (moving, there - town == _drawn.Count - _drawnTown, hasMore);
    }

    static long PrintOf(in Sight.Seen model) => (model.Which * 31L + (long)model.Meshes.look) * 2654435761L + model.MovedIn;

    static bool IsSeen(in Sight.Seen model, Matrix4x4 eye, Vector3 toSun, float ground)
        => Movers.IsShadowInSight(model.Meshes.bounds, model.Place, eye, toSun, ground);

    static bool IsAt(Vector3? figure, Vector3 place, float around) => figure is { } at && new Vector2(place.X - at.X, place.Z - at.Z).Length() < around;

    void Draw(in Sight.Seen model, float reach)
    {
        foreach (var loaded in model.Meshes.For(model.Radius / reach * 6).solid) _depth.Draw(loaded, model.Place);
    }
}

/// <summary>What kind of shadow something throws.</summary>
enum ShadowKind { None, Still, Moving }
