using System.Numerics;

namespace Streetlore;

/// <summary>Something of the scene that every finger on the world turns, for as long as it exists.</summary>
public abstract class TurnedByDrags : Behaviour
{
    protected override void FirstFrame() { if (TouchManager.HasInstance) TouchManager.Instance.OnTouchMoved += OnTouchMoved; }
    protected override void Destroyed() { if (TouchManager.HasInstance) TouchManager.Instance.OnTouchMoved -= OnTouchMoved; }

    public abstract void OnTouchMoved(GenericTouch touch);
}

/// <summary>Looks around, or only sideways, or only up and down.</summary>
public sealed class CameraDragRotate : TurnedByDrags
{
    public enum RotationAxes { MouseXAndY, MouseX, MouseY }

    const float DegreesPerPixel = 0.1f;

    public SceneObject rotateLayer = null!;
    public RotationAxes axes;
    public float minimumY = -90, maximumY = 90;
    /// <summary>How far up it looks by now.</summary>
    public float rotationY;
    public float CameraPanningSpeed = 10;

    public override void OnTouchMoved(GenericTouch touch) => Rotate(touch.deltaPosition.X, touch.deltaPosition.Y);

    public void Rotate(float dx, float dy)
    {
        if (!enabled) return;
        if (axes == RotationAxes.MouseX)
        {
            rotateLayer.rotation *= SceneObject.Turn(new(0, dx * DegreesPerPixel, 0));
            return;
        }
        rotationY = Math.Clamp(rotationY + dy * DegreesPerPixel, minimumY, maximumY);
        rotateLayer.angles = new(-rotationY, rotateLayer.angles.Y + (axes == RotationAxes.MouseXAndY ? dx * DegreesPerPixel : 0), 0);
    }

    /// <summary>Looks into a direction, as far up or down as drags have led.</summary>
    public void SwitchToDragControl(float currentRotateLookDirection)
    {
        enabled = true;
        Rotate(0, 0);
        enabled = false;
        rotateLayer.worldRotation = SceneObject.Turn(SceneObject.Angles(rotateLayer.worldRotation) with { Y = currentRotateLookDirection });
    }
}

/// <summary>Turns on the spot, whichever way the phone is held.</summary>
public sealed class CameraHorzionRotate : TurnedByDrags
{
    public float angle;
    SceneObject _T = null!, _camT = null!;

    protected override void FirstFrame()
    {
        base.FirstFrame();
        (angle, _T, _camT) = (0, owner, MainCamera.Instance.owner);
    }

    public override void OnTouchMoved(GenericTouch touch) => RotateHorzion(touch);

    public void RotateHorzion(GenericTouch touch)
    {
        if (!enabled) return;
        angle += AdventurePlayerCameraController.HorizonTurn(_camT, touch.deltaPosition.X, touch.deltaPosition.Y);
        _T.angles = new(0, angle, 0);
    }
}
