/*
 * Resets a forgotten password in two screens. ForgetPasswordUI has a code sent to the typed
 * address and then has address and code verified; only a successful answer opens ResetPasswordUI.
 * That screen sends the new password together with the address and code, which it reads back from
 * the first screen's fields, so these must keep their text until the reset is done. The flag
 * autoLoginAfterResetPassword travels along from the first Show and decides at the end whether the
 * landing screen signs in with the new password.
 */
using System.Collections;

namespace Streetlore;

/// <summary>Sends a code to the player's address, and checks it.</summary>
public sealed class ForgetPasswordUI : BaseUI<ForgetPasswordUI>
{
    const int SecondsToResend = 60;

    public CanvasGroup emailGroup = null!;
    public InputField email = null!, code = null!;
    public Button resendBtn = null!, checkBtn = null!;
    public Text resendBtnText = null!;

    bool autoLoginAfterResetPassword;
    int timer;
    Routine? waitForLoading;

    public void Show(bool autoLoginAfterResetPassword)
    {
        this.autoLoginAfterResetPassword = autoLoginAfterResetPassword;
        Show(0.3f);
        checkBtn.owner.SetActive(false);
        resendBtn.interactable = true;
        code.text = "";
        // A countdown left over from an earlier opening would go on overwriting the label set
        // below.
        waitForLoading?.Stop();
        resendBtnText.text = "ForgetPassword__sendConfrimTitle".Tr();
    }

    static void Tell(string title, string text) => UIController.Instance.ShowPopup(title.Tr(), text.Tr());

    public void SendVerificationCode()
    {
        if (email.text != "") ViewModel.Instance.GetForgetPasswordVerificationCode(email.text, reply =>
        {
            if (!reply.success)
            {
                Tell("ForgetPassword__sendErrorTitle", reply.cooldown ? "ForgetPassword__cooldownError" : "ForgetPassword__sendError");
                if (reply.cooldown) checkBtn.owner.SetActive(true);     // whoever has left the form meanwhile has a code already
                return;
            }
            Tell("ForgetPassword__sendConfrimTitle", "ForgetPassword__sendConfrim");
            checkBtn.owner.SetActive(true);
            waitForLoading = StartRoutine(LoadingForSendVerificationCode());
        }, () => { });
    }

    public IEnumerator LoadingForSendVerificationCode()
    {
        resendBtn.interactable = false;
        var end = TimeService.Now.AddSeconds(SecondsToResend);          // also for a computer that sleeps meanwhile
        // The time left is worked out from the end time at each pass, not counted down: 12.3
        // seconds left give 13. The loop ends once the end time is reached, however long a single
        // wait took.
        for (timer = SecondsToResend; timer > 0; timer = (int)Math.Ceiling((end - TimeService.Now).TotalSeconds))
        {
            // At 60 the button keeps its words, so the first number normally seen is 59.
            if (timer < SecondsToResend) resendBtnText.text = $"{timer} s";
            yield return Wait.Seconds(0.25f);
        }
        resendBtn.interactable = true;
        resendBtnText.text = "VerifyPhoneUI__resend".Tr();
    }

    public void ResetPasswordPage()
    {
        // Serves both a refusal by the server and a request that failed.
        static void Fail() => Tell("ForgetPassword__sendErrorTitle", "ForgetPassword__sendError");
        if (code.text != "") ViewModel.Instance.VerifyForgetPasswordOTPAndEmail(email.text, code.text, reply =>
        {
            if (!reply.success) Fail();
            else
            {
                ResetPasswordUI.Instance.Show(autoLoginAfterResetPassword);
                Hide(0.3f);
            }
        }, Fail);
    }
}

public sealed class ResetPasswordUI : BaseUI<ResetPasswordUI>
{
    public CanvasGroup resetGroup = null!;
    public InputField resetPassword = null!, resetPassword2 = null!;
    bool autoLoginAfterResetPassword;

    public void Show(bool autoLoginAfterResetPassword)
    {
        this.autoLoginAfterResetPassword = autoLoginAfterResetPassword;
        // A screen that is already active only takes over the new flag.
        if (!isActive) Show(0.3f);
    }

    public void ResetPassword()
    {
        var (password, last) = (resetPassword.text, ForgetPasswordUI.Instance);      // it stays while it is hidden
        // Length is judged before equality, so "abc" and "abd" give the length error; nothing is
        // sent until both checks pass.
        if (password.Length < RegisterUI.ShortestPassword) UIController.Instance.ShowPopup(null, "password_error".Tr());
        else if (password != resetPassword2.text) UIController.Instance.ShowPopup(null, "confirm_password_error".Tr());
        else ViewModel.Instance.ResetForgetPassword(last.email.text, last.code.text, password, reply =>
        {
            if (reply.success) UIController.Instance.ShowPopup(null, "ResetPassword__successTitle".Tr(), null, true, () =>
            {
                Hide(0.3f);
                // Runs from the popup's callback, after this screen has begun to hide, and signs
                // in only where a landing screen exists.
                if (autoLoginAfterResetPassword && LandingScreenUI.HasInstance)
                    LandingScreenUI.Instance.OnResetPasswordLogin(last.email.text, password);
            });
        }, TellFailure);

        // The answer may have got lost after the work was done, and a code serves once: the words must be true in both cases.
        static void TellFailure() => UIController.Instance.ShowPopup("ResetPassword__notSameTitle".Tr(), "ForgetPassword__notSame".Tr());
    }
}
