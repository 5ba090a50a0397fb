namespace Engine;

/// <summary>
/// Templates, pictures, sounds and texts by their address. What is loaded arrives in a later frame, never inside the
/// call; who cannot wait asks for it by <see cref="Find"/>.
/// </summary>
public static class Assets
{
    /// <summary>Lets tests hold a load back (false) or fail it (by throwing).</summary>
    public static Func<string, bool>? Gate;

    /// <summary>By an address of the content folder, or from the net by its URL.</summary>
    public static Loading<T> Load<T>(string address) where T : class, IAsset
        => Begin(new Loading<T>(address), Downloads.IsUrl(address) ? FromNet : FromContent);

    static IEnumerator<float> FromContent<T>(Loading<T> load) where T : class, IAsset
    {
        var found = Find<T>(load.address)
            ?? throw new FileNotFoundException($"There is no {typeof(T).Name.ToLowerInvariant()} \"{load.address}\".");
        while (found is Template { isBuilt: false }) yield return 0.5f;         // else the first frame that draws it would wait
        load.asset = found;
    }

    static IEnumerator<float> FromNet<T>(Loading<T> load) where T : class, IAsset
    {
        var download = Downloads.Get(load.address);
        while (!download.file.IsCompleted) yield return download.progress;
        var file = download.file.GetAwaiter().GetResult();
        var read = Task.Run(() => Read(typeof(T), load.address, file));
        while (!read.IsCompleted) yield return 1;
        if (read.IsFaulted) Downloads.Clear(load.address);  // a hotel's page may have come in its place: whoever asks again fetches it anew
        load.asset = (T)read.GetAwaiter().GetResult();
    }

    /// <summary>A side of a picture that others have made.</summary>
    const int MostPixels = 4096;

    /// <summary>Reads a file by what it is wanted for; addresses on the net often have no ending.</summary>
    static IAsset Read(Type type, string address, string file)
    {
        if (type == typeof(Picture)) return Picture.Read(file, MostPixels);
        if (type == typeof(TextFile)) return new TextFile(file);
        if (type != typeof(Sound)) throw new NotSupportedException($"A {type.Name} does not come from the net alone.");
        var sound = new RecordedSound(address, file);
        _ = sound.seconds;                                  // what is no sound fails here
        return sound;
    }

    /// <summary>At once, or none where there is no such thing.</summary>
    public static T? Find<T>(string address) where T : class, IAsset => (T?)Content.Current.Find(typeof(T), address);

    // ---- what is on its way

    static readonly List<(Loading Load, IEnumerator<float> Steps)> _queue = [];

    /// <param name="steps">Give back how far they are, once a frame.</param>
    internal static T Begin<T>(T load, Func<T, IEnumerator<float>> steps) where T : Loading
    {
        _queue.Add((load, steps(load)));
        return load;
    }

    /// <summary>One step of each load a frame, in the order in which they were asked for.</summary>
    internal static void Step()
    {
        for (int i = 0, count = _queue.Count; i < count; i++)       // what a completed load asks for waits until the next frame
        {
            var (load, steps) = _queue[i];
            Exception? failure = null;
            try
            {
                if (Gate?.Invoke(load.address) == false) continue;
                if (steps.MoveNext())
                {
                    load.progress = steps.Current;
                    continue;
                }
            }
            catch (DestroyedException e) { failure = e; }   // its place has gone, and nobody misses it
            catch (Exception e)
            {
                failure = e;
                Log.Warn($"\"{load.address}\" could not be loaded: {e.Message}");
            }
            _queue.RemoveAt(i--);
            count--;
            load.End(failure);
        }
    }

    internal static void Reset()
    {
        _queue.Clear();
        Gate = null;
    }
}
