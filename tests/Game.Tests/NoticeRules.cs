/*
 * Tests what catches the player's eye within a scene: pop-up questions, fading notices, signs for
 * things out of view, standing points, hoardings and sparks. The tests build their objects by
 * hand, let time pass with game.Step so that loading, fading and per-frame work can happen, and
 * then read the state of those objects. The adventure systems are run by calling Excute directly.
 * Pool, cWayPointMover.Instance and mAdventureData.CurrentAdventureData are static, so what is put
 * there reaches beyond the test's own variables.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What speaks up in a scene without being a screen.</summary>
public class NoticeRules : GameTest
{
    sealed class Scene : VogECS_Core;

    static SceneObject Board(string template) => Content.Current[template].Make(Canvas.Make(375, 667).owner);

    [Test]
    public void QuestionsHoldTheSceneUntilTheLastIsAnswered()
    {
        Scene scene = new();
        new SceneObject("scene").Add(scene);
        var center = Board("ui/adventure/NoticeBoard").FirstWithin<PopUpCenter>()!;
        Assert.That(center.PopUp("Early", "", "ok", null), Is.False, "the template is on its way");
        // The refused question is not kept for later: once the template is there, "One" becomes
        // child 0.
        game.Step(0.5f);

        var said = new List<string>();
        // The captions put "no" before "yes", but the callbacks go the other way round: okay
        // first, cancel second.
        Assert.That(center.PopUp("One", "?", "no", "yes", () => said.Add("yes"), () => said.Add("no"))
            && center.PopUp("Two", "!", "ok", () => said.Add("ok")));
        game.Step(0.5f);
        var (one, two) = (center.owner.children[0].Get<PopUpUI>()!, center.owner.children[1].Get<PopUpUI>()!);
        Assert.That((one.owner.At("Background/Interaction/Cancel").active, two.owner.At("Background/Interaction/Cancel").active),
            Is.EqualTo((true, false)));
        // Two presses on one question: cancel adds "no", and the okay after it must add nothing,
        // or said would read no, yes, ok.
        one.OnCancelButtonClicked();
        one.OnOkayButtonClicked();
        game.Step(0.5f);
        Assert.That((one.owner.active, scene.isPause, center.owner.Get<Image>()!.enabled), Is.EqualTo((false, true, true)));
        two.OnOkayButtonClicked();
        game.Step(0.5f);
        Assert.That((scene.isPause, center.owner.Get<Image>()!.enabled), Is.EqualTo((false, false)));
        Assert.That(said, Is.EqualTo(["no", "ok"]), "the first answer counts");

        // Both questions are closed by now, so the third takes over the object of "Two" instead of
        // adding a child. Its null callback has to replace the old one, which would say "ok"
        // again.
        center.PopUp("Three", "", "ok", null);
        game.Step(0.5f);
        Assert.That((center.owner.children.Count, two.owner.active, two.owner.Get<CanvasGroup>()!.alpha), Is.EqualTo((2, true, 1)),
            "used again");
        two.OnOkayButtonClicked();
        Assert.That(said, Has.Count.EqualTo(2), "its old answer is forgotten");
    }

    [Test]
    public void NoticesFadeInAndLeadOut()
    {
        Scene scene = new();
        new SceneObject("scene").Add(scene);
        scene.CoreStart();
        var notice = Board("ui/adventure/MissionComplete");
        Assert.That(notice.active, Is.False, "it waits");
        notice.SetActive(true);
        game.Step(0.2f);
        Assert.That(notice.Get<CanvasGroup>()!.alpha, Is.EqualTo(0.5f).Within(0.1f));
        notice.At("Background/Okay").Get<Button>()!.Click();
        game.Step(0.5f);
        scene.owner.Destroy();                              // the player is quicker than the notice
        game.Step(0.1f);
        Scene next = new();
        new SceneObject("next").Add(next);
        // A full second lets anything the click left running come due; it must not end the scene
        // that has followed.
        game.Step(1);
        Assert.That(next.hasEnded, Is.False);
    }

    [TestCase(0, 0, 5, false, TestName = "Ahead")]
    [TestCase(0, 5, 0, true, TestName = "On the right")]
    [TestCase(0, 0, -5, true, TestName = "Behind")]
    [TestCase(20, 0, 5, false, TestName = "A little aside")]
    public void WhatIsOutOfSightIsPointedOut(float turned, float x, float z, bool isShown)
    {
        // The eye turns about the upright axis. A thing at x = 5 is 90 degrees off; with the eye
        // turned by 20, one straight ahead is just 20 degrees aside and still in view.
        var eye = new SceneObject("eye") { angles = new(0, turned, 0) };
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        Board("ui/adventure/NoticeBoard");
        var thing = new SceneObject("thing") { position = new(x, 0, z) };
        var sign = new DirectionIndicator { image = Assets.Find<Picture>("icons/tree") };
        thing.Add(sign);
        game.Step(0.5f);
        Assert.That(sign.icon!.owner.active, Is.EqualTo(isShown));
        // No step lies between these switches and their checks, so the icon must follow its thing
        // at once.
        thing.SetActive(false);
        Assert.That(sign.icon.owner.active, Is.False);
        thing.SetActive(true);
        Assert.That(sign.icon.owner.active, Is.EqualTo(isShown));
    }

    [Test]
    public void AButtonLeadsToTheStandingPointThatItNames()
    {
        var player = Pool.AddEntity("Player").AddComponent<cPlayer>();
        player.CharacterController = new();
        new SceneObject("body").Add(player.CharacterController);
        player.AddComponent<cWayPointMover>().Moving = false;
        var eye = new SceneObject("eye");
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        cWayPoint Point(Vector3 at)
        {
            var place = new SceneObject("point") { position = at };
            place.Add<WayPoint>();
            game.Step(0.05f);
            return place.Get<WayPoint>()!.Component;
        }
        // Left lies 45 degrees to the left, ahead about 4.6 degrees to the right. Looking forward,
        // the second is nearer the middle of the view; turned by -45, the first is exactly there.
        var (left, ahead) = (Point(new(-4, 0, 4)), Point(new(0.4f, 0, 5)));

        var (look, walk) = (new sSearchFocusWayPoint(), new sMoveToWayPoint());
        look.Excute();
        Assert.That(cWayPointMover.Instance.CurrentFocusWayPoint, Is.EqualTo(ahead));
        eye.angles = new(0, -45, 0);
        look.Excute();
        Assert.That(cWayPointMover.Instance.CurrentFocusWayPoint, Is.EqualTo(left));

        Pool.AddEntity("MoveToWayPoint").AddComponent<flagMoveToWayPoint>().wp = left;
        // Moving is false until the first Excute, so i == 0 lets the loop begin. The limit of 200
        // rounds, 4 seconds of game time, turns an endless walk into a failed check.
        for (var i = 0; i < 200 && (i == 0 || cWayPointMover.Instance.Moving); i++)
        {
            walk.Excute();
            game.Step(0.02f);
        }
        Assert.That((cWayPointMover.Instance.CurrentWayPoint,
            Vector3.Distance(player.CharacterController.owner.worldPosition, new(-4, 0, 4)) < 0.5f), Is.EqualTo((left, true)));
    }

    [Test]
    public void HoardingsShowWhatTheServerNames()
    {
        var wall = new SceneObject("hoarding");
        var (poster, frame) = (new SceneObject("poster_left", wall), new SceneObject("frame", wall));
        new SceneObject("scene").Add(new SceneImagePathHandler { sceneImages = [new() { specificImageKey = "poster",
            specificMaterialName = "poster", meshRenderer = wall }] });
        mAdventureData.CurrentAdventureData = new() { data = new() { imagePaths = [new() { imageKey = "other" },
            new() { imageKey = "poster", imagePaths = ["wallpapers/wok_crew"] }] } };
        new sHandleSceneImagePath().Excute();
        game.Step(0.5f);
        // The renderer named above is the wall, yet the picture belongs on its child
        // "poster_left", picked by the material name "poster"; the frame stays bare.
        Assert.That((Material.Of(poster).picture is not null, Material.Of(frame).picture is null), Is.EqualTo((true, true)));
        mAdventureData.CurrentAdventureData = null;
    }

    [TestCase("Foreground", SortingLayer.Foreground)]
    [TestCase("Nowhere", SortingLayer.Default)]
    public void SparksMayLieBeforeOthers(string layer, SortingLayer expected)
    {
        var sparks = new SceneObject("sparks");
        var shown = new Ribbon();
        sparks.Add(shown);
        sparks.Add(new SetSortringLayer { layer = layer });
        // The layer is given by name, and an unknown name leaves the ribbon on Default.
        game.Step(0.1f);
        Assert.That(shown.sortingLayer, Is.EqualTo(expected));
    }
}
