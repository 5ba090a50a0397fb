/*
 * Sends broken, oversized and nonsensical input to the server and checks that it is refused for a
 * proper reason or trimmed to fit. Most tests read the visitor's refusal after a call;
 * server_error there, or an unexpected line in said, means that the server stumbled. The last test
 * instead stores odd values and reads them back, partly through a second guest, to see what others
 * would get.
 */
namespace Streetlore.Tests;

/// <summary>Whatever arrives, the answer is one that a player can read.</summary>
public class InputRules : ServerTest
{
    /// <summary>
    /// One body for many calls: it gives their fields wrong types, huge or negative numbers, or ids
    /// that break off, and each call picks out the names it knows.
    /// </summary>
    const string Odd = """{"missionID":7,"points":[[]],"lat":"north","lng":1e300,"count":-1,"itemListID":"draw-","fanID":"fan-","fanIDs":[1,"x"],"quizID":"dodo/99999999999","changes":[{"row":1e9}],"team":[{"items":[{"count":1e9}]}],"furnitureData":[{}],"citizenData":[7],"retailRewardID":"/","fansContentID":"post-dodo-99","sCk":[],"actions":[{"type":"EatItem","itemLost":true}],"data":[{"itemID":"item-"}],"imageURLs":["file:///etc/passwd"],"type":"email","handle":"@"}""";

    /// <summary>
    /// In raw strings the escapes reach the server as written. Each is half of a surrogate pair:
    /// correct JSON by its grammar, but no valid text once decoded, first as a value and then as a
    /// property name.
    /// </summary>
    const string HalfALetter = """{"name":"\ud800"}""", HalfAName = """{"tutorialData":{"\udc00":1}}""";

    [TestCase("{}")]
    [TestCase(HalfALetter)]
    [TestCase(HalfAName)]
    [TestCase(Odd)]
    [TestCase("[]")]
    [TestCase("{")]
    [TestCase("""{"a":1,"a":2}""")]
    [TestCase("\u0000")]
    public async Task NoCallStumblesOverIt(string body)
    {
        foreach (var call in server.calls.Where(call => !call.EndsWith("disableAccount")))
        {
            // A new guest for each call, so that nothing one call has done can change the answer
            // to the next.
            var visitor = await Guest();
            // A call ending in a slash expects something after it and gets an x. GET calls go
            // without a body.
            await visitor.Ask(call.EndsWith('/') ? call + "x" : call, call.StartsWith("GET") ? null : body);
            Assert.That(visitor.refusal, Is.Not.EqualTo("server_error"), $"{call} {string.Join('\n', said)}");
        }
        // Calls that send out a code log it, so lines with 驗證碼 are expected; any other line fails
        // the test.
        Assert.That(said.Where(line => !line.Contains("驗證碼")), Is.Empty);
    }

    /// <summary>The game offers a hundred at a press, and one more with each: only the money may run out.</summary>
    [TestCase(100)]
    [TestCase(101)]
    public async Task SoManyCanBeAskedForInAShop(int count)
    {
        var visitor = await Guest();
        await visitor.Ask("POST /game/buyItem", new { itemListID = "good-ho_stall-milk_tea-5", count });
        Assert.That(visitor.refusal, Is.EqualTo("not_enough"));
    }

    [TestCase("/upload", "multipart/form-data", "no border")]
    [TestCase("/upload", "multipart/form-data; boundary=b", "--b\r\nnonsense")]
    [TestCase("/upload", "multipart/form-data; boundary=b", "--b\r\nContent-Disposition: form-data; name=f; filename=f\r\n\r\nhalf")]
    [TestCase("/pay", "application/x-www-form-urlencoded", "a&a&a&a")]
    [TestCase("/pay", "application/json", "{}")]
    public async Task AFormMayBeBrokenToo(string page, string type, string text)
    {
        using var http = new HttpClient(new HttpClientHandler { AllowAutoRedirect = false });
        // Repeating makes the form long as well as broken: a&a&a&a holds three separators, so 500
        // of them make 1,501 fields.
        using var form = new ByteArrayContent(System.Text.Encoding.UTF8.GetBytes(string.Concat(Enumerable.Repeat(text, 500))));
        form.Headers.TryAddWithoutValidation("Content-Type", type);
        var answer = await (await http.PostAsync(server.address + page, form)).Content.ReadAsStringAsync();
        Assert.That((answer.Contains("server_error"), said.Count), Is.EqualTo((false, 0)), string.Join('\n', said));
    }

    [Test]
    public async Task NobodyCountsThatFar()
    {
        var visitor = await Guest();
        var citizen = (string)(await visitor.Ask("GET /players/profile"))!["citizens"]![0]!["_id"]!;
        // Each count fits an int, but the two add up to 4,294,967,294, which does not. The team
        // must be refused for lacking the snacks, not pass on a sum that has wrapped round.
        var snacks = new[] { "lotus_bun", "milk_tea" }.Select(item => new { itemID = "item-" + item, count = int.MaxValue });
        await visitor.Ask("POST /citizens/assignTask",
            new { citizenTaskID = "task-buy_soy_sauce", team = new[] { new { playerCitizenID = citizen, items = snacks } } });
        Assert.That(visitor.refusal, Is.EqualTo("no_snack"));
        // Each of these characters takes three bytes in UTF-8, or six as a JSON escape, so the
        // body is far longer than its 60,000 characters.
        await visitor.Ask("POST /points/doCampaignPoint", new { pointID = new string('鿿', 60_000) });
        Assert.That(visitor.refusal, Is.EqualTo("too_long"));
    }

    [Test]
    public async Task OthersHaveNoUseForATokenOfNobody()
    {
        var visitor = new Visitor(server.address) { token = "0123456789abcdef" };
        await visitor.Ask("GET /players/profile");
        Assert.That(visitor.refusal, Is.EqualTo("invalid_token"));
        // The token is still the bad one, yet the answer names the unknown call: that comes before
        // any complaint about the token.
        await visitor.Ask("GET /no/such/call");
        Assert.That(visitor.refusal, Is.EqualTo("unknown_call"));
    }

    [Test]
    public async Task WhatOthersComeAcrossHasItsPlace()
    {
        var (visitor, other) = (await Guest(), await Guest());
        // Takes a room that has furniture, so that the piece sent back is one the player really
        // owns.
        var room = (await visitor.Ask("GET /game/rooms"))!["rooms"]!.AsArray().First(room => room!["furnitureData"]!.AsArray().Count > 0)!;
        var far = new { itemID = (string)room["furnitureData"]![0]!["itemID"]!,
            data = new { rota = 1e9, posX = -1e300, posY = 1e300, posZ = 2.5 } };
        Assert.That(await visitor.Ask("POST /game/saveRoom", new { roomID = (string)room["_id"]!, furnitureData = new[] { far } }),
            Is.Not.Null);
        var piece = (await other.Ask($"GET /game/room?roomCode={room["code"]}"))!["room"]!["furnitureData"]![0]!["data"]!;
        // Positions are held between bounds: -1e300 becomes 0, 1e300 becomes 100, and 2.5 stays.
        // The turn is taken modulo 360: 1,000,000,000 − 2,777,777 × 360 = 280.
        Assert.That(((double)piece["posX"]!, (double)piece["posY"]!, (double)piece["posZ"]!, (int)piece["rota"]!),
            Is.EqualTo((0d, 100d, 2.5, 280)));
        await visitor.Ask("POST /fans/sendContent", new { fanID = "fan-dodo", content = "so \n\n\u2028\n far" });
        var chat = (await other.Ask("GET /fans/playerContents?fanID=fan-dodo"))!["contents"]!.AsArray();
        Assert.That(chat.Count(entry => (string?)entry!["content"] == "so far"), Is.EqualTo(1), "nobody's chat is filled with empty lines");
        // One letter under 200 accents, then a sign that reverses the direction of writing. Two
        // accents may stay, and the sign must go.
        var tower = "a" + new string('\u0301', 200) + "\u202eb";
        await visitor.Ask("PUT /players/editProfile", new { name = tower });
        Assert.That((string?)(await visitor.Ask("GET /players/profile"))!["player"]!["name"], Is.EqualTo("a\u0301\u0301b"),
            "nor covered, nor turned round");
        // Read as a number, 09 would be the same as 9 and give one post two names, so the leading
        // zero is refused.
        await visitor.Ask("POST /fans/unlockContent", new { fansContentID = "post-dodo-09" });
        Assert.That(visitor.refusal, Is.EqualTo("no_such_post"), "one post has one name, and pays once");
    }
}
