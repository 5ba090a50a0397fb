/*
 * Runs the lessons of a tutorial stage: pages that open and close by messages, and tasks that wait
 * until the player has looked around. Tutor_UIController loads the pages, hands each one to the
 * reactors with the same key, sets it up and then announces that all are ready. A page sends its
 * own word when it is closed. A TurningLesson starts at a message, adds up the turning of the
 * camera frame by frame and answers with a message when its target is reached.
 */
namespace Streetlore;

/// <summary>Brings the pages of a lesson onto the screen, and ties them to the words that show and hide them.</summary>
public sealed class Tutor_UIController : Behaviour
{
    [Record]
    public struct PropMessageWithKey
    {
        public string keyForObject;
        public PropMessageOnOffObject propMessageReactor;
    }

    [Record]
    public struct BroadcastMessageWithKey
    {
        public string keyForObject;
        public BroadCastMessageReaction_OnOffObject broadcastMessageReactor;
    }

    public string uiAddress = "TutorStage_UI", uiReadyBroadcastMsg = "ui_ready";
    public List<PropMessageWithKey> propMessageWithKeys = [];
    public List<BroadcastMessageWithKey> broadcastMessageWithKey = [];

    protected override void FirstFrame() => Scenes.Instantiate(uiAddress).Completed += load =>
    {
        if (load.made is not { } pages) return;
        // The controller may be destroyed while the pages load. Nobody would then own or close
        // them, so they go too.
        if (!this.IsAlive())
        {
            pages.Destroy();
            return;
        }
        VogOverlayUI.Instance.AssignOverlay(pages, null);
        foreach (var page in pages.GetComponentsInChildrenRecursively<TutorStagePageUI>([]))
        {
            // The entries are structs, but the reactor inside is shared, so setting its target
            // lasts. Several entries may name the same page.
            foreach (var entry in propMessageWithKeys)
                if (entry.keyForObject == page.key) entry.propMessageReactor.target = page.owner;
            foreach (var entry in broadcastMessageWithKey)
                if (entry.keyForObject == page.key) entry.broadcastMessageReactor.Target = page.owner;
            page.Setup();
        }
        // Sent last: whoever answers by showing a page needs reactors that already have their
        // targets.
        flagBroadCastMessage.Send("TutorStageUI_Ready", uiReadyBroadcastMsg);
    };
}

/// <summary>One page. Its button comes when there was time to read.</summary>
public sealed class TutorStagePageUI : Behaviour
{
    public string key = "", broadcastMsgWhenClose = "";
    public Button? closeButton;
    public CanvasGroup? buttonCanvas;
    public float showButtonTime;
    public List<OverlayTextPair> texts = [];
    float _timer;

    public void Setup()
    {
        closeButton?.onClick.Add(OnCloseButtonClick);
        foreach (var pair in texts) pair.Show();
        _timer = showButtonTime;
        // With a time of 0 the button is there at once, and Frame has nothing left to do.
        ShowButton(_timer <= 0);
    }

    void ShowButton(bool on)
    {
        if (buttonCanvas is not { } group) return;
        group.alpha = on ? 1 : 0;
        // Hiding takes away touch as well as sight, so an invisible button can't close the page
        // early.
        group.blocksTouches = group.interactable = on;
    }

    protected override void Frame()
    {
        // At zero or below the button has already been shown; the timer passes that mark once per
        // Setup.
        if (_timer <= 0) return;
        _timer -= Host.Current.delta;
        if (_timer <= 0) ShowButton(true);
    }

    public void OnCloseButtonClick()
    {
        // A page that is already closed ignores further taps, so its word isn't sent again.
        if (!owner.isActive) return;
        owner.SetActive(false);
        if (broadcastMsgWhenClose != "") flagBroadCastMessage.Send("BroadcastFromCloseButton", broadcastMsgWhenClose);
    }
}

/// <summary>Waits, once told, until the player has turned the eye far enough.</summary>
public abstract class TurningLesson : BroadCastMessageReactor
{
    System.Numerics.Vector3 _last;
    float _turned;
    bool _checking;

    protected abstract float Target { get; }
    protected abstract string Word { get; }
    /// <summary>What a turn since the last frame counts.</summary>
    protected abstract float Count(float sideways, float upwards);

    static System.Numerics.Vector3 Eye => AdventurePlayerCameraController.Instance.eye.angles;

    public override void Reaction() => StartChecking();

    /// <summary>
    /// Being told again in the middle of a lesson starts the count from zero, measured from where
    /// the eye looks now.
    /// </summary>
    public void StartChecking()
    {
        if (!AdventurePlayerCameraController.HasInstance) return;
        (_last, _turned, _checking) = (Eye, 0, true);
    }

    protected override void Frame()
    {
        if (!_checking || !AdventurePlayerCameraController.HasInstance) return;
        var now = Eye;
        // Steps have no sign, so turning 60 degrees right and 60 back counts 120. Going from 350
        // to 10 counts 20, not 340. Y is the sideways turn and X the upward one.
        _turned += Count(Step(now.Y, _last.Y), Step(now.X, _last.X));
        _last = now;
        if (_turned < Target) return;
        // Checking ends here, so the word goes out once for each start.
        _checking = false;
        flagBroadCastMessage.Send("LookAroundComplete", Word);
    }

    /// <summary>The short way round.</summary>
    static float Step(float now, float last) => MathF.Abs(MathF.IEEERemainder(now - last, 360));
}

public sealed class Tutor_CheckCameraLookAround : TurningLesson
{
    public float targetLookAroundAngle = 120;
    public string messageOnCompleteLookAround = "";
    protected override float Target => targetLookAroundAngle;
    protected override string Word => messageOnCompleteLookAround;
    protected override float Count(float sideways, float upwards) => sideways + upwards;
}

/// <summary>Only what a finger turns counts.</summary>
public sealed class Tutor_CheckCameraDragRotate : TurningLesson
{
    public float targetDragAngle = 120;
    public string messageOnCompleteDragRotate = "";
    protected override float Target => targetDragAngle;
    protected override string Word => messageOnCompleteDragRotate;
    /// <summary>
    /// Turning without a finger counts 0 and isn't made up for later, because the base class moves
    /// its last angle on in every frame.
    /// </summary>
    protected override float Count(float sideways, float upwards) => TouchManager.GetTouchCount() > 0 ? sideways : 0;
}
