/*
 * Works the bag window by taps, drags and holds, and compares what its slots show with what the
 * model holds. Cell finds a slot of the bag by its item, Hand one of the first row of the hotbar,
 * and AtHand writes that row out as the model has it. Both kinds of slot are looked up again at
 * each use, since the list changes with its tabs and the window can be closed and built anew.
 * Arranging takes two presses, a choice and a place, while a meal shows at once and is counted by
 * the server later, which is why those tests wait.
 */
namespace Streetlore.Tests;

/// <summary>The player's things, in the bag and at hand, against the game's own server.</summary>
public class BagRoad : WithServer
{
    /// <summary>
    /// Pictures are taken only if this variable names a folder; without it Look does nothing and
    /// the tests run the same.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    static InventoryUI Bag => InventoryUI.Instance;
    /// <summary>
    /// Searches only the cells that are active now, and throws if the item isn't among them, for
    /// instance under another tab.
    /// </summary>
    static ItemSlot Cell(string item)
        => Bag.listView.GetActiveChildren<InventoryListItem>().Select(cell => cell.itemSlot).First(slot => slot.item?.name == item);
    static ItemSlot Hand(int column) => Bag.shortCuts[0].slots[column];
    /// <summary>
    /// Read from the model and not from the screen, five places from left to right. An empty place
    /// is written as a dash.
    /// </summary>
    static string AtHand => string.Join(' ', Enumerable.Range(0, 5)
        .Select(i => Common.GetItemById(Model.GetHotbar(0, i)?.itemID)?.name ?? "-"));

    [SetUp]
    public void Hear()
    {
        // The tests that listen for healing register here, so it has to be there before they
        // begin.
        new SceneObject("Events").Add<EventManager>();
        (Model.tutorials, Model.newTutorials) = ([], []);   // lessons would lie over what is tapped
    }

    void OpenBag()
    {
        Bag.Show(false);
        game.Step(0.5f);
        // A tip may open together with the bag and would take the first tap.
        TipsUI.Here?.OnPressClose();
        game.Step(0.5f);
    }

    void Press(ItemSlot slot)
    {
        game.Tap(slot.owner);
        game.Step(0.1f);
    }

    [Test]
    public void FirstWhatThenWhere()
    {
        OpenBag();
        Look("bag");
        Assert.That(AtHand, Is.EqualTo("lotus_bun bean_bag pea_straw bouncy_ball milk_tea"));
        // Clears two places, since the steps below need one to fill and one that is still empty
        // later. An empty place offers nothing to remove, so its button is gone.
        game.Tap(Hand(3).removeButton!);
        game.Tap(Hand(4).removeButton!);
        Assert.That((AtHand, Hand(4).removeButton!.active), Is.EqualTo(("lotus_bun bean_bag pea_straw - -", false)));

        Press(Cell("sun_seed"));
        // The choice is shown in two ways: the item is selected, and the places it could go to are
        // highlighted.
        Assert.That((Cell("sun_seed").status, Hand(3).status), Is.EqualTo((ItemSlot.Status.Selected, ItemSlot.Status.Highlighted)));
        Press(Cell("lotus_bun"));
        Assert.That((Cell("sun_seed").status, Cell("lotus_bun").status, Hand(3).status),
            Is.EqualTo((ItemSlot.Status.Normal, ItemSlot.Status.Normal, ItemSlot.Status.Normal)), "a second item only ends the choice");

        Press(Cell("sun_seed"));
        Press(Hand(3));
        Assert.That(AtHand, Is.EqualTo("lotus_bun bean_bag pea_straw sun_seed -"), "into an empty place");
        // From place to place there are two outcomes: if the second one is filled, they change; if
        // it is empty, it gets the same item and the first one keeps its own.
        Press(Hand(0));
        Press(Hand(3));
        Assert.That(AtHand, Is.EqualTo("sun_seed bean_bag pea_straw lotus_bun -"), "two places change");
        Press(Hand(0));
        Press(Hand(4));
        Assert.That(AtHand, Is.EqualTo("sun_seed bean_bag pea_straw lotus_bun sun_seed"), "an empty place gets the same again");
        Look("bag-arranged");

        // Chosen first and removed then. If the choice outlived its item, the next press would
        // still try to move it.
        Press(Hand(0));
        game.Tap(Hand(0).removeButton!);
        Assert.That((AtHand, Hand(0).status, Hand(1).status),
            Is.EqualTo(("- bean_bag pea_straw lotus_bun sun_seed", ItemSlot.Status.Normal, ItemSlot.Status.Normal)),
            "what has gone is no longer chosen");
    }

    [Test]
    public void InAWideWindowBothRowsOfTheHotbarAreAtHand()
    {
        // With room beside the canvas the second row lies past its right edge and can be seen, so
        // the dots for leafing through are hidden.
        game.canvas.roomBeside = 500;
        OpenBag();
        Assert.That((Bag.dotRow.active, Bag.shortCuts[1].rect.OnScreen(1, 0).X > game.canvas.pixels.X), Is.EqualTo((false, true)), "nothing to leaf through");
        var below = Bag.shortCuts[1].slots[1];
        Press(Cell("sun_seed"));
        Press(below);
        Assert.That(Model.GetHotbar(1, 1)?.itemID, Is.EqualTo(Common.GetItemByName("sun_seed")!._id));
        game.Tap(below.removeButton!);
        // Emptying a place in the second row must not touch the first, whose five items are still
        // those from the start.
        Assert.That((AtHand, Model.GetHotbar(1, 1)?.itemID), Is.EqualTo(("lotus_bun bean_bag pea_straw bouncy_ball milk_tea", (string?)null)));
    }

    [Test]
    public void WhatWasChosenUnderAnotherTabIsForgotten()
    {
        OpenBag();
        // Makes an empty place. If the choice from the first tab were still kept, the press below
        // would fill it, and the dash at the end would be gone.
        game.Tap(Hand(4).removeButton!);
        Press(Cell("sun_seed"));
        Bag.ToCategroy(Item.Type.Food);
        game.Step(0.5f);
        Assert.That(Hand(4).status, Is.EqualTo(ItemSlot.Status.Normal));
        Press(Hand(4));
        Assert.That(AtHand, Is.EqualTo("lotus_bun bean_bag pea_straw bouncy_ball -"), "nothing else takes its place");
    }

    [Test]
    public void TheHotbarStopsAtWholeRows()
    {
        OpenBag();
        // Drags over two columns, which is less than a whole row of five. The hotbar must then go
        // on by itself until the middle of the second row lies exactly on the middle of the bag.
        game.Drag(Hand(2).rect.OnScreen(0.5f, 0.5f), Hand(0).rect.OnScreen(0.5f, 0.5f));
        game.Step(1);
        Look("bag-second-row");
        Assert.That((Bag.pageText.text, Bag.shortCuts[1].rect.OnScreen(0.5f, 0.5f).X),
            Is.EqualTo(("2 / 2", Bag.rect.OnScreen(0.5f, 0.5f).X)));
    }

    [Test]
    public void TheBagIsPulledDownByItsEdge()
    {
        // Only this test drags the window itself, and it adds the touch manager for that.
        new SceneObject("Fingers").Add<TouchManager>();
        OpenBag();
        // A point 10 pixels inside the upper edge, a quarter of the way across, pulled down by 80.
        var edge = Bag.panelUiObject.rect.OnScreen(0.25f, 1) - new System.Numerics.Vector2(0, 10);
        game.Drag(edge, edge - new System.Numerics.Vector2(0, 80));
        game.Step(0.5f);
        Assert.That(InventoryUI.HasInstance, Is.False);
    }

    [Test]
    public void AFingerThatRestsShowsTheCard()
    {
        OpenBag();
        var place = Cell("sun_seed").rect.OnScreen(0.5f, 0.5f);
        game.Press(place);
        // The card must be open while the finger is still down. Lifting it afterwards must not
        // count as a press, or the item would be selected.
        game.Step(0.35f);
        Assert.That(CardUI.HasInstance, Is.True);
        game.Lift();
        game.Step(1);
        Look("bag-card");
        Assert.That(Cell("sun_seed").status, Is.EqualTo(ItemSlot.Status.Normal), "it was not pressed");
    }

    [Test]
    public void EatingAtHomeHeals()
    {
        OpenBag();
        // The count is kept to compare with, and both listeners are registered before the meal so
        // that they miss nothing.
        var (had, raised) = (Model.GetPlayerItemCount("item-lotus_bun"), new List<string>());
        EventManager.Instance.Register(EventKeys.OnHeal, args => raised.Add($"heal {args[0]}"));
        EventManager.Instance.Register(EventKeys.HpUpdate, args => raised.Add($"hp {args[0]}"));
        Press(Cell("lotus_bun"));
        game.Step(0.4f);
        Look("bag-use");
        Cell("lotus_bun").OnPressUseItem();
        // No step lies between the use and this check, so the numbers shown can't wait for the
        // server.
        Assert.That((Cell("lotus_bun").amountText!.text, Hand(0).amountText!.text), Is.EqualTo(($"{had - 1}", $"{had - 1}")),
            "at once, in the bag and at hand");
        // The model catches up only with the answer. The cell returning to normal shows that the
        // choice has ended too.
        game.Until(() => Model.GetPlayerItem("item-lotus_bun")?._count == had - 1 && Cell("lotus_bun").status == ItemSlot.Status.Normal,
            "the server's books");
        game.Step(0.4f);
        Look("bag-healed");
        // Only the healing is raised. The health is full, so no new value may follow it.
        Assert.That(raised, Is.EqualTo(new[] { "heal 20" }), "whoever is well does not get better");
    }

    [Test]
    public void WhoOpensTheBagAnewBeforeAMealIsCountedCanEatOn()
    {
        OpenBag();
        var had = Model.GetPlayerItemCount("item-lotus_bun");
        Bag.OnUseItem(Hand(0));
        // Destroys the window while the first meal is still on its way, so the new one has to
        // learn of it from elsewhere.
        Bag.HideAndForceDestroy(0, true);
        Bag.Show(false);
        // Must be ignored, as the first meal isn't counted yet. The loop then expects one bun
        // fewer and not two, and each later meal begins only after the one before has been
        // counted.
        Bag.OnUseItem(Hand(0));                             // one at a time
        for (var eaten = 1; eaten <= 2; eaten++)
        {
            game.Until(() => Model.GetPlayerItem("item-lotus_bun")?._count == had - eaten, "the server's books");
            game.Step(0.1f);
            Assert.That(Hand(0).amountText!.text, Is.EqualTo($"{had - eaten}"));
            Bag.OnUseItem(Hand(0));
        }
    }

    [TestCase("wishing_star", false)]
    [TestCase("memory_good_night", true)]                   // sings, for those who have it
    public void ACardTellsEverything(string name, bool speaks)
    {
        var item = DataCollection.GetItemBlueprint(name)!;
        CardUI.Instance.Show(item);
        game.Step(1);
        Look("card-" + name);
        Assert.That(CardUI.Instance.cardItem.playVoiceButton!.owner.active, Is.EqualTo(speaks));
        CardUI.Instance.OnPressMore();
        var detail = CardDetailUI.Instance;
        // This number arrives after the window has opened, so the text is empty for a while.
        game.Until(() => detail.distributedText.text != "", "how many there are");
        game.Step(1);
        Look("details-" + name);
        Assert.That((detail.nameText.text, detail.playVoiceButton!.owner.active), Is.EqualTo((item.displayName.GetValue(), speaks)));
    }

    [Test]
    public void TheSameBagInRows()
    {
        var bag = NewInventoryUI.Instance;
        bag.Show(false, Item.Type.Food);
        game.Step(1);
        Look("bag-rows");
        var rows = bag.customListView.GetAllActiveItems().Cast<InventoryRow>().ToList();
        // Only active slots are asked, since a row can have more of them than there are items to
        // show.
        Assert.That(rows.SelectMany(row => row.itemSlots).Where(slot => slot.owner.active).All(slot => slot.item!.type == Item.Type.Food), Is.True);
        rows[0].itemSlots[0].OnPress();
        // Looks at the shortcuts of this window and not at those of the other bag.
        Assert.That(bag.shortCuts[0].slots[0].status, Is.EqualTo(ItemSlot.Status.Highlighted), "its own rows answer");
    }
}
