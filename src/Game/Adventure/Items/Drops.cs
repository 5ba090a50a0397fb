/*
 * Brings items that things and creatures let go of into the player's inventory. DropItemFactory
 * makes a pooled cDropItem and loads its model, which either leaps out at once or waits at its
 * point until LetGo. From then on sAttractObjectUpdate counts the cAttractObject down and puts a
 * card in the model's place; BurstOutCard throws that card outwards, and AttractObject flies it to
 * the camera. On arrival a flagTakeAttractObject signal is posted, and sTakeAttrackObject adds the
 * amount to cItemInventory.Mine. Models load late and entities return to the pool, so the steps
 * check that what they hold is still there.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>An item on its way out of a thing or a creature.</summary>
public sealed class cDropItem : ECS_Component
{
    public string itemName = "";
    public PropReactionDropPoint? attachedPoint;
    public SceneObject? view;
    public float burstUpwardForce;
    /// <summary>
    /// PresentOnDrop keeps the loaded model hidden at its point until LetGo switches it on.
    /// </summary>
    public PropReactionDropPoint.PresentBeforeDrop present;
    public bool dropOnPopDead, instanceDrop, isInfinity;
    /// <summary>Below 0 it never runs out.</summary>
    public int carryItemAmount;

    /// <summary>
    /// Components come from a pool and are used again, so what an earlier drop left behind is
    /// cleared here. The name is cleared in OnRelease, while force and amount are left to Make,
    /// which writes both for a new drop.
    /// </summary>
    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        attachedPoint = null;
        view = null;
        present = default;
        dropOnPopDead = instanceDrop = isInfinity = false;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        itemName = "";
        // Once the model has loaded, cAttractObject.View holds the same one, so whichever
        // component is released second has to ask whether it is still there.
        if (view.IsAlive()) view.Destroy();
    }
}

/// <summary>A thing that will turn into a card and come to the player.</summary>
public sealed class cAttractObject : ECS_Component
{
    public AttractObject.Type Type;
    public SceneObject? View;
    /// <summary>
    /// Seconds left until the model gives way to a card. They run down only while AbstractToPlayer
    /// is true.
    /// </summary>
    public float AbstractToPlayerCounter;
    public bool AbstractToPlayer;
    public int AttractAmount;

    /// <summary>
    /// Type, the counter and AbstractToPlayer are not reset here; Attract writes them when it ties
    /// a model to its drop.
    /// </summary>
    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        AttractAmount = 0;
        View = null;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (View.IsAlive()) View.Destroy();
    }
}

public sealed class flagTakeAttractObject : ECS_Signal
{
    public string ItemName = "";
    public int Amount;

    /// <summary>
    /// Posts the gift on an entity of its own, so the giver needs no inventory at hand:
    /// sTakeAttrackObject collects it on its next run.
    /// </summary>
    public static void Give(string itemName, int amount)
    {
        var signal = Pool.AddEntity("TakeItemSignal").AddComponent<flagTakeAttractObject>();
        signal.ItemName = itemName;
        signal.Amount = amount;
    }
}

public static class DropItemFactory
{
    /// <summary>
    /// BurstBlow is the impulse for models that leap at once. The two waits are in seconds and go
    /// into AbstractToPlayerCounter.
    /// </summary>
    const float BurstForce = 6, BurstBlow = 3, BurstWait = 0.4f, PropWait = 0.8f;

    static cDropItem Make(string name, float force, int amount)
    {
        var drop = Pool.AddEntity("DropItem").AddComponent<cDropItem>();
        drop.itemName = name;
        drop.burstUpwardForce = force;
        drop.carryItemAmount = amount;
        return drop;
    }

    /// <summary>Jumps out at once, and flies to the player as a card.</summary>
    public static cDropItem BurstDropItem(string name, Vector3 position, int amount)
    {
        var drop = Make(name, BurstForce, amount);
        // A Memory item loads no model: its card is made straight away, so the drop returned here
        // has no view.
        if (DataCollection.GetItemBlueprint(name)?.type == Item.Type.Memory) CardFactory.CreateCardWorld(name, position, amount);
        else new DropItemResourceHandle(drop, position, null, amount).LoadBurstingItem();
        return drop;
    }

    /// <summary>Waits at its point of a thing until the thing lets go of it.</summary>
    public static cDropItem CreatePropActionDropItem(
        string name, SceneObject parent, float force, bool dropWhenPropDies,
        PropReactionDropPoint.PresentBeforeDrop present, int amount, bool instantDrop)
    {
        var drop = Make(name, force, amount);
        drop.present = present;
        drop.dropOnPopDead = dropWhenPropDies;
        drop.instanceDrop = instantDrop;
        // A negative amount marks an endless supply, yet its size still counts: -3 sets isInfinity
        // and hands 3 pieces to the model, while carryItemAmount stays -3.
        drop.isInfinity = amount < 0;
        VogECS_Core.Instance.WaitFor(new DropItemResourceHandle(drop, default, parent, Math.Abs(amount)).LoadWaitingItem());
        return drop;
    }

    /// <summary>Brings the model of one drop.</summary>
    public sealed class DropItemResourceHandle(cDropItem _dropItemComponent, Vector3 _targetPosition, SceneObject? _parent, int _amount)
    {
        const int DropLayer = 12;
        /// <summary>
        /// Taken when the handle is made and asked when the model arrives. If the drop has been
        /// released or the parent destroyed by then, nobody would own the model, so Load destroys
        /// it instead of passing it on.
        /// </summary>
        readonly Func<bool> _isStillWanted = _dropItemComponent.LivesOn();

        Loading Load(Action<SceneObject?> done)
        {
            var address = DataCollection.GetItemBlueprint(_dropItemComponent.itemName)?.addresses.itemAssetAddress;
            return ItemModel.Instantiate(address, model =>
            {
                if (_isStillWanted() && !_parent.IsDestroyed()) done(model);
                else model?.Destroy();
            });
        }

        public Loading LoadBurstingItem() => Load(model =>
        {
            if (model is null)                              // nothing to see, but the item is the player's
            {
                CardFactory.CreateCardWorld(_dropItemComponent.itemName, _targetPosition, _amount);
                return;
            }
            model.worldPosition = _targetPosition;
            // The count starts at once: after 0.4 seconds in the air the model turns into its
            // card.
            Attract(model, BurstWait).AbstractToPlayer = true;
            ItemModel.Free(model).AddImpulse(Directions.Burst(3) * BurstBlow);
        });

        public Loading LoadWaitingItem() => Load(model =>
        {
            if (model is null) return;
            // The parent comes first, so that the zeros which follow are measured from it and the
            // model lies right at its point.
            model.SetParent(_parent);
            (model.position, model.angles, model.layer) = (default, default, DropLayer);
            Attract(model, PropWait);
            // Comes after Attract, which switches on only the view within the model; this decides
            // whether the model as a whole is seen while it waits.
            model.SetActive(_dropItemComponent.present != PropReactionDropPoint.PresentBeforeDrop.PresentOnDrop);
        });

        /// <summary>
        /// Ties the loaded model to the drop's entity, so that releasing the entity also destroys
        /// the model. The countdown is filled but stands still, because AbstractToPlayer starts
        /// false; a bursting item sets it at once, a waiting one in LetGo.
        /// </summary>
        cAttractObject Attract(SceneObject model, float seconds)
        {
            _dropItemComponent.view = model;
            model.Add<EntityLinker>().Link(_dropItemComponent.Entity);
            ItemModel.View(model).SetActive(true);
            var way = _dropItemComponent.AddComponent<cAttractObject>();
            way.Type = AttractObject.Type.DropItem;
            way.View = model;
            way.AttractAmount = _amount;
            way.AbstractToPlayer = false;
            way.AbstractToPlayerCounter = seconds;
            return way;
        }
    }

    /// <summary>The thing lets go: the drop jumps up, and is on its way.</summary>
    public static void LetGo(cDropItem drop)
    {
        // Without a living model there is nothing to throw, so the item goes straight to the
        // inventory with no card. Releasing the entity also makes a model that arrives later
        // unwanted, and Load destroys it.
        if (!drop.view.IsAlive())
        {
            flagTakeAttractObject.Give(drop.itemName, Math.Abs(drop.carryItemAmount));
            Pool.ReleaseEntity(drop.Entity);
            return;
        }
        drop.view.SetActive(true);
        // Loosened where it is, so that the model no longer moves or goes away with the thing it
        // came from.
        drop.view.SetParentInPlace(null);
        ItemModel.Free(drop.view).AddImpulse(Directions.Burst(2) * drop.burstUpwardForce);
        drop.AddComponent<cAttractObject>().AbstractToPlayer = true;
    }
}

/// <summary>What has lain long enough turns into a card, with a puff.</summary>
public sealed class sAttractObjectUpdate : ECS_Systems
{
    /// <summary>
    /// Filled during the walk and released after it, so that the components being walked through
    /// are not released under the loop. It is empty again at the end of a run.
    /// </summary>
    public static readonly List<ECS_Entity> ReleaseList = [];

    public override void Excute()
    {
        foreach (var thing in Pool.GetAccessComponentList<cAttractObject>())
        {
            if (!thing.AbstractToPlayer) continue;
            thing.AbstractToPlayerCounter -= GameDefine.logicTime;
            if (thing.AbstractToPlayerCounter >= 0) continue;
            // A dropped item brings its whole amount, a thrown one comes back as 1. DropCard has
            // no case of its own: it gets no name and is released without a card.
            var (name, amount) = thing.Type switch
            {
                AttractObject.Type.DropItem => (thing.AccessComponent<cDropItem>()?.itemName, Math.Abs(thing.AttractAmount)),
                AttractObject.Type.ThrowItem => (thing.AccessComponent<cPickingItem>()?.itemData.pickingItemName, 1),
                _ => (null, 0),
            };
            if (name is null && thing.Type == AttractObject.Type.ThrowItem) Log.Note("The picking Item has already been released");
            if (name is not null && thing.View.IsAlive())
            {
                CardFactory.CreateCardWorld(name, thing.View.worldPosition, amount);
                AddressAssetFactory.Order("CloudFX", thing.View.worldPosition);
            }
            ReleaseList.Add(thing.Entity);
        }
        Pool.ReleaseEntity(ReleaseList);
        ReleaseList.Clear();
    }
}

public sealed class sTakeAttrackObject : ECS_Systems
{
    public override void Excute()
    {
        var gifts = Pool.GetAccessComponentList<flagTakeAttractObject>();
        if (gifts.Count == 0) return;
        if (cItemInventory.Mine is null)
        {
            // Leaves before the release at the end, so this system does not use up the gifts and
            // can take them on a later run, once there is an inventory.
            Log.Warn("Missed Item Inventory");
            return;
        }
        foreach (var gift in gifts.ToArray()) AddItem(gift.ItemName, gift.Amount);
        Pool.ReleaseAllEntityWithComponent<flagTakeAttractObject>();
    }

    public static void AddItem(string name, int count) => TakeAnItem(name, cItemInventory.Mine!, count);

    /// <summary>
    /// Adds to the slot and cuts off at its limit: with a limit of 10, 8 held and 5 given make 13,
    /// which is set back to 10 and reported as full. Landing on exactly 10 counts as an ordinary
    /// gain. A name without a blueprint changes nothing.
    /// </summary>
    public static void TakeAnItem(string name, cItemInventory inventory, int count)
    {
        if (DataCollection.GetItemBlueprint(name) is not { } blueprint) return;
        var (item, most) = (inventory.Take(name, blueprint), blueprint.properties.slotMaxAmount);
        // An endless item ignores the count and stands at 1; sRemoveItemInInventory never lowers
        // it, so the checks for an amount above 0 keep passing.
        if (blueprint.properties.isinfinity) item.amount = 1;
        else if ((item.amount += count) > most)
        {
            item.amount = most;
            Hand.Bar?.SlotFull(item);
            return;
        }
        Hand.Bar?.OnGetItem(item);
    }

    public static void TakeDropItem(ECS_Entity entity, cItemInventory inventory)
    {
        if (entity.AccessComponent<cDropItem>() is { } drop) TakeAnItem(drop.itemName, inventory, 1);
    }

    public static void TakeThrowItem(ECS_Entity entity, cItemInventory inventory)
    {
        if (entity.AccessComponent<cPickingItem>() is { } item) TakeAnItem(item.itemData.pickingItemName, inventory, 1);
    }
}

/// <summary>A card on its way to the player, ever faster.</summary>
public sealed class AttractObject : Behaviour
{
    public enum Type { DropItem, DropCard, ThrowItem }
    const float Fastest = 30, BelowEye = 0.9f, Arrived = 0.5f;

    public float _accelerate = 50;

    public void Setup(string itemName, int amount) => StartRoutine(MoveToPlayer(itemName, amount));

    IEnumerator MoveToPlayer(string itemName, int amount)
    {
        // Infinity lets the first step happen whatever the distance. The loop also ends when the
        // camera is gone, and the item is then given at once.
        for (var (speed, left) = (0f, float.PositiveInfinity); left >= Arrived && MainCamera.HasInstance;)
        {
            var seconds = Host.Current.delta;
            // At 50 per second the top speed of 30 is reached after 0.6 seconds. A first frame of
            // 0.02 seconds gives a speed of 1 and a step of 0.02.
            speed = MathF.Min(speed + seconds * _accelerate, Fastest);
            var way = MainCamera.Instance.owner.worldPosition - Vector3.UnitY * BelowEye - owner.worldPosition;
            // No step is longer than the way that is left, so a fast card cannot shoot past its
            // target.
            var step = MathF.Min(way.Length(), speed * seconds);
            owner.worldPosition += way.Unit() * step;
            left = way.Length() - step;
            yield return null;
        }
        // The gift is posted before the card is destroyed, because this routine runs on the card
        // itself.
        flagTakeAttractObject.Give(itemName, amount);
        owner.Destroy();
    }
}

/// <summary>A card that leaps out, and then comes to the player.</summary>
public sealed class BurstOutCard : Behaviour
{
    const float Reach = 1.5f;
    public static float BurstTime = 0.5f, WaitTimeAfterBurst;

    public void Setup(string itemName, int amount)
    {
        var here = owner.worldPosition;
        // Points from the camera to the card, so it leaps away from the player. Without a camera
        // only the random part gives the direction; that part never points down.
        var away = MainCamera.HasInstance ? (here - MainCamera.Instance.owner.worldPosition).Unit() : default;
        var way = (away + Chance.In(new(-0.5f, 0, -0.5f), new(0.5f, 1, 0.5f))).Unit() * Reach;
        owner.SetActive(true);
        StartRoutine(Bursting(here, way, itemName, amount));
    }

    /// <summary>
    /// The cosine runs from 0 to 1 as the time runs out, so the card starts fast and slows down.
    /// With BurstTime 0.5 and a reach of 1.5, 0.25 seconds left give cos 45°, about 1.06 of the
    /// way. Time below 0 counts as 0, so the last step ends exactly at full reach.
    /// </summary>
    IEnumerator Bursting(Vector3 from, Vector3 way, string itemName, int amount)
    {
        for (var left = BurstTime; left > 0;)
        {
            left -= Host.Current.delta;
            owner.worldPosition = from + way * MathF.Cos(MathF.Max(0, left) / BurstTime * MathF.PI / 2);
            yield return null;
        }
        yield return Wait.Seconds(WaitTimeAfterBurst);
        GoAttractToPlayer(itemName, amount);
    }

    public void GoAttractToPlayer(string itemName, int amount) => owner.Add<AttractObject>().Setup(itemName, amount);

    protected override void Frame() => MainCamera.Face(owner);
}

/// <summary>Things that lie about each in their own way.</summary>
public sealed class RandomZOnStart : Behaviour
{
    public float RandomRange = 45;
    protected override void FirstFrame() => owner.angles = new(0, 0, Chance.Range(0, 1f) * 2 * RandomRange - 45);
}
