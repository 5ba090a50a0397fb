namespace Streetlore;

/// <summary>How much the game draws: 0 little, 1 some, 2 all.</summary>
public static class RenderGraphicControl
{
    static int _graphicQuality;

    /// <summary>What this device's graphics memory is good for.</summary>
    public static int GetMySetting() => Device.Current.graphicsMemory switch { <= 1024 => 0, <= 2048 => 1, _ => 2 };

    /// <summary>Takes effect with the next scene.</summary>
    public static void SetGraphicQualityAtStartUp(int quality) { if (quality is >= 0 and <= 2) _graphicQuality = quality; }
}
