using System.Buffers;

namespace Engine;

/// <summary>A list whose room comes from a pool: a piece of the town needs megabytes of it, for a moment.</summary>
struct Heap<T>
{
    const int First = 64;

    T[]? _items;
    bool _isOwn;

    public int Count { get; private set; }
    public readonly Span<T> All => _items.AsSpan(0, Count);
    public readonly T this[int index] => _items![index];

    public void Add(T item)
    {
        if (_items is null || Count == _items.Length) Take(Math.Max(First, Count * 2));
        _items![Count++] = item;
    }

    public void AddRange(ReadOnlySpan<T> items)
    {
        if (_items is null || Count + items.Length > _items.Length) Take(Math.Max(First, (Count + items.Length) * 2));
        items.CopyTo(_items.AsSpan(Count));
        Count += items.Length;
    }

    void Take(int size)
    {
        var larger = ArrayPool<T>.Shared.Rent(size);
        All.CopyTo(larger);
        GiveBack();
        (_items, _isOwn) = (larger, false);
    }

    /// <summary>No more will come: keeps just what is needed.</summary>
    public void Fit()
    {
        var own = All.ToArray();
        GiveBack();
        (_items, _isOwn) = (own, true);
    }

    public void Free()
    {
        GiveBack();
        (_items, Count) = (null, 0);
    }

    readonly void GiveBack() { if (_items is not null && !_isOwn) ArrayPool<T>.Shared.Return(_items); }
}
