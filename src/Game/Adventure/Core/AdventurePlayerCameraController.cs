/*
 * Keeps a wanted rotation in Euler degrees and eases the eye towards it each frame. The mode
 * decides who writes that rotation: in GyroMotion the phone sets it and drags only add a sideways
 * turn, in DragRotate drags set it, and GyroDelta, entered from DragRotate by StartAiming, adds
 * the phone's turn since aiming began. Touches arrive through a TouchManager event that enabling
 * hooks up and disabling or destruction unhooks. Apart from this, CheckPlayerLookingDown adds up
 * how long the eye points at the floor and then asks for an overlay.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The eye of an adventure, turned by the phone or by a finger.</summary>
public sealed class AdventurePlayerCameraController : SingletonBehaviour<AdventurePlayerCameraController>
{
    /// <summary>
    /// Keys are fed in as drag pixels, so at 0.1 degrees per pixel a way of length 1 turns a free
    /// view by 60 degrees a second.
    /// </summary>
    const float KeyPixels = 600;                            // a second
    const float DegreesPerPixel = 0.1f, LookDownFrom = 75, LookDownTo = 91, LookDownSeconds = 5;

    public SceneObject eye = null!;
    /// <summary>Arrow keys turn the view, unless a game has other work for them.</summary>
    public bool hasKeys = true;
    public string longLookDownPopUpImageAddress = "LookDownPresentsent";

    Vector3 _currentRotation, _startDragRotation, _startDragGyro;
    float _dragRotateAloneY, _keepLookDownTime;
    bool _inKeepLookDown, _inKeepLookDownLock;
    GameDefine.EyeRotateMode _currentMode;

    public GameDefine.EyeRotateMode mode => _currentMode;
    public Vector3 targetRotation => _currentRotation;
    static Vector3 Gyro => GyroManager.HasInstance ? GyroManager.Instance.gyroRotation : default;
    /// <summary>One finger holds the item, another one turns.</summary>
    static bool IsDraggingWhileAiming => cPlayerAdventureInput.Here is { onTapMainAction: true } && TouchManager.GetTouchCount() > 1;

    protected override void FirstFrame() => InitStart();

    public void InitStart()
    {
        _currentRotation = default;
        _currentMode = StorageService.GetMotionControlSetting() ? GameDefine.EyeRotateMode.GyroMotion : GameDefine.EyeRotateMode.DragRotate;
        EnableAdventurePlayerCamera();
    }

    public void EnableAdventurePlayerCamera()
    {
        enabled = true;
        if (!TouchManager.HasInstance) return;
        // Removing first keeps a second call from subscribing twice, which would double the turn
        // of each drag.
        TouchManager.Instance.OnTouchMoved -= OnTouchMoved;
        TouchManager.Instance.OnTouchMoved += OnTouchMoved;
    }

    public void DisableAdventurePlayerCamera()
    {
        TouchManager.Here?.OnTouchMoved -= OnTouchMoved;
        enabled = false;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        TouchManager.Here?.OnTouchMoved -= OnTouchMoved;
    }

    public void OnTouchMoved(GenericTouch touch) => DragDetect(touch.deltaPosition.X, touch.deltaPosition.Y);

    protected override void Frame()
    {
        if (_currentMode != GameDefine.EyeRotateMode.Lock) UpdateEyeRotation();
        if (hasKeys && ArrowKeys.way is var way && way != default) TurnByKeys(way * KeyPixels * Host.Current.delta);
        var (now, wanted) = (eye.rotation, SceneObject.Turn(_currentRotation));
        // A quaternion and its negative are the same rotation, so the sign of the dot product is
        // dropped. Until arrival each frame covers ten times its delta of the remaining way,
        // capped at all of it from 0.1 seconds on.
        var hasArrived = MathF.Abs(Quaternion.Dot(now, wanted)) >= 0.9999999f;
        if (hasArrived) eye.angles = _currentRotation;      // a view that rests costs nothing
        else eye.rotation = Quaternion.Slerp(now, wanted, MathF.Min(1, 10 * Host.Current.delta));
    }

    void UpdateEyeRotation()
    {
        // GyroDelta pauses while a second finger drags, as it would overwrite what RotateFreely
        // has just set.
        if (_currentMode == GameDefine.EyeRotateMode.GyroMotion) CalMotion();
        else if (_currentMode == GameDefine.EyeRotateMode.GyroDelta && !IsDraggingWhileAiming) CalGyroDelta();
    }

    void CalMotion() => _currentRotation = Gyro + new Vector3(0, _dragRotateAloneY, 0);

    /// <summary>As far as the phone has turned since the aiming began.</summary>
    void CalGyroDelta()
    {
        // With a start yaw of 30, a start gyro of 100 and a gyro of 110 now, this gives 30 - (100
        // - 110) = 40.
        var aimed = _startDragRotation - (_startDragGyro - Gyro);
        _currentRotation = aimed with { Z = _currentRotation.Z };
    }

    public void DragDetect(float dx, float dy)
    {
        switch (_currentMode)
        {
            case GameDefine.EyeRotateMode.GyroMotion: RotateHorizon(dx, dy); break;
            case GameDefine.EyeRotateMode.DragRotate: RotateFreely(dx, dy); break;
            case GameDefine.EyeRotateMode.GyroDelta when IsDraggingWhileAiming: RotateFreely(dx, dy); break;
        }
    }

    /// <summary>They also turn the eye while the mouse holds the item: so one can aim.</summary>
    void TurnByKeys(Vector2 drag)
    {
        if (_currentMode != GameDefine.EyeRotateMode.GyroDelta) DragDetect(drag.X, drag.Y);
        else
        {
            RotateFreely(drag.X, drag.Y);
            // RotateFreely has moved the start rotation, so the gyro start must move too, or the
            // phone's turn so far would be added again next frame.
            _startDragGyro = Gyro;
        }
    }

    void RotateFreely(float dx, float dy)
    {
        // The remainder brings the pitch to -180 to 180 before the clamp: 350 becomes -10, and a
        // dy of 50 makes it -15. Clamping 350 itself would throw the view to 90.
        var pitch = Math.Clamp(MathF.IEEERemainder(_currentRotation.X, 360) - dy * DegreesPerPixel, -90, 90);
        _currentRotation = _startDragRotation = new(pitch, _currentRotation.Y + dx * DegreesPerPixel, 0);
    }

    /// <summary>
    /// The double remainder keeps the offset from 0 up to 360, also for negative sums: -10 becomes
    /// 350.
    /// </summary>
    void RotateHorizon(float dx, float dy) => _dragRotateAloneY = ((_dragRotateAloneY + HorizonTurn(eye, dx, dy)) % 360 + 360) % 360;

    /// <summary>How many degrees a drag turns: 90 across the whole width. On a phone held on its side, drags up and down count.</summary>
    public static float HorizonTurn(SceneObject eye, float dx, float dy)
    {
        var right = eye.right;
        // The length of the right vector on the ground plane is 1 for an upright phone and 0 for
        // one on its side, and it shares the turn out between dx and dy. Upright, a drag over half
        // the width gives 45 degrees.
        var level = MathF.Sqrt(right.X * right.X + right.Z * right.Z);
        if (level <= 0.00001f) level = 0;
        var roll = (SceneObject.Angles(eye.worldRotation).Z + 360) % 360;
        var across = dx * level * (roll is > 90 and < 270 ? -1 : 1);
        var along = dy * (1 - level) * (roll is > 180 and < 360 ? 1 : -1);
        return (across + along) / Device.Current.size.X * 90;
    }

    public void SetLockingDirection(Vector3 targetEuler)
    {
        _currentRotation = targetEuler;
        // Solves CalMotion's sum for the offset, since the next frame rebuilds the rotation from
        // the gyro: a target yaw of 90 with a gyro yaw of 30 needs 60. Pitch and roll return to
        // the phone's.
        if (_currentMode == GameDefine.EyeRotateMode.GyroMotion) _dragRotateAloneY = targetEuler.Y - Gyro.Y;
    }

    public void StartAiming()
    {
        if (_currentMode != GameDefine.EyeRotateMode.DragRotate) return;
        _currentMode = GameDefine.EyeRotateMode.GyroDelta;
        Device.Current.attitude.pitch = MathF.IEEERemainder(_currentRotation.X, 360);       // else it comes to its end before the view does
        (_startDragRotation, _startDragGyro) = (_currentRotation, Gyro);
    }

    /// <summary>
    /// Letting go also calls this when no aiming began, so the other modes must stay as they are.
    /// The wanted rotation is kept, and drags go on from there.
    /// </summary>
    public void StopAiming() { if (_currentMode == GameDefine.EyeRotateMode.GyroDelta) _currentMode = GameDefine.EyeRotateMode.DragRotate; }

    public void SwitchEyeMode(bool motionEnabled)
    {
        if (motionEnabled)
        {
            if (_currentMode == GameDefine.EyeRotateMode.GyroMotion) return;
            // Takes the present yaw over into the offset, so the view doesn't swing sideways when
            // the gyro takes charge.
            _dragRotateAloneY = _currentRotation.Y - Gyro.Y;
            _currentMode = GameDefine.EyeRotateMode.GyroMotion;
            return;
        }
        if (_currentMode == GameDefine.EyeRotateMode.DragRotate) return;
        var (pitch, yaw) = (_currentRotation.X > 180 ? _currentRotation.X - 360 : _currentRotation.X, _currentRotation.Y);
        if (pitch >= 90)
        {
            Log.Note($"{pitch} : {yaw}");
            (pitch, yaw) = (pitch - 180, yaw + 180);
            if (yaw > 360) yaw -= 360;
        }
        _currentRotation = new(pitch, yaw, 0);
        _currentMode = GameDefine.EyeRotateMode.DragRotate;
    }

    // ---- who looks at the floor for long is reminded

    public void SetupPlayerLookDownChecking() => (_inKeepLookDownLock, _keepLookDownTime) = (false, 0);

    public void CheckPlayerLookingDown(float dt)
    {
        if (!_inKeepLookDownLock && _currentMode == GameDefine.EyeRotateMode.GyroMotion) CheckPlayerWronglyRotate(dt);
    }

    void CheckPlayerWronglyRotate(float dt)
    {
        // Brought to 0 up to 360, looking up by 10 degrees reads 350 and stays out of the range
        // from 75 to below 91.
        var pitch = (eye.angles.X % 360 + 360) % 360;
        if (pitch is < LookDownFrom or >= LookDownTo)
        {
            _inKeepLookDown = false;
            return;
        }
        if (!_inKeepLookDown) _keepLookDownTime = 0;
        _inKeepLookDown = true;
        _keepLookDownTime += dt;
        if (_keepLookDownTime <= LookDownSeconds) return;
        // Blocks further checks until the overlay calls back, else each later check would request
        // another one.
        _inKeepLookDownLock = true;
        VogOverlayUI.Instance.RequestOverlay(longLookDownPopUpImageAddress, SetupPlayerLookDownChecking);
    }
}
