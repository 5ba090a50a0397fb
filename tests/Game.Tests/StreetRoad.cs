/*
 * Drives the whole way between map and street in a running game: finding adventures, going down,
 * playing, and coming back with the rewards. Most tests go through Begin, then OpenMap or GoDown,
 * act by taps or direct calls, and wait with game.Until for the state they check. Find asks for
 * adventures, PlayOf turns one into a pressed pin, Listen and Touch deal with speech and fingers.
 * The game's singletons are the shared state: HasInstance is tested before Instance where a screen
 * may not exist yet, and amounts are noted before leaving so that they can be compared on the map.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>A look around, down into the street, a game there, and back onto the map.</summary>
public partial class StreetRoad : PlayedRoad
{
    /// <summary>
    /// Goes the whole way by the real buttons as far as the pins, because the helpers of the other
    /// tests skip the explore menu.
    /// </summary>
    [Test]
    public void AGameInTheStreetIsWon()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            // Loading comes in two stages: first the controller and the scene, then the finished
            // city with its menu. The second wait uses the map that the first one made sure of.
            game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited
                && !QimSceneTransitHandler.Instance.loading, "the map");
            game.Until(() => VectorMapController.Instance.map.isComplete && HomeUI.Instance.exploreButton.active, "the city");
            game.Step(2);
            ReadTip();
            TutorialUI.Here?.OnPressSkip();
            game.Step(0.5f);
            game.Tap(HomeUI.Instance.exploreButton);
            game.Step(0.6f);
            // Pressed by its name, after 0.6 s in which the menu opened by the explore button can
            // unfold.
            game.Tap("button");
            game.Until(() => AdventureHereUI.HasInstance && AdventureHereUI.Instance.GetAllPins().Exists(pin => pin.isActive),
                "an adventure");
            // The tip is compared before ReadTip puts it away.
            Assert.That(Advice(), Is.EqualTo(Tip("explore")));
            ReadTip();
            game.Step(1);
            Look("street-1-pins");

            PlayOf("fill_the_cup");
            game.Step(1.6f);
            Look("street-2-flight");
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            game.Step(0.5f);
            Look("street-3-tip");
            Assert.That(Advice(), Is.EqualTo(Tip("adventure_here")));
            game.Step(3);
            TipsUI.Instance.OnPressClose();
            game.Step(2);
            Look("street-3-game");
            // The goal must outlast the tip, and play begins when it disappears by itself.
            Assert.That(BattleObjectiveUI.Instance.isActive, "the goal can still be read after the tip");
            game.Until(() => !BattleObjectiveUI.Instance.isActive, "play");
            var playground = cAdventureHerePlayground.Instance;
            Assert.That((playground.possibleGetPoint, EntertainmentElement.currentSceneElements.Count),
                Is.GreaterThanOrEqualTo((playground.targetIdeaPoint, 1)), "it can be won");

            var toy = EntertainmentElement.currentSceneElements[0];
            var apples = Pool.GetAccessComponentList<cProp>().Where(prop => prop.isPickUp).ToArray();
            // Apples under the same parent count as one place, so it is the places that are
            // counted here and not the apples.
            Assert.That(apples.Select(apple => apple.root!.parent).Distinct().Count(), Is.EqualTo(2), "two lie in the grass");
            Aim(apples[0].root!.Get<Collider>()!.bounds.middle);
            game.Step(0.5f);
            Look("street-3-apple");
            Touch(apples[0].root!);
            // The bag has no entry for apples before the first one, hence the lookup that allows
            // for null.
            game.Until(() => cItemInventory.Mine!.itemDict.GetValueOrDefault("apple")?.amount == 1, "the apple in the bag");
            // Put there so that the last check, that no minion is left on the map, has something
            // to be cleared away.
            MinionFactory.CreateMinion("paper_tiger", toy.owner.worldPosition);
            toy.GetPerfectPointAndEnd(toy.owner.worldPosition + new Vector3(0, 1.5f, 6));
            game.Step(0.7f);
            Look("street-4-points");
            var score = BattleUI.Instance.ahObjectiveGroup;
            // The two texts are joined as they stand, with a blank after the slash, as in "3/ 10".
            Assert.That(score.scoreText.text + score.targetScoreText.text,
                Is.EqualTo($"{playground.currentIdeaPoint}/ {playground.targetIdeaPoint}"), "how far one is, and what one needs");
            // The first element is fetched anew each time, because the one before has been ended
            // by its points.
            while (playground.currentIdeaPoint < playground.targetIdeaPoint)
            {
                toy = EntertainmentElement.currentSceneElements[0];
                toy.GetPerfectPointAndEnd(toy.owner.worldPosition);
            }
            game.Step(4.5f);
            Look("street-5-box");
            game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the end of the game");
            Look("street-6-finished");
            // Adds up the whole inventory, whatever the items are. It has to be read before the
            // end is pressed, since that is what starts the way back.
            var glimmers = ViewModel.Instance.inventory.Sum(own => own.count);
            GameFinishedUI.Instance.OnPressEndGame();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            game.Step(1);
            Look("street-7-map");
            Assert.That(ViewModel.Instance.inventory.Sum(own => own.count), Is.GreaterThan(glimmers), "the rewards have arrived");
            // Checks menu, figure, playground and minions together, so that leftovers of the
            // street show up at once.
            Assert.That((HomeUI.Instance.exploreButton.active, PlayerOnMap.Instance.figure.active, cAdventureHerePlayground.HasInstance,
                Pool.GetAccessComponentList<cMinion>().Count), Is.EqualTo((true, true, false, 0)), "the map is as it was");
        }
    }

    /// <summary>
    /// Null when no tip screen exists, which makes a comparison with an expected text fail and not
    /// throw.
    /// </summary>
    static string? Advice() => TipsUI.Here?.contentText.text;
    /// <summary>
    /// Reads the first entry of that name in the language now set, so the tests hold in any of
    /// them.
    /// </summary>
    static string? Tip(string name) => DataCollection.GetTipsByName(name)![0].description.GetValue();

    /// <summary>Looks around for one certain game, and presses its pin.</summary>
    void PlayOf(string playground)
    {
        // The pin is found by the place of its zone in the answer, so pins and zones have to be in
        // the same order. If Find gave up without such a zone, the index is -1 and the access
        // throws.
        var answer = Find(zone => zone.playgroundName == playground);
        AdventureHereUI.Instance.Show(answer);
        game.Step(1);
        AdventureHereUI.Instance.GetAllPins()[answer.zones.FindIndex(zone => zone.playgroundName == playground)].OnPress();
    }

    /// <summary>Who goes down before the answer has come meets it on the way back.</summary>
    [Test]
    public void WhatIsFoundTooLateWaitsForThePlayer()
    {
        // A pin counts when both it and its owner are active.
        static int Pins() => AdventureHereUI.Instance.GetAllPins().Count(pin => pin is { isActive: true, owner.isActive: true });

        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // A long life keeps the finds from expiring during the stay in the street.
            ViewModel.Instance.adventureHereDisappearTime = 100_000;          // the server is in a hurry here
            AdventureHereUI.Instance.Show(Find(_ => true));
            game.Step(1);
            ReadTip();
            // Asks once more just before a pin of the earlier answer is pressed, so the new finds
            // arrive when the map has already been left.
            game.Tap(HomeUI.Instance.exploreButton);
            game.Step(0.6f);
            game.Tap("button");
            AdventureHereUI.Instance.GetAllPins().First(pin => pin.isActive).OnPress();
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            // Nothing may appear over the street; the same count has to be above zero once the map
            // is back.
            Assert.That(Pins(), Is.Zero);
            ReadTip();
            MainSceneCore.Handle!.RequestEndAdventureHere();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            Assert.That(Pins(), Is.GreaterThan(0));
        }
    }

    [Test]
    public void WhatIsFoundAfterThePlayerHasLeftWaitsOnTheNextMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            ViewModel.Instance.adventureHereDisappearTime = 100_000;          // the server is in a hurry here
            mAdventureHere? answer = null;
            // Asked through the view model and not through Find, because the finds have to be kept
            // there for a map that does not exist yet.
            ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(), found => answer = found);
            game.Until(() => answer is not null, "what there is to find");
            // The map is left as soon as the answer is there.
            QimSceneTransitHandler.Instance.LoadIntoScene("EmptyScene");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "another place");
            OpenMap();
            // No new search is made after the map opens, so pins can only come from the answer
            // that was kept.
            game.Until(() => AdventureHereUI.HasInstance && AdventureHereUI.Instance.GetAllPins().Exists(pin => pin.isActive), "the finds", 10);
        }
    }

    /// <summary>Looks around until there is such a one.</summary>
    mAdventureHere Find(Predicate<mAdventureHereZone> wanted)
    {
        mAdventureHere? answer = null;
        // Asks up to five times and stops at the first answer with a wanted zone. After the fifth
        // the last answer is returned even if nothing in it fits, so callers that need the zone
        // fail when they look for it.
        for (var left = 5; left > 0 && answer?.zones.Exists(wanted) != true; left--)
            game.Run(async () => answer = await ApiService.GetAdventureHereData(22.288f, 114.163f,
                AdventureHereController.Instance.GetPoints()));
        return answer!;
    }

    [Test]
    public void WhoWaitsDownThereIsShownOnTheWay()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // The same condition is used twice: once to get an answer that has such a zone, once
            // to take the zone out of it.
            var zone = Find(zone => zone.IsMonster).zones.Find(zone => zone.IsMonster)!;
            // Requested directly, without showing pins, since the way down is what matters here.
            MainSceneCore.Handle!.RequestSwitchToStreetMode(zone);
            game.Until(() => AdventureHereStartUI.HasInstance && AdventureHereStartUI.Instance.isActive, "the first face");
            game.Until(() => !GoogleMapEye.IsAdventureHereCutScenePlaying, "the way through the gate");
            game.Step(0.2f);
            // Checked while the start screen is still up: at least one face beside the template
            // has to show its content.
            Assert.That(AdventureHereStartUI.Instance._iconTemplate.owner.parent!.children
                .Any(face => face.Get<AdventureHereContent>() is { content.isActive: true }), "no gate hides the street any more");
            Look("street-8-monsters");
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            game.Step(0.1f);
            // On arrival the start screen is gone, each spawn point has its monster, and nothing
            // is still loading.
            Assert.That((AdventureHereStartUI.HasInstance, Pool.GetAccessComponentList<cMonster>().Count,
                VogECS_Core.Instance.loadingCount), Is.EqualTo((false, zone.monsterSpawnPoints.Count, 0)));
            Look("street-9-fight");
        }
    }

    /// <summary>Lanterns that sing in a choir wake up one after the other, twins together.</summary>
    [TestCase("dozing_lamp", new[] { 1, 2 }, "item-glimmer", 5)]
    [TestCase("band_practice", new[] { 4, 4 }, "item-tram_token", 3)]
    public void LampsInTheStreetWakeUp(string playground, int[] rounds, string gift, int count)
    {
        // The rounds give the number of lamps that wake in each: { 1, 2 } means one lamp, then
        // two, and { 4, 4 } means two rounds of four. The gift is counted on the map afterwards.
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            var answer = Find(zone => zone.playgroundName == playground);
            AdventureHereUI.Instance.Show(answer);
            game.Step(2);
            ReadTip();
            Look($"street-{playground}-0");
            var pin = AdventureHereUI.Instance.GetAllPins()[answer.zones.FindIndex(zone => zone.playgroundName == playground)];
            // The pin on the map must already carry the picture of the reward and one object.
            Assert.That((pin.rewardImage!.texture is not null, pin.objectPresentLayer.children.Count), Is.EqualTo((true, 1)),
                "it stands there already");
            pin.OnPress();
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            ReadTip();
            Listen("the one who knows the lamps");
            game.Step(2);
            Look($"street-{playground}-1");
            var parts = Pool.GetAccessComponentList<cPropPart>();
            // Just one lamp may be asleep at first; the others wait for their turn.
            Assert.That(parts.Count(part => part.CurrentPartStatus.key == "asleep"), Is.EqualTo(1));
            var early = parts.Find(part => part.CurrentPartStatus.key == "waits")!;
            // A throw may miss, so there are six tries, and they stop once the lamp's status
            // changes.
            for (var i = 0; i < 6 && early.CurrentPartStatus.key == "waits"; i++) ThrowAt(PlaceOf(early));
            Look($"street-{playground}-early");
            Assert.That(early.CurrentPartStatus.key, Is.EqualTo("refuses"), "it is not its turn");
            // The refusal has to wear off, else the lamp could not take its turn later.
            game.Until(() => early.CurrentPartStatus.key == "waits", "it to go on dozing");
            foreach (var (round, lamps) in rounds.Index())
            {
                for (var awake = 0; awake < lamps; awake++)
                {
                    game.Until(() => NextSleeper() is not null, "the next turn");
                    var lamp = NextSleeper()!;
                    // Tries the same lamp until somebody else, or nobody, is next. The limit of
                    // twelve keeps a lamp that does not react from holding the test forever.
                    for (var i = 0; i < 12 && NextSleeper() == lamp; i++)
                        if (lamps == 4) TurnAndTouch(lamp.Present.partCollider!.owner);    // singers also wake up when they are tapped
                        else ThrowAt(PlaceOf(lamp));
                    // Pictures 0 and 1 are taken by the arrival, so the first round is numbered 2.
                    Look($"street-{playground}-{round + 2}-{awake}");
                }
                Listen("what comes of it");
            }
            game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the lamp to wake up");
            Look($"street-{playground}-3");
            // Noted before the end is pressed, so that exactly the promised number has to be added
            // on the way back.
            var before = ViewModel.Instance.GetPlayerItemCount(gift);
            GameFinishedUI.Instance.OnPressEndGame();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            Assert.That(ViewModel.Instance.GetPlayerItemCount(gift), Is.EqualTo(before + count));
        }
    }

    /// <summary>A lamp has only blinked, somebody was bumped into, or one of the hungry is calm.</summary>
    [TestCase("dozing_lamp", "item-glimmer")]
    [TestCase("talk_last_wonton", "item-glimmer")]
    [TestCase("hungry_below", "item-apple")]
    public void AHitAloneWinsNothing(string playground, string gift)
    {
        // The counterpart to the tests of winning: something is hit, the street is left early, and
        // the gift must stay away.
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown(playground);
            // Six presses, 0.6 s apart, clear away what somebody says on arrival; without a dialog
            // they only let time pass.
            for (var i = 0; i < 6; i++)
            {
                NpcDialogUI.Here?.OnPress();
                game.Step(0.6f);
            }
            // Where there are monsters the first one is calmed by setting its health to zero.
            // Otherwise the first prop is hit by a throw.
            if (Pool.GetAccessComponentList<cMonster>() is [var slime, ..]) slime.unit.hurtAble.hp = 0;
            else ThrowAt(PlaceOf(Pool.GetAccessComponentList<cPropPart>()[0]));
            game.Step(2);
            var hits = PlayerActionRecord.Actions.Select(action => action.type);
            // Makes sure that the hit was noted as one of the two actions, since a mere miss would
            // also leave the gift unchanged.
            Assert.That(hits, Has.Some.EqualTo(PlayerAction.ActionType.ItemReactToPropPart).Or.Some.EqualTo(PlayerAction.ActionType.MonsterDie));
            var before = ViewModel.Instance.GetPlayerItemCount(gift);
            MainSceneCore.Handle!.RequestEndAdventureHere();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            Assert.That(ViewModel.Instance.GetPlayerItemCount(gift), Is.EqualTo(before));
        }
    }

    [Test]
    public void AGongBesideTheGameIsWorthAPoint()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("fill_the_cup");
            game.Step(1);
            // Single also checks that exactly one such prop stands beside the game.
            var (gong, street) = (Pool.GetAccessComponentList<cPropPart>().Single(), cAdventureHerePlayground.Instance);
            TakeInHand("bean_bag");
            Turn(PlaceOf(gong));
            Look("street-gong-0");
            // Stops at the first throw that changes the gong, so it is not struck again after it
            // rings.
            for (var i = 0; i < 6 && gong.CurrentPartStatus.key == "hangs"; i++) ThrowAt(PlaceOf(gong));
            Look("street-gong-1");
            game.Step(1);
            // One stroke brings one point, even though the gong is not part of the game's own
            // goal.
            Assert.That((gong.CurrentPartStatus.key, street.currentIdeaPoint), Is.EqualTo(("rings", 1)));
        }
    }

    [Test]
    public void WhatWasSaidInTheLastMomentIsNotHeardInTheNextStreet()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("dozing_lamp");
            // Kept before leaving, because the second visit has to go to the very same street.
            var street = MainSceneCore.hereData!;
            // Sent right before the way back, so that nobody in this street has time to deal with
            // it.
            flagBroadCastMessage.Send("the lamp", "CompleteOneProp");
            MainSceneCore.Handle!.RequestEndAdventureHere();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            MainSceneCore.Handle!.RequestSwitchToStreetMode(street);
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            game.Step(1);
            // If the message were still around, the new street would count it and show the end
            // screen.
            Assert.That(GameFinishedUI.HasInstance, Is.False, "nobody has done anything yet");
        }
    }

    [Test]
    public void TheWayBackToTheMapTakesThreeSecondsOnASlowComputerToo()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // The lens is read on the untouched map, as the measure for the last check.
            var (eye, lens) = (GoogleMapEye.Instance, Camera.Main!.fov);
            // Two different streets are visited, so the answer needs at least two zones.
            var streets = Find(_ => true).zones;
            // Returns as soon as the way back is requested, without waiting for it, so that the
            // caller can measure how long it takes.
            void DownAndBack(mAdventureHereZone street)
            {
                MainSceneCore.Handle!.RequestSwitchToStreetMode(street);
                game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
                ReadTip();
                // In the street the camera hangs under the street's own mount and the eye is
                // locked; both must be undone later.
                Assert.That((eye.viewCamera.parent, eye.isLocked), Is.EqualTo((eye.adventureHereCameraSim, true)));
                MainSceneCore.Handle!.RequestEndAdventureHere();
            }
            DownAndBack(streets[0]);
            var left = game.host.time;
            game.Until(() => game.IsReachable(HomeUI.Instance.exploreButton), "the map");
            // Measured in game time from the request to the moment the explore button can be
            // reached, with 0.1 s to spare.
            Assert.That((game.host.time - left, eye.isLocked), Is.EqualTo((3f, false)).Within(0.1f));
            DownAndBack(streets[1]);
            // Counts 0.3 s for each coarse frame. The check passes at 3.3 and fails at 3.6, so
            // twelve frames are the most that the way back may take.
            for (var passed = 0f; !game.IsReachable(HomeUI.Instance.exploreButton); passed += 0.3f)
            {
                Assert.That(passed, Is.LessThan(3.4f));
                // Steps the host itself to choose the length of the frame. The loop after it waits
                // in real time for answers that are due, so a slow reply does not use up game
                // time.
                game.host.Step(0.1f, 0.3f);
                while (Headless.isAnswerDue()) Thread.Sleep(1);
            }
            game.Step(1);
            // The camera must sit exactly on the map's mount again, without a remaining offset,
            // turn or changed lens.
            Assert.That((eye.viewCamera.parent, eye.viewCamera.position, eye.viewCamera.angles, Camera.Main!.fov),
                Is.EqualTo((eye.mapModeCameraSim, Vector3.Zero, Vector3.Zero, lens)));
        }
    }

    [Test]
    public void WhoLooksAroundByKeysInTheStreetIsStillThereAfterwards()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            bool IsQuiet(mAdventureHereZone street) => street.playgroundName == "fill_the_cup";      // in others somebody has a word first
            // The street is requested directly, and the same condition picks the answer and then
            // the zone in it.
            MainSceneCore.Handle!.RequestSwitchToStreetMode(Find(IsQuiet).zones.Find(IsQuiet)!);
            game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
            for (var i = 0; i < 4; i++) ReadTip();          // one may follow the other
            var (locator, look) = (Device.Current.locator, AdventurePlayerCameraController.Instance);
            // Both are noted before the key goes down: the view has to change and the place must
            // not.
            var (place, direction) = ((locator.latitude, locator.longitude), look.targetRotation);
            Device.Current.keyboard.Hold(Key.Left, true);
            game.Step(1);
            // Let go before the checks, so that the view does not turn any further.
            Device.Current.keyboard.Hold(Key.Left, false);
            Assert.That(look.targetRotation, Is.Not.EqualTo(direction));
            Assert.That((locator.latitude, locator.longitude), Is.EqualTo(place));
        }
    }

    /// <summary>The first report of an adventure gets lost on it, as soon as the test says so.</summary>
    sealed class LostReport : DelegatingHandler
    {
        /// <summary>
        /// Field initializers run before the constructor's body, so this still gets the handler
        /// that was in use before the exchange.
        /// </summary>
        readonly HttpMessageHandler _before = WebService.network;
        /// <summary>
        /// Can be completed before the report arrives, which makes it fail at once, or later, which
        /// leaves it unanswered until then.
        /// </summary>
        readonly TaskCompletionSource _loss = new();
        bool _isLost;

        /// <summary>
        /// The former handler becomes the inner one, so that other requests still reach it.
        /// </summary>
        public LostReport() => (InnerHandler, WebService.network) = (_before, this);
        public void Lose() => _loss.TrySetResult();

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            // Other requests, and reports after the first, go through unchanged, so a second try
            // can succeed.
            if (_isLost || !request.RequestUri!.AbsolutePath.EndsWith("/endGame")) return await base.SendAsync(request, cancel);
            // Set before the wait, so that a repeated report is let through even while the first
            // is still held back.
            _isLost = true;
            await _loss.Task;
            return await MadeUpServer.Fail(Failure.Unreachable, cancel);
        }

        /// <summary>
        /// Puts the former handler back and leaves it undisposed, since the network goes on using
        /// it.
        /// </summary>
        protected override void Dispose(bool disposing) => WebService.network = _before;
    }

    /// <summary>Whatever becomes of the report, the player sees what the map waits for, and can go on.</summary>
    [TestCase("refused", "closeButton")]
    [TestCase("lost on the way", "buttons")]
    [TestCase("not answered for long", "buttons")]
    public void TheMapComesBackAlsoWhenTheReportIs(string fate, string way)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("fill_the_cup");
            var zone = MainSceneCore.hereData!;
            // Reports the end of this game ahead of time, so that the report sent on leaving is
            // the second for the same zone and is refused.
            if (fate == "refused")
                game.Run(() => ApiService.EndGame(new() { actions = [], sCk = new() }, zone.key, zone.adventureTypeID, zone.stringData, 0, null, null, null));
            // A refusal needs no handler; using accepts null and then disposes nothing. Otherwise
            // the handler stays in place to the end of the test, which includes the second try.
            using var line = fate == "refused" ? null : new LostReport();
            if (fate == "lost on the way") line!.Lose();
            Hud.Root!.EndGame();
            game.Step(4);
            // After four seconds without an answer the loading screen must be up. Only then is the
            // report given up, which leads to the same question as a lost one.
            if (fate == "not answered for long")
            {
                Look("street-report-silence");
                Assert.That(LoadingUI.Here is { isActive: true }, "a map without its menu would look frozen");
                line!.Lose();
            }
            // The name of the button tells the two questions apart: a refusal can be closed, a
            // lost report offers a choice.
            game.Until(() => Buttons().Exists(button => button.name == way), "a question", 10);
            game.Step(0.5f);
            Look($"street-report-{fate}");
            game.Tap(way);
            game.Until(() => game.IsReachable(HomeUI.Instance.exploreButton), "the map", 10);
        }
    }

    /// <summary>Where the menu is about to appear, there may be a house behind it.</summary>
    [Test]
    public void WhoPressesBeforeTheMapIsThereOpensNothing()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("fill_the_cup");
            Hud.Root!.EndGame();
            var pressed = 0;
            // Goes on pressing until the menu opens, sixty rounds at most. A round without a house
            // in sight just lets 0.05 s pass.
            for (var left = 60; left > 0 && !HomeUI.Instance.isOpen; left--)
            {
                if (HouseInSight() is { } house)
                {
                    pressed++;
                    game.Press(house);
                    game.Step(0.1f);
                    game.Lift();
                }
                else game.Step(0.05f);
            }
            game.Step(2);
            Look("street-early-press");
            // More than three presses must have landed on houses, else nothing was tried. The
            // explore button is reachable only if none of them opened something over it.
            Assert.That((pressed > 3, game.IsReachable(HomeUI.Instance.exploreButton)), Is.EqualTo((true, true)));
        }
    }

    /// <summary>A place of the window where a house that can be entered is seen, and nothing lies over it.</summary>
    static Vector2? HouseInSight()
    {
        var size = Device.Current.size;
        // Tries 25 by 25 places from 0.02 to 0.98 of the window, row by row, and returns the first
        // that fits. It is called again for each press, because the view moves in the meantime.
        for (var y = 0.02f; y < 1; y += 0.04f)
            for (var x = 0.02f; x < 1; x += 0.04f)
                if (new Vector2(x, y) * size is var place && !TouchManager.IsHitUi(place)
                    && TouchManager.Above<TappedBuilding>(TouchManager.Instance.Raycast(place)?.owner) is not null)
                    return place;
        return null;
    }

    /// <summary>
    /// The actions are stored and not run; WhoLeavesOnTheWayDownSeesTheNextMap calls the one named
    /// by its case. A new entry becomes a new case.
    /// </summary>
    static readonly Dictionary<string, Action> WaysElsewhere = new()
    {
        ["no line, and given up"] = Common.RestartGame,
        ["another part of the town"] = () => Common.StartPreviewMode(22.2935f, 114.1612f, true, true, () => { }),
        ["another language"] = Common.SayAnew,
        ["the stars"] = () => QimSceneTransitHandler.Instance.LoadIntoScene(SceneNames.Fans),
    };

    static IEnumerable<string> NamesOfWays => WaysElsewhere.Keys;

    /// <summary>Also where the next place takes longer to load than the flight: the eye must go with the old map, else the next one has none.</summary>
    [TestCaseSource(nameof(NamesOfWays))]
    public void WhoLeavesOnTheWayDownSeesTheNextMap(string way)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            PlayOf("star_catch");
            game.Step(1);
            // Holds back addresses that contain "Scene", so that the next place cannot finish
            // loading while the flight goes on for five seconds.
            Assets.Gate = address => !address.Contains("Scene");
            WaysElsewhere[way]();
            game.Step(5);
            // The gate is static, so it has to be opened again for the other place, and for later
            // tests.
            Assets.Gate = null;
            game.Until(() => !QimSceneTransitHandler.Instance.loading, "the other place");
            // Some ways lead to a place without a map, and from there one is opened to see whether
            // its eye works.
            if (!MapSceneController.HasInstance) OpenMap();
            game.Step(1);
            Assert.That(GoogleMapEye.Instance.viewCamera.IsAlive());
        }
    }

    [Test]
    public void NeighboursHavePapersInTheNewLanguage()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // Reads the list anew at each call, so the wait below sees when it has been replaced.
            static string? Name() => ViewModel.Instance.citizens![0].citizen.nftID;
            var english = Name();
            // The language is set before the restart, so that what is loaded afterwards comes in
            // the new one.
            LocalizationService.SetLanguage(LocalizationService.LanguageType.zh);
            Common.SayAnew();
            game.Until(() => Name() != english, "their new papers");
            game.Until(() => !QimSceneTransitHandler.Instance.loading, "the map");
            // Errors that were merely logged on the way count too, even if the map looks right.
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }

    [Test]
    public void WhatHasBeenPlayedLeavesNoPinBehind()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // The zone at index 1 is used below, so the answer needs at least two.
            var answer = Find(zone => zone.IsBonus);
            AdventureHereUI.Instance.Show(answer);
            game.Step(1);
            (ViewModel.Instance.playedZoneKeys ??= []).Add(answer.zones[1].key!);
            // Shown again after it was marked as played, as if the search had found it once more.
            AdventureHereUI.Instance.Show(new mAdventureHere { zones = [answer.zones[1]] });
            game.Step(1);
            MainSceneCore.ReturnToMapMode();                // as after another street
            game.Step(1);
            Assert.That(AdventureHereUI.Instance.GetAllPins().Count(pin => pin is { isActive: true, owner.isActive: true }), Is.Zero);
        }
    }

    /// <summary>
    /// Leaves the game on a finished map with its first tip read. It also works from another scene,
    /// since the map is always loaded anew.
    /// </summary>
    void OpenMap()
    {
        QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
        game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.map.isComplete
            && HomeUI.Instance.exploreButton.active && !QimSceneTransitHandler.Instance.loading, "the city");
        ReadTip();
    }

    /// <summary>
    /// The common start for tests in a street: ends when the player stands there and up to four
    /// tips are read.
    /// </summary>
    void GoDown(string playground)
    {
        OpenMap();
        PlayOf(playground);
        game.Until(() => MainSceneCore.Handle!.isInStreet, "the street");
        for (var i = 0; i < 4; i++) ReadTip();              // one may follow the other
    }

    /// <summary>
    /// Waits for somebody to speak, gives the text 2.5 s before the picture, then presses on until
    /// the dialog closes, however many pages it has. It fails if nobody speaks.
    /// </summary>
    void Listen(string who)
    {
        game.Until(() => NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive, who);
        game.Step(2.5f);
        Look("street-speech-" + who);
        for (; NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive; game.Step(0.6f)) NpcDialogUI.Instance.OnPress();
    }

    /// <summary>What stands in the street is there, fits the screen, and goes with the player.</summary>
    [TestCase("five_stones")]
    [TestCase("morning_stretch")]
    [TestCase("boiler_watch")]
    [TestCase("tickle_spots")]
    [TestCase("pass_the_bun")]
    [TestCase("koala_dreams")]
    [TestCase("warm_up")]
    [TestCase("keep_warm")]
    [TestCase("parcel_rain")]
    [TestCase("bouncing_pudding")]
    public void AGameStandsInTheStreet(string playground)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown(playground);
            Look("street-" + playground);
            // Shifting 1 by the layer's number makes a mask for that single layer, so the search
            // within 13 of the zone finds structures and not toys or the player.
            var solids = Physics.OverlapSphere(MainSceneCore.hereData!.zonePosition, 13, 1 << (int)Layer.GoogleMapStructure)
                .Select(solid => solid.owner.path);
            Assert.That(solids.Where(path => path.Contains("/map/")), Is.Empty, "no house stands where one plays");
            // A bonus game is measured by its points; other zones have at least to contain props.
            if (!MainSceneCore.hereData!.IsBonus) Assert.That(Pool.GetAccessComponentList<cProp>(), Is.Not.Empty);
            else Assert.That(Playground.possibleGetPoint, Is.AtLeast(Playground.targetIdeaPoint), "one can have as much as one needs");
            MainSceneCore.Handle!.RequestEndAdventureHere();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            // Nothing that belonged to the street may stay in the pool after the return.
            Assert.That((cAdventureHerePlayground.HasInstance, Pool.GetAccessComponentList<cProp>().Count,
                Pool.GetAccessComponentList<cWayPoint>().Count), Is.EqualTo((false, 0, 0)));
        }
    }

    [TestCase("koala_dreams", "sleepy_plans", "egg_tart")]
    [TestCase("talk_pier_rehearsal", "pier_rehearsal", "gift_box")]
    [TestCase("talk_last_wonton", "last_wonton", "wonton_noodles")]
    [TestCase("talk_way_to_finish", "way_to_finish", "gift_box")]
    public void SomebodyInTheStreetTellsAStoryAndThanksTheListener(string playground, string teller, string gift)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown(playground);
            game.Step(1);
            // Turns towards the teller first, so that the press in the middle of the window lands
            // there.
            Aim(PlaceOf(Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == teller)));
            Look(teller + "-street");
            game.Press(Device.Current.size / 2);
            game.Step(0.05f);
            game.Lift();
            game.Until(() => ChatLoadManager.HasInstance && ChatLoadManager.Instance.UI.canvas.active, "the story");
            game.Step(2);
            Look(teller + "-story");
            Assert.That(ChatTool.instance.cam.worldPosition.Y, Is.LessThan(-300), "below the town, where no tree stands before them");
            game.Tap(ChatLoadManager.Instance.UI.skipButton.owner);
            // The story pauses the game, so both the battle screen and the end of the pause are
            // awaited.
            game.Until(() => BattleUI.Instance.isActive && !VogECS_Core.Instance.isPause, "the street again");
            game.Step(3);
            Look(teller + "-told");
            // The part is looked up again after the story; its bubble must not invite to a second
            // one.
            Assert.That(Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == teller).StatusUI!.showing, Is.False, "no bubble asks again");
            // Counted before leaving, because the thanks are to arrive with the return: one more,
            // not two.
            var before = ViewModel.Instance.GetPlayerItemCount("item-" + gift);
            MainSceneCore.Handle!.RequestEndAdventureHere();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            Assert.That(ViewModel.Instance.GetPlayerItemCount("item-" + gift), Is.EqualTo(before + 1));
        }
    }

    [Test]
    public void ACurtainOpensForTheWinner()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("star_catch");
            Look("street-curtain-1");
            var playground = cAdventureHerePlayground.Instance;
            // Pays the full goal at once, since the play for the winner is what is tested and not
            // the way to the points.
            cAdventureHerePlayground.Pay(playground.entertainmentGroup.worldPosition + new Vector3(0, 2, 5), playground.targetIdeaPoint);
            // Waits until the play has come to the point where it could be skipped, so the
            // pictures show it running.
            game.Until(() => ((AdventureHereFinalBoxTimeLineController)AdventureHereFinalBoxController.Instance).checkSkip, "the play");
            game.Step(2.5f);
            Look("street-curtain-2");
            game.Step(2.5f);
            Look("street-curtain-3");
            game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the end of the play");
            game.Step(1.5f);
            Look("street-curtain-4");
            // Fingers must work again after the play.
            Assert.That((playground.ended, TouchManager.Instance.enabled), Is.EqualTo((true, true)));
        }
    }

    /// <summary>Whatever crosses the end of a game, the map is there again and answers.</summary>
    [TestCase("left in the middle of the show")]
    [TestCase("won and down at once")]
    [TestCase("won, and stayed a while")]
    public void TheMapComesBack(string crossing)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("fill_the_cup");
            var playground = cAdventureHerePlayground.Instance;
            cAdventureHerePlayground.Pay(playground.entertainmentGroup.worldPosition, playground.targetIdeaPoint);
            // Comes right after the payment with no step in between, so winning and falling meet
            // in the same moment.
            if (crossing.Contains("down")) Pool.AddEntity("blow").AddComponent<flagPlayerGetHurt>().damage = 9999;
            game.Step(1.5f);
            Look($"street-end-{crossing}-1");
            if (crossing.Contains("stayed"))
            {
                game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the end of the game");
                game.Step(0.5f);
                // The first button of the end screen keeps the player in the street, as the next
                // wait shows.
                game.Tap(Buttons()[0]);
                game.Until(() => !VogECS_Core.Instance.isPause && !GameFinishedUI.HasInstance, "the street again");
                // The same blow, but long after the win: here it must not bring the player down.
                Pool.AddEntity("blow").AddComponent<flagPlayerGetHurt>().damage = 9999;
                game.Step(0.5f);
                Assert.That(cPlayer.Instance.isDown, Is.False, "what is won is won");
            }
            // Who is down has a single button to leave by, and Single fails if the end screen
            // offers its own as well. The others leave by the menu.
            if (crossing.Contains("down")) game.Tap(Buttons().Single());
            else Hud.Root!.EndGame();
            game.Until(() => !MainSceneCore.IsBusy && HomeUI.Instance.isActive, "the map");
            game.Step(1);
            Look($"street-end-{crossing}-2");
            // None of the screens from the end of the game may remain, and fingers have to be
            // answered.
            Assert.That((TouchManager.Instance.enabled, MovieUI.HasInstance, BattleFailUI.HasInstance, GameFinishedUI.HasInstance),
                Is.EqualTo((true, false, false, false)));
        }
    }

    /// <summary>A link would cost them the game. The end of their session does lead away, and the next place answers fingers again.</summary>
    [Test]
    public void NoLinkLeadsAwayFromTheRewards()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("fill_the_cup");
            cAdventureHerePlayground.Pay(Playground.entertainmentGroup.worldPosition, Playground.targetIdeaPoint);
            game.Step(1.5f);
            // Received during the show, while touches are switched off; a link that worked would
            // load another scene and lose the rewards.
            Device.Current.ReceiveLink("https://streetlore.example/?code=redirect,boxHomeScene");
            game.Step(1);
            Assert.That((MainSceneCore.Handle!.isInStreet, TouchManager.Instance.enabled), Is.EqualTo((true, false)));
            // Loads the scene directly, as the end of a session would, and so bypasses the rule
            // for links. Touches must come back even though the show never finished.
            QimSceneTransitHandler.Instance.LoadIntoScene("BoxHomeScene");
            game.Until(() => Scenes.active == "BoxHomeScene" && !QimSceneTransitHandler.Instance.loading, "another place");
            Assert.That(TouchManager.Instance.enabled);
        }
    }

    /// <summary>A short touch, where the thing is seen.</summary>
    void Touch(SceneObject thing)
    {
        // Projects the middle of the collider through the main camera, so the thing needs a
        // collider and has to be in view. Press and release take 0.1 s of game time together,
        // which callers with short moments have to reckon with.
        var at = Camera.Main!.OnScreen(thing.Get<Collider>()!.bounds.middle);
        game.Press(new(at.X, at.Y));
        game.Step(0.05f);
        game.Lift();
        game.Step(0.05f);
    }

    /// <summary>
    /// Waits for the end screen and checks that it stands for a win, since a loss shows it too. The
    /// screen is left open.
    /// </summary>
    void WinAndLeave(string picture)
    {
        game.Until(() => GameFinishedUI.HasInstance && GameFinishedUI.Instance.isActive, "the end of the game", 40);
        Look(picture);
        Assert.That(cAdventureHerePlayground.Instance.completed);
    }

    [Test]
    public void WhoKnowsTheAnswersWinsTheQuiz()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("corner_quiz");
            var playground = cAdventureHerePlayground.Instance;
            var quiz = playground.entertainmentGroup.FirstWithin<SimplePropComponent_QuizSystem>()!;
            game.Step(1);
            Look("street-quiz-1");
            Assert.That(Pool.GetAccessComponentList<cPropPart>(), Is.Empty, "a gong that wants something thrown, while nothing is at hand");
            var first = quiz._ahQuizAnswers[0];
            // The text must differ from the answer's key, which it would show if the translation
            // were missing.
            Assert.That(first.txt.text, Is.Not.EqualTo(first.Answer), "it is written in words");
            // The condition also acts: at each look it taps the right answer if that is fully
            // visible and unlocked, until the goal is reached.
            game.Until(() =>
            {
                var right = quiz._ahQuizAnswers.Find(answer => answer.Answer!.EndsWith("_right"))!;
                if (right.canvasGroup is { alpha: 1, interactable: true }) game.Tap(right.owner);
                return playground.completed;
            }, "three right answers", 40);
            Look("street-quiz-2");
            WinAndLeave("street-quiz-3");
        }
    }

    /// <summary>Of what stands around the player, each thing can be hit by itself.</summary>
    [TestCase("tidy_the_corner")]
    [TestCase("sleepy_television")]
    public void WhatStandsAroundIsHitOneAfterTheOther(string playground)
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown(playground);
            game.Step(1);
            Look($"street-{playground}-1");
            var own = cAdventureHerePlayground.Instance;
            var hits = 0;
            var name = playground == "tidy_the_corner" ? "crate" : "hitDetect";
            // Takes the first thing that is not an open crate. A television has no SimpleProp, so
            // the pattern lets it through.
            SceneObject Next() => game.All(name).First(thing => thing.Get<SimpleProp>() is not { CurrentStatusKey: "open" });
            // Forty throws are the limit; before holds the points of the last round, so the
            // picture is taken at the first hit that counts.
            for (var before = 0; !own.completed && hits < 40; hits++)
            {
                ThrowAt(Next().Get<Collider>()!.bounds.middle);
                if (own.currentIdeaPoint > before && before == 0) Look($"street-{playground}-2");
                before = own.currentIdeaPoint;
            }
            // More than two hits are needed, which shows that one throw does not clear several
            // things at once.
            Assert.That((own.completed, hits > 2), Is.EqualTo((true, true)), "it is won, and not with one shot");
            WinAndLeave($"street-{playground}-3");
        }
    }

    [Test]
    public void WhoStretchesAlongWins()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            GoDown("morning_stretch");
            var stretch = cAdventureHerePlayground.Instance.entertainmentGroup.FirstWithin<Pravinel_FitnessGameSystem>()!;
            Touch(stretch.StartGameButton);
            game.Until(() => stretch.PointController.points.Count > 0, "the first moment");
            // The timer of the first point is read just before the pause and must be nearly the
            // same after three seconds of it.
            var left = stretch.PointController.points[0].Timer;
            VogECS_Core.CallToPauseGameLogic();
            game.Step(3);
            VogECS_Core.ResumeFromPauseGame();
            Assert.That(stretch.PointController.points[0].Timer, Is.EqualTo(left).Within(0.1f), "nobody misses it behind a menu");
            // Looks at each step for a point that is ripe and touches it, the same rule as in
            // Stretch.
            game.Until(() =>
            {
                if (stretch.PointController.points.FirstOrDefault(point => point.tapCollider.enabled && point.Timer < 0.05f) is { } now)
                    Touch(now.tapCollider.owner);
                return cAdventureHerePlayground.Instance.completed;
            }, "all points", 40);
            Look("street-stretch-1");
            WinAndLeave("street-stretch-2");
        }
    }

    [Test]
    public void WhoNeverFindsTheFoxDoesNotWin()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            GoDown("five_stones");
            var playground = cAdventureHerePlayground.Instance;
            var set = playground.entertainmentGroup.FirstWithin<SwipeAndGuessSet>()!;
            Touch(set.startButton);
            game.Until(() =>
            {
                // Picks a wrong ball on purpose each time. The set may be taken away when the game
                // ends, so it is checked for life before its status is read.
                if (set.IsAlive() && set.status == SwipeAndGuessSet.SysStatus.WaitForPick) Touch(set.balls.First(ball => !ball.RealOne).owner);
                return playground.ended;
            }, "the end", 90);
            // The game has to end without being won, and no answer may have counted as right.
            Assert.That((playground.completed, set.correctAnswer), Is.EqualTo((false, 0)));
        }
    }

    [Test]
    public void WhoWatchesTheFoxWins()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            GoDown("five_stones");
            var set = cAdventureHerePlayground.Instance.entertainmentGroup.FirstWithin<SwipeAndGuessSet>()!;
            Touch(set.startButton);
            // The swaps have begun, and 0.4 s later the balls are caught in motion for the
            // picture.
            game.Until(() => set.status == SwipeAndGuessSet.SysStatus.Switching, "the first swap");
            game.Step(0.4f);
            Look("street-fox-1");
            for (var found = 1; found <= 2; found++)
            {
                game.Until(() => set.status == SwipeAndGuessSet.SysStatus.WaitForPick, "the question", 30);
                game.Step(0.3f);
                Look("street-fox-2");
                Touch(set.realOne.owner);
                game.Until(() => set.correctAnswer == found, "the fox");
                game.Step(0.8f);
                Look("street-fox-3");
                // The old question can stay open for a moment after the answer. Without this wait
                // the next round would take it for the new one and touch too early. After the last
                // answer no further round comes.
                if (!cAdventureHerePlayground.Instance.completed)
                    game.Until(() => set.status != SwipeAndGuessSet.SysStatus.WaitForPick, "the next round");
            }
            WinAndLeave("street-fox-4");
        }
    }
}
