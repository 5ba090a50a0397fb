/*
 * Sets something off in one place and checks its effect in another: an offer at a stall moves a
 * crate, a calmed koala lowers the tidying goal, a tap on a poster opens a page. Each test starts
 * a fresh Headless in the shared `game` field, begins a stage, acts through the helpers and lets
 * game time pass before it looks.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Things and creatures that set something off elsewhere.</summary>
partial class AdventureRoad
{
    [Test]
    public void ACrateHopsOnceEggTartsHaveBeenOffered()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley");
            foreach (var monster in Pool.GetAccessComponentList<cMonster>()) monster.core.owner.SetActive(false);
            var (stall, crate) = (PartOf("market_stall", "keeper"), PartOf("wooden_crate", "lid"));
            TapOn(stall.Present.partCollider!.owner);
            game.Step(0.7f);
            Assert.That((NpcDialogUI.Instance.isActive, crate.CurrentPartStatus.key), Is.EqualTo((true, "shut")), "she is still speaking");
            // The condition also acts: each check presses the dialogue onward, if one is open,
            // until the crate hops.
            game.Until(() =>
            {
                NpcDialogUI.Here?.OnPress();
                return crate.CurrentPartStatus.key == "hops";
            }, "the crate", 10);
            Aim(crate.Present.owner.worldPosition + Vector3.UnitY * 0.5f);
            Look("crate-hops");
        }
    }

    [Test]
    public void AKoalaInTheRoadCountsOnceItIsAwake()
    {
        using (game = new Headless())
        {
            Begin("tidy_up");
            // A fixed seed, set before the koala appears, makes the draws from Chance repeatable.
            Chance.source = new(4);
            game.Until(() => Pool.GetAccessComponentList<cMonster>().Count > 0, "the koala");
            var koala = Pool.GetAccessComponentList<cMonster>().Single();
            Aim(Spot(koala));
            game.Step(0.5f);
            Look("koala-0");
            // Read before the first shot, so the goal is compared with its own earlier value.
            var left = cAdventureObjective.Instance.toTriggerSuccessEvent!["Tidied"];
            for (var shot = 0; shot < 60 && !koala.unit.isDead; shot++)
            {
                if (shot == 0) Use("cedar_slingshot");
                Shoot(Spot(koala));
                game.Step(0.5f);
            }
            Assert.That(koala.unit.isDead, $"{koala.unit.hurtAble.hp} left");
            game.Until(() => cAdventureObjective.Instance.toTriggerSuccessEvent!["Tidied"] == left - 1, "one thing less to tidy", 10);
            Look("koala-1");
        }
    }

    [Test]
    public void APosterLeadsToTheTownsPage()
    {
        using (game = new Headless())
        {
            Begin("record_dance");
            Script<Prop_Varlocast_SpawnController>().emenyContent.SetActive(false);
            var poster = PartOf("radio_host", "poster");
            Aim(PlaceOf(poster) + Vector3.UnitY);
            Look("poster");
            TapOn(poster.Present.partCollider!.owner);
            game.Step(0.3f);
            // Single fails both when no page was opened and when the tap opened two.
            Assert.That(Device.Current.opened.Single(), Does.Contain("/town"));
        }
    }
}
