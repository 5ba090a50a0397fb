/*
 * Serves the calls with which players load and save their rooms and keep an address book of rooms
 * to visit. A room holds its furniture and citizens as JSON text; saving builds that text anew
 * piece by piece through Placed and Living, and StillThere reads it back without items the world
 * no longer knows. After a save, and after MoveIn has furnished a new player, CountPlaced compares
 * what stands in all the player's rooms with what they own. RoomAt turns a door into a room and a
 * profile, looking first among the town's neighbours in the world data and then among players in
 * the store.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Where players live, and whom they visit.
partial class Calls
{
    /// <summary>
    /// MostPieces bounds each list of a save and, in CountPlaced, the sum over all rooms of a
    /// player. LongestRoom is the highest value of a coordinate, and MostWritten counts characters
    /// of the stored text.
    /// </summary>
    const int MostPieces = 400, MostFriends = 200, LongestRoom = 100, MostWritten = 150_000;

    void Rooms()
    {
        On("GET /game/rooms", ask => new { rooms = ask.player.rooms.Select(room => Room(ask.player, room)) });
        On("GET /game/room", ask => RoomAt(ask.Query("roomCode").Trim(), ask.language) is { } found
            ? new { room = found.Room, profile = found.Profile }
            : new { room = (object)new { code = "" }, profile = (object)new { } });         // the address book says so itself
        On("POST /game/saveRoom", ask =>
        {
            // A room answers to its own id, which NewId made, or to the roomID it has in the world
            // data. The search stays within the caller's rooms, so nobody can save into another
            // player's.
            var room = ask.player.rooms.Find(room => room.id == ask.Text("roomID") || room.roomID == ask.Text("roomID"))
                ?? throw new Refused("no_such_room", "這不是你的房間。", "That is not your room.");
            // Counting first refuses an overlong list before each piece is looked up and written.
            if (ask.body.List("furnitureData").Count() > MostPieces || ask.body.List("citizenData").Count() > MostPieces) throw RoomFull;
            // Without an array the stored furniture stays as it is, while an empty array clears
            // the room. The same goes for citizens below.
            if (ask.body["furnitureData"] is JsonArray furniture)
                room.furniture = Wire.Write(furniture.Select(piece => Placed(ask.player, piece)).ToList());
            if (ask.body["citizenData"] is JsonArray citizens)
                room.citizens = Wire.Write(citizens.Select(citizen => Living(ask.player, citizen)).ToList());
            // The number of pieces does not bound the text, since each may carry up to twenty
            // interact texts, so furniture and citizens are measured together as well.
            if (room.furniture.Length + room.citizens.Length > MostWritten) throw RoomFull;
            room.changed = Now;
            // This reads the stored text of the rooms, so it has to follow both writes above.
            CountPlaced(ask.player);
            return null;
        });
        // A friend whose room is not found is left out of the reply but stays in the book, and
        // still counts towards MostFriends.
        On("GET /game/connections", ask => new
        {
            connections = from friend in ask.player.friends let found = RoomAt(friend.room, ask.language) where found is not null
                          select new
                          {
                              _id = friend.id,
                              ask.player.playerID,
                              friendID = friend.player,
                              type = "room",
                              data = new { playerRoomID = friend.room },
                              updatedAt = friend.since,
                              profile = found.Value.Profile,
                              room = found.Value.Room,
                          },
        });
        On("POST /game/addConnection", ask =>
        {
            var player = ask.player;
            var room = ask.Text("data");
            if (player.rooms.Exists(own => own.id == room)) throw new Refused("own_room", "這是你自己的家。", "That is your own home.");
            if (RoomAt(room, ask.language) is null) throw NobodyThere;
            if (player.friends.Count >= MostFriends) throw new Refused("book_full", "地址簿寫滿了。", "The address book is full.");
            // Adding a room that is already in the book changes nothing and is no error, so the
            // first entry keeps its id and date.
            if (!player.friends.Exists(friend => friend.room == room)) player.friends.Add(new()
            {
                id = NewId(),
                player = Short(ask.Text("friendID")),
                room = room,
                since = Now,
            });
            return null;
        });
        On("POST /game/removeConnection", ask =>
        {
            // An unknown id removes nothing and gets the same reply.
            ask.player.friends.RemoveAll(friend => friend.id == ask.Text("connectionID"));
            return null;
        });
    }

    static Refused RoomFull => new("room_full", "房間放不下了。", "The room is full.");
    static Refused NobodyThere => new("no_such_room", "沒有人住在這裡。", "Nobody lives here.");

    /// <summary>Rooms, furniture and the first neighbours, for somebody who has just arrived.</summary>
    void MoveIn(Player player)
    {
        // Start pieces are written in the shape that Placed and Living give to saved ones, so
        // StillThere reads both alike. The door code is the last eight characters of a new id, in
        // capitals; IsSame ignores case when it is typed in.
        foreach (var room in world.Home.rooms)
            player.rooms.Add(new()
            {
                id = NewId(),
                roomID = room.id,
                code = NewId()[^8..].ToUpperInvariant(),
                changed = Now,
                furniture = Wire.Write(room.start.Select(Piece)),
                citizens = Wire.Write(room.startCitizens.Select(Citizen)),
            });
        // RoomAt recognises a neighbour by this prefix and the code after it.
        foreach (var neighbour in world.Home.neighbours)
            player.friends.Add(new() { id = NewId(), player = neighbour.owner, room = "room-" + neighbour.code, since = Now });
        var starters = world.Home.citizens.Where(citizen => citizen.starter).Select(citizen => citizen.name);
        var placed = world.Home.rooms.SelectMany(room => room.start.Select(piece => piece.item).Concat(room.startCitizens));
        // Each starter counts once and each placed thing once more. A citizen who is a starter and
        // also stands in one room is given twice: one is away, and one remains in the bag.
        Give(player, starters.Concat(placed).CountBy(name => name).ToDictionary());
        // Only after Give, for CountPlaced refuses anything placed that the player does not hold.
        CountPlaced(player);
    }

    /// <summary>
    /// World data places furniture in cells, clients in coordinates: with x = 3, posX is three
    /// times HomeCell.
    /// </summary>
    static object Piece(Piece piece) => new
    {
        itemID = WorldData.Id(piece.item),
        data = new
        {
            itemID = WorldData.Id(piece.item),
            rota = piece.turn,
            posX = piece.x * WorldData.HomeCell,
            posY = piece.y * WorldData.HomeCell,
            posZ = piece.z * WorldData.HomeCell,
            interact = Array.Empty<string>(),
        },
    };
    static object Citizen(string name) => new { itemID = WorldData.Id(name), data = new { itemID = WorldData.Id(name) } };

    // ---- saving: only what a room can hold, and only what is the player's own

    object Placed(Player player, JsonNode? piece)
    {
        // The piece is built anew from known fields, so anything else that was sent is dropped. A
        // turn of 450 becomes 90 and -90 stays -90; a posX of -3 becomes 0 and one of 120 becomes
        // 100.
        var id = Owned(player, piece);
        var data = (piece as JsonObject)?["data"];
        return new
        {
            itemID = id,
            data = new
            {
                itemID = id,
                rota = data.Int("rota") % 360,
                posX = Within(data, "posX"),
                posY = Within(data, "posY"),
                posZ = Within(data, "posZ"),
                interact = data.Texts("interact").Take(20).Select(text => Short(text)),
            },
        };
    }

    /// <summary>No room is longer, and nothing stands before its walls: visitors would stumble over it.</summary>
    static double Within(JsonNode? data, string side) => Math.Clamp(data.Number(side), 0, LongestRoom);

    /// <summary>
    /// Citizens have no place of their own in a room, so just the item is kept.
    /// </summary>
    object Living(Player player, JsonNode? citizen)
    {
        var id = Owned(player, citizen);
        return new { itemID = id, data = new { itemID = id } };
    }

    /// <summary>
    /// The item must exist in the world and be among the player's holdings. How many there are is
    /// left to CountPlaced, which sees all rooms together.
    /// </summary>
    string Owned(Player player, JsonNode? piece)
        => world.ItemById(piece.Text("itemID")) is { } item && player.items.ContainsKey(item)
            ? piece.Text("itemID") : throw new Refused("not_yours", "你沒有這件東西。", "You don't have that.");

    /// <summary>What stands in a room cannot be in the bag as well.</summary>
    void CountPlaced(Player player)
    {
        // All rooms count, not just the one being saved: three chairs here and two there need five
        // of one's own.
        var pieces = player.rooms.SelectMany(room => StillThere(room.furniture).Concat(StillThere(room.citizens)));
        // StillThere has dropped items without a name in the world, so the lookup cannot give null
        // here.
        var placed = pieces.CountBy(piece => world.ItemById(piece.Text("itemID"))!).ToDictionary();
        if (placed.Values.Sum() > MostPieces) throw RoomFull;
        foreach (var (item, count) in placed)
            if (player.items.GetValueOrDefault(item)?.count is not { } own || own < count)
                throw new Refused("not_enough", $"{world.Item(item).zh}不夠。", $"Not enough: {world.Item(item).en}.");
        // Holdings that stand nowhere are set to 0 too; otherwise a piece taken out of a room
        // would never come back to the bag.
        foreach (var (item, holding) in player.items) holding.away = placed.GetValueOrDefault(item);
    }

    // ---- visiting

    object Room(Player owner, Player.Room room) => new
    {
        _id = room.id,
        owner.playerID,
        room.roomID,
        owner.name,
        room.code,
        updatedAt = room.changed,
        like = 0,
        citizenData = StillThere(room.citizens),
        furnitureData = StillThere(room.furniture),
    };

    /// <summary>Without what has left the world.</summary>
    IEnumerable<JsonNode> StillThere(string pieces)
        => JsonNode.Parse(pieces)!.AsArray().OfType<JsonNode>().Where(piece => world.ItemById(piece.Text("itemID")) is not null);

    (object Room, object Profile) NeighboursRoom(Neighbour neighbour, string language)
    {
        // A neighbour's room has to name one of the rooms in the world data.
        var room = world.Home.rooms.Called(neighbour.room)!;
        var owner = world.Person(neighbour.owner);
        return (new
        {
            _id = "room-" + neighbour.code,
            playerID = owner.name,
            roomID = room.id,
            name = neighbour.In(language),
            code = neighbour.code,
            updatedAt = Now.Date,
            like = neighbour.likes,
            citizenData = neighbour.citizens.Select(Citizen),
            furnitureData = neighbour.furniture.Select(Piece),
        }, new
        {
            _id = owner.name,
            playerID = owner.name,
            name = owner.In(language),
            gender = "male",
            profileImage = WorldData.Picture(owner.model),
            level = 1,
            reputation = 0,
        });
    }

    /// <summary>Codes are copied by hand.</summary>
    static bool IsSame(string code, string other) => string.Equals(code, other, StringComparison.OrdinalIgnoreCase);

    /// <summary>The people of the town, who are in everybody's address book.</summary>
    Neighbour? NeighbourAt(string code) => world.Home.neighbours.Find(one => IsSame(one.code, code));

    /// <param name="door">The id of a room, or the code of its door.</param>
    (object Room, object Profile)? RoomAt(string door, string language)
    {
        if (NeighbourAt(Named(door, "room-")) is { } known) return NeighboursRoom(known, language);
        // A player whose face is off is treated like a door behind which nobody lives.
        if (_store.Crowd.OwnerOf(door) is not { off: false } face || _store.Look<Player>(face.id) is not { } owner) return null;
        // OwnerOf also finds players by their player id, as rankings do, so the door still has to
        // match one of the owner's rooms by id or code.
        return owner.rooms.Find(room => room.id == door || IsSame(room.code, door)) is { } room ? (Room(owner, room), Face(face)) : null;
    }
}
