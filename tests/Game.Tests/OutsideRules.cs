/*
 * Plays the browser's part in signing in, paying and linking a wallet, against the test server.
 * The game opens a page through Device.Current, Answer fills in that page and posts it, and the
 * test waits until the game has noticed. A page must therefore have been asked for before Answer
 * is called. The tests also log out, change scene or take the focus away in between, to see that a
 * late answer reaches the right player once.
 */
using System.Text.RegularExpressions;

namespace Streetlore.Tests;

/// <summary>What happens outside the game, in the browser: signing in elsewhere, paying, linking a wallet. Each may end with a yes, a no or a failure.</summary>
public class OutsideRules : WithServer
{
    static readonly HttpClient Browser = new();

    /// <summary>Fills the page that the game has opened last.</summary>
    void Answer(string answer, string who = "Ada")
    {
        game.Until(() => Device.Current.opened.Count > 0, "a page");
        var page = Device.Current.opened[^1];
        // Forgetting the page makes the next Answer wait for a new one instead of posting to this
        // one again.
        Device.Current.opened.Clear();
        game.Run(async () =>
        {
            var text = await Browser.GetStringAsync(page);
            // The hidden fields carry what the page knows about the request, so they are sent back
            // as they came, with their HTML escapes undone. The quotes around names and values are
            // optional in the pattern. The answer and the person are then set over them.
            var fields = Regex.Matches(text, "type=hidden name='?([^' ]+)'? value='?([^'>]*)")
                .ToDictionary(field => field.Groups[1].Value, field => System.Net.WebUtility.HtmlDecode(field.Groups[2].Value));
            (fields["answer"], fields["who"]) = (answer, who);
            await Browser.PostAsync(page.Split('?')[0], new FormUrlEncodedContent(fields));
        });
    }

    [Test]
    public void SigningInElsewhere()
    {
        var token = "";
        foreach (var answer in (string[])["cancelled", "failed"])
        {
            // The cover is raised by hand, so that its going down shows that the refusal was
            // noticed; the callback says nothing in this case.
            LoadingUI.Instance.Show(0);
            GoogleService.Login(found => token = found);
            Answer(answer);
            game.Until(() => !LoadingUI.Instance.isActive, "the cover to go");
        }
        Assert.That(token, Is.Empty, "nobody is called back without a token");
        var first = SignIn();
        Model.OnLogout();
        Assert.That(SignIn(), Is.EqualTo(first), "the same person has the same account");

        // Here a failure does call back, with null. Starting from a user that is not null makes
        // that call visible.
        AppleUser? user = new("x");
        AppleService.Login(found => user = found);
        Answer("failed");
        game.Until(() => user is null);

        string? SignIn()
        {
            // Emptied first, or the wait below would be content with the token of the sign-in
            // before.
            token = "";
            GoogleService.Login(found => token = found);
            Answer("yes");
            game.Until(() => token != "");
            Wait(done => Model.Login("google", token, null, done));
            return Model.player!._id;
        }
    }

    [Test]
    public void PacksAreHandedOverOnce()
    {
        Wait(done => Model.GetShops(done, false));
        var pack = Model.GetActiveShops("iap")[0];
        var listener = IapManager.Instance.purchasesListener;
        listener.BeginPurchase(pack.data.productID);
        Answer("cancelled");
        game.Until(() => !LoadingUI.Instance.isActive);
        Assert.That(NewPopupUI.HasInstance, Is.False);

        var before = Model.inventory.Sum(item => item.count);
        listener.BeginPurchase(pack.data.productID);
        Answer("yes");
        game.Until(() => NewPopupUI.HasInstance, "the thanks");
        Assert.That(Model.inventory.Sum(item => item.count), Is.GreaterThan(before));
        // Asking again for unclaimed purchases yields nothing, so the pack that has just raised
        // the count cannot be handed out a second time.
        Assert.That(Get<List<mReward>>(next => Model.VerifyIAP(false, next)), Is.Empty);
    }

    [Test]
    public void WhoPaysAfterLeavingFindsThePackAtHome()
    {
        Wait(done => Model.GetShops(done, false));
        IapManager.Instance.purchasesListener.BeginPurchase(Model.GetActiveShops("iap")[0].data.productID);
        game.Until(() => Device.Current.opened.Count > 0, "the counter");
        // The page is open but unpaid when the player leaves, so the payment is made while nobody
        // is signed in. The pack has to wait on the server until Home is loaded after the next
        // sign-in.
        Model.OnLogout();
        Answer("yes");

        Wait(done => Model.Auth(done));
        Wait(done => Model.StartSuperFans(["fan-dodo"], true, _ => done()));
        Wait(done => Model.BookmarkSuperFans(["fan-dodo"], true, _ => done()));
        Scenes.Load(SceneController.Home);
        game.Until(() => NewPopupUI.HasInstance, "the thanks");
        Assert.That(Get<List<mReward>>(next => Model.VerifyIAP(false, next)), Is.Empty);
    }

    [Test]
    public void WhoPaysInAnotherPlaceGetsThePackThere()
    {
        Wait(done => Model.GetShops(done, false));
        IapManager.Instance.purchasesListener.BeginPurchase(Model.GetActiveShops("iap")[0].data.productID);
        game.Until(() => Device.Current.opened.Count > 0, "the counter");
        Scenes.Load("EmptyScene");
        game.Until(() => Scenes.active == "EmptyScene", "another place");
        Answer("yes");
        game.Until(() => NewPopupUI.HasInstance, "the thanks", 10);
    }

    [Test]
    public void WalletsAreSeenWhenThePlayerComesBack()
    {
        var done = 0;
        WalletService.Connect(Get<mPlayerWalletCheck>(Model.CheckPlayerWallet).url, () => done++);
        Device.Current.SetFocus(false);
        Answer("yes", "0x1");
        // The player comes back twice, yet the callback must run once: done is 1 below, not 2.
        for (var i = 0; i < 2; i++)
        {
            Device.Current.SetFocus(true);
            Device.Current.SetFocus(false);
        }
        game.Until(() => done > 0);
        Assert.That((Model.wallets!.Single().address, done), Is.EqualTo(("0x1", 1)));
        Wait(next => Model.LinkMetaMask("0x2", next));
        Wait(next => Model.UnlinkMetaMask(Model.wallets![0]._id!, next));
        Assert.That(Model.wallets!.Single().address, Is.EqualTo("0x2"));

        LoadingUI.Instance.Hide(0);
        // This request is never answered. The player who asked logs out and another registers, so
        // the returning focus must neither call back nor raise the cover; done stays at 1.
        WalletService.Connect("https://streetlore.example/wallet", () => done++);
        Model.OnLogout();
        Wait(next => Model.Register(null, null, null, next));
        Device.Current.SetFocus(true);
        game.Step(0.5f);
        Assert.That((done, LoadingUI.HasInstance && LoadingUI.Instance.isActive), Is.EqualTo((1, false)),
            "the next player has not asked for it");
    }
}
