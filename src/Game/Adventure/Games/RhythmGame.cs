/*
 * Plays a song as blocks that move along tracks and are shot near a mark. OnUpdate releases the
 * notes that are due, moves the blocks, signals the end of the song once, and finally puts dead
 * blocks into a store for later notes. A block dies by being hit, which the controller rates and
 * scores, or by growing too old, which scores nothing. In both cases it only enters the dead list,
 * and the end of OnUpdate takes it out.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A song of notes that slide along their lines. The nearer to the mark one is hit, the better it sounds.</summary>
public sealed class Orv_TrainLine_MusicGameController : PropPartMonoComponent
{
    [Record]
    public struct MusicRhythm
    {
        public float time;
        /// <summary>
        /// An index into trackInformations.
        /// </summary>
        public int trackIndex;
        public float blockSpeed;
    }

    [Record]
    public sealed class TrackInformation
    {
        public Vector3 startPosition;
        public Vector3 direction = Vector3.UnitX;
        /// <summary>Marks the start of a prop that may stand anywhere.</summary>
        public SceneObject? place;
        /// <summary>How much higher its notes sound: together the tracks play a tune.</summary>
        public float pitch = 1;
    }

    public SceneObject musicBoardReference = null!;
    public List<TrackInformation> trackInformations = [];
    public List<MusicRhythm> mySong = [];
    public float blockSpeed = 2, songTime = 30, startSeparateTime;
    public float perfectHitAtDistance = 3, goodRange = 0.25f, okayRange = 0.6f, badRange = 1.2f;

    public List<MusicBlock> musicBlocks = [];
    /// <summary>
    /// Blocks to be taken out after the update loop, because removing them from musicBlocks while
    /// it is being walked through would throw.
    /// </summary>
    readonly List<MusicBlock> _deadBlockList = [];
    readonly Stack<SceneObject> _storeBlockList = [];
    Queue<MusicRhythm> playSong = [];
    float _songTime;
    bool _songEnd;

    /// <summary>For songs that shall keep their notes apart.</summary>
    public float _currentSeprateTime { get; private set; }
    public float _timeCount { get; private set; }

    public override void Setup(cPropPart partComponent)
    {
        _storeBlockList.Clear();
        _deadBlockList.Clear();
        // OnUpdate looks only at the front of the queue, so the notes must be in order of time,
        // however the song lists them.
        playSong = new(mySong.OrderBy(note => note.time));
        _currentSeprateTime = startSeparateTime;
        _timeCount = 0;
        _songTime = 0;
        _songEnd = false;
    }

    public override void OnUpdate(float deltaTime)
    {
        _songTime += deltaTime;
        _timeCount += deltaTime;
        // A loop, since several notes may be due in one frame, as in a chord or after a long
        // frame.
        while (playSong.TryPeek(out var note) && _songTime >= note.time)
        {
            playSong.Dequeue();
            ReleaseABlock(note.trackIndex, note.blockSpeed);
        }
        foreach (var block in musicBlocks) block.CallUpdate(deltaTime);
        if (!_songEnd && _songTime > songTime)
        {
            _songEnd = true;
            flagSceneEvenet.Raise("ToSceneSignalFrom_MusicGameControle", "MusicEnd");
        }
        // Also clears blocks that were hit since the last update, not just those that grew too old
        // in the loop above.
        foreach (var block in _deadBlockList)
        {
            block.owner.SetActive(false);
            musicBlocks.Remove(block);
            _storeBlockList.Push(block.owner);
        }
        _deadBlockList.Clear();
    }

    public void ReleaseABlock() => ReleaseABlock(Chance.Next(trackInformations.Count), blockSpeed);

    public void ReleaseABlock(int trackIndex, float speed)
    {
        var thing = RequestABlock();
        thing.SetActive(true);
        if (thing.Get<MusicBlock>() is not { } block) return;
        var track = trackInformations[trackIndex];
        // A living place wins over the fixed start position.
        thing.worldPosition = track.place.IsAlive() ? track.place.worldPosition : track.startPosition;
        block.Setup(this, track.direction, speed);
        block.pitch = track.pitch;
        musicBlocks.Add(block);
    }

    public SceneObject RequestABlock()
        => _storeBlockList.TryPop(out var free) ? free : musicBoardReference.Clone(musicBoardReference.parent);
    public void PoolBlock(MusicBlock block) => _deadBlockList.Add(block);
    public void ReportBlockNativeDeadAndPoolMe(MusicBlock block) => PoolBlock(block);

    public int CheckInRange(MusicBlock block)
    {
        // With the mark at 3, a block of speed 2 hit after 1.4 seconds has gone 2.8, an error of
        // 0.2 and so level 0; after 1.25 seconds the error is 0.5, level 1.
        var error = MathF.Abs(block.GetMovedDistance() - perfectHitAtDistance);
        // The ranges must grow from good to bad, as the first that fits decides. 5 stands for a
        // miss.
        return error < goodRange ? 0 : error < okayRange ? 1 : error < badRange ? 2 : 5;
    }

    /// <summary>The score tells how many hits there were of each kind: 30204 is three perfect ones, two excellent and four good.</summary>
    public static int CalBasicScore(int hitLevel) => hitLevel switch { 0 => 10000, 1 => 100, 2 => 1, _ => 0 };

    public void ReportBlockHit(MusicBlock block)
    {
        var level = CheckInRange(block);
        var effect = level switch { 0 => "PerfectFX", 1 => "ExcellentFX", 2 => "GoodFX", _ => "WrongFX" };
        AddressAssetFactory.Order(effect, block.owner.worldPosition);
        if (level < 5) SoundManager.Play2DSound(Assets.Find<Sound>("Audio/Combo"), pitch: block.pitch);
        else SoundManager.Play2DSound("Audio/Miss");
        cAdventureScene.Gain(CalBasicScore(level));
        if (level < 5) flagSceneEvenet.Raise("ToSceneSignalFrom_MusicGameControle", "NoteHit");
        // A miss uses the block up as well, so each block gets one try.
        PoolBlock(block);
    }
}

public sealed class MusicBlock : Behaviour
{
    const float LongestLife = 10;
    public Collider? reactorCollider;
    public float pitch { get; internal set; } = 1;
    ShootReactor? shootReactor;
    Orv_TrainLine_MusicGameController _mother = null!;
    Vector3 moveDirection;
    float _speed, _lifeTime;
    /// <summary>
    /// Guards against a second report: a block hit twice before the next update would otherwise
    /// score twice and be stored twice.
    /// </summary>
    bool _alive;

    /// <summary>
    /// Reckoned from time and speed alone, so it equals the way really covered only if the
    /// direction has length 1.
    /// </summary>
    public float GetMovedDistance() => _lifeTime * _speed;

    public void Setup(Orv_TrainLine_MusicGameController mother, Vector3 direction, float speed)
    {
        _mother = mother;
        moveDirection = direction;
        _speed = speed;
        // Blocks come back from the store, so age and life must start afresh or the distance would
        // be wrong.
        _lifeTime = 0;
        _alive = true;
        // Looked up on first use only: a reactor on the block itself, else one on the collider's
        // object, or on the block if it has no collider.
        shootReactor ??= owner.Get<ShootReactor>() ?? (reactorCollider?.owner ?? owner).GetOrAdd<ShootReactor>();
        shootReactor.React = OnShoot;                       // used again, it still answers once
    }

    public void CallUpdate(float dt)
    {
        if (!_alive) return;
        _lifeTime += dt;
        owner.worldPosition += moveDirection * (dt * _speed);
        CheckDie();
    }

    public void CheckDie()
    {
        // After more than ten seconds the block goes without score, sound or signal.
        if (_lifeTime <= LongestLife) return;
        OnDie();
        _mother.ReportBlockNativeDeadAndPoolMe(this);
    }

    public void OnShoot(NervousBullet bullet, Vector3 shootAt) => Hit();

    internal void Hit()
    {
        if (!_alive) return;
        _mother.ReportBlockHit(this);
        OnDie();
    }

    /// <summary>
    /// Only stops movement and hits; the controller switches the object off when it empties its
    /// dead list.
    /// </summary>
    public void OnDie() => _alive = false;
}
