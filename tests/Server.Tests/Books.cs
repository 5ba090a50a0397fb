using System.Diagnostics;
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>
/// Two hundred players at once, in no order, asking twice, asking for too much. Then the power goes, and everybody still
/// has what the answers said.
/// </summary>
public class Books
{
    const int Players = 200, Calls = 25;
    string _folder = null!;
    Process? _process;

    [SetUp] public void Make() => (_folder, _process) = (System.IO.Directory.CreateTempSubdirectory("streetlore-books-").FullName, null);

    [TearDown]
    public void Clean()
    {
        _process?.Kill();
        _process?.Dispose();
        System.IO.Directory.Delete(_folder, recursive: true);
    }

    /// <summary>A server in a process of its own, that can be killed.</summary>
    async Task<string> Open()
    {
        _process = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Streetlore.Server.dll"), "0", _folder]) { RedirectStandardOutput = true })!;
        while (await _process.StandardOutput.ReadLineAsync() is { } line)
            if (line.Split(' ')[^1] is var address && address.StartsWith("http")) return address;
        throw new AssertionException("The server did not start.");
    }

    void PullThePlug()
    {
        _process!.Kill();                                   // as kill -9 does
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
            var back = new Visitor(address) { token = visitor.token };
            Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.EquivalentTo(visitor.bag));
        }
        PullThePlug();

        using var store = new Store(Path.Combine(_folder, "players.db"));
        var held = store.All<Player>().SelectMany(player => player.items).GroupBy(entry => entry.Key).ToDictionary(group => group.Key, group => group.Sum(entry => entry.Value.count));
        var everyone = store.All<Everyone>().Single();
        Assert.That(held, Is.EquivalentTo(everyone.counts.Where(entry => held.ContainsKey(entry.Key))), "all bags together are what the world has given out");
        Assert.That(store.All<Player>().SelectMany(player => player.items.Values).Min(item => item.count - item.away), Is.GreaterThanOrEqualTo(0));
        Assert.That(store.All<Player>().Max(player => player.everHeld.GetValueOrDefault("memory_first_lantern")), Is.EqualTo(1), "first rewards are paid once");
    }

    [Test]
    public async Task WhatWasAnsweredIsKept()
    {
        var address = await Open();
        var visitors = await Task.WhenAll(Enumerable.Range(0, 50).Select(_ => new Visitor(address).Arrive()));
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
        Assert.That(kept.Sum() - answered.Sum(), Is.InRange(0, visitors.Length), "and at most the one call of each that was on its way");
        Assert.That(kept.Zip(answered.Order()), Is.All.Matches<(int Kept, int Answered)>(entry => entry.Kept >= entry.Answered));
    }

    [Test]
    public async Task APressCountsOnceAlsoWhenThePowerGoesBeforeItsAnswer()
    {
        var visitor = await new Visitor(await Open()).Arrive();
        var twist = new { itemListID = "draw-street_capsules", count = 1 };
        var lost = await visitor.Ask("POST /game/buyItem", twist, "press-1");
        PullThePlug();

        var back = new Visitor(await Open()) { token = visitor.token };
        var again = await back.Ask("POST /game/buyItem", twist, "press-1");
        Assert.That($"{again}", Is.EqualTo($"{lost}"));
        visitor.Take(again!["items"]);
        Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.EquivalentTo(visitor.bag));
        await back.Ask("POST /game/buyItem", twist, "press-2");
        Assert.That(Visitor.Inventory((await back.Ask("GET /players/profile"))!), Is.Not.EquivalentTo(visitor.bag), "another press is another twist");
    }

    [Test]
    public void AFileThatNobodyCanReadIsPutAside()
    {
        var (file, said) = (Path.Combine(_folder, "players.db"), new List<string>());
        File.WriteAllText(file, "not a database, and longer than its first page would have to be to look like one");
        using (var store = Store.Open(file, said.Add)) Assert.That(store.All<Player>(), Is.Empty);
        Assert.That((said.Count, System.IO.Directory.GetFiles(_folder, "players.db.2*").Length), Is.EqualTo((1, 1)));
    }

    [Test, Platform(Exclude = "Win"), System.Runtime.Versioning.UnsupportedOSPlatform("windows")]
    public async Task OthersOnTheMachineCannotReadIt()
    {
        var file = Path.Combine(_folder, "players.db");
        File.WriteAllText(file, "");                        // as it was left by a server that let everybody look
        File.SetUnixFileMode(file, UnixFileMode.UserRead | UnixFileMode.UserWrite | UnixFileMode.GroupRead | UnixFileMode.OtherRead);
        using var store = new Store(file);
        await store.Do(() => store.Add("mail:a@b.hk", new Code { code = "123456" }));
        var files = System.IO.Directory.GetFiles(_folder);
        Assert.That(files, Has.Length.GreaterThan(1));
        Assert.That(files.Select(File.GetUnixFileMode), Is.All.EqualTo(UnixFileMode.UserRead | UnixFileMode.UserWrite));
    }

    static async Task Play(Visitor visitor, Random chance)
    {
        var (freeTwists, stage) = (1, (JsonNode?)null);
        for (var i = 0; i < Calls; i++)
            switch (chance.Next(9))
            {
                case 0:                                     // buys, perhaps more than there is money for
                    var count = chance.Next(1, 4);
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
                    foreach (var answer in await Task.WhenAll(Twice(() => new Visitor(visitor.address) { token = visitor.token }.Ask("POST /qimapi/redeem", new { code = "HELLO-BAY" })))) visitor.Take(answer?["rewards"]);
                    break;
                case 4:
                    stage = await visitor.Ask("POST /points/codeStage", new { stageID = "stage-first_lantern", sceneID = "scene-first_lantern" });
                    break;
                case 5 when stage is not null:              // reported twice at once, and perhaps later again
                    var report = new { actions = new[] { new { type = "CompleteSceneEvent" } }, sCk = new { t = false }, key = (string)stage["key"]!, sceneData = (string)stage["scene"]!, score = chance.Next(600) };
                    foreach (var answer in await Task.WhenAll(Twice(() => new Visitor(visitor.address) { token = visitor.token }.Ask("POST /qimapi/endGame", report))))
                    {
                        visitor.Take(answer?["rewards"]!["firstClearRewards"]);
                        visitor.Take(answer?["rewards"]!["stageRewards"]);
                    }
                    break;
                case 6:
                    if (await visitor.Ask("POST /game/completeMission", new { missionID = "mission-say_hello" }) is { } done)
                    {
                        visitor.Take(done["rewards"]);
                        visitor.Count("item-lotus_bun", -2);
                    }
                    break;
                case 7:
                    var gifts = (await visitor.Ask("GET /players/gifts"))!["gifts"]!.AsArray().Select(gift => (string)gift!["_id"]!).ToList();
                    visitor.Take((await visitor.Ask("POST /players/claimGifts", new { playerGiftIDs = gifts.Concat(gifts) }))!["gifts"]);
                    break;
                case 8:                                     // looks at what others do
                    await visitor.Ask(chance.Next(2) == 0 ? "GET /fans/playerRanking?fanID=fan-dodo" : "GET /game/shops");
                    break;
            }
    }

    static IEnumerable<Task<JsonNode?>> Twice(Func<Task<JsonNode?>> ask) => [ask(), ask()];
}
