using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A state of an <see cref="Animator"/>: how its parts move while it lasts.</summary>
[Record]
public sealed class Clip
{
    public string name = "";
    public float seconds = 1;
    /// <summary>Begins anew at its end; else its parts stay as they are then.</summary>
    public bool loop;
    /// <summary>Every other round runs backwards.</summary>
    public bool back;
    public float speed = 1;
    /// <summary>A number of the animator that its speed is multiplied with.</summary>
    public string speedBy = "";
    /// <summary>Seconds in which it takes over from the pose that was.</summary>
    public float blend;
    /// <summary>Of all tracks that have none of their own.</summary>
    public Ease ease = Ease.Linear;
    public List<Track> tracks = [];
    public List<ClipEvent> events = [];

    internal bool Is(string wanted) => name.Equals(wanted, StringComparison.OrdinalIgnoreCase);

    /// <summary>The place within the clip after so much time.</summary>
    internal float InClip(float time)
    {
        if (!loop) return MathF.Min(time, seconds);
        var round = MathF.Floor(time / seconds);
        var within = time - round * seconds;
        return back && round % 2 == 1 ? seconds - within : within;
    }

    /// <summary>Whether a moment of the clip has come since the last look, in any of its rounds.</summary>
    internal bool Passes(float before, float now, float at)
    {
        if (at <= 0 && before <= 0) return true;
        if (!loop) return at > before && at <= now;
        return MathF.Floor((now - at) / seconds) > MathF.Floor((before - at) / seconds);
    }
}

/// <summary>
/// The way of one part through a clip, or through a piece of it. Without a start it begins where the part is; what has a
/// start and no end goes back to rest, and a track without either takes the whole part there.
/// </summary>
[Record]
public sealed class Track
{
    /// <summary>None means the animator's own object.</summary>
    public SceneObject? target;
    /// <summary>When it begins, and how long it lasts; without a length to the end of the clip.</summary>
    public float at, seconds;
    public Ease? ease;
    public Vector3? from, to, rotFrom, rotTo, scaleFrom, scaleTo;
    public SKColor? tintFrom, tintTo;
    public float? shineFrom, shineTo, alphaFrom, alphaTo;
    /// <summary>Switches the part on or off when its time has come.</summary>
    public bool? active;
}

/// <summary>Calls something whenever the clip passes a time.</summary>
[Record]
public sealed class ClipEvent
{
    public float at;
    public Calls call = new();
}

/// <summary>A change from one state to another.</summary>
[Record]
public sealed class Way
{
    /// <summary>None means from any state.</summary>
    public string from = "";
    public string to = "";
    /// <summary>
    /// Conditions with commas between them: <c>Attack</c>, <c>!Move</c>, <c>SkillId = 2</c>, <c>MoveSpeed > 0.5</c>.
    /// Without any it goes on when the clip has ended.
    /// </summary>
    public string when = "";
    /// <summary>The way waits for the end of the clip, too.</summary>
    public bool atEnd;
    /// <summary>Seconds in which the new state takes over; else those of its clip.</summary>
    public float? blend;

    internal bool ListensTo(string trigger) => when.Split(',', StringSplitOptions.TrimEntries).Contains(trigger, StringComparer.OrdinalIgnoreCase);
}
