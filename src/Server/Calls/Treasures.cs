/*
 * Lets players hide an item as a chest at a place on the map, find those of others, and collect a
 * reward once their own has ended. A stored chest lives in its owner's treasures: add puts it
 * there, claim-treasure records finders in it, and claim-owner-rewards removes it. Lok's chests
 * are not stored but worked out from place and day, and opening one leaves a mark with the player.
 * Both kinds draw their contents through Find and are sent through TreasureRecord.
 */
namespace Streetlore.Server;

// Chests that players hide in the street for each other.
partial class Calls
{
    /// <summary>
    /// Caps the stored chests in one answer; Lok's chest is added beyond it, so there can be 41.
    /// </summary>
    const int MostChests = 40;

    void Treasures()
    {
        // All checks come before Take, so a refused chest costs nothing, and Take comes before
        // Add, so no chest is hidden if the item cannot be taken.
        On("POST /map-treasures/add", ask =>
        {
            var (player, lat, lng) = (ask.player, ask.Number("lat"), ask.Number("lng"));
            // The item must exist and have a treasure entry of its own, which sets its hours,
            // finders and rewards.
            if (world.ItemById(ask.Text("itemID")) is not { } item || world.Item(item).treasure is not { } kind)
                throw new Refused("no_treasure", "這個不能埋起來。", "That cannot be hidden.");
            // Zero is refused only when both numbers are zero; a place on the equator or the prime
            // meridian is allowed.
            if (Math.Abs(lat) > 85 || Math.Abs(lng) > 180 || lat == 0 && lng == 0)
                throw new Refused("wrong_place", "這裡埋不了。", "It cannot be hidden here.");
            // Ended chests still fill a place until their owner collects the rewards. Those whose
            // item is no longer in the world data do not count.
            if (player.treasures.Count(IsThere) >= world.Rules.treasures)
                throw new Refused("too_many_treasures", "你埋的寶箱已經夠多了。", "You have hidden enough chests for now.");
            Take(player, item, 1);
            player.treasures.Add(new()
            {
                id = NewId(),
                item = item,
                until = Now.AddHours(kind.hours),
                lat = lat,
                lng = lng,
                angle = ask.body["mapTreasurePointData"].Number("eulerAngleY") % 360,
            });
            return null;
        });
        On("POST /map-treasures/claim-owner-rewards", ask =>
        {
            // Without a pointID all ended chests are collected at once.
            var ended = ask.player.treasures.FindAll(treasure => IsOver(treasure)
                && (ask.Text("pointID") == "" || treasure.id == ask.Text("pointID")));
            ask.player.treasures.RemoveAll(ended.Contains);
            // ToList makes the gifts happen here. Left lazy, Give would run only when the answer
            // is read, and again at each further reading.
            return new { rewards = ended.SelectMany(treasure => Give(ask.player, KindOf(treasure).owner)).ToList() };
        });
        On("POST /map-treasures/claim-treasure", ask =>
        {
            // Must come before the search for an owner, since Lok's chests are in no player's
            // list.
            if (ask.Text("pointID").StartsWith(Lok)) return new { treasure = OpenLoksChest(ask.player, ask.Text("pointID")) };
            var owner = _store.Crowd.OwnerOf(ask.Text("pointID"));
            if (owner is null || owner.id == ask.player.id) throw EmptyChest;
            var treasure = _store.Find<Player>(owner.id)?.treasures.Find(treasure => treasure.id == ask.Text("pointID"));
            // Add stands last, so a finder is recorded only when the chest exists and is still
            // open. It returns false for someone who has been here before.
            if (treasure is null || IsOver(treasure) || !treasure.finders.Add(ask.player.id)) throw EmptyChest;
            // The last finder closes the chest: with room for three, the third sets its end to
            // now. The find below is still theirs, as the end is not checked again.
            if (treasure.finders.Count >= KindOf(treasure).finders) treasure.until = Now;
            return new { treasure = Find(ask.player, KindOf(treasure)) };
        });
    }

    bool IsThere(Player.Treasure treasure) => world.IsItem(treasure.item);
    /// <summary>
    /// A chest whose item has left the world data gets a blank kind, so callers need no null check.
    /// </summary>
    Treasure KindOf(Player.Treasure treasure) => IsThere(treasure) ? world.Item(treasure.item).treasure! : new();
    DateTime EndOf(Player.Treasure treasure) => EndOf(treasure.until, TimeSpan.FromHours(KindOf(treasure).hours));
    bool IsOver(Player.Treasure treasure) => EndOf(treasure) <= Now;

    /// <summary>
    /// Ended chests are included, as their owner has yet to collect from them.
    /// </summary>
    IEnumerable<object> OwnTreasures(Player player)
    {
        var owner = new Glimpse { id = player.id, name = player.name, picture = player.picture };
        return player.treasures.Where(IsThere).Select(treasure => TreasureRecord(owner, treasure, player));
    }

    /// <summary>
    /// One's own, and of the others the nearest that are still to be found: where everybody begins, everybody hides some.
    /// </summary>
    IEnumerable<object> TreasuresNear(Player viewer, double lat, double lng, string language)
    {
        // One's own chests show even when over; those of others must be open and their owner not
        // off. False sorts before true, so after one's own come chests not yet found, then those
        // found, each by distance. The cap therefore drops found and far ones first.
        var chests = from owner in _store.Players.Values
                     from treasure in owner.treasures
                     let isOwn = owner.id == viewer.id
                     let distance = Metres.Between(lat, lng, treasure.lat, treasure.lng)
                     where distance < Reach && IsThere(treasure) && (isOwn || !IsOver(treasure) && !owner.off)
                     orderby isOwn descending, treasure.finders.Contains(viewer.id), distance
                     select TreasureRecord(owner, treasure, viewer);
        return chests.Take(MostChests).Concat(LoksChest(viewer, lat, lng, language));
    }

    // ---- Lok hides a chest in every quarter, each day anew, so that whoever plays alone finds something, too

    const string Lok = "lok/", LoksItem = "neighbour_chest";
    /// <summary>
    /// In degrees, for latitude and longitude alike: about 670 metres from south to north, and less
    /// from west to east away from the equator.
    /// </summary>
    const double Quarter = 0.006;
    const int MostOfLoks = 3;
    static Refused EmptyChest => new("treasure_gone", "寶箱已經空了。", "The chest is empty.");

    /// <summary>None where it would stay shut: whoever has had enough for today sees only those.</summary>
    IEnumerable<object> LoksChest(Player viewer, double lat, double lng, string language)
    {
        // Floor rather than a cast, so that quarters go on evenly below zero. Latitude 25.034 lies
        // in row 4172, which spans 25.032 to 25.038.
        var (row, column) = (Math.Floor(lat / Quarter), Math.Floor(lng / Quarter));
        // The day is part of the id, so yesterday's marks do not match today's chest.
        var (id, opened) = ($"{Lok}{row}/{column}/{Day}", Used(viewer, Lok).marks);
        if (opened.Count >= MostOfLoks && !opened.Contains(id)) return [];
        var host = world.Person("lok");
        // The seed is made of quarter and day, so everyone gets the same spot without its being
        // stored. Latitude is drawn before longitude; swapping them would move the chests.
        var spot = new Random((int)(row * 31 + column * 7 + Day));
        // The spot keeps to the middle 60 percent of the quarter each way: in row 4172, from
        // 25.0332 to 25.0368.
        var chest = new Player.Treasure
        {
            id = id,
            item = LoksItem,
            lat = (row + 0.2 + 0.6 * spot.NextDouble()) * Quarter,
            lng = (column + 0.2 + 0.6 * spot.NextDouble()) * Quarter,
            until = Tomorrow.AddHours(-8),
        };
        if (opened.Contains(id)) chest.finders.Add(viewer.id);
        return [TreasureRecord(new Glimpse { id = "lok", name = host.In(language), picture = WorldData.Picture(host.model) }, chest, viewer)];
    }

    Reward OpenLoksChest(Player player, string id)
    {
        var uses = Today(player, Lok);
        // The id must have the four parts that LoksChest wrote and carry today's number. Add comes
        // last, so a refused try uses up none of the day's chests.
        if (id.Split('/') is not [_, var row, var column, var day] || !int.TryParse(row, out _) || !int.TryParse(column, out _)
            || day != $"{Day}" || uses.marks.Count >= MostOfLoks || !uses.marks.Add(id))
            throw EmptyChest;
        return Find(player, world.Item(LoksItem).treasure!);
    }

    /// <summary>One of the things in a chest.</summary>
    Reward Find(Player player, Treasure chest)
    {
        // Each entry is equally likely; its count says how much one gets, not how often. The list
        // must not be empty.
        var finds = chest.finds.ToList();
        var (item, count) = finds[_chance.Next(finds.Count)];
        return Give(player, item, count)[0];
    }

    /// <summary>
    /// Built for one viewer: isOwner and playerCollected differ from player to player.
    /// </summary>
    object TreasureRecord(Glimpse owner, Player.Treasure treasure, Player viewer) => new
    {
        _id = treasure.id,
        latitude = treasure.lat,
        longitude = treasure.lng,
        placeID = treasure.id,
        cellID = "",
        type = "map_treasure",
        vectorMapID = "",
        tags = "map_treasure",
        pointData = new
        {
            changeName = "",
            turnOnDeco = Array.Empty<string>(),
            addOnDeco = Array.Empty<object>(),
            height = 0,
            videoPath = Array.Empty<string>(),
            imagePath = Array.Empty<string>(),
        },
        itemID = WorldData.Id(treasure.item),
        endDate = EndOf(treasure),
        treasureClaimed = treasure.finders.Count,
        isOwner = owner.id == viewer.id,
        playerCollected = treasure.finders.Contains(viewer.id),
        data = new { eulerAngleY = treasure.angle },
        owner = new { _id = owner.id, owner.name, profileImage = Url(owner.picture) },
    };
}
