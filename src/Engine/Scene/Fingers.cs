using System.Numerics;

namespace Engine;

public enum TouchPhase { Began, Moved, Stationary, Ended, Cancelled }

/// <summary>One finger in this frame, in window pixels from the lower left. It is still there in the frame in which it lifts.</summary>
public readonly record struct Finger(int id, Vector2 position, Vector2 delta, TouchPhase phase)
{
    /// <summary>Made up by the mouse's wheel, to pinch the world: it presses nothing, neither there nor on the screens before it.</summary>
    public bool isOfWheel => id >= Fingers.FirstOfWheel;
}

/// <summary>
/// The fingers on the window. What happens between two frames is told one step a frame, so that no tap is too short
/// to be seen.
/// </summary>
public sealed class Fingers
{
    sealed class Track
    {
        public int id;
        public Vector2 position, wanted;
        public bool isNew = true, waits, lifts, cancelled, isGone;
    }

    internal const int FirstOfWheel = 10;

    /// <summary>In pixels: whoever moves farther in his last frame is seen to do so, and lifts in the next one.</summary>
    const float LastWay = 10;

    readonly List<Track> _tracks = [];
    readonly List<Finger> _now = [];

    public IReadOnlyList<Finger> touches => _now;

    public void Press(int id, Vector2 at)
    {
        if (Down(id) is not null) return;
        _tracks.Add(new() { id = id, position = at, wanted = at });
    }

    Track? Down(int id)
    {
        foreach (var track in _tracks)
            if (track.id == id && !track.lifts) return track;
        return null;
    }

    public void Move(int id, Vector2 to) { if (Down(id) is { } track) track.wanted = to; }

    public void Release(int id, bool cancelled = false)
    {
        if (Down(id) is { } track) (track.lifts, track.cancelled) = (true, cancelled);
    }

    public void CancelAll()
    {
        _tracks.RemoveAll(track => track.isNew && _tracks.Exists(other => other.id == track.id && other != track));
        foreach (var track in _tracks) (track.lifts, track.cancelled) = (true, true);
    }

    /// <summary>
    /// Turns what came since the last frame into this frame's touches. A finger that is down again already waits until it
    /// has lifted, and for one frame without it: by that everyone knows the one touch from the next.
    /// </summary>
    internal void Step()
    {
        _now.Clear();
        foreach (var track in _tracks)
        {
            var hasWaited = track.waits;
            track.waits = IsTold(track.id);
            if (!track.waits && !hasWaited) _now.Add(Follow(track));
        }
        _tracks.RemoveAll(static track => track.isGone);
    }

    bool IsTold(int id)
    {
        foreach (var finger in _now)
            if (finger.id == id) return true;
        return false;
    }

    static Finger Follow(Track track)
    {
        var delta = track.isNew ? default : track.wanted - track.position;
        track.position += delta;
        track.isGone = track.lifts && !track.isNew && (track.cancelled || delta.Length() < LastWay);
        var phase = track.isNew ? TouchPhase.Began
            : track.isGone ? track.cancelled ? TouchPhase.Cancelled : TouchPhase.Ended
            : delta == default ? TouchPhase.Stationary : TouchPhase.Moved;
        track.isNew = false;
        return new(track.id, track.position, delta, phase);
    }
}
