namespace Streetlore;

/// <summary>What a finished lesson unlocks, while its report is on the way.</summary>
public sealed class SceneTutorialInformation
{
    static SceneTutorialInformation? _instance;
    public static SceneTutorialInformation Instance => _instance ??= new();

    public bool isTutorial;
    public int toTutorialLevel;
    public JsonObject? tutorialData;

    public void Reset() => (isTutorial, toTutorialLevel, tutorialData) = (false, 0, null);
    public JsonObject? ToBody() => isTutorial ? new() { ["tutorialLevel"] = toTutorialLevel, ["tutorialData"] = tutorialData } : null;
}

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
    /// <summary>What follows a street adventure on the map.</summary>
    public static Action? LeaveStreet, StreetAnswered;

    public static void Action()
    {
        if (SceneController.HasInstance)
        {
            var street = PlayerActionRecord.EndAndReportActionRecord().ToBody();
            ViewModel.Instance.AdventureHereEndGame(MainSceneCore.Handle!.hereData!, street, result =>
            {
                if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
                StreetAnswered?.Invoke();
            });
            LeaveStreet?.Invoke();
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
        LoadingUI.Instance.Show(1);
        ViewModel.Instance.PoiEndGame(report.ToBody(), result =>
        {
            LoadingUI.Instance.Hide(1);
            if (result.skills.Count > 0) StatUpUI.Instance.Show(result.skills);
            VogECS_Core.OnEndGameCallBack();
        }, cAdventureScene.Instance.score, StepData(), null, adventure.pointID);
    }

    public static JsonObject? StepData() => cAdventureScene.HasInstance && cAdventureScene.Instance.stepData is { } step
        ? new() { ["nextStep"] = step.nextStep, ["time"] = step.time, ["timeType"] = step.timeType, ["dayHour"] = step.dayHour } : null;
}
