using System.Diagnostics;

namespace Engine;

/// <summary>Asks the graphics card how long it is busy with a frame. It answers some frames later, and nobody waits for it.</summary>
sealed unsafe class CardClock
{
    const int Busy = 0x88BF, Bits = 0x8864, IsThere = 0x8867, Answer = 0x8866;

    readonly delegate* unmanaged<int, uint, void> _begin = (delegate* unmanaged<int, uint, void>)GraphicsCard.Find("glBeginQuery");
    readonly delegate* unmanaged<int, void> _end = (delegate* unmanaged<int, void>)GraphicsCard.Find("glEndQuery");
    readonly delegate* unmanaged<uint, int, ulong*, void> _get = (delegate* unmanaged<uint, int, ulong*, void>)GraphicsCard.Find("glGetQueryObjectui64v");
    readonly uint[] _questions = new uint[8];
    readonly Pace.Frame[] _frames = new Pace.Frame[8];
    int _asked, _answered;
    bool _runs;
    long _start;

    CardClock()
    {
        fixed (uint* questions = _questions) ((delegate* unmanaged<int, uint*, void>)GraphicsCard.Find("glGenQueries"))(_questions.Length, questions);
    }

    /// <summary>None where the processor draws, or the driver does not know the time.</summary>
    public static CardClock? Make()
    {
        if (GraphicsCard.isMissing || GraphicsCard.Find("glGetQueryObjectui64v") == 0) return null;
        var bits = 0;
        ((delegate* unmanaged<int, int, int*, void>)GraphicsCard.Find("glGetQueryiv"))(Busy, Bits, &bits);
        return bits > 0 ? new() : null;
    }

    public void Begin()
    {
        _runs = _asked - _answered < _questions.Length;     // else the card is far behind
        if (_runs) _begin(Busy, _questions[_asked % _questions.Length]);
        _start = Stopwatch.GetTimestamp();
    }

    /// <param name="pixels">Of the world, if all of it was drawn anew.</param>
    /// <param name="window">Its own pixels.</param>
    public void End(float pixels, float window)
    {
        if (!_runs) return;
        _runs = false;
        _end(Busy);
        var host = Host.Current;
        _frames[_asked++ % _frames.Length] = new(host.frame, Scenes.active, pixels, window, 0, Stopwatch.GetElapsedTime(_start).TotalSeconds, host.trueDelta);
    }

    /// <summary>The next frame that the card is done with.</summary>
    public bool Read(out Pace.Frame frame)
    {
        frame = default;
        if (_answered == _asked) return false;
        var (place, found) = (_answered % _questions.Length, 0ul);
        _get(_questions[place], IsThere, &found);
        if (found == 0) return false;
        _get(_questions[place], Answer, &found);
        frame = _frames[place] with { Card = found * 1e-9 };
        _answered++;
        return true;
    }
}
