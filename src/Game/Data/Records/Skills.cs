/*
 * Carries skills, the points gained in them and the skill range a recipe asks for. Gains and
 * requirements name their skill by skillName, and data finds the mSkill for it on first use and
 * keeps it; a failed lookup is tried again.
 */
namespace Streetlore;

public sealed class mSkill : mRecord<mSkill>
{
    [Key("_id")] public string? id;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public string? name;
    public string? icon;
    public mSkillMaxData maxData = null!;
    public string? type;
    public mLocaleText typeName = null!;
}

public sealed class mSkillMaxData : mRecord<mSkillMaxData>
{
    /// <summary>
    /// "base" is a C# keyword, so the field has another name and Key gives the one in the data.
    /// </summary>
    [Key("base")] public float baseValue;
    public float multiplier;
}

public sealed class mSkillUp : mRecord<mSkillUp>
{
    public string? skillName;
    public int skillUp;

    mSkill? _data;
    public mSkill? data => _data ??= Common.GetStatByName(skillName);
}

public sealed class mRecipeSkillReq : mRecord<mRecipeSkillReq>
{
    public string? skillName;
    public int minPoint;
    public int maxPoint;

    mSkill? _data;
    public mSkill? data => _data ??= Common.GetStatByName(skillName);
}

public sealed class mEffect : mRecord<mEffect>
{
    public string? statName;
    public int currentVal;
}

public sealed class mUseItemsResult : mRecord<mUseItemsResult>
{
    public List<mEffect> effects = [];
    public List<mSkillUp> skills = [];
}
