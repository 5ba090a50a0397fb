/*
 * Uses the items from the bar at the bottom as a finger would: choosing, holding, letting go,
 * swiping, and the button beside a meal. Pack fills the bag before the stage starts, and the order
 * of Bag settles where an item lies, on which Choose and the expected names rely. Choose brings an
 * item into the hand, Hold presses its slot and lets go, and Left tells how many remain. The tests
 * then look at the counts, the health, the marks for aiming or the creatures.
 */
using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    /// <summary>
    /// The order matters: the index divided by 5 gives the row, the rest gives the column. The
    /// apple, at 5, opens the second row, and the confetti popper, at 7, lies at column 2 of it.
    /// Another item put in between moves those behind it.
    /// </summary>
    static readonly string[] Bag = ["rain_umbrella", "bamboo_squirter", "bean_bag", "cedar_slingshot", "bubble_blaster", "apple",
        "tiger_ball", "confetti_popper", "toffee_ball", "paper_plane"];

    static void Pack()
    {
        // Bag and bar are tied together by itemID, so both lists have to build it in the same way.
        // There are three of each, which is what the counts in the tests start from.
        ViewModel.Instance.inventory = [.. Bag.Select(name => new mPlayerItem { itemID = "item-" + name, _count = 3 })];
        ViewModel.Instance.hotbar = [.. Bag.Select((name, i) => new mHotbar { itemID = "item-" + name, row = i / 5, column = i % 5 })];
    }

    static BattleControl Bar => BattleUI.Instance.battleControl;
    static int Left(string item) => cItemInventory.Mine!.itemDict[item].amount;

    void Choose(string item)
    {
        // The item has to be in Bag; the index would be -1 otherwise, and the row below would not
        // exist.
        var at = Array.IndexOf(Bag, item);
        if (Bar.currentRowIndex != at / 5) game.Tap(at >= 5 ? Bar.downButton.children[0] : Bar.upButton.children[0]);
        game.Step(0.5f);
        var row = Bar.rows[at / 5];
        // Goes one slot at a time, from 1 to 3 by way of 2, and reads the current slot again after
        // each tap.
        while (row.CurrentSlot.slotIndex != at % 5)
        {
            game.Tap(row.slots[row.CurrentSlot.slotIndex + Math.Sign(at % 5 - row.CurrentSlot.slotIndex)].owner);
            game.Step(0.4f);
        }
        // The slot changes before the hand does, so the item counts as chosen only when it is
        // really held.
        game.Until(() => cItemPicker.Instance.currentHolding?.itemData.pickingItemName == item, item);
        game.Step(0.1f);
    }

    void Hold(float seconds, string? look = null)
    {
        game.Press(Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f));
        game.Step(seconds);
        // The picture is taken with the finger still down, while the aim or the charge can be
        // seen.
        if (look is not null) Look(look);
        game.Lift();
    }

    [Test]
    public void EverythingInTheBagDoesWhatItIsFor()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", Pack);
            foreach (var mind in Pool.GetAccessComponentList<cMonsterMind>()) mind.canRun = false;      // nobody bites who eats an apple
            Look("items-start");
            Assert.That(Bar.tutorialFinger!.active, "a finger shows how it is done");
            foreach (var item in Bag)
            {
                Choose(item);
                // Set back for each item, so that the apple has room to heal and nothing from
                // earlier rounds counts.
                var health = cPlayer.Instance.unit.hurtAble.hp = 50;
                Hold(1.2f, item + "-1");
                game.Step(0.15f);
                Look(item + "-2");
                game.Step(0.25f);
                Look(item + "-3");
                var isEndless = DataCollection.GetItemBlueprint(item)!.properties.isinfinity;
                // Read 0.4 s after the finger has gone: an endless item still counts 3, another
                // one 2.
                Assert.That(Left(item), Is.EqualTo(isEndless ? 3 : 2), item);
                if (item == "apple") Assert.That(cPlayer.Instance.unit.hurtAble.hp, Is.EqualTo(health + 8));
                game.Step(1.6f);
            }
            Assert.That(Bar.tutorialFinger.active, Is.False, "until one knows");
            Assert.That(Pool.GetAccessComponentList<cMinion>(), Has.Count.EqualTo(1), "a paper tiger");
            // The paper plane is counted as spent at first and comes back later; the tiger and the
            // toffee stay away.
            game.Until(() => Left("paper_plane") == 3, "what was thrown to come back");
            Assert.That((Left("tiger_ball"), Left("toffee_ball")), Is.EqualTo((2, 2)));
            var spent = PlayerActionRecord.Actions.Count(action => action is { itemLost: true, itemName: "tiger_ball" });
            Assert.That(spent, Is.EqualTo(1), "and one less at home");
        }
    }

    /// <summary>In a pause, and in the film at the end, no system takes away what shows where a throw would go.</summary>
    [Test]
    public void NothingIsAimedAtOnceTheFingerHasGone()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", Pack);
            Choose("bean_bag");
            (bool Line, bool Mark, bool Charge) Shown()
                => (LineDrawer.Instance.Line.enabled, LineDrawer.Instance.Marker.active, Bar.powerBar.owner.active);
            game.Press(Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f));
            game.Step(1);
            Assert.That(Shown(), Is.EqualTo((true, true, true)));
            NpcDialogUI.Instance.Show("Lok", [new() { en = "Oh!" }], null, true);
            game.Step(0.5f);
            // Let go while somebody talks, and checked without another step: line, mark and charge
            // have to vanish with the finger itself.
            game.Lift();
            Assert.That(Shown(), Is.EqualTo((false, false, false)), "somebody talks");
            HearOut("aim-0");
            game.Press(Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f));
            game.Step(1);
            // This time the finger stays down, so the end of the stage has to clear the marks.
            cAdventureObjective.Instance.objectiveCompleted = true;
            VogECS_Core.CallToEndGame();
            game.Step(1);
            Look("aim-1");
            Assert.That(Shown(), Is.EqualTo((false, false, false)), "it is over");
        }
    }

    /// <summary>A tart is only eaten, an apple can also be given away.</summary>
    [TestCase("egg_tart", "Use", 16)]
    [TestCase("apple", "Throw", 0)]
    public void TheButtonByAMealDoesWhatItSays(string meal, string says, int heals)
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", () =>
            {
                ViewModel.Instance.inventory = [new() { itemID = "item-" + meal, _count = 3 }];
                ViewModel.Instance.hotbar = [new() { itemID = "item-" + meal, column = 2 }];
            });
            // Nobody may bite, or the health after the meal would not tell what the meal has done.
            foreach (var mind in Pool.GetAccessComponentList<cMonsterMind>()) mind.canRun = false;
            cPlayer.Instance.unit.hurtAble.hp = 50;
            Assert.That(Bar.useItemText.text, Is.EqualTo(says));
            game.Tap(Bar.useItemButton.children[0]);
            game.Step(0.3f);
            // One piece is gone in both cases, from 3 to 2. The tart heals 16 and leaves 66, while
            // the thrown apple leaves the health at 50.
            Assert.That((Left(meal), cPlayer.Instance.unit.hurtAble.hp), Is.EqualTo((2, 50 + heals)));
        }
    }

    /// <summary>Paper tigers do not walk. They stand there, and everybody is cross with them.</summary>
    [Test]
    public void AnAllyDrawsTheTemperOfAll()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", Pack);
            Choose("tiger_ball");
            Aim(new(0.5f, 0, 3));
            Hold(0.2f, "ally-0");
            game.Until(() => Pool.GetAccessComponentList<cMinion>().Count > 0, "the tiger");
            var ally = Pool.GetAccessComponentList<cMinion>()[0].unit;
            var place = ally.position;
            bool IsAfterIt(cMonsterMind mind) => mind.currentMainTarget == ally;
            // Waits at most 60 half seconds for one creature to turn on the tiger. The minds are
            // left running here, for they have to choose the target themselves.
            for (var i = 0; i < 60 && !Pool.GetAccessComponentList<cMonsterMind>().Exists(IsAfterIt); i++) game.Step(0.5f);
            Look("ally-1");
            Assert.That((Pool.GetAccessComponentList<cMonsterMind>().Exists(IsAfterIt), ally.position), Is.EqualTo((true, place)));
        }
    }

    [Test]
    public void AFingerLeafsThroughTheItems()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", Pack);
            var middle = Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f);
            string Swipe(float x, float y)
            {
                // The smaller part of the movement must not count: 6 upwards does not change the
                // row, and 4 sideways does not change the slot.
                game.Drag(middle, middle + new Vector2(x, y));
                game.Step(0.5f);
                return cItemPicker.Instance.currentHolding!.itemData.pickingItemName;
            }
            Assert.That(Swipe(-90, 6), Is.EqualTo("cedar_slingshot"));
            Assert.That(Swipe(300, 6), Is.EqualTo("rain_umbrella"), "no farther than to the first");
            Look("leaf-1");
            // The confetti popper lies at column 2 of the second row. That row has kept its place,
            // although the first has meanwhile been moved to column 0.
            Assert.That((Swipe(4, 60), Bar.indexText.text), Is.EqualTo(("confetti_popper", "2/2")));
            Look("leaf-2");
            Assert.That((Swipe(4, -60), Bar.indexText.text), Is.EqualTo(("rain_umbrella", "1/2")), "each row keeps its own");
        }
    }
}
