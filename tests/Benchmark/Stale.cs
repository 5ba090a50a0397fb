using SkiaSharp;

namespace Streetlore.Benchmark;

sealed partial class MapView
{
    /// <summary>Plays, and counts the old pixels in the worst of some frames.</summary>
    /// <param name="folder">Takes pictures of it, or none.</param>
    public int Stale(string what, float seconds, string? folder, Action<int>? play = null)
    {
        var (most, frame) = (0, 0);
        void Look(int stale, SKBitmap shown, SKBitmap whole)
        {
            if (stale <= most) return;
            most = stale;
            if (folder is null) return;
            Save(shown, Path.Combine(folder, $"{what} shown.png"));
            Save(whole, Path.Combine(folder, $"{what} whole.png"));
        }
        for (var end = _host.time + seconds; _host.time < end; frame++)
        {
            play?.Invoke(frame);
            _window.Run(1);
            if (frame % 7 == 6) OldPixels.Count(_window, Look);      // what is stale stays for some frames, and adds up
        }
        return most;
    }

    static void Save(SKBitmap picture, string file)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        using var stream = File.Create(file);
        picture.Encode(stream, SKEncodedImageFormat.Png, 90);
    }
}
