using System.Text.Json;
using Microsoft.Data.Sqlite;

namespace Streetlore.Server;

/// <summary>
/// Everything that changes, as documents by kind and id. What a call has written is on the disk before its answer
/// leaves; a call that fails leaves nothing behind.
/// </summary>
public sealed class Store : IDisposable
{
    readonly SqliteConnection _db;
    readonly Dictionary<(string Kind, string Id), object> _loaded = [];
    readonly HashSet<(string Kind, string Id)> _touched = [];

    /// <param name="file">None keeps all in memory.</param>
    public Store(string? file)
    {
        if (file is not null) Directory.CreateDirectory(Path.GetDirectoryName(Path.GetFullPath(file))!);
        _db = new(new SqliteConnectionStringBuilder { DataSource = file ?? ":memory:", Pooling = false }.ToString());
        _db.Open();
        Run("PRAGMA journal_mode=WAL; PRAGMA synchronous=FULL; CREATE TABLE IF NOT EXISTS documents (kind TEXT, id TEXT, json TEXT NOT NULL, PRIMARY KEY (kind, id)) WITHOUT ROWID");
    }

    void Run(string sql)
    {
        using var command = _db.CreateCommand();
        command.CommandText = sql;
        command.ExecuteNonQuery();
    }

    /// <summary>A document to read and change; what is changed inside a call is kept at its end.</summary>
    public T? Find<T>(string id) where T : class
    {
        var key = (typeof(T).Name, id);
        if (_loaded.TryGetValue(key, out var known))
        {
            _touched.Add(key);
            return (T)known;
        }
        using var command = _db.CreateCommand();
        command.CommandText = "SELECT json FROM documents WHERE kind = $kind AND id = $id";
        command.Parameters.AddWithValue("$kind", key.Name);
        command.Parameters.AddWithValue("$id", id);
        if (command.ExecuteScalar() is not string json) return null;
        var found = JsonSerializer.Deserialize<T>(json, Fields)!;
        _loaded[key] = found;
        _touched.Add(key);
        return found;
    }

    static readonly JsonSerializerOptions Fields = new() { IncludeFields = true, DefaultIgnoreCondition = System.Text.Json.Serialization.JsonIgnoreCondition.WhenWritingDefault };

    /// <summary>The id under which the last document was added.</summary>
    public string lastAdded { get; private set; } = "";

    public T Add<T>(string id, T document) where T : class
    {
        lastAdded = id;
        var key = (typeof(T).Name, id);
        _loaded[key] = document;
        _touched.Add(key);
        return document;
    }

    public T Take<T>(string id) where T : class, new() => Find<T>(id) ?? Add(id, new T());

    /// <summary>All documents of a kind, for rankings and the books.</summary>
    public List<T> All<T>() where T : class
    {
        var ids = new List<string>();
        using (var command = _db.CreateCommand())
        {
            command.CommandText = "SELECT id FROM documents WHERE kind = $kind";
            command.Parameters.AddWithValue("$kind", typeof(T).Name);
            using var rows = command.ExecuteReader();
            while (rows.Read()) ids.Add(rows.GetString(0));
        }
        return ids.ConvertAll(id => Find<T>(id)!);
    }

    /// <summary>Runs one call by itself. Its changes are written together, or none of them.</summary>
    public T Do<T>(Func<T> call)
    {
        lock (_db)
        {
            _touched.Clear();
            try
            {
                var result = call();
                Keep();
                return result;
            }
            catch
            {
                foreach (var key in _touched) _loaded.Remove(key);          // read again as it was
                _touched.Clear();
                foreach (var last in _last) last();
                Keep();
                throw;
            }
            finally { _last.Clear(); }
        }
    }

    readonly List<Action> _last = [];

    /// <summary>A change that stays when its call is refused.</summary>
    public void Afterwards(Action change) => _last.Add(change);

    void Keep()
    {
        using var transaction = _db.BeginTransaction();
        using var command = _db.CreateCommand();
        command.Transaction = transaction;
        command.CommandText = "INSERT INTO documents VALUES ($kind, $id, $json) ON CONFLICT DO UPDATE SET json = $json WHERE json <> $json";
        var (kind, id, json) = (command.Parameters.Add("$kind", SqliteType.Text), command.Parameters.Add("$id", SqliteType.Text), command.Parameters.Add("$json", SqliteType.Text));
        foreach (var key in _touched)
        {
            (kind.Value, id.Value, json.Value) = (key.Kind, key.Id, JsonSerializer.Serialize(_loaded[key], _loaded[key].GetType(), Fields));
            command.ExecuteNonQuery();
        }
        transaction.Commit();
    }

    public void Dispose() { lock (_db) _db.Dispose(); }
}
