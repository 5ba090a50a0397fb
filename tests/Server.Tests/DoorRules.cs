/*
 * Drives a running server over HTTP and checks whom and what it lets in: foreign pages, passwords,
 * codes, sign-in confirmations, payments, pictures and referrals. Players come from Guest or a new
 * Visitor, which keeps its token and, in refusal, the reason why its last call was turned down.
 * Through ServerTest the tests share now, the clock they push forward instead of waiting, and
 * said, the logged lines from which they read codes meant for mail or phone. The steps of a test
 * build on one another, so their order matters.
 */
using System.Net;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Who comes in, and who does not.</summary>
public class DoorRules : ServerTest
{
    /// <summary>
    /// The request is the same in each case but for one header. The last case, localhost without a
    /// port, shows that setting a Host is not refused as such.
    /// </summary>
    [TestCase("Origin", "https://elsewhere.example", 403)]
    [TestCase("Origin", "null", 403)]                                   // a page from a file, or one that hides
    [TestCase("Host", "streetlore.elsewhere.example", 403)]             // another name that leads here
    [TestCase("Host", "localhost", 200)]
    public async Task PagesOfOthersStayOut(string header, string value, int status)
    {
        using var http = new HttpClient();
        using var request = new HttpRequestMessage(HttpMethod.Get, server.address + "/utility/now");
        // Sends the value as it stands. A changed Host alters the header alone: the connection
        // still goes to server.address.
        request.Headers.TryAddWithoutValidation(header, value);
        Assert.That((int)(await http.SendAsync(request)).StatusCode, Is.EqualTo(status));
    }

    /// <summary>Each of them wants the usual port, and none must end for want of it.</summary>
    [Test]
    public async Task SeveralGamesMayBeginAtOnce()
    {
        // The port must be read before the server goes, and the server must go before the six
        // start, so that the port is free and they race for it.
        var usual = new Uri(server.address).Port;
        await server.DisposeAsync();
        // Task.Run lets the starts overlap, so they can collide over the port. One game at most
        // can hold it and orAnyPort lets the others settle elsewhere; an exception in any start
        // would come out of WhenAll and fail the test.
        var games = await Task.WhenAll(Enumerable.Range(0, 6)
            .Select(_ => Task.Run(() => GameServer.Start(new() { port = usual, orAnyPort = true, log = _ => { } }))));
        Assert.That(games.Select(game => game.address), Is.Unique);
        foreach (var game in games) await game.DisposeAsync();
    }

    /// <summary>
    /// The handle has a capital S, while the tests below also write it small: both spellings must
    /// lead to the same account.
    /// </summary>
    static readonly object Sunny = new { type = "email", handle = "Sunny@firefly.example", password = "lantern-4" };

    /// <summary>
    /// The tenth wrong guess still hears wrong_login, the try after it too_many_tries, and 16
    /// minutes later the same login works. The login before the guesses shows that the account is
    /// there, so wrong_login can speak of the password alone.
    /// </summary>
    [Test]
    public async Task APasswordOpensItsAccountAndGuessingEnds()
    {
        await new Visitor(server.address).Arrive(Sunny);
        var visitor = new Visitor(server.address);
        Assert.That(await visitor.Ask("POST /qimapi/login", Sunny), Is.Not.Null);
        for (var i = 0; i < 10; i++)
            await visitor.Ask("POST /qimapi/login", new { type = "email", handle = "sunny@firefly.example", password = "guess-" + i });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_login"));
        await visitor.Ask("POST /qimapi/login", Sunny);
        Assert.That(visitor.refusal, Is.EqualTo("too_many_tries"), "also with the right one");
        now = now.AddMinutes(16);
        Assert.That(await visitor.Ask("POST /qimapi/login", Sunny), Is.Not.Null);
        Assert.That(string.Join('\n', said), Does.Not.Contain("lantern-4"));
    }

    [Test]
    public async Task GuessesThatComeAllAtOnceAreCountedToo()
    {
        await new Visitor(server.address).Arrive(Sunny);
        async Task<string> Guess(int i)
        {
            // The refusal is kept in the visitor, so each guess takes its own; in a shared one the
            // parallel answers would overwrite each other.
            var visitor = new Visitor(server.address);
            await visitor.Ask("POST /qimapi/login", new { type = "email", handle = "sunny@firefly.example", password = "guess-" + i });
            return visitor.refusal;
        }
        // Of 25 guesses sent together exactly ten may be judged as passwords, as many as one after
        // another. A server that looked at the count first and raised it only after checking the
        // password would let more through.
        var answers = await Task.WhenAll(Enumerable.Range(0, 25).Select(Guess));
        Assert.That(answers.Count(answer => answer == "wrong_login"), Is.EqualTo(10));
    }

    /// <summary>One press makes one player, be it a guest or somebody with an address.</summary>
    [Test]
    public async Task WhoHasNotHeardOfTheirAccountIsLetIn()
    {
        var visitor = new Visitor(server.address);
        foreach (var (mark, account) in new[] { ("press-1", Sunny), ("press-2", new { }) })
        {
            // The third argument of Ask marks the press. The same mark twice plays a player whose
            // first answer got lost: the second must name the same player, but with a new token.
            var lost = (await visitor.Ask("POST /qimapi/register", account, mark))!;
            var again = (await visitor.Ask("POST /qimapi/register", account, mark))!;
            Assert.That((string)again["player"]!["_id"]!, Is.EqualTo((string)lost["player"]!["_id"]!));
            Assert.That((string)again["token"]!, Is.Not.EqualTo((string)lost["token"]!));
        }
        // With a new mark the same address is no repeat but a second registration, and is refused.
        await visitor.Ask("POST /qimapi/register", Sunny, "another press");
        Assert.That(visitor.refusal, Is.EqualTo("account_exists"));
    }

    [Test]
    public async Task AForgottenPasswordIsReplacedByACodeFromTheMail()
    {
        var old = await new Visitor(server.address).Arrive(Sunny);
        var visitor = new Visitor(server.address);
        const string email = "sunny@firefly.example";
        await visitor.Ask("POST /reset-password/request", new { email });
        Assert.That((bool)(await visitor.Ask("POST /reset-password/request", new { email }))!["cooldown"]!, "not twice in a moment");
        // Single throws unless exactly one line names the address, so it also proves that the
        // request under cooldown sent no second code. The code is the last six characters of that
        // line.
        var code = said.Single(line => line.Contains(email))[^6..];
        // Picks a code that is sure to be wrong: 000000, or 000001 if the real one happens to be
        // 000000.
        await visitor.Ask("POST /reset-password/verify", new { email, code = code == "000000" ? "000001" : "000000" });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_code"));
        Assert.That(await visitor.Ask("POST /reset-password/update", new { email, code, password = "new-lantern" }), Is.Not.Null);
        Assert.That(await visitor.Ask("POST /qimapi/login", new { type = "email", handle = email, password = "new-lantern" }), Is.Not.Null);
        await old.Ask("GET /players/profile");
        Assert.That(old.refusal, Is.EqualTo("invalid_token"), "whoever was in with the old password is out");
        await visitor.Ask("POST /reset-password/update", new { email, code, password = "once-more" });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_code"), "a code serves once");

        await visitor.Ask("POST /reset-password/request", new { email });
        // Two lines name the address by now, the used code's and the new one's, so Last takes the
        // newer where Single would throw.
        code = said.Last(line => line.Contains(email))[^6..];
        // Eleven minutes outlast the code. The verify call says so with expired, while update
        // refuses it like a wrong one.
        now = now.AddMinutes(11);
        Assert.That((bool)(await visitor.Ask("POST /reset-password/verify", new { email, code }))!["expired"]!);
        await visitor.Ask("POST /reset-password/update", new { email, code, password = "too-late" });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_code"), "nobody wonders why nothing happens");
    }

    /// <summary>Ten codes with five guesses each. Whether there is an account cannot be heard from any answer.</summary>
    [Test]
    public async Task NobodyGuessesTheCodesOfAnAddressAllDay()
    {
        await new Visitor(server.address).Arrive(Sunny);
        var visitor = new Visitor(server.address);
        // Strings together every answer and refusal of eleven rounds, so that two addresses can be
        // compared as text. A null answer adds nothing, and the refusal belongs to the call before
        // it, as an interpolated string is filled from left to right.
        async Task<string> Answers(string email)
        {
            var answers = "";
            for (var i = 0; i < 11; i++)
            {
                answers += $"{await visitor.Ask("POST /reset-password/request", new { email })}{visitor.refusal}";
                // Asks again in the same moment, so that the answer during the cooldown is
                // compared as well.
                answers += $"{await visitor.Ask("POST /reset-password/request", new { email })}{visitor.refusal}";
                answers += $"{await visitor.Ask("POST /reset-password/verify", new { email, code = "" })}{visitor.refusal}";
                // Moves past the cooldown before the next round. A whole run takes 11 × 31 = 341
                // seconds.
                now = now.AddSeconds(31);
            }
            return answers;
        }
        // In the eleventh round both requests meet the limit, and the empty code is merely wrong.
        Assert.That(await Answers("sunny@firefly.example"), Does.EndWith("limit_reached" + "limit_reached" + "wrong_code"));
        // Starts both runs on a fresh day at midnight, and their 682 seconds together stay within
        // it. The second address used up its requests the day before; unless its count began anew,
        // the two texts would differ.
        now = now.AddDays(1).Date;
        Assert.That(await Answers("nobody@firefly.example"), Is.EqualTo(await Answers("sunny@firefly.example")));
    }

    [Test]
    public async Task ACodeDiesAfterFiveWrongGuesses()
    {
        var visitor = await Guest();
        await visitor.Ask("POST /qimapi/verify", new { phone = "+85291234567" });
        var code = said.Single(line => line.Contains("+852"))[^6..];
        // Five wrong guesses use the code up, so the sixth try is refused although it brings the
        // right one.
        for (var i = 0; i < 5; i++) await visitor.Ask("POST /qimapi/otp", new { code = "x" });
        await visitor.Ask("POST /qimapi/otp", new { code });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_code"));
    }

    [Test]
    public async Task ACouponsPasswordCannotBeTriedOut()
    {
        var visitor = await Guest();
        await visitor.Ask("POST /retail-coupons/redeem", new { couponName = "third_scoop" });
        var pCouponID = (string)(await visitor.Ask("GET /players/profile"))!["coupons"]!["validCoupons"]![0]!["_id"]!;
        // Tries 0000 to 0004, none of them the right 3333. The fifth still hears wrong_code; the
        // sixth, though right, meets the limit, which is gone a day later.
        for (var i = 0; i < 5; i++) await visitor.Ask("POST /players/couponCode", new { pCouponID, useCode = $"000{i}" });
        Assert.That(visitor.refusal, Is.EqualTo("wrong_code"));
        await visitor.Ask("POST /players/couponCode", new { pCouponID, useCode = "3333" });
        Assert.That(visitor.refusal, Is.EqualTo("limit_reached"), "else one could go on guessing");
        now = now.AddDays(1);
        Assert.That(await visitor.Ask("POST /players/couponCode", new { pCouponID, useCode = "3333" }), Is.Not.Null);
    }

    [Test]
    public async Task AProvidersPageLetsInWhomItNames()
    {
        // Redirects are not followed: the Location is itself what the tests look at, and nobody
        // needs to listen at the back address.
        using var http = new HttpClient(new HttpClientHandler { AllowAutoRedirect = false });
        async Task<string> Press(string page, string answer, params (string Name, string Value)[] fields)
        {
            var form = new Dictionary<string, string> { ["answer"] = answer, ["back"] = "http://127.0.0.1:9/door/" };
            // The indexer replaces what is there, so a caller may bring a back of its own; Add
            // would throw on the key that is already set.
            foreach (var (name, value) in fields) form[name] = value;
            return (await http.PostAsync(server.address + page, new FormUrlEncodedContent(form))).Headers.Location!.ToString();
        }

        Assert.That(await Press("/signin/google", "cancelled"), Does.EndWith("error=cancelled"));
        // Uri.ToString shows escaped letters in readable form, so the address can be compared as
        // it was sent, even if the header carries it percent-encoded.
        Assert.That(await Press("/pay", "cancelled", ("back", "http://127.0.0.1:9/門/")), Does.StartWith("http://127.0.0.1:9/門/?"));
        // What follows token= is the confirmation, and it serves as the handle of the login.
        var handle = (await Press("/signin/google", "yes", ("who", "Millie"))).Split("token=")[1];
        var millie = await new Visitor(server.address).Arrive(new { type = "google", handle }, "POST /qimapi/login");
        var id = (string)(await millie.Ask("GET /players/profile"))!["player"]!["_id"]!;
        var other = new Visitor(server.address);
        // Changes the last character alone, to 1 if it was 0 and otherwise to 0, so the length
        // stays and the value is sure to differ.
        await other.Ask("POST /qimapi/login", new { type = "google", handle = handle[..^1] + (handle[^1] == '0' ? '1' : '0') });
        Assert.That(other.refusal, Is.EqualTo("wrong_login"), "a made-up confirmation");
        await other.Ask("POST /qimapi/login", new { type = "google", handle });
        Assert.That(other.refusal, Is.EqualTo("wrong_login"), "one that somebody has found in the browser's history");
        // Needs a new confirmation, since Millie's login has used up the first. Sent twice under
        // one mark it lets in twice, because the second counts as the same press.
        handle = (await Press("/signin/google", "yes", ("who", "Millie"))).Split("token=")[1];
        foreach (var _ in new[] { "whose answer gets lost", "again" })
            Assert.That((string?)(await other.Ask("POST /qimapi/login", new { type = "google", handle }, "press-1"))?["player"]!["_id"],
                Is.EqualTo(id));

        // what is paid at the counter is handed over once, however often the page is sent
        var player = (string)(await millie.Ask("GET /players/profile"))!["player"]!["playerID"]!;
        foreach (var _ in new[] { 1, 2 }) await Press("/pay", "yes", ("user", player), ("product", "streetlore.pocket"), ("receipt", "r1"));
        Assert.That((await millie.Ask("POST /app-products/verifyIAP", new { os = "ios" }))!["rewards"]!.AsArray(), Has.Count.EqualTo(1));
        Assert.That((await millie.Ask("POST /app-products/verifyIAP", new { os = "ios" }))!["rewards"]!.AsArray(), Is.Empty);
        // These thirty receipts all differ, so none is a repeat, and still just 20 rewards are
        // handed over.
        for (var i = 0; i < 30; i++) await Press("/pay", "yes", ("user", player), ("product", "streetlore.pocket"), ("receipt", $"stranger {i}"));
        Assert.That((await millie.Ask("POST /app-products/verifyIAP", new { os = "ios" }))!["rewards"]!.AsArray(), Has.Count.EqualTo(20));

        var ticket = ((string)(await millie.Ask("POST /player-wallets/check", new { }))!["url"]!).Split("ticket=")[1];
        // others on the machine may have read the page's address by then
        Task<string> Look() => http.GetStringAsync($"{server.address}/wallet?ticket={ticket}");
        // The first opening holds a form with a ticket of its own. The ticket from the address
        // then neither shows the form again nor answers it; the one from the form does.
        var own = (await Look()).Split("name='ticket' value='")[1].Split('\'')[0];
        Assert.That(await Look(), Does.Not.Contain("name=answer"), "it opens once");
        Assert.That(await Press("/wallet", "yes", ("who", "0x666"), ("ticket", ticket)), Does.EndWith("error=refused"));
        await Press("/wallet", "yes", ("who", "0x42"), ("ticket", own));
        Assert.That((string?)(await millie.Ask("GET /players/profile"))!["wallets"]![0]!["address"], Is.EqualTo("0x42"));
    }

    [Test]
    public async Task OnlyPicturesOfPlayersAreKept()
    {
        var visitor = await Guest();
        using var http = new HttpClient();
        async Task<HttpStatusCode> Send(byte[] bytes, Visitor? by = null) => (await (by ?? visitor).Send(bytes)).StatusCode;
        var picture = Visitor.Picture(1);
        Assert.That(await Send(picture, new(server.address)), Is.EqualTo(HttpStatusCode.Unauthorized));
        Assert.That(await Send("<script>"u8.ToArray()), Is.EqualTo(HttpStatusCode.UnsupportedMediaType));
        var url = await visitor.Upload(picture);
        // A plain client without a token gets the picture, byte for byte as it was sent.
        Assert.That(await http.GetByteArrayAsync(url), Is.EqualTo(picture));
        Assert.That(await Send(Visitor.Picture(99)), Is.EqualTo(HttpStatusCode.UnsupportedMediaType), "25,344 pixels wide");
        Assert.That(await Send(Visitor.Picture(1, 0xff)), Is.EqualTo(HttpStatusCode.UnsupportedMediaType), "less than none");
        byte[] giant = [0xff, 0xc0, 0, 17, 8, 0xea, 0x60, 0xea, 0x60, 3], dwarf = [0xff, 0xc0, 0, 17, 8, 0, 1, 0, 1, 3];
        // The third 0xff stands right before giant's own 0xff. A reader that takes this pair for a
        // marker reads the next two bytes, 0xc0 and 0, as a length of 0xc000. Nine bytes of giant
        // count towards it, hence the − 9: the filling ends exactly where dwarf begins, and such a
        // reader would see the small size and miss the giant.
        byte[] hidden = [0xff, 0xd8, 0xff, .. giant, .. new byte[0xc000 - 9], .. dwarf];
        Assert.That(await Send(hidden), Is.EqualTo(HttpStatusCode.UnsupportedMediaType), "a giant behind filling, which was read as a length");
        for (var i = 0; i < 50; i++) await Send(picture);
        Assert.That(await Send(Visitor.Picture(2)), Is.EqualTo(HttpStatusCode.OK), "sent again, a picture counts once");
        // The address names another host and port, but the picture is the server's own: it must be
        // recognised and given back under the present address.
        await visitor.Ask("PUT /players/editProfile", new { profileImage = url.Replace(server.address, "http://127.0.0.1:1") });
        Assert.That((string?)(await visitor.Ask("GET /players/profile"))!["player"]!["profileImage"], Is.EqualTo(url),
            "although it was another port yesterday");
        // One picture lies elsewhere; the other has the server's address, but a name that the
        // upload did not give out.
        foreach (var other in new[] { "https://elsewhere.example/spy.png", url + "0" })
        {
            await visitor.Ask("PUT /players/editProfile", new { profileImage = other });
            Assert.That(visitor.refusal, Is.EqualTo("wrong_picture"));
        }
    }

    [Test]
    public async Task AFriendsCodeCountsOnceAndThanksBoth()
    {
        var (visitor, friend) = (await Guest(), await Guest());
        async Task<string> CodeOf(Visitor one) => (string)(await one.Ask("GET /game/rooms"))!["rooms"]![0]!["code"]!;
        async Task<int> Post(Visitor one) => (await one.Ask("GET /players/gifts"))!["gifts"]!.AsArray().Count;
        // Counts the post beforehand, as a guest may begin with some; later checks ask whether it
        // has grown.
        var (letters, friends) = (await Post(visitor), await Post(friend));
        foreach (var wrong in new[] { "ZZZZZZZZ", await CodeOf(visitor) })
        {
            await visitor.Ask("POST /merchants/merchantReferral", new { referralCode = wrong, merchantName = "sunny_books" });
            Assert.That(visitor.refusal, Is.EqualTo("wrong_code"), "nobody's, or one's own");
        }
        var code = new { referralCode = await CodeOf(friend), merchantName = "sunny_books" };
        // The refused tries must not use up the visitor's one referral: the right code is taken
        // straight after them.
        await visitor.Ask("POST /merchants/merchantReferral", new { code.referralCode, merchantName = "goldendragon" });
        Assert.That(visitor.refusal, Is.EqualTo("no_such_offer"), "who thanks nobody");
        await visitor.Ask("POST /merchants/merchantReferral", code);
        Assert.That((await Post(visitor) > letters, await Post(friend) > friends), Is.EqualTo((true, true)));
        Assert.That((int)(await visitor.Ask("GET /players/profile"))!["memberships"]![0]!["referral"]!, Is.EqualTo(1));
        await visitor.Ask("POST /merchants/merchantReferral", code);
        Assert.That(visitor.refusal, Is.EqualTo("already_referred"));
        var other = await Guest();
        await other.Ask("POST /merchants/merchantReferral", new { referralCode = "grandpa1", merchantName = "sunny_books" });
        // The empty refusal means that the call went through. The post is measured against
        // letters, the first visitor's count, so this relies on new guests beginning with equally
        // many gifts.
        Assert.That((other.refusal, await Post(other) > letters), Is.EqualTo(("", true)), "he stands in the address book, too");
        for (var guest = 0; guest < 20; guest++) await (await Guest()).Ask("POST /merchants/merchantReferral", code);
        Assert.That(await Post(friend), Is.LessThan(friends + 25), "nobody lives on guests that they make up");
    }

    [Test]
    public async Task ANewSnackLiesAtHandAndAKnownOneWhereThePlayerHasPutIt()
    {
        var visitor = await Guest();
        async Task<string[]> Bar() => [.. (await visitor.Ask("GET /players/profile"))!["hotbar"]!.AsArray().Select(slot => (string)slot!["itemID"]!)];
        async Task Open()
        {
            var gifts = (await visitor.Ask("GET /players/gifts"))!["gifts"]!.AsArray().Select(gift => (string)gift!["_id"]!);
            await visitor.Ask("POST /players/claimGifts", new { playerGiftIDs = gifts });
        }
        var before = await Bar();
        await Open();
        // Except leaves what the bar did not hold before, which must be the egg tart alone. The
        // check for uniqueness then shows that no snack has taken a second slot.
        Assert.That((await Bar()).Except(before), Is.EqualTo(new[] { "item-egg_tart" }));
        Assert.That(await Bar(), Is.Unique);
    }
}
