namespace Streetlore;

// Kinds whose member names are written on the wire and in the names of pictures.

public static class AdventureDefine { public enum ObjectiveType { ItemCollect, TimeLimit } }

public sealed partial class Item
{
    public enum Type { All = -1, Magic, Food, Material, Memory, Recipe, Token, Event, rhqej4201, MapTreasure, Avatar }
    public enum Action { no, shootWith, throwOut, eatIn, summonOn, holdUp }
    /// <summary>From common to rare.</summary>
    public enum CardRarity { F, E, D, C, B, A, S, SS, SSS }
}

public static class AdventureStage { public enum Type { Adventure, Puzzle, Crafting, Boss } }
public static class HomeItem { public enum Type { All = -1, Desk, Chair, Storage, Bed, Decoration, Appliance, Others } }

#pragma warning disable CS8981 // names of the wire
public static class PlayerStatus
{
    public enum energy { enough, leak, empty, count }
    public enum hungry { full, hungry, starving, danger, fasting, count }
}

/// <summary>What the attributes of an item may be called.</summary>
public enum ItemAttributeKey { heal, citizen_task }

public static class PlaygroundData { public enum ObjectiveType { TargetPointReached, KilledAllMonster } }
public enum PropSpawnType { prop, pickup, playgroundProps, fixedProp, target }
