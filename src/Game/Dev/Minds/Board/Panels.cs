/*
 * Builds the panels that edit a monster's mind: one for a status, one for a transition, one for
 * the groups. A view creates its panel in the constructor, fills it from UIData_Runtime and hands
 * the runtime's setter to the lines, together with a number as text that names the line. The first
 * two select their object in the runtime before they read it; their RemoveView finishes open
 * input, unselects, drops the key handler and destroys the panel. A null _view means that the
 * panel is closed.
 */
using System.Globalization;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

/// <summary>The fields of a status, at the right edge.</summary>
public sealed class UIView_Status
{
    readonly UIData_Runtime _runtime;
    /// <summary>
    /// Kept for CheckIfNeededToHide, which is given ids and not statuses.
    /// </summary>
    readonly string _showingStateUiID;
    UI_StatusPanel? _view;

    public UIView_Status(UIData_Runtime runtime, string uiID)
    {
        (_runtime, _showingStateUiID) = (runtime, uiID);
        // Selection comes first because SelectedStatus is read below and again in Refresh. If
        // there is none, the panel still opens, but its lines are not filled.
        runtime.SelectStatus(uiID);
        _view = UI_StatusPanel.CreateInstance(UiRoot.Current.owner);
        Panels.PutRight(_view);
        if (runtime.SelectedStatus is { } status)
        {
            InitStatusValue(status);
            InitActionType(status);
        }
        Refresh();
        _view.m_button_exit.Only(RemoveView);
        // RemoveView takes this handler off again; otherwise the root would hold on to the closed
        // view and call it at each key.
        UiRoot.Current.KeyDown += OnKeyDown;
    }

    void InitStatusValue(UIData_Status status)
    {
        Action<string, string> set = _runtime.OnSetStatusValue;
        // The number after the value goes to OnSetStatusValue with a change and tells which field
        // is meant, so it must match the line. 2, 5, 11 and 15 are missing here: the first is a
        // combo box filled by InitActionType, the others are lists filled by Refresh.
        _view!.m_line_0.Init(status.key ?? "", "0", set);
        _view.m_line_1.Init(Panels.Text(status.damageTakeInc), "1", set);
        _view.m_line_3.Init($"{status.actionToTakeValue}", "3", set);
        _view.m_line_4.Init($"{status.actionToTakeValueForRandom}", "4", set);
        _view.m_line_6.Init($"{status.animationSkillIdOnEnterStatus}", "6", set);
        _view.m_line_7.Init(status.animationTriggerOnEnterStatus ?? "", "7", set);
        _view.m_line_8.Init(status.animationResetTriggerOnEnterStatus ?? "", "8", set);
        _view.m_line_9.Init(status.animationBoolTrueOnEnterStatus ?? "", "9", set);
        _view.m_line_10.Init(status.animationBoolFalseOnEnterStatus ?? "", "10", set);
        _view.m_line_12.Init(status.messagesToSceneOnEnterStatus ?? "", "12", set);
        _view.m_line_13.Init(Panels.Text(status.moveSpeedNormalizeChange), "13", set);
        _view.m_line_14.Init(status.lockRotateTowardTargetOnEnterStatus ? "T" : "F", "14", set);
    }

    void InitActionType(UIData_Status status)
        => PanelUIHelper.InitComboBox<ActionType>(_view!.m_line_2.m_value, $"{status.actionToTake}", "2", _runtime.OnSetStatusValue);

    /// <summary>Its lists count their rows anew.</summary>
    public void Refresh()
    {
        if (_view is null || _runtime.SelectedStatus is not { } status) return;
        InitAttackKeys(status);
        InitMessageEnter(status);
        InitMessageExit(status);
    }

    void InitAttackKeys(UIData_Status status) => Fill(_view!.m_line_5, status.attackKeys, "5");
    void InitMessageEnter(UIData_Status status) => Fill(_view!.m_line_11, status.messagesToMonsterOnEnterStatus, "11");
    void InitMessageExit(UIData_Status status) => Fill(_view!.m_line_15, status.messagesToMonsterOnExitStatus, "15");

    void Fill(UI_StatusList list, List<string?> texts, string line)
    {
        // Refresh may run many times on one panel, so the old rows go before the new ones are
        // laid.
        list.Clear();
        list.Init([.. texts.Select(text => text ?? "")], line, PanelUIHelper.InitStringList, _runtime.OnSetStatusValue);
    }

    public void RemoveView()
    {
        if (_view is not { } view) return;
        // Input is finished while the status is still selected, so that a text just typed reaches
        // it; after UnselectStatus it would have no target.
        Panels.FinishWriting();
        view.m_line_14.Finish();
        // Cleared before the runtime is told, so that a call coming back from there to Refresh or
        // RemoveView finds the view closed and returns.
        _view = null;
        _runtime.UnselectStatus();
        UiRoot.Current.KeyDown -= OnKeyDown;
        view.owner.Destroy();
    }

    public void CheckIfNeededToHide(List<string> uiIDs) { if (uiIDs.Contains(_showingStateUiID)) RemoveView(); }
    void OnKeyDown(int key) { if (key == UiRoot.Escape) RemoveView(); }
}

/// <summary>What makes a monster go from one status to another, at the right edge.</summary>
public sealed class UIView_Transition
{
    readonly UIData_Runtime _runtime;
    readonly string _showingTransitionUiID;
    UI_TransitionPanel? _view;

    public UIView_Transition(UIData_Runtime runtime, string uiID)
    {
        (_runtime, _showingTransitionUiID) = (runtime, uiID);
        // As with a status, selection must come before SelectedTransition is read.
        runtime.SelectTransition(uiID);
        _view = UI_TransitionPanel.CreateInstance(UiRoot.Current.owner);
        Panels.PutRight(_view);
        _view.m_button_exit.Only(RemoveView);
        if (runtime.SelectedTransition is { } transition)
        {
            InitTransitionValue(transition);
            InitChangeRequirement(transition);
        }
        UiRoot.Current.KeyDown += OnKeyDown;
    }

    void InitTransitionValue(UIData_Transition transition)
    {
        _view!.m_title_0.m_c1.selectedPage = "Header_1";
        // Either end may be unknown, and its name is then left blank, as in " ==> idle". The title
        // is set only here, so a status renamed meanwhile shows its old key until the panel is
        // opened again.
        var (from, to) = (_runtime.GetStatus(transition.startStateUiID), _runtime.GetStatus(transition.endStateUiID));
        _view.m_title_0.m_name.text = $"{from?.key} ==> {to?.key}";
        _view.m_line_1.Init(transition.changeTriggerMessage ?? "", "1", _runtime.OnSetTransitionValue);
        _view.m_line_2.Init(Panels.Text(transition.changeTriggerValue), "2", _runtime.OnSetTransitionValue);
        _view.m_line_3.Init(Panels.Text(transition.changeTriggerValueForRandom), "3", _runtime.OnSetTransitionValue);
    }

    void InitChangeRequirement(UIData_Transition transition)
        => PanelUIHelper.InitComboBox(_view!.m_line_0.m_value, transition.changeTriggerType, "0", _runtime.OnSetTransitionValue);

    /// <summary>It has no lists, and its fields show what was written.</summary>
    public void Refresh() { }

    public void RemoveView()
    {
        if (_view is not { } view) return;
        // The order matters as it does for a status: finish the input while the transition is
        // selected, mark the view closed, unselect, and destroy the panel last.
        Panels.FinishWriting();
        _view = null;
        _runtime.UnselectTransition();
        UiRoot.Current.KeyDown -= OnKeyDown;
        view.owner.Destroy();
    }

    public void CheckIfNeededToHide(List<string> uiIDs) { if (uiIDs.Contains(_showingTransitionUiID)) RemoveView(); }
    void OnKeyDown(int key) { if (key == UiRoot.Escape) RemoveView(); }
}

/// <summary>For whom the monster fights, against whom, and the button that saves its mind.</summary>
public sealed class UIVIew_HeadPanel
{
    readonly UIData_Runtime _runtime;
    UI_HeadPanel? _view;

    /// <summary>
    /// This view selects nothing and listens to no keys, so Escape does not close it; it stays
    /// until RemoveView is called.
    /// </summary>
    public UIVIew_HeadPanel(UIData_Runtime runtime)
    {
        _runtime = runtime;
        _view = UI_HeadPanel.CreateInstance(UiRoot.Current.owner);
        _view.m_button_save.Only(() => _runtime.Save());
        Init();
    }

    public void Refresh() => Init();

    public void Init()
    {
        // After RemoveView a late Refresh ends here, and the methods below may count on a panel.
        if (_view is null) return;
        InitBelongToGroup();
        InitEnemyGroup();
        InitEnemyGroup_Horizontal();
    }

    void InitBelongToGroup()
        => PanelUIHelper.InitComboBox(_view!.m_line_0.m_value, _runtime.BelongToGroup, "0", _runtime.OnSetHeaderValue);
    void InitEnemyGroup() => Fill(_view!.m_line_1);
    void InitEnemyGroup_Horizontal() => Fill(_view!.m_line_2);

    /// <summary>
    /// T is bound to its own editor type so that one method can fill both lists, whatever their
    /// concrete classes are.
    /// </summary>
    void Fill<T>(UI_ListEditor<T> list) where T : UI_ListEditor<T>
    {
        list.Clear();
        var groups = _runtime.EnemyGroup.Select(group => $"{group}");
        list.Init([.. groups], "1", PanelUIHelper.InitComboBox<BattleGroup>, _runtime.OnSetHeaderValue);
    }

    public void RemoveView()
    {
        _view?.owner.Destroy();
        _view = null;
    }
}

static class Panels
{
    /// <summary>
    /// The left edge is the root's width less the panel's: 1920 and 400 give 1520. It is worked out
    /// once per call, so a later change of size does not move the panel.
    /// </summary>
    public static void PutRight(Behaviour panel) => panel.PutAt(new(UiRoot.Current.Size().X - panel.Size().X, 0));
    /// <summary>
    /// The decimal sign is a point in each locale: 1.5 stays "1.5" where the system would write
    /// "1,5".
    /// </summary>
    public static string Text(float number) => number.ToString(CultureInfo.InvariantCulture);
    /// <summary>What stands in a field counts, also when its panel closes.</summary>
    public static void FinishWriting() => Device.Current.keyboard.writer?.Leave();
}
