/*
 * Walks through the pages about the player: profile, linking, passwords, telephone, skills,
 * lessons and onboarding. A typical test shows a page, steps the game until it has settled,
 * presses something through the page's own handler or a tap, and then checks what the page or the
 * player's data says. Whatever hangs on the server's answer is awaited with game.Until or Wait,
 * not with a fixed step. The pages are reached through their Instance, and HasInstance or isActive
 * tells whether one is up.
 */
namespace Streetlore.Tests;

/// <summary>The player's own pages, against the game's own server.</summary>
public class AccountRoad : WithServer
{
    /// <summary>
    /// Without this variable Look does nothing, so the tests run the same but leave no pictures.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    [Test]
    public void AnAddressIsLinkedToAGuest()
    {
        ProfileUI.Instance.Show(0.3f);
        game.Step(0.8f);
        Look("profile");
        ProfileUI.Instance.OnPressLinkEmail();
        game.Step(0.5f);
        var form = LinkEmailUI.Instance;
        (form.emailInputField.text, form.passwordInputField.text, form.confirmPasswordInputField.text) = ("sunny@streetlore.example",
            "short", "short");
        // The two passwords agree, so a difference between them can't be the mistake. The error is
        // read straight after the press, without a step, so the form has to find it before any
        // answer from the server.
        form.OnPressConfirm();
        Assert.That(form.errorText.text, Is.EqualTo("password_error".Tr()));
        form.emailInputField.text = "sunny2@streetlore.example";
        Assert.That(form.errorText.text, Is.Not.Empty, "only the field with the mistake takes its words away");
        form.passwordInputField.text = form.confirmPasswordInputField.text = "long enough";
        Assert.That(form.errorText.text, Is.Empty);
        Look("link-email");
        form.OnPressConfirm();
        // The form goes away once the link is made, so this is the moment from which the profile's
        // two marks can be trusted to have changed.
        game.Until(() => !LinkEmailUI.HasInstance, "a link");
        game.Step(0.8f);
        Look("linked");
        Assert.That((LinkEmailUI.HasInstance, ProfileUI.Instance.emailLinked.active, ProfileUI.Instance.emailLink.active),
            Is.EqualTo((false, true, false)));
    }

    [Test]
    public void WhoHasNamedTheirFriendIsNotAskedAgain()
    {
        ProfileUI.Instance.Show(0);
        var button = ProfileUI.Instance.referralButtons[0];
        button.OnPress();
        var form = ReferralUI.Instance;
        form.inputField1.text = form.inputField2.text = "MILLIE08";
        form.OnPressConfirm();
        game.Until(() => CenterPopupUI.HasInstance, "the thanks");
        game.Step(0.5f);
        // The same button as before: if it opened the form once more, HasInstance would be true
        // and the pair below would not match.
        button.OnPress();
        Assert.That((button.titleText2.text, ReferralUI.HasInstance), Is.EqualTo(("Done", false)));
    }

    /// <summary>Logging out is the end of all that a guest has.</summary>
    [Test]
    public void AGuestIsAskedForAnAddressBeforeLeaving()
    {
        SettingUI.Instance.Show(0);
        game.Step(0.5f);
        SettingUI.Instance.OnPressLogout();
        game.Step(0.5f);
        Look("guest-leaves");
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("logout_guest_confirm".Tr()));
        // The first button has to lead to the form for linking, since the field tapped below
        // belongs to it. The typing then goes to whichever field the tap has chosen.
        game.Tap(PopupUI.Instance.buttons[0].owner);
        game.Step(1);
        Look("guest-links");
        game.Tap("emailInputField");
        game.Type("sunny@streetlore.example");
        Assert.That(LinkEmailUI.Instance.emailInputField.text, Is.EqualTo("sunny@streetlore.example"));
    }

    [Test]
    public void APhotoOfACameraBecomesTheProfilePicture()
    {
        // Noise hardly compresses, so these 12 million pixels weigh far more than a usual photo of
        // that size. The seed of 1 gives the same bytes on every run.
        using var noise = new SkiaSharp.SKBitmap(4000, 3000);
        new Random(1).NextBytes(noise.GetPixelSpan());
        Wait(done => Model.UpdateProfile(null, Picture.Of(SkiaSharp.SKImage.FromBitmap(noise)), done));
        Assert.That(Model.player!.profileImage, Does.Contain("/pictures/"));
    }

    [Test]
    public void WhoHasSentEnoughPicturesForTodayReadsSo()
    {
        // Sends pictures until a popup refuses one, so the test needn't know the day's limit. The
        // count goes into the red channel, which makes the first 256 pictures differ from one
        // another.
        for (byte sent = 0; !PopupUI.HasInstance; sent++)
        {
            using var dot = new SkiaSharp.SKBitmap(1, 1);
            dot.SetPixel(0, 0, new(sent, 0, 0));
            var hasArrived = false;
            Model.UploadImage(Picture.Of(SkiaSharp.SKImage.FromBitmap(dot)), _ => hasArrived = true, "profiles");
            // Either outcome ends the wait: an arrival leads to the next picture, a popup ends the
            // loop. So no picture is sent while another is still on its way.
            game.Until(() => hasArrived || PopupUI.HasInstance, "an answer");
        }
        // The test doesn't choose a language, so either wording will do.
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("今天的照片夠多了，明天再來。").Or.EqualTo("That's enough pictures for today."));
    }

    [Test]
    public void SkillsAreListedByTheirKind()
    {
        ProfileUI.Instance.Show(0);
        game.Step(0.5f);
        // A tip may have come up with the profile; it is closed so that it doesn't cover the page,
        // and nothing happens if there is none.
        TipsUI.Here?.OnPressClose();
        ProfileUI.Instance.OnPressSkillButton();
        game.Step(1);
        Look("skills");
        // Puts each visible section into one line, such as "Body: Health, Savouring", and leaves
        // out what is inactive. One comparison then covers the titles, the grouping and the order.
        var shown = SkillUI.Instance.skillListSections.Where(section => section.owner.active).Select(section => $"{section.titleText.text}: {string.Join(", ", section.items.Where(item => item.owner.active).Select(item => item.titleText.text))}");
        Assert.That(shown, Is.EqualTo(new[] { "Body: Health, Savouring", "Handiwork: Throwing, Aiming" }));
        CardDetailUI.Instance.Show(DataCollection.GetItemBlueprint("cedar_slingshot")!);
        game.Step(1);
        Look("skill-of-an-item");
        Assert.That(CardDetailUI.Instance.skillUpItems[0].titleText.text, Is.EqualTo("Aiming"));
    }

    [Test]
    public void AForgottenPasswordIsReplaced()
    {
        // The guest needs an account with an address first, or there would be no password to
        // forget.
        Wait(done => Model.Linkage("email", "sunny3@streetlore.example", "forgotten", done));
        ForgetPasswordUI.Instance.Show(false);
        game.Step(0.5f);
        var form = ForgetPasswordUI.Instance;
        form.email.text = "sunny3@streetlore.example";
        form.SendVerificationCode();
        game.Until(() => form.checkBtn.owner.active, "a code");
        game.Until(() => LetterUI.HasInstance, "the letter");
        Look("forgotten-letter");
        // The code is the last six characters of the letter, so the letter must go on ending with
        // it.
        var code = LetterUI.Instance.text.text[^6..];
        PopupUI.Instance.OnPressClose();
        game.Step(1.5f);
        Look("forgotten");
        using var nap = new Nap();
        // Just over one whole second, so that the countdown has certainly left 60 and its label
        // begins with a 5.
        nap.Take(TimeSpan.FromSeconds(1.01));
        game.Step(0.5f);
        Assert.That(form.resendBtn.interactable, Is.False);
        Assert.That(form.resendBtnText.text, Does.Match(@"^5\d s$"));       // of a minute, less what the code has taken
        // Together with the first nap this makes 61.01 seconds, past the minute for which a new
        // code is held back.
        nap.Take(TimeSpan.FromMinutes(1));
        game.Step(0.5f);
        Assert.That((form.resendBtn.interactable, form.resendBtnText.text), Is.EqualTo((true, "VerifyPhoneUI__resend".Tr())));

        form.code.text = code;
        form.ResetPasswordPage();
        game.Until(() => ResetPasswordUI.HasInstance && ResetPasswordUI.Instance.isActive, "the second form");
        var reset = ResetPasswordUI.Instance;
        (reset.resetPassword.text, reset.resetPassword2.text) = ("12345", "12345");
        // Five characters are refused here and six are taken below, which fixes the shortest
        // password at six. The form must stay usable after the refusal, as the second try goes
        // into the same fields.
        reset.ResetPassword();
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("password_error".Tr()));
        PopupUI.Instance.OnPressClose();
        game.Step(0.5f);
        (reset.resetPassword.text, reset.resetPassword2.text) = ("123456", "123456");
        reset.ResetPassword();
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "success");
        Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("ResetPassword__successTitle".Tr()));
        PopupUI.Instance.OnPressClose();
        game.Step(0.8f);
        Assert.That(ResetPasswordUI.HasInstance, Is.False);
        // The popup only says that it worked; logging in with the new password proves that the
        // server has it.
        Wait(done => Model.Login("email", "sunny3@streetlore.example", "123456", done));
    }

    [Test]
    public void WhoeverHasLeftTheFormWithACodeCanStillUseIt()
    {
        Wait(done => Model.Linkage("email", "sunny4@streetlore.example", "forgotten", done));
        var form = ForgetPasswordUI.Instance;
        // Written once, before the form is first shown. Both rounds need the address, so the form
        // has to keep it through Show and OnPressBack.
        form.email.text = "sunny4@streetlore.example";
        // The order matters: the first round really sends a code, the second comes too soon and is
        // told to wait. The button for checking a code must be there both times, since the first
        // code is still good.
        foreach (var words in (string[])["ForgetPassword__sendConfrim", "ForgetPassword__cooldownError"])
        {
            form.Show(false);
            form.SendVerificationCode();
            game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "an answer");
            Assert.That((PopupUI.Instance.descriptionText.text, form.checkBtn.owner.active), Is.EqualTo((words.Tr(), true)));
            PopupUI.Instance.OnPressClose();
            form.OnPressBack();
            game.Step(0.5f);
        }
    }

    [Test]
    public void ATelephoneIsVerified()
    {
        ProfileUI.Instance.Show(0);
        ProfileUI.Instance.OnPressVerify();
        game.Step(0.5f);
        var form = VerifyAccountUI.Instance;
        (form.phoneInputField.text, form.idCardInputField.text) = ("91234567", "A12");
        form.OnPressNext();
        Assert.That(PopupUI.HasInstance && PopupUI.Instance.isActive, "three characters are too few");
        PopupUI.Instance.OnPressClose();
        // One character more than the refused "A12", so four are enough.
        form.idCardInputField.text = "A123";
        form.OnPressNext();
        game.Until(() => VerifyPhoneUI.HasInstance, "a code");
        game.Step(0.5f);
        Look("verify-code");
        // The seconds are compared exactly, so a longer step before this line would show a smaller
        // number and fail.
        Assert.That((VerifyPhoneUI.Instance.resendButton.active, VerifyPhoneUI.Instance.resendText.text),
            Is.EqualTo((false, "no_otp".Tr() + "request_otp_in_sec".Tr().Replace("{sec}", "59"))));
        VerifyPhoneUI.Instance.codeInputField.text = LetterUI.Instance.text.text[^6..];
        VerifyPhoneUI.Instance.OnPressNext();
        game.Until(() => VerifySuccessfulUI.HasInstance, "success");
        game.Step(0.5f);
        Look("verified");
        Assert.That(VerifySuccessfulUI.Instance.content!.owner.FirstWithin<Image>()!.color.Alpha, Is.GreaterThan(220), "the form does not shine through");
        VerifySuccessfulUI.Instance.OnPressBack();
        game.Step(0.5f);
        Assert.That((Model.player!.verified, VerifyPhoneUI.HasInstance, ProfileUI.Instance.verifiedText.owner.active),
            Is.EqualTo((true, false, true)));
        ProfileUI.Instance.OnPressVerify();                 // for another number
        var known = VerifyAccountUI.Instance.idCardInputField;
        Assert.That((known.text, known.interactable, known.textComponent.color.Alpha), Is.EqualTo(("A123", false, (byte)130)),
            "what the server holds is shown, and stays");
    }

    /// <summary>
    /// Seven knocks on the title and then one on the version open the group. The values 6 and 8 lie
    /// on both sides, so a rule of "seven or more" would fail at 8.
    /// </summary>
    [Test]
    public void DevelopersKnowHowToKnock([Values(6, 7, 8)] int times)
    {
        AppConfig.Setup([new() { configName = "DEV_PASSWORD", config = "one,two" }]);
        SettingUI.Instance.Show(0);
        game.Step(0.1f);
        Look("settings");
        for (var i = 0; i < times; i++) SettingUI.Instance.onPressTitle();
        SettingUI.Instance.onPressVersion();
        Assert.That(SettingUI.Instance.devButtonGroup.active, Is.EqualTo(times == 7));
        // The setting is a list parted by commas: either word opens, but the whole list, a word
        // with a space before it and an empty entry don't.
        Assert.That(((string[])["one", "two", "one,two", " two", ""]).Select(SettingUI.Instance.CheckDevPassword),
            Is.EqualTo(new[] { true, true, false, false, false }));
    }

    [Test]
    public void ALessonIsTakenOnce()
    {
        var lesson = Model.tutorials["HomeUI_0"];
        Common.CheckTutorial("HomeUI");
        game.Step(1.2f);
        Look("lesson-1");
        // Goes through the lesson's own steps and compares each with the words on the page, so a
        // step left out or shown twice is noticed.
        foreach (var step in lesson.steps)
        {
            Assert.That(TutorialUI.Instance.dialog.dialogText.text, Is.EqualTo(step.dialog!.text.GetValue()));
            TutorialUI.Instance.onPressFocusArea();
            game.Step(1);
            if (step == lesson.steps[0]) Look("lesson-2");
        }
        game.Until(() => !TutorialUI.HasInstance, "the lesson is noted");
        Assert.That(Model.player!.tutorialData.Get<int>("HomeUI"), Is.EqualTo(1));
        // The same call as at the start. Now that a 1 is stored for HomeUI, it must open nothing.
        Common.CheckTutorial("HomeUI");
        Assert.That(TutorialUI.HasInstance, Is.False);
    }

    [Test]
    public void PagesAreTurned()
    {
        OnboardingUI.Instance.Show();
        game.Step(0.6f);
        Look("onboarding-1");
        Assert.That((OnboardingUI.Instance.skipButton.active, OnboardingUI.Instance.startButton.owner.active), Is.EqualTo((true, false)));
        game.Tap("items");
        game.Step(0.6f);
        Assert.That(OnboardingUI.Instance.index, Is.EqualTo(1), "a click leads on");
        // From page 1 this leads to index 2, the page on which the start button is shown.
        game.Tap(OnboardingUI.Instance.skipButton.children[1]);
        game.Step(0.6f);
        Look("onboarding-3");
        Assert.That((OnboardingUI.Instance.index, OnboardingUI.Instance.startButton.owner.active, OnboardingUI.Instance.startButton.owner.Get<KeyButton>()!.leadsOn),
            Is.EqualTo((2, true, true)));
        Common.CheckTutorial("SuperFansChatroomUI");
        game.Step(0.6f);
        Look("card");
        Assert.That(NewTutorialUI.HasInstance);
        NewTutorialUI.Instance.Show(new() { video = mLocaleText.From("videos/dodo", "videos/dodo") });
        // A moving time shows that the film really plays and isn't merely loaded; only then is it
        // worth checking that the still picture has made way.
        game.Until(() => NewTutorialUI.Instance.videoPlayer.time > 0.2f, "a film");
        Look("card-film");
        Assert.That((NewTutorialUI.Instance.rawImage.color, NewTutorialUI.Instance.image.owner.active),
            Is.EqualTo((SkiaSharp.SKColors.White, false)));
    }
}
