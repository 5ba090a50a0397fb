namespace Streetlore.Tests;

// Things that take longer than a visit.
partial class AdventureRoad
{
    static void Passed(string key, int minutes) => PlayerStageRecord.CacheSaveDate(key, DateTime.Now.AddMinutes(-minutes));

    /// <summary>Home and back again: what the stage remembers travels by way of the server.</summary>
    void VisitAgain(string stage)
    {
        Hud.Root!.EndGame();
        VogECS_Core.ForceResumeFromPauseGame();
        game.Until(() => NewBattleResultUI.HasInstance, "the results");
        game.Run(() => Enter(stage));
        game.Until(() => !QimSceneTransitHandler.Instance.loading && AdventureSceneCore.IsReady() && Pool.GetAccessComponentList<cPropPart>().Count > 0, "the next visit");
        game.Step(1);
    }

    /// <summary>Somebody reads to the end.</summary>
    void HearOut(string picture)
    {
        game.Until(() => NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive, "somebody who talks: " + picture);
        game.Step(2.5f);
        Look(picture);
        for (var i = 0; i < 12 && NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive; i++)
        {
            NpcDialogUI.Instance.OnPress();
            game.Step(0.6f);
        }
        game.Step(1);
    }

    [Test]
    public void AVillageIsBuiltLeafByLeaf()
    {
        using (game = new Headless())
        {
            Begin("koala_builders");
            const string Leaf = "Item_Velkor_Olmek_KoalaLeaf";
            PropComponent_OlmekKoalaSet Home(string id) => Pool.GetAccessComponentList<cPropPart>().SelectMany(part => part.monoComponents).OfType<PropComponent_OlmekKoalaSet>().Single(set => set.SetId == id);
            var leaves = Script<PropComponent_OlmekLeafMain>()._leaves.Where(leaf => leaf.owner.active).ToList();
            Aim(leaves[0].owner.worldPosition);
            Look("village-0");
            foreach (var leaf in leaves)
                for (var i = 0; i < 3 && leaf._tapReactCollider!.owner.active; i++)         // the last one may still fly by
                {
                    TapOn(leaf._tapReactCollider.owner);
                    game.Step(1);
                }
            game.Until(() => SlotOf(Leaf)?.item?.amount == 4, "four leaves");
            Look("village-1");
            game.Tap(SlotOf(Leaf)!.owner);
            game.Step(0.5f);
            var bakery = Home("bakery");
            for (var i = 0; i < 4 && bakery._currentStatus == PropComponent_OlmekKoalaSet.Status.NotConstructed; i++)
            {
                ThrowAt(bakery._throwReactCollider!.bounds.middle);
                Look($"village-2-{i}");
            }
            HearOut("village-3");
            Assert.That(bakery._currentStatus, Is.EqualTo(PropComponent_OlmekKoalaSet.Status.Constructing));

            TapOn(Home("inn")._tapReactCollider!.owner);
            game.Step(1);
            Look("village-4");
            HearOut("village-5");
            Assert.That(Home("inn")._currentStatus, Is.EqualTo(PropComponent_OlmekKoalaSet.Status.JustCollected));
            TapOn(Home("inn")._tapReactCollider!.owner);
            HearOut("village-6");

            Passed("csp_bakery", 6);
            VisitAgain("koala_builders");
            Aim(Home("bakery").owner.worldPosition + new System.Numerics.Vector3(0, 1, 0));
            HearOut("village-7");
            Assert.That((Home("bakery")._currentStatus, Home("inn")._currentStatus), Is.EqualTo((PropComponent_OlmekKoalaSet.Status.Idle, PropComponent_OlmekKoalaSet.Status.Cooldown)));
            Look("village-8");
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
