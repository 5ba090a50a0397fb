namespace Streetlore;

/// <summary>Sends the player to their wallet, and sees what has changed when they come back.</summary>
public sealed class WalletService : SingletonBehaviourNoDestroy<WalletService>
{
    Action? _next;
    string? _player;
    bool _isProcessing;

    public override void Initialise() => Device.Current.FocusChanged += OnFocus;

    protected override void Destroyed()
    {
        Device.Current.FocusChanged -= OnFocus;
        base.Destroyed();
    }

    /// <param name="next">Called once the player is back and their data is new.</param>
    public static void Connect(string? url, Action next)
    {
        (Instance._next, Instance._player, Instance._isProcessing) = (next, ViewModel.Instance.player?._id, false);
        Device.Current.Open(url);
    }

    void OnFocus(bool on)
    {
        if (ViewModel.Instance.player?._id != _player) _next = null;        // whoever went to the wallet has signed out
        if (!on || _next is null || _isProcessing) return;
        _isProcessing = true;
        Cover.Over(next => ViewModel.Instance.GetPlayer(next, getUserCatalogs: true, onFailure: () => _isProcessing = false), () =>
        {
            var next = _next;
            (_next, _isProcessing) = (null, false);
            next?.Invoke();
        });
    }
}
