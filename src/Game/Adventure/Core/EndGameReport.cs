/*
 * Starts the records of an adventure and hands them in at its end. With a SceneController the
 * report goes out and leaving starts outside the callback; otherwise a completed objective passes
 * it to BattleCompleteUI, and an uncompleted one sends it from here behind the loading screen.
 */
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

public static class ReportEndGameToServer
{
    public static void Action()
    {
        if (SceneController.HasInstance)
        {
            ViewModel.Instance.AdventureHereEndGame(PlayerActionRecord.EndAndReportActionRecord(), result =>
            {
                if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
                MainSceneCore.Handle!.OnCallBackFromReportToServerForAdventureHere();
            });
            MainSceneCore.Handle!.StartLeaveAdventureHere();
            return;
        }
        var (adventure, lesson) = (mAdventureData.CurrentAdventureData!, SceneTutorialInformation.Instance);
        // The lesson is one shared instance, so values from an earlier tutorial would otherwise
        // reach BattleCompleteUI.
        lesson.Reset();
        if (adventure.data is { isTutorial: true } data) (lesson.isTutorial, lesson.toTutorialLevel, lesson.tutorialData) = (true, data.tutorialLevel, data.tutorialData);
        var report = PlayerActionRecord.EndAndReportActionRecord();
        if (cAdventureObjective.Instance.objectiveCompleted)
        {
            BattleCompleteUI.Instance.Show(report, lesson);
            return;
        }
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.PoiEndGame(report, result =>
        {
            // Pairs with Show(1) above and comes first, so the loading screen is told to hide
            // before skill gains show and the end callback runs.
            LoadingUI.Instance.Hide(1);
            if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
            VogECS_Core.OnEndGameCallBack();
        }, cAdventureScene.Instance.score, cAdventureScene.Instance.stepData, null, adventure.pointID);
    }
}
