namespace Streetlore;

/// <summary>What there is to say about the home: a picture and a text for each page.</summary>
public sealed class BoxHomeTutorialTemplates : Behaviour
{
    public List<Picture> sprite = [];
    /// <summary>Keys of texts, one a page.</summary>
    public List<string> texts = [];
    public string startButtonText = "";

    public List<mOnboarding> onboardings => texts.ConvertAll(key => new mOnboarding
    {
        imageAddress = new(),
        text = mLocaleText.From(key, key),
        startButtonText = mLocaleText.From(startButtonText, startButtonText),
    });
}

/// <summary>The first time at home, a few pages tell what one can do there.</summary>
public sealed class HomeOnboardingUI : BaseUI<HomeOnboardingUI>
{
    const string Pages = "BoxHomeTutorialTemplates";

    public List<OnboardingItem> items = [];
    public List<ListDot> dots = [];
    public ScrollView scrollRect = null!;
    public Text text = null!, startButtonText = null!;
    public SceneObject skipButton = null!;
    public CustomUIObject startButton = null!;
    List<Picture> sprite = [];
    List<mOnboarding> onboardings = [];
    public int index { get; private set; }

    /// <summary>Its pages come along the first time.</summary>
    public void Show()
    {
        if (onboardings.Count > 0) Open();
        else AddressableService.Load<Template>(Pages, made =>
        {
            if (!this.IsAlive() || made.ready.Get<BoxHomeTutorialTemplates>() is not { } pages) return;
            (sprite, onboardings) = (pages.sprite, pages.onboardings);
            EnsureListHaveEnoughItems(items, onboardings.Count);
            EnsureListHaveEnoughItems(dots, onboardings.Count);
            Open();
        });
    }

    void Open()
    {
        Show(0.3f);
        foreach (var (i, picture) in sprite.Index()) items[i].addressableImage.owner.Get<Image>()!.picture = picture;
        UpdateDot();
        startButtonText.text = onboardings[^1].startButtonText.zh!.Tr();
    }

    public void UpdateDot()
    {
        for (var i = 0; i < onboardings.Count; i++) dots[i].SetIsCurrent(i == index);
        var isLast = index + 1 == onboardings.Count;
        if (isLast) startButton.Show(0.3f);
        else startButton.owner.SetActive(false);
        skipButton.SetActive(!isLast);
        text.text = onboardings[index].text.zh!.Tr() + (isLast ? "\n" : "");
    }

    public void OnScroll(float position)
    {
        var page = Math.Clamp((int)MathF.Round(position * (dots.Count - 1)), 0, Math.Max(0, onboardings.Count - 1));
        if (page == index || onboardings.Count == 0) return;
        index = page;
        UpdateDot();
    }

    public void OnPressEnd() => Hide(0.3f);
}
