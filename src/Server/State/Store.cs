using System.Reflection;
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
/// Everything that changes, as documents by kind and id. They live in memory, calls change them one after the other,
/// and what a call has changed is on the disk before its answer leaves. Changes of many calls are written together.
/// </summary>
public sealed class Store : IDisposable
{
    sealed record Entry(object document, string json);

    sealed class Batch
    {
        public readonly Dictionary<(string Kind, string Id), string?> changes = [];
        public readonly List<(string Name, byte[] Bytes)> files = [];
        public readonly TaskCompletionSource written = new(TaskCreationOptions.RunContinuationsAsynchronously);
        public bool isEmpty => changes.Count == 0 && files.Count == 0;
    }

    static readonly JsonSerializerOptions Fields = new()
    {
        IncludeFields = true,
        DefaultIgnoreCondition = JsonIgnoreCondition.WhenWritingDefault,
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
    readonly Dictionary<(string Kind, string Id), Entry?> _touched = [];
    Batch _next = new();
    Task _written = Task.CompletedTask;
    bool _closing;

    /// <param name="file">None keeps all in memory.</param>
    /// <param name="log">Hears of documents that nobody can read.</param>
    public Store(string? file, Action<string>? log = null)
    {
        if (file is not null) KeepToOurselves(file);
        _db = new(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false, DefaultTimeout = 10 }.ToString());
        try
        {
            _db.Open();
            Prepare();
            foreach (var (kind, id, why) in Read())
            {
                log?.Invoke($"{kind} {id} cannot be read and is put aside: {why}");
                PutAside(kind, id);
            }
        }
        catch (Exception e)
        {
            _db.Dispose();
            if (e is not SqliteException { SqliteErrorCode: not (Corrupt or NoDatabase) and var why }) throw;
            throw new IOException(why == Busy ? "another game has the players' file open." : $"{file} cannot be used: {e.Message}", e);
        }
        _writer = new(Write) { IsBackground = true, Name = "Store" };
        _writer.Start();
    }

    /// <summary>Codes and addresses stand in it. What the database puts beside its file is as open as that one.</summary>
    static void KeepToOurselves(string file)
    {
        Engine.OwnFiles.MakeFolder(Path.GetDirectoryName(Path.GetFullPath(file))!);
        if (!System.IO.File.Exists(file)) System.IO.File.Create(file).Dispose();
        foreach (var ending in new[] { "", "-wal", "-shm" }) Engine.OwnFiles.Close(file + ending);
    }

    void Prepare()
    {
        Run("PRAGMA locking_mode=EXCLUSIVE; PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL");       // a second server on the same players would undo our changes
        Run("CREATE TABLE IF NOT EXISTS documents (kind TEXT, id TEXT, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID");
        Run("CREATE TABLE IF NOT EXISTS files (name TEXT PRIMARY KEY, bytes BLOB NOT NULL)");
    }

    /// <summary>Opens a file, or puts it aside when nobody can read it any more: better a new start than none.</summary>
    public static Store Open(string file, Action<string> log)
    {
        try { return new(file, log); }
        catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NoDatabase)
        {
            var aside = $"{file}.{DateTime.UtcNow:yyyyMMddHHmmss}";
            log($"Players of an unreadable file begin anew; the old one is kept as {aside}: {e.Message}");
            foreach (var ending in new[] { "", "-wal", "-shm" })
                if (System.IO.File.Exists(file + ending)) System.IO.File.Move(file + ending, aside + ending);
            return new(file, log);
        }
    }

    const int Busy = 5, Corrupt = 11, Full = 13, NoDatabase = 26;

    // ---- documents, within a call

    /// <summary>A document to read and change.</summary>
    public T? Find<T>(string id) where T : class => Touch((Kind<T>.Name, id))?.document as T;

    public T Add<T>(string id, T document) where T : class
    {
        Touch((Kind<T>.Name, id));
        _entries[(Kind<T>.Name, id)] = new(document, "");
        return document;
    }

    public T Take<T>(string id) where T : class, new() => Find<T>(id) ?? Add(id, new T());

    public void Remove<T>(string id)
    {
        Touch((Kind<T>.Name, id));
        _entries.Remove((Kind<T>.Name, id));
    }

    /// <summary>All documents of a kind, to look at; who changes one finds it first.</summary>
    public IEnumerable<T> All<T>() where T : class => _entries.Values.Select(entry => entry.document).OfType<T>();

    public List<string> Keys<T>(Func<T, bool> which) where T : class
        => [.. _entries.Where(entry => entry.Value.document is T document && which(document)).Select(entry => entry.Key.Id)];

    /// <summary>All documents as they would be read again.</summary>
    internal string text
    {
        get { lock (_turn) return string.Join('\n', _entries.OrderBy(entry => entry.Key).Select(entry => $"{entry.Key} {entry.Value.json}")); }
    }

    Entry? Touch((string Kind, string Id) key)
    {
        var entry = _entries.GetValueOrDefault(key);
        _touched.TryAdd(key, entry);
        return entry;
    }

    /// <summary>Runs one call by itself. All of its changes stay, or none of them.</summary>
    /// <param name="whenChanged">What is kept together with the changes of a call that has made some.</param>
    public async Task<T> Do<T>(Func<T> call, Action<T>? whenChanged = null)
    {
        T result;
        Task written;
        lock (_turn)
        {
            try { result = call(); }
            catch (Refused refused) when (refused.leavesItsMark) { Keep(); throw; }
            catch { Undo(); throw; }
            if (Keep() && whenChanged is not null)
            {
                whenChanged(result);
                Keep();
            }
            written = _written;                 // also of changes by others: this answer may tell of them
        }
        await written;
        return result;
    }

    /// <returns>Whether anything is another than before.</returns>
    bool Keep()
    {
        var hasChanged = false;
        foreach (var (key, before) in _touched)
        {
            var json = _entries.TryGetValue(key, out var entry) ? JsonSerializer.Serialize(entry.document, entry.document.GetType(), Fields) : null;
            if (json == before?.json) continue;
            if (json is not null) _entries[key] = entry! with { json = json };
            _next.changes[key] = json;
            hasChanged = true;
        }
        _touched.Clear();
        Announce();
        return hasChanged;
    }

    void Undo()
    {
        foreach (var (key, before) in _touched)
            if (before is null) _entries.Remove(key);
            else _entries[key] = before with { document = Parse(key.Kind, before.json)! };
        _touched.Clear();
    }

    void Announce()
    {
        if (_next.isEmpty) return;
        _written = _next.written.Task;
        Monitor.Pulse(_turn);
    }

    /// <returns>Nothing for a kind that this version does not know.</returns>
    static object? Parse(string kind, string json)
        => Kinds.TryGetValue(kind, out var type) ? JsonSerializer.Deserialize(json, type, Fields) : null;

    // ---- files, such as pictures

    public Task KeepFile(string name, byte[] bytes)
    {
        lock (_turn)
        {
            _next.files.Add((name, bytes));
            Announce();
            return _written;
        }
    }

    public bool HasFile(string name)
    {
        lock (_db)
        {
            using var command = Command("SELECT 1 FROM files WHERE name = $name", ("$name", name));
            return command.ExecuteScalar() is not null;
        }
    }

    public byte[]? File(string name)
    {
        lock (_db)
        {
            using var command = Command("SELECT bytes FROM files WHERE name = $name", ("$name", name));
            return command.ExecuteScalar() as byte[];
        }
    }

    // ---- the disk

    SqliteCommand Command(string sql, params ReadOnlySpan<(string Name, object? Value)> values)
    {
        var command = _db.CreateCommand();
        command.CommandText = sql;
        foreach (var (name, value) in values) command.Parameters.AddWithValue(name, value);
        return command;
    }

    void Run(string sql, params ReadOnlySpan<(string Name, object? Value)> values)
    {
        using var command = Command(sql, values);
        command.ExecuteNonQuery();
    }

    /// <returns>What cannot be read, and why: it costs nobody else anything.</returns>
    List<(string Kind, string Id, string Why)> Read()
    {
        var unreadable = new List<(string, string, string)>();
        lock (_db)
        {
            using var command = Command("SELECT kind, id, json FROM documents");
            using var rows = command.ExecuteReader();
            while (rows.Read())
            {
                var (kind, id, json) = (rows.GetString(0), rows.GetString(1), rows.GetString(2));
                try
                {
                    if (Parse(kind, json) is { } document) _entries[(kind, id)] = new(document, json);
                }
                catch (JsonException e) { unreadable.Add((kind, id, e.Message)); }
            }
        }
        return unreadable;
    }

    /// <summary>
    /// Under a kind of its own nobody writes over it, and a hand may still mend it. On a full disk it stays where it is, as all does there.
    /// </summary>
    void PutAside(string kind, string id)
    {
        try { Run("UPDATE OR REPLACE documents SET kind = 'unreadable ' || kind WHERE kind = $kind AND id = $id", ("$kind", kind), ("$id", id)); }
        catch (SqliteException e) when (e.SqliteErrorCode == Full) { }
    }

    void Write()
    {
        while (true)
        {
            Batch batch;
            lock (_turn)
            {
                while (_next.isEmpty && !_closing) Monitor.Wait(_turn);
                if (_next.isEmpty) return;
                (batch, _next) = (_next, new());
            }
            try
            {
                Write(batch);
                batch.written.SetResult();
            }
            catch (SqliteException e) { GoBack(batch, e); }
        }
    }

    void Write(Batch batch)
    {
        lock (_db)
        {
            using var transaction = _db.BeginTransaction();
            foreach (var ((kind, id), json) in batch.changes)
                if (json is null) Run("DELETE FROM documents WHERE kind = $kind AND id = $id", ("$kind", kind), ("$id", id));
                else Run("INSERT INTO documents VALUES ($kind, $id, $json) ON CONFLICT DO UPDATE SET json = $json", ("$kind", kind), ("$id", id), ("$json", json));
            foreach (var (name, bytes) in batch.files)
                Run("INSERT OR REPLACE INTO files VALUES ($name, $bytes)", ("$name", name), ("$bytes", bytes));
            transaction.Commit();
        }
    }

    /// <summary>A full disk: nobody is told that something is kept which is not, and memory goes back to what the disk knows.</summary>
    void GoBack(Batch batch, Exception e)
    {
        lock (_turn)
        {
            var late = _next;
            _next = new();
            _written = Task.CompletedTask;
            _entries.Clear();
            Read();
            batch.written.SetException(e);
            late.written.TrySetException(e);
        }
    }

    public void Dispose()
    {
        lock (_turn)
        {
            _closing = true;
            Monitor.PulseAll(_turn);
        }
        _writer.Join();
        _db.Dispose();
    }
}
