/*
 * Holds what the player carries through an adventure, and how the hotbar shows it. A setup system
 * first calls Make for a fresh single layout and then fills it, either from the adventure's data
 * or from the zone the player stands in. Another pours the view model's inventory into the
 * player's itemDict, which has one entry for each name, between the two setup calls of the battle
 * bar. The picker starts idle, and its cooldown is counted down by one logic step at a time.
 */
namespace Streetlore;

/// <summary>A kind of item that the player has along, and how many.</summary>
public sealed class cItem : ECS_Component
{
    public string itemName = "";
    public int amount;
    public Item.Action mainAction, subAction;
    public mItemBlueprint blueprint = null!;
    public mPlayerItem? playerItem;

    public void Init(mItemBlueprint itemBp, int amount, string itemName, mPlayerItem? playerItem)
    {
        blueprint = itemBp;
        this.amount = amount;
        this.itemName = itemName;
        this.playerItem = playerItem;
    }
}

public sealed class cItemInventory : ECS_Component
{
    public Dictionary<string, cItem> itemDict = [];
    /// <summary>The player's, while an adventure runs.</summary>
    public static cItemInventory? Mine => cPlayer.HasInstance ? cPlayer.Instance.AccessComponent<cItemInventory>() : null;

    /// <summary>The entry of a name, made when the player has none yet.</summary>
    public cItem Take(string name, mItemBlueprint blueprint, int amount = 0, mPlayerItem? playerItem = null)
    {
        // A known name gets its entry back untouched: blueprint, amount and playerItem are then
        // ignored. Whoever wants to add must do so on the result.
        if (itemDict.TryGetValue(name, out var known)) return known;
        var item = itemDict[name] = Pool.AddEntity("PlayerItem").AddComponent<cItem>();
        item.Init(blueprint, amount, name, playerItem);
        return item;
    }
}

/// <summary>How the hotbar is laid out for this adventure.</summary>
public sealed class cItemInGameHotKeySlot : ECS_SingleComponent<cItemInGameHotKeySlot>
{
    public const int Columns = 5;

    public bool isUseSpecificItem, hideEmptySlot;
    public List<string?> specificItems = [];
    public int controlRowCount;

    internal static cItemInGameHotKeySlot Make()
    {
        // The component is a single one, so an older layout has to go before the new one is added.
        if (HasInstance)
        {
            Log.Warn("duplicated item slot hotkey data");
            Pool.ReleaseEntity(Instance.Entity);
        }
        var own = Pool.AddEntity("ItemHotKeyInformation").AddComponent<cItemInGameHotKeySlot>();
        // Stays in force when a stage gives 0 rows.
        own.controlRowCount = AppConfig.hotBarCount;
        own.isUseSpecificItem = own.hideEmptySlot = false;
        own.specificItems = [];
        return own;
    }

    /// <summary>What is found where things are lent lies there until the end, also after a look into the bag.</summary>
    internal void Keep(int place, string? item)
    {
        while (specificItems.Count <= place) specificItems.Add(null);
        // The list has been padded with nulls by now, so the index exists: place 7 on an empty
        // list makes eight entries.
        specificItems[place] = item;
    }

    /// <summary>A stage that says nothing about its rows leaves them as they are.</summary>
    internal void Use(bool specific, bool hideEmpty, IEnumerable<string?> items, int rows)
    {
        if (rows != 0) controlRowCount = rows;
        isUseSpecificItem = specific;
        hideEmptySlot = hideEmpty;
        // Copied, so that a later Keep writes into this list and not into the data of the stage.
        specificItems = [.. items];
    }
}

public sealed class sSetupInGameHotKeySlot : ECS_Systems
{
    public override void Excute()
    {
        // Made before the data is looked at, so that a layout with defaults exists even without
        // any.
        var own = cItemInGameHotKeySlot.Make();
        if (mAdventureData.CurrentAdventureData?.data is not { } data) return;
        if (data.isUseSpecificItem) own.Use(true, data.hideEmptySlot, data.specificItems, data.controlRowCount);
        else own.Use(false, false, [], data.controlRowCount);
    }
}

public sealed class sSetupAdventureHereInGameHotKeySlot : ECS_Systems
{
    /// <summary>The first tool lies in the middle, the next ones by turns left and right of it.</summary>
    static readonly int[] Places = [2, 1, 3, 0, 4];

    public override void Excute()
    {
        var own = cItemInGameHotKeySlot.Make();
        if (MainSceneCore.hereData is not { } zone) return;
        if (zone.IsBonus && DataCollection.GetPlayground(zone.playgroundName)?.data is { } ground)
            own.Use(ground.isUseSpecificItem, ground.hideEmptySlot, ground.specificItems, ground.controlRowCount);
        // Looks at the first spawn point alone, and goes on just when that is a target.
        if (!zone.IsProp || zone.propSpawnPoints is not [{ type: PropSpawnType.target } first, ..]) return;
        if (first.prop.data?.propData.suggestionToolsName is not { Count: > 0 } tools) return;
        const int Columns = cItemInGameHotKeySlot.Columns;
        // Seven tools give 7 / 5 + 1 = 2 rows.
        var rows = tools.Count / Columns + 1;
        var items = new string?[rows * Columns];
        Array.Fill(items, "");
        // The row's first slot plus the place within the row: the seventh tool has i = 6, so 5 +
        // Places[1] = slot 6.
        foreach (var (i, tool) in tools.Index()) items[i / Columns * Columns + Places[i % Columns]] = tool;
        own.Use(true, true, items, rows);
    }
}

public sealed class sClearItemHotKeySlotAfterAdventureHere : ECS_Systems
{
    public override void Excute() { if (cItemInGameHotKeySlot.HasInstance) Pool.ReleaseEntity(cItemInGameHotKeySlot.Instance.Entity); }
}

public sealed class sSetupItemInventory : ECS_Systems
{
    public override void Excute()
    {
        var bar = BattleUI.Instance.battleControl;
        bar.Setup();
        foreach (var own in ViewModel.Instance.inventory)
        {
            if (own.data?.name is not { } name || DataCollection.GetItemBlueprint(name) is not { } blueprint) continue;
            // Stacks of the same name add up in one entry, which keeps the playerItem of the
            // first. An item without a name or blueprint was skipped above.
            cItemInventory.Mine!.Take(name, blueprint, playerItem: own).amount += own.count;
        }
        bar.FinishSetupItem();
    }
}

public sealed class sSetupItemPicker : ECS_Systems
{
    public override void Excute()
    {
        var own = cPlayer.Instance.AddComponent<cItemPicker>();
        own.currentHolding = null;
        own.powerStorePresentControl = null;
        own.inStoring = false;
        own.currentPowerLevel = 0;
        // No cooldown is left over, so the first shot may leave at once.
        own.coolDown = own.maxCoolDown = own.currentStorage = 0;
    }
}

public sealed class sCoolDownItemUse : ECS_Systems
{
    /// <summary>
    /// The last step can end a little below zero, so a test for readiness must ask for &lt;= 0, not
    /// for 0.
    /// </summary>
    public override void Excute() { if (cItemPicker.Here is { coolDown: > 0 } picker) picker.coolDown -= GameDefine.logicTime; }
}
