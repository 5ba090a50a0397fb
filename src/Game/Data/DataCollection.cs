/*
 * Keeps the published game data in static memory and answers lookups for the rest of the game. Set
 * passes each part of a new data set to its own setter; the getters then read from tables keyed by
 * name or id, or search plain lists. Before the first Set they find nothing, and missing entries
 * come back as null, an empty list or, for texts, the key itself. Most results are the stored
 * records themselves, so callers must treat them as read-only; GetMonsterBlueprint is the one that
 * makes a copy.
 */
namespace Streetlore;

/// <summary>
/// The blueprints and definitions that the server publishes with each version of the game data, by name and by id.
/// Everyone shares the records; only monsters are handed out as copies, since fights change them.
/// </summary>
public static class DataCollection
{
    /// <summary>Records by a text of theirs. Later ones win; their first place stays.</summary>
    sealed class Table<T>(Func<T, string?> key) where T : class
    {
        /// <summary>
        /// Keys are compared exactly, upper and lower case included. Single records are never
        /// removed, which lets All follow the order in which keys first came in.
        /// </summary>
        readonly Dictionary<string, T> _records = [];

        public IEnumerable<T> All => _records.Values;
        /// <summary>
        /// A dictionary throws on a null key, so null is caught first; an unknown name gives null
        /// as well.
        /// </summary>
        public T? this[string? name] => name is null ? null : _records.GetValueOrDefault(name);

        public void Add(IEnumerable<T> records)
        {
            // Records whose key is null or empty are left out without notice. Adding A1, B, A2,
            // where both A's share a key, leaves A2 and then B.
            foreach (var record in records) if (key(record) is { Length: > 0 } name) _records[name] = record;
        }

        public void Set(IEnumerable<T> records)
        {
            // Emptied before records is read, so the argument must not be a lazy view of this same
            // table, or it would be empty too.
            _records.Clear();
            Add(records);
        }
    }

    /// <summary>
    /// Both tables hold the same objects, so a change made through one is seen through the other.
    /// </summary>
    static readonly Table<mItemBlueprint> _itemData = new(i => i.name), _itemData2 = new(i => i._id);
    static readonly Table<mPropBlueprint> _propData = new(p => p.name), _propData2 = new(p => p._id);
    static readonly Table<mMonsterBlueprint> _monsterData = new(m => m.name), _monsterData2 = new(m => m._id);
    static readonly Table<mPlayground> _playGrounds = new(p => p.name);
    static readonly Table<mCoupon> _coupons = new(c => c._id), _coupons2 = new(c => c.name);
    static readonly Table<mBrand> _brands = new(b => b._id);
    static readonly Table<mSkill> _stats = new(s => s.name);
    static readonly Table<mMerchant> _merchants = new(m => m._id), _merchants2 = new(m => m.name);
    static readonly Table<mNewsMessage> _newsMessage = new(n => n.NewsName);
    static readonly Table<mNpc> npcs = new(n => n.name);
    /// <summary>
    /// The key is the pair of language and name, so one name has a separate entry for each
    /// language.
    /// </summary>
    static Dictionary<(string, string), string?> _content = [];
    static List<mCatalogBook> _catalogBooks = [];
    static List<mCatalog> _catalogs = [];
    static List<mItemType> _itemTypes = [];
    static List<mTip> _tips = [];
    static List<mRoom> rooms = [];
    static List<mSuperFans> superFans = [];
    static List<mSuperFansAvatar> superFansAvatars = [];
    static List<mStage> stages = [];
    static List<mFansSetting> fansSettings = [];
    static List<mFansCategory> fansCategories = [];
    static List<mFansPointsReward> fansPointsRewards = [];
    /// <summary>
    /// Null until the first set arrives; GetAllCampaignMissions turns that into an empty list.
    /// </summary>
    static mMissionData? missions;

    /// <summary>Takes over a whole new set.</summary>
    public static void Set(mGameData data)
    {
        // The setters do not read each other's tables, so their order is free. They run one after
        // another, and code called in between would see new items beside old monsters.
        SetItemDataFromServer(data.items);
        SetPropsDataFromServer(data.props);
        SetMonsterDataFromServer(data.monsters);
        SetPlaygroundDataFromServer(data.playgrounds);
        SetCatalogBookDataFromServer(data.catalogBooks);
        SetCatalogDataFromServer(data.catalogs);
        SetItemTypeFromServer(data.itemTypes);
        SetCouponDataFromServer(data.coupons);
        SetMissionFromServer(data.missions);
        SetTipsFromServer(data.tips);
        SetBrandsFromServer(data.brands);
        SetStatFromServer(data.stats);
        SetMerchantFromServer(data.merchants);
        SetNewsMessageFromServer(data.newsMessages);
        SetContentFromServer(data);
        SetNpcDataFromServer(data.npcs);
        SetRoomsFromServer(data.rooms);
        SetSuperFansFromServer(data.fans);
        SetSuperFansAvatarsFromServer(data.avatars);
        SetStageFromServer(data.stages);
        SetFansSettingsFromServer(data.fansSettings);
        SetFansCategoriesFromServer(data.fansCategories);
        SetFansPointsRewardsFromServer(data.fansPointsRewards);
    }

    // ---- one table each; items, props and monsters that are no longer published stay reachable by their ids

    public static void SetItemDataFromServer(List<mItemBlueprint> items) { _itemData.Set(items); _itemData2.Add(items); }
    public static void SetPropsDataFromServer(List<mPropBlueprint> props) { _propData.Set(props); _propData2.Add(props); }
    public static void SetMonsterDataFromServer(List<mMonsterBlueprint> monsters)
    {
        _monsterData.Set(monsters);
        // Add instead of Set keeps old ids. After publishing a and b, and then only a new b with
        // the same id, a is gone by name but still found by id, and b gives the new record both
        // ways.
        _monsterData2.Add(monsters);
    }
    public static void SetPlaygroundDataFromServer(List<mPlayground> playgrounds) => _playGrounds.Set(playgrounds);
    /// <summary>
    /// Keeps the caller's own list, so whatever the caller changes in it later shows here.
    /// </summary>
    public static void SetCatalogBookDataFromServer(List<mCatalogBook> books) => _catalogBooks = books;
    public static void SetCatalogDataFromServer(List<mCatalog> catalogs) => _catalogs = catalogs;
    public static void SetItemTypeFromServer(List<mItemType> types) => _itemTypes = types;
    /// <summary>
    /// Both tables are replaced, so a coupon that is no longer published is gone by id as well,
    /// unlike items.
    /// </summary>
    public static void SetCouponDataFromServer(List<mCoupon> coupons) { _coupons.Set(coupons); _coupons2.Set(coupons); }
    public static void SetMissionFromServer(mMissionData data) => missions = data;
    /// <summary>
    /// Copied, so later changes to the caller's list do not reach the tips.
    /// </summary>
    public static void SetTipsFromServer(List<mTip> tips) => _tips = [.. tips];
    public static void SetBrandsFromServer(List<mBrand> brands) => _brands.Set(brands);
    public static void SetStatFromServer(List<mSkill> stats) => _stats.Set(stats);
    public static void SetMerchantFromServer(List<mMerchant> merchants) { _merchants.Set(merchants); _merchants2.Set(merchants); }
    public static void SetNewsMessageFromServer(List<mNewsMessage> messages) => _newsMessage.Set(messages);
    public static void SetNpcDataFromServer(List<mNpc> list) => npcs.Set(list);
    public static void SetRoomsFromServer(List<mRoom> list) => rooms = list;
    /// <summary>
    /// The fan clubs and their avatars may be missing from a data set; an empty list then spares
    /// the searches a null test.
    /// </summary>
    public static void SetSuperFansFromServer(List<mSuperFans>? fans) => superFans = fans ?? [];
    public static void SetSuperFansAvatarsFromServer(List<mSuperFansAvatar>? avatars) => superFansAvatars = avatars ?? [];
    public static void SetStageFromServer(List<mStage> list) => stages = list;
    public static void SetFansSettingsFromServer(List<mFansSetting> settings) => fansSettings = [.. settings];
    public static void SetFansCategoriesFromServer(List<mFansCategory> categories) => fansCategories = [.. categories];
    public static void SetFansPointsRewardsFromServer(List<mFansPointsReward> rewards) => fansPointsRewards = [.. rewards];

    public static void SetContentFromServer(mGameData data)
    {
        // Starts afresh instead of merging, so a text that is no longer published cannot linger.
        _content = [];
        // Rows without a language or a name are skipped. A null text is stored but counts as
        // missing when it is read, and of two rows with the same pair the later wins.
        foreach (var row in data.content)
            if (row is { language: { } language, contentName: { } name }) _content[(language, name)] = row.text;
    }

    /// <summary>Nobody is found by no name, though records without one may stand in a list.</summary>
    static T? First<T>(List<T> list, string? name, Func<T, string?> of) where T : class
        => name.IsEmpty() ? null : list.Find(record => of(record) == name);

    // ---- one by its name or id; nothing for a name that nobody has

    public static mItemBlueprint? GetItemBlueprint(string? itemName) => _itemData[itemName];
    public static mItemBlueprint? GetItemById(string? id) => _itemData2[id];
    public static mPropBlueprint? GetPropBlueprint(string? propName) => _propData[propName];
    public static mPropBlueprint? GetPropById(string? id) => _propData2[id];
    /// <summary>
    /// The copy is made by turning the record into a dictionary and parsing that again. Each call
    /// gives a new object, so a caller that wants to keep its changes has to hold on to the result.
    /// </summary>
    public static mMonsterBlueprint? GetMonsterBlueprint(string? monsterName)
        => _monsterData[monsterName] is { } monster ? mMonsterBlueprint.Parse(monster.ConventClassToDictionary()) : null;
    /// <summary>
    /// The name cannot be null here, since the table takes no record without one. The sequence is
    /// lazy and shows the table as it is when walked.
    /// </summary>
    public static IEnumerable<string> MonsterNames => _monsterData.All.Select(monster => monster.name!);
    /// <summary>
    /// Gives the stored record, not a copy, and also finds monsters that are no longer published.
    /// Use GetMonsterBlueprint for one that will be changed.
    /// </summary>
    public static mMonsterBlueprint? GetMonsterById(string? id) => _monsterData2[id];
    public static mSkill? GetStatNyName(string? statName) => _stats[statName];
    public static mNewsMessage? GetNewsMessageBlueprint(string? newsMessageName) => _newsMessage[newsMessageName];
    public static mPlayground? GetPlayground(string? name) => _playGrounds[name];
    public static mNpc? GetNpcByName(string? name) => npcs[name];
    public static mBrand? getBrandById(string? id) => _brands[id];
    public static mMerchant? GetMerchantById(string? id) => _merchants[id];
    public static mMerchant? GetMerchantByName(string? name) => _merchants2[name];
    public static mCoupon? GetCouponById(string? id) => _coupons[id];
    public static mCoupon? GetCouponByName(string? name) => _coupons2[name];
    /// <summary>
    /// The id goes first and the name is only tried when the id finds nothing, so with an id of one
    /// coupon and the name of another, the id decides.
    /// </summary>
    public static mCoupon? GetCoupon(mReward? reward) => reward is null ? null : _coupons[reward.rewardID] ?? _coupons2[reward.rewardName];

    // ---- items and their collections

    public static List<mItemType> GetAllItemTypes() => _itemTypes;
    public static mItemType? GetData(this Item.Type type) => _itemTypes.Find(entry => entry.name == type);
    /// <summary>
    /// The setting lists types as text, so the enum value is compared by its name. Without a view
    /// model, or without that list, nothing matches and the result is empty.
    /// </summary>
    public static List<mItemType> GetCitizenTaskItemTypes()
        => _itemTypes.FindAll(type => ViewModel.HasInstance
            && ViewModel.Instance.citizenTaskItemTypes?.Contains(type.name.ToString()) == true);
    /// <summary>
    /// Taken from the table by name, so only items of the latest set appear. An item without
    /// mapTreasure sorts as 0, and equal numbers keep the table's order.
    /// </summary>
    public static List<mItemBlueprint> GetMapTreasureItems()
        => [.. _itemData.All.Where(item => item.type == Item.Type.MapTreasure).OrderBy(item => item.mapTreasure?.sequence ?? 0)];
    /// <summary>
    /// Compared directly, so a null name finds the catalogs that belong to no book, unlike the
    /// lookups that go through First.
    /// </summary>
    public static List<mCatalog> GetAllCatalogsByBookName(string? name) => _catalogs.FindAll(catalog => catalog.catalogBook == name);
    public static List<mCatalogBook> GetAllActiveCatalogBooks() => _catalogBooks.FindAll(book => book.isDefault || book.haveRecord);
    /// <summary>
    /// Searches all books, also those that are not active; the lookup by item name below sees
    /// active ones only.
    /// </summary>
    public static mCatalogBook? GetCatalogBookByName(string? name) => First(_catalogBooks, name, book => book.name);
    /// <summary>
    /// The item's name is matched against the names of the catalogs in a book, and the first active
    /// book that has it wins.
    /// </summary>
    public static mCatalogBook? GetCatalogBookByItemName(string? itemName)
        => GetAllActiveCatalogBooks().Find(book => book.catalogs.Exists(catalog => catalog.name == itemName));

    // ---- missions, tips, texts

    public static List<mCampaignMission> GetAllCampaignMissions() => missions?.campaignMissions ?? [];
    /// <summary>
    /// Finds a campaign whether or not it is active; callers that care have to check IsActive.
    /// </summary>
    public static mCampaignMission? GetCampaignMissionByName(string? name)
        => First(GetAllCampaignMissions(), name, campaign => campaign.name);
    public static List<mCampaignMission> GetActiveCampaignMissions() => GetAllCampaignMissions().FindAll(campaign => campaign.IsActive);
    /// <summary>
    /// Brings two kinds of campaign into one form and sorts them together. The sort is stable, so
    /// at the same sequence the campaign missions come before the snap campaigns. Without a view
    /// model only the former are listed.
    /// </summary>
    public static List<mGenericMission> GetGenericMissions()
        => [.. GetActiveCampaignMissions().Select(campaign => new mGenericMission(campaign))
            .Concat((ViewModel.HasInstance ? ViewModel.Instance.GetActiveSnapCampaigns() : [])
                .Select(campaign => new mGenericMission(campaign))).OrderBy(mission => mission.GetSequence())];
    /// <summary>
    /// Gives null instead of an empty list, so callers test for null and can then rely on at least
    /// one tip.
    /// </summary>
    public static List<mTip>? GetTipsByName(string? name) => _tips.FindAll(tip => tip.name == name) is { Count: > 0 } tips ? tips : null;

    /// <summary>
    /// Looks in the asked language, then in the default one, and then gives up with the key or an
    /// empty text. With fr asked and en as default, Sword is looked up as fr, then as en, and if
    /// both fail the answer is Sword, or an empty text if the flag is set.
    /// </summary>
    public static string GetContentByName(string key, bool returnEmptyIfNotContain = false, string? lang = "")
    {
        // No language given means the one the player is using now.
        if (lang.IsEmpty()) lang = LocalizationService.lang.ToString();
        // An empty text counts as missing, so a row not yet translated falls through to the
        // default language.
        if (_content.GetValueOrDefault((lang, key)) is { Length: > 0 } text) return text;
        // The test against lang ends the recursion: the second call already has the default
        // language and does not call again.
        if (mLocaleText.DefaultLanguage() is { Length: > 0 } other && other != lang)
            return GetContentByName(key, returnEmptyIfNotContain, other);
        return returnEmptyIfNotContain ? "" : key;
    }

    /// <summary>Words of the published game data, such as names of things. The words of screens are in another book: see <see cref="CustomExtensions.Tr"/>.</summary>
    public static string ContentTr(this string key, bool returnEmptyIfNotContain = false) => GetContentByName(key, returnEmptyIfNotContain);

    // ---- rooms, stages, fan clubs

    public static List<mRoom> GetRooms() => rooms;
    /// <summary>
    /// A stage matches if its category is any of those given; an empty list of categories gives no
    /// stages.
    /// </summary>
    public static List<mStage> GetStagesByFanCategories(List<string?> fanCategories)
        => stages.FindAll(stage => fanCategories.Contains(stage.fanCategory));
    /// <summary>
    /// The list itself, not a copy: sorting or removing in it would change it for everyone.
    /// </summary>
    public static List<mSuperFans> GetSuperFans() => superFans;
    public static mSuperFans? GetSuperFansById(string? id) => First(superFans, id, fans => fans._id);
    public static mSuperFans? GetSuperFansByName(string? name) => First(superFans, name, fans => fans.name);
    /// <summary>
    /// A null type finds the clubs that have none, since this filter does not go through First.
    /// </summary>
    public static List<mSuperFans> GetSuperFansByType(string? type) => superFans.FindAll(fans => fans.type == type);
    public static List<mSuperFans> GetSuperFansByCategory(string? category) => superFans.FindAll(fans => fans.category == category);
    public static mSuperFansAvatar? GetSuperFansAvatarById(string? id) => First(superFansAvatars, id, avatar => avatar._id);
    public static mSuperFansAvatar? GetSuperFansAvatarByName(string? name) => First(superFansAvatars, name, avatar => avatar.name);
    /// <summary>
    /// The first avatar marked as default for this club, hidden or not, and null if none is marked.
    /// </summary>
    public static mSuperFansAvatar? GetSuperFansDefaultAvatar(string? fanID)
        => superFansAvatars.Find(avatar => avatar.fanID == fanID && avatar.isDefault);
    /// <summary>
    /// The flag goes by data.hide, not by isDefault: a default avatar that is not hidden is still
    /// listed, and one without data counts as visible. Passing false gives every avatar of the
    /// club.
    /// </summary>
    public static List<mSuperFansAvatar> GetSuperFansAvatarsByFanId(string? fanId, bool exclubeDefaultAvater = true)
        => superFansAvatars.FindAll(avatar => avatar.fanID == fanId && !(exclubeDefaultAvater && avatar.data is { hide: true }));
    public static List<mFansPointsReward> GetFansPointsRewardsByFanId(string? fanID)
        => fansPointsRewards.FindAll(reward => reward.fanID == fanID);
    public static mFansCategory? GetFansCategoryByCategoryName(string? name) => First(fansCategories, name, category => category.name);
    public static List<mFansCategory> GetFeaturedFansCategories() => fansCategories.FindAll(category => category.featured);
    /// <summary>
    /// Profile pictures and wallpapers share one list and differ only by this text, which has to
    /// match exactly.
    /// </summary>
    public static List<mFansSetting> GetSuperFansProfilePicsByFanId(string? fanId)
        => fansSettings.FindAll(setting => setting.fanID == fanId && setting.type == "profile");
    public static List<mFansSetting> GetSuperFansWallpapersByFanId(string? fanId)
        => fansSettings.FindAll(setting => setting.fanID == fanId && setting.type == "wallpaper");
    public static mFansSetting? GetSuperFansSettingBySettingId(string? settingId) => First(fansSettings, settingId, setting => setting._id);

    /// <summary>
    /// Searches the player's own coupons, not the published ones, and by couponID. Valid coupons
    /// come first, so if an id is in both lists the valid one is returned. Null while there is no
    /// view model or its coupons are not there yet.
    /// </summary>
    public static mPlayerCoupon? GetPlayerCouponById(string? id)
        => ViewModel.HasInstance && ViewModel.Instance.coupons is { } own ? own.validCoupons.Concat(own.invalidCoupons)
            .FirstOrDefault(coupon => coupon.couponID == id) : null;
}
