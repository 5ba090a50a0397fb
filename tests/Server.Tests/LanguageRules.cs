/*
 * Checks that a player who chose Chinese or English is answered in that language, and that names
 * from the world data do not show where words belong. One test builds a long list of calls from
 * the loaded world and sends them all as one visitor. Each answer is flattened into places, texts
 * and the language due there. The patterns judge the pile only at the end, because whether a place
 * holds words is known once all answers are in.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Whoever plays in one language never meets the other, nor a name that only the game knows.</summary>
public partial class LanguageRules : ServerTest
{
    [TestCase("zh", "使用條款", "Terms")]
    [TestCase("en", "Terms", "使用條款")]
    public async Task APageInTheBrowserSpeaksAsTheGameDoes(string language, string said, string foreign)
    {
        // No player stands behind this client, so the query alone tells the language.
        using var browser = new HttpClient();
        Assert.That(await browser.GetStringAsync($"{server.address}/terms?lang={language}"), Does.Contain(said).And.Not.Contain(foreign));
    }

    /// <summary>
    /// The calls are built from these names, so the server under test has to know the same shops,
    /// stars and stages.
    /// </summary>
    static readonly WorldData World = new(Path.Combine(AppContext.BaseDirectory, "world"), "1.0.0");

    [GeneratedRegex(@"\p{IsCJKUnifiedIdeographs}")] private static partial Regex Chinese();
    /// <summary>
    /// Takes two neighbouring words of two letters or more, so a lone "OK" or "Tram 7" may stand in
    /// a Chinese text.
    /// </summary>
    [GeneratedRegex("[A-Za-z]{2,} [A-Za-z]{2,}")] private static partial Regex English();
    /// <summary>
    /// Finds "lucky_ticket", also inside "item-lucky_ticket", but not right after a colon.
    /// </summary>
    [GeneratedRegex(@"(?<!:)\b[a-z]+_\w+")] private static partial Regex InnerName();

    /// <summary>All that a player asks for, from every star, shop, neighbour and adventure of the world.</summary>
    /// <param name="home">Of another player.</param>
    static IEnumerable<(string Call, object? Body)> Questions(string home)
    {
        foreach (var call in new[]
        {
            "/qimapi/gameData", "/qimapi/appConfig", "/game/gameConfig", "/qimapi/latestNews", "/players/profile", "/players/gifts", "/players/catalog",
            "/points/buildings", "/points/events", "/retails/get", "/game/shops", "/game/campaignIcons", "/game/missionStatus", "/game/rooms",
            "/citizens/tasks", "/fans/playerFans", "/merchants/snapCampaigns", "/merchants/varloVote", "/game/room?roomCode=" + home,
        }) yield return ("GET " + call, null);
        foreach (var shop in World.Shops.shops)
            yield return ($"GET /game/{(shop.draw == "" ? "shopItems" : "shopDraws")}?shopID=shop-{shop.name}", null);
        foreach (var campaign in World.Campaigns.photoCampaigns)
            yield return ("GET /merchants/snapMissions?campaignID=snap-" + campaign.name, null);
        foreach (var neighbour in World.Home.neighbours)
            yield return ("GET /game/room?roomCode=" + neighbour.code, null);
        foreach (var star in World.Stars)
            foreach (var call in new[] { "playerContents", "playerQuizzes", "playerRanking" })
                yield return ($"GET /fans/{call}?fanID=fan-{star.name}", null);
        foreach (var stage in World.Stages.stages)
            foreach (var call in new[] { "/game/enterStage", "/points/codeStage" })
                yield return ("POST " + call, new { stageID = "stage-" + stage.name });
        // Both spellings of the coordinates are there, so one object serves both calls.
        var here = new { lat = 22.28795, lng = 114.16285, latitude = 22.28795, longitude = 114.16285 };
        yield return ("POST /points/map", here);
        yield return ("POST /points/adventures", new { points = Enumerable.Repeat(here, 3) });
    }

    [TestCase("zh")]
    [TestCase("en")]
    public async Task NobodyMeetsTheOtherLanguage(string language)
    {
        var home = (string)(await (await Guest()).Ask("GET /game/rooms"))!["rooms"]![0]!["code"]!;
        var visitor = await Guest();
        visitor.language = language;
        var name = (string)(await visitor.Ask("GET /players/profile"))!["player"]!["playerID"]!;
        // A refused call fails the test below, so the visitor is equipped for every stage before
        // asking.
        foreach (var stage in World.Stages.stages) await server.Equip(name, stage.name);
        var told = new List<(string Where, string Text, string Language)>();
        foreach (var (call, body) in Questions(home))
        {
            var answer = await visitor.Ask(call, body);
            Assert.That(answer, Is.Not.Null, $"{call}: {visitor.refusal}");
            // Without its query, a call is one place for all shops or stars, so words found in one
            // answer set the standard for the others.
            Read(answer, call.Split('?')[0], language, told);
        }
        told.RemoveAll(one => one.Where.EndsWith("supportLanguages name"));         // each language calls itself by its own name

        // Where there are words for one thing, there must be words for all.
        var places = told.Where(one => Chinese().IsMatch(one.Text) || English().IsMatch(one.Text)).Select(one => one.Where).ToHashSet();
        bool IsForeign(string text, string own) => (own == "en" ? Chinese() : English()).IsMatch(text);
        // The "and" binds before the "or": a foreign text is a fault anywhere, an inner name only
        // in a place where some answer had words. A field that holds nothing but identifiers
        // therefore passes.
        var faults = from one in told where IsForeign(one.Text, one.Language) || places.Contains(one.Where)
            && InnerName().IsMatch(one.Text) select $"{one.Where}: {one.Text}";
        Assert.That(faults.Distinct(), Is.Empty, string.Join('\n', faults.Distinct()));
    }

    /// <summary>Every text in an answer, with the keys that lead to it. Some answers carry others, written out as a text.</summary>
    static void Read(JsonNode? node, string where, string language, List<(string, string, string)> told)
    {
        // Entries share the place of their list, so they are judged together.
        if (node is JsonArray list)
            foreach (var entry in list) Read(entry, where, language, told);
        else if (node is JsonObject record)
            foreach (var (key, value) in record)
            {
                told.Add((where + " keys", key, language));
                // A key can change the language due below it: under "zh" Chinese is right even for
                // an English player, and "text" follows the "language" beside it. Other keys pass
                // on what they were given.
                var own = key is "zh" or "en" ? key : key == "text" ? record.Text("language", language) : language;
                Read(value, $"{where} {key}", own, told);
            }
        else if (node?.GetValueKind() == JsonValueKind.String)
        {
            // A text that opens like JSON is parsed and read at the same place; if it were not
            // JSON, the parser would throw and fail the test. Numbers, booleans and nulls are
            // passed over.
            var text = (string)node!;
            if (text.StartsWith('{') || text.StartsWith('[')) Read(JsonNode.Parse(text), where, language, told);
            else told.Add((where, text, language));
        }
    }
}
