/*
 * Builds the records of items, skills and furniture that clients get, as anonymous objects whose
 * property names are the keys on the wire. ItemRecord is the centre: About adds to the description
 * where the item can be found, WithWay adds an optional key to its properties, and FurnitureData
 * and TreasureData fill parts that stay null for other items. The texts draw on missions, catalog,
 * stages, shops and draws, so these have to be loaded before a record is built.
 */
using System.Text.Json;

namespace Streetlore.Server;

// Things to carry, to throw, to eat and to put into a room.
partial class WorldData
{
    /// <summary>
    /// The order counts from zero and goes out twice: as it is in sequence, and one higher with at
    /// least three digits in cardNumber, so order 0 is "001" and order 1000 is "1001".
    /// </summary>
    object ItemRecord(Item item, int order)
    {
        // Attributes by name, for the labels below. An item's attribute that is missing here is
        // still sent, with empty words and display false. Two attributes of one name would make
        // ToDictionary throw.
        var names = Items.attributes.ToDictionary(entry => entry.name, entry => entry.Both());
        // A memory is pictured by its own name, not by its model; itemAssetAddress below still
        // goes by thrown or model.
        var picture = item.type == "Memory" ? "scene:memories/" + item.name : Picture(item.model);
        // The skills and attribute lists are lazy queries: they run when the record is serialized,
        // not here, and see Skills as it is then.
        return new
        {
            _id = Id(item.name),
            name = item.name,
            displayName = item.Both(),
            description = About(item),
            type = item.type,
            cardRarity = item.rarity,
            sequence = order,
            cardNumber = $"{order + 1:000}",
            display = true,
            sceneOnly = false,
            image = picture,
            link = "",
            artistCredit = item.artist,
            brandID = item.brand == "" ? "" : "brand-" + item.brand,
            brandName = Shops.brands.Called(item.brand).Both(),
            skills = from skill in Skills where skill.action is not null && skill.action == item.action select new
            {
                // A skill is listed when its action is the item's main one; the second action
                // doesn't count. The most points follow from the item's rarity, not from the
                // skill: F gives 10 + 5 * 0 = 10, SSS gives 10 + 5 * 8 = 50. Reordering Rarity
                // would change these numbers.
                skillName = skill.name,
                maxPoint = MostPoints(item),
            },
            mainAction = item.action,
            subAction = item is { action: ItemAction.eatIn, second: ItemAction.no } ? item.action : item.second,     // the button by a meal serves it
            mainActionPrepareTime = 0.8,
            subActionPrepareTime = 0.8,
            addresses = new
            {
                itemImageAddress = picture,
                emptyItemImageAddress = "",
                itemAssetAddress = item.thrown == "" ? item.model : item.thrown,
                itemAssetPath = "",
                itemVoicePath = item.voice == "" ? "" : "sound:" + item.voice,
            },
            attribute = item.attributes.Select(entry => new
            {
                field = entry.Key,
                value = entry.Value,
                displayName = names.GetValueOrDefault(entry.Key, new("", "")),
                display = names.ContainsKey(entry.Key),
            }),
            properties = WithWay(item.howToGet, new
            {
                isinfinity = item.endless,
                slotMaxAmount = item.max,
                abstractToPlayerTime = 1.6,
                recipeID = "",
                throwProperty = new { weight = 30, throwSpeed = 13, throwSpeedInc = 6, flyTime = 0, flyTimeInc = 0.2 },
                shootProperties = new
                {
                    shootProjectTileAddress = item.shot == "" ? "" : "adventure/shots/" + item.shot,
                    bulletSpeed = 20,
                    bulletSpeedInc = 2,
                    bulletTime = 2,
                    bulletTimeInc = 0.2,
                },
                powerProperties = new
                {
                    maxPowerLevel = 3,
                    powerLevelEffect = 0.25,
                    powerStorageSpeed = 1500,
                    powerStorageLevelAcceleration = 0,
                },
                camInfo = item.pale ? new { darkTheme = true } : null,
                linkMinion = item.summons != "",
                minionName = item.summons,
                summonBallAddress = item.summons == "" ? "" : item.model,
                avatarID = item.avatar == "" ? "" : "avatar-" + item.avatar,
                furnitureData = item is Furniture furniture ? FurnitureData(furniture) : null,
                citizenData = item is Citizen { tall: var tall } ? new
                {
                    itemAddress = "home_" + item.model,
                    tuningScale = new { x = tall, y = tall, z = tall },
                } : null,
            }),
            mapTreasure = item.treasure is { } treasure ? TreasureData(item, treasure) : null,
        };
    }

    /// <summary>Few items tell how one gets them. The others must not have the key: to clients a null is a way without words.</summary>
    static object WithWay(HowToGet? way, object properties)
    {
        // The object goes back untouched, so the key is absent and not null.
        if (way is null) return properties;
        // An anonymous object can't take another key, so it becomes a JSON node first. Both
        // conversions use Wire.Options, so that the added part is written by the same rules as the
        // rest.
        var all = JsonSerializer.SerializeToNode(properties, Wire.Options)!;
        all["howToGet"] = JsonSerializer.SerializeToNode(new
        {
            title = way.Both(),
            description = way.about.Both(),
            buttons = new[] { new { buttonText = way.button.Both(), actionData = Action(way.button.open, way.button.data, way.button) } },
        }, Wire.Options);
        return all;
    }

    /// <summary>What somebody collects, or is asked for, tells where it can be found: first in which adventure, then for sale.</summary>
    Both About(Item item)
    {
        var about = item.about.Both();
        var name = item.name;
        var isAskedFor = Missions.Any(entry => entry.Mission.needs.ContainsKey(name));
        // An item that no mission needs and no book contains keeps its plain description.
        if (!isAskedFor && !Catalog.books.Any(book => book.entries.Contains(name))) return about;
        // The lowest order comes first, so the earliest adventure is the one named. Only what lies
        // there, is hidden there or is paid for a win counts, not what a stage requires, lends or
        // gives as a bonus.
        var adventures = Stages.stages.OrderBy(stage => stage.order)
            .Where(stage => new[] { stage.lies, stage.finds, stage.each, stage.first }.Any(found => found.ContainsKey(name)));
        var machines = Draws.draws.Where(draw => draw.table.Any(capsule => capsule.item == name));
        // At most two places: one adventure, and one seller, where shops go before capsule
        // machines. With stages 3 and 7, a shop and a machine, the text names stage 3 and the
        // shop; a machine is named only if no shop has the item.
        var places = adventures.Take(1).Concat(ShopsWith(name).Concat<Named>(machines).Take(1)).Select(place => place.Both()).ToList();
        if (places.Count == 0) return about;
        var (zh, en) = (string.Join("、", places.Select(place => place.zh)), string.Join(", ", places.Select(place => place.en)));
        return new($"{about.zh}\n哪裡找：{zh}", $"{about.en}\nWhere to look: {en}");
    }

    /// <summary>
    /// A shop without shelves has null goods and counts as having none.
    /// </summary>
    public IEnumerable<Shop> ShopsWith(string item) => Shops.shops.Where(shop => (shop.goods ?? []).Any(good => good.item == item));

    /// <summary>
    /// Both accepts null, so a kind that isn't in skillKinds would give an empty typeName here and
    /// no exception.
    /// </summary>
    object SkillRecord(Skill skill) => new
    {
        _id = "stat-" + skill.name,
        name = skill.name,
        displayName = skill.Both(),
        description = skill.about.Both(),
        icon = skill.icon,
        type = skill.kind,
        typeName = Items.skillKinds.Called(skill.kind)!.Both(),
        maxData = new { @base = skill.@base, multiplier = skill.multiplier },
    };

    /// <summary>Simple things teach the first steps, rare ones go on from there.</summary>
    public static int MostPoints(Item item) => 10 + 5 * (int)item.rarity;

    /// <summary>How wide a cell of a room is, in metres.</summary>
    internal const double HomeCell = 0.25;

    object FurnitureData(Furniture item)
    {
        // Width and depth must be there, since both are read by index; the height may be missing
        // and is then 0. The position is the middle of the cells as seen from the first one: a
        // size of 3 by 2 gives x = 2 * 0.25 / 2 = 0.25 and z = 1 * 0.25 / 2 = 0.125, and a single
        // cell gives 0 for both.
        var size = item.size;
        return new
        {
            canSetFurniture = true,
            itemAddress = (item.seats is null ? "" : "home/seat_") + item.model,
            tuningPosition = new { x = (size[0] - 1) * HomeCell / 2, y = 0, z = (size[1] - 1) * HomeCell / 2 },
            tuningRotation = new { x = 0, y = 180, z = 0 },
            type = item.kind,
            useSpace = from x in Enumerable.Range(0, size[0]) from z in Enumerable.Range(0, size[1]) select new
            {
                // One entry for each cell of the floor, all with the same height: 3 by 2 makes
                // six, from (0, 0) to (2, 1).
                x,
                z,
                h = size.ElementAtOrDefault(2),
            },
            musicData = item.music == "" ? null : new
            {
                artist = "",
                album = "",
                songTracks = Songs(item).Select(Track),
            },
        };
    }

    /// <summary>What a piece of furniture plays, each with the name of its title. The first song is called like the piece itself.</summary>
    static IEnumerable<(Song Song, string Title)> Songs(Furniture item)
        => item.music == "" ? [] : item.songs.Prepend(new Song
        {
            zh = item.zh,
            en = item.en,
            music = item.music,
        }).Select((song, i) => (song, $"song_{item.name}_{i}"));

    /// <summary>From the server where its name is a path, else one that every client has.</summary>
    object Track((Song Song, string Title) track)
    {
        // The title carries the song's place in the list, with the piece's own music at 0, so
        // moving songs around changes their titles.
        var (song, title) = track;
        // The leading slash decides everything below: such a song gets a trackPath, made of the
        // server's address and the path, and Music.Seconds as its length. Any other gets an
        // addressName and a fixed 60. One of the two places is always empty.
        var isOnline = song.music.StartsWith('/');
        return new
        {
            trackName = title,
            trackLength = isOnline ? Music.Seconds : 60,
            trackPath = isOnline ? address + song.music : "",
            addressName = isOnline ? "" : "BackgroundMusic/" + song.music,
        };
    }

    /// <summary>
    /// Passes on just these four fields of each reward, for finders and owner alike; a field that
    /// clients should see as well has to be added here.
    /// </summary>
    static IEnumerable<object> Plain(Amounts amounts) => Rewards(amounts).Select(reward => new
    {
        reward.rewardType,
        reward.rewardID,
        reward.rewardName,
        reward.count,
    });

    /// <summary>A chest that can be hidden in the street: what it costs is itself, what it brings depends on who opens it.</summary>
    static object TreasureData(Item item, Treasure treasure) => new
    {
        collectQty = treasure.finders,
        duration = treasure.hours * 60,
        sequence = treasure.order,
        treasures = Plain(treasure.finds),
        rewards = Plain(treasure.owner),
        data = new
        {
            targetItem = new
            {
                displayName = item.Both(),
                assetAddress = treasure.chest,
                displayImage = Picture(item.model),
                pinHeight = 9,
            },
        },
    };
}
