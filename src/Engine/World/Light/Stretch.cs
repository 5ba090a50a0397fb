using System.Numerics;
using System.Runtime.Intrinsics;
using SkiaSharp;

namespace Engine;

/// <summary>Enlarges pictures in memory, mixing neighbours as the canvas does, in less than half its time.</summary>
sealed unsafe class Stretch
{
    /// <summary>So many pixels are made at once, of no more than as many.</summary>
    const int Some = 8;

    SKSizeI _from, _to;
    /// <summary>For each group of pixels in a row: the first that they come from, which of those that follow are theirs, and how much of the next one.</summary>
    (int First, Vector256<uint> Own, Vector256<uint> Share)[] _groups = [];

    void Prepare(SKSizeI from, SKSizeI to)
    {
        if ((_from, _to) == (from, to)) return;
        (_from, _to) = (from, to);
        _groups = new (int, Vector256<uint>, Vector256<uint>)[(to.Width + Some - 1) / Some];
        Span<uint> own = stackalloc uint[Some], shares = stackalloc uint[Some];
        for (var group = 0; group < _groups.Length; group++)
        {
            var first = PlaceOf(group * Some, from.Width, to.Width).Place;
            for (var k = 0; k < Some; k++)
            {
                var (place, share) = PlaceOf(Math.Min(group * Some + k, to.Width - 1), from.Width, to.Width);
                (own[k], shares[k]) = ((uint)(place - first), share);
            }
            _groups[group] = (first, Vector256.Create<uint>(own), Vector256.Create<uint>(shares));
        }
    }

    /// <summary>The middles of the pixels lie over each other, and nothing lies beyond the last ones.</summary>
    static (int Place, uint Share) PlaceOf(int pixel, int from, int to)
    {
        var at = Math.Clamp((pixel + 0.5f) * from / to - 0.5f, 0, from - 1);
        return ((int)at, (uint)((at - (int)at) * 256));
    }

    /// <summary>Draws a part of a picture that is to fill all of another one.</summary>
    /// <param name="picture">Row by row, with room for some pixels behind the last one.</param>
    /// <param name="part">Of the paper.</param>
    /// <param name="drift">Where a row has been until the picture was taken, by shares of it: its height, its left and its right end.</param>
    public void Print(uint* picture, SKSizeI size, SKPixmap paper, SKRectI part, Func<float, Vector3>? drift = null)
    {
        Prepare(size, new(paper.Width, paper.Height));
        var (pixels, width) = ((nint)paper.GetPixels(), paper.RowBytes / sizeof(uint));
        int first = part.Left / Some, end = (part.Right + Some - 1) / Some;
        void Strip(int strip, int strips)
        {
            var mixed = stackalloc uint[size.Width + 4 * Some];
            var row = mixed + Some;                         // whoever drifts looks a little beyond its ends
            for (var y = part.Top + part.Height * strip / strips; y < part.Top + part.Height * (strip + 1) / strips; y++)
            {
                var was = drift?.Invoke((y + 0.5f) / _to.Height) ?? new((y + 0.5f) / _to.Height, 0, 1);
                if (drift is null) MixRows(picture, was.X, row, first, end);
                else MixWholeRows(picture, was.X, row);
                var target = (uint*)pixels + y * width;
                float aside = was.Y * _from.Width, wider = (was.Z - was.Y - 1) * _from.Width / _groups.Length;
                for (var group = first; group < end; group++)
                {
                    var (from, own, share) = _groups[group];
                    if (drift is not null)
                    {
                        var way = (int)MathF.Round((aside + wider * (group + 0.5f)) * 256);
                        share += Vector256.Create((uint)(way & 255));
                        own += share >> 8;
                        share &= Vector256.Create(255u);
                        from = Math.Clamp(from + (way >> 8), -Some, _from.Width);
                    }
                    var made = Mix(Vector256.Shuffle(Vector256.Load(row + from), own), Vector256.Shuffle(Vector256.Load(row + from + 1), own), share);
                    var x = group * Some;
                    if (x >= part.Left && x + Some <= part.Right) made.Store(target + x);
                    else for (var k = Math.Max(part.Left - x, 0); k < Some && x + k < part.Right; k++) target[x + k] = made[k];
                }
            }
        }
        Strips.Share(part.Width * part.Height, Strip);
    }

    /// <summary>The two rows between which one lies, as far as some groups need them.</summary>
    /// <param name="height">Of all rows.</param>
    void MixRows(uint* picture, float height, uint* row, int first, int end)
    {
        var at = Math.Clamp(height * _from.Height - 0.5f, 0, _from.Height - 1);
        var (above, share) = ((int)at, (uint)((at - (int)at) * 256));
        uint* upper = picture + above * _from.Width, lower = picture + Math.Min(above + 1, _from.Height - 1) * _from.Width;
        var shares = Vector256.Create(share);
        for (var x = _groups[first].First; x <= _groups[end - 1].First + Some; x += Some)
            Mix(Vector256.Load(upper + x), Vector256.Load(lower + x), shares).Store(row + x);
    }

    /// <summary>What lies beyond their ends looks like these.</summary>
    void MixWholeRows(uint* picture, float height, uint* row)
    {
        MixRows(picture, height, row, 0, _groups.Length);
        new Span<uint>(row - Some, Some).Fill(row[0]);
        new Span<uint>(row + _from.Width, 3 * Some).Fill(row[_from.Width - 1]);
    }

    /// <param name="share">Of the other colour, of 256.</param>
    public static Vector256<uint> Mix(Vector256<uint> color, Vector256<uint> other, Vector256<uint> share)
    {
        Vector256<uint> even = Vector256.Create(0xFF00FFu), rest = Vector256.Create(256u) - share;
        return ((color & even) * rest + (other & even) * share >> 8 & even) | (color >> 8 & even) * rest + (other >> 8 & even) * share & ~even;
    }
}
