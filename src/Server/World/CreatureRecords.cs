using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Who gets cross, and how they make up their minds.
partial class WorldData
{
    object MonsterRecord(JsonNode creature) => new
    {
        _id = "monster-" + creature.Text("name"), name = creature.Text("name"), displayName = creature.Both(), description = creature["about"].Both(), type = creature["boss"] is null ? "normal" : "boss",
        monsterAddress = "monsters/" + Named(creature.Text("name")), display = true, image = Picture(creature), dropName = creature.Text("tint"),
        attribute = new
        {
            hp = creature.Int("hp"), def = creature.Int("def"), atk = creature.Int("atk"), messageToSceneOnDead = "", parts = Array.Empty<object>(),
            damageAreas = Weights(creature["areas"]).Select(area => new { areaKey = area.Key, damageMultipier = area.Value, damageAreaApplyToMainBody = creature.Text("boss") != "many_parts", damageApplyToPartKey = "armour" }),
            attributeEffectDamage = Weights(creature["weak"]).Select(entry => new { attribute = entry.Key, damageEffect = entry.Value }),
        },
        drops = creature["drops"] is JsonNode drop ? new { itemID = Id(drop.Text("item")), itemName = drop.Text("item"), count = drop.Int("count"), countDev = drop.Int("more"), prob = drop.Int("chance") } : null,
        movement = new { maxSpeed = creature.Number("speed", 1), rotationSpeed = 360, radius = 0.5, height = 1 },
        attacks = creature.List("skills").Select(skill => new
        {
            skillId = skill.Int("id"), skillKey = skill.Text("key"), damageDistance = skill.Number("range") + 1, startAttackDistance = skill.Number("range"), keepAtLeastDistance = 0, coolDownTime = skill.Number("cooldown"), prepareTime = skill.Number("prepare", 0.8),
            factorToDamage = skill.Number("factor", 1), isProjectile = skill["projectile"] is not null, projectileAddress = skill.Text("projectile") is { Length: > 0 } shot ? "monsters/projectiles/" + Named(shot) : "",
        }),
        ai = new { searchPlayerDistance = creature["boss"] is null ? 9 : 30, mindSet = Mind.Of(creature) },
    };

    /// <summary>As files of the client are called.</summary>
    internal static string Named(string name) => string.Concat(name.Split('_').Select(word => char.ToUpperInvariant(word[0]) + word[1..]));

    static IEnumerable<(string Key, double Value)> Weights(JsonNode? node) => (node as JsonObject)?.Select(entry => (entry.Key, node.Number(entry.Key))) ?? [];
}
