/*
 * Holds notices that stand in a scene, switched off, until something activates them.
 * PopUpController.Assign writes the words, hooks up the button and switches the owner off; a later
 * activation runs Enabled, which fades it in. MissionCompleteController assigns itself on
 * creation, while DeadUIController has its own button and appears without a fade. Both leave
 * through WayOut.Take, which ends the game a moment later.
 */
namespace Streetlore;

// Notices that stand in a scene itself, and wait there until something switches them on.

/// <summary>Fades in whenever it is switched on.</summary>
public class PopUpController : Behaviour
{
    public CanvasGroup? panelGroup;
    public float _fadeTime = 0.4f;
    bool assigned;

    public void Assign(string title, string message, string okayButtonText, Action onOkayButtonClicked)
    {
        // Until this is set, Enabled starts no fade, so a notice that wakes up without its words
        // stays still.
        assigned = true;
        panelGroup = owner.GetOrAdd<CanvasGroup>();
        panelGroup.alpha = 0;
        // The three texts have to exist below Background, or this throws; the button component is
        // added if it is lacking.
        void Write(string place, string words) => owner.At("Background/" + place).Get<Text>()!.text = words;
        Write("Title", title);
        Write("Message", message);
        Write("Okay/Text", okayButtonText);
        owner.At("Background/Okay").GetOrAdd<Button>().onClick.Add(onOkayButtonClicked);
        owner.SetActive(false);
    }

    protected override void Enabled() { if (assigned) TurnOnPopUp(); }

    public void TurnOnPopUp() => Fade(0, 1, null);
    /// <summary>
    /// The owner goes off only once the fade has ended, and is then ready to be switched on and
    /// faded in again.
    /// </summary>
    public void TurnOffPopUp() => Fade(1, 0, () => owner.SetActive(false));

    Tween? _fade;

    void Fade(float from, float to, Action? done)
    {
        // Stops a fade still under way, so that two don't write the alpha at once.
        _fade?.Kill();
        _fade = Tween.Run(owner, from, to, _fadeTime, alpha => panelGroup?.alpha = alpha, Ease.Linear, done);
    }
}

/// <summary>The goal is reached: one may go.</summary>
public sealed class MissionCompleteController : PopUpController
{
    protected override void Created() => Assign("mission_complete".Tr(), "mission_complete_text".Tr(), "okay".Tr(), LeaveAdventureScene);
    public void LeaveAdventureScene() => WayOut.Take();
}

/// <summary>The adventure has ended badly.</summary>
public sealed class DeadUIController : Behaviour
{
    public Button ConfirmButton = null!;

    protected override void Created()
    {
        ConfirmButton.onClick.Add(LeaveAdventureScene);
        owner.SetActive(false);
    }

    public void LeaveAdventureScene() => WayOut.Take();
}

/// <summary>
/// The shared exit of both notices: waits a second, then ends the game if the scene it was called
/// in is still there.
/// </summary>
static class WayOut
{
    const float Seconds = 1;

    public static void Take()
    {
        Log.Note("Goback to map scene");
        var scene = VogECS_Core.Here;                       // never the one that comes after it
        // The wait runs on the host and not on the notice, so the scene may be gone when it ends;
        // the check inside then does nothing.
        Host.Current.Delay(Seconds, () =>
        {
            // A failure while ending the game is logged here and goes no further into the host.
            try { if (scene.IsAlive()) VogECS_Core.CallToEndGame(); }
            catch (Exception e) { Log.Error("End Game Report Failed: " + e.Message); }
        });
    }
}
