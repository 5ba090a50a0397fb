using System.Text.Json;

namespace Streetlore;

/// <summary>The language of the screens, and the texts that ship with the game.</summary>
public static class LocalizationService
{
    public enum LanguageType { zh, en }

    static Dictionary<string, string> _texts = [];
    static LanguageType? _loaded;

    public static LanguageType lang { get; private set; } = LanguageType.zh;
    public static LanguageType GetCurrentLang() => lang;
    public static void SetLanguage(LanguageType language) => lang = language;

    /// <summary>What the player has chosen on this machine. All others read what the machine speaks until the server names a language.</summary>
    public static void ApplyStored()
    {
        if (Enum.TryParse<LanguageType>(StorageService.GetLanguage(), out var chosen)) SetLanguage(chosen);
        else if (Device.Current.language is { Length: > 0 } spoken) SetLanguage(spoken == "zh" ? LanguageType.zh : LanguageType.en);
    }

    /// <summary>The player's own choice.</summary>
    public static void ChangeLanguage(LanguageType lang)
    {
        StorageService.SetLanguage(lang.ToString());
        SetLanguage(lang);
        sayAnew();
    }

    /// <summary>Says all that is on the screen in the new language.</summary>
    internal static Action sayAnew = static () => { };

    /// <summary>What the server says instead of a text that ships with the game, if anything.</summary>
    internal static Func<string, string?> serverText = static _ => null;

    public static string Tr(string key) => Texts.GetValueOrDefault(key, key);
    public static bool Knows(string key) => Texts.ContainsKey(key);
    public static IEnumerable<string> Keys => Texts.Keys;
    /// <summary>Only another language has words for it.</summary>
    public static bool IsUntranslated(string key)
        => !Knows(key) && Enum.GetValues<LanguageType>().Any(other => Read(other).ContainsKey(key));

    static Dictionary<string, string> Texts
    {
        get
        {
            if (_loaded == lang) return _texts;
            _loaded = lang;
            return _texts = Read(lang);
        }
    }

    static Dictionary<string, string> Read(LanguageType language)
        => JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(Content.Current.FileOf($"lang/{language}.json")))!;
}
