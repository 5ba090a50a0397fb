using System.Collections;

namespace Streetlore;

/// <summary>Opens the fan club: with the stars whom the player follows, or with the choice of the first ones.</summary>
public sealed class SuperFansSceneController : SceneController<SuperFansSceneController>
{
    /// <summary>The link that the game was opened with is looked at once in a run.</summary>
    public static bool handledDynamicLinkCode;
    /// <summary>Whose page opens on arrival.</summary>
    public static string toFansDetailName = "";

    protected override void FirstFrame()
    {
        if (GoToLoginWithoutToken()) return;
        if (ViewModel.Instance.superFans is not null) Open();
        else Cover.Over(this, next => ViewModel.Instance.GetSuperFans(next, onError: next), Open);
    }

    void Open()
    {
        if (ViewModel.Instance.SuperFansBookmarkCount() > 0) ShowHomePage();
        else ShowBanner("qim_intro", () => ShowBanner("qim_intro2", ChooseFans));
    }

    /// <summary>A banner that is not there is passed over.</summary>
    static void ShowBanner(string name, Action next)
    {
        if (ViewModel.Instance.GetBannerData(name) is not { } banner)
        {
            next();
            return;
        }
        BannerUI.Forget();
        BannerUI.Instance.Show(banner, null, next);
    }

    static void ChooseFans()
    {
        BannerUI.Here?.Hide(0.3f);
        NewSuperFansBrowseUI.Instance.Show(true);
    }

    public void ShowHomePage()
    {
        SuperFansDragAvatarUI.Instance.Show(0.3f);
        Common.Delay(1, () => NewSuperFansHomeUI.Instance.Show(0.3f));
        Common.CheckShowNewsUI();
        PurchasesListener.HandOverLatePacks();
        if (!handledDynamicLinkCode) StartRoutine(FollowLink());
        if (toFansDetailName == "") Common.Delay(100, LocalNotificationService.CheckLocalNotification);
        else
        {
            HandleToDetailDeepLink(toFansDetailName);
            toFansDetailName = "";
        }
    }

    /// <summary>Whoever comes by an invitation is new and has a lesson first, in which no link is followed.</summary>
    static IEnumerator FollowLink()
    {
        do yield return Wait.Seconds(0.1f);
        while (TutorialUI.HasInstance);
        handledDynamicLinkCode = true;
        DeepLinkService.CheckAndHandleAbsoluteURL();
    }

    public void HandleToDetailDeepLink(string fansName)
    {
        if (DataCollection.GetSuperFansByName(fansName) is not { } fans) return;
        Cover.Over(next => Common.Delay(200, next), () => NewSuperFansDetailUI.Instance.Show(fans));
    }
}
