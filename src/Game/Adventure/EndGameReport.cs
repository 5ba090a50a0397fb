/*
 * Prepares the records when an adventure is set up and, when it ends, closes the action record and
 * passes the report on. ReportEndGameToServer.Action chooses the route: street first, then a
 * completed objective, then a loss. A street report is sent while the way out already begins,
 * whereas a loss waits for its answer before leaving.
 */
namespace Streetlore;

public sealed class sSetupAdventureRecord : ECS_Systems
{
    public override void Excute()
    {
        PlayerActionRecord.InitActionRecord();
        PlayerStageRecord.InitActionRecord();
        // Must follow the two resets above, which would otherwise clear what is loaded here.
        // Without saved data the stage record stays fresh.
        if (mAdventureData.CurrentAdventureData?.savedCookies?.d is { } known) PlayerStageRecord.LoadLastGameRecord(known);
    }
}

/// <summary>The report goes before the end: nothing is left for this one.</summary>
public sealed class sEndSceneReportAdventureRecord : ECS_Systems { public override void Excute() { } }

public static class ReportEndGameToServer
{
    public static void Action()
    {
        // The record is closed once, before the choice, so whichever route is taken gets the same
        // finished report.
        var report = PlayerActionRecord.EndAndReportActionRecord();
        if (Adventure.isInStreet) TellOfStreet(report);
        else if (cAdventureObjective.Instance.objectiveCompleted) BattleCompleteUI.Instance.Show(report, Lesson());
        else TellOfLoss(report);
    }

    /// <summary>The way back to the map goes on whatever the server says.</summary>
    static void TellOfStreet(PlayerActionReport report)
    {
        var core = MainSceneCore.Handle!;
        ViewModel.Instance.AdventureHereEndGame(report, result =>
        {
            if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
            core.OnCallBackFromReportToServerForAdventureHere();
        }, onError: core.OnCallBackFromReportToServerForAdventureHere);
        core.StartLeaveAdventureHere();
    }

    /// <summary>What the server wants to know of a stage that teaches.</summary>
    static SceneTutorialInformation Lesson()
    {
        var lesson = SceneTutorialInformation.Instance;
        // The instance is shared, so values from an earlier stage have to go first. A stage that
        // doesn't teach returns it in this reset state.
        lesson.Reset();
        if (mAdventureData.CurrentAdventureData!.data is not { isTutorial: true } data) return lesson;
        lesson.isTutorial = true;
        lesson.toTutorialLevel = data.tutorialLevel;
        lesson.tutorialData = data.tutorialData;
        return lesson;
    }

    static void TellOfLoss(PlayerActionReport report)
    {
        // Taken before the request, because the answer comes later and the current scene may have
        // changed by then.
        var (core, scene) = (VogECS_Core.Instance, cAdventureScene.Instance);
        var place = mAdventureData.CurrentAdventureData!.pointID;
        void Leave() { if (core.IsAlive()) core.EndGameCallBack(); }       // the player may be in another scene by now
        void Ask(Action<mEndGameResult> next)
            => ViewModel.Instance.PoiEndGame(report, next, scene.score, scene.stepData, null, place, Leave);

        Cover.Over<mEndGameResult>(Ask, result =>
        {
            if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
            Leave();
        });
    }
}
