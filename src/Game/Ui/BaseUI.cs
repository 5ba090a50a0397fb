namespace Streetlore;

/// <summary>A screen: one instance a class, made from the template of its name on first use, hidden until shown.</summary>
public abstract class BaseUI<T> : Behaviour where T : BaseUI<T>
{
    public UILayer layer;
    public bool autoRelease = true;
    public CanvasGroup content = null!;

    static T? _instance;

    public static bool HasInstance => _instance.IsAlive();
    public static T Instance => HasInstance ? _instance! : UIController.Instance.Add<T>();

    protected override void Created()
    {
        _instance = (T)this;
        content.owner.SetActive(false);
    }

    public void Show(float seconds)
    {
        content.blocksTouches = true;
        if (content.owner.active) return;
        content.owner.SetActive(true);
        Tween.Run(owner, 0, 1, seconds, alpha => content.alpha = alpha);
    }

    public virtual void Hide(float seconds)
    {
        content.blocksTouches = false;
        Tween.Run(owner, 1, 0, seconds, alpha => content.alpha = alpha, done: () =>
        {
            content.owner.SetActive(false);
            if (autoRelease) owner.Destroy();
        });
    }
}

public enum UILayer { content, popup, loading, background, lowerContent }

/// <summary>Puts new screens into their layers.</summary>
public sealed class UIController : Behaviour
{
    public SceneObject backgroundLayer = null!, lowerContentLayer = null!, contentLayer = null!, popupLayer = null!, loadingLayer = null!;

    public static UIController Instance { get; private set; } = null!;

    protected override void Created() => Instance = this;

    public T Add<T>() where T : BaseUI<T>
    {
        var screen = Content.Current[typeof(T).Name].Make<T>();
        screen.owner.SetParent(screen.layer switch
        {
            UILayer.popup => popupLayer,
            UILayer.loading => loadingLayer,
            UILayer.background => backgroundLayer,
            UILayer.lowerContent => lowerContentLayer,
            _ => contentLayer,
        });
        screen.rect.Stretch();
        return screen;
    }
}
