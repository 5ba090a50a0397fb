namespace Streetlore;

/// <summary>
/// Will choose what of the map is shown. There are no kinds to choose from yet, so the page opens with a clear list and a
/// button at rest, and its answers wait for them.
/// </summary>
public sealed class MapFilterUI : BaseUI<MapFilterUI>
{
    public QimButton5 exploreButton = null!;
    public CustomListView mLoopListView = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        mLoopListView.owner.GetOrAdd<CanvasGroup>().alpha = 0;
        exploreButton.SetEnabled(false);
    }

    public void UpdateLayout() { }
    public void OnItemPressed(MapFilterItem item) { }
    public void OnPressExplore() { }
    public SceneObject? OnGetItemByIndex(CustomListView listView, int index) => null;
}

public sealed class MapFilterItem : Behaviour;

/// <summary>Takes a thing out of sight while the filter of the map says no.</summary>
public sealed class HidedByMapFilter : Behaviour
{
    /// <summary>What was on, children before their parents, and shall be on again.</summary>
    readonly List<Behaviour> renderers = [], particleSystems = [], colliders = [];

    public void Hide()
    {
        Forget();
        if (owner.rect is not null) owner.SetActive(false);
        else Collect(owner);
    }

    void Collect(SceneObject thing)
    {
        foreach (var child in thing.children) Collect(child);
        foreach (var behaviour in thing.behaviours)
        {
            var list = behaviour switch
            {
                Particles { isPlaying: true } => particleSystems,
                Model or Loose or Particles => renderers,
                Collider => colliders,
                _ => null,
            };
            if (!behaviour.enabled || list is null) continue;
            behaviour.enabled = false;
            list.Add(behaviour);
        }
    }

    public void Resume()
    {
        if (owner.rect is not null) owner.SetActive(true);
        foreach (var behaviour in renderers.Concat(particleSystems).Concat(colliders)) if (behaviour.IsAlive()) behaviour.enabled = true;
        foreach (var resting in renderers.OfType<Particles>()) resting.Clear();
        foreach (var playing in particleSystems.OfType<Particles>()) if (playing is { isOn: true, isPlaying: false }) playing.Play();
        Forget();
        owner.Remove(this);
    }

    void Forget()
    {
        renderers.Clear();
        particleSystems.Clear();
        colliders.Clear();
    }
}
