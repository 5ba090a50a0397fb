namespace Streetlore;

/// <summary>What there are small lessons about. Those of single stages carry the stage's name or kind behind theirs.</summary>
public enum TipsType
{
    home, explore, scan_qr, crafting, catalog, gift_box, mission, inventory, profile, reward, notification, setting, battle_menu,
    adventure_here, stage_name, stage_type, events
}

// Short ways to places and screens that several others lead to.
partial class Common
{
    // ---- places

    public static void ChangeScene(string sceneAddressableName) => QimSceneTransitHandler.Instance.LoadIntoScene(sceneAddressableName);

    /// <param name="start">Whether it may be played is for the server to say.</param>
    /// <param name="menu">Without it the player has gone elsewhere meanwhile.</param>
    public static void StartStage(Behaviour menu, Action<Action<mAdventure>> start, mMapChangePointData? point = null,
        string? pointID = null)
        => Cover.Over(menu, start, adventure =>
        {
            adventure.scene!.pointData = point;
            GoToAdventureScene(adventure, pointID);
        });

    public static void GoToAdventureScene(mAdventure adventure, string? pointID = null)
    {
        ViewModel.Instance.adventure = adventure;
        var scene = adventure.scene!;
        (scene.savedCookies, scene.playerStageStep, scene.pointID) = (adventure.sCk, adventure.playerStageStep, pointID);
        QimSceneTransitHandler.Instance.LoadIntoAdventureScene(scene);
    }

    /// <summary>The map of another place, and back to the player's own.</summary>
    public static void StartPreviewMode(float lat, float lng, bool withLiveLabel, bool canRotate, Action? onPressBack)
    {
        MapPreviewController.data = new(lat, lng, withLiveLabel, canRotate, onPressBack);
        QimSceneTransitHandler.Instance.LoadIntoMapPreviewScene();
    }

    /// <summary>To the building, if anybody knows where it stands.</summary>
    public static void OnPressNewsLiveButton(mBuildingNews data)
    {
        if (data is { latitude: not 0, longitude: not 0 }) StartPreviewMode(data.latitude, data.longitude, true, true, () => { });
    }

    /// <summary>What there is to tell about a building, with its owner's pictures if there are any.</summary>
    public static void ShowBuildingNewsDetail(mBuildingNews data, bool showLiveButton)
    {
        if (data.ownerImages.Exists(image => image.NotEmpty())) BuildingNewsDetailHaveBannerUI.Instance.Show(data, showLiveButton);
        else BuildingNewsDetailNoBannerUI.Instance.Show(data, showLiveButton);
    }

    /// <summary>A capsule machine, or shelves with goods. To look at them buys nothing, so codes may lead here.</summary>
    public static void OpenShop(mShop shop)
    {
        if (shop.isDraw) GachaDetailUI.Instance.Show(shop);
        else ShopDetailUI.Instance.Show(shop);
    }

    /// <summary>A pack has no page of its own: to press it is to buy it.</summary>
    public static void BuyPack(mShop pack)
    {
        var listener = IapManager.Instance.purchasesListener;           // the store needs a moment to come up
        Delay(0, () => listener.BeginPurchase(pack.data.productID));
    }

    // ---- what an adventure has found, opened as soon as the player is back on the map

    public static mCoupon? showCoupon;
    public static mCampaignMission? showCampaignMission;
    public static mCatalogBook? showCatalogBook;

    public static void ShowCoupon(mCoupon? coupon)
    {
        if (coupon is null) return;
        if (DataCollection.GetPlayerCouponById(coupon._id) is { } own) RewardDetailUI.Instance.Show(own);
        showCoupon = null;
    }

    public static void ShowCampaignMission(mCampaignMission? campaign)
    {
        if (campaign is null) return;
        CampaignDetailUI.Instance.Show(campaign, null);
        showCampaignMission = null;
    }

    public static void ShowCatalogBook(mCatalogBook? book)
    {
        if (book is null) return;
        NewCatalogDetailUI.Instance.Show(book);
        showCatalogBook = null;
    }

    // ---- papers

    public static void OpenTerms() => OpenUrl(AppConfig.Get<string?>(AppConfig.Key.TNC_URL));
    public static void OpenPrivacyPolicy() => OpenUrl(AppConfig.Get<string?>(AppConfig.Key.PRAVICY_URL));

    // ---- the sponsor's vote

    public static void ShowVarloTipsPopup()
    {
        if (ViewModel.Instance.gameConfigs?.varlo is { } varlo) EventDetailUI2.Instance.Show(varlo.tips, false);
    }
    public static void ShowVarloVoteSuccessfulPopup()
    {
        if (ViewModel.Instance.gameConfigs?.varlo is { } varlo) EventDetailUI.Instance.Show(varlo.successPopup, false);
    }

    public static void ShowVarloEnd()
        => Popups?.ShowPopup(null, ViewModel.Instance.gameConfigs?.varlo?.settings.endText.GetValue(), null, true);

    /// <summary>Told that it is over, thanked for the vote, or sent to the ballot.</summary>
    static void OpenVarloVoting()
    {
        if (ViewModel.IsVarloExpired()) ShowVarloEnd();
        else if (ViewModel.IsVarloVoted()) ShowVarloVoteSuccessfulPopup();
        else SceneController.HandleQr("Noniylwgx_EbLlLekl,Uu");
    }

    /// <summary>
    /// The sponsor's page knows the player by what they wrote on the ballot. It reads the cipher as it is, so nothing in it is
    /// escaped.
    /// </summary>
    static void OpenVarloWebsite()
    {
        if (ViewModel.Instance.gameConfigs?.varlo?.settings is not { websiteUrl: { Length: > 0 } website } vote) return;
        var record = ViewModel.Instance.varloVoteData?.record;
        var player = Json.Write(new JsonObject { ["firstName"] = record?.firstName ?? "", ["lastName"] = record?.lastName ?? "",
            ["email"] = record?.email ?? "", ["phone"] = record?.phone ?? "" });
        OpenUrl(website.Replace("{{data}}", Crypto.EncryptECB(player, vote.key ?? "")));
    }

    // ---- news that open by themselves: the server can name their rhythm, but the game shows none

    public static void CheckShowNewsUI() { }

    public static void ShowAskLinkEmailPopup()
    {
        UIController.Here?.ShowPopup2(null, "AskLinkEmail".Tr(), new("LinkEmailUI__link".Tr(), () => ProfileUI.Instance.Show(0.3f)), true);
    }

    // ---- tips

    public static bool CheckAndShowTips(TipsType type) => CheckAndShowTips($"{type}");

    /// <summary>Whether there was anything that the player has not been told yet.</summary>
    public static bool CheckAndShowTips(params string[] names)
    {
        var fresh = names.Where(name => !StorageService.GetBool(name, false)
            && DataCollection.GetTipsByName(name) is { Count: > 0 }).ToList();
        if (fresh.Count > 0) TipsUI.Instance?.Show([.. fresh.SelectMany(name => DataCollection.GetTipsByName(name)!)], fresh);
        return fresh.Count > 0;
    }
}
