/*
 * Turns the wish to shoot into a bullet and follows it to its end. sShootNervousBullet collects
 * the signals, checks cooldown and stock, and lets ShootBullet make a bullet from a loaded
 * template and start it with SetUp. The engine's callbacks then drive it: frames set its velocity
 * and use up its range, physics steps look ahead with a ray, and contacts come from the engine.
 * Ray and contact both end in OnBulletHit, which acts once, tells the target and destroys the
 * bullet. GamePause is shared by all bullets.
 */
using System.Numerics;

namespace Streetlore;

public sealed class flagShootNervousBullet : ECS_Signal
{
    /// <summary>
    /// Handed on as the viewport point of ShootBullet, so it must be in the units that AimThrough
    /// takes.
    /// </summary>
    public Vector2 ScreenPoint;
    public bool IsSubAction;
}

public sealed record BulletData(PickingItemData PickingItemData, int PowerLevel);

public sealed class sShootNervousBullet : ECS_Systems
{
    /// <summary>
    /// What the line of sight may stop at. It differs from Ahead in NervousBullet: high ground,
    /// ceiling and walls can be aimed at but do not stop the bullet's ray, while MapFlying and Drop
    /// are the other way round.
    /// </summary>
    internal static readonly int Aimable = Layers.Of(Layer.Monster, Layer.Prop, Layer.Ground, Layer.Citizen, Layer.GoogleMapFloor,
        Layer.GoogleMapStructure, Layer.HighGround, Layer.Ceiling, Layer.Zone, Layer.EnvironmentWall);
    /// <summary>
    /// Far is how long the aiming ray is, Sky how far away the target lies when that ray hits
    /// nothing, and BelowEye how much lower than the shooting point the bullet starts.
    /// </summary>
    const float Far = 1000, Sky = 30, BelowEye = 0.1f;

    public override void Excute()
    {
        var wishes = Pool.GetAccessComponentList<flagShootNervousBullet>();
        if (wishes.Count == 0) return;
        var picker = cItemPicker.Instance;
        var muzzle = PlayerInAdventure.Instance.shootFromPoint.worldPosition - Vector3.UnitY * BelowEye;
        // ShootBullet comes last, since it already sends the bullet off: cooldown and stock must
        // have been checked before.
        if (picker.coolDown <= 0 && picker.currentHolding is { itemInInventory.amount: > 0 } item
            && ShootBullet(MainCamera.Instance.cam, muzzle, wishes[0].ScreenPoint))
        {
            picker.StartCoolDown(wishes[0].IsSubAction);
            Hand.Remove(item.itemData.pickingItemName);
            PlayerActionRecord.RecordShootItemLost(item.itemData.pickingItemName);
            ShootCounter.Here?.Add();
        }
        // Dropped whether or not a bullet left, so a wish made during the cooldown does not fire
        // later, and several at once give a single shot.
        Pool.ReleaseAllEntityWithComponent<flagShootNervousBullet>();
    }

    /// <summary>Whether a bullet has left: one that is still being loaded costs nothing.</summary>
    public static bool ShootBullet(Camera camera, Vector3 start, Vector2 viewport)
    {
        if (cItemPicker.Instance.currentHolding is not { itemData: { mainAction: Item.Action.shootWith } data } held) return false;
        var (how, level) = (data.shootProperties, held.powerLevel);
        // EquipBullet fills the dictionary when the item is picked. While the template loads there
        // is no asset, and the false keeps the caller from charging for the shot.
        if (NervousBullet.BulletDict.GetValueOrDefault(how.shootProjectTileAddress ?? "")?.asset is not { } template) return false;
        var speed = how.bulletSpeed + how.bulletSpeedInc * level;
        var aim = AdventureAction.AimThrough(viewport, camera);
        // The camera finds the target, but the bullet flies there from its own start. That way it
        // arrives where the finger pointed although it leaves from below the eye.
        var target = Physics.Raycast(aim, out var hit, Far, Aimable) ? hit.point : aim.At(Sky);
        var bullet = template.Make();
        bullet.worldPosition = start;
        bullet.LookAt(target);
        // Range is speed times flight time. With speed 30, a time of 1, 0.5 more per level and
        // level 2, it is 30 * 2 = 60.
        bullet.Get<NervousBullet>()?.SetUp(speed, new(data, level), speed * (how.bulletTime + how.bulletTimeInc * level));
        return true;
    }
}

/// <summary>A shot: flies straight, looks a little ahead, and reports the first thing that it hits.</summary>
public class NervousBullet : Behaviour, ICollision
{
    /// <summary>What it looks for on its way.</summary>
    static readonly int Ahead = Layers.Of(Layer.Monster, Layer.MapFlying, Layer.Prop, Layer.Drop, Layer.Ground, Layer.Citizen,
        Layer.GoogleMapFloor, Layer.GoogleMapStructure, Layer.Zone);

    /// <summary>
    /// By address, shared by all bullets. An entry may still be loading or may have failed, so ask
    /// for its asset.
    /// </summary>
    public static readonly Dictionary<string, Loading<Template>> BulletDict = [];
    public static bool GamePause { get; private set; }
    public static void Pause() => GamePause = true;
    public static void Resume() => GamePause = false;

    static NervousBullet() => Physics.LetMeet((int)Layer.Shot, (int)Layer.Shot, false);       // many leave side by side

    public Template? bulletImpactEffect, bulletBurstEffect;
    /// <summary>The effect of the hit goes along with what was hit.</summary>
    public bool bulletImpactAttachToTarget;
    public bool useFirePointRotation;
    /// <summary>Parts that outlive the bullet, such as its trail.</summary>
    public List<SceneObject> detached = [];
    /// <summary>
    /// Added to the way of one physics step when looking ahead.
    /// </summary>
    public float raycastDistance = 0.2f;
    public bool fall;
    /// <summary>
    /// Counts downwards, so a negative start rises: from -3 with an acceleration of 6 it climbs for
    /// half a second and then falls.
    /// </summary>
    public float fallAccelerate, initFallSpeed = -3, fallSpeed;

    protected Engine.Body? _rb;
    protected float _speed, _bulletToFlightDistance;
    protected bool _bulletShooted, _triggered, _carryItem;
    public BulletData bulletData { get; protected set; } = null!;

    /// <summary>
    /// Has to come before the flight: until then there is no body to move, no range is counted and
    /// the ray stays off.
    /// </summary>
    public virtual void SetUp(float speed, BulletData data, float flyDistance)
    {
        bulletData = data;
        _speed = speed;
        _bulletToFlightDistance = flyDistance;
        fallSpeed = initFallSpeed;
        _triggered = false;
        _bulletShooted = true;
        _rb = owner.Get<Engine.Body>();
        if (_rb is not null) _rb.velocity = owner.forward * speed;
    }

    protected override void FirstFrame() => OnStart();
    protected override void Frame() => OnUpdate();
    protected override void PhysicsStep() => OnFixedUpdate();

    public virtual void OnStart()
    {
        if (bulletBurstEffect is not null) Effect(bulletBurstEffect, owner.worldPosition).LookAlong(owner.forward);
    }

    public virtual void OnUpdate()
    {
        // Set anew in each frame, so nothing else can steer it for long. In a pause Velocity is
        // not even called, and the fall does not go on.
        if (_rb is not null) _rb.velocity = GamePause ? default : Velocity(Host.Current.delta);
        CountDown();
    }

    /// <summary>
    /// Also moves fallSpeed on when it falls, so call it once a frame.
    /// </summary>
    protected virtual Vector3 Velocity(float seconds)
    {
        var velocity = owner.forward * _speed;
        if (!fall) return velocity;
        velocity.Y -= fallSpeed;
        fallSpeed += seconds * fallAccelerate;
        return velocity;
    }

    void CountDown()
    {
        if (!_bulletShooted || GamePause) return;
        // Only the way forward counts, not the fall: a range of 30 at speed 60 is used up in half
        // a second.
        _bulletToFlightDistance -= Host.Current.delta * _speed;
        if (_bulletToFlightDistance <= 0) OnBulletDie();
    }

    public virtual void OnFixedUpdate()
    {
        if (GamePause || _speed == 0) return;
        // The whole way of the next step, so that a fast bullet does not jump over something thin.
        // At speed 30 and a step of 0.02 seconds it is 0.6 + 0.2 = 0.8.
        var ahead = _speed * Host.PhysicsSeconds + raycastDistance;
        if (Physics.Raycast(new(owner.worldPosition, owner.forward), out var hit, ahead, Ahead))
            OnBulletHit(hit.owner, hit.point, SceneObject.Towards(hit.normal), hit.normal);
    }

    void ICollision.CollisionEnter(Contact contact) => OnContact(contact);
    protected virtual void OnContact(Contact contact)
        => OnBulletHit(contact.collider.owner, contact.point, owner.worldRotation, contact.normal);

    public virtual void OnBulletHit(SceneObject target, Vector3 hitPoint, Quaternion rotation, Vector3 hitNormal)
    {
        // Ray and contact may both report the same hit. Stop sets the flag before anybody is told,
        // so a reaction cannot start a second one.
        if (_triggered) return;
        Stop();
        if (!Report(target, hitPoint)) HitWrongTargetReaction(hitPoint);
        Impact(target, hitPoint, rotation, hitNormal);
        OnBulletDie();
    }

    protected void Stop()
    {
        (_triggered, _speed) = (true, 0);
        if (_rb is not null) _rb.frozen = Freeze.All;
    }

    /// <summary>Whether anybody there answers shots, or taps.</summary>
    protected bool Report(SceneObject target, Vector3 point)
    {
        // One of them is told, and shots go before taps. It counts as answered even if nobody has
        // subscribed to React.
        if (target.Get<ShootReactor>() is { } shot) shot.React?.Invoke(this, point);
        else if (target.Get<TapReactor>() is { } tap) tap.React?.Invoke(point);
        else return false;
        return true;
    }

    protected void Impact(SceneObject target, Vector3 point, Quaternion rotation, Vector3 normal)
    {
        if (bulletImpactEffect is null) return;
        var effect = Effect(bulletImpactEffect, point);
        effect.worldRotation = rotation;
        // Half a turn, so that the effect faces back to where the shot came from.
        if (useFirePointRotation) effect.worldRotation = owner.worldRotation * Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.PI);
        else effect.LookAlong(normal);
        // The reaction came first and may have destroyed the target.
        if (bulletImpactAttachToTarget && target.IsAlive()) effect.SetParentInPlace(target);
    }

    public virtual void HitWrongTargetReaction(Vector3 hitPoint) => AddressAssetFactory.Order("WrongFX", hitPoint);

    public virtual void OnBulletDie()
    {
        foreach (var part in detached)
        {
            if (!part.IsAlive()) continue;
            // Must be loosened before the owner is destroyed, or they would go with it.
            part.SetParentInPlace(null);
            if (part.Get<Trail>() is { } trail) part.DestroyIn(trail.seconds);          // nothing of it is left by then
        }
        owner.Destroy();
    }

    /// <summary>An effect that lives as long as its sparks.</summary>
    protected static SceneObject Effect(Template effect, Vector3 place)
    {
        var made = effect.Make();
        made.worldPosition = place;
        var sparks = made.Get<Particles>() ?? made.children.FirstOrDefault()?.Get<Particles>();
        if (sparks is not null) made.DestroyIn(sparks.duration);
        return made;
    }

    /// <summary>What an attribute of the item says, else what the template does.</summary>
    protected float Value(string attribute, float otherwise)
        => bulletData.PickingItemData.itemAttributes.TryGetValue(attribute, out var value) ? value : otherwise;

    /// <summary>
    /// The cast to float picks the overload above; without it this method would call itself.
    /// </summary>
    protected int Value(string attribute, int otherwise) => (int)Value(attribute, (float)otherwise);

    /// <summary>An attribute of the item that grows with each level of power.</summary>
    protected int Value(string attribute, int otherwise, string growth, int otherGrowth)
        => Value(attribute, otherwise) + bulletData.PowerLevel * Value(growth, otherGrowth);
}
