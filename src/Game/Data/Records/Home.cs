/*
 * Holds the player's home rooms as the server sends them: the room itself, the citizens and
 * furniture placed in it, and the connections to friends with their profiles and rooms. The friend
 * records come in two similar shapes that differ in how they carry rooms, so they cannot stand in
 * for each other.
 */
namespace Streetlore;

public sealed class mBoxHomeRoomData : mRecord<mBoxHomeRoomData>
{
    public List<mBoxHomeProfileData> rooms = [];
}

public sealed class mBoxHomeProfileData : mRecord<mBoxHomeProfileData>
{
    public string? _id;
    public string? playerID;
    [Own] public bool self;
    public string? roomID;
    public string? name;
    public string? code;
    public string? updatedAt;
    public List<mBoxHomeCitizenData> citizenData = [];
    public List<mBoxHomeFurnitureData> furnitureData = [];
    public int like;
    [Own] public bool likeBool;

    /// <summary>
    /// Without the check for an empty playerID, a room without an owner would count as the player's
    /// own while ViewModel.PlayerID is empty too. ViewModel must therefore know the player before
    /// rooms are parsed, since self is not worked out again. likeBool becomes true whatever the
    /// JSON holds.
    /// </summary>
    protected override void Parsed(JsonObject dict) => (self, likeBool) = (playerID.NotEmpty() && playerID == ViewModel.PlayerID, true);
}

public sealed class mBoxHomeCitizenData : mRecord<mBoxHomeCitizenData>
{
    public string? itemID;
    [Required] public mBoxHomeCitizenItem data = null!;
}

public sealed class mBoxHomeCitizenItem : mRecord<mBoxHomeCitizenItem>
{
    public string? itemID;
}

public sealed class mBoxHomeFurnitureData : mRecord<mBoxHomeFurnitureData>
{
    public string? itemID;
    [Required] public mBoxHomeFurnitureItem data = null!;
}

public sealed class mBoxHomeFurnitureItem : mRecord<mBoxHomeFurnitureItem>
{
    public string? itemID;
    public int rota;
    public float posX;
    public float posY;
    public float posZ;
    public List<string?> interact = [];
}

public sealed class mBoxHomeOtherProfileData : mRecord<mBoxHomeOtherProfileData>
{
    public mBoxHomeProfileData room = null!;
    public mPlayer profile = null!;
}

public sealed class mBoxHomeplayerRoomID : mRecord<mBoxHomeplayerRoomID>
{
    public string? playerRoomID;
}

public sealed class mBoxOneHomeFdsData : mRecord<mBoxOneHomeFdsData>
{
    public List<mBoxOneHomeFdData> connections = [];
}

/// <summary>
/// Here "room" is a single object, while mBoxHomeFdData reads a list under the same name.
/// </summary>
public sealed class mBoxOneHomeFdData : mRecord<mBoxOneHomeFdData>
{
    public string? _id;
    public string? playerID;
    public string? friendID;
    public string? type;
    public mBoxHomeplayerRoomID data = null!;
    public string? updatedAt;
    public mPlayer profile = null!;
    public mBoxHomeProfileData room = null!;
}

public sealed class mBoxHomeFdsData : mRecord<mBoxHomeFdsData>
{
    public List<mBoxHomeFdData> connections = [];
}

public sealed class mBoxHomeFdData : mRecord<mBoxHomeFdData>
{
    public string? _id;
    public string? playerID;
    public string? friendID;
    public string? type;
    public mBoxHomeplayerRoomID data = null!;
    public string? updatedAt;
    public mPlayer profile = null!;
    /// <summary>
    /// A list that starts out empty, so check its count before taking a first room.
    /// </summary>
    public List<mBoxHomeProfileData> room = [];
}
