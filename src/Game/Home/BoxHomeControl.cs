using System.Numerics;

namespace Streetlore;

/// <summary>Fingers in the home: they turn the eye, come closer, or move what they have picked up.</summary>
public sealed class BoxHomeControl : Behaviour
{
    const float DragFrom = 6;

    public int viewCamIndex;
    float? _apart;
    float _way;
    bool _isDragging;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    static BoxHomeSpaceShipControl? Room => Home.spaceShip is { control: { } control } ? control : null;
    static bool IsEdit => Home.stage == BoxHomeManager.stageType.edit;
    public float MOVE_SPEED => Room?.MOVE_SPEED ?? 0;
    public static int touchCount => TouchManager.GetTouchCount();

    public void Init()
    {
        var fingers = TouchManager.Instance;
        fingers.OnTouchBegan += Began;
        fingers.OnTouchMoved += Moved;
        fingers.OnTouchEnded += Ended;
    }

    protected override void Destroyed()
    {
        if (!TouchManager.HasInstance) return;
        var fingers = TouchManager.Instance;
        fingers.OnTouchBegan -= Began;
        fingers.OnTouchMoved -= Moved;
        fingers.OnTouchEnded -= Ended;
    }

    /// <summary>A second finger starts nothing.</summary>
    void Began(GenericTouch touch)
    {
        if (touchCount > 1 || Room is null) return;
        (_way, _isDragging) = (0, false);
        Home.setup.OnCurrentObjEnter(touch.position);
    }

    void Moved(GenericTouch touch)
    {
        if (touchCount > 1 || Room is null || touch.deltaPosition == default) return;
        _way += touch.deltaPosition.Length();
        if (!_isDragging && _way < DragFrom) return;
        var setup = Home.setup;
        if (!_isDragging && IsEdit) setup.OnBeginDrag();
        _isDragging = true;
        if (!IsEdit) OnCameraDrag(touch.deltaPosition);
        else if (setup.currentObj is not null) setup.OnCurrentObjDrag(touch.deltaPosition);
        else OnCameraEditDrag(touch.deltaPosition);
    }

    void Ended(GenericTouch touch)
    {
        if (_isDragging && IsEdit) Home.setup.OnEndDrag();
        _isDragging = false;
    }

    protected override void Frame()
    {
        var touches = Host.Current.fingers.touches;
        float? apart = touches.Count == 2 ? Vector2.Distance(touches[0].position, touches[1].position) : null;
        if (apart is > 1 && _apart is > 1 && Room is { } room) Pinch(room, apart.Value / _apart.Value);
        _apart = apart;
    }

    /// <summary>Spreading the fingers comes closer.</summary>
    void Pinch(BoxHomeSpaceShipControl room, float ratio)
    {
        if (ratio == 1) return;
        if (IsEdit)
        {
            var eye = room.camTransform;
            eye.worldPosition = Vector3.Clamp(eye.worldPosition + eye.forward * ((ratio - 1) * 12), room.viewPosMin[^1].worldPosition, room.viewPosMax[^1].worldPosition);
            Home.setup.ShowButtons("idle");
        }
        else if (viewCamIndex == 0)
        {
            var eye = room.viewCam[0];
            var distance = Vector3.Distance(eye.worldPosition, room.viewPos[0].worldPosition) / ratio;
            if (distance >= room.viewPosMin[0].position.X && distance <= room.viewPosMax[0].position.X) eye.position = new(0, 0, -distance);
        }
    }

    // ---- looking around

    public void OnCameraDrag(Vector2 delta)
    {
        var room = Room!;
        if (viewCamIndex >= room.viewPos.Count) return;
        var pivot = room.viewPos[viewCamIndex];
        if (viewCamIndex == 0)
        {
            var k = MOVE_SPEED / (Device.Current.size.X * 2.5f);
            pivot.angles = new(LimitPitch(pivot.angles.X - delta.Y * k, room.viewPosMin[0].angles.X, room.viewPosMax[0].angles.X), pivot.angles.Y + delta.X * k, 0);
            SetSpaceShipWallByViewCamIndex();
            return;
        }
        var way = viewCamIndex switch
        {
            1 => new Vector3(-delta.X, -delta.Y, 0) * (MOVE_SPEED / 10000),
            2 => new Vector3(delta.X, -delta.Y, 0) * (MOVE_SPEED / 20000),
            3 => new Vector3(delta.X, 0, delta.Y) * (MOVE_SPEED / 20000),
            _ => default,
        };
        pivot.position = Vector3.Clamp(pivot.position + way, room.viewPosMin[viewCamIndex].position, room.viewPosMax[viewCamIndex].position);
    }

    /// <summary>The allowed band runs from the lower limit through 0 to the upper one; what is outside goes to the nearer end.</summary>
    public static float LimitPitch(float pitch, float min, float max)
    {
        var (p, a, b) = (Around(pitch), Around(max), Around(min));
        return p > a && p < b ? p <= (a + b) / 2 ? a : b : p;
        static float Around(float angle) => (angle % 360 + 360) % 360;
    }

    public void OnCameraEditDrag(Vector2 delta)
    {
        var (room, eye, k) = (Room!, Room!.camTransform, MOVE_SPEED / 10000);
        var (low, high, at) = (room.viewPosMin[^1].worldPosition, room.viewPosMax[^1].worldPosition, eye.worldPosition);
        var way = (eye.right * -delta.X + eye.up * -delta.Y) * k;
        eye.worldPosition = new(Math.Clamp(at.X + way.X, low.X, high.X), at.Y, Math.Clamp(at.Z + way.Z, low.Z, high.Z));
        Home.setup.ShowButtons("close");
    }

    public void SwitchCam()
    {
        var room = Room!;
        var place = room.viewCamIndexList.IndexOf(viewCamIndex);
        viewCamIndex = viewCamIndex < room.viewCam.Count - 1 && place >= 0 && place < room.viewCamIndexList.Count - 1 ? room.viewCamIndexList[place + 1] : 0;
        ShowView();
    }

    public void ShowView()
    {
        foreach (var (i, eye) in Room!.viewCam.Index()) eye.SetActive(i == viewCamIndex);
        SetSpaceShipWallByViewCamIndex();
    }

    public void SetSpaceShipWallByViewCamIndex()
    {
        if (Home.spaceShip is not { } ship || IsEdit) return;
        if (viewCamIndex == 0) ship.wall.SetWallA(BoxHomeSpaceShipWall.Opacities((ship.wall.shipAngle + ship.control.viewPos[0].angles.Y) % 360, ship.wall.aphlaOffset));
        else if (viewCamIndex == 1) ship.wall.SetWallA(1, 1, 1, 1, 0);
        else ship.wall.SetWallA(1, 1, 1, viewCamIndex == 3 ? 0 : 1, 1);
    }
}
