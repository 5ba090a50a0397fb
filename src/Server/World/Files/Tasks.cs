namespace Streetlore.Server.Entries;

// tasks.json: errands for neighbours.

public sealed class TasksFile
{
    /// <summary>What can be taken along as a snack.</summary>
    [Names("item type"), Needed] public List<string> itemTypes = [];
    public List<Errand> tasks = [];
}

[KnownAs("errand")]
public sealed class Errand : Named
{
    [Needed] public Words about = new();
    [Needed] public int minutes;
    [Names("template"), Needed] public string model = "";
    [Needed] public Words how = new();
    [Names("item")] public List<string> highlights = [];
    [Needed] public List<ErrandEvent> events = [];
}

/// <summary>What may happen on the way.</summary>
public sealed class ErrandEvent : Words
{
    [Needed] public Words text = new();
    [Needed] public Amounts rewards = Amounts.None;
}
