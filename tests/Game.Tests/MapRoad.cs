/*
 * Plays the map the way a person would, with taps, drags and keys, and checks what is then seen
 * and where it leads. A test opens its own game with Begin and closes it with the using block;
 * most go through OpenMap, which returns only when the city stands and no change to it is pending.
 * After that a test acts, lets time pass with Step or waits with Until, and looks at the screens
 * and controllers, which are reached through static instances. Since loading and movement take
 * frames, a check made without such a wait would see a state halfway.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Streetlore.Tests;

/// <summary>The map: where one stands, what one sees there, and the door to an adventure.</summary>
public class MapRoad : PlayedRoad
{
    /// <summary>Things find their places one after the other, but not before anybody's eyes.</summary>
    [Test]
    public void WhoeverArrivesSeesAFinishedTown()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            game.Until(() => MapSceneController.HasInstance && !QimSceneTransitHandler.Instance.loading, "the map");
            // A local function and not a variable, so that each call counts anew.
            int Things() => VectorMapController.Instance.changeTemplates.Count;
            // Counted at the very moment the loading ends; whatever appears in the three seconds
            // after it would make the two counts differ.
            var seen = Things();
            game.Step(3);
            // Positive is needed too, as an empty map would also be equal to itself.
            Assert.That(seen, Is.EqualTo(Things()).And.Positive);
        }
    }

    [Test]
    public void AStageIsEnteredFromTheMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited
                && !QimSceneTransitHandler.Instance.loading, "the map");
            game.Until(() => VectorMapController.Instance.map.isComplete, "the city");
            game.Step(2);
            ReadTip();
            var angle = GoogleMapEye.Instance.angle;
            // A stroke of 50 to the right has to turn the map by more than 5. The message is a
            // function, so the search for what caught the finger is made only on failure.
            game.Drag(new(187, 300), new(237, 300));
            Assert.That(GoogleMapEye.Instance.angle, Is.GreaterThan(angle + 5),
                () => "a finger turns the map, unless it meets " + Canvas.Main!.HitAt(new(187, 300))?.path);
            Look("1-map");
            NewMenuUI.Instance.Show(0.3f);
            game.Step(1);
            Look("2-menu");
            // The lower edge of the lowest tile must lie above the upper edge of the button, or
            // the two would overlap.
            Assert.That(game.All("MenuTile").Min(tile => tile.rect!.OnScreen(0, 0).Y),
                Is.GreaterThan(NewMenuUI.Instance.instagramButton.rect!.OnScreen(0, 1).Y), "the menu has room for all its tiles");
            // Holds the key for 0.2 seconds and tells whether the position has changed. The key is
            // let go before the answer, so nobody walks on during the steps that follow.
            bool Walks()
            {
                var (locator, keys) = (Device.Current.locator, Device.Current.keyboard);
                var before = (locator.latitude, locator.longitude);
                keys.Hold(Key.Up, true);
                game.Step(0.2f);
                keys.Hold(Key.Up, false);
                return (locator.latitude, locator.longitude) != before;
            }
            Assert.That(Walks(), Is.False, "behind the menu nobody would see it");
            NewMenuUI.Instance.OnPressBack();
            game.Step(1);
            Assert.That(Walks());
            HomeUI.Instance.OnPressExplore();
            game.Step(1);
            Look("3-explore");
            Assert.That(ExplorePopupUI.Instance.buttonText.text, Is.Not.Empty);
            // Hidden in no time, as the next presses need the map uncovered.
            ExplorePopupUI.Instance.Hide(0);

            // Only the first feature of each group is looked at here. First throws if no stage is
            // on the map, which ends the test at this place.
            var door = VectorMapController.Instance.features.Values.Select(group => group.features[0].owner.Get<StageBuilding>())
                .First(stage => stage is not null)!;
            // The length of the position is the distance from the origin, which is where the
            // figure stands.
            Assert.That(door.owner.worldPosition.Length(), Is.LessThan(200), "the first stage is told around the corner");
            // The half second lets the page settle before its picture is taken and its button is
            // tapped.
            void GoInside()
            {
                game.Until(() => Buttons().Exists(button => button.name == "actionButton"), "the page about the house");
                game.Step(0.5f);
                Look("4-house");
                game.Tap("actionButton");
            }
            // Presses the pin directly, goes in and waits for the screen that this kind of house
            // should open. The type parameter picks the screen, as each BaseUI<T> has its own
            // static Instance.
            T Press<T>(TappedBuilding house) where T : BaseUI<T>
            {
                BuildingPinUI.Instance.AddPin(house.data!, house).OnPress();
                GoInside();
                game.Until(() => BaseUI<T>.HasInstance && BaseUI<T>.Instance.isActive, $"what {house.data!.id} opens");
                return BaseUI<T>.Instance;
            }
            var shops = VectorMapController.Instance.features.Values.SelectMany(group => group.features[0].owner.GetAllComponents<RetailBuilding>());
            // The filter passes over houses that are a GameBuilding, which the search for
            // RetailBuilding finds as well.
            Press<RetailDetailPopupUI>(shops.First(shop => shop is not GameBuilding)).Hide(0);
            var name = BuildingPinUI.Instance.AddPin(door.data!, door).nameText.owner;
            game.Step(1);
            angle = GoogleMapEye.Instance.angle;
            // The stroke starts on the middle of the name itself. The name must let a drag through
            // to the map and still take the tap that follows.
            var at = name.rect!.OnScreen(0.5f, 0.5f);
            game.Drag(at, at + new Vector2(50, 0));
            Assert.That(GoogleMapEye.Instance.angle, Is.GreaterThan(angle + 5), "a name does not hold the map");
            game.Step(1);
            game.Tap(name);
            GoInside();
            game.Until(() => QrStageMenuUI.HasInstance && QrStageMenuUI.Instance.isActive, "what lies behind the door");
            game.Step(1);
            Look("4-stage");
            game.Tap("moreButton");
            game.Step(1);
            Look("5-about");
            // The page with the details replaces the card and does not lie over it.
            Assert.That((NewStageUI.Instance.isActive, QrStageMenuUI.HasInstance && QrStageMenuUI.Instance.isActive),
                Is.EqualTo((true, false)));
            // Each page is opened from the same screen and closed again before the next. The
            // method's name goes into the picture's name, as in "5-OnPressDrops".
            foreach (var open in (Action[])[NewStageUI.Instance.OnPressDetails, NewStageUI.Instance.OnPressHowToPlay,
                NewStageUI.Instance.OnPressDrops, NewStageUI.Instance.OnPressRanking, NewStageUI.Instance.OnPressCitizens])
            {
                open();
                game.Step(1);
                Look("5-" + open.Method.Name);
                // The pages have different types, so the open one is found as the last active
                // screen that is not NewStageUI. A button that opens nothing makes Last throw, and
                // the test fails.
                Canvas.Main!.owner.GetComponentsInChildrenRecursively<IScreen>([])
                    .Last(screen => screen.isActive && screen is not NewStageUI).OnPressBack();
                game.Step(1);
            }
            NewStageUI.Instance.OnPressBack();
            game.Step(1);
            Assert.That(QrStageMenuUI.Instance.isActive, "who has read enough is back at the card");
            game.Tap("moreButton");
            game.Step(1);
            game.Tap("startButton");
            game.Until(AdventureSceneCore.IsReady, "the adventure");
        }
    }

    /// <summary>Wherever the story goes on, one sees where.</summary>
    [Test]
    public void TheNextDoorIsBroughtIntoView()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // Kept from before the first move: the places are measured from here and not from
            // where the eye has gone since.
            var from = GoogleMapEye.Instance.owner.worldPosition;
            foreach (var away in (Vector3[])[new(180, 0, 0), new(-60, 0, 0), new(0, 0, 220), new(90, 0, -120)])
            {
                GoogleMapEye.Instance.BringIntoView(from + away);
                game.Step(2);
                // Dividing by the screen's size turns X and Y into shares of it, so 0.5 is the
                // middle; the 1 leaves the depth Z as it is.
                var at = Camera.Main!.OnScreen(from + away) / new Vector3(Device.Current.size, 1);
                // A point behind the camera can also have X and Y within the screen, therefore Z
                // must be positive.
                Assert.That(at.Z > 0 && at.X is > 0.1f and < 0.9f && at.Y is > 0.3f and < 0.85f, $"{away} is seen at {at}");
            }
        }
    }

    /// <summary>Whoever held one thing of it would hold the whole city.</summary>
    [Test]
    public void AMapThatOneHasLeftIsForgotten()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            // Only the weak reference comes back from Visit, so no variable in this method keeps
            // the map alive.
            var left = Visit();
            QimSceneTransitHandler.Instance.LoadIntoScene("EmptyScene");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way out");
            game.Step(2);
            // The first collection finds what is dead, the finalizers let go of what they still
            // hold, and the second collection takes that as well.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            GC.Collect();
            Assert.That(left.IsAlive, Is.False);
        }

        [MethodImpl(MethodImplOptions.NoInlining)]          // else this test would hold it
        WeakReference Visit()
        {
            OpenMap();
            return new(VectorMapController.Instance);
        }
    }

    [Test]
    public void AnAdventureThatNeverGetsReadyLeadsBackToTheMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            game.Run(() => Enter("lantern_alley"));
            // The adventure must be halfway there: its core has to exist to be held up, but must
            // not yet have started.
            game.Until(() => cPlayer.HasInstance && AdventureSceneCore.Handle.IsAlive(), "the first half of the way");
            // One more load is announced and never reported as complete, so the core keeps waiting
            // until the transit gives up.
            VogECS_Core.Instance.RectLoading();             // it never comes
            game.Until(() => Scenes.active == "MapScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            game.Step(2);
            // The way back counts as an ordinary outcome: the player is told the reason and no
            // error is logged.
            Assert.That((Log.Errors, PopupUI.Instance.descriptionText.text), Is.EqualTo((Array.Empty<string>(), "place_unavailable".Tr())));
        }
    }

    [Test]
    public void MusicAndFindsComeBackAfterALostAdventure()
    {
        // Sounds other than music are passed over by their address. If no music plays the answer
        // is "silence", so that it can be compared like any other.
        static string Playing() => SoundManager.Instance.owner.behaviours.OfType<AudioSource>()
            .FirstOrDefault(source => source.isPlaying && source.clip!.address.StartsWith("BackgroundMusic/"))?.clip!.address ?? "silence";

        // A pin counts only if both it and its object are active; one that is merely kept for
        // later does not. Without the screen there are none.
        static int Finds() => AdventureHereUI.HasInstance ? AdventureHereUI.Instance.GetAllPins()
            .Count(pin => pin is { isActive: true, owner.isActive: true }) : 0;

        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // Set before the question is put, so that the finds outlast the whole adventure and
            // can be counted again at the end.
            ViewModel.Instance.adventureHereDisappearTime = 100_000;          // the server is in a hurry here
            ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(), AdventureHereUI.Instance.Show);
            game.Until(() => Finds() > 0, "what there is to find");
            ReadTip();
            game.Step(1);
            var found = Finds();
            Look("finds");
            var overTheMap = Playing();
            game.Run(() => Enter("lantern_alley"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            game.Step(4);
            // Excluding "silence" matters, as music that has merely stopped would also differ from
            // that of the map.
            Assert.That(Playing(), Is.Not.AnyOf(overTheMap, "silence"), "the stage has its own");
            ReadTip();
            // Leaves 0.2 seconds on the clock, so the adventure is lost by its own rule and not by
            // a call from outside.
            cAdventureObjective.Instance.remainTime = 0.2f;
            game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of the time");
            Assert.That(Playing(), Is.EqualTo("silence"));
            game.Step(0.5f);
            game.Tap("back");
            game.Until(() => Scenes.active == "MapScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            game.Step(2);
            Assert.That(Playing(), Is.EqualTo(overTheMap));
            // The finds may take some frames to be shown again, so their number is waited for and
            // not checked at once.
            game.Until(() => Finds() == found, "the same finds");
        }
    }

    [Test]
    public void TheFirstLessonLeadsThroughTheGateThatItNames()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            // The lesson is asked for only after the game's settings have come from the server and
            // been handled.
            game.Run(async () => ViewModel.Instance.HandleGameConfigs(await ApiService.GetGameConfigs()));
            Common.CheckTutorial("HomeUI");
            game.Step(3);
            Look("lesson");
            // A point 6 above the foot of the first door, carried over to the screen; its depth is
            // dropped, as a tap needs only X and Y.
            var gate = Camera.Main!.OnScreen(Doors()[0].owner.worldPosition + new Vector3(0, 6, 0));
            var at = new Vector2(gate.X, gate.Y);
            // What lies on top at that point has to be the lesson's focus area. If its text lay
            // there, the tap would not reach the gate.
            Assert.That(Canvas.Main!.HitAt(at)?.name, Is.EqualTo("focusAreaRT"), "the gate is not under the words");
            game.Tap(at);
            // Given 20 as a limit of its own, as the tap has a longer way to go here: through the
            // lesson and on to the card.
            game.Until(() => QrStageMenuUI.HasInstance && QrStageMenuUI.Instance.isActive, "the first story", 20);
            game.Step(1);
            Look("lesson-over");
            Assert.That(TutorialUI.HasInstance, Is.False);
        }
    }

    [Test]
    public void WhoWalksFarFindsSomethingUnasked()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            var settings = ViewModel.Instance.adventureHereSettings!;
            // Makes sure of the premise: with autoScan off, finds that nobody asked for can come
            // only from the rule about cells.
            Assert.That((settings.autoScan, settings.scanWhenCellIdChanged), Is.EqualTo((false, true)));
            // A short interval, so that the eight seconds below leave time for further scans,
            // which must not replace the finds.
            settings.scanWhenCellIdChangedInterval = 1;
            game.Until(() => ViewModel.Instance.hasFinds, "what there is to find");
            var found = ViewModel.Instance.finds;
            ReadTip();
            game.Step(8);
            Assert.That(ViewModel.Instance.finds, Is.EqualTo(found), "which stays until it is played, or gone");
        }
    }

    [Test]
    public void WhatSomebodyHasAskedForStaysWhenMoreComesUnasked()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            AdventureHereController.Instance.Explore();
            // Puts the second question while the first is still open, the case in which the two
            // answers could push each other aside.
            game.Step(1.6f);                                // its answer is on the way, or waits to be shown
            mAdventureHere? asked = null;
            ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(),
                here => AdventureHereUI.Instance.Show(asked = here));
            game.Until(() => asked is not null, "what there is to find");
            game.Step(4);
            Assert.That(ViewModel.Instance.finds?.Here, Is.SameAs(asked));
        }
    }

    /// <summary>
    /// Goes through each feature of each group and each behaviour on it. A Get would stop at the
    /// first stage on a house and hide a double one.
    /// </summary>
    static List<StageBuilding> Doors()
        => [.. VectorMapController.Instance.features.Values.SelectMany(group => group.features)
            .SelectMany(feature => feature.owner.behaviours.OfType<StageBuilding>())];

    [Test]
    public void WhatStandsOnHousesIsThereOnceAndComesBackWithThem()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            // Waits until the cell is known and no change is pending; otherwise the map's own
            // first question could mix with those asked below.
            game.Until(() => VectorMapController.HasInstance
                && VectorMapController.Instance is { inited: true, mapChangeData.Count: 0, currentS2CellId: not null }
                && Doors().Count > 0, "the first stage");
            for (var i = 0; i < 2; i++)
            {
                // Declared within the loop, so each round waits for its own answer and not for
                // that of the round before.
                var answered = false;
                VectorMapController.Instance.GetMapData(true, true, () => answered = true);
                game.Until(() => answered, "the same once more");
                // Doubles would appear some time after the answer, so they get three seconds to do
                // so.
                game.Step(3);
            }
            Assert.That(Doors(), Has.Count.EqualTo(1), "one tap, one stage");
            var pins = BuildingPinUI.Instance.AddPin(Doors()[0].data!, Doors()[0]);
            Assert.That((pins.isActive, pins.nameText.text, pins.target),
                Is.EqualTo((true, Doors()[0].data!.building!.ownerName, Doors()[0].owner)));

            VectorMapController.Instance.RemoveBuildings();
            game.Step(1);
            // Both the list and the scene are checked, as a house that was only taken off the list
            // would still stand there.
            Assert.That((VectorMapController.Instance.features,
                VectorMapController.Instance.map.owner.children.Count(child => child.name.Contains('/'))),
                Is.EqualTo((new Dictionary<string, VectorMapFeatureGroup>(), 0)));
            VectorMapController.Instance.AddBuildings();
            game.Until(() => Doors().Count == 1, "the stage on its new house");
            // The pin was made for the old house. It must still be alive although that house was
            // removed and built anew.
            Assert.That(pins.IsAlive(), Is.True, "names outlive their houses");
        }
    }

    [Test]
    public void WhoeverWatchesAFilmFindsBackToTheMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            game.Until(() => MapBuildingFunction.mapFunctionDict.ContainsKey("picture_house") && !QimSceneTransitHandler.Instance.loading,
                "a cinema");
            var eye = GoogleMapEye.Instance;
            var cinema = (FocusLookAtPointOnMap)MapBuildingFunction.mapFunctionDict["picture_house"];
            ReadTip();
            // Moves the figure to the spot from which the cinema is watched, so the house is near
            // enough to be tapped.
            var (lat, lng) = VectorMapController.Instance.GetLatLngByVector3(cinema.lookFrom!.worldPosition);
            Device.Current.locator.MoveTo(lat, lng);
            game.Step(3);
            eye.BringIntoView(cinema.owner.worldPosition);
            game.Step(3);
            Look("6-street");
            game.Tap(cinema.owner);
            game.Step(0.5f);
            // Pressed half a second after the tap, with the camera still on its way. The check
            // below shows that this press ends nothing.
            game.Tap("backButton");
            Assert.That((cinema.focusing, PreviewUI.HasInstance), Is.EqualTo((true, true)), "on the way there, the way back waits");
            game.Step(2);
            Look("6-cinema");
            // The distance is compared with exactly 0: the camera has to end on the spot itself
            // and not just near it.
            Assert.That((eye.isLocked, Vector3.Distance(eye.viewCamera.worldPosition, cinema.lookFrom!.worldPosition)),
                Is.EqualTo((false, 0f)));
            cinema.buttonRedirect = "shop";
            game.Step(0.5f);
            game.Tap(PreviewUI.Instance.actionButton.button);
            game.Step(0.6f);
            // The point lies near the middle of the screen. The shop has to be what is hit there,
            // so it must open in front of the preview.
            Assert.That(game.canvas.HitAt(new(187, 333))?.path, Does.Contain(nameof(NewShopUI)), "one sees where its button leads");
            NewShopUI.Instance.Hide(0);
            game.Step(0.1f);
            game.Tap("backButton");
            game.Step(2.5f);
            // The camera has to be back under its usual parent, or it would no longer follow the
            // map.
            Assert.That((cinema.focusing, PreviewUI.HasInstance, eye.viewCamera.parent), Is.EqualTo((false, false, eye.mapModeCameraSim)));

            cinema.Trigger();
            game.Step(1);
            // The house goes while the camera is with it. The camera must not be destroyed along
            // with it, and lock and preview have to be undone without anybody pressing back.
            cinema.owner.parent!.Destroy();                 // the server has taken it off the map
            game.Step(2.5f);
            Assert.That((eye.viewCamera.IsAlive(), eye.viewCamera.parent, eye.isLocked, PreviewUI.HasInstance),
                Is.EqualTo((true, eye.mapModeCameraSim, false, false)));
        }
    }

    /// <summary>
    /// The waits build on each other: first the controller and the end of the loading, then the
    /// houses, then the changes that are put on them. The last gets 30 seconds, and the tip is read
    /// at the end, so that it does not lie over what a test taps next.
    /// </summary>
    void OpenMap()
    {
        QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
        game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited && !QimSceneTransitHandler.Instance.loading, "the map");
        game.Until(() => VectorMapController.Instance.map.isComplete, "the city");
        game.Until(() => VectorMapController.Instance.mapChangeData.Count == 0, "what happens here", seconds: 30);
        ReadTip();
    }

    /// <summary>
    /// The small margin of 0.1 lets a figure pass close to a wall without counting as inside.
    /// </summary>
    static bool IsInAHouse(double lat, double lng)
        => VectorMapController.Instance.houses.IsBuilt(VectorMapController.Instance.GetVector3ByLatLng(lat, lng), 0.1f);

    [Test]
    public void AClickOnAStreetLeadsThereAroundTheHouses()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            var (map, eye, locator) = (VectorMapController.Instance, Camera.Main!, Device.Current.locator);
            // A goal fits if it has 3 of free space around it, if at least one of nine points on
            // the straight line from the origin lies in a house, and if a tap there meets the
            // ground and neither a wall nor a screen. For a goal at 40 the points lie at 4, 8 and
            // so on up to 36.
            bool IsBehindAHouse(Vector3 at)
                => !map.houses.IsBuilt(at, 3) && Enumerable.Range(1, 9).Any(part => map.houses.IsBuilt(at * part / 10, 0.1f))
                && Physics.Raycast(eye.RayThrough(OnScreen(at)), out var hit) && Vector3.Distance(hit.point, at) < 1
                    && Canvas.Under(OnScreen(at)) is null;
            Vector2 OnScreen(Vector3 at) => eye.OnScreen(at) is var point ? new(point.X, point.Y) : default;
            // A grid from -80 to 78 in steps of 2, cut down to what is well within the screen. The
            // farthest comes first, as a long way is more likely to lead around something.
            var goal = (from x in Enumerable.Range(-40, 80) from z in Enumerable.Range(-40, 80) select new Vector3(x, 0, z) * 2)
                .Where(at => OnScreen(at) is { X: > 10 and < 365, Y: > 150 and < 600 }).OrderByDescending(at => at.Length())
                    .First(IsBehindAHouse);
            // Kept as latitude and longitude, so that Away can turn both places into map positions
            // anew at each call.
            var (lat, lng) = map.GetLatLngByVector3(goal);

            game.Tap(OnScreen(goal));
            // Ends within 2 of the goal or after 60 seconds; the check after the loop tells the
            // two apart.
            for (var seconds = 0; seconds < 60 && Away() > 2; seconds++)
            {
                game.Step(1);
                // Asked after each second and not just at the end, as a way through a house could
                // still arrive.
                Assert.That(IsInAHouse(locator.latitude, locator.longitude), Is.False, "nobody runs through walls");
            }
            Assert.That(Away(), Is.LessThan(2), $"to {goal}");
            float Away() => (map.GetVector3ByLatLng(locator.latitude, locator.longitude) - map.GetVector3ByLatLng(lat, lng)).Length();
        }
    }

    [Test]
    public void WhereverOneStandsTheFigureIsInSight()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            OpenMap();
            var map = VectorMapController.Instance;
            // For each landmark within 120 it takes a place 9 farther along the camera's view, so
            // that the landmark stands between eye and figure. ToList works the places out now,
            // before the first move can change what they are measured from.
            var landmarks = map.changeTemplates.Values.Concat(map.features.Values.Select(group => group.features[0].owner))
                .Where(place => place.worldPosition.Length() < 120)
                    .Select(place => (place.name,
                        Place: map.GetLatLngByVector3(place.worldPosition + GoogleMapEye.Instance.cameraRotateLayer.forward * 9))).ToList();
            // With too few landmarks the check at the end would pass without having tested much.
            Assert.That(landmarks, Has.Count.GreaterThan(20));
            var hidden = new List<string>();
            // Every fourth landmark, to save time, and then those from changeTemplates in full;
            // one that is in both parts is simply visited twice.
            foreach (var (name, (lat, lng)) in landmarks.Where((_, i) => i % 4 == 0)
                .Concat(landmarks.Where(place => map.changeTemplates.ContainsKey(place.name))))
            {
                Device.Current.locator.MoveTo(lat, lng);
                game.Step(2.5f);
                var (from, figure) = (Camera.Main!.owner.worldPosition, new Vector3(0, 2, 0));
                // The ray goes from the camera to a point 2 above the origin and stops 2 short of
                // it. The mask lets only map structures count, so neither the figure nor other
                // things are taken for a wall.
                if (Physics.Raycast(new(from, Vector3.Normalize(figure - from)), out var wall, Vector3.Distance(from, figure) - 2, 1 << (int)Layer.GoogleMapStructure)) hidden.Add($"{name} by {wall.owner.path}");
            }
            // Hidden places are gathered and checked at the end, so one failure names them all
            // together with what stands in the way.
            Assert.That(hidden, Is.Empty);
        }
    }
}
