/*
 * Describes a monster: its attributes with breakable parts and damage areas, its attacks, its mind
 * and what it drops. The blueprint is the root, and most of what hangs below it is null until an
 * author fills it in. Parts and damage areas are two lists side by side, joined by the text of a
 * part's key.
 */
namespace Streetlore;

// Written as JSON, a monster and its mind are the records that the server sends.

public sealed class MonsterBlueprint
{
    public string? _id, name;
    public mLocaleText? displayName, description;
    public GameDefine.Element element;
    public string? type, monsterAddress;
    public MonsterAttribute? attribute;
    public List<MonsterAttack>? attacks;
    public MonsterAI? ai;
    public mMoverFactor? movement;
    /// <summary>
    /// Loot can be given in three ways: dropReference holds a whole table, dropName is text, and
    /// drops describes a single item in place.
    /// </summary>
    public DropBlueprint? dropReference;
    public MonsterDrop? drops;
    public string? dropName;
}

public sealed class MonsterAttribute
{
    public int hp, atk, def;
    public List<AttributeDamageEffect>? attributeEffectDamage;
    public List<MonsterPart>? parts;
    public List<DamageArea>? damageAreas;
    public ImageRenderInfo? camInfo;
    public string? messageToSceneOnDead;
}

/// <summary>How well an attribute of an item works.</summary>
public sealed class AttributeDamageEffect { public string? attribute; public float damageEffect; }

public sealed class MonsterPart
{
    public string? partKey;
    public float damageEffectToMainBody;
    public bool partIsBreakable;
    public int partHp;
    public List<AttributeDamageEffect>? partDamageEffectByAttribute;
}

public sealed class DamageArea
{
    public string? areaKey;
    /// <summary>
    /// Starts at 0, not 1, so an area with no value written has a multiplier of 0.
    /// </summary>
    public float damageMultipier;
    public bool damageAreaApplyToMainBody;
    /// <summary>
    /// A text to be matched with a partKey; renaming a part means changing it here as well.
    /// </summary>
    public string? damageApplyToPartKey;
}

public sealed class MonsterAI { public float searchPlayerDistance; public MonsterDecision? mindSet; }

public sealed class MonsterAttack
{
    public string? skillKey;
    public int skillId;
    public float prepareTime, coolDownTime, factorToDamage, startAttackDistance, keepAtLeastDistance;
    public bool isProjectile;
    public string? projectileAddress;
    public float damageDistance;
    public string? setUpAttackAnimationKey, prepareAttackAnimationKey;
    public int hitToCutPrepareAttack;
    public string? messageToCutPrepareAttack, releaseAttackAnimationKey;
    public List<string>? attackCarryAttribute;
}

public sealed class MonsterDrop { public string? itemID, itemName; public int count, countDev, prob; }

public sealed class MonstersDatabase { public MonsterBlueprint[]? monsterData; }
