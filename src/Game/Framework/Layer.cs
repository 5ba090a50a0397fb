namespace Streetlore;

/// <summary>What the numbers of layers stand for, in rays, collisions and templates.</summary>
public enum Layer
{
    Default = 0,
    /// <summary>Areas that scripts measure. No tap stops there.</summary>
    Area = 1,
    /// <summary>Bubbles and signs over a thing, which answer a tap.</summary>
    Sign = 2,
    /// <summary>Things that answer a touch.</summary>
    React = 5,
    Monster = 7, Player = 8,
    /// <summary>Other things that the player can aim at.</summary>
    Focus = 9,
    MapFlying = 10, Prop = 11, Drop = 12,
    /// <summary>What the player shoots. No ray looks for it.</summary>
    Shot = 13,
    Ground = 14, Citizen = 15,
    GoogleMapFloor = 16, GoogleMapStructure = 17,
    HighGround = 19,
    /// <summary>Models whose picture is taken.</summary>
    Portrait = 20,
    /// <summary>Of rooms at home.</summary>
    Ceiling = 21,
    /// <summary>Things of a zone in the street.</summary>
    Zone = 22,
    Preview = 28, EnvironmentWall = 31,
}

public static class Layers
{
    /// <summary>The mask that rays and overlaps ask for.</summary>
    public static int Of(params ReadOnlySpan<Layer> layers)
    {
        var mask = 0;
        foreach (var layer in layers) mask |= 1 << (int)layer;
        return mask;
    }
}
