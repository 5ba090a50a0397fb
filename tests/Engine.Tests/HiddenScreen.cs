using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;
using Raylib_cs;
using SkiaSharp;

namespace Streetlore.Tests;

/// <summary>For tests that need a window: it opens on a screen that nobody sees.</summary>
public abstract class HiddenScreen
{
    Process? _screen;

    [DllImport("libc")] static extern int setenv(string name, string value, int overwrite);

    /// <summary>What the system's programs read is not what .NET keeps, so both are told.</summary>
    protected static void SetDisplay(string name)
    {
        Environment.SetEnvironmentVariable("DISPLAY", name);
        _ = setenv("DISPLAY", name, 1);
    }

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        try
        {
            _screen = Process.Start(new ProcessStartInfo("Xvfb",
                ["-displayfd", "1", "-screen", "0", "800x900x24"]) { RedirectStandardOutput = true, RedirectStandardError = true })!;
            Run("xdotool", "version");
        }
        catch (Win32Exception) { Assert.Ignore("needs Xvfb and xdotool"); }
        SetDisplay(":" + _screen!.StandardOutput.ReadLine());
    }

    [TearDown]
    public void End()
    {
        _screen?.Kill();
        _screen?.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    protected static string Run(string program, params string[] words)
    {
        using var process = Process.Start(new ProcessStartInfo(program, words) { RedirectStandardOutput = true })!;
        return process.StandardOutput.ReadToEnd().Trim();
    }

    /// <summary>What the display has of the window, and not what the game believes to have shown.</summary>
    protected static SKBitmap OnScreen()
    {
        const int WholePixels = 2, Start = 16;              // bytes into what the display gives
        var look = new SKImageInfo(Raylib.GetRenderWidth(), Raylib.GetRenderHeight(), SKColorType.Bgra8888, SKAlphaType.Opaque);
        var image = XGetImage(WindowEvents.display, WindowEvents.window, 0, 0, look.Width, look.Height, -1, WholePixels);
        var pixels = new SKBitmap();
        pixels.InstallPixels(look, Marshal.ReadIntPtr(image, Start), look.RowBytes, static (memory, _) => Marshal.FreeHGlobal(memory));
        _ = XFree(image);
        return pixels;
    }

    [DllImport("libX11.so.6")] static extern int XFree(nint image);
    [DllImport("libX11.so.6")]
    static extern nint XGetImage(nint display, nint window, int left, int top, int width, int height, nint planes, int format);
}
