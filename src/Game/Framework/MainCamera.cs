namespace Streetlore;

/// <summary>Marks the eye through which the player sees the scene.</summary>
public sealed class MainCamera : SingletonBehaviour<MainCamera>
{
    public Camera cam { get; private set; } = null!;

    protected override void Created()
    {
        base.Created();
        cam = owner.Get<Camera>()!;
    }

    /// <summary>Turns something flat so that the player sees it from the front.</summary>
    public static void Face(SceneObject flat) { if (Here is { } eye) flat.LookAlong(flat.worldPosition - eye.owner.worldPosition); }
}

/// <summary>Marks the scene's sun, which some scenes put out.</summary>
public sealed class MainDirectionalLight : SingletonBehaviour<MainDirectionalLight>
{
    public Daylight light { get; private set; } = null!;

    protected override void Created()
    {
        base.Created();
        light = owner.Get<Daylight>()!;
    }
}
