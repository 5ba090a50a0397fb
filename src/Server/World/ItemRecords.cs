using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Things to carry, to throw, to eat and to put into a room.
partial class WorldData
{
    object ItemRecord(JsonNode item, int order)
    {
        var names = this["items"].List("attributes").ToDictionary(entry => entry.Text("name"), entry => entry.Both());
        var picture = item.Text("type") == "Memory" ? "scene:memories/" + item.Text("name") : Picture(item);
        return new
        {
            _id = Id(item.Text("name")), name = item.Text("name"), displayName = item.Both(), description = About(item), type = item.Text("type", "Event"), cardRarity = item.Text("rarity", "F"),
            sequence = order, cardNumber = $"{order + 1:000}", display = true, sceneOnly = false, image = picture, link = "", artistCredit = "", brandID = "", skills = from skill in Skills where skill["action"] is not null && skill.Text("action") == item.Text("action") select new { skillName = skill.Text("name"), maxPoint = MostPoints(item) },
            mainAction = item.Text("action", "no"), subAction = item.Text("second", "no"), mainActionPrepareTime = 0.8, subActionPrepareTime = 0.8,
            addresses = new { itemImageAddress = picture, emptyItemImageAddress = "", itemAssetAddress = item.Text("thrown", item.Text("model")), itemAssetPath = "", itemVoicePath = item["voice"] is null ? "" : "sound:" + item.Text("voice") },
            attribute = Amounts(item["attributes"]).Select(entry => new { field = entry.Key, value = entry.Value, displayName = names.GetValueOrDefault(entry.Key, new("", "")), display = names.ContainsKey(entry.Key) }),
            properties = new
            {
                isinfinity = item.Flag("endless"), slotMaxAmount = item.Int("max", 99), abstractToPlayerTime = 1.6, recipeID = "",
                throwProperty = new { weight = 30, throwSpeed = 13, throwSpeedInc = 6, flyTime = 0, flyTimeInc = 0.2 },
                shootProperties = new { shootProjectTileAddress = item["shot"] is null ? "" : "adventure/shots/" + item.Text("shot"), bulletSpeed = 20, bulletSpeedInc = 2, bulletTime = 2, bulletTimeInc = 0.2 },
                powerProperties = new { maxPowerLevel = 3, powerLevelEffect = 0.25, powerStorageSpeed = 1500, powerStorageLevelAcceleration = 0 },
                linkMinion = item["summons"] is not null, minionName = item.Text("summons"), summonBallAddress = item["summons"] is null ? "" : item.Text("model"), avatarID = item["avatar"] is null ? "" : "avatar-" + item.Text("avatar"),
                furnitureData = Furniture(item), citizenData = item["traits"] is null ? null : new { itemAddress = "home_" + item.Text("model"), tuningScale = new { x = item.Number("tall", 0.9), y = item.Number("tall", 0.9), z = item.Number("tall", 0.9) } },
            },
            mapTreasure = item["treasure"] is JsonNode treasure ? Treasure(item, treasure) : null,
        };
    }

    /// <summary>What somebody collects, or is asked for, tells where it can be found: first in which adventure, then for sale.</summary>
    Both About(JsonNode item)
    {
        var (about, name) = (item["about"].Both(), item.Text("name"));
        var isAskedFor = Missions.Any(entry => entry.Mission["needs"]?[name] is not null);
        if (!isAskedFor && !this["catalog"].List("books").Any(book => book.Texts("entries").Contains(name))) return about;
        var adventures = this["stages"].List("stages").OrderBy(stage => stage.Int("order"))
            .Where(stage => new[] { "lies", "finds", "each", "first" }.Any(found => stage[found]?[name] is not null));
        var shops = this["shops"].List("shops").Where(shop => shop.List("goods").Any(good => good.Text("item") == name));
        var machines = this["draws"].List("draws").Where(draw => draw.List("table").Any(capsule => capsule.Text("item") == name));
        var places = adventures.Take(1).Concat(shops.Concat(machines).Take(1)).Select(place => place.Both()).ToList();
        if (places.Count == 0) return about;
        var (zh, en) = (string.Join("、", places.Select(place => place.zh)), string.Join(", ", places.Select(place => place.en)));
        return new($"{about.zh}\n哪裡找：{zh}", $"{about.en}\nWhere to look: {en}");
    }

    object SkillRecord(JsonNode skill) => new
    {
        _id = "stat-" + skill.Text("name"), name = skill.Text("name"), displayName = skill.Both(), description = skill["about"].Both(), icon = skill.Text("icon"), type = skill.Text("kind"),
        typeName = Find("items", "skillKinds", skill.Text("kind"))!.Both(), maxData = new { @base = skill.Int("base"), multiplier = skill.Int("multiplier") },
    };

    static readonly string[] Rarities = ["F", "E", "D", "C", "B", "A", "S", "SS", "SSS"];

    /// <summary>Simple things teach the first steps, rare ones go on from there.</summary>
    public static int MostPoints(JsonNode item) => 10 + 5 * Array.IndexOf(Rarities, item.Text("rarity", "F"));

    /// <summary>How wide a cell of a room is, in metres.</summary>
    internal const double HomeCell = 0.25;

    object? Furniture(JsonNode item)
    {
        if (item["size"] is not JsonArray) return null;
        var size = item["size"]!.AsArray().Select(cells => cells!.GetValue<int>()).ToArray();
        return new
        {
            canSetFurniture = true, itemAddress = (item["seats"] is null ? "" : "home/seat_") + item.Text("model"), tuningPosition = new { x = (size[0] - 1) * HomeCell / 2, y = 0, z = (size[1] - 1) * HomeCell / 2 }, tuningRotation = new { x = 0, y = 180, z = 0 }, type = item.Text("kind", "Others"),
            useSpace = from x in Enumerable.Range(0, size[0]) from z in Enumerable.Range(0, size[1]) select new { x, z, h = size.ElementAtOrDefault(2) },
            musicData = item["music"] is null ? null : new
            {
                artist = "", album = "", songTracks = Songs(item).Select(Track),
            },
        };
    }

    /// <summary>What a piece of furniture plays, each with the name of its title. The first song is called like the piece itself.</summary>
    static IEnumerable<(JsonNode Song, string Title)> Songs(JsonNode item)
        => item["music"] is null ? [] : item.List("songs").Prepend(item).Select((song, i) => (song, $"song_{item.Text("name")}_{i}"));

    /// <summary>From the server where its name is a path, else one that every client has.</summary>
    object Track((JsonNode Song, string Title) track)
    {
        var (song, title) = track;
        var isOnline = song.Text("music").StartsWith('/');
        return new
        {
            trackName = title, trackLength = isOnline ? Music.Seconds : 60,
            trackPath = isOnline ? address + song.Text("music") : "", addressName = isOnline ? "" : "BackgroundMusic/" + song.Text("music"),
        };
    }

    static IEnumerable<object> Plain(JsonNode? amounts) => Rewards(amounts).Select(reward => new { reward.rewardType, reward.rewardID, reward.rewardName, reward.count });

    /// <summary>A chest that can be hidden in the street: what it costs is itself, what it brings depends on who opens it.</summary>
    static object Treasure(JsonNode item, JsonNode treasure) => new
    {
        collectQty = treasure.Int("finders"), duration = treasure.Int("hours") * 60, sequence = treasure.Int("order"), treasures = Plain(treasure["finds"]), rewards = Plain(treasure["owner"]),
        data = new { targetItem = new { displayName = item.Both(), assetAddress = "map/TreasureChest", displayImage = Picture(item), pinHeight = 9 } },
    };
}
