using System.Text.Json;

namespace Streetlore;

/// <summary>Keeps out of the log what must not be read there.</summary>
static class Secrets
{
    const string Masked = "***";

    /// <summary>Whoever sees one of these could act as the player, or read what players tell the song vote's sponsor.</summary>
    static readonly HashSet<string> Keys =
        ["password", "handle", "token", "userToken", "pushToken", "tempToken", "code", "codeSecond", "useCode", "hkid", "hash", "varlo"];
    /// <summary>Ends the address of a page that acts for the player.</summary>
    const string Ticket = "?ticket=";
    static readonly HashSet<string> Configs = [nameof(AppConfig.Key.DEV_PASSWORD), nameof(AppConfig.Key.DATA_ENCRYPTION_KEY)];

    /// <summary>What cannot be read may hold anything, such as half an answer with its token.</summary>
    public static string Mask(string text)
    {
        try { return Mask(Json.Read(text)); }
        catch (JsonException) { return $"({text.Length} letters that are no JSON)"; }
    }

    public static string Mask(object? value) => Json.Write(Hide(value));

    static object? Hide(object? value)
    {
        switch (value)
        {
            case JsonObject table:
                var copy = new JsonObject();
                var isSecret = table.GetValueOrDefault("configName") is string name && Configs.Contains(name);
                foreach (var (key, entry) in table)
                    copy[key] = entry is not null && (Keys.Contains(key) || isSecret && key == "config") ? Masked : Hide(entry);
                return copy;
            case JsonList list:
                var items = new JsonList();
                items.AddRange(list.Select(Hide));
                return items;
            case string text when text.IndexOf(Ticket,
                StringComparison.Ordinal) is >= 0 and var at: return text[..(at + Ticket.Length)] + Masked;
            default: return value;
        }
    }
}
