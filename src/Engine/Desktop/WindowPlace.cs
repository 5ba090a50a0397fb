using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>Where the player has put the window, in a file from one start to the next.</summary>
sealed class WindowPlace(string file)
{
    /// <summary>Of the screen's height: title bars and panels want the rest, and the game's own buttons lie at its bottom.</summary>
    const float MostHigh = 0.9f;

    /// <summary>As it was left, if all of it is still on a screen; else in the middle, as large as the desktop shows other things.</summary>
    public void Restore()
    {
        if (Read() is { } kept && Enumerable.Range(0, Raylib.GetMonitorCount()).Any(screen => AreaOf(screen).Contains(kept)))
        {
            Put(kept);
            return;
        }
        var screen = AreaOf(Raylib.GetCurrentMonitor());
        var usual = OperatingSystem.IsMacOS() ? 1 : Raylib.GetWindowScaleDPI().Y;       // macOS enlarges windows by itself
        var scale = MathF.Min(usual, MostHigh * screen.Height / Raylib.GetScreenHeight());
        int width = (int)MathF.Round(Raylib.GetScreenWidth() * scale), height = (int)MathF.Round(Raylib.GetScreenHeight() * scale);
        Put(SKRectI.Create(screen.MidX - width / 2, screen.MidY - height / 2, width, height));
    }

    public void Keep()
    {
        var corner = Raylib.GetWindowPosition();
        try { File.WriteAllText(file, $"{(int)corner.X} {(int)corner.Y} {Raylib.GetScreenWidth()} {Raylib.GetScreenHeight()}"); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }      // then it opens in the middle next time
    }

    SKRectI? Read()
    {
        try
        {
            var numbers = File.ReadAllText(file).Split(' ').Select(int.Parse).ToArray();
            return numbers is [var left, var top, > 0 and var width, > 0 and var height] ? SKRectI.Create(left, top, width, height) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or OverflowException) { return null; }
    }

    static SKRectI AreaOf(int screen)
    {
        var corner = Raylib.GetMonitorPosition(screen);
        return SKRectI.Create((int)corner.X, (int)corner.Y, Raylib.GetMonitorWidth(screen), Raylib.GetMonitorHeight(screen));
    }

    static void Put(SKRectI place)
    {
        Raylib.SetWindowSize(place.Width, place.Height);
        Raylib.SetWindowPosition(place.Left, place.Top);
    }
}
