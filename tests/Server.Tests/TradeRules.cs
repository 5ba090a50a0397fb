using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Whoever only trades, without playing, gets nothing out of nothing.</summary>
public class TradeRules
{
    /// <param name="Name">Where it stands.</param>
    /// <param name="Gives">How many on average.</param>
    record Trade(string Name, Dictionary<string, int> Takes, Dictionary<string, double> Gives);

    /// <summary>All that can be had any number of times a day.</summary>
    static IEnumerable<Trade> Endless(WorldData world)
    {
        foreach (var shop in world["shops"].List("shops"))
            foreach (var good in shop.List("goods").Where(good => good["perDay"] is null && good["limit"] is null && good["worldLimit"] is null))
                yield return new($"{shop.Text("name")} {good.Text("item")}", WorldData.Amounts(good["price"]), new() { [good.Text("item")] = good.Int("count") });

        foreach (var draw in world["draws"].List("draws"))
        {
            var weight = draw.List("table").Sum(row => row.Int("weight"));
            var gives = draw.List("table").ToDictionary(row => row.Text("item"), row => (row.Int("count") + row.Int("more") / 2.0) * row.Int("weight") / weight);
            yield return new(draw.Text("name"), WorldData.Amounts(draw["cost"]), gives);
        }
        foreach (var (_, mission) in world.Missions.Where(entry => entry.Mission["limit"] is null && entry.Mission["worldLimit"] is null))
            yield return new(mission.Text("name"), WorldData.Amounts(mission["needs"]), WorldData.Amounts(mission["rewards"]).ToDictionary(entry => entry.Key, entry => (double)entry.Value));

        foreach (var chest in world["items"].List("items").Where(item => item["treasure"] is not null))
            yield return new(chest.Text("name"), new() { [chest.Text("name")] = 1 }, WorldData.Amounts(chest["treasure"]!["owner"]).ToDictionary(entry => entry.Key, entry => (double)entry.Value));
    }

    /// <summary>
    /// Things can be valued so that no trade brings more than it takes: each is worth the most that one can make of it. In a loop
    /// with a profit these values would grow for ever.
    /// </summary>
    [Test]
    public void NoLoopGivesEndlessGoods()
    {
        var trades = Endless(new WorldData(Path.Combine(AppContext.BaseDirectory, "world"), "1.0.0")).ToList();
        Assert.That(trades.Where(trade => trade.Takes.Count == 0).Select(trade => trade.Name), Is.Empty, "free, and as often as one likes");
        var worth = new Dictionary<string, double>();
        List<string> growing = [];
        for (var round = 0; round < 200; round++)
        {
            growing = [];
            foreach (var trade in trades)
            {
                var (item, count) = trade.Takes.First();
                var made = trade.Gives.Sum(gift => gift.Value * worth.GetValueOrDefault(gift.Key, 1)) / count;
                if (made <= worth.GetValueOrDefault(item, 1) + 1e-6) continue;
                worth[item] = made;
                growing.Add($"{trade.Name}: {item} is worth {made:0.#}");
            }
            if (growing.Count == 0) break;
        }
        Assert.That(growing, Is.Empty);
        foreach (var (item, value) in worth.OrderByDescending(entry => entry.Value)) TestContext.Out.WriteLine($"{item}: {value:0.#}");
    }
}
