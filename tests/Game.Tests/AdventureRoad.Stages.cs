/*
 * Plays whole stages the way a middling player would and holds the outcome against limits on time,
 * losses and score. SlotOf, Use and Spot also serve the other tests of this class; they read the
 * running game, so a stage must have begun.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    static readonly string[] Meals = ["milk_tea", "lotus_bun", "egg_tart"];

    /// <summary>
    /// Looks in the first row only, and a slot whose amount is 0 counts as not found.
    /// </summary>
    static BattleControlSlot? SlotOf(string item)
        => Bar.rows[0].slots.Find(slot => slot.item is { amount: > 0 } && slot.item.itemName == item);

    void Use(string item)
    {
        // The first tap selects and the second uses, with a pause between them; an item already in
        // hand needs just one.
        var slot = SlotOf(item)!;
        if (Bar.GetCurrentSlot() != slot)
        {
            game.Tap(slot.owner);
            game.Step(0.4f);
        }
        game.Tap(slot.owner);
    }

    /// <summary>What can be hit of it: first what it wears, then itself.</summary>
    static Vector3 Spot(cMonster monster)
        => (monster.core.monsterDamgeArea.Find(area => area.owner.isActive) ?? monster.core.mainBodyCollider).bounds.middle;

    /// <summary>A hand that spreads and eyes that are late are enough, with what the stages before have given or this one advises.</summary>
    [TestCase("night_market")]
    [TestCase("kettle_temper")]
    [TestCase("missing_keys")]
    [TestCase("borrowed_umbrella")]
    [TestCase("double_scoop")]
    [TestCase("firework_fox")]
    [TestCase("good_night")]
    public void AWorryIsCalmed(string stage)
    {
        const float Shortest = 15, Longest = 180;
        var run = PlayLikeSomebody(stage, Middling, seed: 4);
        Assert.That((run.isWon, run.health > 0), Is.EqualTo((true, true)), "and it was a fight");
        Assert.That(run.lost, Is.LessThanOrEqualTo(2));
        Assert.That(run.seconds, Is.InRange(Shortest, Longest));
        const int Worry = 500, Companion = 100;
        // One is taken off for the worry itself: four monsters in all make 3 companions, so the
        // bonus must ask for more than 800.
        var companions = Entry(stage)["waves"]!.AsArray().Sum(wave => wave!["monsters"]!.AsObject().Sum(entry => (int)entry.Value!)) - 1;
        Assert.That(run.score, Is.GreaterThanOrEqualTo(Worry));
        Assert.That((int)Entry(stage)["bonus"]!["score"]!, Is.GreaterThan(Worry + Companion * companions),
            "the bonus wants one thing more");
    }
}
