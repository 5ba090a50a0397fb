using System.Collections;

namespace Streetlore;

/// <summary>What every part of the game shares: how it starts, how it fails, and how it signs out.</summary>
public static partial class Common
{
    /// <summary>The sign-in scene that opens next does not start by itself.</summary>
    public static bool isLoggingOut;

    /// <summary>Requests and replies are told only to those who ask for them.</summary>
    static readonly bool IsTalkative = Config.Setting("STREETLORE_LOG", "") == "1";

    public static void Init()
    {
        Engine.Log.isQuiet = !IsTalkative;
        CrashReportService.Init();
        ViewModel.Instance.SetGameDataFromLocal();
        NotificationService.Init();
        DeepLinkService.Init();
        LocalNotificationService.Wait();
    }

    // ---- versions

    /// <summary>Whether this app is at least as new. What names no version asks for nothing.</summary>
    public static bool CheckVersion(string? targetVersion)
        => targetVersion.IsEmpty() || Pieces(GetAppVersion()).CompareTo(Pieces(targetVersion)) >= 0;

    /// <summary>Compared as numbers. Only the first three count, and a missing one is 0.</summary>
    static (long, long, long) Pieces(string version)
    {
        var parts = version.Split('.');
        long At(int i) => i < parts.Length && long.TryParse(parts[i], out var number) ? number : 0;
        return (At(0), At(1), At(2));
    }

    /// <summary>The value with exactly this name, or with this number.</summary>
    public static T GetEnumFromObject<T>(object obj) where T : struct, Enum
        => Enum.Parse<T>(obj as string ?? throw new ArgumentException($"{obj} is no name of a {typeof(T).Name}."));

    public static void GoToStore() => OpenUrl(IsAndroid ? Config.aosStoreUrl : Config.iosStoreUrl);
    public static void Quit() => Host.Current.wantsToQuit = true;

    // ---- leaving

    /// <param name="restart">The sign-in scene starts anew, and not only its buttons.</param>
    public static void Logout(bool changeScene, bool restart, bool clearToken, bool clearTesterApiUrl)
    {
        LocalNotificationService.RemoveAllScheduledNotifications();
        if (clearTesterApiUrl) StorageService.DeleteKey(StorageService.testerApiUrlKey);
        ApiService.SetAccessToken(null, null);
        if (!changeScene) return;
        Pool.CleanAll();
        isLoggingOut = !restart;
        _retries.Clear();
        (showCoupon, showCampaignMission, showCatalogBook, SuperFansSceneController.toFansDetailName) = (null, null, null, "");
        ViewModel.Instance.OnLogout();
        StorageService.OnLogout(clearToken);
        MainSceneCore.OnLogout();
        QimSceneTransitHandler.Here?.Abandon();
        // these pages belong to nobody any more, and go with their scene
        if (UIController.HasInstance) LoadingUI.Instance.Show(transparent: true, 0);
        Scenes.Load("LoginScene");
    }

    /// <summary>Back to the map, with nothing left of what was going on.</summary>
    public static void RestartGame()
    {
        NewMenuUI.Here?.Hide(0.3f);
        HomeUI.Here?.Hide(0.3f);
        AdventureHereUI.Here?.Hide(0.3f);
        VogECS_Core.CallToEndGame();
        Pool.CleanAll();
        QimSceneTransitHandler.Instance.LoadIntoMapScene();
    }

    // ---- later

    /// <summary>Once, after a while; 0 is the end of this frame. Never when the scene goes first.</summary>
    public static void Delay(int millisecondsDelay, Action action)
    {
        Behaviour? host = SceneController.HasInstance ? SceneController.Instance : UIController.HasInstance ? UIController.Instance
            : ViewModel.HasInstance ? ViewModel.Instance : null;
        if (host is { isOn: true }) host.StartRoutine(Later(millisecondsDelay, action));
    }

    static IEnumerator Later(int milliseconds, Action action)
    {
        yield return milliseconds == 0 ? Wait.EndOfFrame : Wait.Seconds(milliseconds / 1000f);
        try { action(); }
        catch (DestroyedException e) { Engine.Log.Warn(e.Message); }       // whoever asked has gone meanwhile
    }

    // ---- static data by name

    public static mItemBlueprint? GetItemByName(string? name) => DataCollection.GetItemBlueprint(name);
    public static mItemBlueprint? GetItemById(string? id) => DataCollection.GetItemById(id);
    public static mSkill? GetStatByName(string? name) => DataCollection.GetStatNyName(name);
    public static mMonsterBlueprint? GetMonsterByName(string? name) => DataCollection.GetMonsterBlueprint(name);
    public static mMonsterBlueprint? GetMonsterById(string? id) => DataCollection.GetMonsterById(id);
    public static mPropBlueprint? GetPropByName(string? name) => DataCollection.GetPropBlueprint(name);
    public static mPropBlueprint? GetPropById(string? id) => DataCollection.GetPropById(id);
}
