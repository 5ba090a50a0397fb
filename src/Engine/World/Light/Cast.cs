namespace Engine;

/// <summary>
/// Who can be seen in some trees of objects, or lights them. Most objects only hold others or act. So a frame asks only those
/// who are listed here, and the trees are looked through again when somebody has come or gone.
/// </summary>
sealed class Cast
{
    /// <param name="Coat">The materials on it, as a place in <see cref="coats"/>.</param>
    /// <param name="Whole">The model that it is a part of, as a place in <see cref="models"/>, or -1.</param>
    public readonly record struct Part(Model Model, int Coat, int Whole);

    public readonly List<Part> models = [];
    /// <summary>The pieces of a map. They go nowhere by themselves, and there are hundreds of them.</summary>
    public readonly List<Part> town = [];
    public readonly List<(Loose Loose, int Coat)> looses = [];
    public readonly List<Lamp> lamps = [];
    public readonly List<Camera> cameras = [];
    public readonly List<Canvas> canvases = [];
    public Daylight? daylight { get; private set; }
    /// <summary>Each lies on another one; the first stands for none.</summary>
    public readonly List<(Material? Material, int Below)> coats = [default];

    int _foundAt = -1;

    /// <summary>How often it has looked: with the same number, all are as they were.</summary>
    public int looks { get; private set; }

    /// <summary>Looks through the running scene.</summary>
    public void Find(List<SceneObject> roots)
    {
        if (_foundAt == SceneObject.changes) return;
        Clear();
        foreach (var root in roots) Add(root, coat: 0, whole: -1);
        _foundAt = SceneObject.changes;
    }

    /// <summary>Looks through a thing by itself. Nobody hears of changes in a template.</summary>
    public void Find(SceneObject thing)
    {
        Clear();
        Add(thing, coat: 0, whole: -1);
    }

    void Clear()
    {
        looks++;
        models.Clear();
        town.Clear();
        looses.Clear();
        lamps.Clear();
        cameras.Clear();
        canvases.Clear();
        daylight = null;
        coats.RemoveRange(1, coats.Count - 1);
        _foundAt = -1;
    }

    void Add(SceneObject thing, int coat, int whole)
    {
        if (!thing.active) return;
        if (thing.rect is not null)
        {
            if (thing.Get<Canvas>() is { } canvas) canvases.Add(canvas);
            return;
        }
        if (thing.Get<Material>() is { } material)
        {
            coats.Add((material, coat));
            coat = coats.Count - 1;
        }
        if (thing.isFirst) whole = -1;
        foreach (var behaviour in thing.behaviours)
        {
            if (!behaviour.enabled) continue;
            if (behaviour is Model { isTown: true } piece) town.Add(new(piece, coat, whole));
            else if (behaviour is Model model)
            {
                models.Add(new(model, coat, whole));
                whole = models.Count - 1;
            }
            else if (behaviour is Loose loose) looses.Add((loose, coat));
            else if (behaviour is Lamp lamp) lamps.Add(lamp);
            else if (behaviour is Daylight light) daylight ??= light;
            else if (behaviour is Camera camera) cameras.Add(camera);
        }
        foreach (var child in thing.children) Add(child, coat, whole);
    }
}
