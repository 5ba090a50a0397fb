/*
 * Builds the records in which a client gets its player: Whole gathers person, bag, hotbar, skills
 * and the rest into one answer, using the methods below and some from the other calls. They read
 * the player and change nothing. Items that the world data no longer knows are left out of bag and
 * hotbar.
 */
namespace Streetlore.Server;

// The whole player, as clients keep it.
partial class Calls
{
    /// <param name="token">Only who has just signed in is told.</param>
    object Whole(Player player, string language, string? token = null) => new
    {
        token,
        userToken = token,
        player = Person(player),
        inventory = Inventory(player),
        hotbar = Hotbar(player),
        stats = Stats(player),
        coupons = OwnCoupons(player),
        memberships = Memberships(player),
        citizens = Citizens(player, language),
        wallets = OwnWallets(player),
        mapTreasure = OwnTreasures(player),
    };

    /// <summary>
    /// The player's own view, with email, phone and hkid. For other people's eyes use Face, which
    /// leaves these out.
    /// </summary>
    object Person(Player player) => new
    {
        _id = player.id,
        player.playerID,
        player.displayID,
        player.name,
        player.gender,
        profileImage = Url(player.picture),
        level = 1,
        reputation = 0,
        status = 1,
        lastLogin = Now,
        player.email,
        player.phone,
        player.hkid,
        player.verified,
        player.tutorialLevel,
        tutorialData = player.tutorials,
        linkages = new { guest = player.isGuest ? 1 : 0, player.email, player.google, player.apple, fb = "" },
    };

    /// <summary>What others may know of a player.</summary>
    object Face(Glimpse player) => new
    {
        _id = player.id,
        player.playerID,
        player.name,
        player.gender,
        profileImage = Url(player.picture),
        level = 1,
        reputation = 0,
    };

    /// <summary>In the order of the bag's tabs: what one takes along comes before furniture and keepsakes.</summary>
    IEnumerable<object> Inventory(Player player)
        => from entry in player.items where world.IsItem(entry.Key)
           orderby world.Items.types.FindIndex(type => type.name == world.Item(entry.Key).type)
           select new
           {
               // The id of this entry in the bag, while itemID names the kind of thing. A type
               // missing from the list of types has index -1 and so sorts first.
               _id = entry.Value.entry,
               itemID = WorldData.Id(entry.Key),
               player.playerID,
               entry.Value.count,
               unavailableCount = entry.Value.away,
               equipped = false,
               shortcutPos = 0,
           };

    /// <summary>
    /// Slots are keyed "row,column", so "0,3" is row 0, column 3. A key must hold two whole
    /// numbers, or parsing throws.
    /// </summary>
    IEnumerable<object> Hotbar(Player player)
        => from slot in player.hotbar where world.IsItem(slot.Value)
           let at = slot.Key.Split(',')
           select new { row = int.Parse(at[0]), column = int.Parse(at[1]), itemID = WorldData.Id(slot.Value) };

    /// <summary>The player's skills, with those at which one is still a beginner.</summary>
    IEnumerable<object> Stats(Player player)
        => from skill in world.Skills let name = skill.name let own = player.stats.GetValueOrDefault(name) select new
    {
        // Put together from player and skill, so a skill without a stored entry has a steady id,
        // too; its values are then 0.
        _id = $"{player.id}-{name}",
        player.playerID,
        statName = name,
        currentVal = own?.value ?? 0,
        points = own?.points ?? 0,
    };

    /// <summary>
    /// A referral shows as 1 once its mark is in the player's done set.
    /// </summary>
    static IEnumerable<object> Memberships(Player player) => player.partners.Select(partner => new
    {
        _id = $"{player.id}-{partner}",
        merchantID = "merchant-" + partner,
        player.playerID,
        referral = player.done.Contains(Referral(partner)) ? 1 : 0,
    });
}
