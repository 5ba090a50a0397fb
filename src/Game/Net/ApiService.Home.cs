/*
 * Loads and saves the player's home, keeps its address book, sends citizens on tasks and links
 * wallets. Both ways of saving a room meet in SaveRoom, each adding the unchanged half from the
 * home that is open, so a home must be loaded first. AssignNftTask pairs citizens and items by
 * position and throws an ArgumentException, before asking anything, if there are fewer lists than
 * citizens. Packed turns two items of one kind into a single entry with count 2, and two different
 * ones into two entries with count 1.
 */
namespace Streetlore;

// The home, the citizens' tasks and wallets.
partial class ApiService
{
    public static Task<mBoxHomeRoomData> GetBoxHomeProfileData() => Ask("get /game/rooms", mBoxHomeRoomData.Parse);
    /// <summary>
    /// Looks up a room by its code, which is escaped because it is placed in the query.
    /// </summary>
    public static Task<mBoxHomeOtherProfileData> GetBoxHomeByCode(string roomId)
        => Ask("get /game/room?roomCode=" + Escape(roomId), mBoxHomeOtherProfileData.Parse);

    /// <summary>The server replaces both halves of a room together, so the half that has not changed goes along.</summary>
    public static Task SetBoxHomeFurnitureData(string? roomID, List<mBoxHomeFurnitureData>? furnitureData)
        => SaveRoom(roomID, furnitureData, OwnRoom().citizenData);
    /// <summary>
    /// The furniture is read from ownRoom at the moment of the call. A change to it must already be
    /// stored there, or this request sends the older furniture back.
    /// </summary>
    public static Task SetBoxHomeCitizenData(string? roomID, List<mBoxHomeCitizenData>? citizenData)
        => SaveRoom(roomID, OwnRoom().furnitureData, citizenData);

    /// <summary>
    /// A null list stays null, while an empty one is sent as an empty list. The element type
    /// decides which ToJson is used.
    /// </summary>
    static Task SaveRoom(string? roomID, List<mBoxHomeFurnitureData>? furniture, List<mBoxHomeCitizenData>? citizens)
        => Ask("post /game/saveRoom", ("roomID?", roomID), ("furnitureData?", furniture?.ConvertAll(ToJson)),
            ("citizenData?", citizens?.ConvertAll(ToJson)));

    /// <summary>
    /// Throws before a request is made if no home or no own room is there, so half a room is not
    /// sent by mistake.
    /// </summary>
    static mBoxHomeProfileData OwnRoom() => OpenHome.current?.ownRoom ?? throw new InvalidOperationException("No home is loaded.");

    // every key is written, also of what is absent
    static JsonObject ToJson(mBoxHomeFurnitureData thing) => new()
    {
        ["itemID"] = thing.itemID,
        ["data"] = thing.data is not { } at ? null : new JsonObject
        {
            ["itemID"] = at.itemID,
            ["rota"] = at.rota,
            ["posX"] = at.posX,
            ["posY"] = at.posY,
            ["posZ"] = at.posZ,
            ["interact"] = at.interact,
        },
    };
    /// <summary>
    /// A citizen without data is written with data set to null, so the key is there in both cases.
    /// </summary>
    static JsonObject ToJson(mBoxHomeCitizenData citizen)
        => new() { ["itemID"] = citizen.itemID, ["data"] = citizen.data is { } own ? new JsonObject { ["itemID"] = own.itemID } : null };

    /// <summary>
    /// The query is fixed to connections of type room; the calls that add and remove leave the type
    /// to the caller.
    /// </summary>
    public static Task<mBoxOneHomeFdsData> GetBoxHomeAddressBook() => Ask("get /game/connections?type=room", mBoxOneHomeFdsData.Parse);
    public static Task AddBoxHomeToAddressBook(string? type, string? data, string? friendID)
        => Ask("post /game/addConnection", ("type?", type), ("data?", data), ("friendID?", friendID));
    /// <summary>
    /// Wants the id of the connection, not the friendID that was used to add it.
    /// </summary>
    public static Task RemoveBoxHomeToAddressBook(string? type, string? connectionID)
        => Ask("post /game/removeConnection", ("type?", type), ("connectionID?", connectionID));

    // ---- citizens on their way

    public static Task<List<mNftTask>> GetNftTasks() => Ask("get /citizens/tasks", List("tasks", mNftTask.ParseAll));
    /// <summary>
    /// Takes the playerCitizenTaskID, a different field from the citizenTaskID that AssignNftTask
    /// sends.
    /// </summary>
    public static Task<mNftTaskResult> CompleteNftTask(string playerCitizenTaskID)
        => Ask("post /citizens/completeTask", mNftTaskResult.Parse, ("playerCitizenTaskID", playerCitizenTaskID));

    /// <param name="items">For each citizen, at the same place, what it takes along.</param>
    public static Task AssignNftTask(string citizenTaskID, List<mCitizen> citizens, List<List<mItem>> items)
        => items.Count < citizens.Count ? throw new ArgumentException("Each citizen needs a list of items.")
            : Ask("post /citizens/assignTask", ("citizenTaskID", citizenTaskID), ("team", citizens.Select((citizen, i) => new JsonObject
            {
                ["citizenID"] = citizen.citizen.id, ["playerCitizenID"] = citizen.id, ["items"] = Packed(items[i]),
            }).ToList()));

    /// <summary>A pair of one kind counts as two of it.</summary>
    static List<JsonObject> Packed(List<mItem> items)
        => items is [var one, var other, ..] && one.itemID == other.itemID ? [Counted(one.itemID, 2)]
            : items.ConvertAll(item => Counted(item.itemID, 1));

    // ---- wallets

    public static Task<mPlayerWalletCheck> CheckPlayerWallet() => Ask("post /player-wallets/check", mPlayerWalletCheck.Parse);
    /// <param name="hash">Proof that the address belongs to this player.</param>
    public static Task LinkMetaMask(string address, string hash) => Ask("post /player-wallets/add", ("address", address), ("hash", hash));
    /// <summary>
    /// The id is part of the path here, so it is escaped to keep a slash in it from changing the
    /// address.
    /// </summary>
    public static Task UnlinkMetaMask(string walletId) => Ask("delete /player-wallets/delete/" + Escape(walletId));
}
