/*
 * Runs a prop as a state machine that is described by data. Setup indexes the statuses by key and
 * hooks up taps, throws, shots and broadcasts; these, like the time and message checks in
 * OnUpdate, lead to ChangeToStatus, which leaves the old status and enters the new one. Entering
 * sets off the effects of a status: animation, broadcast, points, clock, dialogue and words to the
 * components. While a dialogue is open the status is not ready, and only a forced change gets
 * through. Setup must come before StartAdventure, because unknown keys are ignored. A status
 * display, two hit adapters and a path follower complete it.
 */
using System.Numerics;
using When = Streetlore.SimplePropStatusChange.ChangeRequirement;

namespace Streetlore;

/// <summary>
/// A thing of a playground. What it does stands in its template: statuses with what happens on entering them, and the rules
/// that lead from one to the next.
/// </summary>
public sealed class SimpleProp : Behaviour
{
    public SimplePropStatusUI? StatusUI;
    public Animator? Anim;
    public List<SimplePropComponent> SimplePropComponents = [];
    /// <summary>
    /// Keys into Status. One that matches no status makes the start or the ending do nothing.
    /// </summary>
    public string DefaultStatus = "", AdventureEndStatus = "", AdventureFailStatus = "";
    public List<SimplePropStatus> Status = [];

    readonly Dictionary<string, SimplePropStatus> _statusDict = [];
    /// <summary>
    /// Messages wait here for the next OnUpdate and are dropped at a change of status.
    /// </summary>
    readonly List<string> _receivedPropMessages = [];
    float _timeSinceNewStatus;

    public string? CurrentStatusKey { get; private set; }
    /// <summary>
    /// The key is set only after it was found in the table, and Setup resets both together, so this
    /// lookup cannot miss.
    /// </summary>
    SimplePropStatus? Current => CurrentStatusKey is null ? null : _statusDict[CurrentStatusKey];

    public void Setup()
    {
        CurrentStatusKey = null;
        _receivedPropMessages.Clear();
        _statusDict.Clear();
        foreach (var status in Status)
        {
            // The first status with a key wins. A later one is noted and skipped, so it is neither
            // set up nor hooked to broadcasts.
            if (!_statusDict.TryAdd(status.StatusKey, status))
            {
                Log.Note($"{owner.name} - {status.StatusKey} is duplicated.");
                continue;
            }
            status.Setup(this);
            // The reactor gets the key of the status it belongs to and hands it back, so that
            // OnBroadcastReaction can tell whether that status is the current one.
            foreach (var change in status.Changes)
                if (change.Requirement == When.BroadcastMessage)
                    change.ReactToBroadcastReactor?.AssignReaction(status.StatusKey, OnBroadcastReaction);
        }
        // Handlers are added, not replaced, so a second Setup of the same prop would make one tap
        // or hit act twice.
        foreach (var tap in Within<TapReactor>(owner)) tap.React += OnTapReaction;
        foreach (var thrown in Within<SimpleThrowReactor>(owner)) thrown.Setup(OnAttributesReaction);
        foreach (var shot in Within<SimpleShootReactor>(owner)) shot.Setup(OnAttributesReaction);
        StatusUI?.Setup();
        foreach (var component in SimplePropComponents) component.Setup(this);
    }

    /// <summary>
    /// Goes down through the children and leaves out an inactive child with all that is below it;
    /// the thing it starts from is taken whether active or not.
    /// </summary>
    static IEnumerable<T> Within<T>(SceneObject thing) where T : Behaviour
        => thing.behaviours.OfType<T>().Concat(thing.children.Where(child => child.active).SelectMany(Within<T>));

    public void StartAdventure() => ChangeToStatus(DefaultStatus, true);
    public void EndAdventure() => ChangeToStatus(AdventureEndStatus, true);
    public void FailAdventure() => ChangeToStatus(AdventureFailStatus, true);
    public void OnReceivePropMessage(string msg) => _receivedPropMessages.Add(msg);

    public void ChangeToStatus(string statusKey, bool forceChange)
    {
        // Refuses an unknown key, the status it is already in, and an unforced change while the
        // current status is not ready. Before the first status nothing is ready, so the first
        // change has to be forced, as StartAdventure does.
        if (!_statusDict.TryGetValue(statusKey, out var next) || statusKey == CurrentStatusKey || !forceChange && Current?.IsReady != true)
            return;
        Current?.Exit();
        // Set before Enter, since a broadcast sent there may come back to this prop and is
        // compared with the current key.
        CurrentStatusKey = statusKey;
        next.Enter();
        StatusUI?.ChangeStatus(next);
        _timeSinceNewStatus = 0;
        // What was heard in the old status must not lead on from the new one.
        _receivedPropMessages.Clear();
    }

    public void OnUpdate(float deltaTime)
    {
        // While a status is not ready, its time, the display and the components all stand still.
        if (Current is not { IsReady: true } status) return;
        _timeSinceNewStatus += deltaTime;
        OnUpdate_CheckTime(status);
        // Read afresh, as the time check may just have changed the status. In that case the
        // messages are already cleared and this call does nothing.
        OnUpdate_CheckReceivedPropMessages(Current!);
        StatusUI?.OnUpdate(deltaTime);
        foreach (var component in SimplePropComponents) component.OnUpdate(deltaTime);
    }

    void OnUpdate_CheckTime(SimplePropStatus status)
    {
        bool IsDue(SimplePropStatusChange change)
            => change.Requirement == When.Time && _timeSinceNewStatus >= change.RequireTime + change.CurrentRandomTime;
        // If several changes are due, the first in the list wins.
        if (status.Changes.Find(IsDue) is { } due) ChangeToStatus(due.ToStatus, false);
    }

    void OnUpdate_CheckReceivedPropMessages(SimplePropStatus status)
    {
        if (!status.IsReady || _receivedPropMessages.Count == 0) return;
        bool IsHeard(SimplePropStatusChange change)
            => change.Requirement == When.PropMessage && _receivedPropMessages.Contains(change.ReactToPropMessage);
        if (status.Changes.Find(IsHeard) is { } heard) ChangeToStatus(heard.ToStatus, false);
        // Messages that no change here waits for are dropped as well, not kept for a later status.
        _receivedPropMessages.Clear();
    }

    /// <summary>Tries each of them, also when an earlier one has already led on.</summary>
    void Try(When requirement)
    {
        // The loop keeps to the changes of the status it began with. With two click changes, to A
        // and then to B, one tap ends in B if A is ready at once, and stays in A if A opens a
        // dialogue.
        if (Current is { } status)
            foreach (var change in status.Changes) if (change.Requirement == requirement) ChangeToStatus(change.ToStatus, false);
    }

    public void OnTapReaction(Vector3 hitPos) => Try(When.ClickOnIt);
    /// <summary>
    /// The reactors of all statuses stay hooked up from Setup on, so those of other statuses are
    /// filtered out here.
    /// </summary>
    public void OnBroadcastReaction(string reactorStatusKey) { if (reactorStatusKey == CurrentStatusKey) Try(When.BroadcastMessage); }

    public void OnAttributesReaction(SimpleAttributeReaction hit)
    {
        if (Current is not { } status) return;
        bool Fits(SimplePropStatusChange change) => change.Requirement == When.ReactToAttributes
            && ItemAttributesChecker.CheckReact(hit.ItemAttributes, change.ReactToAttributes);
        if (status.Changes.Find(Fits) is not { } change)
        {
            // A hit whose attributes fit no change counts as a tap on the object it struck, if
            // that has a TapReactor.
            hit.reactOnObject.Get<TapReactor>()?.React?.Invoke(hit.hitPos);
            return;
        }
        // A shot brings no item, so only something thrown can be taken. Released guards against
        // giving back an item that is already gone.
        if (hit.Item is { Released: false } item && change.TakeTheItem)
        {
            Pool.ReleaseEntity(item.Entity);
            PlayerActionRecord.RecordShootItemLost(hit.ItemName);
        }
        ChangeToStatus(change.ToStatus, false);
    }
}

[Record]
public sealed class SimplePropStatus
{
    public enum DisplayUIType { None, SuggestItem, Time, TalkBubble }

    [Record]
    public sealed class IdeaPoint
    {
        /// <summary>
        /// If null, the points appear at the prop itself.
        /// </summary>
        public SceneObject? SpawnPoint;
        public int Value = 1;
    }

    public string StatusKey = "";
    public List<SimplePropStatusChange> Changes = [];
    /// <summary>From here on the playground's time runs.</summary>
    public bool IsUnpauseTime;
    public string AnimationTriggerKey = "", BroadcastMessageEnter = "";
    public bool IsSpawnIdeaPoint, IsShowDialogue;
    public IdeaPoint IdeaPointInfo = new();
    public List<mLocaleText> DialogueText = [];
    public List<string> SendToComponentMsgs = [];
    public DisplayUIType DisplayType;
    public string DisplayItemName = "";
    /// <summary>
    /// Only feeds the timer bar. When the status really changes is decided by the RequireTime of
    /// its changes, so the two have to be kept in step by hand.
    /// </summary>
    public float TimeValue;

    SimpleProp _simpleProp = null!;
    /// <summary>False while somebody talks: its time stands still then, and it cannot change.</summary>
    public bool IsReady { get; private set; }

    public void Setup(SimpleProp simpleProp) => (_simpleProp, IsReady) = (simpleProp, false);
    public void Exit() => IsReady = false;
    public void OnEndDialogue() => IsReady = true;

    public void Enter()
    {
        if (AnimationTriggerKey != "") TriggerAnimation();
        if (BroadcastMessageEnter != "") SendBroadcastMessage();
        if (IsSpawnIdeaPoint) SpawnIdeaPoint();
        CalculateRandomTimes();
        if (IsUnpauseTime) UnpauseTime();
        if (IsShowDialogue) ShowDialogue();
        SendMsgsToComponents();
        // Comes last, so that the status counts as ready only when its effects have been set off.
        // With a dialogue it stays false until OnEndDialogue.
        IsReady = !IsShowDialogue;
    }

    void TriggerAnimation() => _simpleProp.Anim?.SetTrigger(AnimationTriggerKey);
    void SendBroadcastMessage() => flagBroadCastMessage.Send("BroadcastMessageFromPropPart", BroadcastMessageEnter);

    void SpawnIdeaPoint()
        => SimpleAdventureSystem.GetPoint((IdeaPointInfo.SpawnPoint ?? _simpleProp.owner).worldPosition, IdeaPointInfo.Value);

    void CalculateRandomTimes()
    {
        // Drawn anew at each entry. RequireTime 3 and AdditionRandomTime 2 with a draw of 0.5 give
        // 1 extra second, so the change is due after 4.
        foreach (var change in Changes) change.CurrentRandomTime = Chance.Range(0f, 1) * change.AdditionRandomTime;
    }

    static void UnpauseTime() => SimpleAdventureSystem.UnpauseTime();

    void ShowDialogue()
    {
        foreach (var text in DialogueText) text.SerializeLanguageIntoDictionary();
        // The end of the talk calls OnEndDialogue, and from then on the time of the status runs
        // and changes are possible.
        NpcDialogUI.Instance.Show("", "", DialogueText, OnEndDialogue, true);
    }

    void SendMsgsToComponents()
    {
        // Each word goes to every component in list order, and the component decides whether it is
        // meant.
        foreach (var word in SendToComponentMsgs) foreach (var component in _simpleProp.SimplePropComponents) component.OnRecevieMsg(word);
    }
}

[Record]
public sealed class SimplePropStatusChange
{
    public enum ChangeRequirement { Time, ReactToAttributes, ClickOnIt, BroadcastMessage, PropMessage }

    public string ToStatus = "";
    public ChangeRequirement Requirement;
    public float RequireTime, AdditionRandomTime;
    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    /// <summary>
    /// Applies to thrown items that fit this change; if false, the item is left as it is.
    /// </summary>
    public bool TakeTheItem = true;
    public BroadCastMessageReaction_SimpleAdventure? ReactToBroadcastReactor;
    public string ReactToPropMessage = "";
    internal float CurrentRandomTime;
}

/// <summary>What reached a simple prop, thrown or shot.</summary>
/// <param name="Item">None for a shot.</param>
public sealed record SimpleAttributeReaction(string ItemName, Dictionary<string, int> ItemAttributes, cPickingItem? Item,
    SceneObject reactOnObject, Vector3 hitPos);

public sealed class SimpleShootReactor : ShootReactor
{
    Action<SimpleAttributeReaction>? _simpleReact;

    public void Setup(Action<SimpleAttributeReaction> simpleReaction)
    {
        // Two links form the chain: the base reactor calls ShootReact, which passes the hit on in
        // the form that SimpleProp understands for shots and throws alike.
        React += ShootReact;
        _simpleReact += simpleReaction;
    }

    void ShootReact(NervousBullet bullet, Vector3 hitPoint)
    {
        var data = bullet.bulletData.PickingItemData;
        _simpleReact?.Invoke(new(data.pickingItemName, data.itemAttributes, null, owner, hitPoint));
    }
}

public sealed class SimpleThrowReactor : ThrowReactor
{
    Action<SimpleAttributeReaction>? _simpleReact;

    public void Setup(Action<SimpleAttributeReaction> simpleReaction)
    {
        React += ThrowReact;
        _simpleReact += simpleReaction;
    }

    /// <summary>
    /// Unlike a shot, this hands over the item itself, so that the prop can take it from the scene.
    /// The normal of the hit is not passed on.
    /// </summary>
    void ThrowReact(cPickingItem item, Vector3 hitPoint, Vector3 hitNormal)
        => _simpleReact?.Invoke(new(item.itemData.pickingItemName, item.itemData.itemAttributes, item, owner, hitPoint));
}

/// <summary>What a simple prop wants, or how long it still takes.</summary>
public sealed class SimplePropStatusUI : Behaviour
{
    public SceneObject? RequireItemUISet, TimerUISet, TalkBubble;
    public CustomRawImage? SuggestItemImage;
    public Image? TimerBar;
    /// <summary>
    /// Counts from the last change of status, and only while SimpleProp calls OnUpdate, so the bar
    /// rests during a dialogue.
    /// </summary>
    float _currentTime, _timeLimit;
    bool _isCountDown;

    public void Setup() => _isCountDown = false;

    public void OnUpdate(float deltaTime)
    {
        MainCamera.Face(owner);
        if (!_isCountDown || TimerBar is null) return;
        _currentTime += deltaTime;
        // Shows the share of time that has passed: 5 of 10 seconds give 0.5. Without a limit it is
        // full, which also avoids dividing by zero.
        TimerBar.fill = _timeLimit > 0 ? Math.Clamp(_currentTime / _timeLimit, 0, 1) : 1;
    }

    public void ChangeStatus(SimplePropStatus status)
    {
        var type = status.DisplayType;
        // A suggestion without an item has nothing to show, so it is treated as None and the whole
        // display is hidden below.
        if (type == SimplePropStatus.DisplayUIType.SuggestItem && status.DisplayItemName == "") type = SimplePropStatus.DisplayUIType.None;
        _isCountDown = type == SimplePropStatus.DisplayUIType.Time;
        _currentTime = 0;
        _timeLimit = status.TimeValue;
        RequireItemUISet?.SetActive(type == SimplePropStatus.DisplayUIType.SuggestItem);
        TimerUISet?.SetActive(_isCountDown);
        TalkBubble?.SetActive(type == SimplePropStatus.DisplayUIType.TalkBubble);
        if (type == SimplePropStatus.DisplayUIType.SuggestItem)
            SuggestItemImage?.SetItemImage(DataCollection.GetItemBlueprint(status.DisplayItemName));
        if (_isCountDown && TimerBar is not null) TimerBar.fill = 1;
        owner.SetActive(type != SimplePropStatus.DisplayUIType.None);
    }
}

/// <summary>Carries something along a path of the scene.</summary>
public sealed class SimplePathFollower : Behaviour
{
    public SceneObject? target, _lookAtTarget;
    public Spline? pathObject;
    public PathEnd endOfPathInstruction = PathEnd.Loop;
    /// <summary>Seconds that it is ahead.</summary>
    public float offSetTime, speed = 5;
    public Vector3 offSetPos;
    public bool _isFollowRotation, _isLookAtTransform;
    /// <summary>
    /// Grows without bound; endOfPathInstruction decides what a distance beyond the end of the path
    /// means.
    /// </summary>
    float distanceTravelled;

    SceneObject Moved => target ?? owner;

    protected override void Created() { if (pathObject is not null) pathObject.Changed += OnPathChanged; }
    protected override void Destroyed() { if (pathObject is not null) pathObject.Changed -= OnPathChanged; }
    /// <summary>
    /// Goes on from the nearest point of the changed path, as the old distance may now lie
    /// somewhere else entirely.
    /// </summary>
    void OnPathChanged() => distanceTravelled = pathObject!.ClosestDistance(Moved.worldPosition);

    protected override void Frame()
    {
        if (!pathObject.IsAlive()) return;
        distanceTravelled += speed * Host.Current.delta;
        // The lead in seconds becomes a distance: 2 seconds at speed 5 are 10 ahead. Several
        // followers can thus share a path at intervals.
        var far = distanceTravelled + offSetTime * speed;
        Moved.worldPosition = pathObject.PointAt(far, endOfPathInstruction) + offSetPos;
        if (_isFollowRotation) Moved.worldRotation = pathObject.RotationAt(far, endOfPathInstruction);
        // Comes after the path's rotation and so wins if both are switched on.
        if (_isLookAtTransform && _lookAtTarget.IsAlive()) Moved.LookAt(_lookAtTarget.worldPosition);
    }
}
