/*
 * Runs the props of a playground and follows what the player earns from them. Setup readies the
 * props, registers the element and starts them; Frame then drives them with play time, and the end
 * of the playground sends them to their won or lost status. Prop statuses reach back through the
 * static GetPoint and UnpauseTime. The score game builds on this with a pool of props: once the
 * clock runs it wakes one at a random place every few seconds, and it announces its end when the
 * target is reached.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Plays the simple props of a playground.</summary>
public class SimpleAdventureSystem : EntertainmentElement
{
    /// <summary>
    /// The adventure that was set up last. The reference can outlive it, hence the IsAlive test in
    /// GetPoint.
    /// </summary>
    static SimpleAdventureSystem? _instance;

    public int MaxPoints = 1;
    /// <summary>The clock waits until a prop lets it run.</summary>
    public bool IsTimePauseWhenStart;
    public List<SimpleProp> Props = [];

    public override void Setup(int ideaPoint, int angle)
    {
        (_instance, _ideaPoint) = (this, ideaPoint);
        // Comes before the props start, since a prop's first status may already let the clock run
        // and would otherwise be overruled.
        cAdventureHerePlayground.Here?.timeCountPause = IsTimePauseWhenStart;
        // Fills each prop's status table, without which StartAdventure would find no status to
        // enter.
        foreach (var prop in Props) prop.Setup();
        RegisterElement();
        StartAdventure();
    }

    public override int GetPossibleMaxPoint() => MaxPoints;
    public virtual void StartAdventure() { foreach (var prop in Props) prop.StartAdventure(); }

    /// <summary>It stays to show how it went.</summary>
    public override void OnPlaygroundFailed()
    {
        // This is also called for a playground that was won, so completed decides which ending the
        // props show.
        var won = cAdventureHerePlayground.Here is { completed: true };
        foreach (var prop in Props)
            if (won) prop.EndAdventure();
            else prop.FailAdventure();
    }

    /// <summary>
    /// The list must not change during this loop, or the enumeration throws; ScoreGame therefore
    /// spawns only after the base call.
    /// </summary>
    protected override void Frame() { foreach (var prop in Props) prop.OnUpdate(PlayTime.delta); }
    public virtual void OnGetPoint(Vector3 spawnPosition, int points) { }

    public static void GetPoint(Vector3 spawnPosition, int points)
    {
        // If the playground does not accept the points, there is neither an effect nor a count.
        if (!cAdventureHerePlayground.Pay(spawnPosition, points)) return;
        AddressAssetFactory.Order("ExcellentFX", spawnPosition);
        if (_instance.IsAlive()) _instance.OnGetPoint(spawnPosition, points);
    }

    public static void UnpauseTime() => cAdventureHerePlayground.Here?.timeCountPause = false;
}

/// <summary>More and more things come, and each that is caught in time counts.</summary>
public sealed class ScoreGame : SimpleAdventureSystem
{
    public List<Template> _simplePropTemplates = [];
    public Collider _spawnArea = null!;
    /// <summary>Kept back for what comes after the game.</summary>
    public int _endGamePoints = 20;
    public int _initSpawnNumber = 20;
    public Vector2 _spawnTimeRange = new(2, 5);
    public Text? _scoreText;
    public Image? _scoreProgress;
    public float _progressSpeed = 4;

    /// <summary>
    /// These props are in Props as well. An inactive one is free for reuse, for example after
    /// SimplePropComponent_OffByHeight has turned it off.
    /// </summary>
    readonly List<SimpleProp> _simplePropPool = [];
    /// <summary>
    /// The spawn time begins at 0, so the first thing comes as soon as the game starts.
    /// </summary>
    float _nextSpawnTime, _currentProgress;
    int _currentPoint, _targetPoint;
    bool _isGameStart, _isPlaygroundFinished, _isGameEnd;

    public override int GetPossibleMaxPoint() => _ideaPoint;

    public override void Setup(int ideaPoint, int angle)
    {
        // Runs before the pool is filled, so pooled props are not started here but one by one in
        // GetSimpleProp.
        base.Setup(ideaPoint, angle);
        _isGameStart = _isPlaygroundFinished = _isGameEnd = false;
        _currentPoint = 0;
        _currentProgress = 0;
        // A target of 100 leaves 80 to reach, and one of 15 gives 1. The lower bound also keeps
        // the progress from dividing by zero.
        _targetPoint = Math.Max(1, (cAdventureHerePlayground.Here?.targetIdeaPoint ?? ideaPoint) - _endGamePoints);
        Show();
        for (var i = 0; i < _initSpawnNumber; i++) CreateSimpleProp();
    }

    void Show() { if (_scoreText is not null) _scoreText.text = $"{_currentPoint}"; }

    SimpleProp CreateSimpleProp()
    {
        var prop = Chance.Of(_simplePropTemplates).Make<SimpleProp>(owner);
        prop.Setup();
        Props.Add(prop);
        _simplePropPool.Add(prop);
        prop.owner.SetActive(false);
        return prop;
    }

    protected override void Frame()
    {
        base.Frame();
        ProgressUpdate();
        if (_isPlaygroundFinished) return;
        CheckStartGame();
        if (_isGameStart && !_isGameEnd) Spawner(PlayTime.delta);
    }

    void ProgressUpdate()
    {
        var part = Math.Clamp(_progressSpeed * Host.Current.delta, 0, 1);
        // Closes a share of the remaining gap each frame: speed 4 and a frame of 0.05 s give a
        // fifth. The clamp keeps a long frame from overshooting.
        _currentProgress = float.Lerp(_currentProgress, _currentPoint / (float)_targetPoint, part);
        if (_scoreProgress is not null) _scoreProgress.fill = _currentProgress;
    }

    /// <summary>
    /// Once true it stays true, so a later pause of the clock does not undo the start.
    /// </summary>
    void CheckStartGame() => _isGameStart |= cAdventureHerePlayground.Here is { timeCountPause: false };

    void Spawner(float seconds)
    {
        _nextSpawnTime -= seconds;
        if (_nextSpawnTime > 0) return;
        _nextSpawnTime = Chance.Range(_spawnTimeRange.X, _spawnTimeRange.Y);
        GetSimpleProp();
    }

    void GetSimpleProp()
    {
        if (_simplePropTemplates.Count == 0) return;
        var place = _spawnArea.GetRandomPointInsideCollider();
        // The pool grows by one when all its props are busy.
        var prop = _simplePropPool.Find(one => !one.owner.isActive) ?? CreateSimpleProp();
        (prop.owner.worldPosition, prop.owner.worldRotation) = (place, _spawnArea.owner.worldRotation);
        prop.owner.SetActive(true);
        // ChangeToStatus ignores the status a prop is already in, so a reused prop begins anew
        // only if it had left its default status.
        prop.StartAdventure();
    }

    public override void OnGetPoint(Vector3 spawnPosition, int points)
    {
        // Takes the playground's total instead of adding up points, so the two cannot drift apart.
        _currentPoint = Math.Clamp(cAdventureHerePlayground.Instance.currentIdeaPoint, 0, _targetPoint);
        Show();
        if (_isGameEnd || _currentPoint < _targetPoint) return;
        // Makes the end message go out once, though points may still come in.
        _isGameEnd = true;
        flagBroadCastMessage.Send("BroadcastMessageFromScoreGame", "msgGameEnd");
    }

    public override void OnPlaygroundFailed()
    {
        base.OnPlaygroundFailed();
        _isPlaygroundFinished = true;
    }
}
