/*
 * Answers what the player holds, has on the hotbar and can do, and passes changes on to the
 * server. Lookups read state shared with the rest of the class; a hotbar, stats or limits not
 * loaded yet count as empty. Hotbar changes go into the local list before the request, while
 * UseItems waits for the server's result and then runs Refresh.
 */
namespace Streetlore;

// What the player holds and can do. Between two refreshes the client changes its own copies first.
partial class ViewModel
{
    // ---- the inventory

    public mPlayerItem? GetPlayerItem(string? itemID) => itemID is null ? null : inventory.Find(item => item.itemID == itemID);
    public int GetPlayerItemCount(string? itemID) => GetPlayerItem(itemID)?.count ?? 0;
    /// <summary>
    /// Compares the type as text, so case matters. An item without data yields null and drops out.
    /// </summary>
    public List<mPlayerItem> GetPlayerItems(string type) => inventory.FindAll(item => item.data?.type.ToString() == type);
    public void UpdatePlayerItemCount(string? itemID, int count) => GetPlayerItem(itemID)?.SetCount(count);
    public void ReduceInventoryItem(string? itemId, int reduceCount)
    {
        foreach (var item in inventory) if (item.itemID == itemId) item.SetCount(Math.Max(0, item.count - reduceCount));
    }

    public void UseItems(string inventoryID, int count, Action<mUseItemsResult> next, Action onUpdatedPlayer, Action? onFailure = null)
        => AskOnce((inventoryID, count), () => ApiService.UseItems(inventoryID, count), result =>
        {
            // The result is handed over before the refresh, so next still sees the old player
            // data; onUpdatedPlayer runs once the parts were asked for, even if one was refused.
            next(result);
            Refresh(onUpdatedPlayer, FreshPlayer);
        }, onFailure: onFailure);

    public void GetItemStatistics(string itemID, Action<mItemStatistics> next)
        => AskForFresh(itemStatistics, itemID, ApiService.GetItemStatistics, next);

    /// <summary>What is known comes at once, and again when it is fresh.</summary>
    void AskForFresh<T>(Dictionary<string, T> known, string id, Func<string, Task<T>> request, Action<T> next, bool returnKnown = true)
    {
        void Again() => AskForFresh(known, id, request, next, returnKnown);
        // With a known value next runs twice, now and after the answer. If it throws here, no
        // request goes out until Again is called.
        try { if (returnKnown && known.TryGetValue(id, out var old)) next(old); }
        catch (Exception e)
        {
            Common.HandleError(e, Again);
            return;
        }
        // The answer is stored before next sees it, so it stays known even if next throws.
        Ask(() => request(id), fresh => next(known[id] = fresh), retry: Again);
    }

    // ---- the hotbar

    public mHotbar? GetHotbar(int rowIndex, int slotIndex)
        => hotbar?.Find(slot => slot.row == rowIndex && slot.column == slotIndex && slot.itemID.NotEmpty());
    /// <summary>
    /// Emptied slots stay in the list without an item ID; an empty ID must not find them.
    /// </summary>
    public List<mHotbar> GetHotbars(string? itemID) => itemID.IsEmpty() ? [] : hotbar?.FindAll(slot => slot.itemID == itemID) ?? [];

    /// <summary>Puts an item into a slot, or nothing to empty it.</summary>
    public void SetHotbar(int column, int row, string? itemID, bool save)
    {
        hotbar ??= [];
        var slot = hotbar.Find(slot => slot.column == column && slot.row == row);
        if (slot is null) hotbar.Add(slot = new() { column = column, row = row });
        slot.itemID = itemID;
        // UpdateHotBar finds this same slot in the list and sends it alone. Without save the
        // change stays local.
        if (save) UpdateHotBar([slot], () => { });
    }

    /// <summary>The slots change here first; the server hears of it afterwards.</summary>
    public void UpdateHotBar(List<mHotbar> changes, Action next)
    {
        hotbar ??= [];
        foreach (var change in changes)
            if (hotbar.FindIndex(slot => slot.row == change.row && slot.column == change.column) is var at and >= 0) hotbar[at] = change;
            else hotbar.Add(change);
        // Runs before the server has answered, and again with each retry.
        next();
        Ask(() => ApiService.UpdateHotBar(changes), () => { }, retry: () => UpdateHotBar(changes, next));
    }

    // ---- stats and skills

    public mPlayerStat? GetPlayerStat(string statName) => stats?.Find(stat => stat.statName == statName);
    public mPlayerStat? GetPlayerSkillByName(string skillName) => GetPlayerStat(skillName);
    public int GetPlayerSkillLevelByName(string skillName) => GetPlayerStat(skillName)?.points ?? 0;
    public int GetCurrentHp() => GetPlayerStat("hp")?.currentVal ?? 0;
    /// <summary>
    /// With a base of 100, a multiplier of 2.5 and 3 points this is 107.5, cut to 107. Without
    /// maxData it is 0.
    /// </summary>
    public int GetMaxHp()
        => GetPlayerStat("hp") is { data.maxData: { } most } stat ? (int)MathF.Floor(most.baseValue + most.multiplier * stat.points) : 0;
    public int GetHungryPoint() => 100;

    // ---- what may be done so many times

    public void GetActionLimit(string actionName, Action<mActionLimit> next, Action? onError = null)
        => Ask(() => ApiService.GetActionLimit(actionName), next, onError: onError);

    IEnumerable<mMapDataActionLimit> ExploreLimits => mapDataActionLimits?.Where(limit => mapActionLimits?.Contains(limit.name) == true) ?? [];
    /// <summary>
    /// Each limit stops at zero, so an overdrawn one takes nothing from the others: 7 of 5 and 1 of
    /// 3 used leave 2, not 0.
    /// </summary>
    public int GetExploreFreeCount() => ExploreLimits.Sum(limit => Math.Max(0, limit.limitCount - limit.total));
    public bool IsExploreFree() => GetExploreFreeCount() > 0;
    public bool NeedUpdateFreeExploreCount() => ExploreLimits.Any(limit => limit.nextDayChange < Common.GetCurrentTime().AddHours(8));
}
