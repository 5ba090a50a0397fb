/*
 * Shows a monster's health and its coming attack, as a bar over its head and as an icon that
 * points to it from the edge of the view. Both hold a SkillSign, which shows one icon at a time
 * and runs a ring down with the preparation time. LinkMonster has to come first, as it supplies
 * the mind and the sign. After that the Report methods pass on events, while the regular updates
 * read the mind to move the fills and to decide whether anything is visible.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>What a monster is about to do: an icon, and around it a ring that runs down until it does it.</summary>
sealed class SkillSign(Image ring, SceneObject battleIcon, SceneObject projectileIcon, SceneObject meleeIcon)
{
    const float Seconds = 0.2f;
    bool _isPreparing;
    /// <summary>
    /// The speed of the ring, which Smooth.Follow carries from one call to the next. Show sets it
    /// to 0 along with the full ring, so that a new countdown starts without the old momentum.
    /// </summary>
    float _speed;

    public void Rest() => Show(battleIcon, false);
    public void Announce(mMonsterAttack skill) => Show(skill.isProjectile ? projectileIcon : meleeIcon, true);

    void Show(SceneObject shown, bool isPreparing)
    {
        foreach (var icon in (SceneObject[])[battleIcon, projectileIcon, meleeIcon]) icon.SetActive(icon == shown);
        _isPreparing = isPreparing;
        _speed = 0;
        ring.fill = 1;
    }

    public void Update(cMonsterMind mind)
    {
        // Asking for a prepareTime above 0 also keeps the division below from dividing by zero.
        if (!_isPreparing || mind.currentMainTarget is null || mind.currentSkill is not { prepareTime: > 0 and var whole }) return;
        // Aims one logic step ahead, at the value the countdown reaches next, since the ring
        // trails behind its goal. With prepareTime 2, 1.1 left and a logic step of 0.1, the goal
        // is 0.5.
        var left = MathF.Max(mind.currentPrepareTime - GameDefine.logicTime, 0);
        ring.fill = Smooth.Follow(ring.fill, left / whole, ref _speed, Seconds, Host.Current.delta);
    }
}

/// <summary>The bar over a monster's head, while it fights.</summary>
public sealed class MonsterStatusUI : StatusDisplay
{
    const float FrontSeconds = 0.3f, BackSeconds = 0.8f, BackWaits = 1;

    public Image bar = null!, barBack = null!, skillTimeBar = null!;
    public SceneObject battleIconGroup = null!, battleIcon = null!, projectileIcon = null!, meleeIcon = null!;
    public Text? nameText;

    float _barBackWaitingTime, _targetRatio, _barBackVelocity, _barVelocity;
    cMonsterMind mind = null!;
    cHurtAble _hpInformationFrom = null!;
    SkillSign _sign = null!;

    /// <summary>
    /// 30 of 120 hp gives 0.25; hp below 0 counts as 0, and so does a maxHp of 0, which could not
    /// be divided by.
    /// </summary>
    float Ratio => _hpInformationFrom.maxHp > 0 ? Math.Clamp(_hpInformationFrom.hp / (float)_hpInformationFrom.maxHp, 0, 1) : 0;

    public MonsterStatusUI LinkMonster(cMonster monster)
    {
        mind = monster.monsterMind;
        _hpInformationFrom = monster.unit.hurtAble;
        _sign = new(skillTimeBar, battleIcon, projectileIcon, meleeIcon);
        _barBackVelocity = _barVelocity = 0;
        _barBackWaitingTime = 0;
        _targetRatio = Ratio;
        if (nameText is not null) nameText.text = monster.bp.displayName.GetValue();
        HideIn();
        _sign.Rest();
        return this;
    }

    /// <summary>
    /// To be called after hp has changed: besides LinkMonster, only this reads it for the bars. A
    /// further hit starts the wait of the back bar again.
    /// </summary>
    public void ReportDamage() => (_targetRatio, _barBackWaitingTime) = (Ratio, BackWaits);

    public void ReportEngae()
    {
        battleIconGroup.SetActive(true);
        _sign.Rest();
    }

    public void ReportUseSkill(mMonsterAttack skill) => _sign.Announce(skill);
    public void ReportSkillEnded() => _sign.Rest();
    public void ReportEndBattle() => CallToHide();
    public void ReportDie() => battleIconGroup.SetActive(false);

    public override void OnUpdate()
    {
        base.OnUpdate();
        // Updates may come before LinkMonster, when there is nothing to show yet.
        if (mind is null) return;
        KeepReadable();
        var delta = Host.Current.delta;
        bar.fill = Smooth.Follow(bar.fill, _targetRatio, ref _barVelocity, FrontSeconds, delta);
        // The back bar stands still for a second and then follows more slowly than the front, so
        // the health just lost stays visible. After a drop from 1 to 0.6, the front heads for 0.6
        // at once while the back stays at 1.
        if (_barBackWaitingTime > 0) _barBackWaitingTime -= delta;
        else barBack.fill = Smooth.Follow(barBack.fill, _targetRatio, ref _barBackVelocity, BackSeconds, delta);
        var fights = mind is { Released: false, currentMainTarget: not null };
        if (fights) _sign.Update(mind);
        // Calls out only on a change, so that showing or hiding is not started afresh in each
        // frame.
        if (fights != showing) if (fights) CallToShow(); else CallToHide();
    }

    const float UsualDistance = 7, Smallest = 0.2f, Largest = 2.4f;
    /// <summary>Further from the middle of the view, the window's edge would cut the longest name.</summary>
    const float StraightAhead = 0.983f;

    /// <summary>
    /// One for all bars: the one whose name may show. It is not cleared when nobody is looked at,
    /// which is why KeepReadable also tests the bar's own value before showing the name.
    /// </summary>
    static MonsterStatusUI? _looked;
    float _lookedAt;

    /// <summary>About the same size from near and far. Only whom one looks at is named, so that names never lie over each other.</summary>
    void KeepReadable()
    {
        if (!MainCamera.HasInstance) return;
        var eye = MainCamera.Instance.owner;
        var way = owner.worldPosition - eye.worldPosition;
        // Size grows with distance: 1 at 7 away, 2 at 14. The limits take hold nearer than 1.4 and
        // farther than 16.8.
        owner.scale = new(Math.Clamp(way.Length() / UsualDistance, Smallest, Largest));
        // The cosine of the angle between the view and the way to the bar, 1 being dead ahead; the
        // 0.983 asked for is about 10.6 degrees. A hidden bar gets 0 and so cannot win the name.
        _lookedAt = showing ? Vector3.Dot(way.Unit(), eye.forward) : 0;
        if (_lookedAt > StraightAhead && (_looked is not { isOn: true } other || _lookedAt > other._lookedAt)) _looked = this;
        nameText?.owner.SetActive(_looked == this && _lookedAt > StraightAhead);
    }
}

/// <summary>Points to a monster that fights where the player does not look.</summary>
public sealed class MonsterStatusDirectionIcon : Behaviour
{
    public SceneObject battleIconGroup = null!, localRotateGroup = null!, battleIcon = null!, projectileIcon = null!, meleeIcon = null!;
    public Image skillTimeBar = null!;

    cMonsterMind mind = null!;
    bool hideDirection;
    SkillSign _sign = null!;

    public MonsterStatusDirectionIcon LinkMonster(cMonster monster)
    {
        mind = monster.monsterMind;
        hideDirection = false;
        _sign = new(skillTimeBar, battleIcon, projectileIcon, meleeIcon);
        _sign.Rest();
        return this;
    }

    /// <summary>
    /// Only noted here; it takes effect with the next UpdateVisibility.
    /// </summary>
    public void RequestHide() => hideDirection = true;
    public void RequestUnHide() => hideDirection = false;

    public void ReportEngage()
    {
        battleIconGroup.SetActive(true);
        _sign.Rest();
        UpdateVisibility();
    }

    public void ReportUseSkill(mMonsterAttack skill) => _sign.Announce(skill);
    public void ReportSkillEnded() => _sign.Rest();

    public void ReportEndBattle()
    {
        _sign.Rest();
        battleIconGroup.SetActive(false);
    }

    protected override void PhysicsStep()
    {
        if (mind is null or { Released: true }) return;
        _sign.Update(mind);
        if (MainCamera.HasInstance && mind.monsterComponent.unit.transform is { } body && body.IsAlive())
        {
            var angle = DirectionIndicator.AngleTo(body);
            battleIconGroup.angles = new(0, 0, angle);
            // The opposite angle cancels the turn for whatever hangs below both groups, so the
            // icons stay upright while the pointer goes round.
            localRotateGroup.angles = new(0, 0, -angle);
        }
        // Comes after the turn, because it reads the angle back from battleIconGroup.
        UpdateVisibility();
    }

    void UpdateVisibility()
    {
        // Brings the angle into 0 to 360: -90 becomes 270, which lies 90 aside of 180.
        var angle = (battleIconGroup.angles.Z % 360 + 360) % 360;
        var aside = MathF.Abs(angle - 180);                 // straight ahead is 180
        // Exactly on the limit a visible icon stays and a hidden one stays hidden, so it does not
        // flicker there.
        var isAside = battleIconGroup.active ? aside >= DirectionIndicator.SeenAside : aside > DirectionIndicator.SeenAside;
        var fights = mind is { currentMainTarget: not null, monsterComponent.unit.IsAlive: true };
        battleIconGroup.SetActive(!hideDirection && isAside && fights);
    }
}

/// <summary>Where all those icons lie.</summary>
public sealed class MonsterStatusDirectionUI : SingletonBehaviour<MonsterStatusDirectionUI>
{
    public SceneObject root = null!;

    public MonsterStatusDirectionIcon? RegMonster(int monsterSpawnPointId, MonsterStatusDirectionIcon icon)
    {
        // The parent comes first, so that the reset below places the icon at the root's origin.
        icon.owner.SetParent(root);
        (icon.owner.position, icon.owner.angles, icon.owner.scale) = (default, default, Vector3.One);
        return null;
    }
}
