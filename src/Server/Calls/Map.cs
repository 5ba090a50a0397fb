namespace Streetlore.Server;

// The city around the player: what lies in it, and what happens there.
partial class Calls
{
    const double Reach = 700;
    /// <summary>How links begin that open the game. The client knows them by it.</summary>
    static readonly string OwnLinks = Environment.GetEnvironmentVariable("STREETLORE_LINKS") is { Length: > 0 } set
        ? set : "https://streetlore.example/";
    /// <summary>What stands where there is news: a house of its own for each.</summary>
    static readonly string[] Boards = ["campaign", "concert", "circus"];

    CityTiles? _city;
    internal CityTiles City => _city ??= new(world.Buildings);

    void Map()
    {
        On("POST /points/map", ask => MapData(ask.player, ask.Number("lat"), ask.Number("lng"), ask.language), async ask =>
        {
            if (IsOnEarth(ask.Number("lat"), ask.Number("lng")))
                // Built once, while others have their turn.
                await Task.Run(() => City.PlacesNear(ask.Number("lat"), ask.Number("lng"), Reach));
            return ask;
        });
        On("POST /points/adventures", Scan);
        On("POST /points/startZone", ask =>
        {
            if (ask.player.issued.GetValueOrDefault(ask.Text("key"))?.kind != "zone")
                throw new Refused("zone_gone", "這枚圖釘已經不在了，再探索一次吧。", "This pin has gone. Explore again.");
            return null;
        });
        OnOpen("GET /points/s2", ask =>                     // for tools that mark buildings
        {
            var (lat, lng) = (ask.Degrees("latitude"), ask.Degrees("longitude"));
            if (!IsOnEarth(lat, lng) || !int.TryParse(ask.Query("level"), out var level) || level is < 0 or > Engine.S2Cell.Leaf)
                throw new Refused("wrong_place", "沒有這個地方。", "There is no such place.");
            return new { s2_id = $"{Engine.S2Cell.At(lat, lng, level)}" };
        });
        On("GET /points/events", ask => new
        {
            events = world.Campaigns.mapEvents.Select(happening => new
            {
                _id = "event-" + happening.name,
                name = happening.name,
                type = happening.kind,
                address = "map/events/" + happening.name,
                probVal = happening.weight,
                random = 0,
                media = happening.media,
                tags = "common",
                data = new { code = happening.stage == "" ? "" : $"{Door},{happening.stage}" },
            }),
            limitTime = 30,
            limitCount = world.PerDay("mapEvent"),
            Used(ask.player, "mapEvent").total,
            firstDate = DayOf(Used(ask.player, "mapEvent")).Cast<DateTime?>().FirstOrDefault(),
            config = world.Rules.mapEvents,
        });
        On("POST /points/doEvent", ask =>
        {
            var happening = world.Campaigns.mapEvents.Called(Named(ask.Text("eventID"), "event-"))
                ?? throw new Refused("no_such_event", "它已經飄走了。", "It has drifted away.");
            Use(ask.player, "mapEvent", world.PerDay("mapEvent"), "今天的驚喜用完了，明天再來。",
                "That's all the surprises for today. Come back tomorrow.");
            return new { rewards = Give(ask.player, happening.rewards) };
        });
    }

    // ---- places

    static bool IsOnEarth(double lat, double lng) => Math.Abs(lat) <= 85 && Math.Abs(lng) <= 180;

    object MapData(Player player, double lat, double lng, string language)
    {
        var changes = IsOnEarth(lat, lng) ? [.. Places(player, lat, lng, language), Decoration(lat, lng)]
            : new List<(string Kind, object Change)>();
        IEnumerable<object> Of(string kind) => changes.Where(entry => entry.Kind == kind).Select(entry => entry.Change);
        return new
        {
            change = Of("change"),
            stage = Of("stage"),
            campaign = Of("campaign"),
            retail = Of("retail"),
            game = Of("game"),
            mapTreasures = TreasuresNear(player, lat, lng, language),
            actionLimits = new[]
            {
                new
                {
                    name = "explore",
                    limitTime = 1440,
                    limitCount = world.PerDay("explore"),
                    limitType = "daily",
                    Used(player, "explore").total,
                    nextDayChange = Tomorrow,
                },
            },
        };
    }

    /// <summary>The houses of our stories, as the city has them here, nearest first.</summary>
    List<House> Houses(double lat, double lng)
    {
        var known = world.Buildings.buildings.ToDictionary(building => building.en);
        return [.. City.PlacesNear(lat, lng, Reach).Where(place => known.ContainsKey(place.En)).DistinctBy(place => place.Building)
            .Select(place => new House(place, known[place.En], Metres.Between(lat, lng, place.Latitude, place.Longitude)))];
    }

    static readonly (double Latitude, double Longitude) Home = (22.28795, 114.16285);
    object? _outlook;

    /// <summary>
    /// How houses are dressed: by their numbers everywhere, and those of our stories by their ids around the place where
    /// everyone begins.
    /// </summary>
    object Outlook()
    {
        var rules = world.Buildings.outlook;
        var houses = rules.houses;
        return new
        {
            general = new { roof = rules.roof, side = rules.side, material = rules.material },
            specify = Houses(Home.Latitude, Home.Longitude).Where(house => houses.ContainsKey(house.Known.name))
                .ToDictionary(house => house.Place.Building, house => houses[house.Known.name]),
        };
    }

    /// <summary>
    /// Stages first, the story's newest before the others; those that the player knows keep their houses. Then come the partners'
    /// shops, and boards for the news that is left. Each has a house to itself.
    /// </summary>
    List<(string Kind, object Change)> Places(Player player, double lat, double lng, string language)
    {
        var free = new FreeHouses(Houses(lat, lng));
        return [.. StagesIn(free, player, language), .. ShopsIn(free, player, language), .. BoardsIn(free, language)];
    }

    IEnumerable<(string Kind, object Change)> StagesIn(FreeHouses free, Player player, string language)
    {
        string[] won = [.. player.stages.Where(stage => stage.Value.wins > 0).Select(stage => stage.Key)];
        var doors = new Dictionary<Stage, object>();
        void Put(Stage stage, House? wanted)
        {
            if (free.Take(wanted) is not { } house) return;
            Remember(player, stage, house);
            doors[stage] = Change(house.Place, house.Known, "stage", language, HouseFor(house, "stage"),
                code: Door, codeSecond: stage.name, comforted: won);
        }
        var open = world.Stages.stages.Where(stage => IsOpen(player, stage))
            .OrderBy(stage => stage.after != "").ThenByDescending(stage => stage.order).ToList();
        var fresh = new List<Stage>();
        foreach (var stage in open)
            if (KnownHouse(player, stage, free) is { } known) Put(stage, known);
            else fresh.Add(stage);
        foreach (var stage in fresh) Put(stage, free.Named(stage.place, FreeHouses.Stroll) ?? free.ForStory());
        return open.Where(doors.ContainsKey).Select(stage => ("stage", doors[stage]));
    }

    /// <summary>So many kinds of shops and boards share the corners of the town.</summary>
    int houseKinds => Shopfronts.points.Count + Boards.Length;

    IEnumerable<(string Kind, object Change)> ShopsIn(FreeHouses free, Player player, string language)
    {
        foreach (var (kind, point) in Shopfronts.points.Index())
        {
            var partner = world.Partner(point.partner);
            var game = GameAt(player, point);
            var type = game == "" ? "retail" : "game";
            (string, object) Open(House house, int number)
            {
                free.Take(house);
                return (type, Change(house.Place, partner, type, language, HouseFor(house, partner.model) ?? HouseFor(house, type),
                    retail: point.partner, point: point.name, game: game, number: number));
            }
            if (free.Named(partner.model, Reach) is { } own) yield return Open(own, point.branches.Count);
            foreach (var branch in free.ForKind(kind, houseKinds)) yield return Open(branch, free.NumberOf(branch, houseKinds));
        }
    }

    IEnumerable<(string Kind, object Change)> BoardsIn(FreeHouses free, string language)
    {
        foreach (var (i, board) in Boards.Index())
            foreach (var house in free.ForKind(Shopfronts.points.Count + i, houseKinds))
            {
                free.Take(house);
                yield return ("campaign", Change(house.Place, house.Known, "campaign", language, HouseFor(house, board),
                    campaign: PageAt("campaign-" + house.Place.Building).name, number: free.NumberOf(house, houseKinds)));
            }
    }

    /// <summary>What one has won or planted somewhere is there when one comes back. Other stories follow the player.</summary>
    static House? KnownHouse(Player player, Stage stage, FreeHouses free)
    {
        var isOld = player.stages.GetValueOrDefault(stage.name) is { wins: > 0 } or { record: not null };
        return player.doors.TryGetValue(stage.name, out var houses) ? free.Known(houses, isOld ? Reach : 2 * FreeHouses.Stroll) : null;
    }

    /// <summary>One house in each part of the town; the oldest ones are forgotten.</summary>
    static void Remember(Player player, Stage stage, House house)
    {
        const int Most = 10;
        if (!player.doors.TryGetValue(stage.name, out var houses)) player.doors[stage.name] = houses = [];
        if (houses.Contains(house.Place.Building)) return;
        houses.Add(house.Place.Building);
        if (houses.Count > Most) houses.RemoveAt(0);
    }

    /// <summary>
    /// A building of its own for what a house has become, with pictures, films and music. Where the city has built something
    /// special, that stays.
    /// </summary>
    MapHouse? HouseFor(House house, string kind) => house.isPlain ? world.Campaigns.houses.GetValueOrDefault(kind) : null;

    /// <summary>The game behind a counter. It is a plain shop until the story has come there.</summary>
    string GameAt(Player player, ShopPoint point)
        => point.game != "" && IsOpen(player, world.Stage(point.game)) ? point.game : "";

    const int PinAboveRoof = 2;

    /// <param name="house">The building that stands there instead, if any.</param>
    /// <param name="comforted">For a stage: those that the player has won.</param>
    object Change(CityPlace place, Site known, string type, string language, MapHouse? house, string code = "", string codeSecond = "",
        string campaign = "", string retail = "", string point = "", string game = "", string[]? comforted = null,
        int number = 0) => new
    {
        _id = $"{type}-{place.Building}",
        type,
        tags = type,
        latitude = place.Latitude,
        longitude = place.Longitude,
        placeID = "point-" + known.name,
        cellID = "",
        vectorMapID = place.Building,
        pointData = new
        {
            changeName = house?.look ?? "",
            code,
            codeSecond,
            campaignName = campaign,
            retail,
            retailPoint = number == 0 ? point : $"{point}{BranchMark}{number}",
            height = (int)(house?.height ?? place.Height) + PinAboveRoof,
            turnOnDeco = comforted ?? [],
            addOnDeco = comforted is null ? Array.Empty<object>()
                : [new { id = 1, address = "models/city/" + (known.model == "" ? "market_gate" : known.model), displayText = "" }],
            videoPath = house?.films ?? [],
            imagePath = house?.pictures ?? [],
            mapMusicData = new { musicPath = "", musicAddress = house?.music ?? "", minDistance = 0, maxDistance = 0 },
        },
        building = HouseNews(place, known, language, comforted?.Contains(codeSecond) == true ? "icons/check"
            : Signs.GetValueOrDefault(type, "icons/shop"),
            type == "stage" ? world.Stage(codeSecond) : Shopfronts.points.Called(point)?.House(number).Name ?? house?.titles.ElementAtOrDefault(number),
            $"{type}-{place.Building}", world.Campaigns.pages.Called(campaign)),
        gamePointID = game == "" ? null : "game-" + game,
        gamePoint = game == "" ? null : GamePoint(known, game),
    };

    /// <summary>A house, and who looks after it.</summary>
    /// <param name="sign">What its pin is named after instead: the adventure behind its door, or what the house has become.</param>
    /// <param name="door">What the map has put there, if anything: the page then leads inside.</param>
    /// <param name="board">What one reads there.</param>
    object HouseNews(CityPlace place, Site known, string language, string? icon = null, Words? sign = null, string? door = null,
        CampaignPage? board = null)
    {
        var own = known as Building;
        var keeper = own is { keeper: not "" } ? world.Person(own.keeper) : null;
        var page = own?.page ?? "";
        var story = sign as Stage;                          // who presses its pin reads about it, not about the house
        var picture = board?.model ?? (own is { picture: not "" } ? own.picture : known.model);
        return new
        {
            _id = place.Building,
            name = known.name,
            displayName = known.In(language),
            type = $"{own?.kind}",
            icon = icon ?? WorldData.Picture(keeper?.model),
            images = new[] { story is not null ? world.View(story) : WorldData.Picture(picture) },
            address = story is not null ? known.In(language) : world.Buildings.districts.Called(own?.district ?? "").In(language),
            latitude = place.Latitude,
            longitude = place.Longitude,
            sequence = 0,
            playerID = "",

            owned = keeper is not null,
            ownerName = (sign ?? keeper ?? (Words)known).In(language),
            ownerDesc = (story?.about ?? board?.about ?? own?.tells ?? known.about).In(language),
            ownerImages = story is null && board is null && own is not null ? own.pictures.Select(model => "model:" + model) : [],
            ownerSince = keeper is null ? "" : $"{Now.Date.AddDays(-own!.daysAgo):O}",

            link = door is not null ? $"{OwnLinks}?code=redirect,house,{door}" : page == "" ? "" : address + page,
            buttonTxt = door is not null ? new("進去看看", "Go inside") : page == "" ? new("看看", "Have a look") : own!.button.Both(),
        };
    }

    /// <summary>What hangs over a door, by what waits behind it.</summary>
    static readonly Dictionary<string, string> Signs = new() { ["stage"] = "icons/target", ["campaign"] = "icons/star" };

    /// <summary>A shop that has a stage of its own behind the counter.</summary>
    static object GamePoint(Site known, string stage) => new
    {
        _id = "game-" + stage,
        name = stage,
        title = known.Both(),
        description = known.about.Both(),
        banner = WorldData.PictureInBoth(known.model),
        limitType = "daily",
        limit = 3,
        limitRefreshTime = 1440,
        remainingLife = 3,
        refreshAt = "",
        status = true,
        codeID = "",
        code = Door,
        codeSecond = stage,
        pointID = "game-" + stage,
    };

    /// <summary>Something to look at in every corner of the map, without a building of its own.</summary>
    static (string Kind, object Change) Decoration(double lat, double lng)
    {
        var (row, column) = (Math.Floor(lat * 200), Math.Floor(lng * 200));
        return ("change", new
        {
            _id = $"lamp-{row}-{column}",
            latitude = (row + 0.5) / 200,
            longitude = (column + 0.5) / 200,
            placeID = "",
            cellID = "",
            type = "change",
            vectorMapID = "",
            tags = "change",
            pointData = new
            {
                changeName = "sky_lantern",
                turnOnDeco = Array.Empty<string>(),
                addOnDeco = Array.Empty<object>(),
                height = 30,
                videoPath = Array.Empty<string>(),
                imagePath = Array.Empty<string>(),
            },
        });
    }

    // ---- street adventures

    /// <summary>
    /// The first scans of the day cost nothing, and neither do as many more that come while one walks, unasked: after those,
    /// nothing is found that way.
    /// </summary>
    bool PayForScan(Player player, bool isUnasked)
    {
        var (explore, free) = (world.Rules.explore, world.PerDay("explore"));
        if (isUnasked && explore.scansItself) return true;
        var today = Today(player, isUnasked ? "walk" : "explore");
        if (today.total < free) today.total++;
        else if (isUnasked) return false;
        else Take(player, explore.after, 1);
        return true;
    }

    /// <summary>A scan offers games at the free spots, first those that the player has not met for the longest time.</summary>
    object Scan(Ask ask)
    {
        var spots = ask.body.List("points").Take(world.Rules.explore.zones).ToList();
        if (spots.Count == 0 || !PayForScan(ask.player, ask.body.Flag("unasked"))) return new
        {
            zones = Array.Empty<string>(),
            nearby = new { },
            remaining = 0,
            rewards = Array.Empty<object>(),
        };
        var met = ask.player.met;
        var games = (from corner in world.Stages.streetZones from game in corner.playgrounds select (Corner: corner, Game: game))
            .OrderBy(one => met.GetValueOrDefault(one.Game)).ThenBy(_ => _chance.Next()).ToList();
        var zones = spots.Select((spot, i) =>
        {
            var ((corner, game), key) = (games[i % games.Count], NewId());
            var text = world.Zone(corner, world.Stages.playgrounds.Called(game)!, key, spot, ask.language);
            Issue(ask.player, game, "zone", text, key);
            met[game] = Now;
            return text;
        }).ToList();
        return new
        {
            zones,
            nearby = new { monstersAll = Array.Empty<object>(), propsAll = Array.Empty<object>() },
            remaining = zones.Count,
            rewards = Array.Empty<object>(),
        };
    }

    Amounts PlaygroundRewards(Player.Issued issued) => world.Stages.playgrounds.Called(issued.stage)?.rewards ?? world.Rules.streetReward;
}
