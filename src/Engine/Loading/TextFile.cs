namespace Engine;

/// <summary>A text or a table of the content folder.</summary>
public sealed class TextFile(string file) : IAsset
{
    string? _text;
    public string text => _text ??= File.ReadAllText(file);
}
