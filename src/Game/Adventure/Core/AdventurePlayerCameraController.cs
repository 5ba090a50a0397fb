using System.Numerics;

namespace Streetlore;

/// <summary>The eye of an adventure, turned by the phone or by a finger.</summary>
public sealed class AdventurePlayerCameraController : SingletonBehaviour<AdventurePlayerCameraController>
{
    const float DegreesPerPixel = 0.1f, LookDownFrom = 75, LookDownTo = 91, LookDownSeconds = 5;

    public SceneObject eye = null!;
    public string longLookDownPopUpImageAddress = "LookDownPresentsent";

    Vector3 _currentRotation, _startDragRotation, _startDragGyro;
    Quaternion _turn = Quaternion.Identity;
    float _dragRotateAloneY, _keepLookDownTime;
    bool _inKeepLookDown, _inKeepLookDownLock;

    public GameDefine.EyeRotateMode mode { get; private set; }
    public Vector3 targetRotation => _currentRotation;
    static Vector3 Gyro => GyroManager.HasInstance ? GyroManager.Instance.gyroRotation : default;
    static bool IsAiming => cPlayerAdventureInput.HasInstance && cPlayerAdventureInput.Instance.onTapMainAction;

    protected override void FirstFrame() => InitStart();

    public void InitStart()
    {
        _currentRotation = default;
        mode = StorageService.GetMotionControlSetting() ? GameDefine.EyeRotateMode.GyroMotion : GameDefine.EyeRotateMode.DragRotate;
        EnableAdventurePlayerCamera();
    }

    public void EnableAdventurePlayerCamera()
    {
        enabled = true;
        if (!TouchManager.HasInstance) return;
        TouchManager.Instance.OnTouchMoved -= OnTouchMoved;
        TouchManager.Instance.OnTouchMoved += OnTouchMoved;
    }

    public void DisableAdventurePlayerCamera()
    {
        if (TouchManager.HasInstance) TouchManager.Instance.OnTouchMoved -= OnTouchMoved;
        enabled = false;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        if (TouchManager.HasInstance) TouchManager.Instance.OnTouchMoved -= OnTouchMoved;
    }

    public void OnTouchMoved(GenericTouch touch) => DragDetect(touch.deltaPosition.X, touch.deltaPosition.Y);

    protected override void Frame()
    {
        if (mode == GameDefine.EyeRotateMode.GyroDelta && !(IsAiming && TouchManager.GetTouchCount() > 1))
        {
            var change = Gyro - _startDragGyro;
            _currentRotation = new(_startDragRotation.X + change.X, _startDragRotation.Y + change.Y, _currentRotation.Z);
        }
        else if (mode == GameDefine.EyeRotateMode.GyroMotion) _currentRotation = Gyro + new Vector3(0, _dragRotateAloneY, 0);
        eye.angles = Ease(eye.angles, MathF.Min(1, 10 * Host.Current.delta));
    }

    /// <summary>On the shortest way, whatever the angles have grown to.</summary>
    Vector3 Ease(Vector3 from, float t)
    {
        static float Toward(float from, float to, float t) => from + MathF.IEEERemainder(to - from, 360) * t;
        return new(Toward(from.X, _currentRotation.X, t), Toward(from.Y, _currentRotation.Y, t), Toward(from.Z, _currentRotation.Z, t));
    }

    public void DragDetect(float dx, float dy)
    {
        if (mode == GameDefine.EyeRotateMode.GyroMotion) RotateHorizon(dx, dy);
        else if (mode == GameDefine.EyeRotateMode.DragRotate || mode == GameDefine.EyeRotateMode.GyroDelta && IsAiming && TouchManager.GetTouchCount() > 1)
        {
            _currentRotation = new(Math.Clamp(_currentRotation.X - dy * DegreesPerPixel, -90, 90), _currentRotation.Y + dx * DegreesPerPixel, 0);
            _startDragRotation = _currentRotation;
        }
    }

    void RotateHorizon(float dx, float dy) => _dragRotateAloneY = ((_dragRotateAloneY + HorizonTurn(eye, dx, dy)) % 360 + 360) % 360;

    /// <summary>How far a drag turns: across the whole width of a level phone by a quarter, and up and down on one held on its side.</summary>
    public static float HorizonTurn(SceneObject eye, float dx, float dy)
    {
        var right = eye.right;
        var level = MathF.Sqrt(right.X * right.X + right.Z * right.Z);
        if (level <= 0.00001f) level = 0;
        var roll = (eye.angles.Z % 360 + 360) % 360;
        var (a, b) = (dx * level * (roll is > 90 and < 270 ? -1 : 1), dy * (1 - level) * (roll is > 180 and < 360 ? 1 : -1));
        return (a + b) / Device.Current.size.X * 90;
    }

    public void SetLockingDirection(Vector3 targetEuler)
    {
        _currentRotation = targetEuler;
        if (mode == GameDefine.EyeRotateMode.GyroMotion) _dragRotateAloneY = targetEuler.Y - Gyro.Y;
        eye.angles = targetEuler;
    }

    public void StartAiming()
    {
        if (mode != GameDefine.EyeRotateMode.DragRotate) return;
        mode = GameDefine.EyeRotateMode.GyroDelta;
        (_startDragRotation, _startDragGyro) = (_currentRotation, Gyro);
    }

    public void StopAiming() { if (mode == GameDefine.EyeRotateMode.GyroDelta) mode = GameDefine.EyeRotateMode.DragRotate; }

    public void SwitchEyeMode(bool motionEnabled)
    {
        if (motionEnabled)
        {
            if (mode == GameDefine.EyeRotateMode.GyroMotion) return;
            _dragRotateAloneY = _currentRotation.Y - Gyro.Y;
            mode = GameDefine.EyeRotateMode.GyroMotion;
            return;
        }
        if (mode == GameDefine.EyeRotateMode.DragRotate) return;
        var (pitch, yaw) = (_currentRotation.X > 180 ? _currentRotation.X - 360 : _currentRotation.X, _currentRotation.Y);
        if (pitch >= 90)
        {
            (pitch, yaw) = (pitch - 180, yaw + 180);
            if (yaw > 360) yaw -= 360;
        }
        _currentRotation = new(pitch, yaw, 0);
        mode = GameDefine.EyeRotateMode.DragRotate;
    }

    // ---- who looks at the floor for long is reminded

    public void SetupPlayerLookDownChecking() => (_inKeepLookDownLock, _keepLookDownTime) = (false, 0);
    public void CheckPlayerLookingDown(float dt) { if (!_inKeepLookDownLock && mode == GameDefine.EyeRotateMode.GyroMotion) CheckPlayerWronglyRotate(dt); }

    void CheckPlayerWronglyRotate(float dt)
    {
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
        _inKeepLookDownLock = true;
        VogOverlayUI.Instance.RequestOverlay(longLookDownPopUpImageAddress, SetupPlayerLookDownChecking);
    }
}

/// <summary>How the phone is held.</summary>
public sealed class GyroManager : SingletonBehaviourNoDestroy<GyroManager>
{
    Vector3 _last;

    public Vector3 gyroRotation
    {
        get
        {
            var phone = Device.Current.attitude;
            if (!phone.isOn) return _last;
            static float Turn(float angle) => (angle % 360 + 360) % 360;
            return _last = new(Turn(phone.pitch), Turn(phone.yaw), Turn(phone.roll));
        }
    }

    public void EnableGyro() => Device.Current.attitude.isOn = true;
    public void DisableGyro() => Device.Current.attitude.isOn = false;
}
