using System.Text;
using System.Text.Json;

namespace Engine;

/// <summary>
/// More templates, pictures, sounds, texts and scenes, offered by a server. A catalog lists its files with their hashes,
/// <c>{ "files": [ { "path": "props/Lantern.xml", "hash": "…", "size": 512 } ] }</c>; they lie beside it.
/// </summary>
public static class Catalogs
{
    const int AtOnce = 6;

    sealed record Entry(string path, string hash, long size);
    sealed record Listing(List<Entry> files);

    static readonly JsonSerializerOptions Options = new(JsonSerializerDefaults.Web);
    static readonly string[] Kinds = [".xml", ".png", ".jpg", ".webp", ".wav", ".ogg", ".mp3", ".mp4", ".webm", ".json", ".txt"];

    static string Folder => Path.Combine(Device.Current.dataFolder, "catalogs");

    /// <summary>Fetches what is new or has changed; then its addresses lead somewhere. Several catalogs add up.</summary>
    public static Loading Load(string url) => Assets.Begin(new Loading(url), Steps);

    /// <summary>Forgets the addresses of all catalogs. Their files stay on disk.</summary>
    public static void Clear() => Content.Current.RemoveGuests();

    /// <summary>Deletes the files of all catalogs and everything else that was fetched.</summary>
    public static void ClearDownloads()
    {
        Clear();
        Downloads.Clear();
        if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
    }

    static IEnumerator<float> Steps(Loading load)
    {
        if (!Downloads.IsUrl(load.address)) throw new FormatException($"\"{load.address}\" is no address of a catalog.");
        var folder = Path.Combine(Folder, Downloads.Hash(Encoding.UTF8.GetBytes(load.address))[..16]);
        float done = 0;
        var work = Task.Run(() => Fetch(load.address, folder, part => done = part));
        while (!work.IsCompleted) yield return done;
        work.GetAwaiter().GetResult();
        Content.Current.AddGuests(folder);
    }

    static async Task Fetch(string url, string folder, Action<float> progress)
    {
        var listing = JsonSerializer.Deserialize<Listing>(await Downloads.Fetch(url), Options)
            ?? throw new FormatException("The catalog is empty.");
        foreach (var entry in listing.files) Check(entry.path);
        Directory.CreateDirectory(folder);
        var wanted = listing.files.Select(entry => entry.path).ToHashSet();
        foreach (var old in Directory.GetFiles(folder, "*", SearchOption.AllDirectories))
            if (!wanted.Contains(Path.GetRelativePath(folder, old).Replace('\\', '/'))) File.Delete(old);

        long all = Math.Max(1, listing.files.Sum(entry => entry.size)), done = 0;
        await Parallel.ForEachAsync(listing.files, new ParallelOptions { MaxDegreeOfParallelism = AtOnce }, async (entry, _) =>
        {
            var file = Path.Combine(folder, entry.path);
            if (!File.Exists(file) || Downloads.Hash(await File.ReadAllBytesAsync(file, _)) != entry.hash)
            {
                var bytes = await Downloads.Fetch(new Uri(new Uri(url), entry.path).AbsoluteUri);
                if (Downloads.Hash(bytes) != entry.hash)
                    throw new InvalidDataException($"\"{entry.path}\" is not what the catalog promised.");
                Downloads.Keep(file, bytes);
            }
            progress((float)Interlocked.Add(ref done, entry.size) / all);
        });
    }

    /// <summary>A path stays inside its folder, and names a kind of file that we know.</summary>
    static void Check(string path)
    {
        var isInside = !path.Split('/').Any(part => part is "" or "." or "..") && path.IndexOfAny(['\\', ':']) < 0;
        if (!isInside || !Kinds.Contains(Path.GetExtension(path))) throw new FormatException($"\"{path}\" can be no file of a catalog.");
    }
}
