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

/// <summary>The one test of what an item can do to a thing. Who asks for nothing takes everything.</summary>
public static class ItemAttributesChecker
{
    public static bool ValidateValue(int properties, int targetValue, GameDefine.Check check) => check switch
    {
        GameDefine.Check.equal => properties == targetValue,
        GameDefine.Check.lte => properties <= targetValue,
        GameDefine.Check.lt => properties < targetValue,
        GameDefine.Check.gt => properties > targetValue,
        GameDefine.Check.gte => properties >= targetValue,
        _ => false,
    };

    internal static bool Has(Dictionary<string, int> item, string? field, int value, GameDefine.Check check)
        => field is not null && item.TryGetValue(field, out var own) && ValidateValue(own, value, check);

    public static bool CheckReact(Dictionary<string, int> itemAttributes, List<PropAction.PropActionAttribute> wanted)
        => wanted.TrueForAll(one => Has(itemAttributes, one.field, one.value, one.check));
}

public sealed class AttributeShootReactor : ShootReactor
{
    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    public Action? OnSuccess, OnFail;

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
            if (!item.Released) Pool.ReleaseEntity(item.Entity);
            PlayerActionRecord.RecordShootItemLost(data.pickingItemName);
        };
    }
}
