/*
 * Sends redirects of a kind and optional data through Common.HandleRedirect and checks where the
 * player ends up: on a screen, in another scene, at an outside address or where he was. The
 * table-driven tests also count how often the callback runs, since the caller relies on it to go
 * on. The others play longer stories in which one redirect depends on what went before, such as a
 * vote already given. Until waits for a screen, and Look takes a picture of it on request.
 */
namespace Streetlore.Tests;

/// <summary>Every word that the server may send as the way on from a button, a message or a code.</summary>
public class RedirectRoad : WithServer
{
    /// <summary>
    /// Null unless the variable is set. Look then does nothing and the tests run without pictures.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    void Until<T>() where T : BaseUI<T> => Until(typeof(T));
    /// <summary>
    /// The type must match exactly, so a screen derived from the expected one does not count. The
    /// screen must be active and no loading screen may cover it, or a test would go on too early.
    /// </summary>
    void Until(Type screen)
        => game.Until(() => UIController.Instance.uiList.Find(open => open.GetType() == screen) is IScreen { isActive: true }
            && !(LoadingUI.HasInstance && LoadingUI.Instance.isActive), screen.Name);

    /// <summary>
    /// The columns are kind, data, the screen and the expected number of callbacks. A kind may
    /// carry arguments of its own after a comma, as in "shop,iap". The same kind can lead to
    /// different screens by its data: shopDetail opens GachaDetailUI for street_capsules but
    /// ShopDetailUI for ho_stall. In the codes, %7C is an escaped bar that separates two of them.
    /// </summary>
    [TestCase("webview", "https://streetlore.example/help", typeof(WebviewUI))]
    [TestCase("profile", null, typeof(ProfileUI))]
    [TestCase("qr", null, typeof(ScanQrUI))]
    [TestCase("giftBox", null, typeof(GiftBoxUI))]
    [TestCase("mission", null, typeof(CampaignUI))]
    [TestCase("coupon", null, typeof(RewardUI))]
    [TestCase("bag", null, typeof(InventoryUI))]
    [TestCase("shop", null, typeof(NewShopUI))]
    [TestCase("shop,iap", null, typeof(NewShopUI))]
    [TestCase("drawShop", null, typeof(GachaListUI))]
    [TestCase("catalog,mint_candy,stories", null, typeof(NewCatalogUI))]
    [TestCase("catalogDetails", "street_food", typeof(NewCatalogDetailUI))]
    [TestCase("shopDetail", "street_capsules", typeof(GachaDetailUI))]
    [TestCase("shopDetail", "ho_stall", typeof(ShopDetailUI))]
    [TestCase("eventDetails", "lantern_night", typeof(NewEventDetailUI))]
    [TestCase("eventDetails", "tram_birthday", typeof(EventDetailUI))]
    [TestCase("campaignDetails", "welcome_week", typeof(CampaignDetailUI))]
    [TestCase("banner", "free_twist", typeof(BannerUI))]
    [TestCase("linkMerchant", "goldendragon", typeof(LinkAccountUI))]
    [TestCase("referral", "sunny_books", typeof(ReferralUI))]
    [TestCase("linkMember", "goldendragon", typeof(LinkMemberUI), 0)]                 // it is called when the number has been given
    [TestCase("tivVoting", null, typeof(TivVotingTitlePage))]
    [TestCase("varloVoting", null, typeof(NewCatalogDetailUI))]                         // the ballot is a code
    [TestCase("clickNews", "read_glasses,fan-dodo", typeof(GetRewardUI))]
    [TestCase("code", "HELLO-BAY", typeof(GetRewardUI), 0)]
    [TestCase("codes", "SHOP-HO%7CHELLO-BAY", typeof(GetRewardUI), 0)]
    public void Opens(string kind, string? data, Type screen, int calls = 1)
    {
        var called = 0;
        Common.HandleRedirect(kind, data, callback: () => called++);
        Until(screen);
        TipsUI.Here?.Hide(0);
        game.Step(1);
        // A slash would be read as a folder, so the name stops at the first one: the help address
        // gives "webview-https:". Without data it ends in the dash.
        Look($"{kind}-{data?.Split('/')[0]}");
        // Checked after the extra second, so a callback that comes late or twice is counted too.
        Assert.That(called, Is.EqualTo(calls));
    }

    /// <summary>It opens before the server has answered.</summary>
    [Test]
    public void AShopThatIsClosedAtOnceStaysClosed()
    {
        Wait(done => Model.GetShops(done, false));
        Common.HandleRedirect("shopDetail", "ho_stall");
        // No step is made between the redirect and this, so the screen is hidden while the answer
        // is still on its way. That answer must not bring it back.
        ShopDetailUI.Instance.Hide(0);
        Wait(done => Model.GetShops(done, false));          // what is new in it has come by then
        game.Step(0.1f);
        Assert.That(ShopDetailUI.HasInstance, Is.False);
    }

    /// <summary>Those that lead out of the scene, or to somebody else.</summary>
    [TestCase("scene", "InHomeScene", "InHomeScene")]
    [TestCase("scene", "CenterScene", "CenterScene")]
    [TestCase("scene", "MindDesk", "")]                     // a workshop, without a way back
    [TestCase("superFans", null, "SuperFansScene")]
    [TestCase("mapScene", null, "MapScene")]
    [TestCase("boxHomeScene", null, "BoxHomeScene")]
    [TestCase("fansDetail", "dodo", "SuperFansScene")]
    public void LeadsTo(string kind, string? data, string scene)
    {
        // Put on the canvas before the redirect, which may change the scene.
        Content.Current["SceneTransit"].Make(game.canvas.owner);
        var called = 0;
        var asked = "";
        // Notes the address that is asked for and refuses it, so the scene itself is not loaded.
        // If nothing is asked, asked stays empty, which is what the MindDesk case expects.
        Assets.Gate = address =>
        {
            asked = address;
            return false;                                   // it is enough to know where to
        };
        Common.HandleRedirect(kind, data, callback: () => called++);
        game.Step(1.5f);
        // The fan's name travels to the next scene in a static field: "dodo" for fansDetail, empty
        // for the other kinds.
        Assert.That((asked, called, SuperFansSceneController.toFansDetailName), Is.EqualTo((scene, 1, kind == "fansDetail" ? data : "")));
        // Static, so it would outlive this case and spoil the next one, which expects it empty.
        SuperFansSceneController.toFansDetailName = "";
    }

    /// <summary>
    /// The last column is the address that was opened, or null for none. In the second case the
    /// address itself holds a comma, and the part in the kind is joined to the data again with it.
    /// An unknown kind must still call back once, or its caller would wait for ever.
    /// </summary>
    [TestCase("web", "mailto:{{linkageEmail}}?subject=hi", "mailto:sunny@streetlore.example?subject=hi")]
    [TestCase("web,https://streetlore.example/a", "b", "https://streetlore.example/a,b")]
    [TestCase("varloWebsite", null, null)]                  // this town's vote has no page of its own
    [TestCase("close", null, null)]
    [TestCase("scanAH", null, null)]                        // only on the map
    [TestCase("browseIcons", null, null)]
    [TestCase("varloInventory", null, null)]
    [TestCase("nobody_knows", null, null)]
    public void StaysHere(string kind, string? data, string? opened)
    {
        // Fills {{linkageEmail}} in the first case.
        Model.player!.linkages.email = "sunny@streetlore.example";
        var called = 0;
        Common.HandleRedirect(kind, data, callback: () => called++);
        Assert.That((called, Device.Current.opened.LastOrDefault()), Is.EqualTo((1, opened)));
    }

    /// <summary>The server knows who is a member, and its refusal names the club.</summary>
    [Test]
    public void AMissionForMembersLeadsToTheirClub()
    {
        // The result is ignored, because the refusal shows itself as a popup. Closing that popup
        // is what leads on to the club's page.
        Model.CompleteMission("mission-friends_of_the_dragon", _ => { });
        Until<PopupUI>();
        game.Step(0.5f);
        game.Tap("closeButton");
        Until<LinkAccountUI>();
    }

    [Test]
    public void FansAreFollowedAndKept()
    {
        Wait(done => Model.GetSuperFans(done));
        // Each redirect is awaited before the next. The second repeats a fan who is already kept:
        // if it toggled, fan-dodo would be missing from the result. The comparison ignores order
        // but not doubles.
        Wait(done => Common.HandleRedirect("bookmarkIcons", "fan-dodo,fan-wokky", callback: done));
        Wait(done => Common.HandleRedirect("bookmarkIcons", "fan-dodo", callback: done));
        Assert.That(Model.GetBookmarkedPlayerSuperFans().Select(fans => fans.fanID), Is.EquivalentTo(new[] { "fan-dodo", "fan-wokky" }));
    }

    [Test]
    public void TheSponsorKnowsTheVoter()
    {
        // The settings are changed in place, so later redirects see them. The key must be the one
        // used for decrypting below.
        var vote = Model.gameConfigs!.varlo!.settings;
        (vote.websiteUrl, vote.key) = ("https://sponsor.example/?who={{data}}", "0123456789abcdef");
        Common.HandleRedirect("varloWebsite");
        // Single also proves that just one page was opened. The encrypted text was escaped to fit
        // into an address and must be unescaped before it can be decrypted.
        var sent = Uri.UnescapeDataString(Device.Current.opened.Single().Split("who=")[1]);
        Assert.That(Crypto.DecryptECB(sent, "0123456789abcdef"), Is.EqualTo("""{"firstName":"","lastName":"","email":"","phone":""}"""));
        SceneController.HandleQr("DOOR,record_dance");
        Until<EventDetailUI2>();
        Assert.That(EventDetailUI2.Instance.items[0].texts[0].text.text,
            Is.EqualTo(Model.gameConfigs.varlo.tips.GetData()[^1].text.GetValue()));
        // One vote on record changes the way: varloVoting now opens EventDetailUI, where the table
        // above, without a vote, expects NewCatalogDetailUI. The vote stays on record when the
        // date is moved into the past, so the popup below shows that expiry goes before a vote
        // already given.
        Model.varloVoteData = new() { votes = [new()] };
        Common.HandleRedirect("varloVoting");
        Until<EventDetailUI>();
        vote.expiryDate = "2020-01-01";
        Common.HandleRedirect("varloVoting");
        Until<PopupUI>();
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo(vote.endText.GetValue()));
    }

    [Test]
    public void OneVoteADayIsThankedWithPresents()
    {
        Common.HandleRedirect("tivVoting");
        Until<TivVotingTitlePage>();
        game.Tap("next");
        Until<TivVotingVotePage>();
        var page = TivVotingVotePage.Instance;
        // Without a choice this must not reach the popup that asks for confirmation.
        page.OnPressNext();
        Assert.That(PopupUI.HasInstance, Is.False, "nobody has been chosen");
        // Two rows are pressed in turn, and the second choice replaces the first: of the four
        // borders only the one at index 2 stays lit.
        page.listItems[1].OnPress();
        page.listItems[2].OnPress();
        game.Step(0.5f);
        Look("vote");
        Assert.That(page.listItems.Select(row => row.border1.owner.active), Is.EqualTo(new[] { false, false, true, false }));
        game.Tap("vote");
        game.Step(0.5f);
        Look("vote-confirm");
        game.Tap("buttons");
        Until<TivVotingSuccessfulPage>();
        game.Step(0.5f);
        Look("vote-done");
        game.Tap("next");
        Until<TivVotingRewardPage>();
        game.Step(0.5f);
        Look("vote-presents");
        game.Tap("redeem");
        Until<GetRewardUI>();
        GetRewardUI.Instance.Hide(0);

        // The second visit still gets the title page. The refusal comes at its button, as a popup
        // in place of the voting page.
        Common.HandleRedirect("tivVoting");
        Until<TivVotingTitlePage>();
        game.Tap("next");
        Until<PopupUI>();
        Assert.That((PopupUI.Instance.descriptionText.text, TivVotingVotePage.HasInstance),
            Is.EqualTo((Model.tivVotingData!.votedPopup.errorMessage.GetValue(), false)));
    }

    [Test]
    public void TheSquareHasASignForEverythingThatIsGoingOn()
    {
        // One account is linked but no email is set here, which is why the popup below asks for
        // the email.
        Model.player!.linkages.fb = "sunny";
        var scene = new SceneObject("square");
        scene.Add<SoundManager>();
        scene.Add<CenterSceneController>();
        game.Until(() => CenterUI.HasInstance && CenterUI.Instance.iconParent.children.Count == 3, "the signs");
        // The signs are already there. Building them again must leave three, not six.
        CenterUI.Instance.UpdateCampaignIcons();
        game.Step(1);
        Look("square");
        Assert.That((CenterUI.Instance.iconParent.children.Count, PopupUI.Instance.descriptionText.text),
            Is.EqualTo((3, "AskLinkEmail".Tr())));
        PopupUI.Instance.Hide(0);
        TipsUI.Here?.Hide(0);
        CenterUI.Instance.iconParent.children[0].Get<CenterCampaignIcon>()!.OnPress();
        Until<NewEventDetailUI>();
        // With a page open, close takes it away; in StaysHere the same kind is sent merely to see
        // that it calls back and opens no address.
        Common.HandleRedirect("close");
        game.Until(() => !NewEventDetailUI.HasInstance, "the page to close");
    }

    [Test]
    public void CodesThatWereTypedAreRemembered()
    {
        DevModeUI.Instance.Show(0.3f);
        game.Step(0.5f);
        Look("workshop");
        DevModeUI.Instance.devModeButtons[1].stageInputField.text = "HELLO-BAY";
        DevModeUI.Instance.devModeButtons[1].OnPress();
        Until<GetRewardUI>();
        // The old screen must be gone before the next line shows the workshop again, or the text
        // could simply be what was left in its field.
        game.Until(() => !DevModeUI.HasInstance, "the workshop to close");
        DevModeUI.Instance.Show(0);
        // The code returns to the field of the button that sent it, and the other three stay
        // empty.
        Assert.That(DevModeUI.Instance.devModeButtons.Select(button => button.stageInputField.text),
            Is.EqualTo(new[] { "", "HELLO-BAY", "", "" }));
    }
}
