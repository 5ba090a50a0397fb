/*
 * Checks fan rankings from two sides. The first test changes a Store at random and compares the
 * standings that store.Crowd hands out with a list sorted afresh from the players themselves. The
 * second goes through the server: seventy guests earn points, and one of them turns the pages by
 * sending back how many places have come so far.
 */
using System.Text.Json.Nodes;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Nobody sorts all players when somebody asks for a ranking, and still it is right.</summary>
public class RankingRules : ServerTest
{
    [Test]
    public async Task ARankingFollowsEveryChange()
    {
        using var store = new Store(null);
        var chance = new Random(5);
        var monday = new DateTime(2026, 3, 2);
        // The expected answer, worked out the slow way: players who are off, have no dodo club or
        // have no points drop out, and Order() uses Standing's own comparison.
        Standing[] InOrder(Func<Player.FanClub, int> points)
            => [.. store.All<Player>().Where(player => !player.off && player.fans.ContainsKey("dodo"))
                .Select(player => new Standing(points(player.fans["dodo"]), player.playerID)).Where(one => one.Points > 0).Order()];

        for (var i = 0; i < 600; i++)
        {
            await store.Do(() =>
            {
                var id = $"{chance.Next(60)}";
                if (chance.Next(10) == 0) store.Remove<Player>(id);
                else
                {
                    var player = store.Take<Player>(id);
                    (player.playerID, player.off) = ("P" + id, chance.Next(8) == 0);
                    // Points from 0 to 8 among at most sixty players make ties common, so the
                    // order within a tie is tested too.
                    player.fans["dodo"] = new() { points = chance.Next(9), week = chance.Next(4), weekOf = monday.AddDays(7 * chance.Next(2)) };
                }
                return true;
            });
            if (i % 20 > 0) continue;
            var (ever, week) = (store.Crowd.OfFans("dodo"), store.Crowd.OfFans("dodo", monday));
            Assert.That(ever.Places(0, 99), Is.EqualTo(InOrder(club => club.points)));
            Assert.That(week.Places(0, 99), Is.EqualTo(InOrder(club => club.weekOf == monday ? club.week : 0)));
            // CountBefore must undo Places: the entry at index 3 has exactly three before it.
            foreach (var (place, one) in ever.Places(0, 99).Index()) Assert.That(ever.CountBefore(one), Is.EqualTo(place));
        }
    }

    /// <summary>Whoever turns the pages meets players and neighbours once each, and themselves where they were told.</summary>
    [Test]
    public async Task PagesOfARankingFollowEachOther()
    {
        var visitors = await Task.WhenAll(Enumerable.Range(0, 70).Select(_ => Guest()));
        foreach (var (i, visitor) in visitors.Index())
            await visitor.Ask("POST /fans/addPoints", new { fanID = "fan-dodo", points = 1 + i % 7 });
        var places = new List<(int Rank, int Points, string Who)>();
        // Starting at -1 lets the first page be asked with lastRank=0; a page that adds nothing
        // ends the loop.
        for (var before = -1; before < places.Count;)
        {
            before = places.Count;
            var page = await visitors[3].Ask($"GET /fans/playerRanking?fanID=fan-dodo&type=week&lastRank={before}");
            places.AddRange(page!["ranking"]!.AsArray().Select(one => ((int)one!["rank"]!, (int)one["points"]!, (string)one["playerID"]!)));
            // Until the asker's own rank has been loaded, FirstOrDefault gives an empty tuple with
            // 0 points. After that it must be 4, since visitor 3 was given 1 + 3 % 7.
            Assert.That(places.FirstOrDefault(one => one.Rank == (int)page["playerRank"]!).Points, Is.AnyOf(0, 4));
        }
        var beyond = await visitors[3].Ask($"GET /fans/playerRanking?fanID=fan-dodo&lastRank={int.MaxValue}");
        Assert.That(beyond!["ranking"]!.AsArray(), Is.Empty);
        Assert.That(places.Select(one => one.Rank), Is.EqualTo(Enumerable.Range(1, places.Count)));
        Assert.That(places.Select(one => one.Points), Is.Ordered.Descending);
        Assert.That(places.Count(one => one.Who.StartsWith('P')), Is.EqualTo(visitors.Length));
        Assert.That(places.Select(one => one.Who), Is.Unique);
    }
}
