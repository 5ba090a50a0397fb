/*
 * Shows the town's news as a list and opens each piece as an article or a web page. NewsUI asks
 * the ViewModel for the news when it is shown, and UpdateNews fills the list from the answer.
 * NewsListItem draws one headline, corrects the height of its place afterwards, and on a press
 * chooses between WebviewUI and NewsDetailUI. NewsDetailUI lays out the content blocks, and a
 * NewsDetailItem on each widget remembers where its block leads.
 */
namespace Streetlore;

/// <summary>The news of the town. Whoever has opened them has seen them.</summary>
public sealed class NewsUI : BaseUI<NewsUI>
{
    /// <summary>
    /// An entry with a picture starts 172 units taller (290.52 - 118.52); FitContainer later puts
    /// the measured height in place of either.
    /// </summary>
    const float Width = 375, Height = 118.52f, HeightWithPicture = 290.52f;

    public QimListView listView = null!;
    List<mNews> news = [];

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, true);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        ViewModel.Instance.GetNews(UpdateNews, true);
        Common.CheckAndShowTips(TipsType.notification);
        AnalyticsService.News();
    }

    void UpdateNews()
    {
        // The answer may come after the page is gone, or without any news; both leave the list as
        // it was.
        if (!this.IsAlive() || ViewModel.Instance.publicNews is not { } all) return;
        news = all;
        if (news.Count > 0)
        {
            // The stored value is the createdAt of the first entry, not an id, and it is written
            // before the red dots are updated so that they can take it into account.
            StorageService.SetString("lastNewsId", news[0].createdAt);
            Common.UpdateAllRedDots();
        }
        listView.UpdateListView(news.Count, InitContainer, false);
        RefreshContentFitters();
    }

    void InitContainer(int index)
        => listView.AddPlace(index, nameof(NewsListItem), Width, news[index].coverImage.IsEmpty() ? Height : HeightWithPicture, InitItem);

    /// <summary>
    /// The list may have been replaced by a shorter one since the place was made; an index beyond
    /// it draws nothing.
    /// </summary>
    void InitItem(int index, SceneObject item) { if (index < news.Count) item.Get<NewsListItem>()!.Show(news[index], ""); }
}

/// <summary>A headline, with its picture if it has one.</summary>
public sealed class NewsListItem : ListItem
{
    public CustomRawImage bannerImage = null!;
    public SceneObject? bannerObject;
    public Text dateText = null!, titleText = null!;
    mNews data = null!;
    string fanID = "";

    public void Show(mNews data, string fanID)
    {
        (this.data, this.fanID) = (data, fanID);
        Show();
        bannerObject?.SetActive(data.coverImage.NotEmpty());
        if (data.coverImage.NotEmpty()) bannerImage.SetImageUrl(data.coverImage);
        dateText.text = data.createdAt.ToDateTimeString() ?? "";
        titleText.text = data.subject.GetValue() ?? "";
        Common.Delay(1, FitContainer);
    }

    /// <summary>Headlines differ in length, and only now one knows how much.</summary>
    void FitContainer()
    {
        // After the delay the row may be destroyed, switched off or without a container; then no
        // size is touched.
        if (!this.IsAlive() || !owner.active || owner.parent?.Get<ListItemContainer>() is not { } container) return;
        container.UpdateSize(container.rect.width, rect.height);
        NewsUI.Here?.RefreshContentFitters();
    }

    /// <summary>Some news are only a page elsewhere.</summary>
    public void OnPress()
    {
        if (data.content.Find(block => block.type == "webview") is { } page) WebviewUI.Instance.Show(page.GetValue() ?? "");
        else NewsDetailUI.Instance.Show(data, fanID);
    }
}

/// <summary>An article: its texts and pictures in the order in which they were written, and buttons that lead on.</summary>
public sealed class NewsDetailUI : BaseUI<NewsDetailUI>
{
    const string UsualColor = "282828";
    const int UsualSize = 20;
    /// <summary>A model has no edges of its own.</summary>
    const float ModelHeight = 170;

    public CustomRawImage bannerImage = null!;
    public SceneObject noImageSafeAreaObject = null!, buttonGroup = null!;
    public Text dateText = null!, titleText = null!;
    public List<Text> contentDescriptionTexts = [];
    public List<CustomRawImage> contentImages = [];
    public List<CustomTextButton> buttons = [];

    public void Show(mNews data, string fromFanID)
    {
        bannerImage.owner.parent!.SetActive(data.coverImage.NotEmpty());
        noImageSafeAreaObject.SetActive(data.coverImage.IsEmpty());
        if (data.coverImage.NotEmpty()) bannerImage.SetImageUrl(data.coverImage);
        dateText.text = data.createdAt.ToDateTimeString() ?? "";
        titleText.text = data.subject.GetValue() ?? "";
        Lay(data.content);
        buttonGroup.SetActive(data.buttonData.Count > 0);
        // In each redirect, {{fanID}} becomes the id handed to Show; a missing redirect stays
        // null.
        WidgetList.Show(buttons, data.buttonData,
            (button, entry) => button.Show(new PopupUI.ActonButtonData(entry.buttonText?.GetValue() ?? "",
            () => Common.HandleRedirect(entry.redirect?.Replace("{{fanID}}", fromFanID), entry.data, entry.data2, entry.data3,
                entry.data4))));
        AnalyticsService.NewsDetail(data.subject.zh);
        Show(0.3f);
    }

    void Lay(List<mNewsContent> blocks)
    {
        WidgetList.Show(contentDescriptionTexts, blocks.FindAll(block => block.IsText), (text, block) =>
        {
            text.text = block.GetValue() ?? "";
            text.fontSize = block.fontSize == 0 ? UsualSize : block.fontSize;
            text.color = (block.color.IsEmpty() ? UsualColor : block.color).HexToColor(100);
            text.bold = block.bold;
            Tell(text.owner, block);
        });
        WidgetList.Show(contentImages, blocks.FindAll(block => block.IsImage), (image, block) =>
        {
            // A widget may still have the height of an earlier picture; it stays at 0 until Grow
            // knows the new one.
            image.rect.SetHeight(0);
            image.SetImageUrl(block.GetValue(), () => Grow(image));
            Tell(image.owner, block);
        });
        // Texts and pictures sit in separate lists, so each has its own cursor while i counts
        // places in the article: text, picture, text puts contentDescriptionTexts[0],
        // contentImages[0] and contentDescriptionTexts[1] at places 0, 1 and 2. This needs the
        // same filters and order as the two calls above.
        var (texts, pictures) = (0, 0);
        var shown = blocks.FindAll(block => block.IsText || block.IsImage);
        foreach (var (i, block) in shown.Index())
        {
            var widget = block.IsText ? contentDescriptionTexts[texts++].owner : contentImages[pictures++].owner;
            widget.SetParent(widget.parent, i);
        }
    }

    /// <summary>What cannot be loaded takes no place.</summary>
    void Grow(CustomRawImage image)
    {
        if (image.texture is not { } picture) return;
        // A photo keeps its proportions: 800 by 400 on a width of 300 gets a height of 150.
        image.rect.SetHeight(picture.isPhoto ? image.rect.width * picture.height / picture.width : ModelHeight);
        RefreshContentFitters();
    }

    /// <summary>
    /// A widget that already has a NewsDetailItem keeps it, and Setup overwrites the block it held
    /// before.
    /// </summary>
    static void Tell(SceneObject widget, mNewsContent block) => widget.GetOrAdd<NewsDetailItem>().Setup(block);
}

/// <summary>A block that may lead somewhere.</summary>
public sealed class NewsDetailItem : Behaviour
{
    mNewsContent? data;

    public void Setup(mNewsContent data) => this.data = data;
    public void OnPress() { if (data?.actionData is { } action) Common.HandleRedirect(action.redirect, action.data); }
}
