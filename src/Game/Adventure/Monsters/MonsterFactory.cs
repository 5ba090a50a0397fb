namespace Streetlore;

/// <summary>Puts monsters together from what the server tells of them and the model that stands for them.</summary>
public static class MonsterFactory
{
    public const string UIAddress = "MonsterUI", UIDirectionAddress = "MonsterStatusDirectionIcon";

    public sealed class MonsterCreation
    {
        internal mMonsterBlueprint _bp = null!;
        internal MonsterSpawnPoint _spawnPoint = null!;
        internal mAdventure_Monster _data = null!;
        internal bool _isAdventureHere;
        internal cMonster _monster = null!;
        internal Loading _handler = null!;

        public cMonster monster => _monster;
        public Loading handler => _handler;
    }

    /// <summary>The caller lets the scene wait for <see cref="MonsterCreation.handler"/>.</summary>
    public static MonsterCreation OrderAnMonster(mAdventure_Monster monster, MonsterSpawnPoint spawnPoint, bool isAdventureHere)
    {
        var order = new MonsterCreation { _bp = monster.data!, _spawnPoint = spawnPoint, _data = monster, _isAdventureHere = isAdventureHere };
        var entity = Pool.AddEntity("Monster");
        order._monster = entity.AddComponent<cMonster>();
        order._monster.bp = order._bp;
        order._handler = Scenes.Instantiate(order._bp.monsterAddress ?? "", spawnPoint.owner);
        order._handler.Completed += load =>
        {
            var isStill = !order._monster.Released && order._monster.Entity == entity;
            if (load.made?.Get<MonsterCore>() is { } core && isStill) Assemble(order, core);
            else
            {
                load.made?.Destroy();
                if (isStill) Pool.ReleaseEntity(entity);            // the scene starts without it
            }
        };
        return order;
    }

    /// <summary>Minds that have been tried out on this machine stand above those of the server.</summary>
    public static Func<string?, mMonsterDecision?>? ownMind;

    static void Assemble(MonsterCreation order, MonsterCore core)
    {
        var (monster, bp, point, entity) = (order._monster, order._bp, order._spawnPoint, order._monster.Entity);
        bp.ai.mindSet = ownMind?.Invoke(bp.name) ?? bp.ai.mindSet;
        var model = core.owner;
        (model.position, model.angles) = (default, default);
        var unit = entity.AddComponent<cUnit>();
        (unit.root, unit.transform, unit.isDead, unit.isDieing, unit.dieTime, unit.lockOffset) = (model, model, false, false, 0, default);
        (monster.core, monster.unit, monster.mPointId, monster.monsterName) = (core, unit, point.mPointID, order._data.monsterName);

        unit.actor = entity.AddComponent<cActor>();
        unit.actor.Animator = core.actor;
        var (attribute, mindSet) = (bp.attribute, bp.ai.mindSet);
        var health = unit.hurtAble = entity.AddComponent<cHurtAble>();
        (health.hp, health.maxHp, health.def, health.hateLevel, health.belongToGroupLayer) = (attribute.hp, attribute.hp, attribute.def, 0, 1 << (int)mindSet.belongToGroup);
        health.attributeEffectDamage = attribute.attributeEffectDamage.ToDictionary(effect => effect.attribute ?? "", effect => effect.damageEffect);
        unit.attackAble = entity.AddComponent<cAttackAble>();
        unit.attackAble.atk = attribute.atk;
        var move = unit.moveAble = entity.AddComponent<cMoveAble>();
        (move.aStarMover, monster.aStartMonsterMover) = (core.aStarMonsterMover, core.aStarMonsterMover);
        move.avoidControl = core.aStarMonsterMover?.owner.Get<AvoidControl>();
        core.aStarMonsterMover?.Setup(bp.movement, unit);

        var mind = BuildMind(entity, bp);
        (mind.monsterComponent, mind.spawnPosition, unit.mind, monster.monsterMind) = (monster, unit.position, mind, mind);
        core.aStarMonsterMover?.LinkMonsterMind(mind);
        monster.dropList = [.. order._data.drops];

        SetupReactors(monster, core);
        ShowStatus(monster, core);
        SetupDamageAreas(monster, core, attribute);
        foreach (var place in core.emitPos) monster.emitPos.TryAdd(place.emitAddress, place.owner);

        if (order._isAdventureHere) AdventureHereStartUI.Instance.RequestAssignMonster(monster);
        else if (point.performWave > 0 && cBattleWave.HasInstance)
        {
            if (point.waveCondition == MonsterSpawnPoint.WaveTriggerCondition.Time && cBattleWave.Instance.monsterInTimeWave.TryGetValue(point.performWave - 1, out var wave)) wave.Add(monster);
            monster.FallAsleep();
        }
        if (point.pointTargetPostion is { } target) monster.spawnPointAssignPos = target.worldPosition;
        core.Setup(monster);
    }

    static cMonsterMind BuildMind(ECS_Entity entity, mMonsterBlueprint bp)
    {
        var (mind, flow) = (entity.AddComponent<cMonsterMind>(), bp.ai.mindSet);
        (mind.decisionFlow, mind.currentStatus, mind.currentMainTarget, mind.allVisibleEnemy) = (flow, null, null, []);
        mind.allStatus = flow.status.ToDictionary(status => status.key ?? "");
        var change = entity.AddComponent<flagMonsterChangeToNextStatus>();
        (change.NextStatus, change.mind) = (flow.startStatus ?? "", mind);
        (mind.canRun, mind.searchDistance) = (true, bp.ai.searchPlayerDistance);
        mind.Forget();
        mind.enemyLayer = flow.enemyGroup.Aggregate(0, (mask, group) => mask | 1 << (int)group);
        mind.skillsDictByKey = bp.attacks.ToDictionary(skill => skill.skillKey ?? "");
        mind.skillsDictById = bp.attacks.ToDictionary(skill => skill.skillId);
        mind.currentAttackSkillKey = null;
        return mind;
    }

    static void SetupReactors(cMonster monster, MonsterCore core)
    {
        var body = core.mainBodyCollider.owner;
        body.GetOrAdd<EntityLinker>().Link(monster.Entity);
        monster.throwReactor = body.Add<MonsterReactToThrowItem>().Setup(monster);
        monster.shootReactor = body.Add<MonsterReactToShootBullet>().Setup(monster, false, "");
        monster.tapReactor = body.Add<MonsterReactToShortTap>().SetUp(monster);
        List<MonsterMessageReactor> scripts = core.msgReactors.Count > 0 ? core.msgReactors : core.owner.GetComponentsInChildrenRecursively<MonsterMessageReactor>([.. core.owner.behaviours.OfType<MonsterMessageReactor>()]);
        foreach (var script in scripts) if (script.Setup(monster) is { } table) monster.msgReactors.Add(table);
    }

    static void SetupDamageAreas(cMonster monster, MonsterCore core, mMonsterAttribute attribute)
    {
        var known = attribute.damageAreas.ToDictionary(area => area.areaKey ?? "");
        foreach (var spot in core.monsterDamgeArea)
        {
            if (spot.owner.Get<MonsterDamageArea>() is not { } area || !known.TryGetValue(area.damageAreaKey, out var record)) continue;
            (area.damageAreaDamageMultipier, area.damageAreaApplyToMainBody, area.damageAreaApplyToPartKey) = (record.damageMultipier, record.damageAreaApplyToMainBody, record.damageApplyToPartKey ?? "");
            spot.owner.Add<MonsterReactToThrowItem>().Setup(monster);
            spot.owner.Add<MonsterReactToShortTap>().SetUp(monster);
            spot.owner.Add<MonsterDamageAreaReactToShootBullet>().Setup(monster, area);
        }
    }

    /// <summary>The bar over its head, and the icon that shows where it is: nobody waits for them.</summary>
    static void ShowStatus(cMonster monster, MonsterCore core)
    {
        var entity = monster.Entity;
        bool IsStill() => !monster.Released && monster.Entity == entity;
        Scenes.Instantiate(UIAddress, core.uiPos).Completed += load =>
        {
            if (load.made is not { } made || !IsStill()) return;
            made.position = default;
            if (made.Get<MonsterStatusUI>() is { } bar)
            {
                bar.Setup(core.mainBodyCollider);
                monster.ui = bar.LinkMonster(monster);
            }
            var target = monster.lockableObjectComponent = entity.AddComponent<cLockableObject>();
            (target.Locking, target.ObjectType, target.MyMark, target.StatusDisplayWorld, target.StatusDisplayUi) = (false, GameDefine.ObjectType.Monster, null, null, null);
            if (GameUI.HasInstance) LockOnMark.OrderALock(core.lockPoint ?? core.mainBodyCollider.owner, target);
            monster.tapReactor?.AssignTapToShowUI();
        };
        if (!MonsterStatusDirectionUI.HasInstance) return;          // it lies on the screen, not in the world
        Scenes.Instantiate(UIDirectionAddress, MonsterStatusDirectionUI.Instance.root).Completed += load =>
        {
            if (load.made?.Get<MonsterStatusDirectionIcon>() is not { } icon) return;
            if (!IsStill()) icon.owner.Destroy();
            else MonsterStatusDirectionUI.Instance.RegMonster(monster.mPointId, monster.directionUi = icon.LinkMonster(monster));
        };
    }
}

/// <summary>Builds the monsters that an adventure lists, each at its point.</summary>
public sealed class sSetupMonster : ECS_Systems
{
    public override void Excute()
    {
        foreach (var record in mAdventureData.CurrentAdventureData?.monsterSpawnPoints ?? [])
            if (record.monster.data is not null && MonsterSpawnPoint.RegMonsterPoint.TryGetValue(record.mPointID, out var point)) VogECS_Core.Instance.WaitFor(MonsterFactory.OrderAnMonster(record.monster, point, false).handler);
        MonsterSpawnPoint.RegMonsterPoint.Clear();
    }
}

/// <summary>The same in the street, where each point serves once.</summary>
public sealed class sSetupAdventureHereMonster : ECS_Systems
{
    public override void Excute()
    {
        PathGrid.Current?.Scan();
        foreach (var record in MainSceneCore.hereData?.monsterSpawnPoints ?? [])
            if (record.monster.data is not null && MonsterSpawnPoint.RegMonsterPoint.Remove(record.mPointID, out var point) && point.IsAlive()) VogECS_Core.Instance.WaitFor(MonsterFactory.OrderAnMonster(record.monster, point, true).handler);
        MonsterSpawnPoint.RegMonsterPoint.Clear();
    }
}
