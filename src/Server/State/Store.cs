using System.Reflection;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Serialization;
using Microsoft.Data.Sqlite;

namespace Streetlore.Server;

/// <summary>The name under which the documents of a class lie on the disk. It stays, whatever the class is called later.</summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class KeptAttribute(string name) : Attribute
{
    public readonly string name = name;
}

/// <summary>
/// Everything that changes, as documents by kind and id. Calls change them one after the other, and what a call has changed is
/// on the disk before its answer leaves. Changes of many calls are written together. In memory documents lie as their text;
/// those in use are there as objects, too. Players' documents stay on the disk until somebody asks for them.
/// </summary>
public sealed partial class Store : IDisposable
{
    sealed class Entry
    {
        /// <summary>None as long as it has only been on the disk.</summary>
        public byte[]? json;
        public object? document;
    }

    sealed class Batch
    {
        public readonly Dictionary<(string Kind, string Id), byte[]?> changes = [];
        /// <summary>They go along with the next change, and are worth none by themselves.</summary>
        public readonly Dictionary<string, Glimpse> glimpses = [];
        public readonly List<(string Name, byte[] Bytes)> files = [];
        /// <summary>None where one is to be forgotten.</summary>
        public readonly Dictionary<string, (int Day, byte[]? Json)> replies = [];
        public readonly TaskCompletionSource written = new(TaskCreationOptions.RunContinuationsAsynchronously);
        public bool isEmpty => changes.Count == 0 && files.Count == 0 && replies.Count == 0;
    }

    static readonly JsonSerializerOptions Fields = new()
    {
        IncludeFields = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
        RespectNullableAnnotations = true,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,           // a hand may read it, and it takes half the room
    };

    static readonly Dictionary<string, Type> Kinds = (
        from type in typeof(Store).Assembly.GetTypes()
        let kept = type.GetCustomAttribute<KeptAttribute>()
        where kept is not null
        select (kept.name, type)).ToDictionary();

    static class Kind<T>
    {
        public static readonly string Name = Kinds.First(kind => kind.Value == typeof(T)).Key;
    }

    readonly SqliteConnection _db;
    readonly Thread _writer;
    readonly object _turn = new();
    readonly Dictionary<(string Kind, string Id), Entry> _entries = [];
    /// <summary>What the current call has had in its hands, with the text from before.</summary>
    readonly Dictionary<(string Kind, string Id), byte[]?> _touched = [];
    /// <summary>Which documents are there as objects, the oldest first.</summary>
    readonly Queue<(string Kind, string Id)> _open = [];
    const int MostOpen = 500;
    readonly string? _file;
    readonly Action<string>? _log;
    Batch _next = new(), _last = new();
    Task _written = Task.CompletedTask;
    bool _closing;

    /// <param name="file">None keeps all in memory.</param>
    /// <param name="log">Hears of documents that nobody can read.</param>
    /// <param name="mustBeWhole">A file that is damaged where nobody looks at first is not opened either.</param>
    public Store(string? file, Action<string>? log = null, bool mustBeWhole = false)
    {
        (_file, _log) = (file, log);
        if (file is not null) KeepToOurselves(file);
        _db = new(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false, DefaultTimeout = 10 }.ToString());
        try
        {
            _db.Open();
            Prepare();
            if (mustBeWhole) Check();
            Read();
        }
        catch (Exception e)
        {
            _db.Dispose();
            if (e is not SqliteException { SqliteErrorCode: not (Corrupt or NoDatabase) and var why }) throw;
            throw new IOException(why switch
            {
                Busy => "another game has the players' file open.",
                Full => "the disk is full.",
                _ => $"{file} cannot be used: {e.Message}",
            }, e);
        }
        _writer = new(Write) { IsBackground = true, Name = "Store" };
        _writer.Start();
    }

    // ---- documents, within a call

    /// <summary>A document to read and change.</summary>
    public T? Find<T>(string id) where T : class => Touch((Kind<T>.Name, id))?.document as T;

    public T Add<T>(string id, T document) where T : class
    {
        Touch((Kind<T>.Name, id));
        _entries[(Kind<T>.Name, id)] = new() { document = document };
        _open.Enqueue((Kind<T>.Name, id));
        return document;
    }

    public T Take<T>(string id) where T : class, new() => Find<T>(id) ?? Add(id, new T());

    public void Remove<T>(string id)
    {
        Touch((Kind<T>.Name, id));
        _entries.Remove((Kind<T>.Name, id));
    }

    /// <summary>A document to look at; who changes one finds it.</summary>
    public T? Look<T>(string id) where T : class
        => _entries.TryGetValue((Kind<T>.Name, id), out var entry) ? Look<T>((Kind<T>.Name, id), entry) : null;

    /// <summary>All documents of a kind, to look at.</summary>
    public IEnumerable<T> All<T>() where T : class => OfKind<T>().Select(one => one.Document);

    public List<string> Keys<T>(Func<T, bool> which) where T : class
        => [.. OfKind<T>().Where(one => which(one.Document)).Select(one => one.Id)];

    IEnumerable<(string Id, T Document)> OfKind<T>() where T : class
    {
        foreach (var (key, entry) in _entries.Where(entry => entry.Key.Kind == Kind<T>.Name).ToList())
            if (Look<T>(key, entry) is { } document) yield return (key.Id, document);
    }

    T? Look<T>((string Kind, string Id) key, Entry entry) where T : class => (entry.document ?? Parse(key, TextOf(key, entry))) as T;

    byte[] TextOf((string Kind, string Id) key, Entry entry) => entry.json ??= FromDisk(key);

    /// <summary>What others can know of the players, as it was before the current call.</summary>
    public readonly Crowd Crowd = new();
    public IReadOnlyDictionary<string, Glimpse> Players => Crowd.players;

    /// <summary>All documents as they would be read again.</summary>
    internal string text
    {
        get
        {
            lock (_turn)
            {
                string Line((string Kind, string Id) key) => $"{key} {Encoding.UTF8.GetString(TextOf(key, _entries[key]))}";
                return string.Join('\n', _entries.Keys.Order().Select(Line));
            }
        }
    }

    Entry? Touch((string Kind, string Id) key)
    {
        var entry = _entries.GetValueOrDefault(key);
        if (_touched.ContainsKey(key)) return entry;
        _touched[key] = entry is null ? null : TextOf(key, entry);
        if (entry is null || entry.document is not null) return entry;
        entry.document = Parse(key, TextOf(key, entry));
        _open.Enqueue(key);
        return entry.document is null ? null : entry;
    }

    /// <summary>Who has not been here for long needs no object. The current call holds none by then.</summary>
    void CloseOldest()
    {
        while (_open.Count > MostOpen)
            if (_entries.TryGetValue(_open.Dequeue(), out var entry)) entry.document = null;
    }

    /// <summary>Runs one call by itself. All of its changes stay, or none of them.</summary>
    /// <param name="whenChanged">What is kept together with the changes of a call that has made some.</param>
    public async Task<T> Do<T>(Func<T> call, Action<T>? whenChanged = null)
    {
        var result = default(T)!;
        Refused? refusal = null;
        Task written;
        lock (_turn)
        {
            try
            {
                try { result = call(); }
                catch (Refused refused) when (refused.leavesItsMark) { refusal = refused; }
                if (Keep() && refusal is null && whenChanged is not null)
                {
                    whenChanged(result);
                    Keep();
                }
            }
            catch { Undo(); throw; }
            written = _written;                 // also of changes by others: this answer may tell of them
        }
        await written;
        return refusal is null ? result : throw refusal;
    }

    /// <returns>Whether anything is another than before.</returns>
    bool Keep()
    {
        var texts = _touched.Keys.Select(key => (Key: key, Json: Write(_entries.GetValueOrDefault(key)?.document))).ToList();
        var hasChanged = false;
        foreach (var (key, json) in texts)                      // nothing is kept before all of it could be written
        {
            if (json is not null) _entries[key].json = json;
            var before = _touched[key];
            if (json is null ? before is null : before is not null && json.AsSpan().SequenceEqual(before)) continue;
            _next.changes[key] = json;
            if (key.Kind == Kind<Player>.Name) Show(key.Id, json);
            hasChanged = true;
        }
        _touched.Clear();
        CloseOldest();
        Announce();
        return hasChanged;
    }

    static byte[]? Write(object? document)
        => document is null ? null : JsonSerializer.SerializeToUtf8Bytes(document, document.GetType(), Fields);

    /// <summary>Lets others see what a player has become.</summary>
    void Show(string id, byte[]? json)
    {
        if (json is null)
        {
            Crowd.Remove(id);
            _next.glimpses.Remove(id);
        }
        else Crowd.Put(id, _next.glimpses[id] = JsonSerializer.Deserialize<Glimpse>(json, Fields)!);
    }

    void Undo()
    {
        foreach (var (key, before) in _touched)
            if (before is null) _entries.Remove(key);
            else _entries[key] = new() { json = before };
        _touched.Clear();
    }

    void Announce()
    {
        if (_next.isEmpty) return;
        _written = _next.written.Task;
        Monitor.Pulse(_turn);
    }

    /// <returns>Nothing for a kind that this version does not know.</returns>
    static object? Parse(string kind, byte[] json)
    {
        if (!Kinds.TryGetValue(kind, out var type)) return null;
        return JsonSerializer.Deserialize(json, type, Fields) ?? throw new JsonException("It is empty.");
    }

    /// <summary>What cannot be read costs nobody else anything. It is named once, and then lies aside.</summary>
    object? Parse((string Kind, string Id) key, byte[] json)
    {
        try { return Parse(key.Kind, json); }
        catch (JsonException e)
        {
            _log?.Invoke($"{key.Kind} {key.Id} cannot be read and is put aside: {e.Message}");
            _entries.Remove(key);
            _touched.Remove(key);
            if (key.Kind == Kind<Player>.Name) Show(key.Id, null);
            lock (_db) PutAside(key.Kind, key.Id);
            return null;
        }
    }
}
