using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>Where the player has put the window, in a file from one start to the next.</summary>
sealed class WindowPlace(string file)
{
    /// <summary>Of the screen's height: title bars and panels want the rest, and the game's own buttons lie at its bottom.</summary>
    const float MostHigh = 0.9f;
    /// <summary>Most screens are so many times as wide as high. The world fills all that it gets, where a card draws it.</summary>
    const float Wide = 16 / 9f;

    /// <summary>Where it stands, or would if it did not fill the screen.</summary>
    SKRectI _usual;

    /// <summary>As it was left, if all of it is still on a screen; else in the middle, as large as the desktop shows other things.</summary>
    public void Restore()
    {
        var (kept, isMaximised) = Read();
        var isThere = kept is { } known && Enumerable.Range(0, Raylib.GetMonitorCount()).Any(screen => AreaOf(screen).Contains(known));
        _usual = isThere ? kept!.Value : InTheMiddle();
        Put(_usual);
        if (isMaximised) Raylib.MaximizeWindow();
    }

    static SKRectI InTheMiddle()
    {
        var screen = Platform.freeScreen ?? AreaOf(Raylib.GetCurrentMonitor());
        var usual = Platform.enlargesWindows ? 1 : Raylib.GetWindowScaleDPI().Y;
        var scale = MathF.Min(usual, MostHigh * screen.Height / Raylib.GetScreenHeight());
        int width = (int)MathF.Round(Raylib.GetScreenWidth() * scale), height = (int)MathF.Round(Raylib.GetScreenHeight() * scale);
        if (!GraphicsCard.isMissing) width = Math.Max(width, (int)MathF.Min(MostHigh * screen.Width, height * Wide));
        return SKRectI.Create(screen.MidX - width / 2, screen.MidY - height / 2, width, height);
    }

    public void Keep()
    {
        bool isMaximised = Raylib.IsWindowMaximized();
        if (!isMaximised && Raylib.GetScreenWidth() > 0)    // Windows takes the size from a window that is put away
        {
            var corner = Raylib.GetWindowPosition();
            _usual = SKRectI.Create((int)corner.X, (int)corner.Y, Raylib.GetScreenWidth(), Raylib.GetScreenHeight());
        }
        try { File.WriteAllText(file, $"{_usual.Left} {_usual.Top} {_usual.Width} {_usual.Height}{(isMaximised ? " 1" : "")}"); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { }      // then it opens in the middle next time
    }

    (SKRectI? Place, bool IsMaximised) Read()
    {
        try
        {
            var numbers = File.ReadAllText(file).Split(' ').Select(int.Parse).ToArray();
            if (numbers is not [var left, var top, > 0 and var width, > 0 and var height, .. var more]) return default;
            return (SKRectI.Create(left, top, width, height), more is [1]);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or FormatException or OverflowException) { return default; }
    }

    internal static SKRectI AreaOf(int screen)
    {
        var corner = Raylib.GetMonitorPosition(screen);
        return SKRectI.Create((int)corner.X, (int)corner.Y, Raylib.GetMonitorWidth(screen), Raylib.GetMonitorHeight(screen));
    }

    internal static void Put(SKRectI place)
    {
        Raylib.SetWindowSize(place.Width, place.Height);
        Raylib.SetWindowPosition(place.Left, place.Top);
    }
}
