namespace Streetlore;

/// <summary>A place with a chain of stages: how far the player has come, and what there is to win.</summary>
public sealed class PoiMenuUI : BaseUI<PoiMenuUI>
{
    const float StageWidth = 76;

    public SceneObject contentLayer = null!, Loading = null!, cardItemsLayer = null!;
    public Text nameText = null!, descriptionText = null!, progressText = null!;
    public List<PoiMenuCard> cardItems = [];
    public List<PoiMenuStageIcon> stageIcons = [];
    public Image stageLineBackground = null!, stageLineProgress = null!;

    mPoi data = null!;

    public void Show(mPoi point)
    {
        data = point;
        contentLayer.SetActive(false);
        Loading.SetActive(true);
        Show(0.3f);
        ViewModel.Instance.GetPoiInfo(point._id ?? "", _ => { if (this.IsAlive()) Setup(); });
    }

    /// <summary>The first that is still to be done; where all are, it begins anew.</summary>
    public static int Current(IReadOnlyList<mPoiStage> stages) => Math.Max(0, stages.ToList().FindIndex(stage => !stage.completed));

    public void Setup()
    {
        contentLayer.SetActive(true);
        Loading.SetActive(false);
        Write(nameText, data.GetName());
        Write(descriptionText, data.GetDescription());
        var cards = data.pointData?.highlightRewards ?? [];
        cardItemsLayer.SetActive(cards.Count > 0);
        if (cards.Count > 0) WidgetList.Show(cardItems, cards, (card, name) => card.Show(name));
        var (current, i) = (Current(data.stages), 0);
        WidgetList.Show(stageIcons, data.stages, (icon, stage) => icon.Show(stage, i++ == current));
        stageLineBackground.rect.sizeDelta = stageLineBackground.rect.sizeDelta with { X = StageWidth * (data.stages.Count - 1) };
        var part = data.stages.Count > 1 ? current / (data.stages.Count - 1f) : 0;
        stageLineProgress.fill = part;
        progressText.text = $"{part * 100:0}%";
    }

    static void Write(Text text, string? words)
    {
        text.owner.SetActive(words.NotEmpty());
        text.text = words ?? "";
    }

    public void OnPressCancel() => Hide(0.3f);

    public void OnPressStart()
    {
        if (data.stages.Count == 0) return;
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.StartAdventure(data.stages[0], adventure => Common.GoToAdventureScene(adventure));
    }
}

public sealed class PoiMenuCard : Behaviour
{
    public CustomRawImage itemImage = null!;
    public Text cardNumberText = null!, cardRarityText = null!, probabilityText = null!;

    public void Show(string? name)
    {
        owner.SetActive(true);
        if (Common.GetItemByName(name) is not { } item) return;
        itemImage.SetItemImage(item);
        (cardNumberText.text, cardRarityText.text, probabilityText.text) = ("No." + item.cardNumber, item.cardRarity.ToString(), "?%");
    }
}

public sealed class PoiMenuStageIcon : Behaviour
{
    static readonly SkiaSharp.SKColor Reached = new(38, 125, 161), Ahead = new(184, 175, 154);

    public Image backgroundImage = null!;
    public SceneObject circleImage = null!;

    public void Show(mPoiStage stage, bool isCurrent)
    {
        owner.SetActive(true);
        backgroundImage.color = stage.completed || isCurrent ? Reached : Ahead;
        circleImage.SetActive(stage.completed || isCurrent);
    }
}

/// <summary>Where the place that one looks at leads.</summary>
public sealed class PreviewUIActionButton : Behaviour
{
    const float Every = 0.3f;

    public SceneObject button = null!;
    public Text text = null!;
    float period = Every;

    static FocusLookAtPointOnMap? Focused => PreviewModeSceneController.IsRunning && PreviewModeSceneController.Instance.focusingBuilding is { buttonRedirect.Length: > 0 } place ? place : null;

    protected override void Frame()
    {
        if ((period += Host.Current.delta) <= Every) return;
        period = 0;
        button.SetActive(Focused is not null);
        if (Focused is { } place) text.text = place.buttonText.Tr();
    }

    public void OnPress() { if (Focused is { } place) Common.HandleRedirect(place.buttonRedirect, place.buttonRedirectData); }
}
