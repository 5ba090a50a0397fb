namespace Streetlore;

/// <summary>What the game is about, in a few pages.</summary>
public sealed class OnboardingUI : BaseUI<OnboardingUI>
{
    public List<OnboardingItem> items = [];
    public List<ListDot> dots = [];
    public ScrollView scrollRect = null!;
    public Text text = null!, startButtonText = null!;
    public SceneObject skipButton = null!;
    public CustomUIObject startButton = null!;

    List<mOnboarding> onboardings = [];
    public int index { get; private set; }

    public void Show()
    {
        Show(0.3f);
        onboardings = ViewModel.Instance.GetOnboarding();
        WidgetList.Show(items, onboardings, (item, page) => item.Show(page.imageAddress.GetValue()));
        WidgetList.Show(dots, onboardings, (_, _) => { });
        if (onboardings.Count > 0) startButtonText.text = onboardings[^1].startButtonText.GetValue() ?? "";
        UpdateDot();
    }

    public void UpdateDot()
    {
        foreach (var (i, dot) in dots.Index()) dot.SetIsCurrent(i == index);
        var isLast = index + 1 >= onboardings.Count;
        if (isLast) startButton.Show(0.3f);
        else startButton.owner.SetActive(false);
        skipButton.SetActive(!isLast);
        text.text = onboardings.ElementAtOrDefault(index)?.text.GetValue() + (isLast ? "\n" : "");
    }

    public void OnScroll(float position)
    {
        var page = Math.Clamp((int)MathF.Round(position * (onboardings.Count - 1)), 0, Math.Max(0, onboardings.Count - 1));
        if (page == index) return;
        index = page;
        UpdateDot();
    }

    public void OnPressEnd()
    {
        Hide(0.3f);
        Common.GoHome();
    }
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
