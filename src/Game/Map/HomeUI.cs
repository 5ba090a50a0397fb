using System.Collections;

namespace Streetlore;

/// <summary>What lies over the map: the menu, the chests, and the lantern that looks for adventures.</summary>
public sealed class HomeUI : BaseUI<HomeUI>
{
    public SceneObject exploreButton = null!, mapTreasureButton = null!;
    public CanvasGroup exploreCdGroup = null!;
    public Image exploreCdImage = null!;
    public CustomRawImage exploreItemImage = null!;
    public SceneObject menuRedDot = null!;

    DateTime exploreButtonCdDateTime;
    Routine? _cooling;

    protected override void Created()
    {
        base.Created();
        if (ViewModel.Instance.isReviewAccount) StorageService.SetMotionControlSetting(false);
        exploreButton.SetActive(false);
    }

    public override void Show(float sec)
    {
        base.Show(sec);
        Common.ShowCoupon(Common.showCoupon);
        Common.ShowCampaignMission(Common.showCampaignMission);
        Common.ShowCatalogBook(Common.showCatalogBook);
        if (_cooling is not { isDone: false }) exploreCdGroup.alpha = 0;
        UpdateRedDot();
        Common.CheckAndShowTips(TipsType.home);
    }

    public void UpdateRedDot() => menuRedDot.SetActive(NewMenuUI.NeedShowRedDot());

    public void ShopExploreButton()
    {
        exploreButton.SetActive(true);
        var item = DataCollection.GetItemById(ViewModel.Instance.adventureHereRequireItemId);
        if (item is not null) exploreItemImage.SetItemImage(item);
    }

    public void OnPressExplore() => OnPressExplore(null);

    public void OnPressExplore(Action? done)
    {
        if (exploreButton.isActive) ExplorePopupUI.Instance.Show(() => Explore(done), () => { });
    }

    void Explore(Action? done)
    {
        AnalyticsService.Explore();
        if (ScanEffect.HasInstance) ScanEffect.Instance.ScanEffectGo();
        ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(), data =>
        {
            VectorMapController.Instance.GetMapData(true, true, null);
            Common.Delay(500, () => AdventureHereUI.Instance.Show(data));
            if (data.rewards.Count > 0) Common.HandleGetRewards(data.rewards, null, null, false);
            done?.Invoke();
        });
        exploreButtonCdDateTime = TimeService.Now;
        _cooling = StartRoutine(CalculateExploreButtonCd());
    }

    public IEnumerator CalculateExploreButtonCd()
    {
        var button = exploreButton.Get<Button>()!;
        if (!UpdateExploreCdImage())
        {
            exploreCdGroup.alpha = 1;
            button.interactable = false;
            while (!UpdateExploreCdImage()) yield return null;
        }
        exploreCdGroup.alpha = 0;
        button.interactable = true;
    }

    /// <summary>Whether it is over.</summary>
    public bool UpdateExploreCdImage()
    {
        var whole = ViewModel.Instance.adventureHereButtonCdTime;
        exploreCdImage.fill = whole <= 0 ? 1 : Math.Clamp((float)(TimeService.Now - exploreButtonCdDateTime).TotalSeconds / whole, 0, 1);
        return exploreCdImage.fill >= 1;
    }

    public void OnPressMenu() => NewMenuUI.Instance.Show(0.3f);
    public void OnPressTreasures() => MapTreasureListUI.Instance.Show(0.3f);
}

/// <summary>A look around costs something, unless it is free today.</summary>
public sealed class ExplorePopupUI : BasePopupUI<ExplorePopupUI>
{
    public Text titleText = null!, descriptionText = null!, buttonText = null!, remainingText = null!, itemAmountText = null!;
    public CustomRawImage itemImage = null!;
    Action? confirmButtonCallback, noItemButtonCallback;
    bool enoughItem = true;

    public void Show(Action confirm, Action noItem)
    {
        (confirmButtonCallback, noItemButtonCallback) = (confirm, noItem);
        Show(0.3f);
        if (ViewModel.Instance.NeedUpdateFreeExploreCount())
        {
            LoadingUI.Instance.Show(0.3f);
            VectorMapController.Instance.GetMapData(true, true, () =>
            {
                LoadingUI.Instance.Hide(0.3f);
                if (this.IsAlive()) UpdateLayout();
            });
        }
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        var model = ViewModel.Instance;
        var item = DataCollection.GetItemById(model.adventureHereRequireItemId);
        var (isFree, count, name) = (model.IsExploreFree(), model.GetPlayerItemCount(item?._id), item?.displayName.GetValue());
        enoughItem = count > 0 || isFree || item is null;
        itemImage.SetItemImage(item);
        string Say(string key) => ("ExplorePopupUI__" + key).Tr().ReplaceAll("{{name}}", name).ReplaceAll("{{count}}", $"{model.GetExploreFreeCount()}");
        remainingText.text = item is null ? "" : "ExplorePopupUI__remaining".Tr().ReplaceAll("{{count}}", $"{count}");
        titleText.text = Say(enoughItem ? "confirm_title" : "no_item_title");
        descriptionText.text = Say(!enoughItem ? "no_item_text" : isFree ? "free_confirm_text" : "confirm_text");
        buttonText.text = Say(enoughItem ? "confirm_button" : "no_item_button");
        itemAmountText.text = isFree || item is null ? "ExplorePopupUI__free".Tr() : "-1";
    }

    public void OnPressButton()
    {
        Hide(0.3f);
        (enoughItem ? confirmButtonCallback : noItemButtonCallback)?.Invoke();
    }
}

/// <summary>Everywhere one can go from here.</summary>
public sealed class NewMenuUI : BaseSlideUpUI<NewMenuUI>
{
    public SceneObject instagramButton = null!;
    public Text instagramButtonText = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        var name = AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_NAME);
        instagramButton.SetActive(name.NotEmpty());
        instagramButtonText.text = name ?? "";
    }

    /// <summary>Gifts wait, or news that nobody has opened.</summary>
    public static bool NeedShowRedDot()
    {
        var model = ViewModel.Instance;
        return model.gifts is { Count: > 0 } || model.news is [var newest, ..] && newest.createdAt != StorageService.GetString("lastNewsId");
    }

    void Go(bool isHere, string scene)
    {
        Hide(0.3f);
        if (!isHere) QimSceneTransitHandler.Instance.LoadIntoScene(scene);
    }

    public void OnPressInstagram() => Common.OpenUrl(AppConfig.Get<string?>(AppConfig.Key.QIM_INSTAGRAM_LINK));
    public void OnPressMap() => Go(MapSceneController.HasInstance, "MapScene");
    public void OnPressSuperFans() => Go(Scenes.active == "SuperFansScene", "SuperFansScene");
    public void OnPressBoxHome() => Go(Scenes.active == "BoxHomeScene", "BoxHomeScene");
    /// <summary>The menu lies above the pages that it leads to.</summary>
    void Open(Action page)
    {
        Hide(0.3f);
        page();
    }

    public void OnPressGacha() => Open(() => Common.HandleRedirect("drawShop"));
    public void OnPressShop() => Open(() => Common.HandleRedirect("shop"));
    public void OnPressCatalog() => Open(() => Common.HandleRedirect("catalog"));
    public void OnPressCampaigns() => Open(() => Common.HandleRedirect("mission"));
    public void OnPressGifts() => Open(() => Common.HandleRedirect("giftBox"));
    public void OnPressProfile() => Open(() => Common.HandleRedirect("profile"));
    public void OnPressInventory() => Open(() => Common.HandleRedirect("bag"));
    public void OnPressSetting() => Open(() => SettingUI.Instance.Show(0.3f));
    public void OnPressErrands() => Open(() => NftAdventureListUI.Instance.Show(0.3f));
    public void OnPressPartners() => Open(() => RetailShopListUI.Instance.Show());
    public void OnPressRewards() => Open(() => RewardUI.Instance.Show(0.3f));
}

/// <summary>The tabs between the three places of the game.</summary>
public sealed class NavigationBar : Behaviour
{
    public enum Type { Home, SuperFans, Map, Center }

    public Type type;
    public SceneObject homeButton = null!, superFansButton = null!, mapButton = null!;

    protected override void Created() => SetType(Scenes.active switch { "BoxHomeScene" => Type.Home, "SuperFansScene" => Type.SuperFans, "MapScene" => Type.Map, _ => Type.Center });

    public void SetType(Type type)
    {
        this.type = type;
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        foreach (var (button, own) in ((SceneObject, Type)[])[(homeButton, Type.Home), (superFansButton, Type.SuperFans), (mapButton, Type.Map)]) button.Wear(own == type ? "bar-tab-current" : "bar-tab");
    }

    public void OnPressHome() => OnPress(Type.Home);
    public void OnPressSuperFans() => OnPress(Type.SuperFans);
    public void OnPressMap() => OnPress(Type.Map);

    public void OnPress(Type to)
    {
        if (to == type || QimSceneTransitHandler.Instance.loading) return;
        QimSceneTransitHandler.Instance.LoadIntoScene(to switch { Type.Home => "BoxHomeScene", Type.SuperFans => "SuperFansScene", _ => "MapScene" });
    }
}
