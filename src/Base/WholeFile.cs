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
            File.Move(next, file, overwrite: true);
        }
        catch
        {
            File.Delete(next);                              // else half a file would keep a full disk full
            throw;
        }
    }
}
