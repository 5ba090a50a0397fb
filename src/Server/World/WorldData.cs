/*
 * Holds the world in memory, finds its entries by name, and makes the data that clients keep. The
 * constructor reads each file through one WorldReader, gathers the mistakes, and boils the bytes
 * down to _edition. From that, the address and the nearest end date, Kept makes a version and a
 * lazily built bundle, and both version and gameData go through it. MakeGameData fills the bundle
 * from the record methods of this class, where ids such as "item-" plus a name link the tables.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>Something that a player gets, as clients read it.</summary>
public sealed record Reward(string rewardType, string rewardID, string rewardName, int count, bool isNew = false);

/// <summary>
/// The world as its writers keep it (one file a subject, see world/bible.md), and the records that clients make of it.
/// Whatever has a name there is found by it here.
/// </summary>
public sealed partial class WorldData
{
    /// <summary>
    /// Items, furniture and citizens under one roof, filled at the end of the constructor. Whether
    /// a name is an item is decided here.
    /// </summary>
    readonly Dictionary<string, Item> _items = [];

    /// <summary>
    /// Changes with every edit of the files and of this server, with its address, and whenever a last day in what clients keep
    /// moves on, so that they fetch what is new.
    /// </summary>
    public string version => Kept.Version;
    /// <summary>
    /// SHA-256 over the module's id and the bytes of the files, in hex. Fixed for the life of the
    /// object, which is why Kept need not compare it.
    /// </summary>
    readonly string _edition;
    public readonly string appVersion;
    /// <summary>What clients keep and only fetch again when the version has changed.</summary>
    internal Ready gameData => Kept.Data.Value;
    /// <summary>Where clients find the server, for what they fetch later by itself. It stands in what they keep.</summary>
    public string address { get; set; } = "";
    /// <summary>
    /// UTC unless the constructor is given another clock. Kept asks it at each use, so time alone
    /// can bring a new version.
    /// </summary>
    readonly Func<DateTime> _now;
    /// <summary>The dice of all calls, of which one runs at a time.</summary>
    internal Random chance = new();

    /// <summary>
    /// A file that is missing or is not JSON stops the constructor with an exception; a value that
    /// does not fit is left out and ends up in _slips.
    /// </summary>
    public WorldData(string folder, string appVersion, Func<DateTime>? now = null)
    {
        this.appVersion = appVersion;
        _now = now ?? (() => DateTime.UtcNow);
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(WorldData).Module.ModuleVersionId.ToByteArray());        // what is made of the files changes, too
        // One reader for the files together, since names in one refer to entries in another.
        var reader = new WorldReader(Templates());
        Props = Read<PropsFile>("props");
        Stages = Read<StagesFile>("stages");
        Creatures = Read<CreaturesFile>("creatures");
        Items = Read<ItemsFile>("items");
        Home = Read<HomeFile>("home");
        People = Read<PeopleFile>("people");
        Rules = Read<RulesFile>("rules");
        Buildings = Read<BuildingsFile>("buildings");
        Campaigns = Read<CampaignsFile>("campaigns");
        Catalog = Read<CatalogFile>("catalog");
        Coupons = Read<CouponsFile>("coupons");
        Draws = Read<DrawsFile>("draws");
        Fans = Read<FansFile>("fans");
        News = Read<NewsFile>("news");
        Shops = Read<ShopsFile>("shops");
        Tasks = Read<TasksFile>("tasks");
        Tips = Read<TipsFile>("tips");
        // After the last Read: names are looked up here, and those from a file not yet read would
        // be told as wrong.
        _slips = reader.Mistakes();

        T Read<T>(string name) where T : class
        {
            // Hash and reader get the same bytes, so the edition belongs to exactly what was read.
            var text = File.ReadAllBytes(Path.Combine(folder, name + ".json"));
            hash.AppendData(text);
            return reader.Read<T>(name + ".json", text);
        }
        _edition = Convert.ToHexStringLower(hash.GetHashAndReset());
        // Set by index, so a name used twice does not throw: the later list wins, citizens over
        // furniture over items.
        foreach (var item in Items.items.Concat(Home.furniture).Concat(Home.citizens)) _items[item.name] = item;
    }

    /// <summary>
    /// Read once and shared with all callers. A change inside one of these lists would not reach
    /// _edition, so it would not bring clients a new version by itself.
    /// </summary>
    public readonly PropsFile Props;
    public readonly StagesFile Stages;
    public readonly CreaturesFile Creatures;
    public readonly ItemsFile Items;
    public readonly HomeFile Home;
    public readonly PeopleFile People;
    public readonly RulesFile Rules;
    public readonly BuildingsFile Buildings;
    public readonly CampaignsFile Campaigns;
    public readonly CatalogFile Catalog;
    public readonly CouponsFile Coupons;
    public readonly DrawsFile Draws;
    public readonly FansFile Fans;
    public readonly NewsFile News;
    public readonly ShopsFile Shops;
    public readonly TasksFile Tasks;
    public readonly TipsFile Tips;

    // ---- finding by name

    public bool IsItem(string name) => _items.ContainsKey(name);
    /// <summary>
    /// Throws for an unknown name; where a name may have left the world, ask IsItem first.
    /// </summary>
    public Item Item(string name) => _items[name];
    /// <summary>
    /// ItemById cuts these five characters off again, so the two change together.
    /// </summary>
    public static string Id(string item) => "item-" + item;
    /// <summary>The name of an item that a client means.</summary>
    public string? ItemById(string id) => id.StartsWith("item-", StringComparison.Ordinal) && _items.ContainsKey(id[5..]) ? id[5..] : null;

    public Stage Stage(string name)
        => Stages.stages.Called(name) ?? throw new Refused("no_such_stage", "找不到這個冒險。", "There is no such adventure.");
    public List<Skill> Skills => Items.skills;
    public Skill Skill(string name) => Skills.First(skill => skill.name == name);
    public Partner Partner(string name)
        => Coupons.partners.Called(name) ?? throw new Refused("no_such_partner", "找不到這個夥伴。", "There is no such partner.");
    /// <summary>
    /// Called gives null for a name it does not find, and the ! merely quiets the compiler: ask for
    /// names that stand in the people file.
    /// </summary>
    public Person Person(string name) => People.people.Called(name)!;

    // ---- rewards and prices: how much of what

    /// <summary>Prefixes name what is not an item.</summary>
    public static Reward Reward(string name, int count) => name.Split(':') switch
    {
        ["fans", var fan] => new("fansPoints", "fan-" + fan, fan, count),
        ["setting", var setting] => new("fansSetting", "setting-" + setting, setting, count),
        ["coupon", var coupon] => new("coupon", "coupon-" + coupon, coupon, count),
        _ => new("item", Id(name), name, count),
    };

    /// <summary>
    /// One reward per entry, with its whole count: 20 of "fans:luna" becomes a single fansPoints
    /// reward of 20 with the id fan-luna. Null counts as nothing.
    /// </summary>
    public static IEnumerable<Reward> Rewards(Amounts? amounts)
        => (amounts ?? Amounts.None).Select(entry => Reward(entry.Key, entry.Value));

    /// <summary>
    /// Whether it is still there. What players have stays in their books when it leaves the world, and nobody stumbles over it.
    /// </summary>
    public bool IsPrize(string name) => name.Split(':') switch
    {
        ["fans", var fan] => IsStar(fan),
        ["setting", var setting] => Stars.Exists(star => star.settings.Called(setting) is not null),
        ["coupon", var coupon] => Coupons.coupons.Called(coupon) is not null,
        _ => IsItem(name),
    };

    public bool IsStar(string name) => Stars.Called(name) is not null;

    // ---- what clients keep

    public JsonNode GameData => JsonNode.Parse(gameData.json)!;

    /// <summary>What clients keep until the next campaign or round of coupons ends.</summary>
    sealed record Edition(string Address, DateTime End, string Version, Lazy<Ready> Data);
    Edition? _kept;

    Edition Kept
    {
        get
        {
            var now = _now();
            // The bundle has the last days of campaigns and coupons written into it, so it holds
            // until the first of them moves. Campaigns of 7 and 14 days and the round of 30 give
            // three ends, of which the earliest counts. The round also keeps Min from meeting an
            // empty list.
            var end = Campaigns.missions.Select(campaign => campaign.endDays).Append(CouponRound).Min(days => OpenUntil(now, days));
            if (_kept is { } kept && (kept.Address, kept.End) == (address, end)) return kept;
            // The first 12 hex digits of the hash. The O format writes the date the same way under
            // any culture, so equal input gives an equal version.
            var version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes($"{_edition} {address} {end:O}")))[..12];
            // Lazy, so that asking for the version alone does not build the data; the first read
            // of Value does, with the moment and version taken here.
            return _kept = new(address, end, version, new(() => new(Wire.Bytes(MakeGameData(version, now)))));
        }
    }

    /// <summary>
    /// Called when the bundle is first read; its queries run as Wire.Bytes writes them out. Each
    /// stage adds its storyteller to the props, because Standing sets one out and refers to it by
    /// id.
    /// </summary>
    object MakeGameData(string version, DateTime now) => new
    {
        version,
        items = _items.Values.Select(ItemRecord),
        item_types = Items.types.Select((type, i) => new
        {
            _id = "type-" + type.name,
            name = type.name,
            displayName = type.Both(),
            sequence = i,
        }),
        props = Props.props.Concat(Stages.stages.Select(Storyteller)).Select(PropRecord),
        monsters = Creatures.creatures.Select(MonsterRecord),
        playgrounds = Stages.playgrounds.Select(PlaygroundRecord),
        stages = Stages.stages.Select(StageRecord),
        catalogBooks = Catalog.books.Select(BookRecord),
        catalog = Catalog.books.SelectMany(book => book.entries.Select(entry => new
        {
            _id = $"{book.name}-{entry}",
            name = entry,
            catalogBook = book.name,
        })),
        skills = Skills.Select(SkillRecord),
        tips2 = TipsAndGuides().Select((tip, i) => new
        {
            name = tip.Name,
            description = tip.Text,
            images = new[] { tip.Picture },
            sequence = i,
            permCheck = false,
            data = new { webviewUrl = OurPage(tip.Page) },
        }),
        npcs = People.people.Concat<Speaker>(Creatures.creatures).Select(PersonRecord),
        rooms = Home.rooms.Select(room => new { _id = room.id, valid = true, name = room.name, roomAddress = "home/" + room.name }),
        brands = Shops.brands.Select(brand => BrandRecord(brand, brand.model))
            .Concat(Coupons.partners.Select(partner => BrandRecord(partner, partner.model))),
        merchants = Coupons.partners.Select(partner => new
        {
            _id = "merchant-" + partner.name,
            valid = true,
            name = partner.name,
            displayName = partner.Both(),
            images = new[] { Picture(partner.model) },
        }),
        coupons = Coupons.coupons.Select(coupon => CouponRecord(coupon, now)),
        missions = new { campaignMissions = Campaigns.missions.Select(campaign => CampaignRecord(campaign, now)) },
        news = News.shows.Select(ShowRecord),
        fans = Stars.Select(StarRecord),
        avatars = Stars.SelectMany(star => star.avatars.Select(avatar => AvatarRecord(star, avatar))),
        fansSettings = Stars.SelectMany(star => star.settings.Select(setting => SettingRecord(star, setting))),
        fansCategories = Fans.categories.Select(category => new
        {
            _id = "category-" + category.name,
            name = category.name,
            images = new[] { "wallpapers/" + category.name },
            icon = Picture(category.model),
            featured = true,
            data = new { displayName = category.Both() },
        }),
        fansPointsRewards = Stars.SelectMany(star => star.pointsRewards.Select((reward, i) => new
        {
            _id = $"points-{star.name}-{i}",
            fanID = "fan-" + star.name,
            stage = i + 1,
            points = reward.points,
            rewards = Rewards(reward.rewards),
        })),
        content = Contents(),
    };

    /// <summary>Texts that clients look up by name, in each language.</summary>
    IEnumerable<object> Contents()
    {
        // Prefixes keep the sources apart: a category and a star of the same name become
        // fan_category_pop and fan_pop.
        var texts = Fans.categories.Select(category => (Name: "fan_category_" + category.name, Text: category.Both())).ToList();
        texts.AddRange(Stages.playgrounds.SelectMany(QuizTexts));
        texts.AddRange(News.shows.SelectMany(ShowTexts));
        texts.AddRange(Home.furniture.SelectMany(Songs).Select(song => (song.Title, song.Song.Both())));
        // Left out without terms, as TermsOf would give an empty name.
        texts.AddRange(Coupons.coupons.Where(coupon => coupon.terms is not null).Select(coupon => (TermsOf(coupon), coupon.terms.Both())));
        texts.AddRange(Home.kindNames.Select(kind => ("home_type_" + kind.name, kind.Both())));
        foreach (var star in Stars)
        {
            texts.Add(("fan_" + star.name, star.Both()));
            texts.Add(("fan_about_" + star.name, Portrait(star)));
            texts.AddRange(star.avatars.Select(avatar => ("avatar_" + avatar.name, avatar.Both())));
        }
        // Each text splits into two records: fan_pop becomes fan_pop-zh and fan_pop-en, both with
        // contentName fan_pop.
        return texts.SelectMany(entry => new[] { (Language: "zh", Text: entry.Text.zh), (Language: "en", Text: entry.Text.en) }
            .Select(text => new
            {
                _id = $"{entry.Name}-{text.Language}",
                contentName = entry.Name,
                language = text.Language,
                text = text.Text,
            }));
    }

    /// <summary>Clients draw pictures from the models they have.</summary>
    internal static string Picture(string? model) => string.IsNullOrEmpty(model) ? "" : "model:" + model;
    internal static Both PictureInBoth(string? model) => new(Picture(model), Picture(model));

    /// <summary>A stage without a tip of its own begins with its guide.</summary>
    IEnumerable<(string Name, Both Text, string Picture, string Page)> TipsAndGuides()
    {
        var own = Tips.tips.Select(tip => (Name: tip.name, Text: tip.Both(), Picture: Picture(tip.model), Page: tip.page)).ToList();
        var guides = Stages.stages
            .Select(stage => (Name: "stage_name_" + stage.name, Text: stage.guide.Both(), Picture: View(stage), Page: ""));
        // A tip named stage_name_harbour takes the place of the guide of stage harbour. Own tips
        // come first, and MakeGameData numbers them in this order.
        return own.Concat(guides.ExceptBy(own.Select(tip => tip.Name), guide => guide.Name));
    }

    static object BrandRecord(Named brand, string model) => new
    {
        _id = "brand-" + brand.name,
        brand.name,
        displayName = brand.Both(),
        image = Picture(model),
    };

    /// <summary>
    /// Creatures pass here as well as people, so one is found both among the monsters and among the
    /// npcs.
    /// </summary>
    object PersonRecord(Speaker person) => new
    {
        _id = "npc-" + person.name,
        name = person.name,
        displayName = person.Both(),
        title = person.title.Both(),
        addresses = new { address = person.model, wholeBodyAddress = person.model },
    };

    /// <summary>
    /// Whether a sticker, a star or a surprise in the street leads there: then nobody has to have played anything before.
    /// </summary>
    public bool IsForEverybody(Stage stage)
    {
        // The data of a code is compared only if the code gives a stage, since codes that give
        // something else have that field too.
        return Stars.Exists(star => star.stage == stage.name) || Campaigns.mapEvents.Exists(happening => happening.stage == stage.name)
            || Coupons.codes.Exists(code => code.gives == CodeGift.stage && code.data == stage.name);
    }

    /// <summary>
    /// Pictures come from each star that leads to the stage, the category from the first of them;
    /// without a star there are none and the category is empty.
    /// </summary>
    object StageRecord(Stage stage) => new
    {
        _id = "stage-" + stage.name,
        name = stage.name,
        type = stage.type,
        sceneName = stage.name,
        typeName = stage.type,
        images = Stars.Where(star => star.stage == stage.name).Select(star => "model:" + star.stageModel),
        fanCategory = Stars.Find(star => star.stage == stage.name)?.category ?? "",
        displayName = stage.Both(),
    };

    /// <summary>
    /// The order is the book's place in the file, counted from 0, as Select hands it in.
    /// </summary>
    object BookRecord(Book book, int order) => new
    {
        _id = "book-" + book.name,
        name = book.name,
        displayName = book.Both(),
        image = Picture(book.model),
        sequence = order,
        @default = book.@default,
        categoryName = book.fans == "" ? "qim" : "",
        merchantID = book.partner == "" ? "" : "merchant-" + book.partner,
        fanCategory = book.fans,
        data = new { relatedMissionCampaignNames = book.campaigns },
    };
}
