using System.Net;

namespace Streetlore;

public static class GoogleService
{
    /// <summary>Hands over a token that proves who the player is. When there is none, only the cover goes away.</summary>
    public static async void Login(Action<string> loginCallback)
    {
        if (await Provider.Ask("google") is { token: { } token }) loginCallback(token);
        else LoadingUI.Here?.Hide(0.3f);
    }
}

public static class AppleService
{
    static Action<AppleUser?>? loginCallback;

    public static bool IsOffered => Platform.isApple;

    public static async void Login(Action<AppleUser?> callback)
    {
        loginCallback = callback;
        var answer = await Provider.Ask("apple");
        OnLogin(new(answer.token is { } token ? new(token) : null, answer.error));
    }

    /// <summary>Whoever asked last gets the answer; an error brings nobody.</summary>
    public static void OnLogin(AppleLogin args) => loginCallback?.Invoke(args.error.NotEmpty() ? null : args.user);
}

/// <summary>Whether the maker takes the player for a person.</summary>
public enum UserDetectionStatus { LikelyReal, Unknown, Unsupported }

public sealed record AppleUser(string idToken, string? userId = null, string? email = null, string? displayName = null,
    string? error = null, UserDetectionStatus userDetectionStatus = UserDetectionStatus.Unsupported);
public sealed record AppleLogin(AppleUser? user, string? error);

static class Provider
{
    public static async Task<PageAnswer> Ask(string name)
    {
        var wasSignedIn = ApiService.IsLoggedIn;
        try
        {
            var answer = await ServerPage.Ask("/signin/" + name);
            return ApiService.IsLoggedIn == wasSignedIn ? answer : new(null, "too late");       // they have found another way meanwhile
        }
        catch (Exception e) when (e is HttpListenerException or IOException)
        {
            Log.Warn($"The sign-in page did not answer: {e.Message}");
            return new(null, e.Message);
        }
    }
}
