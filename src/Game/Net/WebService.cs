using System.Collections;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Streetlore;

public enum HttpRequestType { get, post, put, delete }

/// <summary>Sends requests, and checks the envelope that every reply of the server comes in.</summary>
public class WebService
{
    /// <summary>Fills the headers of the client that is about to send, and names the one that does.</summary>
    public delegate HttpClient HeaderDelegate(HttpClient httpClient);

    /// <summary>Whole requests and replies in the log, or only their addresses.</summary>
    public static readonly bool showLog = true, showShortenLog = false;

    /// <summary>So long may a server be silent before the player hears of it.</summary>
    internal static TimeSpan patience = TimeSpan.FromSeconds(22);

    /// <summary>All requests share its connections. Tests put one of their own here.</summary>
    internal static HttpMessageHandler network = new SocketsHttpHandler { UseProxy = false, ConnectTimeout = TimeSpan.FromSeconds(15) };

    // ---- one request and its reply

    const string MarkHeader = "Idempotency-Key";

    static readonly AsyncLocal<string?> _mark = new();

    /// <summary>
    /// All that <paramref name="request"/> sends carries this mark: the server does its work once, however often it comes.
    /// </summary>
    internal static async Task<T> Marked<T>(string mark, Func<Task<T>> request)
    {
        _mark.Value = mark;
        return await request();
    }

    /// <summary>The result of a reply: an object, a list or nothing.</summary>
    /// <param name="returnRawData">The whole reply, unchecked.</param>
    /// <param name="isImportData">The result, unchecked.</param>
    /// <exception cref="HttpRequestException">Nobody answered, or not as a server of ours does.</exception>
    /// <exception cref="ApiException">The server refused.</exception>
    public static async Task<object?> StartRequest(HttpRequestType type, string apiUrl, string endpoint, JsonObject body,
        HeaderDelegate headerDelegate,
        bool showLog = true, bool returnRawData = false, bool ignoreUpdateGameData = false, bool isImportData = false)
    {
        if (showLog) WriteLog($"{type} {endpoint}", () => Secrets.Mask(body));
        using var response = await Send(type, apiUrl + endpoint, body, headerDelegate);
        var text = await response.Content.ReadAsStringAsync();
        if (showLog) WriteLog($"{type} {endpoint} {response.StatusCode}", () => Secrets.Mask(text));

        const int Long = 50_000;                            // letters: a frame has no time for more
        var reply = text.Length > Long ? await Task.Run(() => Read(text)) : Read(text);
        if (returnRawData) return reply;
        var envelope = mApiResponse.Parse(reply);
        if (isImportData) return envelope.result;
        if (IsRefused(envelope)) throw new ApiException(envelope);
        if (!ignoreUpdateGameData && envelope.version?.gameDataVersion is { Length: > 0 } version) await UpdateGameData(version);
        return envelope.result;
    }

    /// <summary>Half an answer, or the page of a hotel that wants to be asked first, is no answer.</summary>
    static JsonObject Read(string text)
    {
        try { return Json.ReadObject(text); }
        catch (JsonException e) { throw new HttpRequestException(HttpRequestError.InvalidResponse, "That is no answer of our server.", e); }
    }

    static bool IsRefused(mApiResponse reply)
        => !reply.success || reply.maint is { maintCheck: true } || reply.version is { } required
            && !Common.CheckVersion(required.GetVersion());

    static void WriteLog(string about, Func<string> text)
    {
        if (Log.isQuiet) return;
        if (showLog) Log.Note($"[{about}] {text()}");
        else if (showShortenLog) Log.Note($"[{about}]");
    }

    static Task<HttpResponseMessage> Send(HttpRequestType type, string url, JsonObject body, HeaderDelegate headerDelegate) => type switch
    {
        HttpRequestType.get => Get(url, body, headerDelegate),
        HttpRequestType.post => Post(url, body, headerDelegate),
        HttpRequestType.put => Put(url, body, headerDelegate),
        _ => Delete(url, headerDelegate),
    };

    // ---- the four verbs: any answer but a success is a failure

    public static Task<HttpResponseMessage> Get(string url, JsonObject data, HeaderDelegate headerDelegate)
        => Send(HttpMethod.Get, data.Count == 0 ? url : url + "?"
            + string.Join('&', data.Select(entry => $"{entry.Key}={Escape(entry.Value)}")), null, headerDelegate);
    public static Task<HttpResponseMessage> Post(string url, JsonObject data, HeaderDelegate headerDelegate)
        => Send(HttpMethod.Post, url, AsJson(data), headerDelegate);
    public static Task<HttpResponseMessage> Put(string url, JsonObject data, HeaderDelegate headerDelegate)
        => Send(HttpMethod.Put, url, AsJson(data), headerDelegate);
    public static Task<HttpResponseMessage> Delete(string url, HeaderDelegate headerDelegate)
        => Send(HttpMethod.Delete, url, null, headerDelegate);

    /// <summary>What a player has typed stays one value of an address.</summary>
    public static string Escape(object? value) => Uri.EscapeDataString(Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");

    static StringContent AsJson(JsonObject data) => new(Json.Write(data), Encoding.UTF8, "application/json");

    static int _open;
    /// <summary>Some request has no answer yet.</summary>
    public static bool isAsking => _open > 0;

    static async Task<HttpResponseMessage> Send(HttpMethod verb, string url, HttpContent? content, HeaderDelegate headerDelegate)
    {
        Interlocked.Increment(ref _open);                   // counted down on any thread: the frames that asked may have ended
        try { return await SendNow(verb, url, content, headerDelegate).ConfigureAwait(false); }
        finally { Interlocked.Decrement(ref _open); }
    }

    static async Task<HttpResponseMessage> SendNow(HttpMethod verb, string url, HttpContent? content, HeaderDelegate headerDelegate)
    {
        using var client = headerDelegate(new(network, disposeHandler: false) { Timeout = Timeout.InfiniteTimeSpan, BaseAddress = new(url) });
        using var request = new HttpRequestMessage(verb, url) { Content = content };
        if (_mark.Value is { } mark && verb != HttpMethod.Get) request.Headers.Add(MarkHeader, mark);
        var answer = await Downloads.Fetch(client, request, patience).ConfigureAwait(false);
        return new() { Content = new ByteArrayContent(answer) };        // UTF-8, or a hotel's page in letters that nobody here can read
    }

    // ---- game data

    static readonly TimeSpan RestAfterFailure = TimeSpan.FromMinutes(1);

    /// <summary>It goes on in the frames of its game, and never ends when that does.</summary>
    static (Host Game, Task Fetched) _updating;
    static (string Version, TimeSpan Until) _missed;

    /// <summary>
    /// Nobody works with a result before the data that belongs to it is there. The request has done its work, though: when
    /// the data cannot be had now, that is no failure of the request, and the replies of the next minute don't wait for it
    /// again. Only who has no data at all cannot go on without it.
    /// </summary>
    static async Task UpdateGameData(string version)
    {
        var known = StorageService.GetString(StorageService.gameDataVersionKey, null);
        if (!ViewModel.HasInstance || version == known) return;
        if (known.NotEmpty() && version == _missed.Version && TimeService.clock() < _missed.Until) return;
        if (_updating.Game != Host.Current || _updating.Fetched.IsCompleted) _updating = (Host.Current, Fetch());
        try { await _updating.Fetched; }
        catch (Exception e) when (known.NotEmpty()) { Log.Warn($"The game data {version} could not be taken over: {e.Message}"); }

        async Task Fetch()
        {
            try { await ViewModel.Instance.HandleGameData(await ApiService.GetGameData(version), store: true); }
            catch
            {
                _missed = (version, TimeService.clock() + RestAfterFailure);
                throw;
            }
        }
    }

    // ---- pictures

    /// <summary>Steps for a routine: they send a picture and hand over the address that it got.</summary>
    /// <param name="path">What the picture is for; the server sorts by it.</param>
    public static IEnumerator UploadImage(string apiUrl, string endpoint, string? userToken, Picture texture, string? path,
        Action<string> onSuccess)
    {
        var upload = UploadImage(apiUrl, endpoint, userToken, texture, path);
        while (!upload.IsCompleted) yield return null;
        onSuccess(upload.GetAwaiter().GetResult());
    }

    /// <exception cref="HttpRequestException">It did not arrive, or the server gave it no address.</exception>
    /// <exception cref="ApiException">The server refused.</exception>
    public static async Task<string> UploadImage(string apiUrl, string endpoint, string? userToken, Picture texture, string? path)
    {
        using var form = new MultipartFormDataContent();
        form.Add(new ByteArrayContent(texture.ToPng()) { Headers = { ContentType = new("image/png") } }, "files",
            path.IsEmpty() ? "picture" : path);
        if (path.NotEmpty()) form.Add(new StringContent(path), "path");
        try
        {
            using var response = await Send(HttpMethod.Post, apiUrl + endpoint, form, client =>
            {
                client.DefaultRequestHeaders.TryAddWithoutValidation("Authorization", "Bearer " + userToken);
                return client;
            });
            var reply = Json.Read(await response.Content.ReadAsStringAsync());
            if (reply is JsonObject refusal && refusal.ContainsKey("message_name")) throw new ApiException(mApiResponse.Parse(refusal));
            if (reply is JsonList { Count: > 0 } stored && stored[0].AsDictionary().Get<string?>("url") is { Length: > 0 } url) return url;
        }
        catch (HttpRequestException e) { throw new HttpRequestException("upload_failed".Tr(), e, e.StatusCode); }
        catch (JsonException e) { throw new HttpRequestException("upload_failed".Tr(), e); }
        throw new HttpRequestException("upload_failed".Tr());
    }
}
