/*
 * Turns wishes about the item in the player's hand into deeds: picking up, putting down, eating,
 * throwing and charging. Wishes are posted as signal entities, and each system looks for its own
 * kind, acts on the state in cItemPicker.Instance and releases the signals. Eating and throwing do
 * not change the inventory themselves; they post a removal and a fresh pick-up through Hand.
 * sStoreItemPower builds up the charge in the picker, which sThrowItem reads for the strength of a
 * throw and sFindTrajectoryPoints for the line drawn by LineDrawer. PowerStorePresent shows the
 * charge in the hand.
 */
using System.Numerics;

namespace Streetlore;

public sealed class flagPickUpItem : ECS_Signal { public cItem item = null!; }
public sealed class flagPutDownItem : ECS_Signal;
/// <summary>Stands beside one of these two when the wish comes from the hotbar.</summary>
public sealed class flagHotbarChoice : ECS_Signal;
public sealed class flagRemoveItemInInventory : ECS_Signal { public string ItemName = ""; }
public sealed class flagEatItem : ECS_Signal { public bool IsSubAction; }

public sealed class flagThrowItem : ECS_Signal
{
    public Vector2 ScreenPoint;
    public bool IsSubAction;
}

static class Hand
{
    /// <summary>
    /// Null while there is no battle screen, so callers reach it with a question mark and the hand
    /// works without a hotbar.
    /// </summary>
    public static BattleControl? Bar => BattleUI.Here?.battleControl;
    public static void Take(cItem item) => Pool.AddEntity("flagPickUpItem").AddComponent<flagPickUpItem>().item = item;

    public static void Remove(string itemName)
        => Pool.AddEntity("RemoveItem").AddComponent<flagRemoveItemInInventory>().ItemName = itemName;

    /// <summary>What the hotbar has in its middle, or nothing. While the logic rests only the last choice waits.</summary>
    public static void Choose(cItem? item)
    {
        // The marker sits on the same entity as the wish, so this also takes away the hotbar's
        // earlier pick-up or put-down. Passing over three slots while the logic rests leaves only
        // the third. Wishes posted by Take carry no marker and stay.
        Pool.ReleaseAllEntityWithComponent<flagHotbarChoice>();
        var choice = Pool.AddEntity("PickItemFlag");
        choice.AddComponent<flagHotbarChoice>();
        if (item is null) choice.AddComponent<flagPutDownItem>();
        else choice.AddComponent<flagPickUpItem>().item = item;
    }

    public static void EndChargeDisplay(cItemPicker picker)
    {
        if (picker.powerStorePresentControl.IsAlive()) picker.powerStorePresentControl.End();
        picker.powerStorePresentControl = null;
    }
}

public sealed class sPickUpItem : ECS_Systems
{
    /// <summary>
    /// Only the first wish is fulfilled; the others are released with it. The new item is made, the
    /// old one goes back to the pool, and the charge starts from nothing, since it belonged to the
    /// old item.
    /// </summary>
    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagPickUpItem>();
        if (wishes.Count == 0) return;
        var (picker, entry) = (cItemPicker.Instance, wishes[0].item);
        var item = PickItemFactory.PickItem(entry.itemName);
        // The old item may already have gone back to the pool on its own, and must not be released
        // twice.
        if (picker.currentHolding is { Released: false } last) Pool.ReleaseEntity(last.Entity);
        item.itemInInventory = entry;
        picker.currentHolding = item;
        picker.inStoring = false;
        picker.currentPowerLevel = 0;
        picker.currentStorage = 0;
        Hand.Bar?.PickUpItem(item);
        Hand.Bar?.ResetPowerLevelDisplay();
        Hand.EndChargeDisplay(picker);
        // Only asks for the template ahead of time and keeps no result; the display itself is
        // ordered when charging begins.
        if (PowerStorePresent.AddressOf(item.itemData) is { Length: > 0 } display) Assets.Load<Template>(display);
        Pool.ReleaseAllEntityWithComponent<flagPickUpItem>();
    }
}

public sealed class sPutDownItem : ECS_Systems
{
    public override void Excute()
    {
        if (Pool.GetAccessComponentList<flagPutDownItem>().Count == 0) return;
        var picker = cItemPicker.Instance;
        var last = picker.currentHolding;
        // Cleared before the entity is released, so that the picker never points at an item
        // already back in the pool.
        picker.currentHolding = null;
        Hand.EndChargeDisplay(picker);
        Pool.ReleaseAllEntityWithComponent<flagPutDownItem>();
        if (last is { Released: false }) Pool.ReleaseEntity(last.Entity);
    }
}

public sealed class sRemoveItemInInventory : SignalSystem<flagRemoveItemInInventory>
{
    protected override void Hear(flagRemoveItemInInventory used)
    {
        // The name must already be in the inventory. An entry that comes down to 0 is kept here;
        // eating, throwing and charging check the amount themselves.
        var entry = cItemInventory.Mine!.itemDict[used.ItemName];
        if (entry.blueprint.properties.isinfinity) return;
        entry.amount--;
        Hand.Bar?.OnUsedItem(entry);
    }
}

public sealed class sEatItem : ECS_Systems
{
    public override void Excute()
    {
        var meals = Pool.GetAccessComponentList<flagEatItem>();
        if (meals.Count == 0) return;
        var picker = cItemPicker.Instance;
        if (picker is { currentHolding: not null, coolDown: > 0 }) return;              // eaten when the hand has come back
        // An empty hand or a used-up item drops the wish without a meal. During the cool-down, by
        // contrast, the method has already left and the wish stays for a later run.
        if (picker.currentHolding is { itemInInventory: { amount: > 0 } entry, itemData: var data })
        {
            picker.StartCoolDown(meals[0].IsSubAction);
            var restore = Pool.AddEntity("consumeSignal").AddComponent<flagRestorePlayer>();
            restore.restoreHP = data.hpRecover;
            restore.restoreHungry = data.hungryRecover;
            restore.restoreEnergy = 0;
            PlayerActionRecord.ReportEat(data.pickingItemName, true, data.hpRecover, data.hungryRecover);
            Hand.Remove(data.pickingItemName);
            // Eating does not empty the hand: sPickUpItem puts a fresh item of the same entry
            // there and releases the eaten one.
            Hand.Take(entry);
            SoundManager.Play2DSound("Audio/Eat");
            if (data.hpRecover > 0) SoundManager.Play2DSound("Audio/Heal", delaySeconds: 0.4f);
        }
        Pool.ReleaseAllEntityWithComponent<flagEatItem>();
    }
}

public sealed class sThrowItem : ECS_Systems
{
    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagThrowItem>();
        if (wishes.Count == 0) return;
        var picker = cItemPicker.Instance;
        // The wish is kept while the hand cools down, and thrown on a later run.
        if (picker is { currentHolding: not null, coolDown: > 0 }) return;
        if (picker.currentHolding is { itemInInventory: { amount: > 0 } entry, pickItemController: { } model } item)
        {
            // The charge is read here, before the pick-up posted below sets the storage back to 0.
            model.Throw(PickingItem.Aim(wishes[0].ScreenPoint), picker.currentStorage, GameDefine.powerLevelAmount);
            picker.StartCoolDown(wishes[0].IsSubAction);
            Hand.Remove(item.itemData.pickingItemName);
            // The thrown item lives on in the air. Were it still held, sPickUpItem would take it
            // for the old item and release it in flight.
            picker.currentHolding = null;
            Hand.Take(entry);
        }
        Pool.ReleaseAllEntityWithComponent<flagThrowItem>();
    }
}

/// <summary>Charges the held item while its slot is held down.</summary>
public sealed class sStoreItemPower : ECS_Systems
{
    public override void Excute()
    {
        var picker = cItemPicker.Instance;
        if (picker.currentHolding is not { } item) return;
        // Letting go of the action or running out of the item wipes the charge, so a throw that is
        // to use it has to be served before this point.
        if (item.itemInInventory is not { amount: > 0 } || !cPlayerAdventureInput.Instance.onTapMainAction)
        {
            CancelStoring(picker);
            return;
        }
        if (!picker.inStoring)
        {
            picker.inStoring = true;
            PreparePowerStoreEffectPresent(picker);
        }
        var power = item.itemData.powerProperties;
        // At the top level the charge stands still. An item whose highest level is 0 stops here on
        // the first run and never gathers any.
        if (picker.currentPowerLevel == power.maxPowerLevel) return;
        // Each level reached makes charging faster: a speed of 10 and an acceleration of 0.5 give
        // 10 at level 0, 15 at level 1 and 20 at level 2.
        var speed = power.powerStorageSpeed * (power.powerStorageLevelAcceleration * picker.currentPowerLevel + 1);
        picker.currentStorage += speed * GameDefine.logicTime;
        Hand.Bar?.UpdatePowerLevelValue(picker.currentStorage / GameDefine.powerLevelAmount);
        if (picker.currentStorage <= GameDefine.powerLevelAmount) return;
        item.powerLevel = ++picker.currentPowerLevel;
        // What goes beyond a level counts towards the next: if a level takes 100, 103 leaves 3. At
        // the last level the storage is held at exactly one full level, so the bar stays full. One
        // run raises the level by one at most.
        if (picker.currentPowerLevel < power.maxPowerLevel) picker.currentStorage -= GameDefine.powerLevelAmount;
        else picker.currentStorage = GameDefine.powerLevelAmount;
        PresentLevelUp(picker.currentPowerLevel, power.maxPowerLevel, picker.powerStorePresentControl);
    }

    public static void CancelStoring(cItemPicker picker)
    {
        // This is called on every run without charging, so it does its work only once, after a
        // charge has really begun.
        if (!picker.inStoring) return;
        picker.inStoring = false;
        picker.currentPowerLevel = 0;
        picker.currentStorage = 0;
        if (picker.currentHolding is { } item) item.powerLevel = 0;
        Hand.Bar?.ResetPowerLevelDisplay();
        Hand.EndChargeDisplay(picker);
    }

    /// <summary>
    /// Needs an item in the hand. The display arrives later, when the charge may be over or another
    /// display may have taken the place; it is then ended at once. Init runs before that choice,
    /// because End needs the AddressAsset it finds.
    /// </summary>
    public static void PreparePowerStoreEffectPresent(cItemPicker picker)
    {
        if (PowerStorePresent.AddressOf(picker.currentHolding!.itemData) is not { Length: > 0 } address) return;
        AddressAssetFactory.Order(address, PlayerInAdventure.Instance.pickUpContainer, thing =>
        {
            if (thing.Get<PowerStorePresent>() is not { } display) return;
            display.Init(address);
            if (picker is { Released: false, inStoring: true, powerStorePresentControl: null }) picker.powerStorePresentControl = display;
            else display.End();                             // it comes too late
        });
    }

    public static void PresentLevelUp(int level, int most, PowerStorePresent? display)
    {
        Hand.Bar?.UpdatePowerLevelDisplay(level);
        if (!display.IsAlive()) return;
        if (level == most) display.MaxLevel();
        else display.LevelUp();
    }
}

/// <summary>What glows in the hand while an item is charged.</summary>
public sealed class PowerStorePresent : Behaviour
{
    public Animator animator = null!;
    AddressAsset? _addressAsset;

    /// <summary>
    /// The item's own display goes first, then a common one for its main action. Null means that
    /// charging shows nothing in the hand.
    /// </summary>
    public static string? AddressOf(PickingItemData item)
    {
        if (item.powerProperties.powerStorePresent is { Length: > 0 } own) return own;
        return item.mainAction switch
        {
            Item.Action.shootWith => "DefaultBulletCharge",
            Item.Action.throwOut or Item.Action.summonOn => "DefaultThrowCharge",
            _ => null,
        };
    }

    /// <summary>
    /// A display that was only set inactive can come back with its old state, so the top-level mark
    /// and a LevelUp still pending are cleared before it is shown.
    /// </summary>
    public void Init(string address)
    {
        animator.SetBool("MaxLevel", false);
        animator.SetTrigger("Reset");
        animator.ResetTrigger("LevelUp");
        _addressAsset = owner.Get<AddressAsset>();
    }

    public void LevelUp() => animator.SetTrigger("LevelUp");

    public void MaxLevel()
    {
        LevelUp();
        animator.SetBool("MaxLevel", true);
    }

    /// <summary>
    /// A display with an AddressAsset is set inactive through it; one without is destroyed.
    /// </summary>
    public void End()
    {
        animator.SetBool("MaxLevel", false);
        if (_addressAsset is not null) _addressAsset.InActive();
        else owner.Destroy();
    }
}

/// <summary>Shows where a charged throw will go.</summary>
public sealed class sFindTrajectoryPoints : ECS_Systems
{
    const int Points = 40;

    public readonly record struct AccelerationAtTime(float StartTime, Vector3 Acceleration);

    /// <summary>
    /// One buffer, filled anew for each drawing, so whoever keeps the array will see the next way
    /// written over it.
    /// </summary>
    readonly Vector3[] _points = new Vector3[Points];

    public override void Excute()
    {
        if (!LineDrawer.HasInstance) return;
        var picker = cItemPicker.Instance;
        var canThrow = picker.currentHolding is { itemData.mainAction: Item.Action.throwOut, itemInInventory.amount: not 0 };
        if (!canThrow || !cPlayerAdventureInput.Instance.onTapMainAction)
        {
            LineDrawer.Instance.ClearPoints();
            return;
        }
        var from = PlayerInAdventure.Instance.pickUpContainer.worldPosition;
        var how = picker.currentHolding!.itemData.throwProperties;
        var aim = PickingItem.Aim(new(0.5f, 0.5f));
        var (velocity, flyTime) = PickingItem.Launch(from, aim, picker.currentStorage, GameDefine.powerLevelAmount, how);
        // The flight has two stages: straight on without gravity until flyTime, then falling.
        AccelerationAtTime[] steps = [new(0, default), new(flyTime, Physics.Gravity)];
        for (var i = 0; i < Points; i++) _points[i] = from + GetDisplacementAtTime(velocity, i * GameDefine.logicTime, steps);
        LineDrawer.Instance.DrawPoints(_points);
    }

    /// <summary>
    /// Adds up the way stage by stage and carries the speed reached into the next. The stages must
    /// be in order of time, the first starting at 0; the last runs on to the asked time. With speed
    /// 10 forward, 0.2 seconds straight and then a pull of 10 down, time 0.5 gives 2 forward, then
    /// 3 forward and 0.45 down: 5 forward and 0.45 down in all.
    /// </summary>
    public static Vector3 GetDisplacementAtTime(Vector3 velocity, float time, IReadOnlyList<AccelerationAtTime> steps)
    {
        var way = Vector3.Zero;
        for (var i = 0; i < steps.Count; i++)
        {
            var seconds = MathF.Min(time, i + 1 < steps.Count ? steps[i + 1].StartTime : time) - steps[i].StartTime;
            // The asked time lies before this stage begins, so it adds nothing.
            if (seconds <= 0) continue;
            way += velocity * seconds + steps[i].Acceleration * (0.5f * seconds * seconds);
            velocity += steps[i].Acceleration * seconds;
        }
        return way;
    }
}

/// <summary>Draws a way through the scene, with a mark where it first meets something.</summary>
public sealed class LineDrawer : SingletonBehaviour<LineDrawer>
{
    static readonly int Surfaces = Layers.Of(Layer.Default) | sShootNervousBullet.Aimable;
    /// <summary>
    /// Lifts the mark a little off the surface, so that the two do not flicker through each other.
    /// </summary>
    const float AboveGround = 0.02f;

    public Ribbon Line = null!;
    public SceneObject Marker = null!;
    public bool IsShowingTrajectory = true;

    protected override void FirstFrame() => ClearPoints();

    public void ClearPoints()
    {
        Line.enabled = false;
        Marker.SetActive(false);
    }

    public void DrawPoints(Vector3[] points)
    {
        if (!IsShowingTrajectory) return;
        Line.enabled = true;
        Line.Set(points);
        CheckCollision(points);
    }

    /// <summary>
    /// Tests the way piece by piece from its start, each ray only as long as its piece, so the
    /// first hit found is the first along the curve. The line itself is not cut there. With no hit,
    /// or fewer than two points, the mark is hidden.
    /// </summary>
    public void CheckCollision(Vector3[] points)
    {
        for (var i = 1; i < points.Length; i++)
        {
            var step = points[i] - points[i - 1];
            if (!Physics.Raycast(new(points[i - 1], step.Unit()), out var hit, step.Length(), Surfaces)) continue;
            Marker.SetActive(true);
            Marker.worldPosition = hit.point + hit.normal * AboveGround;
            Marker.LookAlong(hit.normal);
            return;
        }
        Marker.SetActive(false);
    }
}
