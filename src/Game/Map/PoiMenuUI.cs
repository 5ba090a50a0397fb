/*
 * Fills the menu of one place: its name, description, reward cards, and a row of stage icons
 * joined by a progress line. Show opens it with only the loading sign, asks ViewModel for the
 * details, and Setup fills it once they arrive. What Setup draws comes from the place given to
 * Show; the answer itself is kept in poiInfo. WidgetList pairs cards and stages with their small
 * behaviours, whose Show methods fill them in. Show has to come before Setup or OnPressStart, as
 * both read data.
 */
namespace Streetlore;

/// <summary>A place with a chain of stages: how far the player has come, and what there is to win.</summary>
public sealed class PoiMenuUI : BaseUI<PoiMenuUI>
{
    const float StageWidth = 76;

    public SceneObject contentLayer = null!, bottomPanelLayer = null!, Loading = null!;
    public List<PoiMenuBanner> bannerItems = [];
    public SceneObject bannerLayer = null!, bannerPadding = null!, dotsLayer = null!, dotsPadding = null!;
    public Text nameText = null!, descriptionText = null!, progressText = null!;
    public SceneObject nameTextPadding = null!, descriptionTextPadding = null!;
    public List<PoiMenuCard> cardItems = [];
    public SceneObject cardTitleText = null!, cardTitlePadding = null!, cardItemsLayer = null!, cardItemsPadding = null!;
    /// <summary>Room for who lives there and who has been there; nothing fills it yet.</summary>
    public SceneObject monsterTitleText = null!, monsterTitleTextPadding = null!, monsterItemsLayer = null!, monsterItemsPadding = null!,
        playerTitleText = null!, playerTitleTextPadding = null!, playerItemsLayer = null!, playerItemsPadding = null!;
    public List<PoiMenuMonster> monsterItems = [];
    public List<PoiMenuPlayer> playerItems = [];
    public List<PoiMenuStageIcon> stageIcons = [];
    public Image stageLineBackground = null!, stageLineProgress = null!;

    mPoi data = null!;
    /// <summary>
    /// Null from each Show until the answer for that place has come.
    /// </summary>
    public mPoiInfo? poiInfo { get; private set; }

    public void Show(mPoi data)
    {
        (this.data, poiInfo) = (data, null);
        Reset();
        Show(0.3f);
        // The answer may come late. It is dropped if the menu has been destroyed or has since been
        // opened for another place, which would otherwise get the wrong details.
        ViewModel.Instance.GetPoiInfo(data._id ?? "", info => { if (this.IsAlive() && this.data == data) Setup(info); });
    }

    public void Reset()
    {
        contentLayer.SetActive(false);
        Loading.SetActive(true);
    }

    /// <summary>The first that is still to be done; where all are, it begins anew.</summary>
    public static int Current(IReadOnlyList<mPoiStage> stages) => Math.Max(0, stages.ToList().FindIndex(stage => !stage.completed));

    public void Setup(mPoiInfo info)
    {
        poiInfo = info;
        contentLayer.SetActive(true);
        Switch(false, Loading, bannerLayer, bannerPadding, dotsLayer, dotsPadding);
        Write(nameText, nameTextPadding, data.GetName());
        Write(descriptionText, descriptionTextPadding, data.GetDescription());
        var cards = data.pointData?.highlightRewards ?? [];
        Switch(cards.Count > 0, cardTitleText, cardTitlePadding, cardItemsLayer, cardItemsPadding);
        // Without cards the entries of the last place stay in the list, unseen, because their
        // layer was switched off just above.
        if (cards.Count > 0) WidgetList.Show(cardItems, cards, (card, name) => card.Show(name));
        // The callback below counts i up, so the current icon is right only if the stages are
        // handed over once each and in order.
        var (current, i, last) = (Current(data.stages), 0, data.stages.Count - 1);
        WidgetList.Show(stageIcons, data.stages, (icon, stage) => icon.Show(stage, i++ == current));
        stageLineBackground.rect.sizeDelta = stageLineBackground.rect.sizeDelta with { X = StageWidth * last };
        // The line has one stretch fewer than there are stages and is filled up to the current
        // icon. With five stages, two of them completed, current is 2 and last is 4: 304 wide,
        // filled to 0.5, "50%". A single stage has no stretch, and the check avoids dividing by
        // zero.
        stageLineProgress.fill = last > 0 ? current / (float)last : 0;
        progressText.text = $"{stageLineProgress.fill * 100:0}%";
    }

    static void Switch(bool on, params SceneObject[] things) { foreach (var thing in things) thing.SetActive(on); }

    /// <summary>
    /// Text and padding go on and off together, so that missing words leave no gap.
    /// </summary>
    static void Write(Text text, SceneObject padding, string? words)
    {
        Switch(words.NotEmpty(), text.owner, padding);
        if (words.NotEmpty()) text.text = words;
    }

    public void OnPressCancel() => Hide(0.3f);

    public void OnPressStart()
    {
        // Without stages there is no first one to take, and the index below would throw.
        if (data.stages.Count == 0) return;
        Common.StartStage(this, next => ViewModel.Instance.StartAdventure(data.stages[0], next));
    }
}

public sealed class PoiMenuCard : Behaviour
{
    public CustomRawImage itemImage = null!;
    public Image itemBackgroundImage = null!;
    public Text cardNumberText = null!, cardRarityText = null!, probabilityText = null!;
    public mItemBlueprint? data { get; private set; }

    public void Show(string? name)
    {
        owner.SetActive(true);
        // data is set even when the lookup fails, so it is null for an unknown name; all that
        // follows needs the blueprint.
        if ((data = Common.GetItemByName(name)) is null) return;
        Common.SetCardTexture(name, itemImage);
        itemBackgroundImage.color = data.type.GetColor();
        cardNumberText.text = "No." + data.cardNumber;
        cardRarityText.text = $"{data.cardRarity}";
        probabilityText.text = "?%";
    }
}

public sealed class PoiMenuStageIcon : Behaviour
{
    /// <summary>
    /// Background of stages that are neither completed nor current.
    /// </summary>
    static readonly SkiaSharp.SKColor Ahead = new(184, 175, 154);

    public Image iconImage = null!, circleImage = null!, backgroundImage = null!;

    public void Show(mPoiStage stage, bool isCurrent)
    {
        // The current stage counts as reached before it is completed, so it gets its colour and
        // circle like those behind it.
        var (type, isReached) = (stage.stage.type, stage.completed || isCurrent);
        iconImage.picture = type.GetIcon();
        circleImage.color = type.GetColor();
        backgroundImage.color = isReached ? type.GetColor() : Ahead;
        circleImage.owner.SetActive(isReached);
        owner.SetActive(true);
    }
}

public sealed class PoiMenuMonster : Behaviour
{
    public CustomRawImage monsterImage = null!;
    public void Show(string? name) => owner.SetActive(true);
}

public sealed class PoiMenuPlayer : Behaviour
{
    public CustomRawImage playerImage = null!;
    public void Show(string? name) => owner.SetActive(true);
}

public sealed class PoiMenuBanner : Behaviour { public CustomRawImage image = null!; }
