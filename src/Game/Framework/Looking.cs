using System.Numerics;

namespace Streetlore;

/// <summary>Turns its object to the camera.</summary>
public class LootAtCam : Behaviour
{
    /// <summary>Null means the main camera.</summary>
    public SceneObject? _lookCamera;

    public virtual Vector3? GetLookAtPosition()
        => _lookCamera is not null ? _lookCamera.worldPosition : MainCamera.Here?.owner.worldPosition;

    protected override void Frame() { if (GetLookAtPosition() is { } point) owner.LookAt(point); }
}

/// <summary>Turns to the camera's side, at a height of its own.</summary>
public sealed class LookAtCamWithHeight : LootAtCam
{
    public float height = 50;

    public void SetHeight(float height) => this.height = height;

    public override Vector3? GetLookAtPosition() => base.GetLookAtPosition() is { } point ? point with { Y = height } : null;
}

/// <summary>Faces the way that the camera looks at it: for flat things that must never be seen from the side.</summary>
public sealed class LookAtMainCameraInstance : Behaviour
{
    protected override void PhysicsStep()
    {
        if (MainCamera.HasInstance)
            owner.worldRotation = SceneObject.Towards(owner.worldPosition - MainCamera.Instance.owner.worldPosition);
    }
}

/// <summary>Goes as soon as the player has looked at it.</summary>
public sealed class ViewDestroy : Behaviour
{
    /// <summary>The cosine of about 26 degrees.</summary>
    const float InView = 0.9f;

    public SceneObject? _camT;

    protected override void Frame()
    {
        if (!_camT.IsAlive())
        {
            if (!MainCamera.HasInstance) return;
            _camT = MainCamera.Instance.owner;
        }
        var way = owner.worldPosition - _camT.worldPosition;
        if (way.Length() >= 0.00001f && Vector3.Dot(_camT.forward, Vector3.Normalize(way)) > InView) owner.Destroy();
    }
}
