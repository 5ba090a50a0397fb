using System.Numerics;

namespace Streetlore;

/// <summary>The bar over a monster's head, while it fights.</summary>
public sealed class MonsterStatusUI : StatusDisplay
{
    const float FrontSeconds = 0.3f, BackSeconds = 0.8f, BackWaits = 1, SkillSeconds = 0.2f;

    public Image bar = null!, barBack = null!, skillTimeBar = null!;
    public SceneObject battleIconGroup = null!, battleIcon = null!, projectileIcon = null!, meleeIcon = null!;
    public Text? nameText;

    float _barBackWaitingTime, _targetRatio, _barBackVelocity, _barVelocity, _skillBarVelocity;
    cMonsterMind mind = null!;
    bool inSkillPrepare;
    cHurtAble _hpInformationFrom = null!;

    float Ratio => _hpInformationFrom.maxHp > 0 ? Math.Clamp(_hpInformationFrom.hp / (float)_hpInformationFrom.maxHp, 0, 1) : 0;

    public MonsterStatusUI LinkMonster(cMonster monster)
    {
        (inSkillPrepare, _hpInformationFrom, mind) = (false, monster.unit.hurtAble, monster.monsterMind);
        _barBackVelocity = _barVelocity = _skillBarVelocity = 0;
        _barBackWaitingTime = 0;
        _targetRatio = Ratio;
        if (nameText is not null) nameText.text = monster.bp.displayName.GetValue();
        HideIn();
        ShowIcon(battleIcon);
        return this;
    }

    void ShowIcon(SceneObject icon) => MonsterStatusDirectionIcon.ShowOne(icon, battleIcon, projectileIcon, meleeIcon);

    public void ReportDamage() => (_targetRatio, _barBackWaitingTime) = (Ratio, BackWaits);

    public void ReportEngae()
    {
        battleIconGroup.SetActive(true);
        ShowIcon(battleIcon);
    }

    public void ReportUseSkill(mMonsterAttack skill)
    {
        (inSkillPrepare, _skillBarVelocity, skillTimeBar.fill) = (true, 0, 1);
        ShowIcon(skill.isProjectile ? projectileIcon : meleeIcon);
    }

    public void ReportSkillEnded()
    {
        (inSkillPrepare, _skillBarVelocity, skillTimeBar.fill) = (false, 0, 1);
        ShowIcon(battleIcon);
    }

    public void ReportEndBattle() => CallToHide();
    public void ReportDie() => battleIconGroup.SetActive(false);

    public override void OnUpdate()
    {
        base.OnUpdate();
        if (mind is null) return;
        KeepReadable();
        var delta = Host.Current.delta;
        bar.fill = Smooth.Follow(bar.fill, _targetRatio, ref _barVelocity, FrontSeconds, delta);
        if (_barBackWaitingTime > 0) _barBackWaitingTime -= delta;
        else barBack.fill = Smooth.Follow(barBack.fill, _targetRatio, ref _barBackVelocity, BackSeconds, delta);
        var fights = mind is { Released: false, currentMainTarget: not null };
        if (fights && inSkillPrepare) ShowPreparation(mind, skillTimeBar, ref _skillBarVelocity);
        if (fights != showing) if (fights) CallToShow(); else CallToHide();
    }

    const float UsualDistance = 7, Smallest = 0.2f, Largest = 2.4f;
    /// <summary>Further from the middle of the view, the window's edge would cut the longest name.</summary>
    const float StraightAhead = 0.983f;

    static MonsterStatusUI? _looked;
    float _lookedAt;

    /// <summary>About the same size from near and far. Only whom one looks at is named, so that names never lie over each other.</summary>
    void KeepReadable()
    {
        if (!MainCamera.HasInstance) return;
        var eye = MainCamera.Instance.owner;
        var way = owner.worldPosition - eye.worldPosition;
        owner.scale = new(Math.Clamp(way.Length() / UsualDistance, Smallest, Largest));
        _lookedAt = showing ? Vector3.Dot(way.Unit(), eye.forward) : 0;
        if (_lookedAt > StraightAhead && (_looked is not { isOn: true } other || _lookedAt > other._lookedAt)) _looked = this;
        nameText?.owner.SetActive(_looked == this && _lookedAt > StraightAhead);
    }

    /// <summary>Runs down as the skill gets ready.</summary>
    internal static void ShowPreparation(cMonsterMind mind, Image bar, ref float velocity)
    {
        if (mind.currentSkill is not { prepareTime: > 0 and var whole }) return;
        var left = MathF.Max(mind.currentPrepareTime - GameDefine.logicTime, 0);
        bar.fill = Smooth.Follow(bar.fill, left / whole, ref velocity, SkillSeconds, Host.Current.delta);
    }
}

/// <summary>Points to a monster that fights where the player does not look.</summary>
public sealed class MonsterStatusDirectionIcon : Behaviour
{
    public SceneObject battleIconGroup = null!, localRotateGroup = null!, battleIcon = null!, projectileIcon = null!, meleeIcon = null!;
    public Image skillTimeBar = null!;

    float _skillBarVelocity;
    cMonsterMind mind = null!;
    bool inSkillPrepare, hideDirection;
    cHurtAble _hpInformationFrom = null!;

    internal static void ShowOne(SceneObject shown, params ReadOnlySpan<SceneObject> all)
    {
        foreach (var icon in all) icon.SetActive(icon == shown);
    }

    void ShowIcon(SceneObject icon) => ShowOne(icon, battleIcon, projectileIcon, meleeIcon);

    public MonsterStatusDirectionIcon LinkMonster(cMonster monster)
    {
        (inSkillPrepare, hideDirection, _hpInformationFrom, mind) = (false, false, monster.unit.hurtAble, monster.monsterMind);
        ShowIcon(battleIcon);
        return this;
    }

    public void RequestHide() => hideDirection = true;
    public void RequestUnHide() => hideDirection = false;

    public void ReportEngage()
    {
        battleIconGroup.SetActive(true);
        ShowIcon(battleIcon);
        UpdateVisibility();
    }

    public void ReportUseSkill(mMonsterAttack skill)
    {
        (inSkillPrepare, _skillBarVelocity, skillTimeBar.fill) = (true, 0, 1);
        ShowIcon(skill.isProjectile ? projectileIcon : meleeIcon);
    }

    public void ReportSkillEnded()
    {
        (inSkillPrepare, _skillBarVelocity, skillTimeBar.fill) = (false, 0, 1);
        ShowIcon(battleIcon);
    }

    public void ReportEndBattle()
    {
        inSkillPrepare = false;
        battleIconGroup.SetActive(false);
    }

    protected override void PhysicsStep()
    {
        if (mind is null or { Released: true }) return;
        if (inSkillPrepare && mind.currentMainTarget is not null) MonsterStatusUI.ShowPreparation(mind, skillTimeBar, ref _skillBarVelocity);
        if (MainCamera.HasInstance && mind.monsterComponent.unit.transform is { } body && body.IsAlive())
        {
            var angle = DirectionIndicator.AngleTo(body);
            battleIconGroup.angles = new(0, 0, angle);
            localRotateGroup.angles = new(0, 0, -angle);
        }
        UpdateVisibility();
    }

    void UpdateVisibility()
    {
        var angle = (battleIconGroup.angles.Z % 360 + 360) % 360;
        var aside = MathF.Abs(angle - 180);                 // straight ahead is 180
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
        icon.owner.SetParent(root);
        (icon.owner.position, icon.owner.angles, icon.owner.scale) = (default, default, Vector3.One);
        return null;
    }

    protected override void LateFrame()
        => DirectionIndicateUI.Spread(root.children.Select(icon => icon.Get<MonsterStatusDirectionIcon>()?.battleIconGroup));
}
