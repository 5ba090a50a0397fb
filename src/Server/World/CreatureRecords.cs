/*
 * Turns a typed creature into the nested record that describes it as a monster: its looks,
 * strength, drops, attacks and behaviour. MonsterRecord puts it all together, taking addresses
 * from Named and the mind set from Mind.Of. Named makes "StoneLion" of "stone_lion", and doubled
 * underscores make no difference to it.
 */
namespace Streetlore.Server;

// Who gets cross, and how they make up their minds.
partial class WorldData
{
    /// <summary>
    /// The member names become the JSON keys, so they keep their spelling as it stands. Whether
    /// there is a boss value decides both the type and how far the creature looks for players, 30
    /// instead of 9. An attack reaches one further than the distance at which it starts: range 2
    /// starts at 2 and hits up to 3. An empty projectile means none, and without drops the whole
    /// entry is null.
    /// </summary>
    object MonsterRecord(Creature creature) => new
    {
        _id = "monster-" + creature.name,
        name = creature.name,
        displayName = creature.Both(),
        description = creature.about.Both(),
        type = creature.boss is null ? "normal" : "boss",
        monsterAddress = "monsters/" + Named(creature.name),
        display = true,
        image = Picture(creature.model),
        dropName = "",
        attribute = new
        {
            hp = creature.hp,
            def = creature.def,
            atk = creature.atk,
            messageToSceneOnDead = creature.signal,
            parts = Array.Empty<object>(),
            damageAreas = creature.areas.Select(area => new
            {
                areaKey = area.Key,
                damageMultipier = area.Value,
                damageAreaApplyToMainBody = creature.boss != Boss.many_parts,
                damageApplyToPartKey = "armour",
            }),
            attributeEffectDamage = creature.weak.Select(entry => new { attribute = entry.Key, damageEffect = entry.Value }),
        },
        drops = creature.drops is { } drop ? new
        {
            itemID = Id(drop.item),
            itemName = drop.item,
            count = drop.count,
            countDev = drop.more,
            prob = drop.chance,
        } : null,
        movement = new { maxSpeed = creature.speed, rotationSpeed = 360, radius = 0.5, height = 1 },
        attacks = creature.skills.Select(skill => new
        {
            skillId = skill.id,
            skillKey = skill.key,
            damageDistance = skill.range + 1,
            startAttackDistance = skill.range,
            keepAtLeastDistance = 0,
            coolDownTime = skill.cooldown,
            prepareTime = skill.prepare,
            factorToDamage = skill.factor,
            isProjectile = skill.projectile != "",
            projectileAddress = skill.projectile == "" ? "" : "monsters/projectiles/" + Named(skill.projectile),
        }),
        ai = new { searchPlayerDistance = creature.boss is null ? 9 : 30, mindSet = Mind.Of(creature) },
    };

    /// <summary>As files of the client are called.</summary>
    internal static string Named(string name)
        => string.Concat(name.Split('_', StringSplitOptions.RemoveEmptyEntries).Select(word => char.ToUpperInvariant(word[0]) + word[1..]));
}
