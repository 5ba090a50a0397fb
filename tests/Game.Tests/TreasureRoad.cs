/*
 * Plays the burying of a treasure chest on the city map with simulated fingers, from taking it in
 * hand to finding it again in a preview, and then opens one that somebody else has buried.
 * TakeAChest brings the game to the point where a chest can be placed. From there the tests read
 * its position through Place, convert map points to screen points with OnScreen, and drag, press
 * or lift fingers. Two shorter tests cover a change of scene while the chest is held, and a zoom
 * or a second finger during the drag.
 */
using System.Numerics;
using System.Runtime.CompilerServices;

namespace Streetlore.Tests;

/// <summary>A chest is dragged over the map, turned, buried, and looked at from afar.</summary>
public class TreasureRoad : PlayedRoad
{
    static PlaceObjectOnMapController Tool => PlaceObjectOnMapController.Instance;
    /// <summary>
    /// Throws when no chest is being placed, so it may only be read between TakeAChest and the
    /// burying.
    /// </summary>
    static Vector3 Place => Tool.GetPlacingObjectPosition()!.Value;
    static MapTreasureSelectPlacePin Pin => MapTreasureSelectPlaceUI.Instance.pin;

    /// <summary>
    /// Depends on where the camera is at that moment, so compute it right before use and not ahead
    /// of a camera move.
    /// </summary>
    static Vector2 OnScreen(Vector3 place)
    {
        var seen = Camera.Main!.OnScreen(place);
        return new(seen.X, seen.Y);
    }

    /// <summary>
    /// Takes hold one unit above the chest's foot, so that the finger meets its body, and lets go
    /// over a point on the ground. The chest therefore lands near the target rather than on it, and
    /// the tests allow a unit or two.
    /// </summary>
    void DragTo(Vector3 place) => game.Drag(OnScreen(Place + new Vector3(0, 1, 0)), OnScreen(place));

    void TakeAChest()
    {
        game.Run(() => Pack("lantern_alley"));              // who buries a chest has won a stage
        QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
        // The scene counts as ready only when the map is complete, the home screen offers its
        // button and the transit is over; the taps that follow would otherwise come too early.
        game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.map.isComplete
            && HomeUI.Instance.exploreButton.active && !QimSceneTransitHandler.Instance.loading, "the city");
        ReadTip();
        MapTreasureUI.Instance.Show(0);
        game.Step(0.5f);
        game.Tap("startButton");
        // A chest that may not stand where it appears would spoil the tests from the start, so
        // this also waits for a valid spot.
        game.Until(() => MapTreasureSelectPlaceUI.HasInstance && Pin.isActive && Tool.CheckPlaceable(), "the chest");
        game.Step(1);
    }

    /// <summary>A link may come while a finger holds it. What the finger does then has nothing to do with the map any more.</summary>
    [Test]
    public void WhoIsLedElsewhereHoldsNoChestThere()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var left = LeaveWithAChestInHand();
            // The finger lifts only after the city is gone, so the end of the drag meets a scene
            // without a chest.
            game.Lift();
            game.Step(2);
            // The first collection finds what is unreachable, the finalizers run, and the second
            // frees what they had still held. Only then does a living weak reference mean that
            // something keeps the map.
            GC.Collect();
            GC.WaitForPendingFinalizers();
            GC.Collect();
            Assert.That(left.IsAlive, Is.False, "nobody holds the city");
        }

        [MethodImpl(MethodImplOptions.NoInlining)]          // else this test would hold it
        WeakReference LeaveWithAChestInHand()
        {
            TakeAChest();
            game.Press(OnScreen(Place + new Vector3(0, 1, 0)));
            // The map's camera is locked while a chest is held. Without this check the test could
            // pass with nothing in hand.
            Assert.That(GoogleMapEye.Instance.isLocked, "it is held");
            var map = new WeakReference(VectorMapController.Instance);
            QimSceneTransitHandler.Instance.LoadIntoScene("EmptyScene");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way out");
            return map;
        }
    }

    /// <summary>Whoever turns the wheel, or puts down another finger, still holds it with the first.</summary>
    [Test]
    public void AChestStaysInTheHandThatHoldsIt()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            TakeAChest();
            // Zooms 60 pixels beside the chest, close enough that it might be taken for a grip.
            new Mouse(Device.Current).Read(OnScreen(Place + new Vector3(0, 1, 0)) + new Vector2(60, 0), false, false, false, 1);
            game.Step(0.1f);
            Assert.That(GoogleMapEye.Instance.isLocked, Is.False, "whoever zooms takes nothing into the hand");
            // Ends any touch left over from the zoom, so that the next press begins with no finger
            // down.
            game.host.fingers.CancelAll();
            game.Step(0.1f);
            game.Press(OnScreen(Place + new Vector3(0, 1, 0)));
            game.Step(0.1f);
            var held = Place;
            // Finger 1 comes down, moves and lifts while finger 0 holds still. The chest must not
            // move at all, so the positions are compared exactly.
            game.Press(new(60, 500), 1);
            game.host.fingers.Move(1, new(90, 480));
            game.Step(0.1f);
            game.Lift(1);
            Assert.That(Place, Is.EqualTo(held));
            // The first finger still leads the chest after the second has gone.
            game.host.fingers.Move(0, OnScreen(new(-2, 0, -12)));
            game.Step(0.1f);
            game.Lift();
            Assert.That(Vector3.Distance(Place, new(-2, 0, -12)), Is.LessThan(1.5f));
            Assert.That(GoogleMapEye.Instance.isLocked, Is.False);
        }
    }

    /// <summary>
    /// One long road on which each part builds on the one before: the chest is placed, turned,
    /// buried, previewed, and at last another player's chest is opened.
    /// </summary>
    [Test]
    public void AChestFindsItsPlace()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            TakeAChest();
            Look("chest-1");
            Assert.That((Place, MainSceneCore.IsBusy), Is.EqualTo((Vector3.Zero, true)), "it begins where the player stands");

            // as far as the ring, and no further
            DragTo(new(-2, 0, -12));
            Assert.That(Vector3.Distance(Place, new(-2, 0, -12)), Is.LessThan(1.5f));
            var last = Place;
            // With a limit of 5, the target lies about 12.6 units out and is refused. The chest
            // already stands about 12.2 out, so it may either stay exactly there or end up inside
            // the ring.
            Tool._placeLimitedDistance = 5;
            DragTo(new(-12, 0, -4));
            Assert.That(Place, Is.EqualTo(last).Or.Matches<Vector3>(at => at.Length() < 5));
            // Wide enough that the limit plays no part in the drags that follow.
            Tool._placeLimitedDistance = 100;

            // not into a house
            var house = new SceneObject("house") { worldPosition = Place, layer = (int)Layer.GoogleMapStructure };
            // A box of 6 units each way around the chest, on the layer of the map's buildings, so
            // its place counts as built on.
            house.Add(new Collider { size = new(6) });
            game.Until(() => !Pin.isPlaceable, "the house to be in the way");
            game.Step(0.1f);
            Look("chest-2-house");
            Assert.That((Pin.normalGroup.active, Pin.pickingGroup.active), Is.EqualTo((false, true)));
            Assert.That(MapTreasureSelectPlaceUI.Instance.hintText.text, Is.EqualTo("MapTreasureSelectPlaceUI__no_room".Tr()));
            last = Place;
            // The pattern always matches; it serves to name the point so that X and Y come from
            // one computation.
            var hand = Camera.Main!.OnScreen(Pin.pickingBg.owner.worldPosition) is var at ? new Vector2(at.X, at.Y) : default;
            game.Drag(hand, hand + new Vector2(30, 0));
            // At least 3 units shows that the badge was gripped, at most 20 that the chest
            // followed the 30 pixels and did not leap to the finger.
            Assert.That(Vector3.Distance(Place, last), Is.InRange(3, 20), "the hand on its badge can be held, and nothing jumps");
            house.Destroy();
            game.Until(() => Pin.isPlaceable, "free ground again");

            // but into the street, also where the box of a house reaches further than its walls
            var map = VectorMapController.Instance;
            // Looks for free ground inside the boxes of the map's features. Four points per box
            // are tried, at 0.45 of its size from the middle and so just inside the corners: a box
            // 10 wide around 0 gives -4.5 and 4.5. Those with a house within 2.5 are dropped, and
            // the one nearest the origin is taken. MinBy throws if none is left.
            var street = map.features.Values.Select(group => group.features[0].owner.Get<Collider>()).OfType<Collider>()
                .SelectMany(box => new[] { -0.45f, 0.45f }.SelectMany(x => new[] { -0.45f, 0.45f }
                    .Select(z => (box.bounds.middle + new Vector3(x, 0, z) * box.size) with { Y = 0 })))
                .Where(at => !map.houses.IsBuilt(at, 2.5f)).MinBy(at => at.Length());
            DragTo(street);
            game.Step(0.5f);
            Look("chest-2-street");
            Assert.That((Vector3.Distance(Place, street) < 2, Pin.isPlaceable), Is.EqualTo((true, true)), $"{street} lies in the street");

            // turned, ten degrees at a time
            Pin.OnPressAntiClockwise();
            // The angle starts at 0 and wraps round: one step back gives 350, and four steps
            // forward give 390, which is 30.
            Assert.That(Tool.GetEulerAngleY(), Is.EqualTo(350));
            for (var i = 0; i < 4; i++) Pin.OnPressClockwise();
            Assert.That(Tool.GetEulerAngleY(), Is.EqualTo(30));

            game.Step(0.1f);
            Pin.OnPressPlace();
            game.Step(0.6f);
            Look("chest-3-ask");
            NewPopupUI.Instance.OnPressMainButton();
            // Waits for exactly one treasure in the list, which the next line relies on when it
            // takes the first.
            game.Until(() => ViewModel.Instance.mapTreasures is [_] && !MapTreasureSelectPlaceUI.HasInstance, "the chest to be buried");
            var own = ViewModel.Instance.mapTreasures![0];
            Assert.That((own.data!.eulerAngleY, MainSceneCore.IsBusy, HomeUI.Instance.isActive || HomeUI.Instance.content!.owner.active),
                Is.EqualTo((30f, false, true)));
            // The chest appears on the map later than in the player's list, so its template is
            // awaited by id before it is read.
            game.Until(() => VectorMapController.Instance.changeTemplates.ContainsKey(own.id!), "it on the map");
            game.Step(1);
            Look("chest-4-buried");
            Assert.That(VectorMapController.Instance.changeTemplates[own.id!].FirstWithin<MapTreasureBuildingPin>()!.isActive,
                "its time stands over it");

            // and seen from afar, however far away the map was
            GoogleMapEye.Instance.Zoom(500);
            MapTreasureListUI.Instance.Show(0);
            MapTreasureUI.Instance.Show(own, null);
            MapTreasureUI.Instance.OnPressViewMapBuilding();
            game.Step(1);
            Look("chest-5-preview");
            // The comparer lets floats differ by less than 0.5. The chest's coordinates must thus
            // come out near the origin, which shows that the preview has centred the map on it.
            Assert.That((MapPreviewUI.Instance.isActive, HomeUI.Instance.isActive,
                VectorMapController.Instance.GetVector3ByLatLng(own.latitude, own.longitude).Length()), Is.EqualTo((true, false, 0f))
                .Using<float>((a, b) => MathF.Abs(a - b) < 0.5f ? 0 : 1));
            Assert.That(GoogleMapEye.Instance.humanLookFromDistance, Is.LessThanOrEqualTo(0), "from afar, a chest is a speck");
            Assert.That(VectorMapController.Instance.changeTemplates[own.id!].FirstWithin<MapTreasureBuildingPin>()!.owner.worldPosition.Y,
                Is.GreaterThan(11), "over the head of whoever stands there");
            MapPreviewUI.Instance.Hide(0.3f);
            game.Step(1);
            Look("chest-6-back");
            // Both screens that were open before the preview must return, not just the last one.
            Assert.That((MapTreasureListUI.Instance.isActive, MapTreasureUI.Instance.isActive, MainSceneCore.IsBusy),
                Is.EqualTo((true, true, false)));

            // one that somebody else has buried gives at once, and once
            mMapChange? chest = null;
            // Asks the server directly for the treasures around a point and takes the first that
            // is not the player's own; First throws if there is none.
            game.Run(async () => chest = (await ApiService.GetMapData(22.288f, 114.163f, null))
                .mapTreasures.First(treasure => !treasure.isOwner));
            // The number of finders is noted before the chest is shown, because showing it claims
            // it and raises the count.
            var (told, screen, finders) = (0, MapTreasureUI.Instance, chest!.treasureClaimed);
            screen.Show(chest!, () => told++);
            game.Until(() => GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive, "what was in it");
            GetNewItemUI.Instance.OnPressNext();
            game.Step(1);
            Look("chest-7-found");
            Assert.That((told, screen.otherPlayerButtonGroup.active, screen.otherPlayerButtonGroupItemSlot.owner.active,
                screen.infoOwnerGroup.active, screen.normalButtonGroup.active), Is.EqualTo((1, true, true, true, false)));
            Assert.That(screen.ownerRewardCountText.text, Does.Contain($"{finders + 1}"), "one more has found it");
            // Opening the same chest again must not call back a second time, so told stays at 1
            // and the slot with the item is hidden.
            screen.Show(chest!, () => told++);
            game.Step(1);
            Assert.That((told, screen.otherPlayerButtonGroup.active, screen.otherPlayerButtonGroupItemSlot.owner.active),
                Is.EqualTo((1, true, false)), "it is known to be empty");
        }
    }
}
