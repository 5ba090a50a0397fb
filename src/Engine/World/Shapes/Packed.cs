using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>One corner as the GPU wants it. What its shade and glow do, world.vs tells.</summary>
[StructLayout(LayoutKind.Sequential)]
record struct Packed(Vector3 Place, uint Normal, uint Color, Half Shade, Half Glow, Half Across, Half Down)
{
    const int HalfFloat = 0x140B, SignedByte = 0x1400, UnsignedByte = 0x1401, Float = 0x1406;

    /// <summary>Tells the vertex array in use how its corners lie in the buffer.</summary>
    public static unsafe void Describe()
    {
        foreach (var (slot, count, type, whole, offset) in (ReadOnlySpan<(uint, int, int, bool, int)>)
            [(0, 3, Float, false, 0), (2, 4, SignedByte, true, 12), (3, 4, UnsignedByte, true, 16), (5, 2, HalfFloat, false, 20), (1, 2, HalfFloat, false, 24)])
        {
            Rlgl.SetVertexAttribute(slot, count, type, whole, sizeof(Packed), offset);
            Rlgl.EnableVertexAttribute(slot);
        }
    }
}
