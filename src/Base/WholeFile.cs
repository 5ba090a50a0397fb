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
            Move(next, file);
        }
        catch
        {
            Insist(() => File.Delete(next));                // else half a file would keep a full disk full
            throw;
        }
    }

    /// <summary>Takes the place of a file that is there already.</summary>
    public static void Move(string from, string to) => Insist(() => File.Move(from, to, overwrite: true));

    /// <summary>Windows changes no file that somebody has open, and virus scanners look into each new one: that takes a moment.</summary>
    public static void Insist(Action change)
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
