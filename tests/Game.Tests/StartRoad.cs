namespace Streetlore.Tests;

/// <summary>The start of somebody who was here before, over a connection that fails now and then.</summary>
public class StartRoad : PlayedRoad
{
    /// <summary>The real network, but the first request to each of these paths is lost.</summary>
    sealed class Flaky : DelegatingHandler
    {
        readonly HttpMessageHandler _before = WebService.network;
        public readonly List<string> asked = [];
        public readonly HashSet<string> losing = [];

        public Flaky() : base(WebService.network) => WebService.network = this;

        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken stop)
        {
            var path = request.RequestUri!.AbsolutePath;
            asked.Add(path);
            return losing.Remove(path) ? throw new HttpRequestException("lost") : base.SendAsync(request, stop);
        }

        /// <summary>The network goes on without it.</summary>
        protected override void Dispose(bool disposing) => WebService.network = _before;
    }

    /// <summary>How often the player had to press "retry" until they were there.</summary>
    int Start()
    {
        ViewModel.Instance.OnLogout();
        ApiService.SetAccessToken(null, null);
        Scenes.Load("LoginScene");
        game.Until(() => Scenes.active == "LoginScene");
        for (var presses = 0; ; presses++)
        {
            game.Until(() => Scenes.active == SceneController.Home || PopupUI.HasInstance && PopupUI.Instance is { isActive: true, isHiding: false }, "the stage of the stars");
            if (Scenes.active == SceneController.Home) return presses;
            Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("no_network".Tr()));
            game.Step(0.5f);                                // all that fail together are told together
            game.Tap("buttons");
        }
    }

    [Test]
    public void WhateverIsLostOnceIsMadeUpForByOneRetry()
    {
        using var own = Begin(LocalizationService.LanguageType.en);
        using var network = new Flaky();
        Assert.That(Start(), Is.Zero);
        var needed = network.asked.Distinct().ToList();
        Assert.That(needed, Has.Count.GreaterThan(7));
        Assert.Multiple(() =>
        {
            foreach (var path in needed)
            {
                network.losing.Add(path);
                Assert.That(Start(), Is.EqualTo(1), path);
            }
        });
        network.losing.UnionWith(needed);
        Start();
        Assert.That((network.losing.Count, ViewModel.Instance.player?.name), Is.EqualTo((0, "Sunny")), "also when all of them are lost");
        Assert.That(Log.Errors.Concat(_failures), Is.Empty);
    }

    [Test]
    public void ASessionThatIsOverEndsAtTheSignIn()
    {
        using var own = Begin(LocalizationService.LanguageType.en);
        Start();
        ApiService.SetAccessToken("forgotten", "forgotten");
        ViewModel.Instance.GetShops(() => { }, false);
        ViewModel.Instance.GetNews(() => { }, false);
        game.Until(() => StartAppUI.HasInstance && StartAppUI.Instance.loginGroup.canvasGroup.alpha == 1, "the ways to sign in");
        Assert.That((Scenes.active, ApiService.IsLoggedIn, ViewModel.Instance.player, PopupUI.HasInstance), Is.EqualTo(("LoginScene", false, (mPlayer?)null, false)));
        Assert.That(Log.Errors.Concat(_failures), Is.Empty);
    }
}
