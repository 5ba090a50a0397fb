namespace Streetlore;

/// <summary>An item as a thing of the world: its model under "View", with weight and a shape that bumps.</summary>
public static class ItemModel
{
    /// <param name="done">Gets null when there is no such model.</param>
    public static Loading Instantiate(string? address, Action<SceneObject?> done)
    {
        var load = Scenes.Instantiate(address ?? "");
        load.Completed += _ => done(load.made is { } made ? Complete(made) : null);
        return load;
    }

    /// <summary>Puts a bare model under "View", and gives it weight and shape. A template that has all this stays as it is.</summary>
    static SceneObject Complete(SceneObject made)
    {
        if (made.children.Exists(child => child.name == "View") && made.Get<Engine.Body>() is not null) return made;
        var thing = new SceneObject(made.name);
        made.SetParent(thing);
        made.name = "View";
        (made.position, made.angles) = (default, default);
        var shape = thing.Add<Collider>();
        shape.enabled = false;
        var body = thing.Add<Engine.Body>();
        (body.kinematic, body.enabled) = (true, false);
        return thing;
    }

    /// <summary>Switches weight and shape off, so that it stays in the hand.</summary>
    public static void Hold(SceneObject thing)
    {
        var (body, shape) = (thing.Get<Engine.Body>()!, thing.Get<Collider>()!);
        (body.kinematic, body.enabled, shape.enabled) = (true, false, false);
    }

    /// <summary>Models stand on their place. In the air they tumble around their middle, which then flies where it was aimed.</summary>
    public static void Centre(SceneObject thing)
    {
        var shape = thing.Get<Collider>()!;
        View(thing).position -= shape.box.middle;
        shape.Refit();
    }

    /// <summary>Switches weight and shape on: from now on it falls and bumps.</summary>
    public static Engine.Body Free(SceneObject thing, bool gravity = true)
    {
        var (body, shape) = (thing.Get<Engine.Body>()!, thing.Get<Collider>()!);
        shape.enabled = true;
        (body.kinematic, body.gravity, body.enabled) = (false, gravity, true);
        return body;
    }

    public static SceneObject View(SceneObject thing) => thing.children.Find(child => child.name == "View") ?? thing;
}
