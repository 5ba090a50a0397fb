using System.Numerics;
using Raylib_cs;

namespace Engine;

/// <summary>What is painted later covers what lies deeper, however near each is.</summary>
public enum SortingLayer { Background, Default, Foreground }

/// <summary>Something that is made of new triangles in every frame: it turns towards the eye, flies about or follows points.</summary>
public abstract class Loose : Behaviour
{
    /// <summary>What each piece shows; outlines take its colour.</summary>
    public Picture? picture;
    public Blend blend;
    public SortingLayer sortingLayer = SortingLayer.Default;

    internal virtual Picture? shown => picture;

    /// <param name="place">From the object's own space into the world.</param>
    internal abstract void Paint(Brush brush, Matrix4x4 place);
}

/// <summary>Collects triangles in the world for one frame. What is painted shines by itself.</summary>
sealed class Brush
{
    internal Packed[] corners = new Packed[1536];
    int _room;
    uint _array, _buffer;

    public int count { get; private set; }
    public Vector3 eye { get; private set; }
    public Vector3 right { get; private set; }
    public Vector3 up { get; private set; }

    public void Start(Matrix4x4 place)
    {
        count = 0;
        eye = place.Translation;
        right = Vector3.Normalize(Vector3.TransformNormal(Vector3.UnitX, place));
        up = Vector3.Normalize(Vector3.TransformNormal(Vector3.UnitY, place));
    }

    public void Corner(Vector3 at, Vector2 onPicture, uint color)
    {
        if (count == corners.Length) Array.Resize(ref corners, count * 2);
        corners[count++] = new(at, 127 << 8, color, default, (Half)1, (Half)onPicture.X, (Half)onPicture.Y);
    }

    /// <summary>Around from the lower left, with a colour at its beginning, a and b, and one at its end.</summary>
    public void Quad(Vector3 a, Vector3 b, Vector3 c, Vector3 d, uint start, uint end)
    {
        Corner(a, new(0, 1), start);
        Corner(b, new(1, 1), start);
        Corner(c, new(1, 0), end);
        Corner(a, new(0, 1), start);
        Corner(c, new(1, 0), end);
        Corner(d, new(0, 0), end);
    }

    /// <summary>A square that faces the eye.</summary>
    public void Dot(Vector3 at, Vector2 size, float turn, uint color)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        Vector3 aside = (right * cos + up * sin) * (size.X / 2), high = (up * cos - right * sin) * (size.Y / 2);
        Quad(at - aside - high, at + aside - high, at + aside + high, at - aside + high, color, color);
    }

    // ---- on the GPU

    public unsafe void Upload()
    {
        if (count == 0) return;
        if (_room < corners.Length)
        {
            if (_buffer != 0) Free();
            _room = corners.Length;
            _array = Rlgl.LoadVertexArray();
            Rlgl.EnableVertexArray(_array);
            _buffer = Rlgl.LoadVertexBuffer(null, _room * sizeof(Packed), true);
            Packed.Describe();
            Rlgl.DisableVertexArray();
        }
        fixed (Packed* data = corners) Rlgl.UpdateVertexBuffer(_buffer, data, count * sizeof(Packed), 0);
    }

    public void Draw(int first, int end)
    {
        Rlgl.EnableVertexArray(_array);
        Rlgl.DrawVertexArray(first, end - first);
    }

    void Free()
    {
        Rlgl.UnloadVertexArray(_array);
        Rlgl.UnloadVertexBuffer(_buffer);
    }
}
