/*
 * Shows an event as a list of blocks, each with a template chosen by its type. InitContainer asks
 * NewEventDetailItem.Of for the template and a first height, and InitItem hands the block to the
 * row. Blocks whose real height depends on their content, such as a loaded picture or a measured
 * text, correct it afterwards through SetHeight, which resizes the container around them. Pressing
 * a block or a single picture with a code passes that code to SceneController.
 */
namespace Streetlore;

/// <summary>What is going on, told in blocks: pictures, texts, dates, and a look into a book.</summary>
public sealed class NewEventDetailUI : BaseSlideUpUI<NewEventDetailUI>
{
    public QimListView listView = null!;
    public Text titleText = null!;
    mCampaignIcon data = null!;

    protected override void Created()
    {
        base.Created();
        listView.Setup(false, true);
    }

    public void Show(mCampaignIcon data)
    {
        // Set before the list is built, because both row callbacks read their blocks from it.
        this.data = data;
        Show(0.3f);
        titleText.text = data.displayName.GetValue() ?? "";
        UpdateLayout();
    }

    /// <summary>A row is made for its kind of block, so another page has rows of its own.</summary>
    public void UpdateLayout() => listView.UpdateListView(data.data2.Count, InitContainer, scrollToFront: true, removeAll: true);

    public void InitContainer(int index)
    {
        var width = Common.GetScreenSize().X;
        // Heights based on DesignWidth grow with the screen: at a width of 750 an image starts at
        // 222 and a text at 40, while a date stays at 87. An unknown type becomes a banner.
        var (template, height) = NewEventDetailItem.Of(data.data2[index], width);
        listView.AddPlace(index, template, width, height, InitItem);
    }

    public void InitItem(int index, SceneObject item)
    {
        // Guards against a row index that the present page no longer has.
        if (index < data.data2.Count) item.Get<NewEventDetailItem>()!.Show(data.data2[index]);
    }
}

/// <summary>A block. One with a code is as good as a sign with that code on it.</summary>
public abstract class NewEventDetailItem : Behaviour
{
    protected mCampaignIconData2 data { get; private set; } = null!;

    /// <summary>As wide as the pages were drawn.</summary>
    protected const float DesignWidth = 375;

    /// <summary>The template of each kind of block, and its height before it knows its own.</summary>
    public static (string Template, float Height) Of(mCampaignIconData2 block, float width = DesignWidth) => block.type switch
    {
        "image" => (nameof(NewEventDetailBanner), width / DesignWidth * 111),
        "text" => (nameof(NewEventDetailText), width / DesignWidth * 20),
        "date" => (nameof(NewEventDetailDate), 87),
        "padding" => (nameof(NewEventDetailPadding), block.padding),
        "catalog" => (nameof(NewEventDetailCatalog), 275.5f),
        "images" => (nameof(NewEventDetailImages), width / DesignWidth * 50),
        _ => (nameof(NewEventDetailBanner), width / DesignWidth * 107),
    };

    public virtual void Show(mCampaignIconData2 data)
    {
        this.data = data;
        owner.SetActive(true);
    }

    public void OnPress() { if (data.code.NotEmpty()) SceneController.HandleQr(data.code); }

    /// <summary>
    /// Read from the parent, whose size the list sets, so a block needs a parent with a rect before
    /// it asks for its width.
    /// </summary>
    protected float width => owner.parent!.rect!.width;
    /// <summary>
    /// Resizes the container and not the block itself, which makes the list move the rows around
    /// it. Without a container nothing happens.
    /// </summary>
    protected void SetHeight(float height) => owner.parent?.Get<ListItemContainer>()?.UpdateSize(width, height);
    /// <summary>Once the frame has given everything its size.</summary>
    protected void SetHeightOf(CanvasRect block) => Common.Delay(1, () => { if (this.IsAlive() && owner.active) SetHeight(block.height); });
}

public sealed class NewEventDetailBanner : NewEventDetailItem
{
    /// <summary>A model stands in its field; a photo brings its own height.</summary>
    const float ModelHeight = 190;
    public CustomRawImage image = null!;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        // The size of a picture is unknown until it has loaded, so the height is corrected in the
        // callback.
        image.SetImageUrl(data.image, () =>
        {
            // A photo keeps its proportions: 1000 by 500 at a width of 375 gives 187.5. Without a
            // texture the first height stays.
            if (image.texture is { } picture) SetHeight(picture.isPhoto ? width * picture.height / picture.width : ModelHeight);
        });
    }
}

public sealed class NewEventDetailText : NewEventDetailItem
{
    public Text text = null!;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        text.text = (data.text.GetValue() ?? "").Replace("\\n", "\n");
        // The style comes before the measuring, since it can change how high the text is.
        text.ApplyTextStyle(data.textStyle);
        SetHeightOf(text.rect);
    }
}

public sealed class NewEventDetailDate : NewEventDetailItem
{
    public Text yearText1 = null!, dateText1 = null!, timeText1 = null!, yearText2 = null!, dateText2 = null!, timeText2 = null!;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        (yearText1.text, dateText1.text, timeText1.text) = (Line(data.fromDate, 0), Line(data.fromDate, 1), Line(data.fromDate, 2));
        (yearText2.text, dateText2.text, timeText2.text) = (Line(data.toDate, 0), Line(data.toDate, 1), Line(data.toDate, 2));
    }

    /// <summary>
    /// A date may come with fewer than three lines; the missing ones stay blank instead of failing.
    /// </summary>
    static string Line(List<mLocaleText> lines, int i) => lines.ElementAtOrDefault(i)?.GetValue() ?? "";
}

public sealed class NewEventDetailPadding : NewEventDetailItem
{
    public SceneObject rt = null!;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        // Only the height changes. The container already has the same height from Of, so no
        // SetHeight is needed.
        rt.rect!.sizeDelta = rt.rect.sizeDelta with { Y = data.padding };
    }
}

/// <summary>A book, and how much of it the player has found.</summary>
public sealed class NewEventDetailCatalog : NewEventDetailItem
{
    public CustomRawImage bannerImage = null!;
    public Text buttonText = null!;
    mCatalogBook? book;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        if (ViewModel.Instance.playerCatalogs is not null)
        {
            UpdateLayout();
            return;
        }
        // Hidden while the player's catalogs load, so that no old book or count is seen;
        // UpdateLayout switches it on again.
        owner.SetActive(false);
        ViewModel.Instance.GetUserCatalogs(() => { if (this.IsAlive()) UpdateLayout(); });
    }

    public void UpdateLayout()
    {
        // Looked up by name on each update. An unknown name hides the block and folds its
        // container to 0, so that no gap is left in the page.
        book = DataCollection.GetCatalogBookByName(data.catalogName);
        owner.SetActive(book is not null);
        if (book is null)
        {
            SetHeight(0);
            return;
        }
        bannerImage.SetImageUrl(book.image);
        buttonText.text = $"{"NewCatalogUI__collected".Tr()}: {book.GetCollectedCount()}/{book.GetTotalCount()}";
    }

    public void OnPressButton() { if (book is not null) NewCatalogDetailUI.Instance.Show(book); }
}

/// <summary>Pictures side by side, each in its own size.</summary>
public sealed class NewEventDetailImages : NewEventDetailItem
{
    public List<NewEventDetailImage> images = [];
    public LayoutGroup layoutGroup = null!;

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        WidgetList.Show(images, data.images, (image, entry) => image.Show(entry));
        layoutGroup.spacing = new(data.padding);
        // Max fails on an empty list of numbers, so the appended 0 gives a block without pictures
        // the height 0.
        var highest = data.images.Select(image => image.height).Append(0).Max();
        // The pictures' heights are meant for DesignWidth and are scaled to the real one: a
        // highest of 100 at a width of 750 makes the row 200 high. The width is read after the
        // delay, when the layout has been done.
        Common.Delay(1, () => { if (this.IsAlive() && owner.active) SetHeight(width / DesignWidth * highest); });
    }
}

public sealed class NewEventDetailImage : Behaviour
{
    public CustomRawImage image = null!;
    mCampaignIconDataImage data = null!;

    public void Show(mCampaignIconDataImage data)
    {
        this.data = data;
        owner.SetActive(true);
        // The entry brings its own size, so the space is right before the picture has loaded.
        rect.sizeDelta = new(data.width, data.height);
        image.SetImageUrl(data.imageUrl);
    }

    public void OnPress() { if (data.code.NotEmpty()) SceneController.HandleQr(data.code); }
}

/// <summary>A block for the best players. Its rows wait for a kind of block that fills them.</summary>
public sealed class NewEventDetailRanking : NewEventDetailItem
{
    const int Rows = 3;
    public Text titleText = null!, bottomText = null!;
    public List<NewStageRankingListItem> largeItems = [], smallItems = [];

    public override void Show(mCampaignIconData2 data)
    {
        base.Show(data);
        titleText.text = "TITLE";
        foreach (var rows in (List<NewStageRankingListItem>[])[largeItems, smallItems])
        {
            // Growing comes before hiding, so that rows made just now are hidden with the others.
            WidgetList.Grow(rows, Rows);
            WidgetList.HideAll(rows);
        }
        bottomText.Say("TEXT");
    }
}

/// <summary>How to take part, one step after the other.</summary>
public sealed class NewEventDetailSteps : NewEventDetailItem { public List<NewEventDetailStepsItem> items = []; }

public sealed class NewEventDetailStepsItem : Behaviour
{
    public Text numberText = null!, titleText = null!, descriptionText = null!, actionButtonText = null!;
    public CustomRawImage bannerImage = null!;
    public SceneObject actionButton = null!, moreGroup = null!;

    public void OnPressGo() { }
    public void OnPressMore() { }
}
