using System.Text;

namespace Streetlore;

/// <summary>What the server judges an adventure by, sent when it ends.</summary>
public sealed class PlayerActionReport
{
    public PlayerAction[]? actions;
    public EncryptStageCookies? sCk;
}

/// <summary>Something that the player did or that happened, in the order of its fields on the wire. Absent texts are left out.</summary>
public sealed class PlayerAction
{
    public enum ActionType
    {
        NotSet, ItemLost, EatItem, ClickOnProp, ItemReactToProp, ClickOnPropPart, ItemReactToPropPart, ItemReactOnMonster,
        ItemAreaOfEffectOnMonsters, PropEnd, PropEndDrop,
        PropActionResultDrop, MonsterDieDrop, MonsterGetDamage, MonsterDie, ProgressKillAllMonster, CompleteKillAllMonster,
        ProgressKillTargetMonster, CompleteKillTargetMonster,
        ProgressGetTargetItem, CompleteGetTargetItem, EndGamePlayerStatus, CompletePlayground, ProgressSceneEvent, CompleteSceneEvent,
        ItemUseOnPlayground,
    }

    public ActionType type;
    public int pPointID;
    public string? itemName;
    public bool itemLost;
    public int eatItemRecoverHp, eatItemRecoverHungry, eatItemRecoverEnergy;
    public string triggeredResult = "";
    public int damageOnProp;
    public string propPartKey = "";
    public int mPointID, itemBaseDamage, itemPowerLevel;
    public float itemPowerEffectAtk;
    public int monsterDef;
    public string? partName;
    public float partEffectDamage, elementEffectDamage;
    public string monsterStatus = "";
    public float statusEffectDamage;
    public int damageOnMonster;
    public bool isPickUp;
    public string pickUpItemName = "";
    public int pickUpItemAmount;
    public string actionResultName = "";
    public string? monsterName, eventKey;
    public int playerRemainHp, playerRemainHungry;
}

/// <summary>What the stage remembers, for this player's eyes only; nothing when there is nothing to keep.</summary>
public sealed class EncryptStageCookies
{
    public bool t;
    public string? d;
}

public sealed class PlayerStageCookiesData
{
    public string k = "", c = "";
    public int v;
    public bool b;

    public PlayerStageCookiesData Copy() => (PlayerStageCookiesData)MemberwiseClone();
    public JsonObject ConventClassToDictionaryMan() => new() { ["k"] = k, ["v"] = v, ["b"] = b, ["c"] = c };

    public static PlayerStageCookiesData[] ParseAll(JsonList list) => [.. list.Select(item => Parse(item.AsDictionary()))];

    public static PlayerStageCookiesData Parse(JsonObject map)
        => new() { k = map.Get<string?>("k") ?? "", v = map.Get<int>("v"), b = map.Get<bool>("b"), c = map.Get<string?>("c") ?? "" };
}

/// <summary>All values of a stage, as they travel: enciphered for the player they belong to.</summary>
public sealed class PlayerStageCookies
{
    /// <summary>Shared by everyone who writes or reads stage records.</summary>
    static readonly string Phrase = Config.Setting("STREETLORE_STAGE_PHRASE", "lantern7alley");

    public bool t;
    public PlayerStageCookiesData[]? d;

    public List<JsonObject> ConvertDArrayToList() => [.. (d ?? []).Select(cookie => cookie.ConventClassToDictionaryMan())];

    public EncryptStageCookies Encrypt(string? playerID)
        => !t ? new() : new() { t = true,
            d = Convert.ToBase64String(Encoding.UTF8.GetBytes(Crypto.Encrypt(Json.Write(ConvertDArrayToList()), Phrase + playerID))) };

    public static PlayerStageCookies? Decrypt(string text, string? playerID)
        => Parse((JsonList?)Json.Read(Crypto.Decrypt(Encoding.UTF8.GetString(Convert.FromBase64String(text)), Phrase + playerID)));

    public static PlayerStageCookies? Parse(JsonList? list) => list is null ? null : new() { d = PlayerStageCookiesData.ParseAll(list) };
}
