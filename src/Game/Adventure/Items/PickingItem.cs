using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The values of an item for this use: the blueprint's, with what the player has learned.</summary>
public sealed class PickingItemData
{
    public string pickingItemName = "";
    public Dictionary<string, int> itemAttributes = [];
    public mPickingItem.mThrowProperties throwProperties = null!;
    public mPickingItem.mShootProperties shootProperties = null!;
    public mPickingItem.mPowerProperties powerProperties = null!;
    public Item.Action mainAction, subAction;
    public int atk, hpRecover, hungryRecover;
    public float mainActionTime, subActionTime;
    /// <summary>It hurts; otherwise it only moves things.</summary>
    public bool damageable;

    public void SetItem(string itemName, mItemBlueprint blueprint)
    {
        (pickingItemName, mainAction, subAction) = (itemName, blueprint.mainAction, blueprint.subAction);
        itemAttributes = [];
        foreach (var attribute in blueprint.attribute) if (attribute.field is { } field) itemAttributes[field] = attribute.value;
        damageable = itemAttributes.TryGetValue("atk", out atk);
        if (!damageable) atk = itemAttributes.GetValueOrDefault("natk");
        (hpRecover, hungryRecover) = (itemAttributes.GetValueOrDefault("heal"), itemAttributes.GetValueOrDefault("food_full"));
        (throwProperties, shootProperties, powerProperties) = (blueprint.properties.throwProperty, blueprint.properties.shootProperties, blueprint.properties.powerProperties);
        (mainActionTime, subActionTime) = (blueprint.mainActionPrepareTime, blueprint.subActionPrepareTime);
    }

    public void ApplyPlayerSkillEffectItem(mItemBlueprint blueprint)
    {
        var factor = 1 + blueprint.skills.Sum(skill => ViewModel.Instance.GetPlayerSkillLevelByName(skill.skillName ?? "")) / 100f;
        int Grow(int value) => (int)MathF.Floor(value * factor);
        (atk, hpRecover, hungryRecover) = (Grow(atk), Grow(hpRecover), Grow(hungryRecover));
    }
}

/// <summary>An item in the hand or on its flight.</summary>
public sealed class cPickingItem : ECS_Component
{
    public PickingItemData itemData = null!;
    public PickingItem? pickItemController;
    public cItem? itemInInventory;
    public bool threw;
    public Vector3 throwDest;
    public int powerLevel;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        (pickItemController, itemInInventory, threw, powerLevel) = (null, null, false, 0);
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (pickItemController.IsAlive()) pickItemController!.owner.Destroy();
    }
}

public sealed class cItemPicker : ECS_SingleComponent<cItemPicker>
{
    public cPickingItem? currentHolding;
    public float coolDown, maxCoolDown;
    public PowerStorePresent? powerStorePresentControl;
    public bool inStoring;
    public int currentPowerLevel;
    public float currentStorage;

    public void StartCoolDown(bool isSubAction) => coolDown = maxCoolDown = isSubAction ? currentHolding!.itemData.subActionTime : currentHolding!.itemData.mainActionTime;
}

public static class PickItemFactory
{
    const float ReturnSeconds = 2.5f;

    /// <summary>The item as held; its model arrives in a later frame.</summary>
    public static cPickingItem PickItem(string itemName)
    {
        var blueprint = DataCollection.GetItemBlueprint(itemName)!;
        var item = Pool.AddEntity("PickItem_" + itemName).AddComponent<cPickingItem>();
        item.itemData = new();
        item.itemData.SetItem(itemName, blueprint);
        item.itemData.ApplyPlayerSkillEffectItem(blueprint);
        if (blueprint.mainAction is Item.Action.throwOut or Item.Action.eatIn or Item.Action.summonOn) LoadModel(item, blueprint);
        else if (blueprint.mainAction == Item.Action.shootWith) EquipBullet(item);
        return item;
    }

    static void LoadModel(cPickingItem item, mItemBlueprint blueprint)
    {
        var (entity, summons) = (item.Entity, blueprint.mainAction == Item.Action.summonOn && blueprint.properties.linkMinion);
        var address = summons && blueprint.properties.summonBallAddress.NotEmpty() ? blueprint.properties.summonBallAddress : blueprint.addresses.itemAssetAddress;
        ItemModel.Instantiate(address, thing =>
        {
            if (thing is null) return;
            if (item.Released || item.Entity != entity || !PlayerInAdventure.HasInstance)          // let go of meanwhile
            {
                thing.Destroy();
                return;
            }
            thing.Add<EntityLinker>().Link(entity);
            thing.SetParent(PlayerInAdventure.Instance.pickUpContainer);
            (thing.position, thing.angles, thing.scale) = (default, default, Vector3.One);
            var back = item.AddComponent<cAttractObject>();
            (back.Type, back.View, back.AbstractToPlayer, back.AttractAmount) = (AttractObject.Type.ThrowItem, thing, false, 1);
            back.AbstractToPlayerCounter = blueprint.properties.abstractToPlayerTime is > 0 and var seconds ? seconds : ReturnSeconds;
            item.pickItemController = thing.Add<PickingItem>().SetUp(ItemModel.View(thing), item);
            if (summons) item.pickItemController.LinkSummonBall(thing.Add<SummonBall>().Setup(blueprint.properties.minionName ?? ""));
        });
    }

    /// <summary>The bullets of a gun; one that could not be loaded is tried again with the next pick.</summary>
    public static void EquipBullet(cPickingItem item)
    {
        if (item.itemData.shootProperties.shootProjectTileAddress is not { Length: > 0 } address || NervousBullet.BulletDict.TryGetValue(address, out var known) && !known.hasFailed) return;
        NervousBullet.BulletDict[address] = Assets.Load<Template>(address);
    }
}

/// <summary>On the model of a held item: throws it, and tells what it hits.</summary>
public sealed class PickingItem : Behaviour, ICollision, ITrigger
{
    const int PlayerLayer = 8, SummonLayer = 14;
    const float Lift = 0.3f;

    cPickingItem _pickingItem = null!;
    SceneObject _view = null!;
    SummonBall? summonBall;
    bool _reacted, _flying;
    float _curentFlyTime;

    public bool alreadyHitSomething { get; private set; }

    /// <summary>Unseen and inert while it is held.</summary>
    public PickingItem SetUp(SceneObject view, cPickingItem item)
    {
        (_pickingItem, _view, _reacted) = (item, view, false);
        ItemModel.Hold(owner);
        _view.SetActive(false);
        return this;
    }

    public void LinkSummonBall(SummonBall ball) => summonBall = ball;
    public void Eat() => owner.SetActive(false);

    /// <summary>The start of a throw: straight for a while, faster and longer the more it was charged.</summary>
    public static (Vector3 Velocity, float FlyTime) Launch(Vector3 from, Vector3 to, float storage, mPickingItem.mThrowProperties how)
    {
        var ratio = Math.Clamp(storage / GameDefine.powerLevelAmount, 0, 1);
        var way = ((to - from).Unit() + Vector3.UnitY * Lift).Unit();
        return (way * (how.throwSpeed + ratio * how.throwSpeedInc), how.flyTime + ratio * how.flyTimeInc);
    }

    public void Throw(Vector3 destination, float currentStorage)
    {
        SoundManager.Play2DSound("Audio/ThrowItem");
        alreadyHitSomething = false;
        var (place, turn) = (owner.worldPosition, owner.worldRotation);
        owner.SetParent(null);
        (owner.worldPosition, owner.worldRotation) = (place, turn);
        _view.SetActive(true);
        var (velocity, flyTime) = Launch(place, destination, currentStorage, _pickingItem.itemData.throwProperties);
        owner.LookAlong(velocity);
        var body = ItemModel.Free(owner, gravity: false);
        body.mass = MathF.Max(0.05f, _pickingItem.itemData.throwProperties.weight / 100f);
        body.velocity = velocity;
        body.angularVelocity = new(260, 90, 0);
        (_flying, _curentFlyTime) = (true, flyTime);
        StartRoutine(FlyCount());
    }

    IEnumerator FlyCount()
    {
        while (_curentFlyTime > 0)
        {
            yield return null;
            _curentFlyTime -= Host.Current.delta;
        }
        EndFly();
    }

    public void EndFly()
    {
        owner.Get<Engine.Body>()!.gravity = true;
        if (_pickingItem.AccessComponent<cAttractObject>() is { } back) back.AbstractToPlayer = true;
    }

    void ICollision.CollisionEnter(Contact contact)
    {
        var other = contact.collider.owner;
        if (!_flying || other.layer == PlayerLayer) return;
        AddressAssetFactory.Order("HitImpactFX", contact.point);
        if (_reacted) return;
        alreadyHitSomething = true;
        owner.Get<Engine.Body>()!.gravity = true;
        if (summonBall is not null)
        {
            if (other.layer != SummonLayer) return;
            _reacted = true;
            summonBall.TrySummon();
            return;
        }
        if (other.Get<ThrowItemReactor>() is { } reactor)
        {
            _reacted = true;
            reactor.OnThrowItemHit(_pickingItem, contact.point);
        }
        React(other, contact.point, contact.normal);
    }

    void React(SceneObject other, Vector3 point, Vector3 normal)
    {
        if (other.Get<ThrowReactor>() is not { } reactor) return;
        _reacted = true;
        reactor.React?.Invoke(_pickingItem, point, normal);
    }

    void ITrigger.TriggerEnter(Collider other)
    {
        if (!_flying || _reacted) return;
        var (here, point) = (owner.worldPosition, other.ClosestPoint(owner.worldPosition));
        if (((ThrowItemReactor?)other.owner.Get<PropInteractToThrowItem>() ?? other.owner.Get<PropPartInteractToThrowItem>()) is { } reactor)
        {
            _reacted = true;
            reactor.OnThrowItemHit(_pickingItem, point);
        }
        React(other.owner, point, (point - here).Unit());
    }
}

/// <summary>Turns with its flight.</summary>
public sealed class RotateToVelocityForward : Behaviour
{
    public Engine.Body rig = null!;
    public SceneObject rotateTr = null!;

    protected override void PhysicsStep() { if (rig.velocity.LengthSquared() > 0 && !Physics.Raycast(new(owner.worldPosition, -Vector3.UnitY), out _, 0.05f)) rotateTr.LookAlong(rig.velocity); }
}

/// <summary>Opens where it lands, and somebody steps out.</summary>
public sealed class SummonBall : Behaviour
{
    /// <summary>Makes the ally of a name at a place.</summary>
    public static Action<string, Vector3>? CreateMinion;
    public string summonMinionName { get; private set; } = "";

    public SummonBall Setup(string minionName)
    {
        summonMinionName = minionName;
        return this;
    }

    public void TrySummon()
    {
        if (summonMinionName == "" || CreateMinion is null) return;
        CreateMinion(summonMinionName, owner.worldPosition);
        Pool.ReleaseEntity(owner.Get<EntityLinker>()!.e);
    }
}
