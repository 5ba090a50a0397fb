/*
 * Runs a shooting game in which carts roll along rails and the target load must be hit before time
 * or pickaxes run out. Setup comes first: it fills the shared status from the prop's data and
 * hands it to the path master and the spawner. After "game_start", OnUpdate moves the carts, runs
 * the clocks and sends new carts onto rails with a free place. A hit passes from part to cart to
 * the rules, which count it. A cart at the end of its rail gives its place back and returns to the
 * pool.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>The rules of a gold rush, and how it stands.</summary>
public sealed class GoldRushKySystemStatus : SingletonBehaviour<GoldRushKySystemStatus>
{
    public enum CarryType { None, Gold, Rock, SmallCat }

    /// <summary>
    /// Times are in seconds. These are defaults, which Init replaces for the keys it finds in the
    /// prop's data.
    /// </summary>
    public float totalGameTime = 30, spawnTimeMin = 0.6f, spawnTimeMax = 1.5f, cartSpeedMin = 1.5f, cartSpeedMax = 3, goldSpawnTimeMin = 1;
    public int totalPickaxeCount = 10, totalGoldCount = 9;
    public Template goldRusherTemplate = null!;
    public List<GoldRushPath> goldRushPaths = [];
    /// <summary>
    /// Only hits on this load count towards totalGoldCount. The loads in otherType fill the carts
    /// sent in between.
    /// </summary>
    public CarryType targetType = CarryType.Gold;
    public List<CarryType> otherType = [];

    public bool gameStarted { get; private set; }
    /// <summary>
    /// gameTimer and spawnTimer count down to zero, while scheduleTimer counts up and is compared
    /// with the entries of schedules.
    /// </summary>
    internal float gameTimer, spawnTimer, scheduleTimer;
    internal int currentShootCount, currentGoldCount, currentScheduleIndex;
    internal List<float> schedules = [];

    /// <summary>
    /// A missing key keeps the present value, because that value is passed in as the default. The
    /// counts arrive as floats and lose their fraction, so 9.8 becomes 9.
    /// </summary>
    public void Init(Dictionary<string, float> data)
    {
        totalGameTime = GetStatusValue("totalGameTime", totalGameTime, data);
        totalPickaxeCount = (int)GetStatusValue("totalPickaxeCount", totalPickaxeCount, data);
        totalGoldCount = (int)GetStatusValue("totalGoldCount", totalGoldCount, data);
        spawnTimeMin = GetStatusValue("spawnTimeMin", spawnTimeMin, data);
        spawnTimeMax = GetStatusValue("spawnTimeMax", spawnTimeMax, data);
        cartSpeedMin = GetStatusValue("cartSpeedMin", cartSpeedMin, data);
        cartSpeedMax = GetStatusValue("cartSpeedMax", cartSpeedMax, data);
        goldSpawnTimeMin = GetStatusValue("goldSpawnTimeMin", goldSpawnTimeMin, data);
    }

    public static float GetStatusValue(string keyName, float defaultValue, Dictionary<string, float> data)
        => data.GetValueOrDefault(keyName, defaultValue);

    public void GameStart()
    {
        // Must come before scheduleTimer is set below, which reads the first entry of the new
        // schedule.
        MakeSchedule();
        gameStarted = true;
        currentGoldCount = 0;
        currentShootCount = 0;
        currentScheduleIndex = 0;
        gameTimer = totalGameTime;
        spawnTimer = GetRandomSpawnTime();
        // The clock starts at the first entry, not at zero, so the first gold leaves on the first
        // tick. With entries 2 and 5, the second follows three seconds later. An empty schedule
        // gives 0.
        scheduleTimer = schedules.FirstOrDefault();
    }

    public void GameEnd() => gameStarted = false;

    /// <summary>Spreads the gold over the whole time, with a little air between two carts.</summary>
    public void MakeSchedule()
    {
        // Math.Max keeps a gold count of zero from dividing by zero; the schedule is then empty.
        var share = totalGameTime / Math.Max(1, totalGoldCount);
        // Each cart draws from a window two shares wide that overlaps the next one. With 30
        // seconds and 10 gold a share is 3, so cart 4 leaves between 12 and 18, and the last
        // window is cut off at 30.
        float Somewhen(int cart) => Chance.Range(cart * share, MathF.Min((cart + 2) * share, totalGameTime));
        schedules = [.. Enumerable.Range(0, Math.Max(0, totalGoldCount)).Select(Somewhen).Order()];
        // Walks from the back, so the last time stays put and earlier ones move forward to keep
        // the gap. With a gap of 1, the times 4, 4.5 and 5 become 3, 4 and 5. The floor at 0 wins
        // over the gap, so carts crowded at the very start may share a time.
        for (var i = schedules.Count - 2; i >= 0; i--)
            schedules[i] = MathF.Max(0, MathF.Min(schedules[i], schedules[i + 1] - goldSpawnTimeMin));
    }

    public float GetRandomCartSpeed() => Chance.Range(cartSpeedMin, cartSpeedMax);
    public float GetRandomSpawnTime() => Chance.Range(spawnTimeMin, spawnTimeMax);
    /// <summary>
    /// Without other loads configured, the carts in between run empty.
    /// </summary>
    public CarryType GetRandomCarryType() => otherType.Count > 0 ? Chance.Of(otherType) : CarryType.None;
}

/// <summary>Carts with gold, stones and a cat: shoot the gold, and leave the cat in peace.</summary>
public sealed class PropComponent_GoldRushKySystem : PropPartMonoComponent
{
    public SceneObject dropPoint = null!;
    cPropPart _propPart = null!;
    GoldRushPathMaster _goldRushPathMaster = null!;
    GoldRusherSpawner _goldRushTargetSpawner = null!;
    /// <summary>
    /// Kept so that a new start can stop the closing wait of the game before it.
    /// </summary>
    Routine? _closing;

    static GoldRushKySystemStatus Status => GoldRushKySystemStatus.Instance;

    /// <summary>
    /// The status is filled before the path master and the spawner receive it, and both keep
    /// working on that same object. Without a BattleUI the game still runs, only with no timer on
    /// screen.
    /// </summary>
    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        Status.Init(partComponent.shareKeyData);
        _goldRushPathMaster = owner.FirstWithin<GoldRushPathMaster>()!;
        _goldRushPathMaster.Init(Status);
        _goldRushTargetSpawner = owner.FirstWithin<GoldRusherSpawner>()!;
        _goldRushTargetSpawner.Init(Status);
        ShootCounter.Here?.onShootCounterChanged += OnShootCounterChanged;
        if (!BattleUI.HasInstance) return;
        BattleUI.Instance.ShowTimer();
        ShowTime(Status.totalGameTime);
    }

    protected override void Destroyed() => ShootCounter.Here?.onShootCounterChanged -= OnShootCounterChanged;

    /// <summary>
    /// Rounds up, so 0.2 seconds left still shows 1, and 0 appears only when the time is really
    /// over.
    /// </summary>
    static void ShowTime(float seconds) => BattleUI.Here?.UpdateTimer((int)MathF.Ceiling(MathF.Max(0, seconds)));

    public void ReceiveMsg(string msg) { if (msg == "game_start") GameStart(); }

    public void GameStart()
    {
        _closing?.Stop();                                   // the end of the last game is none of this one's
        Status.GameStart();
        propActive = true;
        StartRoutine(Count());
    }

    /// <summary>
    /// Only refreshes the display, twice a second; the clock itself runs down in OnUpdate. The call
    /// after the loop shows the time at which the game stopped.
    /// </summary>
    IEnumerator Count()
    {
        while (propActive && Status.gameTimer > 0)
        {
            ShowTime(Status.gameTimer);
            yield return Wait.Seconds(0.5f);
        }
        ShowTime(Status.gameTimer);
    }

    public override void OnUpdate(float deltaTime)
    {
        // Stands before the propActive check so that carts keep rolling after the game has ended.
        // Close waits for them, and they can only reach the end of their rails through this call.
        _goldRushTargetSpawner.OnUpdate(deltaTime);
        if (!propActive) return;
        var status = Status;
        status.gameTimer -= deltaTime;
        if (status.gameTimer <= 0) GameEnd();
        status.spawnTimer -= deltaTime;
        if (status.spawnTimer <= 0)
        {
            Send(status.GetRandomCarryType());
            status.spawnTimer = status.GetRandomSpawnTime();
        }
        // Nothing may follow this for the carts in between: once all gold is sent, each tick
        // leaves here.
        if (status.currentScheduleIndex >= status.schedules.Count) return;
        status.scheduleTimer += deltaTime;
        if (status.scheduleTimer < status.schedules[status.currentScheduleIndex]) return;
        // Moves on by one entry in a tick at most, whether or not Send finds a rail.
        status.currentScheduleIndex++;
        Send(status.targetType);
    }

    /// <summary>
    /// When no rail has a free place, no cart is sent and the request is not kept for later.
    /// </summary>
    void Send(GoldRushKySystemStatus.CarryType load)
    {
        if (_goldRushPathMaster.TryGetPath(out var path))
            _goldRushTargetSpawner.Request(path!, Status.GetRandomCartSpeed(), load, OnShootGoldRusher);
    }

    /// <summary>
    /// Reached through the cart's callback. Hits on the body or on another load do not count, and
    /// the isAlive check keeps one cart from being counted twice, since a killed cart rolls on.
    /// </summary>
    public void OnShootGoldRusher(GoldRusherPart part)
    {
        if (part.carryType != Status.targetType || !part.Cart.isAlive) return;
        part.Cart.Kill();
        Status.currentGoldCount++;
        // The drop point moves to the cart before the message goes out, so that it is in place
        // when the part reacts to "drop_gold".
        dropPoint.worldPosition = part.Cart.particlePoint.worldPosition;
        _propPart.monoMessageToPart = "drop_gold";
        if (Status.currentGoldCount >= Status.totalGoldCount) GameEnd();
    }

    /// <summary>
    /// Each call counts as one pickaxe; the number passed in is not used. Calls outside a game do
    /// no harm to the next one, because GameStart sets the count back to zero.
    /// </summary>
    public void OnShootCounterChanged(int count) { if (++Status.currentShootCount >= Status.totalPickaxeCount) GameEnd(); }

    /// <summary>
    /// Time, pickaxes and gold can each end the game, even one after another. The first call clears
    /// propActive, so later ones return and only one closing wait starts.
    /// </summary>
    public void GameEnd()
    {
        if (!propActive) return;
        Status.GameEnd();
        propActive = false;
        _closing = StartRoutine(Close());
    }

    /// <summary>
    /// The result is decided here and not in GameEnd, because a pickaxe still in the air may hit
    /// the last gold while the carts roll on.
    /// </summary>
    IEnumerator Close()
    {
        yield return Wait.Seconds(1);
        // Waits in steps of 0.2 seconds until no target cart is left on the rails, but for about
        // ten seconds at most. A cart that was shot also counts until its rail ends.
        for (var patience = 10f; patience > 0 && _goldRushTargetSpawner.IsTargetExist; patience -= 0.2f) yield return Wait.Seconds(0.2f);
        var isAllGold = Status.currentGoldCount >= Status.totalGoldCount;
        // gameTimer stands still once the game has ended, so time left over shows that it was not
        // the clock that ran out. Gold is asked first below: the ninth of nine gold hit by the
        // last pickaxe gives "gold_count", not "shoot_count".
        var isOutOfPicks = Status.gameTimer > 0 && Status.currentShootCount >= Status.totalPickaxeCount;
        _propPart.monoMessageToPart = isAllGold ? "gold_count" : isOutOfPicks ? "shoot_count" : "times_up";
    }

    public void AddScore(Vector3 position) => cAdventureScene.Gain(1);
}

/// <summary>
/// Passes its text on when the prop's message arrives. Only "game_start" has an effect in
/// ReceiveMsg.
/// </summary>
public sealed class PropMessageToGoldRushKySystem : PropMessageReactor
{
    public string toSystemMsg = "";
    public PropComponent_GoldRushKySystem system = null!;
    public override void OnReaction() => system.ReceiveMsg(toSystemMsg);
}

/// <summary>Knows which rails have room.</summary>
public sealed class GoldRushPathMaster : Behaviour
{
    /// <summary>
    /// Holds a path once for each free place on it. A path for two carts stands here twice when
    /// empty, once with one cart on it, and is missing when full.
    /// </summary>
    readonly List<GoldRushPath> _availablePath = [];

    public void Init(GoldRushKySystemStatus status)
    {
        _availablePath.Clear();
        foreach (var path in status.goldRushPaths)
        {
            path.Init(this);
            for (var i = 0; i < path._maxOccupiedCount; i++) _availablePath.Add(path);
        }
    }

    public bool TryGetPath(out GoldRushPath? path)
    {
        path = _availablePath.Count > 0 ? Chance.Of(_availablePath) : null;
        if (path is null) return false;
        // The first cart on an empty path draws the direction, and later ones take it over, so
        // carts on one rail do not meet head-on. It must be set before the cart's Go, which reads
        // it to choose the starting end.
        path.Occupied(path.GetDirection() != 0 ? path.GetDirection() : Chance.Next(100) <= 50 ? -1 : 1);
        _availablePath.Remove(path);
        return true;
    }

    /// <summary>
    /// Must be called once for each path taken. A second call would add a place that does not
    /// exist; GoldRusher.End guards against that.
    /// </summary>
    public void ReturnPath(GoldRushPath path)
    {
        path.Unoccupied();
        _availablePath.Add(path);
    }
}

/// <summary>Rails. All carts on them go the same way.</summary>
public sealed class GoldRushPath : Behaviour
{
    public int _maxOccupiedCount = 2;
    GoldRushPathMaster _pathMaster = null!;
    /// <summary>
    /// The direction is -1 from the far end, 1 from the near end and 0 while the rail is empty.
    /// </summary>
    int _occupiedCount, _currentDirection;

    public void Init(GoldRushPathMaster pathMaster)
    {
        _pathMaster = pathMaster;
        _occupiedCount = _currentDirection = 0;
    }

    public Spline GetSplinePath => owner.Get<Spline>()!;
    public int GetDirection() => _currentDirection;

    public void Occupied(int direction)
    {
        _currentDirection = direction;
        _occupiedCount++;
    }

    /// <summary>
    /// The direction is forgotten only with the last cart, so the next one may draw anew.
    /// </summary>
    public void Unoccupied() { if (--_occupiedCount <= 0) (_occupiedCount, _currentDirection) = (0, 0); }
    public void Return() => _pathMaster.ReturnPath(this);
}

/// <summary>Sends carts off, and takes them back.</summary>
public sealed class GoldRusherSpawner : Behaviour
{
    public SceneObject? _goldRusherParent;
    readonly Queue<GoldRusher> _pool = [];
    /// <summary>
    /// Carts that finish wait in _returns, because they do so while OnUpdate is still looping over
    /// _currents, and removing them there would break the loop.
    /// </summary>
    readonly List<GoldRusher> _returns = [], _currents = [];
    GoldRushKySystemStatus _status = null!;

    public bool IsTargetExist => _currents.Exists(cart => cart.Load == _status.targetType);
    public void Init(GoldRushKySystemStatus status) => _status = status;

    public void Request(GoldRushPath path, float speed, GoldRushKySystemStatus.CarryType carryType, Action<GoldRusherPart> onShootCallback)
    {
        var cart = GetGoldRusher();
        cart.Go(path, speed, carryType, onShootCallback);
        _currents.Add(cart);
    }

    /// <summary>
    /// Init runs only for a newly made cart. A pooled one keeps its parts and their handlers, and a
    /// second Init would make each hit count twice.
    /// </summary>
    public GoldRusher GetGoldRusher()
    {
        if (_pool.TryDequeue(out var free)) return free;
        var cart = _status.goldRusherTemplate.Make<GoldRusher>(_goldRusherParent ?? owner);
        cart.Init(this);
        return cart;
    }

    public void Return(GoldRusher goldRusher) => _returns.Add(goldRusher);

    public void OnUpdate(float deltaTime)
    {
        foreach (var cart in _currents) cart.OnUpdate(deltaTime);
        ClearReturnList();
    }

    public void ClearReturnList()
    {
        foreach (var cart in _returns)
        {
            _currents.Remove(cart);
            _pool.Enqueue(cart);
        }
        _returns.Clear();
    }
}

/// <summary>A cart with one of its loads.</summary>
public sealed class GoldRusher : Behaviour
{
    public SceneObject particlePoint = null!;
    public Template? dropParticleAddress;
    GoldRusherSpawner _spawner = null!;
    GoldRushPath? _path;
    GoldRushPathFollower _pathFollower = null!;
    List<GoldRusherPart> _parts = [];
    Action<GoldRusherPart>? _onShoot;

    /// <summary>
    /// isActive means the cart is on the rails, isAlive that its load can still be counted. A shot
    /// cart is active but no longer alive until its rail ends.
    /// </summary>
    public bool isActive { get; private set; }
    public bool isAlive { get; private set; }
    public GoldRushKySystemStatus.CarryType Load { get; private set; }

    public void Init(GoldRusherSpawner spawner)
    {
        (_spawner, _pathFollower) = (spawner, owner.GetOrAdd<GoldRushPathFollower>());
        _parts = owner.GetComponentsInChildrenRecursively<GoldRusherPart>([]);
        foreach (var part in _parts) part.Init(this, OnShoot);
    }

    public void Go(GoldRushPath path, float speed, GoldRushKySystemStatus.CarryType carryType, Action<GoldRusherPart> onShootCallback)
    {
        _path = path;
        Load = carryType;
        _onShoot = onShootCallback;
        isAlive = true;
        isActive = true;
        owner.SetActive(true);
        foreach (var part in _parts)
        {
            // The body carries None and stays as it is; among the loads only the one chosen is
            // shown. An empty cart hides them all.
            if (part.carryType == GoldRushKySystemStatus.CarryType.None) continue;
            part.owner.SetActive(part.carryType == carryType);
            part.Reset();
        }
        _pathFollower.Setup(path.GetSplinePath, path.GetDirection() < 0, speed, OnReachPathEnd);
    }

    public void OnUpdate(float deltaTime) { if (isActive) _pathFollower.OnUpdate(deltaTime); }

    /// <summary>
    /// Called by the parts. The body and the parts of the load that was hit play their animation
    /// even on a dead cart, but only a living one reports to the game.
    /// </summary>
    public void OnShoot(GoldRusherPart hitPart, bool isValid)
    {
        if (!isValid) return;
        foreach (var part in _parts)
            if (part.carryType == GoldRushKySystemStatus.CarryType.None || part.carryType == hitPart.carryType) part.Trigger();
        if (isAlive) _onShoot?.Invoke(hitPart);
    }

    public void Kill()
    {
        isAlive = false;
        foreach (var part in _parts) part.Kill();
        if (dropParticleAddress is { } effect) AddressAssetFactory.Order(effect.address, particlePoint.worldPosition);
    }

    public void OnReachPathEnd() => End();

    /// <summary>
    /// The isActive check makes sure that the place on the rail and the cart are given back once.
    /// Clearing Load takes the cart out of IsTargetExist at once, before the spawner sorts its
    /// lists.
    /// </summary>
    public void End()
    {
        if (!isActive) return;
        _spawner.Return(this);
        _path?.Return();
        _path = null;
        _onShoot = null;
        Load = GoldRushKySystemStatus.CarryType.None;
        isActive = false;
        owner.SetActive(false);
    }
}

/// <summary>What of a cart can be hit: its body, or a load.</summary>
public sealed class GoldRusherPart : Behaviour
{
    public List<PropAction.PropActionAttribute> reactToAttributes = [];
    public List<Animator> animators = [];
    public GoldRushKySystemStatus.CarryType carryType;
    Action<GoldRusherPart, bool>? _onShoot;

    public GoldRusher Cart { get; private set; } = null!;

    public void Init(GoldRusher goldRusher, Action<GoldRusherPart, bool> onShootCallback)
    {
        (Cart, _onShoot) = (goldRusher, onShootCallback);
        owner.GetOrAdd<ShootReactor>().React += OnShootReaction;
    }

    /// <summary>
    /// The cart hears of each hit, along with whether the thrown item's attributes match what this
    /// part reacts to.
    /// </summary>
    public void OnShootReaction(NervousBullet nb, Vector3 hitPos)
        => _onShoot?.Invoke(this, ItemAttributesChecker.CheckReact(nb.bulletData.PickingItemData.itemAttributes, reactToAttributes));

    public void Reset() => Play("idle");
    public void Trigger() => Play("trigger");
    public void Kill() => Play("kill");
    void Play(string trigger) { foreach (var animator in animators) animator.SetTrigger(trigger); }
}

/// <summary>Carries a cart along its rails, from either end.</summary>
public sealed class GoldRushPathFollower : Behaviour
{
    public float speed = 5;
    /// <summary>Degrees in each frame.</summary>
    public float rotateSpeed = 10;
    public bool _isFollowRotation = true, _isLookAtTransform;
    public SceneObject? _lookAtTarget;
    const PathEnd _endOfPathInstruction = PathEnd.Reverse;
    Spline? _splinePath;
    /// <summary>
    /// The distance grows in both directions. On a path of length 20, a reversed cart runs from 20
    /// to 40, and at 25 it stands 15 from the near end.
    /// </summary>
    float _startDistance, _distanceTravelled;
    Quaternion _targetRotation = Quaternion.Identity;
    Action? _onReachPathEnd;

    public void Setup(Spline? splinePath, bool isReverse, float speed, Action onReachPathEndCallback)
    {
        if (splinePath is null) return;
        (_splinePath, this.speed) = (splinePath, speed);
        // OnPathEnd takes this handler off again. The two must stay paired, since a pooled cart
        // may get another path next time.
        _splinePath.Changed += OnPathChanged;
        _distanceTravelled = _startDistance = isReverse ? _splinePath.length : 0;
        _onReachPathEnd += onReachPathEndCallback;
        Place();
        owner.worldRotation = _targetRotation = _splinePath.RotationAt(_distanceTravelled, _endOfPathInstruction);
    }

    /// <summary>Who starts at the far end comes back from there: beyond it the path runs the other way.</summary>
    void Place() => owner.worldPosition = _splinePath!.PointAt(_distanceTravelled, _endOfPathInstruction);

    public void OnUpdate(float deltaTime)
    {
        if (_splinePath.IsAlive())
        {
            _distanceTravelled += speed * deltaTime;
            Place();
            if (_isFollowRotation) _targetRotation = _splinePath.RotationAt(_distanceTravelled, _endOfPathInstruction);
            if (_isLookAtTransform && _lookAtTarget.IsAlive()) owner.LookAt(_lookAtTarget.worldPosition);
            // Measures from the start, so a cart from either end has gone one full length here.
            if (_distanceTravelled - _startDistance > _splinePath.length) OnPathEnd();
        }
        owner.worldRotation = Directions.RotateTowards(owner.worldRotation, _targetRotation, rotateSpeed);
    }

    public void OnPathEnd()
    {
        if (_splinePath.IsAlive()) _splinePath.Changed -= OnPathChanged;
        var reached = _onReachPathEnd;
        // Cleared before the call, so that the callback can set up a new run without losing its
        // own handler.
        _onReachPathEnd = null;
        reached?.Invoke();
    }

    /// <summary>Goes on from the nearest place of the new way, in its own direction.</summary>
    public void OnPathChanged()
    {
        // near is counted from the near end, so a reversed cart needs its mirror image. With a new
        // length of 30 and near at 12, it goes on at 48, which lies at 12 on the way back.
        var (near, length) = (_splinePath!.ClosestDistance(owner.worldPosition), _splinePath.length);
        (_startDistance, _distanceTravelled) = _startDistance > 0 ? (length, 2 * length - near) : (0, near);
    }
}
