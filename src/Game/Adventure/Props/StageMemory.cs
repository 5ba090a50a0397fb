using System.Collections;

namespace Streetlore;

// Words that a stage remembers until the next visit, and words that depend on what it remembers.

public sealed class ReactionReset : PropMessageReactor
{
    public string resetStr = "";

    public override void OnReaction()
    {
        Log.Note("reset");
        PlayerStageRecord.RemoveSavedCache(resetStr);
    }
}

/// <summary>One chapter further with every visit.</summary>
public sealed class ReactionStageSave : PropMessageReactor
{
    public string saveIntStr = "";
    public bool stageLoop;
    public int endIndex, resetIndex;

    public override void OnReaction() => SaveLastCollectTime();

    public void SaveLastCollectTime()
    {
        var chapter = PlayerStageRecord.ContainCache(saveIntStr) ? PlayerStageRecord.GetCachedValue(saveIntStr) : 0;
        chapter = chapter < endIndex ? chapter + 1 : stageLoop ? resetIndex : endIndex;
        PlayerStageRecord.CacheSaveValue(saveIntStr, chapter);
        Log.Note($"Save{chapter}");
    }
}

/// <summary>Answers with a word to its own part, or to those that it names.</summary>
public abstract class RememberingReaction : PropMessageReactor
{
    public List<string> PartReactionName = [];

    public void SendMsg(string message)
    {
        if (message == "") return;
        if (PartReactionName.Count == 0) TellPart(message);
        else foreach (var name in PartReactionName) StartRoutine(PartRelay.ToNamed(name, "partReaction", message));
    }
}

public sealed class ReactionStageLoad : RememberingReaction
{
    const int NotSet = -1;
    public string loadStageStr = "", msg = "";
    public bool haveStageMsg;
    /// <summary>The chapter to try out, whatever the stage remembers.</summary>
    public int debugIndex = NotSet;

    public override void OnReaction()
    {
        if (debugIndex != NotSet) PlayerStageRecord.CacheSaveValue(loadStageStr, debugIndex);
        var isKnown = PlayerStageRecord.ContainCache(loadStageStr);
        var loadStage = isKnown ? PlayerStageRecord.GetCachedValue(loadStageStr) : 0;
        if (isKnown) Log.Note($"{loadStageStr}{loadStage}");
        SendMsg(haveStageMsg ? msg + loadStage : msg);
    }
}

public sealed class ReactionTimerSave : PropMessageReactor
{
    public string saveTimeStr = "";
    public override void OnReaction() => SaveLastCollectTime();
    public void SaveLastCollectTime() => PlayerStageRecord.CacheSaveDate(saveTimeStr, DeviceClock.Now);
}

/// <summary>Says one word when enough time has passed since a visit, and another one before.</summary>
public sealed class ReactionTimerLoad : RememberingReaction
{
    public string loadTimerStr = "", successMsg = "", failMsg = "";
    public int cooldownMinute, loadIndex;
    /// <summary>Whoever came too early hears the success message as soon as the time has come.</summary>
    public bool waitSuccessBool;
    DateTime loadTime;

    bool IsDue => DeviceClock.Now - loadTime >= TimeSpan.FromMinutes(cooldownMinute);

    public override void OnReaction()
    {
        if (PlayerStageRecord.ContainCache(loadTimerStr)) Log.Note(loadTimerStr);
        loadTime = PlayerStageRecord.GetCachedDate(loadTimerStr, DateTime.MinValue);
        SendMsg(IsDue ? successMsg : failMsg);
        if (!IsDue && waitSuccessBool) StartRoutine(Later());
    }

    IEnumerator Later()
    {
        while (waitSuccessBool && !IsDue) yield return Wait.Seconds(1);
        if (!waitSuccessBool) yield break;
        waitSuccessBool = false;
        SendMsg(successMsg);
    }
}

/// <summary>Says words by what the stage remembers, whenever a template asks it to.</summary>
public sealed class PropComponent_LoadSaveValue : PropPartMonoComponent
{
    [Record]
    public sealed class LoadSaveTriggerCondition
    {
        public string key = "", content = "";
        /// <summary>Compares the values below. Without it, it is enough that the key is there.</summary>
        public bool checkData, boolean;
        public int value;

        public bool Holds => PlayerStageRecord.ContainCache(key) && (!checkData || IsAsRemembered);

        bool IsAsRemembered => PlayerStageRecord.GetCachedValue(key) == value
            && PlayerStageRecord.GetCachedBBoolean(key) == boolean
            && PlayerStageRecord.GetCachedContent(key) == content;
    }

    [Record]
    public sealed class LoadSaveTrigger
    {
        public List<LoadSaveTriggerCondition> requirement = [];
        public bool changeStatus, triggerPropMessage;
        public string toPartMessage = "", toPropMessage = "";
    }

    public List<LoadSaveTrigger> triggers = [];
    cPropPart _part = null!;

    public override void Setup(cPropPart partComponent) => _part = partComponent;
    public override void OnUpdate(float deltaTime) { }

    public void Load()
    {
        foreach (var trigger in triggers.Where(trigger => trigger.requirement.TrueForAll(one => one.Holds)))
        {
            if (trigger.changeStatus) _part.monoMessageToPart = trigger.toPartMessage;
            if (trigger.triggerPropMessage) _part.TellProp(trigger.toPropMessage);
        }
    }
}

/// <summary>Until when something rests or grows, to the minute.</summary>
public static class ComeBack
{
    public static mLocaleText After(DateTime end, string before, string after)
        => mLocaleText.From($"{before}{end.Year}年{end.Month}月{end.Day}日 {end.Hour}時{end.Minute}分 {after}",
            $"Please come back after {end:g} complete");
}

/// <summary>When something was last collected here.</summary>
public sealed class ReactionTimer : PropMessageReactor
{
    const string LAST_COLLECT_TIME = "lct";
    public SceneObject? target;
    public int _cooldownMinute;
    public bool _isCoolingDown;
    DateTime _save_LastCollectTime;

    DateTime Finish => _save_LastCollectTime.AddMinutes(_cooldownMinute);

    public override void OnReaction() => _save_LastCollectTime = PlayerStageRecord.GetCachedDate(LAST_COLLECT_TIME, DeviceClock.Now);
    public void SetCollectTime() => _save_LastCollectTime = DeviceClock.Now;
    public void SaveLastCollectTime() => PlayerStageRecord.CacheSaveDate(LAST_COLLECT_TIME, _save_LastCollectTime);
    public void CheckCooldown() { if (Finish < DeviceClock.Now) _isCoolingDown = false; }

    public mLocaleText GetFinishTimeText() => ComeBack.After(Finish, "", "後再回來吧");
}
