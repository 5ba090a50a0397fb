using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Collects how something looks into one number: with another look comes another number.</summary>
public struct Fingerprint
{
    ulong _sum;

    internal readonly ulong sum => _sum;

    public void Add(ulong value)
    {
        _sum = (_sum ^ value) * 0x9E3779B97F4A7C15;
        _sum ^= _sum >> 32;
    }

    public void Add(float value) => Add(BitConverter.SingleToUInt32Bits(value));
    public void Add(bool value) => Add(value ? 1u : 0u);

    /// <summary>For plain values without gaps between their fields: points, colours, matrices.</summary>
    public void Add<T>(in T value) where T : unmanaged => Add(MemoryMarshal.AsBytes(new ReadOnlySpan<T>(in value)));

    public void Add(ReadOnlySpan<byte> bytes)
    {
        foreach (var eight in MemoryMarshal.Cast<byte, ulong>(bytes)) Add(eight);
        for (var k = bytes.Length & ~7; k < bytes.Length; k++) Add((ulong)bytes[k]);
    }

    /// <summary>Which object it is, and not what that holds.</summary>
    public void AddWhich(object? thing) => Add((ulong)RuntimeHelpers.GetHashCode(thing));

    /// <summary>What a picture shows right now: pixels may arrive later, and videos have others in every frame.</summary>
    public void Add(Picture? picture)
    {
        picture?.seenIn = Host.Current.frame;
        AddWhich(picture);
        AddWhich(picture?.pixels);
    }
}
