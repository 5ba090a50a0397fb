/*
 * Carries a prop from being hit to giving up its drops, in systems that pass work on through
 * signals and the prop's triggerKey list. An item hit queues a trigger there;
 * sPropTriggerActionResult empties the list, takes hp through DamageToProp and hands out one
 * waiting drop for a known key. Ending has two stages: flagStartPropEnd cuts the links and lets go
 * of drops marked dropOnPopDead, and flagPropEnd bursts dropItemList and releases what still
 * waits. These stages share dropItemInReaction, so a drop that is handed out also leaves its list.
 * Throwing wished items stands apart from this path.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The first rule of a prop that accepts an item names what happens.</summary>
public sealed class sPropReactToItem : SignalSystem<flagPropReactToItem>
{
    protected override void Hear(flagPropReactToItem hit)
    {
        if (hit.TheProp.Released) return;
        var data = hit.ThePickingItemData;
        if (hit.TheProp.actionsByItem.Find(action => PropAction.CheckReact(data.itemAttributes, action)) is not { } rule)
        {
            // When no rule fits, the effect shows where the item hit and nothing is queued, so the
            // prop loses no hp.
            AddressAssetFactory.Order("WrongFX", hit.HappenPosition);
            return;
        }
        // Without TakeTheThrowItem the item stays null, so isLost is false and the player's record
        // says the item was kept.
        var item = rule.responseOnItem == PropAction.ResponseOnItem.TakeTheThrowItem ? hit.ThePickingItemComponent : null;
        var isLost = item is { Released: false };
        if (isLost) Pool.ReleaseEntity(item!.Entity);
        var reason = PropResult.TriggerInfo.TriggerReason.ItemReactToProp;
        // A rule without a result queues an empty key, which sPropTriggerActionResult handles as a
        // plain tap with this atk.
        hit.TheProp.triggerKey.Add(new(rule.result ?? "", reason, data.atk, data.pickingItemName, isLost));
    }
}

public sealed class sPropTriggerActionResult : ECS_Systems
{
    public override void Excute()
    {
        foreach (var prop in Pool.GetAccessComponentList<cProp>().ToArray())
        {
            if (prop.triggerKey.Count == 0) continue;
            // The copy lets a reaction change triggerKey without breaking the loop. A key that
            // reactions does not hold matches neither branch and is dropped by the Clear.
            foreach (var trigger in prop.triggerKey.ToArray())
                if (trigger.Key is not { Length: > 0 } key) Tapped(prop, trigger.Atk);
                else if (prop.reactions.TryGetValue(key, out var result)) React(prop, trigger, key, result);
            prop.triggerKey.Clear();
        }
    }

    static void Tapped(cProp prop, int atk)
    {
        var damage = DamageToProp(prop, atk);
        if (damage > 0)
        {
            SoundManager.Play2DSound("Audio/Touch");
            PlayerActionRecord.RecordEmptyClickDamageOnProp(prop.pointId, damage);
        }
        if (prop.isPickUp && prop.hp < 1) prop.AddComponent<flagPropEnd>();
    }

    static void React(cProp prop, PropResult.TriggerInfo trigger, string key, mPropResult result)
    {
        prop.present?.TriggeredReaction("");
        // A key with no entry stops here, before any damage. An entry whose list is empty still
        // does its damage and is recorded, then stops at the count check.
        if (!prop.dropItemInReaction.TryGetValue(key, out var drops)) return;
        var damage = result.hpDamage ? DamageToProp(prop, trigger.Atk) : 0;
        if (trigger.Reason == PropResult.TriggerInfo.TriggerReason.ItemReactToProp)
            PlayerActionRecord.ItemReactOnProp(trigger.ItemName, trigger.ItemLost, prop.pointId, key, damage);
        if (drops.Count == 0) return;
        var drop = Chance.Of(drops);
        var (name, amount) = (drop.itemName, drop.carryItemAmount);
        PlayerActionRecord.ReportPropActionDrop(prop.pointId, name, Math.Abs(amount), key);
        cAdventureObjective.CollectOne(name, prop.pointId, 0);
        // An endless drop is replaced in its own slot, so a list of three stays at three; another
        // drop is removed, leaving two. An endless drop whose attachedPoint is gone is removed as
        // well.
        if (drop.isInfinity && drop.attachedPoint.IsAlive()) drops[drops.IndexOf(drop)] = drop.attachedPoint.Make(name, amount);
        else drops.Remove(drop);
        if (drop.view.IsAlive() && (drop.instanceDrop || drop.present == PropReactionDropPoint.PresentBeforeDrop.PresentOnDrop))
            AddressAssetFactory.Order("CloudFX", drop.view.worldPosition);
        if (drop.instanceDrop)
        {
            flagTakeAttractObject.Give(name, Math.Abs(amount));
            Pool.ReleaseEntity(drop.Entity);
        }
        else DropItemFactory.LetGo(drop);
    }

    /// <summary>
    /// Gives the hp that is left, not the loss: atk 5 on hp 10 with def 2 leaves 7, and atk 1
    /// leaves 10. Clamp throws when maxHp is below 0.
    /// </summary>
    public static int DamageFormula(int atk, int hp, int def, int maxHp) => Math.Clamp(hp - Math.Max(0, atk - def), 0, maxHp);

    /// <summary>
    /// Returns the hp really lost, so atk 10 on hp 3 without def gives 3. The hp display is
    /// refreshed even when nothing was lost; the hit effects need a loss.
    /// </summary>
    public static int DamageToProp(cProp prop, int atk)
    {
        var before = prop.hp;
        prop.hp = DamageFormula(atk, before, prop.def, prop.maxHp);
        prop.present?.OnPropUpdateHp(prop.hpShare);
        if (prop.hp < before)
        {
            if (prop.focusReactor.IsAlive()) prop.focusReactor.UpdateHp();
            if (prop.ui.IsAlive()) prop.ui.Flash();
            prop.present?.OnPropEffect();
        }
        if (prop.hp <= 0) prop.present?.OnPropGoingToDie();
        return before - prop.hp;
    }
}

public sealed class sPropStartEnd : ECS_Systems
{
    public override void Excute()
    {
        var ends = Pool.GetAccessComponentList<flagStartPropEnd>();
        if (ends.Count == 0) return;
        foreach (var end in ends.ToArray())
        {
            if (end.AccessComponent<cProp>() is not { } prop)
            {
                Log.Note("no prop component");
                continue;
            }
            prop.EndLinks();
            if (prop.dropItemList is null) continue;
            // Walking backwards keeps the remaining indexes right after RemoveAt. Removal also
            // keeps sPropEnd from releasing a drop that was already let go.
            foreach (var drops in prop.dropItemInReaction.Values)
                for (var i = drops.Count - 1; i >= 0; i--)
                    if (drops[i].dropOnPopDead)
                    {
                        DropItemFactory.LetGo(drops[i]);
                        drops.RemoveAt(i);
                    }
        }
        // Removes just the marks, as they sit on the props' own entities, which must live on until
        // flagPropEnd.
        Pool.ReleaseComponentInPool<flagStartPropEnd>();
    }
}

public sealed class sPropEnd : SignalSystem<flagPropEnd>
{
    protected override void Hear(flagPropEnd end)
    {
        if (end.AccessComponent<cProp>() is { } prop) End(prop);
        else Log.Note("no prop component");
    }

    static void End(cProp prop)
    {
        PlayerActionRecord.ReportPropEnd(prop.pointId, prop.isPickUp);
        if (prop.dropItemList is not { } drops) return;
        var source = prop.present is { } present && present.IsAlive() ? present.dropPostiion ?? present.owner : prop.pickUpObject;
        // The place is copied now, as the burst goes on over later frames; with no living source
        // it is the world's origin.
        var place = source.IsAlive() ? source.worldPosition : default;
        // A scene object of its own carries the routine, so it does not hang on the prop's
        // objects.
        var dropper = new SceneObject("ItemDropper").Add<PropItemDropper>();
        foreach (var drop in drops)
        {
            dropper.DropAdd(prop.propName, prop.pointId, drop.itemName, place, drop.amount);
            PlayerActionRecord.ReportPropEndDrop(prop.pointId, drop.itemName, drop.amount, prop.isPickUp);
        }
        foreach (var waiting in prop.dropItemInReaction.Values.SelectMany(list => list))
            if (!waiting.Released) Pool.ReleaseEntity(waiting.Entity);
        if (prop.isPickUp && prop.pickUpObject?.Get<Collider>() is { } collider) collider.enabled = false;
        // Comes after the last DropAdd, because Steps walks the same list and adding to it
        // meanwhile would throw.
        dropper.Burst();
    }

    /// <summary>Hands out what a prop held, one after the other.</summary>
    public sealed class PropItemDropper : Behaviour
    {
        readonly record struct Drop(int pointId, string itemName, Vector3 place, int amount);
        readonly List<Drop> _drops = [];
        string _myPropName = "";

        public void DropAdd(string propName, int poinId, string itemName, Vector3 pos, int dropAmount)
        {
            _myPropName = propName;
            _drops.Add(new(poinId, itemName, pos, dropAmount));
        }

        public void Burst() => StartRoutine(Steps());

        IEnumerator Steps()
        {
            foreach (var drop in _drops)
            {
                DropItemFactory.BurstDropItem(drop.itemName, drop.place, drop.amount);
                Log.Note($"{_myPropName} leaves {drop.itemName}\nCheck item drop is target Item: {drop.itemName}");
                // Counts once for each piece: an amount of 3 makes three calls.
                for (var i = 0; i < drop.amount; i++) cAdventureObjective.CollectOne(drop.itemName, drop.pointId, 0);
                yield return Wait.Seconds(0.2f);
            }
            owner.Destroy();
        }
    }
}

/// <summary>Throws what a part wishes for, when the hand is free and the item is there; the part shakes its head when it is not.</summary>
public sealed class sAutoThrowItem : ECS_Systems
{
    const float Spread = 0.2f;

    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagRequestAutoThrowItem>();
        if (wishes.Count == 0) return;
        foreach (var wish in wishes)
        {
            // At most one item is made per run. A wish is not kept for later: those behind this
            // break are released below too and must be raised again.
            if (cItemPicker.Instance.coolDown > 0) break;
            // A missing inventory, an unknown item and an amount of 0 all end here, and the next
            // wish gets its turn.
            if (cItemInventory.Mine?.itemDict.GetValueOrDefault(wish.itemName) is not { amount: > 0 })
            {
                if (wish.requestFromPart.StatusUI.IsAlive()) wish.requestFromPart.StatusUI.Shake();
                continue;
            }
            var item = PickItemFactory.PickItem(wish.itemName);
            // The item must be made before its mainAction can be read. One that is not for
            // throwing is released and stays in the hand's stock, yet it still uses up this run.
            if (item.itemData.mainAction != Item.Action.throwOut) Pool.ReleaseEntity(item.Entity);
            else
            {
                item.threw = true;
                // Scatters on the ground plane and keeps the height: a target x of 3 becomes 2.8
                // to 3.2.
                item.throwDest = wish.targetPosition + Chance.In(new(-Spread, 0, -Spread), new(Spread, 0, Spread));
                Hand.Remove(wish.itemName);
            }
            break;
        }
        Pool.ReleaseAllEntityWithComponent<flagRequestAutoThrowItem>();
    }
}
