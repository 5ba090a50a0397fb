/*
 * Holds the screens by which a player signs in or registers: with e-mail, with a provider or as a
 * guest. The sign-in screens pass type, id and password to the static SignIn, which fetches a
 * provider's token in With and sends the login to ViewModel in Login. What follows is up to each
 * screen's AfterLoginOrRegister: some go home, while the panel over another page signs in, closes
 * and calls back. RegisterUI puts TncPopupUI in front of its ways to an account, so that these
 * begin only after the player has agreed.
 */
namespace Streetlore;

/// <summary>By e-mail, or with an account of a provider.</summary>
public sealed class LoginUI : BaseUI<LoginUI>
{
    public InputField emailInputField = null!, passwordInputField = null!;
    public SceneObject? appleButton;

    public override void Show(float sec)
    {
        base.Show(sec);
        // The button may be missing from the layout; where it exists, it shows only on iOS and
        // only if the service is offered.
        appleButton?.SetActive(Common.IsIos && AppleService.IsOffered);
    }

    public void OnPressConfirm()
    {
        // The address is trimmed but the password is not, since spaces can be part of it.
        if (SignIn.HasAll(emailInputField, passwordInputField)) Login("email", emailInputField.text.Trim(), passwordInputField.text);
    }
    /// <summary>
    /// For a provider the token takes the place of the id, and there is no password.
    /// </summary>
    public void OnPressGoogle() => SignIn.With(GoogleService.Login, token => Login("google", token, null));
    public void OnPressApple() => SignIn.With(SignIn.Apple, token => Login("apple", token, null));
    public void OnPressForgetPassword() => ForgetPasswordUI.Instance.Show(false);

    public void Login(string type, string id, string? password) => SignIn.Login(type, id, password, AfterLoginOrRegister);

    public void AfterLoginOrRegister() => SignIn.GoHome();
}

/// <summary>Shows what has been typed as a password, and hides it again.</summary>
public sealed class PasswordEye : Behaviour
{
    public Image icon = null!;

    public void OnPress()
    {
        // The eye must be a direct child of the object that has the InputField; anywhere else this
        // fails on null.
        var field = owner.parent!.Get<InputField>()!;
        field.isRevealed = !field.isRevealed;
        // Chosen after the switch, so the icon shows the new state: an open eye while the password
        // can be read.
        icon.picture = Content.Current.Picture(field.isRevealed ? "icons/eye" : "icons/eye-off");
    }
}

/// <summary>What the ways to sign in share.</summary>
static class SignIn
{
    /// <summary>An empty form is not sent.</summary>
    public static bool HasAll(InputField email, InputField password) => email.text != "" && password.text != "";

    /// <summary>
    /// Brings Apple's answer into the form that With expects. A missing user becomes a null token,
    /// which With takes as a change of mind.
    /// </summary>
    public static void Apple(Action<string?> then) => AppleService.Login(user => then(user?.idToken));

    /// <summary>The provider's own page; whoever comes back without a token has changed their mind.</summary>
    public static void With(Action<Action<string?>> provider, Action<string> then)
    {
        Cover.Over(provider, token =>
        {
            // Without a token, then is not called and the player stays on the page they came from.
            if (token.NotEmpty()) then(token);
        });
    }

    public static void Login(string type, string id, string? password, Action then)
        => Cover.Over(next => ViewModel.Instance.Login(type, id, password, next), then);

    public static void GoHome()
    {
        // The landing screen is there only for some of the ways to this point, so it may be null.
        LandingScreenUI.Here?.HidePanel();
        Common.GoHome();
    }
}

/// <summary>Signing in over another page, which the player does not leave.</summary>
public sealed class LoginPanelUI : BaseSlideUpUI<LoginPanelUI>
{
    public InputField loginEmailInputField = null!, loginPasswordInputField = null!;
    public SceneObject? appleSignInButton;
    Action? loginCallback;

    public void Show(Action? loginCallback)
    {
        this.loginCallback = loginCallback;
        Show(0.3f);
        appleSignInButton?.SetActive(Common.IsIos && AppleService.IsOffered);
    }

    public void OnPressLogin()
    {
        if (SignIn.HasAll(loginEmailInputField, loginPasswordInputField))
            Login("email", loginEmailInputField.text.Trim(), loginPasswordInputField.text);
    }
    public void OnPressGoogleLogin() => SignIn.With(GoogleService.Login, token => Login("google", token, null));
    public void OnPressAppleLogin() => SignIn.With(SignIn.Apple, token => Login("apple", token, null));
    public void OnPressFacebookLogin() { }
    public void OnPressForgetPassword() => ForgetPasswordUI.Instance.Show(false);

    public void Login(string type, string id, string? password) => SignIn.Login(type, id, password, AfterLoginOrRegister);

    /// <summary>
    /// Logging in is not enough here, because the page below goes on being used: Auth runs as a
    /// second step, and only after it does the panel close and the waiting page get its callback.
    /// </summary>
    public void AfterLoginOrRegister() => Cover.Over(next => ViewModel.Instance.Auth(next), () =>
    {
        Hide(0.3f);
        loginCallback?.Invoke();
    });
}

/// <summary>A new account. Every road leads past the terms.</summary>
public sealed class RegisterUI : BaseUI<RegisterUI>
{
    /// <summary>
    /// ResetPasswordUI checks new passwords against this too, so a change affects both forms.
    /// </summary>
    public const int ShortestPassword = 6;

    public InputField emailInputField = null!, passwordInputField = null!, confirmPasswordInputField = null!;
    public SceneObject? appleButton;
    public ScrollView scrollRect = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        appleButton?.SetActive(Common.IsIos && AppleService.IsOffered);
    }

    /// <summary>What is wrong with the form, told one at a time.</summary>
    public static string? Mistake(string? email, string? password, string? again)
        => !email.IsEmail() ? "email_error" : (password?.Length ?? 0) < ShortestPassword ? "password_error"
            : password != again ? "confirm_password_error" : null;

    public void OnPressConfirm()
    {
        // Read once, so that what is registered after the terms popup is exactly what was checked
        // before it.
        var (email, password) = (emailInputField.text.Trim(), passwordInputField.text);
        // Mistake returns the key of the first fault it finds: the address, then the length, then
        // the repetition. With a valid address, "12345" and "12346" give "password_error", while
        // "123456" and "123457" give "confirm_password_error".
        if (Mistake(email, password, confirmPasswordInputField.text) is { } mistake) UIController.Instance.ShowPopup(null, mistake.Tr());
        else ShowTncPopup(() => Cover.Over(next => ViewModel.Instance.Register("email", email, password, next),
            () => SceneController.Instance.StartGoToHome()));
    }

    /// <summary>
    /// The terms come before the provider's page, so that no token is asked for until the player
    /// has agreed.
    /// </summary>
    public void OnPressGoogle() => ShowTncPopup(() => SignIn.With(GoogleService.Login, token => Login("google", token, null)));
    public void OnPressApple() => ShowTncPopup(() => SignIn.With(SignIn.Apple, token => Login("apple", token, null)));
    public void OnPressGuest() => ShowTncPopup(Common.CreateGuestAndPlayer);
    public void OnPressTnc() => Common.OpenTerms();
    public void OnPressPrivacyPolicy() => Common.OpenPrivacyPolicy();
    public void ShowTncPopup(Action callback) => TncPopupUI.Instance.Show(callback);

    public void Login(string type, string id, string? password) => SignIn.Login(type, id, password, AfterLoginOrRegister);

    public void AfterLoginOrRegister() => SignIn.GoHome();
}

/// <summary>One sentence with two links, and the one button that goes on.</summary>
public sealed class TncPopupUI : BasePopupUI<TncPopupUI>
{
    public Text tncText = null!;
    Action? callback;

    public void Show(Action callback)
    {
        // Only OnPressAgree runs it, so closing the popup in another way starts nothing.
        this.callback = callback;
        Show(0.3f);
        ShowTerms(tncText, OnPressTnc, OnPressPrivacyPolicy);
    }

    /// <summary>The sentence that one accepts by going on; its text has a link for each of the two papers.</summary>
    public static void ShowTerms(Text tncText, Action terms, Action privacyPolicy)
    {
        tncText.tags = true;
        // The five parts are joined without separators, so any spaces between them must be in the
        // translations themselves.
        tncText.text = string.Concat(((string[])["agreement1", "tnc", "agreement2", "privacy_policy", "agreement3"])
            .Select(part => ("CreatePlayerUI__" + part).Tr()));
        // The two links are told apart by their order on the text's object: the first is the
        // terms, the second the privacy policy. With fewer than two such behaviours the indexing
        // below throws. Each link's words come from the same keys as in the sentence, so that they
        // occur in it in every language.
        var links = tncText.owner.behaviours.OfType<TextWithHyperlink>().ToArray();
        (links[0].include, links[0].callback) = ("CreatePlayerUI__tnc".Tr(), terms);
        (links[1].include, links[1].callback) = ("CreatePlayerUI__privacy_policy".Tr(), privacyPolicy);
    }

    public void OnPressTnc() => Common.OpenTerms();
    public void OnPressPrivacyPolicy() => Common.OpenPrivacyPolicy();

    public void OnPressAgree()
    {
        // The popup begins to hide before the callback, which may open a page or a popup of its
        // own.
        Hide(0.3f);
        callback?.Invoke();
    }
}

/// <summary>A first page with the languages; it also signs in whoever has just set a new password.</summary>
public sealed class LandingScreenUI : BaseUI<LandingScreenUI>
{
    public List<SceneObject> languageObjects = [];
    public List<Text> languageTexts = [];
    public CustomSwitchButton? languageSwitchButton;
    public UiObject panel = null!, languageGroup = null!;

    public void Show()
    {
        // A second call while the screen is active must not start the music and the preloading
        // again.
        if (isActive) return;
        Show(0.3f);
        SoundManager.PlayBgm(SoundManager.BgmType.Landing);
        Common.PreloadOnboarding();
        Common.ShowLanguageSwitch(languageObjects, languageTexts, languageSwitchButton);
    }

    public void OnPressNewUser() => OnPressRegister();
    public void OnPressRegister() => RegisterUI.Instance.Show(0.3f);
    public void OnPressOldUser() => LoginUI.Instance.Show(0.3f);
    /// <summary>
    /// Passing true asks the reset to sign in at its end through OnResetPasswordLogin; the login
    /// forms pass false.
    /// </summary>
    public void ForgetPasswordPage() => ForgetPasswordUI.Instance.Show(true);
    /// <summary>
    /// This screen hides only when StartGoToHome runs the callback, so it covers the change until
    /// then.
    /// </summary>
    public void AfterLoginOrRegister() => SceneController.Instance.StartGoToHome(() => Hide(0.3f));

    public void Login(string type, string id, string? password) => SignIn.Login(type, id, password, AfterLoginOrRegister);

    /// <summary>
    /// Called by ResetPasswordUI after a successful reset; from here on it is an ordinary e-mail
    /// login.
    /// </summary>
    public void OnResetPasswordLogin(string email, string password) { if (email != "" && password != "") Login("email", email, password); }

    /// <summary>
    /// Only fades out the panel and the languages; the screen itself stays, so its background
    /// remains visible on the way home.
    /// </summary>
    public void HidePanel()
    {
        panel.DoFade(0, 0.3f);
        languageGroup.DoFade(0, 0.3f);
    }
}
