using System.Net;
using System.Net.Sockets;
using System.Security.Cryptography;

namespace Streetlore;

/// <summary>What a page has come to. Without a yes there is no token.</summary>
sealed record PageAnswer(string? token, string? error);

/// <summary>
/// Asks the player something outside the game: a page of the server opens in their browser, and its answer comes back to
/// a door that only this machine can reach, with the mark that went along.
/// </summary>
static class ServerPage
{
    /// <summary>Whoever is not in their browser by then may do something else in the game; the page stays good for longer.</summary>
    static readonly TimeSpan Covered = TimeSpan.FromSeconds(10), Patience = TimeSpan.FromMinutes(15);

    public static async Task<PageAnswer> Ask(string path, params (string Key, string? Value)[] about)
    {
        var mark = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16));
        var door = $"http://127.0.0.1:{FreePort()}/{mark}/";
        using var listener = new HttpListener { Prefixes = { door } };
        listener.Start();
        var query = string.Concat(about.Select(entry => $"{entry.Key}={WebService.Escape(entry.Value)}&"));
        if (!Device.Current.Open($"{ApiService.apiUrl}{path}?{query}lang={LocalizationService.lang}&back={WebService.Escape(door)}"))
            return new(null, "no browser");
        var arrived = listener.GetContextAsync();
        if (await Task.WhenAny(arrived, Task.Delay(Covered)) != arrived) LoadingUI.Here?.Hide(0.3f);
        return await Task.WhenAny(arrived, Task.Delay(Patience)) == arrived ? Read(await arrived) : new(null, "no answer");
    }

    static PageAnswer Read(HttpListenerContext visit)
    {
        var answer = visit.Request.QueryString;             // Windows forgets it with the response
        visit.Response.Redirect($"{ApiService.apiUrl}/done?lang={LocalizationService.lang}");
        visit.Response.Close();
        return answer["token"] is { Length: > 0 } token ? new(token, null) : new(null, answer["error"] ?? "cancelled");
    }

    static int FreePort()
    {
        using var socket = new TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        return ((IPEndPoint)socket.LocalEndpoint).Port;
    }
}
