using System.ComponentModel;
using System.Diagnostics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What the player's system speaks. .NET itself knows no languages here: the game runs without their data.</summary>
static class SystemLanguage
{
    /// <summary>Two letters; nothing where nobody knows it.</summary>
    public static string Read()
    {
        var name = OperatingSystem.IsWindows() ? OfWindows() : OperatingSystem.IsMacOS() ? OfMac() : null;
        return LettersOf(name ?? OfEnvironment());
    }

    /// <summary>Of names such as "en_GB.UTF-8" and "zh-Hant-HK". "C" and "POSIX" are no languages, and Cantonese is written as Chinese.</summary>
    internal static string LettersOf(string? name)
    {
        var language = name?.Split('-', '_', '.')[0] ?? "";
        if (language == "yue") return "zh";
        return language is [>= 'a' and <= 'z', >= 'a' and <= 'z'] ? language : "";
    }

    /// <summary>As terminals and desktops of Linux name it.</summary>
    static string? OfEnvironment()
    {
        string[] settings = ["LC_ALL", "LC_MESSAGES", "LANG"];
        return settings.Select(Environment.GetEnvironmentVariable).FirstOrDefault(value => value is { Length: > 0 });
    }

    static string? OfWindows()
    {
        const uint AsNames = 8;
        var names = new char[256];
        var length = (uint)names.Length;
        return GetUserPreferredUILanguages(AsNames, out _, names, ref length) ? new string(names).Split('\0')[0] : null;
    }

    [DllImport("kernel32", CharSet = CharSet.Unicode)]
    static extern bool GetUserPreferredUILanguages(uint form, out uint count, [Out] char[] names, ref uint length);

    /// <summary>Programs that the Finder starts get no environment, but the system can be asked.</summary>
    static string? OfMac()
    {
        try
        {
            var question = new ProcessStartInfo("defaults", ["read", "-g", "AppleLanguages"]) { RedirectStandardOutput = true };
            using var settings = Process.Start(question)!;
            return FirstOfList(settings.StandardOutput.ReadToEnd());
        }
        catch (Win32Exception) { return null; }
    }

    /// <summary>Of a list as macOS prints it: one language a line, in brackets, the player's favourite first.</summary>
    internal static string? FirstOfList(string printed)
        => printed.Split('\n').Select(line => line.Trim(' ', '(', ')', ',', '"', '\r')).FirstOrDefault(name => name != "");
}
