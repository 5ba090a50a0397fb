/*
 * Verifies a player's telephone number in three screens. VerifyAccountUI takes number and identity
 * characters and requests a code, VerifyPhoneUI sends the typed code together with the same
 * identity characters, and VerifySuccessfulUI ends the way. Each hands fromRegister to the next,
 * and it decides whether the end leads home or back to the profile. Moving on does not hide the
 * earlier screens; the last one closes them.
 */
using System.Collections;
using SkiaSharp;

namespace Streetlore;

/// <summary>A telephone number and four characters of an identity card, for what needs to know that somebody is somebody.</summary>
public sealed class VerifyAccountUI : BaseUI<VerifyAccountUI>
{
    const int IdLength = 4;
    static readonly SKColor IdColor = new(38, 125, 161);

    public InputField idCardInputField = null!, phoneInputField = null!;
    public SceneObject skipButton = null!, registerButtonSet = null!, profileButtonSet = null!;
    bool fromRegister;

    public void Show(bool fromRegister)
    {
        this.fromRegister = fromRegister;
        Show(0.3f);
        skipButton.SetActive(fromRegister);
        registerButtonSet.SetActive(fromRegister);
        profileButtonSet.SetActive(!fromRegister);
        var player = ViewModel.Instance.player;
        var isKnown = player?.hkid.NotEmpty() == true;
        // Doubles as the mark that the characters are new: OnPressNext sends them only while the
        // field can be edited.
        idCardInputField.interactable = !isKnown;
        idCardInputField.ink = IdColor.WithAlpha((byte)(isKnown ? 130 : 255));
        if (isKnown) idCardInputField.text = player!.hkid!;
        if (player?.phone.NotEmpty() == true) phoneInputField.text = player.phone!;
    }

    public void OnPressNext()
    {
        var (phone, id) = (phoneInputField.text, idCardInputField.text);
        if (phone == "" || id == "") return;
        if (id.Length != IdLength)
        {
            UIController.Instance.ShowPopup(null, "invalid_hkid".Tr());
            return;
        }
        var sent = idCardInputField.interactable ? id : null;           // what the server holds already stays there
        Cover.Over(next => ViewModel.Instance.RequestOtp(phone, sent, next), () => VerifyPhoneUI.Instance.Show(fromRegister, phone, sent));
    }

    public void OnPressSkip() => SceneController.Instance.StartGoToHome(() =>
    {
        // Asked when the callback runs, since the screen may be gone by then.
        if (HasInstance) Instance.Hide(0.3f);
        LandingScreenUI.Here?.Hide(0.3f);
    });
}

/// <summary>The code that came by message.</summary>
public sealed class VerifyPhoneUI : BaseUI<VerifyPhoneUI>
{
    const int resendTime = 60;

    public InputField codeInputField = null!;
    public Text phoneText = null!, resendText = null!;
    public SceneObject resendButton = null!;

    string phone = "";
    string? idCard;
    bool fromRegister;
    /// <summary>
    /// The moment at which the wait ends, not a count, so uneven ticks of Watch cannot make the
    /// countdown drift.
    /// </summary>
    DateTime nextResendTime;
    Routine? _watch;

    public void Show(bool fromRegister, string phone, string? idCard)
    {
        (this.fromRegister, this.phone, this.idCard) = (fromRegister, phone, idCard);
        // Comes before the routine starts, because Watch ends as soon as it finds the content
        // inactive.
        Show(0.3f);
        phoneText.text = phone;
        codeInputField.text = "";
        resetTimer();
        // Without this, showing the screen again while it is open would leave two routines
        // running.
        _watch?.Stop();
        _watch = StartRoutine(Watch());
    }

    IEnumerator Watch()
    {
        while (content!.owner.active)
        {
            updateTimer();
            yield return Wait.Seconds(0.24f);
        }
    }

    public void resetTimer()
    {
        // The new end is shown at once through updateTimer, without waiting for the next tick of
        // Watch.
        nextResendTime = TimeService.Now.AddSeconds(resendTime);
        updateTimer();
    }

    public void updateTimer()
    {
        // The cast drops fractions: 42.7 seconds show as 42, and a full 60 is held at 59. Below
        // one second it gives 0, which brings the resend button; a time already past is also held
        // at 0.
        var left = Math.Clamp((int)(nextResendTime - TimeService.Now).TotalSeconds, 0, resendTime - 1);
        resendText.text = "no_otp".Tr() + (left > 0 ? "request_otp_in_sec".Tr().Replace("{sec}", $"{left}") : "");
        resendButton.SetActive(left == 0);
    }

    public void OnPressResend() => Cover.Over(next => ViewModel.Instance.RequestOtp(phone, idCard, next), () => { });

    public void OnPressNext()
    {
        Cover.Over(next => ViewModel.Instance.VerifyOtp(codeInputField.text, idCard, next),
            () => VerifySuccessfulUI.Instance.Show(fromRegister));
    }
}

public sealed class VerifySuccessfulUI : BaseUI<VerifySuccessfulUI>
{
    bool fromRegister;

    public void Show(bool fromRegister)
    {
        this.fromRegister = fromRegister;
        Show(0.3f);
    }

    /// <summary>
    /// Going back from here means being finished, so all three screens close. After registration
    /// the landing screen is hidden once the way home calls back; otherwise an existing profile
    /// screen is laid out anew.
    /// </summary>
    public override void OnPressBack()
    {
        base.OnPressBack();
        VerifyAccountUI.Here?.Hide(0.3f);
        VerifyPhoneUI.Here?.Hide(0.3f);
        if (fromRegister)
            SceneController.Instance.StartGoToHome(() => { if (LandingScreenUI.HasInstance) LandingScreenUI.Instance.Hide(0.3f); });
        else if (ProfileUI.HasInstance) ProfileUI.Instance.UpdateLayout();
    }
}
