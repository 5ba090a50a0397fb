/*
 * Runs a timed round in which bugs pop up at random places and a tap sends a bullet after the
 * tapped one. The start button fills the pools and begins a round, OnUpdate counts the time and
 * ends it, and a tap on the timer panel between rounds begins the next. Bugs and effects are
 * switched on and off for reuse, while bullets are made and destroyed. A bug can be reused while a
 * routine still waits on its earlier showing, so each showing has a number in _appearances, and
 * routines compare it before they act.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Insects pop up and are tapped away, for half a minute.</summary>
public sealed class Prop_ShootingBugGame : PropPartMonoComponent
{
    const int FirstBugs = 10, FirstEffects = 5;
    const float Lowest = -1.3f, Highest = 1.2f;

    public Collider startButton = null!;
    public Template bugTemplate = null!, bulletTemplate = null!;
    public SceneObject bugContainer = null!;
    public Template? hitParticleEffect;
    public Text scoreText = null!, timerText = null!;
    public float gameDuration = 30, bugSpawnInterval = 5, bugLifetime = 8, minSpawnDelay = 0.5f, maxSpawnDelay = 1.5f;
    public float spawnRadius = 1.3f, bulletSpeed = 15, respawnDelay = 0.5f;
    public int minBugsPerSpawn = 3, maxBugsPerSpawn = 6;

    /// <summary>All that have ever come: those that are switched off come again.</summary>
    readonly List<SceneObject> bugPool = [], particlePool = [];
    /// <summary>
    /// Held so that Clear can destroy bullets whose routines were stopped in flight and so never
    /// reach Drop.
    /// </summary>
    readonly List<SceneObject> activeBullets = [];
    readonly Dictionary<SceneObject, Tween> activeTweens = [];
    /// <summary>Each insect comes again and again, under a number of its own until it is out of sight.</summary>
    readonly Dictionary<SceneObject, int> _appearances = [];
    /// <summary>
    /// Counts on across rounds and is raised before use, so the first showing is 1. The 0 that
    /// IsStillThere gets for a bug without an entry therefore matches no showing.
    /// </summary>
    int _lastAppearance;
    float gameTimer;

    public int score { get; private set; }
    public bool isGameActive { get; private set; }
    public IEnumerable<SceneObject> shownBugs => bugPool.Where(bug => bug.active);

    SceneObject TimerPanel => timerText.owner.parent!;

    public override void Setup(cPropPart partComponent)
    {
        startButton.owner.GetOrAdd<TapReactor>().React += _ => OnStartButtonClicked();
        TimerPanel.GetOrAdd<TapReactor>().React += _ => { if (!isGameActive) ResetGame(); };
    }

    protected override void Destroyed() => StopTweens();

    public void OnStartButtonClicked()
    {
        startButton.owner.SetActive(false);
        InitializeBugPool();
        TimerPanel.SetActive(true);
        scoreText.owner.parent!.SetActive(true);
        StartGame();
    }

    void InitializeBugPool()
    {
        for (var i = 0; i < FirstBugs; i++) CreateNewBug();
        if (hitParticleEffect is not null) for (var i = 0; i < FirstEffects; i++) CreateNewParticleEffect();
    }

    public void ResetGame()
    {
        Clear();
        StartGame();
    }

    void StartGame()
    {
        score = 0;
        gameTimer = 0;
        isGameActive = true;
        UpdateScore();
        UpdateTimer();
        StartRoutine(SpawnBugs());
    }

    public void EndGame()
    {
        // The flag goes down first, so that taps are ignored and UpdateTimer shows the restart
        // text. Routines stop before Clear, so that none of them brings a bug back afterwards.
        isGameActive = false;
        StopRoutines();
        Clear();
        UpdateTimer();
    }

    void Clear()
    {
        StopTweens();
        foreach (var bug in shownBugs.ToList()) ReturnBugToPool(bug);
        particlePool.ForEach(ReturnParticleEffectToPool);
        foreach (var bullet in activeBullets) if (bullet.IsAlive()) bullet.Destroy();
        activeBullets.Clear();
    }

    public override void OnUpdate(float deltaTime)
    {
        if (!isGameActive) return;
        gameTimer += deltaTime;
        UpdateTimer();
        if (gameTimer >= gameDuration) EndGame();
    }

    void UpdateScore() => scoreText.text = "BugGame__score".Tr().Replace("{0}", $"{score}");

    void UpdateTimer()
    {
        TimerPanel.Get<Collider>()!.enabled = !isGameActive;
        // Rounded up, so 29.6 seconds left reads 30, and 0 appears only once the time is used up.
        var left = MathF.Ceiling(MathF.Max(0, gameDuration - gameTimer));
        timerText.text = isGameActive ? "BugGame__time".Tr().Replace("{0}", $"{left}") : "Quiz__restart".Tr();
    }

    // ---- insects

    SceneObject CreateNewBug()
    {
        var bug = bugTemplate.Make(bugContainer);
        bug.SetActive(false);
        // Added once, when the bug is made; reuse from the pool keeps this handler and must not
        // add another, or one tap would fire twice.
        bug.FirstWithin<Collider>()!.owner.GetOrAdd<TapReactor>().React += _ => OnBugHit(bug);
        bugPool.Add(bug);
        return bug;
    }

    void ReturnBugToPool(SceneObject bug)
    {
        // Dropping the number ends this showing for the lifetime and bullet routines that still
        // hold it.
        _appearances.Remove(bug);
        bug.SetActive(false);
    }

    IEnumerator SpawnBugs()
    {
        while (isGameActive)
        {
            for (var left = Chance.Range(minBugsPerSpawn, maxBugsPerSpawn + 1); left > 0; left--)
            {
                SpawnBug();
                yield return PlayTime.Seconds(Chance.Range(minSpawnDelay, maxSpawnDelay));
            }
            // Comes on top of the delay after the last bug, so with the defaults the next wave
            // starts 5.5 to 6.5 seconds after that bug.
            yield return PlayTime.Seconds(bugSpawnInterval);
        }
    }

    void SpawnBug()
    {
        var bug = bugPool.Find(free => !free.active) ?? CreateNewBug();
        var (turn, far) = (Chance.Range(0f, 360) * MathF.PI / 180, Chance.Range(0, spawnRadius));
        var (x, y) = (MathF.Cos(turn) * far, MathF.Sin(turn) * far);
        // Heights beyond the limits are moved back inside by a random bit, so that such bugs don't
        // line up on the edge: 1.25 is above 1.2 and becomes something from 0.7 to 1.1.
        if (y < Lowest) y = Lowest + Chance.Range(0.1f, 0.5f);
        if (y > Highest) y = Highest - Chance.Range(0.1f, 0.5f);
        bug.position = new(x, y, 0);
        bug.SetActive(true);
        SpawnAnimation(bug);
        _appearances[bug] = ++_lastAppearance;
        StartRoutine(BugLifetime(bug, _lastAppearance));
    }

    IEnumerator BugLifetime(SceneObject bug, int appearance)
    {
        yield return PlayTime.Seconds(bugLifetime);
        // A bug shown as 4, hit, and shown again as 9 is left alone by the routine that waited for
        // 4.
        if (IsStillThere(bug, appearance)) ReturnBugToPool(bug);
    }

    bool IsStillThere(SceneObject bug, int appearance) => _appearances.GetValueOrDefault(bug) == appearance;

    void Scale(SceneObject bug, float from, float to, float seconds, Ease ease, Action then)
    {
        // One tween per bug: a hit during the pop-up must stop the growing, or both would set the
        // scale.
        if (activeTweens.Remove(bug, out var running)) running.Kill();
        activeTweens[bug] = Tween.Run(bug, from, to, seconds, size => bug.scale = new(MathF.Max(size, 1e-3f)), ease, () =>
        {
            // Removed before the follow-up runs, because that may start a new tween for the same
            // bug, whose entry would otherwise be lost.
            activeTweens.Remove(bug);
            then();
        });
    }

    void SpawnAnimation(SceneObject bug)
        => Scale(bug, 0, 1.2f, 0.35f, Ease.OutQuad, () => Scale(bug, 1.2f, 1, 0.15f, Ease.InOutQuad, () => { }));
    void HitAnimation(SceneObject bug) => Scale(bug, bug.scale.X, 0, 0.2f, Ease.InQuad, () => ReturnBugToPool(bug));

    void StopTweens()
    {
        foreach (var tween in activeTweens.Values) tween.Kill();
        activeTweens.Clear();
    }

    // ---- what flies at them

    public void OnBugHit(SceneObject bug)
    {
        if (!isGameActive || !_appearances.TryGetValue(bug, out var appearance)) return;
        var (from, to) = (MainCamera.Instance.owner.worldPosition, bug.worldPosition);
        var bullet = bulletTemplate.Make();
        bullet.worldPosition = from;
        bullet.LookAlong(to - from);
        activeBullets.Add(bullet);
        // The flight time is fixed here from the distance, so 3 units at speed 15 take 0.2
        // seconds. The hit is decided by this time, not by a collision.
        StartRoutine(MoveBullet(bullet, bug, appearance, Vector3.Distance(from, to) / bulletSpeed));
        Device.Current.Vibrate();
    }

    IEnumerator MoveBullet(SceneObject bullet, SceneObject targetBug, int appearance, float timeToHit)
    {
        for (var time = 0f; time < timeToHit; time += Host.Current.delta)
        {
            // Looked at each frame: if the bug's time ran out on the way, the bullet vanishes
            // without a point.
            if (!bullet.IsAlive() || !IsStillThere(targetBug, appearance))
            {
                Drop(bullet);
                yield break;
            }
            bullet.worldPosition += bullet.forward * bulletSpeed * Host.Current.delta;
            yield return null;
        }
        score++;
        UpdateScore();
        if (hitParticleEffect is not null) StartRoutine(ReturnParticleEffectAfterDuration(GetParticleEffect(targetBug.worldPosition)));
        HitAnimation(targetBug);
        Drop(bullet);
        // A hit also brings a replacement, apart from the waves.
        yield return Wait.Seconds(respawnDelay);
        SpawnBug();
    }

    void Drop(SceneObject bullet)
    {
        activeBullets.Remove(bullet);
        if (bullet.IsAlive()) bullet.Destroy();
    }

    SceneObject CreateNewParticleEffect()
    {
        var effect = hitParticleEffect!.Make();
        effect.SetActive(false);
        particlePool.Add(effect);
        return effect;
    }

    SceneObject GetParticleEffect(Vector3 place)
    {
        // The pool grows when all effects are still playing, so quick hits don't cut each other
        // short.
        var effect = particlePool.Find(free => !free.active) ?? CreateNewParticleEffect();
        effect.worldPosition = place;
        effect.SetActive(true);
        return effect;
    }

    IEnumerator ReturnParticleEffectAfterDuration(SceneObject effect)
    {
        yield return Wait.Seconds(effect.FirstWithin<Particles>()?.duration ?? 1);
        ReturnParticleEffectToPool(effect);
    }

    static void ReturnParticleEffectToPool(SceneObject effect) { if (effect.IsAlive()) effect.SetActive(false); }
}
