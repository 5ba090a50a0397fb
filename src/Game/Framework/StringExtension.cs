using System.Text;
using System.Text.RegularExpressions;
using SkiaSharp;

namespace Streetlore;

public static partial class StringExtension
{
    /// <summary>"RRGGBB" or "RRGGBBAA", with or without "#" or "0x" before it.</summary>
    /// <param name="opacity">In percent, for colours without an alpha of their own.</param>
    public static SKColor HexToColor(this string text, byte opacity = 100)
    {
        text = text.Replace("0x", "").Replace("#", "");
        byte At(int index) => Convert.ToByte(text.Substring(index, 2), 16);
        return new(At(0), At(2), At(4), text.Length == 8 ? At(6) : (byte)(int)(opacity / 100f * 255));
    }

    [GeneratedRegex(@"^[\w+'-]+(\.[\w+'-]+)*@((([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])){1}|([a-zA-Z0-9][\w-]*\.)+[a-zA-Z]{2,24})\z")]
    private static partial Regex Address { get; }

    public static bool IsEmail(this string? text) => text is not null && Address.IsMatch(text);

    /// <summary>Until none is left; in one go when the replacement itself holds the pattern.</summary>
    public static string ReplaceAll(this string text, string pattern, string? replacement)
    {
        replacement ??= "";
        do text = text.Replace(pattern, replacement);
        while (!replacement.Contains(pattern) && text.Contains(pattern));
        return text;
    }

    public static void CopyToClipboard(this string text) => Device.Current.clipboard = text;

    /// <summary>Its exact name, or its number.</summary>
    public static T ToEnum<T>(this string text) where T : struct, Enum
        => !text.Contains(',') && text.Trim() == text && Enum.TryParse<T>(text, out var member) ? member
            : throw new ArgumentException($"{typeof(T).Name} has no \"{text}\"");

    /// <summary>
    /// Breaks a text by line feeds so that it fits a width: before a blank, before any character that is not plain
    /// English, or where it must. What stands in tags takes no room.
    /// </summary>
    /// <param name="maxWidth">-1 for the width that the element has now.</param>
    public static string ToAutoNextLineString(this string text, Text element, bool isBold, float maxWidth)
    {
        if (element.rect.fit is Fit.Width or Fit.Both) return text;
        var letters = (Size: element.fontSize, IsBold: isBold || element.bold);
        var limit = maxWidth == -1 ? element.rect.width : maxWidth;
        return string.Join('\n', text.Split('\n').Select(line => Wrap(line, letters, limit)));
    }

    static string Wrap(string line, (float Size, bool IsBold) letters, float limit)
    {
        var wrapped = new StringBuilder();
        int start = 0, mayBreak = -1;
        var width = 0f;
        var isTag = false;
        for (var i = 0; i < line.Length; i++)
        {
            var length = char.IsSurrogatePair(line, i) ? 2 : 1;
            if (isTag || line[i] == '<')
            {
                isTag = line[i] != '>';
                continue;
            }
            if (line[i] is <= ' ' or >= '~') mayBreak = i;
            width += Text.WidthOf(line.AsSpan(i, length), letters.Size, letters.IsBold);
            if (width >= limit && i > start)
            {
                var cut = mayBreak > start ? mayBreak : i;
                wrapped.Append(line, start, cut - start).Append('\n');
                (start, mayBreak, width) = (cut, -1, WidthOf(line.AsSpan(cut, i + length - cut), letters));
            }
            i += length - 1;
        }
        return wrapped.Append(line, start, line.Length - start).ToString();
    }

    static float WidthOf(ReadOnlySpan<char> text, (float Size, bool IsBold) letters)
    {
        var width = 0f;
        while (text.IndexOf('<') is >= 0 and var tag)
        {
            width += Text.WidthOf(text[..tag], letters.Size, letters.IsBold);
            var end = text[tag..].IndexOf('>');
            text = end < 0 ? default : text[(tag + end + 1)..];
        }
        return width + Text.WidthOf(text, letters.Size, letters.IsBold);
    }
}

public static class TextExtension
{
    /// <summary>Sets a text with its own line breaks, once the frame has given the element its width.</summary>
    public static void SetText(this Text element, string text, bool isBold, float maxWidth)
        => Common.Delay(0, () => { if (element.IsAlive()) element.text = text.ToAutoNextLineString(element, isBold, maxWidth); });
}
