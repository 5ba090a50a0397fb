/*
 * Gives and takes items, and sends other rewards on to the fan clubs and coupons. Give sorts
 * rewards by the prefix of their name, and plain items end in GiveItem. GiveItem and Take also
 * keep the totals in Everyone.counts, so changing player.items directly would put those out of
 * step.
 */
namespace Streetlore.Server;

// Every change of what a player holds goes through here.
partial class Calls
{
    const int MostOfOne = 999_999;

    Everyone Everyone => _store.Find<Everyone>("all") ?? _store.Add("all", CountAgain());

    /// <summary>What can be told from the players, should the books of all be lost: nobody gets another one's number.</summary>
    Everyone CountAgain()
    {
        var all = new Everyone();
        foreach (var player in _store.All<Player>())
        {
            // Keeps the highest number in use: "P12" counts as 12.
            all.players = Math.Max(all.players, int.Parse(player.playerID.TrimStart('P')));
            foreach (var (name, holding) in player.items) Count(all.counts, name, holding.count);
        }
        return all;
    }

    /// <summary>Puts rewards where they belong, and tells what they were.</summary>
    List<Reward> Give(Player player, IReadOnlyDictionary<string, int> rewards)
    {
        var given = new List<Reward>();
        foreach (var (name, count) in rewards)
        {
            // Skipped rewards are missing from the returned list too.
            if (count <= 0 || !world.IsPrize(name)) continue;
            // Has to be read before everHeld is raised at the end of the loop, or nothing would
            // ever be new. PutAtHand depends on the same order.
            given.Add(WorldData.Reward(name, count) with { isNew = !player.everHeld.ContainsKey(name) });
            switch (name.Split(':'))
            {
                case ["fans", var fan]: AddPoints(player, fan, count); break;
                case ["setting", var setting]: Club(player, world.FanOfSetting(setting)).settings.Add(setting); break;
                case ["coupon", var coupon]: for (var i = 0; i < count; i++) GiveCoupon(player, coupon); break;
                default:
                    GiveItem(player, name, count);
                    if (!player.everHeld.ContainsKey(name)) PutAtHand(player, name);
                    break;
            }
            Count(player.everHeld, name, count);
        }
        return given;
    }

    List<Reward> Give(Player player, string name, int count) => Give(player, new Dictionary<string, int> { [name] = count });

    /// <summary>Whoever has a new tool or snack finds it where they will look for it, as long as there is room.</summary>
    void PutAtHand(Player player, string name)
    {
        if (player.hotbar.Count == 0 || player.hotbar.ContainsValue(name)) return;         // it is only just being packed
        if (world.Item(name) is { action: ItemAction.no, second: ItemAction.no }) return;
        // Tries the places row by row and takes the first empty one; with none left, nothing
        // changes.
        var slots = from row in Enumerable.Range(0, WorldData.HotbarRows) from column in Enumerable.Range(0, Columns) select $"{row},{column}";
        if (slots.FirstOrDefault(slot => !player.hotbar.ContainsKey(slot)) is { } free) player.hotbar[free] = name;
    }

    void GiveItem(Player player, string name, int count)
    {
        if (!player.items.TryGetValue(name, out var holding)) player.items[name] = holding = new() { entry = NewId() };
        // Cuts the gift at the limit: with 999,990 held, 20 become 9. The cut number is also what
        // the world's total gets.
        count = Math.Min(count, MostOfOne - holding.count);
        holding.count += count;
        holding.last = Now;
        Count(Everyone.counts, name, count);
        Everyone.firsts.TryAdd(name, player.id);
    }

    void Take(Player player, string item, int count)
    {
        // A negative count would add items, so it is refused.
        if (count < 0 || player.Has(item) < count)
            throw new Refused("not_enough", $"{world.Item(item).zh}不夠。", $"Not enough: {world.Item(item).en}.");
        // Leaves early, as there may be no entry for an item of which none is held.
        if (count == 0) return;
        player.items[item].count -= count;
        // No entry stays at zero, so ContainsKey on player.items means having at least one.
        if (player.items[item].count == 0) player.items.Remove(item);
        Count(Everyone.counts, item, -count);
    }

    void Take(Player player, IReadOnlyDictionary<string, int> amounts)
    {
        foreach (var (item, count) in amounts) Take(player, item, count);
    }

    static Dictionary<string, int> Times(IReadOnlyDictionary<string, int> amounts, int count)
        => amounts.ToDictionary(entry => entry.Key, entry => entry.Value * count);

    /// <summary>Each by its weight.</summary>
    T Draw<T>(IReadOnlyList<T> all, Func<T, int> weight)
    {
        // Weights 2 and 3 draw from 0 to 4. A 3 becomes 1 after the first and -2 after the second,
        // which wins. At least one weight must be positive, or First finds nothing and throws.
        var at = _chance.Next(all.Sum(weight));
        return all.First(one => (at -= weight(one)) < 0);
    }
}
