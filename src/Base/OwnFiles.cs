namespace Engine;

/// <summary>Keeps files to the account that the game runs under: other people may use the machine. Windows does so by itself.</summary>
public static class OwnFiles
{
    const UnixFileMode ForOwner = UnixFileMode.UserRead | UnixFileMode.UserWrite;

    /// <summary>A new folder is closed to others. One that is there already may be for more than the game, and stays as it is.</summary>
    public static void MakeFolder(string folder)
    {
        if (OperatingSystem.IsWindows()) Directory.CreateDirectory(folder);
        else Directory.CreateDirectory(folder, ForOwner | UnixFileMode.UserExecute);
    }

    public static FileStream Create(string file)
    {
        var options = new FileStreamOptions { Mode = FileMode.Create, Access = FileAccess.Write };
        if (!OperatingSystem.IsWindows()) options.UnixCreateMode = ForOwner;
        return new(file, options);
    }

    /// <summary>Closes a file to others that was open to them so far.</summary>
    public static void Close(string file)
    {
        if (OperatingSystem.IsWindows() || !File.Exists(file) || File.GetUnixFileMode(file) == ForOwner) return;
        try { File.SetUnixFileMode(file, ForOwner); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { Log.Warn($"Others may read {file}: {e.Message}"); }
    }
}
