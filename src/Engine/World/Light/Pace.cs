using SkiaSharp;

namespace Engine;

/// <summary>
/// Learns how many pixels of the world a graphics card draws in time. It only ever takes some away: a world that is sharp now and soft
/// then would be worse than either.
/// </summary>
sealed class Pace
{
    /// <summary>One in which all of the world was drawn. Times are in seconds.</summary>
    /// <param name="Pixels">Of the world; the window has others.</param>
    /// <param name="Card">How long the card was busy with it.</param>
    /// <param name="Told">How long it took to tell the card what to draw: meanwhile it may have waited for more.</param>
    /// <param name="Passed">How long frames take by now.</param>
    public readonly record struct Frame(int Number, float Pixels, float Window, double Card, double Told, double Passed);

    /// <summary>In frames: a card that has rested is slow at first, and another program may need it for a moment.</summary>
    const int Start = 20, Many = 100;

    /// <summary>Coarser than this, nobody would want it, however late it comes.</summary>
    const float Least = 0.5f;

    readonly List<Frame> _frames = [];
    int _last, _inARow;
    float _most = float.PositiveInfinity;

    /// <param name="inTime">Seconds that a frame may take.</param>
    public void Note(Frame frame, double inTime)
    {
        const double Late = 1.05, Aim = 0.8;                // of that time
        const double Busy = 0.65, Broken = 2;               // of a late frame: what else holds it up would do so with fewer pixels, too
        const double Alone = 0.75;                          // of the time that the card was busy
        _inARow = frame.Number == _last + 1 ? _inARow + 1 : 0;
        _last = frame.Number;
        if (_inARow < Start) return;
        if (_frames.Count > 0 && _frames[0].Pixels != frame.Pixels) _frames.Clear();
        _frames.Add(frame);
        if (_frames.Count < Many) return;
        double Mostly(Func<Frame, double> time) => _frames.Select(time).Order().ElementAt(Many / 5);         // four fifths took longer
        var (card, told, passed) = (Mostly(static one => one.Card), Mostly(static one => one.Told), Mostly(static one => one.Passed));
        _frames.Clear();
        if (passed < inTime * Late || card < passed * Busy || card > passed * Broken || told > card * Alone) return;
        var share = Aim * inTime / passed;
        // The canvas takes as long as before, so the world must make up for it.
        _most = MathF.Min(_most, MathF.Max(frame.Pixels * (float)(share * share), frame.Window * Least * Least));
    }

    /// <summary>How many pixels the world gets for each one of the window, in each direction.</summary>
    /// <param name="share">As many as it would like.</param>
    public float Fit(float share, SKSizeI window)
    {
        const float Nearly = 0.9f;                          // a little less would look worse, and save next to nothing
        var most = MathF.Sqrt(_most / window.Width / window.Height);
        return most >= share * Nearly ? share : MathF.Max(most, MathF.Min(share, Least));
    }
}
