using System.Diagnostics;
using System.Numerics;
using Raylib_cs;

namespace Engine;

// When the next frame comes: often while something happens, seldom while nobody looks.
partial class Window
{
    /// <summary>Frames a second of a window that is put away: enough for whoever calls it back, and for what waits for an answer.</summary>
    const int AwayRate = 10;

    /// <summary>Frames a second where no hand has moved for a while, and only little of the picture.</summary>
    const int CalmRate = 30;

    /// <summary>Plays until the window is closed, or for a number of frames.</summary>
    public void Run(int frames = int.MaxValue)
    {
        while (frames-- > 0 && !_isClosing && !Host.Current.wantsToQuit)
        {
            _device?.Read();
            WatchHand();
            WaitUntil(_last + 1.0 / frameRate);
            var now = Now;
            Host.Current.Step((float)Math.Min(now - _last, 0.1), (float)(now - _last));
            _last = now;
        }
    }

    int frameRate
        => _device is { isPaused: true } ? AwayRate
            : isResting && Now - _movedAt > Rest ? Math.Min(CalmRate, Host.Current.frameRate) : Host.Current.frameRate;

    /// <summary>When the last frame began, also that of an earlier run: however long a frame takes, the game keeps the true time.</summary>
    double _last = Now;

    static double Now => Stopwatch.GetTimestamp() / (double)Stopwatch.Frequency;

    /// <summary>The window library forgets with each look at the events that somebody wants to close the window.</summary>
    bool _isClosing;

    void PollEvents()
    {
        WindowEvents.Poll();
        _isClosing |= Raylib.WindowShouldClose();
    }

    const double Rest = 2;                                  // seconds

    Vector2 _hand;
    double _restsSince, _movedAt;
    bool isResting => Now - _restsSince > Rest;

    void WatchHand()
    {
        if (_device is not { mouse: var hand } || hand == _hand && Host.Current.fingers.touches.Count == 0) return;
        (_hand, _restsSince) = (hand, Now);
    }

    /// <summary>Looks at the mouse and the keys meanwhile: a tap on a touchpad is shorter than a frame.</summary>
    void WaitUntil(double due)
    {
        for (var left = due - Now; left > 0.0005; left = due - Now)
        {
            if (!WindowEvents.Await(Math.Max(1, (int)(left * 1000)), isResting)) continue;
            PollEvents();
            _device?.Read();
        }
    }
}
