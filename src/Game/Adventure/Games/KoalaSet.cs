/*
 * Keeps the state of one home, its status and its progress, and shows both through scene objects.
 * Setup hooks the tap and throw colliders to OnTap and OnThrow, which pass the event to the
 * callbacks from AssignCallbacks while the home is active; the home itself decides nothing about
 * what a tap or throw leads to. Its look changes through LoadStatus, ChangeToStatus, LoadProgress
 * and ShowProgressEffect. Set the status before calling LoadProgress, because the progress display
 * depends on both and is refreshed only there. The dialog class at the end reads the same progress
 * to add its closing line.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>One home: how it looks in each status, and what can be done with it.</summary>
public sealed class PropComponent_OlmekKoalaSet : PropPartMonoComponent
{
    /// <summary>
    /// The order matters, since StatusOf turns a number into one of these: inserting or moving a
    /// name changes what an index means. NotInit must stay last, because it is also the upper limit
    /// there.
    /// </summary>
    public enum Status { NotConstructed, Idle, Cooldown, Playing, JustCollected, Constructing, NotInit }

    [Record]
    public struct PresentOnOff
    {
        public SceneObject TheObject;
        public bool OnOff;
    }

    [Record]
    public sealed class StatusPresent
    {
        public Status TheStatus;
        public List<PresentOnOff> Presents = [];
    }

    [Record]
    public sealed class ThrowItemReaction
    {
        public List<PropAction.PropActionAttribute> Conditions = [];
        public PropAction.ResponseOnItem ItemResult;
        public string OnThrowPropMessage = "";
    }

    const string LeafItem = "Item_Velkor_Olmek_KoalaLeaf";

    public string _setId = "", _onTapPropMessage = "";
    public bool _isMainSet;
    public Status _defaultStatus;
    public List<StatusPresent> _statusPresents = [];
    public int _cooldownMinute, _constructingMinute, _requiredProgress;
    public List<ThrowItemReaction> ThrowItemReactions = [];
    public SceneObject? Timeline_GetMemory, Timeline_UnderConstructDialog, Timeline_ConstructingDialog;
    public SceneObject? Timeline_TriggerEnoughMaterial, Timeline_TriggerFinishConstruction;
    /// <summary>What a throw sets off: while leaves are missing, and with the last one.</summary>
    public List<SceneObject> InProgress = [], EndProgress = [];
    public SceneObject? _statusUI, _punchTarget;
    public Image? _progressBar;
    public CustomRawImage? _suggestitemImage;
    public float _punchValue, _punchDuration;
    public Collider? _tapReactCollider, _throwReactCollider;

    cPropPart _propPart = null!;
    bool _isActive;
    /// <summary>
    /// Set only by LoadProgress; this class never counts a throw by itself.
    /// </summary>
    int _currentProgress;
    Action<PropComponent_OlmekKoalaSet>? _OnTapCallback;
    Action<PropComponent_OlmekKoalaSet, cPickingItem>? _OnThrowCallback;

    public Status _currentStatus { get; private set; } = Status.NotInit;
    public string SetId => _setId;
    public string OnTapPropMessage => _onTapPropMessage;
    public bool IsMainSet => _isMainSet;
    public Status DefaultStatusIndex => _defaultStatus;
    public int CooldownMinute => _cooldownMinute;
    public int ConstructingMinute => _constructingMinute;
    public int RequiredProgress => _requiredProgress;

    /// <summary>
    /// 0 to 5 become the status of that number. Anything else, such as -1 or 6, becomes
    /// NotConstructed, so NotInit cannot be reached by index.
    /// </summary>
    public static Status StatusOf(int index) => index is >= 0 and < (int)Status.NotInit ? (Status)index : Status.NotConstructed;

    public override void Setup(cPropPart partComponent)
    {
        (_propPart, _isActive) = (partComponent, true);
        // Handlers are added, not replaced, so a second Setup would make one tap count twice.
        if (_tapReactCollider is { } taps) taps.owner.GetOrAdd<TapReactor>().React += OnTap;
        if (_throwReactCollider is { } throws) throws.owner.GetOrAdd<ThrowReactor>().React += OnThrow;
        // Without an image to fill or a blueprint for the leaf, Setup ends here. Steps that do not
        // concern the picture belong above this line.
        if (_suggestitemImage is null || DataCollection.GetItemBlueprint(LeafItem) is not { } leaf) return;
        ObjectImageRenderer.SetTexture(leaf.properties.camInfo, leaf.addresses.itemAssetAddress, _suggestitemImage);
        _suggestitemImage.owner.SetActive(true);
    }

    public override void OnUpdate(float deltaTime) { }

    public void AssignCallbacks(Action<PropComponent_OlmekKoalaSet> onTapCallback,
        Action<PropComponent_OlmekKoalaSet, cPickingItem> onThrowCallback)
    {
        // Callbacks add up: assigning the same one twice runs it twice for each tap.
        _OnTapCallback += onTapCallback;
        _OnThrowCallback += onThrowCallback;
    }

    public void SetActive(bool isActive) => _isActive = isActive;
    public void OnTap(Vector3 tapPos) { if (_isActive) _OnTapCallback?.Invoke(this); }
    public void OnThrow(cPickingItem item, Vector3 hitPoint, Vector3 hitNormal) { if (_isActive) _OnThrowCallback?.Invoke(this, item); }

    // ---- how it looks

    public void LoadStatus(int statusIndex) => ChangeToStatus(StatusOf(statusIndex));
    public void ChangeToStatus(int statusIndex) => LoadStatus(statusIndex);

    public void ChangeToStatus(Status toStatus)
    {
        // The status starts as NotInit, so a first change to NotConstructed still gets past this
        // check and is shown.
        if (toStatus == _currentStatus) return;
        _currentStatus = toStatus;
        UpdatePresent();
    }

    void UpdatePresent()
    {
        // The first entry for the status counts. Objects it does not name keep their state, so an
        // entry must also list what has to go off; with no entry at all the former look stays.
        var look = _statusPresents.Find(present => present.TheStatus == _currentStatus);
        foreach (var one in look?.Presents ?? []) one.TheObject.SetActive(one.OnOff);
    }

    public void LoadProgress(int progress)
    {
        _currentProgress = progress;
        UpdateProgressUI();
    }

    void UpdateProgressUI()
    {
        if (_statusUI is null || _progressBar is null) return;
        // With 5 required, a progress of 4 shows the display and 5 hides it.
        _statusUI.SetActive(_currentProgress < RequiredProgress && _currentStatus == Status.NotConstructed);
        // The cast makes 3 of 4 give 0.75, where whole numbers would give 0. If nothing is
        // required the bar is full, and the division by zero is avoided.
        _progressBar.fill = RequiredProgress > 0 ? _currentProgress / (float)RequiredProgress : 1;
    }

    public void ShowProgressEffect()
    {
        // Uses the progress last loaded, so load the new one first. With 5 required, 4 punches the
        // target and switches on InProgress, while 5 switches on EndProgress without a punch.
        var isEnough = _currentProgress >= RequiredProgress;
        if (!isEnough) _punchTarget?.PunchScale(new(_punchValue), _punchDuration, 1, 0);
        foreach (var effect in isEnough ? EndProgress : InProgress) effect.SetActive(true);
    }

    public mLocaleText GetNeededLeavesText()
    {
        var missing = RequiredProgress - _currentProgress;
        return mLocaleText.From($"我還需要{missing}棵尤加利葉呀！", $"Eucalyptus leaves still missing: {missing}.");
    }
}

/// <summary>Somebody of a home talks, and may end with how many leaves are missing.</summary>
public sealed class OnOffNPCDialogForOlmekKoala : OnOffNPCDialog
{
    public bool IsNeededToShowNeededLeaves;
    public PropComponent_OlmekKoalaSet? KoalaSet;

    /// <summary>
    /// A new list is built at each read, so the number of leaves is current and Dialogues itself
    /// stays unchanged.
    /// </summary>
    protected override List<mLocaleText> Lines
        => IsNeededToShowNeededLeaves && KoalaSet is { } set ? [.. Dialogues, set.GetNeededLeavesText()] : Dialogues;
}
