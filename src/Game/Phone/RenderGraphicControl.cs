namespace Streetlore;

/// <summary>How much effort goes into drawing, by where the player is and what they have chosen: 0 low, 1 middle, 2 top.</summary>
public static class RenderGraphicControl
{
    public sealed record RenderAsset(RenderQuality low, RenderQuality middle, RenderQuality top);

    /// <summary>A whole town in sight, some metres of it, and one room: small places need no cuts in their pixels, and no large shadow maps.</summary>
    static readonly RenderAsset
        mapSceneAsset = new(RenderQuality.Low, new() { shadows = 2048, going = 0.72f }, RenderQuality.High),
        adventureHereAsset = new(RenderQuality.Low, new() { going = 0.72f }, RenderQuality.High),
        homeSceneAsset = new(new() { shadows = 512, detail = 0.8f }, new() { wide = 4 }, RenderQuality.High),
        stageAsset = new(homeSceneAsset.low, new() { wideAndBusy = 1 }, RenderQuality.High);

    static int _graphicQuality, _stituation;

    /// <summary>Counts from the next place on.</summary>
    public static void SetGraphicQualityAtStartUp(int quality) { if (quality is >= 0 and <= 2) _graphicQuality = quality; }

    public static void UpdateGraphicQuality(int quality)
    {
        if (quality is < 0 or > 2) return;
        _graphicQuality = quality;
        Apply(_stituation);
    }

    public static void SetRenderGraphicInMapMode() => Apply(0);
    public static void SetRenderGraphicInAdventureHere() => Apply(1);
    public static void SetRenderGraphicInHome() => Apply(2);
    public static void SetRenderGraphicInStage() => Apply(3);

    static void Apply(int stituation)
    {
        _stituation = stituation;
        var asset = stituation switch { 0 => mapSceneAsset, 1 => adventureHereAsset, 2 => homeSceneAsset, _ => stageAsset };
        RenderQuality.Current = _graphicQuality switch { 0 => asset.low, 1 => asset.middle, _ => asset.top };
    }

    /// <summary>What this device's graphics memory is good for.</summary>
    public static int GetMySetting() => Device.Current.graphicsMemory switch { <= 1024 => 0, <= 2048 => 1, _ => 2 };
}

public sealed class sSetupGraphicAfterCompleteLogin : ECS_Systems
{
    public override void Excute() => RenderGraphicControl.SetRenderGraphicInMapMode();
}
