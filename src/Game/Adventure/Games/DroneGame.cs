/*
 * Runs a small game in which a drone, steered by held buttons, has to touch a ball that jumps to a
 * new place after each catch. The button handlers only set flags; OnUpdate turns them into one
 * request, moves the drone and then tests its distance from the ball. The start button opens a
 * round through Play, and the fifth catch or the end button closes it the same way. Setup has to
 * come first, since it connects the start button and puts everything in its resting state.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>A toy drone, flown by buttons that are held, that catches balls in its corner of the scene.</summary>
public sealed class Prop_DroneGameController : PropPartMonoComponent
{
    /// <summary>What comes first counts when several buttons are held.</summary>
    public enum DroneMovementRequest { None, Up, Down, Forward, Backward, LeftRotate, RightRotate }

    /// <summary>
    /// The catch that brings the score to this number ends the round.
    /// </summary>
    const int LastBall = 5;

    public SceneObject zone = null!, droneReference = null!, droneSpawnPoint = null!, zoneEdgePresent = null!, ballReference = null!;
    public float zoneMinX = -2, zoneMaxX = 2, zoneMinZ = -2, zoneMaxZ = 2, zoneHeight = 3, minBallHeight = 0.5f, maxBallHeight = 2.5f;
    public float droneRadius = 1, ballRadius = 0.5f, droneForwardSpeed = 2, droneUpSpeed = 1, droneRotateSpeed = 10;
    /// <summary>The buttons; they move to the player's screen.</summary>
    public SceneObject miniGameUI = null!;
    public SceneObject startUI = null!;
    public Collider startButton = null!;
    public Text scoreText = null!, ballHeight = null!, droneHeight = null!;
    public SceneObject ballHeightIndicator = null!, droneHeightIndicator = null!;
    public Calls caught = new();

    /// <summary>
    /// One slot for each value of DroneMovementRequest, indexed by that value. A new direction
    /// needs a longer array as well.
    /// </summary>
    readonly bool[] _requested = new bool[7];
    DroneMovementRequest currentDroneMovementRequest;
    int _score;
    bool _isGameActive;

    public override void Setup(cPropPart partComponent)
    {
        ResetMovementRequest();
        // As a child of the zone, the ball can be placed by the zone limits directly.
        ballReference.SetParentInPlace(zone);
        ballReference.SetActive(false);
        PlaceDrone();
        zoneEdgePresent.SetActive(false);
        (_isGameActive, _score) = (false, 0);
        ShowScore();
        miniGameUI.SetActive(false);
        startButton.owner.GetOrAdd<TapReactor>().React += _ => OnStartButtonClicked();
    }

    /// <summary>
    /// Rounds down to a tenth, so 1.27 becomes 1.2m and 2 becomes 2m. The invariant format keeps
    /// the point as decimal sign in every language.
    /// </summary>
    static string Metres(float height) => FormattableString.Invariant($"{MathF.Floor(height * 10) / 10}m");
    void ShowScore() => scoreText.text = $"{_score}";

    void PlaceDrone()
    {
        (droneReference.worldPosition, droneReference.worldRotation) = (droneSpawnPoint.worldPosition, droneSpawnPoint.worldRotation);
        droneReference.SetActive(true);
        droneHeight.text = Metres(droneSpawnPoint.worldPosition.Y);
    }

    /// <summary>
    /// Serves for opening and closing alike: the drone returns to its starting place both times,
    /// and the start display shows just when the flying buttons do not.
    /// </summary>
    void Play(bool on)
    {
        _isGameActive = on;
        PlaceDrone();
        miniGameUI.SetActive(on);
        startUI.SetActive(!on);
        zoneEdgePresent.SetActive(on);
    }

    public void OnStartButtonClicked()
    {
        // A tap during a round would otherwise set the score back to zero.
        if (_isGameActive) return;
        _score = 0;
        ShowScore();
        Play(true);
        SpawnBall();
        // A button that disappeared while it was held may not have reported its release, and the
        // drone would then fly off by itself.
        ResetMovementRequest();
    }

    /// <summary>
    /// The score is left on display until the next start.
    /// </summary>
    public void OnEndButtonClicked()
    {
        Play(false);
        ballReference.SetActive(false);
    }

    public void EndGame() => OnEndButtonClicked();

    /// <summary>
    /// The order matters: the request is read before the move, and the catch is tested at the place
    /// the drone has just reached.
    /// </summary>
    public override void OnUpdate(float deltaTime)
    {
        if (!_isGameActive) return;
        HandleInput();
        MoveDrone(deltaTime);
        UpdateDroneHeightIndicateRotation();
        CheckCollision();
    }

    // ---- flying

    void Request(DroneMovementRequest way, bool on) => _requested[(int)way] = on;
    void ResetMovementRequest() => Array.Clear(_requested);
    /// <summary>
    /// The lowest slot that is set wins, so Up with Forward only climbs. With none set the search
    /// gives -1, which is raised to 0, the value of None.
    /// </summary>
    void HandleInput() => currentDroneMovementRequest = (DroneMovementRequest)Math.Max(0, Array.IndexOf(_requested, true));

    public void OnUpButtonHoldStart() => Request(DroneMovementRequest.Up, true);
    public void OnUpButtonHoldEnd() => Request(DroneMovementRequest.Up, false);
    public void OnDownButtonHoldStart() => Request(DroneMovementRequest.Down, true);
    public void OnDownButtonHoldEnd() => Request(DroneMovementRequest.Down, false);
    public void OnForwardButtonHoldStart() => Request(DroneMovementRequest.Forward, true);
    public void OnForwardButtonHoldEnd() => Request(DroneMovementRequest.Forward, false);
    public void OnBackwardButtonHoldStart() => Request(DroneMovementRequest.Backward, true);
    public void OnBackwardButtonHoldEnd() => Request(DroneMovementRequest.Backward, false);
    public void OnLeftRotateButtonHoldStart() => Request(DroneMovementRequest.LeftRotate, true);
    public void OnLeftRotateButtonHoldEnd() => Request(DroneMovementRequest.LeftRotate, false);
    public void OnRightRotateButtonHoldStart() => Request(DroneMovementRequest.RightRotate, true);
    public void OnRightRotateButtonHoldEnd() => Request(DroneMovementRequest.RightRotate, false);

    void MoveDrone(float deltaTime)
    {
        var drone = droneReference;
        // Both directions follow the drone's own rotation, so Forward leads where it points after
        // a turn.
        var up = Vector3.Transform(Vector3.UnitY, drone.rotation) * droneUpSpeed;
        var ahead = Vector3.Transform(Vector3.UnitZ, drone.rotation) * droneForwardSpeed;
        var (step, turn) = currentDroneMovementRequest switch
        {
            DroneMovementRequest.Up => (up, 0),
            DroneMovementRequest.Down => (-up, 0),
            DroneMovementRequest.Forward => (ahead, 0),
            DroneMovementRequest.Backward => (-ahead, 0),
            DroneMovementRequest.LeftRotate => (default, -droneRotateSpeed),
            DroneMovementRequest.RightRotate => (default, droneRotateSpeed),
            _ => (default(Vector3), 0f),
        };
        if (turn != 0) drone.angles += new Vector3(0, turn * deltaTime, 0);
        // Holds the drone's centre inside the zone: at height 2.95, a climb of 0.1 ends at 3 and
        // not at 3.05. Its radius is not counted, so its edge may reach beyond the limits.
        drone.position = Vector3.Clamp(drone.position + step * deltaTime, new(zoneMinX, 0, zoneMinZ), new(zoneMaxX, zoneHeight, zoneMaxZ));
        droneHeight.text = Metres(drone.position.Y);
    }

    void UpdateDroneHeightIndicateRotation() => MainCamera.Face(droneHeightIndicator);
    /// <summary>
    /// Called when the ball is placed, whereas the drone's indicator is turned at every update of a
    /// round.
    /// </summary>
    void UpdateBallHeightIndicateRotation() => MainCamera.Face(ballHeightIndicator);

    // ---- catching

    void CheckCollision()
    {
        var apart = Vector3.Distance(droneReference.worldPosition, ballReference.worldPosition);
        // With the default radii a distance of 1.5 or less between the centres is a catch. A
        // hidden ball cannot be caught.
        if (ballReference.active && apart <= droneRadius + ballRadius) OnDroneHitBall();
    }

    void OnDroneHitBall()
    {
        _score++;
        ShowScore();
        SoundManager.Play2DSound("Audio/Combo");
        // Listeners run before the round is closed or the next ball is placed, also for the last
        // catch.
        caught.Run();
        if (_score >= LastBall) EndGame();
        else SpawnBall();
    }

    void SpawnBall()
    {
        // The ball's radius is kept free at the sides, so with the default values x and z lie
        // between -1.5 and 1.5. The height limits are used as they stand.
        ballReference.position = Chance.In(new(zoneMinX + ballRadius, minBallHeight, zoneMinZ + ballRadius),
            new(zoneMaxX - ballRadius, maxBallHeight, zoneMaxZ - ballRadius));
        ballHeight.text = Metres(ballReference.position.Y);
        UpdateBallHeightIndicateRotation();
        ballReference.SetActive(true);
    }
}
