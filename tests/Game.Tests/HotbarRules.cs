/*
 * Plays the hotbar through the real UI: Arrive loads the items and makes the UI, the ViewModel and
 * a player with an empty inventory, and Begin then fills the bag and the saved places and runs the
 * setup system. What the bar shows, what is saved and what goes to the hand are read back as short
 * strings by Shown, Saved and Picked. The hand is mostly judged by the waiting flagPickUpItem,
 * since the system that takes it up is run in one test alone. Tests with fingers also need a
 * TouchManager, and the UI shown, before they press anything.
 */
namespace Streetlore.Tests;

/// <summary>Which item lies where in the hotbar, and which one is held.</summary>
public class HotbarRules : GameTest
{
    static BattleControl Bar => BattleUI.Instance.battleControl;

    /// <summary>Items "a" to "h", and "memory", which nobody throws.</summary>
    static string Items => "[" + string.Join(",", "abcdefgh".Select(c => $"{c}").Append("memory").Select(name =>
        $$$"""{"_id":"id-{{{name}}}","name":"{{{name}}}","type":"{{{(name == "memory" ? "Memory" : "Magic")}}}","mainAction":"throwOut","cardNumber":"-1","displayName":{},"description":{},"addresses":{"itemAssetAddress":"bean_bag"},"properties":{"slotMaxAmount":9}}""")) + "]";

    [SetUp]
    public void Arrive()
    {
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$"""{"missions":{},"items":{{Items}}}""")));
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        new SceneObject("Services").Add<ViewModel>();
        var player = Pool.AddEntity("Player");
        player.AddComponent<cPlayer>();
        player.AddComponent<cItemInventory>().itemDict = [];
    }

    /// <summary>The player has these along, with their places as "a 0 2".</summary>
    static void Begin(int rows, string along, string places = "", params string[] lent)
    {
        // One entry of two pieces for each letter, so a repeated letter makes a second entry of
        // the same item.
        ViewModel.Instance.inventory = [.. along.Select(name => new mPlayerItem { itemID = $"id-{name}", _count = 2 })];
        // Name, row and column are parted by blanks; an empty text gives an empty hotbar, because
        // empty entries are dropped.
        ViewModel.Instance.hotbar = [.. places.Split(',', StringSplitOptions.RemoveEmptyEntries).Select(place => place.Split(' '))
            .Select(place => new mHotbar { itemID = "id-" + place[0], row = int.Parse(place[1]), column = int.Parse(place[2]) })];
        var settings = cItemInGameHotKeySlot.Make();
        // The settings have to be in place before the setup system below runs, as that fills the
        // bar.
        settings.Use(lent.Length > 0, true, lent, rows);
        new sSetupItemInventory().Excute();
    }

    /// <summary>
    /// One character a slot and a blank between rows; this lines up because the items shown have
    /// names of one letter.
    /// </summary>
    static string Shown => string.Join(" ", Bar.rows.Select(row => string.Concat(row.slots.Select(slot => slot.item?.itemName ?? "-"))));
    /// <summary>
    /// Cuts off the "id-" that Begin puts in front of the name.
    /// </summary>
    static string Saved => string.Join(",", ViewModel.Instance.hotbar!.Select(place => $"{place.itemID![3..]} {place.row} {place.column}"));
    /// <summary>
    /// The newest wish counts if several wait; null means that nothing was sent to the hand.
    /// </summary>
    static string? Picked => Pool.GetAccessComponentList<flagPickUpItem>() is [.., var last] ? last.item.itemName : null;

    /// <summary>
    /// Old wishes are released first, so that Picked afterwards tells what the find itself brought
    /// to the hand, and not what Begin did.
    /// </summary>
    static void Find(string name)
    {
        Pool.ReleaseAllEntityWithComponent<flagPickUpItem>();
        sTakeAttrackObject.AddItem(name, 1);
    }

    [Test]
    public void ItemsLieWhereThePlayerHasPutThem()
    {
        // Nobody owns c, row 5 is beyond the two rows and column 9 beyond the five slots, so three
        // places drop out. The same item may lie in two slots, as a does.
        Begin(2, "abb", "a 0 2,b 1 4,a 1 0,c 0 0,a 5 1,b 0 9");
        Assert.That((Shown, Picked, Bar.indexText.text), Is.EqualTo(("--a-- a---b", "a", "1/2")),
            "what one has not, and what lies outside, is not shown");
        // Two entries of b with two pieces each are added up.
        Assert.That(cItemInventory.Mine!.itemDict["b"].amount, Is.EqualTo(4));
    }

    /// <summary>
    /// The middle slot, column 2, is the one in the hand. If it is taken, a new find goes to the
    /// first free slot and the hand stays as it is; if it is empty, the find goes there and is
    /// picked up.
    /// </summary>
    [TestCase("a 0 2", "b", "b-a-- -----", "a 0 2,b 0 0", null)]
    [TestCase("a 0 0", "b", "a-b-- -----", "a 0 0,b 0 2", "b")]                         // straight into the empty hand
    [TestCase("a 0 0", "a", "a-a-- -----", "a 0 0", "a", "a---- -----")]                // which has a place already, and needs no second one
    [TestCase("a 0 2", "a", "--a-- -----", "a 0 2", null)]
    [TestCase("a 0 2", "memory", "--a-- -----", "a 0 2", null)]
    public void FindsLookForAFreePlace(string places, string found, string shown, string saved, string? picked, string? later = null)
    {
        Begin(2, "a", places);
        Find(found);
        Assert.That((Shown, Saved, Picked), Is.EqualTo((shown, saved, picked)));
        // Fills the bar anew from the saved places, so an item that was put into the empty hand
        // without being saved disappears again.
        Bar.UpdateSlots();                                  // as after a look into the bag
        Assert.That(Shown, Is.EqualTo(later ?? shown));
    }

    [Test]
    public void AStageMayBringItsOwnItems()
    {
        // The lent list begins with an empty name, which keeps slot 0 free, and "nobody" leaves a
        // gap in slot 3. Ten slots take the first ten names, so the last a and b find no room.
        Begin(2, "a", "a 0 0", "", "b", "a", "nobody", "c", "d", "e", "f", "g", "h", "a", "b");
        Assert.That((Shown, Picked), Is.EqualTo(("-ba-c defgh", "a")));
        Bar.rows[0].ChangeSlot(0);
        Assert.That(Bar.GetCurrentSlot().slotIndex, Is.EqualTo(2), "nothing lies there");
        Find("h");
        Assert.That(Saved, Is.EqualTo("a 0 0"), "the player's own order stays");
    }

    [Test]
    public void WhatIsFoundBesideLentThingsStaysAtHand()
    {
        // With something lent, the saved place "a 0 4" is not shown. The find therefore goes into
        // the empty middle, and here it outlasts UpdateSlots although its saved place is another
        // one.
        Begin(2, "a", "a 0 4", "b");
        Find("a");
        Bar.UpdateSlots();                                  // as after a look into the bag
        Assert.That((Shown, Saved), Is.EqualTo(("b-a-- -----", "a 0 4")));
    }

    [Test]
    public void OfAllChoicesTheLastOneCounts()
    {
        Begin(1, "ab", "a 0 0,b 0 1");                      // the middle is empty
        Bar.rows[0].ChangeSlot(0);
        Bar.rows[0].ChangeSlot(1);
        // Both choices fall before any system has run. The second must replace the first, and no
        // wish to put down may be left over that would empty the hand again.
        Assert.That((Picked, Pool.GetAccessComponentList<flagPickUpItem>().Count, Pool.GetAccessComponentList<flagPutDownItem>().Count),
            Is.EqualTo(("b", 1, 0)));
    }

    /// <summary>
    /// Halves go to the even slot, 2.5 to 2 and 3.5 to 4; positions beyond the ends are held at 0
    /// and 4.
    /// </summary>
    [TestCase(2.5f, 2)]
    [TestCase(3.5f, 4)]
    [TestCase(-3f, 0)]
    [TestCase(9f, 4)]
    public void TheNearestItemIsHeld(float at, int held)
    {
        Begin(1, "abcde", "a 0 0,b 0 1,c 0 2,d 0 3,e 0 4");
        Bar.rows[0].AnimateTo(at, 0);
        // Single throws unless exactly one slot is selected. With one row there is nothing to
        // switch between, so the row index is hidden.
        Assert.That((Picked, Bar.rows[0].slots.Single(slot => slot.isSelected).slotIndex, BattleUI.Instance.controlIndexGroup.active),
            Is.EqualTo(($"{"abcde"[held]}", held, false)));
    }

    /// <summary>Whatever takes it away: nothing charges on, only a finger that was lifted in play throws, and the next tap counts.</summary>
    [TestCase("lifted", 1)]
    [TestCase("a film begins", 0)]
    [TestCase("another window is in front", 0)]
    [TestCase("a page opens, and the finger is lifted there", 0)]
    [TestCase("the bar is hidden", 0)]
    [TestCase("the wheel brings another item", 0)]
    public void AHoldEndsWithItsFinger(string way, int thrown)
    {
        new SceneObject("fingers").Add<TouchManager>();
        new SceneObject("core").Add<VogECS_Core>();
        var input = Pool.AddEntity("PlayerInput").AddComponent<cPlayerAdventureInput>();
        new sSetupItemPicker().Excute();
        BattleUI.Instance.Show(0);
        Begin(2, "ab", "a 0 2,b 1 2");
        // Run by hand once, to turn the wish left by Begin into a held item; without one in the
        // hand the press would have nothing to charge.
        new sPickUpItem().Excute();
        game.Step(0.5f);
        var slot = Bar.GetCurrentSlot().owner.rect!.OnScreen(0.5f, 0.5f);
        game.Press(slot);
        game.Step(0.5f);
        Assert.That(input.onTapMainAction, "it charges");

        // The branch is found by the first words of the case's name, so both must be changed
        // together. "lifted" matches none of them and goes straight on to the lift.
        if (way == "a film begins") TouchManager.Instance.enabled = false;
        else if (way.StartsWith("another")) Device.Current.SetFocus(false);
        else if (way.StartsWith("a page")) VogECS_Core.CallToPauseGameLogic();
        else if (way.StartsWith("the bar")) Bar.owner.SetActive(false);
        else if (way.StartsWith("the wheel")) game.canvas.Turn(slot, -1);
        // Time passes before the finger goes up, so the interruption comes first and the lift
        // second.
        game.Step(0.5f);
        game.Lift();
        game.Step(0.2f);
        Assert.That((input.onTapMainAction, Pool.GetAccessComponentList<flagThrowItem>().Count), Is.EqualTo((false, thrown)));

        // Everything is put back whichever way was taken, so that the tap below meets a bar in
        // normal play. The throw flags stay in the pool, which is why the count goes up by one
        // from what it was.
        TouchManager.Instance.enabled = true;
        Device.Current.SetFocus(true);
        VogECS_Core.ForceResumeFromPauseGame();
        Bar.owner.SetActive(true);
        game.Step(0.2f);
        game.Tap(slot);
        Assert.That(Pool.GetAccessComponentList<flagThrowItem>(), Has.Count.EqualTo(thrown + 1));
    }

    [TestCase(0, TestName = "a click")]
    [TestCase(-110, TestName = "a drag")]
    public void TheHandHoldsWhatTheBarShowsWhenTheWheelTurnsDuring(float way)
    {
        new SceneObject("fingers").Add<TouchManager>();
        BattleUI.Instance.Show(0);
        Begin(2, "abc", "a 0 2,b 0 3,c 1 2");
        game.Step(0.5f);
        var neighbour = Bar.rows[0].slots[3].rect.OnScreen(0.5f, 0.5f);
        game.Press(neighbour);
        // Turns to the second row, with c in its middle, while the finger is still down on b in
        // the first. Neither letting go there nor dragging on may then bring b into the hand.
        game.canvas.Turn(neighbour, -1);
        game.Step(0.5f);
        game.host.fingers.Move(0, neighbour + new System.Numerics.Vector2(way, 0));
        game.Step(0.1f);
        game.Lift();
        Assert.That((Bar.GetCurrentSlot().item?.itemName, Picked), Is.EqualTo(("c", "c")));
    }

    /// <summary>Not everybody clicks fast.</summary>
    [TestCase(0.1f)]
    [TestCase(1f)]
    public void APressChoosesHoweverLongItLasts(float seconds)
    {
        new SceneObject("fingers").Add<TouchManager>();
        BattleUI.Instance.Show(0);
        Begin(1, "ab", "a 0 2,b 0 3");
        game.Step(0.5f);
        // Slot 3 holds b while a is in the middle; a tenth of a second and a whole second must
        // both end with b chosen.
        game.Press(Bar.rows[0].slots[3].rect.OnScreen(0.5f, 0.5f));
        game.Step(seconds);
        game.Lift();
        game.Step(0.5f);
        Assert.That(Bar.GetCurrentSlot().item?.itemName, Is.EqualTo("b"));
    }

    /// <summary>
    /// Tools are laid from the middle outwards, in the order of slots 2, 1, 3, 0, 4: a, b, c, d, e
    /// become "dbace". The sixth and seventh start the next row in the same way, giving "-gf--".
    /// </summary>
    [TestCase("abcde", "dbace -----")]                      // five fill the first row, and leave the second one free
    [TestCase("abcdefg", "dbace -gf--")]
    public void AThingInTheStreetSuggestsItsTools(string tools, string shown)
    {
        var names = string.Join(",", tools.Select(name => $"\"{name}\""));
        // Replaces the data from Arrive, as this test also needs a prop that names its tools.
        DataCollection.Set(mGameData.Parse(Json.ReadObject($$$"""{"missions":{},"items":{{{Items}}},"props":[{"_id":"p","name":"kite","displayName":{},"description":{},"propData":{"suggestionToolsName":[{{{names}}}]}}]}""")));
        MainSceneCore.hereData = mAdventureHereZone.Parse("""{"type":"prop","propSpawnPoints":[{"type":"target","prop":{"propName":"kite"}}]}""");
        ViewModel.Instance.inventory = [];
        // Has to come before the inventory setup, which fills the bar from what this one takes out
        // of the zone.
        new sSetupAdventureHereInGameHotKeySlot().Excute();
        new sSetupItemInventory().Excute();
        // The zone is static and would reach into later tests; it is cleared before the check,
        // because a failed check would skip it.
        MainSceneCore.hereData = null;
        Assert.That((Shown, Picked, Bar.hideEmptySlot), Is.EqualTo((shown, "a", true)));
    }

    [Test]
    public void TheChargeCanBeShownTwice()
    {
        Begin(1, "a", "a 0 2");
        Bar.isShowingSecondaryPowerBar = true;
        Bar.UpdatePowerLevelValue(0.5f);
        Bar.UpdatePowerLevelDisplay(2);
        // The same charge of a half fills the second bar to 0.115, so the two fills must not be
        // compared with each other.
        Assert.That((Bar.powerBar.fill, Bar.powerBar_secondary.fill, Bar.powerBarText_secondary.text, Bar.powerBarBg_secondary.active),
            Is.EqualTo((0.5f, 0.115f, "2", true)));
        Bar.ResetPowerLevelDisplay();
        Assert.That((Bar.powerBar.owner.active, Bar.powerBar_secondary.owner.active, Bar.powerBarText.text),
            Is.EqualTo((false, false, "0")));
    }

    [Test]
    public void ACardShowsItsItem()
    {
        var table = new SceneObject("table");
        table.SetParent(game.canvas.owner);
        table.Add<TestCreateCard>().parentRect = table;
        game.Step(0.2f);
        var face = table.children.Single().Get<RectCardComponents>()!;
        Assert.That((face.owner.scale.X, face.itemNumber.text, face.shadowImage.owner.active, face.memoryImage.owner.active),
            Is.EqualTo((200f, "", false, false)));
        // An image that starts with "model:" is shown by memoryImage, and itemImage stays hidden.
        var card = mItemBlueprint.Parse(Json.ReadObject("""{"cardNumber":"007","cardRarity":"S","type":"Memory","image":"model:memory_card","displayName":{"zh":"燈","en":"Light"},"description":{},"addresses":{},"properties":{}}"""));
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        face.Setup(card);
        Assert.That(face.itemName.text, Is.EqualTo("Light"));
        LocalizationService.SetLanguage(LocalizationService.LanguageType.zh);
        // The card is set up again after the change of language, and the name is then read in the
        // new one.
        face.Setup(card);
        Assert.That((face.itemNumber.text, face.itemName.text, face.shadowImage.owner.active, face.itemImage.owner.active,
            face.memoryImage.owner.active), Is.EqualTo(("007", "燈", true, false, true)));
    }
}
