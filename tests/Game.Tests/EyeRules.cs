/*
 * Puts the camera controller on a player with an eye, turns it by drags, by the phone's attitude
 * or by keys, and compares where the eye ends up. Begin has to come first in each test that uses
 * look. View gives the eye time to settle and reads whole degrees, while targetRotation is the
 * angle it is heading for. The last two tests turn things of a scene and do without this
 * controller.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Looking around: by a finger, by the phone, and by both.</summary>
public class EyeRules : GameTest
{
    AdventurePlayerCameraController look = null!;
    static Attitude Phone => Device.Current.attitude;

    void Begin(bool byPhone)
    {
        // The controller is not told here how it is to be turned, so the setting is stored before
        // it starts.
        StorageService.SetMotionControlSetting(byPhone);
        new SceneObject("services").Add<GyroManager>();
        var player = new SceneObject("player");
        look = new() { eye = new("eye", player) };
        player.Add(look);
        game.Step(0.1f);
    }

    /// <summary>Where the eye has come to rest.</summary>
    (int Pitch, int Yaw) View
    {
        // Reading this lets two seconds of the game pass, so a key or finger still held would go
        // on working.
        get
        {
            game.Step(2);
            return Whole(look.eye);
        }
    }

    static (int Pitch, int Yaw) Whole(SceneObject thing)
    {
        // Brings angles into 0 to 359: ten degrees up is -10, and (-10 + 360) % 360 gives 350.
        static int Round(float angle) => ((int)MathF.Round(angle) % 360 + 360) % 360;
        return (Round(thing.angles.X), Round(thing.angles.Y));
    }

    [Test]
    public void AFingerTurnsATenthOfADegreeAPixel()
    {
        Begin(byPhone: false);
        look.DragDetect(200, 100);
        Assert.That(View, Is.EqualTo((350, 20)), "up and to the right");
        // Ten degrees up and 200 down would make 190, but the pitch stops at 90, straight down.
        look.DragDetect(0, -2000);
        Assert.That(look.targetRotation.X, Is.EqualTo(90));
        Phone.Drag(new(400, 0));
        Assert.That(look.targetRotation.Y, Is.EqualTo(20).Within(0.01f), "the phone does not count");
    }

    [Test]
    public void ThePhoneTurnsTheView()
    {
        Begin(byPhone: true);
        Assert.That(View, Is.EqualTo((0, 0)), "held upright, one looks straight ahead");
        (Phone.pitch, Phone.yaw) = (20, 310);
        Assert.That(View, Is.EqualTo((20, 310)));
        // The whole width is worth 90 degrees: 310 and 90 make 400, which reads as 40. The 300
        // pixels of height change nothing.
        look.DragDetect(Device.Current.size.X, 300);
        Assert.That(View, Is.EqualTo((20, 40)), "across the whole width by a quarter, and never up or down");
        look.SetLockingDirection(new(0, 180, 0));
        Assert.That(View.Yaw, Is.EqualTo(180));
        // After the view was set to 180 the phone still stands at 310, so only its further turning
        // counts: ten more make 190.
        Phone.yaw += 10;
        Assert.That(View.Yaw, Is.EqualTo(190));
    }

    [Test]
    public void WhoAimsTurnsThePhone()
    {
        Begin(byPhone: false);
        look.DragDetect(300, 0);
        look.StartAiming();
        Phone.yaw += 15;
        Assert.That(View, Is.EqualTo((0, 45)));
        // Were this drag counted while aiming, the yaw would be 75; were the phone counted after
        // aiming, it would be 60.
        look.DragDetect(300, 0);
        look.StopAiming();
        Phone.yaw += 15;
        Assert.That((View, look.mode), Is.EqualTo(((0, 45), GameDefine.EyeRotateMode.DragRotate)), "one finger only holds the item");
        look.SwitchEyeMode(true);
        Assert.That(View, Is.EqualTo((0, 45)), "the view stays when the phone takes over");
        look.StartAiming();
        Assert.That(look.mode, Is.EqualTo(GameDefine.EyeRotateMode.GyroMotion));
        Phone.pitch = -30;
        game.Step(0.1f);
        look.SwitchEyeMode(false);
        // The pitch is taken over with its sign, as -30 and not as the 330 that View would show.
        Assert.That(look.targetRotation.X, Is.EqualTo(-30).Within(0.01f));
    }

    /// <summary>Each time a finger brings the view back, and the phone has not come to its end.</summary>
    [Test]
    public void OneAimsUpwardsAgainAndAgain()
    {
        Begin(byPhone: false);
        // Six rounds of 20 degrees make 120, more than the 90 from straight ahead to straight up,
        // yet each round must turn the view by its full 20.
        for (var times = 0; times < 6; times++)
        {
            look.StartAiming();
            Phone.Drag(new(0, 80));
            Assert.That(View, Is.EqualTo((340, 0)));
            look.StopAiming();
            look.DragDetect(0, -200);
            Assert.That(View, Is.EqualTo((0, 0)));
        }
    }

    [Test]
    public void ArrowKeysTurnTheViewAlsoWhileTheMouseAims()
    {
        Begin(byPhone: false);
        Phone.yaw = 70;
        (int, int) After(Key key)
        {
            // Half a second turns by 30 degrees. The key is let go before View is read, or the two
            // seconds in there would turn it further.
            Device.Current.keyboard.Hold(key, true);
            game.Step(0.5f);
            Device.Current.keyboard.Hold(key, false);
            return View;
        }
        Assert.That(After(Key.Right), Is.EqualTo((0, 30)));
        look.StartAiming();
        Assert.That((After(Key.Right), After(Key.Up)), Is.EqualTo(((0, 60), (330, 60))));
    }

    [Test]
    public void APhoneWithoutSensorLooksAtTheFloor()
    {
        Phone.isSupported = false;
        Begin(byPhone: true);
        game.Step(2);
        Assert.That(look.eye.forward.Y, Is.EqualTo(-1).Within(0.001f));
    }

    [Test]
    public void WhoKeepsLookingDownIsReminded()
    {
        Begin(byPhone: true);
        Content.Current["UIController"].Make(game.canvas.owner);
        Phone.pitch = 80;
        game.Step(1);
        void Wait(int ticks) { for (var i = 0; i < ticks; i++) look.CheckPlayerLookingDown(GameDefine.logicTime); }
        Wait(90);
        Phone.pitch = 20;
        game.Step(1);
        Wait(1);                                            // a glance ahead, and the time begins anew
        Phone.pitch = 80;
        game.Step(1);
        // Without the glance ahead, 90 and 98 ticks would make 188 and the reminder would be
        // there. Counted anew, 98 are too few and 102 are enough.
        Wait(98);
        Assert.That(VogOverlayUI.HasInstance, Is.False);
        Wait(4);
        Assert.That(VogOverlayUI.HasInstance);
    }

    // ---- things of a scene that drags turn

    [TestCase(CameraDragRotate.RotationAxes.MouseXAndY, 340, 30)]
    [TestCase(CameraDragRotate.RotationAxes.MouseX, 0, 30)]
    [TestCase(CameraDragRotate.RotationAxes.MouseY, 340, 0)]
    public void ADragTurnsAThing(CameraDragRotate.RotationAxes axes, int pitch, int yaw)
    {
        var thing = new SceneObject("telescope");
        var drag = new CameraDragRotate { rotateLayer = thing, axes = axes, maximumY = 20 };
        thing.Add(drag);
        // 300 pixels turn by 30 degrees; 500 would tilt by 50, but maximumY stops it at 20, which
        // reads as 340.
        drag.Rotate(300, 500);
        Assert.That(Whole(thing), Is.EqualTo((pitch, yaw)));
        drag.SwitchToDragControl(90);
        // If this drag still counted, the yaw would be 120 where the axes let it turn.
        drag.Rotate(300, 0);
        Assert.That(Whole(thing), Is.EqualTo((pitch, 90)), "it rests until somebody switches it on");
    }

    [Test]
    public void ARoundaboutFollowsTheFinger()
    {
        new SceneObject("touches").Add<TouchManager>();
        new SceneObject("camera") { tag = "MainCamera" }.Add<Camera>().owner.Add<MainCamera>();
        var thing = new SceneObject("roundabout");
        thing.Add<CameraHorzionRotate>();
        game.Step(0.1f);
        var fingers = Device.Current.fingers;
        fingers.Press(0, new(100, 300));
        game.Step(0.1f);
        // A third of the width turns by 30 degrees. Press and move each get a step of their own,
        // so that the finger is seen in both places.
        fingers.Move(0, new(100 + Device.Current.size.X / 3, 300));
        game.Step(0.1f);
        fingers.Release(0);
        Assert.That(thing.angles.Y, Is.EqualTo(30).Within(0.01f));
    }
}
