using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>A server of its own for each test, with a clock that the test turns.</summary>
public class ServerTest
{
    protected GameServer server = null!;
    protected readonly List<string> said = [];
    protected DateTime now;

    [SetUp]
    public async Task Open()
    {
        (now, server) = (new(2026, 3, 2, 4, 0, 0, DateTimeKind.Utc), null!);          // noon in the city
        said.Clear();
        server = await GameServer.Start(new() { now = () => now, seed = 7, log = line => { lock (said) said.Add(line); } });
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    private protected Task<Visitor> Guest() => new Visitor(server.address).Arrive();

    static readonly string[] Endings = ["KillAllMonster", "KillTargetMonster", "GetTargetItem", "SceneEvent"];

    /// <summary>Plays a stage for a minute and wins it, whatever its goal is.</summary>
    private protected async Task Win(Visitor visitor, string stage)
    {
        if (stage == "gone_fishing")
            await visitor.Ask("POST /game/buyItem", new { itemListID = "good-captain_tackle-fishing_rod-0", count = 1 });
        var begun = await visitor.Ask("POST /points/codeStage", new { stageID = "stage-" + stage });
        Assert.That(begun, Is.Not.Null, $"{stage}: {visitor.refusal}");
        now = now.AddMinutes(1);
        var actions = Endings.Select(ending => new { type = "Complete" + ending });
        var report = new { actions, key = (string)begun!["key"]!, sceneData = (string)begun["scene"]!, score = 100 };
        Assert.That(await visitor.Ask("POST /qimapi/endGame", report), Is.Not.Null, stage);
    }
}
