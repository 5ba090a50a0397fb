/*
 * Gives things in the scene events for being shot, burst, thrown at or tapped, and two reactors
 * that also judge the item used. Setup of those two adds a handler to React that compares the
 * item's attributes with ReactToAttributes and calls OnSuccess or OnFail. A thrown item that fits
 * is released as well and recorded as lost.
 */
using System.Numerics;

namespace Streetlore;

// Whoever wants to know that a thing was hit adds a handler; whoever hits it raises the event.

public class ShootReactor : Behaviour { public Action<NervousBullet, Vector3>? React; }
public sealed class BurstReactor : Behaviour { public Action<NervousBullet, Vector3>? React; }
public class ThrowReactor : Behaviour { public Action<cPickingItem, Vector3, Vector3>? React; }
public sealed class TapReactor : Behaviour { public Action<Vector3>? React; }

public abstract class ThrowItemReactor : Behaviour
{
    public abstract void OnThrowItemHit(cPickingItem pickingItem, Vector3 hitAt);
    public virtual void Endup() => owner.Remove(this);
}

public sealed class AttributeShootReactor : ShootReactor
{
    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    public Action? OnSuccess, OnFail;

    /// <summary>
    /// Meant to be called once per reactor: each call adds another handler, and each handler runs
    /// all callbacks gathered so far.
    /// </summary>
    public void Setup(Action? onSuccessCallback, Action? onFailCallback)
    {
        (OnSuccess, OnFail) = (OnSuccess + onSuccessCallback, OnFail + onFailCallback);
        React += (bullet, _) =>
        {
            var attributes = bullet.bulletData.PickingItemData.itemAttributes;
            Log.Note(string.Join('\n', attributes.Select(one => $"{one.Key} : {one.Value}").Prepend("---CheckReact---")));
            (ItemAttributesChecker.CheckReact(attributes, ReactToAttributes) ? OnSuccess : OnFail)?.Invoke();
        };
    }
}

public sealed class AttributeThrowReactor : ThrowReactor
{
    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    public Action? OnSuccess, OnFail;

    /// <summary>What fits is used up; what does not falls down.</summary>
    public void Setup(Action? onSuccessCallback, Action? onFailCallback)
    {
        (OnSuccess, OnFail) = (OnSuccess + onSuccessCallback, OnFail + onFailCallback);
        React += (item, _, _) =>
        {
            var data = item.itemData;
            if (!ItemAttributesChecker.CheckReact(data.itemAttributes, ReactToAttributes))
            {
                OnFail?.Invoke();
                return;
            }
            OnSuccess?.Invoke();
            // The callbacks run while the item still exists, and one of them may have released it
            // already, hence the check. The data was fetched beforehand, so the name is still at
            // hand for the record.
            if (!item.Released) Pool.ReleaseEntity(item.Entity);
            PlayerActionRecord.RecordShootItemLost(data.pickingItemName);
        };
    }
}
