/*
 * Converts between the game's nested mind, where each status lists its changes and their target
 * keys, and the board's flat boxes and arrows, which refer to each other by ID. Import makes the
 * boxes first and then one arrow for each target; Export goes the other way and gathers arrows
 * with the same trigger into one change. Both build a complete result before they touch the object
 * they were given. Fields are copied through JSON by Like, and the kinds are then set by name. The
 * _TEST methods take the same path and convert to or from the test records at its ends.
 */
using System.Numerics;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

/// <summary>Turns a mind of the game into boxes and arrows, and back. Whatever fails on the way leaves both as they were.</summary>
public sealed class UIDataConverter
{
    /// <summary>
    /// Each imported box starts at this one point, so they lie on top of one another until they are
    /// moved.
    /// </summary>
    static readonly Vector2 ImportPosition = new(PanelUISettings.DEFAULT_BOARD_WIDTH / 2, PanelUISettings.DEFAULT_BOARD_HEIGHT / 2);

    // ---- from the game

    public void ConvertToUIData(VisualMonsterDecision asset) => Import(asset, asset.MonsterDecisionRef);
    /// <summary>
    /// A missing test mind is passed on as null, so that Import reports it like any other missing
    /// mind.
    /// </summary>
    public void ConvertToUIData_TEST(VisualMonsterDecision asset)
        => Import(asset, asset.MonsterDecisionRef_Test is { } test ? Like<MonsterDecision>(test) : null);

    void Import(VisualMonsterDecision asset, MonsterDecision? record)
    {
        if (asset.IsImported)
        {
            Log.Note("ConvertToUIData::MonsterDecisionIsAlreadyImported");
            return;
        }
        if (record is null)
        {
            Log.Warn("ConvertToUIData::MonsterDecisionRef is NULL");
            return;
        }
        // Filled apart from the asset: if a kind cannot be parsed, the exception leaves before the
        // asset or its IsImported has changed.
        var made = new VisualMonsterDecision
        {
            Statuses = record.status.ConvertAll(BoxOf),
            belongToGroup = PanelUIHelper.EnumParse<BattleGroup>($"{record.belongToGroup}"),
            enemyGroup = record.enemyGroup.ConvertAll(group => PanelUIHelper.EnumParse<BattleGroup>($"{group}")),
        };
        // The boxes have to exist before the first arrow, since a change may point to a status
        // further down. ConvertAll keeps the order, so Zip pairs each box with the status it was
        // made from.
        foreach (var (source, status) in made.Statuses.Zip(record.status))
            foreach (var change in status.changes)
                foreach (var key in change.toStatus) Connect(made, source, change, key);
        // An unknown start key falls back to the first box; a mind without statuses has no start.
        asset.StartStatusUiID = (GetUIDataStatusByKey(made, record.startStatus) ?? made.Statuses.FirstOrDefault())?.uiID ?? "";
        asset.Statuses = made.Statuses;
        asset.Transitions = made.Transitions;
        asset.belongToGroup = made.belongToGroup;
        asset.enemyGroup = made.enemyGroup;
        asset.IsImported = true;
    }

    static UIData_Status BoxOf(MonsterDecisionStatus status)
    {
        var box = Like<UIData_Status>(status);
        box.uiID = NewID();
        box.uiPosition = ImportPosition;
        // Set by name after the copying, because the two enums number their kinds differently.
        box.actionToTake = PanelUIHelper.EnumParse<ActionType>($"{status.actionToTake}");
        return box;
    }

    /// <summary>
    /// Adds at most one arrow for each ordered pair of boxes. If A leads to B on Time and again on
    /// SeePlayer, the first becomes an arrow and the second is only logged, as is a key that no box
    /// has. Where several boxes share a key, the arrow goes to the first.
    /// </summary>
    void Connect(VisualMonsterDecision made, UIData_Status source, MonsterDecisionStatusChange change, string? key)
    {
        var name = $"{source.key} ==> {key} :: [{change.changeTriggerType}]";
        if (GetUIDataStatusByKey(made, key) is not { } target)
        {
            Log.Warn($"ConvertToUIData::Changes: NO status [{key}] found");
            Log.Warn($"Transition: {name}");
        }
        else if (IsSameTransitionExist(made, source.uiID, target.uiID))
            Log.Warn($"Transition with the same start state and end state is already EXIST: {name}");
        else
        {
            var arrow = Like<UIData_Transition>(change);
            arrow.uiID = NewID();
            arrow.startStateUiID = source.uiID;
            arrow.endStateUiID = target.uiID;
            arrow.changeTriggerType = PanelUIHelper.EnumParse<ChangeRequirement>($"{change.changeTriggerType}");
            made.Transitions.Add(arrow);
        }
    }

    // ---- to the game

    /// <exception cref="ArgumentException">The mind says something that the game does not know.</exception>
    public void ConvertToMonsterDecision(VisualMonsterDecision asset)
    {
        // UIData_Runtime.Save catches this kind of exception and logs it, so a mind that cannot be
        // saved does not end the editor.
        var record = asset.MonsterDecisionRef ?? throw new ArgumentException("There is no mind to save into.");
        // Export has to finish before the first assignment, for it throws on an arrow without an
        // end. The fields are then replaced in the same record, so whoever holds it sees the new
        // mind.
        var made = Export(asset);
        record.startStatus = made.startStatus;
        record.status = made.status;
        record.belongToGroup = made.belongToGroup;
        record.enemyGroup = made.enemyGroup;
    }

    public void ConvertToMonsterDecision_TEST(VisualMonsterDecision asset)
    {
        var record = asset.MonsterDecisionRef_Test ?? throw new ArgumentException("There is no mind to save into.");
        var made = Like<MonsterDecisionForUITest>(Export(asset));
        record.startStatus = made.startStatus;
        record.status = made.status;
        record.belongToGroup = made.belongToGroup;
        record.enemyGroup = made.enemyGroup;
    }

    MonsterDecision Export(VisualMonsterDecision asset) => new()
    {
        startStatus = GetUIDataStatusByUiID(asset, asset.StartStatusUiID)?.key ?? "",
        status = asset.Statuses.ConvertAll(box => StatusOf(asset, box)),
        belongToGroup = PanelUIHelper.EnumParse<BattleDefine.Group>($"{asset.belongToGroup}"),
        enemyGroup = asset.enemyGroup.ConvertAll(group => PanelUIHelper.EnumParse<BattleDefine.Group>($"{group}")),
    };

    /// <summary>
    /// Takes the arrows that start at this box, in the order of the asset's list. The names for the
    /// animation and the scene lose spaces at their ends; the key and the lists are kept as typed.
    /// </summary>
    MonsterDecisionStatus StatusOf(VisualMonsterDecision asset, UIData_Status box)
    {
        var status = Like<MonsterDecisionStatus>(box);
        status.actionToTake = PanelUIHelper.EnumParse<MonsterDecisionStatus.ActionType>($"{box.actionToTake}");
        status.animationTriggerOnEnterStatus = status.animationTriggerOnEnterStatus?.Trim();
        status.animationResetTriggerOnEnterStatus = status.animationResetTriggerOnEnterStatus?.Trim();
        status.animationBoolTrueOnEnterStatus = status.animationBoolTrueOnEnterStatus?.Trim();
        status.animationBoolFalseOnEnterStatus = status.animationBoolFalseOnEnterStatus?.Trim();
        status.messagesToSceneOnEnterStatus = status.messagesToSceneOnEnterStatus?.Trim();
        foreach (var arrow in asset.Transitions.Where(arrow => arrow.startStateUiID == box.uiID))
        {
            var change = ConvertToMonsterChanges(asset, arrow);
            // Undoes the splitting done on import: arrows A to B and A to C, both Time with 3 and
            // 0 and the same message, give one change with toStatus [B, C]. Had the second 4
            // instead of 3, there would be two changes.
            if (GetSameChange(status, change) is { } same) same.toStatus.AddRange(change.toStatus);
            else status.changes.Add(change);
        }
        return status;
    }

    /// <summary>
    /// Gives a change with just one target; StatusOf does the merging. An arrow whose end box is
    /// gone throws and so stops the whole export, rather than being left out.
    /// </summary>
    public MonsterDecisionStatusChange ConvertToMonsterChanges(VisualMonsterDecision asset, UIData_Transition arrow)
    {
        if (GetUIDataStatusByUiID(asset, arrow.endStateUiID) is not { } end)
        {
            var start = GetUIDataStatusByUiID(asset, arrow.startStateUiID)?.key;
            var ends = $"uiTransition.endStateUiID: {arrow.endStateUiID} uiTransition.startStateUiID: {arrow.startStateUiID}";
            throw new ArgumentException($"From Status: {start} {ends}");
        }
        var change = Like<MonsterDecisionStatusChange>(arrow);
        change.changeTriggerType = PanelUIHelper.EnumParse<MonsterDecisionStatusChange.ChangeRequirement>($"{arrow.changeTriggerType}");
        // The arrow has only the ID of its end, so the target's key is filled in here.
        change.toStatus = [end.key];
        return change;
    }

    public MonsterDecisionStatusChangeForUITest ConvertToMonsterChanges_TEST(VisualMonsterDecision asset, UIData_Transition arrow)
        => Like<MonsterDecisionStatusChangeForUITest>(ConvertToMonsterChanges(asset, arrow));

    /// <summary>The one that is triggered in just the same way.</summary>
    public MonsterDecisionStatusChange? GetSameChange(MonsterDecisionStatus status, MonsterDecisionStatusChange change)
        => status.changes.Find(other => TriggerOf(other) == TriggerOf(change));

    /// <summary>
    /// Both sides are turned into the game's kind so that the same TriggerOf compares them, but the
    /// result is the entry of the given status itself, not a converted copy.
    /// </summary>
    public MonsterDecisionStatusChangeForUITest? GetSameChange_TEST(
        MonsterDecisionStatusForUITest status, MonsterDecisionStatusChangeForUITest change)
    {
        var wanted = TriggerOf(Like<MonsterDecisionStatusChange>(change));
        return status.changes.Find(other => TriggerOf(Like<MonsterDecisionStatusChange>(other)) == wanted);
    }

    /// <summary>
    /// Compared as a tuple, part by part: the floats must be exactly equal, and a null message
    /// differs from an empty one.
    /// </summary>
    static (MonsterDecisionStatusChange.ChangeRequirement, string?, float, float) TriggerOf(MonsterDecisionStatusChange change)
        => (change.changeTriggerType, change.changeTriggerMessage, change.changeTriggerValue, change.changeTriggerValueForRandom);

    // ---- looking up

    public bool IsSameTransitionExist(VisualMonsterDecision asset, string start, string end)
        => asset.Transitions.Exists(arrow => arrow.IsIdentical(start, end));
    public UIData_Status? GetUIDataStatusByUiID(VisualMonsterDecision asset, string uiID)
        => asset.Statuses.Find(status => status.uiID == uiID);
    /// <summary>
    /// The first box with the key wins; a null key matches a box whose key is null.
    /// </summary>
    public UIData_Status? GetUIDataStatusByKey(VisualMonsterDecision asset, string? key)
        => asset.Statuses.Find(status => status.key == key);

    /// <summary>
    /// A random GUID, so IDs made in different sessions can stand side by side in one saved mind.
    /// </summary>
    internal static string NewID() => Guid.NewGuid().ToString();

    /// <summary>A record of another kind with copies of all that the two have in common.</summary>
    internal static T Like<T>(object record) where T : mRecord<T>, new() => mRecord<T>.Parse(RecordWriting.ToJson(record));
}
