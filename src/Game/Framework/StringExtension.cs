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
        return new(At(0), At(2), At(4), text.Length == 8 ? At(6) : (byte)(opacity / 100f * 255));
    }

    [GeneratedRegex(@"^(([\w-]+\.)+[\w-]+|([a-zA-Z]{1}|[\w-]{2,}))@((([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])\.([0-1]?[0-9]{1,2}|25[0-5]|2[0-4][0-9])){1}|([a-zA-Z]+[\w-]+\.)+[a-zA-Z]{2,24})\z")]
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

    public static void CopyToClipboard(this string text) => Host.Current.keyboard.writeClipboard(text);

    public static T ToEnum<T>(this string text) where T : struct, Enum
        => !text.Contains(',') && text.Trim() == text && Enum.TryParse<T>(text, out var member) ? member : throw new ArgumentException($"{typeof(T).Name} has no \"{text}\"");
}
