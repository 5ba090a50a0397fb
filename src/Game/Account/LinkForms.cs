/*
 * Lets a player tie an e-mail address, a partner's membership or a friend's code to the account.
 * The two profile buttons keep the data they are shown with and, when pressed, open the matching
 * form with it. A form's Show stores its data and empties its fields, so it has to come before
 * OnPressConfirm, which reads both. The e-mail form hands its result to the callback it was given;
 * the others send theirs through ViewModel under Cover.Over, whose second function closes the
 * form, gives thanks and lays out open pages again.
 */
namespace Streetlore;

/// <summary>An e-mail address for an account that has none. The form goes when the server agrees.</summary>
public sealed class LinkEmailUI : BaseUI<LinkEmailUI>
{
    public InputField emailInputField = null!, passwordInputField = null!, confirmPasswordInputField = null!;
    public Text errorText = null!;

    Action<string, string>? onLinkEmail;
    /// <summary>
    /// At most one is true, since Tell compares one and the same key with three names. They decide
    /// which field takes the message away when it is edited.
    /// </summary>
    bool emailError, passwordError, confirmPasswordError;   // whose mistake is shown

    public void Show(Action<string, string> onLinkEmail)
    {
        this.onLinkEmail = onLinkEmail;
        Show(0.3f);
        emailInputField.text = passwordInputField.text = confirmPasswordInputField.text = "";
        Tell(null);
    }

    /// <summary>
    /// The key serves twice: it picks the flag, and its translation is the text shown. After
    /// "password_error", typing in the e-mail field leaves the message standing, while typing in
    /// the password field clears it. Null matches no name, so it lowers all three flags and empties
    /// the text.
    /// </summary>
    void Tell(string? mistake)
    {
        (emailError, passwordError, confirmPasswordError) = (mistake == "email_error", mistake == "password_error",
            mistake == "confirm_password_error");
        errorText.Say(mistake?.Tr());
    }

    public void OnEmailChanged(string value) { if (emailError) Tell(null); }
    public void OnPasswordChanged(string value) { if (passwordError) Tell(null); }
    public void OnConfirmPasswordChanged(string value) { if (confirmPasswordError) Tell(null); }

    public void OnPressConfirm()
    {
        // The address loses the spaces around it before it is checked, so what is checked is also
        // what is sent. The password keeps its spaces.
        var (email, password) = (emailInputField.text.Trim(), passwordInputField.text);
        var mistake = RegisterUI.Mistake(email, password, confirmPasswordInputField.text);
        Tell(mistake);
        // Nothing here hides the form afterwards: that is left to whoever passed the callback.
        if (mistake is null) onLinkEmail?.Invoke(email, password);
    }

    public void OnPressHide() => Hide(0.3f);
}

/// <summary>Signs in at a partner, whose members have something of it here.</summary>
public sealed class LinkAccountUI : BaseUI<LinkAccountUI>
{
    public Text titleText = null!, errorText = null!;
    public InputField accountInputField = null!, passwordInputField = null!;
    mLinkMerchantButton buttonData = null!;

    public void Show(mLinkMerchantButton buttonData)
    {
        this.buttonData = buttonData;
        Show(0.3f);
        titleText.text = buttonData.popupTitle.GetValue() ?? "";
        accountInputField.text = passwordInputField.text = "";
        errorText.Say(null);
    }

    public void OnEmailChanged(string value) => errorText.Say(null);
    public void OnPasswordChanged(string value) => errorText.Say(null);

    public void OnPressConfirm()
    {
        // Read at the press, so the request keeps these values whatever is typed later.
        var (merchant, account, password) = (buttonData.merchantName ?? "", accountInputField.text, passwordInputField.text);
        Cover.Over(next => ViewModel.Instance.LinkMembership(merchant, account, password, next), () =>
        {
            // The form may no longer exist when the answer comes, so HasInstance is asked before
            // Instance.
            if (HasInstance) Instance.Hide(0.3f);
            Thanks.Say(buttonData.linkSuccessfulText.GetValue());
            if (ProfileUI.HasInstance && ProfileUI.Instance.isActive) ProfileUI.Instance.UpdateLayout();
            if (CampaignDetailUI.HasInstance && CampaignDetailUI.Instance.isActive) CampaignDetailUI.Instance.UpdateLayout();
        });
    }
}

/// <summary>One thing that a partner wants to know, such as a member's number.</summary>
public sealed class LinkMemberUI : BaseUI<LinkMemberUI>
{
    public Text titleText = null!;
    public InputField accountInputField = null!;
    string merchantID = "", recordName = "";
    mLocaleText? successText;
    /// <summary>
    /// Goes with the ok button of the thanks, not with the server's answer.
    /// </summary>
    Action? callback;

    public void Show(mLocaleText? title, mLocaleText? successText, string merchantID, string recordName, Action? callback)
    {
        (this.successText, this.merchantID, this.recordName, this.callback) = (successText, merchantID, recordName, callback);
        Show(0.3f);
        titleText.text = title?.GetValue() ?? "";
        // Set in both directions: a sign hidden for one partner comes back for the next that has a
        // title. The title needs a parent object.
        titleText.owner.parent!.SetActive(titleText.text != "");            // no empty sign
        accountInputField.text = "";
    }

    public void OnPressConfirm()
    {
        Cover.Over<mReward?>(next => ViewModel.Instance.SetMerchantRecord(merchantID, recordName, accountInputField.text, next), reward =>
        {
            if (HasInstance) Instance.Hide(0.3f);
            Thanks.Say(successText?.GetValue(), callback);
            // Null means that the record earned nothing, and the thanks are all there is.
            if (reward is not null) Common.HandleGetRewards([reward], null, null, false);
        });
    }
}

/// <summary>The code of a friend, twice.</summary>
public sealed class ReferralUI : BaseUI<ReferralUI>
{
    const int CodeLength = 8;

    public Text titleText = null!, descriptionText = null!;
    public InputField inputField1 = null!, inputField2 = null!;
    mReferralButton data = null!;

    public void Show(mReferralButton data)
    {
        this.data = data;
        Show(0.3f);
        (titleText.text, descriptionText.text) = (data.popupTitle.GetValue() ?? "", data.popupDescription.GetValue() ?? "");
        (inputField1.placeholder, inputField2.placeholder) = (data.popupTextFieldHintText1.GetValue() ?? "",
            data.popupTextFieldHintText2.GetValue() ?? "");
        inputField1.text = inputField2.text = "";
    }

    public void OnPressConfirm()
    {
        var code = inputField1.text;
        // The length comes first, so two equal codes of five letters are told about their length.
        // The second field needs no such test, as it must equal the first. Nothing is trimmed and
        // case counts: "ABCD1234" and "abcd1234" differ.
        if (code.Length != CodeLength) UIController.Instance.ShowPopup(null, data.popupTextFieldLengthError.GetValue());
        else if (code != inputField2.text) UIController.Instance.ShowPopup(null, data.popupTextFieldsValueDifferentError.GetValue());
        else
        {
            Cover.Over(next => ViewModel.Instance.Referral(data.valueFieldName ?? "", code, ViewModel.Instance.player?.displayID,
                data.merchantName ?? "", next), () =>
            {
                if (HasInstance) Instance.Hide(0.3f);
                Thanks.Say(data.successfulText.GetValue());
                // Does nothing when there is no profile page or it is not active.
                if (ProfileUI.Here is { isActive: true } profile) profile.UpdateLayout();
            });
        }
    }
}

static class Thanks
{
    public static void Say(string? text, Action? then = null)
        => UIController.Instance.ShowCenterPopup(null, text, null, [new("ok".Tr(), then)]);
}

/// <summary>A partner in the profile: member already, or not yet.</summary>
public sealed class LinkMerchantButton : Behaviour
{
    public Text titleText = null!, titleText2 = null!, titleText3 = null!;
    public SceneObject linkedObject = null!, linkObject = null!;
    public Image backgroundImage = null!;
    public Image? iconImage, borderImage, borderImage2;
    mLinkMerchantButton? buttonData;

    /// <summary>
    /// Asked anew each time and kept nowhere, so a fresh membership shows at the next UpdateLayout.
    /// </summary>
    bool IsLinked => ViewModel.Instance.isLinkedMerchant(buttonData?.merchantName ?? "");

    public void Show(mLinkMerchantButton buttonData)
    {
        this.buttonData = buttonData;
        owner.SetActive(true);
        titleText.text = buttonData.buttonText.GetValue() ?? "";
        // An empty colour leaves the present one in place; it does not bring back a default.
        if (buttonData.textColor.NotEmpty()) Tint(buttonData.textColor.HexToColor());
        if (buttonData.color.NotEmpty()) backgroundImage.color = buttonData.color.HexToColor();
        UpdateLayout();
    }

    void Tint(SkiaSharp.SKColor color)
    {
        titleText.color = titleText2.color = titleText3.color = color;
        if (iconImage is not null) iconImage.color = color;
        // Borders take the colour on their line, the icon on its whole image. A button may lack
        // any of the three.
        foreach (var border in (Image?[])[borderImage, borderImage2]) if (border is not null) border.line = color;
    }

    public void UpdateLayout()
    {
        // Without data the whole button is hidden. Of the two objects below, exactly one is
        // active.
        owner.SetActive(buttonData is not null);
        linkedObject.SetActive(IsLinked);
        linkObject.SetActive(!IsLinked);
    }

    public void OnPress() { if (buttonData is not null && !IsLinked) LinkAccountUI.Instance.Show(buttonData); }
}

/// <summary>Tells a partner who has sent the player, once.</summary>
public sealed class ReferralButton : Behaviour
{
    public Text titleText = null!, titleText2 = null!;
    public Image backgroundImage = null!;
    public Image? iconImage, borderImage;
    mReferralButton buttonData = null!;

    public void Show(mReferralButton buttonData)
    {
        owner.SetActive(true);
        titleText.text = buttonData.buttonText.GetValue() ?? "";
        if (buttonData.textColor.NotEmpty())
        {
            var color = titleText.color = titleText2.color = buttonData.textColor.HexToColor();
            if (iconImage is not null) iconImage.color = color;
            if (borderImage is not null) borderImage.line = color;
        }
        if (buttonData.buttonColor.NotEmpty()) backgroundImage.color = buttonData.buttonColor.HexToColor();
        UpdateLayout(buttonData);
    }

    /// <summary>
    /// Takes the data again, so a page can pass a newer state without a full Show; title and
    /// colours stay as they were. Show ends with this call because OnPress relies on the data
    /// stored here.
    /// </summary>
    public void UpdateLayout(mReferralButton buttonData)
    {
        this.buttonData = buttonData;
        titleText2.text = (buttonData.canReferral ? buttonData.buttonText2 : buttonData.buttonReferredText).GetValue() ?? "";
    }

    public void OnPress() { if (buttonData.canReferral) ReferralUI.Instance.Show(buttonData); }
}
