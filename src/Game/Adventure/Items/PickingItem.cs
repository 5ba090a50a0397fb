/*
 * Takes an item from its blueprint into the hand, through the air and into whatever it hits.
 * PickItem makes a pooled cPickingItem with values raised by the player's skills, then loads the
 * bullets of a gun or the model of anything else that is thrown, eaten or summoned with. The model
 * arrives later and gets a PickingItem behaviour, which keeps it hidden until Throw. It flies
 * without gravity until its time is over or it bumps into something, and tells the reactors of
 * what it hits. A summon ball instead opens on its own layer and releases the item's entity, which
 * destroys the model too.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The values of an item for this use: the blueprint's, with what the player has learned.</summary>
public sealed class PickingItemData
{
    public string pickingItemName = "";
    /// <summary>
    /// As the blueprint has them. Skills raise atk, hpRecover and hungryRecover, not these.
    /// </summary>
    public Dictionary<string, int> itemAttributes = [];
    public mPickingItem.mThrowProperties throwProperties = null!;
    public mPickingItem.mShootProperties shootProperties = null!;
    public mPickingItem.mPowerProperties powerProperties = null!;
    public Item.Action mainAction, subAction;
    public int atk, hpRecover, hungryRecover;
    public float mainActionTime, subActionTime;
    /// <summary>It has an "atk". With "natk" alone it only moves things.</summary>
    public bool damageable;

    /// <summary>How much more it does for being held back so long.</summary>
    public float Charged(int powerLevel) => 1 + powerProperties.powerLevelEffect * powerLevel;

    public void SetItem(string itemName, mItemBlueprint blueprint)
    {
        pickingItemName = itemName;
        mainAction = blueprint.mainAction;
        subAction = blueprint.subAction;
        itemAttributes = [];
        // An attribute without a field is left out, and of two with the same field the later one
        // counts.
        foreach (var attribute in blueprint.attribute) if (attribute.field is { } field) itemAttributes[field] = attribute.value;
        damageable = itemAttributes.TryGetValue("atk", out atk);
        // Falls back to 0 when there is no "natk" either.
        if (!damageable) atk = itemAttributes.GetValueOrDefault("natk");
        hpRecover = itemAttributes.GetValueOrDefault("heal");
        hungryRecover = itemAttributes.GetValueOrDefault("food_full");
        throwProperties = blueprint.properties.throwProperty;
        shootProperties = blueprint.properties.shootProperties;
        powerProperties = blueprint.properties.powerProperties;
        mainActionTime = blueprint.mainActionPrepareTime;
        subActionTime = blueprint.subActionPrepareTime;
    }

    /// <summary>
    /// Multiplies what SetItem has put there, so it must come after it and just once, or the bonus
    /// would be added to itself.
    /// </summary>
    public void ApplyPlayerSkillEffectItem(mItemBlueprint blueprint)
    {
        // The levels are percents and add up: skills at 10 and 5 give 1.15, and an atk of 21
        // becomes 24.15, floored to 24.
        var factor = 1 + blueprint.skills.Sum(skill => ViewModel.Instance.GetPlayerSkillLevelByName(skill.skillName ?? "")) / 100f;
        int Grow(int value) => (int)MathF.Floor(value * factor);
        atk = Grow(atk);
        hpRecover = Grow(hpRecover);
        hungryRecover = Grow(hungryRecover);
    }
}

/// <summary>An item in the hand or on its flight.</summary>
public sealed class cPickingItem : ECS_Component
{
    public PickingItemData itemData = null!;
    public PickingItem? pickItemController;
    public cItem? itemInInventory;
    /// <summary>
    /// Set together with throwDest when the throw is wanted before the model has come; the load
    /// then carries it out.
    /// </summary>
    public bool threw;
    public Vector3 throwDest;
    public int powerLevel;

    /// <summary>
    /// The pool may hand out a used component, so what the last item left behind is cleared here.
    /// itemData is set by PickItem, and throwDest is read only when threw is set.
    /// </summary>
    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        pickItemController = null;
        itemInInventory = null;
        threw = false;
        powerLevel = 0;
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        // The model may never have arrived, or be gone already.
        if (pickItemController.IsAlive()) pickItemController.owner.Destroy();
    }
}

public sealed class cItemPicker : ECS_SingleComponent<cItemPicker>
{
    public bool isGrabbing;
    public cGrabItem? grabItem;
    public cPickingItem? currentHolding;
    /// <summary>
    /// The time left, and the full time it started from.
    /// </summary>
    public float coolDown, maxCoolDown;
    public PowerStorePresent? powerStorePresentControl;
    public bool inStoring;
    public int currentPowerLevel;
    public float currentStorage;

    /// <summary>
    /// Needs an item in the hand, for its action times.
    /// </summary>
    public void StartCoolDown(bool isSubAction)
    {
        var item = currentHolding!.itemData;
        coolDown = maxCoolDown = isSubAction ? item.subActionTime : item.mainActionTime;
    }
}

public static class PickItemFactory
{
    /// <summary>
    /// For blueprints that give no return time of their own.
    /// </summary>
    const float ReturnSeconds = 2.5f;

    /// <summary>The item as held; its model arrives in a later frame.</summary>
    public static cPickingItem PickItem(string itemName)
    {
        // The name must have a blueprint: nothing here deals with one that is missing.
        var blueprint = DataCollection.GetItemBlueprint(itemName)!;
        var item = Pool.AddEntity("PickItem_" + itemName).AddComponent<cPickingItem>();
        item.itemData = new();
        item.itemData.SetItem(itemName, blueprint);
        item.itemData.ApplyPlayerSkillEffectItem(blueprint);
        switch (blueprint.mainAction)
        {
            // A gun gets no model here, so its pickItemController stays null.
            case Item.Action.shootWith: EquipBullet(item); break;
            case Item.Action.throwOut or Item.Action.eatIn or Item.Action.summonOn:
                new PickItemResourceHandle(item, blueprint).LoadModalAssets();
                break;
        }
        return item;
    }

    /// <summary>The bullets of a gun; one that could not be loaded is tried again with the next pick.</summary>
    public static void EquipBullet(cPickingItem item)
    {
        if (item.itemData.shootProperties.shootProjectTileAddress is not { Length: > 0 } address) return;
        // An entry that is loading or loaded is kept, so picking the same gun again starts no
        // second load.
        if (NervousBullet.BulletDict.GetValueOrDefault(address) is null or { hasFailed: true })
            NervousBullet.BulletDict[address] = Assets.Load<Template>(address);
    }

    /// <summary>Brings the model of one held item into the hand.</summary>
    public sealed class PickItemResourceHandle
    {
        readonly cPickingItem _pickingItemComponent;
        readonly Func<bool> _isStillHeld;
        readonly string _address, _summonMinionName = "";
        readonly float _abstractToPlayerTime;
        readonly bool _summonMinion;

        public PickItemResourceHandle(cPickingItem item, mItemBlueprint blueprint)
        {
            var properties = blueprint.properties;
            _pickingItemComponent = item;
            // Taken now and asked when the model arrives, since the item may be let go while it
            // loads.
            _isStillHeld = item.LivesOn();
            _abstractToPlayerTime = properties.abstractToPlayerTime;
            // A summoning item without a linked minion gets its ordinary model, and no SummonBall.
            _summonMinion = blueprint.mainAction == Item.Action.summonOn && properties.linkMinion;
            _address = (_summonMinion ? properties.summonBallAddress : blueprint.addresses.itemAssetAddress) ?? "";
            if (_summonMinion) _summonMinionName = properties.minionName ?? "";
        }

        public void LoadModalAssets() => ItemModel.Instantiate(_address, OnLoadModalComplete);

        void OnLoadModalComplete(SceneObject? model)
        {
            // The item stays usable as data, but without a controller.
            if (model is null) return;
            if (!_isStillHeld() || PlayerInAdventure.Here is not { } player)
            {
                model.Destroy();
                return;
            }
            // The way back from the model to its entity, which SummonBall needs in order to
            // release it.
            model.Add<EntityLinker>().Link(_pickingItemComponent.Entity);
            model.SetParent(player.pickUpContainer);
            (model.position, model.angles, model.scale) = (default, default, Vector3.One);
            var back = _pickingItemComponent.AddComponent<cAttractObject>();
            back.Type = AttractObject.Type.ThrowItem;
            back.View = model;
            back.AttractAmount = 1;
            // Prepared but switched off: EndFly turns it on, so that the item is not drawn back
            // out of the hand or in the middle of its flight.
            back.AbstractToPlayer = false;
            // Zero stands for "not given" and becomes 2.5 seconds.
            back.AbstractToPlayerCounter = _abstractToPlayerTime == 0 ? ReturnSeconds : _abstractToPlayerTime;
            var held = model.Add<PickingItem>().SetUp(ItemModel.View(model), _pickingItemComponent, model.Get<Engine.Body>()!);
            _pickingItemComponent.pickItemController = held;
            // Only after SetUp, which sets summonBall to null.
            if (_summonMinion) held.LinkSummonBall(model.Add<SummonBall>().Setup(_summonMinionName));
            // Comes last, because a throw needs the body, the view and the ball in place.
            if (_pickingItemComponent.threw) held.ThrowTo(_pickingItemComponent.throwDest);
        }
    }
}

/// <summary>On the model of a held item: throws it, and tells what it hits.</summary>
public sealed partial class PickingItem : Behaviour, ICollision, ITrigger
{
    const int PlayerLayer = 8, SummonLayer = 14;
    /// <summary>
    /// Lift is added to the unit direction of a throw: a level aim climbs 0.3 for each 1 forward,
    /// about 17 degrees. Far is the distance of the point aimed at.
    /// </summary>
    const float Lift = 0.3f, Far = 1000;

    public Sound? throwAudioClip;

    cPickingItem _pickingItem = null!;
    Engine.Body _rb = null!;
    SceneObject _view = null!;
    SummonBall? summonBall;
    /// <summary>
    /// _flying lets hits count at all, and _reacted ends them once somebody has answered.
    /// _hitSomething notes a solid contact, answered or not.
    /// </summary>
    bool _reacted, _hitSomething, _flying;
    float _curentFlyTime;

    /// <summary>It has touched something on its way: a ball through the hoop with a false here went in cleanly.</summary>
    public bool alreadyHitSomething => _hitSomething;

    /// <summary>Unseen and inert while it is held.</summary>
    public PickingItem SetUp(SceneObject view, cPickingItem item, Engine.Body rb)
    {
        (_pickingItem, _view, _rb) = (item, view, rb);
        _reacted = false;
        summonBall = null;
        ItemModel.Hold(owner);
        ItemModel.Centre(owner);
        // Weight is given in hundredths of the body's mass: 250 becomes 2.5.
        _rb.mass = item.itemData.throwProperties.weight / 100f;
        _view.SetActive(false);
        return this;
    }

    public void LinkSummonBall(SummonBall ball) => summonBall = ball;
    public void Eat() => owner.SetActive(false);

    /// <summary>The start of a throw: straight for a while, faster and longer the more it was charged.</summary>
    public static (Vector3 Velocity, float FlyTime) Launch(
        Vector3 from, Vector3 to, float storage, float storagePerLevel, mPickingItem.mThrowProperties how)
    {
        // The charge is a share of one level, so storagePerLevel must not be zero.
        var (speed, flyTime) = Force(storage / storagePerLevel, how);
        return (((to - from).Unit() + Vector3.UnitY * Lift).Unit() * speed, flyTime);
    }

    static (float Speed, float FlyTime) Force(float charge, mPickingItem.mThrowProperties how)
    {
        // More than one full level adds nothing. With a speed of 10 and 4 more at full charge, a
        // storage of 50 with 100 per level gives 12, and so does the same share for the time.
        var ratio = Math.Clamp(charge, 0, 1);
        return (how.throwSpeed + ratio * how.throwSpeedInc, how.flyTime + ratio * how.flyTimeInc);
    }

    /// <summary>Along the view, as far as one can see.</summary>
    public static Vector3 Aim(Vector2 viewport) => AdventureAction.AimThrough(viewport).At(Far);

    /// <summary>So that it comes down there.</summary>
    static Vector3 AimFor(Vector3 place, Vector3 from, float storage, mPickingItem.mThrowProperties how)
    {
        var ((speed, flyTime), far) = (Force(storage / GameDefine.powerLevelAmount, how), Vector3.Distance(from, place));
        // The seconds left after the straight part, in which gravity pulls. Zero if it gets there
        // before that.
        var falling = MathF.Max(0, far / speed - flyTime);
        // Aims higher by the drop and lower by what Launch will lift. For 20 away at speed 10 with
        // 1.5 seconds straight, it falls for 0.5 seconds: at gravity 9.81 that is 1.23 up and 6
        // down, so it aims 4.77 below the place.
        return place + Vector3.UnitY * (falling * falling * -Physics.Gravity.Y / 2 - Lift * far);
    }

    public void Throw(Vector3 destination, float currentStorage, float storagePerLevel)
    {
        SoundManager.Play2DSound("Audio/ThrowItem");
        _hitSomething = false;
        // Keeps its place in the world but no longer moves with the hand.
        owner.SetParentInPlace(null);
        // Hidden since SetUp.
        _view.SetActive(true);
        var how = _pickingItem.itemData.throwProperties;
        (var velocity, _curentFlyTime) = Launch(owner.worldPosition, destination, currentStorage, storagePerLevel, how);
        owner.LookAlong(velocity);
        // Without gravity for the straight part; FlyCount or a contact brings it back.
        ItemModel.Free(owner, gravity: false);
        (_rb.velocity, _rb.angularVelocity) = (velocity, Tumble);
        // From here on contacts and triggers count; those in the hand were ignored.
        _flying = true;
        StartRoutine(FlyCount());
    }

    static readonly Vector3 Tumble = new(260, 90, 0);

    /// <summary>Throws it so that it comes down there.</summary>
    public void ThrowTo(Vector3 place)
        => Throw(AimFor(place, owner.worldPosition, 0, _pickingItem.itemData.throwProperties), 0, GameDefine.powerLevelAmount);

    /// <summary>
    /// Counts the straight part down frame by frame. At the end the time is zero or a little below,
    /// so a rest of -0.01 with a step of 0.02 adds 0.03 seconds of gravity at once. A hit does not
    /// stop the count: EndFly still comes when it is over.
    /// </summary>
    IEnumerator FlyCount()
    {
        while (_curentFlyTime > 0)
        {
            yield return null;
            _curentFlyTime -= Host.Current.delta;
        }
        // Its time was over a little earlier, and weight tells a step late.
        _rb.velocity += Physics.Gravity * (Host.PhysicsSeconds - _curentFlyTime);
        EndFly();
    }

    /// <summary>
    /// Gives the item its weight and lets the attraction to the player begin, if it has that
    /// component.
    /// </summary>
    public void EndFly()
    {
        _rb.gravity = true;
        if (_pickingItem.AccessComponent<cAttractObject>() is { } back) back.AbstractToPlayer = true;
    }

    void ICollision.CollisionEnter(Contact contact)
    {
        var other = contact.collider.owner;
        if (!_flying || other.layer == PlayerLayer) return;
        // Ordered before the check below, so later bumps still show an effect when the item has
        // already had its answer.
        AddressAssetFactory.Order("HitImpactFX", contact.point, Directions.UpTo(contact.normal));
        if (_reacted) return;
        (_hitSomething, _rb.gravity) = (true, true);
        // A ball asks no reactors here. It bounces on until it touches the summoning layer.
        if (summonBall is not null)
        {
            if (other.layer != SummonLayer) return;
            // Set before TrySummon, which may release the entity and this model with it.
            _reacted = true;
            summonBall.TrySummon();
            return;
        }
        // Both kinds of reactor on the same object are told. If it has neither, _reacted stays
        // false, and the item can still hit something else after a bounce.
        Report(other.Get<ThrowItemReactor>(), contact.point);
        React(other, contact.point, contact.normal);
    }

    /// <summary>
    /// A trigger has no contact point, so the nearest point of its shape stands in, with the
    /// direction from the item towards it. _hitSomething is left alone, which is how a ball through
    /// a hoop still counts as clean.
    /// </summary>
    void ITrigger.TriggerEnter(Collider other)
    {
        if (!_flying || _reacted) return;
        var (here, point) = (owner.worldPosition, other.ClosestPoint(owner.worldPosition));
        // A reactor for the whole prop goes before one for a part.
        Report((ThrowItemReactor?)other.owner.Get<PropInteractToThrowItem>() ?? other.owner.Get<PropPartInteractToThrowItem>(), point);
        React(other.owner, point, (point - here).Unit());
    }

    void Report(ThrowItemReactor? reactor, Vector3 point)
    {
        if (reactor is null) return;
        _reacted = true;
        reactor.OnThrowItemHit(_pickingItem, point);
    }

    void React(SceneObject other, Vector3 point, Vector3 direction)
    {
        if (other.Get<ThrowReactor>() is not { } reactor) return;
        _reacted = true;
        reactor.React?.Invoke(_pickingItem, point, direction);
    }
}

/// <summary>Turns with its flight.</summary>
public sealed class RotateToVelocityForward : Behaviour
{
    const float Landed = 0.05f;

    public Engine.Body rig = null!;
    public SceneObject rotateTr = null!;

    protected override void PhysicsStep()
    {
        var hasLanded = Physics.Raycast(new(owner.worldPosition, -Vector3.UnitY), out _, Landed);
        // Close to the ground it keeps its last direction instead of following each small bounce.
        if (!hasLanded) rotateTr.LookAlong(rig.velocity);
    }
}

/// <summary>Opens where it lands, and somebody steps out.</summary>
public sealed class SummonBall : Behaviour
{
    public string summonMinionName { get; private set; } = "";
    public MinionBlueprint? minionBlueprint { get; private set; }

    public SummonBall Setup(string minionName)
    {
        summonMinionName = minionName;
        // Looked up once, here. If the name or the database is missing, the blueprint stays null,
        // and TrySummon does nothing.
        if (TempSummonData.HasInstance) minionBlueprint = TempSummonData.Instance.minionBpDict.GetValueOrDefault(minionName);
        if (minionBlueprint is null) Log.Note(TempSummonData.HasInstance ? $"no minion called {minionName}" : "no minion database");
        return this;
    }

    public void TrySummon()
    {
        if (minionBlueprint is null) return;
        // The minion comes first, because the place is read from the ball that is released below.
        MinionFactory.CreateMinion(minionBlueprint.name, owner.worldPosition);
        var ball = owner.Get<EntityLinker>()!.e;
        PlayerActionRecord.RecordShootItemLost(ball.AccessComponent<cPickingItem>()?.itemData.pickingItemName);
        // Must be last: cPickingItem's OnRelease destroys the model that carries this behaviour.
        Pool.ReleaseEntity(ball);
    }
}
