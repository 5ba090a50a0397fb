using System.Numerics;

namespace Streetlore;

/// <summary>Brings in the big worry of a stage as soon as it is awake: who it is, where it is weak, and what it can't resist.</summary>
public sealed class BossEntrance : ShortFilm
{
    const float Seconds = 3.9f, WayBack = 0.7f, QuickWayBack = 0.25f;
    const string Mark = "props/WeakHere", Move = "Enter";

    /// <summary>The last stage in which somebody has come in: who tries it once more wants to play.</summary>
    static string? _lastStage;

    public VirtualCamera eye = null!;

    readonly List<SceneObject> _marks = [];
    string? _helps;
    cMonster? _worry;
    bool _isKnown;

    public override void Setup(cPropPart partComponent)
    {
        _helps = mStageStory.Of(partComponent).helps;
        _isKnown = Stage == _lastStage;
    }

    static string Stage => $"{ViewModel.PlayerID} {mAdventureData.CurrentAdventureData?.name}";

    /// <summary>Only told while play runs: nobody comes in behind a banner or a tip.</summary>
    public override void OnUpdate(float deltaTime)
    {
        if (_isKnown) return;
        _worry = cMonster.bigWorry;
        if (_worry is null) return;
        _isKnown = true;
        _lastStage = Stage;
        FilmUI.Instance?.Introduce(_worry.bp.displayName.GetValue(), _helps, Stop);
        eye.blendSeconds = WayBack;
        eye.owner.SetActive(true);
        Follow(_worry.core);
        LookThere(_worry.core);
        foreach (var area in _worry.core.monsterDamgeArea) Show(area.owner, BeforeIt(area.bounds.middle));
        foreach (var spot in _worry.core.owner.FirstWithin<MonsterWeakPoints>()?.weakPointParentList ?? []) Show(spot, spot.worldPosition);
        _worry.core.actor?.SetTrigger(Move);
        Play(Seconds);
    }

    /// <summary>Its own body would hide the mark.</summary>
    Vector3 BeforeIt(Vector3 middle) => middle + (eye.owner.worldPosition - middle).Unit() * 0.45f;

    void Show(SceneObject spot, Vector3 place)
    {
        Scenes.Instantiate(Mark, spot).Completed += load =>
        {
            if (load.made is not { } mark) return;
            if (!isPlaying) mark.Destroy();
            else
            {
                mark.worldPosition = place;
                _marks.Add(mark);
            }
        };
    }

    protected override void Watch(float left)
    {
        if (_worry is { Released: false } && _worry.core.IsAlive()) Follow(_worry.core);
        if (left < WayBack) eye.owner.SetActive(false);
    }

    static Vector3 MiddleOf(MonsterCore worry) => (worry.owner.worldPosition + worry.uiPos.worldPosition) / 2;

    /// <summary>Before its face, as far away as it is big, wherever it goes.</summary>
    void Follow(MonsterCore worry)
    {
        const float Nearest = 2.8f, Sizes = 2.4f, Tall = 3, AboveItsName = 0.4f;
        var middle = MiddleOf(worry);
        var size = Vector3.Distance(worry.owner.worldPosition, worry.uiPos.worldPosition);
        var way = AdventurePlayerCameraController.Instance.eye.worldPosition - middle;
        eye.owner.worldPosition = middle + way.Unit() * MathF.Max(Nearest, size * Sizes);
        eye.owner.LookAt(middle - Vector3.UnitY * (MathF.Max(0, Tall - size) * AboveItsName));      // small ones would stand behind it
    }

    /// <summary>Play begins with the worry before one's eyes.</summary>
    static void LookThere(MonsterCore worry)
    {
        var look = AdventurePlayerCameraController.Instance;
        look.SetLockingDirection(SceneObject.Angles(SceneObject.Towards(MiddleOf(worry) - look.eye.worldPosition)));
    }

    protected override void Stopped()
    {
        if (eye.owner.active) eye.blendSeconds = QuickWayBack;
        eye.owner.SetActive(false);
        foreach (var mark in _marks) if (mark.IsAlive()) mark.Destroy();
        _marks.Clear();
    }
}
