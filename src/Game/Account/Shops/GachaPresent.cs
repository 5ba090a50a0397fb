/*
 * Plays a prize animation out of sight and shows it live in an image of the user interface.
 * GetTexture loads the animation under a parent of its own; Begin then changes the light, fills in
 * pictures and calls Setup, which lets the camera film into the picture that the image shows. The
 * animation's events reach GachaAnimationEventReceiver, which passes them to the present. The last
 * one, OnGachaPresentEnd, undoes the changes, runs the callback and destroys the parent.
 * PlayAnimationUI is the screen around it and holds the music back meanwhile.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A little play before the prizes are shown. It stands far away from everything, and a camera of its own films it.</summary>
public sealed class GachaPresent : SingletonBehaviour<GachaPresent>
{
    static readonly Vector3 FarAway = new(10000, -10000, 10000);

    public Camera cam = null!;
    public Sound? backgroundClip, spinningClip, brokenClip;
    /// <summary>Brought along for the time of the play.</summary>
    public Daylight? ownLight;
    public Animator? _defaultAnimator;
    public List<KeyToLoadImageRenderer> keyToLoadImageRenderers = [];

    /// <summary>
    /// Set by Begin and cleared at the end of the play. While it is alive, a further call of
    /// GetTexture starts nothing new.
    /// </summary>
    public static GachaPresent? currentPresent { get; private set; }

    AudioSource? backgroundSource, spinningSource;
    LivePicture? _rT;
    Daylight? _origionalLight;
    SceneObject _parent = null!;
    Action? _callBack;

    /// <param name="onAnimationEndCallBack">Also runs when there is nothing to play, so that nobody waits before a black screen.</param>
    public static void GetTexture(Image? targetImage, Action? onAnimationEndCallBack, string? gachaAddress, KeyToImagePathData? loadImageData = null)
    {
        if (targetImage is null) return;
        // The image stays black while loading; Show later sets it to white so that the live
        // picture appears untinted.
        targetImage.color = SKColors.Black;
        if (currentPresent.IsAlive())
        {
            // The image joins the running play, whose end still runs the callback it was begun
            // with.
            Show(targetImage, currentPresent!._rT!);
            return;
        }
        if (gachaAddress.IsEmpty() || Content.Current.Find(gachaAddress!) is null)
        {
            Log.Warn($"There is no presentation \"{gachaAddress}\".");
            Common.Delay(0, () => onAnimationEndCallBack?.Invoke());
            return;
        }
        var parent = new SceneObject("Gacha Animation") { position = FarAway };
        Scenes.Instantiate(gachaAddress!, parent).Completed += load =>
        {
            // Loading takes time, so the image may have gone by now. In that case, or if the load
            // failed or has no GachaPresent, the parent is removed and the callback still runs.
            if (!load.hasFailed && targetImage.IsAlive() && load.made?.Get<GachaPresent>() is { } present) present.Begin(parent, targetImage, onAnimationEndCallBack, loadImageData);
            else
            {
                parent.Destroy();
                onAnimationEndCallBack?.Invoke();
            }
        };
    }

    static void Show(Image image, LivePicture live) => (image.picture, image.color) = (live.picture, SKColors.White);

    void Begin(SceneObject parent, Image targetImage, Action? onEnd, KeyToImagePathData? images)
    {
        (_parent, _callBack, currentPresent) = (parent, onEnd, this);
        if (ownLight is not null)
        {
            // Its own light goes off first, so that Daylight.Current can name the scene's light
            // rather than this one. That light is remembered and switched off, and only then does
            // the own light come on. Without an own light the scene's stays as it is.
            ownLight.enabled = false;
            if (Daylight.Current is { owner: not null } scene) (_origionalLight = scene).enabled = false;
            ownLight.enabled = true;
        }
        // A key without a matching slot is skipped, and without images the slots keep what they
        // have.
        foreach (var (key, path) in images?.keysToImagePath ?? []) keyToLoadImageRenderers.Find(slot => slot.key == key)?.Load(path);
        Show(targetImage, Setup());
    }

    public LivePicture Setup()
    {
        var size = Device.Current.size;
        // The size is taken once, from the screen as it is now. Own ties the disposal of the
        // picture to this object.
        _rT = new((int)size.X, (int)size.Y);
        Own(_rT.Dispose);
        cam.target = _rT;
        StartRoutine(CheckSkip());
        return _rT;
    }

    /// <summary>The first finger takes it to its best moment; after that it takes its time.</summary>
    public IEnumerator CheckSkip()
    {
        // Lets a frame pass before touches are looked at. The trigger is sent once, after which
        // the routine ends and further touches change nothing here.
        yield return null;
        while (TouchManager.GetTouchCount() == 0) yield return null;
        _defaultAnimator?.SetTrigger("skip");
    }

    // ---- what happens in it

    public void OnStarted()
    {
        // Without a clip of its own the play leaves the game's music running.
        if (backgroundClip is null) return;
        SoundManager.StopBgm(fade: true);
        backgroundSource = SoundManager.Play2DSound(backgroundClip, loop: true);
    }

    public void OnSpinning() => spinningSource = SoundManager.Play2DSound(spinningClip);

    public void OnBroken()
    {
        backgroundSource?.Stop();
        spinningSource?.Stop();
        SoundManager.Play2DSound(brokenClip);
    }

    public void OnGachaPresentEnd()
    {
        // Only a light that Begin switched off, and that still exists, comes back on.
        if (_origionalLight.IsAlive()) _origionalLight!.enabled = true;
        // Cleared before the callback, so that a callback which opens another play gets a new one
        // instead of joining this one.
        currentPresent = null;
        _callBack?.Invoke();
        _parent.Destroy();
    }
}

/// <summary>Hears what the play's animation has come to.</summary>
public sealed class GachaAnimationEventReceiver : Behaviour
{
    /// <summary>
    /// Events that come while no present exists are dropped.
    /// </summary>
    static GachaPresent? Present => GachaPresent.HasInstance ? GachaPresent.Instance : null;

    public void OnStarted() => Present?.OnStarted();
    public void OnSpinning() => Present?.OnSpinning();
    public void OnBroken() => Present?.OnBroken();
    public void OnGetQRItemAnimationEnd() => Present?.OnGachaPresentEnd();
}

/// <summary>A place in the play for a picture that its caller names.</summary>
[Record]
public sealed class KeyToLoadImageRenderer
{
    public string key = "";
    public Sprite imageLoader = null!;

    public void Load(string path)
    {
        // The picture found by FindOwn is set at once; for a path that starts with "http" the
        // loaded one replaces it later, if the sprite still exists by then.
        imageLoader.picture = CustomRawImage.FindOwn(path);
        if (!path.StartsWith("http")) return;
        var load = Assets.Load<Picture>(path);
        load.Completed += _ => { if (imageLoader.IsAlive()) imageLoader.picture = load.asset; };
    }
}

public sealed record KeyToImagePath(string key, string imagePath);
public sealed record KeyToImagePathData(List<KeyToImagePath> keysToImagePath);

/// <summary>The screen on which such a play is seen. Whoever opened it closes it.</summary>
public sealed class PlayAnimationUI : BaseUI<PlayAnimationUI>
{
    public Image rawImage = null!;
    Action? callback;

    /// <summary>
    /// The picture goes to the slot whose key is "Cover"; an animation without such a slot plays
    /// without it.
    /// </summary>
    public void ShowGacha(string? animationAddress, string? gachaImage, Action? callback) => Show(animationAddress, new([new("Cover", gachaImage ?? "")]), callback);
    public void ShowOpenFigureBoxAnimation(string? getAvatarAnimationAddress, Action? callback) => Show(getAvatarAnimationAddress, null, callback);

    void Show(string? address, KeyToImagePathData? images, Action? callback)
    {
        // Kept before GetTexture is called, because a missing animation also leads to
        // OnAnimationEnd.
        this.callback = callback;
        SoundManager.PauseBgm();
        Show(0.3f);
        GachaPresent.GetTexture(rawImage, OnAnimationEnd, address, images);
    }

    public void OnAnimationEnd()
    {
        callback?.Invoke();
        SoundManager.ResumeBgm();
    }
}
