/*
 * Throws balls that pay when a fitting item hits them. PickShootType draws a throw and sets the
 * animator's trigger, and OnShoot later spawns from the hands that this throw uses; SpawnBall
 * places a ball before Setup gives it speed and gravity. The ball moves itself until its first
 * collision and then hands its velocity to the physics body. OnAttributesReaction pays for a hit
 * and removes the ball.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Sends balls into the air, from the left, the right or both hands. Its animation says when.</summary>
public sealed class NuvLacrosseThrower : Behaviour
{
    public enum ShootType { Shoot_L, Shoot_R, Shoot_Down, Shoot_Up, ALL }

    public Template SpawnObject = null!;
    public SceneObject ShootPointL = null!, ShootPointR = null!;
    public Vector2 LaunchPowerRange = new(8, 15);
    public Vector3 Gravity;
    public Animator ThrowerAnimator = null!;
    public List<ShootType> AvailableShootTypes = [];

    public ShootType currentShootType { get; set; }

    public void PickShootType()
    {
        if (AvailableShootTypes.Count == 0) return;
        currentShootType = Chance.Of(AvailableShootTypes);
        // The name of the enum value is the name of the trigger, so the two have to be renamed
        // together.
        ThrowerAnimator.SetTrigger($"{currentShootType}");
    }

    public void OnShoot()
    {
        // Shoot_Down and Shoot_Up stand in both tests, so they send a ball from each hand.
        if (currentShootType is ShootType.Shoot_L or ShootType.Shoot_Down or ShootType.Shoot_Up) SpawnBall(ShootPointL);
        if (currentShootType is ShootType.Shoot_R or ShootType.Shoot_Down or ShootType.Shoot_Up) SpawnBall(ShootPointR);
    }

    public void SpawnBall(SceneObject spawnPoint)
    {
        var ball = SpawnObject.Make<NuvLacrosseBall>();
        (ball.owner.worldPosition, ball.owner.worldRotation) = (spawnPoint.worldPosition, spawnPoint.worldRotation);
        var up = Vector3.Transform(Vector3.UnitY, spawnPoint.worldRotation);
        ball.Setup(up * Chance.Range(LaunchPowerRange.X, LaunchPowerRange.Y), Gravity);
        spawnPoint.SetActive(true);
    }
}

/// <summary>In the air for a moment. Whoever hits it there is paid.</summary>
public sealed class NuvLacrosseBall : Behaviour, ICollision
{
    const float Life = 2;

    public List<PropAction.PropActionAttribute> ReactToAttributes = [];
    public Body body = null!;
    public SimpleShootReactor? _shootReactor;
    public int _ideaPoint = 1;
    public Vector2 _rotatePower = new(-1, 1);

    Vector3 _velocity, _gravity;
    bool _impacted;

    public void Setup(Vector3 velocity, Vector3 gravity)
    {
        _velocity = velocity;
        _gravity = gravity;
        _impacted = false;
        float Spin() => Chance.Range(_rotatePower.X, _rotatePower.Y);
        body.AddSpin(new(Spin(), Spin(), Spin()));
        // Counts from the throw; a collision doesn't prolong it.
        owner.DestroyIn(Life);
        _shootReactor?.Setup(OnAttributesReaction);
    }

    protected override void Frame()
    {
        if (_impacted) return;
        // Speed first, then place: from 10 upwards with a gravity of -10, a step of 0.1 seconds
        // gives a speed of 9 and a move of 0.9.
        _velocity += _gravity * Host.Current.delta;
        owner.worldPosition += _velocity * Host.Current.delta;
    }

    /// <summary>From here on it is a ball like any other.</summary>
    void ICollision.CollisionEnter(Contact contact)
    {
        if (_impacted) return;
        body.frozen = Freeze.None;
        // The body goes on with the speed of the flight, and _impacted then keeps Frame from
        // moving the ball as well.
        body.velocity = _velocity;
        _impacted = true;
    }

    public void OnAttributesReaction(SimpleAttributeReaction reaction)
    {
        if (!ItemAttributesChecker.CheckReact(reaction.ItemAttributes, ReactToAttributes)) return;
        // The hit uses up the item and records it as lost. For one that is already released this
        // is skipped, but the hit still pays.
        if (reaction.Item is { Released: false } item)
        {
            Pool.ReleaseEntity(item.Entity);
            PlayerActionRecord.RecordShootItemLost(reaction.ItemName);
        }
        SimpleAdventureSystem.GetPoint(owner.worldPosition, _ideaPoint);
        owner.Destroy();
    }
}
