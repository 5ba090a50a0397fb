using System.Globalization;
using System.Net.Http.Headers;
using System.Text;
using System.Text.RegularExpressions;

namespace Streetlore;

public enum HttpRequestType { get, post, put, delete }

/// <summary>The server has understood, and says no.</summary>
public sealed class ApiException(mApiResponse res) : Exception
{
    public readonly mApiResponse apiResponse = res;

    /// <summary>What the player is told.</summary>
    public string GetMessage()
        => apiResponse.message?.GetValue() is { Length: > 0 } text ? text : apiResponse.message_name is { Length: > 0 } name ? name : "unknown_error".Tr();

    public override string Message => apiResponse.message_name is { Length: > 0 } name ? name : GetMessage();
}

/// <summary>What travels with a request, in its order. A key that ends in "?" goes along only when it has a value.</summary>
public sealed class Body : System.Collections.IEnumerable
{
    public readonly JsonObject values = [];

    public void Add(string key, object? value)
    {
        if (key[^1] != '?') values[key] = value;
        else if (value is not null) values[key[..^1]] = value;
    }

    public System.Collections.IEnumerator GetEnumerator() => values.GetEnumerator();
}

/// <summary>Sends requests, and checks the envelope that every reply of the server comes in.</summary>
public class WebService
{
    /// <summary>Fills the headers of a request.</summary>
    public delegate void HeaderDelegate(HttpRequestHeaders headers);

    static readonly HttpClient Client = new(new SocketsHttpHandler { UseProxy = false, ConnectTimeout = TimeSpan.FromSeconds(15) }) { Timeout = TimeSpan.FromSeconds(9999) };

    /// <summary>Takes the place of the network in tests.</summary>
    public static Func<HttpRequestMessage, Task<HttpResponseMessage>>? Answers;

    public static bool showLog;

    /// <summary>The result of a reply.</summary>
    /// <exception cref="HttpRequestException">Nobody answered, or not as a server of ours does.</exception>
    /// <exception cref="ApiException">The server refused.</exception>
    public static async Task<object?> StartRequest(HttpRequestType type, string apiUrl, string endpoint, JsonObject body, HeaderDelegate headers, bool ignoreUpdateGameData = false)
    {
        if (showLog) Log.Note($"[{type} {endpoint}] {Mask(Json.Write(body))}");
        var text = await Send(type, apiUrl + endpoint, body, headers);
        if (showLog) Log.Note($"[{type} {endpoint} OK] {Mask(text)}");
        var reply = mApiResponse.Parse(Json.ReadObject(text));
        if (!reply.success || reply.maint is { maintCheck: true } || reply.version is { } needed && !Common.CheckVersion(needed.GetVersion())) throw new ApiException(reply);
        if (!ignoreUpdateGameData && reply.version?.gameDataVersion is { } version && version != StorageService.GetString(StorageService.gameDataVersionKey, null)) await UpdateGameData(version);
        return reply.result;
    }

    static Task? _updating;

    /// <summary>What the server has done is done: when the new data cannot be had now, the next reply asks again.</summary>
    static async Task UpdateGameData(string version)
    {
        if (_updating is { IsCompleted: false } running)
        {
            await running;
            return;
        }
        await (_updating = Update());

        async Task Update()
        {
            try { ViewModel.Instance.HandleGameData(await ApiService.GetGameData(version), store: true); }
            catch (Exception e) { Log.Warn($"The game data {version} could not be taken over: {e.Message}"); }
        }
    }

    static async Task<string> Send(HttpRequestType type, string address, JsonObject body, HeaderDelegate headers)
    {
        if (type == HttpRequestType.get && body.Count > 0) address += "?" + string.Join("&", body.Select(pair => $"{pair.Key}={Escape(pair.Value)}"));
        using var request = new HttpRequestMessage(new HttpMethod(type.ToString().ToUpperInvariant()), address);
        if (type is HttpRequestType.post or HttpRequestType.put) request.Content = new StringContent(Json.Write(body), Encoding.UTF8, "application/json");
        headers(request.Headers);
        using var answer = await (Answers?.Invoke(request) ?? Client.SendAsync(request));
        answer.EnsureSuccessStatusCode();
        return await answer.Content.ReadAsStringAsync();
    }

    public static string Escape(object? value) => Uri.EscapeDataString(Convert.ToString(value, CultureInfo.InvariantCulture) ?? "");

    static readonly Regex Secrets = new("""("(?:password|token|userToken|useCode|code)"\s*:\s*)"(?:[^"\\]|\\.)*"|("configName"\s*:\s*"(?:DEV_PASSWORD|DATA_ENCRYPTION_KEY)"\s*,\s*"config"\s*:\s*)"(?:[^"\\]|\\.)*" """.TrimEnd(), RegexOptions.Compiled);

    internal static string Mask(string text) => Secrets.Replace(text, "$1$2\"***\"");

    /// <summary>Sends a picture and gives its address.</summary>
    public static async Task<string> UploadImage(string apiUrl, string endpoint, string? userToken, byte[] png, string? path)
    {
        using var form = new MultipartFormDataContent();
        var file = new ByteArrayContent(png);
        file.Headers.ContentType = new("image/png");
        form.Add(file, "files", string.IsNullOrEmpty(path) ? "picture" : path);
        if (!string.IsNullOrEmpty(path)) form.Add(new StringContent(path), "path");
        using var request = new HttpRequestMessage(HttpMethod.Post, apiUrl + endpoint) { Content = form };
        request.Headers.TryAddWithoutValidation("Authorization", "Bearer " + userToken);
        using var answer = await (Answers?.Invoke(request) ?? Client.SendAsync(request));
        answer.EnsureSuccessStatusCode();
        return Json.Read(await answer.Content.ReadAsStringAsync()) is JsonList { Count: > 0 } list && list[0].AsDictionary().Get<string?>("url") is { Length: > 0 } url
            ? url : throw new HttpRequestException("upload_failed".Tr());
    }
}
