namespace Streetlore;

// Where buttons, codes and messages lead.
partial class Common
{
    public static void HandleActionData(mActionData? action, Action? callback = null)
    {
        if (action is not null) HandleRedirect(action.type, action.data, action.data2, action.data3?.GetValue(), action.data4?.GetValue(), callback);
    }

    /// <summary>
    /// Goes where one word says. A word with commas carries its own data; an unknown one leads nowhere, and the
    /// callback runs all the same.
    /// </summary>
    public static void HandleRedirect(string? redirect, string? data = null, string? data2 = null, string? data3 = null, string? data4 = null, Action? callback = null)
    {
        var kind = redirect ?? "";
        if (data is not null && ViewModel.Instance.player?.linkages?.email is { } email) data = data.Replace("{{linkageEmail}}", email);
        if (kind.Contains(','))
        {
            var pieces = kind.Split(',');
            var own = string.Join(",", pieces[1..]);
            (kind, data) = (pieces[0], own == "" ? data : data.IsEmpty() ? own : $"{own},{data}");
            if (kind is "drawShop" or "catalog" or "shop" && data?.Split(',', 2) is [var first, var rest]) (data, data2) = (first, data2.IsEmpty() ? rest : $"{rest},{data2}");
        }
        if (Open(kind, data, data2, data3, data4, callback)) callback?.Invoke();
    }

    /// <summary>Whether the callback runs right away: the others wait for an answer.</summary>
    static bool Open(string kind, string? data, string? data2, string? data3, string? data4, Action? callback)
    {
        switch (kind)
        {
            case "web": OpenUrl(data); break;
            case "scene": QimSceneTransitHandler.Instance.LoadIntoScene(data ?? ""); break;
            case "superFans": QimSceneTransitHandler.Instance.LoadIntoScene("SuperFansScene"); break;
            case "fansDetail" when SuperFansSceneController.IsRunning:
                if (DataCollection.GetSuperFansByName(data) is { } fans) NewSuperFansDetailUI.Instance.Show(fans);
                break;
            case "fansDetail":
                SuperFansSceneController.toFansDetailName = data ?? "";
                QimSceneTransitHandler.Instance.LoadIntoScene("SuperFansScene");
                break;
            case "mapScene": QimSceneTransitHandler.Instance.LoadIntoScene("MapScene"); break;
            case "boxHomeScene": QimSceneTransitHandler.Instance.LoadIntoScene("BoxHomeScene"); break;
            case "mission": CampaignUI.Instance.Show(0.3f); break;
            case "qr": ScanQrUI.Instance.Show(0.3f); break;
            case "eventDetails": OpenEvent(data ?? ""); break;
            case "campaignDetails": OpenCampaign(ViewModel.Instance.GetCampaignByName(data ?? "")); break;
            case "catalog": NewCatalogUI.Instance.Show(data.IsEmpty() ? null : [.. data!.Split(',')]); break;
            case "catalogDetails": OpenBook(data); break;
            case "coupon": RewardUI.Instance.Show(0.3f); break;
            case "bag": InventoryUI.Instance.Show(false); break;
            case "banner": if (ViewModel.Instance.GetBannerData(data ?? "") is { } banner) BannerUI.Instance.Show(banner, null, null); break;
            case "scanAH": if (HomeUI.HasInstance && HomeUI.Instance.isActive) HomeUI.Instance.OnPressExplore(callback); break;
            case "profile": ProfileUI.Instance.Show(0.3f); break;
            case "linkMerchant": if (!ViewModel.Instance.isLinkedMerchant(data ?? "") && ViewModel.Instance.gameConfigs?.GetLinkMerchantButton(data) is { } link) LinkAccountUI.Instance.Show(link); break;
            case "referral": if (ViewModel.Instance.gameConfigs?.GetReferralButton(data) is { } referral) ReferralUI.Instance.Show(referral); break;
            case "linkMember":
                LinkMemberUI.Instance.Show(data3, data4, data ?? "", data2 ?? "", callback);
                return false;
            case "shop" when data.IsEmpty() && data2.IsEmpty(): NewShopUI.Instance.Show(0.3f); break;
            case "shop": NewShopUI.Instance.Show(data, data2); break;
            case "shopDetail": OpenShop(() => ViewModel.Instance.GetShopByName(data)); break;
            case "drawShop": GachaListUI.Instance.Show(data, data2?.Split(',').ToList()); break;
            case "giftBox": GiftBoxUI.Instance.Show(0.3f); break;
            case "clickNews":
                ClickNews(data, data2, callback);
                return false;
            case "bookmarkIcons":
                BookmarkFans(data ?? "", callback);
                return false;
            case "code":
                SceneController.HandleQr(data, callback);
                return false;
            case "codes" or "afterLoginOrRegister":
                HandleCodes([.. (data ?? "").Split(data?.Contains("%7C") == true ? "%7C" : "|", StringSplitOptions.RemoveEmptyEntries)], kind != "codes", callback);
                return false;
        }
        return true;
    }

    static void OpenCampaign(mCampaignMission? campaign)
    {
        if (campaign is null) return;
        if (!ViewModel.Instance.missionStatusIsNull) CampaignDetailUI.Instance.Show(campaign, null);
        else
        {
            LoadingUI.Instance.Show(0.3f);
            ViewModel.Instance.GetMissionStatus(null, () =>
            {
                LoadingUI.Instance.Hide(0.3f);
                CampaignDetailUI.Instance.Show(campaign, null);
            });
        }
    }

    static void OpenEvent(string name)
    {
        void Open() { if (ViewModel.Instance.GetCampaignIconByName(name) is { } page) EventDetailUI.Instance.Show(page, false); }
        if (ViewModel.Instance.campaignIcons is null) ViewModel.Instance.GetCampaignIcons(Open);
        else Open();
    }

    static void OpenBook(string? name)
    {
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.GetUserCatalogs(() =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (DataCollection.GetCatalogBookByName(name) is { } book) NewCatalogDetailUI.Instance.Show(book);
        });
    }

    static void ClickNews(string? name, string? fan, Action? callback)
    {
        if (name?.Split(',') is [var first, var second, ..]) (name, fan) = (first, second);
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.ClickNews(name ?? "", fan, rewards =>
        {
            LoadingUI.Instance.Hide(0.3f);
            HandleGetRewards(rewards, null, null, false);
            callback?.Invoke();
        });
    }

    /// <summary>Fans that are new are followed first.</summary>
    static void BookmarkFans(string ids, Action? callback)
    {
        var model = ViewModel.Instance;
        var wanted = ids.Split(',').Where(id => model.GetPlayerSuperFansByID(id)?.bookmarked != true).ToList();
        var unknown = wanted.FindAll(id => model.GetPlayerSuperFansByID(id) is null);
        void Bookmark()
        {
            if (wanted.Count == 0) callback?.Invoke();
            else model.BookmarkSuperFans(wanted, true, _ => callback?.Invoke());
        }
        if (unknown.Count > 0) model.StartSuperFans(unknown, false, _ => Bookmark());
        else Bookmark();
    }

    /// <summary>One after the other; what a code comes to does not stop the next.</summary>
    static void HandleCodes(List<string> codes, bool isLaunch, Action? callback)
    {
        if (codes.Count == 0)
        {
            if (isLaunch) SuperFansSceneController.handledDynamicLinkCode = true;
            LoadingUI.Instance.Hide(0.3f);
            callback?.Invoke();
            return;
        }
        LoadingUI.Instance.Show(0.3f);
        void Next() => HandleCodes(codes[1..], isLaunch, callback);
        SceneController.HandleQr(codes[0], Next, Next);
        if (isLaunch) DeepLinkService.handledDeeplink = true;
    }

    // ---- adventures

    /// <summary>To be opened as soon as the player is back on the map.</summary>
    public static mCampaignMission? showCampaignMission;
    public static mCatalogBook? showCatalogBook;

    public static void ShowWhatWaits()
    {
        if (showCampaignMission is { } campaign) CampaignDetailUI.Instance.Show(campaign, null);
        if (showCatalogBook is { } book) NewCatalogDetailUI.Instance.Show(book);
        (showCampaignMission, showCatalogBook) = (null, null);
    }

    public static void GoToAdventureScene(mAdventure adventure, string? pointID = null)
    {
        ViewModel.Instance.adventure = adventure;
        var scene = adventure.scene!;
        (scene.savedCookies, scene.playerStageStep, scene.pointID) = (adventure.sCk, adventure.playerStageStep, pointID);
        QimSceneTransitHandler.Instance.LoadIntoAdventureScene(scene);
    }

    /// <summary>The map of another place, and back to the player's own.</summary>
    public static void StartPreviewMode(float latitude, float longitude, bool withLiveLabel = false, bool canRotate = true, Action? onPressBack = null)
    {
        MapPreviewController.data = new(latitude, longitude, withLiveLabel, canRotate, onPressBack);
        QimSceneTransitHandler.Instance.LoadIntoScene("MapPreviewScene");
    }

    // ---- shops

    /// <summary>A capsule machine, a pack from the store, or shelves with goods.</summary>
    public static void OpenShop(mShop shop)
    {
        if (shop.isDraw) GachaDetailUI.Instance.Show(shop);
        else if (!shop.IsIAP) ShopDetailUI.Instance.Show(shop);
        else
        {
            var listener = IapManager.Instance.purchasesListener;       // the store needs a moment to come up
            Delay(0, () => listener.BeginPurchase(shop.data.productID));
        }
    }

    /// <summary>Once the shops are known. Packs are only sold in their list.</summary>
    public static void OpenShop(Func<mShop?> find)
    {
        var isDone = false;                                 // shops that are held already answer twice
        LoadingUI.Instance.Show(0.3f);
        ViewModel.Instance.GetShops(() =>
        {
            LoadingUI.Instance.Hide(0.3f);
            if (!isDone && find() is { IsIAP: false } shop) OpenShop(shop);
            isDone = true;
        }, returnIfNotNull: true);
    }
}
