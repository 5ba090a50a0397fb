using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// A long list that grows in pieces, without copying, and outside of the collected heap: a city is built of hundreds of
/// megabytes, most of which are gone a second later, and that heap would stay as large as it once was.
/// </summary>
sealed unsafe class Pieces<T> where T : unmanaged
{
    const int Bytes = 32 << 10;

    static readonly int Shift = BitOperations.Log2((uint)(Bytes / sizeof(T))), Size = 1 << Shift;

    readonly List<nint> _pieces = [];

    ~Pieces() => Release();

    public int Count { get; private set; }
    public ref T this[int index] => ref ((T*)_pieces[index >> Shift])[index & Size - 1];

    public void Add(T item)
    {
        if (Count >> Shift == _pieces.Count) _pieces.Add((nint)NativeMemory.Alloc((nuint)(Size * sizeof(T))));
        this[Count++] = item;
    }

    public void AddRange(ReadOnlySpan<T> items) { foreach (ref readonly var item in items) Add(item); }

    /// <summary>Forgets all from there on.</summary>
    public void Cut(int count) => Count = count;

    /// <summary>No more will come: takes no more room than it needs.</summary>
    public void Close()
    {
        Free(from: pieces);
        if (pieces > 0) _pieces[^1] = (nint)NativeMemory.Realloc((void*)_pieces[^1], (nuint)(Piece(pieces - 1).Length * sizeof(T)));
        _pieces.TrimExcess();
    }

    /// <summary>Nobody needs it any more.</summary>
    public void Release()
    {
        Free(from: 0);
        Count = 0;
    }

    void Free(int from)
    {
        for (var k = from; k < _pieces.Count; k++) NativeMemory.Free((void*)_pieces[k]);
        _pieces.RemoveRange(from, _pieces.Count - from);
    }

    // ---- piece by piece

    public int pieces => Count + Size - 1 >> Shift;
    public ReadOnlySpan<T> Piece(int k) => new((T*)_pieces[k], Math.Min(Size, Count - (k << Shift)));

    public bool IsLike(Pieces<T> other)
    {
        if (Count != other.Count) return false;
        for (var k = 0; k < pieces; k++)
            if (!MemoryMarshal.AsBytes(Piece(k)).SequenceEqual(MemoryMarshal.AsBytes(other.Piece(k)))) return false;
        return true;
    }

    public int Hash()
    {
        var hash = new HashCode();
        for (var k = 0; k < pieces; k++) hash.AddBytes(MemoryMarshal.AsBytes(Piece(k)));
        return hash.ToHashCode();
    }
}
