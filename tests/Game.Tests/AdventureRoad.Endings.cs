/*
 * Tests the films at both ends of a stage. Win completes the objective by hand and ends the game,
 * which starts the telling; SecondsUntil then measures how long the results take. A story may be
 * told in full, told more shortly on a second visit, or broken off by a tap, a lost teller or a
 * defeat. The last test follows a big monster's entrance, which is shown at the first real visit
 * and not at the next.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>Short films: a big worry comes in, and somebody tells how a stage ended before its results are shown.</summary>
partial class AdventureRoad
{
    /// <summary>
    /// Leaves out the playing: the objective is set and the kill reported before EndGame, which
    /// needs to find the stage already won. The short step lets the film begin, so callers can look
    /// at it at once.
    /// </summary>
    void Win(string stage)
    {
        Begin(stage);
        cAdventureObjective.Instance.objectiveCompleted = true;
        PlayerActionRecord.ReportCompleteKillTargetMonster();
        Hud.Root!.EndGame();
        game.Step(0.1f);
    }

    /// <summary>
    /// Counts from the moment of the call and not from the end of the stage: after Win, 0.1 seconds
    /// have already gone by.
    /// </summary>
    float SecondsUntil(Func<bool> done, string what)
    {
        var start = Host.Current.time;
        game.Until(done, what);
        return Host.Current.time - start;
    }

    /// <summary>
    /// Looked up at each use, and First throws in a stage without a story part, so this is only for
    /// stages that have one.
    /// </summary>
    static cPropPart Teller => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName.StartsWith("story_"));
    static string? EndingToTell => Teller.CurrentPartStatus.key;
    /// <summary>
    /// The page may exist before it shows anything, so its content has to be active as well.
    /// </summary>
    static bool AreResultsComing => BattleCompleteUI.HasInstance && BattleCompleteUI.Instance.content!.owner.active;

    [Test]
    public void AStoryIsToldToItsEndAndShorterTheNextTime()
    {
        using (game = new Headless())
        {
            Win("lantern_alley");
            game.Step(1);
            Look("story-ends");
            game.Until(() => ViewModel.Instance.GetPlayerItemCount("item-memory_lantern_alley") == 1, "what was won");
            Assert.That(StageEnding.isTelling, "it is safe before all is told");
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.InRange(1, 6));
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            VogECS_Core.OnEndGameCallBack();
            // The scene's name alone isn't enough; the transit must be over too before the next
            // stage is entered.
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");

            game.Run(() => Enter("lantern_alley"));
            game.Until(() => AdventureSceneCore.IsReady() && !VogECS_Core.Instance.isPause, "the second visit");
            cAdventureObjective.Instance.objectiveCompleted = true;
            // Ended directly and not through Win, so the time below starts with the film itself.
            // It has to last about 3 seconds.
            Hud.Root!.EndGame();
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.InRange(2.5f, 3.5f));
        }
    }

    /// <summary>A finger that goes on looking around doesn't mean the film that has begun under it.</summary>
    [Test]
    public void WhoLooksAroundSeesHowTheStoryEnds()
    {
        using (game = new Headless())
        {
            Win("lantern_alley");
            game.Step(1);
            // The drag and the tap begin at the same point, so it is the movement of 150 to the
            // right that decides whether the film goes on.
            game.Drag(new(100, 300), new(250, 300));
            Assert.That(StageEnding.isTelling);
            game.Tap(new Vector2(100, 300));
            Assert.That(StageEnding.isTelling, Is.False);
        }
    }

    /// <summary>Grandpa Mo names the next story and what it takes, also once nobody is a beginner any more.</summary>
    [Test]
    public void WhoeverHasCalmedTheKingHearsWhereToGoNext()
    {
        using (game = new Headless())
        {
            Win("night_market");
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            VogECS_Core.OnEndGameCallBack();
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            Assert.That(ViewModel.Instance.player!.tutorialData.Get<int>("HomeUI"), Is.EqualTo(8));
        }
    }

    /// <summary>
    /// The test below runs once for each of these: a tap on the screen, a teller who is destroyed,
    /// and a last blow that falls together with the victory.
    /// </summary>
    public enum Interruption { Tap, NothingLeftOfIt, LostInTheSameMoment }

    /// <summary>Whatever becomes of the film, nobody loses what they have won.</summary>
    [Test]
    public void TheResultsComeAtOnceWhenAStoryIsInterrupted([Values] Interruption by)
    {
        using (game = new Headless())
        {
            if (by == Interruption.LostInTheSameMoment)
            {
                Begin("lantern_alley");
                // The damage and the completed objective are both set before the game takes
                // another step, so defeat and victory meet. The player sees the page of defeat,
                // and going back from it must still bring the results.
                Pool.AddEntity("a last blow").AddComponent<flagPlayerGetHurt>().damage = 1000;
                cAdventureObjective.Instance.objectiveCompleted = true;
                game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of all health");
                game.Tap("back");
            }
            else Win("lantern_alley");
            if (by == Interruption.Tap) game.Tap(Device.Current.size / 2);
            if (by == Interruption.NothingLeftOfIt) Teller.Prop.root!.Destroy();
            // An untouched film may take several seconds, so less than half a second shows that it
            // was really cut short.
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.LessThan(0.5f));
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            Assert.That(MovieUI.HasInstance && MovieUI.Instance.isActive, Is.False, "the bars have gone");
            Assert.That(TouchManager.Instance.enabled);
        }
    }

    /// <summary>The eye follows whoever flies, and ends where play begins.</summary>
    [Test]
    public void ABigWorryComesInOnce()
    {
        void Arrive(string stage)
        {
            // The old stage may still count as ready while the new one is loading. Only a changed
            // Handle proves that the new one is there.
            var last = AdventureSceneCore.Handle;
            game.Run(() => Enter(stage));
            bool HasArrived() => AdventureSceneCore.Handle != last && AdventureSceneCore.IsReady();
            game.Until(() => HasArrived() && !QimSceneTransitHandler.Instance.loading, stage);
        }
        void Visit(string stage)
        {
            Arrive(stage);
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            TipsUI.Here?.OnPressClose();
            // Behind the banner or the tip comes either play or a film. The wait ends with both,
            // so the same helper serves stages with and without a big monster.
            game.Until(() => !VogECS_Core.Instance.isPause || FilmUI.HasInstance, "play, or somebody big");
            game.Step(0.2f);
        }
        // The language is fixed because the monster's title is compared in English.
        using (Begin(LocalizationService.LanguageType.en))
        {
            Visit("lantern_alley");
            Assert.That(FilmUI.HasInstance, Is.False, "slimes are not that important");
            // Arrive returns before the banner is over, so the stage is left before its film. That
            // visit must not use up the first showing, which the next line expects to see.
            Arrive("kettle_temper");                        // and away again, before anybody has come in
            Visit("kettle_temper");
            Assert.That(FilmUI.Instance.titleText.text, Is.EqualTo("Sir Whistlepot"));
            // Read while the film is on, and compared once play begins: the clock of the stage has
            // to stand still in between.
            var left = cAdventureObjective.Instance.remainTime;
            Assert.That(SecondsUntil(() => !VogECS_Core.Instance.isPause, "play"), Is.InRange(3, 4));
            Assert.That(cAdventureObjective.Instance.remainTime, Is.EqualTo(left).Within(0.1f), "nobody loses time by watching");
            var kettle = Camera.Main!.OnScreen(Pool.GetAccessComponentList<cMonster>().Single().core.uiPos.worldPosition);
            // The monster must end within a tenth of the screen's width from the middle: on a
            // width of 400, between 160 and 240.
            Assert.That(MathF.Abs(kettle.X / Device.Current.size.X - 0.5f), Is.LessThan(0.1f));
            Visit("kettle_temper");
            Assert.That(FilmUI.HasInstance, Is.False, "who tries once more wants to play");
        }
    }
}
