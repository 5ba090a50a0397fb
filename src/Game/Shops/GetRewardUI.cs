/*
 * Reveals rewards one after another. GetRewardUI sorts them into pages, GetRewardContent lays a
 * page out as a grid, and GetRewardListItem makes the card whose class name Kind returns. The play
 * is a chain of callbacks: ShowPage starts ShowNext, which pops a cell and is called again when
 * that cell is done, until the page reports to OnItemShowEnd and the button appears. OnPressNext
 * then turns the page or closes. Delayed steps first check that their object is still alive, since
 * the screen may close meanwhile. NewItemUI and GetNewItemUI show a single reward by itself.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What was won, a page for each kind; on a page one thing pops up after the other.</summary>
public sealed class GetRewardUI : BaseUI<GetRewardUI>
{
    const float PageHeight = 500;

    /// <summary>The kinds as pages in their order. What is none of them has no page.</summary>
    static readonly string[] Pages =
    [
        nameof(ItemObject),
        nameof(MemoryCardObject),
        nameof(CouponObject),
        nameof(SuperFansAvatarObject),
        nameof(SuperFansProfileObject),
        nameof(SuperFansWallpaperObject),
        nameof(SuperFansPointObject),
    ];

    public QimListView listView = null!;
    public Text confirmButtonText = null!, infoText = null!;
    public UiObject bottomPanel = null!;

    public readonly List<List<mReward>> rewards = [];
    /// <summary>
    /// Stands at -1 before the first page, because ShowNextPage counts up before it looks.
    /// </summary>
    int currentIndex = -1;
    Action? onEnd;

    /// <summary>The template that shows it; the first that fits.</summary>
    public static string Kind(mReward reward)
        => reward switch
        {
            { IsAvatar: true } => nameof(SuperFansAvatarObject),
            { IsCoupon: true } => nameof(CouponObject),
            { IsMemoryCard: true } => nameof(MemoryCardObject),
            { IsSuperFansProfile: true } => nameof(SuperFansProfileObject),
            { IsSuperFansWallpaper: true } => nameof(SuperFansWallpaperObject),
            { IsItem: true } => nameof(ItemObject),
            { IsFansPoints: true } => nameof(SuperFansPointObject),
            _ => "",
        };

    /// <summary>
    /// Pages follow the order of the Pages table, not of the list: coupon, item, points, item
    /// becomes [item, item], [coupon], [points]. Empty pages are left out, and within a page the
    /// list's order holds.
    /// </summary>
    public static List<List<mReward>> Split(List<mReward> list)
        => [.. Pages.Select(kind => list.FindAll(reward => Kind(reward) == kind)).Where(page => page.Count > 0)];

    public void Show(List<mReward> list, bool splitDifferentType, Action? onEnd)
    {
        // Without splitting, the whole list is one page, and a reward of no known kind then takes
        // up an empty cell.
        var pages = splitDifferentType ? Split(list) : list.Count > 0 ? [list] : [];
        if (pages.Count == 0)                               // nothing to show, nothing to press
        {
            onEnd?.Invoke();
            return;
        }
        this.onEnd += onEnd;                                // more may come while the first are still shown
        rewards.AddRange(pages);
        Show(0.3f);
        listView.Show(rewards.Count, nameof(GetRewardContent), UIController.ScreenSize.X, PageHeight, InitItem);
        // The button stays away until the page has played to its end, when OnItemShowEnd brings it
        // back.
        bottomPanel.Hide(0);
        Later(1000, ShowNextPage);
    }

    public void InitItem(int index, SceneObject item) => item.Get<GetRewardContent>()!.Show(rewards[index], OnItemShowEnd);

    public void ShowNextPage()
    {
        if (++currentIndex >= rewards.Count) return;
        // The first page is already in view and starts at once. A later one is scrolled to for
        // half a second, and its cards wait a full second, so they do not pop while the page is
        // still moving.
        if (currentIndex == 0) ShowPage();
        else
        {
            listView.ScrollToIndex(currentIndex, 0.5f);
            Later(1000, ShowPage);
        }
    }

    /// <summary>Unless it has been closed by then.</summary>
    void Later(int milliseconds, Action show) => Common.Delay(milliseconds, () => { if (this.IsAlive()) show(); });

    void ShowPage()
    {
        listView.GetListItem<GetRewardContent>(currentIndex)?.ShowNext();
        UpdateBottomPanel();
    }

    public void UpdateBottomPanel()
    {
        // With three pages, indexes 0 and 1 read "next" and 2 reads "close". currentIndex must be
        // a valid page here.
        confirmButtonText.text = (currentIndex == rewards.Count - 1 ? "GetRewardUI__close" : "GetRewardUI__next").Tr();
        // The first reward speaks for the page, which holds for split pages because they contain
        // one kind.
        var first = rewards[currentIndex].FirstOrDefault();
        string? info = null;
        if (first?.IsSuperFansProfile == true) info = "GetRewardUI__added_profile";
        else if (first?.IsSuperFansWallpaper == true) info = "GetRewardUI__added_wallpaper";
        else if (first?.IsFansPoints == true) info = "GetRewardUI__added_points";
        infoText.owner.SetActive(info is not null);
        if (info is not null) infoText.text = info.Tr();
    }

    public void OnItemShowEnd() => bottomPanel.Show(0.3f);

    public void OnPressNext()
    {
        if (currentIndex < rewards.Count - 1)
        {
            bottomPanel.Hide(0.3f);
            ShowNextPage();
            return;
        }
        Hide(0.3f);
        // Taken and cleared before it runs, so a callback that opens this screen again can leave a
        // new onEnd without losing it or having the old one run twice.
        var end = onEnd;
        onEnd = null;
        end?.Invoke();
    }
}

/// <summary>One page.</summary>
public sealed class GetRewardContent : ListItem
{
    /// <summary>
    /// Small is half of Large in both directions, which gives Fit a scale of 0.5.
    /// </summary>
    static readonly Vector2 Large = new(220, 242), Small = new(110, 121);

    public QimListView listView = null!;
    public Grid gridLayoutGroup = null!;
    List<mReward> rewards = [];
    int currentIndex = -1;
    Action? onEnd;

    public void Show(List<mReward> rewards, Action onEnd)
    {
        (this.rewards, this.onEnd, currentIndex) = (rewards, onEnd, -1);
        Show();
        var cell = gridLayoutGroup.cell = rewards.Count == 1 ? Large : Small;
        // Five rewards make three columns and two rows of small cells; two rewards make two
        // columns.
        gridLayoutGroup.columns = Math.Min(rewards.Count, 3);                       // fewer than a line lie in its middle
        listView.SetShowAllItems(true);
        listView.Show(rewards.Count, nameof(GetRewardListItem), cell.X, cell.Y, InitItem, true, true);
        // Centre compares heights, so it runs after the list has been filled and not in the middle
        // of it.
        Common.Delay(0, () => { if (this.IsAlive()) Centre(); });
    }

    public void InitItem(int index, SceneObject item) => item.Get<GetRewardListItem>()!.Show(rewards[index], gridLayoutGroup.cell);

    /// <summary>What fits on the page lies in its middle and stays there; more begins at the top.</summary>
    void Centre()
    {
        var (view, place) = (listView.scrollRect!, gridLayoutGroup.rect);
        // Scrolling is on when the grid is at least as high as the view. Leaving spacing aside, in
        // a view 500 high three small rows make 363 and rest in the middle, while five make 605,
        // hang from the top and scroll.
        view.enabled = view.rect.height <= place.height;
        var at = view.enabled ? 1 : 0.5f;
        place.anchorMin = new(0, at);
        place.anchorMax = new(1, at);
        place.pivot = new(0.5f, at);
        place.anchoredPosition = Vector2.Zero;
    }

    /// <summary>The next one comes when this one has had its moment.</summary>
    public void ShowNext()
    {
        // Hands itself to the cell as the callback, so cards come strictly one by one. A cell that
        // is not there is passed over at once, so the chain still reaches onEnd.
        if (++currentIndex >= rewards.Count) onEnd?.Invoke();
        else if (listView.GetListItem<GetRewardListItem>(currentIndex) is { } cell) cell.Pop(ShowNext);
        else ShowNext();
    }
}

/// <summary>The cell of one reward, and what shows it.</summary>
public sealed class GetRewardListItem : ListItem
{
    public UiObject uiObject = null!;
    /// <summary>
    /// Kept when the cell is shown again, as long as the kind stays the same.
    /// </summary>
    RewardObject? item;
    mReward data = null!;

    public void Show(mReward data, Vector2 cellSize)
    {
        this.data = data;
        Show();
        var kind = GetRewardUI.Kind(data);
        // Templates are named after their card classes, so the type name tells whether the old
        // card still fits. For an unknown kind it is removed and none takes its place.
        if (item is not null && item.GetType().Name != kind)
        {
            item.owner.Destroy();
            item = null;
        }
        if (kind != "") item ??= Content.Current[kind].Make(uiObject.owner).Get<RewardObject>();
        // Card templates are taken as 220 wide: a large cell gives 220 / 220 = 1, a small one 110
        // / 220 = 0.5.
        item?.Fit(cellSize.X / 220);
        item?.Show(data);
        // The card is filled but unseen until PopAnim shows it.
        uiObject.Hide(0);
    }

    /// <summary>A figure comes in a box, which opens first.</summary>
    public void Pop(Action onAnimEnd)
    {
        // Anything but an avatar, and an avatar without an animation address, pops straight away.
        // Past this check box is not empty.
        if (!data.IsAvatar || data.avatarData?.data?.getAvatarAnimationAddress is not { Length: > 0 } box)
        {
            PopAnim(onAnimEnd);
            return;
        }
        PlayAnimationUI.Instance.ShowOpenFigureBoxAnimation(box, () =>
        {
            // The animation screen does not close itself at the end, so it is closed here even if
            // this cell is gone.
            PlayAnimationUI.Instance.Hide(0.3f);
            if (this.IsAlive()) PopAnim(onAnimEnd);
        });
    }

    public void PopAnim(Action onAnimEnd)
    {
        uiObject.Show(0);
        uiObject.DoScale(Vector3.One, 0.25f, new Vector3(0, 0, 1), Ease.OutBack);
        // Counted from the start of the 250 ms growth, which leaves the card about 150 ms at rest
        // before the next.
        Common.Delay(400, () =>
        {
            if (!this.IsAlive()) return;
            // A new item that is neither avatar nor recipe halts the chain until the player
            // presses on in NewItemUI. The further 300 ms match the time that screen takes to
            // hide.
            if (data.isNew && data.IsItem && !data.IsAvatar && !data.IsRecipe)
                NewItemUI.Instance.Show(data, () => Common.Delay(300, onAnimEnd));
            else onAnimEnd();
        });
    }
}

/// <summary>A reward as a card. What its template lacks, it does without.</summary>
public abstract class RewardObject : ListItem
{
    public CustomRawImage? itemImage;
    public SceneObject? rarityGroup, newGroup, countGroup;
    public Text? countText, nameText;

    protected mReward? data { get; private set; }

    /// <summary>
    /// Fills in what the kinds share. Overrides call this first and then correct it, since it sets
    /// the plain "x" count and switches the "new" sign off.
    /// </summary>
    public virtual void Show(mReward reward)
    {
        data = reward;
        Show();
        Count(reward.count);
        Name(reward.GetDisplayName());
        newGroup?.SetActive(false);
    }

    protected void Count(int count, string before = "x")
    {
        // A count of 0 hides the group. Item cards, memory cards among them, also show negative
        // counts; other cards need more than 0.
        countGroup?.SetActive(this is ItemObject ? count != 0 : count > 0);
        // 3 becomes "x3", or "+ 3" with that prefix, and -3 stays "-3".
        if (countText is not null) countText.text = count < 0 ? $"{count}" : before + count;      // what something costs
    }

    /// <summary>On a small card the words are written larger, so that they can still be read.</summary>
    public void Fit(float scale)
    {
        owner.scale = new(scale, scale, 1);
        // At half scale a size of 24 looks like 12, where 18 would shrink to 9.
        nameText?.fontSize = scale < 1 ? 24 : 18;
        countText?.fontSize = scale < 1 ? 22 : 18;
    }

    protected void Name(string? name) { if (nameText is not null) nameText.text = name ?? ""; }

    protected void ShowItem(mItemBlueprint? item, bool isNew)
    {
        itemImage?.SetItemImage(item);
        // Without an item the rarity look is left as it was.
        if (item is not null) rarityGroup?.Wear(item.cardRarity.ToString());
        newGroup?.SetActive(isNew);
    }

    public virtual void OnPress() { }
}

public class ItemObject : RewardObject
{
    /// <summary>Glows behind what is new.</summary>
    public Image? highlightImage;
    /// <summary>
    /// What OnPress opens. It is set for rewards and for plain items alike, whereas data is set for
    /// rewards alone.
    /// </summary>
    mItemBlueprint? _item;
    Tween? _glow;

    public override void Show(mReward reward)
    {
        base.Show(reward);
        // Has to follow the base call, which would otherwise switch the "new" sign off again.
        Show(reward.itemData, reward.isNew);
    }

    void Show(mItemBlueprint? item, bool isNew)
    {
        ShowItem(_item = item, isNew);
        // The glow repeats without end, so an earlier one is stopped before the card shows
        // something else, even if that is not new.
        _glow?.Kill();
        if (highlightImage is not { } light) return;
        light.owner.SetActive(isNew);
        // Turns strength into alpha: 0.4 gives about 102 and 0.8 about 204, the two ends of the
        // glow.
        void Glow(float strength) => light.color = SkiaSharp.SKColors.White.WithAlpha((byte)(strength * 255));
        if (isNew) _glow = Tween.Run(owner, 0.4f, 0.8f, 1, Glow, Ease.Linear).Repeat(thereAndBack: true);
    }

    public void Show(mItemBlueprint item, int count, bool isNew)
    {
        Show();
        Count(count);
        Name(item.displayName.GetValue());
        Show(item, isNew);
    }

    /// <summary>
    /// An item without its blueprint leaves the card untouched.
    /// </summary>
    public void Show(mItem item) { if (item.data is { } blueprint) Show(blueprint, item.count, false); }
    public override void OnPress() { if (_item is not null) CardUI.Instance.Show(_item); }
}

/// <summary>
/// Adds nothing of its own, but its name selects another template, and being an ItemObject it keeps
/// the glow, the press and the count rule.
/// </summary>
public sealed class MemoryCardObject : ItemObject;

public sealed class CouponObject : RewardObject
{
    public override void Show(mReward reward)
    {
        base.Show(reward);
        itemImage?.SetImageUrl(reward.couponData?.Image);
    }

    public override void OnPress() { if (data?.couponData is { } coupon) RewardDetailUI.Instance.Show(coupon); }
}

public sealed class SuperFansAvatarObject : RewardObject
{
    public override void Show(mReward reward)
    {
        base.Show(reward);
        // The avatar's own picture comes first; if it is missing or empty, the item's picture
        // stands in.
        itemImage?.SetImageUrl(reward.avatarData?.data?.ownedImage is { Length: > 0 } image ? image : reward.itemData?.image);
        if (reward.itemData is { } item) rarityGroup?.Wear(item.cardRarity.ToString());
    }
}

public class SuperFansProfileObject : RewardObject
{
    public override void Show(mReward reward)
    {
        base.Show(reward);
        // Takes away the count that the base has just shown, because 0 hides the group.
        Count(0, "");
        itemImage?.SetImageUrl(reward.fansSettingData?.image);
    }
}

public sealed class SuperFansWallpaperObject : SuperFansProfileObject;

public sealed class SuperFansPointObject : RewardObject
{
    public override void Show(mReward reward)
    {
        base.Show(reward);
        // Writes over the base's "x" text, so 50 points read "+ 50".
        Count(reward.count, "+ ");
        itemImage?.SetImageUrl(DataCollection.GetSuperFansById(reward.rewardID)?.images.FirstOrDefault());
    }
}

// ---- one at a time

/// <summary>Something the player has never had.</summary>
public sealed class NewItemUI : BaseUI<NewItemUI>
{
    public UiObject fx1 = null!, fx2 = null!, itemGroup = null!, titleGroup = null!, buttonGroup = null!;
    public MemoryCardObject memoryCardObject = null!;
    public ItemObject itemObject = null!;
    Action? onPressNext;

    public void Show(mReward reward, Action? onPressNext)
    {
        this.onPressNext = onPressNext;
        Show(0.3f);
        // All groups start hidden, so a second showing plays from the beginning.
        foreach (var group in (UiObject[])[fx1, fx2, itemGroup, titleGroup, buttonGroup]) group.Hide(0);
        memoryCardObject.owner.SetActive(false);
        itemObject.owner.SetActive(false);
        // At most one of the two cards comes on. A memory card is tested first, so it gets its own
        // card even if it also counts as an item.
        if (reward.IsMemoryCard) memoryCardObject.Show(reward);
        else if (reward.IsItem && !reward.IsAvatar) itemObject.Show(reward);
        Common.Delay(300, () =>
        {
            if (!this.IsAlive()) return;
            fx1.Show(0.4f);
            itemGroup.Show(0.4f);
            itemGroup.DoScale(Vector3.One, 0.4f, new Vector3(0.8f), Ease.InOutCubic);
            // The title and the button come a second after the card, about 1.3 seconds from the
            // start, so the card is seen before the player can press on.
            Common.Delay(1000, () =>
            {
                if (!this.IsAlive()) return;
                fx2.Show(0);
                titleGroup.Show(0.3f);
                buttonGroup.Show(0.3f);
            });
        });
    }

    public void OnPressNext()
    {
        Hide(0.3f);
        onPressNext?.Invoke();
    }
}

/// <summary>One reward, and the book that it belongs in.</summary>
public sealed class GetNewItemUI : BasePopupUI<GetNewItemUI>
{
    public Image titleBg = null!;
    public Text titleText = null!, itemNameText = null!, itemCountText = null!;
    public NewItemSlot itemSlot = null!;
    public SceneObject catalogGroup = null!;
    public CustomRawImage catalogImage = null!;
    public Text catalogNameText = null!;
    Action? onPressNext;

    public void Show(mReward reward, Action? onPressNext, bool checkCatalog)
    {
        Show(0.3f);
        this.onPressNext = onPressNext;
        itemSlot.Show(reward, -1);
        itemNameText.text = reward.GetDisplayName();
        SoundManager.Play2DSound("Audio/Reward");
        itemCountText.owner.SetActive(false);               // how many there are stands on the page below
        // The book is looked up for items, and then if the caller asks for it; in other cases the
        // book group stays hidden.
        var book = reward.IsItem && checkCatalog ? DataCollection.GetCatalogBookByItemName(reward.itemData?.name) : null;
        catalogGroup.SetActive(book is not null);
        if (book is null) return;
        catalogImage.SetImageUrl(book.image);
        catalogNameText.text = book.displayName.GetValue();
    }

    /// <summary>
    /// Runs the shared Show first and then sets colour and title, which the three kinds below
    /// choose along with whether to look for a book.
    /// </summary>
    void Show(mReward reward, Action? onPressNext, bool checkCatalog, QimColor colour, string title)
    {
        Show(reward, onPressNext, checkCatalog);
        (titleBg.color, titleText.text) = (colour.GetColor(), title.Tr());
    }

    public void ShowNewReward(mReward reward, Action? next)
        => Show(reward, next, true, QimColor.V2SecondaryV2, "GetNewItemUI___new_reward_title");

    public void ShowNormalReward(mReward reward, Action? next)
        => Show(reward, next, false, QimColor.V2PrimaryV3, "GetNewItemUI__reward_title");

    public void ShowFirstTimeReward(mReward reward, Action? next)
        => Show(reward, next, true, QimColor.V2PrimaryV3, "GetNewItemUI___first_time_reward_title");

    /// <summary>
    /// Does not hide the popup; closing it is left to the callback.
    /// </summary>
    public void OnPressNext() => onPressNext?.Invoke();
}
