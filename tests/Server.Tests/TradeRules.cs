using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Whoever only trades, without playing, gets nothing out of nothing.</summary>
public class TradeRules
{
    /// <param name="Name">Where it stands.</param>
    /// <param name="Gives">How many on average.</param>
    record Trade(string Name, IReadOnlyDictionary<string, int> Takes, Dictionary<string, double> Gives);

    /// <summary>All that can be had any number of times a day.</summary>
    static IEnumerable<Trade> Endless(WorldData world)
    {
        foreach (var shop in world.Shops.shops)
            foreach (var good in shop.goods ?? [])
                if (good is { perDay: null, limit: null, worldLimit: null })
                    yield return new($"{shop.name} {good.item}", good.price, new() { [good.item] = good.count });

        foreach (var draw in world.Draws.draws)
        {
            var weight = draw.table.Sum(row => row.weight);
            var gives = draw.table.ToDictionary(row => row.item, row => (row.count + row.more / 2.0) * row.weight / weight);
            yield return new(draw.name, draw.cost, gives);
        }
        foreach (var (_, mission) in world.Missions)
            if (mission is { limit: null, worldLimit: null }) yield return new(mission.name, mission.needs, Exactly(mission.rewards));

        foreach (var chest in world.Items.items)
            if (chest.treasure is { } treasure)
                yield return new(chest.name, new Dictionary<string, int> { [chest.name] = 1 }, Exactly(treasure.owner));
    }

    static Dictionary<string, double> Exactly(IReadOnlyDictionary<string, int> amounts)
        => amounts.ToDictionary(entry => entry.Key, entry => (double)entry.Value);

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
