using SkiaSharp;

namespace Streetlore;

/// <summary>A room as its template brings it: walls, floor plan, cameras, light, and where citizens stand.</summary>
public sealed class BoxHomeSpaceShip : Behaviour
{
    public BoxHomeSpaceShipWall wall = null!;
    public BoxHomeSpaceShipControl control = null!;
    public BoxHomeSpaceShipSetup setup = null!;
    public BoxHomeSpaceShipRender render = null!;
    public List<SceneObject> citizenDefaultPoint = [];
    public List<HomeClickInteraction> clickInteractions = [];

    public void Init()
    {
        wall.Init();
        render.Init();
        BoxHomeManager.Instance.control.SpaceShipInit(control);
        BoxHomeManager.Instance.charactor.Init(this);
        foreach (var interaction in clickInteractions) interaction.Setup();
    }
}

/// <summary>The colours that the air of a room gives to everything.</summary>
[Record]
public sealed class EnvironmentRender
{
    /// <summary>A light whose sky is seen around the room.</summary>
    public Template? skybox;
    public SKColor skyColor = new(0xFFDCD6FF), EquatorColor = SKColors.White, groundColor = new(0xFFFFD4B8), fogColor = new(0xFFFFD3BE);
}

public sealed class BoxHomeSpaceShipRender : Behaviour
{
    public EnvironmentRender currentSkyColor = new();

    public void Init()
    {
        var (light, own) = (Daylight.Current, currentSkyColor);
        if (own.skybox?.ready.Get<Daylight>() is { } sky)
            (light.skyTop, light.skyBottom, light.skyRange) = (sky.skyTop, sky.skyBottom, sky.skyRange);
        light.sky = light.sky with { Color = own.skyColor };
        light.rim = light.rim with { Color = own.EquatorColor };
        light.ground = light.ground with { Color = own.groundColor };
        light.fog = own.fogColor;
    }
}

public sealed class BoxHomeSpaceShipSetup : Behaviour
{
    public int MAX_X_SPACE = 24, MAX_Z_SPACE = 24, MAX_H_SPACE = 12;
    public float UNIT = 0.25f;
}

/// <summary>The eyes of a room: some to look around, the last pair of limits for the one that furnishes.</summary>
public sealed class BoxHomeSpaceShipControl : Behaviour
{
    public SceneObject profileCam = null!, camTransform = null!;
    public List<SceneObject> viewCam = [], viewPos = [], viewPosMin = [], viewPosMax = [];
    public List<int> viewCamIndexList = [];
    public float MOVE_SPEED = 200;
}

/// <summary>Walls between the eye and the room fade away, as far as they are made of what walls are made of.</summary>
public sealed class BoxHomeSpaceShipWall : Behaviour
{
    public List<SceneObject> wallLeft = [], wallRight = [], wallFront = [], wallTop = [], wallBack = [];
    public List<Material> mat = [];
    public float aphlaOffset, shipAngle;

    /// <summary>What fades on each side.</summary>
    public List<SceneObject>[] wall { get; private set; } = [];

    List<SceneObject>[] Groups => [wallLeft, wallRight, wallFront, wallTop, wallBack];

    public void Init()
    {
        wall = [.. Groups.Select(side =>
        {
            var found = new HashSet<SceneObject>();
            foreach (var part in side) SearchMat(part, found);
            return found.ToList();
        })];
        foreach (var part in wall.SelectMany(side => side)) Material.Of(part).throwsShadow = false;      // else one that is hardly there darkens the room
    }

    /// <summary>What shows nothing itself is no wall, nor is anything on it.</summary>
    public void SearchMat(SceneObject t, HashSet<SceneObject> found)
    {
        if (t.Get<Model>() is null) return;
        if (t.Get<Material>() is { } own && mat.Contains(own)) found.Add(t);
        foreach (var child in t.children) SearchMat(child, found);
    }

    /// <summary>One that cannot be seen is not drawn either.</summary>
    public void SetWallA(params ReadOnlySpan<float> opacities)
    {
        for (var i = 0; i < wall.Length && i < opacities.Length; i++)
            foreach (var part in wall[i])
            {
                var alpha = (byte)(Math.Clamp(opacities[i], 0, 1) * 255);
                Material.Of(part).tint = Material.Of(part).tint.WithAlpha(alpha);
                part.SetActive(alpha > 4);
            }
    }

    public void SetWall(params ReadOnlySpan<bool> shown)
    {
        var groups = Groups;
        for (var i = 0; i < groups.Length && i < shown.Length; i++)
            foreach (var wall in groups[i]) wall.SetActive(shown[i]);
    }

    /// <summary>How solid each wall is for an eye that looks this way: one that it looks out of not at all.</summary>
    public static float[] Opacities(float yaw, float offset)
    {
        float At(float wall) => MathF.Max(MathF.Abs(yaw - wall) / 90 - offset, 0);
        return [At(90), At(270), At(180), 0, MathF.Min(At(0), At(360))];
    }
}

/// <summary>Something in a room that answers a tap, though not without a rest.</summary>
public class HomeClickInteraction : Behaviour
{
    public Collider? collider;
    public Animator? clickPresent;
    public string clickPresentTriggerKey = "";
    public float cd = 1;
    float _cd;

    public virtual void Setup() => SetClickReact();
    void SetClickReact() { if (collider is not null) collider.owner.GetOrAdd<TapReactor>().React += OnClick; }
    protected override void Frame() => _cd = MathF.Max(0, _cd - Host.Current.delta);

    public void OnClick(System.Numerics.Vector3 tapPosition)
    {
        if (_cd > 0) return;
        _cd = cd;
        ClickAction(tapPosition);
    }

    public virtual void ClickAction(System.Numerics.Vector3 tapPosition)
    {
        if (clickPresentTriggerKey != "") clickPresent?.SetTrigger(clickPresentTriggerKey);
    }
}

public sealed class HomeClickInteractAnimation : HomeClickInteraction
{
    public Animator? animator;
    public string triggerKey = "";

    public override void ClickAction(System.Numerics.Vector3 tapPosition)
    {
        base.ClickAction(tapPosition);
        if (triggerKey != "") animator?.SetTrigger(triggerKey);
    }
}
