using System.Collections;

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

    /// <summary>Before anybody has signed in, the game counts as started with it.</summary>
    public static void _OnDeepLinkActivated(string url)
    {
        if (ViewModel.HasInstance && ViewModel.Instance.player is not null) ViewModel.Instance.StartRoutine(Open(url));
        else (Device.Current.launchLink, handledDeeplink, SuperFansSceneController.handledDynamicLinkCode) = (url, false, false);
    }

    /// <summary>Between two places nothing can open, and a lesson is heard to its end.</summary>
    static IEnumerator Open(string url)
    {
        do yield return Wait.Seconds(0.1f);
        while (ViewModel.isOnTheWay() || TutorialUI.HasInstance);
        SceneController.HandleDeepLink(url);
    }

    public static string GetAbsoluteURL() => Device.Current.launchLink;

    /// <param name="targetRedirectType">Only a link of this kind is taken; any other waits for someone who wants it.</param>
    public static void CheckAndHandleAbsoluteURL(string? targetRedirectType = null, Action? callback = null)
    {
        var link = GetAbsoluteURL();
        if (handledDeeplink || link == "") callback?.Invoke();
        else if (targetRedirectType.NotEmpty()) SceneController.HandleDeepLink(link, targetRedirectType, Handled, callback);
        else
        {
            if (TutorialUI.HasInstance)
            {
                _OnDeepLinkActivated(link);
                callback?.Invoke();
            }
            else SceneController.HandleDeepLink(link, null, callback, callback);
            handledDeeplink = true;
        }

        void Handled()
        {
            handledDeeplink = true;
            callback?.Invoke();
        }
    }
}
