namespace Streetlore;

// How designers write down what the parts of a prop do. As JSON these are the records that the server sends, so a part can
// be tried out before it is published.

[Record]
public sealed class PropSetPartData
{
    public string key = "", defaultStatus = "";
    public int catchableLevel;
    public List<ShareKeyData> shareKeyData = [];
    public List<PropSetPartStatus> status = [];
}

[Record]
public sealed class ShareKeyData
{
    public string key = "";
    public float data;
}

[Record]
public sealed class PropSetPartStatus
{
    public string key = "";
    public int statusHp;
    public List<PropStatusChange> changes = [];
    public List<PropAction> actions = [];
    public int gainScore;
    public string resultTriggerOnProp = "", animationTriggerOnEnterStatus = "", conditionAdd = "", conditionRemove = "", toSceneSignal = "";
    public List<string> fromPartReactionMessage = [];
    public bool turnOnCatchable;
    public string broadCastMessage = "";
    public bool requestSpeech;
    public string speakerName = "";
    public LocaleText localSpeakerName = new();
    public string speakerImageAddress = "";
    public List<NpcSpeech> speech = [];
    public List<string> broadCastOnSpeechEnd = [];
    public bool haveToContinueSpeech, requestWebView;
    public string openWebViewUrl = "";
    public bool requestJumpOutWeb;
    public string jumpOutWebUrl = "", jumpOutWebDescription = "";
    public PropStatusDisplay displayUI = new();
    public PropStatusAccident accident = new();
}

[Record]
public sealed class NpcSpeech
{
    public List<string> content = [];
    public List<LocaleText> localContent = [];
}

[Record]
public sealed class PropStatusChange
{
    /// <summary>What must happen before a part of a prop goes on to another status.</summary>
    public enum ChangeRequirement
    {
        Time, ReactToKey, ClickOnIt, ReactionToOtherPartSuccess, KeyFromOtherPart, DamageFromKeyAndHpReachedZero,
        MessageFromObject, BroadCastMessage
    }

    public string keyToTrigger = "";
    public ChangeRequirement requirement;
    public string toStatus = "";
    public float time, timeCount;
    public string reactionKeyToOtherPart = "";
}

[Record]
public sealed class PropStatusDisplay
{
    public enum Type { No, Time, SuggestItem, TalkBubble }

    public Type type;
    public string itemName = "";
    public float value;
    public bool showOnFocus;
}

[Record]
public sealed class PropStatusAccident
{
    public bool performAccident;
    public float coolDown, maxRandTime;
    public List<PropStatusAccidentDetail> accident = [];
}

[Record]
public sealed class PropStatusAccidentDetail
{
    public string requestItemAttribute = "", requestItem = "";
    public int probVal;
}

/// <summary>What happens when something reaches a thing.</summary>
[Record]
public sealed class PropAction
{
    public enum ResponseOnItem { Keep, TakeTheThrowItem }

    public string result = "";
    public List<PropActionAttribute> attribute = [];
    public ResponseOnItem responseOnItem;
    /// <summary>The lower, the sooner it is tried.</summary>
    public int actionPriority;

    public static bool ValidateValue(int properties, int targetValue, GameDefine.Check check)
        => ItemAttributesChecker.ValidateValue(properties, targetValue, check);
    public static bool CheckReact(Dictionary<string, int> itemAttributes, mPropAction action)
        => action.attribute.TrueForAll(one => ItemAttributesChecker.Has(itemAttributes, one.field, one.value, one.check));

    /// <summary>What is asked of an item: an attribute, and how it compares.</summary>
    [Record]
    public sealed class PropActionAttribute
    {
        public string field = "";
        public int value = 1;
        public GameDefine.Check check = GameDefine.Check.gte;
    }
}

/// <summary>Something that can happen to a prop, by the name that triggers ask for.</summary>
public sealed class PropResult
{
    public string? resultName;
    public ResultTrigger? triggers;
    /// <summary>It damages the prop as well.</summary>
    public bool hpDamage;
    public int linkedSkillId, linkedSkillPoint;

    public sealed class ResultTrigger
    {
        public enum Behaviour { no, drop, completeCondition }

        public Behaviour command;
        public List<ResultDropAttribute>? attribute;
        public List<string>? condition;
    }

    public sealed class ResultDropAttribute
    {
        public string? field;
        public GameDefine.Check check = GameDefine.Check.gte;
        public int value = 1;
    }

    /// <summary>Something that has happened to a prop and is yet to be answered. Without a key it is a mere tap.</summary>
    public sealed record TriggerInfo(string? Key, TriggerInfo.TriggerReason Reason, int Atk, string ItemName, bool ItemLost)
    {
        public enum TriggerReason { NotSet, SimpleClick, ItemReactToProp, PartStatusChange }
    }
}

// ---- the short form, for a first draft

[Record]
public sealed class PropSetPartPlan
{
    public string key = "", defaultStatus = "";
    public List<PropSetPartStatusPlan> status = [];
}

[Record]
public sealed class PropSetPartStatusPlan
{
    public string key = "";
    public List<PropStatusChangePlan> changes = [];
    public List<PropActionPlan> actions = [];
    public PropStatusAccident accident = new();
    public string resultTriggerOnProp = "", animationTriggerOnEnterStatus = "", conditionAdd = "", conditionRemove = "", toSceneSignal = "";
    public PropStatusDisplayPlan displayUI = new();
}

[Record]
public sealed class PropStatusChangePlan
{
    public string keyToTrigger = "";
    public PropStatusChange.ChangeRequirement requirement;
    public string toStatus = "";
    public float time;
    public string reactionKeyToOtherPart = "";
}

[Record]
public sealed class PropStatusDisplayPlan
{
    public PropStatusDisplay.Type type;
    public string itemName = "";
    public float value;
    public bool showOnFocus;
}

[Record]
public sealed class PropActionPlan
{
    public string result = "";
    public List<PropActionAttributePlan> attribute = [];
    public PropAction.ResponseOnItem responseOnItem;
    public int actionPriority;

    [Record]
    public sealed class PropActionAttributePlan
    {
        public string field = "";
        public int value = 1, check = (int)GameDefine.Check.gte;
    }
}
