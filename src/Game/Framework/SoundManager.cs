using System.Collections;

namespace Streetlore;

/// <summary>Music that changes with the scene, and every effect. Whoever plays something need not know whether there is sound.</summary>
public sealed class SoundManager : SingletonBehaviourNoDestroy<SoundManager>
{
    /// <summary>The tracks, called like their files; <see cref="MySound"/> is a clip that someone brought along.</summary>
    public enum BgmType
    {
        AdventureTyx, DrawCard, Catalog, MapDay, MapNight, Crafting, AdventureHere0, AdventureHere1, AdventureHere2, MySound,
        EmotionalJourney, Mission, Landing, SuperFans, SuperFansIcon
    }

    const float FadeSeconds = 1;
    /// <summary>As loud as the player has set it.</summary>
    const float StoredVolume = -1;

    /// <summary>A wish for music. The same clip, wished for again, begins anew.</summary>
    sealed class Track(BgmType type, Sound? clip, bool loop)
    {
        public readonly BgmType type = type;
        public readonly Sound? clip = clip;
        public readonly bool loop = loop;
    }

    AudioSource? bgmSource;
    readonly List<AudioSource> audioSources = [];
    readonly List<AudioSource> _otherMusic = [];
    readonly List<SoundPlace> buildingSoundManagers = [];
    Track? _current, _loaded;                               // the source holds the last one until that has faded out
    int pauseCount;
    Tween? bgmFadeTweener;
    bool _fadesOut;
    Action? _onPaused;

    /// <summary>What belongs here, though it may still have to wait for its turn or for the end of a film.</summary>
    public BgmType? currentBgmType => _current?.type;

    protected override void Created()
    {
        base.Created();
        AudioSource.effectsVolume = StorageService.GetSfxSetting();
    }

    // ---- music

    /// <summary>What plays already goes on; what was stopped, as when a stage is lost and tried again, begins anew.</summary>
    public static void PlayBgm(BgmType type, bool loop = true)
    {
        if (HasInstance && type != Instance.currentBgmType && type != BgmType.MySound)
            Instance.Switch(new(type, Assets.Find<Sound>("BackgroundMusic/" + type), loop));
    }

    public static void PlayBgm(Sound? clip, bool loop)
    {
        if (HasInstance && clip is not null) Instance.Switch(new(BgmType.MySound, clip, loop));
    }

    /// <summary>The music of the time of day over the map. On the square no sky tells it.</summary>
    public static void PlayMapBgm()
    {
        if (SkyBallColorControl.HasInstance && SkyBallColorControl.Instance is var sky && sky.currentSkyColorIndex < sky.timeBgm.Count)
            PlayBgm(sky.timeBgm[sky.currentSkyColorIndex]);
        else if (Here?.currentBgmType != BgmType.MapNight) PlayBgm(BgmType.MapDay);
    }

    public static void OnSkyColorUpdated()
    {
        if (HasInstance && Instance.currentBgmType is null or BgmType.MapDay or BgmType.MapNight) PlayMapBgm();
    }

    public static void StopBgm(bool fade)
    {
        if (!HasInstance) return;
        if (!fade) Instance.bgmSource?.Stop();
        Instance.Switch(null);
    }

    void Switch(Track? track)
    {
        _current = track;
        bgmSource ??= owner.Add<AudioSource>();
        Follow();
    }

    /// <summary>What is heard and shouldn't be fades out first. Whatever is wished for meanwhile is looked at then.</summary>
    void Follow()
    {
        if (bgmSource is not { } source) return;
        if (!source.isPlaying || _loaded == _current && pauseCount == 0) Settle(source);
        else if (!_fadesOut)
        {
            _fadesOut = true;
            Fade(source, 0, () => Settle(source));
        }
    }

    void Settle(AudioSource source)
    {
        bgmFadeTweener?.Kill();
        _fadesOut = false;
        var isNew = _loaded != _current;
        if (isNew)
        {
            source.Stop();
            _loaded = _current;
            (source.clip, source.loop) = (_loaded?.clip, _loaded?.loop == true);
        }
        if (pauseCount > 0)
        {
            source.Pause();
            _onPaused?.Invoke();
            _onPaused = null;
        }
        else if (_loaded is not null)
        {
            if (source.isPaused) source.Resume();
            else if (!source.isPlaying) source.Play();
            if (isNew) source.volume = StorageService.GetBgmSetting();
            else Fade(source, StorageService.GetBgmSetting(), null);
        }
    }

    // ---- silence for videos and voices

    internal static bool isBgmPaused => HasInstance && Instance.pauseCount > 0;

    /// <summary>Counted: the music comes back when the last who wanted silence has gone.</summary>
    public static void PauseBgm(Action? onPaused = null)
    {
        if (!HasInstance || Instance.pauseCount++ != 0 || Instance.bgmSource is null)
        {
            onPaused?.Invoke();
            return;
        }
        Instance._onPaused = onPaused;
        Instance.Follow();
    }

    public static void ResumeBgm()
    {
        if (!HasInstance || Instance.pauseCount == 0) return;           // some resume what they never paused
        if (--Instance.pauseCount == 0) Instance.Follow();
    }

    void Fade(AudioSource source, float to, Action? done)
    {
        bgmFadeTweener?.Kill();
        bgmFadeTweener = Tween.Run(owner, source.volume, to, FadeSeconds, volume => source.volume = volume, done: done);
    }

    // ---- effects

    /// <param name="volume">-1 for the one that the player has set.</param>
    public static AudioSource? Play2DSound(Sound? clip, float delaySeconds = 0, bool loop = false, float pitch = 1,
        float volume = StoredVolume)
    {
        if (!HasInstance || clip is null) return null;
        var source = Free(Instance.owner, Instance.audioSources);
        (source.pitch, source.loop) = (pitch, loop);
        return Play(source, clip, delaySeconds, volume == StoredVolume ? StorageService.GetSfxSetting() : volume, 0);
    }

    public static AudioSource? Play2DSound(string path, float delaySeconds = 0) => Play2DSound(Assets.Find<Sound>(path), delaySeconds);

    /// <summary>Up to here in metres, as in an adventure, things are heard at full strength.</summary>
    const float ThingsStandWithin = 8;

    /// <summary>Sounds from where a thing is.</summary>
    public static AudioSource? Play3DSound(SceneObject thing, Sound? clip, float delaySeconds = 0, float spatialBlend = 1)
    {
        if (clip is null) return null;
        var source = Free(thing, [.. thing.behaviours.OfType<AudioSource>()]);
        source.loop = false;
        source.minDistance = ThingsStandWithin;
        return Play(source, clip, delaySeconds, StorageService.GetSfxSetting(), spatialBlend);
    }

    public static AudioSource? Play3DSound(SceneObject thing, string path, float delaySeconds = 0, float spatialBlend = 1)
        => Play3DSound(thing, Assets.Find<Sound>(path), delaySeconds, spatialBlend);

    /// <summary>The first that is silent, or a new one.</summary>
    static AudioSource Free(SceneObject thing, List<AudioSource> sources)
    {
        foreach (var source in sources)
            if (!source.isPlaying) return source;
        sources.Add(thing.Add<AudioSource>());
        return sources[^1];
    }

    static AudioSource Play(AudioSource source, Sound clip, float delay, float volume, float spatialBlend)
    {
        (source.playAtOnce, source.clip, source.volume, source.spatialBlend) = (false, clip, volume, spatialBlend);
        source.Play(delay);
        return source;
    }

    /// <summary>
    /// Brings a sound from the net, or one of ours ("sound:lullaby"); none when it cannot be had, which those who have gone meanwhile
    /// are spared.
    /// </summary>
    public static IEnumerator GetAudioClipFromUrl(SceneObject target, string url, Action<Sound?> callback)
    {
        var load = Assets.Load<Sound>(url.StartsWith("sound:") ? url["sound:".Length..] : url);
        yield return load;
        if (!load.hasFailed || target.IsAlive()) callback(load.asset);
    }

    // ---- the player's settings

    public static void OnChangeBgmVolume(float value)
    {
        if (!HasInstance) return;
        if (Instance.bgmSource is { } source) source.volume = value;
        Instance._otherMusic.RemoveAll(static source => !source.IsAlive());
        foreach (var other in Instance._otherMusic) other.volume = value;
    }

    /// <summary>A record at home, say: the slider for music rules it, too.</summary>
    public static void CountAsMusic(AudioSource source)
    {
        source.volume = StorageService.GetBgmSetting();
        if (HasInstance && !Instance._otherMusic.Contains(source)) Instance._otherMusic.Add(source);
    }

    public static void OnChangeSfxVolume(float value)
    {
        AudioSource.effectsVolume = value;
        if (!HasInstance) return;
        foreach (var building in Instance.buildingSoundManagers) building.SetVolume(value);
    }

    public static void RegisterBuildingSoundManager(SoundPlace building) { if (HasInstance) Instance.buildingSoundManagers.Add(building); }
    internal static void Forget(SoundPlace building) => Here?.buildingSoundManagers.Remove(building);
}

/// <summary>A place of the scene that makes its own music, as loud as the player has set the effects.</summary>
public abstract class SoundPlace : Behaviour
{
    public abstract void SetVolume(float volume);
    protected override void Destroyed() => SoundManager.Forget(this);
}
