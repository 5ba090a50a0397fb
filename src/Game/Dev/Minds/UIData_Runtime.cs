/*
 * Holds the state of one editing session: the open asset, working lists of its boxes and arrows,
 * and what is selected. The constructor imports the asset if needed and copies its lists; the
 * copies share their boxes and arrows with the asset, so adding and removing is done on both sides
 * while a field is set once. Panel input comes as text with a line name, is split, parsed and
 * stored in the selected object, and OnUIDataUpdate follows if it was accepted. Nothing reaches
 * the game's mind until Save runs the converter.
 */
using System.Globalization;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

/// <summary>
/// The mind that is open in the editor. All views read and change it through here. A line of a panel is named by its number, and a
/// row of the list in it by "5_2".
/// </summary>
public sealed class UIData_Runtime
{
    readonly VisualMonsterDecision _localData;
    /// <summary>
    /// Holds the same objects as _localData.Statuses in a list of its own; keep the two in step
    /// when adding or removing.
    /// </summary>
    readonly List<UIData_Status> _allStatuses;
    readonly List<UIData_Transition> _allTransitions;
    string _startStatus;
    /// <summary>
    /// A working copy of the asset's groups; OnSetEnemyGroup hands the asset a new copy after each
    /// change.
    /// </summary>
    List<BattleGroup> _enemyGroup;

    /// <summary>
    /// Field input goes to this object and is ignored while it is null.
    /// </summary>
    public UIData_Status? SelectedStatus { get; private set; }
    public UIData_Transition? SelectedTransition { get; private set; }
    /// <summary>A field has another value now.</summary>
    public event Action? OnUIDataUpdate;

    public IReadOnlyList<UIData_Status> AllStatuses => _allStatuses;
    public IReadOnlyList<UIData_Transition> AllTransitions => _allTransitions;
    public BattleGroup BelongToGroup => _localData.belongToGroup;
    public IReadOnlyList<BattleGroup> EnemyGroup => _enemyGroup;

    public UIData_Runtime(VisualMonsterDecision asset)
    {
        _localData = asset;
        // Has to come before the copying below, because an import puts new lists into the asset.
        // An asset that is already imported keeps its boxes as they were left.
        new UIDataConverter().ConvertToUIData(asset);
        _allStatuses = [.. asset.Statuses];
        _allTransitions = [.. asset.Transitions];
        _startStatus = asset.StartStatusUiID;
        _enemyGroup = [.. asset.enemyGroup];
        if (GetStatus(_startStatus) is { } start) start.isStartStatus = true;
    }

    public UIData_Status? GetStatus(string uiID) => _allStatuses.Find(status => status.uiID == uiID);
    public UIData_Transition? GetTransition(string uiID) => _allTransitions.Find(transition => transition.uiID == uiID);

    /// <summary>
    /// An ID that is not on the board clears the selection.
    /// </summary>
    public void SelectStatus(string uiID) => SelectedStatus = GetStatus(uiID);
    public void UnselectStatus() => SelectedStatus = null;
    public void SelectTransition(string uiID) => SelectedTransition = GetTransition(uiID);
    public void UnselectTransition() => SelectedTransition = null;

    // ---- boxes and arrows

    public bool IsTransitionValid(string start, string end)
        => GetStatus(start) is not null && GetStatus(end) is not null && !_allTransitions.Exists(arrow => arrow.IsIdentical(start, end));

    /// <summary>
    /// Tells nobody: OnUIDataUpdate is raised for field input only, not when boxes or arrows are
    /// added, moved or removed.
    /// </summary>
    public void AddNewStateFromUI(float x, float y)
    {
        var status = new UIData_Status
        {
            uiID = UIDataConverter.NewID(),
            uiPosition = new(x, y),
            key = PanelUISettings.DEFAULT_STATUS_NAME,
        };
        _allStatuses.Add(status);
        _localData.Statuses.Add(status);
    }

    /// <summary>What has gone: the arrows that touched it, the newest first, then the box itself.</summary>
    public List<string> RemoveStateFromUI(string uiID)
    {
        if (GetStatus(uiID) is not { } status) return [];
        var removed = new List<string>();
        // Runs backwards because the call below shortens this very list; the indexes still to come
        // stay valid. With arrows t1, t2 and t3, of which t1 and t3 touch the box, the result is
        // t3, t1 and the box. An arrow from the box to itself is met once.
        for (var i = _allTransitions.Count - 1; i >= 0; i--)
            if (_allTransitions[i] is var transition && (transition.startStateUiID == uiID || transition.endStateUiID == uiID))
                removed.AddRange(RemoveTransitionFromUI(transition.uiID));
        _allStatuses.Remove(status);
        _localData.Statuses.Remove(status);
        return [.. removed, uiID];
    }

    public List<string> RemoveTransitionFromUI(string uiID)
    {
        if (GetTransition(uiID) is not { } transition) return [];
        _allTransitions.Remove(transition);
        _localData.Transitions.Remove(transition);
        return [uiID];
    }

    /// <summary>
    /// Checks neither the ends nor whether such an arrow exists; IsTransitionValid answers that and
    /// has to be asked beforehand.
    /// </summary>
    public void AddNewTransitionFromUI(string start, string end)
    {
        var transition = new UIData_Transition { uiID = UIDataConverter.NewID(), startStateUiID = start, endStateUiID = end };
        _allTransitions.Add(transition);
        _localData.Transitions.Add(transition);
    }

    public void SetStartStatus(string uiID)
    {
        // The old start is cleared before the new one is looked up, so an unknown ID leaves the
        // mind without a start, while the ID of the present start clears it and sets it again.
        if (GetStatus(_startStatus) is { } last)
        {
            last.isStartStatus = false;
            _startStatus = _localData.StartStatusUiID = "";
        }
        if (GetStatus(uiID) is not { } next) return;
        next.isStartStatus = true;
        _startStatus = _localData.StartStatusUiID = uiID;
    }

    public void UpdateStatusUIPosition(string uiID, float x, float y) { if (GetStatus(uiID) is { } status) status.uiPosition = new(x, y); }

    // ---- fields

    public void OnSetStatusValue(string value, string lineIndex)
    {
        if (SelectedStatus is not { } status) return;
        var (line, index) = Split(lineIndex);
        Update(line switch
        {
            "5" => OnSetAttackKeys(value, index),
            "11" => OnSetMessageEnter(value, index),
            "15" => OnSetMessageExit(value, index),
            _ => Try(() => Set(status, line, value)),
        });
    }

    /// <summary>
    /// The numbers follow the order of the fields in UIData_Status from key (0) to
    /// messagesToMonsterOnExitStatus (15), leaving out the three lists. Each value is parsed before
    /// it is assigned, so a failure keeps the old one. A number without a case changes nothing but
    /// still counts as accepted.
    /// </summary>
    static void Set(UIData_Status status, string line, string value)
    {
        switch (Whole(line))
        {
            case 0: status.key = value; break;
            case 1: status.damageTakeInc = Decimal(value); break;
            case 2: status.actionToTake = PanelUIHelper.EnumParse<ActionType>(value); break;
            case 3: status.actionToTakeValue = Whole(value); break;
            case 4: status.actionToTakeValueForRandom = Whole(value); break;
            case 6: status.animationSkillIdOnEnterStatus = Whole(value); break;
            case 7: status.animationTriggerOnEnterStatus = value; break;
            case 8: status.animationResetTriggerOnEnterStatus = value; break;
            case 9: status.animationBoolTrueOnEnterStatus = value; break;
            case 10: status.animationBoolFalseOnEnterStatus = value; break;
            case 12: status.messagesToSceneOnEnterStatus = value; break;
            case 13: status.moveSpeedNormalizeChange = Decimal(value); break;
            // Only a capital T switches it on; any other text switches it off.
            case 14: status.lockRotateTowardTargetOnEnterStatus = value == "T"; break;
        }
    }

    /// <summary>
    /// Returns whether the value was taken, false also when no box is selected. It does not raise
    /// OnUIDataUpdate itself; OnSetStatusValue does that with the result.
    /// </summary>
    public bool OnSetAttackKeys(string value, string index)
        => SelectedStatus is { } status && Try(() => status.attackKeys = Words(status.attackKeys, value, index));
    public bool OnSetMessageEnter(string value, string index) => SelectedStatus is { } status
        && Try(() => status.messagesToMonsterOnEnterStatus = Words(status.messagesToMonsterOnEnterStatus, value, index));
    public bool OnSetMessageExit(string value, string index) => SelectedStatus is { } status
        && Try(() => status.messagesToMonsterOnExitStatus = Words(status.messagesToMonsterOnExitStatus, value, index));

    public void OnSetTransitionValue(string value, string lineIndex)
    {
        if (SelectedTransition is not { } transition) return;
        Update(Try(() =>
        {
            // Transitions have no list lines, so an index after the underscore is dropped.
            switch (Whole(Split(lineIndex).Line))
            {
                case 0: transition.changeTriggerType = PanelUIHelper.EnumParse<ChangeRequirement>(value); break;
                case 1: transition.changeTriggerMessage = value; break;
                case 2: transition.changeTriggerValue = Decimal(value); break;
                case 3: transition.changeTriggerValueForRandom = Decimal(value); break;
            }
        }));
    }

    public void OnSetHeaderValue(string value, string lineIndex)
    {
        var (line, index) = Split(lineIndex);
        Update(line switch
        {
            "0" => Try(() => _localData.belongToGroup = PanelUIHelper.EnumParse<BattleGroup>(value)),
            "1" => OnSetEnemyGroup(value, index),
            _ => true,
        });
    }

    /// <summary>
    /// Listed may change _enemyGroup in place, hence the copy for the asset. If a group cannot be
    /// parsed, neither assignment is reached and both lists stay as they were.
    /// </summary>
    public bool OnSetEnemyGroup(string value, string index)
        => Try(() => _localData.enemyGroup = [.. _enemyGroup = Listed(_enemyGroup, value, index, PanelUIHelper.EnumParse<BattleGroup>)]);

    void Update(bool hasChanged) { if (hasChanged) OnUIDataUpdate?.Invoke(); }

    /// <summary>What cannot be read changes nothing.</summary>
    static bool Try(Action change)
    {
        // Nothing is rolled back here: a change passed in must do all that can fail before it
        // assigns. A row outside the list is caught too, since ArgumentOutOfRangeException is an
        // ArgumentException; other kinds of exception pass through.
        try
        {
            change();
            return true;
        }
        catch (Exception e) when (e is FormatException or OverflowException or ArgumentException)
        {
            Log.Warn($"This value was not taken: {e.Message}");
            return false;
        }
    }

    /// <summary>
    /// Without an underscore the index is "-1", which Listed takes as the whole list; parts after a
    /// second underscore are ignored.
    /// </summary>
    static (string Line, string Index) Split(string lineIndex)
        => lineIndex.Split('_') is [var line, var index, ..] ? (line, index) : (lineIndex, "-1");
    static int Whole(string text) => int.Parse(text, CultureInfo.InvariantCulture);
    /// <summary>
    /// Independent of the machine's language: the point is the decimal sign and a comma only groups
    /// digits, so "1.5" is 1.5 but "1,5" is 15.
    /// </summary>
    static float Decimal(string text) => float.Parse(text, CultureInfo.InvariantCulture);

    static List<string?> Words(List<string?> list, string value, string index) => Listed(list, value, index, text => (string?)text);

    /// <summary>One row has another value; or, without an index, the whole list stands in the text.</summary>
    static List<T> Listed<T>(List<T> list, string value, string index, Func<string, T> read)
    {
        // With [a, b, c], index "1" and value "x" give [a, x, c] in the same list; index "-1" and
        // "x,y" give a new list [x, y]. Callers therefore have to store the result. Words are not
        // trimmed at the commas, and an empty text means no entries rather than one empty entry.
        if (Whole(index) is var at and not -1) list[at] = read(value);
        else list = value == "" ? [] : [.. value.Split(',').Select(read)];
        return list;
    }

    // ---- as a whole

    /// <summary>Writes the boxes and arrows into the mind of the game. What the game would not understand is told, and not saved.</summary>
    public void Save() { if (Try(() => new UIDataConverter().ConvertToMonsterDecision(_localData))) _localData.Saved?.Invoke(); }

    /// <summary>Opens the editor again, with boxes made afresh from what the game knows.</summary>
    public void Load()
    {
        // The asset outlives the scene, so without this the next import would be skipped.
        // Rebuilding drops unsaved edits and gives the boxes new IDs and the common starting
        // place.
        _localData.IsImported = false;
        Scenes.Load(Scenes.active);
    }
}
