/*
 * Lets a returning player start over and over while single requests are lost or answered wrongly.
 * Return signs out and goes back to the login scene; Start does the same and then follows the way
 * to the home scene, pressing retry whenever the popup asks. Flaky sits in front of the network,
 * notes each path, and loses or replaces the answers it was told to. Two tests first make an
 * undisturbed start to learn which paths are needed, and then disturb them one by one. Flaky is
 * created after Begin, so it is also disposed before the session ends.
 */
namespace Streetlore.Tests;

/// <summary>The start of somebody who was here before, over a connection that fails now and then.</summary>
public class StartRoad : PlayedRoad
{
    /// <summary>The real network, but the first request to each of these paths is lost, or answered like this.</summary>
    sealed class Flaky : DelegatingHandler
    {
        /// <summary>
        /// Field initialisers and the argument to the base constructor are evaluated before the
        /// constructor's body, so both still see the earlier network and not this handler.
        /// </summary>
        readonly HttpMessageHandler _before = WebService.network;
        public readonly List<string> asked = [];
        /// <summary>
        /// An entry is removed when it is used, here and in the answers. Only the first request to
        /// a path is disturbed, and a retry goes through.
        /// </summary>
        public readonly HashSet<string> losing = [];
        public readonly Dictionary<string, string> answers = [];

        public Flaky() : base(WebService.network) => WebService.network = this;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop)
        {
            var path = request.RequestUri!.AbsolutePath;
            asked.Add(path);
            // A prepared answer goes before a loss and never reaches the real network.
            if (answers.Remove(path, out var answer))
                return Task.FromResult(new HttpResponseMessage { Content = new StringContent(answer) });
            return losing.Remove(path) ? throw new HttpRequestException("lost") : base.SendAsync(request, stop);
        }

        /// <summary>The network goes on without it.</summary>
        protected override void Dispose(bool disposing) => WebService.network = _before;
    }

    /// <summary>
    /// A popup that is on its way out does not count; otherwise Start would take the message it has
    /// just answered for a new one and press again.
    /// </summary>
    static bool IsAsked => PopupUI.HasInstance && PopupUI.Instance is { isActive: true, isHiding: false };

    /// <summary>How often the player had to press "retry" until they were there.</summary>
    int Start()
    {
        Return();
        // Counts the popups answered on the way. 0 means the start went through undisturbed, 1
        // that a single retry was enough.
        for (var presses = 0; ; presses++)
        {
            game.Until(() => Scenes.active == SceneController.Home || IsAsked, "the stage of the stars");
            if (Scenes.active == SceneController.Home) return presses;
            Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("no_network".Tr()));
            game.Step(0.5f);                                // all that fail together are told together
            game.Tap("buttons");
        }
    }

    void Return()
    {
        ViewModel.Instance.OnLogout();
        ApiService.SetAccessToken(null, null);
        Scenes.Load("LoginScene");
        game.Until(() => Scenes.active == "LoginScene");
    }

    [Test]
    public void WhateverIsLostOnceIsMadeUpForByOneRetry()
    {
        using var own = Begin(LocalizationService.LanguageType.en);
        using var network = new Flaky();
        Assert.That(Start(), Is.Zero);
        var needed = network.asked.Distinct().ToList();
        // Guards the loop below, which would prove little if the first start had noted hardly any
        // paths.
        Assert.That(needed, Has.Count.GreaterThan(7));
        Assert.Multiple(() =>
        {
            foreach (var path in needed)
            {
                // With one path lost for each start, exactly one press is expected: more would
                // mean that the retry left something out, none that the loss went unnoticed.
                network.losing.Add(path);
                Assert.That(Start(), Is.EqualTo(1), path);
            }
        });
        // The number of presses is left open here. What counts is that each loss was met and that
        // the player's data arrived in the end.
        network.losing.UnionWith(needed);
        Start();
        Assert.That((network.losing.Count, ViewModel.Instance.player?.name), Is.EqualTo((0, "Sunny")), "also when all of them are lost");
    }

    /// <summary>Whatever the server says no to is told, and the player gets in without; whoever is not known signs in.</summary>
    [TestCase("""{"success":false,"message":{"en":"Not today."}}""", "Not today.")]
    [TestCase("""{"success":true,"result":{"damaged":true}}""", null)]
    public void NothingThatIsRefusedLocksThePlayerOut(string answer, string? words)
    {
        const string SignIn = "/qimapi/login";
        using var own = Begin(LocalizationService.LanguageType.en);
        using var network = new Flaky();
        Start();
        var needed = network.asked.Distinct().ToList();
        Assert.Multiple(() =>
        {
            foreach (var path in needed)
            {
                network.answers[path] = answer;
                Return();
                game.Until(() => Scenes.active == SceneController.Home || IsAsked, path);
                game.Step(0.5f);
                // Not each refusal has to be told, but a popup that does come must show the
                // server's own words, or the general error when the answer was damaged.
                if (IsAsked)
                {
                    Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo(words ?? "unknown_error".Tr()), path);
                    game.Tap("closeButton");
                }
                // Without the sign-in there is no player to go on with, so this path alone ends at
                // the login choices. After any other refusal the home scene must still be reached.
                if (path == SignIn)
                    game.Until(() => StartAppUI.HasInstance && StartAppUI.Instance.loginGroup.canvasGroup.alpha == 1,
                        "the ways to sign in");
                else game.Until(() => Scenes.active == SceneController.Home, $"the way in without {path}");
            }
        });
        // Drops any answer that was not asked for, so that the last start is undisturbed and shows
        // whether the refusals cost the player the session.
        network.answers.Clear();
        Assert.That(Start(), Is.Zero, "the session has been kept");
        // Damaged results leave these errors in the log, and they are expected. They are removed
        // only in that case; other errors stay in the list.
        Log.Errors.RemoveAll(error => words is null && error.StartsWith("A call to the server ended in a failure of ours"));
    }

    [Test]
    public void WhoComesByAnInvitationGetsItsPresentAfterTheFirstLesson()
    {
        using var own = Begin(LocalizationService.LanguageType.en);
        game.Run(() => ApiService.StartSuperFans(["fan-dodo"]));
        game.Run(() => ApiService.BookmarkSuperFans(["fan-dodo"], "bookmarked", true));
        (Device.Current.launchLink, DeepLinkService.handledDeeplink, SuperFansSceneController.handledDynamicLinkCode)
            = ("https://streetlore.example/?code=HELLO-BAY", false, false);
        // The link is set and both marks of handled links are cleared before this, so the start
        // that follows meets the invitation as a new one.
        Return();
        game.Until(() => TutorialUI.HasInstance, "the first lesson", 20);
        game.Step(1);
        // The present is awaited only once the lesson has been closed.
        TutorialUI.Instance.Hide(0);
        game.Until(() => GetRewardUI.HasInstance, "the present", 20);
    }

    [Test]
    public void ASessionThatIsOverEndsAtTheSignIn()
    {
        using var own = Begin(LocalizationService.LanguageType.en);
        Start();
        ApiService.SetAccessToken("forgotten", "forgotten");
        // Two requests go out with a token that the server doesn't know. Together they must lead
        // to the sign-in, with the player cleared and no popup left behind.
        ViewModel.Instance.GetShops(() => { }, false);
        ViewModel.Instance.GetNews(() => { }, false);
        game.Until(() => StartAppUI.HasInstance && StartAppUI.Instance.loginGroup.canvasGroup.alpha == 1, "the ways to sign in");
        Assert.That((Scenes.active, ApiService.IsLoggedIn, ViewModel.Instance.player, PopupUI.HasInstance),
            Is.EqualTo(("LoginScene", false, (mPlayer?)null, false)));
    }
}
