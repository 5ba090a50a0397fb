using System.Collections;
using System.Net;

namespace Streetlore;

/// <summary>The store of this desktop: a counter page of the server, where the player pays with play money, or does not.</summary>
public sealed class Purchases : Behaviour
{
    string? _user;

    public void Configure(string? userId) => _user = userId;

    /// <param name="answered">An error, or nothing when the player has paid.</param>
    public async void Purchase(string? productId, string type, Action<string?> answered)
    {
        try { answered((await ServerPage.Ask("/pay", ("user", _user), ("product", productId), ("type", type))).error); }
        catch (Exception e) when (e is HttpListenerException or IOException) { answered(e.Message); }
    }

    /// <summary>The server knows all purchases, so there is nothing to bring back from elsewhere.</summary>
    public void Restore(Action answered) => Host.Current.Delay(0, answered);
}

/// <summary>Buys things for real money, and has the server hand them out.</summary>
public sealed class PurchasesListener : Behaviour
{
    Purchases purchases => owner.Get<Purchases>()!;

    public void BeginPurchase(string? productId)
    {
        if (ViewModel.Instance.player is not { } player) return;
        LoadingUI.Instance.Show(0.3f);
        purchases.Configure(player.playerID);
        purchases.Purchase(productId, "inapp", error =>
        {
            if (!this.IsAlive()) return;                    // it goes with the player who signs out; the server still knows the purchase
            if (error is null) StartRoutine(TakePack());
            else LoadingUI.Here?.Hide(0.3f);
        });
    }

    /// <summary>Nobody is thanked in the middle of an adventure.</summary>
    IEnumerator TakePack()
    {
        while (AdventureSceneCore.isPlaying) yield return null;
        ViewModel.Instance.VerifyIAP(retryIfNoItems: true, rewards =>
        {
            LoadingUI.Here?.Hide(0.3f);
            if (rewards.Count > 0) HandOver(rewards);
        });
    }

    /// <summary>Who has left for an adventure meanwhile finds them in the bag.</summary>
    public static void HandOverLatePacks()
        => ViewModel.Instance.TakeLatePacks(rewards => { if (SceneController.HasInstance) HandOver(rewards); });

    /// <summary>The screens that are open and sell things look at their goods again.</summary>
    public static event Action? Bought;

    static void HandOver(List<mReward> rewards)
    {
        Bought?.Invoke();
        NewPopupUI.Instance.Show("Generic__iap_pay_successfully".Tr(), null, "Generic__confirm".Tr(), () =>
        {
            NewPopupUI.Instance.Hide(0.3f);
            Common.HandleGetRewards(rewards, null, null, false);
        }, false);
    }

    public void RestoreClicked(Action callback) => purchases.Restore(callback);
    public void CustomerInfoReceived(object customerInfo) { }
}
