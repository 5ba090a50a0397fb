/*
 * Keeps the saved progress of a prop that is built up in steps, needs time to finish and can then
 * be collected from, with a cooldown and a limit. Setup reads the prop's data and the saved
 * values, ties the prop's words to methods and brings the showing components up to date. The
 * methods behind the words store counts and dates; Look works out the status from these and the
 * clock. OnUpdate does nothing, so passing time shows at the next CheckStatus, which tells the
 * ProgressiveComponents and saves a changed status.
 */
namespace Streetlore;

/// <summary>
/// Something that players build up over several visits, and that then gives something every now and then. The stage
/// remembers how far it is.
/// </summary>
public sealed class PropComponent_Progressive : PropPartMonoComponent
{
    /// <summary>
    /// Saved as a number, so the order must stay as it is or stored values change their meaning.
    /// </summary>
    public enum Status { NotSet, NotConstruct, Constructing, Constructed, Idle, Cooldown, Complete, Intro }

    /// <summary>What the part hears at a look, by how far it is.</summary>
    [Record]
    public struct StatusInfo
    {
        public Status status;
        public string toPropMsg;
    }

    public List<ProgressiveComponent> _progressiveComponents = [];
    public string _checkStatusReactionKey = "msg_check", _introReactionKey = "msg_intro", _collectedStatusReactionKey = "msg_collected";
    public string _showProgressTxtReactionKey = "msg_progressTxt", _showFinishTimeTxtReactionKey = "msg_finishTimeTxt",
        _showConstructTimeTxtReactionKey = "msg_constructTimeTxt";
    public List<StatusInfo> _statusInfoList = [];

    /// <summary>
    /// Holds when the prop brings no data: the negative progressCompleteValue makes Look answer
    /// NotSet once the intro has been played.
    /// </summary>
    mPropProgressiveData _data = new()
    {
        id = "",
        progressCompleteValue = -1,
        constructMinute = -1,
        cooldownMinute = -1,
        collectCountMax = -1,
    };
    cPropPart _propPartCompnent = null!;
    bool _save_PlayIntro;
    DateTime _save_LastConstructDateTime, _save_LastCollectDateTime;
    int _save_CurrentCollectCount, _save_CurrentProgress, _save_LastStatus;

    public Status _currentStatus { get; private set; }
    public int CurrentProgress => _save_CurrentProgress;
    public int ProgressCompleteValue => _data.progressCompleteValue;

    DateTime Built => _save_LastConstructDateTime.AddMinutes(_data.constructMinute);
    /// <summary>
    /// Collected at 10:00 with a cooldown of 30 minutes, it is ready at 10:30.
    /// </summary>
    DateTime Ready => _save_LastCollectDateTime.AddMinutes(_data.cooldownMinute);

    public override void Setup(cPropPart partComponent)
    {
        _propPartCompnent = partComponent;
        if (partComponent.Prop.propBp.propData.customData.Get<JsonObject>("propProgressiveData") is { Count: > 0 } data)
            _data = mPropProgressiveData.Parse(data)!;
        // Needs the data from above, since each key begins with its id; PrepareReactions takes its
        // steps from there too.
        LoadLastCookies();
        PrepareReactions();
        // Intro lies beyond Complete, so a saved Intro comes back as NotSet, and CheckStatus below
        // finds it again if it still holds.
        _currentStatus = _save_LastStatus is >= 0 and <= (int)Status.Complete ? (Status)_save_LastStatus : Status.NotSet;
        // Comes before CheckStatus, because the components need their _progressive by the time
        // OnChanged is called.
        foreach (var shown in _progressiveComponents) shown.Init(this, _currentStatus);
        CheckStatus();
    }

    public override void OnUpdate(float deltaTime) { }

    // ---- what the stage remembers

    string Key(string what) => $"{_data.id}_{what}";

    void LoadLastCookies()
    {
        _save_PlayIntro = PlayerStageRecord.GetCachedBBoolean(Key("pi"));
        _save_LastConstructDateTime = PlayerStageRecord.GetCachedDate(Key("lctd"), DeviceClock.Now);
        _save_LastCollectDateTime = PlayerStageRecord.GetCachedDate(Key("lcd"), DeviceClock.Now);
        // A value that was never saved counts as 0.
        int Number(string what) => PlayerStageRecord.ContainCache(Key(what)) ? PlayerStageRecord.GetCachedValue(Key(what)) : 0;
        _save_CurrentCollectCount = Number("ccc");
        _save_CurrentProgress = Number("cp");
        _save_LastStatus = Number("ls");
    }

    /// <summary>
    /// Writes all six values under the keys that LoadLastCookies reads; change both together.
    /// </summary>
    void Save()
    {
        PlayerStageRecord.CacheSaveBoolean(Key("pi"), _save_PlayIntro);
        PlayerStageRecord.CacheSaveDate(Key("lctd"), _save_LastConstructDateTime);
        PlayerStageRecord.CacheSaveDate(Key("lcd"), _save_LastCollectDateTime);
        PlayerStageRecord.CacheSaveValue(Key("ccc"), _save_CurrentCollectCount);
        PlayerStageRecord.CacheSaveValue(Key("cp"), _save_CurrentProgress);
        PlayerStageRecord.CacheSaveValue(Key("ls"), _save_LastStatus);
    }

    // ---- words of the prop

    void PrepareReactions()
    {
        // A word left empty in the template is not listened for.
        void Answer(string? word, Action action) { if (word.NotEmpty()) _propPartCompnent.Prop.Answer(owner, word, action); }
        Answer(_checkStatusReactionKey, OnCheckStatus);
        Answer(_collectedStatusReactionKey, OnCollectReward);
        // The text is made when the word comes, not here, so it shows the numbers of that moment.
        Answer(_showProgressTxtReactionKey, () => OnShowDialogue(GetProgressText()));
        Answer(_showFinishTimeTxtReactionKey, () => OnShowDialogue(GetFinishTimeText()));
        Answer(_showConstructTimeTxtReactionKey, () => OnShowDialogue(GetConstructTimeText()));
        Answer(_introReactionKey, OnIntro);
        foreach (var step in _data.progressiveReactions) Answer(step.reactionKey, () => OnMakeProgress(step.value));
    }

    /// <summary>
    /// Stores the flag but leaves the status at Intro until the next CheckStatus.
    /// </summary>
    public void OnIntro()
    {
        _save_PlayIntro = true;
        Save();
    }

    public void OnCheckStatus()
    {
        CheckStatus();
        foreach (var info in _statusInfoList)
        {
            // The first entry for the status is used; a status without an entry says nothing.
            if (info.status != _currentStatus) continue;
            _propPartCompnent.monoMessageToPart = info.toPropMsg;
            return;
        }
    }

    public void OnMakeProgress(int value)
    {
        _save_CurrentProgress += value;
        // With a goal of 10, a step from 7 by 3 gets here. Building and cooldown are then counted
        // from the same moment.
        if (_save_CurrentProgress >= _data.progressCompleteValue) _save_LastConstructDateTime = _save_LastCollectDateTime = DeviceClock.Now;
        Save();
    }

    public void OnCollectReward()
    {
        _save_CurrentCollectCount++;
        _save_LastCollectDateTime = DeviceClock.Now;
        Save();
    }

    /// <summary>
    /// The order of the tests decides. Take a goal of 10 reached at 12:00, 60 minutes to build, 30
    /// to cool down and 2 collections: Constructing until 13:00, Constructed at the first check
    /// after that, Idle at the next. Collected at 13:10 it is in Cooldown until 13:40, and after
    /// the second collection Complete, with no cooldown shown.
    /// </summary>
    Status Look()
    {
        if (!_save_PlayIntro) return Status.Intro;
        if (_data.progressCompleteValue < 0) return Status.NotSet;
        if (_save_CurrentProgress < _data.progressCompleteValue) return Status.NotConstruct;
        if (Built > DeviceClock.Now) return Status.Constructing;
        // Reads the status of the previous check, which CheckStatus overwrites afterwards; that is
        // why Constructed lasts for one check. A status saved on an earlier visit counts as well.
        var wasGrowing = _currentStatus is Status.NotConstruct or Status.Constructing;
        if (wasGrowing) return Status.Constructed;          // seen once
        if (_save_CurrentCollectCount >= _data.collectCountMax) return Status.Complete;
        return Ready > DeviceClock.Now ? Status.Cooldown : Status.Idle;
    }

    public void CheckStatus()
    {
        var status = Look();
        if (status != _currentStatus)
        {
            // Set before the components are told, so that one that reads _currentStatus sees the
            // new value.
            _currentStatus = status;
            foreach (var shown in _progressiveComponents) shown.ChangeStatus(status);
            _save_LastStatus = (int)status;
            Save();
        }
        // Told at each check, since progress can grow while the status stays the same.
        foreach (var shown in _progressiveComponents) shown.OnChanged();
    }

    // ---- what is said about it

    void OnShowDialogue(mLocaleText text) => NpcDialogUI.Instance.Show("", _data.dialogImg, [text], null, true);

    public mLocaleText GetProgressText() => Fill(_data.progressTxt, ("num", _data.progressCompleteValue - _save_CurrentProgress));
    public mLocaleText GetFinishTimeText() => Fill(_data.finishTimeTxt, Ready);
    public mLocaleText GetConstructTimeText() => Fill(_data.constructTimeTxt, Built);

    static mLocaleText Fill(mLocaleText? text, DateTime date)
        => Fill(text, ("y", date.Year), ("m", date.Month), ("d", date.Day), ("hh", date.Hour), ("mm", date.Minute));

    static mLocaleText Fill(mLocaleText? text, params (string Name, int Value)[] values)
    {
        // Puts values in place of names in double braces: "{{num}} left" with 7 of 10 done becomes
        // "3 left". Numbers are not padded, so five past nine gives 9 and 5. A missing text stays
        // null.
        string? In(string? words) => values.Aggregate(words, (all, one) => all?.Replace("{{" + one.Name + "}}", $"{one.Value}"));
        return mLocaleText.From(In(text?.zh), In(text?.en));
    }
}

/// <summary>Shows how far it is.</summary>
public abstract class ProgressiveComponent : Behaviour
{
    protected PropComponent_Progressive _progressive = null!;
    /// <summary>
    /// An override has to call this first if it goes on to use _progressive.
    /// </summary>
    public virtual void Init(PropComponent_Progressive progressive, PropComponent_Progressive.Status toStatus)
        => _progressive = progressive;
    public virtual void ChangeStatus(PropComponent_Progressive.Status toStatus) { }
    public virtual void OnChanged() { }
}

/// <summary>Shows it by things that are switched on or off.</summary>
public sealed class ProgressiveComponent_Present : ProgressiveComponent
{
    [Record]
    public struct ObjectOnOff
    {
        public SceneObject targetObj;
        public bool targetActive;
    }

    [Record]
    public sealed class PresentReaction
    {
        public PropComponent_Progressive.Status status;
        public List<ObjectOnOff> presents = [];
    }

    public List<PresentReaction> _presentReactions = [];

    public override void Init(PropComponent_Progressive progressive, PropComponent_Progressive.Status toStatus)
    {
        base.Init(progressive, toStatus);
        // Needed here because CheckStatus calls ChangeStatus just when the status differs from the
        // saved one.
        ChangeStatus(toStatus);
    }

    public override void ChangeStatus(PropComponent_Progressive.Status toStatus)
    {
        // A status without an entry leaves things as they are, so each entry must also name what
        // has to be switched back.
        if (_presentReactions.Find(one => one.status == toStatus) is { } reaction)
            foreach (var one in reaction.presents) one.targetObj.SetActive(one.targetActive);
    }
}

/// <summary>Shows it by a bar.</summary>
public sealed class ProgressiveComponent_UI : ProgressiveComponent
{
    public CanvasGroup canvasGroup = null!;
    public Image bar = null!;
    public bool turnOffWhenComplete;

    public override void Init(PropComponent_Progressive progressive, PropComponent_Progressive.Status toStatus)
    {
        base.Init(progressive, toStatus);
        OnChanged();
    }

    public override void OnChanged()
    {
        // The cast keeps the fraction: 3 of 10 gives 0.3, not 0. A goal of 0 or less counts as
        // full, which also avoids dividing by zero.
        var part = _progressive.ProgressCompleteValue > 0 ? _progressive.CurrentProgress / (float)_progressive.ProgressCompleteValue : 1;
        bar.fill = Math.Clamp(part, 0, 1);
        // Nothing in this class fades the bar in again.
        if (part >= 1 && turnOffWhenComplete) canvasGroup.FadeTo(0, 0.3f);
    }
}
