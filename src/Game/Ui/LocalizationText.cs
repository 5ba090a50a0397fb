using System.Text.Json;

namespace Streetlore;

/// <summary>Words that come in every language, by their key.</summary>
public sealed record TextKey(string key) : IAsset
{
    static Dictionary<string, string> _texts = [];

    /// <summary>Reads a language. From then on a template that names an unknown key is reported.</summary>
    public static void Load(Content content, string language)
    {
        var file = Path.Combine(AppContext.BaseDirectory, $"content/lang/{language}.json");
        _texts = JsonSerializer.Deserialize<Dictionary<string, string>>(File.ReadAllText(file))!;
        content.Offer(key => _texts.ContainsKey(key) ? new TextKey(key) : null, () => _texts.Keys);
    }

    public override string ToString() => _texts[key];
}

/// <summary>Writes the words of a key into the text beside it: <c>key="close"</c> on any text.</summary>
public sealed class LocalizationText : Behaviour
{
    [Short("key")] public TextKey key = null!;

    protected override void Created() => owner.Get<Text>()!.text = key.ToString();
}
