/*
 * Holds two windows that list shops, and the watch that keeps such a list current. NewShopUI shows
 * the shops of one type, chosen by tab or by the caller, and ShopUI the active ones of ViewModel;
 * both load the shops and then draw what ShopWatch.Look selects. Look also stores that selection
 * as showing, and CheckShopActive compares it with a new one every second, so a redraw has to go
 * through Look or the difference would never settle. When a shown shop is due, the watch loads the
 * shops again, redraws, and brings an active ShopDetailUI up to date.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Keeps an open list of shops true: once a second it looks who has come or gone, and who has new goods to fetch.</summary>
sealed class ShopWatch(Func<List<mShop>> select, Action redraw)
{
    /// <summary>
    /// Check goes on every second while a request is under way; this keeps it from sending another.
    /// </summary>
    bool isRefreshing;

    public List<mShop> showing { get; private set; } = [];

    /// <summary>What is to be seen now.</summary>
    public List<mShop> Look() => showing = select();

    public IEnumerator CheckShopActive()
    {
        for (; ; )
        {
            Check();
            yield return Wait.Seconds(1);
        }
    }

    void Check()
    {
        if (ViewModel.Instance.shops is null) return;
        // Only ids and their order count here: a shop that comes, goes or moves causes a redraw,
        // new goods under the same id do not.
        if (!select().Select(shop => shop.id).SequenceEqual(showing.Select(shop => shop.id))) redraw();
        if (isRefreshing || !showing.Exists(IsDue)) return;
        isRefreshing = true;
        Cover.Over(next => ViewModel.Instance.GetShops(next, returnIfNotNull: false), Refreshed);
    }

    /// <summary>
    /// Time left of exactly zero is due already. Draws, packs and shops without a refresh time
    /// never are.
    /// </summary>
    static bool IsDue(mShop shop)
        => shop is { nextRefresh: { } refresh, isDraw: false, IsIAP: false } && Common.GetExpiryDateTime(refresh) <= TimeSpan.Zero;

    /// <summary>A shop that is open shows its new goods, or closes when it has gone.</summary>
    void Refreshed()
    {
        isRefreshing = false;
        // Puts the loaded shops into showing by way of Look. If the old ones stayed there, their
        // time would still be over and they would be fetched again at the next check.
        redraw();
        if (!ShopDetailUI.HasInstance || !ShopDetailUI.Instance.isActive) return;
        // Found by id, which ShopDetailUI.Show recognises too, so the open window takes the new
        // shop without being opened anew.
        if (ViewModel.Instance.GetActiveShops().Find(shop => shop.id == ShopDetailUI.Instance.data?.id) is { } fresh)
            ShopDetailUI.Instance.Show(fresh);
        else ShopDetailUI.Instance.Hide(0.3f);
    }
}

/// <summary>The packs and the shops, or those of one kind that a button elsewhere asks for.</summary>
public sealed class NewShopUI : BaseUI<NewShopUI>
{
    /// <summary>
    /// Names the row for the list and, in Destroyed, for AssetController, so renaming the class
    /// changes this key as well.
    /// </summary>
    const string Row = nameof(NewShopListItem);
    const float RowWidth = 332, RowHeight = 313;

    public QimTabBar2 tabBar = null!;
    public QimListView listView = null!;
    public ScrollView scrollRect = null!;
    public SceneObject nothingHere = null!;

    ShopWatch _watch = null!;
    string? targetType, targetFanCatalogs;
    public int currentIndex { get; private set; }
    public IReadOnlyList<mShop> showingShops => _watch.showing;

    protected override void Created()
    {
        // The watch may get its answer after the window has been destroyed, so the redraw asks
        // first.
        _watch = new(GetActiveShops, () => { if (this.IsAlive()) UpdateLayout(); });
        base.Created();
    }

    /// <summary>
    /// Forgets what a caller asked for earlier; otherwise that type would overrule the tabs.
    /// </summary>
    public override void Show(float sec)
    {
        (targetType, targetFanCatalogs) = (null, null);
        _Show();
        tabBar.owner.SetActive(true);
        tabBar.Show([new("NewShopUI__iap", "icon_shop_iap", () => Select(0)), new("NewShopUI__store", "icon_shop_store", () => Select(2))]);
    }

    /// <param name="fanCatalogs">With commas between them; none for all.</param>
    public void Show(string? type, string? fanCatalogs)
    {
        (targetType, targetFanCatalogs) = (type, fanCatalogs);
        _Show();
        tabBar.owner.SetActive(false);
    }

    public void _Show()
    {
        // Read before base.Show opens the window. Afterwards a repeated Show would look like a
        // first one and start a second loop beside the running one.
        var isNew = !isActive;
        base.Show(0.3f);
        nothingHere.SetActive(false);
        Cover.Over(this, next => ViewModel.Instance.GetShops(next, returnIfNotNull: false), UpdateLayout);
        if (isNew) StartRoutine(_watch.CheckShopActive());
    }

    void Select(int index)
    {
        currentIndex = index;
        UpdateLayout();
    }

    /// <summary>
    /// A type asked for by a caller wins over the tab. The tabs use 0 and 2 only; any other index
    /// gives an empty type.
    /// </summary>
    string GetCurrentIndexType() => targetType.NotEmpty() ? targetType : currentIndex switch { 0 => "iap", 2 => "item", _ => "" };

    public List<mShop> GetActiveShops()
        => ViewModel.Instance.GetShopsByFanCategories(GetCurrentIndexType(),
            targetFanCatalogs.NotEmpty() ? [.. targetFanCatalogs.Split(',')] : null);

    public void UpdateLayout()
    {
        scrollRect.owner.SetActive(ViewModel.Instance.shops is not null);
        if (ViewModel.Instance.shops is null) return;
        // Look runs before the rows are filled, because InitItem takes its shops from showing by
        // index.
        listView.Show(_watch.Look().Count, Row, RowWidth, RowHeight, InitItem);
        nothingHere.SetActive(showingShops.Count == 0);
    }

    /// <summary>
    /// Guards against a row being asked for that lies beyond a list which has become shorter.
    /// </summary>
    void InitItem(int index, SceneObject item) { if (index < showingShops.Count) item.Get<NewShopListItem>()!.Show(showingShops[index]); }

    protected override void Destroyed()
    {
        AssetController.Instance.Release(Row);
        base.Destroyed();
    }
}

/// <summary>Every shop of every kind, one below the other.</summary>
public sealed class ShopUI : BaseUI<ShopUI>
{
    public ShopListItem item = null!;
    public ScrollView scrollRect = null!;
    public CustomListView customListView = null!;
    ShopWatch _watch = null!;

    protected override void Created()
    {
        _watch = new(ViewModel.Instance.GetActiveShops, () => customListView.RefreshData(_watch.Look()));
        PurchasesListener.Bought += UpdateLayout;
        base.Created();
    }

    protected override void Destroyed()
    {
        // The event would otherwise keep the destroyed window and go on calling it.
        PurchasesListener.Bought -= UpdateLayout;
        base.Destroyed();
    }

    public override void Show(float sec)
    {
        var isNew = !isActive;
        base.Show(sec);
        // The loading screen is needed only while there are no shops to look at.
        if (ViewModel.Instance.shops is not { Count: > 0 }) LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.GetShops(() =>
        {
            // Comes before the question whether this window is alive, so that the loading screen
            // goes away in either case.
            LoadingUI.Here?.Hide(0.3f);
            if (this.IsAlive()) UpdateLayout();
        }, returnIfNotNull: true);
        if (isNew) StartRoutine(_watch.CheckShopActive());
    }

    public void UpdateLayout()
    {
        scrollRect.owner.SetActive(ViewModel.Instance.shops is not null);
        if (ViewModel.Instance.shops is not null) customListView.Init(scrollRect, _watch.Look(), item);
    }
}
