using System.Numerics;

namespace Engine;

/// <summary>
/// Plays one sound at a time, flat or from its place in the world. Its clock is the game's: without a sound card it
/// starts and ends just the same, only silently.
/// </summary>
public sealed class AudioSource : Behaviour
{
    public Sound? clip;
    public float volume = 1, pitch = 1;
    public bool loop, mute;
    /// <summary>Starts whenever it is switched on, as loud as the player wants effects: nobody is there to tell it.</summary>
    public bool playAtOnce;
    /// <summary>0 is everywhere the same, 1 comes from the object's place.</summary>
    public float spatialBlend;
    /// <summary>Up to the first distance as loud as can be; from the second on it gets no quieter.</summary>
    public float minDistance = 1, maxDistance = 500;

    /// <summary>The player's setting, for sources that play at once.</summary>
    public static float effectsVolume = 1;

    enum State { Stopped, Waiting, Playing }

    State _state;
    bool _paused;
    float _delay, _time;
    Channel? _channel;

    /// <summary>It plays, or waits for its delay to pass. Paused, it does not.</summary>
    public bool isPlaying => _state != State.Stopped && !_paused;
    public bool isPaused => _paused;

    /// <summary>Seconds from the start of the clip.</summary>
    public float time
    {
        get => _time;
        set { _time = clip is null ? 0 : Math.Clamp(value, 0, clip.seconds); _channel?.Seek(_time); }
    }

    public void Play() => Play(0);

    public void Play(float delay)
    {
        Stop();
        if (clip is null || !isOn) return;
        (_state, _delay) = (State.Waiting, delay);
        if (delay <= 0) Begin();
    }

    public void Stop()
    {
        _channel?.Stop();
        (_channel, _state, _paused, _time) = (null, State.Stopped, false, 0);
    }

    public void Pause()
    {
        if (_state == State.Stopped || _paused) return;
        _paused = true;
        _channel?.Pause();
    }

    public void Resume()
    {
        if (!_paused) return;
        _paused = false;
        _channel?.Resume();
    }

    protected override void Enabled() { if (playAtOnce) Play(); }
    protected override void Disabled() => Stop();

    protected override void Frame()
    {
        if (!isPlaying) return;
        if (_state == State.Waiting)
        {
            _delay -= Host.Current.delta;
            if (_delay <= 0) Begin();
            return;
        }
        if (_channel is { isReady: false }) return;           // its samples are still being made
        Tell();
        _time += Host.Current.delta * pitch;
        if (loop && _channel is null || Host.Current.Draw is not null && !clip!.IsMeasured() || _time < clip!.seconds) return;
        if (loop) _time %= clip!.seconds;
        else Stop();
    }

    void Begin()
    {
        _state = State.Playing;
        _channel = Device.Current.speaker?.Start(clip!, loop);
        Tell();
    }

    void Tell()
    {
        if (_channel is null) return;
        var (strength, side) = Nearness();
        if (playAtOnce) strength *= effectsVolume;
        _channel.Set(mute ? 0 : volume * strength, pitch, side);
    }

    /// <summary>How loud its place makes it, and how far to the left (−1) or right (1) it is.</summary>
    (float Strength, float Side) Nearness()
    {
        if (spatialBlend <= 0 || Camera.Main is not { } ear) return (1, 0);
        var way = owner.worldPosition - ear.owner.worldPosition;
        var distance = Math.Clamp(way.Length(), MathF.Max(minDistance, 0.01f), MathF.Max(maxDistance, minDistance));
        var side = way.LengthSquared() > 1e-6f ? Vector3.Dot(Vector3.Normalize(way), ear.owner.right) : 0;
        return (1 + spatialBlend * (MathF.Max(minDistance, 0.01f) / distance - 1), spatialBlend * 0.8f * side);
    }
}

/// <summary>Where sound comes out, if anywhere.</summary>
abstract class Speaker
{
    public abstract Channel Start(Sound sound, bool loop);
    /// <summary>Once a frame: streams want to be fed.</summary>
    public virtual void Step() { }

    const float TogetherSeconds = 0.05f;
    readonly Dictionary<string, (float At, float Volume, float Pitch)> _begun = [];

    /// <summary>What begins many times at once is heard once: five drops on one back would be five times as loud.</summary>
    protected bool IsDrowned(string sound, float volume, float pitch)
    {
        var now = Host.Current.time;
        var isNew = !_begun.TryGetValue(sound, out var last) || now - last.At >= TogetherSeconds;
        if (!isNew && last.Volume >= volume && last.Pitch == pitch) return true;
        _begun[sound] = (now, volume, pitch);
        return false;
    }
}

/// <summary>One sound that is being played.</summary>
abstract class Channel
{
    public abstract bool isReady { get; }
    /// <param name="side">−1 is left, 1 is right.</param>
    public abstract void Set(float volume, float pitch, float side);
    public abstract void Seek(float seconds);
    public abstract void Pause();
    public abstract void Resume();
    public abstract void Stop();
}
