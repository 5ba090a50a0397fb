using System.Runtime.InteropServices;
using SkiaSharp;

namespace Streetlore.Benchmark;

/// <summary>Plays, and compares the window with the same frame drawn whole: what only changes in parts must not leave old pixels.</summary>
sealed partial class MapView
{
    /// <summary>Of one colour of a pixel. Less than this is rounding.</summary>
    const int Visible = 24;

    /// <summary>Pixels that look other than they should, in the worst of some frames.</summary>
    /// <param name="folder">Takes pictures of it, or none.</param>
    public int Stale(string what, float seconds, string? folder, Action<int>? play = null)
    {
        var (most, frame) = (0, 0);
        for (var end = _host.time + seconds; _host.time < end; frame++)
        {
            play?.Invoke(frame);
            _window.Run(1);
            if (frame % 7 != 6) continue;                   // what is stale stays for some frames, and adds up
            using var shown = _window.Shown();
            _window.Repaint();
            using var whole = _window.Shown();
            var stale = Different(shown, whole);
            if (stale <= most) continue;
            most = stale;
            if (folder is null || stale < 30) continue;
            Save(shown, Path.Combine(folder, $"{what} shown.png"));
            Save(whole, Path.Combine(folder, $"{what} whole.png"));
        }
        return most;
    }

    static int Different(SKBitmap one, SKBitmap other)
    {
        if (one.ByteCount != other.ByteCount) return 0;     // the window has just been resized
        var a = MemoryMarshal.Cast<byte, uint>(one.GetPixelSpan());
        var b = MemoryMarshal.Cast<byte, uint>(other.GetPixelSpan());
        var count = 0;
        for (var k = 0; k < a.Length; k++)
            if (a[k] != b[k] && IsSeen(a[k], b[k])) count++;
        return count;
    }

    static bool IsSeen(uint a, uint b)
    {
        for (var shift = 0; shift < 24; shift += 8)
            if (Math.Abs((int)(a >> shift & 0xFF) - (int)(b >> shift & 0xFF)) > Visible) return true;
        return false;
    }

    static void Save(SKBitmap picture, string file)
    {
        using var stream = File.Create(file);
        picture.Encode(stream, SKEncodedImageFormat.Png, 90);
    }
}
