/*
 * Asks the server for each listed answer and walks the JSON beside the record type that is meant
 * to read it. FindUnread fetches, Look compares keys with public fields, and RecordIn decides
 * whether a field's type is a record to descend into. What has no matching field is gathered as
 * "Type.key" in one sorted set, so a key repeated across a long list is named once, and the test
 * passes when that set is empty.
 */
using System.Collections;
using System.Reflection;

namespace Streetlore.Tests;

/// <summary>A key that no record reads is a misspelt one, or work for nothing.</summary>
public class UnreadKeys : WithServer
{
    /// <summary>
    /// An empty Key hands the whole result to Look; otherwise only the part under that key is
    /// compared.
    /// </summary>
    static readonly (string Path, string Key, Type Record)[] Answers =
    [
        ("/qimapi/gameData", "", typeof(mGameData)), ("/players/profile", "", typeof(mAuth)), ("/game/shops", "shops", typeof(mShop)),
        ("/game/shopItems?shopID=shop-ho_stall", "shopItems", typeof(mShopItem)),
        ("/game/shopDraws?shopID=shop-street_capsules", "shopItems", typeof(mDrawShop)),
        ("/game/drawList?drawID=draw-street_capsules", "drawList", typeof(mDrawList)), ("/retails/get", "", typeof(mRetailData)),
        ("/players/gifts", "gifts", typeof(mGift)), ("/qimapi/latestNews", "latestNews", typeof(mNews)),
        ("/game/campaignIcons", "campaigns", typeof(mCampaignIcon)),
        ("/points/buildings", "buildings", typeof(mBuildingNews)), ("/merchants/snapCampaigns", "campaigns", typeof(mSnapCampaign)),
        ("/merchants/snapMissions?campaignID=snap-photo_walk", "missions", typeof(mSnapCampaignDetail)),
        ("/game/missionStatus", "missions", typeof(mMissionStatus)), ("/game/rooms", "", typeof(mBoxHomeRoomData)),
        ("/game/room?roomCode=MILLIE08", "", typeof(mBoxHomeOtherProfileData)), ("/citizens/tasks", "tasks", typeof(mNftTask)),
        ("/fans/playerFans", "fans", typeof(mPlayerSuperFans)), ("/fans/playerContents?fanID=fan-dodo", "contents", typeof(mFansContent)),
        ("/fans/playerQuizzes?fanID=fan-dodo", "", typeof(mFansQuizResponse)),
        ("/points/events?latitude=22.3&longitude=114.1", "", typeof(mMapEvent)), ("/players/catalog", "catalog", typeof(mPlayerCatalog)),
    ];

    [Test]
    public void EverythingSaidIsHeard() => Assert.That(Task.Run(FindUnread).Result, Is.Empty);

    /// <summary>
    /// Task.Run in the test starts this away from the test's own thread, which blocks on Result.
    /// </summary>
    async Task<SortedSet<string>> FindUnread()
    {
        using var http = new HttpClient { BaseAddress = new(server.address) };
        http.DefaultRequestHeaders.Add("token", ApiService.accessToken);
        // Comes before the loop because some of the paths below ask about this same fan.
        await http.PostAsync("/fans/startFans", new StringContent("""{"fanIDs":["fan-dodo"]}"""));
        var unread = new SortedSet<string>();
        foreach (var (path, key, record) in Answers)
        {
            var result = Json.ReadObject(await http.GetStringAsync(path))["result"];
            // With a key, the result must be a JSON object, or the cast throws and the test fails.
            Look(record, key == "" ? result : ((JsonObject)result!)[key], unread);
        }
        return unread;
    }

    /// <summary>
    /// A list is walked with the same type for each item; any other node that is not an object ends
    /// the descent.
    /// </summary>
    static void Look(Type type, object? node, SortedSet<string> unread)
    {
        if (node is JsonList list) foreach (var item in list) Look(type, item, unread);
        if (node is not JsonObject dict || type == typeof(mLocaleText)) return;
        // A field is known by the names in its KeyAttribute, or by its own name without one. A
        // lookup allows two fields to share a key, where a dictionary would throw.
        var fields = type.GetFields(BindingFlags.Public | BindingFlags.Instance)
            .SelectMany(field => (field.GetCustomAttribute<KeyAttribute>()?.Names ?? [field.Name]).Select(key => (key, field.FieldType)))
            .ToLookup(entry => entry.key, entry => entry.FieldType);
        // An unknown key under mNpc is passed over, but its known keys are still followed.
        foreach (var (key, value) in dict)
            if (!fields.Contains(key) && type != typeof(mNpc)) unread.Add($"{type.Name}.{key}");
            else if (fields.Contains(key) && RecordIn(fields[key].First()) is { } inner) Look(inner, value, unread);
    }

    /// <summary>The record in a field, or in its list.</summary>
    static Type? RecordIn(Type type)
        => type.IsGenericType && typeof(IList).IsAssignableFrom(type) ? RecordIn(type.GetGenericArguments()[0]) : type.IsClass
            && type.Namespace == "Streetlore" && !type.Name.StartsWith("JsonObject")
            && type.GetMethods(BindingFlags.Public | BindingFlags.Instance | BindingFlags.Static | BindingFlags.FlattenHierarchy)
            .Any(method => method.Name == "Parse") ? type : null;
}
