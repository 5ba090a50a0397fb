using System.Runtime.InteropServices;
using SkiaSharp;

namespace Streetlore;

/// <summary>Compares a window with the same frame drawn whole: what only changes in parts must not leave old pixels.</summary>
static class OldPixels
{
    /// <summary>Of one colour of a pixel. Less than this is rounding.</summary>
    const int Visible = 24;

    /// <param name="look">Gets what was shown and what should have been.</param>
    public static int Count(Window window, Action<int, SKBitmap, SKBitmap>? look = null)
    {
        using var shown = window.Shown();
        window.Repaint();
        using var whole = window.Shown();
        var count = 0;
        if (shown.ByteCount == whole.ByteCount)             // else the window has just been resized
        {
            var a = MemoryMarshal.Cast<byte, uint>(shown.GetPixelSpan());
            var b = MemoryMarshal.Cast<byte, uint>(whole.GetPixelSpan());
            for (var k = 0; k < a.Length; k++)
                if (a[k] != b[k] && IsSeen(a[k], b[k])) count++;
        }
        look?.Invoke(count, shown, whole);
        return count;
    }

    static bool IsSeen(uint a, uint b)
    {
        for (var shift = 0; shift < 24; shift += 8)
            if (Math.Abs((int)(a >> shift & 0xFF) - (int)(b >> shift & 0xFF)) > Visible) return true;
        return false;
    }
}
