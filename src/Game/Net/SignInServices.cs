using System.Net;
using System.Security.Cryptography;

namespace Streetlore;

/// <summary>
/// Signing in with another account: a page opens in the player's browser, and its answer comes back to a door that
/// only this machine can reach, with the mark that we gave along.
/// </summary>
static class BrowserPage
{
    const int Patience = 180;

    /// <summary>The token, or none when the player said no, closed the page or took too long.</summary>
    public static async Task<(string? Token, string? Who)> Ask(string page)
    {
        var mark = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(12));
        using var door = new HttpListener();
        var port = FreePort();
        door.Prefixes.Add($"http://127.0.0.1:{port}/{mark}/");
        door.Start();
        Common.OpenUrl($"{ApiService.apiUrl}{page}?back={Uri.EscapeDataString($"http://127.0.0.1:{port}/{mark}/")}");
        var arrived = door.GetContextAsync();
        if (await Task.WhenAny(arrived, Task.Delay(TimeSpan.FromSeconds(Patience))) != arrived) return default;
        var context = await arrived;
        await using (var answer = new StreamWriter(context.Response.OutputStream)) await answer.WriteAsync("Streetlore: OK!");
        var query = context.Request.QueryString;
        return (query["token"], query["who"]);
    }

    static int FreePort()
    {
        using var socket = new System.Net.Sockets.TcpListener(IPAddress.Loopback, 0);
        socket.Start();
        return ((IPEndPoint)socket.LocalEndpoint).Port;
    }

    public static async void AskForToken(string page, Action<string?> callback)
    {
        try { callback((await Ask(page)).Token); }
        catch (Exception e) when (e is HttpListenerException or IOException)
        {
            Log.Warn($"The sign-in page did not answer: {e.Message}");
            callback(null);
        }
    }
}

public static class GoogleService
{
    public static void Login(Action<string?> loginCallback) => BrowserPage.AskForToken("/signin/google", loginCallback);
}

public static class AppleService
{
    /// <summary>Only on that maker's own machines.</summary>
    public static bool IsOffered => OperatingSystem.IsMacOS();
    public static void Login(Action<string?> loginCallback) => BrowserPage.AskForToken("/signin/apple", loginCallback);
}
