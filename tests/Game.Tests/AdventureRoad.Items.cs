using System.Numerics;

namespace Streetlore.Tests;

partial class AdventureRoad
{
    static readonly string[] Bag = ["rain_umbrella", "bamboo_squirter", "bean_bag", "cedar_slingshot", "bubble_blaster", "apple", "tiger_ball", "confetti_popper", "toffee_ball", "paper_plane"];

    static void Pack()
    {
        ViewModel.Instance.inventory = [.. Bag.Select(name => new mPlayerItem { itemID = "item-" + name, _count = 3 })];
        ViewModel.Instance.hotbar = [.. Bag.Select((name, i) => new mHotbar { itemID = "item-" + name, row = i / 5, column = i % 5 })];
    }

    static BattleControl Bar => BattleUI.Instance.battleControl;
    static int Left(string item) => cItemInventory.Mine!.itemDict[item].amount;

    void Choose(string item)
    {
        var at = Array.IndexOf(Bag, item);
        if (Bar.currentRowIndex != at / 5) game.Tap(at >= 5 ? Bar.downButton.children[0] : Bar.upButton.children[0]);
        game.Step(0.5f);
        var row = Bar.rows[at / 5];
        while (row.CurrentSlot.slotIndex != at % 5)
        {
            game.Tap(row.slots[row.CurrentSlot.slotIndex + Math.Sign(at % 5 - row.CurrentSlot.slotIndex)].owner);
            game.Step(0.4f);
        }
        game.Until(() => cItemPicker.Instance.currentHolding?.itemData.pickingItemName == item, item);
        game.Step(0.1f);
    }

    void Hold(float seconds, string? look = null)
    {
        game.Press(Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f));
        game.Step(seconds);
        if (look is not null) Look(look);
        game.Lift();
    }

    [Test]
    public void EverythingInTheBagDoesWhatItIsFor()
    {
        using (game = new Headless())
        {
            Begin("lantern_alley", Pack);
            Look("items-start");
            foreach (var gun in Bag)
            {
                Choose(gun);
                Hold(1.2f, gun + "-1");
                game.Step(0.15f);
                Look(gun + "-2");
                game.Step(0.25f);
                Look(gun + "-3");
                game.Step(1.5f);
            }
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
