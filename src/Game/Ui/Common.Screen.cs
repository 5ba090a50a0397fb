namespace Streetlore;

// What screens are measured and written with.
partial class Common
{
    /// <summary>In the units of the canvas.</summary>
    public static System.Numerics.Vector2 GetScreenSize() => UIController.ScreenSize;

    public static FontFace GetFont(string fontFamily, string fontWeight)
        => new($"Fonts/{fontFamily}-{(fontWeight == "600" ? "SemiBold" : "")}");
}
