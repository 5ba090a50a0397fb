/*
 * Keeps the hit points of a prop part and carries out what shots do to it. Setup of
 * PropComponent_ShootDamageSystem reads the hit points from the part's record, sets up the
 * DamagePointBehaviour and then gives each damage point that behaviour's OnDamagePointShoot to
 * call. A shot arriving there lowers CurrentHp, whose setter informs the bar, and then brings the
 * word to the prop, the weak points and the effects. OnUpdate drives points, behaviour and bar,
 * and puts the target away once the hit points are used up.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Something that is worked on with shots: its points take them, and its kind knows where the next weak one shows.</summary>
public class PropComponent_ShootDamageSystem : PropPartMonoComponent
{
    public DamageSystemUI? DamageSysUI;
    public string HpKeyName = "HP", BasicDamageAttributeName = "";
    public string OnHitMsg = "OnDamagePointHit", OnWeakPointHitMsg = "OnWeakPointHit", OnDieMsg = "OnDie";
    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    public List<ShootReactor_ResourceDamagePoint> DamagePoints = [];
    public DamagePointBehaviour? DPBehaviour;
    public TapReactor? tapReactor;
    float _currentHp;

    public cPropPart PropPart { get; private set; } = null!;
    public float MaxHP { get; private set; } = 1;
    /// <summary>
    /// Becomes true only in a Setup that finds a DPBehaviour, which is why OnUpdate can use that
    /// field without a check.
    /// </summary>
    public bool IsActive { get; private set; }

    public float CurrentHp
    {
        get => _currentHp;
        set
        {
            _currentHp = value;
            // The bar works in whole numbers: 2.7 of 5 is passed on as 2 of 5.
            DamageSysUI?.UpdateHpBar((int)MaxHP, (int)value);
        }
    }

    public override void Setup(cPropPart partComponent)
    {
        PropPart = partComponent;
        // MaxHP is assigned before CurrentHp, whose setter reads it for the bar. A record without
        // the key gives 1.
        CurrentHp = MaxHP = partComponent.shareKeyData.GetValueOrDefault(HpKeyName, 1);
        // The setter above only moved the target of the bar; this fills it at once, so it doesn't
        // creep up at the start.
        DamageSysUI?.UpdateHpBarInstant((int)MaxHP, (int)CurrentHp);
        if (DPBehaviour is { } kind)
        {
            IsActive = true;
            // Has to come before the loop, because a kind may add points of its own here, and
            // these need the callback too.
            kind.Setup(this);
            foreach (var point in DamagePoints) point.Setup(partComponent, kind.OnDamagePointShoot);
        }
        if (tapReactor is not null) tapReactor.React += place => flagPropPartReactToItem.Raise("PropPartReaction", partComponent, place);
    }

    public override void OnUpdate(float deltaTime)
    {
        if (!IsActive) return;
        foreach (var point in DamagePoints) point.OnUpdate(deltaTime);
        DPBehaviour!.OnUpdate(deltaTime);
        DamageSysUI?.OnUpdate(deltaTime);
        // The end is checked here and not in the shot, so the killing shot still finishes its
        // word, effects and record before the target is hidden.
        if (CurrentHp <= 0) OnDeactivate();
    }

    public virtual void OnDeactivate()
    {
        // From here on OnDamagePointShoot turns shots away and OnUpdate does nothing.
        IsActive = false;
        foreach (var point in DamagePoints) point.OnDeactivate();
        DPBehaviour!.OnDeactivate();
        owner.SetActive(false);
    }
}

public sealed class DamageSystemUI : Behaviour
{
    public SceneObject hpBarGroup = null!;
    public Image hpBar = null!;
    public bool IsHpBarStartActive;
    public float HpValueSpeed = 1;
    float _targetHpPercent;

    protected override void FirstFrame() => hpBarGroup.SetActive(IsHpBarStartActive);
    /// <summary>
    /// 3 of 4 gives 0.75. Hit points below zero count as empty, and a maximum of zero gives 0
    /// instead of a division by zero.
    /// </summary>
    public void UpdateHpBar(int maxHp, int currentHp) => _targetHpPercent = maxHp > 0 ? MathF.Max(0, currentHp / (float)maxHp) : 0;

    public void UpdateHpBarInstant(int maxHp, int currentHp)
    {
        UpdateHpBar(maxHp, currentHp);
        hpBar.fill = _targetHpPercent;
    }

    /// <summary>
    /// Brings up a bar that started hidden, at the first hit that fits; the position is not used.
    /// </summary>
    public void UpdateHpBarPosition(Vector3 pos) => hpBarGroup.SetActive(true);
    /// <summary>
    /// Goes a share of the remaining way each frame: at speed 1 and 0.1 seconds, a fill of 1 with a
    /// target of 0.5 becomes 0.95, then 0.905. The clamp keeps a long frame from overshooting.
    /// </summary>
    public void OnUpdate(float deltaTime) => hpBar.fill += (_targetHpPercent - hpBar.fill) * Math.Clamp(HpValueSpeed * deltaTime, 0, 1);
}

/// <summary>Shows a part only where the record of the prop wants it.</summary>
public sealed class PropComponent_OnOffByShareKey : PropPartMonoComponent
{
    public string OnOffKeyname = "";
    /// <summary>
    /// Decided once, at setup: 1 shows the part, while 0 or a missing key hides it.
    /// </summary>
    public override void Setup(cPropPart partComponent)
        => partComponent.Present.owner.SetActive(partComponent.shareKeyData.GetValueOrDefault(OnOffKeyname) > 0);
    public override void OnUpdate(float deltaTime) { }
}

/// <summary>What a shot does to a target, and when its weak points come and go.</summary>
public abstract class DamagePointBehaviour : Behaviour
{
    public Template? ImpactEffect;
    public string WeakPointFXName = "WeakPointFX", WrongFXName = "WrongFX", DurationKeyName = "WeakPointDuration";
    protected PropComponent_ShootDamageSystem _system = null!;
    protected bool _isShowingWeakPoints;
    protected float _countdown, _weakPointDuration;

    /// <summary>
    /// Filtered anew at each loop, so points added later are found too. It needs _system, as does
    /// Key, so neither works before the base Setup.
    /// </summary>
    protected IEnumerable<ShootReactor_ResourceDamagePoint> WeakPoints => _system.DamagePoints.Where(point => point.IsWeakPoint);
    protected float Key(string name, float otherwise) => _system.PropPart.shareKeyData.GetValueOrDefault(name, otherwise);

    public virtual void Setup(PropComponent_ShootDamageSystem system)
    {
        _system = system;
        _weakPointDuration = Key(DurationKeyName, 2);
        TurnOffWeakPoints();
    }

    public virtual void TurnOffWeakPoints()
    {
        _isShowingWeakPoints = false;
        foreach (var point in WeakPoints) point.owner.SetActive(false);
    }

    /// <summary>
    /// The countdown runs only during a showing; with 2 seconds and steps of 0.5 the fourth step
    /// ends it.
    /// </summary>
    public virtual void OnUpdate(float deltaTime) { if (_isShowingWeakPoints && (_countdown -= deltaTime) <= 0) TurnOffWeakPoints(); }
    public virtual void OnDeactivate() { }
    public virtual void SpecialBehaviour(ResourceDamageInfo info) { }

    protected void Show(float seconds) => (_isShowingWeakPoints, _countdown) = (true, seconds);
    protected void Sparkle(ResourceDamageInfo info) { if (WeakPointFXName != "") AddressAssetFactory.Order(WeakPointFXName, info.HitPos); }
    protected static void FacePlayer(SceneObject holder) { if (MainCamera.Here is { } eye) holder.LookAt(eye.owner.worldPosition); }

    public virtual void OnDamagePointShoot(ResourceDamageInfo info)
    {
        if (!_system.IsActive) return;
        var data = info.Bullet.bulletData.PickingItemData;
        // An item that doesn't fit ends here: no damage, no word and no record, just the effect
        // for a wrong one.
        if (!ItemAttributesChecker.CheckReact(data.itemAttributes, _system.ReactToAttributes))
        {
            if (WrongFXName != "") AddressAssetFactory.Order(WrongFXName, info.HitPos);
            return;
        }
        // Damage goes first, because the word and the special behaviour both depend on the hit
        // points that remain.
        ApplyDamage(info.ResourceDamagePoint, info.Bullet.bulletData, data, info.HitPos);
        SendMsgToPropPart(info.ResourceDamagePoint, data);
        SpecialBehaviour(info);
        UpdateHpBar(info);
        DoImpactEffect(info);
        SendPlayerRecord(data.pickingItemName);
    }

    public virtual void ApplyDamage(ShootReactor_ResourceDamagePoint point, BulletData bulletData, PickingItemData data, Vector3 hitPos)
        => Hurt(data.Charged(bulletData.PowerLevel) * BaseDamage(data) * point.DamageMultiplier, hitPos, point.DamageMultiplier);

    /// <summary>
    /// An item that carries the named attribute does that much damage; otherwise its atk counts.
    /// </summary>
    protected float BaseDamage(PickingItemData data) => data.itemAttributes.GetValueOrDefault(_system.BasicDamageAttributeName, data.atk);

    protected void Hurt(float damage, Vector3 hitPos, float scale)
    {
        // Not held at zero, so readers must expect negative values. The text drops the fraction:
        // 7.9 is shown as 7.
        _system.CurrentHp -= damage;
        DamageDisplay.OrderDamageText(hitPos, (int)damage, scale);
    }

    protected virtual void SendMsgToPropPart(ShootReactor_ResourceDamagePoint point, PickingItemData data)
        => Tell(point, _system.OnHitMsg, _system.OnWeakPointHitMsg, _system.OnDieMsg);

    protected void Tell(ShootReactor_ResourceDamagePoint point, string hit, string weakHit, string die)
    {
        // One word per shot, and death goes before the weak point: a killing hit on a weak point
        // sends only the die word.
        var word = _system.CurrentHp <= 0 ? die : point.IsWeakPoint ? weakHit : hit;
        if (word != "") _system.PropPart.monoMessageToPart = word;
    }

    protected virtual void UpdateHpBar(ResourceDamageInfo info) => _system.DamageSysUI?.UpdateHpBarPosition(info.HitPos);

    protected virtual void DoImpactEffect(ResourceDamageInfo info)
    {
        if (ImpactEffect?.Make() is not { } made) return;
        made.worldPosition = info.HitPos;
        if (made.FirstWithin<Particles>() is { } particles) made.DestroyIn(particles.duration);
    }

    protected virtual void SendPlayerRecord(string itemName)
        => PlayerActionRecord.ReportItemReactOnPropPart(_system.PropPart.Prop.pointId, _system.PropPart.PartKey, itemName, false, "");
}
