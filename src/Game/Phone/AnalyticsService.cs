/*
 * Writes player events as JSON lines to a file in the device's data folder. The named methods fix
 * an event name and at most one parameter, and pass through Log to Send, which adds the current
 * user and appends the line. That user is shared static state: ConfigureUser sets it and Logout
 * clears it. While the version data name the environment "prod", Send writes nothing.
 */
using System.Globalization;

namespace Streetlore;

/// <summary>What players do, one line an event, in a file of this installation. The live game stays out of it.</summary>
public static class AnalyticsService
{
    const string FileName = "analytics.jsonl";

    /// <summary>
    /// Null until ConfigureUser is called and again after Logout; events in between the two carry
    /// the id.
    /// </summary>
    static string? _user;

    public static void ConfigureUser(string? id) => _user = id;

    public static void Log(string eventName) => Send(eventName, null, null);
    /// <summary>
    /// A null value still leaves its parameter name in the event, unlike the overload without a
    /// parameter.
    /// </summary>
    public static void Log(string eventName, string parameterName, string? parameterValue)
        => Send(eventName, parameterName, parameterValue);

    /// <summary>
    /// Writes at once, on the caller's thread, opening the file anew for each event. The parameter
    /// is set after "event" and "user", so one of those names would overwrite the field; the
    /// methods here use "type", "name" and "from". A full disk or a refused access loses the line
    /// silently, while other exceptions reach the caller.
    /// </summary>
    static void Send(string name, string? parameter, string? value)
    {
        if (IsLive) return;
        var line = new JsonObject { ["event"] = name, ["user"] = _user };
        if (parameter is not null) line[parameter] = value;
        try
        {
            Directory.CreateDirectory(Device.Current.dataFolder);
            File.AppendAllText(Path.Combine(Device.Current.dataFolder, FileName), Json.Write(line) + "\n");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }         // nobody waits for it
    }

    /// <summary>
    /// Anything missing on the way to env makes this false, so events from before the version data
    /// have come are written.
    /// </summary>
    static bool IsLive => ViewModel.HasInstance && ViewModel.Instance.appVersionData?.currentVersion?.GetVersionData()?.env == "prod";

    // ---- the account

    public static void Register(string type) => Log("register", "type", type);
    public static void Login(string type) => Log("login", "type", type);
    public static void Linkage(string type) => Log("linkage", "type", type);
    public static void Profile() => Log("profile");

    public static void Logout()
    {
        // Logged before the user is cleared, so that the line still says who left.
        Log("logout");
        _user = null;
    }

    // ---- the map and its adventures

    public static void Explore() => Log("explore");
    /// <summary>
    /// The string is what a reader of the file searches for: renaming the method changes nothing
    /// there, changing the string begins a new event.
    /// </summary>
    public static void EnterAdventureHere() => Log("enter_adventure_here");
    public static void ScanQr() => Log("scan_qr");
    /// <summary>
    /// An event apart from scan_qr, so the two can be counted against each other.
    /// </summary>
    public static void ScannedQr() => Log("scanned_qr");
    public static void DoEvent(string? name) => Log("do_event", "name", name);
    public static void CampaignIcon(string? name) => Log("campaign_icon", "name", name);

    /// <summary>"explore" or "campaign_icon", whichever comes first on this device.</summary>
    public static void FirstThingPlayerWillClick(string name)
    {
        // One flag serves both names: after "explore" has been noted, a later "campaign_icon"
        // leaves no line, even after a restart.
        if (StorageService.GetBool(StorageService.firstThingPlayerWillClickKey)) return;
        StorageService.SetBool(StorageService.firstThingPlayerWillClickKey, true);
        Log("first_thing_player_will_click", "name", name);
    }

    // ---- what the player holds; "from" is "battle" or "home"

    public static void Inventory(string from) => Log("inventory", "from", from);
    public static void SetShortcut(string from) => Log("set_shortcut", "from", from);
    public static void CardPreview(string? name) => Log("card_preview", "name", name);
    public static void CardDetail(string? name) => Log("card_detail", "name", name);
    public static void GiftBox() => Log("gift_box");
    public static void Coupon() => Log("coupon");
    public static void CouponDetail(string? name) => Log("coupon_detail", "name", name);
    public static void RedeemCoupon(string? name) => Log("coupon", "name", name);

    // ---- missions, news, clubs

    public static void Mission() => Log("mission");
    public static void MissionDetail(string? name) => Log("mission_detail", "name", name);
    public static void CompleteMission(string? name) => Log("complete_mission", "name", name);
    public static void News() => Log("news");
    public static void NewsDetail(string? name) => Log("news_detail", "name", name);
    public static void Chatroom(string? name) => Log("chatroom", "name", name);

    // ---- settings

    public static void Setting() => Log("setting");
    /// <summary>
    /// Settings put their value under "type", and as text: 60 frames are written as "60", not as a
    /// number.
    /// </summary>
    public static void SettingFps(int fps) => Log("setting_fps", "type", Number(fps));
    public static void SettingGraphic(int level) => Log("setting_graphic", "type", Number(level));
    public static void SettingSfx(float volume) => Log("setting_sfx", "type", Tenths(volume));
    public static void SettingBgm(float volume) => Log("setting_bgm", "type", Tenths(volume));
    public static void SettingShake(bool on) => Log("setting_shake", "type", OnOff(on));
    public static void SettingAr(bool on) => Log("setting_ar", "type", OnOff(on));
    public static void SettingNotification(bool on) => Log("setting_notification", "type", OnOff(on));

    static string Number(int value) => value.ToString(CultureInfo.InvariantCulture);
    /// <summary>
    /// Whole tenths keep the values few: 0.73 becomes "7". Exact halves go to the even neighbour,
    /// so 0.25 gives "2" and 0.75 gives "8".
    /// </summary>
    static string Tenths(float volume) => Number((int)MathF.Round(volume * 10));
    static string OnOff(bool on) => on ? "1" : "0";

    // ---- for features that are still to come

    public static void Crafting() => Log("crafting");
    public static void CraftingBook(string? name) => Log("crafting_book", "name", name);
    public static void CraftingItem(string? name) => Log("crafting_item", "name", name);
    public static void CraftingInProgress() => Log("crafting_in_progress");
    public static void CraftingCompleted() => Log("crafting_completed");
    /// <summary>
    /// Close in name to CraftingItem, yet an event of its own: craft_item beside crafting_item.
    /// </summary>
    public static void CraftItem(string? name) => Log("craft_item", "name", name);
    public static void CollectCraftingItem() => Log("collect_crafting_item");
    public static void Catalog() => Log("catalog");
    public static void CatalogDetail(string? name) => Log("catalog_detail", "name", name);
    public static void Receipt() => Log("receipt");
}
