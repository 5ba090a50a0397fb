/*
 * Lists the players of one star in two rankings, weekly and overall, page by page, with the
 * player's own place. Setup starts a star with new empty lists and asks for the first weekly page;
 * the other tab loads when it is first chosen. Each list object also serves as the mark of its
 * request: a reply whose list is no longer one of the two fields belongs to an earlier Setup and
 * is dropped. Accepted pages go through ShowRows, which also renews the summary.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>Who cheers most, this week and ever.</summary>
public sealed class SuperFansDetailPanelRanking : Behaviour
{
    const int Weekly = 0;
    const int PauseBeforePage = 300;
    const float RowHeight = 64;

    public QimListView listView = null!;
    public QimTabBar3 tabBar = null!;
    public Text yourRankingTitleText = null!, yourRankingText = null!, remainDayText = null!;
    public SceneObject remainDayDividerObject = null!, noRankingGroup = null!;
    public ScrollRectLoadMore scrollRectLoadMore = null!;

    List<mPlayerRanking> weeklyRankings = [], allRankings = [];
    /// <summary>The player's own places.</summary>
    int weeklyRanking, allRanking;
    int selectedTabIndex;
    string fanID = "";
    /// <summary>
    /// The tab bar is built at the first Setup only; its handlers read the fields when pressed, so
    /// they suit later stars too.
    /// </summary>
    bool tabBarSetedUp;

    List<mPlayerRanking> Shown => selectedTabIndex == Weekly ? weeklyRankings : allRankings;

    protected override void Created()
    {
        listView.Setup(false, true);
        scrollRectLoadMore.onLoadMore = OnLoadMore;
    }

    public void Setup(string fanID)
    {
        (this.fanID, selectedTabIndex) = (fanID, Weekly);
        (weeklyRankings, allRankings, weeklyRanking, allRanking) = ([], [], 0, 0);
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
        // Shown already here, because GetRankings waits before it sends the request.
        LoadingUI.Instance.Show(0.3f);
        GetWeeklyRankings();
    }

    public void OnLoadMore()
    {
        if (selectedTabIndex == Weekly) GetWeeklyRankings();
        else GetAllRankings();
    }

    /// <summary>
    /// The list is fixed at the call and the lambda names the field for the own place, so a change
    /// of tab during the request can't mix up the two rankings.
    /// </summary>
    public void GetWeeklyRankings() => GetRankings(weeklyRankings, "week", own => weeklyRanking = own);
    public void GetAllRankings() => GetRankings(allRankings, null, own => allRanking = own);

    void GetRankings(List<mPlayerRanking> rows, string? type, Action<int> keepOwn) => Common.Delay(PauseBeforePage, () =>
    {
        if (!this.IsAlive()) LoadingUI.Here?.Hide(0.3f);      // the page has been closed again at once
        if (!IsWanted(rows)) return;
        LoadingUI.Instance.Show(0.3f);
        // If two pulls at 50 rows both ask for what follows the last index, the first reply makes
        // it 100, say, and the second finds 100 instead of 50 and is dropped.
        var known = rows.Count;
        ViewModel.Instance.GetPlayerRanking(fanID, rows.LastOrDefault()?.index ?? 0, type, page =>
        {
            LoadingUI.Here?.Hide(0.3f);
            if (!IsWanted(rows) || rows.Count != known) return;                // pulled twice: the page is there
            // Must come before ShowRows, whose UpdateSummary reads the own place.
            keepOwn(page.playerRank);
            rows.AddRange(page.ranking ?? []);
            // A page for the tab that is not open is kept without being drawn; OnPressTabBar shows
            // it later, as its list is no longer empty.
            if (rows == Shown) ShowRows(scrollToFront: false);
        });
    });

    /// <summary>Another star may have the panel by now.</summary>
    bool IsWanted(List<mPlayerRanking> rows) => this.IsAlive() && (rows == weeklyRankings || rows == allRankings);

    void ShowRows(bool scrollToFront)
    {
        noRankingGroup.SetActive(Shown.Count == 0);
        listView.Show(Shown.Count, "SuperFansDetailPanelRankingListItem", Common.GetScreenSize().X, RowHeight, InitItem,
            scrollToFront);
        UpdateSummary();
        var view = listView.scrollRect!;
        view.inertia = false;                               // what was thrown would fly on through the new rows
        scrollRectLoadMore.LoadMoreCompleted();
        Common.Delay(100, () => { if (view.IsAlive()) view.inertia = true; });
    }

    void InitItem(int index, SceneObject item)
    {
        if (index < Shown.Count) item.Get<SuperFansDetailPanelRankingListItem>()!.Show(Shown[index]);
    }

    public void OnPressTabBar(int index)
    {
        // A press on the tab already chosen keeps the rows and only renews the summary.
        if (index is 0 or 1 && index != selectedTabIndex)
        {
            selectedTabIndex = index;
            listView.ClearAllListItemContainer();
            noRankingGroup.SetActive(false);
            if (Shown.Count > 0) ShowRows(scrollToFront: true);
            else OnLoadMore();
        }
        UpdateSummary();
    }

    void UpdateSummary()
    {
        var isWeekly = selectedTabIndex == Weekly;
        yourRankingTitleText.text = (isWeekly ? "SuperFansDetailPanel__weekly_rank" : "SuperFansDetailPanel__world_rank").Tr();
        var own = isWeekly ? weeklyRanking : allRanking;
        yourRankingText.text = own > 0 ? $"{own}" : "";
        remainDayDividerObject.SetActive(isWeekly);
        remainDayText.owner.parent!.SetActive(isWeekly);
        if (isWeekly) remainDayText.text = Common.GetExpiryDateString(EndOfWeek(TimeService.Now), "");
    }

    /// <summary>The next Monday, as it begins.</summary>
    public static DateTime EndOfWeek(DateTime now)
    {
        // DayOfWeek counts from Sunday as 0. Wednesday gives (8 - 3) % 7 = 5 and Sunday 8 % 7 = 1.
        // Monday gives 0, which stands only at midnight exactly; a moment later the next line
        // makes it 7.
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
        // Ranks start at 1 and badges at 0, so rank 1 lights badge 0, and a rank beyond the badges
        // lights none.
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
