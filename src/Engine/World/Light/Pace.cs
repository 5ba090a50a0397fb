using SkiaSharp;

namespace Engine;

/// <summary>
/// Learns how many pixels of the world a graphics card draws in time, for each scene: a room is soon drawn, a town is not. It only ever
/// takes some away: a world that is sharp now and soft then would be worse than either.
/// </summary>
/// <param name="inTime">Seconds that a frame may take.</param>
sealed class Pace(Func<double> inTime)
{
    /// <summary>One in which all of the world was drawn. Times are in seconds.</summary>
    /// <param name="Pixels">Of the world; the window has others.</param>
    /// <param name="Card">How long the card was busy with it.</param>
    /// <param name="Told">How long it took to tell the card what to draw: meanwhile it may have waited for more.</param>
    /// <param name="Passed">How long frames take by now, with all that they wait for.</param>
    public readonly record struct Frame(int Number, string Scene, float Pixels, float Window, double Card, double Told, double Passed)
    {
        public bool IsLike(Frame other) => (Scene, Pixels, Window) == (other.Scene, other.Pixels, other.Window);
    }

    /// <summary>In frames: a card that has rested is slow at first, and another program may need it for a moment.</summary>
    const int Start = 20, Many = 100;

    /// <summary>A little less, in each direction, would look worse and save next to nothing.</summary>
    const float Nearly = 0.9f;

    /// <summary>Coarser than this, nobody would want it, however late it comes.</summary>
    const float Least = 0.5f;

    /// <summary>Whatever else a pixel of the window takes is so much of one of the world.</summary>
    const float Flat = 0.5f;

    readonly List<Frame> _frames = [];
    int _last, _inARow;
    /// <summary>Pixels that it draws in time, those of the window counted as above, and the size of the window that told so.</summary>
    readonly Dictionary<string, (float Pixels, float Window)> _most = [];

    public void Note(Frame frame)
    {
        _inARow = frame.Number == _last + 1 ? _inARow + 1 : 0;
        _last = frame.Number;
        if (_inARow < Start) return;
        if (_frames.Count > 0 && !_frames[0].IsLike(frame)) _frames.Clear();
        _frames.Add(frame);
        if (_frames.Count < Many) return;
        Judge(inTime());
        _frames.Clear();
    }

    /// <summary>The card alone decides: a frame that waits for the screen, or for the processor, would do so with fewer pixels, too.</summary>
    void Judge(double inTime)
    {
        const double Late = 1.05, Aim = 0.8;                // of that time: the card also brings the picture to the screen
        const double Broken = 2, Alone = 0.75;              // of a frame, for a clock; of the time that the card was busy
        double Of(Func<Frame, double> time, int share) => _frames.Select(time).Order().ElementAt(Many / share);
        double Mostly(Func<Frame, double> time) => Of(time, 5);             // four fifths took longer
        var (card, told, usual) = (Mostly(static one => one.Card), Mostly(static one => one.Told), Of(static one => one.Passed, 2));
        // A short frame often follows a long one. But a single one that takes a second means nothing.
        var passed = _frames.Average(one => Math.Min(one.Passed, usual * 2));
        if (passed < inTime * Late || card > passed * Broken || told > card * Alone || Math.Min(card, passed) < inTime * Aim) return;
        card = Math.Min(Of(static one => one.Card, 2), passed);
        var (_, scene, pixels, window, _, _, _) = _frames[0];
        var most = (pixels + window * Flat) * (float)(inTime * Aim / card);
        if (most - window * Flat < pixels * Nearly * Nearly) _most[scene] = (most, window);
    }

    /// <summary>How many pixels the world gets for each one of the window, in each direction.</summary>
    /// <param name="share">As many as it would like.</param>
    public float Fit(float share, SKSizeI window, string scene)
    {
        const float Other = 2;                              // times as large: what held up a small window tells nothing about such a one
        float size = (float)window.Width * window.Height;
        if (!_most.TryGetValue(scene, out var known) || size > known.Window * Other) return share;
        var most = MathF.Sqrt(MathF.Max(0, known.Pixels / size - Flat));
        return most >= share * Nearly ? share : MathF.Max(most, MathF.Min(share, Least));
    }
}
