using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Benchmark;

static class Reading
{
    /// <summary>How much longer the whole way from 10 MB of game data to its records takes than a plain look at its tokens.</summary>
    public static double GameData()
    {
        var text = Encoding.UTF8.GetBytes(Long(10_000_000).ToJsonString());
        var records = Clock.Of(() => mGameData.Parse((JsonObject)Json.Read(text)!), 12);
        var plain = Clock.Of(() => JsonDocument.Parse(text).Dispose(), 12);
        return records / plain;
    }

    /// <summary>The sample world, with all of its lists repeated until it is that long.</summary>
    static JsonNode Long(int bytes)
    {
        var data = new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "1.0.0").GameData;
        var times = bytes / Encoding.UTF8.GetByteCount(data.ToJsonString());
        foreach (var (_, list) in data.AsObject())
            if (list is JsonArray rows)
                foreach (var row in Enumerable.Repeat<JsonNode?[]>([.. rows], times).SelectMany(copy => copy)) rows.Add(row!.DeepClone());
        return data;
    }
}
