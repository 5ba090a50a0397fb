using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>
/// The sample world as its writers keep it (one file a subject, see files/bible.md), and the game data that clients
/// make of it. Whatever has a name there is found by it here.
/// </summary>
public sealed partial class WorldData
{
    readonly Dictionary<string, JsonObject> _files = [];
    readonly Dictionary<string, JsonObject> _items = [];

    /// <summary>Changes with every edit of the files, so that clients fetch what is new.</summary>
    public readonly string version;
    public readonly string appVersion;

    public WorldData(string folder, string appVersion)
    {
        this.appVersion = appVersion;
        using var hash = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (var file in Directory.EnumerateFiles(folder, "*.json").Order(StringComparer.Ordinal))
        {
            var text = File.ReadAllBytes(file);
            hash.AppendData(text);
            _files[Path.GetFileNameWithoutExtension(file)] = JsonNode.Parse(text)!.AsObject();
        }
        hash.AppendData(Encoding.UTF8.GetBytes(Revision));
        version = Convert.ToHexStringLower(hash.GetHashAndReset())[..12];
        foreach (var item in this["items"].List("items")) _items[item.Text("name")] = item.AsObject();
        foreach (var piece in this["home"].List("furniture")) _items[piece.Text("name")] = AsItem(piece, "Event");
        foreach (var citizen in this["home"].List("citizens")) _items[citizen.Text("name")] = AsItem(citizen, "Event");
        _gameData = new(() => MakeGameData().ToJsonString(Wire.Options));
    }

    /// <summary>Counts up when the same files give other game data.</summary>
    const string Revision = "3";

    [System.Runtime.CompilerServices.IndexerName("Files")]
    public JsonObject this[string file] => _files[file];

    static JsonObject AsItem(JsonNode node, string type)
    {
        var item = node.DeepClone().AsObject();
        item["type"] ??= type;
        item["max"] ??= 99;
        return item;
    }

    // ---- items

    public IEnumerable<string> ItemNames => _items.Keys;
    public bool IsItem(string name) => _items.ContainsKey(name);
    public JsonObject Item(string name) => _items[name];
    public static string Id(string name) => "item-" + name;
    public string? ItemById(string id) => id.StartsWith("item-") && _items.ContainsKey(id[5..]) ? id[5..] : null;
    public bool IsEndless(string name) => Item(name).Flag("endless");

    public JsonNode? Find(string file, string list, string name) => this[file].List(list).FirstOrDefault(entry => entry.Text("name") == name);
    public JsonNode Stage(string name) => Find("stages", "stages", name) ?? throw new Refused("no_such_stage", "找不到這個冒險。", "There is no such adventure.");

    public static Dictionary<string, int> Amounts(JsonNode? node) => (node as JsonObject)?.ToDictionary(entry => entry.Key, entry => entry.Value!.GetValue<int>()) ?? [];

    /// <summary>A reward as clients read it; prefixes name the other kinds.</summary>
    public JsonObject Reward(string name, int count, bool isNew = false)
    {
        var (kind, id) = name.Split(':') is [var prefix, var rest] ? (prefix, rest) : ("item", name);
        return new()
        {
            ["rewardType"] = kind switch { "fans" => "fansPoints", _ => kind },
            ["rewardID"] = kind switch { "item" => Id(id), "fans" => "fan-" + id, _ => $"{kind}-{id}" },
            ["rewardName"] = id, ["count"] = count, ["isNew"] = isNew,
        };
    }

    public JsonArray Rewards(Dictionary<string, int> amounts) => amounts.Select(entry => (JsonNode)Reward(entry.Key, entry.Value)).ToArray();

    // ---- game data

    readonly Lazy<string> _gameData;
    public JsonNode GameData => JsonNode.Parse(_gameData.Value)!;

    internal static string Picture(JsonNode node) => node.Text("model") is { Length: > 0 } model ? "model:" + model : "";

    JsonObject MakeGameData() => new()
    {
        ["version"] = version,
        ["items"] = _items.Values.Select((item, order) => (JsonNode)ItemBlueprint(item, order)).ToArray(),
        ["props"] = Props().ToArray(),
        ["monsters"] = this["creatures"].List("creatures").Select(Monster).ToArray(),
        ["item_types"] = this["items"].List("types").Select((type, i) => (JsonNode)new JsonObject { ["_id"] = "type-" + type.Text("name"), ["name"] = type.Text("name"), ["displayName"] = type.Both(), ["sequence"] = i }).ToArray(),
        ["playgrounds"] = this["stages"].List("playgrounds").Select(Playground).ToArray(),
        ["catalogBooks"] = this["catalog"].List("books").Select((book, i) => (JsonNode)new JsonObject
        {
            ["_id"] = "book-" + book.Text("name"), ["fanCategory"] = book.Text("fans"), ["categoryName"] = book["fans"] is null ? "qim" : "", ["data"] = new JsonObject { ["relatedMissionCampaignNames"] = book.Texts("campaigns").ToArray() }, ["name"] = book.Text("name"), ["displayName"] = book.Both(), ["description"] = book["about"].Both(), ["default"] = book.Flag("default"), ["sequence"] = i, ["image"] = Picture(book),
        }).ToArray(),
        ["catalog"] = this["catalog"].List("books").SelectMany(book => book.Texts("entries").Select((entry, i) => (JsonNode)new JsonObject { ["name"] = entry, ["catalogBook"] = book.Text("name"), ["sequence"] = i })).ToArray(),
        ["coupons"] = this["coupons"].List("coupons").Select(Coupon).ToArray(),
        ["missions"] = new JsonObject { ["campaignMissions"] = this["campaigns"].List("missions").Select(Campaign).ToArray() },
        ["brands"] = this["shops"].List("brands").Concat(this["coupons"].List("partners")).Select(partner => (JsonNode)new JsonObject { ["_id"] = "brand-" + partner.Text("name"), ["name"] = partner.Text("name"), ["displayName"] = partner.Both(), ["image"] = Picture(partner) }).ToArray(),
        ["tips2"] = this["tips"].List("tips").Select(tip => (JsonNode)new JsonObject { ["_id"] = "tip-" + tip.Text("name"), ["name"] = tip.Text("name"), ["description"] = tip.Both(), ["images"] = new JsonArray(Picture(tip)), ["permCheck"] = false, ["data"] = new JsonObject() }).ToArray(),
        ["skills"] = new JsonArray(new JsonObject
        {
            ["_id"] = "stat-hp", ["name"] = "hp", ["displayName"] = Wire.Both("體力", "Health"), ["description"] = Wire.Both("累了就坐下來吃點東西。", "When tired, sit down and eat something."),
            ["maxData"] = this["items"]["start"]!["hp"]!.DeepClone(), ["sequence"] = 0,
        }),
        ["merchants"] = this["coupons"].List("partners").Select(partner => (JsonNode)new JsonObject { ["_id"] = "merchant-" + partner.Text("name"), ["name"] = partner.Text("name"), ["displayName"] = partner.Both(), ["logo"] = Picture(partner) }).ToArray(),
        ["news"] = this["news"].List("shows").Select(show => (JsonNode)new JsonObject { ["NewsName"] = show.Text("name"), ["data"] = new JsonObject() }).ToArray(),
        ["content"] = Contents().ToArray(),
        ["npcs"] = this["people"].List("people").Select(person => (JsonNode)new JsonObject
        {
            ["_id"] = "npc-" + person.Text("name"), ["name"] = person.Text("name"), ["displayName"] = person.Both(), ["title"] = person["title"].Both(),
            ["addresses"] = new JsonObject { ["address"] = person.Text("model"), ["wholeBodyAddress"] = person.Text("model") },
        }).ToArray(),
        ["rooms"] = this["home"].List("rooms").Select(room => (JsonNode)new JsonObject { ["_id"] = room.Text("id"), ["valid"] = true, ["name"] = room.Text("name"), ["roomAddress"] = room.Text("model") }).ToArray(),
        ["fans"] = this["fans"].List("fans").Select(Fan).ToArray(),
        ["avatars"] = this["fans"].List("fans").SelectMany(fan => fan.List("avatars").Select(avatar => (JsonNode)new JsonObject
        {
            ["_id"] = "avatar-" + avatar.Text("name"), ["name"] = avatar.Text("name"), ["fanID"] = "fan-" + fan.Text("name"), ["category"] = fan.Text("category"), ["isDefault"] = avatar.Flag("default"),
            ["media"] = new JsonArray("sound:" + fan.Text("voice")), ["data"] = Figure(fan, avatar),
        })).ToArray(),
        ["stages"] = this["stages"].List("stages").Select(stage => (JsonNode)new JsonObject
        {
            ["_id"] = "stage-" + stage.Text("name"), ["name"] = stage.Text("name"), ["type"] = stage.Text("type"), ["sceneName"] = "", ["typeName"] = stage.Text("type"), ["displayName"] = stage.Both(),
            ["images"] = this["fans"].List("fans").FirstOrDefault(fan => fan.Text("stage") == stage.Text("name")) is { } star ? new JsonArray("model:" + star.Text("stageModel")) : [],
            ["fanCategory"] = this["fans"].List("fans").FirstOrDefault(fan => fan.Text("stage") == stage.Text("name"))?.Text("category") ?? "",
        }).ToArray(),
        ["fansSettings"] = this["fans"].List("fans").SelectMany(fan => fan.List("settings").Select(setting => (JsonNode)new JsonObject
        {
            ["_id"] = "setting-" + setting.Text("name"), ["name"] = setting.Text("name"), ["fanID"] = "fan-" + fan.Text("name"), ["valid"] = true,
            ["type"] = setting.Text("type"), ["image"] = (setting.Text("type") == "profile" ? "scene:faces/" : "wallpapers/") + setting.Text("name"), ["asset"] = "",
        })).ToArray(),
        ["fansCategories"] = this["fans"].List("categories").Select((category, i) => (JsonNode)new JsonObject
        {
            ["_id"] = "category-" + category.Text("name"), ["name"] = category.Text("name"), ["icon"] = "", ["images"] = new JsonArray("wallpapers/" + category.Text("name")), ["featured"] = true, ["sequence"] = i, ["data"] = new JsonObject { ["displayName"] = category.Both() },
        }).ToArray(),
        ["fansPointsRewards"] = this["fans"].List("fans").SelectMany(fan => fan.List("pointsRewards").Select((reward, i) => (JsonNode)new JsonObject
        {
            ["_id"] = $"points-{fan.Text("name")}-{i}", ["fanID"] = "fan-" + fan.Text("name"), ["stage"] = i + 1, ["points"] = reward.Int("points"), ["rewards"] = Rewards(Amounts(reward["rewards"])),
        })).ToArray(),
    };

    JsonObject ItemBlueprint(JsonObject item, int order)
    {
        var attributes = item["attributes"] as JsonObject ?? [];
        var names = this["items"].List("attributes").ToDictionary(entry => entry.Text("name"), entry => entry.Both());
        var action = item.Text("action", "no");
        return new()
        {
            ["_id"] = Id(item.Text("name")), ["name"] = item.Text("name"), ["displayName"] = item.Both(), ["description"] = item["about"].Both(),
            ["mainAction"] = action, ["subAction"] = item.Text("second", "no"), ["mainActionPrepareTime"] = 0.8, ["subActionPrepareTime"] = 0.8,
            ["type"] = item.Text("type", "Material"), ["cardRarity"] = item.Text("rarity", "F"), ["sequence"] = order, ["display"] = true, ["sceneOnly"] = false, ["image"] = Picture(item), ["cardNumber"] = $"{order + 1:000}",
            ["addresses"] = new JsonObject { ["itemImageAddress"] = Picture(item), ["emptyItemImageAddress"] = "", ["itemAssetAddress"] = item.Text("model"), ["itemAssetPath"] = item.Text("tint"), ["itemVoicePath"] = "" },
            ["attribute"] = attributes.Select(entry => (JsonNode)new JsonObject
            {
                ["field"] = entry.Key, ["value"] = entry.Value!.DeepClone(), ["displayName"] = names.GetValueOrDefault(entry.Key)?.DeepClone() ?? Wire.Both(entry.Key, entry.Key), ["display"] = names.ContainsKey(entry.Key),
            }).ToArray(),
            ["properties"] = new JsonObject
            {
                ["isinfinity"] = item.Flag("endless"), ["slotMaxAmount"] = item.Int("max", 99), ["abstractToPlayerTime"] = 1.6,
                ["throwProperty"] = new JsonObject { ["weight"] = 30, ["throwSpeed"] = 13.0, ["throwSpeedInc"] = 6.0, ["flyTime"] = 0.0, ["flyTimeInc"] = 0.0 },
                ["shootProperties"] = new JsonObject { ["shootProjectTileAddress"] = item.Text("shot") is { Length: > 0 } shot ? "adventure/shots/" + shot : "", ["bulletSpeed"] = 20.0, ["bulletSpeedInc"] = 2.0, ["bulletTime"] = 2.0, ["bulletTimeInc"] = 0.2 },
                ["powerProperties"] = new JsonObject { ["maxPowerLevel"] = 3, ["powerLevelEffect"] = 0.25, ["powerStorageSpeed"] = 1500.0, ["powerStorageLevelAcceleration"] = 0.0 },
                ["minionName"] = item.Text("summons"), ["linkMinion"] = item["summons"] is not null, ["summonBallAddress"] = "", ["avatarID"] = item.Text("avatar") is { Length: > 0 } avatar ? "avatar-" + avatar : "",
                ["furnitureData"] = item["size"] is JsonArray size ? Furniture(item, size) : null,
            },
            ["mapTreasure"] = item["treasure"] is JsonNode treasure ? new JsonObject
            {
                ["collectQty"] = treasure.Int("finders"), ["duration"] = treasure.Int("hours") * 60, ["sequence"] = treasure.Int("order"), ["treasures"] = Rewards(Amounts(treasure["finds"])), ["rewards"] = Rewards(Amounts(treasure["owner"])),
                ["data"] = new JsonObject { ["targetItem"] = new JsonObject { ["displayName"] = item.Both(), ["assetAddress"] = "map/TreasureChest", ["displayImage"] = Picture(item), ["pinHeight"] = 9 } },
            } : null,
        };
    }

    static JsonObject Furniture(JsonNode item, JsonArray size)
    {
        var cells = new JsonArray();
        for (var x = 0; x < size[0]!.GetValue<int>(); x++)
            for (var z = 0; z < size[1]!.GetValue<int>(); z++) cells.Add(new JsonObject { ["x"] = x, ["z"] = z, ["h"] = size.Count > 2 ? size[2]!.GetValue<int>() : 1 });
        return new() { ["canSetFurniture"] = true, ["itemAddress"] = item.Text("model"), ["useSpace"] = cells, ["type"] = item.Text("kind", "Others") };
    }

    internal JsonNode Coupon(JsonNode coupon) => new JsonObject
    {
        ["_id"] = "coupon-" + coupon.Text("name"), ["name"] = coupon.Text("name"), ["displayName"] = coupon.Both(), ["description"] = coupon["about"].Both(), ["instruction"] = coupon["how"].Both(), ["images"] = new JsonObject(),
        ["icon"] = Picture(this["coupons"].List("partners").First(partner => partner.Text("name") == coupon.Text("partner"))), ["terms"] = "", ["codeType"] = coupon.Text("codeKind"), ["merchantID"] = "merchant-" + coupon.Text("partner"), ["data"] = new JsonObject(), ["count"] = coupon.Int("uses", 1),
    };

    JsonNode Campaign(JsonNode campaign, int order) => new JsonObject
    {
        ["_id"] = "campaign-" + campaign.Text("name"), ["fanCategory"] = campaign.Text("fans"), ["name"] = campaign.Text("name"), ["displayName"] = campaign.Both(), ["sequence"] = order, ["image"] = Picture(campaign),
        ["missions"] = campaign.List("missions").Select((mission, i) => (JsonNode)new JsonObject
        {
            ["_id"] = "mission-" + mission.Text("name"), ["name"] = mission.Text("name"), ["displayName"] = mission.Both(), ["campaignName"] = campaign.Text("name"), ["sequence"] = i, ["personalLimit"] = mission.Int("limit", -1), ["worldLimit"] = mission.Int("worldLimit", -1), ["description"] = mission["about"].Both(),
            ["rewards"] = Rewards(Amounts(mission["rewards"])), ["expiryDate"] = "2099-12-31T00:00:00Z",
            ["requirements"] = Amounts(mission["needs"]).Select(entry => (JsonNode)new JsonObject { ["itemName"] = entry.Key, ["itemID"] = Id(entry.Key), ["itemCount"] = entry.Value }).ToArray(),
        }).ToArray(),
    };

    JsonNode Fan(JsonNode fan, int order) => new JsonObject
    {
        ["_id"] = "fan-" + fan.Text("name"), ["valid"] = true, ["name"] = fan.Text("name"), ["type"] = fan.Text("type"), ["category"] = fan.Text("category"), ["categories"] = new JsonArray(fan.Text("category")), ["featured"] = true,
        ["images"] = new JsonArray($"scene:faces/{fan.Text("name")}_face"), ["descriptionContentName"] = "fan_about_" + fan.Text("name"), ["sequence"] = order, ["data"] = new JsonObject(),
        ["links"] = fan.List("links").Select(link => (JsonNode)new JsonObject
        {
            ["name"] = link.Text("open"), ["buttonImage"] = Wire.Both("icons/" + link.Text("icon"), "icons/" + link.Text("icon")), ["actionData"] = new JsonObject { ["type"] = link.Text("open"), ["data"] = link.Text("data") },
        }).ToArray(),
    };

    /// <summary>Who stands on the stage, and from where one looks: behind the page, above the wardrobe, and at all of it.</summary>
    static JsonObject Figure(JsonNode fan, JsonNode avatar)
    {
        static JsonObject From(double height, double distance, double down) => new()
        {
            ["camPos"] = new JsonObject { ["x"] = 0, ["y"] = height, ["z"] = -distance }, ["camRot"] = new JsonObject { ["x"] = down, ["y"] = 0, ["z"] = 0 },
        };
        string own = "models/figures/" + avatar.Text("name"), shadow = $"models/figures/{fan.Text("name")}_shadow";
        return new()
        {
            ["notForSale"] = false, ["hide"] = false, ["ownedImage"] = own, ["notOwnedImage"] = shadow, ["getAvatarAnimationAddress"] = "",
            ["noFigureButtonAction"] = new JsonObject { ["type"] = "drawShop", ["data"] = "" },
            ["figureData"] = new JsonObject { ["figureAddress"] = own, ["shadowAddress"] = shadow, ["homeCameraData"] = From(1.35, 5.6, 7), ["detailCameraData"] = From(1.6, 7.2, 17), ["fullFigureCameraData"] = From(1.3, 4.7, 3) },
        };
    }

    /// <summary>The toys that stand in the street, by the kind of game; each pays up to two points a piece.</summary>
    static readonly Dictionary<string, string> Toys = new() { ["cup"] = "GiantCup", ["ring"] = "LightRing", ["planes"] = "FlyingParcel", ["television"] = "DozingTelevision", ["props"] = "TidyCrate" };
    static readonly int[] Directions = [0, -32, 32, -64, 64, -16, 16, -48, 48];

    /// <summary>Games that are one thing in the middle, and not many around the player.</summary>
    static readonly Dictionary<string, string> Stands = new() { ["quiz"] = "QuizCorner", ["score"] = "StarCatch" };

    /// <summary>Whether a game can be set up in the street.</summary>
    public bool IsReady(string playground) => Find("stages", "playgrounds", playground).Text("kind") is var kind && (kind == "slime" || Toys.ContainsKey(kind) || Stands.ContainsKey(kind));

    /// <summary>What a quiz asks: names of texts, which clients show in their language.</summary>
    static JsonObject Quiz(JsonNode playground) => new()
    {
        ["playgroundQuizData"] = new JsonObject
        {
            ["title"] = "", ["description"] = "", ["qnas"] = playground.List("quiz").Select((entry, i) => (JsonNode)new JsonObject
            {
                ["question"] = $"quiz_{i}", ["correctAnswer"] = $"quiz_{i}_right", ["otherAnswers"] = entry.List("wrong").Select((_, n) => (JsonNode)$"quiz_{i}_wrong{n}").ToArray(),
            }).ToArray(),
        },
    };

    static IEnumerable<(string Name, JsonNode Text)> QuizTexts(JsonNode playground) => playground.List("quiz").SelectMany((entry, i)
        => entry.List("wrong").Select((wrong, n) => ($"quiz_{i}_wrong{n}", wrong)).Append(($"quiz_{i}", entry["ask"]!)).Append(($"quiz_{i}_right", entry["right"]!)));

    JsonNode Playground(JsonNode playground) => new JsonObject
    {
        ["_id"] = "playground-" + playground.Text("name"), ["name"] = playground.Text("name"), ["displayName"] = playground.Both(), ["type"] = playground.Text("kind"),
        ["data"] = new JsonObject
        {
            ["objectiveType"] = "TargetPointReached", ["targetPoint"] = playground.Int("points"), ["timeLimit"] = playground.Int("seconds"), ["objectiveDisplayName"] = playground["about"].Both(), ["displayWithImage"] = false, ["displayImageAddress"] = "",
            ["isUseSpecificItem"] = true, ["specificItems"] = AroundTheMiddle(["bean_bag"]), ["hideEmptySlot"] = true, ["controlRowCount"] = 1, ["customData"] = playground["quiz"] is null ? new JsonObject() : Quiz(playground),
            ["entertainmentElements"] = Stands.TryGetValue(playground.Text("kind"), out var stand) ? new JsonArray(new JsonObject { ["entertainmentElementName"] = stand, ["ideaPoint"] = playground.Int("points"), ["angle"] = 0 }) : Directions.Take(Math.Min(Directions.Length, playground.Int("points") + 1)).Select(direction => (JsonNode)new JsonObject
            {
                ["entertainmentElementName"] = Toys.GetValueOrDefault(playground.Text("kind"), ""), ["ideaPoint"] = 1, ["angle"] = direction,
            }).ToArray(),
        },
    };

    IEnumerable<JsonNode> Contents()
    {
        IEnumerable<JsonNode> Rows(string name, JsonNode text)
            => from language in (string[])["zh", "en"] select (JsonNode)new JsonObject { ["_id"] = $"{name}-{language}", ["contentName"] = name, ["language"] = language, ["text"] = text.Text(language) };
        return this["fans"].List("fans").SelectMany(fan => Rows("fan_" + fan.Text("name"), fan).Concat(About(fan)).Concat(fan.List("avatars").SelectMany(avatar => Rows("avatar_" + avatar.Text("name"), avatar))))
            .Concat(this["stages"].List("playgrounds").SelectMany(QuizTexts).SelectMany(entry => Rows(entry.Name, entry.Text)))
            .Concat(this["fans"].List("categories").SelectMany(category => Rows("fan_category_" + category.Text("name"), category)));
    }

    /// <summary>What one likes to know of a star.</summary>
    static IEnumerable<JsonNode> About(JsonNode fan) => from language in (string[])["zh", "en"]
        let words = language == "zh" ? ("拿手", "喜歡", "生日", "：") : ("Does best", "Likes", "Birthday", ": ")
        select (JsonNode)new JsonObject
        {
            ["_id"] = $"fan_about_{fan.Text("name")}-{language}", ["contentName"] = "fan_about_" + fan.Text("name"), ["language"] = language,
            ["text"] = $"{fan["about"].Text(language)}\n\n{(language == "zh" ? "「" : "\"")}{fan["catchphrase"].Text(language)}{(language == "zh" ? "」" : "\"")}\n\n{words.Item1}{words.Item4}{fan["field"].Text(language)}\n{words.Item2}{words.Item4}{fan["likes"].Text(language)}\n{words.Item3}{words.Item4}{fan.Text("birthday")}",
        };
}
