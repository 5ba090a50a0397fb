/*
 * Plays small games by stepping the game's clock and checks counts, places and the message a part
 * is left with. Waves and the walker are built from bare scene objects by Thing, dodging reads its
 * stage from a JSON record that Dodge writes, and the trolley and the gulls come from Content. Say
 * sends the messages that start things, and part.monoMessageToPart holds the outcome, null as long
 * as nothing is decided. Many steps end just before or after a limit in the game's data, so a
 * changed wait time needs a changed step.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The small games beside the story: waves on a path, a road to cross, shells to dodge, a crowd with presents.</summary>
public class SideGameRules : PropTest
{
    /// <summary>
    /// Adds the parts in the order given; the walker below is listed after the body and collider it
    /// works with.
    /// </summary>
    static SceneObject Thing(string name, params Behaviour[] parts)
    {
        var made = new SceneObject(name);
        foreach (var part in parts) made.Add(part);
        return made;
    }

    // ---- waves

    TowerDefenseController Waves(Action<TowerDefenseController>? fill = null)
    {
        // The template is switched off so that it is no enemy itself, and fill runs before the
        // controller enters the scene, so settings such as maxEnemies hold from its first step.
        var enemy = Thing("enemy", new TD_Enemy());
        enemy.SetActive(false);
        var waves = new TowerDefenseController { startPoint = Thing("start"), enemyTemplate = enemy };
        fill?.Invoke(waves);
        Thing("waves", waves);
        game.Step(0.02f);
        return waves;
    }

    [Test]
    public void FiveWavesComeOneAfterTheOther()
    {
        var waves = Waves();
        game.PressKey(Key.S);
        var sizes = new List<int>();
        for (var wave = 1; wave <= 5; wave++)
        {
            // Twelve seconds bring out the whole wave, and it stays in progress because its
            // enemies are still there. Wave n has n + 4 of them, from 5 up to 9.
            game.Step(12);
            Assert.That((waves.currentWave, waves.isWaveInProgress), Is.EqualTo((wave, true)), "nobody has left yet");
            sizes.Add(waves.activeEnemies.Count);
            foreach (var enemy in waves.activeEnemies) enemy.Destroy();
            // A short step lets the controller notice the empty path; the ten seconds after it
            // cover the pause before the next wave. After the fifth there is none to wait for, and
            // the end must show at once.
            game.Step(0.1f);
            if (wave < 5) game.Step(10);
        }
        Assert.That((waves.isStart, waves.isEnd), Is.EqualTo((false, true)));
        Assert.That(sizes, Is.EqualTo(new[] { 5, 6, 7, 8, 9 }));
    }

    [Test]
    public void AFullPathHoldsTheRestBackAndANewGameBeginsAtOne()
    {
        var waves = Waves(waves => waves.maxEnemies = 3);
        waves.StartGame();
        game.Step(8);
        // The first wave has five enemies: three fill the path and two wait. Once the three are
        // gone, the two follow and none remains.
        Assert.That((waves.currentEnemies, waves.enemiesRemainingInWave), Is.EqualTo((3, 2)));
        foreach (var enemy in waves.activeEnemies) enemy.Destroy();
        game.Step(3);
        Assert.That((waves.currentEnemies, waves.enemiesRemainingInWave), Is.EqualTo((2, 0)), "those who waited come after all");
        // Restarted with two enemies still on the path. Half a second later there must be just
        // one: the old two no longer count, and a spawner left over from the first game would have
        // added another.
        waves.StartGame();
        game.Step(0.5f);
        Assert.That((waves.currentWave, waves.currentEnemies), Is.EqualTo((1, 1)), "one spawner is at work");
        // The end stops the spawner but does not take away the enemy already there, so the count
        // stays at 1 and does not fall to 0.
        waves.GameOver();
        game.Step(3);
        Assert.That(waves.currentEnemies, Is.EqualTo(1));
    }

    /// <summary>The buttons go with the game, also under a finger that is on its way.</summary>
    [Test]
    public void WhoIsDraggedWhenTheGameEndsGoesWithIt()
    {
        Thing("eye", new Camera());
        var helper = Thing("tiger");
        helper.SetActive(false);
        var button = Content.Current["ui/kit/RoundButton"].Make(game.canvas.owner);
        button.Add(new TD_UnitButton { unitTemplate = helper });
        game.Step(0.1f);
        var place = button.rect!.OnScreen(0.5f, 0.5f);
        game.Press(place);
        game.host.fingers.Move(0, place + new Vector2(0, 60));
        game.Step(0.1f);
        // Searches the scene anew at each call. The name with "(Clone)" leaves out the template,
        // which is called plain "tiger".
        SceneObject[] Dragged() => [.. game.All("tiger(Clone)")];
        Assert.That(Dragged(), Has.Length.EqualTo(1));
        // The button goes before the finger is lifted, so the dragged copy has to vanish without
        // the usual end of a drag.
        button.SetActive(false);
        game.Lift();
        game.Step(0.1f);
        Assert.That(Dragged(), Is.Empty);
    }

    /// <summary>What is eaten is eaten: the guests who are still on their way are worth nothing any more.</summary>
    [Test]
    public void WhoHasLostTheSnacksGainsNothingAfterwards()
    {
        var trolley = Content.Current["props/DimSumWatch"].Make(thing).GetAllComponents<SnackTrolley>().Single();
        trolley.Setup(part);
        game.Step(0.1f);
        trolley.game.StartGame();
        trolley.OnUpdate(0.02f);
        trolley.Laugh(20);
        while (trolley.game.isStart) trolley.Lose();
        // Updated once by hand so that the trolley can report the loss before the guests laugh
        // again. The score must stay at 0 although Laugh(20) was called both before and after it.
        trolley.OnUpdate(0.02f);
        trolley.Laugh(20);
        Assert.That((part.monoMessageToPart, cAdventureScene.Instance.score), Is.EqualTo(("eaten", 0)));
    }

    // ---- dodging

    Prop_Tiv_Halloween_Stage7_MrDorvel Dodge(string record)
    {
        // Sets the stage up without starting it; that takes the message "go". The player object is
        // the one that moves, the look object the one that turns, and the Canvas is a bare object
        // whose active flag tells whether the buttons are up.
        var file = Path.Combine(game.host.device.dataFolder, "dodge.json");
        File.WriteAllText(file, record);
        var (who, look) = (Thing("player"), new Animator());
        return React<Prop_Tiv_Halloween_Stage7_MrDorvel>("go",
            stage => (stage.txt, stage.player, stage.playerObj, stage.ani, stage.Canvas, stage.emenyContent) = (new(file), who,
                Thing("look", look), look, Thing("buttons"), Thing("gulls")));
    }

    [Test]
    public void DodgingIsWonWhenTheLastWaveIsOver()
    {
        var stage = Dodge("""{ "playerHp": 3, "playerSpeed": 4, "startTime": 2, "emenyGp": [{ "waitTime": 5, "emeny": [] }, { "waitTime": 5, "emeny": [] }, { "waitTime": 8, "emeny": [] }] }""");
        Say("go");
        // The start time and the three waits make 2 + 5 + 5 + 8 = 20 seconds. At 19.8 nothing is
        // decided, at 20.2 the game is won and the buttons are gone.
        game.Step(19.8f);
        Assert.That((part.monoMessageToPart, stage.Canvas.active), Is.EqualTo(((string?)null, true)));
        game.Step(0.4f);
        Assert.That((part.monoMessageToPart, stage.Canvas.active), Is.EqualTo(("TriggerWin", false)));
    }

    [Test]
    public void WhoIsHitTooOftenHasLostAndStaysSo()
    {
        var stage = Dodge("""{ "playerHp": 3, "playerSpeed": 4, "startTime": 0, "emenyGp": [{ "waitTime": 1, "emeny": [] }] }""");
        Say("go");
        var words = new List<string?>();
        for (var hit = 0; hit < 3; hit++)
        {
            // No step lies between the blows, so Hurt itself has to send "TriggerLose" when the
            // third takes the last of 3 points.
            stage.Hurt(1);
            words.Add(part.monoMessageToPart);
        }
        // Goes past the one second after which the only wave would have been won.
        game.Step(2);
        Assert.That((words, part.monoMessageToPart), Is.EqualTo((new List<string?> { null, null, "TriggerLose" }, "TriggerLose")),
            "a win that comes later changes nothing");
    }

    [Test]
    public void ANewGameOfDodgingBeginsUnderAnEmptySky()
    {
        var chips = Content.Current["props/NoGulls"].Make(thing);
        var stage = chips.Get<Prop_Tiv_Halloween_Stage7_MrDorvel>()!;
        // Copied into a list first, so that the loop stands even if Setup adds or removes
        // behaviours.
        foreach (var reactor in chips.behaviours.OfType<PropMessageReactor>().ToList()) reactor.Setup(prop, part);
        Say("start");
        game.Until(() => stage.emenyContent.children.Count > 1, "the gulls");
        // This press is never let go in the test; the second "start" has to forget it, or the
        // player would drift.
        stage.LeftBtn(true);
        stage.Hurt(99);
        Say("lost");                                        // the buttons go, and nobody hears that this one is let go
        game.Step(3);
        Say("start");
        game.Step(0.1f);
        Assert.That((stage.emenyContent.children.Count, stage.playerHp), Is.EqualTo((0, stage.stage.playerHp)));
        // Put back to the middle, so that any movement in the next half second shows as an X other
        // than 0.
        stage.player.worldPosition = default;
        game.Step(0.5f);
        Assert.That(stage.player.worldPosition.X, Is.Zero, "nobody has pressed anything yet");
    }

    [Test]
    public void AKeyDoesWhatTheButtonWithItsArrowDoes()
    {
        // The start time of 9 outlasts the 5 seconds played below, so the game cannot end in
        // between.
        var stage = Dodge("""{ "playerHp": 3, "playerSpeed": 4, "startTime": 9, "emenyGp": [] }""");
        Say("go");
        (float X, float Turn) After(Action act, float seconds)
        {
            act();
            game.Step(seconds);
            return (MathF.Round(stage.player.worldPosition.X), MathF.Round(stage.playerObj.angles.Y));
        }
        // Speed 4 for half a second makes 2 units. Key.Left leads to negative X, and so does
        // RightBtn, whatever its name says.
        Assert.That(After(() => Device.Current.keyboard.Hold(Key.Left, true), 0.5f), Is.EqualTo((-2, -90)));
        Assert.That(After(() => Device.Current.keyboard.Hold(Key.Left, false), 0.5f), Is.EqualTo((-2, 220)));
        // Three seconds would carry the player from -2 to -14, but the track ends at -5. The
        // button stays down, so Key.Right has no effect until it is released; then half a second
        // leads back to -3.
        Assert.That(After(() => stage.RightBtn(true), 3), Is.EqualTo((-5, -90)), "the end of the track");
        Assert.That(After(() => Device.Current.keyboard.Hold(Key.Right, true), 0.5f), Is.EqualTo((-5, -90)), "the other way, too early");
        Assert.That(After(() => stage.RightBtn(false), 0.5f), Is.EqualTo((-3, 90)), "they look where they run");
    }

    // ---- the road

    [Test]
    public void ACountdownCountsOnceASecondHoweverOftenItIsAsked()
    {
        var ui = new OstrelvanUI { timer = 3 };
        thing.Add(ui);
        React<OstrelvanUITimer>("start", row => (row.ui, row.msg) = (ui, "timeUp"));
        React<OstrelvanUICombo>("home", row => row.ui = ui);
        React<OstrelvanUIHit>("hit", row => row.ui = ui);
        Say("start");
        // A second "start" may not add a second countdown: after 1.5 seconds the timer stands at
        // 2, where two would have left 1. At 3.2 seconds in all it has reached 0 and "timeUp" is
        // sent.
        Say("start");
        game.Step(1.5f);
        for (var i = 0; i < 5; i++) Say("home");
        Assert.That((ui.timer, ui.combo, part.monoMessageToPart), Is.EqualTo((2, 5, (string?)null)));
        Say("hit");
        game.Step(1.7f);
        Assert.That((ui.timer, ui.combo, part.monoMessageToPart), Is.EqualTo((0, 0, "timeUp")));
    }

    [Test]
    public void AWalkerWalksUntilSomethingHitsIt()
    {
        var floor = Thing("Floor", new Collider { shape = ColliderShape.Box, size = new(20, 0.2f, 20) });
        // The floor is 0.2 thick, so its top lies at 0; the duck, 0.4 high with its centre at
        // 0.25, drops the last 0.05.
        floor.worldPosition = new(0, -0.1f, 0);
        var (model, debris) = (Thing("model"),
            Thing("debris", new Engine.Body { mass = 0.5f }, new Collider { shape = ColliderShape.Ball, size = new(0.1f) }));
        debris.SetActive(false);
        var body = new Engine.Body { frozen = Freeze.Turn, friction = 0.1f };
        var walker = new OstrelAddForceOnColliderEnter { rigi = body, aniGo = model, particle = Thing("stars"), ani = new Animator(),
            ragDollGos = [debris], forward = 9, maxSpeed = 1 };
        var duck = Thing("duck", body, new Collider { shape = ColliderShape.Box, size = new(0.4f) }, walker);
        duck.worldPosition = new(0, 0.25f, 0);
        game.Step(3);
        Assert.That((duck.worldPosition.Z > 1, body.velocity.Length()), Is.EqualTo((true, 1f)).Within(0.3f), "as fast as it may");
        var friend = Thing("AdventurePlayer(Clone)", new Engine.Body { kinematic = true },
            new Collider { shape = ColliderShape.Box, size = new(0.4f) });
        // Two boxes of 0.4 touch when their centres are 0.4 apart, so the duck has only 0.1 to
        // walk before it meets the friend.
        friend.worldPosition = duck.worldPosition + new Vector3(0, 0, 0.5f);
        game.Step(1);
        Assert.That(walker.hited, Is.False, "the player does no harm");
        // Only the name changes, so it is the name that spares the player. As "Tram" the same box
        // makes the walker swap its model for the debris.
        friend.name = "Tram";
        game.Step(1);
        Assert.That((walker.hited, model.active, debris.active), Is.EqualTo((true, false, true)));
    }
}
