/*
 * Keeps the dots, the words and the two buttons in step with the page a scroll view stands on.
 * OnScroll turns a scroll position into a page index and, when that changes, has UpdateDot redraw
 * what depends on it; subclasses supply the words.
 */
namespace Streetlore;

/// <summary>A few pages for the first time: each has a picture and a text, and the last one a button that leads on.</summary>
public abstract class OnboardingPages<T> : BaseUI<T> where T : OnboardingPages<T>
{
    public List<OnboardingItem> items = [];
    public List<ListDot> dots = [];
    public ScrollView scrollRect = null!;
    public Text text = null!, startButtonText = null!;
    public SceneObject skipButton = null!;
    public CustomUIObject startButton = null!;

    protected List<mOnboarding> onboardings = [];
    public int index { get; private set; }

    protected abstract string? Words(mLocaleText text);

    public void UpdateDot()
    {
        foreach (var (i, dot) in dots.Index()) dot.SetIsCurrent(i == index);
        // Without pages this holds as well (0 + 1 >= 0), so an empty list still offers the start
        // button.
        var isLast = index + 1 >= onboardings.Count;
        if (isLast) startButton.Show(0.3f);
        else startButton.owner.SetActive(false);
        skipButton.SetActive(!isLast);
        text.text = (onboardings.ElementAtOrDefault(index) is { } page ? Words(page.text) : "") + (isLast ? "\n" : "");
    }

    public void OnScroll(float position)
    {
        var last = Math.Max(0, onboardings.Count - 1);
        // Nearest page: with 4 pages, 0.4 gives 1.2 and so page 1. The clamp catches positions
        // beyond either end.
        var page = Math.Clamp((int)MathF.Round(position * last), 0, last);
        // The index starts at 0, so scrolling to the first page draws nothing; the first drawing
        // needs a direct call of UpdateDot.
        if (page == index) return;
        index = page;
        UpdateDot();
    }

    public virtual void OnPressEnd() => Hide(0.3f);
}

public sealed class OnboardingItem : CustomUIObject
{
    public AddressableImage addressableImage = null!;

    public void Show(string? imageAddress)
    {
        Show(0);
        addressableImage.Show(imageAddress);
    }
}
