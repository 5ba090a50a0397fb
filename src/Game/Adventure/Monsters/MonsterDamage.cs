/*
 * Turns hits into lost health by two routes. A player's item that can hurt becomes a
 * flagMonsterGetDamageFromPlayer, which sAlertMonstersOnAllyTakeDamage counts and
 * sMonsterGetDamageFromPlayer applies. A hit between units is applied directly by sUnitGetDamage
 * when it hears flagUnitDamageUnit. Both scale attack less defence by a factor that starts at 1,
 * round down and stop at zero. A monster that is hit also gets messages for its scripts, a higher
 * beAttackedTime for its decisions, and a line in the player's record.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The player has hit a monster.</summary>
public sealed class flagMonsterGetDamageFromPlayer : ECS_Signal
{
    public cMonster monster = null!;
    public PickingItemData itemData = null!;
    public int baseAtk, powerLevel;
    public float powerLevelInc, damageAreaDamageEffect, monsterPartDamageEffect;
    public GameDefine.Element sourceElement;
    public string damageAreaKey = "", monsterPartName = "";
    public bool itemLost;
    public cUnit attackFrom = null!;
    public Vector3 attackAt;
}

/// <summary>One unit has hit another.</summary>
public sealed class flagUnitDamageUnit : ECS_Signal
{
    public Vector3 damagePosition;
    public cUnit fromUnit = null!, toUnit = null!;
    public float factorToDamage;
    public List<string> attackCarryAttribute = [];
}

/// <summary>Makes damage of the hits that can hurt; the others end here.</summary>
public sealed class sMonsterReactToItem : SignalSystem<flagMonsterReactToItem>
{
    protected override void Hear(flagMonsterReactToItem hit)
    {
        if (!hit.damageAble || hit.ItemData is not { atk: > 0 } item) return;
        // Each hit gets an entity of its own, so several in one frame stay apart and are counted
        // one by one.
        var damage = Pool.AddEntity("Monster Get Damage").AddComponent<flagMonsterGetDamageFromPlayer>();
        damage.monster = hit.monster;
        damage.attackFrom = cPlayer.Instance.unit;
        damage.attackAt = hit.happenPosition;
        damage.itemData = item;
        damage.itemLost = hit.lostItem;
        damage.baseAtk = item.atk;
        damage.powerLevel = hit.powerLevel;
        damage.powerLevelInc = item.powerProperties.powerLevelEffect;
        damage.monsterPartName = hit.partName;
        // With the part's effect at zero, only the damage area changes the place bonus in Apply.
        damage.monsterPartDamageEffect = 0;
        damage.damageAreaKey = hit.damageAreaName;
        damage.damageAreaDamageEffect = hit.damageAreaDamageEffect;
    }
}

/// <summary>Every monster that is awake counts each hit on any of them: some change their minds after a few.</summary>
public sealed class sAlertMonstersOnAllyTakeDamage : ECS_Systems
{
    public override void Excute()
    {
        // This counts signals, not lost health, so a hit that defence reduces to nothing still
        // counts.
        var hits = Pool.GetAccessComponentList<flagMonsterGetDamageFromPlayer>().Count;
        if (hits > 0) foreach (var mind in Pool.Each<cMonsterMind>()) mind.notedAllyHurt += hits;
    }
}

/// <summary>Takes the player's hits off the monsters' health. They are cleared away in the next frame.</summary>
public sealed class sMonsterGetDamageFromPlayer : ECS_Systems
{
    public const string Hurt = "Hurt", Msg = "Hurt";

    public override void Excute() { foreach (var hit in Pool.Each<flagMonsterGetDamageFromPlayer>()) Apply(hit); }

    static void Apply(flagMonsterGetDamageFromPlayer hit)
    {
        var (monster, mind, health) = (hit.monster, hit.monster.monsterMind, hit.monster.unit.hurtAble);
        // Without a status there is no damageTakeInc to reckon with, so the whole hit is dropped:
        // no damage, no message, no record.
        if (mind.currentStatus is not { } status)
        {
            Log.Note("currentStatus missing");
            return;
        }
        var power = hit.powerLevelInc * hit.powerLevel + 1;
        // Defence comes off after the power bonus and before the other factors. With powerLevelInc
        // 0.5, level 2, attack 10 and defence 5, power is 2 and raw is 15.
        var raw = (int)MathF.Floor(power * hit.baseAtk - health.def);
        var attribute = 0f;
        // An attribute that the monster has no entry for adds 0.
        foreach (var (key, level) in hit.itemData.itemAttributes) attribute += health.attributeEffectDamage.GetValueOrDefault(key) * level;
        var place = hit.monsterPartDamageEffect + hit.damageAreaDamageEffect;
        var factor = status.damageTakeInc + 1 + place + attribute;
        // Bonuses are added together, not multiplied. Raw 15 with a status bonus of 0.2 and a
        // place bonus of 0.5 gives 1.7 * 15 = 25.5, so 25. A raw of -10 would give 0, so strong
        // defence does not heal.
        var final = Math.Max((int)MathF.Floor(factor * raw), 0);
        // A hit on a named part takes no health and shows no number, but the animation, messages
        // and record below still follow.
        if (hit.monsterPartName == "")
        {
            health.hp -= final;
            DamageDisplay.OrderDamageText(hit.attackAt, final, factor);
            monster.ui?.ReportDamage();
        }
        mind.beAttackedTime++;
        // Being hit makes the attacker visible to the monster, so a change that waits for
        // SeePlayer can hold even if the player was out of sight.
        mind.allVisibleEnemy.Add(hit.attackFrom);
        monster.unit.actor?.Animator?.SetTrigger(Hurt);
        monster.toReactMessages.Add(Msg);
        // Scripts can answer for one place: a part called Arm gives Arm_Hurt, besides the general
        // message.
        if (hit.monsterPartName != "") monster.toReactMessages.Add(hit.monsterPartName + "_Hurt");
        if (hit.damageAreaKey != "") monster.toReactMessages.Add(hit.damageAreaKey + "_Hurt");
        PlayerActionRecord.ReportDamageOnMonster(new()
        {
            mPointID = monster.mPointId,
            itemName = hit.itemData.pickingItemName,
            itemBaseDamage = hit.baseAtk,
            itemPowerLevel = hit.powerLevel,
            itemPowerEffectAtk = power,
            monsterDef = health.def,
            partName = hit.monsterPartName,
            partEffectDamage = place,
            elementEffectDamage = attribute,
            monsterStatus = status.key ?? "",
            statusEffectDamage = status.damageTakeInc,
            damageOnMonster = final,
        });
    }
}

public sealed class sUnitGetDamage : SignalSystem<flagUnitDamageUnit>
{
    public const string HurtAnimationKey = "Hurt", MonsterHurtMsg = "Hurt";

    protected override void Hear(flagUnitDamageUnit hit)
    {
        // A unit may have been released after the signal was raised; then there is nothing left to
        // hurt or to blame.
        if (!hit.toUnit.Released && !hit.fromUnit.Released) Apply(hit, hit.toUnit, hit.fromUnit);
    }

    static void Apply(flagUnitDamageUnit hit, cUnit to, cUnit from)
    {
        var (health, atk) = (to.hurtAble, from.attackAble?.atk ?? 0);
        var attribute = 0f;
        // Each carried attribute counts once here; unlike the player's items, it has no level.
        foreach (var key in hit.attackCarryAttribute) attribute += health.attributeEffectDamage.GetValueOrDefault(key);
        to.actor?.Animator?.SetTrigger(HurtAnimationKey);
        var monster = to.AccessComponent<cMonster>();
        var status = monster?.monsterMind.currentStatus;
        // A target without a status, or one that is no monster, has no weakness but is still hurt.
        var weakness = status?.damageTakeInc ?? 0;
        var factor = attribute + 1 + weakness;
        // Rounded down once, at the end: attack 10, defence 4, attribute 0.5 and factorToDamage
        // 0.5 give 1.5 * 6 * 0.5 = 4.5, so 4.
        var damage = Math.Max((int)MathF.Floor(factor * (atk - health.def) * hit.factorToDamage), 0);
        health.hp -= damage;
        Log.Note($"{health.hp} : {damage} : {attribute} : {weakness}");
        DamageDisplay.OrderDamageText(hit.damagePosition, damage, factor);
        // Other units have lost their health and shown the number by now; the rest concerns a
        // monster's mind, scripts and display.
        if (monster is null) return;
        monster.monsterMind.beAttackedTime++;
        monster.monsterMind.allVisibleEnemy.Add(from);
        monster.toReactMessages.Add(MonsterHurtMsg);
        monster.ui?.ReportDamage();
        PlayerActionRecord.ReportDamageOnMonster(new()
        {
            mPointID = monster.mPointId,
            itemName = "",
            itemBaseDamage = atk,
            itemPowerLevel = 1,
            monsterDef = health.def,
            partName = "",
            elementEffectDamage = attribute,
            monsterStatus = status?.key ?? "",
            statusEffectDamage = weakness,
            damageOnMonster = damage,
        });
    }
}
