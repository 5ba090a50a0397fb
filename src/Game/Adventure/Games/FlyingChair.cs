/*
 * Runs a game in which five crackers are thrown on the ground around a chair or on the chair
 * itself, and a tap then fires them. Throws fill two lists, and the tap counts only when they hold
 * five together. PresentBurst then leads through the show: it turns the camera, lights the fuses,
 * calls BurstOut, waits for the chair to stop and counts up the score. Blast works out the flight
 * from the places of the crackers alone. Setup comes first, as it connects the reactors and holds
 * the chair still.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Five crackers around a chair and on it, a detonator, and a measured flight.</summary>
public sealed class Quorvel_Controller : PropPartMonoComponent
{
    const int Bombs = 5;
    const float Force = 2.5f, MinForce = 0.5f, MaxEffectDistance = 3, MinEffectDistance = 0.1f;
    const float TurnSeconds = 1.5f, CountSeconds = 2, LongestFlight = 12;
    /// <summary>So slow it lies still, and so low it has left the scene.</summary>
    const float Rests = 0.5f, Lost = -3;
    const string IsBomb = "Quorvel_Bomb";

    public Collider clickToAction = null!;
    public List<SceneObject> bombRefactorGround = [], chairRefactorGround = [];
    public Engine.Body theChair = null!;
    public SceneObject chairCenterPos = null!;
    public Template bombModal = null!;

    readonly List<SceneObject> _setBombOnChair = [], _setBombOnGround = [];
    bool _bombActived;

    int Placed => _setBombOnChair.Count + _setBombOnGround.Count;
    IEnumerable<SceneObject> AllBombs => _setBombOnChair.Concat(_setBombOnGround);
    /// <summary>
    /// Looked up anew on each use; a bomb whose model has no such component is left out.
    /// </summary>
    IEnumerable<Quorvel_BombAnimationController> Crackers
        => AllBombs.Select(bomb => bomb.FirstWithin<Quorvel_BombAnimationController>()).OfType<Quorvel_BombAnimationController>();
    bool IsFlying => theChair.velocity.Length() > Rests && theChair.owner.worldPosition.Y > Lost;

    public override void Setup(cPropPart partComponent)
    {
        foreach (var ground in bombRefactorGround) ground.GetOrAdd<ThrowReactor>().React += OnInstallBombOnGround;
        foreach (var seat in chairRefactorGround) seat.GetOrAdd<ThrowReactor>().React += OnInstallBombOnChair;
        clickToAction.owner.GetOrAdd<TapReactor>().React += OnClickTrigger;
        theChair.kinematic = true;
    }

    public override void OnUpdate(float deltaTime) { }

    public void OnInstallBombOnGround(cPickingItem item, Vector3 hitAt, Vector3 normal) => Install(item, hitAt, normal, _setBombOnGround);
    /// <summary>
    /// Prefers the place of the thrown item itself and falls back on the point of impact when it
    /// has no controller.
    /// </summary>
    public void OnInstallBombOnChair(cPickingItem item, Vector3 hitAt, Vector3 normal)
        => Install(item, item.pickItemController?.owner.worldPosition ?? hitAt, normal, _setBombOnChair);

    void Install(cPickingItem item, Vector3 at, Vector3 normal, List<SceneObject> where)
    {
        // Stands before the item is recorded as lost and released, so a throw that does not count
        // uses nothing up.
        if (Placed >= Bombs || !item.itemData.itemAttributes.ContainsKey(IsBomb)) return;
        PlayerActionRecord.RecordShootItemLost(item.itemData.pickingItemName);
        var bomb = new SceneObject("bomb") { worldPosition = at, worldRotation = Directions.UpTo(normal) };
        bombModal.Make(bomb);
        where.Add(bomb);
        // An item that is already released must not be given back a second time.
        if (!item.Released) Pool.ReleaseEntity(item.Entity);
        flagSceneEvenet.Raise("ToSceneSignalFrom_BombSet", "SetBomb");
    }

    public void OnClickTrigger(Vector3 tapPosition)
    {
        // _bombActived is not set back here, so the chair flies once.
        if (_bombActived || Placed < Bombs) return;
        _bombActived = true;
        StartRoutine(PresentBurst());
    }

    /// <summary>
    /// Install gives the crackers no parent, so they are removed by hand. Some may already have
    /// gone with the chair, hence the test.
    /// </summary>
    protected override void Destroyed() { foreach (var bomb in AllBombs) if (bomb.IsAlive()) bomb.Destroy(); }

    IEnumerator PresentBurst()
    {
        AdventureSceneCore.StartEvent();
        flagSceneEvenet.Raise("ToSceneSignalFrom_EngineStart", "EngineStart");
        var eye = MainCamera.Instance.owner;
        // Taken before the camera is detached: its parent and first direction are needed to put it
        // back after the flight.
        var (home, ahead, chair) = (eye.parent, eye.forward, (chairCenterPos.worldPosition - eye.worldPosition).Unit());
        eye.SetParentInPlace(null);
        yield return Look(eye, ahead, chair);
        foreach (var cracker in Crackers) cracker.Triggier();
        yield return Wait.Seconds(1);
        BurstOut();
        yield return null;
        // Ends when the chair lies still or has fallen below the scene, and after 12 seconds at
        // the latest, so a chair that rolls on cannot hold up the score.
        for (var flight = 0f; flight < LongestFlight && IsFlying; flight += Host.Current.delta) yield return null;
        yield return Wait.Seconds(1);
        yield return Look(eye, chair, ahead);
        eye.SetParentInPlace(home);
        AdventureSceneCore.EndEvent();
        VogECS_Core.CallToPauseGameLogic();
        // Hundredths of a unit along world X, counted from the world's origin and rounded down:
        // 3.456 gives 345, and -0.5 gives -50.
        var score = (int)MathF.Floor(100 * theChair.owner.worldPosition.X);
        cAdventureScene.Instance.score += score;
        for (var time = Host.Current.delta; time < CountSeconds; time += Host.Current.delta)
        {
            Hud.Root?.UpdateScore((int)MathF.Floor(score * Ease.InOutExpo.Shape(time / CountSeconds)));
            yield return null;
        }
        // The loop stops short of its 2 seconds, so its last number may be below the full score.
        Hud.Root?.UpdateScore(score);
        yield return Wait.Seconds(0.5f);
        Hud.Root?.EndGame();
        VogECS_Core.ForceResumeFromPauseGame();
    }

    static IEnumerator Look(SceneObject eye, Vector3 from, Vector3 to)
    {
        // An empty direction gives nothing to face, so the camera then stays as it was.
        var (start, end) = (SceneObject.Towards(from), to == default ? SceneObject.Towards(from) : SceneObject.Towards(to));
        for (var time = 0f; time < TurnSeconds;)
        {
            // Added before the turn is worked out, so the last step has a share of 1 and ends
            // exactly on the goal.
            time += Host.Current.delta;
            eye.worldRotation = Quaternion.Slerp(start, end, Ease.InOutExpo.Shape(MathF.Min(time / TurnSeconds, 1)));
            yield return null;
        }
    }

    /// <summary>
    /// How fast a chair leaves, and how it spins in radians: crackers on the ground push it away from them, and those on the
    /// chair forwards, the more evenly they lie the further.
    /// </summary>
    public static (Vector3 Velocity, Vector3 Spin) Blast(Vector3 centre, IReadOnlyCollection<Vector3> onGround,
        IReadOnlyCollection<Vector3> onChair)
    {
        // Even without help from the ground the chair hops up by 1.
        var velocity = Vector3.UnitY;
        foreach (var way in onGround.Select(bomb => centre - bomb))
        {
            // Full force up to 0.1 away, none from 3 on, and even in between: at 1.55 it is half,
            // 1.25.
            var force = Force * Math.Clamp((MaxEffectDistance - way.Length()) / (MaxEffectDistance - MinEffectDistance), 0, 1);
            // MinForce is added even out of reach. The cracker at 1.55 gives 1.75 away from itself
            // and 1.25 upwards.
            velocity += way.Unit() * (force + MinForce) + Vector3.UnitY * force;
        }
        // Each cracker adds a direction of length 1, so those on opposite sides cancel out.
        var lean = onChair.Aggregate(Vector3.Zero, (sum, bomb) => sum + (centre - bomb).Unit());
        // Five in balance give 2.5 × 5 = 12.5 forwards. With lean.Z and lean.Y both at 1 half of
        // that is left, and with both at 2 or more nothing.
        var push = (2 - (MathF.Min(MathF.Abs(lean.Z) * 0.5f, 1) + MathF.Min(MathF.Abs(lean.Y) * 0.5f, 1))) * 0.5f * Force * onChair.Count;
        // The same lean that costs distance makes the chair spin, about Y and Z. BurstOut turns
        // the radians into degrees for the body.
        return (velocity + Vector3.UnitX * push, new(0, Force * 7 * lean.Z, Force * 10 * lean.Y));
    }

    public void BurstOut()
    {
        static Vector3[] Places(List<SceneObject> bombs) => [.. bombs.Select(bomb => bomb.worldPosition)];
        var (velocity, spin) = Blast(chairCenterPos.worldPosition, Places(_setBombOnGround), Places(_setBombOnChair));
        foreach (var cracker in Crackers.ToList()) cracker.BurstOut();
        // From here on they belong to the chair, while the next line hides them all.
        foreach (var bomb in _setBombOnGround) bomb.SetParentInPlace(theChair.owner);
        foreach (var bomb in AllBombs) bomb.SetActive(false);
        // Setup made the chair kinematic; it is set free before it gets its speed.
        theChair.kinematic = false;
        (theChair.velocity, theChair.angularVelocity) = (velocity, spin * (180 / MathF.PI));
    }
}

/// <summary>The fuse of a cracker, and its end.</summary>
public sealed class Quorvel_BombAnimationController : Behaviour
{
    public Animator? anim;
    public Template? effect;
    public float fxTime = 5;

    public void Setup() { }
    public void Triggier() => anim?.SetTrigger("Trigger");

    public void BurstOut() => effect?.ShowAt(owner.worldPosition, fxTime);
}
