using System.Diagnostics;
using System.Net.Http.Json;
using System.Text.Json.Nodes;
using Microsoft.Data.Sqlite;

namespace Streetlore.Benchmark;

/// <summary>A server of its own with many players in its books.</summary>
sealed class Crowd : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("streetlore-crowd-").FullName;
    readonly HttpClient _http = new();
    Process _process = null!;
    string _token = "";

    /// <summary>Of all that is kept, in bytes.</summary>
    public double documents { get; private set; }
    /// <summary>Seconds of work until the server listened.</summary>
    public double start { get; private set; }
    /// <summary>The same with books from somebody else, which the server has to read through once.</summary>
    public double firstStart { get; private set; }
    /// <summary>The same with nobody in the books.</summary>
    public double emptyStart { get; private set; }

    public Crowd(int players)
    {
        Open();
        emptyStart = start;
        _empty = Memory();
        Play();
        Close();
        Fill(players);
        Open();
        firstStart = start;
        Ask("PUT /players/editProfile", new { name = "Sunny" });           // what the server has seen of all goes to the disk with it
        Close();
        Open();
    }

    void Open()
    {
        var server = Path.Combine(AppContext.BaseDirectory, "Streetlore.Server.dll");
        _process = Process.Start(new ProcessStartInfo("dotnet", [server, "0", _folder]) { RedirectStandardOutput = true })!;
        do _address = _process.StandardOutput.ReadLine()?.Split(' ')[^1]
            ?? throw new InvalidOperationException("The server did not start.");
        while (!_address.StartsWith("http"));
        start = Work();
    }

    string _address = "";
    readonly double _empty;

    void Close()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }

    /// <summary>Seconds that its threads have worked: on a busy machine that tells more than the clock.</summary>
    double Work()
    {
        _process.Refresh();
        return _process.TotalProcessorTime.TotalSeconds;
    }

    double Memory()
    {
        _process.Refresh();
        return _process.WorkingSet64;
    }

    /// <summary>What the players cost beside an empty server, as a multiple of what they are on the disk.</summary>
    public double memory => (Memory() - _empty) / documents;

    JsonNode Ask(string call, object? body = null)
    {
        using var request = new HttpRequestMessage(new(call.Split(' ')[0]), _address + call.Split(' ', 2)[1]);
        if (body is not null) request.Content = JsonContent.Create(body);
        request.Headers.Add("token", _token);
        request.Headers.Add("Idempotency-Key", $"{Guid.NewGuid()}");
        using var response = _http.Send(request);
        var reply = JsonNode.Parse(response.Content.ReadAsStream())!;
        return (bool?)reply["success"] == true ? reply["result"]! : throw new InvalidOperationException($"{call}: {reply["message_name"]}");
    }

    static readonly object Here = new { lat = 22.28795, lng = 114.16285 };

    /// <summary>Somebody who has been here for a while, so that the others can be made alike.</summary>
    void Play()
    {
        _token = (string)Ask("POST /qimapi/register", new { })["token"]!;
        Ask("POST /fans/startFans", new { fanIDs = new[] { "fan-dodo", "fan-wokky", "fan-clemmie" } });
        Ask("POST /fans/addPoints", new { fanID = "fan-dodo", points = 5 });
        Ask("POST /points/map", Here);
        var stage = Ask("POST /points/codeStage", new { stageID = "stage-first_lantern" });
        Thread.Sleep(3500);                                 // nobody wins sooner
        Ask("POST /qimapi/endGame", new
        {
            actions = new[] { new { type = "CompleteSceneEvent" } },
            key = (string)stage["key"]!,
            sceneData = (string)stage["scene"]!,
            score = 200,
        });
        foreach (var code in new[] { "HELLO-BAY", "TWIST-TEN", "FREE-TWIST" }) Ask("POST /qimapi/redeem", new { code });
    }

    void Fill(int players)
    {
        using var db = new SqliteConnection($"Data Source={Path.Combine(_folder, "players.db")};Pooling=False");
        db.Open();
        using var all = db.BeginTransaction();
        object? Run(string sql, params string[] values)
        {
            using var command = db.CreateCommand();
            command.CommandText = sql;
            foreach (var (i, value) in values.Index()) command.Parameters.AddWithValue($"${i}", value);
            return command.ExecuteScalar();
        }
        var one = (string)Run("SELECT json FROM documents WHERE kind = 'Player'")!;
        var first = (string)JsonNode.Parse(one)!["id"]!;
        var replies = JsonNode.Parse(one)!["replies"]!.AsArray().Select(mark => (string)mark!)
            .Select(mark => (mark, (string)Run("SELECT json FROM replies WHERE id = $0", $"{first}/{mark}")!)).ToList();
        for (var i = 2; i <= players; i++)
        {
            var player = JsonNode.Parse(one)!;
            var id = $"{i:x32}";
            (player["id"], player["playerID"], player["displayID"]) = (id, $"P{i:000000}", $"{100_000 + i}");
            player["fans"]!["dodo"]!["points"] = i % 997;
            player["stages"]!["first_lantern"]!["best"] = i % 499;
            foreach (var (n, room) in player["rooms"]!.AsArray().Index()) (room!["id"], room["code"]) = ($"{i:x31}{n}", $"{i:X7}{n}");
            Run("INSERT INTO documents VALUES ('Player', $0, $1)", id, player.ToJsonString());
            foreach (var (mark, reply) in replies) Run("INSERT INTO replies SELECT $0, max(day), $1 FROM replies", $"{id}/{mark}", reply);
        }
        Run("UPDATE documents SET json = json_set(json, '$.players', $0 + 0) WHERE kind = 'Everyone'", $"{players}");
        documents = Convert.ToDouble(Run("SELECT sum(length(CAST(json AS BLOB))) FROM documents"));
        all.Commit();
    }

    /// <summary>Milliseconds of work for the calls that a player makes most. The first one does nothing.</summary>
    public IEnumerable<(string Call, double Milliseconds)> Calls()
    {
        (string Call, object? Body)[] calls =
        [
            ("GET /utility/now", null),
            ("GET /players/profile", null),
            ("POST /points/map", Here),
            ("GET /players/gifts", null),
            ("GET /qimapi/latestNews", null),
            ("GET /fans/playerFans", null),
            ("GET /fans/playerRanking?fanID=fan-dodo", null),
            ("GET /fans/playerRanking?fanID=fan-dodo&type=week", null),
            ("GET /fans/playerContents?fanID=fan-dodo", null),
            ("GET /game/connections", null),
            ("GET /game/room?roomCode=00000990", null),
            ("POST /game/enterStage", new { stageID = "stage-first_lantern" }),
            ("POST /game/buyItem", new { itemListID = "good-ho_stall-lotus_bun-4", count = 1 }),
            ("POST /merchants/savePlayerRecord", new { merchantID = "m", recordName = "r", recordVal = "v", recordData = new { } }),
        ];
        var before = 0.0;
        foreach (var (call, body) in calls)
        {
            const int Times = 100;
            for (var i = -20; i < Times; i++)
            {
                if (i == 0) before = Work();
                try { Ask(call, body); }
                catch (InvalidOperationException) { }       // the money has run out: to say so takes as long
            }
            yield return (call, (Work() - before) / Times * 1000);
        }
    }

    public void Dispose()
    {
        Close();
        _http.Dispose();
        Directory.Delete(_folder, recursive: true);
    }
}
