/*
 * Lists the followed stars on two screens, one to open their detail pages and one to drag them
 * into order. Both read the list from ViewModel on Show and again in UpdateLayoutAfterBookmark. In
 * the edit screen a row reports its index and the finger's position; the screen moves container
 * and star alike, renumbers the rows, and hands the order to ViewModel on release. The containers
 * and superFans must therefore stay in the same order.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The stars whom the player follows, in the player's own order.</summary>
public sealed class SuperFansMyListUI : FollowingUI<SuperFansMyListUI>
{
    public QimListView listView = null!;
    List<mPlayerSuperFans> superFans = [];

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateLayoutAfterBookmark();
    }

    public override void UpdateLayoutAfterBookmark()
    {
        superFans = ViewModel.Instance.GetBookmarkedPlayerSuperFans();
        // The lambda reads the field and not a copy, so a row filled later takes its star from the
        // newest list.
        listView.Show(superFans.Count, "SuperFansMyListListItem", Common.GetScreenSize().X, 85,
            (index, item) => item.Get<SuperFansMyListListItem>()!.Show(index, superFans[index]), false);
    }

    public void OnPressEdit() => SuperFansEditMyListUI.Instance.Show(0.3f);
}

public sealed class SuperFansMyListListItem : ListItem
{
    public CustomRawImage image = null!;
    public Text nameText = null!;
    mPlayerSuperFans data = null!;

    public int index { get; private set; }

    public void Show(int index, mPlayerSuperFans data)
    {
        (this.index, this.data) = (index, data);
        Show();
        // A followed entry may lack its star: the row then has an empty name, and pressing it does
        // nothing.
        image.SetImageUrl(data.data?.GetImageUrl());
        nameText.text = data.data?.DisplayName ?? "";
    }

    public void OnPressDetail() { if (data.data is { } fans) NewSuperFansDetailUI.Instance.Show(fans); }
}

/// <summary>The player's favourites, to be put in order: rows make way for the one that the finger holds.</summary>
public sealed class SuperFansEditMyListUI : FollowingUI<SuperFansEditMyListUI>
{
    public QimListView listView = null!;
    List<mPlayerSuperFans> superFans = [];

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateLayoutAfterBookmark();
    }

    public override void UpdateLayoutAfterBookmark()
    {
        var followed = ViewModel.Instance.GetBookmarkedPlayerSuperFans();
        // Compares ids in their order: [a, b] against [b, a] differs and rebuilds the list, while
        // an order already made by dragging leaves the rows untouched.
        if (followed.Select(fans => fans.fanID).SequenceEqual(superFans.Select(fans => fans.fanID))) return;    // put in order right here
        // A copy, because Move changes this list in place while the finger is still down.
        superFans = [.. followed];
        listView.Show(superFans.Count, "SuperFansEditMyListListItem", Common.GetScreenSize().X, 73,
            (index, item) => item.Get<SuperFansEditMyListListItem>()!.Show(index, superFans[index], OnDrag, OnEndDrag));
    }

    void OnDrag(int index, Vector3 position)
    {
        var rows = listView.listItemContainers;
        // Takes the container whose middle is closest to the finger on the screen, by both axes;
        // at equal distance the first one wins.
        var nearest = rows.Index().MinBy(row => Vector2.Distance(row.Item.rect.OnScreen(0.5f, 0.5f), new(position.X, position.Y))).Index;
        if (nearest == index) return;
        // Both lists make the same move, or a row would show one star while another is saved in
        // its place.
        Move(rows, index, nearest);
        Move(superFans, index, nearest);
        foreach (var (i, row) in rows.Index())
        {
            row.UpdateIndex(i);
            row.owner.SetParent(row.owner.parent, i);
            // The held row learns its new index here, so its next OnDrag starts from there: moved
            // from 0 to 2, it reports 2. A container may have no row in it.
            row.item?.Get<SuperFansEditMyListListItem>()?.UpdateIndex(i);
        }
    }

    /// <summary>
    /// The target counts in the finished list: in [a, b, c, d], from 0 to 2 first leaves [b, c, d],
    /// then gives [b, c, a, d]. Those in between shift by one.
    /// </summary>
    static void Move<T>(List<T> list, int from, int to)
    {
        var moved = list[from];
        list.RemoveAt(from);
        list.Insert(to, moved);
    }

    void OnEndDrag(int index)
    {
        // The index is already that of the new container, so the row glides to rest inside it.
        if (listView.listItemContainers[index].item is { } row) row.GetOrAdd<UiObject>().DoMove(Vector2.Zero, 0.1f, null, Ease.InOutCubic);
        // Runs on every release, even when nothing has moved. A missing id is sent as an empty
        // string, so the places of the others hold.
        ViewModel.Instance.SetSuperFansOrder(superFans.ConvertAll(fans => fans.fanID ?? ""), () => { });
    }
}

public sealed class SuperFansEditMyListListItem : ListItem
{
    const float HoldSeconds = 0.5f, AtOnce = -1;

    public Text noText = null!, nameText = null!;
    public CustomRawImage image = null!;
    public SceneObject dragIcon = null!;
    public SuperFansBookmarkButton bookmarkButton = null!;

    /// <summary>The row, once it has been held, and its handle.</summary>
    DraggableListItem draggableListItem = null!, draggableListItem2 = null!;
    Action<int, Vector3>? onDrag;
    Action<int>? onEndDrag;

    public int index { get; private set; }

    protected override void Created()
    {
        (draggableListItem, draggableListItem2) = (owner.Add<DraggableListItem>(), dragIcon.Add<DraggableListItem>());
        // Both draggers move the whole row and call this row's own methods. Those read index and
        // the actions only when called, so Show and UpdateIndex need no new Setup.
        draggableListItem.Setup(owner, HoldSeconds, OnDrag, OnEndDrag);
        draggableListItem2.Setup(owner, AtOnce, OnDrag, OnEndDrag);
    }

    public void Show(int index, mPlayerSuperFans data, Action<int, Vector3> onDrag, Action<int> onEndDrag)
    {
        (this.onDrag, this.onEndDrag) = (onDrag, onEndDrag);
        Show();
        image.SetImageUrl(data.data?.GetImageUrl());
        nameText.text = data.data?.DisplayName ?? "";
        if (data.data is { } fans) bookmarkButton.Show(fans);
        UpdateIndex(index);
    }

    public void UpdateIndex(int index)
    {
        this.index = index;
        noText.text = $"{index + 1}";
    }

    void OnDrag(Vector3 position) => onDrag?.Invoke(index, position);
    void OnEndDrag() => onEndDrag?.Invoke(index);
}
