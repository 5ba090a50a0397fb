/*
 * Moves the cameras of the home by drags, pinches and the shape of the window. Init registers the
 * gestures and has to come before SpaceShipInit, which takes over the cameras, pivots and limits
 * of a new room. From then on Frame counts the fingers and lets StepBack adjust the distances when
 * the window changes. Drags arrive from outside through OnCameraDrag and OnCameraEditDrag, which
 * measure from setup.mPos and then move it on. Changes of view or angle also refresh the opacity
 * of the walls.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>The eyes of the home: fingers turn them, bring them closer, and change from one to the next.</summary>
public sealed class BoxHomeControl : Behaviour
{
    BoxHomeSetupManager setup = null!;
    BoxHomeSpaceShipControl control = null!;
    public int viewCamIndex;
    /// <summary>Fingers that were down in the last frame.</summary>
    public int touchCount { get; private set; }
    PanGesture panGesture = null!;
    ScaleGesture scaleGesture = null!;
    TapGesture tapGesture = null!;

    public float MOVE_SPEED => control.MOVE_SPEED;
    public SceneObject camTransform => control.camTransform;
    public List<SceneObject> viewCam => control.viewCam;
    public List<SceneObject> viewPos => control.viewPos;
    /// <summary>
    /// The limits do not mean the same everywhere. In entry 0, position.X is a distance from the
    /// pivot and angles.X a pitch; the last entry is the box for camTransform; entries between
    /// bound the pivot's own position.
    /// </summary>
    public List<SceneObject> viewPosMin => control.viewPosMin;
    public List<SceneObject> viewPosMax => control.viewPosMax;
    public List<int> viewCamIndexList => control.viewCamIndexList;

    static BoxHomeManager Home => BoxHomeManager.Instance;
    static bool IsEdit => Home.stage == BoxHomeManager.stageType.edit;

    public void Init()
    {
        setup = Home.setup;
        var layer = owner.GetOrAdd<GestureLayer>();
        panGesture = layer.Register(new PanGesture { minimumNumberOfTouches = 2 }, PanGestureCallback);
        scaleGesture = layer.Register(new ScaleGesture(), ScaleGestureCallback);
        tapGesture = layer.Register(new TapGesture(), TapGestureCallback);
        layer.captureGestureHandler = CaptureGestureHandler;
    }

    /// <summary>
    /// The factor goes back to 1 because the new room's eyes have not been moved yet; StepBack then
    /// fits them to the present window.
    /// </summary>
    public void SpaceShipInit(BoxHomeSpaceShipControl control)
    {
        (this.control, _farther) = (control, 1);
        StepBack();
    }

    /// <summary>So many times as far as in a wide window its eyes are now.</summary>
    float _farther = 1;

    /// <summary>A narrow window would cut off both sides of the room.</summary>
    void StepBack()
    {
        const float ShowsAll = 0.73f, Narrowest = 0.56f;    // a window so many times as wide as high; a higher one shows no less at the sides
        // A window of 0.6 gives 0.73 / 0.6, about 1.22 times as far; one of 0.73 or wider gives 1.
        // Below 0.56 the factor stays at about 1.30.
        var farther = MathF.Max(1, ShowsAll / MathF.Max(Narrowest, Device.Current.window.X / Device.Current.window.Y));
        if (farther == _farther) return;
        // Relative to the last factor, as the eyes have already moved by that one. Going from 1.25
        // back to 1 gives 0.8.
        var times = farther / _farther;
        _farther = farther;
        var distance = Vector3.Distance(viewCam[0].worldPosition, viewPos[0].worldPosition);
        // The first eye never ends nearer than its limit. At distance 10, with times 0.8 and a
        // limit of 9, the way is 9 - 10 = -1, one step forward.
        StepBack(viewCam[0], MathF.Max(distance * times, viewPosMin[0].position.X) - distance, times);
        // Going back by focus * (times - 1) while focus grows by times keeps the point in focus
        // where it was. An eye without a camera stays put.
        foreach (var eye in viewCam.Skip(1).Append(camTransform)) StepBack(eye, (eye.Get<Camera>()?.focus ?? 0) * (times - 1), times);
        // Only on the way closer; stepping back may take the edit eye out of its box.
        if (times < 1) camTransform.worldPosition = Vector3.Clamp(camTransform.worldPosition, viewPosMin[^1].worldPosition, viewPosMax[^1].worldPosition);
        setup.SetMoveBtnGpActive();
    }

    static void StepBack(SceneObject eye, float way, float times)
    {
        eye.worldPosition -= eye.forward * way;
        if (eye.Get<Camera>() is { } camera) camera.focus *= times;
    }

    protected override void Frame()
    {
        touchCount = 0;
        foreach (var finger in Device.Current.fingers.touches)
            if (finger.phase < TouchPhase.Ended) touchCount++;
        // Run in each frame, but it returns at once while the factor is unchanged.
        if (control.IsAlive()) StepBack();
    }

    // ---- gestures

    public bool? CaptureGestureHandler(SceneObject obj) => GestureLayer.CapturesByName(obj);

    /// <summary>Taps and several fingers that move together mean nothing here.</summary>
    void TapGestureCallback(Gesture gesture) { }
    void PanGestureCallback(Gesture gesture) { }

    /// <summary>Spreading the fingers comes closer.</summary>
    void ScaleGestureCallback(Gesture gesture)
    {
        if (gesture.state != Gesture.State.Executing || !control.IsAlive()) return;
        // A multiplier of 1.1 gives a step of MOVE_SPEED / 100, one below 1 a step backwards.
        var step = (scaleGesture.scaleMultiplier - 1) * MOVE_SPEED / 10;
        if (IsEdit)
        {
            camTransform.worldPosition = Vector3.Clamp(camTransform.worldPosition + camTransform.forward * step,
                viewPosMin[^1].worldPosition, viewPosMax[^1].worldPosition);
            setup.SetMoveBtnGpActive();
        }
        else if (viewCamIndex == 0)
        {
            var to = viewCam[0].worldPosition + viewCam[0].forward * step;
            var (now, then) = (Vector3.Distance(viewCam[0].worldPosition, viewPos[0].worldPosition), Vector3.Distance(to, viewPos[0].worldPosition));
            var (nearest, farthest) = (viewPosMin[0].position.X, viewPosMax[0].position.X);
            // An eye that is already outside may come back but not go further. With limits 5 and
            // 10 and the eye at 12, a move to 11 is taken and one to 13 refused.
            if (then >= MathF.Min(now, nearest) && then <= MathF.Max(now, farthest)) viewCam[0].worldPosition = to;        // a narrow window may have led out of it
        }
    }

    // ---- looking around

    /// <summary>The eye hangs on what it looks at, and goes along.</summary>
    public void OnCameraDrag(Vector2 pointer)
    {
        var d = setup.mPos - pointer;
        setup.mPos = pointer;
        // mPos has moved on even for a view without a pivot, so the next drag does not jump.
        if (viewCamIndex >= viewPos.Count) return;
        var pivot = viewPos[viewCamIndex];
        if (viewCamIndex == 0)
        {
            var k = MOVE_SPEED / (Device.Current.size.X * 2.5f);
            pivot.angles = new(LimitPitch(pivot.angles.X + d.Y * k, viewPosMin[0].angles.X, viewPosMax[0].angles.X),
                pivot.angles.Y - d.X * k, 0);
            SetSpaceShipWallByViewCamIndex();
            return;
        }
        // Views 1 to 3 slide their pivot instead of turning it; with any other index it stays
        // where it is.
        var way = viewCamIndex switch
        {
            1 => new Vector3(d.X, d.Y, 0) * (MOVE_SPEED / 10000),
            2 => new Vector3(-d.X, d.Y, 0) * (MOVE_SPEED / 20000),
            3 => new Vector3(-d.X, 0, -d.Y) * (MOVE_SPEED / 20000),
            _ => default,
        };
        var (low, high, at) = (viewPosMin[viewCamIndex].position, viewPosMax[viewCamIndex].position, pivot.position + way);
        // An axis that this drag does not move is not clamped, so it keeps its value even outside
        // the limits.
        pivot.position = new(
            way.X == 0 ? at.X : Math.Clamp(at.X, low.X, high.X),
            way.Y == 0 ? at.Y : Math.Clamp(at.Y, low.Y, high.Y),
            way.Z == 0 ? at.Z : Math.Clamp(at.Z, low.Z, high.Z));
    }

    /// <summary>The allowed band runs from the lower limit through 0 to the upper one; what is outside goes to the nearer end.</summary>
    public static float LimitPitch(float pitch, float min, float max)
    {
        // In the range from 0 to 360 the forbidden part lies between max and min. With limits -10
        // and 40 it runs from 40 to 350 and its middle is 195: a pitch of 50 becomes 40, and -12,
        // which is 348, becomes 350.
        var (p, a, b) = (Around(pitch), Around(max), Around(min));
        return p > a && p < b ? p <= (a + b) / 2 ? a : b : p;
        static float Around(float angle) => (angle % 360 + 360) % 360;
    }

    public void OnCameraEditDrag(Vector2 pointer)
    {
        var way = BoxHomeTools.WayOver(0, pointer, setup.mPos);
        setup.mPos = pointer;
        var (low, high, at) = (viewPosMin[^1].worldPosition, viewPosMax[^1].worldPosition, camTransform.worldPosition);
        // The height stays as it is; only pinching changes it.
        camTransform.worldPosition = new(Math.Clamp(at.X + way.X, low.X, high.X), at.Y, Math.Clamp(at.Z + way.Z, low.Z, high.Z));
    }

    /// <summary>The last entry of the order is where it begins anew.</summary>
    public void SwitchCam()
    {
        // With four cameras and the order 0, 2, 1, 3 the views follow in that order and then begin
        // at 0. The return hangs on the highest index of viewCam, so the order has to end with it.
        // An index that is not in the order stays.
        if (viewCamIndex >= viewCam.Count - 1) viewCamIndex = 0;
        else if (viewCamIndexList.IndexOf(viewCamIndex) is >= 0 and var place && place < viewCamIndexList.Count - 1)
            viewCamIndex = viewCamIndexList[place + 1];
        ShowView();
    }

    public void ShowView()
    {
        foreach (var (i, eye) in viewCam.Index()) eye.SetActive(i == viewCamIndex);
        SetSpaceShipWallByViewCamIndex();
    }

    public void SetSpaceShipWallByViewCamIndex()
    {
        if (Home.spaceShip is not { wall: var wall }) return;
        // The 360 that is added keeps a negative yaw from giving a negative angle: ship 90 and yaw
        // -120 give 330.
        if (viewCamIndex == 0)
            wall.SetWallA(BoxHomeSpaceShipWall.Opacities((wall.shipAngle + SceneObject.Angles(viewPos[0].worldRotation).Y + 360) % 360,
                wall.aphlaOffset));
        else if (viewCamIndex == 1) wall.SetWallA(1, 1, 1, 1, 0);
        else wall.SetWallA(1, 1, 1, 1, 1);
    }
}
