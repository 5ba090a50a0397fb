using System.Collections;
using System.Diagnostics.CodeAnalysis;
using System.Runtime.InteropServices;
using System.Text;
using Entry = System.Collections.Generic.KeyValuePair<string, object?>;

namespace Streetlore;

/// <summary>A JSON list. Values are texts, ints, floats, bools, objects, lists or null.</summary>
public sealed class JsonList : List<object?>
{
    public JsonList() { }
    internal JsonList(ReadOnlySpan<object?> values) : base(values.Length) => this.AddRange(values);
}

/// <summary>
/// A JSON object in the order of its keys. Rows of one kind have the same keys, so what comes from a text shares one
/// heading with its likes and keeps only the values, until somebody changes it.
/// </summary>
public sealed class JsonObject : IDictionary<string, object?>, IReadOnlyDictionary<string, object?>
{
    internal static readonly JsonObject None = [];

    JsonHeading _heading = JsonHeading.Empty;
    object?[] _values = [];
    Dictionary<string, object?>? _own;

    public JsonObject() { }
    internal JsonObject(JsonHeading heading, object?[] values) => (_heading, _values) = (heading, values);
    internal JsonObject(Dictionary<string, object?> own) => _own = own;

    Dictionary<string, object?> Own()
    {
        if (_own is not null) return _own;
        var own = new Dictionary<string, object?>(_values.Length);
        for (var i = 0; i < _values.Length; i++) own[_heading.names[i]] = _values[i];
        (_heading, _values) = (JsonHeading.Empty, []);
        return _own = own;
    }

    public bool TryGetValue(string key, [MaybeNullWhen(false)] out object? value)
    {
        if (_own is not null) return _own.TryGetValue(key, out value);
        var place = _heading.PlaceOf(key);
        value = place < 0 ? null : _values[place];
        return place >= 0;
    }

    /// <summary>For who asks many objects for one key: it is looked up only when the heading changes.</summary>
    internal bool TryGetValue(string key, ref JsonPlace? known, out object? value)
    {
        if (_own is not null) return _own.TryGetValue(key, out value);
        var found = known;                                  // others may be asking, too
        if (found?.Heading != _heading) known = found = new(_heading, _heading.PlaceOf(key));
        value = found.Place < 0 ? null : _values[found.Place];
        return found.Place >= 0;
    }

    public object? this[string key]
    {
        get => TryGetValue(key, out var value) ? value : throw new KeyNotFoundException($"The object has no \"{key}\".");
        set => Own()[key] = value;
    }

    public int Count => _own?.Count ?? _values.Length;
    public bool ContainsKey(string key) => _own?.ContainsKey(key) ?? _heading.PlaceOf(key) >= 0;
    public void Add(string key, object? value) => Own().Add(key, value);
    public bool Remove(string key) => ContainsKey(key) && Own().Remove(key);
    public void Clear() => (_heading, _values, _own) = (JsonHeading.Empty, [], null);
    public ICollection<string> Keys => _own is null ? _heading.names : _own.Keys;
    public ICollection<object?> Values => _own is null ? _values : _own.Values;

    public IEnumerator<KeyValuePair<string, object?>> GetEnumerator()
    {
        if (_own is not null)
        {
            foreach (var entry in _own) yield return entry;
            yield break;
        }
        var (names, values) = (_heading.names, _values);            // also for who changes entries on the way
        for (var i = 0; i < values.Length; i++) yield return new(names[i], values[i]);
    }

    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    IEnumerable<string> IReadOnlyDictionary<string, object?>.Keys => Keys;
    IEnumerable<object?> IReadOnlyDictionary<string, object?>.Values => Values;

    // a table is a collection of its entries, too

    bool ICollection<Entry>.IsReadOnly => false;
    void ICollection<Entry>.Add(Entry entry) => Add(entry.Key, entry.Value);
    bool ICollection<Entry>.Contains(Entry entry) => Has(entry);
    bool ICollection<Entry>.Remove(Entry entry) => Has(entry) && Remove(entry.Key);
    void ICollection<Entry>.CopyTo(Entry[] array, int index) { foreach (var entry in this) array[index++] = entry; }
    bool Has(Entry entry) => TryGetValue(entry.Key, out var value) && Equals(value, entry.Value);
}

/// <summary>Where a key stands under a heading; below 0, it has none.</summary>
sealed record JsonPlace(JsonHeading Heading, int Place);

/// <summary>The keys of a row, one after the other. Each heading knows those that go on from it.</summary>
sealed class JsonHeading
{
    /// <summary>Tables with a key of its own for each entry would never end: they get along without a heading.</summary>
    const int MostKeys = 64, MostBranches = 64, MostHeadings = 20_000;

    public static readonly JsonHeading Empty = new();

    readonly JsonHeading? _before;
    readonly string _name = "";
    readonly byte[] _bytes = [];                            // the name as it stands in a text
    readonly List<JsonHeading> _next = [];
    readonly int _count;
    int _made;                                              // by the one where all began
    string[]? _names;
    Dictionary<string, int>? _places;

    /// <summary>Where a text begins.</summary>
    public JsonHeading() { }
    JsonHeading(JsonHeading before, string name, byte[] bytes) => (_before, _name, _bytes, _count) = (before, name,
        bytes, before._count + 1);

    public string[] names
    {
        get
        {
            if (_names is not null) return _names;
            var names = new string[_count];
            for (var at = this; at._before is not null; at = at._before) names[at._count - 1] = at._name;
            return _names = names;
        }
    }

    public int PlaceOf(string key)
    {
        _places ??= names.Select((name, place) => (name, place)).ToDictionary(entry => entry.name, entry => entry.place);
        return _places.TryGetValue(key, out var place) ? place : -1;
    }

    /// <summary>This and one key more; none where there is no end to them, or where the key comes twice.</summary>
    public JsonHeading? Then(ReadOnlySpan<byte> key)
    {
        foreach (var next in CollectionsMarshal.AsSpan(_next))
            if (key.SequenceEqual(next._bytes)) return next;
        return _count < MostKeys && _next.Count < MostBranches ? Branch(key) : null;
    }

    JsonHeading? Branch(ReadOnlySpan<byte> key)
    {
        var (name, start) = (Encoding.UTF8.GetString(key), this);
        for (; start._before is not null; start = start._before)
            if (start._name == name) return null;
        if (start._made++ > MostHeadings) return null;
        var made = new JsonHeading(this, name, key.ToArray());
        _next.Add(made);
        return made;
    }
}
