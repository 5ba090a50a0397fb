/*
 * Ties scenes to their controllers and decides what a link, a scanned code or its result leads to.
 * A link must pass HandleDeepLink; HandleQr then deals with redirects and teleports itself and
 * sends other codes to be redeemed. The answer goes to HandleQrResult, or back into HandleQr when
 * it is a redirect itself. After signing in, the way leads through StartGoToHome or straight to
 * Home, depending on how much is known of the player.
 */
using System.Security.Cryptography;
using System.Text.Json;

namespace Streetlore;

/// <summary>One kind of controller: its own <see cref="HasInstance"/> does not answer for another scene's.</summary>
public abstract class SceneController<T> : SceneController where T : SceneController<T>
{
    /// <summary>
    /// A static field of a generic class exists once for each T, so one kind of controller cannot
    /// overwrite another's.
    /// </summary>
    static T? _own;

    /// <summary>
    /// Null when there is none, whatever the type says: ask HasInstance first, or use Here.
    /// </summary>
    public static new T Instance => _own!;
    public static new bool HasInstance => _own.IsAlive();
    public static new T? Here => HasInstance ? _own : null;

    /// <summary>
    /// An override that leaves out this assignment leaves HasInstance false for its kind. The cast
    /// fails unless T is the controller's own class.
    /// </summary>
    public override void Initialise() => _own = (T)this;

    protected override void Destroyed()
    {
        base.Destroyed();
        // A successor of the same kind may have registered already, and must not be wiped out by
        // the one that goes.
        if (_own == this) _own = null;
    }
}

/// <summary>What a scene does with codes and links that reach it.</summary>
public abstract partial class SceneController : SingletonBehaviour<SceneController>
{
    protected SceneController() => destroyIfExist = false;  // the next scene's may come before the last one's has gone

    /// <summary>Where one arrives after signing in.</summary>
    public const string Home = SceneNames.Fans;

    protected override void Created()
    {
        base.Created();
        // Has to be taken back in Destroyed, or the device would go on calling a controller whose
        // scene has gone.
        Device.Current.PauseChanged += OnPause;
    }

    protected override void Destroyed()
    {
        Device.Current.PauseChanged -= OnPause;
        base.Destroyed();
    }

    /// <summary>The cover goes when it is, or after a moment.</summary>
    public virtual bool isInSight => true;

    void OnPause(bool isPaused) { if (!isPaused) OnForeground(); }
    public void OnForeground() => Common.CheckShowNewsUI();

    /// <summary>Who has no session belongs in front of the sign-in.</summary>
    protected bool GoToLoginWithoutToken()
    {
        // True means that another scene is already being loaded, so the caller must not go on
        // setting up this one.
        if (ApiService.IsLoggedIn) return false;
        Scenes.Load("LoginScene");
        return true;
    }

    // ---- codes

    /// <summary>Not while somebody is still being shown around, nor out of an adventure: its report would be lost.</summary>
    public static void HandleDeepLink(string? deepLink, string? targetRedirectType = null, Action? handledCallback = null,
        Action? notHandledCallback = null)
    {
        // With no player known the comparison with 0 is false, so the link is refused and
        // notHandledCallback runs.
        if (deepLink is not null && (deepLink.Contains("code") || deepLink.Contains("c=")) && ViewModel.HasInstance
            && ViewModel.Instance.player?.tutorialLevel >= 0 && !TutorialUI.HasInstance
            && !AdventureSceneCore.isPlaying)
            HandleQr(deepLink, handledCallback, notHandledCallback, null, targetRedirectType);
        else notHandledCallback?.Invoke();
    }

    /// <summary>One, two or three parts. What is between the first and the last comma belongs together.</summary>
    public static string[] Cut(string code)
    {
        // "a" finds no comma (-1 twice) and "a,b" the same one twice, so both are simply split.
        // "a,b,c,d" becomes "a", "b,c" and "d".
        var (first, last) = (code.IndexOf(','), code.LastIndexOf(','));
        return first == last ? code.Split(',') : [code[..first], code[(first + 1)..last], code[(last + 1)..]];
    }

    public static void HandleQr(string? code, Action? onSuccess = null, Action? onFail = null, mMapChangePointData? pointData = null,
        string? targetRedirectType = null)
    {
        // An empty code ends here, and neither callback is called.
        if (code.IsEmpty()) return;
        if (code.StartsWith("http")) code = Common.GetQueryParam(code, "code") ?? Common.GetQueryParam(code, "c") ?? code;
        var parts = Cut(code);
        if (parts[0] == "redirect")
        {
            // "redirect,afterLoginOrRegister,shop,5" is cut after its second piece: the kind is
            // "afterLoginOrRegister", the data "shop,5". Others follow Cut, so "redirect,a,b,5"
            // has the kind "a,b" and the data "5". Math.Min keeps the range valid for a bare
            // "redirect", which gets an empty kind and no data.
            var all = code.Split(',');
            var (kind, data) = all is [_, "afterLoginOrRegister", _, ..] ? (all[1], string.Join(",", all[2..]))
                : (parts.ElementAtOrDefault(1) ?? "", string.Join(",", parts[Math.Min(2, parts.Length)..]));
            // A kind that was not asked for goes to onFail, by which DeepLinkService leaves the
            // starting link open for a later caller.
            if (targetRedirectType is null || targetRedirectType == kind)
                Common.HandleRedirect(kind, data == "" ? null : data, null, null, null, onSuccess);
            else onFail?.Invoke();
            return;
        }
        var qrData = parts.Length == 2 ? Hidden(parts[1]) : null;
        // Needs both coordinates to be other than 0; otherwise the code goes on to be redeemed
        // like any other.
        if (parts[0] == "teleport" && qrData is { lat: not 0, lng: not 0 })
        {
            Common.StartPreviewMode(qrData.lat, qrData.lng, true, true, () => { });
            ScanUI.Here?.Hide(0.3f);
            ScanQrUI.Here?.Hide(0.3f);
            DevModeUI.Here?.Hide(0.3f);
            return;
        }
        // Only a code of exactly two parts is handed over in halves; one of three goes whole,
        // commas included.
        if (parts.Length == 2) HandleQr(parts[0], parts[1], onSuccess, onFail, pointData, qrData);
        else HandleQr(code, null, onSuccess, onFail, pointData, null);
    }

    /// <summary>What our own codes carry along. A text that only looks like one is a plain code.</summary>
    static mQrData? Hidden(string text)
    {
        if (!text.StartsWith("qim")) return null;
        var password = AppConfig.Get<string?>(AppConfig.Key.DATA_ENCRYPTION_KEY) ?? "";
        // Unwrapped in order: Base64 after the three letters of the mark, then the cipher, then
        // JSON. A failure caught below gives null, and HandleQr carries on with the text as it
        // stands.
        try { return mQrData.Parse(Json.ReadObject(Crypto.Decrypt(Common.base64DecodeString(text[3..]), password))); }
        catch (Exception e) when (e is FormatException or CryptographicException or ParseException or ArgumentException or JsonException)
        {
            return null;
        }
    }

    public static void HandleQr(string code1, string? code2, Action? onSuccess, Action? onFail,
        mMapChangePointData? pointData, mQrData? qrData)
    {
        Cover.Over<mScanResult>(next => ViewModel.Instance.Redeem(code1, code2, next, onFail), result =>
        {
            // Such a type is a code in itself, as "redirect,shop,5", and HandleQr follows it
            // without redeeming again. No target kind is passed on, so whichever it names is
            // accepted.
            if (result.type?.StartsWith("redirect,") == true) HandleQr(result.type, onSuccess, onFail);
            else HandleQrResult(result, null, pointData, qrData, onSuccess);
        });
    }

    /// <summary>
    /// The first kind that fits wins, and a result of no known kind does nothing, not even call
    /// back. For a gift the callback is handed on with the rewards; otherwise it runs right after
    /// the page or scene has been asked for.
    /// </summary>
    public static void HandleQrResult(mScanResult data, mMapEventData? eventData = null, mMapChangePointData? pointData = null,
        mQrData? qrData = null, Action? callback = null)
    {
        if (data.isStage)
        {
            QrStageMenuUI.Instance.Show(data.stage, eventData, pointData, null);
            callback?.Invoke();
        }
        else if (data.isGift)
        {
            Common.UpdateAllRedDots();
            Common.HandleGetRewards(data.rewards, null, callback, true);
        }
        else if (data.isShop)
        {
            OpenShop(data.shopID ?? "");
            callback?.Invoke();
        }
        else if (data.isSnapCheckin)
        {
            LoadingUI.Instance.Show(0.3f);
            // Only starts the move, whose cover alone takes a second, so the callback runs while
            // the old scene is still there.
            QimSceneTransitHandler.Instance.LoadIntoSnapCheckIn(data.snapCheckin);
            callback?.Invoke();
        }
    }

    static void OpenShop(string id)
    {
        Cover.Over(next => ViewModel.Instance.GetShops(next, returnIfNotNull: false), () =>
        {
            // Looked up only once the shops have been fetched; an id that none of them has opens
            // nothing.
            if (ViewModel.Instance.GetShopById(id) is { } shop) Common.OpenShop(shop);
        });
    }

    // ---- home

    public void StartGoToHome(Action? callback = null) => Cover.Over(next => ViewModel.Instance.Auth(next), () =>
    {
        callback?.Invoke();
        // Compared with false so that a missing player, which gives null, is sent to creation just
        // like one without a name.
        if (ViewModel.Instance.player?.name.IsEmpty() != false) Common.CreatePlayer();
        else if (ViewModel.Instance.gameConfigs?.askScanQrCodeAfterLoginOrRegiser == true && DeepLinkService.GetAbsoluteURL() == "")
            AskScanQrCodeUI.Instance.Show(0.3f);
        else Cover.Over(ViewModel.Instance.GetBelongings, LoginSceneController.GoToHome);
    });
}

public sealed class LoginSceneController : SceneController
{
    /// <summary>
    /// A stored address wins; without one the present value is assigned to itself and so stays.
    /// </summary>
    public override void Initialise()
        => ApiService.overrideApuUrl = StorageService.GetString("apiUrl") is { Length: > 0 } url ? url : ApiService.overrideApuUrl;

    protected override void FirstFrame()
    {
        Common.isLoggingOut = false;
        if (ApiService.IsLoggedIn) AfterSplashScreen();
        else StartAppUI.Instance.Show(0);
    }

    /// <summary>
    /// Does nothing without a session. With one, a player not yet loaded is fetched through
    /// StartGoToHome, a nameless one goes to creation, and a named one straight Home.
    /// </summary>
    public void AfterSplashScreen()
    {
        if (!ApiService.IsLoggedIn) return;
        if (ViewModel.Instance.player is not { } player) StartGoToHome();          // who that is, the server knows
        else if (player.name.IsEmpty()) Common.CreatePlayer();
        else GoToHome();
    }

    public static void GoToHome() => Scenes.Load(Home);
}

/// <summary>The square of the town, with a sign for everything that is on. Buttons and codes lead here.</summary>
public sealed class CenterSceneController : SceneController
{
    protected override void FirstFrame() { if (!GoToLoginWithoutToken()) Setup(); }

    public void Setup()
    {
        SoundManager.PlayMapBgm();
        CenterUI.Instance.Show(0.3f);
        HomeUI.Instance.autoCheckTutorial = false;          // its lessons are about the map
        HomeUI.Instance.Show(0.3f);
        HomeUI.Instance.owner.FirstWithin<NavigationBar>()?.SetType(NavigationBar.Type.Center);        // the map is one of the ways on
        // Without a player this is null and not true, so no popup comes.
        if (ViewModel.Instance.player?.linkages.IsLinkedFacebookOnly == true) Common.ShowAskLinkEmailPopup();
        Common.CheckShowNewsUI();
    }
}
