using System.Numerics;

namespace Engine;

/// <summary>Walks its object to a target, around what stands in the way. Without a <see cref="PathGrid"/> it goes straight.</summary>
public class PathFollower : Behaviour
{
    /// <summary>What <see cref="destination"/> is while there is nowhere to go.</summary>
    public static readonly Vector3 Nowhere = new(float.PositiveInfinity);

    /// <summary>Holds all of them still, as long as their game runs.</summary>
    public static bool isPaused { get => _paused is not null && _paused == Host.Current; set => _paused = value ? Host.Current : null; }
    static Host? _paused;

    /// <summary>Someone or something to walk to, wherever it goes.</summary>
    public SceneObject? target;
    public bool canMove = true;
    /// <summary>Stands for a moment and keeps its target.</summary>
    public bool isStopped;
    /// <summary>Metres and degrees a second.</summary>
    public float maxSpeed = 3, rotationSpeed = 360;
    public float radius = 0.3f, height = 1.6f;
    /// <summary>It has arrived when it is as near as this.</summary>
    public float endReachedDistance = 0.2f;
    /// <summary>The ground on which it stands.</summary>
    public List<int> ground = [14, 16, 19];
    /// <summary>Hears by its "Move" and "MoveSpeed" whether it walks.</summary>
    public Animator? animator;
    public Calls reached = new();

    readonly List<Vector3> _corners = [];
    Vector3 _destination = Nowhere;
    float _searched = float.NegativeInfinity;
    bool _isThere = true, _isNew;

    public Vector3 destination
    {
        get => _destination;
        set
        {
            if (_destination == value) return;
            (_destination, _isNew, _isThere) = (value, true, !float.IsFinite(value.X + value.Y + value.Z));
            if (_isThere) _corners.Clear();
        }
    }

    /// <summary>Walks to the object of this name in its scene.</summary>
    public void GoTo(string name)
    {
        var root = owner;
        while (root.parent is not null) root = root.parent;
        target = root.Find(name);
    }

    /// <summary>Forgets where it was going.</summary>
    public void Stop() => (target, destination) = (null, Nowhere);

    /// <summary>It has a target and has not come to the end of its way.</summary>
    public bool isOnTheWay => !_isThere;
    /// <summary>It looks where it walks. One that does not keeps its eyes on something, and may walk backwards.</summary>
    protected virtual bool looksAhead => true;
    /// <summary>Metres a second, as it went last.</summary>
    public Vector3 velocity { get; private set; }

    const float SearchSeconds = 1, Patience = 0.1f;

    /// <summary>Told once at the end of the way, also when it ends before the target because nothing leads there.</summary>
    public virtual void OnTargetReached() => reached.Run();

    protected override void Enabled() => _searched = float.NegativeInfinity;

    protected override void Frame()
    {
        Move(Host.Current.delta);
        if (animator is null) return;
        animator.SetBool("Move", velocity != default);
        animator.SetNumber("MoveSpeed", maxSpeed);
    }

    /// <summary>Goes on for some time.</summary>
    protected void Move(float seconds)
    {
        velocity = default;
        if (target is not null) destination = target.IsAlive() ? target.worldPosition : Nowhere;
        if (isPaused || !canMove || isStopped || _isThere || seconds <= 0) return;
        var isDue = Host.Current.time - _searched >= (_isNew ? Patience : SearchSeconds);   // who hunts gets another target in every frame
        if (isDue || _corners.Count == 0) Search();
        var (start, left) = (owner.worldPosition, maxSpeed * seconds);
        var at = start;
        while (_corners.Count > 0)
        {
            var way = (_corners[0] - at) with { Y = 0 };
            var far = way.Length();
            if (_corners.Count == 1 && far <= endReachedDistance) { _corners.Clear(); break; }
            if (far > left) { at += way * (left / far); break; }
            at += way;
            left -= far;
            _corners.RemoveAt(0);
        }
        if (at != start)
        {
            if (looksAhead) Turn(at - start, seconds);
            at = OnGround(at);
            owner.worldPosition = at;
            velocity = (at - start) / seconds;
        }
        if (_corners.Count > 0) return;
        _isThere = true;
        OnTargetReached();
    }

    void Search()
    {
        (_searched, _isNew) = (Host.Current.time, false);
        if (PathGrid.Current is { } grid) grid.FindPath(owner.worldPosition, _destination, _corners);
        else
        {
            _corners.Clear();
            _corners.Add(_destination);
        }
    }

    /// <summary>Turns around the vertical towards a way, as far as the time allows.</summary>
    protected void Turn(Vector3 way, float seconds)
    {
        if (way.X * way.X + way.Z * way.Z < 1e-10f) return;
        var wanted = MathF.Atan2(way.X, way.Z) * (180 / MathF.PI);
        var now = SceneObject.Angles(owner.worldRotation).Y;
        var off = MathF.IEEERemainder(wanted - now, 360);
        var most = rotationSpeed * seconds;
        owner.worldRotation = SceneObject.Turn(new(0, now + Math.Clamp(off, -most, most), 0));
    }

    Vector3 OnGround(Vector3 at)
    {
        var mask = 0;
        foreach (var layer in ground) mask |= 1 << layer;
        return Physics.Raycast(new(at + new Vector3(0, 1, 0), -Vector3.UnitY), out var hit, 3, mask, triggers: false) ? hit.point : at;
    }
}
