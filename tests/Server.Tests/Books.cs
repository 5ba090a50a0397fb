/*
 * Holds the server to what it has answered: players act, then the process is killed, the disk
 * fills up, a file is damaged or a document changed, and whoever comes back must find what they
 * were told they had. Visitor collects that in its bag, and a new Visitor with the old token asks
 * for the profile to compare. Open starts a server as a process that PullThePlug can kill; other
 * tests run GameServer themselves. Both work in _folder, new for each test. Run edits players.db
 * between servers, so stop one before calling it.
 */
using System.Diagnostics;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>
/// Two hundred players at once, in no order, asking twice, asking for too much. Then the power goes, and everybody still
/// has what the answers said.
/// </summary>
public class Books
{
    /// <summary>
    /// Calls is the number of steps a player takes in Play, so 200 players make 5000 steps, and
    /// some steps send two requests.
    /// </summary>
    const int Players = 200, Calls = 25;
    string _folder = null!;
    Process? _process;

    [SetUp] public void Make() => (_folder, _process) = (System.IO.Directory.CreateTempSubdirectory("streetlore-books-").FullName, null);

    [TearDown]
    public void Clean()
    {
        // The process goes before the folder, since it has files open there. Killing one that
        // PullThePlug has already ended does nothing.
        _process?.Kill();
        _process?.Dispose();
        _process = null;
        System.IO.Directory.Delete(_folder, recursive: true);
    }

    /// <summary>A server in a process of its own, that can be killed.</summary>
    /// <param name="room">So many KB fit into each of its files; none is no limit.</param>
    async Task<string> Open(int? room = null)
    {
        string[] command = ["dotnet", Path.Combine(AppContext.BaseDirectory, "Streetlore.Server.dll"), "0", _folder];
        // ulimit -f caps the size of a file, and ignoring XFSZ turns a write past it into an
        // error, where the signal would end the process. Both outlast exec, which puts the server
        // in bash's place, so that Kill reaches the server itself. The second "bash" fills $0, and
        // "$@" is the command after it.
        if (room is not null) command = ["bash", "-c", $"trap '' XFSZ; ulimit -f {room}; exec \"$@\"", "bash", .. command];
        var start = new ProcessStartInfo(command[0], command[1..]) { RedirectStandardOutput = true };
        if (room is not null) start.Environment["DOTNET_EnableWriteXorExecute"] = "0";       // the runtime's own memory counts as a file otherwise
        _process = Process.Start(start)!;
        // The server says where it listens: the last word of a line, when that begins with http.
        // If the output ends without one, the start has failed.
        while (await _process.StandardOutput.ReadLineAsync() is { } line)
            if (line.Split(' ')[^1] is var address && address.StartsWith("http")) return address;
        throw new AssertionException("The server did not start.");
    }

    void PullThePlug()
    {
        _process!.Kill();                                   // as kill -9 does
        // The next server opens the same files, so this one must be gone first.
        _process.WaitForExit();
    }

    [Test]
    public async Task NothingIsMadeOrLost()
    {
        var address = await Open();
        var visitors = await Task.WhenAll(Enumerable.Range(0, Players).Select(_ => new Visitor(address).Arrive()));
        await Task.WhenAll(visitors.Select((visitor, i) => Play(visitor, new Random(i))));
        PullThePlug();

        address = await Open();
        foreach (var visitor in visitors)
        {
            // It has the token and an empty bag, so what it reports comes from the restarted
            // server and not from the first visitor's memory.
            var back = new Visitor(address) { token = visitor.token };
            Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.EquivalentTo(visitor.bag));
        }
        PullThePlug();

        using var store = new Store(Path.Combine(_folder, "players.db"));
        // Adds up each item over all players: two with 3 and 4 buns make 7, and the world's count
        // has to say 7 as well. Items listed in no bag are left out of the comparison.
        var held = store.All<Player>().SelectMany(player => player.items).GroupBy(entry => entry.Key).ToDictionary(group => group.Key, group => group.Sum(entry => entry.Value.count));
        var everyone = store.All<Everyone>().Single();
        Assert.That(held, Is.EquivalentTo(everyone.counts.Where(entry => held.ContainsKey(entry.Key))), "all bags together are what the world has given out");
        // What is away may not exceed what is counted: with 2 held and 3 away the least difference
        // would be -1.
        Assert.That(store.All<Player>().SelectMany(player => player.items.Values).Min(item => item.count - item.away), Is.GreaterThanOrEqualTo(0));
        Assert.That(store.All<Player>().Max(player => player.everHeld.GetValueOrDefault("memory_first_lantern")), Is.EqualTo(1), "first rewards are paid once");
    }

    [Test]
    public async Task WhatWasAnsweredIsKept()
    {
        var address = await Open();
        var visitors = await Task.WhenAll(Enumerable.Range(0, 50).Select(_ => new Visitor(address).Arrive()));
        // Counts answers, not calls: the increment comes after the await, so a call cut off by the
        // kill is left out.
        var answered = new int[visitors.Length];
        async Task Write(int i)
        {
            try
            {
                for (; answered[i] < 190; answered[i]++) await visitors[i].Ask("POST /merchants/savePlayerRecord", new { merchantID = "m", recordName = "r", recordVal = $"{answered[i]}", recordData = new { } });
            }
            catch (HttpRequestException) { }                // the power has gone
        }
        var writing = Task.WhenAll(Enumerable.Range(0, visitors.Length).Select(Write));
        await Task.Delay(300);
        PullThePlug();
        await writing;

        using var store = new Store(Path.Combine(_folder, "players.db"));
        var kept = store.All<Player>().Select(player => player.notes.Count).Order().ToList();
        // A visitor sends one call at a time, so at the kill at most one was stored without its
        // answer. 50 visitors allow a surplus of 0 to 50, and a negative number is an answer that
        // was not kept.
        Assert.That(kept.Sum() - answered.Sum(), Is.InRange(0, visitors.Length), "and at most the one call of each that was on its way");
        // Both lists are sorted, as stored players don't come with the index of their visitor. If
        // nobody lost a note, the pairs hold in sorted order too, as with 3 and 5 answered, 4 and
        // 5 kept.
        Assert.That(kept.Zip(answered.Order()), Is.All.Matches<(int Kept, int Answered)>(entry => entry.Kept >= entry.Answered));
    }

    [Test, Platform(Exclude = "Win")]
    public async Task AFullDiskPromisesNothingAndShutsNobodyOut()
    {
        var address = await Open(room: 600);
        var (arrived, refused) = (new List<Visitor>(), new List<string>());
        // Newcomers fill the file until 20 have been refused; 1000 tries are the limit in case
        // that doesn't happen.
        for (var i = 0; i < 1000 && refused.Count < 20; i++)
        {
            var visitor = await new Visitor(address).Arrive();
            if (visitor.refusal == "") arrived.Add(visitor);
            else refused.Add(visitor.refusal);
        }
        Assert.That((arrived.Count > 0, refused.Count, refused.Distinct().Single()), Is.EqualTo((true, 20, "disk_refuses")));
        foreach (var visitor in arrived)
            Assert.That(await visitor.Ask("GET /players/profile"), Is.Not.Null, $"who is here stays here: {visitor.refusal}");
        PullThePlug();

        // Old things for the next start to deal with: a long outdated code, sessions last used
        // years ago and a glimpse that is not JSON. The test's own process has no size limit, so
        // these edits go through.
        Run("INSERT INTO documents VALUES ('Code', 'mail:old', '{\"at\":\"2020-01-01T00:00:00Z\"}')");
        Run("UPDATE documents SET json = json_set(json, '$.last', '2020-01-01T00:00:00Z') WHERE kind = 'Session'");
        Run("UPDATE glimpses SET json = 'an older server' WHERE id = 'maker'");
        address = await Open(room: 1);                      // nothing can be written, not even who is here again
        foreach (var visitor in arrived)
            Assert.That(await new Visitor(address) { token = visitor.token }.Ask("GET /players/profile"), Is.Not.Null);
        PullThePlug();

        address = await Open();                             // somebody has made room
        foreach (var visitor in arrived)
        {
            var back = new Visitor(address) { token = visitor.token };
            Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.EquivalentTo(visitor.bag));
        }
        Assert.That((await new Visitor(address).Arrive()).refusal, Is.Empty);
    }

    [TestCase(false), TestCase(true)]
    public async Task APressCountsOnceAlsoWhenThePowerGoesBeforeItsAnswer(bool isOlderFile)
    {
        var visitor = await new Visitor(await Open()).Arrive();
        var twist = new { itemListID = "draw-street_capsules", count = 1 };
        // Plays the answer that got lost: the bag is left as it was until the second try.
        var lost = await visitor.Ask("POST /game/buyItem", twist, "press-1");
        PullThePlug();
        if (isOlderFile)                                    // it had replies among the documents
        {
            // Wraps each reply as text in a document, dated far ahead; the second statement
            // empties the newer table, so that the reply can be found in one place alone.
            Run("INSERT INTO documents SELECT 'Reply', id, json_object('json', json, 'at', '2099-01-01T08:00:00.1234567Z') FROM replies");
            Run("DELETE FROM replies");
        }

        var back = new Visitor(await Open()) { token = visitor.token };
        // The same key brings back the first answer word for word, so adding its items once to the
        // bag matches the profile. The answer to press-2 is not added, so there the bag falls
        // behind.
        var again = await back.Ask("POST /game/buyItem", twist, "press-1");
        Assert.That($"{again}", Is.EqualTo($"{lost}"));
        visitor.Take(again!["items"]);
        Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.EquivalentTo(visitor.bag));
        await back.Ask("POST /game/buyItem", twist, "press-2");
        Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.Not.EquivalentTo(visitor.bag), "another press is another twist");
    }

    /// <summary>It may break at any time, or be pulled out. Whoever plays hears what is wrong, and stays.</summary>
    [Test]
    public async Task ABrokenDiskEndsNoGame()
    {
        await using var server = await GameServer.Start(new() { data = _folder, log = _ => { } });
        var visitor = await new Visitor(server.address).Arrive();
        var picture = await visitor.Upload([.. Visitor.Picture(1), .. new byte[5 << 20]]);
        foreach (var file in System.IO.Directory.GetFiles(_folder))
            using (var disk = new FileStream(file, FileMode.Open, FileAccess.Write, FileShare.ReadWrite))
            {
                // Keeps the first 4096 bytes and writes zeros over the rest while the server has
                // its files open, hence FileShare.ReadWrite. A file of 4096 bytes or less gets an
                // empty write and stays as it is.
                disk.Position = 4096;
                disk.Write(new byte[Math.Max(0, disk.Length - 4096)]);
            }
        using var http = new HttpClient();
        Assert.That((int)(await http.GetAsync(picture)).StatusCode, Is.EqualTo(500), "what comes in its place is no picture");
        // Repeated, because the server has to go on answering after the first failure, and with
        // the same refusal.
        for (var i = 0; i < 3; i++)
        {
            await new Visitor(server.address).Send([.. Visitor.Picture(2), .. new byte[5 << 20]]);
            await visitor.Ask("PUT /players/editProfile", new { name = $"Sunny {i}" });
            Assert.That(visitor.refusal, Is.EqualTo("file_damaged"));
        }
    }

    /// <summary>Of a file that ends too early, or has a hole where a bad sector was.</summary>
    [TestCase(0, 1)]
    [TestCase(0.01, 1)]
    [TestCase(0.9, 1)]
    [TestCase(0.3, 0.4)]
    [TestCase(0.6, 0.7)]
    public async Task ADamagedFileCostsNobodyTheirGame(double from, double to)
    {
        Task<GameServer> Start() => GameServer.Start(new() { data = _folder, log = _ => { } });
        var players = new List<Visitor>();
        await using (var server = await Start())
            for (var i = 0; i < 20; i++) players.Add(await new Visitor(server.address).Arrive());
        using (var disk = File.OpenWrite(Path.Combine(_folder, "players.db")))
        {
            // For a file of 1,000,000 bytes, 0.9 to 1 cuts it to 900,000, 0 to 1 leaves it empty,
            // and 0.3 to 0.4 puts zeros over 100,000 bytes from 300,000 on. Other files in the
            // folder are not touched.
            var (start, end) = ((long)(disk.Length * from), (long)(disk.Length * to));
            disk.Position = start;
            if (end == disk.Length) disk.SetLength(start);
            else disk.Write(new byte[end - start]);
        }
        await using (var server = await Start())
            foreach (var player in players)
            {
                var back = new Visitor(server.address) { token = player.token };
                Assert.That(await back.Ask("GET /players/profile") is { } own ? Visitor.Inventory(own) : null, Is.EquivalentTo(player.bag));
            }
    }

    [Test]
    public void AFileThatNobodyCanReadIsPutAside()
    {
        var (file, said) = (Path.Combine(_folder, "players.db"), new List<string>());
        File.WriteAllText(file, "not a database, and longer than its first page would have to be to look like one");
        using (var store = Store.Open(file, said.Add)) Assert.That(store.All<Player>(), Is.Empty);
        // One message, and one file whose name goes on from players.db: the unreadable one is kept
        // under another name.
        Assert.That((said.Count, System.IO.Directory.GetFiles(_folder, "players.db.2*").Length), Is.EqualTo((1, 1)));
    }

    /// <summary>Changes the file as no server would.</summary>
    void Run(string sql, params ReadOnlySpan<string> values)
    {
        // Without pooling the file is let go as soon as db is disposed; a pooled connection could
        // hold it open while the next server starts.
        using var db = new SqliteConnection($"Data Source={Path.Combine(_folder, "players.db")};Pooling=False");
        db.Open();
        using var command = db.CreateCommand();
        command.CommandText = sql;
        // Values are bound by position, the first to $0, the second to $1, so JSON with quotes in
        // it needs no escaping.
        foreach (var (i, value) in values.ToArray().Index()) command.Parameters.AddWithValue($"${i}", value);
        command.ExecuteNonQuery();
    }

    /// <summary>Kept.txt has something in every field. Whoever changes a class of the books sees here what an older file would lose.</summary>
    [Test]
    public async Task NothingOfAnOlderFileIsLost()
    {
        var lines = File.ReadLines(Path.Combine(AppContext.BaseDirectory, "Kept.txt"));
        // Split in two at the first space: the kind, then JSON that may have spaces of its own.
        var kept = lines.Select(line => line.Split(' ', 2)).Select(pair => (Kind: pair[0], Json: pair[1])).ToList();
        var file = Path.Combine(_folder, "players.db");
        // Makes a file with its tables, and closes it before the rows go in.
        new Store(file).Dispose();
        foreach (var (i, (kind, json)) in kept.Index()) Run("INSERT INTO documents VALUES ($0, $1, $2)", kind, $"{i}", json);
        using var store = new Store(file);
        bool Look<T>() where T : class => store.Keys<T>(_ => true).TrueForAll(id => store.Find<T>(id) is not null);
        await store.Do(() => (Look<Player>(), Look<Account>(), Look<Session>(), Look<Code>(), Look<Once>(), Look<Everyone>(), Look<Chat>()));
        Assert.That(store.text.Split('\n'), Is.EquivalentTo(kept.Index().Select(entry => $"({entry.Item.Kind}, {entry.Index}) {entry.Item.Json}")));
    }

    /// <summary>
    /// Proper JSON in the wrong shape: a number for an id, null for the document, null for a map, a
    /// list for a map.
    /// </summary>
    [TestCase("""{"id":7}""")]
    [TestCase("null")]
    [TestCase("""{"stages":null}""")]
    [TestCase("""{"items":[]}""")]                          // what others know of the player is whole
    public async Task ADocumentThatNobodyCanReadCostsOnlyItself(string damaged)
    {
        var said = new List<string>();
        Task<GameServer> Start() => GameServer.Start(new() { data = _folder, log = said.Add });
        var sunny = new { type = "email", handle = "sunny@firefly.example", password = "lantern-4" };
        Visitor lok;
        await using (var server = await Start())
        {
            await new Visitor(server.address).Arrive(sunny);
            lok = await new Visitor(server.address).Arrive();
        }
        // Finds sunny's document by its address; lok came as a guest without one and is not
        // matched. Everyone gets JSON that breaks off after its first brace.
        Run("UPDATE documents SET json = $0 WHERE json LIKE '%\"email\":\"sunny%'", damaged);
        Run("UPDATE documents SET json = '{' WHERE kind = 'Everyone'");

        await using (var server = await Start())
        {
            var back = await new Visitor(server.address) { token = lok.token }.Ask("GET /players/profile");
            Assert.That(Visitor.Inventory(back!), Is.EquivalentTo(lok.bag));
            var anew = await new Visitor(server.address).Ask("POST /qimapi/login", sunny);
            static string Number(JsonNode? all) => (string)all!["player"]!["playerID"]!;
            Assert.That(Number(anew), Is.Not.EqualTo(Number(back)), "nobody gets another one's number");
        }
        // said has gathered the lines of three starts, and two documents were damaged, so this
        // last start may add nothing.
        await using (await Start()) Assert.That(said, Has.Count.EqualTo(2), "each is named once, and then lies aside");
    }

    /// <summary>Others see what a hand, or an older server, has changed in a player's document.</summary>
    [Test]
    public async Task WhatOthersKnowIsWhatStandsInTheBooks()
    {
        Task<GameServer> Start() => GameServer.Start(new() { data = _folder, log = _ => { } });
        Visitor sunny;
        await using (var server = await Start()) sunny = await new Visitor(server.address).Arrive();
        foreach (var name in new[] { "Sunny", "Rainy" })
        {
            // Renames every player in the file, whoever got the sofa first among them. Visitors
            // who arrive afterwards don't carry the name until the next update.
            Run("UPDATE documents SET json = json_set(json, '$.name', $0) WHERE kind = 'Player'", name);
            for (var start = 0; start < 2; start++)
                await using (var server = await Start())
                {
                    var other = await new Visitor(server.address).Arrive();
                    var first = (await other.Ask("GET /items/statistics?itemID=item-sofa"))!["firstPlayer"]!;
                    Assert.That((string?)first["name"], Is.EqualTo(name));
                }
        }
    }

    /// <summary>Older files know that a stage was won, and not when.</summary>
    [Test]
    public async Task TheEndingOfAnOldWinIsTold()
    {
        Task<GameServer> Start() => GameServer.Start(new() { data = _folder, log = _ => { } });
        Visitor sunny;
        await using (var server = await Start()) sunny = await new Visitor(server.address).Arrive();
        // A single win is all that the document says of its stages, with no time to go by.
        Run("UPDATE documents SET json = json_set(json, '$.stages', json('{\"night_market\":{\"wins\":1}}')) WHERE kind = 'Player'");
        await using (var server = await Start())
        {
            var paper = await new Visitor(server.address) { token = sunny.token }.Ask("GET /qimapi/latestNews");
            Assert.That(paper!["latestNews"]!.ToJsonString(), Does.Contain("Forty-Two Plates"));
        }
    }

    /// <summary>What is thrown calms nobody, so whoever moved in before there was a straw would stand there with empty hands.</summary>
    [Test]
    public async Task WhoMovedInLongAgoIsUpToDate()
    {
        Task<GameServer> Start() => GameServer.Start(new() { data = _folder, log = _ => { } });
        Visitor sunny;
        await using (var server = await Start()) sunny = await new Visitor(server.address).Arrive();
        // Takes the straw out of the bag, out of what was ever held and out of its hotbar slot;
        // that key is quoted in the path because of its comma.
        Run("UPDATE documents SET json = json_remove(json, '$.items.pea_straw', '$.everHeld.pea_straw', '$.hotbar.\"0,2\"') WHERE kind = 'Player'");
        Run("UPDATE documents SET json = json_set(json, '$.partners', json('[\"golden_dragon\"]')) WHERE kind = 'Player'");
        await using (var server = await Start())
            for (var visit = 0; visit < 2; visit++)
            {
                // On the second visit there must still be one straw and one slot with it, so what
                // the first visit made up for is not given again.
                var own = (await new Visitor(server.address) { token = sunny.token }.Ask("POST /qimapi/login"))!;
                Assert.That(Visitor.Inventory(own)["item-pea_straw"], Is.EqualTo(1));
                Assert.That(own["hotbar"]!.AsArray().Select(slot => (string)slot!["itemID"]!), Has.One.EqualTo("item-pea_straw"));
                Assert.That((string?)own["memberships"]!.AsArray().Single()!["merchantID"], Is.EqualTo("merchant-goldendragon"));
            }
    }

    [Test, Platform(Exclude = "Win"), System.Runtime.Versioning.UnsupportedOSPlatform("windows")]
    public async Task OthersOnTheMachineCannotReadIt()
    {
        var file = Path.Combine(_folder, "players.db");
        File.WriteAllText(file, "");                        // as it was left by a server that let everybody look
        File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead);
        using var store = new Store(file);
        // Writing makes the store put further files beside the database, and the count below makes
        // sure they are among those checked.
        await store.Do(() => store.Add("mail:a@b.hk", new Code { code = "123456" }));
        var files = System.IO.Directory.GetFiles(_folder);
        Assert.That(files, Has.Length.GreaterThan(1));
        Assert.That(files.Select(File.GetUnixFileMode), Is.All.EqualTo(UnixFileMode.UserRead | UnixFileMode.UserWrite));
    }

    static async Task Play(Visitor visitor, Random chance)
    {
        // The first twist costs nothing. freeTwists-- <= 0 compares before it subtracts: 1 at the
        // first answer, so no ticket; 0 at the second, so one ticket.
        var freeTwists = 1;
        var stage = (await visitor.Ask("POST /points/codeStage", new { stageID = "stage-first_lantern", sceneID = "scene-first_lantern" }))!;
        // Runs alongside the calls, so at least 3.5 seconds lie between opening the stage and
        // reporting it.
        var played = Task.Delay(TimeSpan.FromSeconds(3.5));
        for (var i = 0; i < Calls; i++)
            switch (chance.Next(7))
            {
                case 0:                                     // buys, perhaps more than there is money for
                    var count = chance.Next(1, 4);
                    // null is a refusal and leaves the bag alone. An answer adds the goods and
                    // takes the price, 5 glimmer apiece: a count of 3 costs 15.
                    if (await visitor.Ask("POST /game/buyItem", new { itemListID = "good-ho_stall-lotus_bun-4", count }) is { } bought)
                    {
                        visitor.Take(bought["items"]);
                        visitor.Count("item-glimmer", -5 * count);
                    }
                    break;
                case 1:                                     // the last two of a kind in the world
                    if (await visitor.Ask("POST /retail-rewards/redeem", new { retailRewardID = "golden_dragon_steps/0" }) is { } present) visitor.Take(present["rewards"]);
                    break;
                case 2:
                    if (await visitor.Ask("POST /game/buyItem", new { itemListID = "draw-street_capsules", count = 1 }) is { } drawn)
                    {
                        visitor.Take(drawn["items"]);
                        if (freeTwists-- <= 0) visitor.Count("item-lucky_ticket", -1);
                    }
                    break;
                case 3:                                     // the same code twice at once
                    // Two Visitors with one token are one player to the server. Whatever either
                    // answer promises goes into the bag, so a reward paid once but promised twice
                    // shows up when the bag is compared.
                    foreach (var answer in await Task.WhenAll(Twice(() => new Visitor(visitor.address) { token = visitor.token }.Ask("POST /qimapi/redeem", new { code = "HELLO-BAY" })))) visitor.Take(answer?["rewards"]);
                    break;
                case 4:
                    if (await visitor.Ask("POST /game/completeMission", new { missionID = "mission-say_hello" }) is { } done)
                    {
                        visitor.Take(done["rewards"]);
                        // The answer lists the rewards; the two buns handed in have to be counted
                        // here.
                        visitor.Count("item-lotus_bun", -2);
                    }
                    break;
                case 5:
                    var gifts = (await visitor.Ask("GET /players/gifts"))!["gifts"]!.AsArray().Select(gift => (string)gift!["_id"]!).ToList();
                    // Names each gift twice in one request: gifts a and b go out as a, b, a, b,
                    // and the bag takes what the answer says was given.
                    visitor.Take((await visitor.Ask("POST /players/claimGifts", new { playerGiftIDs = gifts.Concat(gifts) }))!["gifts"]);
                    break;
                case 6:                                     // looks at what others do
                    await visitor.Ask(chance.Next(2) == 0 ? "GET /fans/playerRanking?fanID=fan-dodo" : "GET /game/shops");
                    break;
            }

        await played;                                       // and then reported twice at once
        // key and sceneData come from the codeStage answer, so the stage has to be opened before
        // it can be reported.
        var report = new
        {
            actions = new[] { new { type = "CompleteSceneEvent" } }, sCk = new { t = false },
            key = (string)stage["key"]!, sceneData = (string)stage["scene"]!, score = chance.Next(600),
        };
        Task<JsonNode?> Report() => new Visitor(visitor.address) { token = visitor.token }.Ask("POST /qimapi/endGame", report);
        // A refused report is null, and so are the rewards read from it. NothingIsMadeOrLost
        // checks afterwards that the first reward was paid once.
        foreach (var answer in await Task.WhenAll(Twice(Report)))
        {
            visitor.Take(answer?["rewards"]!["firstClearRewards"]);
            visitor.Take(answer?["rewards"]!["stageRewards"]);
        }
    }

    /// <summary>
    /// Calls ask two times, and both tasks are started before either is awaited; one task listed
    /// twice would send a single request.
    /// </summary>
    static IEnumerable<Task<JsonNode?>> Twice(Func<Task<JsonNode?>> ask) => [ask(), ask()];
}
