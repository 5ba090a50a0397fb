namespace Streetlore;

/// <summary>The scene in which a wallet is linked.</summary>
public sealed class MetaMaskSceneMain : Behaviour
{
    protected override void FirstFrame() => MetaMaskSceneUI.Instance.Show(0.3f);
}

/// <summary>Asks for the address of the player's wallet, and sends it with the proof that this player has given it.</summary>
public sealed class MetaMaskSceneUI : BaseUI<MetaMaskSceneUI>
{
    public CanvasGroup metamaskQRGroup = null!;
    public SceneObject connectButton = null!, connectedButton = null!;
    public Text addressText = null!;

    public override void Show(float sec)
    {
        base.Show(sec);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        var isLinked = ViewModel.Instance.wallets is { Count: > 0 };
        addressText.text = isLinked ? ViewModel.Instance.wallets![0].address ?? "" : "MetaMaskSceneUI__about".Tr();
        connectedButton.SetActive(isLinked);
        connectButton.SetActive(!isLinked);
    }

    /// <summary>No wallet app can hand its address over here, so the player does.</summary>
    public void OnPressConfirm()
    {
        metamaskQRGroup.alpha = 0;
        InputTextPopupUI.Instance.Show("MetaMaskSceneUI__address".Tr(), "0x…", "", "cancel".Tr(),
            _ => Close(), "confirm_edit".Tr(), address =>
        {
            if (address.Trim() == "") return;
            Close();
            LinkMetaMask(address.Trim());
        });

        void Close()
        {
            InputTextPopupUI.Instance.Hide(0.3f);
            metamaskQRGroup.alpha = 1;
        }
    }

    public void LinkMetaMask(string address) => Cover.Over(next => ViewModel.Instance.LinkMetaMask(address, next), AfterLink);

    public void AfterLink()
    {
        if (this.IsAlive()) UpdateLayout();
    }

    public override void OnPressBack() => QimSceneTransitHandler.Instance.LoadIntoMapScene();
}
