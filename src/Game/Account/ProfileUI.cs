/*
 * Shows the player's profile and lets them change the name, the picture and the linked accounts.
 * Show sets up the groups that depend on the configuration and then calls UpdateLayout, which
 * fills in what depends on the player. A change goes through ViewModel first, and its callback
 * redraws just the part concerned from the state held there. The screen may be gone by the time an
 * answer comes, so those callbacks ask IsAlive before they touch its widgets.
 */
using SkiaSharp;

namespace Streetlore;

/// <summary>Who the player is here: name, picture and number, and every way to sign in.</summary>
public sealed class ProfileUI : BaseUI<ProfileUI>
{
    static readonly SKColor Danger = new(237, 51, 38);

    public CustomRawImage profileImage = null!;
    public SceneObject noPicture = null!, verifyArrow = null!, appleGroup = null!, metamaskButtonGroup = null!,
        linkMerchantButtonGroup = null!, referralButtonGroup = null!;
    public SceneObject emailLinked = null!, emailLink = null!, facebookLinked = null!, facebookLink = null!, googleLinked = null!,
        googleLink = null!, appleLinked = null!, appleLink = null!, metamaskLinked = null!, metamaskLink = null!;
    public Text nameText = null!, idText1 = null!, idText2 = null!, verifyText = null!, verifiedText = null!, metamaskLinkedText = null!;
    public Image qrImage = null!;
    public UiObject qrUiObject = null!;
    public List<LinkMerchantButton> linkMerchantButtons = [];
    public List<ReferralButton> referralButtons = [];

    /// <summary>
    /// Read anew at each use, so that a redraw after a change sees the current player. There is no
    /// fallback: the player must be loaded before this screen is shown.
    /// </summary>
    static mPlayer Player => ViewModel.Instance.player!;
    static mGameConfigs? Configs => ViewModel.Instance.gameConfigs;
    bool HasPicture => Player.profileImage.NotEmpty();

    public override void Show(float sec)
    {
        base.Show(sec);
        // The QR page lies over the profile and opens only on a press, so each opening starts
        // without it.
        qrUiObject.owner.SetActive(false);
        metamaskButtonGroup.SetActive(AppConfig.Get<string?>(AppConfig.Key.METAMASK_ENABLED) == "1");
        // Without a configuration both lists are empty, which hides both groups below.
        var (merchants, referrals) = (Configs?.linkMerchantButtons ?? [], Configs?.referralButtons ?? []);
        linkMerchantButtonGroup.SetActive(merchants.Count > 0);
        WidgetList.Show(linkMerchantButtons, merchants, (button, data) => button.Show(data));
        referralButtonGroup.SetActive(referrals.Count > 0);
        WidgetList.Show(referralButtons, referrals, (button, data) => button.Show(data));
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        appleGroup.SetActive(Common.IsIos && AppleService.IsOffered);
        UpdateLinkageLayout();
        nameText.text = Player.name ?? "";
        idText1.text = idText2.text = Player.displayID ?? "";
        // The code is drawn only when there is a number to put in it.
        if (Player.displayID.NotEmpty()) OnQREncodeFinished(Picture.Of(RewardDetailUI.QrCode(Player.displayID)));
        UpdatePicture();
        Common.CheckAndShowTips(TipsType.profile);
        AnalyticsService.Profile();
        verifyText.owner.SetActive(!Player.verified);
        verifyArrow.SetActive(!Player.verified);
        verifiedText.owner.SetActive(Player.verified);
        foreach (var button in linkMerchantButtons) button.UpdateLayout();
        // Zip pairs buttons and data by position and stops at the shorter list, so this relies on
        // the buttons keeping the order in which Show filled them.
        foreach (var (button, data) in referralButtons.Zip(Configs?.referralButtons ?? [])) button.UpdateLayout(data);
    }

    void UpdatePicture()
    {
        noPicture.SetActive(!HasPicture);
        profileImage.owner.SetActive(HasPicture);
        if (HasPicture) profileImage.SetImageUrl(Player.profileImage);
    }

    public void UpdateLinkageLayout()
    {
        // Switches a pair of objects so that exactly one of the two is active.
        static void Show(bool isLinked, SceneObject linked, SceneObject link)
        {
            linked.SetActive(isLinked);
            link.SetActive(!isLinked);
        }
        var links = Player.linkages;
        Show(links.IsLinkedEmail, emailLinked, emailLink);
        Show(links.IsLinkedGoogle, googleLinked, googleLink);
        Show(links.IsLinkedApple, appleLinked, appleLink);
        var wallet = ViewModel.Instance.wallets?.FirstOrDefault();
        Show(wallet is not null, metamaskLinked, metamaskLink);
        // At most the first five characters are shown: "0x12345678" becomes "0x123...". Math.Min
        // keeps an address shorter than five from throwing. A wallet without an address still
        // counts as linked but leaves the text empty.
        metamaskLinkedText.text = wallet?.address is { } address ? address[..Math.Min(5, address.Length)] + "..." : "";
    }

    public void OnPressReward() => RewardUI.Instance.Show(0.3f);
    public void OnPressSkillButton() => SkillUI.Instance.Show(0.3f);
    public void OnPressSetting() => SettingUI.Instance.Show(0.3f);
    public void OnPressVerify() => VerifyAccountUI.Instance.Show(false);

    public void OnPressCopyDisplayId()
    {
        Device.Current.clipboard = Player.displayID ?? "";
        ToastUI.Instance.Show("copied".Tr(), 2);
    }

    public void OnQREncodeFinished(Picture texture) => qrImage.picture = texture;

    public void OnPressQrCode()
    {
        qrUiObject.owner.SetActive(true);
        qrUiObject.DoFade(1, 0.3f, 0);
    }

    /// <summary>
    /// The object is switched off only when the fade has ended; done earlier, the page would vanish
    /// at once.
    /// </summary>
    public void OnPressQrPage() => qrUiObject.DoFade(0, 0.3f, 1, () => qrUiObject.owner.SetActive(false));

    // ---- name and picture

    public void OnPressEditProfile()
    {
        // Removing is offered only while there is a picture, so the popup has two or three
        // choices.
        var buttons = new List<PopupUI.ActonButtonData>();
        if (HasPicture) buttons.Add(new("remove_profile_picture".Tr(), RemovePicture, Danger));
        buttons.Add(new("get_image_from_album".Tr(),
            () => Common.PickImageFromGallery(this, picture => Save(next => ViewModel.Instance.UpdateProfile(null, picture, next)))));
        buttons.Add(new("edit_player_name".Tr(), EditPlayerName));
        UIController.Instance.ShowPopup(null, null, buttons, true);
    }

    void RemovePicture() => Save(ViewModel.Instance.RemoveProfile);

    /// <summary>The picture changes when the server has it, so that a refusal leaves the old one.</summary>
    void Save(Action<Action> change)
    {
        Cover.Over(change, () =>
        {
            if (this.IsAlive()) UpdatePicture();
            // Stands outside the IsAlive check, because the home menu must follow the change even
            // when this screen has gone.
            SuperFansHomeMenuUI.Here?.UpdateProfile();
        });
    }

    public void EditPlayerName()
        => InputTextPopupUI.Instance.Show("edit_player_name".Tr(), "", Player.name, "cancel".Tr(), null, "confirm_edit".Tr(), name =>
    {
        // A blank name is ignored and the popup stays open for another try.
        if (name.Trim() == "") return;
        InputTextPopupUI.Instance.Hide(0.3f);
        // The label is set from the player, not from what was typed, so it shows the name that
        // ViewModel holds after the update.
        ViewModel.Instance.UpdateProfile(name, (string?)null, () => { if (this.IsAlive()) nameText.text = Player.name ?? ""; });
    });

    // ---- more ways to sign in

    public void OnPressLinkEmail() { if (!Player.linkages.IsLinkedEmail) LinkEmailUI.Instance.Show(OnLinkEmail); }
    /// <summary>
    /// LinkEmailUI calls this with the filled form. The form stays open until Link has succeeded.
    /// </summary>
    public void OnLinkEmail(string email, string password) => Link("email", email, password);
    public void OnPressLinkGoogle()
    {
        if (!Player.linkages.IsLinkedGoogle) SignIn.With(GoogleService.Login, token => Link("google", token, null));
    }
    public void OnPressLinkApple() { if (!Player.linkages.IsLinkedApple) SignIn.With(SignIn.Apple, token => Link("apple", token, null)); }

    /// <summary>Its row stays hidden: nobody signs in that way yet.</summary>
    public void OnPressLinkFacebook() { }

    /// <summary>
    /// The common end of the ways to link: for "email" the id is the address, for a provider it is
    /// the token and the password is null. The e-mail form is hidden here because it alone still
    /// lies over the profile.
    /// </summary>
    public void Link(string type, string id, string? password)
    {
        Cover.Over(next => ViewModel.Instance.Linkage(type, id, password, next), () =>
        {
            if (type == "email" && LinkEmailUI.HasInstance) LinkEmailUI.Instance.Hide(0.3f);
            AfterLink();
        });
    }

    /// <summary>
    /// The rows are redrawn only if the screen still exists, but the player hears of the success in
    /// either case.
    /// </summary>
    public void AfterLink()
    {
        if (this.IsAlive()) UpdateLinkageLayout();
        UIController.Instance.ShowPopup(null, "link_success".Tr());
    }

    // ---- the wallet

    public void OnPressLinkMetamask() { if (ViewModel.Instance.wallets is not { Count: > 0 }) CheckPlayerWallet(); }

    /// <summary>
    /// Linking a wallet takes three steps: ViewModel is asked for the check, the player confirms in
    /// a popup, and WalletService connects with the address from the check's answer.
    /// </summary>
    public void CheckPlayerWallet() => Cover.Over<mPlayerWalletCheck>(ViewModel.Instance.CheckPlayerWallet, AfterCheckPlayerWallet);

    public void AfterCheckPlayerWallet(mPlayerWalletCheck data)
    {
        UIController.Instance.ShowPopup(null, "PlayerWallet_check".Tr(), [new("next".Tr(), () => WalletService.Connect(data.url, () =>
        {
            // The row is redrawn from ViewModel's wallets, so the new wallet must be among them by
            // the time Connect calls back.
            if (this.IsAlive()) UpdateLinkageLayout();
        }))], true);
    }
}
