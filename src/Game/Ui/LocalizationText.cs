namespace Streetlore;

/// <summary>Words that come in every language, by their key.</summary>
public sealed record TextKey(string key) : IAsset
{
    /// <summary>From then on a template that names an unknown key is reported.</summary>
    public static void Offer(Content content)
        => content.Offer(Find, () => LocalizationService.Keys);

    static TextKey? Find(string key)
    {
        if (LocalizationService.Knows(key)) return new(key);
        if (!LocalizationService.IsUntranslated(key)) return null;
        var language = LocalizationService.lang == LocalizationService.LanguageType.en ? "English" : "Chinese";
        throw new FormatException($"no {language} words for \"{key}\"");
    }

    public override string ToString() => key.Tr();
}

/// <summary>
/// Writes the words of a key into the text beside it, or into an empty field: <c>key="close"</c>. Added by code, it takes
/// what stands there for the key.
/// </summary>
public sealed class LocalizationText : Behaviour
{
    [Short("key")] public TextKey key = null!;

    protected override void Created() => UpdateText();

    /// <summary>Another language: whatever is on the screen says it anew.</summary>
    public static void RefreshAll() { if (Canvas.Main is { } canvas) Refresh(canvas.owner); }

    static void Refresh(SceneObject thing)
    {
        foreach (var text in thing.behaviours.OfType<LocalizationText>().ToList()) text.UpdateText();
        foreach (var child in thing.children) Refresh(child);
    }

    public void UpdateText()
    {
        if (owner.Get<InputField>() is { } field) field.placeholder = key?.ToString() ?? field.placeholder.Tr();
        else if (owner.Get<Text>() is { } text) text.text = key?.ToString() ?? text.text.Tr();
    }
}
