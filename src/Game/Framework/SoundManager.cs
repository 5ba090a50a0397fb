using System.Collections;

namespace Streetlore;

/// <summary>Music that changes with the scene, and every effect.</summary>
public sealed class SoundManager : SingletonBehaviourNoDestroy<SoundManager>
{
    public enum BgmType { AdventureTyx, DrawCard, Catalog, MapDay, MapNight, Crafting, AdventureHere0, AdventureHere1, AdventureHere2, MySound, EmotionalJourney, Mission, Landing, SuperFans, SuperFansIcon }

    const float FadeSeconds = 1;

    AudioSource? bgmSource;
    readonly List<AudioSource> audioSources = [];
    readonly List<MapBuildingSoundManager> buildingSoundManagers = [];
    bool isStopingBgm;
    int pauseCount;
    Tween? bgmFadeTweener;

    public BgmType? currentBgmType { get; private set; }
    /// <summary>The music that belongs to the light over the map.</summary>
    public static Func<BgmType> mapMusic = () => DateTime.Now.Hour is >= 6 and < 19 ? BgmType.MapDay : BgmType.MapNight;

    // ---- music

    public static void PlayBgm(BgmType type, bool loop = true) { if (HasInstance) Instance.StartRoutine(Instance.Switch(type, null, loop)); }
    public static void PlayBgm(Sound clip, bool loop) { if (HasInstance) Instance.StartRoutine(Instance.Switch(BgmType.MySound, clip, loop)); }
    public static void PlayMapBgm() => PlayBgm(mapMusic());
    public static void OnSkyColorUpdated() { if (HasInstance && Instance.currentBgmType is null or BgmType.MapDay or BgmType.MapNight) PlayMapBgm(); }

    IEnumerator Switch(BgmType type, Sound? clip, bool loop)
    {
        if (clip is null && (type == currentBgmType || type == BgmType.MySound)) yield break;
        currentBgmType = type;
        bgmSource ??= owner.Add<AudioSource>();
        bgmSource.loop = loop;
        if (isStopingBgm) yield return null;
        if (bgmSource.isPlaying)
        {
            isStopingBgm = true;
            yield return StartRoutine(FadeOut());
            isStopingBgm = false;
        }
        bgmSource.volume = StorageService.GetBgmSetting();
        bgmSource.clip = clip ?? Assets.Find<Sound>("BackgroundMusic/" + type);
        bgmSource.Play();
    }

    IEnumerator FadeOut()
    {
        if (bgmSource is not { isPlaying: true } source) yield break;
        currentBgmType = null;
        Fade(0);
        yield return Wait.Seconds(FadeSeconds);
        source.Stop();
    }

    void Fade(float to, Action? done = null)
    {
        bgmFadeTweener?.Kill();
        bgmFadeTweener = Tween.Run(owner, bgmSource!.volume, to, FadeSeconds, volume => bgmSource.volume = volume, Ease.Linear, () =>
        {
            bgmFadeTweener = null;
            done?.Invoke();
        });
    }

    public static void StopBgm(bool fade)
    {
        if (!HasInstance) return;
        Instance.bgmFadeTweener?.Kill();
        if (fade) Instance.StartRoutine(Instance.FadeOut());
        else Instance.bgmSource?.Stop();
    }

    /// <summary>Counted: the music comes back when the last who wanted silence has gone.</summary>
    public static void PauseBgm(Action? onPaused = null)
    {
        if (!HasInstance || Instance.pauseCount++ != 0 || Instance.bgmSource is null) onPaused?.Invoke();
        else Instance.Fade(0, () =>
        {
            Instance.bgmSource.Pause();
            onPaused?.Invoke();
        });
    }

    public static void ResumeBgm()
    {
        if (!HasInstance || --Instance.pauseCount != 0 || Instance.bgmSource is null) return;
        Instance.bgmSource.Play();
        Instance.Fade(StorageService.GetBgmSetting());
    }

    // ---- effects

    /// <param name="volume">−1 for the one that the player has set.</param>
    public static AudioSource? Play2DSound(Sound? clip, float delaySeconds = 0, bool loop = false, float pitch = 1, float volume = -1)
    {
        if (!HasInstance || clip is null) return null;
        var pool = Instance.audioSources;
        var source = pool.Find(source => !source.isPlaying);
        if (source is null) pool.Add(source = Instance.owner.Add<AudioSource>());
        (source.pitch, source.loop, source.volume, source.spatialBlend, source.clip) = (pitch, loop, volume == -1 ? StorageService.GetSfxSetting() : volume, 0, clip);
        source.Play(delaySeconds);
        return source;
    }

    public static AudioSource? Play2DSound(string path, float delaySeconds = 0) => Play2DSound(Assets.Find<Sound>(path), delaySeconds);

    public static AudioSource? Play3DSound(SceneObject thing, Sound? clip, float delaySeconds = 0, float spatialBlend = 1)
    {
        if (clip is null) return null;
        var source = thing.behaviours.OfType<AudioSource>().FirstOrDefault(own => !own.isPlaying) ?? thing.Add<AudioSource>();
        (source.loop, source.volume, source.spatialBlend, source.clip) = (false, StorageService.GetSfxSetting(), spatialBlend, clip);
        source.Play(delaySeconds);
        return source;
    }

    public static AudioSource? Play3DSound(SceneObject thing, string path, float delaySeconds = 0, float spatialBlend = 1) => Play3DSound(thing, Assets.Find<Sound>(path), delaySeconds, spatialBlend);

    public static void OnChangeBgmVolume(float value) { if (HasInstance && Instance.bgmSource is { } source) source.volume = value; }

    public static void OnChangeSfxVolume(float value)
    {
        if (!HasInstance) return;
        Instance.buildingSoundManagers.RemoveAll(building => !building.IsAlive());
        foreach (var building in Instance.buildingSoundManagers) building.SetVolume(value);
    }

    public static void RegisterBuildingSoundManager(MapBuildingSoundManager building) { if (HasInstance) Instance.buildingSoundManagers.Add(building); }
}

/// <summary>The music of a place: heard when one comes near.</summary>
public sealed class MapBuildingSoundManager : Behaviour
{
    public string soundPath = "", soundAddress = "";
    public float minDistance = 20, maxDistance = 120;
    AudioSource? _source;

    protected override void FirstFrame() { if (soundAddress != "") Init(); }

    public void Init()
    {
        if (Assets.Find<Sound>(soundAddress != "" ? soundAddress : soundPath) is not { } clip) return;
        _source ??= owner.Add<AudioSource>();
        (_source.clip, _source.loop, _source.spatialBlend, _source.minDistance, _source.maxDistance, _source.volume) = (clip, true, 1, minDistance, maxDistance, StorageService.GetSfxSetting());
        _source.Play();
        SoundManager.RegisterBuildingSoundManager(this);
    }

    public void SetMinDistance(float distance) => minDistance = distance;
    public void SetMaxDistance(float distance) => maxDistance = distance;
    public void SetVolume(float volume) { if (_source is not null) _source.volume = volume; }
}
