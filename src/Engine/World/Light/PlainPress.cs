using System.Numerics;
using System.Runtime.InteropServices;
using System.Runtime.Intrinsics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Smooths the edges of a picture of the world in memory, in the same way as smooth.fs, but leaves out the faint ones. Where the
/// processor draws, the driver takes longer to copy a pixel than all of this.
/// </summary>
sealed unsafe class PlainPress
{
    /// <summary>So many pixels around the picture look like its border: no edge is followed further.</summary>
    const int Around = 32;

    SKSizeI _size;
    /// <summary>Of what is smoothed now, with what lies around it: only so much of the picture is read.</summary>
    int _width, _height;
    /// <summary>What has been drawn, and how light it is. Both begin with the lowest row.</summary>
    uint* _drawn;
    byte* _light;
    /// <summary>Begins with the highest row.</summary>
    uint* _smooth;
    int _room;

    ~PlainPress() => NativeMemory.Free(_smooth);

    int stride => _width + 2 * Around;

    readonly Stretch _stretch = new();

    /// <summary>Fills a part of the paper with what has been smoothed, as if that filled all of it.</summary>
    /// <param name="drift">See <see cref="Stretch"/>.</param>
    public void Print(SKPixmap paper, SKRectI part, Func<float, Vector3>? drift = null)
        => _stretch.Print(_smooth, _size, paper, part, drift);

    /// <summary>Takes over a part of what has been drawn, counted from the upper left corner.</summary>
    public void Smooth(RenderTexture2D plate, SKRectI part)
    {
        Fit(new(plate.Texture.Width, plate.Texture.Height));
        var seen = SKRectI.Intersect(SKRectI.Inflate(part, Around + Some, Around), new(0, 0, _size.Width, _size.Height));
        (_width, _height) = (seen.Width, seen.Height);
        // the driver takes the same memory for the next picture
        _drawn = (uint*)NativeMemory.Alloc((nuint)(_width * _height + Some), sizeof(uint));
        _light = (byte*)NativeMemory.Alloc((nuint)((_height + 2 * Around) * stride + Vector256<byte>.Count));
        GraphicsCard.Read(plate, seen, new(_drawn, _width * _height));
        for (var y = 0; y < _height; y++) Weigh(y);
        Repeat(0, -Around);
        Repeat(_height - 1, _height);
        void Strip(int strip, int strips)
        {
            int top = part.Top + part.Height * strip / strips, end = part.Top + part.Height * (strip + 1) / strips;
            for (var y = top; y < end; y++) Smooth(seen.Bottom - 1 - y, part.Left - seen.Left, part.Right - seen.Left, _smooth + y * _size.Width + seen.Left);
        }
        Strips.Share(part.Width * part.Height, Strip);
        NativeMemory.Free(_drawn);
        NativeMemory.Free(_light);
    }

    void Fit(SKSizeI size)
    {
        _size = size;
        var all = size.Width * size.Height + Some;          // groups of pixels reach over the last one
        if (_room >= all) return;                           // smaller ones come while one walks
        NativeMemory.Free(_smooth);
        _smooth = (uint*)NativeMemory.Alloc((nuint)all, sizeof(uint));
        _room = all;
    }

    Span<byte> Light(int x, int y, int length) => new(_light + PlaceOf(x, y), length);

    int PlaceOf(int x, int y) => (y + Around) * stride + x + Around;

    void Weigh(int y)
    {
        var colors = new Span<uint>(_drawn + y * _width, _width);
        var light = Light(0, y, _width);
        var x = 0;
        for (; x <= _width - Vector256<byte>.Count; x += Vector256<byte>.Count)
        {
            var four = colors[x..];
            Vector256.Narrow(Vector256.Narrow(Next(four), Next(four[8..])), Vector256.Narrow(Next(four[16..]), Next(four[24..]))).CopyTo(light[x..]);
        }
        for (; x < _width; x++) light[x] = (byte)((colors[x] & 255) * 28 + (colors[x] >> 8 & 255) * 151 + (colors[x] >> 16 & 255) * 77 >> 8);
        Light(-Around, y, Around).Fill(light[0]);
        Light(_width, y, Around).Fill(light[^1]);

        static Vector256<uint> Next(Span<uint> colors)
        {
            var (color, one) = (Vector256.Create<uint>(colors), Vector256.Create(255u));
            return (color & one) * 28 + (color >> 8 & one) * 151 + (color >> 16 & one) * 77 >> 8;
        }
    }

    void Repeat(int row, int first)
    {
        for (var k = 0; k < Around; k++) Light(-Around, row, stride).CopyTo(Light(-Around, first + k, stride));
    }

    /// <summary>Few pixels lie on an edge: all others are copied.</summary>
    void Smooth(int y, int left, int right, uint* target)
    {
        var row = _light + PlaceOf(0, y);
        uint* above = _drawn + Math.Min(y + 1, _height - 1) * _width, below = _drawn + Math.Max(y - 1, 0) * _width, own = _drawn + y * _width;
        new Span<uint>(own + left, right - left).CopyTo(new(target + left, right - left));
        for (var x = left; x < right; x += Some)
        {
            var at = Math.Max(0, Math.Min(x, _width - Some));               // the last ones may come twice
            Smooth(row + at, own + at, above + at, below + at, target + at, isFirst: at == 0, isLast: at + Some >= _width);
        }
    }

    /// <summary>So many pixels are smoothed at once.</summary>
    const int Some = 16;

    static Vector256<short> At(byte* light) => Vector256.WidenLower(Vector256.Load(light)).AsInt16();

    /// <summary>The nearer the end of its edge, the more of the other side belongs into a pixel.</summary>
    void Smooth(byte* at, uint* own, uint* above, uint* below, uint* target, bool isFirst, bool isLast)
    {
        Vector256<short> m = At(at), n = At(at + stride), s = At(at - stride), e = At(at + 1), w = At(at - 1);
        var most = Vector256.Max(m, Vector256.Max(Vector256.Max(n, s), Vector256.Max(e, w)));
        var range = most - Vector256.Min(m, Vector256.Min(Vector256.Min(n, s), Vector256.Min(e, w)));
        var isEdge = Vector256.GreaterThanOrEqual(range, (most >> 3) + Vector256.Create((short)16));
        if (isEdge == default) return;

        Vector256<short> ne = At(at + stride + 1), nw = At(at + stride - 1), se = At(at + 1 - stride), sw = At(at - 1 - stride);
        var lies = Vector256.GreaterThanOrEqual(
            Vector256.Abs(ne + se - e - e) + Vector256.Abs(n + s - m - m) * 2 + Vector256.Abs(nw + sw - w - w),
            Vector256.Abs(ne + nw - n - n) + Vector256.Abs(e + w - m - m) * 2 + Vector256.Abs(se + sw - s - s));
        Vector256<short> before = Vector256.ConditionalSelect(lies, s, w), after = Vector256.ConditionalSelect(lies, n, e);
        var isAfter = Vector256.GreaterThanOrEqual(Vector256.Abs(after - m), Vector256.Abs(before - m));
        var other = Vector256.ConditionalSelect(isAfter, after, before);

        var (right, rightOff) = Follow(at, 1, lies, isAfter, isEdge, m, other);
        var (left, leftOff) = Follow(at, -1, lies, isAfter, isEdge, m, other);
        var isRight = Vector256.LessThan(right, left);
        var (near, off) = (Vector256.ConditionalSelect(isRight, right, left), Vector256.ConditionalSelect(isRight, rightOff, leftOff));
        var isOver = isEdge & (Vector256.LessThan(off, default) ^ Vector256.LessThan(m, other));
        var around = Vector256.Abs((n + s + e + w) * 2 + ne + nw + se + sw - m * 12);

        for (var half = 0; half < 2; half++)
        {
            var first = half * Vector256<uint>.Count;
            Vector256<int> Half(Vector256<short> all) => half == 0 ? Vector256.WidenLower(all) : Vector256.WidenUpper(all);
            Vector256<float> Number(Vector256<short> all) => Vector256.ConvertToSingle(Half(all));
            var edges = Half(isEdge);
            if (edges == default) continue;
            var shift = (Vector256.Create(0.5f) - Number(near) / Number(right + left)) & Half(isOver).AsSingle();
            var blur = Vector256.Min(Vector256<float>.One, Number(around) / (12 * Number(Vector256.Max(range, Vector256<short>.One))));
            blur *= blur * (Vector256.Create(3f) - 2 * blur);               // what is thinner than a pixel would flicker
            var share = Vector256.ConvertToInt32(256 * Vector256.Max(shift, 0.6f * blur * blur)) & edges;

            var from = Vector256.Load(own + first);
            Vector256<uint> east = Vector256.Load(own + first + 1), west = isFirst && half == 0 ? from : Vector256.Load(own + first - 1);
            if (isLast && half == 1) east = east.WithElement(7, from[7]);
            var to = Vector256.ConditionalSelect(Half(isAfter).AsUInt32(),
                Vector256.ConditionalSelect(Half(lies).AsUInt32(), Vector256.Load(above + first), east),
                Vector256.ConditionalSelect(Half(lies).AsUInt32(), Vector256.Load(below + first), west));
            Stretch.Mix(from, to, share.AsUInt32()).Store(target + first);
        }
    }

    /// <summary>How far their edges go on, in half pixels, and how much lighter or darker it is where they end.</summary>
    (Vector256<short> Far, Vector256<short> Off) Follow(byte* at, int way, Vector256<short> lies, Vector256<short> isAfter, Vector256<short> isEdge,
        Vector256<short> m, Vector256<short> other)
    {
        var (both, contrast, isDone) = ((m + other) * 2, Vector256.Abs(other - m), ~isEdge);
        var (far, off) = (Vector256<short>.Zero, Vector256<short>.Zero);
        bool hasLying = (lies & isEdge) != default, hasStanding = (~lies & isEdge) != default;
        foreach (var next in (ReadOnlySpan<short>)[2, 5, 9, 17, 41])
        {
            Vector256<short> lying = default, standing = default;
            for (var k = next / 2; k <= next / 2 + (next & 1); k++)
            {
                byte* one = at + way * k, two = at + way * k * stride;
                if (hasLying) lying += At(one) + Vector256.ConditionalSelect(isAfter, At(one + stride), At(one - stride));
                if (hasStanding) standing += At(two) + Vector256.ConditionalSelect(isAfter, At(two + 1), At(two - 1));
            }
            var here = Vector256.ConditionalSelect(lies, lying, standing) * (short)(2 - (next & 1)) - both;
            (far, off) = (Vector256.ConditionalSelect(isDone, far, Vector256.Create(next)), Vector256.ConditionalSelect(isDone, off, here));
            isDone |= Vector256.GreaterThanOrEqual(Vector256.Abs(here), contrast);
            if (isDone == Vector256<short>.AllBitsSet) break;
        }
        return (far, off);
    }
}
