/*
 * Leads the player from a short word and its data to a scene, a screen, a web page or a request to
 * the server. HandleActionData unpacks an action into HandleRedirect, which sorts out the word and
 * its data and passes them to Open, the switch that picks the destination. Open's answer settles
 * who runs the callback: HandleRedirect at once on true, or the step that was handed it on false.
 * Helpers such as OpenBook and OpenShopDetail ask ViewModel for data first, then look the thing up
 * by name and open nothing if it is not found.
 */
namespace Streetlore;

// Where buttons, codes and messages lead.
partial class Common
{
    /// <summary>
    /// With no action data nothing happens and the callback does not run either, unlike an unknown
    /// word in HandleRedirect, which still runs it.
    /// </summary>
    public static void HandleActionData(mActionData? actionData, Action? callback = null)
    {
        if (actionData is { } way) HandleRedirect(way.type, way.data, way.data2, way.data3, way.data4, callback);
    }

    /// <summary>
    /// Goes where one word says. A word with commas carries its own data; an unknown one leads nowhere, and the
    /// callback runs all the same.
    /// </summary>
    public static void HandleRedirect(string? redirect, string? data = null, string? data2 = null, mLocaleText? data3 = null,
        mLocaleText? data4 = null, Action? callback = null)
    {
        var kind = redirect ?? "";
        // Fills the mark only in data that was passed in, because the word's own data is joined
        // further down. A player without a linked email gets the mark removed; with no player yet
        // it stays in the text.
        if (ViewModel.Instance.player is { } player) data = data?.Replace("{{linkageEmail}}", player.linkages?.email);
        if (kind.Contains(','))
        {
            var pieces = kind.Split(',');
            // The word's own data comes before the data passed in: "catalogDetails,a" with data
            // "b" gives "a,b". A bare trailing comma, as in "bag,", leaves the passed data as it
            // was.
            var own = string.Join(",", pieces[1..]);
            (kind, data) = (pieces[0], own == "" ? data : data.IsEmpty() ? own : $"{own},{data}");
            // For these kinds the first piece stays in data and the rest moves to the front of
            // data2. "shop,gems,p1,p2" becomes kind "shop", data "gems" and data2 "p1,p2". This
            // applies only to words with commas; a plain "shop" keeps its data whole.
            if (kind is "drawShop" or "catalog" or "shop" && data?.Split(',', 2) is [var first, var rest])
                (data, data2) = (first, data2.IsEmpty() ? rest : $"{rest},{data2}");
        }
        if (Open(kind, data, data2, data3, data4, callback)) callback?.Invoke();
    }

    /// <summary>Where codes and links may lead: places that are made for players, and that one gets out of again.</summary>
    static readonly string[] Places = [SceneNames.Map, SceneNames.Fans, SceneNames.BoxHome, "CenterScene", SceneNames.Toys, "MetaMaskScene"];

    /// <summary>Whether the callback runs right away: the others wait for an answer.</summary>
    static bool Open(string kind, string? data, string? data2, mLocaleText? data3, mLocaleText? data4, Action? callback)
    {
        // Order matters here: a case with a condition stands before the plain one of the same
        // name. Where no case fits, or a condition fails without a plain case behind it, nothing
        // opens and the result is still true.
        switch (kind)
        {
            case "web": OpenUrl(data); break;
            case "webview": WebviewUI.Instance.Show(data ?? ""); break;

            case "scene" when Places.Contains(data): ChangeScene(data!); break;
            case "scene": Engine.Log.Warn($"Nobody is sent to \"{data}\"."); break;
            case "superFans": ChangeScene(SceneNames.Fans); break;
            case "mapScene": ChangeScene(SceneNames.Map); break;
            case "boxHomeScene": ChangeScene(SceneNames.BoxHome); break;
            case "fansDetail" when SuperFansSceneController.HasInstance:
                if (DataCollection.GetSuperFansByName(data) is { } fans) NewSuperFansDetailUI.Instance.Show(fans);
                break;
            // Outside the fans scene the name is left in a static field before the scene changes,
            // since ChangeScene takes only the name of a scene.
            case "fansDetail":
                SuperFansSceneController.toFansDetailName = data ?? "";
                ChangeScene(SceneNames.Fans);
                break;

            case "mission": CampaignUI.Instance.Show(0.3f); break;
            case "qr": ScanQrUI.Instance.Show(0.3f); break;
            case "eventDetails": OpenEvent(data ?? ""); break;
            case "close": NewEventDetailUI.Here?.Hide(0.3f); break;
            case "campaignDetails": OpenCampaign(ViewModel.Instance.GetCampaignByName(data ?? "")); break;
            case "catalog": NewCatalogUI.Instance.Show(data.IsEmpty() ? null : [.. data.Split(',')]); break;
            case "catalogDetails": OpenBook(data); break;
            case "coupon": RewardUI.Instance.Show(0.3f); break;
            case "bag": InventoryUI.Instance.Show(false); break;
            case "banner":
                if (ViewModel.Instance.GetBannerData(data ?? "") is { } banner) BannerUI.Instance.Show(banner, null, null);
                break;
            // Without the pin screen, or while the main scene is busy, the word does nothing and
            // is not kept for later.
            case "house" when BuildingPinUI.HasInstance && !MainSceneCore.IsBusy:
                BuildingNewsDetailHaveBannerUI.Here?.Hide(0.3f);
                BuildingNewsDetailNoBannerUI.Here?.Hide(0.3f);
                BuildingPinUI.Instance.Enter(data ?? "");
                break;
            case "scanAH": if (HomeUI.HasInstance && HomeUI.Instance.isActive) HomeUI.Instance.OnPressExplore(callback); break;
            case "profile": ProfileUI.Instance.Show(0.3f); break;
            // Opens only for a merchant that is not linked yet and has a button in the game's
            // settings.
            case "linkMerchant":
                if (!ViewModel.Instance.isLinkedMerchant(data ?? "")
                    && ViewModel.Instance.gameConfigs?.GetLinkMerchantButton(data) is { } link)
                    LinkAccountUI.Instance.Show(link);
                break;
            case "referral":
                if (ViewModel.Instance.gameConfigs?.GetReferralButton(data) is { } referral) ReferralUI.Instance.Show(referral);
                break;
            case "tivVoting": TivVotingTitlePage.Instance.Show(data == "beforeLogin"); break;
            case "varloVoting": OpenVarloVoting(); break;
            case "varloWebsite": OpenVarloWebsite(); break;
            case "linkMember":
                LinkMemberUI.Instance.Show(data3, data4, data ?? "", data2 ?? "", callback);
                return false;
            case "shop" when data.IsEmpty() && data2.IsEmpty(): NewShopUI.Instance.Show(0.3f); break;
            case "shop": NewShopUI.Instance.Show(data, data2); break;
            case "shopDetail": OpenShopDetail(data); break;
            case "drawShop": GachaListUI.Instance.Show(data, data2.IsEmpty() ? null : [.. data2.Split(',')]); break;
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
            // The codes are parted by "|" or by its escaped form; if "%7C" occurs anywhere, only
            // that parts them. "a%7Cb" gives a and b. Empty pieces are dropped, so missing data
            // makes an empty list, which goes straight to the callback. Only
            // "afterLoginOrRegister" counts as a launch.
            case "codes" or "afterLoginOrRegister":
                HandleCodes([.. (data ?? "").Split(data?.Contains("%7C") == true ? "%7C" : "|", StringSplitOptions.RemoveEmptyEntries)],
                    kind != "codes", callback);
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
            // The mission status is fetched before the page is shown; once it is there, the branch
            // above opens the page directly.
            Cover.Over(next => ViewModel.Instance.GetMissionStatus(null, next), () => CampaignDetailUI.Instance.Show(campaign, null));
        }
    }

    static void OpenEvent(string name)
    {
        // Within this method Open means this local function, not the switch of the same name, and
        // the OpenEvent it calls is the overload that takes a page.
        void Open() { if (ViewModel.Instance.GetCampaignIconByName(name) is { } page) OpenEvent(page); }
        if (ViewModel.Instance.campaignIcons is null) ViewModel.Instance.GetCampaignIcons(Open);
        else Open();
    }

    /// <summary>A shop that is known already opens at once, and learns what is new in it unless it has been closed by then.</summary>
    static void OpenShopDetail(string? name)
    {
        // Shared by all runs of the second step below, which may come once for the known shops and
        // again for fresh ones. It is set only when a shop was really opened, so a shop missing
        // the first time can still open the second time.
        var hasOpened = false;
        Cover.Over(next => ViewModel.Instance.GetShops(next, returnIfNotNull: true), () =>
        {
            // Shops of other types have no page and end here. The && binds tighter than the ||, so
            // whether the page is still showing matters only after the first opening.
            if (ViewModel.Instance.GetShopByName(name) is not { type: "draw" or "item" } shop || hasOpened && !IsOpen(shop)) return;
            hasOpened = true;
            OpenShop(shop);
        });

        static bool IsOpen(mShop shop) => shop.isDraw ? GachaDetailUI.Here?.IsShowing(shop) == true : ShopDetailUI.Here?.IsShowing(shop) == true;
    }

    /// <summary>Pages in blocks are the newer kind.</summary>
    public static void OpenEvent(mCampaignIcon page)
    {
        if (page.data2.Count > 0) NewEventDetailUI.Instance.Show(page);
        else EventDetailUI.Instance.Show(page, false);
    }

    static void OpenBook(string? name)
    {
        Cover.Over(next => ViewModel.Instance.GetUserCatalogs(next), () =>
        {
            if (DataCollection.GetCatalogBookByName(name) is { } book) NewCatalogDetailUI.Instance.Show(book);
        });
    }

    static void ClickNews(string? name, string? fan, Action? callback)
    {
        // A name such as "n1,f2" carries its fan and overrides the one passed in; pieces after the
        // second are ignored. A name without a comma keeps the given fan.
        if (name?.Split(',') is [var first, var second, ..]) (name, fan) = (first, second);
        Cover.Over<List<mReward>>(next => ViewModel.Instance.ClickNews(name ?? "", fan, next), rewards =>
        {
            // The reward popup gets no callback, so the caller's runs right after it is shown, not
            // when it closes.
            HandleGetRewards(rewards, null, null, false);
            callback?.Invoke();
        });
    }

    /// <summary>Fans that are new are followed first.</summary>
    static void BookmarkFans(string ids, Action? callback)
    {
        var model = ViewModel.Instance;
        // Fans the player does not have yet give null here and so count as wanted too. With a
        // bookmarked, b followed and c new, wanted is b and c, and unknown is only c: c is
        // followed, then both are bookmarked.
        var wanted = ids.Split(',').Where(id => model.GetPlayerSuperFansByID(id)?.bookmarked != true).ToList();
        var unknown = wanted.FindAll(id => model.GetPlayerSuperFansByID(id) is null);
        void Bookmark()
        {
            // When all were bookmarked already, no request is sent and the callback runs at once.
            if (wanted.Count == 0) callback?.Invoke();
            else model.BookmarkSuperFans(wanted, true, _ => callback?.Invoke());
        }
        if (unknown.Count > 0) model.StartSuperFans(unknown, false, _ => Bookmark());
        else Bookmark();
    }

    /// <summary>One after the other; what a code comes to does not stop the next.</summary>
    static void HandleCodes(List<string> codes, bool isLaunch, Action? callback)
    {
        // The end of the chain: each call handles the first code and passes on the rest, so the
        // callback runs once, after the last code. An empty list from the start comes here
        // directly.
        if (codes.Count == 0)
        {
            if (isLaunch) SuperFansSceneController.handledDynamicLinkCode = true;
            LoadingUI.Here?.Hide(0.3f);
            callback?.Invoke();
            return;
        }
        LoadingUI.Instance.Show(0.3f);
        void Next() => HandleCodes(codes[1..], isLaunch, callback);
        // Next is given for both outcomes, which is what keeps a failed code from holding up those
        // behind it.
        SceneController.HandleQr(codes[0], Next, Next);
        // Set on launch as soon as a first code has been handed over, while handledDynamicLinkCode
        // waits until the list is empty. With no codes at all only the latter is set.
        if (isLaunch) DeepLinkService.handledDeeplink = true;
    }
}
