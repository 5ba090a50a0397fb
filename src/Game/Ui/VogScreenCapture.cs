/*
 * Points the camera at an off-screen picture, waits until that can be read, and saves it as a PNG
 * under the data folder. GoCapture puts the file name together and starts Capture, which hands the
 * pixels to Write on another thread.
 */
using System.Collections;
using System.Globalization;
using SkiaSharp;

namespace Streetlore;

/// <summary>Beside a camera: writes what that sees as one very large picture, for posters.</summary>
public sealed class VogScreenCapture : Behaviour
{
    const int Width = 14400, Height = 8100, Patience = 10;  // pixels; frames

    public string fileName = "";

    public void GoCapture()
    {
        var now = DeviceClock.Now.ToString("yyyyMMddhhmm", CultureInfo.InvariantCulture);
        StartRoutine(Capture(Path.Combine(Device.Current.dataFolder, "VogScreenCap", $"{fileName}{now}.png"), Width, Height));
    }

    internal IEnumerator Capture(string file, int width, int height)
    {
        Log.Note("Start Capture");
        var camera = owner.Get<Camera>()!;
        using var rT = new LivePicture(width, height);
        camera.target = rT;
        SKImage? pixels = null;
        // A null from Read means that nothing is drawn yet, so a frame passes before each try;
        // after ten the capture gives up.
        for (var frame = 0; pixels is null && frame < Patience; frame++)
        {
            yield return null;
            pixels = rT.Read();
        }
        camera.target = null;
        if (pixels is null)
        {
            Log.Warn("Nothing has drawn what was to be captured.");
            yield break;
        }
        // The size has to be read before Write runs, because Write disposes the pixels.
        Log.Note($"{pixels.Width} : {pixels.Height}");
        yield return Task.Run(() => Write(pixels, file));   // so many pixels take their time
        Log.Note($"{file} Capture Complete");
    }

    static void Write(SKImage pixels, string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        using var stream = File.Create(file);
        using (pixels)
        using (var opaque = pixels.PeekPixels().WithAlphaType(SKAlphaType.Opaque)) opaque.Encode(stream, SKEncodedImageFormat.Png, 100);
    }
}
