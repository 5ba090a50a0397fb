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
        foreach (var change in new[] { "INSERT", "UPDATE" })
            Run($"""
                CREATE TRIGGER IF NOT EXISTS glimpse_after_{change} AFTER {change} ON documents WHEN new.kind = 'Player'
                BEGIN DELETE FROM glimpses WHERE id = new.id; END
                """);
        try
        {
            Run("DELETE FROM glimpses WHERE NOT EXISTS (SELECT 1 FROM glimpses WHERE id = 'maker' AND json = $maker)", maker);
            Run("INSERT OR IGNORE INTO glimpses VALUES ('maker', $maker)", maker);
        }
        catch (SqliteException e) when (e.SqliteErrorCode is Full or NotWritten) { _hasOldGlimpses = true; }
    }

    /// <summary>A full disk takes no new ones: then they are made anew with each start.</summary>
    bool _hasOldGlimpses;

    /// <summary>
    /// Opens a file. When it is damaged or gone, the copy that the last server left takes its place, or at last an empty one: better a
    /// new start than none.
    /// </summary>
    public static Store Open(string file, Action<string> log)
    {
        var copy = CopyOf(file);
        var hasCopy = System.IO.File.Exists(copy);
        var why = "It is empty.";
        if (!hasCopy || new FileInfo(file) is { Exists: true, Length: > 0 })
            try { return new(file, log, mustBeWhole: hasCopy); }
            catch (SqliteException e) when (e.SqliteErrorCode is Corrupt or NoDatabase) { why = e.Message; }

        var aside = $"{file}.{DateTime.UtcNow:yyyyMMddHHmmssfff}";
        foreach (var ending in new[] { "", "-wal", "-shm" })
            if (System.IO.File.Exists(file + ending)) Engine.WholeFile.Move(file + ending, aside + ending);
        if (hasCopy) Engine.WholeFile.Move(copy, file);
        log($"Players {(hasCopy ? "go on with the copy of their file" : "begin anew")}. What is left of the file lies in {aside}: {why}");
        return Open(file, log);
    }

    static string CopyOf(string file) => file + ".old";
    const int MostCopied = 64 << 20;                        // whoever has a larger one keeps copies anyway

    void Check()
    {
        if (new FileInfo(_file!).Length > MostCopied) return;
        using var command = Command("PRAGMA quick_check(1)");
        if (command.ExecuteScalar() is string found and not "ok") throw new SqliteException(found, Corrupt);
    }

    /// <summary>A damaged file gives none: then the earlier copy stays.</summary>
    void Copy(string file)
    {
        if (new FileInfo(file) is not { Exists: true, Length: <= MostCopied }) return;
        try
        {
            Engine.WholeFile.Write(CopyOf(file), next =>
            {
                Engine.OwnFiles.Create(next).Dispose();
                Run("VACUUM INTO $next", ("$next", next));
            });
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or SqliteException)
        {
            _log?.Invoke($"There is no new copy of the players: {e.Message}");
        }
    }

    const int Busy = 5, NotWritten = 10, Corrupt = 11, Full = 13, NoDatabase = 26;

    /// <summary>What to tell whoever waits for an answer.</summary>
    internal static Refused WhyNot(SqliteException e) => e.SqliteErrorCode switch
    {
        Full => new("disk_full", "記不下來，磁碟滿了。騰出一點空間，再試一次。", "That could not be kept: the disk is full. Make some room and try again."),
        Corrupt or NoDatabase => new("file_damaged", "玩家的檔案壞了。重新開始遊戲，就會用上次的備份。",
            "The players' file is damaged. Start the game again, and it goes on with its last copy."),
        _ => new("disk_refuses", "記不下來，遊戲寫不進自己的資料夾。可能是磁碟滿了、拔掉了、不准寫入，或被別的程式佔用。",
            "That could not be kept: the game cannot write to its folder. The disk may be full, gone or protected, or another program is using it."),
    };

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

    /// <summary>Memory is as the disk is. Where that cannot be read, it stays as it was.</summary>
    void Read()
    {
        var (entries, glimpses) = (new List<((string Kind, string Id) Key, byte[]? Json)>(), new List<(string Id, Glimpse? Glimpse)>());
        lock (_db)
        {
            using var documents = Command("SELECT kind, id, CAST(json AS BLOB) FROM documents WHERE kind <> 'Player'");
            using (var rows = documents.ExecuteReader())
                while (rows.Read()) entries.Add(((string.Intern(rows.GetString(0)), rows.GetString(1)), (byte[])rows[2]));
            using var players = Command("""
                SELECT documents.id, CAST(glimpses.json AS BLOB)
                FROM documents LEFT JOIN glimpses USING (id) WHERE kind = 'Player'
                """);
            using (var rows = players.ExecuteReader())
                while (rows.Read())
                {
                    var id = rows.GetString(0);
                    entries.Add(((Kind<Player>.Name, id), null));
                    glimpses.Add((id, rows[1] is byte[] json && !_hasOldGlimpses ? GlimpseIn(json) : null));
                }
        }
        _entries.Clear();
        _open.Clear();
        Crowd.Clear();
        foreach (var (key, json) in entries) _entries[key] = new() { json = json };
        foreach (var (id, glimpse) in glimpses)
            if (glimpse is not null) Crowd.Put(id, glimpse);
        foreach (var some in glimpses.Where(one => one.Glimpse is null).Select(one => one.Id).Chunk(1000)) LookAt(some);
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
    /// Under a kind of its own nobody writes over it, and a hand may still mend it. Where the disk takes nothing it stays where it is.
    /// </summary>
    void PutAside(string kind, string id)
    {
        try { Run($"UPDATE OR REPLACE documents SET kind = 'unreadable ' || kind {ThisOne}", ("$kind", kind), ("$id", id)); }
        catch (SqliteException) { }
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
            try { Read(); }
            catch (SqliteException) { }                     // the disk is broken or has gone, and the game need not go with it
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
        lock (_db)                                          // a call that took too long may still read
        {
            if (_file is not null) Copy(_file);
            _db.Dispose();
        }
    }
}
