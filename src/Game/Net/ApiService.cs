using System.Globalization;

namespace Streetlore;

/// <summary>
/// Every call of the game server, a row each: verb and path, how to read what comes back, and what goes along.
/// A key that ends in "?" goes along only when it has a value.
/// </summary>
public sealed partial class ApiService : WebService
{
    // ---- where to, and as whom

    public static string? accessToken { get; set; }
    /// <summary>The token that goes along when a picture is uploaded.</summary>
    public static string? userToken { get; set; }
    /// <summary>A server that a tester has chosen.</summary>
    public static string overrideApuUrl = "";

    public static string apiUrl
    {
        get
        {
            if (overrideApuUrl.NotEmpty()) return overrideApuUrl;
            var versions = ViewModel.Here?.appVersionData;
            return versions?.globle.apiUrls?.GetApiUrl(versions.currentVersion?.GetVersionData()?.env) is { } url && Downloads.IsUrl(url)
                && Uri.IsWellFormedUriString(url, UriKind.Absolute) ? url : Config.defaultApiUrl;
        }
    }

    public static bool IsLoggedIn => accessToken.NotEmpty();
    public static void SetAccessToken(string? _accessToken, string? _userToken) => (accessToken, userToken) = (_accessToken, _userToken);

    public static HttpClient SetHeader(HttpClient httpClient) => SetHeader(httpClient, withToken: true);

    public static HttpClient SetHeader(HttpClient httpClient, bool withToken)
    {
        var headers = httpClient.DefaultRequestHeaders;
        void Add(string name, string value) => headers.TryAddWithoutValidation(name, value);
        headers.Clear();
        Add("Accept", "application/x-www-form-urlencoded");         // also for JSON: the server has always been asked so
        Add("Connection", "keep-alive");
        Add("Accept-Language", LocalizationService.lang.ToString());
        Add("app-version", Common.GetAppVersion());
        if (IsLoggedIn && withToken) Add("token", accessToken!);
        if (MyLocationService.GetCurrentLocation() is { } here)
        {
            Add("lat", here.lat.ToString(CultureInfo.InvariantCulture));
            Add("lng", here.lng.ToString(CultureInfo.InvariantCulture));
        }
        Add("platform", Common.IsAndroid ? "android" : "ios");
        Add("device-id", Phone.Current.deviceId);
        return httpClient;
    }

    // ---- the one way to ask

    static Task<object?> Ask(string route, (string Key, object? Value)[] keys, bool refresh = true, string? url = null,
        HeaderDelegate? headers = null)
    {
        var body = new JsonObject();
        foreach (var (key, value) in keys)
            if (key[^1] != '?') body[key] = value;
            else if (value is not null) body[key[..^1]] = value;
        return AskWith(route, body, refresh, url, headers);
    }

    /// <summary>With a body whose keys are somebody else's, and go along as they are.</summary>
    static Task<object?> AskWith(string route, JsonObject body, bool refresh = true, string? url = null, HeaderDelegate? headers = null)
    {
        var (verb, path) = route.Split(' ', 2) is [var first, var rest] ? (first, rest) : throw new ArgumentException(route);
        return StartRequest(Enum.Parse<HttpRequestType>(verb), url ?? apiUrl, path, body, headers ?? SetHeader,
            ignoreUpdateGameData: !refresh);
    }

    static Task Ask(string route, params (string, object?)[] keys) => Ask(route, keys, true);
    static async Task<T> Ask<T>(string route, Func<JsonObject, T> read, params (string, object?)[] keys)
        => read(AsObject(await Ask(route, keys, true)));
    /// <summary>For the calls of the start and of signing in, which no new game data may hold up.</summary>
    static async Task<T> AskWithoutRefresh<T>(string route, Func<JsonObject, T> read, (string, object?)[] keys, string? url = null)
        => read(AsObject(await Ask(route, keys, false, url)));

    static JsonObject AsObject(object? result) => result as JsonObject ?? [];

    // ---- reading what comes back

    /// <summary>What lies under one key, which must be there.</summary>
    static Func<JsonObject, T> Of<T>(string key, Func<JsonObject, T> read) => result => read(Need(result, key) as JsonObject ?? []);
    /// <summary>The same for a list, of which a null is an empty one.</summary>
    static Func<JsonObject, List<T>> List<T>(string key, Func<JsonList?, List<T>> read)
        => result => Need(result, key) is var list and (null or JsonList) ? read((JsonList?)list)
            : throw new ParseException($"\"{key}\" should be a list.");

    static object? Need(JsonObject result, string key)
        => result.TryGetValue(key, out var value) ? value : throw new ParseException($"The reply has no \"{key}\".");

    static readonly Func<JsonObject, List<mReward>> Rewards = List("rewards", AllRewards);
    static List<mReward> AllRewards(JsonList? list) => new mReward().ManyParse(list);

    static string? Some(string? text) => text.IsEmpty() ? null : text;
}
