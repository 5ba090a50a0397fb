/*
 * Slides the detail panel between two tops, up over the page or down to its head above the game's
 * tabs. A drag or a press asks for the other state through UpdateBottomPanel, which sets the flag,
 * swaps the panel's tabs against the navigation and side groups, and then moves the panel. Frame
 * keeps the lower top fitting when the screen size changes.
 */
namespace Streetlore;

// The panel at the bottom, which is drawn up over the page.
partial class NewSuperFansHomeUI
{
    const float LeastDrag = 30, PanelSeconds = 0.3f;
    /// <summary>What one sees of it while it is down: its head, above the tabs of the game.</summary>
    const float HeadHeight = 70, TabsHeight = 52;
    /// <summary>
    /// One millisecond more than PanelSeconds, so that the end of the move is handled after the
    /// tween's time is up; change the two together.
    /// </summary>
    const int PanelMilliseconds = 301;

    public CanvasRect bottomPanel = null!;
    public SuperFansDetailPanel iconDetailPanel = null!;
    public UiObject navigation = null!;

    float bottomPanelOpeningTop, bottomPanelClosingTop;
    bool isBottomPanelAnimating;

    public bool isBottomPanelOpening { get; private set; }

    /// <summary>
    /// On a screen 800 high without safe areas this gives 800 - 13 - 8 - 70 - 52 = 657.
    /// </summary>
    static float LowestTop
        => Common.GetScreenSize().Y - MathF.Max(Common.GetSafeAreaBottomHeight(), 13) - MathF.Max(Common.GetSafeAreaTopHeight(), 8)
            - HeadHeight - TabsHeight;

    void SetUpBottomPanel()
    {
        bottomPanelOpeningTop = 0;
        bottomPanelClosingTop = LowestTop;
        Common.Delay(0, () => { if (this.IsAlive()) UpdateBottomPanel(false, false); });
    }

    /// <summary>The window may be made higher or lower meanwhile.</summary>
    protected override void Frame()
    {
        // A move under way is left alone; a new size is picked up in the first frame after it.
        if (isBottomPanelAnimating || bottomPanelClosingTop == LowestTop) return;
        bottomPanelClosingTop = LowestTop;
        if (!isBottomPanelOpening) PlacePanel(bottomPanelClosingTop);
    }

    void OnDragMenu(GenericTouch touch)
    {
        // Positive when the finger has gone down. From 500 to 420 at 2 pixels per unit is 40, more
        // than 30, so an open panel closes.
        var down = (touch.startPosition.Y - touch.position.Y) / Canvas.Main!.pixelsPerUnit;
        if (touch.cancelled || !(isBottomPanelOpening ? down > LeastDrag : down < -LeastDrag)) return;
        touch.Cancel();
        UpdateBottomPanel(!isBottomPanelOpening, true);
    }

    public void OnPressDetail() => UpdateBottomPanel(!isBottomPanelOpening, true);

    void UpdateBottomPanel(bool isBottomPanelOpening, bool withTransition)
    {
        // Calls during a move are dropped, not queued, so the flag keeps matching the end the
        // panel is heading for.
        if (isBottomPanelAnimating) return;
        this.isBottomPanelOpening = isBottomPanelOpening;
        var (from, to) = isBottomPanelOpening
            ? (bottomPanelClosingTop, bottomPanelOpeningTop)
            : (bottomPanelOpeningTop, bottomPanelClosingTop);
        iconDetailPanel.closeBottomPanelButton?.SetActive(isBottomPanelOpening);
        if (isBottomPanelOpening)
        {
            iconDetailPanel.tabBarGroup.Show(PanelSeconds);
            // At -1 no tab has been chosen yet, so the first one is. Otherwise the content is
            // filled again, as it may have been hidden after the last closing.
            if (iconDetailPanel.currentTabIndex == -1) iconDetailPanel.OnPressTabBar(0);
            else iconDetailPanel.UpdatePanelContent();
            navigation.Hide(PanelSeconds);
            leftGroup.Hide(PanelSeconds);
            rightGroup.Hide(PanelSeconds);
            iconDetailPanel.tabBar.UpdateLine(false);
        }
        else
        {
            iconDetailPanel.tabBarGroup.Hide(PanelSeconds);
            navigation.Show(PanelSeconds);
            leftGroup.Show(PanelSeconds);
            rightGroup.Show(PanelSeconds);
        }
        if (!withTransition)
        {
            PlacePanel(to);
            return;
        }
        isBottomPanelAnimating = true;
        Tween.Run(owner, from, to, PanelSeconds, PlacePanel, Ease.OutCubic);
        Common.Delay(PanelMilliseconds, () =>
        {
            isBottomPanelAnimating = false;
            // it would look out below the game's own tabs
            if (this.IsAlive() && !this.isBottomPanelOpening) iconDetailPanel.HideContent();
        });
    }

    /// <summary>It keeps its height and goes down.</summary>
    void PlacePanel(float top)
    {
        bottomPanel.SetTop(top);
        bottomPanel.SetBottom(-top);
    }

    void UpdatePanelContent() { if (isBottomPanelOpening) iconDetailPanel.UpdatePanelContent(); }
}
