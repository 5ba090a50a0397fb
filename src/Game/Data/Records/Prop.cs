/*
 * Describes props and the people who speak for them, as received. A blueprint holds the prop's
 * data and its actions; the data holds parts, each part a list of statuses, and each status its
 * changes, actions, display, accident and speech. Most fields are filled by the inherited parser,
 * while mPropData and mNpc override Parsed to fill the rest from the same JSON object.
 * PropAction.CheckReact later tests items against the actions kept here.
 */
namespace Streetlore;

public sealed class mPropBlueprint : mRecord<mPropBlueprint>
{
    public string? _id;
    public mPropData propData = null!;
    public mLocaleText displayName = null!;
    public mLocaleText description = null!;
    public string? name;
    public string? type;
    public string? actionName;
    public string? dropName;
    public bool display;
    public string? image;
    public mPropActionData actionData = null!;
}

public sealed class mPropData : mRecord<mPropData>
{
    public bool isPickup;
    /// <summary>
    /// Carries the wire name through its key, so that the read-only property propViewAddress can
    /// offer the value under the plain name.
    /// </summary>
    [Key("propViewAddress")] public string? _propViewAddress;
    [Key("propDisplayAddress")] public string? _propDisplayAddress;
    public int hp;
    public int def;
    public bool suggestItem;
    public string? suggestItemName;
    public mImageRenderInfo camInfo = null!;
    public List<mPropSetPartData> parts = [];
    public List<string?> suggestionToolsName = [];
    public JsonObject customData = [];
    /// <summary>
    /// Filled by Parsed, in the order of the JSON list.
    /// </summary>
    [Own] public List<mInfoData> infoData = [];
    /// <summary>
    /// Holds the same objects as infoData, by key. Change both together, or lookups and loops will
    /// disagree.
    /// </summary>
    [Own] public Dictionary<string, mInfoData> infoDataDict = [];

    public string? propViewAddress => _propViewAddress;
    public string? propDisplayAddress => _propDisplayAddress;

    /// <summary>
    /// ManyParse is an instance method, so an empty mInfoData is made just to call it.
    /// </summary>
    public static List<mInfoData> ParseInfoData(JsonList? list) => new mInfoData().ManyParse(list);

    /// <summary>
    /// Replaces both fields at once and starts from a new dictionary, so entries from an earlier
    /// parse cannot clash with the new keys.
    /// </summary>
    protected override void Parsed(JsonObject dict)
    {
        (infoData, infoDataDict) = (ParseInfoData(dict.Get<JsonList>("infoData")), []);
        // Enforces that each page has a key and that no two share one. The null test must come
        // first, since TryAdd throws its own exception on a null key. With the keys a, b, a, the
        // third page makes TryAdd return false and the parse ends in a ParseException.
        foreach (var info in infoData)
            if (info.key is null || !infoDataDict.TryAdd(info.key, info))
                throw new ParseException($"The info pages of a prop need keys of their own, not \"{info.key}\".");
    }
}

/// <summary>
/// Has the same field names as PropSetPartData, whose JSON is read as this record, so rename a
/// field in both places.
/// </summary>
public sealed class mPropSetPartData : mRecord<mPropSetPartData>
{
    public string? key;
    public string? defaultStatus;
    public int catchableLevel;
    public List<mPropPartStatus> status = [];
    public List<mShareKeyData> shareKeyData = [];
}

/// <summary>
/// Mirrors PropSetPartStatus field by field; a new field has to be added to both to get from a
/// draft to the game.
/// </summary>
public sealed class mPropPartStatus : mRecord<mPropPartStatus>
{
    public string? key;
    public int statusHp;
    public List<mPropStatusChange> changes = [];
    public List<mPropAction> actions = [];
    public int gainScore;
    public string? resultTriggerOnProp;
    public string? animationTriggerOnEnterStatus;
    public string? conditionAdd;
    public string? conditionRemove;
    public string? toSceneSignal;
    public string? broadCastMessage;
    public List<string?> fromPartReactionMessage = [];
    public bool turnOnCatchable;
    public mPropStatusDisplay displayUI = null!;
    public mPropStatusAccident accident = null!;
    public bool requestWebView;
    public string? openWebViewUrl;
    public bool requestJumpOutWeb;
    public string? jumpOutWebUrl;
    public string? jumpOutWebDescription;
    public bool requestSpeech;
    public string? speakerName;
    public mLocaleText localSpeakerName = null!;
    public string? speakerImageAddress;
    public List<mNpcSpeech> speech = [];
    public List<string?> broadCastOnSpeechEnd = [];
    public bool haveToContinueSpeech;
}

public sealed class mShareKeyData : mRecord<mShareKeyData>
{
    public string? key;
    public float data;
}

public sealed class mPropActionData : mRecord<mPropActionData>
{
    public string? _id;
    public string? name;
    public string? type;
    public List<mPropAction> data = [];
    public List<mPropResult> resultData = [];
}

public sealed class mPropAction : mRecord<mPropAction>
{
    public string? result;
    /// <summary>
    /// CheckReact demands that all of these hold. Given two attributes, an item that meets one is
    /// refused, while an empty list accepts every item.
    /// </summary>
    public List<mPropActionAttribute> attribute = [];
    public PropAction.ResponseOnItem responseOnItem;
    /// <summary>
    /// The lower number is tried sooner, as in PropAction. The record only stores it; the list it
    /// sits in is not sorted here.
    /// </summary>
    public int actionPriority;
}

/// <summary>
/// A new one starts with value 0 and whichever check is numbered 0, while the authoring form starts
/// with 1 and gte. Set both when building one by hand.
/// </summary>
public sealed class mPropActionAttribute : mRecord<mPropActionAttribute>
{
    public string? field;
    public int value;
    public GameDefine.Check check;
}

/// <summary>
/// Two independent lists; nothing here makes them equally long, so do not use an index from one in
/// the other untested.
/// </summary>
public sealed class mNpcSpeech : mRecord<mNpcSpeech>
{
    public List<string?> content = [];
    public List<mLocaleText> localContent = [];
}

public sealed class mNpc : mRecord<mNpc>
{
    public string? _id;
    public mLocaleText displayName = null!;
    public mLocaleText title = null!;
    /// <summary>
    /// Start as empty strings and are filled by Parsed, because they lie one level deeper, inside
    /// "addresses".
    /// </summary>
    [Own] public string? address = "", wholeBodyAddress = "";
    public string? name;

    protected override void Parsed(JsonObject dict)
    {
        // Without "addresses" both fields keep their empty strings. With it they take what the
        // inner object gives, which may be null, so readers should expect both forms.
        if (!dict.ContainsKey("addresses")) return;
        var addresses = dict.Get<JsonObject>("addresses");
        (address, wholeBodyAddress) = (addresses.Get<string?>("address"), addresses.Get<string?>("wholeBodyAddress"));
    }
}

public sealed class mPropProgressiveData : mRecord<mPropProgressiveData>
{
    public string? id;
    public int progressCompleteValue;
    public int constructMinute;
    public int cooldownMinute;
    public int collectCountMax;
    public List<mPropProgressiveData.ProgressiveReaction> progressiveReactions = [];
    public string? dialogImg;
    public mLocaleText progressTxt = null!;
    public mLocaleText finishTimeTxt = null!;
    public mLocaleText constructTimeTxt = null!;

    /// <summary>
    /// Writes to the log and changes nothing; useful for checking what was parsed.
    /// </summary>
    public void PrintData()
    {
        Log.Note("==== PropComponent_Progressive : ParseCustomData START ====");
        Log.Note($"id:{id}");
        Log.Note($"progressCompleteValue:{progressCompleteValue}");
        Log.Note($"cooldownMinute:{cooldownMinute}");
        Log.Note($"collectCountMax:{collectCountMax}");
        // Takes two lines per reaction, the key and then the value.
        foreach (var reaction in progressiveReactions) Log.Note($"{reaction.reactionKey}\n{reaction.value}");
        Log.Note("==== PropComponent_Progressive : ParseCustomData END ====");
    }

    public sealed class ProgressiveReaction : mRecord<mPropProgressiveData.ProgressiveReaction>
    {
        public string? reactionKey;
        public int value;
    }
}
