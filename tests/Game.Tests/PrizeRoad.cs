/*
 * Follows rewards from the moment they are handed over until the last screen closes.
 * Common.HandleGetRewards sorts them into pages of GetRewardUI and runs the caller's callback at
 * the end; Common.HandleBattleResult fills NewBattleResultUI and shows new things one after
 * another in GetNewItemUI. The tests step the game long enough for each page to unfold, press on,
 * and check order, amounts and callbacks. Two tests fill single slots several times over, as slots
 * are used again for rewards of other kinds.
 */
namespace Streetlore.Tests;

/// <summary>What is won is shown in its order, and every road goes on afterwards.</summary>
public class PrizeRoad : WithServer
{
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>
    /// Takes the picture at once and does not step the game, so each test has to wait for itself
    /// before it looks.
    /// </summary>
    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    /// <summary>
    /// The id carries the prefix "item-" and the name does not: Item("apple") has the id
    /// "item-apple" and the name "apple".
    /// </summary>
    static mReward Item(string name, int count = 1, bool isNew = false)
        => new() { rewardID = "item-" + name, rewardName = name, rewardType = "item", count = count, isNew = isNew };
    static mReward Points => new() { rewardID = "fan-dodo", rewardName = "dodo", rewardType = "fansPoints", count = 30 };
    static mReward Coupon => new() { rewardName = "tea_for_two", rewardType = "coupon", count = 1 };

    /// <summary>
    /// The coupon is handed over first but shown third. The pages come as ordinary items together,
    /// the memory by itself, then the coupon, then the points.
    /// </summary>
    [Test]
    public void EachKindHasItsPage()
    {
        var done = false;
        Common.HandleGetRewards([Coupon, Item("apple", 3), Points, Item("wishing_star", 1, true), Item("memory_good_night")], null,
            () => done = true);
        var screen = GetRewardUI.Instance;
        Assert.That(screen.rewards.Select(page => string.Join(' ',
            page.Select(reward => reward.rewardType == "item" ? reward.rewardName : reward.rewardType))),
            Is.EqualTo(new[] { "apple wishing_star", "memory_good_night", "coupon", "fansPoints" }));
        // The star is the one reward marked as new, so it gets a screen of its own, which has to
        // be pressed away before the pages can go on.
        game.Until(() => NewItemUI.HasInstance, "something that nobody here has ever seen", 20);
        game.Step(1.6f);
        Look("prize-new");
        NewItemUI.Instance.OnPressNext();
        // The first three pages offer "next" and the fourth "close". The info text shows on page 3
        // alone, the one with the points. The step of 3.5 seconds lets the bottom panel appear in
        // full, as its alpha of 1 confirms.
        foreach (var (page, button) in new[] { "next", "next", "next", "close" }.Index())
        {
            game.Step(3.5f);
            Look($"prize-page-{page}");
            Assert.That((screen.bottomPanel.canvasGroup.alpha, screen.confirmButtonText.text, screen.infoText.owner.active),
                Is.EqualTo((1f, ("GetRewardUI__" + button).Tr(), page == 3)));
            screen.OnPressNext();
        }
        game.Step(0.5f);
        Assert.That((done, GetRewardUI.HasInstance), Is.EqualTo((true, false)));
    }

    /// <summary>
    /// One slot shows four different things in turn, and after each nothing of the one before may
    /// remain. The coupon leaves no item and hides the amount although 2 was passed.
    /// </summary>
    [Test]
    public void ASlotForgetsWhatItShowedBefore()
    {
        var slot = Content.Current["ItemSlot"].Make(game.canvas.owner).Get<ItemSlot>()!;
        slot.ShowShopItem(null, 0, null);
        slot.ShowCoupon(DataCollection.GetCoupon(Coupon)!, 2);
        Assert.That((slot.item, slot.itemImage.owner.active, slot.amountGroup!.active), Is.EqualTo(((mItemBlueprint?)null, true, false)));
        slot.ShowRecipeReward(DataCollection.GetItemBlueprint("apple")!, true);
        Assert.That((slot.type, slot.item!.name), Is.EqualTo((ItemSlot.Type.RecipeReward, "apple")));
        // Here the slot holds an item, so an amount of 0 must be written out as "0" and not
        // hidden.
        slot.ShowShopItem(slot.item, 0, null);
        Assert.That((slot.amountGroup.active, slot.amountText!.text), Is.EqualTo((true, "0")), "none left is a number, too");
    }

    /// <summary>
    /// Both templates carry the same component but write the amount differently, "x 3" and "x3".
    /// </summary>
    [TestCase("NewItemSlot", "x 3")]
    [TestCase("TargetItemSlot", "x3")]
    public void ARewardsSlotServesAgain(string template, string amount)
    {
        var slot = Content.Current[template].Make<NewItemSlot>(game.canvas.owner);
        string Letter() => slot.owner.Find("letter")!.Get<Text>()!.text;
        slot.Show(Item("glimmer", 3));
        Assert.That((slot.amountText.text, Letter()), Is.EqualTo((amount, "B")));
        // An amount of -1 hides the group, while the 0 passed for the points below leaves it
        // visible. The coupon must also clear the item and its letter, and the points must clear
        // the coupon.
        slot.Show(Coupon, -1);
        Assert.That((slot.amountGroup!.active, slot.itemData, Letter()), Is.EqualTo((false, (mItemBlueprint?)null, "")),
            "a coupon is not of the rarity that lay here before");
        slot.Show(Points, 0);
        Assert.That((slot.amountGroup.active, slot.couponData), Is.EqualTo((true, (mCoupon?)null)));
    }

    /// <summary>
    /// The second reward arrives while the first is still on the screen. One press then ends both,
    /// the callbacks run in the order of the calls, and they do so within the press, as no step
    /// lies between it and the check.
    /// </summary>
    [Test]
    public void MoreMayComeMeanwhile()
    {
        var done = "";
        Common.HandleGetRewards([Item("apple")], null, () => done += "first ");
        game.Step(2.5f);
        Common.HandleGetRewards([Points], null, () => done += "second");
        game.Step(3.5f);
        GetRewardUI.Instance.OnPressNext();
        Assert.That(done, Is.EqualTo("first second"), "nobody who waits is forgotten");
    }

    /// <summary>
    /// Five rounds of four names give 20 to take from. The wait allows half a second for each
    /// reward and 2.5 seconds besides: 12.5 seconds for 20, 7 for 9. Nine still fit without
    /// scrolling and twenty do not; the cases leave open where between them it begins.
    /// </summary>
    [TestCase(1, false)]
    [TestCase(9, false)]
    [TestCase(20, true)]
    public void ManyCanBeScrolled(int count, bool scrolls)
    {
        Common.HandleGetRewards([.. Enumerable.Repeat("apple lotus_bun milk_tea egg_tart".Split(' '), 5).SelectMany(names => names)
            .Take(count).Select(name => Item(name, 2))]);
        game.Step(1 + 0.5f * count + 1.5f);
        Look($"prize-{count}");
        var page = GetRewardUI.Instance.listView.GetListItem<GetRewardContent>(0)!;
        Assert.That((page.listView.scrollRect!.enabled, page.listView.GetActiveChildren<GetRewardListItem>().Count),
            Is.EqualTo((scrolls, count)));
    }

    /// <summary>
    /// The order of the counts matters, as each round finds the list as the last one left it: fewer
    /// than before, the same number again, far more, and few again after many.
    /// </summary>
    [Test]
    public void FewLieInTheMiddleEachTime()
    {
        foreach (var count in new[] { 2, 1, 1, 20, 2 })
        {
            Common.HandleGetRewards([.. Enumerable.Repeat("apple lotus_bun milk_tea egg_tart".Split(' '), 5).SelectMany(names => names)
                .Take(count).Select(name => Item(name, 2))]);
            game.Step(1 + 0.5f * count + 1.5f);
            var list = GetRewardUI.Instance.listView.GetListItem<GetRewardContent>(0)!.listView;
            // For fewer than 20 the middle of the content has to lie on the middle of the list,
            // within 1. For 20 the two upper edges are compared instead, as the content is taller
            // than the list.
            var (middle, content) = (list.rect.OnScreen(0.5f, 0.5f).Y, list.content!.rect!);
            if (count < 20) Assert.That(content.OnScreen(0.5f, 0.5f).Y, Is.EqualTo(middle).Within(1), $"{count}");
            else Assert.That(content.OnScreen(0.5f, 1).Y, Is.EqualTo(list.rect.OnScreen(0.5f, 1).Y).Within(1), "many begin at the top");
            GetRewardUI.Instance.OnPressNext();
            game.Step(0.5f);
        }
    }

    /// <summary>
    /// An empty list and a list with just an unknown kind both run their callback without opening
    /// the screen, so the count reaches 2.
    /// </summary>
    [Test]
    public void NothingToShowOpensNothing()
    {
        var done = 0;
        Common.HandleGetRewards([], null, () => done++);
        Common.HandleGetRewards([new() { rewardType = "stardust", rewardName = "unheard" }], null, () => done++);
        game.Step(0.5f);
        Assert.That((done, GetRewardUI.HasInstance && GetRewardUI.Instance.isActive), Is.EqualTo((2, false)));
    }

    [Test]
    public void AnAdventureTellsWhatItBrought()
    {
        var result = new mEndGameResult { rewards = new(), skills = [new() { skillName = "hp", skillUp = 2 }],
            inGameItems = [Item("apple", 2), Item("apple", 3)] };
        // The rows do not follow these names. The first-clear row shows the memory alone; its
        // coupon goes to the end of the endGame row, behind the stage rewards. The things found in
        // the game fill the stage row, where 2 and 3 apples become one slot of 5.
        result.rewards.firstClearRewards = [Item("memory_good_night", 1, true), Coupon];
        result.rewards.stageRewards = [Item("glimmer", 4), Item("recipe_ten_layer_cake", 1, true)];
        Common.HandleBattleResult(result);
        game.Step(1);
        Look("result-stats");
        var screen = NewBattleResultUI.Instance;
        // Joins name and amount without a space, so "apple" and "x 5" read "applex 5". A slot
        // without item data counts as the coupon.
        string Row(List<NewItemSlot> slots)
            => string.Join(' ', slots.Where(slot => slot.owner.active)
                .Select(slot => (slot.itemData?.name ?? "coupon") + slot.amountText.text));
        Assert.That((Row(screen.firstClearRewardItemSlots), Row(screen.endGameRewardItemSlots), Row(screen.stageRewardItemSlots)),
            Is.EqualTo(("memory_good_nightx 1", "glimmerx 4 recipe_ten_layer_cakex 1 couponx 1", "applex 5")));
        // Just what is marked as new is announced: the memory first, then the recipe, with the
        // glimmer passed over.
        Assert.That(GetNewItemUI.Instance.itemNameText.text, Is.EqualTo(Item("memory_good_night").GetDisplayName()));
        Look("result-new");
        GetNewItemUI.Instance.OnPressNext();
        Assert.That(GetNewItemUI.Instance.itemNameText.text, Is.EqualTo(Item("recipe_ten_layer_cake").GetDisplayName()),
            "in the same popup");
        GetNewItemUI.Instance.OnPressNext();
        // The result also holds a raised skill. Three seconds must be enough for StatUpUI to be
        // gone, leaving the result screen by itself.
        game.Step(3);
        Look("result");
        Assert.That((GetNewItemUI.HasInstance, StatUpUI.HasInstance, screen.isActive), Is.EqualTo((false, false, true)));
    }

    /// <summary>The server may know things that this game has not heard of yet.</summary>
    [Test]
    public void WhatNobodyKnowsHoldsNobodyUp()
    {
        // An item, a coupon and points under names the game's data does not hold, all marked as
        // new, so that they also try the way through the screens for new things.
        var unknown = new[] { Item("moon_cheese", 1, true),
            new() { rewardID = "coupon-moon", rewardName = "moon", rewardType = "coupon", count = 1, isNew = true },
            new() { rewardID = "moon", rewardType = "fansPoints", count = 1, isNew = true } };
        var result = new mEndGameResult { rewards = new(), inGameItems = [Item("moon_dust", 1, true)] };
        result.rewards.stageRewards = [.. unknown];
        Common.HandleBattleResult(result);
        // The limit of five keeps the test from running on for ever if the popup should not close;
        // the check below then reports it.
        for (var i = 0; i < 5 && GetNewItemUI.HasInstance; i++)
        {
            GetNewItemUI.Instance.OnPressNext();
            game.Step(0.5f);
        }
        Assert.That((GetNewItemUI.HasInstance, NewBattleResultUI.Instance.isActive), Is.EqualTo((false, true)));
        NewBattleResultUI.Instance.Hide(0);

        var done = false;
        Common.HandleGetRewards([.. unknown], null, () => done = true);
        // Gives the whole sequence 40 steps of half a second, 20 seconds in all. Each time it
        // presses whichever screen is waiting, and GetRewardUI just once its bottom panel is fully
        // visible.
        for (var i = 0; i < 40 && !done; i++)
        {
            game.Step(0.5f);
            if (NewItemUI.HasInstance && NewItemUI.Instance.isActive) NewItemUI.Instance.OnPressNext();
            else if (GetRewardUI.HasInstance && GetRewardUI.Instance.bottomPanel.canvasGroup.alpha == 1) GetRewardUI.Instance.OnPressNext();
        }
        Assert.That(done);
    }

    [Test]
    public void MissionsThatHaveJustOpened()
    {
        // Takes up to four missions across the campaigns. There may be fewer, so the visible
        // entries are compared with missions.Count and not with 4.
        var missions = DataCollection.GetActiveCampaignMissions().SelectMany(campaign => campaign.missions).Take(4).ToList();
        var closed = false;
        UnlockMissionUI.Instance.Show(missions, false, () => closed = true);
        game.Step(0.6f);
        Look("missions-open");
        Assert.That(UnlockMissionUI.Instance.items.Count(item => item.owner.active), Is.EqualTo(missions.Count));
        UnlockMissionUI.Instance.OnPressBack();
        game.Step(0.5f);
        Assert.That((closed, UnlockMissionUI.HasInstance), Is.EqualTo((true, false)));
    }
}
