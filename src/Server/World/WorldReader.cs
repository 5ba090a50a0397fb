/*
 * Turns the JSON files of the world into objects by reflection, and collects what does not fit
 * instead of stopping at it. Read hands the outermost object to Entry, which goes down through
 * Value, List and Table and back into Entry. On the way the names that entries bear are gathered
 * in _known and the names that fields mention in _references; Mistakes, called after the last
 * file, compares the two. File, text and entry path are shared state, so one reader reads one file
 * at a time. Text that is not JSON still throws.
 */
using System.Collections;
using System.Reflection;
using System.Text.Json;

namespace Streetlore.Server;

/// <summary>In this field stand names: of an item, a stage, or whatever else it says.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class NamesAttribute(params string[] kinds) : Attribute
{
    public string[] Kinds => kinds;
}

/// <summary>By these words others ask for the names of such entries.</summary>
[AttributeUsage(AttributeTargets.Class, Inherited = false)]
sealed class KnownAsAttribute(params string[] kinds) : Attribute
{
    public string[] Kinds => kinds;
}

/// <summary>Names of this kind are only known inside such an entry.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class OwnAttribute(string kind) : Attribute
{
    public string Kind => kind;
}

/// <summary>Keys that writers and artists keep for themselves. The server does not read them.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class NotesAttribute(params string[] keys) : Attribute
{
    public string[] Keys => keys;
}

/// <summary>Such an entry may be without words.</summary>
[AttributeUsage(AttributeTargets.Class)]
sealed class SilentAttribute : Attribute;

/// <summary>An entry is not whole without this field.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class NeededAttribute : Attribute;

/// <summary>What something costs. The player reads one kind of thing there, so a second would be taken unseen.</summary>
[AttributeUsage(AttributeTargets.Field)]
sealed class PriceAttribute : Attribute;

/// <summary>An entry that names others in a way of its own.</summary>
interface IReferring
{
    /// <summary>
    /// Asked for by Finish once the entry's fields are set; the names are then checked like those
    /// in marked fields.
    /// </summary>
    IEnumerable<(string Kind, string Name)> References();
}

/// <summary>
/// Reads the world's files into their types. What does not fit is left out and told: with its file, line and entry, and with
/// the nearest word that would have been right.
/// </summary>
sealed class WorldReader
{
    /// <summary>Where something stands.</summary>
    readonly record struct Place(string File, byte[] Text, int At, string Entry)
    {
        /// <summary>Counted only for what is told.</summary>
        public int Line => Text.AsSpan(0, At).Count((byte)'\n') + 1;
        public override string ToString() => $"{File}({Line}){Entry}";
    }

    /// <summary>
    /// Kept until the names are known, since an entry may be mentioned before it is read. Any one
    /// of the kinds will do.
    /// </summary>
    sealed record Reference(Place Place, string[] Kinds, string Name);

    readonly List<(Place Place, string Text)> _slips = [];
    /// <summary>
    /// Names by kind. A kind that is not here counts as having no names; "fans" is known from the
    /// start, without an entry.
    /// </summary>
    readonly Dictionary<string, HashSet<string>> _known = new() { ["fans"] = ["fans"] };
    readonly List<Reference> _references = [];

    /// <summary>
    /// The path of names down to the current entry, each with a space before it, so that a place
    /// reads stages.json(12) market lantern.
    /// </summary>
    string _file = "", _entry = "";
    byte[] _text = [];

    /// <param name="templates">What the client has in its content; none where it is not at hand, and then nobody misses any.</param>
    public WorldReader(IEnumerable<string> templates)
    {
        var all = templates.ToHashSet();
        // Left unset without templates: Resolve takes the missing key as a sign not to check them.
        if (all.Count > 0) _known["template"] = all;
    }

    public T Read<T>(string file, byte[] text) where T : class => (T)Read(typeof(T), file, text);

    public object Read(Type type, string file, byte[] text)
    {
        (_file, _text, _entry) = (file, text, "");
        var json = new Utf8JsonReader(text, new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
        // Steps onto the opening brace, where Entry expects the reader to stand.
        json.Read();
        return Entry(ref json, type);
    }

    /// <summary>Everything that is wrong, once all files are read.</summary>
    public List<string> Mistakes()
    {
        // To be called once: each call looks the references up again and adds their slips to the
        // list.
        Resolve(_references);
        return [.. _slips.OrderBy(slip => slip.Place.File, StringComparer.Ordinal).ThenBy(slip => slip.Place.Line)
            .Select(slip => $"{slip.Place}: {slip.Text}")];
    }

    // ---- values

    object? Value(ref Utf8JsonReader json, Type type, string key, string[]? names)
    {
        type = Nullable.GetUnderlyingType(type) ?? type;
        // The reader comes in on the first token of a value and leaves on its last, so that the
        // loops in List, Table and Entry can read on. Null means that the caller leaves the value
        // out; unless the file itself says null, a slip tells why.
        switch (json.TokenType)
        {
            case JsonTokenType.Null:                            // as the workshop writes what a mind has not
                return null;
            case JsonTokenType.String or JsonTokenType.PropertyName when type == typeof(string):
                return Refer(json, json.GetString()!, names);
            case JsonTokenType.String or JsonTokenType.PropertyName when type.IsEnum:
                var word = json.GetString()!;
                // IsDefined comes first because Parse alone would also take numbers such as "3"
                // for a word. Case counts.
                if (Enum.IsDefined(type, word)) return Enum.Parse(type, word);
                Slip(json, $"\"{key}\" can't be \"{word}\"; the nearest is \"{Nearest(word, Enum.GetNames(type))}\"");
                return null;
            case JsonTokenType.True or JsonTokenType.False when type == typeof(bool):
                return json.GetBoolean();
            // 1.5 or a number beyond the range of int falls through to the slip below.
            case JsonTokenType.Number when type == typeof(int) && json.TryGetInt32(out var whole):
                return whole;
            case JsonTokenType.Number when type == typeof(double):
                return json.GetDouble();
            case JsonTokenType.StartArray when IsList(type):
                return List(ref json, type, key, names);
            // Without kinds from the field its keys are prizes, so "coupon:tea" is looked up among
            // the coupons.
            case JsonTokenType.StartObject when type == typeof(Amounts):
                return new Amounts((Dictionary<string, int>)Table(ref json, typeof(Dictionary<string, int>), key, names ?? ["prize"]));
            case JsonTokenType.StartObject when IsTable(type):
                return Table(ref json, type, key, names);
            case JsonTokenType.StartObject when type.IsClass && type != typeof(string) && !IsList(type):
                return Entry(ref json, type);
        }
        // Told before Skip, which moves the reader to the end of a list or entry and with it the
        // place.
        Slip(json, $"\"{key}\" must be {NameOf(type)}");
        json.Skip();
        return null;
    }

    static bool IsList(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(List<>);
    static bool IsTable(Type type) => type.IsGenericType && type.GetGenericTypeDefinition() == typeof(Dictionary<,>);

    static string NameOf(Type type)
    {
        if (type.IsEnum) return $"one of these: {string.Join(", ", Enum.GetNames(type))}";
        if (IsList(type)) return "a list in [ ]";
        return Plain.GetValueOrDefault(type, "an entry in { }");
    }

    static readonly Dictionary<Type, string> Plain = new()
    {
        [typeof(string)] = "a text",
        [typeof(bool)] = "true or false",
        [typeof(int)] = "a whole number",
        [typeof(double)] = "a number",
        [typeof(Words)] = "a text in both languages, {\"zh\": …, \"en\": …}",
    };

    IList List(ref Utf8JsonReader json, Type type, string key, string[]? names)
    {
        var list = (IList)Activator.CreateInstance(type)!;
        // What does not fit is left out and the rest move up, so positions can differ from the
        // file.
        while (json.Read() && json.TokenType != JsonTokenType.EndArray)
            if (Value(ref json, type.GetGenericArguments()[0], key, names) is { } value) list.Add(value);
        return list;
    }

    /// <summary>Its keys are names.</summary>
    IDictionary Table(ref Utf8JsonReader json, Type type, string key, string[]? names)
    {
        var table = (IDictionary)Activator.CreateInstance(type)!;
        var (keys, values) = (type.GetGenericArguments()[0], type.GetGenericArguments()[1]);
        while (json.Read() && json.TokenType != JsonTokenType.EndObject)
        {
            // Keys go through Value too, so they can be enum words or names to be checked.
            var name = Value(ref json, keys, key, names);
            var inner = json.GetString()!;
            json.Read();
            // The value is read even if the key did not fit, or the reader would stand in the
            // wrong place. Of two equal keys the first stays, unlike in Entry, where the later
            // value overwrites.
            if (Value(ref json, values, inner, null) is not { } value || name is null) continue;
            if (!table.Contains(name)) table[name] = value;
            else Slip(json, $"\"{inner}\" stands twice in \"{key}\"");
        }
        return table;
    }

    // ---- entries

    object Entry(ref Utf8JsonReader json, Type type)
    {
        var entry = Activator.CreateInstance(type)!;
        var fields = FieldsOf(type);
        var outer = _entry;
        var missing = fields.Values.Where(field => field.IsDefined(typeof(NeededAttribute))).Select(field => field.Name).ToHashSet();
        var at = (int)json.TokenStartIndex;
        var own = type.GetCustomAttribute<OwnAttribute>()?.Kind;
        // Opens a scope: names of this kind known outside are set aside, an empty set takes their
        // place, and first marks where the references made inside begin.
        var others = own is null ? null : _known.GetValueOrDefault(own);
        var first = _references.Count;
        if (own is not null) _known[own] = [];
        if (NameIn(json) is { } name) _entry += " " + name;
        var seen = new HashSet<string>();
        while (json.Read() && json.TokenType != JsonTokenType.EndObject)
        {
            var key = json.GetString()!;
            if (!seen.Add(key)) Slip(json, $"\"{key}\" stands here twice");
            if (!fields.TryGetValue(key, out var field))
            {
                var notes = type.GetCustomAttribute<NotesAttribute>()?.Keys ?? [];
                if (!notes.Contains(key)) Slip(json, $"no key \"{key}\"; the nearest is \"{Nearest(key, fields.Keys.Except(seen))}\"");
                json.Skip();
                continue;
            }
            json.Read();
            // A needed key counts as there once it is written, even if its value does not fit, so
            // one mistake is not told twice.
            missing.Remove(key);
            if (Value(ref json, field.FieldType, key, field.GetCustomAttribute<NamesAttribute>()?.Kinds) is not { } value) continue;
            field.SetValue(entry, value);
            if (value is Amounts { Count: > 1 } && field.IsDefined(typeof(PriceAttribute))) Slip(json, $"\"{key}\" can only be one kind of thing");
        }
        // Before the scope closes, since it may add the references of this entry itself.
        Finish(entry, type, new(_file, _text, at, _entry), missing, seen);
        if (own is not null)
        {
            // Inner names are looked up while they are still known, then their references are
            // dropped, so that Mistakes does not test them against the outer names put back here.
            var mine = _references.Skip(first).Where(reference => reference.Kinds.Contains(own)).ToList();
            Resolve(mine);
            _references.RemoveAll(mine.Contains);
            _known[own] = others ?? [];
        }
        _entry = outer;
        return entry;
    }

    /// <summary>What can only be told of an entry as a whole.</summary>
    void Finish(object entry, Type type, Place place, HashSet<string> missing, HashSet<string> seen)
    {
        foreach (var key in missing) _slips.Add((place, $"\"{key}\" is missing"));
        // Excused only if both languages are absent: a silent entry with "zh" alone is still told
        // of its English.
        var isSilent = type.IsDefined(typeof(SilentAttribute)) && !seen.Contains("zh") && !seen.Contains("en");
        if (entry is Words words && !isSilent && words.languages.FirstOrDefault(language => words.In(language) == "") is { } missed)
            _slips.Add((place, $"no {(missed == "en" ? "English" : "Chinese")} text"));
        foreach (var kind in type.GetCustomAttribute<KnownAsAttribute>()?.Kinds ?? [])
        {
            var fields = FieldsOf(type);
            // A type with KnownAs must have a text field called name, key or code, taken in that
            // order.
            var name = (string)(fields.GetValueOrDefault("name") ?? fields.GetValueOrDefault("key") ?? fields["code"]).GetValue(entry)!;
            if (!_known.TryGetValue(kind, out var names)) _known[kind] = names = [];
            if (!names.Add(name)) _slips.Add((place, $"there is another {kind} \"{name}\""));
        }
        if (entry is IReferring referring)
            _references.AddRange(referring.References().Select(one => new Reference(place, [one.Kind], one.Name)));
    }

    static readonly Dictionary<Type, Dictionary<string, FieldInfo>> _fields = [];

    static Dictionary<string, FieldInfo> FieldsOf(Type type)
    {
        // The cache serves all readers, so access is locked.
        lock (_fields)
        {
            if (_fields.TryGetValue(type, out var known)) return known;
            return _fields[type] = type.GetFields(BindingFlags.Public | BindingFlags.Instance)
                .ToDictionary(field => field.Name);
        }
    }

    /// <summary>What an entry is called, so that its writer finds it. The reader is a copy, and looks ahead.</summary>
    static string? NameIn(Utf8JsonReader json)
    {
        // Goes over the keys of this entry alone; Skip passes nested ones. The first in the file
        // wins, not the first in the test: with "item" before "name" the item is taken.
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            var isName = json.ValueTextEquals("name") || json.ValueTextEquals("key") || json.ValueTextEquals("code")
                || json.ValueTextEquals("item") || json.ValueTextEquals("screen");
            json.Read();
            if (isName && json.TokenType == JsonTokenType.String) return json.GetString();
            json.Skip();
        }
        return null;
    }

    // ---- names

    string Refer(in Utf8JsonReader json, string name, string[]? kinds)
    {
        if (kinds is not null) _references.Add(new(Here(json), kinds, name));
        return name;
    }

    void Resolve(IEnumerable<Reference> references)
    {
        foreach (var (place, kinds, name) in references)
        {
            // A prize tells its kind by its prefix: "setting:night" becomes setting and night.
            // Otherwise the first kind serves for the message, while names of each kind are
            // accepted.
            var (kind, own) = kinds is ["prize"] ? Prize(name) : (kinds[0], name);
            var known = kinds.Append(kind).SelectMany(one => _known.GetValueOrDefault(one) ?? []);
            if (kind == "template" && !_known.ContainsKey(kind) || known.Contains(own)) continue;
            _slips.Add((place, $"no {kind} \"{own}\"; the nearest is \"{Nearest(own, known)}\""));
        }
    }

    /// <summary>Prefixes name what is not an item.</summary>
    static (string Kind, string Name) Prize(string name) => name.Split(':') switch
    {
        ["fans", var star] => ("star", star),
        ["setting", var setting] => ("setting", setting),
        ["coupon", var coupon] => ("coupon", coupon),
        _ => ("item", name),
    };

    void Slip(in Utf8JsonReader json, string text) => _slips.Add((Here(json), text));

    Place Here(in Utf8JsonReader json) => new(_file, _text, (int)json.TokenStartIndex, _entry);

    /// <summary>
    /// The fewest steps win, the first on a tie; with no known names it is empty.
    /// </summary>
    static string Nearest(string name, IEnumerable<string> known) => known.MinBy(other => Engine.Spelling.Steps(name, other)) ?? "";
}
