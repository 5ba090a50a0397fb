using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A view that the main camera glides into while this is active. Of several the highest priority wins, then the latest.</summary>
public sealed class VirtualCamera : Behaviour
{
    internal static readonly List<VirtualCamera> Live = [];

    public int priority;
    public float fov = 60, blendSeconds = 1;

    protected override void Enabled() => Live.Add(this);
    protected override void Disabled() => Live.Remove(this);
}

/// <summary>On the main camera: takes it from view to view, and home again when nobody wants it.</summary>
public sealed class VirtualCameraBrain : Behaviour
{
    readonly record struct View(Vector3 place, Quaternion turn, float fov);

    Camera _camera = null!;
    View _home, _from;                                      // home is where its parent carries it
    VirtualCamera? _shown;
    float _way = 1, _seconds;

    protected override void Created()
    {
        _camera = owner.Get<Camera>()!;
        _home = new(owner.position, owner.rotation, _camera.fov);
    }

    protected override void LateFrame()
    {
        var wanted = VirtualCamera.Live.OrderBy(one => one.priority).LastOrDefault();
        if (wanted != _shown)
        {
            _seconds = (wanted ?? _shown)!.blendSeconds;
            (_from, _shown, _way) = (new(owner.worldPosition, owner.worldRotation, _camera.fov), wanted, 0);
        }
        if (_shown is null && _way >= 1) return;
        _way = _seconds > 0 ? MathF.Min(1, _way + Host.Current.delta / _seconds) : 1;
        (owner.position, owner.rotation) = (_home.place, _home.turn);
        var to = _shown is { } view ? new View(view.owner.worldPosition, view.owner.worldRotation, view.fov)
            : new(owner.worldPosition, owner.worldRotation, _home.fov);
        var part = _way * _way * (3 - 2 * _way);
        owner.worldPosition = Vector3.Lerp(_from.place, to.place, part);
        owner.worldRotation = Quaternion.Slerp(_from.turn, to.turn, part);
        _camera.fov = float.Lerp(_from.fov, to.fov, part);
    }
}

/// <summary>Lets the scene's virtual cameras have the main camera, as soon as there is one.</summary>
public sealed class VirtualCameraManager : Behaviour
{
    public VirtualCameraBrain? virtualCameraBrain { get; private set; }

    protected override void FirstFrame() => StartRoutine(AddVirtualCameraBrain());

    IEnumerator AddVirtualCameraBrain()
    {
        while (Camera.Main is null) yield return Wait.PhysicsStep;
        virtualCameraBrain = Camera.Main.owner.GetOrAdd<VirtualCameraBrain>();
    }
}
