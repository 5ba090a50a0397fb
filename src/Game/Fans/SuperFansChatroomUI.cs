/*
 * Runs the chat with one star: loading, drawing, paging back and sending. A first page, an older
 * page and a sent message take the same path: they change contents, WithDays renews the date
 * lines, and UpdateLayout remakes the rows that no longer fit. Row i stands for contents[i] and
 * was made for _kinds[i], so the three must change together. Replies come late, so the callbacks
 * check that the page still lives, and those that load entries also check the room.
 */
namespace Streetlore;

/// <summary>What a star tells, and what the player answers: the newest below, as in any chat.</summary>
public sealed class SuperFansChatroomUI : BaseUI<SuperFansChatroomUI>
{
    public CustomRawImage profileImage = null!;
    public Text nameText = null!, groupText = null!, requestItemRemainCountText = null!;
    public ItemObject requestItemObject = null!;
    public QimListView listView = null!;
    public InputField textField = null!;
    public ScrollRectPullToRefresh scrollRectPullToRefresh = null!;

    mSuperFans data = null!;
    List<mFansContent> contents = [];                       // the newest first
    List<string> _kinds = [];                               // of the rows that are there
    mItemBlueprint? requestItem;

    static ViewModel Model => ViewModel.Instance;
    static int Cost => Model.fansChatroomConfigs?.reqCount ?? 0;

    public void Show(mSuperFans data)
    {
        this.data = data;
        Show(0.3f);
        profileImage.SetImageUrl(data.GetImageUrl());
        nameText.text = data.DisplayName;
        groupText.owner.SetActive(data.GroupName != "" && data.GroupName != data.DisplayName);
        groupText.text = data.GroupName;
        requestItem = DataCollection.GetItemById(Model.fansChatroomConfigs?.reqItemID);
        if (requestItem is not null) requestItemObject.Show(requestItem, -Cost, false);
        UpdateRequestItemRemainCountText();

        // Two null cursors ask for the first page. The parameter stays with the callback while the
        // field may change, so a page for a room left meanwhile is dropped.
        Cover.Over<List<mFansContent>>(next => Model.GetFansContents(data._id ?? "", null, null, next), page =>
        {
            if (!this.IsAlive() || this.data != data) return;
            contents = page.FindAll(ChatRows.IsKnown);
            HandleContentData();
            UpdateLayout();
        });
        scrollRectPullToRefresh.onRefresh = OnLoadMore;
        scrollRectPullToRefresh.refreshIndicator?.SetActive(false);
        data.GetPlayerSuperFansData()?.SaveLastContentID();
        Common.Delay(1, () => NewSuperFansHomeUI.Here?.UpdateRedDot());
        AnalyticsService.Chatroom(data.name);
    }

    void UpdateRequestItemRemainCountText()
    {
        var owned = Model.GetPlayerItemCount(requestItem?._id);
        requestItemRemainCountText.text = "SuperFansChatroomUI__request_item_owned_count".Tr().ReplaceAll("{{count}}", $"{owned}")
            .ReplaceAll("{{name}}", requestItem?.displayName.GetValue());
    }

    // ---- by days

    /// <summary>A line with its date stands before the first word of each day.</summary>
    void HandleContentData() => contents = WithDays(contents);

    public static List<mFansContent> WithDays(List<mFansContent> contents)
    {
        // Old date lines are left out first, so running this again doesn't double them. The input
        // is newest first, so a day's line follows its oldest entry: C (Tue), B (Tue), A (Mon)
        // becomes C, B, Tue, A, Mon, which reads Mon, A, Tue, B, C from the top.
        var list = new List<mFansContent>();
        foreach (var entry in contents.Where(entry => !entry.IsTimestamp))
        {
            if (list.Count > 0 && list[^1].GetDate() != entry.GetDate()) list.Add(Day(list[^1]));
            list.Add(entry);
        }
        // The loop closes a day only when an older one follows, so the last day gets its line
        // here; an empty list gets none.
        if (list.Count > 0) list.Add(Day(list[^1]));
        return list;
    }

    static mFansContent Day(mFansContent last) => new() { type = "timestamp", title = last.GetDate(), createdAt = last.createdAt };

    // ---- rows

    void UpdateLayout(bool keepPlace = false)
    {
        // A row is made for its kind of entry: from the first one that is of another kind now, all are made anew.
        var rows = listView.listItemContainers;
        // If the rows were chat, timestamp and the entries are now chat, chat, timestamp, same
        // stops at 1: row 0 stays, row 1 is removed and made anew, and row 2 is added.
        var same = 0;
        while (same < rows.Count && same < contents.Count && _kinds[same] == contents[same].type) same++;
        while (rows.Count > same)
        {
            rows[^1].Remove();
            rows.RemoveAt(rows.Count - 1);
        }
        _kinds = contents.ConvertAll(entry => entry.type ?? "");
        listView.UpdateListView(contents.Count, InitContainer, false);
        if (!keepPlace) ToNewest();
    }

    /// <summary>
    /// Adds at the end, so a row lands at its own index only if the missing ones are made in rising
    /// order.
    /// </summary>
    void InitContainer(int index) => listView.listItemContainers.Add(GetContainer(index, contents[index]));

    ListItemContainer GetContainer(int index, mFansContent data)
    {
        var (template, height) = ChatRows.Of(data);
        return listView.MakePlace(index, template, Common.GetScreenSize().X, height, InitItem);
    }

    void InitItem(int index, SceneObject item)
    {
        if (index < contents.Count) item.Get<SuperFansChatroomListItem>()!.Show(contents[index], OnItemSetupDone);
    }

    void OnItemSetupDone() => listView.content!.rect.RefreshContentFitter();

    /// <summary>The list hangs from its lower end, so that it grows upwards out of sight.</summary>
    void ToNewest()
    {
        listView.scrollRect!.StopMovement();
        var place = listView.content!.rect!;
        place.anchoredPosition = place.anchoredPosition with { Y = 0 };
    }

    // ---- older ones

    /// <summary>Where the next page goes on: after the player's last words and the star's.</summary>
    (string? Chat, string? Post) Oldest
    {
        get
        {
            // In a list that is newest first, FindLast gives the oldest. Entries without an id,
            // such as the ones Send puts in itself, are passed over, as they give no place to go
            // on from.
            string? Last(Predicate<mFansContent> wanted) => contents.FindLast(entry => entry._id.NotEmpty() && wanted(entry))?._id;
            return (Last(entry => entry.IsPlayerChat), Last(entry => !entry.IsPlayerChat && !entry.IsTimestamp));
        }
    }

    void OnLoadMore()
    {
        scrollRectPullToRefresh.refreshIndicator?.SetActive(true);
        // Noted before the request. The tuples compare by value, so once one reply has added older
        // entries, a second reply for the same place no longer matches.
        var (room, oldest) = (data, Oldest);
        Model.GetFansContents(data._id ?? "", oldest.Chat, oldest.Post, page =>
        {
            // they are in another room, or have pulled twice and have it
            if (!this.IsAlive() || data != room || Oldest != oldest) return;
            var view = listView.scrollRect!;
            view.inertia = false;
            view.StopMovement();                            // what was thrown would fly on through the new rows
            scrollRectPullToRefresh.refreshIndicator?.SetActive(false);
            // Older entries go behind the date line that closed the list; HandleContentData then
            // takes that line out and puts it where the day now begins.
            contents.AddRange(page.Where(ChatRows.IsKnown));
            HandleContentData();
            UpdateLayout(keepPlace: true);
            Common.Delay(100, () => { if (view.IsAlive()) view.inertia = true; });
        });
    }

    // ---- the player's own words

    public void OnPressSend()
    {
        // With a cost of 3, owning 3 sends at once; owning 2 leads to a popup, whose button can be
        // followed if the item says how to get it.
        var text = textField.text;
        if (text == "") NewPopupUI.Instance.Show(null, "SuperFansChatroomUI__no_message".Tr(), null, null, true);
        else if (Model.GetPlayerItemCount(requestItem?._id) >= Cost) Send(text);
        else if (requestItem?.properties.howToGet is not { } way)
        {
            var words = "Generic__dont_have_enough_item".Tr().ReplaceAll("{{name}}", requestItem?.displayName.GetValue());
            NewPopupUI.Instance.Show(null, words, null, null, true);
        }
        else
        {
            var button = way.buttons?.FirstOrDefault();
            NewPopupUI.Instance.Show(way.title?.GetValue(), way.description?.GetValue(), button?.buttonText?.GetValue(), () =>
            {
                NewPopupUI.Instance.Hide(0.3f);
                Common.HandleActionData(button?.actionData);
            }, true);
        }
    }

    void Send(string text)
    {
        Cover.Over(next => Model.SendFansChat(data._id ?? "", text, next), () =>
        {
            // Paid before the check below, since the message has gone out even if the page was
            // closed meanwhile.
            if (requestItem is not null) Model.ReduceInventoryItem(requestItem._id, Cost);
            if (!this.IsAlive()) return;
            // Put in front as the newest, and only once the reply is there; until then the text
            // stays in the field.
            contents.Insert(0, new() { type = "chat", content = text, createdAt = DeviceClock.UtcNow.ToString("O") });
            HandleContentData();
            UpdateLayout();
            textField.text = "";
            UpdateRequestItemRemainCountText();
        });
    }

    public void OnPressInfo()
    {
        if (Model.newTutorials.GetValueOrDefault(nameof(SuperFansChatroomUI)) is { } card) NewTutorialUI.Instance.Show(card);
    }
}
