/*
 * Gathers what happens in an adventure as a list of PlayerAction entries, in the order in which
 * they are reported. InitActionRecord starts a fresh list, and the Report and Record methods add
 * one entry each through Add, filling only the fields that go with its ActionType.
 * EndAndReportActionRecord joins the list with the encrypted stage values of PlayerStageRecord. It
 * does not empty the list, so InitActionRecord must be called before the next adventure, or old
 * and new entries would run together.
 */
namespace Streetlore;

/// <summary>The log of the running adventure. Anyone may add to it; nobody reads it before the end.</summary>
public static class PlayerActionRecord
{
    static List<PlayerAction> _actions = [];

    /// <summary>
    /// The live list under a read-only type: it grows with later reports, but a reference taken
    /// before InitActionRecord stays with the old list.
    /// </summary>
    public static IReadOnlyList<PlayerAction> Actions => _actions;
    /// <summary>
    /// A new list and not a Clear, so that whoever still holds the old one keeps its entries.
    /// </summary>
    public static void InitActionRecord() => _actions = [];
    static void Add(PlayerAction action) => _actions.Add(action);

    public static void RecordShootItemLost(string? itemName)
    {
        // A shot without an item name leaves no entry.
        if (itemName.NotEmpty()) Add(new() { type = PlayerAction.ActionType.ItemLost, itemName = itemName, itemLost = true });
    }

    public static void ReportEat(string itemName, bool itemLost, int recoverHp, int recoverHungry)
        => Add(new()
        {
            type = PlayerAction.ActionType.EatItem,
            itemName = itemName,
            itemLost = itemLost,
            eatItemRecoverHp = recoverHp,
            eatItemRecoverHungry = recoverHungry,
        });

    /// <summary>
    /// A click without an item: itemName is not filled, and the type tells this damage from that of
    /// ItemReactOnProp, which uses the same damageOnProp field.
    /// </summary>
    public static void RecordEmptyClickDamageOnProp(int pPointID, int damage)
        => Add(new()
        {
            type = PlayerAction.ActionType.ClickOnProp,
            pPointID = pPointID,
            damageOnProp = damage,
        });

    public static void ItemReactOnProp(string itemName, bool itemLost, int pPointId, string triggeredResult, int damageOnProp)
        => Add(new()
        {
            type = PlayerAction.ActionType.ItemReactToProp,
            itemName = itemName,
            itemLost = itemLost,
            pPointID = pPointId,
            triggeredResult = triggeredResult,
            damageOnProp = damageOnProp,
        });

    /// <summary>
    /// The part key goes along with the prop's id, so that the entry names both the prop and its
    /// part.
    /// </summary>
    public static void ReportClickOnPropPart(int pPointID, string partKey)
        => Add(new()
        {
            type = PlayerAction.ActionType.ClickOnPropPart,
            pPointID = pPointID,
            propPartKey = partKey,
        });

    public static void ReportItemReactOnPropPart(int pPointID, string partKey, string itemName, bool itemLost, string triggeredResult)
        => Add(new()
        {
            type = PlayerAction.ActionType.ItemReactToPropPart,
            pPointID = pPointID,
            propPartKey = partKey,
            itemName = itemName,
            itemLost = itemLost,
            triggeredResult = triggeredResult,
        });

    /// <summary>
    /// An end without any item; ReportPropEndDrop is its counterpart with item and amount, under a
    /// type of its own.
    /// </summary>
    public static void ReportPropEnd(int pPointId, bool isPickup)
        => Add(new()
        {
            type = PlayerAction.ActionType.PropEnd,
            pPointID = pPointId,
            isPickUp = isPickup,
        });

    public static void ReportPropEndDrop(int pPointId, string pickUpItemName, int pickUpItemAmount, bool isPickup)
        => Add(new()
        {
            type = PlayerAction.ActionType.PropEndDrop,
            pPointID = pPointId,
            pickUpItemName = pickUpItemName,
            pickUpItemAmount = pickUpItemAmount,
            isPickUp = isPickup,
        });

    /// <summary>
    /// Unlike the drop at a prop's end, this one carries the result that triggered it and no
    /// isPickUp.
    /// </summary>
    public static void ReportPropActionDrop(int pPointId, string pickUpItemName, int pickUpItemAmount, string triggeredResult)
        => Add(new()
        {
            type = PlayerAction.ActionType.PropActionResultDrop,
            pPointID = pPointId,
            pickUpItemName = pickUpItemName,
            pickUpItemAmount = pickUpItemAmount,
            triggeredResult = triggeredResult,
        });

    /// <summary>
    /// Shares the pickUp fields with the prop drops; here mPointID and not pPointID says where the
    /// item came from.
    /// </summary>
    public static void ReportMonsterDieDrop(int mPointId, string itemName, int itemAmount)
        => Add(new()
        {
            type = PlayerAction.ActionType.MonsterDieDrop,
            mPointID = mPointId,
            pickUpItemName = itemName,
            pickUpItemAmount = itemAmount,
        });

    /// <param name="hit">All about it but its type.</param>
    public static void ReportDamageOnMonster(PlayerAction hit)
    {
        // Replaces whatever type the caller has set, so that the entry is filed as monster damage.
        hit.type = PlayerAction.ActionType.MonsterGetDamage;
        Add(hit);
    }

    public static void ReportMonsterDead(int mPointId) => Add(new() { type = PlayerAction.ActionType.MonsterDie, mPointID = mPointId });

    public static void ReportProgressKillAllMonster(int mPointId)
        => Add(new()
        {
            type = PlayerAction.ActionType.ProgressKillAllMonster,
            mPointID = mPointId,
        });

    /// <summary>
    /// Completion entries carry nothing but their type. This one is written by
    /// sCheckObjectiveComplete once the goal is reached.
    /// </summary>
    public static void ReportCompleteKillAllMonster() => Add(new() { type = PlayerAction.ActionType.CompleteKillAllMonster });

    public static void ReportProgressKillTargetMonster(string monsterName, int mPointId)
        => Add(new()
        {
            type = PlayerAction.ActionType.ProgressKillTargetMonster,
            monsterName = monsterName,
            mPointID = mPointId,
        });

    public static void ReportCompleteKillTargetMonster() => Add(new() { type = PlayerAction.ActionType.CompleteKillTargetMonster });

    /// <summary>
    /// cAdventureObjective.CollectOne calls this for each wanted item, before the completion check
    /// answers its signal, so progress stands ahead of completion in the log.
    /// </summary>
    public static void ReportProgressGetTargetItem(string itemName, int pPointId, int mPointId)
        => Add(new()
        {
            type = PlayerAction.ActionType.ProgressGetTargetItem,
            itemName = itemName,
            pPointID = pPointId,
            mPointID = mPointId,
        });

    public static void ReportCompleteGetTargetItem() => Add(new() { type = PlayerAction.ActionType.CompleteGetTargetItem });

    /// <summary>
    /// Has to be called before EndAndReportActionRecord, which copies the list as it stands at that
    /// moment.
    /// </summary>
    public static void ReportEndGamePlayerStatus(int hp, int hunger)
        => Add(new()
        {
            type = PlayerAction.ActionType.EndGamePlayerStatus,
            playerRemainHp = hp,
            playerRemainHungry = hunger,
        });

    public static void ReportCompletePlayground() => Add(new() { type = PlayerAction.ActionType.CompletePlayground });

    public static void ReportProgressSceneEvent(string eventKey)
        => Add(new()
        {
            type = PlayerAction.ActionType.ProgressSceneEvent,
            eventKey = eventKey,
        });

    /// <summary>
    /// Written for a reached event goal, and also by the objective setup when the goal type is No.
    /// </summary>
    public static void ReportCompleteSceneEvent() => Add(new() { type = PlayerAction.ActionType.CompleteSceneEvent });

    /// <summary>
    /// There is no parameter for the loss: an item used this way is always logged as lost.
    /// </summary>
    public static void ReportItemUseOnPlayground(string theItemName)
        => Add(new()
        {
            type = PlayerAction.ActionType.ItemUseOnPlayground,
            itemName = theItemName,
            itemLost = true,
        });

    /// <summary>
    /// The spread makes a new list, so entries added later do not reach a report already made.
    /// ReportSaveCookie gives null if the stage record was never started; an empty one is encrypted
    /// in its place, so sCk is filled either way.
    /// </summary>
    public static PlayerActionReport EndAndReportActionRecord()
        => new() { actions = [.. _actions], sCk = (PlayerStageRecord.ReportSaveCookie() ?? new()).Encrypt(ViewModel.PlayerID) };
}
