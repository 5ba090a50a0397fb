/*
 * Grows a plant from two seeds across several visits, with its state kept in PlayerStageRecord.
 * Setup restores that state, and its order matters: defaults first, then the saved seeds and look,
 * then the comfort items and the time passed since. A seed arrives as a prop message in
 * PlantValue, which closes feeding until the plant has grown; OnUpdate then reopens it or offers
 * the harvest. Touching a waiting comfort item raises the comfort through ReportComfortActive. A
 * tap on the grown plant after the second seed picks the result from the seeds and the comfort,
 * performs it and clears the record.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Two seeds, one after the other, make a plant. What it becomes depends on both, and on how comfortable it was made
/// meanwhile. It grows on between the visits.
/// </summary>
public sealed class PropComponent_LarnowPlant : PropPartMonoComponent
{
    /// <summary>
    /// Keys of the saved record. Changing one means that what earlier visits saved under it is no
    /// longer found.
    /// </summary>
    const string LastPlantTimeKey = "lt", PlantValueKey = "ooo", SecondPlantValueKey = "sss", HarvestedKey = "GG";
    const string LastComfortTimeKey = "lct", WaitComfortItemKey = "cc", ComfortValueKey = "cv";
    const int Harvested = 3;

    [Record]
    public struct PlantReactEffectPlantingValue
    {
        public string reactionKey;
        public int value;
    }

    [Record]
    public struct PlantValueResult
    {
        /// <summary>
        /// The value is the sum of both seeds, the comfortValue the least comfort that is needed.
        /// </summary>
        public int value, comfortValue;
        public string propResult;
    }

    [Record]
    public struct StatusCompletePresent
    {
        public int value;
        public SceneObject present;
    }

    [Record]
    public struct FinalCompletePresent
    {
        public string resultKey;
        public SceneObject present;
    }

    public Collider? tapReactCollider;
    /// <summary>The words that plant a seed, and what each seed counts.</summary>
    public List<PlantReactEffectPlantingValue> reactions = [];
    /// <summary>The first one that fits the sum of both seeds, and for which it is comfortable enough.</summary>
    public List<PlantValueResult> results = [];
    public string defaultResult = "", plantProgressSceneEventKey = "Plant";
    public int plantOnceMinute, comfortOnceMinute, maxComfortValue;
    /// <summary>What it is worth to see the flower open.</summary>
    public int blossomScore;
    public ObjectPerformEasingScaleControl presentCanPlant = null!, presentCanGet = null!;
    /// <summary>By the first seed; 0 is how it looks before that has grown.</summary>
    public List<StatusCompletePresent> presentOnFirstValue = [];
    public List<FinalCompletePresent> presentOnFinalValue = [];
    public float finalAnimationPrepareTime = 1, finalAnimationReleaseTime = 1, timeCount = 1;
    public PropComponent_SetThrowItemCreatePropMessage feedReact = null!;
    public List<ClickActiveIndexElement> comfortElements = [];
    public List<mLocaleText> teachPlantThings = [], teachPlantSecondTime = [], teachPlantSuccess = [];
    public List<mLocaleText> teachWaitAndCanTinyScene = [], teachHowToLeave = [];
    public List<mLocaleText> lnHappyPresent = [], reportPlantComfortIsLow = [], teachPlantComfortIsHigh = [], teachPlantComfortIsMax = [];
    public Sound? getFinalPlantSoundEffect, finalPlantSoundEffect;

    cPropPart _partComponent = null!;
    /// <summary>
    /// _planted is 0 for an empty pot, 1 or 2 for the seeds planted, and 3 once harvested.
    /// _comfortValue is the comfort earned so far, while _currentComfortAmount counts the items now
    /// waiting for a touch.
    /// </summary>
    int _planted, _firstValue, _secondValue, _comfortValue, _currentComfortAmount;
    bool _waitingFeed, _waitingGet;
    SceneObject? _currentFirstPlantPresent;
    DateTime _lastPlantTime, _lastComfortTime;

    DateTime Grown => _lastPlantTime.AddMinutes(plantOnceMinute);
    /// <summary>
    /// With a seed at 10:00 and 30 minutes to grow, this turns true just after 10:30. The check on
    /// _planted is needed because an empty pot has a plant time of DateTime.MinValue, which would
    /// count as long grown.
    /// </summary>
    bool CheckPlantTime() => _planted > 0 && Grown < DeviceClock.Now;

    public override void Setup(cPropPart partComponent)
    {
        _partComponent = partComponent;
        Init();
        LoadLastCookies();
        ChangePresentOnLastGamePlant();
        PrepareComfortReaction();
        LoadLastComfortItemBaseOnCookie();
        CountTimeAndActiveComfort();
        PrepareReactionForPlanting();
        PrepareReactionForClicking();
    }

    void Init()
    {
        _planted = 0;
        OpenFeed();
        _waitingGet = false;
        presentCanGet.BackImmediate();
        TurnOffFirstPresent();
        TurnOffFinalPresent();
        LoadInText();
    }

    void LoadInText()
    {
        // Holds every list of lines that this class can say; a new one has to be added here to be
        // prepared like the others.
        List<mLocaleText> all =
        [
            .. teachPlantThings, .. teachPlantSecondTime, .. teachPlantSuccess, .. teachWaitAndCanTinyScene, .. teachHowToLeave,
            .. lnHappyPresent, .. reportPlantComfortIsLow, .. teachPlantComfortIsHigh, .. teachPlantComfortIsMax,
        ];
        foreach (var text in all) text.SerializeLanguageIntoDictionary();
    }

    void LoadLastCookies()
    {
        _lastPlantTime = PlayerStageRecord.GetCachedDate(LastPlantTimeKey, DateTime.MinValue);
        // The second seed is looked up after the first, so with both saved _planted ends at 2.
        if (PlayerStageRecord.ContainCache(PlantValueKey)) (_firstValue, _planted) = (PlayerStageRecord.GetCachedValue(PlantValueKey), 1);
        if (PlayerStageRecord.ContainCache(SecondPlantValueKey))
            (_secondValue, _planted) = (PlayerStageRecord.GetCachedValue(SecondPlantValueKey), 2);
    }

    void ChangePresentOnLastGamePlant()
    {
        var isGrown = CheckPlantTime();
        var isYoung = _planted == 1 && !isGrown;
        // Init has opened feeding without knowing the state. It stays open for an empty pot or a
        // grown first seed, and is closed while the first seed grows and after the second.
        if (isYoung || _planted == 2) CloseFeed();
        else presentCanPlant.Perform();
        // A first seed still growing shows look 0. After the second seed the look of the first one
        // stays, grown or not.
        UpdatePlantPresent(isYoung ? 0 : _firstValue);
        if (_planted == 2 && isGrown) OfferHarvest();
    }

    // ---- seeds

    void OpenFeed()
    {
        presentCanPlant.Perform();
        _waitingFeed = true;
        feedReact.SetActivated(true);
    }

    void CloseFeed()
    {
        presentCanPlant.Back();
        _waitingFeed = false;
        feedReact.SetActivated(false);
    }

    void PrepareReactionForPlanting()
    {
        // Each handler keeps the seed of its own pass, and with it the value to plant.
        foreach (var seed in reactions) _partComponent.Prop.Answer(owner, seed.reactionKey, () => PlantValue(seed.value));
    }

    public void PlantValue(int value)
    {
        if (!_waitingFeed) return;
        // 0 stands for no first seed yet, so the values in reactions must not be 0; such a first
        // seed would be overwritten by the next one.
        var isFirst = _firstValue == 0;
        if (isFirst) _firstValue = value;
        else _secondValue = value;
        OnPlant();
        PlayerStageRecord.CacheSaveValue(isFirst ? PlantValueKey : SecondPlantValueKey, value);
    }

    void OnPlant()
    {
        _planted++;
        CloseFeed();
        // Must be set before TeachWaitForGrowth, which works out the time to come back from it.
        _lastPlantTime = DeviceClock.Now;
        PlayerStageRecord.CacheSaveDate(LastPlantTimeKey, _lastPlantTime);
        ReportToSceneProgressPlant();
        TeachWaitForGrowth();
    }

    void ReportToSceneProgressPlant() => flagSceneEvenet.Raise("ProgressPlantSceneEvent", plantProgressSceneEventKey);

    // ---- growing

    public override void OnUpdate(float deltaTime)
    {
        // Counts down so that the clock is compared about once a second and not in every update.
        timeCount -= deltaTime;
        if (timeCount > 0) return;
        timeCount = 1;
        if (!CheckPlantTime()) return;
        // The two waiting flags let each change happen once, not again every second. A harvested
        // plant, at 3, fits neither case.
        if (_planted == 1 && !_waitingFeed)
        {
            UpdatePlantPresent(_firstValue);
            OpenFeed();
        }
        else if (_planted == 2 && !_waitingGet) OfferHarvest();
    }

    void OfferHarvest()
    {
        _waitingGet = true;
        presentCanGet.Perform();
    }

    void TurnOffFirstPresent() { foreach (var look in presentOnFirstValue) look.present.SetActive(false); }
    void TurnOffFinalPresent() { foreach (var look in presentOnFinalValue) look.present.SetActive(false); }

    void UpdatePlantPresent(int presentValue)
    {
        // All looks go off first, so none remains from the stage before. If several entries have
        // the value they all go on, and the last one becomes the look that the harvest animates.
        TurnOffFirstPresent();
        foreach (var look in presentOnFirstValue)
        {
            if (look.value != presentValue) continue;
            look.present.SetActive(true);
            _currentFirstPlantPresent = look.present;
            Log.Note($"{look.value} : {presentValue}");
        }
    }

    // ---- the finger

    void PrepareReactionForClicking() { if (tapReactCollider is { } area) area.owner.GetOrAdd<TapReactor>().React += OnTap; }

    public void OnTap(Vector3 tapAt)
    {
        // Harvested has to be asked before the time, because CheckPlantTime is also true for a
        // harvested plant, which would then be harvested again.
        if (_planted == 0) TeachPlantSomethingFirst();
        else if (_planted == Harvested) return;
        else if (!CheckPlantTime()) TeachWaitForGrowth();
        else if (_planted == 1) TeachPlantSecondTime();
        else GetFinalPlant();
    }

    void GetFinalPlant()
    {
        presentCanGet.Back();
        // Set before the performance begins, so that further taps during it do nothing.
        _planted = Harvested;
        // The first fitting row wins, so rows with a higher comfort must come before lower ones of
        // the same sum. Seeds 1 and 2 with a comfort of 4 skip a row of 3 that needs 5 and take
        // the next one that needs 2. FindIndex gives -1 if none fits, and defaultResult is used.
        var fitting = results.FindIndex(row => row.value == _firstValue + _secondValue && row.comfortValue <= _comfortValue);
        StartRoutine(PresentResultPlant(fitting >= 0 ? results[fitting].propResult : defaultResult));
    }

    IEnumerator PresentResultPlant(string key)
    {
        SoundManager.Play2DSound(getFinalPlantSoundEffect);
        // Only a look with an Animator gets the second for its ending; without one the change
        // comes at once.
        if (_currentFirstPlantPresent?.FirstWithin<Animator>() is { } actor)
        {
            actor.SetTrigger("End");
            yield return Wait.Seconds(1);
        }
        _currentFirstPlantPresent?.SetActive(false);
        foreach (var look in presentOnFinalValue) if (look.resultKey == key) look.present.SetActive(true);
        yield return Wait.Seconds(finalAnimationPrepareTime);
        SoundManager.Play2DSound(finalPlantSoundEffect);
        yield return Wait.Seconds(finalAnimationReleaseTime);
        Tell(teachPlantSuccess);
        _partComponent.Prop.Trigger(key);
        cAdventureScene.Gain(blossomScore);
        tapReactCollider?.owner.SetActive(false);
        ReportToSceneProgressPlant();
        // Comes last, so if the player leaves during the performance the seeds are still saved and
        // the harvest is offered again.
        ClearCacheAfterGetPlant();
    }

    /// <summary>The next visit begins with an empty pot.</summary>
    void ClearCacheAfterGetPlant()
    {
        var ofComfort = Enumerable.Range(0, comfortElements.Count).Select(ComfortKey);
        // Without the comfort time, the next Setup takes the visit for a first one and starts the
        // comfort anew.
        foreach (var key in ofComfort.Append(ComfortValueKey).Append(LastComfortTimeKey)) PlayerStageRecord.RemoveSavedCache(key);
        foreach (var key in (string[])[PlantValueKey, SecondPlantValueKey, LastPlantTimeKey]) PlayerStageRecord.RemoveSavedCache(key);
        PlayerStageRecord.CacheSaveBoolean(HarvestedKey, true);
    }

    // ---- comfort

    static string ComfortKey(int index) => $"{WaitComfortItemKey}{index}";

    void PrepareComfortReaction()
    {
        // The position in the list is also the key in the record, cc0, cc1 and so on, so
        // reordering the items mixes up their saved states. All start as content here; the loading
        // afterwards sets back those that were waiting.
        foreach (var (i, item) in comfortElements.Index())
        {
            item.Setup(ReportComfortActive, i);
            item.Active();
        }
    }

    void LoadLastComfortItemBaseOnCookie()
    {
        if (PlayerStageRecord.ContainCache(LastComfortTimeKey))
            _lastComfortTime = PlayerStageRecord.GetCachedDate(LastComfortTimeKey, DateTime.MinValue);
        else
        {
            SaveComfortClock();
            // On a first visit one item waits right away. It is not counted here, because its flag
            // is saved and the loop below finds it.
            MakeOneComfortItemInActive();
        }
        _comfortValue = PlayerStageRecord.ContainCache(ComfortValueKey) ? PlayerStageRecord.GetCachedValue(ComfortValueKey) : 0;
        _currentComfortAmount = 0;
        foreach (var (i, item) in comfortElements.Index())
        {
            if (!PlayerStageRecord.GetCachedBBoolean(ComfortKey(i))) continue;
            item.MakeInActive();
            _currentComfortAmount++;
        }
    }

    void SaveComfortClock()
    {
        _lastComfortTime = DeviceClock.Now;
        PlayerStageRecord.CacheSaveDate(LastComfortTimeKey, _lastComfortTime);
    }

    void CountTimeAndActiveComfort()
    {
        // Makes one item wait for each full interval since the last clock. With 10 minutes per
        // item and 35 passed, three begin to wait, if that many are content. The amount grows with
        // each turn, so the loop ends at the latest when all are waiting.
        while (_currentComfortAmount < comfortElements.Count && _lastComfortTime.AddMinutes(comfortOnceMinute) < DeviceClock.Now)
        {
            _lastComfortTime = _lastComfortTime.AddMinutes(comfortOnceMinute);
            MakeOneComfortItemInActive();
            _currentComfortAmount++;
        }
        // The clock starts again from now, so the 5 minutes left over in that example are not
        // carried on.
        SaveComfortClock();
    }

    void MakeOneComfortItemInActive()
    {
        // Only content items can be chosen, so one that already waits is not picked twice. If
        // there are none, nothing is saved.
        var used = Enumerable.Range(0, comfortElements.Count).Where(i => comfortElements[i].isActived).ToList();
        if (used.Count == 0) return;
        var chosen = Chance.Of(used);
        comfortElements[chosen].MakeInActive();
        PlayerStageRecord.CacheSaveBoolean(ComfortKey(chosen), true);
    }

    public void ReportComfortActive(Vector3 clickPos, int index)
    {
        // ClickAction calls this only for an item that was waiting, which keeps the amount from
        // falling below 0.
        _currentComfortAmount--;
        PlayerStageRecord.CacheSaveBoolean(ComfortKey(index), false);
        if (_planted == 0) TeachPlantSomethingFirst();
        // Comfort counts only while there is a plant: an empty pot gets the advice to plant, and a
        // harvested one gets nothing.
        if (_planted is not (1 or 2)) return;
        _comfortValue = Math.Min(_comfortValue + 1, maxComfortValue);
        Tell([.. lnHappyPresent, .. ReportComfortStatus()]);
        PlayerStageRecord.CacheSaveValue(ComfortValueKey, _comfortValue);
        ReportToSceneProgressPlant();
    }

    List<mLocaleText> ReportComfortStatus()
        => _comfortValue >= maxComfortValue ? teachPlantComfortIsMax
            : _comfortValue > maxComfortValue / 2 ? teachPlantComfortIsHigh
            : reportPlantComfortIsLow;

    // ---- what is said

    static void Tell(List<mLocaleText> lines) => NpcDialogUI.Instance.Show("", lines, null, true);

    void TeachPlantSomethingFirst() => Tell(teachPlantThings);
    void TeachPlantSecondTime() => Tell(teachPlantSecondTime);
    void TeachWaitForGrowth() => Tell([.. teachWaitAndCanTinyScene, ReportComebackTime(), .. teachHowToLeave]);
    mLocaleText ReportComebackTime() => ComeBack.After(Grown, "請於 ", "後回來");
}

/// <summary>Something that waits to be touched, and has then had enough for a while.</summary>
public sealed class ClickActiveIndexElement : Behaviour
{
    public Collider collider = null!;
    public SceneObject? activePresent, waitActivePresent;
    public Sound? activeSoundEffect;

    Action<Vector3, int>? _clickAction;
    TapReactor? _tapReactor;
    /// <summary>
    /// True when the item is content, false while it waits for a touch.
    /// </summary>
    bool _active;
    int _index;

    public bool isActived => _active;

    public void Setup(Action<Vector3, int> clickAction, int index)
    {
        _clickAction = clickAction;
        _index = index;
        _tapReactor = collider.owner.GetOrAdd<TapReactor>();
        // Adds a handler each time, so Setup should run once per item; a second one would leave
        // two handlers on the same collider.
        _tapReactor.React += ClickAction;
    }

    public void Active() => Show(true);
    public void MakeActived() => Active();
    public void MakeInActive() => Show(false);

    void Show(bool active)
    {
        _active = active;
        waitActivePresent?.SetActive(!active);
        activePresent?.SetActive(active);
    }

    public void ClickAction(Vector3 position)
    {
        // Only a waiting item reacts. The touch makes it content, so more taps do nothing until
        // MakeInActive.
        if (_active) return;
        // Runs before Active, so during the callback isActived is still false.
        _clickAction?.Invoke(position, _index);
        Active();
        SoundManager.Play2DSound(activeSoundEffect);
    }
}
