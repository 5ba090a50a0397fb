namespace Streetlore;

/// <summary>The key on the wire where it is not the field's own name; of several the first that the object has.</summary>
[AttributeUsage(AttributeTargets.Field)]
public sealed class KeyAttribute(params string[] names) : Attribute { public string[] Names => names; }

/// <summary>Without this key the whole reply is refused.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class RequiredAttribute : Attribute;

/// <summary>Read only when the object has the key; else the field keeps what it starts with.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class WhenGivenAttribute : Attribute;

/// <summary>The same, and a null counts as not given.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class WhenSetAttribute : Attribute;

/// <summary>A record that refuses any value but an object; null counts as an empty one.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class ObjectOnlyAttribute : Attribute;

/// <summary>Not on the wire: the game itself keeps it here.</summary>
[AttributeUsage(AttributeTargets.Field)] public sealed class OwnAttribute : Attribute;

/// <summary>
/// Something the server sends, read key by key as its fields are declared: texts, numbers and flags convert, what is
/// missing stays empty, and records and lists in it are never absent unless their field says so.
/// </summary>
public abstract class mRecord<T> : IRecord where T : mRecord<T>, new()
{
    static readonly Filling Own = Filling.Of(typeof(T));

    public static T Parse(JsonObject? dict)
    {
        var record = new T();
        ((IRecord)record).Fill(dict ?? JsonObject.None);
        return record;
    }

    /// <summary>One record for each element, in order.</summary>
    public static List<T> ParseAll(JsonList? list) => list is null ? [] : list.ConvertAll(item => Parse(item.AsDictionary()));

    void IRecord.Fill(JsonObject dict)
    {
        (GetType() == typeof(T) ? Own : Filling.Of(GetType())).Fill(this, dict);
        Parsed(dict);
    }

    /// <summary>For keys that follow rules of their own.</summary>
    protected virtual void Parsed(JsonObject dict) { }
}

interface IRecord { void Fill(JsonObject dict); }
