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
    /// <summary>One stage for each rarity, where the play has several.</summary>
    public SceneObject? normalVariant, rareVariant, superRareVariant, topRareVariant;
    public Animator? _defaultAnimator;
    public Timeline? _timeLineController;
    /// <summary>Where a skip takes the timeline to.</summary>
    public double _timelineSkipTime = -1;
    /// <summary>The play brings its own light along.</summary>
    public bool turnOffOriginMainLight, changeSceneAmb;
    public SKColor setSceneAmb = SKColors.White;
    public List<KeyToLoadImageRenderer> keyToLoadImageRenderers = [];

    public static GachaPresent? currentPresent { get; private set; }

    AudioSource? backgroundSource, spinningSource;
    Animator? _currentAnimator;
    LivePicture? _rT;
    Image? _screen;
    Daylight? _originMainLight, _litByAmb;
    SKColor _origionalSceneAmb;
    SceneObject _parent = null!;
    Action? _callBack;

    /// <param name="onAnimationEndCallBack">Also runs when there is nothing to play, so that nobody waits before a black screen.</param>
    /// <param name="setupTemplate">Hears of the play before it begins.</param>
    public static void GetTexture(
        Image? targetImage,
        Action? onAnimationEndCallBack,
        string? gachaAddress,
        Action<GachaPresent>? setupTemplate = null,
        KeyToImagePathData? loadImageData = null)
    {
        if (targetImage is null) return;
        targetImage.color = SKColors.Black;
        if (currentPresent.IsAlive())
        {
            currentPresent.Show(targetImage);
            return;
        }
        if (gachaAddress.IsEmpty() || Content.Current.Find(gachaAddress) is null)
        {
            Log.Warn($"There is no presentation \"{gachaAddress}\".");
            Common.Delay(0, () => onAnimationEndCallBack?.Invoke());
            return;
        }
        var parent = new SceneObject("Gacha Animation") { position = FarAway };
        Scenes.Instantiate(gachaAddress, parent).Completed += load =>
        {
            if (!load.hasFailed && targetImage.IsAlive() && load.made?.Get<GachaPresent>() is { } present)
                present.Begin(parent, targetImage, onAnimationEndCallBack, setupTemplate, loadImageData);
            else
            {
                parent.Destroy();
                onAnimationEndCallBack?.Invoke();
            }
        };
    }

    /// <summary>A play as rare as the best of these.</summary>
    public static void GetTexture(Image? targetImage, Action? onAnimationEndCallBack, List<mItem> items)
    {
        var rarity = items.Select(item => item.data?.cardRarity ?? Item.CardRarity.F).DefaultIfEmpty(Item.CardRarity.F).Max();
        GetTexture(targetImage, onAnimationEndCallBack, "GachaPresent", present => present.Choose(rarity));
    }

    void Choose(Item.CardRarity rarity)
    {
        var variant = rarity switch
        {
            <= Item.CardRarity.D => normalVariant,
            <= Item.CardRarity.A => rareVariant,
            <= Item.CardRarity.SS => superRareVariant,
            _ => topRareVariant,
        };
        variant?.SetActive(true);
        _currentAnimator = variant?.Get<Animator>() ?? _currentAnimator;
    }

    /// <summary>It fills the whole window, also beside the game.</summary>
    void Show(Image image)
    {
        _screen = image;
        (image.picture, image.color, image.wide) = (_rT!.picture, SKColors.White, true);
        image.rect.anchorMin = image.rect.anchorMax = new(0.5f);
        image.rect.sizeDelta = new Vector2(_rT.width, _rT.height) * Canvas.Main!.units / Device.Current.size.X;
    }

    void Begin(SceneObject parent, Image targetImage, Action? onEnd, Action<GachaPresent>? setupTemplate, KeyToImagePathData? images)
    {
        _parent = parent;
        if (turnOffOriginMainLight && Daylight.Current is { owner: not null } scene && parent.FirstWithin<Daylight>() != scene)
            (_originMainLight = scene).enabled = false;
        if (changeSceneAmb) (_litByAmb, _origionalSceneAmb) = (Daylight.Current, Tint(Daylight.Current, setSceneAmb));
        foreach (var (key, path) in images?.keysToImagePath ?? []) keyToLoadImageRenderers.Find(slot => slot.key == key)?.Load(path);
        Setup();
        Show(targetImage);
        (currentPresent, _callBack, _currentAnimator) = (this, onEnd, _defaultAnimator);
        setupTemplate?.Invoke(this);
    }

    /// <summary>Gives back the colour that came from all sides before.</summary>
    static SKColor Tint(Daylight light, SKColor color)
    {
        var before = light.sky.Color;
        light.sky = light.sky with { Color = color };
        return before;
    }

    public LivePicture Setup()
    {
        Own(() => _rT!.Dispose());
        StartRoutine(CheckSkip());
        return MakePicture();
    }

    LivePicture MakePicture()
    {
        var window = Device.Current.window;
        return cam.target = _rT = new((int)window.X, (int)window.Y);
    }

    /// <summary>The window may have another size now.</summary>
    protected override void Frame()
    {
        if (_rT is not { } last || Device.Current.window == new Vector2(last.width, last.height) || !_screen.IsAlive()) return;
        MakePicture();
        Show(_screen);
        last.Dispose();
    }

    /// <summary>The first finger takes it to its best moment; after that it takes its time.</summary>
    public IEnumerator CheckSkip()
    {
        yield return null;
        while (TouchManager.GetTouchCount() == 0) yield return null;
        _currentAnimator?.SetTrigger("skip");
        if (_timeLineController is { } line && _timelineSkipTime > 0 && line.time < _timelineSkipTime)
            line.time = MathF.Min((float)_timelineSkipTime, line.duration);
    }

    // ---- what happens in it

    public void OnStarted()
    {
        if (backgroundClip is not null) backgroundSource = SoundManager.Play2DSound(backgroundClip, loop: true);
    }

    public void OnSpinning() => spinningSource = SoundManager.Play2DSound(spinningClip);

    public void OnBroken()
    {
        StopMusic();
        spinningSource?.Stop();
        SoundManager.Play2DSound(brokenClip);
    }

    /// <summary>Its source serves others afterwards.</summary>
    void StopMusic()
    {
        backgroundSource?.Stop();
        backgroundSource = null;
    }

    public void OnGachaPresentEnd()
    {
        BringBackLight();
        currentPresent = null;
        _callBack?.Invoke();
        _parent.Destroy();
    }

    void BringBackLight()
    {
        if (_litByAmb is not null) Tint(_litByAmb, _origionalSceneAmb);
        if (_originMainLight.IsAlive()) _originMainLight.enabled = true;
        (_litByAmb, _originMainLight) = (null, null);
    }

    /// <summary>Also when its scene ends in the middle of it.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        BringBackLight();
        StopMusic();
        if (currentPresent == this) currentPresent = null;
    }
}

/// <summary>Hears what the play's animation has come to.</summary>
public sealed class GachaAnimationEventReceiver : Behaviour
{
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
    bool _isPlaying;

    public void ShowGacha(string? animationAddress, string? gachaImage, Action? callback)
        => Show(animationAddress, new([new("Cover", gachaImage ?? "")]), callback);

    public void ShowOpenFigureBoxAnimation(string? getAvatarAnimationAddress, Action? callback)
        => Show(getAvatarAnimationAddress, null, callback);

    void Show(string? address, KeyToImagePathData? images, Action? callback)
    {
        if (_isPlaying)                                     // one play serves all who have come meanwhile
        {
            this.callback += callback;
            return;
        }
        (this.callback, _isPlaying) = (callback, true);
        SoundManager.PauseBgm();
        Show(0.3f);
        GachaPresent.GetTexture(rawImage, OnAnimationEnd, address, null, images);
    }

    public void OnAnimationEnd()
    {
        _isPlaying = false;
        callback?.Invoke();
        SoundManager.ResumeBgm();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (_isPlaying) SoundManager.ResumeBgm();
    }
}
