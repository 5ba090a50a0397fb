namespace Streetlore;

/// <summary>What the server judges an adventure by, sent when it ends.</summary>
public sealed class PlayerActionReport
{
    public PlayerAction[]? actions;
    public EncryptStageCookies? sCk;
}

/// <summary>What the stage remembers, for this player's eyes only; nothing when there is nothing to keep.</summary>
public sealed class EncryptStageCookies
{
    public bool t;
    public string? d;
}

/// <summary>Something that the player did or that happened, in the order of its fields on the wire. Absent texts are left out.</summary>
public sealed class PlayerAction
{
    public enum ActionType
    {
        NotSet, ItemLost, EatItem, ClickOnProp, ItemReactToProp, ClickOnPropPart, ItemReactToPropPart, ItemReactOnMonster, ItemAreaOfEffectOnMonsters, PropEnd, PropEndDrop,
        PropActionResultDrop, MonsterDieDrop, MonsterGetDamage, MonsterDie, ProgressKillAllMonster, CompleteKillAllMonster, ProgressKillTargetMonster, CompleteKillTargetMonster,
        ProgressGetTargetItem, CompleteGetTargetItem, EndGamePlayerStatus, CompletePlayground, ProgressSceneEvent, CompleteSceneEvent, ItemUseOnPlayground,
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

/// <summary>How far the player's training goes with the running stage.</summary>
public sealed class SceneTutorialInformation
{
    public static readonly SceneTutorialInformation Instance = new();

    public bool isTutorial;
    public int toTutorialLevel;
    public JsonObject? tutorialData;

    public void Reset() => (isTutorial, toTutorialLevel, tutorialData) = (false, 0, null);
}
