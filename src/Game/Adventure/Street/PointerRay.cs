namespace Streetlore;

/// <summary>What the first finger has just come down on, out in the scene.</summary>
public static class PointerRay
{
    const float Reach = 100;

    public static bool Pressed(out Hit hit)
    {
        hit = default;
        return Device.Current.fingers.touches is [{ phase: TouchPhase.Began, isOfWheel: false } first, ..]
            && Canvas.Under(first.position) is null
            && Camera.Main is { } eye && Physics.Raycast(eye.RayThrough(first.position), out hit, Reach, 1 << (int)Layer.Prop);
    }
}
