/*
 * Turns a listed monster into a living entity in two stages: a bare entity at once, the rest when
 * its model has loaded. Both setup systems walk their records, find the registered point for each
 * and hand the load to the core, so that the scene waits for it. Assemble runs in the callback of
 * that load and joins model, unit, mind, reactors and damage areas; later steps read what earlier
 * ones have put on the monster. The bar and the icon are loaded apart, and may come when the
 * monster is already gone.
 */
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
        var order = new MonsterCreation
        {
            _bp = monster.data!,
            _spawnPoint = spawnPoint,
            _data = monster,
            _isAdventureHere = isAdventureHere,
            _monster = Pool.AddEntity("Monster").AddComponent<cMonster>(),
        };
        order._monster.bp = order._bp;
        // Taken before the load begins, so that the callback can ask whether this monster still
        // lives, however long its model was on the way.
        var isStillWanted = order._monster.LivesOn();
        order._handler = Scenes.Instantiate(order._bp.monsterAddress ?? "", spawnPoint.owner);
        order._handler.Completed += load =>
        {
            // Both must hold: a model with a MonsterCore, and a monster that still lives.
            // Otherwise the model is destroyed, and the entity is released only if it still lives,
            // because one that does not has been given back already.
            if (load.made?.Get<MonsterCore>() is { } core && isStillWanted()) Assemble(order, core);
            else
            {
                load.made?.Destroy();
                if (isStillWanted()) Pool.ReleaseEntity(order._monster.Entity);          // the scene starts without it
            }
        };
        return order;
    }

    /// <summary>Minds that have been tried out on this machine stand above those of the server.</summary>
    public static Func<string?, mMonsterDecision?>? ownMind;

    static void Assemble(MonsterCreation order, MonsterCore core)
    {
        var (monster, bp, point, entity) = (order._monster, order._bp, order._spawnPoint, order._monster.Entity);
        // Written into the blueprint itself, so whatever else shares that object sees the new mind
        // too. It has to come before GiveHealth and BuildMind, which read the group and the flow
        // from mindSet.
        bp.ai.mindSet = ownMind?.Invoke(bp.name) ?? bp.ai.mindSet;
        var model = core.owner;
        (model.position, model.angles) = (default, default);
        var unit = entity.AddComponent<cUnit>();
        unit.root = unit.transform = model;
        unit.lockOffset = default;
        monster.core = core;
        monster.unit = unit;
        monster.mPointId = point.mPointID;
        monster.monsterName = order._data.monsterName;

        unit.actor = entity.AddComponent<cActor>();
        unit.actor.Animator = core.actor;
        unit.hurtAble = entity.AddComponent<cHurtAble>();
        GiveHealth(unit.hurtAble, bp);
        unit.attackAble = entity.AddComponent<cAttackAble>();
        unit.attackAble.atk = bp.attribute.atk;
        var mover = monster.aStartMonsterMover = core.aStarMonsterMover;
        unit.moveAble = entity.AddComponent<cMoveAble>();
        unit.moveAble.aStarMover = mover;
        unit.moveAble.avoidControl = mover?.owner.Get<AvoidControl>();
        mover?.Setup(bp.movement, unit);

        var mind = monster.monsterMind = BuildMind(entity, bp);
        unit.mind = mind;
        mind.monsterComponent = monster;
        // Read only now that the unit has its model and the model stands at its point.
        mind.spawnPosition = unit.position;
        mover?.LinkMonsterMind(mind);
        monster.dropList = [.. order._data.drops];

        // Before ShowStatus, whose callback links the bar to tapReactor; were that still null, the
        // link would be left out without an error.
        SetupReactors(monster, core);
        ShowStatus(monster, core);
        SetupDamageAreas(monster, core, bp.attribute);
        // Of two places with the same address the first keeps it, and the second is passed over
        // instead of throwing.
        foreach (var place in core.emitPos) monster.emitPos.TryAdd(place.emitAddress, place.owner);

        // A street monster goes to the panel and does not look at waves. Elsewhere a wave number
        // of zero or less, or a scene without a battle wave, means that it is not put to sleep.
        if (order._isAdventureHere) AdventureHereStartUI.Instance.RequestAssignMonster(monster);
        else if (point.performWave > 0 && cBattleWave.HasInstance) AwaitWave(monster, point);
        if (point.pointTargetPostion is { } target) monster.spawnPointAssignPos = target.worldPosition;
        core.Setup(monster);
    }

    /// <summary>Only those whose wave comes at a time are ever woken.</summary>
    static void AwaitWave(cMonster monster, MonsterSpawnPoint point)
    {
        // Assemble lets only wave numbers above zero through, and the key is one less: performWave
        // 1 looks up key 0. A monster whose wave has no such key, or has another condition, is not
        // listed, yet falls asleep all the same.
        var isTimed = point.waveCondition == MonsterSpawnPoint.WaveTriggerCondition.Time;
        if (isTimed && cBattleWave.Instance.monsterInTimeWave.TryGetValue(point.performWave - 1, out var wave)) wave.Add(monster);
        monster.FallAsleep();
    }

    static void GiveHealth(cHurtAble health, mMonsterBlueprint bp)
    {
        health.hp = health.maxHp = bp.attribute.hp;
        health.def = bp.attribute.def;
        health.hateLevel = 0;
        health.belongToGroupLayer = 1 << (int)bp.ai.mindSet.belongToGroup;
        var effects = bp.attribute.attributeEffectDamage;
        health.attributeEffectDamage = effects.ToDictionary(effect => effect.attribute ?? "", effect => effect.damageEffect);
    }

    /// <summary>
    /// Leaves the mind without a status. The first one is asked for through the change flag, which
    /// carries the key of startStatus, so currentStatus stays null until that flag has been dealt
    /// with.
    /// </summary>
    static cMonsterMind BuildMind(ECS_Entity entity, mMonsterBlueprint bp)
    {
        var (mind, flow) = (entity.AddComponent<cMonsterMind>(), bp.ai.mindSet);
        mind.decisionFlow = flow;
        mind.allStatus = flow.status.ToDictionary(status => status.key ?? "");
        mind.currentStatus = null;
        var change = entity.AddComponent<flagMonsterChangeToNextStatus>();
        change.NextStatus = flow.startStatus ?? "";
        change.mind = mind;
        mind.canRun = true;
        mind.searchDistance = bp.ai.searchPlayerDistance;
        mind.currentMainTarget = null;
        mind.allVisibleEnemy = [];
        mind.Forget();
        // One bit for each hostile group, in the same form as belongToGroupLayer: groups 1 and 3
        // give 2 | 8 = 10, and an empty list gives 0.
        mind.enemyLayer = flow.enemyGroup.Aggregate(0, (mask, group) => mask | 1 << (int)group);
        // The same skills, found by key and by id. Both must be unique among the attacks, or
        // ToDictionary throws and the mind is left half built.
        mind.skillsDictByKey = bp.attacks.ToDictionary(skill => skill.skillKey ?? "");
        mind.skillsDictById = bp.attacks.ToDictionary(skill => skill.skillId);
        mind.currentAttackSkillKey = null;
        return mind;
    }

    static void SetupReactors(cMonster monster, MonsterCore core)
    {
        var body = core.mainBodyCollider.owner;
        // Leads from the collider back to the entity; Projectile_ParabolaEgg finds the unit that
        // it has struck this way.
        body.GetOrAdd<EntityLinker>().Link(monster.Entity);
        monster.throwReactor = body.Add<MonsterReactToThrowItem>().Setup(monster);
        monster.shootReactor = body.Add<MonsterReactToShootBullet>().Setup(monster, false, "");
        monster.tapReactor = body.Add<MonsterReactToShortTap>().SetUp(monster);
        // A core that lists no reactors has its whole model searched. A script whose Setup returns
        // null has bowed out and is not kept.
        foreach (var script in core.msgReactors.Count > 0 ? core.msgReactors : AllScripts(core.owner))
            if (script.Setup(monster) is { } table) monster.msgReactors.Add(table);
    }

    static List<MonsterMessageReactor> AllScripts(SceneObject model)
        => model.GetComponentsInChildrenRecursively<MonsterMessageReactor>([.. model.behaviours.OfType<MonsterMessageReactor>()]);

    static void SetupDamageAreas(cMonster monster, MonsterCore core, mMonsterAttribute attribute)
    {
        var known = attribute.damageAreas.ToDictionary(area => area.areaKey ?? "");
        foreach (var spot in core.monsterDamgeArea)
        {
            // Both sides must know the key. An area without a record keeps its own values and gets
            // no reactors from here.
            if (spot.owner.Get<MonsterDamageArea>() is not { } area || !known.TryGetValue(area.damageAreaKey, out var record)) continue;
            area.damageAreaDamageMultipier = record.damageMultipier;
            area.damageAreaApplyToMainBody = record.damageAreaApplyToMainBody;
            area.damageAreaApplyToPartKey = record.damageApplyToPartKey ?? "";
            spot.owner.Add<MonsterReactToThrowItem>().Setup(monster);
            spot.owner.Add<MonsterReactToShortTap>().SetUp(monster);
            spot.owner.Add<MonsterDamageAreaReactToShootBullet>().Setup(monster, area);
        }
    }

    /// <summary>The bar over its head, and the icon that shows where it is: nobody waits for them.</summary>
    static void ShowStatus(cMonster monster, MonsterCore core)
    {
        var isStillThere = monster.LivesOn();
        Scenes.Instantiate(UIAddress, core.uiPos).Completed += load =>
        {
            if (load.made is not { } made || !isStillThere()) return;
            made.position = default;
            if (made.Get<MonsterStatusUI>() is { } bar)
            {
                bar.Setup(core.mainBodyCollider);
                monster.ui = bar.LinkMonster(monster);
            }
            var target = monster.lockableObjectComponent = monster.AddComponent<cLockableObject>();
            target.ObjectType = GameDefine.ObjectType.Monster;
            if (GameUI.HasInstance) LockOnMark.OrderALock(core.lockPoint ?? core.mainBodyCollider.owner, target);
            monster.tapReactor?.AssignTapToShowUI();
        };
        if (!MonsterStatusDirectionUI.HasInstance) return;          // it lies on the screen, not in the world
        Scenes.Instantiate(UIDirectionAddress, MonsterStatusDirectionUI.Instance.root).Completed += load =>
        {
            if (load.made?.Get<MonsterStatusDirectionIcon>() is not { } icon) return;
            // The icon hangs under the screen's root and not under the model, so it would stay
            // behind if it were not destroyed here.
            if (!isStillThere()) icon.owner.Destroy();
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
        {
            // Points are looked up and not taken out, so two records with one id each get a
            // monster there.
            if (record.monster.data is null || !MonsterSpawnPoint.RegMonsterPoint.TryGetValue(record.mPointID, out var point)) continue;
            VogECS_Core.Instance.WaitFor(MonsterFactory.OrderAnMonster(record.monster, point, false).handler);
        }
        MonsterSpawnPoint.RegMonsterPoint.Clear();
    }
}

/// <summary>Makes the monsters of the street, where each point serves once.</summary>
public sealed class sSetupAdventureHereMonster : ECS_Systems
{
    public override void Excute()
    {
        PathGrid.Current?.Scan();
        foreach (var record in MainSceneCore.hereData?.monsterSpawnPoints ?? [])
        {
            if (record.monster.data is null) continue;
            // Remove takes the point away even when it turns out to be dead, so a second record
            // with the same id finds none.
            if (!MonsterSpawnPoint.RegMonsterPoint.Remove(record.mPointID, out var point) || !point.IsAlive()) continue;
            VogECS_Core.Instance.WaitFor(MonsterFactory.OrderAnMonster(record.monster, point, true).handler);
        }
        MonsterSpawnPoint.RegMonsterPoint.Clear();
    }
}
