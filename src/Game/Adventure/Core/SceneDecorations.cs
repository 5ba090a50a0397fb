/*
 * Lets the point on the map dress the scene. Both decoration behaviours enter a static register in
 * their first frame, hide themselves, and leave the register when destroyed. The two systems then
 * read the current point and switch on what it names, so they reach only decorations whose first
 * frame has passed.
 */
namespace Streetlore;

/// <summary>A decoration that waits hidden until the point on the map wants it.</summary>
public sealed class TurnOnDeco : Behaviour
{
    public static readonly List<TurnOnDeco> turnOnDecoList = [];
    public string key = "";

    protected override void FirstFrame()
    {
        turnOnDecoList.Add(this);
        owner.SetActive(false);
    }

    protected override void Destroyed() => turnOnDecoList.Remove(this);
}

/// <summary>A free place for something that the point on the map brings along.</summary>
public sealed class AddOnDeco : Behaviour
{
    public static readonly Dictionary<int, AddOnDeco> addOnDecoList = [];
    public int id;

    protected override void FirstFrame()
    {
        addOnDecoList[id] = this;
        owner.SetActive(false);
    }

    /// <summary>
    /// A later place with the same id takes over the entry, so the older one removes it only while
    /// it is still its own.
    /// </summary>
    protected override void Destroyed() { if (addOnDecoList.GetValueOrDefault(id) == this) addOnDecoList.Remove(id); }
}

public sealed class sTurnOnDeco : ECS_Systems
{
    public override void Excute()
    {
        if (cAdventurePointData.Here is not { turnOnDeco: var wanted }) return;
        foreach (var deco in TurnOnDeco.turnOnDecoList) if (wanted.Contains(deco.key)) deco.owner.SetActive(true);
    }
}

public sealed class sAddOnDeco : ECS_Systems
{
    public override void Excute()
    {
        if (!cAdventurePointData.HasInstance) return;
        foreach (var (id, (address, _)) in cAdventurePointData.Instance.addOnDeco)
        {
            if (!AddOnDeco.addOnDecoList.TryGetValue(id, out var place)) continue;
            // Loading may end after the place is gone, hence the check; until then the place stays
            // hidden.
            Scenes.Instantiate(address, place.owner).Completed += _ => { if (place.IsAlive()) place.owner.SetActive(true); };
        }
    }
}
