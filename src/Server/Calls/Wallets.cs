using System.Security.Cryptography;
using System.Text;

namespace Streetlore.Server;

// Wallets outside the game.
partial class Calls
{
    const int MostWallets = 10;

    /// <summary>Shared with the client, which proves by it who wants a wallet linked.</summary>
    static readonly string WalletWord = Environment.GetEnvironmentVariable("STREETLORE_WALLET_WORD") is { Length: > 0 } set
        ? set : "paper-boat";

    void Wallets()
    {
        On("POST /player-wallets/check", ask => new
        {
            success = 1,
            url = $"{address}/wallet?ticket={Passwords.Seal("wallet", ask.player.id)}",
            playerWallets = OwnWallets(ask.player),
        });
        On("POST /player-wallets/add", ask =>
        {
            var words = Encoding.UTF8.GetBytes($"{ask.player.id}:{WalletWord}:{ask.Text("address")}");
            var proof = Convert.ToHexStringLower(MD5.HashData(words));
            if (!Passwords.Same(proof, ask.Text("hash"))) throw new Refused("wrong_wallet", "錢包沒有確認。", "The wallet has not agreed.");
            AddWallet(ask.player, ask.Text("address"));
            return null;
        });
        On("DELETE /player-wallets/delete/", ask =>
        {
            ask.player.wallets.RemoveAll(wallet => wallet.id == ask.Text("id"));
            return null;
        });
    }

    static IEnumerable<object> OwnWallets(Player player) => player.wallets.Select(wallet => new
    {
        _id = wallet.id,
        wallet.address,
        type = "metamask",
    });

    static void AddWallet(Player player, string wallet)
    {
        if (player.wallets.Exists(known => known.address == wallet)) return;
        if (player.wallets.Count >= MostWallets) throw new Refused("too_many_wallets", "錢包太多了。", "That is one wallet too many.");
        player.wallets.Add(new() { id = NewId(), address = Short(wallet) });
    }

    /// <summary>
    /// The address of a wallet's page stands in the command line that opens the browser, where others on the machine can read
    /// it. So its ticket only opens the page, once, and the page has another one.
    /// </summary>
    internal Task<string?> OpenWallet(string ticket)
        => _store.Do(() => Passwords.Unseal("wallet", ticket) is { } id && IsFirstUse(ticket) ? Passwords.Seal(WalletPage, id) : null);

    const string WalletPage = "wallet page";

    /// <summary>From the wallet's own page, for the player whose ticket it has.</summary>
    internal Task<bool> LinkWallet(string ticket, string wallet) => _store.Do(() =>
    {
        if (wallet == "" || Passwords.Unseal(WalletPage, ticket) is not { } id || _store.Find<Player>(id) is not { off: false } player)
            return false;
        if (!IsFirstUse(ticket)) return false;
        AddWallet(player, wallet);
        return true;
    });
}
