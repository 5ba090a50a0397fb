using System.Numerics;

namespace Streetlore;

// What authors write down about items, shops and drops. Where one asset refers to another it often names it as well: the
// name is what a server knows it by. Written as JSON, an item is the record that the server sends.

partial class Item
{
    public sealed class ItemAddress { public string? itemImageAddress, emptyItemImageAddress, itemAssetAddress, itemAssetPath; }

    public sealed class ItemProperties
    {
        public string? recipeID;
        public bool isinfinity;
        public int slotMaxAmount = 99;
        public float abstractToPlayerTime;
        public PickingItem.ThrowProperties? throwProperty;
        public PickingItem.ShootProperties? shootProperties;
        public PickingItem.PowerProperties? powerProperties;
        public ImageRenderInfo? camInfo;
        public FurnitureData? furnitureData;
        public bool linkMinion;
        public string? minionName, summonBallAddress;
        public mItemCitizenData? citizenData;
    }
}

/// <summary>From where a model is photographed, and which part of the picture its icon shows.</summary>
[Record]
public sealed class ImageRenderInfo
{
    [Record]
    public sealed class IconInfo { public float x, y, w, h; }

    public Vector3 camLocalPos, camLocalRot;
    public IconInfo? iconInfo;
    public bool darkTheme;
}

/// <summary>How an item stands in a home.</summary>
public sealed class FurnitureData
{
    public bool canSetFurniture;
    public string? itemAddress;
    public Vector3 tuningPosition, tuningRotation, tuningScale = Vector3.One;
    public List<SpaceIndex>? useSpace;
    public int type;
    public MusicData? musicData;
}

public sealed class Skill { public string? skillName; public int maxPoint; }

public sealed class ItemBlueprint
{
    public string? _id, name;
    public Item.Type type = Item.Type.Material;
    public mLocaleText? displayName, description;
    public int cardNumber;
    public Item.CardRarity cardRarity;
    public Item.ItemAddress? addresses;
    public List<PickingItem.KeyAttribute>? attribute;
    public Item.Action mainAction = Item.Action.throwOut, subAction = Item.Action.no;
    public float mainActionPrepareTime = 1, subActionPrepareTime = 1;
    public Item.ItemProperties? properties;
    public List<Skill>? skills;
    public string? lastReceived, artistCredit, link;
    public bool sceneOnly;
    public int worldCount;
    public string? image, catalogBook;
}

public sealed class ItemDatabase { public ItemBlueprint[]? itemDatas; }

// ---- shops and recipes

public sealed class ShopItemBlueprint
{
    public enum ShopItemType { item, draw }

    public string? typeData, shopName;
    public ShopItemType type;
    public ItemBlueprint? itemReference;
    public string? drawName;
    public float probVal;
    public bool isFixed;
    public int count;
    public ItemBlueprint? requireItemReference;
    public int reqItemCount, sequence;
    public string? background;
    /// <summary>How many may be bought by one player and by all together; -1 for any number.</summary>
    public int personalLimit = 1, worldLimit = -1;
}

public sealed class ShopItemsDatabase { public ShopItemBlueprint[]? shopItemData; }

public sealed class CraftingRecipesBlueprint
{
    public string? name, type;
    public List<CraftingRecipeComponent>? itemReq;
    public int time, itemAmount;
    public string resultType = "item";
    public int sequence;
}

public sealed class CraftingRecipeComponent { public ItemBlueprint? itemReference; public string? itemName; public int itemCount; }

// ---- what falls out

public sealed class DropBlueprint { public string? name, type; public List<DropBlueprintItemDetail>? data; }

public sealed class DropBlueprintItemDetail
{
    public List<DropItemInfo>? items;
    public string? dropKey;
    public bool disable;
    public float random;
}

public sealed class DropItemInfo
{
    public ItemBlueprint? itemBlueprint;
    public string? itemName;
    public int count, countDev, probVal;
}

public sealed class DropsCollection { public DropBlueprint[]? dropData; }
