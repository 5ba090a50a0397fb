/*
 * Plays through the errands of neighbours, from choosing a team to the reward, and through the
 * list of partner shops. The tests call the pages' press methods in the order a player would, and
 * step the game in between so that each page has opened or closed before the next press. What a
 * page shows is compared with Model, which holds the errands, citizens and items. Time is moved by
 * hand through now and DeviceClock, as an errand ends by the clock.
 */
namespace Streetlore.Tests;

/// <summary>Neighbours on errands and partners in town, against the game's own server.</summary>
public class TownRoad : WithServer
{
    /// <summary>
    /// Null when the variable is not set, which turns Look into a call without effect.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    [Test]
    public void ANeighbourGoesAndComesBack()
    {
        NftAdventureListUI.Instance.Show(0.3f);
        // The errands arrive some time after the page is shown, and the first row is needed below.
        game.Until(() => Model.nftTasks is not null, "errands");
        game.Step(0.8f);
        Look("errands-info");
        game.Tap("closeButton");                            // the first time they are explained
        game.Step(0.8f);
        Look("errands");
        var row = (NftAdventureListItem)NftAdventureListUI.Instance.customListView.GetAllActiveItems()[0];
        row.OnPress();
        game.Step(0.8f);
        var team = SelectNftUI.Instance;
        // Looks the cell up in the first row at every call, so it does not hold on to one from
        // before a redraw.
        NftItem Cell(int i) => ((NftInventoryRow)team.customListView.GetAllActiveItems()[0]).nftItems[i];

        // one bun each for two neighbours, of whom the first then gives it back
        Cell(0).OnPress();
        game.Step(0.5f);
        NftEquipItemPopup.Instance.slots[0].OnPress();
        game.Step(0.5f);
        Look("errand-snacks");
        // Joins the slots of the visible rows into one sequence. A slot may be empty, hence the
        // question mark.
        var bun = SelectItemUI.Instance.customListView.GetAllActiveItems().OfType<InventoryRow>().SelectMany(row => row.itemSlots)
            .First(slot => slot.item?.name == "lotus_bun");
        bun.OnPress();
        game.Step(0.5f);
        Look("errand-equip");
        NftEquipItemPopup.Instance.OnPressDone();
        game.Step(0.5f);
        // The first index is the neighbour, the second the item that this one carries.
        Assert.That((team.selectedCitizensCount, team.selectedCitizensItems[0][0].data!.name), Is.EqualTo((1, "lotus_bun")));
        Cell(0).OnPress();                                  // is in the team already
        Assert.That(NftEquipItemPopup.HasInstance, Is.False);
        Look("errand-team");

        team.OnPressStart();
        // The selection page goes away once the errand has started, so its absence is the sign to
        // go on.
        game.Until(() => !SelectNftUI.HasInstance, "a start");
        game.Step(0.8f);
        PopupUI.Instance.OnPressClose();
        game.Step(0.5f);
        Look("errand-running");
        var task = Model.nftTasks![0];
        Assert.That((task.IsInProgress, task.IsDone, Model.citizens![0].status), Is.EqualTo((true, false, "task")));

        now = now.AddMinutes(2);
        // Moving now is not enough: the list goes by the task's own endTime, which is therefore
        // set one second into the past.
        task.playerTask.endTime = DeviceClock.Now.AddSeconds(-1);
        game.Step(0.2f);
        row = (NftAdventureListItem)NftAdventureListUI.Instance.customListView.GetAllActiveItems()[0];
        Assert.That(row.finishedGroup.active);
        row.OnPressComplete();
        game.Until(() => NftAdventureResultUI.HasInstance, "a story");
        game.Step(0.8f);
        Look("errand-story");
        NftAdventureResultUI.Instance.OnPressResult();
        game.Until(() => GetRewardUI.HasInstance, "rewards");
    }

    /// <summary>Nothing has asked for the errands since the game began, when the menu already counts who is back.</summary>
    [Test]
    public void WhoIsBackIsCountedOnTheNextDay()
    {
        // One inner list of items for each neighbour sent; here a single neighbour who carries
        // nothing.
        Wait(done => Model.AssignNftTask("task-buy_soy_sauce", [Model.citizens![0]], [[]], done));
        var before = DeviceClock.ahead;
        try
        {
            DeviceClock.ahead += TimeSpan.FromDays(1);
            // Forgets what was loaded, so the badge can appear only if the menu asks for the
            // errands itself.
            Model.nftTasks = null;
            NewMenuUI.Instance.Show(0.3f);
            var badge = NewMenuUI.Instance.owner.GetAllComponents<NftTaskButton>().Single();
            game.Until(() => badge.nftTaskBadge.active, "a badge");
            Assert.That(badge.nftTaskBadgeText.text, Is.EqualTo("1"));
        }
        finally { DeviceClock.ahead = before; }
    }

    [Test]
    public void AMissionForMembersLeadsToTheirClub()
    {
        // The callback must not run for somebody who is no member. The way leads through a message
        // instead, and closing it opens the form.
        Model.CompleteMission("mission-friends_of_the_dragon", _ => Assert.Fail("They are no member."));
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "a word");
        PopupUI.Instance.OnPressClose();
        game.Until(() => LinkAccountUI.HasInstance && LinkAccountUI.Instance.isActive, "the club's form");
    }

    [Test]
    public void WhoStaysAtHomeMakesRoom()
    {
        Wait(Model.GetNftTasks);
        var team = SelectNftUI.Instance;
        team.Show(Model.nftTasks![0]);
        var (buns, all) = (DataCollection.GetItemBlueprint("lotus_bun")!, Model.citizens!);
        var had = Model.GetPlayerItemCount(buns._id);
        foreach (var citizen in all) team.OnSelected(citizen, [new() { itemName = buns.name, itemID = buns._id }]);
        game.Step(0.5f);
        // Numbers of the marked slots, joined by spaces. With three neighbours chosen it gives
        // "4", the next free slot.
        string Marked() => string.Join(" ", team.slots.Where(slot => slot.selectedObject.active).Select(slot => slot.number));
        Assert.That((team.selectedCitizensCount, Marked()), Is.EqualTo((3, "4")));

        team.slots[1].OnPress();                            // packs what that one has once more, so it counts as free
        game.Step(0.5f);
        NftEquipItemPopup.Instance.slots[1].OnPress();
        game.Step(0.5f);
        var offered = SelectItemUI.Instance.customListView.GetAllActiveItems().OfType<InventoryRow>().SelectMany(row => row.itemSlots)
            .First(slot => slot.item == buns);
        // Three buns are packed already, one for each neighbour, and must be missing from what is
        // on offer.
        Assert.That(offered.amountText!.text, Is.EqualTo($"{had - 3}"));
        SelectItemUI.Instance.Hide(0);
        NftEquipItemPopup.Instance.OnPressDelete();
        game.Step(0.5f);
        // With the second neighbour gone the third moves up, so the mark goes back from slot 4 to
        // slot 3.
        Assert.That((team.selectedCitizens.SequenceEqual([all[0], all[2]]), Marked()), Is.EqualTo((true, "3")));
    }

    [Test]
    public void EachTellsWhatTheyBring()
    {
        var row = Content.Current["NftAdventureResultRow"].Make<NftAdventureResultRow>(game.canvas.owner);
        var (who, where) = (Model.citizens![0].citizen, new mNftTaskResultBranch { displayName = mLocaleText.From("碼頭", "The pier") });
        row.Show(new() { citizenID = who.id, branch = where });
        Assert.That((row.text.text, row.itemSlot.owner.active), Is.EqualTo(("The pier", false)));
        // The same row is used again, so Show has to switch the item slot back on after a result
        // without rewards.
        row.Show(new() { citizenID = who.id, branch = where, rewards = [new() { rewardType = "item", rewardName = "apple", count = 3 }] });
        Assert.That((row.itemSlot.owner.active, row.itemSlot.item!.name), Is.EqualTo((true, "apple")));
    }

    /// <summary>
    /// Seconds are rounded before hours are looked for: 59.4 becomes 59, and 3599.6 becomes 3600, a
    /// full hour. Cutting off the fraction would give 59:59 there. 3540 is 59 minutes, so no hours
    /// are written.
    /// </summary>
    [TestCase(59.4f, "00:59")]
    [TestCase(3599.6f, "01:00:00")]
    [TestCase(3540, "59:00")]
    public void HoursAreToldWhenThereAreAny(float left, string text) => Assert.That(NftAdventureListItem.TimeLeft(left), Is.EqualTo(text));

    [Test]
    public void PartnersAreFoundByWhatTheyOffer()
    {
        RetailShopListUI.Instance.Show();
        game.Until(() => Model.retailData is not null, "partners");
        game.Step(0.6f);
        Look("partners");
        var list = RetailShopListUI.Instance;
        var all = list.GetPoints().Count;
        list.ToCategory(1);
        // A category has to leave at least one partner and take away at least one; otherwise it
        // would sort out nothing.
        Assert.That(list.GetPoints().Count, Is.InRange(1, all - 1));
        game.Step(0.3f);
        list.listView.GetActiveChildren<RetailShopListItem>()[0].OnPress();
        game.Until(() => RetailDetailPopupUI.HasInstance, "a partner");
        game.Step(0.6f);
        Look("partner");
        RetailDetailPopupUI.Instance.Hide(0.3f);
        game.Step(0.6f);
        Assert.That((RetailDetailPopupUI.HasInstance, RetailShopListUI.HasInstance), Is.EqualTo((false, true)));
        RetailShopListUI.Instance.OnPressSelectCountry();
        game.Step(0.6f);
        Look("partner-regions");
        var region = (DropdownListItem)DropdownUI.Instance.customListView.GetAllActiveItems()[1];
        region.OnPress();
        game.Step(0.6f);
        list = RetailShopListUI.Instance;
        // Choosing a region also sets the category back from 1 to 0, so both partners of the Old
        // Town are listed.
        Assert.That((list.countryText.text, list.currentCategoryIndex, list.listView.GetActiveChildren<RetailShopListItem>().Count),
            Is.EqualTo(("Old Town", 0, 2)));
        NftInventoryUI.Instance.Show(0);
        game.Step(0.4f);
        Look("citizens");
        NftDetailsUI.Instance.Show(Model.citizens![0]);
        game.Step(0.6f);
        Look("citizen");
        Assert.That(NftDetailsUI.Instance.parts[0].partsTypeText.text, Is.EqualTo("Hat"), "in the player's language");
    }
}
