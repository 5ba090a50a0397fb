using System.Numerics;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Smooths the edges of a picture of the world in memory, in the same way as smooth.fs. Where the processor draws, the driver
/// takes longer to copy a pixel than all of this.
/// </summary>
sealed unsafe class PlainPress
{
    /// <summary>So many pixels around the picture look like its border: no edge is followed further.</summary>
    const int Around = 32;

    int _width, _height;
    /// <summary>What has been drawn, and how light it is. Both begin with the lowest row.</summary>
    uint[] _drawn = [];
    byte[] _light = [];
    /// <summary>Begins with the highest row, and keeps its place in memory.</summary>
    uint[] _smooth = [];

    int stride => _width + 2 * Around;

    /// <summary>All that has been smoothed, as long as nobody comes with another plate.</summary>
    public SKImage picture
        => SKImage.FromPixels(new SKImageInfo(_width, _height, SKColorType.Bgra8888, SKAlphaType.Opaque), Marshal.UnsafeAddrOfPinnedArrayElement(_smooth, 0));

    /// <summary>Takes over a part of what has been drawn, counted from the upper left corner.</summary>
    /// <param name="isFine">Several pixels fall into one, and their average is smooth by itself.</param>
    public void Smooth(RenderTexture2D plate, SKRectI part, bool isFine)
    {
        const int Strips = 4, Few = 30_000;
        Fit(plate.Texture.Width, plate.Texture.Height);
        int low = Math.Max(0, _height - part.Bottom - Around), high = Math.Min(_height, _height - part.Top + Around);
        GraphicsCard.Read(plate, low, high, _drawn.AsSpan(low * _width));
        for (var y = low; y < high && !isFine; y++) Weigh(y);
        if (low == 0) Repeat(0, -Around);
        if (high == _height) Repeat(_height - 1, _height);
        var target = (uint*)Marshal.UnsafeAddrOfPinnedArrayElement(_smooth, 0);
        void Strip(int strip, int strips)
        {
            int top = part.Top + part.Height * strip / strips, end = part.Top + part.Height * (strip + 1) / strips;
            for (var y = top; y < end; y++) Smooth(_height - 1 - y, part.Left, part.Right, target + y * _width, isFine);
        }
        if (part.Width * part.Height < Few) Strip(0, 1);
        else Parallel.For(0, Strips, strip => Strip(strip, Strips));
    }

    void Fit(int width, int height)
    {
        (_width, _height) = (width, height);
        var around = stride * (height + 2 * Around);
        if (_light.Length < around) _light = new byte[around];
        if (_drawn.Length >= width * height) return;        // smaller ones come while one walks
        (_drawn, _smooth) = (new uint[width * height], GC.AllocateArray<uint>(width * height, pinned: true));
    }

    int PlaceOf(int x, int y) => (y + Around) * stride + x + Around;

    void Weigh(int y)
    {
        var colors = _drawn.AsSpan(y * _width, _width);
        var light = _light.AsSpan(PlaceOf(0, y), _width);
        var x = 0;
        for (; x <= _width - Vector256<byte>.Count; x += Vector256<byte>.Count)
        {
            var four = colors[x..];
            Vector256.Narrow(Vector256.Narrow(Next(four), Next(four[8..])), Vector256.Narrow(Next(four[16..]), Next(four[24..]))).CopyTo(light[x..]);
        }
        for (; x < _width; x++) light[x] = (byte)((colors[x] & 255) * 28 + (colors[x] >> 8 & 255) * 151 + (colors[x] >> 16 & 255) * 77 >> 8);
        _light.AsSpan(PlaceOf(-Around, y), Around).Fill(light[0]);
        _light.AsSpan(PlaceOf(_width, y), Around).Fill(light[^1]);

        static Vector256<uint> Next(Span<uint> colors)
        {
            var (color, one) = (Vector256.Create<uint>(colors), Vector256.Create(255u));
            return (color & one) * 28 + (color >> 8 & one) * 151 + (color >> 16 & one) * 77 >> 8;
        }
    }

    void Repeat(int row, int first)
    {
        for (var k = 0; k < Around; k++) _light.AsSpan(PlaceOf(-Around, row), stride).CopyTo(_light.AsSpan(PlaceOf(-Around, first + k), stride));
    }

    /// <summary>Few pixels lie on an edge: all others are copied.</summary>
    void Smooth(int y, int left, int right, uint* target, bool isFine)
    {
        _drawn.AsSpan(y * _width + left, right - left).CopyTo(new(target + left, right - left));
        if (isFine) return;
        fixed (byte* light = _light)
        {
            var row = light + PlaceOf(0, y);
            for (var x = left; x < right; x += Vector256<byte>.Count)
            {
                Vector256<byte> m = Vector256.Load(row + x), n = Vector256.Load(row + x + stride), s = Vector256.Load(row + x - stride),
                    e = Vector256.Load(row + x + 1), w = Vector256.Load(row + x - 1);
                var most = Vector256.Max(m, Vector256.Max(Vector256.Max(n, s), Vector256.Max(e, w)));
                var range = most - Vector256.Min(m, Vector256.Min(Vector256.Min(n, s), Vector256.Min(e, w)));
                var edges = Vector256.GreaterThanOrEqual(range, (most >> 3) + Vector256.Create((byte)16)).ExtractMostSignificantBits();
                for (; edges != 0; edges &= edges - 1)
                {
                    var k = BitOperations.TrailingZeroCount(edges);
                    if (x + k < right) target[x + k] = Smooth(row + x + k, x + k, y, range[k]);
                }
            }
        }
    }

    /// <summary>The nearer the end of its edge, the more of the other side belongs into a pixel.</summary>
    uint Smooth(byte* at, int x, int y, int range)
    {
        int m = at[0], n = at[stride], s = at[-stride], e = at[1], w = at[-1],
            ne = at[stride + 1], nw = at[stride - 1], se = at[1 - stride], sw = at[-1 - stride];
        var lies = Math.Abs(ne + se - 2 * e) + 2 * Math.Abs(n + s - 2 * m) + Math.Abs(nw + sw - 2 * w)
            >= Math.Abs(ne + nw - 2 * n) + 2 * Math.Abs(e + w - 2 * m) + Math.Abs(se + sw - 2 * s);
        var (before, after, aside, way) = lies ? (s, n, stride, 1) : (w, e, 1, stride);
        var step = Math.Abs(after - m) >= Math.Abs(before - m) ? 1 : -1;
        var other = step > 0 ? after : before;
        var (right, left) = (Follow(at, aside * step, way, m, other), Follow(at, aside * step, -way, m, other));
        var near = right.Far < left.Far ? right : left;
        var shift = near.Off < 0 != m < other ? 0.5f - near.Far / (float)(right.Far + left.Far) : 0;

        // What is thinner than a pixel would flicker.
        var blur = MathF.Min(1, MathF.Abs((2 * (n + s + e + w) + ne + nw + se + sw) / 12f - m) / range);
        blur *= blur * (3 - 2 * blur);
        var there = lies ? Math.Clamp(y + step, 0, _height - 1) * _width + x : y * _width + Math.Clamp(x + step, 0, _width - 1);
        return Mix(_drawn[y * _width + x], _drawn[there], (uint)(256 * MathF.Max(shift, 0.6f * blur * blur)));
    }

    /// <summary>How far the edge goes on, in half pixels, and how much lighter or darker it is where it ends.</summary>
    static (int Far, int Off) Follow(byte* at, int aside, int way, int m, int other)
    {
        var (far, off) = (0, 0);
        foreach (var next in (ReadOnlySpan<int>)[2, 5, 9, 17, 41])
        {
            far = next;
            byte* one = at + way * (far / 2), two = one + way * (far & 1);
            off = one[0] + one[aside] + two[0] + two[aside] - 2 * (m + other);
            if (Math.Abs(off) >= Math.Abs(other - m)) break;
        }
        return (far, off);
    }

    static uint Mix(uint from, uint to, uint share)
    {
        const uint Even = 0xFF00FF;
        return ((from & Even) * (256 - share) + (to & Even) * share >> 8 & Even) | (from >> 8 & Even) * (256 - share) + (to >> 8 & Even) * share & ~Even;
    }
}
