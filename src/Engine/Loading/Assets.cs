namespace Engine;

/// <summary>
/// Templates, pictures, sounds and texts by their address. What is loaded arrives in a later frame, never inside the
/// call; who cannot wait asks for it by <see cref="Find"/>.
/// </summary>
public static class Assets
{
    /// <summary>Lets tests hold a load back (false) or fail it (by throwing).</summary>
    public static Func<string, bool>? Gate;

    public static Loading<T> Load<T>(string address) where T : class, IAsset
    {
        var load = new Loading<T>(address);
        Queue.Add(new(load, () => load.asset = Find<T>(address) ?? throw new FileNotFoundException($"There is no {typeof(T).Name.ToLowerInvariant()} \"{address}\".")));
        return load;
    }

    /// <summary>At once, or none where there is no such thing.</summary>
    public static T? Find<T>(string address) where T : class, IAsset => (T?)Content.Current.Find(typeof(T), address);

    // ---- what is on its way

    internal sealed record Job(Loading Load, params Action[] Steps) { public int Next; }

    internal static readonly List<Job> Queue = [];

    /// <summary>One step of each load a frame, in the order in which they were asked for.</summary>
    internal static void Step()
    {
        for (int i = 0, count = Queue.Count; i < count; i++)        // what a completed load asks for waits until the next frame
        {
            var (load, steps) = Queue[i];
            try
            {
                if (Gate?.Invoke(load.address) == false) continue;
                steps[Queue[i].Next++]();
                load.progress = (float)Queue[i].Next / steps.Length;
                if (Queue[i].Next < steps.Length) continue;
                Finish(null);
            }
            catch (Exception e)
            {
                Log.Warn($"\"{load.address}\" could not be loaded: {e.Message}");
                Finish(e);
            }

            void Finish(Exception? failure)
            {
                Queue.RemoveAt(i--);
                count--;
                load.End(failure);
            }
        }
    }

    internal static void Reset()
    {
        Queue.Clear();
        Gate = null;
    }
}
