namespace Streetlore;

/// <summary>Goes after it has been shown so many times and once more.</summary>
public sealed class PerformCountDestroy : Behaviour
{
    public int targetPerformTime;
    int _performTimeCount;

    protected override void Enabled() => _performTimeCount++;
    protected override void FirstFrame() => _performTimeCount = 0;
    protected override void Disabled() { if (_performTimeCount >= targetPerformTime) owner.Destroy(); }
}

/// <summary>Starts turned by chance, so that a row of the same things looks grown.</summary>
public sealed class RandomLocalRotateOnSpawn : Behaviour
{
    public bool x, y = true, z;

    protected override void FirstFrame()
    {
        static float Any(bool wanted) => wanted ? Chance.Next(360) : 0;
        owner.angles = new(Any(x), Any(y), Any(z));
    }
}

/// <summary>For buttons that lead to the map.</summary>
public sealed class LandingScripts : Behaviour
{
    public void GoMainPage() => Scenes.Load(SceneNames.Map);
}

/// <summary>The things of a template that scripts take over.</summary>
public sealed class SceneObjects : Behaviour
{
    public List<SceneObject> goList = [];
}

public static class EngineVogTools
{
    public static void SetLayerRecursively(SceneObject go, int layerNumber) => go.SetLayer(layerNumber);
}
