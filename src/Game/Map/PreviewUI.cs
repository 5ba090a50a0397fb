/*
 * Lays the controls over a previewed map: back, live label, dragging, and a button leading on from
 * the place in focus. Both classes read Focused afresh at each use instead of keeping the place.
 * Going back ends a focus first, and leaves the preview only when there is none.
 */
namespace Streetlore;

/// <summary>Over the map of another place: turn it, look closer, and go back.</summary>
public sealed class PreviewUI : BaseUI<PreviewUI>, IDraggable
{
    public SceneObject liveLabel = null!, backButton = null!;
    public PreviewUIActionButton actionButton = null!;
    bool canRotate;
    Action? onPressBack;

    public bool isLive => liveLabel.active;
    /// <summary>The place that the player looks at from close by.</summary>
    public static FocusLookAtPointOnMap? Focused
        => PreviewModeSceneController.HasInstance
            ? PreviewModeSceneController.Instance.focusingBuilding
            : FocusLookAtPointOnMap.onPlayersMap;

    public void Show(bool withLiveLabel, bool canRotate, Action? onPressBack)
    {
        (this.canRotate, this.onPressBack) = (canRotate, onPressBack);
        Show(0);
        liveLabel.SetActive(withLiveLabel);
        // Without a handler there is no button to press.
        backButton.SetActive(onPressBack is not null);
        actionButton.Hide();
    }

    /// <summary>
    /// Closes at once, whatever time is asked for.
    /// </summary>
    public override void Hide(float sec) => base.Hide(0);

    public override void OnPressBack()
    {
        if (Focused is { } place)
        {
            place.End();
            return;
        }
        // Under a MapPreviewController only the handler acts; otherwise it runs last.
        if (!MapPreviewController.HasInstance)
        {
            base.OnPressBack();
            PreviewModeSceneController.Here?.StopPreviewMode();
        }
        onPressBack?.Invoke();
    }

    public void OnPressBanner() => Focused?.End();
    public void OnDrag(Pointer pointer)
    {
        if (canRotate && GoogleMapEye.HasInstance)
            GoogleMapEye.Instance.OnTouchMovedFromPreview(new(pointer.position, pointer.delta, pointer.id));
    }
}

/// <summary>The button that leads on from the place one looks at.</summary>
public sealed class PreviewUIActionButton : Behaviour
{
    const float Every = 0.3f;

    public SceneObject button = null!;
    public Text text = null!;
    float period;

    /// <summary>
    /// Null also when the place has no redirect, which hides the button and makes a press do
    /// nothing.
    /// </summary>
    static FocusLookAtPointOnMap? Place => PreviewUI.Focused is { buttonRedirect.Length: > 0 } place ? place : null;

    protected override void Frame()
    {
        // With frames of 0.125 s the sum is 0.375 after three, so the fourth one looks.
        if (period > Every)
        {
            period = 0;
            button.SetActive(Place is not null);
            if (Place is { } place) text.text = place.buttonText.Tr();
        }
        period += Host.Current.delta;
    }

    /// <summary>
    /// Asks again, as the focus may have changed since the last look.
    /// </summary>
    public void OnPress() { if (Place is { } place) Common.HandleRedirect(place.buttonRedirect, place.buttonRedirectData); }
    public void Hide() => button.SetActive(false);
}
