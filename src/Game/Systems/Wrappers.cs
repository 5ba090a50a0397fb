namespace VogTools.EngineWrapper;

/// <summary>Where an entity is, in thousandths.</summary>
public sealed class cTransform : ECS_Component
{
    public IntVector position = null!, rotation = null!, scale = null!;

    public override void OnInit(Pool p)
    {
        base.OnInit(p);
        (position, rotation, scale) = (IntVector.Gen(), IntVector.Gen(), IntVector.Gen());
    }

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        position.Release();
        rotation.Release();
        scale.Release();
    }
}

/// <summary>The thing that shows an entity, and that ends with it.</summary>
public sealed class cObject : ECS_Component
{
    public SceneObject? sceneObject;

    public override void OnRelease(Pool p)
    {
        base.OnRelease(p);
        if (sceneObject.IsAlive()) sceneObject.Destroy();
        sceneObject = null;
    }
}
