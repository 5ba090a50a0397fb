namespace Streetlore;

public sealed class sSetupAdventureRecord : ECS_Systems
{
    public override void Excute()
    {
        PlayerActionRecord.InitActionRecord();
        PlayerStageRecord.InitActionRecord();
        if (mAdventureData.CurrentAdventureData?.savedCookies?.d is { } known) PlayerStageRecord.LoadLastGameRecord(known);
    }
}

/// <summary>The report goes before the end: nothing is left for this one.</summary>
public sealed class sEndSceneReportAdventureRecord : ECS_Systems { public override void Excute() { } }

public static class ReportEndGameToServer
{
    public static void Action()
    {
        if (Adventure.isInStreet)
        {
            ViewModel.Instance.AdventureHereEndGame(PlayerActionRecord.EndAndReportActionRecord(), result =>
            {
                if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
                MainSceneCore.Handle!.OnCallBackFromReportToServerForAdventureHere();
            }, refused: () => MainSceneCore.Handle?.OnCallBackFromReportToServerForAdventureHere());
            MainSceneCore.Handle!.StartLeaveAdventureHere();
            return;
        }
        var (adventure, lesson) = (mAdventureData.CurrentAdventureData!, SceneTutorialInformation.Instance);
        lesson.Reset();
        if (adventure.data is { isTutorial: true } data) (lesson.isTutorial, lesson.toTutorialLevel, lesson.tutorialData) = (true, data.tutorialLevel, data.tutorialData);
        var report = PlayerActionRecord.EndAndReportActionRecord();
        if (cAdventureObjective.Instance.objectiveCompleted)
        {
            BattleCompleteUI.Instance.Show(report, lesson);
            return;
        }
        var core = VogECS_Core.Instance;
        void Leave() { if (core.IsAlive()) core.EndGameCallBack(); }       // the player may be in another scene by now
        Cover.Over<mEndGameResult>(next => ViewModel.Instance.PoiEndGame(report, next, cAdventureScene.Instance.score, cAdventureScene.Instance.stepData, null, adventure.pointID, Leave), result =>
        {
            if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
            Leave();
        });
    }
}
