/*
 * Plays a trip to the map of a distant place and back, and checks that an answer arriving between
 * two scenes is kept until a screen can show it. Both tests begin a played road in English and
 * wait for QimSceneTransitHandler to finish loading before they act. The second puts a HeldLine
 * into the game's network path, starts a request for the shops, and lets it be answered only while
 * no UIController exists.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The map of another place: one looks around there, and comes back.</summary>
public class PreviewRoad : PlayedRoad
{
    [Test]
    public void APlaceFarAwayIsLookedAt()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            // Counts the calls to onPressBack; one tap on the way back must give exactly one.
            var left = 0;
            Common.StartPreviewMode(22.2935f, 114.1612f, withLiveLabel: true, canRotate: true, onPressBack: () => left++);
            game.Until(() => PreviewUI.HasInstance && PreviewUI.Instance.isActive && !QimSceneTransitHandler.Instance.loading, "the place");
            game.Step(1.5f);
            Look("preview-1");
            Assert.That((PreviewUI.Instance.isLive, PreviewUI.Instance.backButton.active, PreviewUI.Instance.actionButton.button.active),
                Is.EqualTo((true, true, false)));
            Assert.That(Camera.Main!.sightLine, Is.Null, "what one looks at stands, and sinks for nobody");
            var angle = GoogleMapEye.Instance.angle;
            // A drag of 80 to the right has to turn the view by more than 3; a smaller change
            // counts as no turn.
            game.Drag(new(150, 300), new(230, 300));
            Assert.That(GoogleMapEye.Instance.angle, Is.Not.EqualTo(angle).Within(3));
            game.Tap("backButton");
            game.Until(() => Scenes.active == "MapScene" && !QimSceneTransitHandler.Instance.loading, "the player's own map");
            Assert.That(left, Is.EqualTo(1));
        }
    }

    /// <summary>Keeps what is asked from now on waiting.</summary>
    sealed class HeldLine : DelegatingHandler
    {
        readonly TaskCompletionSource _end = new();

        /// <summary>
        /// The handler in use is passed to the base before this one replaces it, so it becomes the
        /// InnerHandler that LetGo puts back.
        /// </summary>
        public HeldLine() : base(WebService.network) => WebService.network = this;

        /// <summary>What is asked later has its answer as usual.</summary>
        public void LetGo() => WebService.network = InnerHandler!;
        public void Answer() => _end.SetResult();
        int _open;
        /// <summary>All that it has kept waiting has its answer.</summary>
        public bool isIdle => Volatile.Read(ref _open) == 0;

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            Interlocked.Increment(ref _open);
            // Holds the request before it is sent at all. The test blocks its own thread while it
            // waits, so the rest must not need that thread; ConfigureAwait(false) sees to it.
            await _end.Task.ConfigureAwait(false);
            try { return await base.SendAsync(request, cancel).ConfigureAwait(false); }
            finally { Interlocked.Decrement(ref _open); }
        }
    }

    /// <summary>On the way there is no screen that could show it.</summary>
    [Test]
    public void WhatIsAnsweredOnTheWayIsShownOnArrival()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("CenterScene");
            game.Until(() => !QimSceneTransitHandler.Instance.loading, "the square");
            game.Step(1);
            // LetGo comes straight after the request for the shops, so that request stays held
            // while those made for the journey go through.
            var line = new HeldLine();
            Cover.Over(next => ViewModel.Instance.GetShops(next, returnIfNotNull: false), () => ShopUI.Instance.Show(0));
            line.LetGo();
            Common.StartPreviewMode(22.2935f, 114.1612f, withLiveLabel: true, canRotate: true, onPressBack: null);
            game.Until(() => !UIController.HasInstance, "the way");
            line.Answer();
            // Blocks instead of stepping, since frames would carry the journey on and the answer
            // might miss the gap between the scenes.
            SpinWait.SpinUntil(() => line.isIdle, TimeSpan.FromSeconds(30));         // no frame goes by meanwhile
            game.Step(0.1f);
            Assert.That((line.isIdle, UIController.HasInstance), Is.EqualTo((true, false)), "it has come on the way");
            game.Until(() => ShopUI.HasInstance && ShopUI.Instance.isActive, "the shops");
        }
    }
}
