/*
 * Lets a ball be shot at a goal. A tap becomes two angles, Kick turns dirIndicate to them and
 * pushes the ball along its forward direction, and OnUpdate brings the ball back after 3 seconds.
 * The buttons change the same angles in steps, or kick with a curl that PhysicsStep adds during
 * the flight.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A ball and a goal: a tap on the goal says where it shall fly.</summary>
public sealed class Brennick_FootBallGoalSetController : PropPartMonoComponent
{
    const float Power = 15, Widest = 50, Lowest = 10, AimStep = 10, Curl = 20, FlightSeconds = 3;

    public Engine.Body footBall = null!;
    public SceneObject initFootballPos = null!, dirIndicate = null!;
    public SceneObject? detectClickObject, clickPosCheckObject;
    public float maxDetectX = 1, minDetectX = -1, maxDetectY = 1, minDetectY, maxUpDownAngle = 80;
    float shootTimeCount;
    Vector3 pendDir;

    public bool shoot { get; private set; }
    public float leftRightAngle { get; private set; }
    public float upDownAngle { get; private set; } = Lowest;

    public override void Setup(cPropPart partComponent)
    {
        // Without both objects a tap cannot be heard or measured, so nothing is set up.
        if (detectClickObject is null || clickPosCheckObject is null) return;
        detectClickObject.GetOrAdd<TapReactor>().React += ClickToShoot;
        ResetFootBall();
    }

    public override void OnUpdate(float deltaTime)
    {
        // The time counts only while a shot is under way, as the first test cuts off the second.
        if (!shoot || (shootTimeCount += deltaTime) <= FlightSeconds) return;
        OnRetryButtonClicked();
    }

    /// <summary>
    /// The curl adds 20 units a second of sideways speed for each second; a straight shot has none.
    /// </summary>
    protected override void PhysicsStep() { if (shoot && pendDir != default) footBall.velocity += pendDir * (Curl * Host.PhysicsSeconds); }

    public void ClickToShoot(Vector3 tapPosition)
    {
        // Set in world space and read back as a local position, to compare with the bounds.
        clickPosCheckObject!.worldPosition = tapPosition;
        var at = clickPosCheckObject.position;
        // From -50 to 50 degrees: with bounds -1 and 1, X 0.5 is part 0.75 and gives 25.
        leftRightAngle = Part(at.X, minDetectX, maxDetectX) * 2 * Widest - Widest;
        // From 10 degrees to the maximum: halfway up, with 80 as the maximum, gives 45.
        upDownAngle = Part(at.Y, minDetectY, maxDetectY) * (maxUpDownAngle - Lowest) + Lowest;
        OnClickFinalConfirm();
    }

    /// <summary>
    /// Places outside count as the nearest edge, and a range without width gives 0 instead of a
    /// division by zero.
    /// </summary>
    static float Part(float value, float low, float high) => high > low ? Math.Clamp((value - low) / (high - low), 0, 1) : 0;

    public void UpdateDirectionIndicate() => dirIndicate.angles = new(-upDownAngle, leftRightAngle, 0);

    /// <summary>
    /// A kick during a flight pushes the ball on from where it is and starts the 3 seconds again.
    /// </summary>
    void Kick(Vector3 curve)
    {
        UpdateDirectionIndicate();
        pendDir = curve;
        shoot = true;
        shootTimeCount = 0;
        footBall.AddImpulse(dirIndicate.forward * Power);
        SoundManager.Play2DSound("Audio/Hit");
    }

    void Turn(float sideways, float upwards)
    {
        leftRightAngle = Math.Clamp(leftRightAngle + sideways, -Widest, Widest);
        upDownAngle = Math.Clamp(upDownAngle + upwards, Lowest, maxUpDownAngle);
        UpdateDirectionIndicate();
    }

    public void OnClickTurnUp() => Turn(0, AimStep);
    public void OnClickTurnDown() => Turn(0, -AimStep);
    public void OnClickRotateToRight() => Turn(AimStep, 0);
    public void OnClickRotateToLeft() => Turn(-AimStep, 0);
    public void OnClickFinalConfirm() => Kick(default);

    // Steps of an older way to aim. Buttons may still call them.
    public void OnClickTurnLRConfirm() { }
    public void OnClickRotateUDConfirm() { }
    public void OnClickRotatePowerUp() { }
    public void OnClickRotatePowerDown() { }

    /// <summary>
    /// The order within Cross sets the side: with up on Y and forward on Z this is +X, and the
    /// other kick gets -X.
    /// </summary>
    public void OnClickLeftRotateKick() => Kick(Vector3.Cross(dirIndicate.up, dirIndicate.forward));
    public void OnClickRightRotateKick() => Kick(Vector3.Cross(dirIndicate.forward, dirIndicate.up));

    public void OnRetryButtonClicked()
    {
        // Also ends the curl, as PhysicsStep looks at shoot.
        shoot = false;
        ResetFootBall();
    }

    public void ResetFootBall()
    {
        // Cleared so that the ball does not roll on from its starting place.
        footBall.velocity = footBall.angularVelocity = default;
        footBall.owner.worldPosition = initFootballPos.worldPosition;
        footBall.owner.angles = default;
    }
}
