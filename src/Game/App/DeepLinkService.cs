namespace Streetlore;

/// <summary>Links that open the game: the one it was started with, and those that reach it while it runs.</summary>
public static class DeepLinkService
{
    /// <summary>The link that started the game has been dealt with.</summary>
    public static bool handledDeeplink;

    public static void Init()
    {
        Device.Current.LinkOpened -= _OnDeepLinkActivated;
        Device.Current.LinkOpened += _OnDeepLinkActivated;
    }

    public static void _OnDeepLinkActivated(string url) => Common.Delay(100, () => SceneController.HandleDeepLink(url));

    public static string GetAbsoluteURL() => Device.Current.launchLink;

    /// <param name="targetRedirectType">Only a link of this kind is taken; any other waits for someone who wants it.</param>
    public static void CheckAndHandleAbsoluteURL(string? targetRedirectType = null, Action? callback = null)
    {
        var link = GetAbsoluteURL();
        if (handledDeeplink || link == "") callback?.Invoke();
        else if (targetRedirectType.NotEmpty()) SceneController.HandleDeepLink(link, targetRedirectType, Handled, callback);
        else
        {
            SceneController.HandleDeepLink(link, null, callback, callback);
            handledDeeplink = true;
        }

        void Handled()
        {
            handledDeeplink = true;
            callback?.Invoke();
        }
    }
}
