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
    readonly Dictionary<string, JsonObject> _files = [];
    readonly Dictionary<string, JsonObject> _items = [];

    /// <summary>Changes with every edit of the files and of this server, and with its address, so that clients fetch what is new.</summary>
    public string version { get; private set; }
    readonly string _edition;
    public readonly string appVersion;
    /// <summary>What clients keep and only fetch again when the version has changed.</summary>
    internal Ready gameData => _gameData.Value;
    readonly Lazy<Ready> _gameData;
    /// <summary>Where clients find the server, for what they fetch later by itself. It stands in what they keep.</summary>
    public string address
    {
        get;
        set
        {
            field = value;
            version = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(_edition + value)))[..12];
        }
    } = "";

    public WorldData(string folder, string appVersion)
    {
        this.appVersion = appVersion;
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        hash.AppendData(typeof(WorldData).Module.ModuleVersionId.ToByteArray());        // what is made of the files changes, too
        foreach (var file in System.IO.Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
        {
            var text = File.ReadAllBytes(file);
            hash.AppendData(text);
            try { _files[Path.GetFileNameWithoutExtension(file)] = JsonNode.Parse(text, documentOptions: new() { AllowDuplicateProperties = false, AllowTrailingCommas = true, CommentHandling = System.Text.Json.JsonCommentHandling.Skip })!.AsObject(); }
            catch (System.Text.Json.JsonException e) { throw new InvalidDataException($"{file}({e.LineNumber + 1},{e.BytePositionInLine + 1}): {e.Message}", e); }
        }
        var reader = new WorldReader(Templates());
        Props = Read<PropsFile>("props");
        Stages = Read<StagesFile>("stages");
        Creatures = Read<CreaturesFile>("creatures");
        Items = Read<ItemsFile>("items");
        Home = Read<HomeFile>("home");
        People = Read<PeopleFile>("people");
        Rules2 = Read<RulesFile>("rules");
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
        _slips = reader.Mistakes();
        T Read<T>(string name) where T : class => reader.Read<T>(name + ".json", File.ReadAllBytes(Path.Combine(folder, name + ".json")));
        version = _edition = Convert.ToHexStringLower(hash.GetHashAndReset())[..12];
        foreach (var item in this["items"].List("items").Concat(this["home"].List("furniture")).Concat(this["home"].List("citizens"))) _items[item.Text("name")] = item.AsObject();
        _gameData = new(() => new(Wire.Bytes(MakeGameData())));
    }

    public readonly PropsFile Props;
    public readonly StagesFile Stages;
    public readonly CreaturesFile Creatures;
    public readonly ItemsFile Items;
    public readonly HomeFile Home;
    public readonly PeopleFile People;
    public readonly RulesFile Rules2;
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

    [System.Runtime.CompilerServices.IndexerName("Files")]
    public JsonObject this[string file] => _files[file];

    // ---- finding by name

    public bool IsItem(string name) => _items.ContainsKey(name);
    public JsonObject Item(string name) => _items[name];
    public static string Id(string item) => "item-" + item;
    /// <summary>The name of an item that a client means.</summary>
    public string? ItemById(string id) => id.StartsWith("item-", StringComparison.Ordinal) && _items.ContainsKey(id[5..]) ? id[5..] : null;

    public JsonNode? Find(string file, string list, string name) => this[file].List(list).FirstOrDefault(entry => entry.Text("name") == name);
    public JsonNode Stage(string name) => Find("stages", "stages", name) ?? throw new Refused("no_such_stage", "找不到這個冒險。", "There is no such adventure.");
    public IEnumerable<JsonNode> Skills => this["items"].List("skills");
    public JsonNode Skill(string name) => Skills.First(skill => skill.Text("name") == name);
    public JsonNode Partner(string name) => Find("coupons", "partners", name) ?? throw new Refused("no_such_partner", "找不到這個夥伴。", "There is no such partner.");
    public JsonNode Person(string name) => Find("people", "people", name)!;

    // ---- rewards and prices: how much of what

    public static Dictionary<string, int> Amounts(JsonNode? node) => (node as JsonObject)?.ToDictionary(entry => entry.Key, entry => node.Int(entry.Key)) ?? [];

    /// <summary>Prefixes name what is not an item.</summary>
    public static Reward Reward(string name, int count) => name.Split(':') switch
    {
        ["fans", var fan] => new("fansPoints", "fan-" + fan, fan, count),
        ["setting", var setting] => new("fansSetting", "setting-" + setting, setting, count),
        ["coupon", var coupon] => new("coupon", "coupon-" + coupon, coupon, count),
        _ => new("item", Id(name), name, count),
    };

    public static IEnumerable<Reward> Rewards(JsonNode? amounts) => Amounts(amounts).Select(entry => Reward(entry.Key, entry.Value));

    // ---- what clients keep

    public JsonNode GameData => JsonNode.Parse(gameData.json)!;

    object MakeGameData() => new
    {
        version,
        items = _items.Values.Select(ItemRecord), item_types = this["items"].List("types").Select((type, i) => new { _id = "type-" + type.Text("name"), name = type.Text("name"), displayName = type.Both(), sequence = i }),
        props = this["props"].List("props").Concat(this["stages"].List("stages").Select(Storyteller)).Select(PropRecord),
        monsters = this["creatures"].List("creatures").Select(MonsterRecord),
        playgrounds = this["stages"].List("playgrounds").Select(PlaygroundRecord),
        stages = this["stages"].List("stages").Select(StageRecord),
        catalogBooks = this["catalog"].List("books").Select(BookRecord), catalog = this["catalog"].List("books").SelectMany(book => book.Texts("entries").Select(entry => new { _id = $"{book.Text("name")}-{entry}", name = entry, catalogBook = book.Text("name") })),
        skills = Skills.Select(SkillRecord),
        tips2 = TipsAndGuides().Select((tip, i) => new
        {
            name = tip.Name, description = tip.Text, images = new[] { tip.Picture }, sequence = i, permCheck = false, data = new { webviewUrl = "" },
        }),
        npcs = this["people"].List("people").Concat(this["creatures"].List("creatures")).Select(PersonRecord), rooms = this["home"].List("rooms").Select(room => new { _id = room.Text("id"), valid = true, name = room.Text("name"), roomAddress = "home/" + room.Text("name") }),
        brands = this["shops"].List("brands").Concat(this["coupons"].List("partners")).Select(partner => new { _id = "brand-" + partner.Text("name"), name = partner.Text("name"), displayName = partner.Both(), image = Picture(partner) }),
        merchants = this["coupons"].List("partners").Select(partner => new { _id = "merchant-" + partner.Text("name"), valid = true, name = partner.Text("name"), displayName = partner.Both(), images = new[] { Picture(partner) } }),
        coupons = this["coupons"].List("coupons").Select(CouponRecord), missions = new { campaignMissions = this["campaigns"].List("missions").Select(CampaignRecord) }, news = this["news"].List("shows").Select(ShowRecord),
        fans = Stars.Select(StarRecord), avatars = Stars.SelectMany(star => star.List("avatars").Select(avatar => AvatarRecord(star, avatar))), fansSettings = Stars.SelectMany(star => star.List("settings").Select(setting => SettingRecord(star, setting))),
        fansCategories = this["fans"].List("categories").Select(category => new { _id = "category-" + category.Text("name"), name = category.Text("name"), images = new[] { "wallpapers/" + category.Text("name") }, icon = "", featured = true, data = new { displayName = category.Both() } }),
        fansPointsRewards = Stars.SelectMany(star => star.List("pointsRewards").Select((reward, i) => new { _id = $"points-{star.Text("name")}-{i}", fanID = "fan-" + star.Text("name"), stage = i + 1, points = reward.Int("points"), rewards = Rewards(reward["rewards"]) })),
        content = Contents(),
    };

    /// <summary>Texts that clients look up by name, in each language.</summary>
    IEnumerable<object> Contents()
    {
        var texts = this["fans"].List("categories").Select(category => (Name: "fan_category_" + category.Text("name"), Text: category.Both())).ToList();
        texts.AddRange(this["stages"].List("playgrounds").SelectMany(QuizTexts));
        texts.AddRange(this["news"].List("shows").SelectMany(ShowTexts));
        texts.AddRange(_items.Values.SelectMany(Songs).Select(song => (song.Title, song.Song.Both())));
        texts.AddRange(this["coupons"].List("coupons").Where(coupon => coupon["terms"] is not null).Select(coupon => (TermsOf(coupon), coupon["terms"].Both())));
        texts.AddRange(this["home"].List("kindNames").Select(kind => ("home_type_" + kind.Text("name"), kind.Both())));
        foreach (var star in Stars)
        {
            texts.Add(("fan_" + star.Text("name"), star.Both()));
            texts.Add(("fan_about_" + star.Text("name"), Portrait(star)));
            texts.AddRange(star.List("avatars").Select(avatar => ("avatar_" + avatar.Text("name"), avatar.Both())));
        }
        return texts.SelectMany(entry => new[] { (Language: "zh", Text: entry.Text.zh), (Language: "en", Text: entry.Text.en) }
            .Select(text => new { _id = $"{entry.Name}-{text.Language}", contentName = entry.Name, language = text.Language, text = text.Text }));
    }

    /// <summary>Clients draw pictures from the models they have.</summary>
    internal static string Picture(JsonNode? node) => node.Text("model") is { Length: > 0 } model ? "model:" + model : "";
    internal static Both PictureInBoth(JsonNode? node) => new(Picture(node), Picture(node));

    /// <summary>A stage without a tip of its own begins with its guide.</summary>
    IEnumerable<(string Name, Both Text, string Picture)> TipsAndGuides()
    {
        var own = this["tips"].List("tips").Select(tip => (Name: tip.Text("name"), Text: tip.Both(), Picture: Picture(tip))).ToList();
        var guides = this["stages"].List("stages")
            .Select(stage => (Name: "stage_name_" + stage.Text("name"), Text: stage["guide"].Both(), Picture: View(stage)));
        return own.Concat(guides.ExceptBy(own.Select(tip => tip.Name), guide => guide.Name));
    }

    object PersonRecord(JsonNode person) => new
    {
        _id = "npc-" + person.Text("name"), name = person.Text("name"), displayName = person.Both(), title = person["title"].Both(), addresses = new { address = person.Text("model"), wholeBodyAddress = person.Text("model") },
    };

    /// <summary>Whether a sticker, a star or a surprise in the street leads there: then nobody has to have played anything before.</summary>
    public bool IsForEverybody(JsonNode stage)
    {
        bool LeadsThere(JsonNode one) => one.Text("stage") == stage.Text("name");
        bool Opens(JsonNode code) => code.Text("gives") == "stage" && code.Text("data") == stage.Text("name");
        return Stars.Any(LeadsThere) || this["campaigns"].List("mapEvents").Any(LeadsThere) || this["coupons"].List("codes").Any(Opens);
    }

    object StageRecord(JsonNode stage) => new
    {
        _id = "stage-" + stage.Text("name"), name = stage.Text("name"), type = stage.Text("type"), sceneName = stage.Text("name"), typeName = stage.Text("type"), images = Stars.Where(star => star.Text("stage") == stage.Text("name")).Select(star => "model:" + star.Text("stageModel")),
        fanCategory = Stars.FirstOrDefault(star => star.Text("stage") == stage.Text("name")).Text("category"), displayName = stage.Both(),
    };

    object BookRecord(JsonNode book, int order) => new
    {
        _id = "book-" + book.Text("name"), name = book.Text("name"), displayName = book.Both(), image = Picture(book), sequence = order, @default = book.Flag("default"), categoryName = book["fans"] is null ? "qim" : "", merchantID = "", fanCategory = book.Text("fans"),
        data = new { relatedMissionCampaignNames = book.Texts("campaigns") },
    };
}
