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
}
