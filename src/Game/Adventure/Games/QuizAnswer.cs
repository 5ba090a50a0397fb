/*
 * Runs one answer board of a quiz: its text, its place and the ways to hit it. The controller
 * calls Setup once on a new board, then SetAnswer for each question that uses it. Shots, throws
 * and taps all end in ChooseAnswer, which reports the board only while it is active. Active and
 * visible are separate states, so a chosen board can still be seen when it takes no more hits.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>One answer of a quiz: it hangs in a column, or flies along one of its paths.</summary>
public sealed class QuizGameAnswer : Behaviour
{
    /// <summary>Is moved when the board gets its place.</summary>
    public SceneObject ParentObject = null!;
    public bool _isShootable, _isThrowable, _isClickable;
    /// <summary>A capsule along the board.</summary>
    public Collider? _answerCollider;
    public Text _UiText = null!;
    public CanvasGroup _UiAnswerGroup = null!;
    public CanvasRect _UiBase = null!;
    public float _widthToColliderRatio = 0.005f, _height = 0.5f;
    /// <summary>Where it may hang: each range goes from X to Y.</summary>
    public Vector2 _xPosRange, _yPosRange, _zPosRange, _pathSpeedRange = Vector2.One;
    public SceneObject? _pathMain;
    public List<SimplePathFollower> _paths = [];

    QuizGameController _questionController = null!;
    ShootReactor? _shootReactor;
    ThrowReactor? _throwReactor;
    TapReactor? _tapReactor;
    bool _isMoving;
    int _answerIndex;

    public bool IsActive { get; private set; }

    public void Setup(QuizGameController questionGameController, bool isMoving)
    {
        (_questionController, _isMoving) = (questionGameController, isMoving);
        if ((_shootReactor = Reactor<ShootReactor>()) is not null) _shootReactor.React += OnShoot;
        if ((_throwReactor = Reactor<ThrowReactor>()) is not null) _throwReactor.React += OnThrow;
        if ((_tapReactor = Reactor<TapReactor>()) is not null) _tapReactor.React += OnTap;
        ToggleActive(false);
        ToggleVisible(false);
    }

    /// <summary>
    /// Prefers a reactor on the board itself, else takes or adds one on the collider's object. With
    /// neither the result is null, and Setup leaves that way of hitting unconnected.
    /// </summary>
    T? Reactor<T>() where T : Behaviour, new() => owner.Get<T>() ?? _answerCollider?.owner.GetOrAdd<T>();

    public void OnShoot(NervousBullet bullet, Vector3 hitPos) { if (_isShootable) ChooseAnswer(); }
    public void OnThrow(cPickingItem item, Vector3 hitPos, Vector3 hitNormal) { if (_isThrowable) ChooseAnswer(); }
    public void OnTap(Vector3 tapPos) { if (_isClickable) ChooseAnswer(); }
    void ChooseAnswer() { if (IsActive) _questionController.AnswerChosen(this); }

    public void SetAnswer(string answerString, int answerIndex)
    {
        _UiText.text = answerString;
        // Must be set before the board is placed, since its place in the column depends on it.
        _answerIndex = answerIndex;
        RandomPostion();
        RandomSelectPath();
        // Marks the board as taken, so that the controller's search for a free one passes it by.
        // It stays unseen until the controller shows it.
        ToggleActive(true);
    }

    /// <summary>Those that fly begin anywhere; the others hang in a column.</summary>
    void RandomPostion()
    {
        static float In(Vector2 range) => Chance.Range(range.X, range.Y);
        static float Middle(Vector2 range) => (range.X + range.Y) / 2;
        // In the column, with a top of 2 and a height of 0.5, answer 0 hangs at 2 and answer 3 at
        // 0.5.
        ParentObject.position = _isMoving ? new(In(_xPosRange), In(_yPosRange), In(_zPosRange))
            : new(Middle(_xPosRange), _yPosRange.Y - _height * _answerIndex, Middle(_zPosRange));
    }

    void RandomSelectPath()
    {
        if (_paths.Count == 0) return;
        var (drawn, speed) = (Chance.Next(_paths.Count), Chance.Range(_pathSpeedRange.X, _pathSpeedRange.Y));
        foreach (var (i, path) in _paths.Index())
        {
            path.owner.SetActive(i == drawn);
            path.speed = speed;
        }
    }

    public void ToggleActive(bool isEnable)
    {
        IsActive = isEnable;
        if (_answerCollider is not null) _answerCollider.enabled = isEnable;
        _pathMain?.SetActive(isEnable && _isMoving);
    }

    public void ToggleVisible(bool isEnable) => _UiAnswerGroup.alpha = isEnable ? 1 : 0;
    public void ResizeCollider()
    {
        // A board 200 wide at a ratio of 0.005 gets a length of 1. The controller waits a frame
        // before calling this, so that the width is known.
        if (_answerCollider is { } area) area.size = area.size with { Y = _widthToColliderRatio * _UiBase.width };
    }
}
