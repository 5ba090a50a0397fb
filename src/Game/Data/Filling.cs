using System.Collections.Concurrent;
using System.Linq.Expressions;
using System.Reflection;

namespace Streetlore;

/// <summary>Fills the fields that the records of a class declare.</summary>
sealed class Filling
{
    static readonly ConcurrentDictionary<Type, Filling> Known = [];

    public static Filling Of(Type type) => Known.GetOrAdd(type, static type => new(type));

    /// <summary>Only from so many records on is it worth the time of the processor to make code for their class.</summary>
    const int Many = 1000;

    readonly Type _type;
    readonly (FieldInfo Field, IFieldReader Reader)[] _fields;
    int _filled;
    Action<object, JsonObject>? _code;

    Filling(Type type)
    {
        _type = type;
        _fields = [.. FieldsOf(type).Where(static field => !field.IsDefined(typeof(OwnAttribute)))
            .Select(field => (field, ReaderOf(field, type))).Where(static field => field.Item2 is not null)!];
    }

    public void Fill(object record, JsonObject dict)
    {
        if (_code is { } code)
        {
            code(record, dict);
            return;
        }
        foreach (var (field, reader) in _fields)
            if (reader.Finds(dict, out var value)) field.SetValue(record, value);
        if (++_filled == Many) Task.Run(Hasten);
    }

    internal static ICollection<Filling> All => Known.Values;
    internal void Hasten() => _code ??= MakeCode();

    /// <summary>Looks at a record and at all that lies in it before somebody waits for the first one.</summary>
    public static void Prepare(Type type)
    {
        if (type.IsGenericType) foreach (var inner in type.GetGenericArguments()) Prepare(inner);
        if (!IsRecord(type) || Known.ContainsKey(type)) return;
        Of(type);
        foreach (var field in FieldsOf(type)) Prepare(field.FieldType);
    }

    static bool IsRecord(Type type) => typeof(IRecord).IsAssignableFrom(type) || typeof(IStrictRecord).IsAssignableFrom(type);

    /// <summary>Public fields in the order of the source, those of the base first.</summary>
    public static IEnumerable<FieldInfo> FieldsOf(Type type)
        => (type.BaseType is { } up && up != typeof(object) ? FieldsOf(up) : [])
            .Concat(type.GetFields(BindingFlags.Instance | BindingFlags.Public | BindingFlags.DeclaredOnly));

    Action<object, JsonObject> MakeCode()
    {
        var (record, dict) = (Expression.Parameter(typeof(object)), Expression.Parameter(typeof(JsonObject)));
        var own = Expression.Variable(_type);
        var steps = new List<Expression> { Expression.Assign(own, Expression.Convert(record, _type)) };
        foreach (var (field, reader) in _fields)
        {
            Expression Call(string method) => Expression.Call(Expression.Constant(reader), reader.GetType().GetMethod(method)!, dict);
            Expression step = Expression.Assign(Expression.Field(own, field), Call(nameof(FieldReader<>.Read)));
            steps.Add(reader.isOptional ? Expression.IfThen(Call(nameof(FieldReader<>.IsThere)), step) : step);
        }
        steps.Add(Expression.Empty());
        return Expression.Lambda<Action<object, JsonObject>>(Expression.Block([own], steps), record, dict).Compile();
    }

    static IFieldReader? ReaderOf(FieldInfo field, Type record)
    {
        var kind = typeof(mBaseModel).IsAssignableFrom(record) ? nameof(Older)
            : typeof(IStrictRecord).IsAssignableFrom(record) ? nameof(Strict) : nameof(Keyed);
        return (IFieldReader?)typeof(Filling).GetMethod(kind, BindingFlags.Static | BindingFlags.NonPublic)!.MakeGenericMethod(field.FieldType)
            .Invoke(null, [field]);
    }

    static FieldReader<T> Keyed<T>(FieldInfo field)
    {
        bool Has<A>() => field.IsDefined(typeof(A));
        var read = KeyedValues.Of<T>();
        var holdsObject = IsRecord(typeof(T)) || typeof(System.Collections.IDictionary).IsAssignableFrom(typeof(T));
        if (Has<ObjectOnlyAttribute>() || Has<RequiredAttribute>() && holdsObject)
        {
            var usual = read;
            read = value => usual(value.AsDictionary());
        }
        return new(field.GetCustomAttribute<KeyAttribute>()?.Names ?? [field.Name], read)
        {
            absent = Has<RequiredAttribute>()
                ? () => throw new ParseException($"{field.DeclaringType!.Name} needs \"{field.Name}\".") : null,
            isOptional = Has<WhenGivenAttribute>() || Has<WhenSetAttribute>(), nullIsAbsent = Has<WhenSetAttribute>(),
        };
    }

    static FieldReader<T> Strict<T>(FieldInfo field) => StrictValues.Of<T>(field);
    static FieldReader<T>? Older<T>(FieldInfo field) => StrictValues.OfOlder<T>(field);
}

interface IFieldReader
{
    bool isOptional { get; }
    /// <summary>False where the field keeps what it has.</summary>
    bool Finds(JsonObject dict, out object? value);
}

/// <summary>
/// Reads one field of all records of a class. Rows of one kind keep it at one place, which it remembers. New game data is read
/// beside the game, so it does that in one piece.
/// </summary>
sealed class FieldReader<T>(string[] keys, Func<object?, T> read) : IFieldReader
{
    readonly string _key = keys[0];
    JsonPlace? _known;

    /// <summary>The value when the object has no such key; without one it is read like a null.</summary>
    public Func<T>? absent { get; init; }
    /// <summary>Leaves the field as it is when the object has no such key.</summary>
    public bool isOptional { get; init; }
    public bool nullIsAbsent { get; init; }

    public bool IsThere(JsonObject dict) => dict.TryGetValue(_key, ref _known, out var value) && !(nullIsAbsent && value is null);

    public bool Finds(JsonObject dict, out object? value)
    {
        var isThere = !isOptional || IsThere(dict);
        value = isThere ? Read(dict) : null;
        return isThere;
    }

    public T Read(JsonObject dict)
    {
        if (keys.Length > 1) return read(dict.GetValueOrDefault(Array.Find(keys, dict.ContainsKey) ?? _key));
        return !dict.TryGetValue(_key, ref _known, out var value) && absent is not null ? absent() : read(value);
    }
}
