using SkiaSharp;

namespace Streetlore;

/// <summary>Who cheers most, this week and ever.</summary>
public sealed class SuperFansDetailPanelRanking : Behaviour
{
    /// <summary>One of the two lists, as far as it has been read, and the player's own place in it.</summary>
    sealed class Board(string? type)
    {
        public readonly string? type = type;
        public readonly List<mPlayerRanking> rows = [];
        public int own;
        public int last => rows.LastOrDefault()?.index ?? 0;
    }

    const int Weekly = 0;
    const int PauseBeforePage = 300;
    const float RowHeight = 64;

    public QimListView listView = null!;
    public QimTabBar3 tabBar = null!;
    public Text yourRankingTitleText = null!, yourRankingText = null!, remainDayText = null!;
    public SceneObject remainDayDividerObject = null!, noRankingGroup = null!;
    public ScrollRectLoadMore scrollRectLoadMore = null!;

    Board[] _boards = [new("week"), new(null)];
    int selectedTabIndex;
    string fanID = "";
    bool tabBarSetedUp;

    Board Shown => _boards[selectedTabIndex];

    protected override void Created() => scrollRectLoadMore.onLoadMore = () => GetRankings(Shown);

    public void Setup(string fanID)
    {
        (this.fanID, selectedTabIndex, _boards) = (fanID, Weekly, [new("week"), new(null)]);
        if (tabBarSetedUp) tabBar.Reset();
        else
        {
            QimTabBar3.Data Tab(string key, int index) => new(("SuperFansDetailPanel__" + key).Tr(), () => OnPressTabBar(index), "ffffff",
                "176180", false);
            tabBar.Show([Tab("weekly", 0), Tab("world", 1)]);
            tabBarSetedUp = true;
        }
        noRankingGroup.SetActive(false);
        listView.ClearAllListItemContainer();
        UpdateSummary();
        LoadingUI.Instance.Show(0.3f);
        GetRankings(Shown);
    }

    void GetRankings(Board board) => Common.Delay(PauseBeforePage, () =>
    {
        if (!this.IsAlive() && LoadingUI.HasInstance) LoadingUI.Instance.Hide(0.3f);      // the page has been closed again at once
        if (!this.IsAlive() || !_boards.Contains(board)) return;
        LoadingUI.Instance.Show(0.3f);
        var last = board.last;
        ViewModel.Instance.GetPlayerRanking(fanID, last, board.type, page =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (!this.IsAlive() || !_boards.Contains(board)) return;           // another star has the panel now
            if (board.last != last) return;                                    // pulled twice: the page is there
            board.own = page.playerRank;
            board.rows.AddRange(page.ranking ?? []);
            if (board == Shown) ShowRows(scrollToFront: false);
        });
    });

    void ShowRows(bool scrollToFront)
    {
        noRankingGroup.SetActive(Shown.rows.Count == 0);
        listView.Show(Shown.rows.Count, "SuperFansDetailPanelRankingListItem", Common.GetScreenSize().X, RowHeight, InitItem,
            scrollToFront);
        UpdateSummary();
        var view = listView.scrollRect!;
        view.inertia = false;                               // what was thrown would fly on through the new rows
        scrollRectLoadMore.LoadMoreCompleted();
        Common.Delay(100, () => { if (view.IsAlive()) view.inertia = true; });
    }

    void InitItem(int index, SceneObject item)
    {
        if (index < Shown.rows.Count) item.Get<SuperFansDetailPanelRankingListItem>()!.Show(Shown.rows[index]);
    }

    public void OnPressTabBar(int index)
    {
        if (index != selectedTabIndex)
        {
            selectedTabIndex = index;
            listView.ClearAllListItemContainer();
            if (Shown.rows.Count > 0) ShowRows(scrollToFront: true);
            else GetRankings(Shown);
        }
        UpdateSummary();
    }

    void UpdateSummary()
    {
        var isWeekly = selectedTabIndex == Weekly;
        yourRankingTitleText.text = (isWeekly ? "SuperFansDetailPanel__weekly_rank" : "SuperFansDetailPanel__world_rank").Tr();
        yourRankingText.text = Shown.own > 0 ? $"{Shown.own}" : "";
        remainDayDividerObject.SetActive(isWeekly);
        remainDayText.owner.parent!.SetActive(isWeekly);
        if (isWeekly) remainDayText.text = Common.GetExpiryDateString(EndOfWeek(TimeService.Now), "");
    }

    /// <summary>The next Monday, as it begins.</summary>
    public static DateTime EndOfWeek(DateTime now)
    {
        var days = (8 - (int)now.DayOfWeek) % 7;
        return now.Date.AddDays(days == 0 && now.TimeOfDay > TimeSpan.Zero ? 7 : days);
    }
}

public sealed class SuperFansDetailPanelRankingListItem : ListItem
{
    static readonly SKColor RankColor = new(23, 97, 128);

    public List<SceneObject> rankingBadges = [];
    public Text rankingText = null!, nameText = null!, scoreText = null!;
    public CustomRawImage profileImage = null!;
    public SceneObject isMeGroup = null!;

    public void Show(mPlayerRanking data)
    {
        Show();
        foreach (var (i, badge) in rankingBadges.Index()) badge.SetActive(i == data.rank - 1);
        rankingText.text = $"{data.rank}";
        rankingText.color = data.rank is >= 1 and <= 3 ? SKColors.White : RankColor;
        profileImage.owner.parent!.SetActive(data.profileImage.NotEmpty());
        if (data.profileImage.NotEmpty()) profileImage.SetImageUrl(data.profileImage);
        nameText.text = data.name ?? "";
        scoreText.text = $"{data.points}";
        isMeGroup.SetActive(data.playerID == ViewModel.PlayerID);
    }
}
