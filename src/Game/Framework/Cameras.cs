/*
 * Moves its owner toward a living target plus a displacement, frame by frame; OrbitToParent and
 * GyroscopeCamera add nothing to Behaviour.
 */
using System.Numerics;

namespace VogTools.Camera;

/// <summary>Glides after its target.</summary>
public sealed class TraceObjectCamera : Behaviour
{
    public SceneObject target = null!;
    public Vector3 displacement;
    public float smoothTime = 0.2f;

    /// <summary>
    /// Passed by ref to Smooth.Follow, so the speed carries over from frame to frame.
    /// </summary>
    Vector3 _currentMovementVelocity;

    protected override void Frame() { if (target.IsAlive()) FollowPos(); }

    void FollowPos()
        => owner.worldPosition = Smooth.Follow(owner.worldPosition, target.worldPosition + displacement, ref _currentMovementVelocity,
            smoothTime, Host.Current.delta);
    public void LookTo() => owner.LookAt(target.worldPosition);
}

public sealed class OrbitToParent : Behaviour;
public sealed class GyroscopeCamera : Behaviour;
