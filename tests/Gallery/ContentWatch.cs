namespace Streetlore.Gallery;

/// <summary>Tells when somebody has saved a file of the content.</summary>
sealed class ContentWatch : IDisposable
{
    /// <summary>Editors write a file in several steps.</summary>
    const int QuietMs = 200;

    readonly FileSystemWatcher _watcher;
    long _savedAt;

    public ContentWatch(string folder)
    {
        _watcher = new(folder) { IncludeSubdirectories = true };
        _watcher.Changed += Note;
        _watcher.Created += Note;
        _watcher.Renamed += Note;
        _watcher.EnableRaisingEvents = true;
    }

    void Note(object sender, FileSystemEventArgs change) => Volatile.Write(ref _savedAt, Environment.TickCount64);

    /// <summary>Once for each change.</summary>
    public bool HasChanged()
    {
        var savedAt = Volatile.Read(ref _savedAt);
        if (savedAt == 0 || Environment.TickCount64 - savedAt < QuietMs) return false;
        return Interlocked.CompareExchange(ref _savedAt, 0, savedAt) == savedAt;
    }

    public void Dispose() => _watcher.Dispose();
}
