/*
 * Shows what happens to props in the scene and turns touches on their models into signals for the
 * logic. PropPresentController plays reactions and the end of a prop, and marks the entity with
 * flagPropEnd once that end has been seen. The interact behaviours sit on the touched object,
 * subscribe to its reactors in their setup, and raise a signal or add a trigger for each shot,
 * throw or tap without judging it themselves. Drop points take over the drops that were sorted by
 * reaction when the prop was built.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Plays what happens to a prop, and tells when its end has been seen.</summary>
public class PropPresentController : Behaviour
{
    public Animator? anim;
    public Collider colliderObject = null!;
    public SceneObject? dropPostiion, statusDisplayPosition;
    public PropsHpPresent? HpPresent;
    protected const string Effect = "Effect", Die = "Die";
    EntityLinker _entityLinker = null!;

    public virtual void SetUp(EntityLinker linker) => _entityLinker = linker;
    public virtual void OnPropEffect() => Play(Effect);
    public virtual void TriggeredReaction(string animationKey) => Play(animationKey == "" ? Effect : animationKey);
    public virtual void OnPropUpdateHp(float hpNormalize) => HpPresent?.UpdateHp(hpNormalize);

    /// <summary>Models without a clip of their own give way, and at the end sink together.</summary>
    void Play(string trigger)
    {
        if (anim is not null) anim.SetTrigger(trigger);
        else owner.PunchScale(new(0.12f, -0.12f, 0.12f), 0.3f, 6);
    }

    public virtual void OnPropGoingToDie()
    {
        var (entity, prop) = (_entityLinker.e, _entityLinker.e.AccessComponent<cProp>());
        // isDying makes this a one-way step: a second call would otherwise start another routine
        // and add the flags twice.
        if (prop is null or { isDying: true }) return;
        prop.isDying = true;
        entity.AddComponent<flagStartPropEnd>();
        // LivesOn is called now, while the prop is surely there, and the function it returns is
        // asked only after the wait.
        StartRoutine(CheckDieEnd(prop, prop.LivesOn()));
    }

    IEnumerator CheckDieEnd(cProp prop, Func<bool> isStillThere)
    {
        if (anim is not null)
        {
            anim.SetTrigger(Die);
            // The trigger needs a frame to take effect before the state is worth asking for. The
            // animator has to reach a state called End, or flagPropEnd is never added.
            yield return null;
            while (!anim.IsIn("End")) yield return null;
        }
        else
        {
            owner.ScaleTo(new Vector3(1.1f, 0.02f, 1.1f), 0.25f, Ease.InBack);
            // Slightly longer than the 0.25 of the scaling, so the model is flat before the cloud
            // covers it.
            yield return Wait.Seconds(0.3f);
            AddressAssetFactory.Order("CloudFX", owner.worldPosition + Vector3.UnitY * 0.4f);
            owner.scale = new(0.001f);
        }
        // The prop may have been released during the wait, and then nothing may be added to it.
        if (isStillThere()) prop.AddComponent<flagPropEnd>();
    }
}

/// <summary>One of several looks, by chance.</summary>
public sealed class PropTreePresentController : PropPresentController
{
    public List<SceneObject> trees = [];

    public override void SetUp(EntityLinker linker)
    {
        base.SetUp(linker);
        RandomAnTreeLook();
    }

    public void RandomAnTreeLook()
    {
        // Without trees there is nothing to choose from; otherwise exactly one index matches and
        // the others are switched off.
        if (trees.Count == 0) return;
        var chosen = Chance.Next(trees.Count);
        foreach (var (i, tree) in trees.Index()) tree.SetActive(i == chosen);
    }
}

public class PropsHpPresent : Behaviour { public virtual void UpdateHp(float hpNormalized) { } }

public sealed class TreeStump : PropsHpPresent
{
    public SceneObject pivot = null!;
    public float startRotZ, endRotZ;
    /// <summary>
    /// Runs from startRotZ at full health to endRotZ at none. With 0 and 90, a quarter of the
    /// health gives 90 + 0.25 * (0 - 90) = 67.5. The clamp keeps the pivot between both ends.
    /// </summary>
    public override void UpdateHp(float hpNormalized)
        => pivot.angles = pivot.angles with { Z = endRotZ + Math.Clamp(hpNormalized, 0, 1) * (startRotZ - endRotZ) };
}

// ---- from the hit on the model to the logic

public sealed class PropInteractToFocus : Behaviour
{
    cProp _prop = null!;
    FocusReactObject _reactor = null!;

    public PropInteractToFocus Setup(cProp prop)
    {
        (_prop, _reactor) = (prop, owner.GetOrAdd<FocusReactObject>());
        // Falls back on prop.root, which therefore has to be set before this call; AssignProp does
        // so before it runs its completion step.
        _reactor.renderer ??= prop.root;
        _reactor.OnStartFocus += StartLookAtMe;
        _reactor.OnEndFocus += StopLookAtMe;
        return this;
    }

    public void StartLookAtMe(FocusReactObject reacter) { }
    public void StopLookAtMe(FocusReactObject reacter) { }

    public void UpdateHp() => PropsFoucsUIControl.Here?.UpdateHp(_prop.hpShare);

    public void Endup()
    {
        // Removing the reactor also ends the subscriptions made in Setup, so they are not taken
        // back one by one.
        if (_reactor.IsAlive()) owner.Remove(_reactor);
        owner.Remove(this);
    }
}

public sealed class PropInteractToNervousBullet : Behaviour
{
    public enum ObjectType { prop, propPart }
    ECS_Entity _e = null!;
    ShootReactor? _react;
    BurstReactor? _burst;

    public PropInteractToNervousBullet Setup(ECS_Entity entity, ObjectType type)
    {
        (_e, _react, _burst) = (entity, owner.GetOrAdd<ShootReactor>(), owner.GetOrAdd<BurstReactor>());
        // The type is settled once here, and the same handler then serves direct shots and bursts.
        Action<NervousBullet, Vector3> answer = type == ObjectType.prop ? PropReactToBullet : PropPartReactToBullet;
        _react.React += answer;
        _burst.React += answer;
        return this;
    }

    void PropReactToBullet(NervousBullet bullet, Vector3 hitPos)
    {
        // Looked up at the moment of the hit and not kept from Setup, so a bullet that strikes
        // after the component has gone is ignored.
        if (_e.AccessComponent<cProp>() is not { } prop) return;
        var signal = Pool.AddEntity("ShootHitSignal").AddComponent<flagPropReactToItem>();
        signal.TheProp = prop;
        signal.ThePickingItemData = bullet.bulletData.PickingItemData;
        // A shot has no item lying in the scene, so there is no component that could be taken
        // away.
        signal.ThePickingItemComponent = null;
        signal.HappenPosition = bullet.owner.worldPosition;
        signal.FromBulletShoot = true;
    }

    void PropPartReactToBullet(NervousBullet bullet, Vector3 hitPos)
    {
        if (_e.AccessComponent<cPropPart>() is { } part)
            flagPropPartReactToItem.Raise("ShootHitSignal", part, bullet.owner.worldPosition,
                bullet.bulletData.PickingItemData, isShot: true);
    }

    public void Endup()
    {
        if (_react.IsAlive()) owner.Remove(_react);
        if (_burst.IsAlive()) owner.Remove(_burst);
        owner.Remove(this);
    }
}

public sealed class PropInteractToThrowItem : ThrowItemReactor
{
    cProp _prop = null!;

    public PropInteractToThrowItem Setup(cProp prop)
    {
        _prop = prop;
        return this;
    }

    public override void OnThrowItemHit(cPickingItem pickingItem, Vector3 hitAt)
    {
        var signal = Pool.AddEntity("ThrowSignal").AddComponent<flagPropReactToItem>();
        signal.TheProp = _prop;
        signal.ThePickingItemData = pickingItem.itemData;
        // Handed over besides the data so that the logic can read the thrown item itself and
        // remove it.
        signal.ThePickingItemComponent = pickingItem;
        signal.HappenPosition = hitAt;
        signal.FromBulletShoot = false;
    }
}

public sealed class PropPartInteractToThrowItem : ThrowItemReactor
{
    cPropPart _part = null!;

    public PropPartInteractToThrowItem Setup(cPropPart part)
    {
        _part = part;
        return this;
    }

    public override void OnThrowItemHit(cPickingItem pickingItem, Vector3 hitAt)
        => flagPropPartReactToItem.Raise("ThrowSignal", _part, hitAt, pickingItem.itemData, pickingItem);
}

public sealed class PropInteratToShortTap : Behaviour
{
    cProp _prop = null!;

    public PropInteratToShortTap SetUp(cProp prop)
    {
        _prop = prop;
        var taps = owner.GetOrAdd<TapReactor>();
        // Decided once from def as it is at this moment: at 0 a tap hurts, at 1 it only calls the
        // Hud. Later changes of def do not switch the listener. containUserInterface likewise has
        // to be set before this call.
        taps.React += prop.def < 1 ? TapToDamage : TapToRequestUsetItem;
        if (prop.containUserInterface) taps.React += TapToLockOn;
        return this;
    }

    public void TapToDamage(Vector3 point)
    {
        // Only notes the click, with 1 as its number, in the prop's triggerKey list; nothing is
        // subtracted here.
        if (!_prop.Released) _prop.triggerKey.Add(new("", PropResult.TriggerInfo.TriggerReason.SimpleClick, 1, "", false));
    }

    public void TapToRequestUsetItem(Vector3 point) => Hud.Root?.OnClickedWithShootingProps();
    public void TapToLockOn(Vector3 point) { }
    public void Endup() { }
}

public sealed class PropPartInteractToShortTap : Behaviour
{
    cPropPart _propPart = null!;

    public PropPartInteractToShortTap SetUp(cPropPart part)
    {
        _propPart = part;
        owner.GetOrAdd<TapReactor>().React += TapToReact;
        return this;
    }

    /// <summary>
    /// Raised without item data, which is how sPropPartReactToItem tells a finger from a thrown
    /// item or a shot.
    /// </summary>
    public void TapToReact(Vector3 point) => flagPropPartReactToItem.Raise("PropPartReaction", _propPart, point);
}

/// <summary>Where drops wait for one reaction of their prop.</summary>
public sealed class PropReactionDropPoint : Behaviour
{
    public enum PresentBeforeDrop { PresentAtFirst, PresentOnDrop }

    public bool instanceDrop, DropOnPropEnd;
    public float BurstUpwardForce = 5;
    public PresentBeforeDrop ItemPesent;
    public string Key = "";

    /// <summary>Takes one of those that the prop has left for this reaction.</summary>
    public cDropItem? Fill(cProp prop)
    {
        // Null for an unknown key and for an empty list: with two drops waiting and three points
        // of the same Key, the third point stays empty.
        if (!prop.dropItemInReactionData.TryGetValue(Key, out var waiting) || waiting.Count == 0) return null;
        var next = Chance.Of(waiting);
        // Taken off the list so that no other point hands out the same drop.
        waiting.Remove(next);
        var drop = Make(next.itemName, next.amount);
        // The plain lookup relies on PropSetup.Make, which gives both dictionaries the same keys.
        prop.dropItemInReaction[Key].Add(drop);
        return drop;
    }

    public cDropItem Make(string itemName, int amount)
    {
        var drop = DropItemFactory.CreatePropActionDropItem(itemName, owner, BurstUpwardForce, DropOnPropEnd, ItemPesent, amount,
            instanceDrop);
        drop.attachedPoint = this;
        return drop;
    }
}

public sealed class PropReactionDropPointLinker : Behaviour { public List<PropReactionDropPoint> Link = []; }

/// <summary>Flies apart when it appears.</summary>
public sealed class BurstPiece : Behaviour
{
    public List<Engine.Body> pieces = [];
    public int implus = 4;

    protected override void FirstFrame()
    {
        foreach (var piece in pieces)
        {
            // Pushes each piece straight away from this object's position, equally hard at any
            // distance because the direction is cut to unit length.
            piece.AddImpulse((piece.owner.worldPosition - owner.worldPosition).Unit() * implus);
            piece.owner.DestroyIn(4);
        }
    }
}
