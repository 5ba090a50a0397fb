using System.Collections;

namespace Streetlore;

/// <summary>The five layers of screens. Which covers which is the order of their containers, not of these values.</summary>
public enum UILayer { background = 3, lowerContent = 4, content = 0, popup = 1, loading = 2 }

/// <summary>What every screen offers, whatever its class.</summary>
public interface IScreen
{
    UILayer layer { get; }
    bool isActive { get; }
    /// <summary>Shown, or on its way in.</summary>
    bool isOpen { get; }
    void Show(float sec);
    void Hide(float sec);
    void OnPressBack();
}

/// <summary>
/// A screen: one live instance a class, made from the template of its name on first use, hidden until shown, and
/// destroyed once hidden unless its template keeps it.
/// </summary>
public abstract class BaseUI<T> : Behaviour, IScreen where T : BaseUI<T>
{
    /// <summary>A screen is laid out before it begins to come in.</summary>
    const float SecondsBeforeFade = 0.05f;

    public UILayer layer;
    public bool autoRelease = true, autoCheckTutorial = true;
    /// <summary>What is switched, faded and blocks touches; without one, the group on the screen's own object.</summary>
    public CanvasGroup? content;

    static T? _instance;
    Tween? _fade;
    Routine? _fadeLater;

    UILayer IScreen.layer => layer;

    /// <summary>Makes the screen where there is a manager; elsewhere only the one placed in the scene exists.</summary>
    public static T Instance
    {
        get
        {
            if (!HasInstance && UIController.HasInstance) _instance = UIController.Instance.Add<T>(typeof(T).Name);
            return _instance!;
        }
    }

    public static bool HasInstance => _instance.IsAlive();
    /// <summary>The screen if there is one; asking makes none.</summary>
    public static T? Here => HasInstance ? _instance : null;
    protected static void ForgetInstance() => _instance = null;

    public bool isHiding { get; private set; }
    public bool isHidden { get; private set; }
    public bool isActive => content is { alpha: 1 } group && group.IsAlive() && group.owner.active;
    public bool isOpen => content.IsAlive() && content.owner.active && !isHiding;

    CanvasGroup Group => content ??= owner.GetOrAdd<CanvasGroup>();

    protected override void Created()
    {
        _instance = (T)this;
        content?.owner.SetActive(false);
    }

    protected override void Destroyed()
    {
        if (_instance == this) _instance = null;
        UIController.Here?.Remove(this);
    }

    public virtual void Show(float sec)
    {
        var group = Group;
        group.blocksTouches = true;
        UIController.Here?.PutOnTop(owner);
        if (group.owner.active && !isHiding) return;
        StopFades();                                        // a popup opened by the button of one that is just leaving stays
        isHiding = false;
        group.owner.SetActive(true);
        group.alpha = sec > 0 ? 0 : 1;
        if (sec > 0) _fadeLater = StartRoutine(FadeIn(sec));
        StartRoutine(RebuildContentSizeFitters(callback: true, skipFrame: true));
        if (autoCheckTutorial) CheckTutorial();
        CheckImagesUI();
    }

    IEnumerator FadeIn(float sec)
    {
        yield return Wait.Seconds(SecondsBeforeFade);
        Fade(0, 1, sec);
    }

    void Fade(float from, float to, float sec, Action? done = null)
    {
        _fade?.Kill();
        _fade = Tween.Run(owner, from, to, sec, alpha => Group.alpha = alpha, done: done);
    }

    void StopFades()
    {
        _fadeLater?.Stop();
        _fade?.Kill();
    }

    public virtual void Hide(float sec) => HideAndForceDestroy(sec, false);

    public virtual void HideAndForceDestroy(float sec, bool forceDestroy)
    {
        var group = Group;
        group.blocksTouches = false;
        if (isHiding && sec > 0) return;                    // the end of the running fade finishes it
        StopFades();
        if (group.owner.active)
        {
            if (sec > 0)
            {
                isHiding = true;
                Fade(group.alpha, 0, sec, () =>
                {
                    group.owner.SetActive(false);
                    OnHided(forceDestroy);
                });
                return;
            }
            group.alpha = 0;
            group.owner.SetActive(false);
        }
        OnHided(forceDestroy);
    }

    /// <summary>The screen is out of sight: what it holds is freed, and itself unless it stays.</summary>
    public virtual void OnHided(bool forceDestroy)
    {
        isHiding = false;
        CustomRawImage.ReleaseAll(owner, comesBack: true);
        if (!UIController.HasInstance || !forceDestroy && !autoRelease) return;
        if (_instance == this) _instance = null;
        owner.Destroy();
    }

    public virtual void ReleaseAndDestroy() => OnHided(true);
    public virtual void OnPressBack() => Hide(0.3f);

    /// <summary>Uncovers the scene behind for a while, without giving the screen up.</summary>
    public virtual void Hidden(float sec) => Cover(true, sec);
    public virtual void Display(float sec) => Cover(false, sec);

    void Cover(bool hidden, float sec)
    {
        if (isHiding) return;                               // it leaves for good
        StopFades();
        (isHidden, Group.blocksTouches) = (hidden, !hidden);
        Fade(hidden ? 1 : 0, hidden ? 0 : 1, sec);
    }

    // ---- layout

    public void RefreshContentFitters() => RefreshContentFitter(rect);

    /// <summary>Gives everything inside its final place at once, before the frame's own layout would.</summary>
    public void RefreshContentFitter(CanvasRect? place)
    {
        if (place is null) return;
        CanvasRect.ArrangeAllDue();
    }

    /// <summary>Sizes that depend on pictures and texts settle within a moment; then the screen may measure itself.</summary>
    protected IEnumerator RebuildContentSizeFitters(bool callback, bool skipFrame)
    {
        if (skipFrame) yield return Wait.EndOfFrame;
        RefreshContentFitters();
        yield return Wait.Seconds(0.05f);
        RefreshContentFitters();
        if (callback) AfterRebuildContentSizeFitters();
    }

    protected virtual void AfterRebuildContentSizeFitters() { }

    // ---- what may open over a screen when it is shown

    public void CheckTutorial() => ScreenChecks.Tutorial?.Invoke(typeof(T).Name);
    public static void CheckImagesUI() => ScreenChecks.Images?.Invoke(typeof(T).Name);

    // ---- rows and other widgets of one kind

    public static void HideAllListItems<TItem>(List<TItem> list) where TItem : Behaviour => WidgetList.HideAll(list);
    public static void EnsureListHaveEnoughItems<TItem>(List<TItem> list, int count) where TItem : Behaviour
        => WidgetList.Grow(list, count);
}

/// <summary>What the app looks up by a screen's name each time one is shown.</summary>
public static class ScreenChecks
{
    public static Action<string>? Tutorial, Images;
}

/// <summary>Lists of like widgets that grow by copies of their first one.</summary>
public static class WidgetList
{
    public static void HideAll<T>(List<T> list) where T : Behaviour
    {
        foreach (var item in list) item.owner.SetActive(false);
    }

    public static void Grow<T>(List<T> list, int count) where T : Behaviour
    {
        while (list.Count < count)
        {
            var copy = list[0].owner.Clone();
            copy.scale = System.Numerics.Vector3.One;
            list.Add(copy.Get<T>()!);
        }
    }

    /// <summary>Shows as many as there are entries, grown when needed, and hides the rest.</summary>
    public static void Show<T, TEntry>(List<T> list, IReadOnlyList<TEntry> entries, Action<T, TEntry> fill) where T : Behaviour
    {
        Grow(list, entries.Count);
        for (var i = 0; i < list.Count; i++)
        {
            list[i].owner.SetActive(i < entries.Count);
            if (i < entries.Count) fill(list[i], entries[i]);
        }
    }
}
