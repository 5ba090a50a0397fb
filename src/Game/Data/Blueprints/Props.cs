/*
 * Describes an object in the world: what it looks like and withstands, which items are suggested
 * in front of it, what can be done with it and what it drops. Actions, drops and suggested tools
 * appear both as references and as names, in separate fields that have to be kept in step by
 * whoever fills them.
 */
namespace Streetlore;

public sealed class PropBlueprint
{
    public string? _id, name, type;
    public mLocaleText? displayName, description;
    public PropData? propData;
    public PropRequirement? requirements;
    public PropActionData? actionData;
    public DropBlueprint? drop;
    public string? actionName, dropName;
    public List<mInfoData>? infoData;
}

public sealed class PropData
{
    public bool isPickup;
    public string? propViewAddress;
    public int hp, def;
    public bool suggestItem;
    public string? suggestItemName;
    public ImageRenderInfo? camInfo;
    public List<PropSetPartData>? parts;
    public List<ItemBlueprint>? suggestionTools;
    public List<string>? suggestionToolsName;
}

/// <summary>Which items the player is offered in front of it.</summary>
public sealed class PropRequirement { public PropSuggestionItemSlot? suggestionItemSlot; }

public sealed class PropSuggestionItemSlot
{
    /// <summary>
    /// Independent of the list below: adding names to specificItems does not turn this on.
    /// </summary>
    public bool isUseSpecificItem;
    public List<string>? specificItems;
    public bool hideEmptySlot;
    public int controlRowCount = 1;
}

public sealed class PropActionData
{
    public string? name;
    public List<PropAction>? data;
    public List<PropResult>? resultData;
}

/// <summary>The parts of a prop in their short form.</summary>
public sealed class PropPartPlan { public PropBlueprint? planFor; public PropSetPartPlan[]? partPlan; }

public sealed class PropsDatabase { public PropBlueprint[]? propsData; }
