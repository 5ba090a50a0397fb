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

/// <summary>How far the player's training goes with the running stage.</summary>
public sealed class SceneTutorialInformation
{
    public static readonly SceneTutorialInformation Instance = new();

    public bool isTutorial;
    public int toTutorialLevel;
    public JsonObject? tutorialData;

    /// <summary>What a lesson could teach, as a list of its own; the server's table is passed on unread.</summary>
    public sealed class TutorialData { public List<Data> dataSet = []; }
    public sealed class Data { public string k = ""; public int v; }

    public void Reset() => (isTutorial, toTutorialLevel, tutorialData) = (false, 0, null);
}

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
            }, onClose: () => MainSceneCore.Handle?.OnCallBackFromReportToServerForAdventureHere());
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
