namespace Streetlore;

/// <summary>What has opened over an adventure that is played: the bag, the menu, a film, a talk, a question.</summary>
public static class OverPlay
{
    const float Seconds = 0.3f;

    /// <summary>
    /// Winning, losing and leaving begin with this. Whatever stayed open would cover what comes now, and its buttons belong
    /// to something that is over. Whoever was not to touch anything may do so again.
    /// </summary>
    public static void Close()
    {
        AdventureSceneCore.EndDisableTouch();
        if (!UIController.HasInstance) return;
        BattleUI.Here?.ClosePopups();
        StoryLineUI.Here?.Hide(Seconds);
        OverlayPage.CloseAll();
        foreach (var screen in UIController.Instance.uiList.OfType<IScreen>().Where(IsLeftOver).ToList()) screen.Hide(Seconds);
    }

    static bool Covers(IScreen screen) => screen is { isOpen: true, layer: UILayer.content or UILayer.popup };

    /// <summary>Messages and tips stay: the one may have to be answered, the other wants to be read.</summary>
    static bool IsLeftOver(IScreen screen) => Covers(screen) && screen is not (PopupUI or TipsUI);

    /// <summary>Whether somebody reads or decides something. In a stage everything waits for them; the clock of a street game runs on.</summary>
    public static bool isRead
        => UIController.HasInstance && UIController.Instance.uiList.Exists(Asks) || BattleUI.Here is { objectivePopup.owner.isActive: true };

    /// <summary>What lies there without a button, or goes by itself, keeps nobody from playing.</summary>
    static bool Asks(Behaviour screen) => screen is IScreen one && Covers(one) && screen is not (MovieUI or VogOverlayUI or BattleRewardPopupUI);
}
