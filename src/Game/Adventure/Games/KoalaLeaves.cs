/*
 * Shows a row of leaves, lets the player pick them and lets new ones grow by the clock. Setup
 * loads which leaves were there, adds those grown since the saved time at random free places, and
 * then hands each leaf its state and the tap callback. A tap hides the leaf, tells the prop about
 * it and saves everything, so nothing is written on a visit without a tap.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Leaves that hang in a row. Whoever picks one finds another there some minutes later, on the next visit.</summary>
public sealed class PropComponent_OlmekLeafMain : PropPartMonoComponent
{
    const string LEAF_SAVE_VERSION = "lsv", LAST_SPAWN_TIME = "lst", SPAWN_POSITION_PREFIX = "spp";
    const string _currentSaveVersion = "1";

    public List<OlmekLeafSet> _leaves = [];
    public int _startupCount = 5, _spawnMinute = 1;
    public string _onTapMsg = "", _onDropPrefix = "", _onPropPartMsgPrefix = "";

    cPropPart _propPart = null!;
    bool _isFreshStart;
    int _currentSpawnedCount;
    DateTime _save_LastSpawnTime;
    bool[] _save_leaves = [];

    public override void Setup(cPropPart partComponent)
    {
        _propPart = partComponent;
        LoadLastCookies();
        SpawnLeaf();
        LoadLeaf();
    }

    public override void OnUpdate(float deltaTime) { }

    static string LeafKey(int index) => $"{SPAWN_POSITION_PREFIX}_{index}";

    void LoadLastCookies()
    {
        // Stays true only if no leaf has a saved state, which makes this the first visit.
        _isFreshStart = true;
        _currentSpawnedCount = 0;
        _save_leaves = new bool[_leaves.Count];
        _save_LastSpawnTime = PlayerStageRecord.GetCachedDate(LAST_SPAWN_TIME, DeviceClock.Now);
        for (var i = 0; i < _leaves.Count; i++)
        {
            if (!PlayerStageRecord.ContainCache(LeafKey(i))) continue;
            (_isFreshStart, _save_leaves[i]) = (false, PlayerStageRecord.GetCachedBBoolean(LeafKey(i)));
        }
    }

    void SpawnLeaf()
    {
        if (_isFreshStart)
        {
            Array.Fill(_save_leaves, true, 0, Math.Min(_startupCount, _leaves.Count));
            return;
        }
        // With 10 minutes per leaf and a saved time of 12:00, a visit at 12:25 finds 2 grown. The
        // number of leaves is the limit, which also ends the count when _spawnMinute is 0.
        var grown = 0;
        while (grown < _leaves.Count && _save_LastSpawnTime.AddMinutes((grown + 1) * _spawnMinute) <= DeviceClock.Now) grown++;
        for (; grown > 0; grown--)
        {
            var hidden = Enumerable.Range(0, _leaves.Count).Where(i => !_save_leaves[i]).ToList();
            if (hidden.Count == 0) return;
            _save_leaves[Chance.Of(hidden)] = true;
            // Counts only leaves that found a place, since SetLastSpawnTime moves the clock on by
            // this number.
            _currentSpawnedCount++;
        }
    }

    void LoadLeaf() { foreach (var (i, leaf) in _leaves.Index()) leaf.Init(_save_leaves[i], OnTap); }

    public void OnTap(OlmekLeafSet set)
    {
        var index = _leaves.IndexOf(set);
        if (index < 0 || !_save_leaves[index]) return;
        // Must come before the leaf is marked as gone, because it asks whether all were still
        // there.
        SetLastSpawnTime();
        _save_leaves[index] = false;
        set.owner.Get<Animator>()?.SetTrigger("End");
        _propPart.monoMessageToPart = _onTapMsg;
        _propPart.Prop.Trigger($"{_onDropPrefix}{index + 1}");
        _propPart.TellProp($"{_onPropPartMsgPrefix}{index + 1}");
        SaveLeaves();
    }

    /// <summary>Time that has begun for the next leaf still counts; while none was missing, nothing grew.</summary>
    void SetLastSpawnTime()
    {
        // In the example of 12:00 and 2 grown leaves, the time becomes 12:20, so the 5 minutes
        // since then are kept. The count is then cleared, so that a second tap doesn't add them
        // again.
        _save_LastSpawnTime = _isFreshStart || _save_leaves.All(shown => shown)
            ? DeviceClock.Now : _save_LastSpawnTime.AddMinutes(_currentSpawnedCount * _spawnMinute);
        (_isFreshStart, _currentSpawnedCount) = (false, 0);
    }

    void SaveLeaves()
    {
        PlayerStageRecord.CacheSaveDate(LAST_SPAWN_TIME, _save_LastSpawnTime);
        foreach (var (i, shown) in _save_leaves.Index()) PlayerStageRecord.CacheSaveBoolean(LeafKey(i), shown);
        PlayerStageRecord.CacheSaveString(LEAF_SAVE_VERSION, _currentSaveVersion);
    }
}

public sealed class OlmekLeafSet : Behaviour
{
    public Collider? _tapReactCollider;
    Action<OlmekLeafSet>? _OnTapCallback;

    public void Init(bool isActive, Action<OlmekLeafSet> onTapCallback)
    {
        owner.SetActive(isActive);
        // A hidden leaf gets no handlers, as none grows back during a visit. They are added, not
        // replaced, so a second call for a shown leaf would report each tap more than once.
        if (!isActive) return;
        PrepareTapReactor();
        _OnTapCallback += onTapCallback;
    }

    void PrepareTapReactor() { if (_tapReactCollider is { } area) area.owner.GetOrAdd<TapReactor>().React += OnTap; }
    public void OnTap(Vector3 tapPos) => _OnTapCallback?.Invoke(this);
}
