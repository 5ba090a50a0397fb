/*
 * Lists the catalog books with the player's progress and opens one as a page of folding sections.
 * NewCatalogUI loads the player's catalogs if they are missing, sorts the books into lists, one
 * for each tab, or into a single list for chosen fan categories, and shows the current one. A
 * pressed book goes to NewCatalogDetailUI, which splits its entries into things and memories and
 * works out the height of each section before the row is made. The detail list item then fills its
 * section with cards and folds or unfolds it. The last two classes show entries in rows of several
 * cells.
 */
namespace Streetlore;

/// <summary>The books that the player fills with what they find: all of them, or those of some stars.</summary>
public sealed class NewCatalogUI : BaseUI<NewCatalogUI>
{
    const string OwnBooks = "qim";

    public QimListView listView = null!;
    public SceneObject categoryGroup = null!, nothingHere = null!;
    public List<NewCatalogCategoryButton> categoryButtons = [];

    /// <summary>
    /// One list for each tab, or a single one when fan categories are set; currentCategoryIndex
    /// points into it.
    /// </summary>
    List<List<mCatalogBook>> catalogBooksList = [];
    List<string?> targetFanCategories = [];
    int currentCategoryIndex;

    public void Show(List<string?>? targetFanCategories)
    {
        // Null keeps the categories of the last call, while an empty list goes back to all books
        // and their tabs.
        if (targetFanCategories is not null) this.targetFanCategories = targetFanCategories;
        Show(0.3f);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        categoryGroup.SetActive(targetFanCategories.Count == 0);
        nothingHere.SetActive(false);
        // Counts and progress rest on the player's catalogs, so the list is built after these are
        // there.
        if (ViewModel.Instance.playerCatalogs is not null)
        {
            UpdateLayout();
            return;
        }
        Cover.Over(this, next => ViewModel.Instance.GetUserCatalogs(next), UpdateLayout);
    }

    public void UpdateLayout()
    {
        // Chosen categories give a single list, and the index goes back to 0 with it: a tab index
        // of 1 left from before would lie outside.
        if (targetFanCategories.Count > 0)
            (catalogBooksList, currentCategoryIndex) = ([ViewModel.Instance.GetCatalogBooksByFanCategories(targetFanCategories)], 0);
        else
        {
            var books = DataCollection.GetAllActiveCatalogBooks();
            // The order must match the tab titles below: index 0 takes the books of other
            // categories, index 1 those named by OwnBooks.
            catalogBooksList = [books.FindAll(book => book.categoryName != OwnBooks), books.FindAll(book => book.categoryName == OwnBooks)];
            WidgetList.Show(categoryButtons, ["NewCatalogUI__cooperation", "NewCatalogUI__lurandi"],
                (button, key) => button.Show(categoryButtons.IndexOf(button), key.Tr(), OnPressCategory));
            // Runs after the buttons are shown, and again on each change of tab, because
            // UpdateLayout is the one place that marks the current one.
            foreach (var (i, button) in categoryButtons.Index()) button.SetCurrent(i == currentCategoryIndex);
        }
        // The row callback holds on to this very list, so its indices keep fitting the rows even
        // after catalogBooksList is replaced.
        var shown = catalogBooksList[currentCategoryIndex];
        listView.Show(shown.Count, nameof(NewCatalogListItem), Common.GetScreenSize().X - 11, 107, (index, item) =>
        {
            if (index < shown.Count) item.Get<NewCatalogListItem>()!.Show(shown[index]);
        });
        nothingHere.SetActive(shown.Count == 0);
    }

    public void OnPressCategory(int index)
    {
        // A press on the current tab would only build the same list again.
        if (index == currentCategoryIndex) return;
        currentCategoryIndex = index;
        UpdateLayout();
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        AssetController.Instance.Release(nameof(NewCatalogListItem));
    }
}

public sealed class NewCatalogCategoryButton : Behaviour
{
    public Text titleText = null!;
    public QimButton qimButton = null!;
    int index;
    Action<int>? onPress;

    /// <summary>
    /// The index is handed back unchanged on a press, which is how one handler can serve all the
    /// tabs.
    /// </summary>
    public void Show(int index, string title, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        owner.SetActive(true);
        titleText.text = title;
    }

    public void SetCurrent(bool isCurrent)
    {
        owner.Wear(isCurrent ? "line-tab-current" : "line-tab");
        qimButton.SetSelectedSprite(isCurrent);
    }

    public void OnPress() => onPress?.Invoke(index);
}

public sealed class NewCatalogListItem : ListItem
{
    public CustomRawImage bannerImage = null!;
    public Text collectedText = null!, subNameText = null!, nameText = null!;
    public SceneObject completedObject = null!, relatedMissionIcon = null!;
    public Image progressBar = null!;
    mCatalogBook data = null!;

    public void Show(mCatalogBook data)
    {
        this.data = data;
        Show();
        UpdateCollectedCountText();
        bannerImage.SetImageUrl(data.image);
        subNameText.Say(data.GetMerchantName());
        nameText.Say(data.displayName.GetValue());
        // Uses the same search as the detail page, so the icon appears on books whose page offers
        // the button for missions.
        relatedMissionIcon.SetActive(NewCatalogDetailUI.RelatedMissions(data).Count > 0);
    }

    public void UpdateCollectedCountText()
    {
        var (collected, all) = (data.GetCollectedCount(), data.GetTotalCount());
        collectedText.text = $"{"NewCatalogUI__collected".Tr()} {collected}/{all}";
        // A book without entries gets an empty bar instead of a division by zero. The cast keeps
        // the fraction: 3 of 12 fills 0.25.
        progressBar.fill = all == 0 ? 0 : (float)collected / all;
        // Without the check for more than 0, an empty book would count as complete with 0 of 0.
        completedObject.SetActive(all > 0 && collected >= all);
    }

    public void OnPress() => NewCatalogDetailUI.Instance.Show(data);
}

/// <summary>One book, with a place for everything that belongs in it.</summary>
public sealed class NewCatalogDetailUI : BaseUI<NewCatalogDetailUI>
{
    const int CardsInRow = 4;
    /// <summary>
    /// CardHeight has a twin in NewCatalogDetailListItem, which makes the cards. Both must change
    /// together, or the height worked out here no longer fits the cards.
    /// </summary>
    const float Width = 343, TitleHeight = 56, CardHeight = 111, Gap = 15, Foot = 16;

    /// <summary>A part of the book: things, or memories.</summary>
    public sealed record ListItemData(Picture icon, string title, List<mCatalog> list);

    /// <summary>From an untouched book to a full one.</summary>
    public List<Picture> progressBgSprites = [];
    public Picture itemSprite = null!, memoryCardSprite = null!;
    public QimListView listView = null!;
    public CustomRawImage bannerImage = null!;
    public Text subNameText = null!, nameText = null!, progressText = null!, progressPercentText = null!, progressPercentText2 = null!;
    public Image progressBg = null!, progressBar = null!;
    public SceneObject relatedMissionButton = null!;

    List<ListItemData> listItemData = [];
    List<mCampaignMission> relatedMissions = [];

    /// <summary>
    /// Looks up each name that the book gives among the generic missions, in the book's order.
    /// Names without a match drop out, and a book without data or names gives an empty list.
    /// </summary>
    public static List<mCampaignMission> RelatedMissions(mCatalogBook book)
        => [.. from name in book.data?.relatedMissionCampaignNames ?? []
               from mission in DataCollection.GetGenericMissions()
               where mission.campaignMission?.name == name
               select mission.campaignMission];

    /// <summary>
    /// Gives a level from 0 to 5, tested from the top down: 0 percent is 0, 1 is 1, 74 is 3 and 100
    /// is 5. It picks both the background and the text key, so progressBgSprites needs six pictures
    /// and there must be a text for each level.
    /// </summary>
    public static int Level(int percent) => percent switch { >= 100 => 5, >= 75 => 4, >= 50 => 3, >= 25 => 2, > 0 => 1, _ => 0 };

    public void Show(mCatalogBook data)
    {
        Show(0.3f);
        bannerImage.SetImageUrl(data.image);
        subNameText.Say(data.GetMerchantName());
        nameText.Say(data.displayName.GetValue());

        // An entry without data is not a memory and therefore lands among the things.
        var memories = data.catalogs.FindAll(entry => entry.data?.type == Item.Type.Memory);
        List<ListItemData> sections =
        [
            new(itemSprite, "NewCatalogDetailUI__item".Tr(), [.. data.catalogs.Except(memories)]),
            new(memoryCardSprite, "NewCatalogDetailUI__memory_card".Tr(), memories),
        ];
        // Empty sections are left out here, so the list indices used by InitContainer and InitItem
        // count the remaining ones: a book of memories alone has them at index 0.
        listItemData = sections.FindAll(section => section.list.Count > 0);

        var percent = data.GetProgress();
        var level = Level(percent);
        progressBg.picture = progressBgSprites[level];
        progressText.text = $"NewCatalogDetailUI__progress_text{level}".Tr();
        progressPercentText.text = progressPercentText2.text = $"{percent}";
        progressBar.fill = percent / 100f;
        relatedMissions = RelatedMissions(data);
        relatedMissionButton.SetActive(relatedMissions.Count > 0);
        UpdateLayout();
    }

    /// <summary>Another book has sections of other heights.</summary>
    public void UpdateLayout() => listView.UpdateListView(listItemData.Count, InitContainer, scrollToFront: true, removeAll: true);

    /// <summary>
    /// Rounds the cards up to full rows and adds title, foot and the gaps between rows. 4 cards
    /// make 1 row and 111 + 56 + 16 = 183; 9 cards make 3 rows and 333 + 56 + 16 + 30 = 435.
    /// Sections hold at least one card, since empty ones have been dropped.
    /// </summary>
    public static float ExpandedHeight(int cards)
    {
        var rows = (cards + CardsInRow - 1) / CardsInRow;
        return CardHeight * rows + TitleHeight + Foot + Gap * (rows - 1);
    }

    public void InitContainer(int index)
    {
        // The container needs both heights from the start: this one for the open section and
        // TitleHeight for the folded one.
        var height = ExpandedHeight(listItemData[index].list.Count);
        listView.listItemContainers.Add(AssetController.Instance.GetCollapseListItemContainer(
            index, listView.scrollRect!, listView.content!, nameof(NewCatalogDetailListItem), Width, height, TitleHeight, InitItem));
    }

    public void InitItem(int index, SceneObject item)
    {
        if (index >= listItemData.Count) return;
        var section = listItemData[index];
        item.Get<NewCatalogDetailListItem>()!.Show(listView.scrollRect!, section.icon, section.title, section.list);
    }

    public void OnPressRelatedMission()
    {
        // A single mission opens directly and several go to the popup. The button is hidden when
        // there are none, so the list is not empty here.
        if (relatedMissions.Count == 1) Common.HandleRedirect("campaignDetails", relatedMissions[0].name);
        else MissionListPopupUI.Instance.Show(relatedMissions);
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        // The page uses two templates, one for the sections and one for the cards inside them, and
        // lets go of both.
        foreach (var row in (string[])[nameof(NewCatalogDetailListItem), nameof(NewCatalogDetailCard)])
            AssetController.Instance.Release(row);
    }
}

/// <summary>A part of a book that folds under its title.</summary>
public sealed class NewCatalogDetailListItem : ListItem
{
    const float CardWidth = 74, CardHeight = 111;

    public Picture expandIcon = null!, collapseIcon = null!;
    public Image typeImage = null!, expandedImage = null!;
    public Text titleText = null!;
    public SceneObject gridLayoutGroup = null!;
    List<mCatalog> catalogs = [];

    public bool isExpanded { get; private set; } = true;
    /// <summary>
    /// False while the section is folding or unfolding, so that a second press cannot start the
    /// opposite movement halfway.
    /// </summary>
    public bool titleCanPress { get; private set; } = true;

    public void Show(ScrollView scrollRect, Picture typeIcon, string title, List<mCatalog> catalogs)
    {
        Show();
        (this.catalogs, isExpanded, titleCanPress) = (catalogs, true, true);
        (typeImage.picture, expandedImage.picture, titleText.text) = (typeIcon, collapseIcon, title);
        // Cards of the section shown before must go first. The loop walks over a copy, because
        // removing a container can change the children it is reading.
        foreach (var old in gridLayoutGroup.children.ToArray()) old.Get<ListItemContainer>()?.Remove();
        for (var i = 0; i < catalogs.Count; i++)
            AssetController.Instance.GetListItemContainer(i, scrollRect, gridLayoutGroup, nameof(NewCatalogDetailCard), CardWidth, CardHeight,
                InitItem, false);
    }

    public void InitItem(int index, SceneObject obj) { if (index < catalogs.Count) obj.Get<NewCatalogDetailCard>()!.Show(catalogs[index]); }

    /// <summary>Its upper edge stays where it is while the lower one comes or goes.</summary>
    public void OnPressTitle()
    {
        // The container that moves sits on the parent of this row; without one the press does
        // nothing, and the state stays as it was.
        if (!titleCanPress || owner.parent?.Get<CollapseListItemContainer>() is not { } container) return;
        titleCanPress = false;
        isExpanded = !isExpanded;
        expandedImage.picture = isExpanded ? collapseIcon : expandIcon;
        // Folded is passed in both directions and opens the title to presses again when the
        // movement is done.
        if (isExpanded) container.Expand(Folded);
        else container.Collapse(Folded);
    }

    void Folded() => titleCanPress = true;
}

/// <summary>A thing that the player has had once, or its empty place.</summary>
public sealed class NewCatalogDetailCard : ListItem
{
    public CardItem cardItem = null!;
    mCatalog data = null!;

    public void Show(mCatalog data)
    {
        this.data = data;
        Show();
        // Any player entry is enough for the card to show here, whereas CatalogDetailItem also
        // asks for a count above 0.
        cardItem.owner.SetActive(data.GetPlayerCatalog() is not null);
        if (cardItem.owner.active && data.data is { } item) cardItem.Show(item, showVoiceIcon: true);
    }

    /// <summary>
    /// An empty place does not react, nor does an entry without an item behind it.
    /// </summary>
    public void OnPress() { if (cardItem.owner.active && data.data is { } item) CardUI.Instance.Show(item); }
}

/// <summary>An entry in lists that have several things a row: there a press leads to the back of the card.</summary>
public sealed class CatalogDetailItem : CustomUIObject
{
    public CardItem card = null!;
    /// <summary>Nothing is marked as new yet.</summary>
    public SceneObject newObject = null!;
    public Button button = null!;
    mCatalog data = null!;

    public void Show(mCatalog data)
    {
        this.data = data;
        owner.SetActive(true);
        // A missing player entry compares as false, so it counts as not owned. The check on
        // data.data is part of this because the card, and OnPress behind the button, use it
        // without asking again.
        var isOwn = data.GetPlayerCatalog()?.count > 0 && data.data is not null;
        (button.enabled, newObject.active) = (isOwn, false);
        card.owner.SetActive(isOwn);
        if (isOwn) card.Show(data.data!);
    }

    public void OnPress() => CardDetailUI.Instance.Show(data.data!);
}

public sealed class CatalogDetailRow : CustomListViewItem
{
    public List<CatalogDetailItem> listItem = [];

    public override void UpdateLayout(object data)
    {
        // The row must be given a List<mCatalog>; any other type fails at this cast.
        var entries = (List<mCatalog>)data;
        foreach (var (i, cell) in listItem.Index())
            if (i < entries.Count) cell.Show(entries[i]);
            else cell.owner.SetActive(false);
    }
}
