using System.Numerics;

namespace Engine;

/// <summary>
/// Where something is drawn. Nobody sees a step that is far shorter than a pixel: those who breathe or drift make several
/// at once, all in the same frame, and until then the picture stays as it is.
/// </summary>
struct Stance
{
    const int Together = 6;                                 // frames
    const float Unseen = 0.4f, Noise = 0.1f;                // pixels; what only trembles with rounding errors stands still

    Matrix4x4 _place;

    /// <summary>The frame in which it last moved.</summary>
    public int movedIn { get; private set; }

    /// <param name="place">Seen from the ground, which may move under everything.</param>
    /// <param name="reach">How far it goes from its origin.</param>
    /// <param name="pixel">How large one is there, in metres; 0 where every step counts.</param>
    public Matrix4x4 Take(Matrix4x4 place, float reach, float pixel)
    {
        if (place == _place) return place;
        if (Apart(place, _place, reach) <= pixel * (Host.Current.frame % Together == 0 ? Noise : Unseen)) return _place;
        movedIn = Host.Current.frame;
        return _place = place;
    }

    /// <summary>No point of it is further from where it was.</summary>
    static float Apart(Matrix4x4 a, Matrix4x4 b, float reach)
    {
        var turn = a - b;
        float Way(Vector3 axis) => Vector3.TransformNormal(axis, turn).Length();
        return turn.Translation.Length() + reach * (Way(Vector3.UnitX) + Way(Vector3.UnitY) + Way(Vector3.UnitZ));
    }
}
