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
        Hud.StopListening();
        TouchManager.Here?.OnTouchEnded += Hud.Tapped;
    }

    void HideAllBattleUI()
    {
        BattleUI.Here?.Hide(0.3f);
        BattleMenuUI.Here?.Hide(0.3f);
        GameUI.Here?.Hide(0.3f);
        Hud.StopListening();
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
        var screen = BattleUI.Instance;
        if (Playing?.objectives?.objectiveType == AdventureScene_Objective.Type.KillAllMonster) screen.UpdateKillAllMonsterObjective(true);
        screen.SetCompleted(true);
    }

    void ProgressKillTargetMonster(string name, int done, int target) => BattleUI.Instance.UpdateKillMonsterObjective(name, done, target);
    void ProgressGetTargetItem(string itemName, int done, int target) => BattleUI.Instance.UpdateGetItemObjective(itemName, done, target);
    void ProgressFinishedEvent(string key, int done, int target) => BattleUI.Instance.UpdateFinishEventObjective(key, done, target);
    void PopupDead() => BattleFailUI.Instance.Show(false);
    void EventFailed() => BattleFailUI.Instance.Show(false);
    void OnClickedWithShootingProps() => BattleUI.Instance.battleControl.Shake();

    void OnBackSpaceClick(GenericTouch touch)
    {
        if (cGestureTrace.Here is { isActive: true, isDragged: false } finger) AdventureAction.ClickOnEmptySpace(touch, isSlow: !finger.IsTap);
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
    public static IHud? Root => BaseUIController.HasInstance ? BattleUIController.Instance : UIController.Here;

    /// <summary>One for all adventures: the fingers outlive each of their roots, and a tap counts once.</summary>
    internal static void Tapped(GenericTouch touch) => Root?.OnBackSpaceClick(touch);
    internal static void StopListening() => TouchManager.Here?.OnTouchEnded -= Tapped;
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
