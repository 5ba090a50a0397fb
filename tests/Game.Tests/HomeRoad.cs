/*
 * Plays through the home scene by finger, key and button: furnishing, saving, visiting neighbours,
 * the camera and the radio. Begin opens a game in a language, and Enter, inside it, loads the
 * scene and gets past the welcome; the helpers need the scene that Enter leaves behind. A home
 * moves between the stages profile, edit and visit, and confirmBtn leads from profile to edit and,
 * saving, back again. Loading and saving take an unknown time, so the tests wait for them with
 * Until, while Step lets panels and pieces settle.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>A room of one's own: what stands where, what is kept, and whose doors are open.</summary>
public class HomeRoad : PlayedRoad
{
    /// <summary>
    /// Looked up afresh at each use, because the manager belongs to the scene and a later test gets
    /// another one.
    /// </summary>
    static BoxHomeManager Home => BoxHomeManager.Instance;

    void Enter()
    {
        Downloads.Clear();                                  // what an earlier game has fetched went with its folder
        QimSceneTransitHandler.Instance.LoadIntoScene("BoxHomeScene");
        // The order counts: Home may be used once the instance exists. The furniture and the
        // transition must both be done, or a tap could meet half a room or the curtain.
        game.Until(() => BoxHomeManager.HasInstance && Home.spaceShip is not null && !Home.setup.furnitureSpawn.isLoading
            && !QimSceneTransitHandler.Instance.loading, "the home");
        game.Step(1);
        if (!HomeOnboardingUI.HasInstance) return;          // only the first time
        Look("1-welcome");
        HomeOnboardingUI.Instance.OnPressEnd();
        game.Step(1);
    }

    /// <summary>
    /// Takes the name without its item- prefix. First gives the earliest match and throws if the
    /// piece isn't in the room.
    /// </summary>
    static SceneObject Piece(string item)
        => Home.setup.furnitureContent.children.First(piece => piece.Get<FurnitureObj>()!._id == "item-" + item);
    static BoxHomeObjData Place(string item) => Piece(item).Get<BoxHomeObject>()!.homeObjData;

    /// <summary>Where the middle of a piece is seen.</summary>
    static Vector2 On(string item)
    {
        // The middle of the bounds and not the origin, which may lie at the foot of the piece
        // where a tap could miss it.
        var box = Piece(item).FirstWithin<Collider>()!.bounds;
        var at = Camera.Main!.OnScreen((box.Low + box.High) / 2);
        return new(at.X, at.Y);
    }

    [Test]
    public void FurnitureIsMovedTurnedAndKept()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            Enter();
            Look("2-room");
            Assert.That(Home.setup.homeObjDatas, Has.Count.EqualTo(5));
            Assert.That(Home.charactor.charactorGp, Has.Count.EqualTo(1));

            // Out of the profile this button opens the furnishing; further down the same button
            // saves.
            game.Tap("confirmBtn");
            game.Step(0.6f);
            Look("3-furnish");
            // Asks for a free place of one by one and looks at what lies under that point of the
            // screen. It has to be the control that takes the drags, as a button on top would
            // catch the finger.
            var first = Camera.Main!.OnScreen(Home.setup.FirstFree([[1]])!.Value);
            Assert.That(Canvas.Under(new(first.X, first.Y))?.Get<BoxHomeFurnitureControl>(), Is.Not.Null,
                "no button hides where new furniture appears");
            game.Tap(On("wooden_chair"));
            game.Step(0.3f);
            game.Tap("rotaBtn");
            // CheckSelfData says whether the room is still as it was saved, so false is right
            // after the turn.
            Assert.That((Place("wooden_chair").rota, Home.setup.CheckSelfData()), Is.EqualTo((180, false)));
            // Taken after the turn, which may have moved the middle. The drag goes 70 to the left.
            var (at, to) = (On("wooden_chair"), On("wooden_chair") - new Vector2(70, 0));
            game.Drag(at, to, 20);
            game.Step(0.6f);
            // A chair that hadn't moved would be 70 away, well outside the 15.
            Assert.That(Vector2.Distance(On("wooden_chair"), to), Is.LessThan(15), "it stays under the finger");
            BoxHomeInventoryUI.Instance.Show(0.3f);
            game.Step(0.6f);
            Look("5-bag");
            // Hidden without a delay, so the bag can't be in the way of the button that is tapped
            // next.
            BoxHomeInventoryUI.Instance.Hide(0);
            game.Tap("confirmBtn");
            game.Until(() => Home.stage == BoxHomeManager.stageType.profile, "the saved room");
            // Asks the service and not the scene, so the turn must really have been saved.
            game.Run(async () => Assert.That((await ApiService.GetBoxHomeProfileData())
                .rooms[0].furnitureData.Single(piece => piece.itemID == "item-wooden_chair").data.rota, Is.EqualTo(180)));
            Home.UI.profilePanel.SwitchHomeSpaceShip();
            game.Step(1);
            Look("6-boat");
        }
    }

    /// <summary>Wherever one looks from, the two walls on one's own side and the roof are out of the way.</summary>
    [Test]
    public void OneLooksOverTheWallsThatAreInTheWay()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            for (var room = 0; room < 2; room++)
            {
                // Read again for the second room, which has walls of its own.
                var wall = Home.spaceShip!.wall;
                // Part 4 is in all four answers and so is the roof; the others are walls. A
                // quarter turn exchanges one wall: from 45 to 135, 5 comes back and 3 goes, while
                // 1 stays hidden.
                foreach (var (yaw, hidden) in new[] { (45, "1 4 5"), (135, "1 3 4"), (225, "2 3 4"), (315, "2 4 5") })
                {
                    // Turned directly and not by a drag, so the walls have to be told to follow
                    // the view.
                    Home.control.viewPos[0].angles = new(34, yaw, 0);
                    Home.control.SetSpaceShipWallByViewCamIndex();
                    game.Step(0.1f);
                    Look($"walls-{room}-{yaw}");
                    var gone = wall.wall.SelectMany(side => side).Where(part => !part.active).Select(part => part.name[^1]);
                    // Sorted, because the parts are found side by side and not in the order of
                    // their numbers.
                    Assert.That(string.Join(' ', gone.Order()), Is.EqualTo(hidden), $"from {yaw}");
                }
                Home.UI.profilePanel.SwitchHomeSpaceShip();
                game.Step(1);
            }
        }
    }

    [Test]
    public void TheRoomStaysWholeWhenTheWindowBecomesNarrow()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var narrow = game.host.device.size;
            // The home is entered in a window of double width, so that the camera is first set up
            // for that and must adapt when the width is halved.
            game.host.device.size = narrow with { X = 2 * narrow.X };
            Enter();
            game.host.device.size = narrow;
            game.Step(0.1f);
            // Two far ends of the floor. If both are within the width, the room hasn't been cut
            // off left or right.
            var corners = new[] { new Vector3(0, 0, 5.75f), new Vector3(5.75f, 0, 0) }.Select(corner => Camera.Main!.OnScreen(corner).X);
            Assert.That(corners, Is.All.InRange(0, narrow.X));
        }
    }

    [Test]
    public void TheButtonsGoWithTheirPieceWhenTheWindowBecomesNarrow()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var narrow = game.host.device.size;
            game.host.device.size = narrow with { X = 2 * narrow.X };
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            // The chair is chosen while the window is wide, so its buttons already have a place
            // that becomes wrong when the window shrinks.
            game.Tap(On("wooden_chair"));
            game.host.device.size = narrow;
            game.Step(0.1f);
            // The buttons are compared with a point 1 above the origin of the chair, as the camera
            // sees it now, and just from side to side.
            var seen = Camera.Main!.OnScreen(Piece("wooden_chair").worldPosition + Vector3.UnitY);
            Assert.That(Home.UI.itemEditPanel.homeObjUI.rect!.screenPosition.X, Is.EqualTo(seen.X).Within(1));
        }
    }

    [Test]
    public void TheBagKeepsItsEdgeInAHigherWindow()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            var bag = BoxHomeInventoryUI.Instance;
            // The upper edge of the closed bag, with y counted from below.
            var edge = bag.panelUiObject.rect.OnScreen(0, 1).Y;
            // The canvas is told along with the device, so both have the new height before the bag
            // moves.
            game.host.device.size = game.canvas.pixels = new(375, 825);
            // The first press opens the bag and the second closes it. It must come to rest where
            // it was before the window grew, and not at a place worked out from the old height.
            for (var press = 0; press < 2; press++)
            {
                bag.OnPressInventoryButton();
                game.Step(0.5f);
            }
            Assert.That(bag.panelUiObject.rect.OnScreen(0, 1).Y, Is.EqualTo(edge).Within(1));
        }
    }

    [Test]
    public void TheBagIsPulledUpByItsEdgeAndByItsTabs()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            var bag = BoxHomeInventoryUI.Instance;
            // 6 below the edge takes hold of the rim, 40 below it of the tabs. Both must pull the
            // bag and not just press what is there.
            foreach (var below in (float[])[6, 40])
            {
                // Measured again in each round, since the bag has been up and down in between.
                var edge = bag.panelUiObject.rect.OnScreen(0.5f, 1);
                game.Drag(edge - new Vector2(0, below), edge + new Vector2(0, 60));
                Assert.That(bag.isShowingInventory, Is.True, $"{below} below its edge");
                // Escape closes the bag and stops there. If it also left the edit stage, the
                // second round would have nothing to pull.
                game.PressKey(Key.Escape);
                game.Step(0.5f);
                Assert.That((bag.isShowingInventory, Home.stage), Is.EqualTo((false, BoxHomeManager.stageType.edit)), "one goes on furnishing");
            }
        }
    }

    [Test]
    public void WhatIsInTheHandWhenAKeySavesStaysWhereItIs()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            var at = On("wooden_chair");
            game.Press(at);
            // Ten moves of 7 carry the chair 70 to the left in small steps, as a real finger
            // would. It isn't lifted, so the key comes in the middle of the drag.
            for (var i = 1; i <= 10; i++)
            {
                game.host.fingers.Move(0, at - new Vector2(7 * i, 0));
                game.Step(0.02f);
            }
            game.PressKey(Key.Enter);
            game.Until(() => Home.stage == BoxHomeManager.stageType.profile, "the saved room");
            // Lifted after the save on purpose: a late release must not shift the chair away from
            // what was kept.
            game.Lift();
            var kept = Home.ownRoom!.furnitureData.Single(piece => piece.itemID == "item-wooden_chair").data;
            // The saved numbers must match the place in the scene exactly, and the mark for the
            // piece being edited has to be gone.
            Assert.That((new Vector3(kept.posX, kept.posY, kept.posZ), Home.setup.currentEditTransform.active),
                Is.EqualTo((Piece("wooden_chair").worldPosition, false)));
        }
    }

    [Test]
    public void TwoFingersComeCloserAndTurnNothing()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            var (fingers, before) = (game.host.fingers, Home.control.viewPos[0].angles.Y);
            // The fingers come down one after the other, 30 apart. Twelve moves of 5 on both sides
            // bring them to 110 and 260, so 150 apart, which is a clear spread.
            fingers.Press(0, new(170, 320));
            game.Step(0.1f);
            fingers.Press(1, new(200, 320));
            game.Step(0.1f);
            for (var apart = 1; apart <= 12; apart++)
            {
                fingers.Move(0, new(170 - 5 * apart, 320));
                fingers.Move(1, new(200 + 5 * apart, 320));
                game.Step(0.02f);
            }
            // For one step the second finger is alone on the screen. It must not be taken for a
            // drag that turns the view.
            fingers.Release(0);
            game.Step(0.1f);
            fingers.Release(1);
            game.Step(0.1f);
            Assert.That(Home.control.viewPos[0].angles.Y, Is.EqualTo(before).Within(1));
        }
    }

    [Test]
    public void WhatIsGivenUpComesBack()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            game.Tap(On("wooden_chair"));
            game.Step(0.3f);
            game.Tap("collectBtn");
            game.Step(0.3f);
            // The count holds changes not yet saved, and the chair that went out of the room
            // stands there as -1.
            Assert.That(Home.setup.GetTempItemCountById("item-wooden_chair"), Is.EqualTo(-1));
            // With changes open, the close button asks first and doesn't leave at once.
            Home.UI.footer.CloseBtnOnClick();
            game.Step(0.5f);
            Look("1-sure");
            // Tells whether a finger could get at the first slot of the bag. While the question is
            // open it lies over the bag, so nothing can be changed behind it.
            bool CanFurnish() => game.IsReachable(BoxHomeInventoryUI.Instance.itemSlots[0].owner);
            Assert.That(CanFurnish(), Is.False, "first the answer");
            game.Tap("cancelBtn");
            game.Step(0.5f);
            Assert.That((CanFurnish(), Home.stage), Is.EqualTo((true, BoxHomeManager.stageType.edit)));
            // The same question again, this time answered with yes: the room is loaded anew, and
            // all five pieces are back with nothing left to save.
            Home.UI.footer.CloseBtnOnClick();
            game.Step(0.5f);
            game.Tap("yes");
            game.Until(() => !Home.setup.furnitureSpawn.isLoading, "the old room");
            Assert.That((Home.stage, Home.setup.homeObjDatas.Count, Home.setup.CheckSelfData()),
                Is.EqualTo((BoxHomeManager.stageType.profile, 5, true)));
            // Null stands where the second answer would be, so there is one button, and Escape
            // must still close the question.
            Home.Confirm("Full", "There is no room left.", "ok", null);
            game.PressKey(Key.Escape);
            Assert.That(Home.UI.confirmPanel.owner.active, Is.False, "the only way on");
        }
    }

    [Test]
    public void NeighboursAreFoundVisitedAndKept()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("bookBtn");
            game.Until(() => Home.UI.addressBookPanel.owner.active, "the address book");
            // Hidden rows may remain in the list, so the visible ones are counted.
            Assert.That(Home.UI.addressBookPanel.content.children.Count(child => child.active), Is.EqualTo(2),
                "two homes to visit from the first day on");
            Home.UI.addressBookPanel.SearchBtnOnClick();
            Home.UI.addressBookPanel.searchInputField.text = "MILLIE08";
            Home.UI.addressBookPanel.GoSearchBtnOnClick();
            game.Until(() => Home.UI.addressBookPanel.bookPanel.active, "what was found");
            game.Step(0.3f);
            Look("1-found");
            // The last row is the home that the search has found.
            Home.UI.addressBookPanel.content.children[^1].Get<BoxHomeAddressBookItem>()!.GoBtnOnClick();
            game.Until(() => Home.stage == BoxHomeManager.stageType.visit, "somebody else's home");
            game.Step(1);
            Look("2-visit");
            // The button that is seen shows the state: idAddedBtn while the address is kept,
            // idAddBtn when it isn't. Tapping one brings the other, so this takes the address out
            // and then puts it back.
            game.Tap("idAddedBtn");
            game.Until(() => Home.UI.profilePanel.idAddBtn.active, "an address that is gone");
            game.Step(0.5f);
            game.Tap("idAddBtn");
            game.Until(() => Home.UI.profilePanel.idAddedBtn.active, "a kept address");
            // On a visit the same close button leads home.
            Home.UI.footer.CloseBtnOnClick();
            game.Until(() => Home.stage == BoxHomeManager.stageType.profile, "the own home");
            game.Step(1);
            game.Tap("citizenAddBtn");
            game.Step(0.3f);
            Look("3-who");
            // Clicks those who have no tick yet. Whoever is ticked already is left alone, as
            // another click could send them away again.
            foreach (var item in Home.UI.citizenEditPanel.content.children.Where(child => child.active))
                if (item.Get<BoxHomeCitizenEditItem>() is { tick.active: false } other) other.OnClick();
            game.Step(0.3f);
            Look("4-all");
            Home.UI.citizenEditPanel.confrimBtnOnClick();
            // The number alone isn't enough, as somebody may still be loading when the third has
            // been counted.
            game.Until(() => Home.charactor.charactorGp.Count == 3 && !Home.charactor.isLoading, "three who live here");
            game.Step(1);
            Look("5-full-house");
            Home.control.SwitchCam();
            game.Step(0.3f);
            Look("6-inside");
            Home.control.SwitchCam();
            game.Step(0.3f);
            Look("7-above");
        }
    }

    /// <summary>Everybody tries their own code once.</summary>
    [Test]
    public void WhoeverComesToTheirOwnHomeByItsCodeFurnishesIt()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("bookBtn");
            game.Until(() => Home.UI.addressBookPanel.owner.active, "the address book");
            Home.UI.addressBookPanel.SearchBtnOnClick();
            // The code goes in by the keyboard without a tap on the field, so the search must have
            // put the cursor there itself.
            game.Type(Home.shownRoom!.code!);
            game.PressKey(Key.Enter);
            game.Until(() => Home.UI.addressBookPanel.bookPanel.active, "what was found");
            game.Step(0.3f);
            Home.UI.addressBookPanel.content.children[^1].Get<BoxHomeAddressBookItem>()!.GoBtnOnClick();
            // The stage can't tell that one has arrived, since it is no visit; the closed book and
            // the finished furniture do.
            game.Until(() => !Home.UI.addressBookPanel.owner.active && !Home.setup.furnitureSpawn.isLoading, "one's own home");
            game.Step(0.5f);
            game.Tap("confirmBtn");
            game.Step(0.6f);
            game.Tap(On("wooden_chair"));
            game.Step(0.3f);
            game.Tap("collectBtn");
            game.Tap("confirmBtn");
            game.Until(() => Home.stage == BoxHomeManager.stageType.profile, "the saved room");
            // The first switch shows the other room, which is empty. The second comes back and
            // loads this one again with 5 - 1 = 4 pieces, so the missing chair was saved for the
            // right room.
            var seen = new List<int>();
            for (var room = 0; room < 2; room++)
            {
                game.Step(0.5f);
                game.Tap("switchRoomBtn");
                game.Step(0.5f);
                seen.Add(Home.setup.homeObjDatas.Count);
            }
            Assert.That(seen, Is.EqualTo(new[] { 0, 4 }), "the other room, and this one without the chair");
        }
    }

    [Test]
    public void ARugLiesOnTheFloorAlsoUnderASofa()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("confirmBtn");
            game.Step(0.6f);
            var (sofa, rug) = (Piece("sofa").worldPosition, Piece("round_rug").worldPosition);
            Vector2 Seen(Vector3 at) => new(Camera.Main!.OnScreen(at).X, Camera.Main!.OnScreen(at).Y);
            // The finger takes the rug by its middle, which needn't be its origin. So it travels
            // the distance on the screen between the rug's origin and the goal, a place 1 beside
            // the origin of the sofa.
            game.Drag(On("round_rug"), On("round_rug") + Seen(sofa + new Vector3(1, 0, 0)) - Seen(rug), 20);
            game.Step(0.3f);
            // Equal in height as well: a rug put on top of the sofa would have a larger Y.
            Assert.That(Piece("round_rug").worldPosition, Is.EqualTo(sofa + new Vector3(1, 0, 0)));
        }
    }

    [Test]
    public void ASongCountsForAsLongAsItIsHeard()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            var radio = DataCollection.GetItemById("item-harbour_radio")!;
            Home.setup.ClickToSpawnObj(radio);
            // The piece is loaded in the background, and until then there may be no current one.
            game.Until(() => Home.setup.currentObj?.Get<FurnitureObj>()?._id == radio._id, "a radio");
            game.Tap(On("harbour_radio"));
            game.Until(() => Home.homeMusicPlayer is { isPlaying: true }, "its first song");
            // Half of the first song and then half of the second. If the time of the first were
            // counted on, the second could pass for finished, and the tap below would start it
            // again where it should stop it.
            game.Step(Home.homeMusicPlayer!.clip!.seconds / 2);
            game.Tap(Home.UI.pickMusicPanel.musicButtonContent.children[^1]);
            game.Step(Home.homeMusicPlayer!.clip!.seconds / 2);
            game.Tap(On("harbour_radio"));
            Assert.That(Home.homeMusicPlayer!.isPlaying, Is.False, "a tap stops the second one, too");
            game.Tap("point");
            game.Until(() => InHomeManager.instance is not null && !QimSceneTransitHandler.Instance.loading, "the toy house");
            // A pause that the radio left behind would keep the next scene silent.
            Assert.That(SoundManager.isBgmPaused, Is.False, "it has music of its own");
        }
    }

    [Test]
    public void ThingsInTheRoomAnswer()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            var gull = Home.spaceShip!.clickInteractions[0];
            // Aims 0.2 above the origin, to meet the body of the bird and not the ground at its
            // feet.
            var place = Camera.Main!.OnScreen(gull.owner.worldPosition + new Vector3(0, 0.2f, 0));
            game.Tap(new Vector2(place.X, place.Y));
            game.Step(0.1f);
            Assert.That(gull.clickPresent!.state, Is.EqualTo("attack").IgnoreCase, "it wants chips");

            // The desk comes first, so that the music box finds something to stand on. Its height
            // of 0.75 below shows that it isn't on the floor.
            foreach (var item in (string[])["study_desk", "music_box"])
            {
                Home.setup.ClickToSpawnObj(DataCollection.GetItemById("item-" + item)!);
                game.Until(() => Home.setup.currentObj?.Get<FurnitureObj>()?._id == "item-" + item, item);
            }
            Assert.That((Place("music_box").posH, Home.setup.CanSelectHomeObj(Place("study_desk")),
                Home.setup.CanSelectHomeObj(Place("music_box"))), Is.EqualTo((0.75f, false, true)), "what carries something stays");

            // a radio, as if it had been bought
            var radio = DataCollection.GetItemById("item-harbour_radio")!;
            Home.setup.ClickToSpawnObj(radio);
            game.Until(() => Home.setup.currentObj?.Get<FurnitureObj>()?._id == radio._id, "a radio");
            // Set down by hand in a place of its own, where the tap meets the radio and no other
            // piece.
            Piece("harbour_radio").worldPosition = new(3, 0, 4);
            game.Step(0.3f);
            game.Tap(On("harbour_radio"));
            game.Step(0.5f);
            Look("1-songs");
            var piece = Piece("harbour_radio").Get<FurnitureObj>()!;
            Assert.That((piece.isPlaying, Home.UI.pickMusicPanel.owner.active), Is.EqualTo((true, true)),
                "it plays its first song, and offers the others");
            // Another song than the one that plays; choosing it must also close the list.
            game.Tap(Home.UI.pickMusicPanel.musicButtonContent.children[^1]);
            game.Until(() => Home.homeMusicPlayer is { isPlaying: true }, "the captain's song");
            Assert.That(Home.UI.pickMusicPanel.owner.active, Is.False);
            game.Tap(On("harbour_radio"));
            Assert.That((piece.isPlaying, Home.homeMusicPlayer!.isPlaying), Is.EqualTo((false, false)), "a tap stops it");

            var walk = new SceneObject("walk").Add<BoxHomeCharactorWalkManager>();
            // The walkers become children of this group, so it must be set before Init. As its own
            // owner is the group, they can be counted below it.
            walk.charactorGp = walk.owner;
            walk.Init();
            game.Until(() => walk.owner.children.Count == 1, "somebody who drops in");
            var at = walk.owner.children[0].worldPosition;
            // Time enough to get more than 1 away from the place where the walker was first seen.
            game.Step(1.5f);
            Assert.That(Vector3.Distance(at, walk.owner.children[0].worldPosition), Is.GreaterThan(1), "and wanders about");
        }
    }
}
