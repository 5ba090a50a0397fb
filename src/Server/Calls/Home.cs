/*
 * Registers the calls for rooms, connections, errands and wallets, and builds the JSON they answer
 * with. Home sets up the room calls itself and then has Errands and Wallets add theirs. Rooms keep
 * furniture and citizens as JSON text on the player: Settle and saveRoom write that text, and Room
 * parses it for an answer. An errand goes from assignTask to completeTask as a Journey in
 * player.journeys, and the same list tells which citizens are busy. LinkWallet is called from
 * outside these handlers, with the ticket that the wallet check has put in its link.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// The home, the neighbours who run errands, and wallets.
partial class Calls
{
    /// <summary>
    /// Counted in characters of the JSON text, for furniture and citizens separately. The test is
    /// strict: 199,999 pass and 200,000 are refused.
    /// </summary>
    const int MostRoomText = 200_000;

    /// <summary>What everybody has from the start, also those who came before there was one.</summary>
    void Settle(Player player)
    {
        // Having a room is the mark of having been settled, so the rooms and the gifts below come
        // once, however often the client asks for its rooms.
        if (player.rooms.Count > 0) return;
        foreach (var room in world["home"].List("rooms"))
            player.rooms.Add(new()
            {
                id = NewId(), roomID = room.Text("id"), code = NewId()[^8..].ToUpperInvariant(),
                furniture = Placed(room["start"]), citizens = room.Texts("startCitizens").Select(name => (JsonNode)new JsonObject { ["itemID"] = WorldData.Id(name), ["data"] = new JsonObject { ["itemID"] = WorldData.Id(name) } }).ToArray().ToJsonString(Wire.Options),
            });
        // The pieces and citizens that stand in the first rooms must also be owned, so they join
        // the starter citizens here. Names may repeat: a chair placed twice is counted as two, and
        // two are given.
        var own = world["home"].List("citizens").Where(citizen => citizen.Flag("starter")).Select(citizen => citizen.Text("name"))
            .Concat(world["home"].List("rooms").SelectMany(room => room.List("start").Select(piece => piece.Text("item")).Concat(room.Texts("startCitizens"))));
        Give(player, own.CountBy(name => name).ToDictionary());
    }

    /// <summary>
    /// Turns the world's way of writing furniture (item, turn, x, y, z) into the client's, as the
    /// same kind of text that saveRoom stores. Anything that is not an array, null included,
    /// becomes an empty list.
    /// </summary>
    static string Placed(JsonNode? pieces) => ((pieces as JsonArray) ?? []).Select(piece => (JsonNode)new JsonObject
    {
        ["itemID"] = WorldData.Id(piece.Text("item")), ["data"] = new JsonObject { ["itemID"] = WorldData.Id(piece.Text("item")), ["rota"] = piece.Int("turn"), ["posX"] = piece.Number("x"), ["posY"] = piece.Number("y"), ["posZ"] = piece.Number("z"), ["interact"] = new JsonArray() },
    }).ToArray().ToJsonString(Wire.Options);

    /// <summary>
    /// Both lists are parsed anew for each answer, so the nodes have no parent yet and can be put
    /// into it. The name comes from the world by roomID and is not stored with the player;
    /// updatedAt is the time of asking, not of the last save.
    /// </summary>
    JsonObject Room(string owner, Player.Room room) => new()
    {
        ["_id"] = room.id, ["playerID"] = owner, ["roomID"] = room.roomID, ["name"] = world["home"].List("rooms").FirstOrDefault(known => known.Text("id") == room.roomID).Text("name"), ["code"] = room.code, ["updatedAt"] = Now.Mark(),
        ["citizenData"] = JsonNode.Parse(room.citizens), ["furnitureData"] = JsonNode.Parse(room.furniture), ["like"] = 0,
    };

    /// <summary>
    /// Gives a neighbour from the world data the same room and profile that RoomByCode builds for a
    /// real player, so callers need not tell them apart. The room and owner it names must exist in
    /// the world, since neither is checked before use.
    /// </summary>
    JsonNode Neighbour(JsonNode neighbour)
    {
        var room = world.Find("home", "rooms", neighbour.Text("room"))!;
        var owner = world.Find("people", "people", neighbour.Text("owner"))!;
        return new JsonObject
        {
            ["room"] = new JsonObject
            {
                ["_id"] = "room-" + neighbour.Text("code"), ["playerID"] = owner.Text("name"), ["roomID"] = room.Text("id"), ["name"] = neighbour.Text("en"), ["code"] = neighbour.Text("code"), ["updatedAt"] = Now.Mark(), ["furnitureData"] = JsonNode.Parse(Placed(neighbour["furniture"])), ["like"] = neighbour.Int("likes"),
                ["citizenData"] = neighbour.Texts("citizens").Select(name => (JsonNode)new JsonObject { ["itemID"] = WorldData.Id(name), ["data"] = new JsonObject { ["itemID"] = WorldData.Id(name) } }).ToArray(),
            },
            ["profile"] = new JsonObject { ["_id"] = owner.Text("name"), ["playerID"] = owner.Text("name"), ["name"] = owner.Text("zh"), ["gender"] = "male", ["profileImage"] = WorldData.Picture(owner), ["level"] = 1 },
        };
    }

    JsonNode RoomByCode(string code)
    {
        // Neighbours are asked first, so their code wins if a player's room should have the same
        // one.
        if (world["home"].List("neighbours").FirstOrDefault(neighbour => string.Equals(neighbour.Text("code"), code, StringComparison.OrdinalIgnoreCase)) is { } known) return Neighbour(known);
        // Settle stores codes in capitals, so raising the asked code lets small letters match too.
        // If nothing matches, FirstOrDefault gives a pair of nulls, which is why the next line
        // tests the room.
        var (owner, room) = _store.All<Player>().SelectMany(player => player.rooms.Select(room => (player, room))).FirstOrDefault(entry => entry.room.code == code.ToUpperInvariant());
        if (room is null) throw new Refused("no_such_room", "沒有人住在這裡。", "Nobody lives here.");
        return new JsonObject { ["room"] = Room(owner.playerID, room), ["profile"] = new JsonObject { ["_id"] = owner.id, ["playerID"] = owner.playerID, ["name"] = owner.name, ["gender"] = owner.gender, ["profileImage"] = owner.picture, ["level"] = 1 } };
    }

    void Home()
    {
        On("GET /game/rooms", ask =>
        {
            Settle(ask.player);
            return new JsonObject { ["rooms"] = ask.player.rooms.Select(room => (JsonNode)Room(ask.player.playerID, room)).ToArray() };
        });
        On("GET /game/room", ask => RoomByCode(ask.Query("roomCode")));
        On("POST /game/saveRoom", ask =>
        {
            // Takes the room's own id or the id of its kind. Only the asking player's rooms are
            // searched, so nobody saves into another's home.
            var room = ask.player.rooms.Find(room => room.id == ask.Text("roomID") || room.roomID == ask.Text("roomID")) ?? throw new Refused("no_such_room", "這不是你的房間。", "That is not your room.");
            // A list that is missing or not an array leaves the stored one as it was, so the
            // client may send furniture or citizens alone.
            if (ask.body["furnitureData"] is JsonArray furniture) room.furniture = Kept(furniture);
            if (ask.body["citizenData"] is JsonArray citizens) room.citizens = Kept(citizens);
            return null;
            static string Kept(JsonArray list) => list.ToJsonString(Wire.Options) is { Length: < MostRoomText } text ? text : throw new Refused("room_full", "房間放不下了。", "The room is full.");
        });
        On("GET /game/connections", ask => new JsonObject
        {
            ["connections"] = ask.player.friends.Select(friend =>
            {
                // Looked up again at each request, so one sees the friend's room as it is now and
                // not as it was when the connection was made.
                var found = RoomByCode(friend.code);
                return (JsonNode)new JsonObject
                {
                    // This _id is what removeConnection expects back as connectionID. The copies
                    // below are needed because a JsonNode can have only one parent, and both
                    // already belong to the found answer.
                    ["_id"] = friend.id, ["playerID"] = ask.player.playerID, ["friendID"] = friend.player, ["type"] = "room", ["data"] = new JsonObject { ["playerRoomID"] = found["room"].Text("_id") }, ["updatedAt"] = friend.since.Mark(),
                    ["profile"] = found["profile"]!.DeepClone(), ["room"] = found["room"]!.DeepClone(),
                };
            }).ToArray(),
        });
        On("POST /game/addConnection", ask =>
        {
            var code = ask.Text("data") is { Length: > 0 } given ? given : ask.Text("friendID");
            // Refuses an unknown code before anything is added, and also tells whose room it is.
            var room = RoomByCode(code);
            if (!ask.player.friends.Exists(friend => friend.code == code)) ask.player.friends.Add(new() { id = NewId(), code = code, player = room["profile"].Text("playerID"), since = Now });
            return null;
        });
        On("POST /game/removeConnection", ask =>
        {
            ask.player.friends.RemoveAll(friend => friend.id == ask.Text("connectionID"));
            return null;
        });
        Errands();
        Wallets();
    }

    // ---- errands

    void Errands()
    {
        On("GET /citizens/tasks", ask => new JsonObject { ["tasks"] = world["tasks"].List("tasks").Select(task => Errand(ask.player, task)).ToArray() });
        On("POST /citizens/assignTask", ask =>
        {
            var (player, task) = (ask.player, world.Find("tasks", "tasks", Named(ask.Text("citizenTaskID"), "task-")) ?? throw new Refused("no_such_task", "沒有這件差事。", "There is no such errand."));
            // One unfinished journey for each errand and player. When it has been completed, the
            // same errand can be given out again.
            if (player.journeys.Exists(journey => journey.task == task.Text("name") && !journey.completed)) throw new Refused("task_running", "已經有人去了。", "Somebody is on the way already.");
            var journey = new Player.Journey { id = NewId(), task = task.Text("name"), end = Now.AddMinutes(task.Int("minutes")) };
            foreach (var member in ask.body.List("team"))
            {
                // The client may name a citizen by the owned id, with "own-" in front as Citizens
                // sends it, or by the plain citizenID if the first is empty.
                var citizen = Named(member.Text("playerCitizenID") is { Length: > 0 } id ? id : member.Text("citizenID"), "own-");
                // A citizen must be known, owned, on no unfinished journey and not yet in this
                // team. The last test is needed by itself because the new journey joins
                // player.journeys only after the loop. Being back in time is not enough: until
                // completeTask is called, a citizen counts as away.
                if (world.Find("home", "citizens", citizen) is null || player.Has(citizen) == 0 || player.journeys.Exists(other => !other.completed && other.citizens.Contains(citizen)) || journey.citizens.Contains(citizen)) throw new Refused("citizen_busy", "這位街坊沒有空。", "This neighbour is busy.");
                journey.citizens.Add(citizen);
                // Ids that the world does not know are dropped. The rest are paid for at
                // departure, one for each entry, so the same snack listed twice costs two.
                journey.snacks[citizen] = [.. member.List("items").Select(item => world.ItemById(item.Text("itemID")) ?? "").Where(item => item != "")];
                foreach (var snack in journey.snacks[citizen]) Take(player, snack, 1);
            }
            if (journey.citizens.Count == 0) throw new Refused("no_team", "要有人去才行。", "Somebody has to go.");
            player.journeys.Add(journey);
            return null;
        });
        On("POST /citizens/completeTask", ask =>
        {
            // Finished journeys are not found, so a second call for the same one is refused and
            // rewards are given once. The mark is set below before anything is handed out.
            var journey = ask.player.journeys.Find(journey => journey.id == ask.Text("playerCitizenTaskID") && !journey.completed) ?? throw new Refused("no_such_task", "沒有這件差事。", "There is no such errand.");
            if (journey.end > Now) throw new Refused("task_running", "他們還沒回來。", "They are not back yet.");
            journey.completed = true;
            var events = world.Find("tasks", "tasks", journey.task).List("events").ToList();
            return new JsonObject
            {
                ["events"] = journey.citizens.Select(citizen =>
                {
                    // Each citizen draws separately from the errand's events, so a team of three
                    // brings three rewards, and the same event may come up more than once.
                    var happened = events[_chance.Next(events.Count)];
                    var rewards = Give(ask.player, WorldData.Amounts(happened["rewards"]));
                    return (JsonNode)new JsonObject
                    {
                        // The rewards appear twice in the answer, and the second place needs a
                        // copy because the node already has a parent.
                        ["citizenID"] = citizen, ["rewards"] = rewards,
                        ["branch"] = new JsonObject { ["_id"] = happened.Text("en"), ["valid"] = true, ["nextDepth"] = 0, ["images"] = new JsonArray(), ["rewards"] = rewards.DeepClone(), ["name"] = happened.Text("en"), ["displayName"] = happened.Both(), ["text"] = happened["text"].Both(), ["citizenTaskEventID"] = journey.task, ["imageAddress"] = "" },
                    };
                }).ToArray(),
            };
        });
    }

    JsonNode Errand(Player player, JsonNode task)
    {
        // Only a journey still under way is shown. Without one, playerTask is null and the errand
        // can be given out.
        var journey = player.journeys.FindLast(journey => journey.task == task.Text("name") && !journey.completed);
        return new JsonObject
        {
            ["_id"] = "task-" + task.Text("name"), ["valid"] = true, ["images"] = new JsonArray(WorldData.Picture(task)), ["instructions"] = task["how"].Both(), ["name"] = task.Text("name"), ["displayName"] = task.Both(), ["durationMins"] = task.Int("minutes"), ["description"] = task["about"].Both(),
            ["rewardHiglights"] = task.Texts("highlights").Select(item => (JsonNode)new JsonObject { ["itemID"] = WorldData.Id(item), ["itemName"] = item, ["count"] = 1 }).ToArray(),
            ["playerTask"] = journey is null ? null : new JsonObject
            {
                ["_id"] = journey.id, ["playerID"] = player.playerID, ["citizenTaskID"] = "task-" + journey.task, ["endTime"] = journey.end.Mark(), ["completed"] = false,
                ["teams"] = journey.citizens.Select(name => (JsonNode)new JsonObject { ["citizenID"] = name, ["playerCitizenID"] = "own-" + name, ["citizen"] = CitizenBlueprint(name), ["items"] = journey.snacks[name].Select(snack => (JsonNode)new JsonObject { ["itemID"] = WorldData.Id(snack), ["count"] = 1 }).ToArray() }).ToArray(),
            },
        };
    }

    JsonObject CitizenBlueprint(string name)
    {
        var citizen = world.Find("home", "citizens", name)!;
        // The values are copied because the node belongs to the world's own tree and cannot hang
        // in a second one.
        return new()
        {
            ["_id"] = name, ["valid"] = true, ["sold"] = true, ["withdrawn"] = false, ["locked"] = false, ["images"] = new JsonArray(WorldData.Picture(citizen)), ["name"] = citizen.Text("en"), ["type"] = "citizen", ["collectionName"] = world["home"]["citizenFamily"].Text("name"), ["imageURL"] = WorldData.Picture(citizen),
            ["partData"] = new JsonObject(citizen.List("traits").Select(trait => KeyValuePair.Create(trait["name"].Text("en"), (JsonNode?)trait["value"].Text("en")))), ["data"] = citizen["values"]?.DeepClone() ?? new JsonObject(), ["nftID"] = $"{citizen.Text("zh")} {citizen.Text("en")}", ["mintAddress"] = "", ["chainName"] = "", ["sequence"] = 0, ["reserved"] = false, ["description"] = citizen["about"].Both(),
        };
    }

    /// <summary>
    /// Goes through the world's citizens and not the player's items, so the order is the world's,
    /// and someone owned twice appears once.
    /// </summary>
    JsonArray Citizens(Player player) => world["home"].List("citizens").Select(citizen => citizen.Text("name")).Where(name => player.Has(name) > 0).Select(name => (JsonNode)new JsonObject
    {
        ["_id"] = "own-" + name, ["status"] = player.journeys.Exists(journey => !journey.completed && journey.citizens.Contains(name)) ? "task" : "", ["playerID"] = player.playerID, ["citizen"] = CitizenBlueprint(name),
    }).ToArray();

    // ---- wallets

    void Wallets()
    {
        JsonNode Check(Player player) => new JsonObject { ["success"] = 1, ["url"] = $"{address}/wallet?ticket={ProviderToken(player.id)}", ["playerWallets"] = player.wallets.Select(wallet => (JsonNode)new JsonObject { ["_id"] = wallet.id, ["address"] = wallet.address, ["type"] = "metamask" }).ToArray() };
        On("POST /player-wallets/check", ask => Check(ask.player));
        On("POST /player-wallets/add", ask =>
        {
            // The client must hash the same text, player id, word and address joined by colons,
            // and send it as small hex letters, since the comparison is byte for byte.
            var proof = MD5.HashData(Encoding.UTF8.GetBytes($"{ask.player.id}:{WalletWord}:{ask.Text("address")}"));
            if (!CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(Convert.ToHexStringLower(proof)), Encoding.UTF8.GetBytes(ask.Text("hash"))))
                throw new Refused("wrong_wallet", "錢包沒有確認。", "The wallet has not agreed.");
            AddWallet(ask.player, ask.Text("address"));
            return null;
        });
        On("DELETE /player-wallets/delete/", ask =>
        {
            ask.player.wallets.RemoveAll(wallet => wallet.id == ask.Text("id"));
            return null;
        });
    }

    /// <summary>Shared with the client, which proves by it who wants a wallet linked.</summary>
    static readonly string WalletWord = Environment.GetEnvironmentVariable("STREETLORE_WALLET_WORD") is { Length: > 0 } set ? set : "paper-boat";

    /// <summary>
    /// An address that this player already has is passed over, so linking twice does no harm.
    /// Addresses are compared exactly, capitals included.
    /// </summary>
    void AddWallet(Player player, string wallet) { if (player.wallets.TrueForAll(known => known.address != wallet)) player.wallets.Add(new() { id = NewId(), address = wallet }); }

    /// <summary>From the wallet's own page, for the player whose ticket it has.</summary>
    internal bool LinkWallet(string ticket, string wallet) => _store.Do(() =>
    {
        // The order matters: the ticket is decoded only after IsProviders has accepted it, because
        // FromHexString throws on text that is not hex. The part before the first dot is the
        // player's id in hex.
        if (wallet == "" || !IsProviders(ticket) || _store.Find<Player>(Encoding.UTF8.GetString(Convert.FromHexString(ticket.Split('.')[0]))) is not { } player) return false;
        AddWallet(player, wallet);
        return true;
    });
}
