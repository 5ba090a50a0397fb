using System.Security.Cryptography;
using System.Text;

namespace Engine;

/// <summary>Files from the net, kept on disk by their address.</summary>
public static class Downloads
{
    const int Largest = 100 << 20;

    static readonly HttpClient Client = new(new SocketsHttpHandler { UseProxy = false, ConnectTimeout = TimeSpan.FromSeconds(15) });
    static readonly Dictionary<string, Download> _running = [];

    /// <summary>So long may a line be silent, however long the whole takes.</summary>
    internal static TimeSpan patience = TimeSpan.FromSeconds(22);

    static string Folder => Path.Combine(Device.Current.dataFolder, "downloads");

    public static bool IsUrl(string address) => address.StartsWith("https://") || address.StartsWith("http://");

    /// <summary>One file on its way; whoever else wants it meanwhile shares it.</summary>
    public sealed class Download
    {
        public float progress { get; internal set; }
        public Task<string> file { get; internal set; } = null!;
    }

    /// <summary>The file behind an address, from the disk where it has been fetched before. Call it on the frame's thread.</summary>
    public static Download Get(string url)
    {
        if (_running.TryGetValue(url, out var running) && !running.file.IsFaulted) return running;
        var target = FileOf(url);
        var download = _running[url] = new();
        download.file = File.Exists(target) ? Task.FromResult(target) : Task.Run(async () =>
        {
            Keep(target, await Fetch(url, part => download.progress = part));
            return target;
        });
        return download;
    }

    internal static string FileOf(string url) => Path.Combine(Folder, Hash(Encoding.UTF8.GetBytes(url))[..32] + Path.GetExtension(new Uri(url).AbsolutePath));

    /// <summary>Forgets one file: whoever wants it again fetches it.</summary>
    public static void Clear(string url)
    {
        if (!IsUrl(url) || _running.TryGetValue(url, out var running) && !running.file.IsCompleted) return;
        _running.Remove(url);
        if (File.Exists(FileOf(url))) File.Delete(FileOf(url));         // a missing folder would be a failure
    }

    /// <summary>Deletes what was kept.</summary>
    public static void Clear()
    {
        _running.Clear();
        if (Directory.Exists(Folder)) Directory.Delete(Folder, recursive: true);
    }

    /// <summary>What lies behind an address now. Nothing is kept.</summary>
    /// <exception cref="HttpRequestException">It is not there, or nothing comes any more.</exception>
    public static Task<byte[]> Fetch(string url, Action<float>? progress = null)
        => Fetch(Client, new(HttpMethod.Get, url), patience, progress);

    /// <summary>All that comes, however long it takes: only a line that is silent for so long is given up.</summary>
    public static async Task<byte[]> Fetch(HttpClient client, HttpRequestMessage request, TimeSpan patience, Action<float>? progress = null)
    {
        var host = request.RequestUri!.Host;
        const int Slowest = 8000;                           // bytes a second; nothing comes back while all of a photo is on its way
        var sending = TimeSpan.FromSeconds((request.Content?.Headers.ContentLength ?? 0) / Slowest);
        using var silence = new CancellationTokenSource(patience + sending);
        try
        {
            using var answer = await client.SendAsync(request, HttpCompletionOption.ResponseHeadersRead, silence.Token).ConfigureAwait(false);
            answer.EnsureSuccessStatusCode();
            var length = answer.Content.Headers.ContentLength ?? 0;
            using var stream = await answer.Content.ReadAsStreamAsync(silence.Token).ConfigureAwait(false);
            var bytes = new MemoryStream();
            var part = new byte[1 << 16];
            for (int count; (count = await stream.ReadAsync(part, silence.Token).ConfigureAwait(false)) > 0;)
            {
                silence.CancelAfter(patience);
                bytes.Write(part, 0, count);
                if (bytes.Length > Largest) throw new InvalidDataException($"What {host} sends is too large.");
                if (length > 0) progress?.Invoke((float)bytes.Length / length);
            }
            return bytes.ToArray();
        }
        catch (OperationCanceledException e) { throw new HttpRequestException($"{host} has fallen silent.", e); }
        catch (IOException e) { throw new HttpRequestException($"{host} has hung up.", e); }
    }

    internal static void Keep(string file, byte[] bytes)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        WholeFile.Write(file, next => File.WriteAllBytes(next, bytes));
    }

    internal static string Hash(byte[] bytes) => Convert.ToHexStringLower(SHA256.HashData(bytes));
}
