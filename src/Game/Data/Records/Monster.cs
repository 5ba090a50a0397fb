/*
 * Describes a kind of monster, not a living one. mMonsterBlueprint is the root: attribute holds
 * its strength, parts and damage areas, attacks its list of attacks, movement the mover values and
 * drops what it leaves behind. How it behaves is reached through ai, whose mindSet holds the table
 * of statuses. The records have no logic of their own; lists start empty, while single nested
 * records are null until filled.
 */
namespace Streetlore;

public sealed class mMonsterBlueprint : mRecord<mMonsterBlueprint>
{
    public string? _id;
    public mMonsterAttribute attribute = null!;
    public string? name;
    public string? type;
    public mMonsterDrop drops = null!;
    public mLocaleText description = null!;
    public mLocaleText displayName = null!;
    public string? dropName;
    public List<mMonsterAttack> attacks = [];
    public string? monsterAddress;
    public mMonsterAI ai = null!;
    public mMoverFactor movement = null!;
    public bool display;
    public string? image;
}

public sealed class mMonsterAttribute : mRecord<mMonsterAttribute>
{
    public int def;
    public int hp;
    public List<mMonsterPart> parts = [];
    public List<mMonsterDamageArea> damageAreas = [];
    public int atk;
    public List<mAttributeDamageEffect> attributeEffectDamage = [];
    /// <summary>
    /// The same camera record that items use, so a change to mImageRenderInfo touches both.
    /// </summary>
    public mImageRenderInfo camInfo = null!;
    public string? messageToSceneOnDead;
}

public sealed class mAttributeDamageEffect : mRecord<mAttributeDamageEffect>
{
    public string? attribute;
    public float damageEffect;
}

public sealed class mMonsterPart : mRecord<mMonsterPart>
{
    public string? partKey;
    public float damageEffectToMainBody;
    public bool partIsBreakable;
    public int partHp;
}

public sealed class mMonsterDamageArea : mRecord<mMonsterDamageArea>
{
    public string? areaKey;
    public float damageMultipier;
    public bool damageAreaApplyToMainBody;
    /// <summary>
    /// Names a part by its text, not by reference, so a changed partKey in mMonsterPart has to be
    /// changed here too.
    /// </summary>
    public string? damageApplyToPartKey;
}

public sealed class mMonsterAttack : mRecord<mMonsterAttack>
{
    public float damageDistance;
    public string? projectileAddress;
    public int skillId;
    public string? skillKey;
    public bool isProjectile;
    public float prepareTime;
    public float coolDownTime;
    public float factorToDamage;
    [Own] public GameDefine.Element element;
    public float startAttackDistance;
    public float keepAtLeastDistance;
    public string? setUpAttackAnimationKey;
    public string? prepareAttackAnimationKey;
    public int hitToCutPrepareAttack;
    public string? messageToCutPrepareAttack;
    public string? releaseAttackAnimationKey;
    /// <summary>
    /// Single entries may be null, although the list itself starts empty.
    /// </summary>
    public List<string?> attackCarryAttribute = [];
}

public sealed class mMonsterDrop : mRecord<mMonsterDrop>
{
    /// <summary>
    /// The item can be given by id or by name. Unlike mItem, this record does not look up the
    /// blueprint itself, so whoever uses the drop has to.
    /// </summary>
    public string? itemID;
    public string? itemName;
    public int count;
    public int countDev;
    public int prob;
}

public sealed class mMonsterAI : mRecord<mMonsterAI>
{
    public float searchPlayerDistance;
    /// <summary>
    /// Null until filled, as is ai on the blueprint, so both have to be there before the statuses
    /// can be reached.
    /// </summary>
    public mMonsterDecision mindSet = null!;
}
