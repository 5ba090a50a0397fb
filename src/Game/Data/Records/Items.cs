/*
 * Describes what an item is, apart from how many anybody holds. mItemBlueprint is the root: texts,
 * addresses, properties, attributes and skills hang from it, and mItemProperties leads on to
 * throwing, shooting, power, furniture and camera values. The item records of the inventory
 * resolve to such a blueprint and share what Common hands out. Nearly all of it is plain data;
 * behaviour is limited to small questions on the blueprint, the attribute lookup of the extension
 * class and the skill lookup of mItemSkill.
 */
using System.Numerics;

namespace Streetlore;

public sealed class mItemBlueprint : mRecord<mItemBlueprint>
{
    public string? _id;
    public string? name;
    public Item.Action mainAction;
    public Item.Action subAction;
    [Required] public mItemAddress addresses = null!;
    [Required] public mLocaleText displayName = null!;
    public Item.Type type;
    [Required] public mLocaleText description = null!;
    [Required] public mItemProperties properties = null!;
    public float mainActionPrepareTime;
    public float subActionPrepareTime;
    public string? cardNumber;
    public Item.CardRarity cardRarity;
    public string? lastReceived;
    public string? firstPlayerID;
    public List<mItemSkill> skills = [];
    public string? image;
    public int sequence;
    public string? brandID;
    public string? artistCredit;
    public string? link;
    public bool sceneOnly;
    public bool display;
    public List<mPickingItem.mKeyAttribute> attribute = [];
    /// <summary>
    /// The null! only quiets the compiler: the field is null until something sets it, so check it
    /// before asking for its text.
    /// </summary>
    public mLocaleText brandName = null!;
    public string? brandImage;
    /// <summary>
    /// Null for an item without treasure settings. mMapChange then reports its treasure as out of
    /// stock and finds no model address here.
    /// </summary>
    [WhenSet] public mItemMapTreasure? mapTreasure;

    /// <summary>
    /// Either slot may hold the eating action, so an item whose main action is something else still
    /// counts as usable through subAction.
    /// </summary>
    public bool CanUse => mainAction == Item.Action.eatIn || subAction == Item.Action.eatIn;
    /// <summary>
    /// Here and in GetVoiceUrl addresses is read without a null check, so a blueprint built by hand
    /// needs one first.
    /// </summary>
    public bool HaveVoice => addresses.itemVoicePath.NotEmpty();
    public string? GetVoiceUrl() => addresses.itemVoicePath;
}

public static class mItemBlueprintExtension
{
    /// <summary>
    /// Compares the enum member's name with field, case included, so renaming a member of
    /// ItemAttributeKey stops its entry from being found. The first match wins, and null means
    /// there is none.
    /// </summary>
    public static mPickingItem.mKeyAttribute? GetAttribute(this mItemBlueprint item, ItemAttributeKey key)
        => item.attribute.Find(entry => entry.field == key.ToString());
    /// <summary>
    /// Gives 0 both for a missing attribute and for a stored 0; ask GetAttribute where the
    /// difference matters.
    /// </summary>
    public static int GetAttributeValue(this mItemBlueprint item, ItemAttributeKey key) => item.GetAttribute(key)?.value ?? 0;
}

public sealed class mItemAddress : mRecord<mItemAddress>
{
    public string? itemImageAddress;
    public string? emptyItemImageAddress;
    public string? itemAssetAddress;
    public string? itemAssetPath;
    public string? itemVoicePath;
}

public sealed class mItemProperties : mRecord<mItemProperties>
{
    public bool isinfinity;
    public int slotMaxAmount;
    public float abstractToPlayerTime;
    public mPickingItem.mThrowProperties throwProperty = null!;
    public mPickingItem.mShootProperties shootProperties = null!;
    public mPickingItem.mPowerProperties powerProperties = null!;
    public mImageRenderInfo camInfo = null!;
    public string? recipeID;
    public mItemFurnitureData furnitureData = null!;
    public mItemCitizenData citizenData = null!;
    public bool linkMinion;
    public string? minionName;
    public string? summonBallAddress;
    public string? avatarID;
    [WhenGiven] public mItemHowToGet? howToGet;
}

/// <summary>What an item does in the hand.</summary>
public static class mPickingItem
{
    public sealed class mKeyAttribute : mRecord<mPickingItem.mKeyAttribute>
    {
        public string? field;
        public int value;
        public mLocaleText displayName = null!;
        public bool display;
    }

    public sealed class mThrowProperties : mRecord<mPickingItem.mThrowProperties>
    {
        public int weight;
        public float throwSpeed;
        public float throwSpeedInc;
        public float flyTime;
        public float flyTimeInc;
    }

    public sealed class mShootProperties : mRecord<mPickingItem.mShootProperties>
    {
        public string? shootProjectTileAddress;
        public float bulletSpeed;
        public float bulletSpeedInc;
        public float bulletTime;
        public float bulletTimeInc;
    }

    public sealed class mPowerProperties : mRecord<mPickingItem.mPowerProperties>
    {
        public int maxPowerLevel;
        public float powerLevelEffect;
        public float powerStorageSpeed;
        public float powerStorageLevelAcceleration;
        [Own] public string? powerStorePresent;
    }
}

public sealed class mItemFurnitureData : mRecord<mItemFurnitureData>
{
    public bool canSetFurniture;
    public string? itemAddress;
    public Vector3 tuningPosition;
    public Vector3 tuningRotation;
    public Vector3 tuningScale;
    public List<SpaceIndex> useSpace = [];
    public string? type;
    public MusicData musicData = null!;
}

/// <summary>
/// The buttons list has no empty default, unlike the lists of mItemBlueprint, so check it for null
/// before walking it.
/// </summary>
public sealed class mItemHowToGet : mNewBaseModel<mItemHowToGet>
{
    public mLocaleText? title;
    public mLocaleText? description;
    public List<mItemHowToGetButton>? buttons;
}

public sealed class mItemHowToGetButton : mNewBaseModel<mItemHowToGetButton>
{
    public mLocaleText? buttonText;
    public mActionData? actionData;
}

public sealed class mItemSkill : mRecord<mItemSkill>
{
    public string? skillName;
    public int maxPoint;

    mSkill? _data;
    /// <summary>
    /// Looked up by skillName at the first read and kept, so a later change of skillName does not
    /// replace a skill already found. While the lookup gives null, each read tries again.
    /// </summary>
    public mSkill? data => _data ??= Common.GetStatByName(skillName);
}

public sealed class mImageRenderInfo : mRecord<mImageRenderInfo>
{
    public Vector3 camLocalPos;
    public Vector3 camLocalRot;
    [WhenGiven, ObjectOnly] public mRect? iconInfo;
    public bool darkTheme;
}

public sealed class mRect : mRecord<mRect>
{
    public float x;
    public float y;
    public float w;
    public float h;
}

/// <summary>
/// Three floats as a record of their own; the furniture and camera records use
/// System.Numerics.Vector3 instead.
/// </summary>
public sealed class mVector3 : mRecord<mVector3>
{
    public float x;
    public float y;
    public float z;
}

[Record]
public sealed class mMoverFactor : mRecord<mMoverFactor>
{
    public float radius;
    public float height;
    public float rotationSpeed;
    public float maxSpeed;

    /// <summary>
    /// Hides the inherited ParseAll to hand back an array, with the elements the base method made
    /// and in its order. A call through mRecord&lt;mMoverFactor&gt; still gets the base's own
    /// collection.
    /// </summary>
    public static new mMoverFactor[] ParseAll(JsonList? list) => [.. mRecord<mMoverFactor>.ParseAll(list)];
}

/// <summary>One cell of the home's grid.</summary>
public sealed class SpaceIndex : mRecord<SpaceIndex>
{
    public int x, z, h;
}
