namespace Engine;

/// <summary>A file that is there as a whole or not at all.</summary>
public static class WholeFile
{
    /// <param name="write">To the name that it is given. Until all of it is there, the old file stays.</param>
    public static void Write(string file, Action<string> write)
    {
        var next = file + ".new";
        try
        {
            write(next);
            Insist(() => File.Move(next, file, overwrite: true));
        }
        catch
        {
            Insist(() => File.Delete(next));                // else half a file would keep a full disk full
            throw;
        }
    }

    /// <summary>Windows moves no file that somebody has open, and virus scanners look into each new one: that takes a moment.</summary>
    static void Insist(Action change)
    {
        const int Tries = 10, Pause = 25;                   // milliseconds
        for (var tries = 1;; tries++)
            try
            {
                change();
                return;
            }
            catch (Exception e) when (tries < Tries && e is IOException or UnauthorizedAccessException)
            {
                Thread.Sleep(Pause);
            }
    }
}
