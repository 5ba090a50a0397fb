using System.Text;
using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Streetlore.Server;

// How documents, pictures and replies lie on the disk, and come from there.
partial class Store
{
    /// <summary>Codes and addresses stand in it. What the database puts beside its file is as open as that one.</summary>
    static void KeepToOurselves(string file)
    {
        Engine.OwnFiles.MakeFolder(Path.GetDirectoryName(Path.GetFullPath(file))!);
        if (!System.IO.File.Exists(file)) System.IO.File.Create(file).Dispose();
        foreach (var ending in new[] { "", "-wal", "-shm" }) Engine.OwnFiles.Close(file + ending);
    }

    void Prepare()
    {
        Run("PRAGMA locking_mode=EXCLUSIVE");               // a second server on the same players would undo our changes
        Run("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL");
        Run("CREATE TABLE IF NOT EXISTS documents (kind TEXT, id TEXT, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID");
        Run("CREATE INDEX IF NOT EXISTS documents_by_name ON documents (kind, id)");            // a list without their text
        Run("CREATE TABLE IF NOT EXISTS files (name TEXT PRIMARY KEY, bytes BLOB NOT NULL)");
        PrepareReplies();
        PrepareGlimpses();
    }

    /// <summary>Older files have them among the documents.</summary>
    void PrepareReplies()
    {
        Run("CREATE TABLE IF NOT EXISTS replies (id TEXT PRIMARY KEY, day INTEGER NOT NULL, json TEXT NOT NULL)");
        Run("CREATE INDEX IF NOT EXISTS replies_by_day ON replies (day)");
        const string Old = "FROM documents WHERE kind = 'Reply' AND json_valid(json) AND json ->> '$.json' IS NOT NULL";
        Run($"INSERT OR IGNORE INTO replies SELECT id, unixepoch(json ->> '$.at') / 86400, json ->> '$.json' {Old}");
        Run($"DELETE {Old}");
    }

    /// <summary>They are only good for the server that has made them, and for the document that they were made of.</summary>
    void PrepareGlimpses()
    {
        var maker = ("$maker", typeof(Glimpse).Module.ModuleVersionId.ToString());
        Run("CREATE TABLE IF NOT EXISTS glimpses (id TEXT PRIMARY KEY, json TEXT NOT NULL) WITHOUT ROWID");
        Run("DELETE FROM glimpses WHERE NOT EXISTS (SELECT 1 FROM glimpses WHERE id = 'maker' AND json = $maker)", maker);
        Run("INSERT OR IGNORE INTO glimpses VALUES ('maker', $maker)", maker);
        foreach (var change in new[] { "INSERT", "UPDATE" })
            Run($"""
                CREATE TRIGGER IF NOT EXISTS glimpse_after_{change} AFTER {change} ON documents WHEN new.kind = 'Player'
                BEGIN DELETE FROM glimpses WHERE id = new.id; END
                """);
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

    // ---- replies: nobody asks for most of them, so they rest on the disk

    /// <summary>Goes to the disk with what the call has changed.</summary>
    public void KeepReply(string id, int day, byte[] json) => _next.replies[id] = (day, json);
    public void DropReply(string id) => _next.replies[id] = default;

    public byte[]? Reply(string id)
    {
        if (_next.replies.TryGetValue(id, out var reply) || _last.replies.TryGetValue(id, out reply)) return reply.Json;
        lock (_db)
        {
            using var command = Command("SELECT CAST(json AS BLOB) FROM replies WHERE id = $id", ("$id", id));
            return command.ExecuteScalar() as byte[];
        }
    }

    public void ForgetReplies(int beforeDay)
    {
        lock (_db) Run("DELETE FROM replies WHERE day < $day", ("$day", beforeDay));
    }

    // ---- the disk

    const string ThisOne = "WHERE kind = $kind AND id = $id";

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

    void Read()
    {
        var unseen = new List<string>();
        lock (_db)
        {
            using var documents = Command("SELECT kind, id, CAST(json AS BLOB) FROM documents WHERE kind <> 'Player'");
            using (var rows = documents.ExecuteReader())
                while (rows.Read()) _entries[(string.Intern(rows.GetString(0)), rows.GetString(1))] = new() { json = (byte[])rows[2] };
            using var players = Command("""
                SELECT documents.id, CAST(glimpses.json AS BLOB)
                FROM documents LEFT JOIN glimpses USING (id) WHERE kind = 'Player'
                """);
            using (var rows = players.ExecuteReader())
                while (rows.Read())
                {
                    var id = rows.GetString(0);
                    _entries[(Kind<Player>.Name, id)] = new();
                    if (rows[1] is byte[] json && GlimpseIn(json) is { } glimpse) Crowd.Put(id, glimpse);
                    else unseen.Add(id);
                }
        }
        foreach (var some in unseen.Chunk(1000)) LookAt(some);
    }

    /// <summary>What others know of a player lies beside the document. Where it doesn't, it is made of that, on many threads.</summary>
    void LookAt(string[] players)
    {
        var texts = Array.ConvertAll(players, id => FromDisk((Kind<Player>.Name, id)));
        var glimpses = new Glimpse?[players.Length];
        Parallel.For(0, players.Length, i => glimpses[i] = GlimpseIn(texts[i]));
        foreach (var (i, id) in players.Index())
            if (glimpses[i] is { } glimpse) Crowd.Put(id, _next.glimpses[id] = glimpse);
            else Look<Player>(id);                          // says why nobody can read it, and puts it aside
    }

    static Glimpse? GlimpseIn(byte[] json)
    {
        try { return JsonSerializer.Deserialize<Glimpse>(json, Fields); }
        catch (JsonException) { return null; }
    }

    byte[] FromDisk((string Kind, string Id) key)
    {
        lock (_db)
        {
            using var command = Command($"SELECT CAST(json AS BLOB) FROM documents {ThisOne}", ("$kind", key.Kind), ("$id", key.Id));
            return (byte[])command.ExecuteScalar()!;
        }
    }

    /// <summary>
    /// Under a kind of its own nobody writes over it, and a hand may still mend it. On a full disk it stays where it is, as all does there.
    /// </summary>
    void PutAside(string kind, string id)
    {
        try { Run($"UPDATE OR REPLACE documents SET kind = 'unreadable ' || kind {ThisOne}", ("$kind", kind), ("$id", id)); }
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
                batch = _last = _next;
                _next = new();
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
            const string Put = "INSERT INTO documents VALUES ($kind, $id, $json) ON CONFLICT DO UPDATE SET json = $json";
            foreach (var ((kind, id), json) in batch.changes)
                if (json is null) Run($"DELETE FROM documents {ThisOne}", ("$kind", kind), ("$id", id));
                else Run(Put, ("$kind", kind), ("$id", id), ("$json", Encoding.UTF8.GetString(json)));
            foreach (var (id, glimpse) in batch.glimpses)           // after the documents, whose changes have removed them
            {
                var json = JsonSerializer.Serialize(glimpse, Fields);
                Run("INSERT OR REPLACE INTO glimpses VALUES ($id, $json)", ("$id", id), ("$json", json));
            }
            const string PutReply = "INSERT OR REPLACE INTO replies VALUES ($id, $day, $json)";
            foreach (var (id, (day, json)) in batch.replies)
                if (json is null) Run("DELETE FROM replies WHERE id = $id", ("$id", id));
                else Run(PutReply, ("$id", id), ("$day", day), ("$json", Encoding.UTF8.GetString(json)));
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
            (_next, _last) = (new(), new());
            _written = Task.CompletedTask;
            _entries.Clear();
            _open.Clear();
            Crowd.Clear();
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
