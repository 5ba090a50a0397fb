namespace Engine;

/// <summary>What went wrong, and what is worth a line, of the game and of its server.</summary>
public static class Log
{
    /// <summary>Everything that went wrong so far. A test that did not expect it fails.</summary>
    public static readonly List<string> Errors = [];

    /// <summary>Only what went wrong is told.</summary>
    public static bool isQuiet;

    /// <summary>What happened, for those who look; not a failure of ours.</summary>
    public static void Warn(string text) => Write(Console.Error, text);
    public static void Note(string text) { if (!isQuiet) Write(Console.Out, text); }

    static void Write(TextWriter log, string text)
    {
        try { log.WriteLine(text); }
        catch (IOException) { }                             // it may go to a file on a full disk
    }

    /// <summary>For whoever collects failures elsewhere.</summary>
    public static event Action<string, Exception?>? Failed;

    /// <summary>What fails in every frame is told once.</summary>
    public static void Error(string text, Exception? cause = null)
    {
        var whole = cause is null ? text : $"{text}: {cause.Message}";
        if (Errors.Contains(whole)) return;
        Errors.Add(whole);
        Warn(cause is null ? text : $"{text}\n{cause}");
        Failed?.Invoke(text, cause);
    }
}
