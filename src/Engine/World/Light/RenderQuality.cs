namespace Engine;

/// <summary>How much effort goes into a frame. A game picks one for the place and for what the machine can do.</summary>
[Record]
public sealed class RenderQuality
{
    /// <summary>The world's share of the window's pixels in each direction; the canvas stays sharp.</summary>
    public float scale = 1;
    /// <summary>The part of that which is enough while the eye goes along, where the processor draws.</summary>
    public float going = 1;
    /// <summary>It also gets no more pixels of a wide world than so many times those of the game.</summary>
    public float wide = 1.5f;
    /// <summary>The limit of <see cref="wide"/> while most of what one sees changes all the time.</summary>
    public float wideAndBusy = 1.5f;
    /// <summary>The side of the shadow map; 0 for no shadows.</summary>
    public int shadows = 1024;
    /// <summary>How far away things still have all their corners.</summary>
    public float detail = 1;

    public static readonly RenderQuality Low = new() { scale = 0.7f, shadows = 0, detail = 0.6f };
    public static readonly RenderQuality Middle = new();
    public static readonly RenderQuality High = new() { shadows = 2048, detail = 1.5f };

    public static RenderQuality Current = Middle;

    /// <summary>A share of the pixels on top of that, for a whole kind of device.</summary>
    public static float resolution = 1;

    internal static float Share => Current.scale * resolution;
}
