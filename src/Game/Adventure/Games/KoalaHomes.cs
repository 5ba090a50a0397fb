/*
 * Keeps the state of a group of buildable sets between visits. Setup reads the saved texts and
 * dates, applies whatever has run out since, fills gaps with defaults and shows the result; after
 * that, taps and thrown items change the state and save it whole. A set goes from NotConstructed
 * through Constructing to Idle, becomes Playing when its turn comes, and passes through
 * JustCollected and Cooldown back to Idle. The dictionaries hold the working state, and the status
 * and progress strings are their saved form. Waiting times are checked in Setup only, so nothing
 * finishes while the player stays.
 */
using Status = Streetlore.PropComponent_OlmekKoalaSet.Status;

namespace Streetlore;

/// <summary>
/// Homes that are built with leaves over many visits. One that is finished has a memory to give; then all of them rest,
/// and another one is next. Time passes between visits: whatever ends meanwhile is seen on the next one.
/// </summary>
public sealed class PropComponent_OlmekKoalaMain : PropPartMonoComponent
{
    const string SAVE_VERSION = "sv", ALL_SET_PREVIOUS_STATUS = "asps", LAST_COLLECT_TIME = "lct", NEXT_COLLECT_SET = "ncs",
        SET_CONSTRUCT_PROGRESS = "scp", CONSTRUCT_START_PREFIX = "csp";
    const string _currentSaveVersion = "1";

    public List<PropComponent_OlmekKoalaSet> _sets = [];
    public int _progressIncrement;
    public string olmekKoalaProgressSceneEventKey = "Interacted";
    public string DialogImage_StartingCoolDown = "", DialogImage_CoolingDown = "";
    public List<mLocaleText> Dialogue_StartingCoolDown = [], Dialogue_CoolingDown = [];
    /// <summary>Words, or the key of a text.</summary>
    public string NotificationTitle = "", NotificationBody = "";

    readonly Dictionary<string, Status> _local_allSetStatus = [];
    readonly Dictionary<string, int> _local_setConstructProgress = [];
    readonly Dictionary<string, DateTime> _save_ConstructStartTimes = [];
    cPropPart _propPart = null!;
    bool _isActive, _isCoolingDown, _isJustCollected, _isPlayingTimeline;
    /// <summary>
    /// The minutes belong to the set that is resting, and the frames are counted down once per
    /// Setup of this component.
    /// </summary>
    int _cooldownMinute, _frameBeforeCheckConstruction = 5;
    string _currentFinishedSetId = "", _save_AllSetStatus = "", _save_NextCollectSetId = "", _save_setConstructProgress = "";
    DateTime _save_LastCollectTime;

    /// <summary>
    /// When the rest ends; it means something only while _isCoolingDown is set, as _cooldownMinute
    /// is 0 otherwise.
    /// </summary>
    DateTime Rested => _save_LastCollectTime.AddMinutes(_cooldownMinute);

    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        AssignCallbacksToAllSets();
        LoadInText();
        // The order matters: the texts are loaded before ResetVariables parses them, finished
        // waits are applied before ValidateAllSetStatus looks for a set to play, and the
        // presentation comes last, so that it shows the settled state.
        LoadLastCookies();
        ResetVariables();
        CheckCooldown();
        CheckConstrucingTimes();
        ValidateAllSetStatus();
        ReloadAllSetStatusPresents();
        (_isActive, _isPlayingTimeline) = (true, false);
    }

    void AssignCallbacksToAllSets() { foreach (var set in _sets) set.AssignCallbacks(OnTapSet, OnThrowItemOnSet); }
    void LoadInText()
    {
        foreach (var text in Dialogue_StartingCoolDown.Concat(Dialogue_CoolingDown)) text.SerializeLanguageIntoDictionary();
    }

    PropComponent_OlmekKoalaSet? Find(string id) => _sets.Find(set => set.SetId == id);

    // ---- what the stage remembers

    static string StartKey(string setId) => $"{CONSTRUCT_START_PREFIX}_{setId}";
    public static string StatusToStringID(Status status) => $"{(int)status}";

    void LoadLastCookies()
    {
        static string Text(string key) => PlayerStageRecord.ContainCache(key) ? PlayerStageRecord.GetCachedContent(key) : "";
        _save_LastCollectTime = PlayerStageRecord.GetCachedDate(LAST_COLLECT_TIME, DeviceClock.Now);
        _save_AllSetStatus = Text(ALL_SET_PREVIOUS_STATUS);
        _save_NextCollectSetId = Text(NEXT_COLLECT_SET);
        _save_setConstructProgress = Text(SET_CONSTRUCT_PROGRESS);
        _save_ConstructStartTimes.Clear();
        foreach (var id in _sets.Select(set => set.SetId))
            if (PlayerStageRecord.ContainCache(StartKey(id)))
                _save_ConstructStartTimes[id] = PlayerStageRecord.GetCachedDate(StartKey(id), DeviceClock.Now);
    }

    void ResetVariables()
    {
        (_isCoolingDown, _cooldownMinute) = (false, 0);
        ResetAllSetStatus();
        ResetSetConstructProgress();
    }

    /// <summary>Of "tent:3,hut:0", whatever still belongs to a set. Who has written no number means 0.</summary>
    IEnumerable<(PropComponent_OlmekKoalaSet Set, int Value)> Entries(string saved)
    {
        // Pieces that are not exactly an id and a number are skipped, as are ids no set has any
        // more. With sets tent and hut, "tent:3,hut:x,barn:2" gives tent 3 and hut 0.
        foreach (var entry in saved.Split(','))
            if (entry.Split(':') is [var id, var number] && Find(id) is { } set)
                yield return (set, int.TryParse(number, out var value) ? value : 0);
    }

    void ResetAllSetStatus()
    {
        _local_allSetStatus.Clear();
        foreach (var (set, value) in Entries(_save_AllSetStatus))
        {
            var status = _local_allSetStatus[set.SetId] = PropComponent_OlmekKoalaSet.StatusOf(value);
            // The rest is not saved as such: it is recognised by a set stored as Cooldown, which
            // also supplies the length.
            if (status == Status.Cooldown) (_isCoolingDown, _cooldownMinute) = (true, set.CooldownMinute);
        }
    }

    void ResetSetConstructProgress()
    {
        _local_setConstructProgress.Clear();
        foreach (var (set, value) in Entries(_save_setConstructProgress)) _local_setConstructProgress[set.SetId] = value;
    }

    void SaveAfterInteraction()
    {
        SaveNextCollectSet();
        SaveAllSetStatus();
        SaveLastCollectTime();
        SaveSetConstructProgress();
        SaveConstructStartTimes();
        PlayerStageRecord.CacheSaveString(SAVE_VERSION, _currentSaveVersion);
    }

    void SaveNextCollectSet() => PlayerStageRecord.CacheSaveString(NEXT_COLLECT_SET, _save_NextCollectSetId);
    void SaveLastCollectTime() => PlayerStageRecord.CacheSaveDate(LAST_COLLECT_TIME, _save_LastCollectTime);
    void SaveConstructStartTimes()
    {
        // Writes the starts that exist but deletes none, so whoever removes an entry must also
        // remove its key from the record.
        foreach (var (id, start) in _save_ConstructStartTimes) PlayerStageRecord.CacheSaveDate(StartKey(id), start);
    }

    /// <summary>Who has just given something will be resting on the next visit.</summary>
    void SaveAllSetStatus()
    {
        static Status Next(Status status) => status == Status.JustCollected ? Status.Cooldown : status;
        // Only the saved text says Cooldown; the working status stays JustCollected for this
        // visit, which decides what a further tap says. Ids must hold no comma or colon, or
        // Entries could not read them back.
        _save_AllSetStatus = string.Join(",", _local_allSetStatus.Select(entry => $"{entry.Key}:{StatusToStringID(Next(entry.Value))}"));
        PlayerStageRecord.CacheSaveString(ALL_SET_PREVIOUS_STATUS, _save_AllSetStatus);
    }

    void SaveSetConstructProgress()
    {
        _save_setConstructProgress = string.Join(",", _local_setConstructProgress.Select(entry => $"{entry.Key}:{entry.Value}"));
        PlayerStageRecord.CacheSaveString(SET_CONSTRUCT_PROGRESS, _save_setConstructProgress);
    }

    // ---- what has ended since the last visit

    void CheckCooldown()
    {
        // Collected at 12:00 with 60 minutes of rest, the sets are free on a visit after 13:00,
        // not at that very moment.
        if (!_isCoolingDown || Rested >= DeviceClock.Now) return;
        _isCoolingDown = false;
        foreach (var (id, status) in _local_allSetStatus.ToList()) if (status == Status.Cooldown) _local_allSetStatus[id] = Status.Idle;
        // Comes after the step to Idle, because the chosen set may be the very one that rested and
        // would otherwise be put back to Idle. If the saved id fits no set, ValidateAllSetStatus
        // picks the first.
        if (_local_allSetStatus.ContainsKey(_save_NextCollectSetId)) _local_allSetStatus[_save_NextCollectSetId] = Status.Playing;
    }

    /// <summary>One house a visit: each has its own little opening.</summary>
    void CheckConstrucingTimes()
    {
        _currentFinishedSetId = "";
        foreach (var (id, start) in _save_ConstructStartTimes)
        {
            if (_local_allSetStatus.GetValueOrDefault(id) != Status.Constructing || Find(id) is not { } set) continue;
            // Begun at 10:00 with 30 minutes, a set is finished on any visit from 10:30 on. Others
            // that are due keep their start time and are found on later visits.
            if (start.AddMinutes(set.ConstructingMinute) > DeviceClock.Now) continue;
            _local_allSetStatus[id] = Status.Idle;
            _currentFinishedSetId = id;
            break;
        }
        if (_currentFinishedSetId == "") return;
        // Done after the loop, which walks over this same dictionary.
        _save_ConstructStartTimes.Remove(_currentFinishedSetId);
        PlayerStageRecord.RemoveSavedCache(StartKey(_currentFinishedSetId));
        // Saved at once, so that the next visit finds the set Idle and doesn't show its opening
        // again, even if the player touches nothing now.
        SaveAfterInteraction();
    }

    void ValidateAllSetStatus()
    {
        // Statuses that were loaded stay; only sets without one, such as newly added sets, take
        // their default.
        foreach (var set in _sets) _local_allSetStatus.TryAdd(set.SetId, set.DefaultStatusIndex);
        // Makes sure there is something to collect or to wait for; without it, no tap could ever
        // start the cycle, as only a Playing set gives anything.
        if (_sets is [var first, ..] && !_local_allSetStatus.Values.Any(status => status is Status.Playing or Status.Cooldown))
            _local_allSetStatus[first.SetId] = Status.Playing;
    }

    void ReloadAllSetStatusPresents()
    {
        // During a rest, a main set is shown as Cooldown whatever its own status. This concerns
        // the display only; the dictionary keeps the real one.
        foreach (var (id, status) in _local_allSetStatus)
            if (Find(id) is { } set) set.LoadStatus((int)(_isCoolingDown && set.IsMainSet ? Status.Cooldown : status));
        foreach (var set in _sets) set.LoadProgress(_local_setConstructProgress.GetValueOrDefault(set.SetId));
    }

    /// <summary>A few frames late, so that the scene is there to see it.</summary>
    public override void OnUpdate(float deltaTime)
    {
        // Fires once, on the fifth update after Setup, and then stays at 0.
        if (_isActive && _frameBeforeCheckConstruction > 0 && --_frameBeforeCheckConstruction == 0) ShowFinishedConstructSet();
    }

    void ShowFinishedConstructSet()
    {
        if (Find(_currentFinishedSetId) is not { } set) return;
        set.Timeline_TriggerFinishConstruction?.SetActive(true);
        _currentFinishedSetId = "";
        flagSceneEvenet.Raise("ProgressOlmekKoalaSceneEvent", olmekKoalaProgressSceneEventKey);
    }

    // ---- what the player does

    public void OnStartTimeline() => _isPlayingTimeline = true;
    public void OnStopTimeline() => _isPlayingTimeline = false;

    /// <summary>
    /// Input counts only for a known set and while no timeline or dialogue runs; the status is
    /// handed out so that callers needn't look it up again.
    /// </summary>
    bool Listens(PropComponent_OlmekKoalaSet set, out Status status)
        => _local_allSetStatus.TryGetValue(set.SetId, out status) && !_isPlayingTimeline && _sets.Contains(set);

    public void OnTapSet(PropComponent_OlmekKoalaSet tapSet)
    {
        if (!Listens(tapSet, out var status)) return;
        // Speaks according to the status before this tap. A Playing set has no words here, so the
        // first tap collects in silence and a second one in the same visit tells of the rest.
        ShowDialogue(tapSet);
        if (status != Status.Playing) return;
        _isCoolingDown = _isJustCollected = true;
        _cooldownMinute = tapSet.CooldownMinute;
        _propPart.monoMessageToPart = tapSet.OnTapPropMessage;
        _local_allSetStatus[tapSet.SetId] = Status.JustCollected;
        SetCollectTime();
        SelectNextCollectSet();
        SaveAfterInteraction();
        tapSet.Timeline_GetMemory?.SetActive(true);
        LocalNotificationService.ScheduleCalendarNotification(NotificationTitle.Tr(), NotificationBody.Tr(), null,
            TimeService.Now.AddMinutes(_cooldownMinute));
    }

    void SetCollectTime() => _save_LastCollectTime = DeviceClock.Now;
    void SetConstructStartTime(PropComponent_OlmekKoalaSet set) => _save_ConstructStartTimes[set.SetId] = DeviceClock.Now;

    void SelectNextCollectSet()
    {
        // The set just tapped is JustCollected by now and counts as finished, so the choice has at
        // least one candidate and may fall on the same set again.
        var finished = _local_allSetStatus.Where(entry => entry.Value is not (Status.NotConstructed or Status.Constructing));
        _save_NextCollectSetId = Chance.Of(finished.Select(entry => entry.Key).ToList());
    }

    public void OnThrowItemOnSet(PropComponent_OlmekKoalaSet set, cPickingItem item)
    {
        if (!Listens(set, out var status) || status != Status.NotConstructed) return;
        var data = item.itemData;
        // The first reaction whose conditions fit is used, so the order of the list matters. An
        // item that fits none changes nothing.
        if (set.ThrowItemReactions.Find(one => ItemAttributesChecker.CheckReact(data.itemAttributes, one.Conditions)) is not { } reaction)
            return;
        // Decides only whether the item is used up; progress is made either way.
        if (reaction.ItemResult == PropAction.ResponseOnItem.TakeTheThrowItem)
        {
            if (!item.Released) Pool.ReleaseEntity(item.Entity);
            PlayerActionRecord.RecordShootItemLost(data.pickingItemName);
        }
        var progress = _local_setConstructProgress.GetValueOrDefault(set.SetId) + _progressIncrement;
        _local_setConstructProgress[set.SetId] = progress;
        _propPart.monoMessageToPart = reaction.OnThrowPropMessage;
        // With an increment of 2 and 5 required, the third throw reaches 6 and starts the
        // construction. From then on the status turns further items away.
        if (progress >= set.RequiredProgress)
        {
            _local_allSetStatus[set.SetId] = Status.Constructing;
            set.LoadStatus((int)Status.Constructing);
            set.Timeline_TriggerEnoughMaterial?.SetActive(true);
            SetConstructStartTime(set);
        }
        set.LoadProgress(progress);
        set.ShowProgressEffect();
        SaveAfterInteraction();
    }

    // ---- what is said

    void ShowDialogue(PropComponent_OlmekKoalaSet set)
    {
        switch (_local_allSetStatus[set.SetId])
        {
            case Status.Constructing: ShowDialogueConstructing(set); break;
            case Status.JustCollected: ShowDialogueStartingCoolDown(); break;
            case Status.Cooldown:
            // The condition belongs to Idle alone; Cooldown speaks in any case. An idle main set
            // stays silent on the visit in which something was collected.
            case Status.Idle when set.IsMainSet && _isCoolingDown && !_isJustCollected: ShowDialogueCoolingDown(); break;
            case Status.NotConstructed: ShowDialogueUnderConstruct(set); break;
        }
    }

    static void ShowDialogueConstructing(PropComponent_OlmekKoalaSet set) => set.Timeline_ConstructingDialog?.SetActive(true);
    static void ShowDialogueUnderConstruct(PropComponent_OlmekKoalaSet set) => set.Timeline_UnderConstructDialog?.SetActive(true);
    void ShowDialogueStartingCoolDown() => Tell(DialogImage_StartingCoolDown, Dialogue_StartingCoolDown);
    void ShowDialogueCoolingDown() => Tell(DialogImage_CoolingDown, Dialogue_CoolingDown);

    void Tell(string picture, List<mLocaleText> lines)
    {
        // Blocks taps and throws until the dialogue calls OnStopTimeline. The lines go into a new
        // list, so the time text isn't added to the stored ones.
        _isPlayingTimeline = true;
        NpcDialogUI.Instance.Show("", picture, [.. lines, GetFinishTimeText()], OnStopTimeline, true);
    }

    public mLocaleText GetFinishTimeText() => ComeBack.After(Rested, "", "後再回來吧");
}
