using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    static readonly string[] Meals = ["milk_tea", "lotus_bun", "egg_tart"];

    static BattleControlSlot? SlotOf(string item) => Bar.rows[0].slots.Find(slot => slot.item is { amount: > 0 } && slot.item.itemName == item);

    void Use(string item)
    {
        var slot = SlotOf(item)!;
        if (Bar.GetCurrentSlot() != slot)
        {
            game.Tap(slot.owner);
            game.Step(0.4f);
        }
        game.Tap(slot.owner);
    }

    /// <summary>What can be hit of it: first what it wears, then itself.</summary>
    static Vector3 Spot(cMonster monster) => (monster.core.monsterDamgeArea.Find(area => area.owner.isActive) ?? monster.core.mainBodyCollider).bounds.middle;

    /// <summary>Somebody shoots at whoever is nearest, and eats in time, with what the stages before have given or this one advises.</summary>
    [TestCase("night_market", "cedar_slingshot")]
    [TestCase("kettle_temper", "cedar_slingshot")]
    [TestCase("missing_keys", "cedar_slingshot")]
    [TestCase("borrowed_umbrella", "cedar_slingshot")]
    [TestCase("double_scoop", "confetti_popper")]
    [TestCase("firework_fox", "bubble_blaster")]
    [TestCase("good_night", "bubble_blaster")]
    public void AWorryIsCalmed(string stage, string weapon)
    {
        using (game = new Headless())
        {
            Begin(stage, () => game.Run(() => Pack(stage, "lotus_bun", "bouncy_ball", weapon, "egg_tart", "milk_tea")));
            Chance.source = new(4);
            var (health, tired) = (cPlayer.Instance.unit.hurtAble, false);
            for (var i = 0; i < 300 && !cAdventureObjective.Instance.objectiveCompleted && !cPlayer.Instance.isDown && !BattleFailUI.HasInstance; i++)
            {
                tired |= health.hp < health.maxHp;
                if (health.hp < 40 && Array.Find(Meals, meal => SlotOf(meal) is not null) is { } meal)
                {
                    Use(meal);
                    game.Step(0.4f);
                }
                if (Pool.GetAccessComponentList<cMonster>().Where(monster => monster.unit.IsAlive).MinBy(monster => monster.unit.position.LengthSquared()) is { } worry)
                {
                    var before = Spot(worry);
                    game.Step(0.1f);
                    var here = Spot(worry);
                    AimShot(here + (here - before) * 10 * (0.15f + here.Length() / 20));
                    Use(weapon);
                }
                game.Step(0.6f);
                if (i % 20 == 10) Look($"{stage}-{i:000}");
            }
            Look($"{stage}-end");
            Assert.That((cAdventureObjective.Instance.objectiveCompleted, tired), Is.EqualTo((true, true)), () => $"{health.hp} of {health.maxHp}, {string.Join(", ", Pool.GetAccessComponentList<cMonster>().Select(monster => $"{monster.monsterName} {monster.unit.hurtAble.hp}"))}");
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
