/*
 * Leads from one place of the game to another, through a menu that slides up and a bar of tabs. In
 * the menu, Go changes the scene unless the player is there already, and Open brings up a page in
 * the present scene; both close the menu first. The bar remembers its tab in type and loads the
 * scene that belongs to it. Both hand the change of scene to QimSceneTransitHandler. Red dots are
 * worked out from the gifts and news in ViewModel, and NeedShowRedDot gives the same answer
 * without an open menu.
 */
namespace Streetlore;

/// <summary>Everywhere one can go from here.</summary>
public sealed class NewMenuUI : BaseSlideUpUI<NewMenuUI>
{
    public SceneObject instagramButton = null!;
    public Text instagramButtonText = null!;
    public RedDot giftRedDot = null!, newsRedDot = null!, mapRedDot = null!, superFansRedDot = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        var name = AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_NAME);
        // An account without a name, null or empty, has no button.
        instagramButton.SetActive(name.NotEmpty());
        instagramButtonText.text = name ?? "";
        UpdateRedDot();
    }

    /// <summary>Places have no news of their own yet.</summary>
    public void UpdateRedDot()
    {
        mapRedDot.Hide();
        superFansRedDot.Hide();
        giftRedDot.owner.SetActive(HasGifts);
        newsRedDot.owner.SetActive(HasNews);
    }

    static bool HasGifts => ViewModel.Instance.gifts is { Count: > 0 };
    /// <summary>
    /// The first entry is taken as the newest. Its createdAt is compared with what is stored under
    /// lastNewsId, so that key has to hold a creation time, whatever its name says. No entries, no
    /// news.
    /// </summary>
    static bool HasNews => ViewModel.Instance.publicNews is [var newest, ..] && newest.createdAt != StorageService.GetString("lastNewsId");

    /// <summary>Gifts wait, or news that nobody has opened.</summary>
    public static bool NeedShowRedDot() => HasGifts || HasNews;

    /// <summary>
    /// The menu closes even if the player is already there; what falls away is the loading.
    /// </summary>
    void Go(bool isHere, string scene)
    {
        Hide(0.3f);
        if (!isHere) QimSceneTransitHandler.Instance.LoadIntoScene(scene);
    }

    /// <summary>The menu lies above the pages that it leads to.</summary>
    void Open(Action page)
    {
        Hide(0.3f);
        page();
    }

    public void OnPressInstagram()
    {
        // The menu stays open here, and a missing or empty link does nothing.
        if (AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_LINK) is { Length: > 0 } link) Common.OpenUrl(link);
    }

    /// <summary>
    /// Map and box home count as here when their controller exists; the fans' place is known by the
    /// name of the active scene.
    /// </summary>
    public void OnPressMap() => Go(MapSceneController.HasInstance, SceneNames.Map);
    public void OnPressSuperFans() => Go(Scenes.active == SceneNames.Fans, SceneNames.Fans);
    public void OnPressBoxHome() => Go(BoxHomeManager.HasInstance, SceneNames.BoxHome);
    public void OnPressGacha() => Open(() => GachaListUI.Instance.Show(null));
    public void OnPressNews() => Open(() => NewsUI.Instance.Show(0.3f));
    public void OnPressCatalog() => Open(() => NewCatalogUI.Instance.Show(0.3f));
    public void OnPressInventory() => Open(() => InventoryUI.Instance.Show(false));
    public void OnPressRewards() => Open(() => RewardUI.Instance.Show(0.3f));
    /// <summary>
    /// These words are keys for HandleRedirect and differ from the method names, so renaming a
    /// method must leave them alone.
    /// </summary>
    public void OnPressShop() => Open(() => Common.HandleRedirect("shop"));
    public void OnPressCampaigns() => Open(() => Common.HandleRedirect("mission"));
    public void OnPressGifts() => Open(() => Common.HandleRedirect("giftBox"));
    public void OnPressProfile() => Open(() => Common.HandleRedirect("profile"));
    public void OnPressSetting() => Open(() => SettingUI.Instance.Show(0.3f));
    public void OnPressErrands() => Open(() => NftAdventureListUI.Instance.Show(0.3f));
    public void OnPressBuildings() => Open(() => BuildingNewsUI.Instance.Show(0.3f));
    public void OnPressPartners() => Open(() => RetailShopListUI.Instance.Show());
}

/// <summary>The tabs between the places of the game.</summary>
public sealed class NavigationBar : Behaviour
{
    public enum Type { Home, SuperFans, Map, Center }

    public Type type;
    public SceneObject activeHomeButton = null!, inactiveHomeButton = null!, activeSuperFansButton = null!, inactiveSuperFansButton = null!,
        activeMapButton = null!, inactiveMapButton = null!, activeCenterButton = null!, inactiveCenterButton = null!;

    protected override void Created() => UpdateLayout();

    /// <summary>
    /// Marks a tab without loading anything, for when the scene is already known.
    /// </summary>
    public void SetType(Type type)
    {
        this.type = type;
        UpdateLayout();
    }

    /// <summary>One comes to the square through buttons and codes, so it has no tab.</summary>
    public void UpdateLayout()
    {
        // With type Map, the active map button and the inactive ones of Home and SuperFans are on.
        // With type Center the three tabs all look inactive.
        foreach (var (tab, active, inactive) in ((Type, SceneObject, SceneObject)[])[(Type.Home, activeHomeButton, inactiveHomeButton),
            (Type.SuperFans, activeSuperFansButton, inactiveSuperFansButton), (Type.Map, activeMapButton, inactiveMapButton)])
        {
            active.SetActive(tab == type);
            inactive.SetActive(tab != type);
        }
        activeCenterButton.SetActive(false);
        inactiveCenterButton.SetActive(false);
    }

    public void OnPressHome() => OnPress(Type.Home);
    public void OnPressSuperFans() => OnPress(Type.SuperFans);
    public void OnPressMap() => OnPress(Type.Map);
    /// <summary>
    /// Ends at the guard in OnPress, which turns Center away.
    /// </summary>
    public void OnPressCenter() => OnPress(Type.Center);

    public void OnPress(Type to)
    {
        // The tab one is on does nothing, and while a scene is loading a second press can't start
        // another.
        if (to == type || to == Type.Center || QimSceneTransitHandler.Instance.loading) return;
        LoadingUI.Instance.Show(0.3f);
        // Set before the loading starts, so that the same tab pressed again is turned away above.
        type = to;
        // Center never gets this far, so the last arm stands for Map alone.
        QimSceneTransitHandler.Instance.LoadIntoScene(to switch
        {
            Type.Home => SceneNames.BoxHome,
            Type.SuperFans => SceneNames.Fans,
            _ => SceneNames.Map
        });
    }
}

/// <summary>Steps through the town without walking, for those who build it. Players never see it.</summary>
public sealed class DevButtonUI : BaseUI<DevButtonUI>
{
    public SceneObject devButton = null!, locationResetButton = null!, locationForwardButton = null!, locationBackwardButton = null!,
        locationLeftButton = null!, locationRightButton = null!;

    /// <summary>
    /// Doesn't call the base either, so asking for it brings nothing up.
    /// </summary>
    public override void Show(float sec) { }
}
