namespace Streetlore;

/// <summary>The places of the game, as their scenes are called.</summary>
public static class SceneNames
{
    public const string Map = "MapScene", MapPreview = "MapPreviewScene", Fans = "SuperFansScene", BoxHome = "BoxHomeScene",
        Toys = "InHomeScene";
}
