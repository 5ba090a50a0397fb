/*
 * Turns touches into movements of the toy house's eye and into clicks. Init fetches or adds the
 * gesture layer on its owner, registers three gestures with a callback each, and gives the layer
 * its capture handler. The callbacks work through the setup manager, so InHomeManager.instance has
 * to exist by the time one fires.
 */
namespace Streetlore;

/// <summary>What fingers do in the toy house: a tap picks up, two of them move the eye or bring it closer.</summary>
public sealed class InHomeControl : Behaviour
{
    PanGesture panGesture = null!;
    ScaleGesture scaleGesture = null!;
    TapGesture tapGesture = null!;
    GestureLayer _layer = null!;

    static InHomeSetupManager Setup => InHomeManager.instance!.inHomeSetupManager;

    public void Init()
    {
        _layer = owner.GetOrAdd<GestureLayer>();
        CreatePanGesture();
        CreateScaleGesture();
        CreateTapGesture();
        _layer.captureGestureHandler = CaptureGestureHandler;
    }

    void CreatePanGesture() => panGesture = _layer.Register(new PanGesture { minimumNumberOfTouches = 2 }, PanGestureCallback);
    void CreateScaleGesture() => scaleGesture = _layer.Register(new ScaleGesture(), ScaleGestureCallback);
    void CreateTapGesture() => tapGesture = _layer.Register(new TapGesture(), TapGestureCallback);

    public bool? CaptureGestureHandler(SceneObject obj) => GestureLayer.CapturesByName(obj);

    void TapGestureCallback(Gesture gesture) { if (gesture.state == Gesture.State.Ended) Setup.Click(); }

    void PanGestureCallback(Gesture gesture)
    {
        if (gesture.state != Gesture.State.Executing) return;
        // At a MOVE_SPEED of 200 the last factor is 1, so a delta of 50 becomes 2 units.
        var (eye, way) = (Setup.camTransform, panGesture.delta / 25 * (Setup.MOVE_SPEED / 200));
        eye.worldPosition -= way.X * eye.right + way.Y * eye.up;
    }

    /// <summary>Spreading the fingers comes closer.</summary>
    void ScaleGestureCallback(Gesture gesture)
    {
        if (gesture.state != Gesture.State.Executing) return;
        var eye = Setup.camTransform;
        // A multiplier of 1 means no change; at speed 200, 1.1 goes 2 units forward and 0.9 goes 2
        // back.
        eye.worldPosition += eye.forward * ((scaleGesture.scaleMultiplier - 1) * Setup.MOVE_SPEED / 10);
        Setup.MoveMarker();
    }
}
