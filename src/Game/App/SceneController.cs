namespace Streetlore;

/// <summary>What a scene does with codes and links that reach it.</summary>
public abstract partial class SceneController : SingletonBehaviour<SceneController>
{
    /// <summary>Who has no session belongs in front of the sign-in.</summary>
    protected bool GoToLoginWithoutToken()
    {
        if (ApiService.IsLoggedIn) return false;
        Scenes.Load("LoginScene");
        return true;
    }

    public static void HandleDeepLink(string url, string? targetRedirectType = null, Action? handled = null, Action? notHandled = null) => notHandled?.Invoke();
}
