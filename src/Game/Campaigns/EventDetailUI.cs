namespace Streetlore;

/// <summary>What is going on.</summary>
public sealed class EventDetailUI : EventPages<EventDetailUI>;
/// <summary>A second page of what is going on: one may lead to the other.</summary>
public sealed class EventDetailUI2 : EventPages<EventDetailUI2>;

/// <summary>A page for each event, turned by the finger or by the button.</summary>
public abstract class EventPages<T> : BaseUI<T> where T : EventPages<T>
{
    public List<EventDetail> items = [];
    public List<ListDot> dots = [];
    public ScrollView scrollRect = null!;
    public Text buttonText = null!;
    public SceneObject closeButton = null!;

    List<mCampaignIcon> list = [];
    int index;

    /// <param name="data">None for all events of the day.</param>
    /// <param name="opensByItself">The player has not asked for it.</param>
    public void Show(mCampaignIcon? data, bool opensByItself)
    {
        list = data is not null ? [data] : ViewModel.Instance.GetActiveCampaignIcons() ?? [];
        Show(0.3f);
        index = 0;
        WidgetList.Show(items, list, (page, icon) => page.Show(icon, EventDetail.Width, lazy: false));
        WidgetList.Show(dots, list.Count > 1 ? list : [], (_, _) => { });
        UpdateDot();
        if (!opensByItself && data is not null) AnalyticsService.CampaignIcon(data.name);
        closeButton.SetActive(data?.layoutData?.disableCloseButton != true);
    }

    public void UpdateDot()
    {
        if (list.Count > 1) foreach (var (i, dot) in dots.Take(list.Count).Index()) dot.SetIsCurrent(i == index);
        buttonText.text = index >= list.Count - 1 ? "close".Tr() : "next_page".Tr();
    }

    public void OnScroll(float progress)
    {
        var page = (int)MathF.Round(progress * (list.Count - 1));
        if (page == index || page < 0 || page >= list.Count) return;
        index = page;
        UpdateDot();
    }

    public void OnPressNext()
    {
        if (index >= list.Count - 1) Hide(0.3f);
        else scrollRect.ScrollTo((index + 1f) / (list.Count - 1), 0.3f);
    }
}

/// <summary>One page of pictures and texts.</summary>
public sealed class EventDetail : Behaviour
{
    public const float Width = 332;

    public Text nameText = null!;
    public List<EventDetailImage> images = [];
    public List<EventDetailText> texts = [];

    mCampaignIcon data = null!;
    float width = Width;
    bool lazy;

    /// <param name="lazy">Stays empty until <see cref="Setup"/>.</param>
    public void Show(mCampaignIcon data, float width, bool lazy)
    {
        (this.data, this.width, this.lazy) = (data, width, lazy);
        owner.SetActive(true);
        nameText.Say(data.displayName.GetValue());
        if (lazy) EventBlocks.Show([], images, texts, width);
        else _Setup();
    }

    void _Setup() => EventBlocks.Show(data.GetData(), images, texts, width);

    public void Setup()
    {
        if (!lazy) return;
        lazy = false;
        _Setup();
    }
}
