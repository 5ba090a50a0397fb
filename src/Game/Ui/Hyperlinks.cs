using System.Numerics;
using System.Text.RegularExpressions;

namespace Streetlore;

/// <summary>Opens the web address in a text that the finger taps, or does what its screen wants for certain words.</summary>
public sealed partial class TextWithHyperlink : Behaviour, IPointerClick
{
    /// <summary>Words that count as links too.</summary>
    public string include = "";
    /// <summary>Runs instead of opening the address.</summary>
    public Action? callback;

    public void OnPointerClick(Pointer pointer)
    {
        if (owner.Get<Text>() is not { } label || UITextUtilities.FindIntersectingWord(label, pointer.position) is not { Length: > 0 } word)
            return;
        if (!UITextUtilities.hasLinkText(word) && !word.Contains("http") && !include.Contains(word.Trim())
            && !UITextUtilities.IsWithin(include, label, pointer.position)) return;
        if (callback is not null) callback();
        else Open(UITextUtilities.RemoveHtmlLikeTags(word));
    }

    [GeneratedRegex("""(https?://|www\.)[^\s，。！？、；：「」（）]+""", RegexOptions.IgnoreCase)] private static partial Regex Address { get; }

    /// <summary>
    /// People write addresses without saying how to get there, and go on with their sentences behind them: in Chinese without a blank
    /// on either side.
    /// </summary>
    static void Open(string words)
    {
        var address = (Address.Match(words) is { Success: true } found ? found.Value : words).TrimEnd(',', '.', ';', '!', '?');
        Common.OpenUrl(address.StartsWith("www.", StringComparison.OrdinalIgnoreCase) ? "https://" + address : address);
    }
}

/// <summary>Finds the word of a text under a finger.</summary>
public static partial class UITextUtilities
{
    [GeneratedRegex("<[^>]+>| ")] private static partial Regex Tag { get; }
    [GeneratedRegex("""(^|[\n ])((www|ftp)\.[^ ,"\s<]*)|(^|[\n ])((http://www\.|http://|https://)[^ ,"\s<]*)""", RegexOptions.IgnoreCase)]
    private static partial Regex Link { get; }

    public static string FindIntersectingWord(Text label, Vector2 screenPosition)
    {
        var letter = GetCharacterIndexFromPosition(label, label.rect.FromScreen(screenPosition));
        return string.IsNullOrWhiteSpace(GetCharFromIndex(label, letter)) ? "" : GetWordFromCharIndex(label.text, letter);
    }

    /// <summary>Chinese sentences have no blanks around what they link.</summary>
    public static bool IsWithin(string words, Text label, Vector2 screenPosition)
    {
        var letter = GetCharacterIndexFromPosition(label, label.rect.FromScreen(screenPosition));
        return words != "" && label.text.IndexOf(words, StringComparison.Ordinal) is >= 0 and var start && letter >= start && letter < start + words.Length;
    }

    public static bool hasLinkText(string text) => Link.IsMatch(RemoveHtmlLikeTags(text));
    public static string RemoveHtmlLikeTags(string text) => Tag.Replace(text, "").Trim();

    /// <summary>The letter whose left half lies behind a point of the label, counted with its tags; else the end of the line.</summary>
    public static int GetCharacterIndexFromPosition(Text label, Vector2 point)
    {
        var lines = label.laidLines;
        var line = GetUnclampedCharacterLineFromPosition(label, point);
        if (lines.Count == 0 || line < 0) return 0;
        if (line >= lines.Count) return label.text.Length;
        var end = GetLineEndPosition(label, line);
        for (var i = lines[line].Start; i < end; i++)
        {
            float x = label.LeftOf(i), width = label.WidthOf(i);
            if (point.X - x < x + width - point.X) return i;
        }
        return end;
    }

    /// <summary>-1 above all lines, and their number below them.</summary>
    public static int GetUnclampedCharacterLineFromPosition(Text label, Vector2 point)
    {
        var lines = label.laidLines;
        for (var i = 0; i < lines.Count; i++)
        {
            if (point.Y > lines[i].Top) return i - 1;
            if (point.Y > lines[i].Top - lines[i].Height) return i;
        }
        return lines.Count;
    }

    public static int GetLineStartPosition(Text label, int line)
        => label.laidLines is { Count: > 0 } lines ? lines[Math.Clamp(line, 0, lines.Count - 1)].Start : 0;

    public static int GetLineEndPosition(Text label, int line)
        => Math.Max(line, 0) + 1 is var next && next < label.laidLines.Count ? label.laidLines[next].Start - 1 : label.text.Length;

    public static string GetCharFromIndex(Text label, int index)
        => index < 0 || index >= label.text.Length ? "" : label.text[index].ToString();

    /// <summary>Words end at blanks and at line feeds.</summary>
    public static string GetWordFromCharIndex(string text, int index)
    {
        var (before, after) = (text[..index], text[index..]);
        if (before.LastIndexOf(' ') is >= 0 and var blank || (blank = before.LastIndexOf('\u00A0')) >= 0) before = before[blank..];
        if (after.IndexOf(' ') is >= 0 and var next || (next = after.IndexOf('\u00A0')) >= 0) after = after[..next];
        if (before.LastIndexOf('\n') is >= 0 and var feed) before = before[feed..];
        if (after.IndexOf('\n') is >= 0 and var end) after = after[..end];
        return (before + after).Replace("\n", "").Replace("\r", "");
    }
}
