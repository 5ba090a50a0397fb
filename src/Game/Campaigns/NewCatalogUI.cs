namespace Streetlore;

/// <summary>The books that the player fills with what they find: all of them, or those of some stars.</summary>
public sealed class NewCatalogUI : BaseUI<NewCatalogUI>
{
    const string OwnBooks = "qim";

    public QimListView listView = null!;
    public SceneObject categoryGroup = null!, nothingHere = null!;
    public List<NewCatalogCategoryButton> categoryButtons = [];

    List<List<mCatalogBook>> catalogBooksList = [];
    List<string?> targetFanCategories = [];
    int currentCategoryIndex = -1;

    public void Show(List<string?>? targetFanCategories)
    {
        if (targetFanCategories is not null) this.targetFanCategories = targetFanCategories;
        Show(0.3f);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        categoryGroup.SetActive(targetFanCategories.Count == 0);
        nothingHere.SetActive(false);
        if (ViewModel.Instance.playerCatalogs is not null)
        {
            UpdateLayout();
            return;
        }
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.GetUserCatalogs(() =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (this.IsAlive()) UpdateLayout();
        });
    }

    public void UpdateLayout()
    {
        if (targetFanCategories.Count > 0) (catalogBooksList, currentCategoryIndex) = ([ViewModel.Instance.GetCatalogBooksByFanCategories(targetFanCategories)], 0);
        else
        {
            var books = DataCollection.GetAllActiveCatalogBooks();
            catalogBooksList = [books.FindAll(book => book.categoryName != OwnBooks), books.FindAll(book => book.categoryName == OwnBooks)];
            if (currentCategoryIndex < 0) currentCategoryIndex = catalogBooksList[0].Count > 0 ? 0 : 1;
            WidgetList.Show(categoryButtons, ["NewCatalogUI__cooperation", "NewCatalogUI__lurandi"], (button, key) => button.Show(categoryButtons.IndexOf(button), key.Tr(), OnPressCategory));
            foreach (var (i, button) in categoryButtons.Index()) button.SetCurrent(i == currentCategoryIndex);
        }
        var shown = catalogBooksList[currentCategoryIndex];
        listView.Show(shown.Count, nameof(NewCatalogListItem), Common.GetScreenSize().X, 107, (index, item) => { if (index < shown.Count) item.Get<NewCatalogListItem>()!.Show(shown[index]); });
        nothingHere.SetActive(shown.Count == 0);
    }

    void OnPressCategory(int index)
    {
        if (index == currentCategoryIndex) return;
        currentCategoryIndex = index;
        UpdateLayout();
    }
}

public sealed class NewCatalogCategoryButton : Behaviour
{
    public Text titleText = null!;
    int index;
    Action<int>? onPress;

    public void Show(int index, string title, Action<int> onPress)
    {
        (this.index, this.onPress) = (index, onPress);
        titleText.text = title;
    }

    public void SetCurrent(bool isCurrent) => owner.Wear(isCurrent ? "line-tab-current" : "line-tab");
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
        var (collected, all) = (data.GetCollectedCount(), data.GetTotalCount());
        collectedText.text = $"{"NewCatalogUI__collected".Tr()} {collected}/{all}";
        progressBar.fill = all == 0 ? 0 : (float)collected / all;
        completedObject.SetActive(all > 0 && collected >= all);
        bannerImage.SetImageUrl(data.image);
        subNameText.Say(data.GetMerchantName());
        nameText.Say(data.displayName.GetValue());
        relatedMissionIcon.SetActive(NewCatalogDetailUI.RelatedMissions(data).Count > 0);
    }

    public void OnPress() => NewCatalogDetailUI.Instance.Show(data);
}

/// <summary>One book, with a place for everything that belongs in it.</summary>
public sealed class NewCatalogDetailUI : BaseUI<NewCatalogDetailUI>
{
    public CustomRawImage bannerImage = null!;
    public Text subNameText = null!, nameText = null!, progressText = null!, progressPercentText = null!;
    public Image progressBar = null!;
    public SceneObject relatedMissionButton = null!;
    public List<NewCatalogDetailListItem> sections = [];
    List<mCampaignMission> relatedMissions = [];

    public static List<mCampaignMission> RelatedMissions(mCatalogBook book)
        => [.. from name in book.data?.relatedMissionCampaignNames ?? [] from mission in DataCollection.GetGenericMissions() where mission.campaignMission?.name == name select mission.campaignMission];

    /// <summary>From an untouched book, 0, to a full one, 5.</summary>
    public static int Level(int percent) => percent switch { >= 100 => 5, >= 75 => 4, >= 50 => 3, >= 25 => 2, > 0 => 1, _ => 0 };

    public void Show(mCatalogBook data)
    {
        Show(0.3f);
        bannerImage.SetImageUrl(data.image);
        subNameText.Say(data.GetMerchantName());
        nameText.Say(data.displayName.GetValue());
        var percent = data.GetProgress();
        progressText.text = $"NewCatalogDetailUI__progress_text{Level(percent)}".Tr();
        progressPercentText.text = $"{percent}%";
        progressBar.fill = percent / 100f;
        relatedMissions = RelatedMissions(data);
        relatedMissionButton.SetActive(relatedMissions.Count > 0);

        bool IsMemory(mCatalog entry) => entry.data?.type == Item.Type.Memory;
        List<(string Title, List<mCatalog> Entries)> kinds = [("item", data.catalogs.FindAll(entry => !IsMemory(entry))), ("memory_card", data.catalogs.FindAll(IsMemory))];
        WidgetList.Show(sections, kinds.FindAll(kind => kind.Entries.Count > 0), (section, kind) => section.Show(("NewCatalogDetailUI__" + kind.Title).Tr(), kind.Entries));
        RefreshContentFitters();
    }

    public void OnPressRelatedMission()
    {
        if (relatedMissions.Count == 1) Common.HandleRedirect("campaignDetails", relatedMissions[0].name);
        else MissionListPopupUI.Instance.Show(relatedMissions);
    }
}

/// <summary>A part of a book that folds under its title.</summary>
public sealed class NewCatalogDetailListItem : ListItem
{
    public Text titleText = null!;
    public SceneObject gridLayoutGroup = null!, expandedImage = null!, collapsedImage = null!;
    public List<NewCatalogDetailCard> cards = [];

    public void Show(string title, List<mCatalog> catalogs)
    {
        Show();
        titleText.text = title;
        Fold(isExpanded: true);
        WidgetList.Show(cards, catalogs, (card, entry) => card.Show(entry));
    }

    void Fold(bool isExpanded)
    {
        gridLayoutGroup.SetActive(isExpanded);
        expandedImage.SetActive(isExpanded);
        collapsedImage.SetActive(!isExpanded);
    }

    public void OnPressTitle() => Fold(!gridLayoutGroup.active);
}

/// <summary>A thing that the player has had once, or its empty place.</summary>
public sealed class NewCatalogDetailCard : ListItem
{
    public SceneObject cardItem = null!;
    public CustomRawImage itemImage = null!;
    public Text nameText = null!;
    mCatalog data = null!;

    public void Show(mCatalog data)
    {
        this.data = data;
        Show();
        var isKnown = data.GetPlayerCatalog() is not null;
        cardItem.SetActive(isKnown);
        if (!isKnown || data.data is not { } item) return;
        itemImage.SetItemImage(item);
        nameText.text = item.displayName.GetValue() ?? "";
    }

    public void OnPress() { if (cardItem.active && data.data is { } item) CardUI.Instance.Show(item); }
}
