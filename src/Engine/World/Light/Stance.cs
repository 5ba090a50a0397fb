using System.Numerics;

namespace Engine;

/// <summary>
/// Where something is drawn. Nobody sees a step that is far shorter than a pixel: those who breathe or drift make several
/// at once, all in the same frame, and until then the picture stays as it is.
/// </summary>
struct Stance
{
    const int Together = 12;                                // frames
    const float Unseen = 0.75f, Least = 0.25f;               // pixels; who moves less, or only trembles with rounding errors, stands still

    /// <summary>
    /// Who has not moved for so many frames stands still: those who breathe take a step now and then. Who goes about may only
    /// pause, or be hidden by a page.
    /// </summary>
    const int StillAfter = 20, StillAfterWalks = 600;

    /// <summary>In so many frames everybody who breathes or drifts takes a step.</summary>
    public const int Breath = Together + 1;

    Matrix4x4 _place;
    bool _goesAbout;

    /// <summary>The frame in which it last moved.</summary>
    public int movedIn { get; private set; }
    public readonly bool isStill => Host.Current.frame - movedIn >= (_goesAbout ? StillAfterWalks : StillAfter);

    /// <param name="place">Seen from the ground, which may move under everything.</param>
    /// <param name="bounds">Of what stands there.</param>
    /// <param name="pixel">How large one is there, in metres; 0 where every step counts, and endless where none does.</param>
    /// <param name="isSeen">Else who is new stands still: they have not come from anywhere.</param>
    public Matrix4x4 Take(Matrix4x4 place, Bounds bounds, float pixel, bool isSeen = true)
    {
        if (place == _place) return place;
        var (isNew, least) = (_place == default, Host.Current.frame % Together == 0 ? Least : Unseen);
        if (!isNew && Farthest(place - _place, bounds) <= pixel * least) return _place;
        _goesAbout = !isNew;
        movedIn = Host.Current.frame - (isSeen || !isNew ? 0 : StillAfter);
        return _place = place;
    }

    /// <summary>It has another shape now, in the same place.</summary>
    public void Change() => movedIn = Host.Current.frame;

    /// <summary>How far the corner goes that goes farthest.</summary>
    static float Farthest(Matrix4x4 way, Bounds bounds)
    {
        var most = 0f;
        for (var k = 0; k < 8; k++) most = MathF.Max(most, Vector3.Transform(bounds.Corner(k), way).Length());
        return most;
    }
}
