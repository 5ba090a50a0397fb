/*
 * Answers the calls about the hotbar, eating, item statistics and daily limits. Eating takes items
 * from the player and raises the hp stat up to MostHealth. Limits are only read here, through
 * Used, which the map's calls share.
 */
namespace Streetlore.Server;

// What a player holds in the hand, eats and wonders about.
partial class Calls
{
    /// <summary>
    /// Slots count from zero, so rows go from 0 to 9 and columns from 0 to 4; "row,column" is the
    /// key in the hotbar.
    /// </summary>
    const int Rows = 10, Columns = 5;

    void Items()
    {
        On("PUT /players/updateHotbar", ask =>
        {
            foreach (var change in ask.body.List("changes"))
            {
                var (row, column, item) = (change.Int("row"), change.Int("column"), world.ItemById(change.Text("itemID")));
                if (row is < 0 or >= Rows || column is < 0 or >= Columns)
                    throw new Refused("wrong_slot", "沒有這一格。", "There is no such slot.");
                // An item that is unknown or not owned empties the slot instead of being refused.
                if (item is not null && ask.player.Has(item) > 0) ask.player.hotbar[$"{row},{column}"] = item;
                else ask.player.hotbar.Remove($"{row},{column}");
            }
            return null;
        });
        On("POST /players/useItems", ask =>
        {
            var player = ask.player;
            var count = ask.Int("count");
            // The client sends the id of the inventory entry, not of the item. Without a match the
            // default pair has a null Key, tested below.
            var name = player.items.FirstOrDefault(entry => entry.Value.entry == ask.Text("inventoryID")).Key;
            if (name is null || count < 1) throw new Refused("no_such_item", "你沒有這樣東西。", "You don't have that.");
            var item = world.Item(name);
            if (item.action != ItemAction.eatIn && item.second != ItemAction.eatIn)
                throw new Refused("not_edible", "這個不能吃。", "That is not for eating.");
            Take(player, name, count);
            var health = player.stats["hp"];
            // Multiplied as long, so a large count cannot overflow before the cap. With 90 health,
            // heal 20, count 2 and a cap of 100, 130 becomes 100.
            health.value = (int)Math.Min(MostHealth(player), health.value + (long)item.attributes.GetValueOrDefault("heal") * count);
            return new { effects = new[] { new { statName = "hp", currentVal = health.value } }, skills = Array.Empty<object>() };
        });
        On("GET /items/statistics", ask =>
        {
            var item = world.ItemById(ask.Query("itemID")) ?? throw new Refused("no_such_item", "沒有這樣東西。", "There is no such thing.");
            var first = _store.Players.GetValueOrDefault(Everyone.firsts.GetValueOrDefault(item, ""));
            return new
            {
                _id = ask.Query("itemID"),
                lastReceived = ask.player.items.TryGetValue(item, out var own) ? own.last : (DateTime?)null,
                worldCount = Everyone.counts.GetValueOrDefault(item),
                firstPlayerID = first?.id,
                firstPlayer = first is null ? null : Face(first),
            };
        });
        On("GET /players/actionLimit", ask => new { actionLimit = Limit(ask.player, ask.Query("actionName")) });
    }

    int MostHealth(Player player)
    {
        var hp = world.Skill("hp");
        // With base 100, multiplier 10 and 3 points, the cap is 130.
        return hp.@base + hp.multiplier * player.stats["hp"].points;
    }

    object Limit(Player player, string name) => new
    {
        limitTime = 1440,
        limitCount = world.PerDay(name),
        limitType = name == "freeDraw" ? "window" : "daily",           // whoever waits at a machine sees it become free at midnight
        Used(player, name).total,
        firstDates = DayOf(Used(player, name)),
    };
    /// <summary>When the first use of today gives itself back: clients add a day to it.</summary>
    static DateTime[] DayOf(Player.Uses uses) => uses.total == 0 ? [] : [uses.day.AddHours(-8)];
    /// <summary>
    /// One empty record stands for everybody without uses today, yesterday's counts included. It
    /// must only be read: a change would show for all players.
    /// </summary>
    static readonly Player.Uses Unused = new();
    Player.Uses Used(Player player, string name)
        => player.uses.GetValueOrDefault(name) is { } uses && uses.day == CityTime.Date ? uses : Unused;
}
