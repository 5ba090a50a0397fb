/*
 * Checks what callers of ApiService get when a request succeeds, is refused, breaks off or takes
 * too long, and how new game data, picture uploads and the log behave along the way. A test first
 * tells the server what to answer for a path, then runs the call with game.Run, and often counts
 * the requests kept in server.asked. Most of the simple cases go through Ask, which turns the
 * exception of one request into a value to compare. WebService.patience and
 * ApiService.overrideApuUrl are static, so tests that change them put them back.
 */
using System.Net;

namespace Streetlore.Tests;

/// <summary>How a request ends: well, refused, or not at all.</summary>
public class TransportRules : ServerTest
{
    /// <summary>
    /// The path behind GetServerTime, so an answer set for it decides what Ask returns.
    /// </summary>
    const string Now = "/utility/now";

    /// <summary>
    /// Returns the failure instead of letting it through, and null when the call went well, so that
    /// success and failure can be checked by the same assertion.
    /// </summary>
    Exception? Ask()
    {
        try { game.Run(ApiService.GetServerTime); }
        catch (Exception e) { return e; }
        return null;
    }

    /// <summary>
    /// Each case pairs a reply with the exception it must cause, or null for none. ApiException
    /// stands for an envelope that says no, HttpRequestException for a reply that cannot be taken
    /// as an answer at all.
    /// </summary>
    static IEnumerable<TestCaseData> Replies()
    {
        TestCaseData Case(string name, string reply, Type? failure, HttpStatusCode status = HttpStatusCode.OK)
            => new TestCaseData(reply, failure, status).SetArgDisplayNames(name);
        yield return Case("a plain yes", """{"success":true,"result":{}}""", null);
        yield return Case("a no", """{"success":false}""", typeof(ApiException));
        // Without a success field the reply counts as a refusal, even though it has a result.
        yield return Case("neither yes nor no", """{"result":{}}""", typeof(ApiException));
        // Maintenance outweighs success, but only while maintCheck is true, as the next case
        // shows.
        yield return Case("maintenance", """{"success":true,"maint":{"maintCheck":true,"message":{}}}""", typeof(ApiException));
        yield return Case("maintenance is over", """{"success":true,"maint":{"maintCheck":false,"message":{}}}""", null);
        // The running app counts as older than 1.0.1 but not as older than 1.0. The next case also
        // shows that the 9.9.9 given under appVersionAOS does not hold it back.
        yield return Case("an app too old", """{"success":true,"version":{"appVersionIOS":"1.0.1"}}""", typeof(ApiException));
        yield return Case("new enough", """{"success":true,"version":{"appVersionIOS":"1.0","appVersionAOS":"9.9.9"}}""", null);
        // The status is judged before the envelope, so a yes in the body does not help.
        yield return Case("an envelope behind a failure", """{"success":true}""", typeof(HttpRequestException), HttpStatusCode.InternalServerError);
        // This is valid JSON, but not an object, and must fail in the same way as text that is no
        // JSON.
        yield return Case("a list", "[]", typeof(HttpRequestException));
        yield return Case("no JSON", "<html>", typeof(HttpRequestException));
    }

    [TestCaseSource(nameof(Replies))]
    public void Reply(string reply, Type? failure, HttpStatusCode status)
    {
        // AnswerWhole is given the complete body, envelope included, whereas Answer is given just
        // the content.
        server.AnswerWhole(Now, reply, status);
        Assert.That(Ask(), failure is null ? Is.Null : Is.InstanceOf(failure));
    }

    [Test]
    public void NobodyThere()
    {
        server.Dispose();
        ApiService.overrideApuUrl = "http://127.0.0.1:9";
        // TypeOf asks for exactly this class, while InstanceOf in Reply also accepts classes
        // derived from it.
        Assert.That(Ask(), Is.TypeOf<HttpRequestException>());
        ApiService.overrideApuUrl = "";
    }

    /// <summary>
    /// Replies with status OK after the given delay. With Timeout.Infinite it ends only through the
    /// cancel token, which is why the token is handed to Task.Delay.
    /// </summary>
    sealed class Late(int milliseconds, string reply = "") : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            await Task.Delay(milliseconds, cancel);
            return new() { Content = new StringContent(reply) };
        }
    }

    [Test]
    public void NobodyWaitsForEver()
    {
        var patience = WebService.patience;
        (WebService.network, WebService.patience) = (new Late(Timeout.Infinite), TimeSpan.FromSeconds(0.1));
        // An HttpClient reports its own timeout as a TaskCanceledException, so this exact type
        // means that the service turned it into a network failure.
        Assert.That(Ask(), Is.TypeOf<HttpRequestException>(), "and hears that the network is gone");
        WebService.patience = patience;
    }

    [Test]
    public void APhotoMayTakeLongerThanAnAnswer()
    {
        // The reply takes 500 milliseconds and patience is 100, so the upload succeeds only if it
        // is granted more time than an ordinary request. Noise hardly compresses, which keeps the
        // encoded picture large, and the fixed seed makes it the same in each run.
        var (patience, url, noise) = (WebService.patience, "", new byte[100 * 100 * 4]);
        (WebService.network, WebService.patience) = (new Late(500, """[{"url":"http://pictures/1.png"}]"""), TimeSpan.FromSeconds(0.1));
        new Random(1).NextBytes(noise);
        var photo = Picture.Of(SkiaSharp.SKImage.FromPixelCopy(new(100, 100, SkiaSharp.SKColorType.Rgba8888, SkiaSharp.SKAlphaType.Opaque), noise));
        game.Run(async () => url = await ApiService.UploadImage(photo, null));
        Assert.That(url, Is.EqualTo("http://pictures/1.png"));
        WebService.patience = patience;
    }

    /// <summary>
    /// The words are chosen in steps: the message in the player's language, then message_name, then
    /// a general sentence. None of these replies has a success field, so all three are refusals.
    /// </summary>
    [TestCase("""{"message":{"en":"Sold out!","zh":"賣光了"},"message_name":"sold_out"}""", "Sold out!")]
    [TestCase("""{"message_name":"sold_out"}""", "sold_out")]
    [TestCase("{}", "Something went wrong. Please try again in a moment.")]
    public void RefusalInWords(string reply, string words)
    {
        server.AnswerWhole(Now, reply);
        Assert.That((Ask() as ApiException)?.GetMessage(), Is.EqualTo(words));
    }

    // ---- new game data

    const string Data = "/qimapi/gameData", NewData = """{"success":true,"result":{},"version":{"gameDataVersion":"8"}}""";

    /// <summary>
    /// Signing in hears of version 8 but leaves the fetching to a later request.
    /// </summary>
    [Test]
    public void NewGameDataIsFetchedOnce()
    {
        server.AnswerWhole("/qimapi/login", NewData);
        server.AnswerWhole(Now, NewData);
        server.Answer(Data, """{"version":"8","missions":{}}""");
        game.Run(() => ApiService.Login("email", "a", "b"));
        Assert.That(server.asked, Has.Count.EqualTo(1), "signing in does not wait for it");
        // Two requests at once must share a single fetch, and the one after them must find version
        // 8 already in place. Together they make the one request for the data that is counted
        // below.
        game.Run(() => Task.WhenAll(ApiService.GetServerTime(), ApiService.GetServerTime()));
        game.Run(ApiService.GetServerTime);
        Assert.That(server.asked.Count(asked => asked == $"GET {Data}?GAME_DATA_VERSION=8"), Is.EqualTo(1));
        Assert.That(StorageService.GetString(StorageService.gameDataVersionKey), Is.EqualTo("8"));
    }

    /// <summary>Who has some to go on with. A new player would stand before empty pages.</summary>
    [Test]
    public void GameDataThatDoesNotComeSpoilsNoPurchase()
    {
        StorageService.SetString(StorageService.gameDataVersionKey, "7");
        // The purchase itself succeeds, and its envelope announces version 8 while the device has
        // 7. That sets off the fetch which the server is told to fail.
        server.AnswerWhole("/game/buyItem", """{"success":true,"result":{"items":[]},"version":{"gameDataVersion":"8"}}""");
        server.Fail(Data);
        using var nap = new Nap();
        int Tries() => server.asked.Count(asked => asked.Contains(Data));
        game.Run(() => ApiService.BuyShopItem("l", 1));
        game.Run(() => ApiService.BuyShopItem("l", 1));
        Assert.That(Tries(), Is.EqualTo(1), "the next purchase doesn't wait for it again");
        // Moves the clock instead of waiting. A failed fetch holds back further tries for a while,
        // and after one minute the next purchase may try again.
        nap.Take(TimeSpan.FromMinutes(1));
        game.Run(() => ApiService.BuyShopItem("l", 1));
        Assert.That(Tries(), Is.EqualTo(2), "a minute later it may be there");
        StorageService.SetString(StorageService.gameDataVersionKey, "");
        Assert.Throws<HttpRequestException>(() => game.Run(() => ApiService.BuyShopItem("l", 1)));
    }

    /// <summary>As on a full disk. The next start has only the older data, and asks for the new one again.</summary>
    [Test]
    public void GameDataThatFindsNoRoomServesUntilTheGameEnds()
    {
        game.Run(() => ViewModel.Instance.HandleGameData(mGameData.Parse(Json.ReadObject("""{"version":"7","missions":{}}""")), store: true));
        // A folder now has the name under which the new data would be written, so the write fails
        // as it would on a full disk.
        Directory.CreateDirectory(Path.Combine(Device.Current.dataFolder, "gameData.new"));
        server.AnswerWhole(Now, """{"success":true,"version":{"gameDataVersion":"9"}}""");
        server.Answer(Data, """{"version":"9","missions":{},"npcs":[{"name":"mo"}]}""");
        game.Run(ApiService.GetServerTime);
        // The second request must not fetch again: version 9 is in use from memory although it
        // could not be stored.
        game.Run(ApiService.GetServerTime);
        Assert.That((DataCollection.GetNpcByName("mo")?.name, server.asked.Count(asked => asked.Contains(Data))), Is.EqualTo(("mo", 1)));
        // Reads from the disk as the next start would, where version 7 is still the last one
        // stored.
        ViewModel.Instance.SetGameDataFromLocal();
        Assert.That(StorageService.GetString(StorageService.gameDataVersionKey), Is.EqualTo("7"));
    }

    [Test]
    public void AGameThatEndsMeanwhileHoldsUpNoOther()
    {
        server.AnswerWhole(Now, NewData);
        server.Answer(Data, """{"version":"8","missions":{}}""");
        // Deliberately not awaited, so that the game can be ended while the fetch is still open.
        _ = ApiService.GetServerTime();
        game.Until(() => server.asked.Any(asked => asked.Contains(Data)), "the way to the new data");
        // The wait above makes sure the fetch has really begun. The new game needs its own
        // ViewModel, and its request must start a fetch of its own instead of waiting for the one
        // that ended with the old game.
        game.Dispose();
        game = new();
        new SceneObject("Services").Add<ViewModel>();
        game.Run(ApiService.GetServerTime);
        Assert.That(StorageService.GetString(StorageService.gameDataVersionKey), Is.EqualTo("8"));
    }

    // ---- pictures

    static Picture Pixel => Picture.Of(SkiaSharp.SKImage.FromBitmap(new(1, 1)));

    /// <summary>
    /// Uses the overload that runs as a routine and hands the address to a callback, so the test
    /// waits until url is filled. Of the two tokens set at the start, the second must go out as the
    /// bearer, and no other header may be recorded. The word profiles appears twice in the form, as
    /// file name and as path.
    /// </summary>
    [Test]
    public void PicturesGoAsAForm()
    {
        ApiService.SetAccessToken("t", "u");
        server.AnswerWhole("/upload", """[{"url":"http://pictures/1.png"}]""");
        var url = "";
        new SceneObject("host").Add<Spin>()
            .StartRoutine(ApiService.UploadImage(ApiService.apiUrl, "/upload", "u", Pixel, "profiles", address => url = address));
        game.Until(() => url != "");
        Assert.That(url, Is.EqualTo("http://pictures/1.png"));
        Assert.That(server.headers.Keys, Is.EqualTo(new[] { "Authorization" }));
        Assert.That(server.headers["Authorization"], Is.EqualTo("Bearer u"));
        Assert.That(server.asked[0],
            Does.Contain("name=files; filename=profiles").And.Contain("image/png").And.Contain("name=path\r\n\r\nprofiles"));
    }

    /// <summary>
    /// An empty list comes with status OK but holds no address, so it has to fail just like a
    /// refused upload.
    /// </summary>
    [TestCase("[]", HttpStatusCode.OK)]
    [TestCase("", HttpStatusCode.Unauthorized)]
    public void PicturesThatDoNotArrive(string reply, HttpStatusCode status)
    {
        server.AnswerWhole("/upload", reply, status);
        Assert.Throws<HttpRequestException>(() => game.Run(() => ApiService.UploadImage(Pixel, null)));
    }

    // ---- the log

    [Test]
    public void NothingSecretIsWrittenDown()
    {
        // Console output goes to a string and the log is switched on for the calls below. The
        // values that must stay hidden share one beginning, so a single check at the end covers
        // them all.
        var before = Console.Out;
        var log = new StringWriter();
        Console.SetOut(log);
        Log.isQuiet = false;
        server.Answer("/qimapi/login", """{"token":"hush-1","userToken":"hush-2","player":{"name":"Sunny"}}""");
        // Two entries of the same shape: the first value must be hidden, the second must still be
        // logged, so the decision has to depend on configName.
        server.Answer("/qimapi/appConfig", """[{"config":"hush-3","configName":"DATA_ENCRYPTION_KEY"},{"configName":"DEFAULT_FPS","config":"60"}]""");
        server.Answer("/game/gameConfig", """{"gameConfigs":[{"configName":"GAME_SETTING","data":{"varlo":{"settings":{"key":"hush-6"}}}}]}""");
        server.Answer("/player-wallets/check", """{"success":1,"url":"http://wallet?ticket=hush-7","playerWallets":[]}""");
        game.Run(async () =>
        {
            await ApiService.GetGameConfigs();
            await ApiService.Login("email", "a@b.hk", "hush-4");
            await ApiService.GetAppConfigs();
            await ApiService.VerifyOtp("hush-5", null);
            await ApiService.CheckPlayerWallet();
            await ApiService.Login("google", "hush-8", null);
            // This reply breaks off in the middle, so it cannot be parsed, and the token in it
            // must be kept out of the log all the same.
            server.AnswerWhole("/qimapi/login", """{"success":true,"result":{"token":"hush-9""");
            try { await ApiService.Login("google", "hush-10", null); }
            catch (HttpRequestException) { }                // it was cut off
        });
        // Put back before the assertion, so that its own message goes to the real console.
        Console.SetOut(before);
        Log.isQuiet = true;
        // The texts that must appear prove that requests and replies were logged at all; an empty
        // log would pass the last check on its own.
        Assert.That(log.ToString(),
            Does.Contain("[post /qimapi/login] ").And.Contain("[post /qimapi/login OK] ").And.Contain("Sunny").And.Contain("60")
            .And.Not.Contain("hush"));
    }
}
