#pragma warning disable CS0649, CS8618 // filled from the columns of their names
using Engine;

namespace ReadCSV;

/// <summary>A branch of what happens to citizens on their way, as it stands in the table of all branches.</summary>
public sealed class Gen_ExploreEventResults_Data
{
    public string task_event_branch_id, task_event_name, branch_id, depth, next_task_event_name, display_name, display_text;
    public string requirement_type, item_reference, item_count, reward_type, reward_reference, reward_count;
    public int next_depth, priority, random, energy_cost;
    public string image;
    public bool valid;
}

/// <summary>A place that citizens remember.</summary>
public sealed class Gen_ExploreMemory_Data { public string Name, DisplayName; }

// ---- marks of the scenes in which the tables are kept

public sealed class GenExploreEventResults : Behaviour;
public sealed class GenExploreMemory : Behaviour;
