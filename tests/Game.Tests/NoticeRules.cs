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
        var center = Board("ui/notices/NoticeBoard").FirstWithin<PopUpCenter>()!;
        Assert.That(center.PopUp("Early", "", "ok", null), Is.False, "the template is on its way");
        game.Step(0.5f);

        var said = new List<string>();
        Assert.That(center.PopUp("One", "?", "no", "yes", () => said.Add("yes"), () => said.Add("no")) && center.PopUp("Two", "!", "ok", () => said.Add("ok")));
        game.Step(0.5f);
        var (one, two) = (center.owner.children[0].Get<PopUpUI>()!, center.owner.children[1].Get<PopUpUI>()!);
        Assert.That((one.owner.At("Background/Interaction/Cancel").active, two.owner.At("Background/Interaction/Cancel").active), Is.EqualTo((true, false)));
        one.OnCancelButtonClicked();
        one.OnOkayButtonClicked();
        game.Step(0.5f);
        Assert.That((one.owner.active, scene.isPause, center.owner.Get<Image>()!.enabled), Is.EqualTo((false, true, true)));
        two.OnOkayButtonClicked();
        game.Step(0.5f);
        Assert.That((scene.isPause, center.owner.Get<Image>()!.enabled), Is.EqualTo((false, false)));
        Assert.That(said, Is.EqualTo(["no", "ok"]), "the first answer counts");

        center.PopUp("Three", "", "ok", null);
        game.Step(0.5f);
        Assert.That((center.owner.children.Count, two.owner.active, two.owner.Get<CanvasGroup>()!.alpha), Is.EqualTo((2, true, 1)), "used again");
        two.OnOkayButtonClicked();
        Assert.That(said, Has.Count.EqualTo(2), "its old answer is forgotten");
    }

    [Test]
    public void NoticesFadeInAndLeadOut()
    {
        Scene scene = new();
        new SceneObject("scene").Add(scene);
        scene.CoreStart();
        var notice = Board("ui/notices/MissionComplete");
        Assert.That(notice.active, Is.False, "it waits");
        notice.SetActive(true);
        game.Step(0.2f);
        Assert.That(notice.Get<CanvasGroup>()!.alpha, Is.EqualTo(0.5f).Within(0.1f));
        notice.At("Background/Okay").Get<Button>()!.Click();
        game.Step(0.5f);
        Assert.That(Log.Errors, Is.Empty);
    }

    [TestCase(0, 0, 5, false, TestName = "Ahead")]
    [TestCase(0, 5, 0, true, TestName = "On the right")]
    [TestCase(0, 0, -5, true, TestName = "Behind")]
    [TestCase(20, 0, 5, false, TestName = "A little aside")]
    public void WhatIsOutOfSightIsPointedOut(float turned, float x, float z, bool isShown)
    {
        var eye = new SceneObject("eye") { angles = new(0, turned, 0) };
        eye.Add<Camera>();
        eye.Add<MainCamera>();
        Board("ui/notices/NoticeBoard");
        var thing = new SceneObject("thing") { position = new(x, 0, z) };
        var sign = new DirectionIndicator { image = Assets.Find<Picture>("icons/tree") };
        thing.Add(sign);
        game.Step(0.5f);
        Assert.That(sign.icon!.owner.active, Is.EqualTo(isShown));
        thing.SetActive(false);
        Assert.That(sign.icon.owner.active, Is.False);
        thing.SetActive(true);
        Assert.That(sign.icon.owner.active, Is.EqualTo(isShown));
    }
}
