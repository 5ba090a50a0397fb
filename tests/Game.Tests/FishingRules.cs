/*
 * Tests the rules of the fishing pond by calling the system directly, as its hook and its fish
 * would. Set builds a pond with chosen numbers of fish, Drop lays out the hook and Gather brings
 * fish to it, in that order. After that a test steps the game and reads the fish, the hook and the
 * message that goes to the part.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The pond of the pier, with fewer fish.</summary>
public class FishingRules : PropTest
{
    Fishing_FishingSystem pond = null!;

    void Set(int carps, int grandpas = 0)
    {
        // A fixed seed makes the fish swim the same way in each run. The amounts have to be set
        // before Setup, which fills the pond by them.
        Chance.source = new(3);
        pond = Content.Current["props/FishPond"].Make(thing).Get<Fishing_FishingSystem>()!;
        (pond.fishTypes[0].amount, pond.fishTypes[1].amount) = (carps, grandpas);
        pond.Setup(part);
        game.Step(0.05f);
    }

    /// <summary>
    /// Places are given in the tank's own coordinates and turned into those of the world for the
    /// hook.
    /// </summary>
    void Drop(Vector3 place) => pond.hookDrop(pond.fishTank.TransformPoint(place));

    /// <summary>Puts a fish to the hook, which nibbles a second later at most.</summary>
    void Gather(params Fishing_Fish[] fishes)
    {
        foreach (var fish in fishes)
        {
            fish.owner.position = pond.hookPosition - Vector3.UnitZ * 0.1f;
            fish.setNearHook();
            pond.reportAddNearFishes(fish);
        }
    }

    [Test]
    public void FishAreNumberedAndStayInTheirWater()
    {
        Set(3, 1);
        Assert.That(pond.fishes.Select(fish => fish.owner.name), Is.EqualTo(new[] { "Fish 00", "Fish 01", "Fish 02", "Fish 03" }));
        game.Step(60);
        // The fish keep to a thin layer between 0.3 and 0.39 in height, less than 17 from the
        // middle.
        Assert.That(pond.fishes.Select(fish => fish.owner.position),
            Has.All.Matches<Vector3>(at => at.Y is >= 0.3f and <= 0.39f && at.Length() < 17));
        var before = pond.fishes[0].owner.position;
        pond.fishes[0].owner.position += Vector3.UnitX * 40;
        game.Step(0.02f);
        Assert.That(Vector3.Distance(pond.fishes[0].owner.position, before), Is.LessThan(0.1f), "nobody jumps out");
    }

    [Test]
    public void OnlyFourFindRoomAtTheHook()
    {
        Set(6);
        Drop(new(0, 0.4f, 0));
        Gather([.. pond.fishes]);
        game.Step(0.05f);
        // Six come in order and four may stay, so the first two are sent off, with a protection
        // against being drawn back.
        Assert.That((pond.nearFishes, pond.fishes.Count(fish => fish.attractProtect)), Is.EqualTo((pond.fishes[2..], 2)),
            "who came first makes way");
        game.Step(2);
        Assert.That(pond.fishes.Take(2).Select(fish => fish.status), Has.All.EqualTo("swim"), "and is not called back at once");
    }

    [Test]
    public void SevenNibblesEmptyTheHook()
    {
        Set(2);
        Drop(new(0, 0.4f, 0));
        // Six nibbles leave the hook in place and the seventh removes it. A pull without a hook
        // then sends no message.
        for (var i = 0; i < 6; i++) pond.hookReduceHP();
        Assert.That(pond.hook, Is.Not.Null);
        pond.hookReduceHP();
        Assert.That((pond.hook, pond.hookPosition), Is.EqualTo(((Fishing_Hook?)null, Vector3.Zero)));
        pond.hitTargetFish();
        Assert.That(part.monoMessageToPart, Is.Null);
    }

    [TestCase(6, "grandpa")]
    [TestCase(5, null)]                                     // one pull too few before it gets away
    public void AStrongFishWantsQuickHands(int pulls, string? caught)
    {
        Set(0, 1);
        var fish = pond.fishes[0];
        Drop(new(0, 0.4f, 0));
        Gather(fish);
        game.Step(1.2f);
        Assert.That(fish.status, Is.EqualTo("eatBait"));
        // Runs pulls + 1 times: one to hook the fish, then six or five to tire it.
        for (var i = 0; i <= pulls; i++) pond.hitTargetFish();          // the first one hooks it
        game.Step(4.3f);
        if (caught is not null)
            Assert.That((pond.fishes.Count,
                Vector3.Distance(pond.dropPoints[0].worldPosition, pond.fishTank.TransformPoint(new(0, 0.7f, 0))) < 0.01f),
                Is.EqualTo((0, true)));
        else Assert.That((pond.fishes.Count, pond.hook is null), Is.EqualTo((1, false)));
        game.Step(0.4f);
        // The message follows only after the fish has reached the drop point, and the hook is gone
        // in both cases.
        Assert.That((part.monoMessageToPart, pond.hook), Is.EqualTo((caught, (Fishing_Hook?)null)));
    }

    [Test]
    public void AFishThatHasSwumOffIsNotHookedFromAfar()
    {
        Set(1);
        Drop(new(0, 0.4f, 0));
        Gather(pond.fishes[0]);
        game.Step(1.2f);
        // The hook moves away from a fish that was already biting, so the pull must catch nothing.
        Drop(new(8, 0.4f, 8));
        pond.hitTargetFish();
        Assert.That((pond.hook!.status, pond.fishes[0].status), Is.EqualTo(("waiting", "swim")));
    }
}
