namespace Streetlore.Tests;

/// <summary>Short films: a big worry comes in, and somebody tells how a stage ended before its results are shown.</summary>
partial class AdventureRoad
{
    void Win(string stage)
    {
        Begin(stage);
        cAdventureObjective.Instance.objectiveCompleted = true;
        PlayerActionRecord.ReportCompleteKillTargetMonster();
        Hud.Root!.EndGame();
        game.Step(0.1f);
    }

    float SecondsUntil(Func<bool> done, string what)
    {
        var start = Host.Current.time;
        game.Until(done, what);
        return Host.Current.time - start;
    }

    static cPropPart Teller => Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName.StartsWith("story_"));
    static string? EndingToTell => Teller.CurrentPartStatus.key;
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
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.InRange(1, 5));
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            VogECS_Core.OnEndGameCallBack();
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");

            game.Run(() => Enter("lantern_alley"));
            game.Until(() => AdventureSceneCore.IsReady() && !VogECS_Core.Instance.isPause, "the second visit");
            cAdventureObjective.Instance.objectiveCompleted = true;
            Hud.Root!.EndGame();
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.InRange(2.5f, 3.5f));
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }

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
                Pool.AddEntity("a last blow").AddComponent<flagPlayerGetHurt>().damage = 1000;
                cAdventureObjective.Instance.objectiveCompleted = true;
                game.Until(() => BattleFailUI.HasInstance && BattleFailUI.Instance.isActive, "the end of all health");
                game.Tap("back");
            }
            else Win("lantern_alley");
            if (by == Interruption.Tap) game.Tap(Device.Current.size / 2);
            if (by == Interruption.NothingLeftOfIt) Teller.Prop.root!.Destroy();
            Assert.That(SecondsUntil(() => AreResultsComing, "the results"), Is.LessThan(0.5f));
            game.Until(() => NewBattleResultUI.HasInstance, "the server's answer");
            Assert.That(MovieUI.HasInstance && MovieUI.Instance.isActive, Is.False, "the bars have gone");
            Assert.That(TouchManager.Instance.enabled);
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
