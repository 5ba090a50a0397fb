/*
 * Plays the sounds that belong to objects of a scene through SoundManager. Music starts with the
 * first frame, repeated sounds run on a timer of their own, and the one-shot behaviours sound
 * whenever their object is switched on or off.
 */
namespace Streetlore;

/// <summary>The music of a place.</summary>
public sealed class EnvironmentSound : Behaviour
{
    public SoundManager.BgmType BgmType;
    public Sound? AudioClip;

    protected override void FirstFrame()
    {
        // A clip of its own goes before the type, which counts only when no clip is set.
        if (AudioClip is not null) SoundManager.PlayBgm(AudioClip, true);
        else SoundManager.PlayBgm(BgmType);
    }
}

/// <summary>Sounds now and then: a bird, a tram bell.</summary>
public sealed class LoopSoundOnEnable : Behaviour
{
    public Sound clip = null!;
    public float meanSeprateTime = 5, randSeprateTime = 5;
    float _targetSeprateTime, _countTime;

    protected override void FirstFrame() => Plan();
    /// <summary>
    /// With 5 and 5 the next pause lasts between 5 and 10 seconds, drawn anew after each sound.
    /// </summary>
    void Plan() => (_countTime, _targetSeprateTime) = (0, meanSeprateTime + Chance.Range(0f, 1) * randSeprateTime);

    protected override void Frame()
    {
        _countTime += Host.Current.delta;
        // Time runs on while there is no SoundManager, so an overdue sound plays as soon as one
        // exists.
        if (_countTime <= _targetSeprateTime || !SoundManager.HasInstance) return;
        SoundManager.Play3DSound(owner, clip, spatialBlend: 0.9f);
        Plan();
    }
}

public sealed class OneShoot3DSound : Behaviour
{
    public Sound clip = null!;
    protected override void Enabled() { if (SoundManager.HasInstance) SoundManager.Play3DSound(owner, clip); }
}

public sealed class OneShootSound : Behaviour
{
    public Sound clip = null!;
    protected override void Enabled() => SoundManager.Play2DSound(clip);
}

public sealed class OneShootSoundOnDisable : Behaviour
{
    public Sound clip = null!;
    protected override void Disabled() => SoundManager.Play2DSound(clip);
}
