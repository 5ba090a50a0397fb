using System.Collections;

namespace Streetlore;

/// <summary>What an adventure tells the screens over it. Both roots that a scene can have follow the same rules.</summary>
public interface IHud
{
    static mAdventureData? Playing => mAdventureData.CurrentAdventureData;

    // ---- what the root itself answers

    /// <summary>Whether this root shows the hotbar and the goals also for an adventure that asks for a bare picture.</summary>
    bool alwaysShowsBattle => false;
    Routine StartRoutine(IEnumerator steps);

    // ---- the rules

    void ResetAndShowBattleUI()
    {
        if (Adventure.isInStreet) BattleUI.Instance.Show(MainSceneCore.hereData!);
        else if (Playing is { } adventure && (alwaysShowsBattle || adventure.data?.hideBattleUI != true)) BattleUI.Instance.Show(adventure);
        GameUI.Instance.Show(0.3f);
        TouchManager.Here?.OnTouchEnded += OnBackSpaceClick;
    }

    void HideAllBattleUI()
    {
        BattleUI.Here?.Hide(0.3f);
        BattleMenuUI.Here?.Hide(0.3f);
        GameUI.Here?.Hide(0.3f);
        TouchManager.Here?.OnTouchEnded -= OnBackSpaceClick;
    }

    void Perform()
    {
        ResetAndShowBattleUI();
        StartRoutine(BattleStartUI.Instance.Show());
    }

    void UpdateScore(int currentScore) => BattleUI.Instance.UpdateScore(currentScore);
    void UpdateTimeCount(int time) => BattleUI.Instance.UpdateTimer(time);
    void HideTimeCounter() => BattleUI.Instance.HideTimer();

    void TimeLimitedAdventuredEnd()
    {
        var goal = cAdventureObjective.Instance;
        if (!goal.data.isTimeLimited) return;
        if (!goal.objectiveCompleted) BattleFailUI.Instance.Show(true);
        else EndGame();
    }

    void EndGame()
    {
        if (Adventure.isInStreet) MainSceneCore.Handle!.RequestEndAdventureHere();
        else VogECS_Core.CallToEndGame();
    }

    void ReportObjectiveComplete()
    {
        if (Adventure.isInStreet) return;
        if (Playing?.objectives?.objectiveType == AdventureScene_Objective.Type.KillAllMonster) BattleUI.Instance.UpdateKillAllMonsterObjective(true);
        BattleUI.Instance.SetCompleted(true);
    }

    void ProgressKillTargetMonster(string monsterName, int doneAmount, int targetAmount) => BattleUI.Instance.UpdateKillMonsterObjective(monsterName, doneAmount, targetAmount);
    void ProgressGetTargetItem(string itemName, int doneAmount, int targetAmount) => BattleUI.Instance.UpdateGetItemObjective(itemName, doneAmount, targetAmount);
    void ProgressFinishedEvent(string triggerKey, int doneAmount, int targetAmount) => BattleUI.Instance.UpdateFinishEventObjective(triggerKey, doneAmount, targetAmount);
    void PopupDead() => BattleFailUI.Instance.Show(false);
    void EventFailed() => BattleFailUI.Instance.Show(false);
    void OnClickedWithShootingProps() => BattleUI.Instance.battleControl.Shake();

    void OnBackSpaceClick(GenericTouch touch)
    {
        if (cGestureTrace.HasInstance && cGestureTrace.Instance is { isActive: true, IsShortTap: true }) AdventureAction.ClickOnEmptySpace(touch);
    }

    // ---- told to every root; these two read the adventure's record by themselves when they show it

    void InitTimeCount(int startTime) { }
    void SceneNeedDisplayScore() { }
    void SetKillAllMonster() { }
    void SetCollectTargetItem(List<mObjectiveTargetItem> itemNames) { }
    void SetKillTargetMonster(List<mObjectiveTargetItem> monsterName) { }
    void TellCompleteSetup() { }
    void TurnOnAllLayer() { }
}

public static class Hud
{
    /// <summary>The scene's own canvas when it has one, else the screens' manager.</summary>
    public static IHud? Root => BaseUIController.HasInstance ? BattleUIController.Instance : UIController.HasInstance ? UIController.Instance : null;
}

partial class UIController : IHud;

public class BattleUIController : BaseUIController, IHud
{
    public new static BattleUIController? Instance => BaseUIController.HasInstance ? BaseUIController.Instance as BattleUIController : null;
    public bool isAdventureHere => Adventure.isInStreet;
    public bool alwaysShowsBattle => true;
    public void AssignWayPoint(cWayPoint wp) { }
}

public sealed class MainUIController : BattleUIController;

/// <summary>Holds what marks things of the scene.</summary>
public sealed class GameUI : BaseUI<GameUI> { public SceneObject lockMarkLayer = null!; }
