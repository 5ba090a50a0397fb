/*
 * Runs rounds of a tap game timed by an animator. GameStart resets both controllers; then each
 * Frame lets the action controller queue and trigger exercises, and after it the point controller
 * spawn points by the clip's position and count them down. Pravinel_FitnessData holds what they
 * share: the queue of picked names, and the events that keep the point lists parallel to it. A tap
 * raises OnFitnessPointReact, which pays, wakes the next point and ends the ring. The end of the
 * last clip raises OnFitnessGameFinish, which leads to GameEnd.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Follow the trainer: each exercise has moments to tap, the nearer the better.</summary>
public sealed class Pravinel_FitnessGameSystem : EntertainmentElement
{
    public Pravinel_FitnessData Data = null!;
    public Pravinel_FitnessActionController ActionController = null!;
    public Pravinel_FitnessPointController PointController = null!;
    public SceneObject StartGameButton = null!;
    /// <summary>Each time that the last exercise is over.</summary>
    public Calls Finished = new();

    public bool _isGameStart { get; private set; }

    /// <summary>
    /// Neither argument is used: _ideaPoint keeps the value it has, even when a host passes 0, and
    /// the element doesn't enter itself in currentSceneElements. Call it once, since a second call
    /// would subscribe the handlers again and one tap would pay twice.
    /// </summary>
    public override void Setup(int ideaPoint, int angle)
    {
        _isGameStart = false;
        Data.Setup();
        ActionController.Setup(Data);
        PointController.Setup(Data);
        StartGameButton.GetOrAdd<TapReactor>().React += _ => GameStart();
        Data.OnFitnessGameFinish += GameEnd;
        Data.OnFitnessPointReact += Callback_OnFitnessPointTap;
    }

    /// <summary>
    /// An upper bound: with 1 starting exercise, 5 random ones and at most 4 points in an exercise,
    /// it is 24 taps. FitnessActionDataList must not be empty, or Max throws.
    /// </summary>
    public override int GetPossibleMaxPoint() => _ideaPoint * Data.mostTaps;

    public void GameStart()
    {
        _isGameStart = true;
        StartGameButton.SetActive(false);
        ActionController.Reset();
        PointController.Reset();
        Log.Note("Game Start");
    }

    public void GameEnd()
    {
        _isGameStart = false;
        StartGameButton.SetActive(true);
        Finished.Run();
        Log.Note("Game End");
    }

    /// <summary>Behind a menu the trainer rests, too: their moves are the clock.</summary>
    protected override void Frame()
    {
        Data.Anim.speed = PlayTime.isPaused ? 0 : 1;
        // The points' timers count frame time, not clip time, so they have to stop together with
        // the animator, or the two would drift apart.
        if (!_isGameStart || PlayTime.isPaused) return;
        ActionController.OnUpdate(Host.Current.delta);
        PointController.OnUpdate(Host.Current.delta);
    }

    /// <summary>Every tap that was not a miss counts the same.</summary>
    public void Callback_OnFitnessPointTap(Pravinel_FitnessPoint point)
    {
        if (point.Timing != Pravinel_FitnessPoint.TimingType.Miss) cAdventureHerePlayground.Pay(point.owner.worldPosition, _ideaPoint);
    }
}

/// <summary>An exercise, and when to tap in it.</summary>
[Record]
public sealed class Pravinel_FitnessActionData
{
    public string TriggerName = "", ClipName = "";
    /// <summary>Seconds, read from the trainer's animator.</summary>
    public float ClipLength;
    public List<Pravinel_FitnessPointData> FitnessPointList = [];
}

[Record]
public sealed class Pravinel_FitnessPointData
{
    public Vector3 Position;
    /// <summary>Seconds into the clip.</summary>
    public float Time;
}

/// <summary>The exercises, those that come next, and the words between the parts of the game.</summary>
public sealed class Pravinel_FitnessData : Behaviour
{
    public List<Pravinel_FitnessActionData> FitnessActionDataList = [];
    /// <summary>Chance picks from these, after those that always begin.</summary>
    public List<string> TriggerNameList = [], StartTriggerNameList = [];
    public Animator Anim = null!;
    public int TotalActionInGame = 5;

    public Action<string>? OnFitnessActionPicked;
    public Action? OnFitnessActionRemoved, OnFitnessGameFinish;
    public Action<Pravinel_FitnessPoint>? OnFitnessPointReact, OnFitnessPointRemove;

    /// <summary>
    /// Each name in TriggerNameList and StartTriggerNameList needs an entry here, or picking it
    /// throws.
    /// </summary>
    public Dictionary<string, Pravinel_FitnessActionData> FitnessActionDataDict { get; } = [];
    /// <summary>The exercises still to come. The first one is playing.</summary>
    public List<string> PickedTriggerNameList { get; } = [];
    public string CurrentTriggerName => PickedTriggerNameList.FirstOrDefault() ?? "";
    /// <summary>So many moments may come in one round: chance picks the exercises.</summary>
    public int mostTaps => (StartTriggerNameList.Count + TotalActionInGame) * FitnessActionDataList.Max(action => action.FitnessPointList.Count);
    /// <summary>A clip has ended, and the next one has not begun.</summary>
    public bool IsInTransition { get; set; }

    public void Setup()
    {
        FitnessActionDataDict.Clear();
        foreach (var action in FitnessActionDataList)
        {
            FitnessActionDataDict[action.TriggerName] = action;
            // A length of 0 or less from the animator leaves the ClipLength as it was set in the
            // data.
            if (Anim.LengthOf(action.ClipName) is > 0 and var length) action.ClipLength = length;
        }
    }

    /// <summary>How far the trainer is in an exercise; -1 between them.</summary>
    public float NormalizedTime => FitnessActionDataList.Exists(action => Anim.IsIn(action.ClipName)) ? Anim.normalizedTime : -1;
    /// <summary>
    /// Below 0 between exercises, as NormalizedTime is -1 then; the point controller relies on that
    /// sign. CurrentClipLength falls back to 1 for an empty queue, which keeps the sign.
    /// </summary>
    public float ElaspedTime => NormalizedTime * CurrentClipLength;
    public float CurrentClipLength => PickedTriggerNameList is [var first, ..] ? FitnessActionDataDict[first].ClipLength : 1;
}

/// <summary>Leads the trainer from exercise to exercise.</summary>
public sealed class Pravinel_FitnessActionController : Behaviour
{
    /// <summary>
    /// Besides the playing exercise two more are queued, so points early in the next clip can be
    /// shown during the current one.
    /// </summary>
    const int Ahead = 2;

    public Animator Anim = null!;

    Pravinel_FitnessData _data = null!;
    int _startingIndex, _totalActionTriggered, _totalActionPicked;
    string _currentTriggerName = "";
    bool _isNextAction, _isSetEndAction;

    public void Setup(Pravinel_FitnessData data) => _data = data;

    public void Reset()
    {
        _currentTriggerName = "";
        _isNextAction = true;
        _isSetEndAction = false;
        _startingIndex = _totalActionPicked = 0;
        // With 1 starting exercise and a total of 5 it counts from -1 and reaches 5 after the
        // sixth trigger.
        _totalActionTriggered = -_data.StartTriggerNameList.Count;      // those that always begin don't count
    }

    public void OnUpdate(float dt)
    {
        // The order matters: the end of a clip is noticed, the queue is filled, and only then is
        // its head triggered, so the first update already finds an exercise there.
        CheckAction();
        PickRandomAction();
        TriggerNextAction();
    }

    public void CheckAction()
    {
        // IsInTransition makes the end of a clip count once: the animator can stand at 1 or above
        // for several frames, and without the flag each of them would ask for another exercise. It
        // falls when a new clip is below 1, or at the -1 between clips.
        if (_data.NormalizedTime < 1) _data.IsInTransition = false;
        else if (!_data.IsInTransition) _isNextAction = _data.IsInTransition = true;
    }

    public void PickRandomAction()
    {
        while (_data.PickedTriggerNameList.Count <= Ahead && _totalActionPicked < _data.TotalActionInGame)
        {
            string name;
            if (_startingIndex < _data.StartTriggerNameList.Count) name = _data.StartTriggerNameList[_startingIndex++];
            else
            {
                name = Chance.Of(_data.TriggerNameList);
                _totalActionPicked++;
            }
            _data.PickedTriggerNameList.Add(name);
            _data.OnFitnessActionPicked?.Invoke(name);
        }
    }

    public void TriggerNextAction()
    {
        if (!_isNextAction) return;
        var queue = _data.PickedTriggerNameList;
        // The exercise that has just finished is still the head and goes only now. At the start of
        // a round nothing has been triggered yet, so the head stays.
        if (queue.Count > 0 && queue[0] == _currentTriggerName)
        {
            queue.RemoveAt(0);
            _data.OnFitnessActionRemoved?.Invoke();
        }
        if (_totalActionTriggered < _data.TotalActionInGame)
        {
            if (queue.Count == 0) return;
            Anim.SetTrigger(_currentTriggerName = queue[0]);
            _isNextAction = false;
            _totalActionTriggered++;
        }
        else if (!_isSetEndAction)
        {
            // Keeps the finish from being announced twice in a round, since _isNextAction stays
            // raised here.
            _isSetEndAction = true;
            Anim.SetTrigger("idle");
            _data.OnFitnessGameFinish?.Invoke();
        }
    }
}

/// <summary>Shows the points of the exercises in time, and takes them away again.</summary>
public sealed class Pravinel_FitnessPointController : Behaviour
{
    public Pravinel_FitnessPoint pointTemplate = null!;
    /// <summary>Seconds that a point is shown ahead, and that it waits afterwards.</summary>
    public float _prepareTime = 2, _tapBufferTime = 0.3f;

    /// <summary>
    /// Runs parallel to PickedTriggerNameList, so each change to that queue has to raise its event:
    /// entry 0 holds what is left of the exercise at its head. The inner lists are copies, so
    /// taking out a shown point leaves FitnessActionDataList whole for later picks.
    /// </summary>
    readonly List<List<Pravinel_FitnessPointData>> _fitnessPointDataList = [];
    readonly List<Pravinel_FitnessPoint> _fitnessPoints = [];
    Pravinel_FitnessData _data = null!;
    int _currentPointListIndex;

    /// <summary>The oldest first.</summary>
    public IReadOnlyList<Pravinel_FitnessPoint> points => _fitnessPoints;

    public void Setup(Pravinel_FitnessData data)
    {
        _data = data;
        data.OnFitnessActionPicked += Callback_OnFitnessActionPicked;
        data.OnFitnessActionRemoved += Callback_OnFitnessActionRemoved;
        data.OnFitnessPointRemove += Callback_OnFitnessPointRemove;
        data.OnFitnessPointReact += Callback_OnFitnessPointReact;
    }

    public void Reset()
    {
        foreach (var point in _fitnessPoints) if (point.IsAlive()) point.owner.Destroy();
        _fitnessPoints.Clear();
        _fitnessPointDataList.Clear();
        _currentPointListIndex = 0;
    }

    public void Callback_OnFitnessActionPicked(string name)
        => _fitnessPointDataList.Add([.. _data.FitnessActionDataDict[name].FitnessPointList.OrderBy(point => point.Time)]);

    public void Callback_OnFitnessActionRemoved()
    {
        if (_fitnessPointDataList.Count > 0) _fitnessPointDataList.RemoveAt(0);
        // The entries moved down by one, so the index follows. At 0 the removed list was the
        // current one, and its unshown points are dropped with it.
        _currentPointListIndex = Math.Max(0, _currentPointListIndex - 1);
    }

    public void OnUpdate(float dt)
    {
        CheckNextFitnessPoint();
        // Backwards, because a point whose time is over removes itself from the list inside Pass.
        for (var i = _fitnessPoints.Count - 1; i >= 0; i--) _fitnessPoints[i].Pass(dt);
    }

    public void CheckNextFitnessPoint()
    {
        // After a clip's end the queue may already start with the next exercise while the animator
        // still reports the old clip; a time computed from the two would be wrong.
        if (_data.IsInTransition || _data.ElaspedTime < 0) return;
        while (TryGetNextPoint(out var next))
        {
            var elapsed = GetAdjustedTime();
            // With a playing clip of 4 seconds and a _prepareTime of 2, a point at 0.5 in the next
            // exercise is due at -1.5, which is 2.5 seconds into the playing clip. The points are
            // sorted by time, so the first that isn't due ends the search.
            if (elapsed < next.Time - _prepareTime) return;
            SpawnFitnessPoint(next, elapsed);
            _fitnessPointDataList[_currentPointListIndex].RemoveAt(0);
        }
    }

    /// <summary>
    /// Steps over lists that are empty or used up. When it runs off the end the index stays at
    /// Count, which is where the next pick will be added.
    /// </summary>
    public bool TryGetNextPoint(out Pravinel_FitnessPointData next)
    {
        next = null!;
        for (; _currentPointListIndex < _fitnessPointDataList.Count; _currentPointListIndex++)
            if (_fitnessPointDataList[_currentPointListIndex] is [var first, ..])
            {
                next = first;
                return true;
            }
        return false;
    }

    /// <summary>Seconds into the exercise that the next point belongs to; below 0 while an earlier one still runs.</summary>
    public float GetAdjustedTime()
    {
        // At index 0 nothing is taken off. At index 1, 3 seconds into a clip of 4, the result is
        // -1: the next exercise begins in a second.
        var before = _data.PickedTriggerNameList.Take(_currentPointListIndex);
        return _data.ElaspedTime - before.Sum(name => _data.FitnessActionDataDict[name].ClipLength);
    }

    public void SpawnFitnessPoint(Pravinel_FitnessPointData point, float elapsed)
    {
        var made = pointTemplate.owner.Clone(owner);
        made.position = point.Position;
        made.SetActive(true);
        var live = made.Get<Pravinel_FitnessPoint>()!;
        live.Setup(_data, point.Time - elapsed, _tapBufferTime);
        if (_fitnessPoints.Count == 0) live.TurnOnCollider();
        _fitnessPoints.Add(live);
    }

    public void Callback_OnFitnessPointReact(Pravinel_FitnessPoint point)
    {
        var after = _fitnessPoints.IndexOf(point) + 1;
        // A tapped point stays in the list until its time is over, so its successor is woken here
        // and needn't wait for that. An unknown point has index -1, which makes 0 here and wakes
        // nothing.
        if (after > 0 && after < _fitnessPoints.Count) _fitnessPoints[after].TurnOnCollider();
    }

    public void Callback_OnFitnessPointRemove(Pravinel_FitnessPoint point)
    {
        _fitnessPoints.Remove(point);
        // Needed when the removed point was never tapped, and for a point that was spawned while a
        // tapped one was still waiting to go.
        if (_fitnessPoints.Count > 0) _fitnessPoints[0].TurnOnCollider();
    }
}

/// <summary>A moment to tap.</summary>
public sealed class Pravinel_FitnessPoint : Behaviour
{
    public enum TimingType { Miss, OK, Good, Perfect }

    public Collider tapCollider = null!;
    public Pravinel_FitnessPointUI ui = null!;

    Pravinel_FitnessData _data = null!;
    float _buffer;
    bool _isActive, _isTapped;

    /// <summary>Seconds to the right moment; below 0 it is late.</summary>
    public float Timer { get; private set; }
    public TimingType Timing { get; private set; }

    public void Setup(Pravinel_FitnessData data, float timer, float buffer)
    {
        _data = data;
        Timer = timer;
        _buffer = buffer;
        _isActive = true;
        _isTapped = false;
        // A point that is removed untapped keeps this value and so counts as missed.
        Timing = TimingType.Miss;
        ui.Setup(data, this);
        tapCollider.owner.GetOrAdd<TapReactor>().React += OnFitnessPointTap;
        ui.TimerGroup.alpha = 0.2f;
        tapCollider.enabled = false;
    }

    public void TurnOnCollider()
    {
        if (_isTapped) return;                              // it has had its turn, and only waits to go
        ui.TimerGroup.alpha = 1;
        tapCollider.enabled = true;
    }

    public void OnFitnessPointTap(Vector3 tapPos)
    {
        if (_isTapped) return;
        (tapCollider.enabled, _isTapped) = (false, true);
        // With a buffer of 0.3, less than 0.15 seconds off is perfect, less than 0.3 good and less
        // than 0.6 OK. OK comes only for early taps, as a late point is removed at 0.3. A miss
        // uses up the point as well.
        Timing = (MathF.Abs(Timer) / _buffer) switch
        {
            < 0.5f => TimingType.Perfect,
            < 1 => TimingType.Good,
            < 2 => TimingType.OK,
            _ => TimingType.Miss,
        };
        _data.OnFitnessPointReact?.Invoke(this);
    }

    internal void Pass(float dt)
    {
        if (!_isActive) return;
        Timer -= dt;
        if (Timer <= -_buffer) Remove();
    }

    public void Remove()
    {
        _isActive = false;
        // Before Destroy, because the ring's handler moves the ring out to the point's parent, so
        // that it can show its word after the point has gone.
        _data.OnFitnessPointRemove?.Invoke(this);
        owner.Destroy();
    }
}

/// <summary>A ring that closes around its point until the moment has come, and then a word about it.</summary>
public sealed class Pravinel_FitnessPointUI : Behaviour
{
    public SceneObject TimerBase = null!, TimerBar = null!, TimerMissed = null!, TimerHit = null!, TimerText = null!;
    public CanvasGroup TimerGroup = null!;
    public SceneObject MsgUI = null!, TextMiss = null!, TextOK = null!, TextGood = null!, TextPerfect = null!;
    public float DestroyTime = 0.5f;

    Pravinel_FitnessData? _data;
    Pravinel_FitnessPoint _fitnessPoint = null!;
    bool _isActive;

    public void Setup(Pravinel_FitnessData data, Pravinel_FitnessPoint point)
    {
        _data = data;
        _fitnessPoint = point;
        _isActive = true;
        data.OnFitnessPointReact += OnTapReact;
        data.OnFitnessPointRemove += OnTapRemove;
    }

    protected override void Destroyed()
    {
        // The data outlives the ring, so the handlers have to be taken off again; without a Setup
        // there are none.
        if (_data is null) return;
        _data.OnFitnessPointReact -= OnTapReact;
        _data.OnFitnessPointRemove -= OnTapRemove;
    }

    /// <summary>
    /// The scale is 3 two seconds ahead, 1 at the right moment, and below 1 when it is late.
    /// </summary>
    protected override void Frame() { if (_isActive) TimerBar.scale = new(_fitnessPoint.Timer + 1); }

    public void OnTapReact(Pravinel_FitnessPoint point) { if (point == _fitnessPoint) Remove(point.Timing); }
    public void OnTapRemove(Pravinel_FitnessPoint point) { if (point == _fitnessPoint) Remove(point.Timing); }

    /// <summary>Outlives its point for a moment.</summary>
    public void Remove(Pravinel_FitnessPoint.TimingType timing)
    {
        // A tapped point is removed later and calls this again; the word for the tap must stand.
        if (!_isActive) return;
        _isActive = false;
        foreach (var part in new[] { TimerBase, TimerBar, TimerText }) part.SetActive(false);
        var isHit = timing != Pravinel_FitnessPoint.TimingType.Miss;
        TimerMissed.SetActive(!isHit);
        TimerHit.SetActive(isHit);
        MsgUI.SetActive(true);
        SceneObject[] words = [TextMiss, TextOK, TextGood, TextPerfect];
        // The words stand in the order of TimingType, since its number picks the one shown.
        foreach (var (i, word) in words.Index()) word.SetActive(i == (int)timing);
        owner.SetParentInPlace(_fitnessPoint.owner.parent);
        Tween.Run(owner, 0, 1, DestroyTime, passed =>
        {
            TimerGroup.owner.scale = new(1 + passed);
            TimerGroup.alpha = 1 - passed;
        }, Ease.Linear, owner.Destroy);
    }
}
