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
public sealed class HomeOnboardingUI : OnboardingPages<HomeOnboardingUI>
{
    const string Pages = "BoxHomeTutorialTemplates";

    List<Picture> sprite = [];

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
        startButtonText.text = Words(onboardings[^1].startButtonText);
    }

    /// <summary>They name their texts by keys.</summary>
    protected override string Words(mLocaleText text) => text.zh!.Tr();
}
