/*
 * Holds a tower defence game's wave control and the button that drags units into its scene.
 * StartGame clears the old state and begins the first wave; SpawnWave then releases creatures one
 * by one, while Frame counts the living, closes a wave when nobody is left and starts the next
 * after a break. The game ends in victory when the last wave is over, or in defeat through
 * GameOver. The button works apart from this: it clones a unit, lets it follow the pointer and
 * keeps or destroys it at the end of the drag.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Sends creatures down a path, wave after wave. What calms them on their way is none of its business.</summary>
public sealed class TowerDefenseController : Behaviour
{
    public SceneObject startPoint = null!;
    public SceneObject? endPoint, enemyTemplate;
    public float spawnRate = 1, timeBetweenWaves = 10;
    public int maxEnemies = 10, totalWaves = 5, baseEnemiesPerWave = 5;
    Routine? _spawner;

    public bool isStart { get; private set; }
    public bool isEnd { get; private set; }
    public bool isWaveInProgress { get; private set; }
    /// <summary>
    /// Counts the waves begun, so it is 0 before the first and equals totalWaves during the last.
    /// </summary>
    public int currentWave { get; private set; }
    /// <summary>Those of this wave that have not set off yet.</summary>
    public int enemiesRemainingInWave { get; private set; }
    public int currentEnemies { get; private set; }
    public float waveTimer { get; private set; }
    /// <summary>
    /// The creatures on the path. Frame takes out the dead ones and sets currentEnemies to what
    /// remains; ResetGame destroys those still listed.
    /// </summary>
    public List<SceneObject> activeEnemies { get; } = [];

    protected override void FirstFrame() => ResetGame();

    public void ResetGame()
    {
        // The spawner is stopped first, so that it cannot add a creature after the list has been
        // emptied. isStart and isEnd are left as they are; StartGame sets them itself.
        _spawner?.Stop();
        currentEnemies = 0;
        waveTimer = 0;
        isWaveInProgress = false;
        currentWave = 0;
        enemiesRemainingInWave = 0;
        foreach (var enemy in activeEnemies) ObjectExtensions.Destroy(enemy);
        activeEnemies.Clear();
    }

    public void StartGame()
    {
        Log.Note("StartGame");
        (isStart, isEnd) = (true, false);
        ResetGame();
        // Needs the reset before it, because the size of the wave is worked out from currentWave.
        StartNextWave();
    }

    protected override void Frame()
    {
        if (Device.Current.keyboard.WasPressed(Key.S))
        {
            StartGame();
            Log.Note("Game started with 'S' key");
        }
        if (!isStart || isEnd) return;
        // The timer runs only between waves; while one is in progress the first half of the test
        // keeps it still.
        if (!isWaveInProgress && (waveTimer += PlayTime.delta) >= timeBetweenWaves) StartNextWave();
        activeEnemies.RemoveAll(enemy => !enemy.IsAlive());
        currentEnemies = activeEnemies.Count;
        if (currentEnemies > 0) return;
        // A wave is over only when nobody is on the path and nobody is waiting. EndWave comes
        // before the next test, so that the last wave and the game end in the same frame.
        if (isWaveInProgress && enemiesRemainingInWave <= 0) EndWave();
        if (!isWaveInProgress && currentWave >= totalWaves) EndGame(true);
    }

    public void StartNextWave()
    {
        if (currentWave >= totalWaves)
        {
            EndGame(true);
            return;
        }
        isWaveInProgress = true;
        // Uses currentWave before it is raised: with a base of 5 and five waves the sizes are 5,
        // 6, 7, 8 and 9.
        enemiesRemainingInWave = currentWave + baseEnemiesPerWave;
        waveTimer = 0;
        currentWave++;
        _spawner = StartRoutine(SpawnWave());
    }

    public void EndWave() => (isWaveInProgress, waveTimer) = (false, 0);

    /// <summary>While the path is full, the rest of the wave waits.</summary>
    IEnumerator SpawnWave()
    {
        // The count is lowered in SpawnEnemy, not here, so a turn on which the path is full costs
        // one spawnRate and no creature.
        while (enemiesRemainingInWave > 0)
        {
            if (currentEnemies < maxEnemies) SpawnEnemy();
            yield return PlayTime.Seconds(spawnRate);
        }
    }

    public void SpawnEnemy()
    {
        Log.Note("SpawnEnemy");
        if (enemyTemplate is null) return;
        var enemy = enemyTemplate.Clone(enemyTemplate.parent);
        (enemy.worldPosition, enemy.worldRotation) = (startPoint.worldPosition, Quaternion.Identity);
        enemy.Get<TD_Enemy>()!.towerDefenseController = this;
        // Switched on last, when the clone already has its place and its controller.
        enemy.SetActive(true);
        activeEnemies.Add(enemy);
        currentEnemies++;
        enemiesRemainingInWave--;
    }

    public void EnemyReachedEnd(SceneObject enemy)
    {
        Log.Note(enemy.name + " Reached End");
        enemiesRemainingInWave--;
        currentEnemies--;
        if (enemiesRemainingInWave == 0 && currentEnemies == 0) EndWave();
    }

    /// <summary>
    /// With isStart off, Frame leaves the waves alone. Creatures still on the path stay there until
    /// the next ResetGame.
    /// </summary>
    public void EndGame(bool victory)
    {
        _spawner?.Stop();
        (isStart, isEnd) = (false, true);
        Log.Note(victory ? "Victory!" : "Game Over!");
    }

    public void GameOver() => EndGame(false);
}

/// <summary>One of those who come down the path.</summary>
public sealed class TD_Enemy : Behaviour
{
    internal TowerDefenseController towerDefenseController = null!;

    public void OnBeginingReached() => Log.Note("Begining Reached");
    public void OnEndReached() => Log.Note("End Reached");
}

/// <summary>A button from which one drags something into the scene. It stays only where there is ground for it.</summary>
public sealed class TD_UnitButton : Behaviour, IDraggable
{
    /// <summary>
    /// Depth in front of the camera at which a new unit appears, before the pointer has found any
    /// ground.
    /// </summary>
    const float Ahead = 2;
    public SceneObject unitTemplate = null!;
    SceneObject? currentDraggedUnit;
    Camera mainCamera = null!;
    int environmentLayer;

    public bool isDragging { get; private set; }

    protected override void FirstFrame() => (mainCamera, environmentLayer) = (Camera.Main!, (int)Layer.EnvironmentWall);

    public void OnInitializePotentialDrag(Pointer pointer) => pointer.dragsAtOnce = true;

    public void OnBeginDrag(Pointer pointer)
    {
        isDragging = true;
        var ray = mainCamera.RayThrough(pointer.position);
        // Dividing by the cosine keeps the depth equal across the screen. For a ray 60 degrees off
        // the middle it is 2 / 0.5 = 4 along the ray, which is still 2 straight ahead.
        var away = Ahead / Vector3.Dot(ray.direction, mainCamera.owner.forward);
        currentDraggedUnit = unitTemplate.Clone(unitTemplate.parent);
        currentDraggedUnit.worldPosition = ray.origin + ray.direction * away;
        currentDraggedUnit.worldRotation = Quaternion.Identity;
        currentDraggedUnit.SetActive(true);
    }

    public void OnDrag(Pointer pointer)
    {
        // Follows whatever the ray hits, on any layer; only the end of the drag asks for the right
        // one. Where the ray hits nothing, the unit waits at its last place.
        if (currentDraggedUnit.IsAlive() && Under(pointer, out var hit)) currentDraggedUnit.worldPosition = hit.point;
    }

    public void OnEndDrag(Pointer pointer)
    {
        if (currentDraggedUnit.IsAlive() && Under(pointer, out var hit) && hit.collider.owner.layer == environmentLayer)
        {
            currentDraggedUnit.worldPosition = hit.point;
            currentDraggedUnit = null;                      // it stays
        }
        // Runs in both cases: a unit that was placed is no longer held here, so only the flag is
        // cleared, while any other is destroyed.
        Drop();
    }

    /// <summary>A button that goes under the finger takes along what hangs on it.</summary>
    protected override void Disabled() => Drop();

    void Drop()
    {
        isDragging = false;
        if (currentDraggedUnit.IsAlive()) currentDraggedUnit.Destroy();
        currentDraggedUnit = null;
    }

    bool Under(Pointer pointer, out Hit hit) => Physics.Raycast(mainCamera.RayThrough(pointer.position), out hit);
}
