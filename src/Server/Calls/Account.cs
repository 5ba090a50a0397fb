/*
 * Registers the routes for signing up, signing in, profiles and codes, and holds the work behind
 * them. Handle turns a request into a kind and a handle, Key joins these into the store key of an
 * Account, and the Account points to its Player. SignIn then stores a Session under the hash of a
 * new token and answers with Whole. Codes go out through SendCode and come back through UseCode,
 * under the same "sms:" or "mail:" id. Handlers given to OnOpen do not touch ask.player.
 */
using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Who is who.
partial class Calls
{
    /// <summary>
    /// After five wrong guesses even the right code is refused. The cooldown is the least time
    /// between two codes for a password reset.
    /// </summary>
    const int CodeMinutes = 10, MostGuesses = 5, CooldownSeconds = 30;

    void Account()
    {
        OnOpen("POST /qimapi/register", Register);
        OnOpen("POST /qimapi/login", Login);
        // Register has made the player already; this fills in the name, the gender and the
        // picture. A gender other than "female" is stored as "male".
        On("POST /qimapi/createPlayer", ask =>
        {
            (ask.player.name, ask.player.gender, ask.player.picture) = (CleanName(ask.Text("name")), ask.Text("gender") == "female" ? "female" : "male", ask.Text("profileImage"));
            return Whole(ask.player);
        });
        On("GET /players/profile", ask => ask.Query("fields") == "mapTreasure" ? new JsonObject { ["mapTreasure"] = Treasures(ask.player) } : Whole(ask.player));
        OnOpen("GET /utility/now", _ => new JsonObject { ["now"] = Now.AddHours(8).Mark() });       // the clock of the city, under the mark that clients take off
        OnOpen("GET /qimapi/gameData", _ => world.GameData);
        OnOpen("GET /qimapi/appConfig", _ => world.AppConfigs());
        OnOpen("GET /game/gameConfig", _ => world.GameConfigs(address));
        On("PUT /players/editProfile", ask =>
        {
            // An empty field leaves the stored value alone, which is why taking the picture away
            // needs a flag of its own. The flag comes last, so it wins over a picture sent in the
            // same call.
            if (ask.Text("name") is { Length: > 0 } name) ask.player.name = CleanName(name);
            if (ask.Text("profileImage") is { Length: > 0 } picture) ask.player.picture = picture;
            if (ask.body.Flag("removeProfileImg")) ask.player.picture = "";
            return null;
        });
        On("POST /qimapi/link", ask =>
        {
            var (kind, handle) = Handle(ask);
            // Only an account of another player is refused; one that points to this player goes on
            // to LinkTo with the password sent now.
            if (_store.Find<Account>(Key(kind, handle)) is { } known && known.player != ask.player.id) throw new Refused("already_linked", "這個帳戶已經有人用了。", "Somebody uses this account already.");
            LinkTo(ask.player, kind, handle, ask.Text("password"));
            return null;
        });
        On("POST /qimapi/updatePushToken", _ => null);
        On("POST /qimapi/verify", ask =>
        {
            // Only the digits count: 1234-5678 has eight and passes, 1234-567 has seven and does
            // not.
            if (ask.Text("phone").Count(char.IsAsciiDigit) < 8) throw new Refused("wrong_phone", "電話號碼不對。", "That phone number does not look right.");
            // The number travels in the code's "about" and reaches the player only when the code
            // comes back, so the number stored is the one that the code was made for.
            SendCode("sms:" + ask.player.id, ask.Text("phone"));
            return null;
        });
        On("POST /qimapi/otp", ask =>
        {
            ask.player.phone = UseCode("sms:" + ask.player.id, ask.Text("code"), forget: true).about;
            ask.player.verified = true;
            return null;
        });
        On("POST /qimapi/disableAccount", ask =>
        {
            // The player and the accounts stay in the store. The flag makes PlayerOf return null
            // for the player's tokens and Login refuse, while Register still finds the handle
            // taken.
            ask.player.off = true;
            return null;
        });
        OnOpen("POST /reset-password/request", ask =>
        {
            var email = ask.Text("email").Trim().ToLowerInvariant();
            // UseCode empties a used code but leaves its time, so the cooldown runs on after a
            // reset. A request 29 seconds after the last code is held back, one after 30 seconds
            // is not.
            var cooling = _store.Find<Code>("mail:" + email) is { } last && (Now - last.at).TotalSeconds < CooldownSeconds;
            if (!cooling && _store.Find<Account>(Key("email", email)) is not null) SendCode("mail:" + email, email);
            return new JsonObject { ["success"] = !cooling, ["cooldown"] = cooling };          // the same whether anybody has this address
        });
        // This step leaves the code usable, because the update that follows has to send the same
        // one again; the update uses it up.
        OnOpen("POST /reset-password/verify", ask => Checked(ask, forget: false, _ => { }));
        OnOpen("POST /reset-password/update", ask => Checked(ask, forget: true, account => account.hash = Hash(GoodPassword(ask.Text("password")))));
        On("POST /qimapi/updatePlayerTutorialLevel", ask =>
        {
            // Without tutorialData the loop has nothing to do. Screens that are not named keep
            // their level; a level that is null or no whole number throws.
            foreach (var (screen, level) in ask.body["tutorialData"] as JsonObject ?? []) ask.player.tutorials[screen] = level!.GetValue<int>();
            return null;
        });
        On("POST /merchants/savePlayerRecord", ask =>
        {
            // One value is kept for each pair of merchant and record name, and a later one
            // replaces it. The query below compares the whole key, so it answers with one record
            // or an empty list.
            ask.player.records[$"{ask.Text("merchantID")}/{ask.Text("recordName")}"] = ask.Text("recordVal");
            return null;
        });
        On("GET /merchants/playerRecords", ask => new JsonObject
        {
            ["records"] = ask.player.records.Where(record => record.Key == $"{ask.Query("merchantID")}/{ask.Query("recordName")}").Select(record => (JsonNode)new JsonObject
            {
                ["_id"] = record.Key, ["playerID"] = ask.player.playerID, ["name"] = ask.Query("recordName"), ["merchantID"] = ask.Query("merchantID"), ["recordVal"] = record.Value, ["data"] = null,
            }).ToArray(),
        });
    }

    static string CleanName(string name)
    {
        // Control letters go first, so that spaces behind them are trimmed too and the length is
        // that of what is stored. Length counts UTF-16 units: an emoji often takes two or more of
        // the 24.
        name = string.Concat(name.Where(letter => !char.IsControl(letter))).Trim();
        return name.Length is > 0 and <= 24 ? name : throw new Refused("wrong_name", "名字要有 1 至 24 個字。", "A name has 1 to 24 letters.");
    }

    // ---- in

    JsonNode Register(Ask ask)
    {
        // An empty body asks for a guest, who gets a player and a session but no Account; the
        // token is then the only way back in until something is linked.
        var isGuest = ask.body.Count == 0;
        var (kind, handle) = isGuest ? ("", "") : Handle(ask);
        if (!isGuest && _store.Find<Account>(Key(kind, handle)) is not null) throw new Refused("account_exists", "這個電郵已經註冊了。", "This address has an account already.");
        var player = NewPlayer();
        if (isGuest) player.guest = true;
        else LinkTo(player, kind, handle, ask.Text("password"));
        return SignIn(player);
    }

    JsonNode Login(Ask ask)
    {
        if (ask.body.Count == 0)                            // with the token alone
        {
            // The session goes on under the same token, and no new one is stored. PlayerOf also
            // gives null for a player who is switched off.
            if (PlayerOf(ask.token) is not { } known) throw new Refused("invalid_token", "請重新登入。", "Please sign in again.");
            return Whole(known, ask.token);
        }
        var (kind, handle) = Handle(ask);
        var account = _store.Find<Account>(Key(kind, handle));
        // An unknown address and a wrong password get the same refusal. A provider's handle needs
        // no password, and one without an account goes on to the next step.
        if (kind == "email" ? account is null || !Fits(ask.Text("password"), account.hash) : account is null && !IsProviders(ask.Text("handle")))
            throw new Refused("wrong_login", "電郵或密碼不對。", "Wrong address or password.");
        // Only a provider's handle gets here without an account, so the first sign-in through a
        // provider also registers. LinkTo ignores the password for these kinds.
        if (account is null)
        {
            var fresh = NewPlayer();
            LinkTo(fresh, kind, handle, "");
            return SignIn(fresh);
        }
        var player = _store.Find<Player>(account.player)!;
        if (player.off) throw new Refused("account_off", "這個帳戶已經刪除。", "This account has been deleted.");
        return SignIn(player);
    }

    /// <summary>How somebody signs in: an address of their own, or what the provider's page has confirmed.</summary>
    (string Kind, string Handle) Handle(Ask ask)
    {
        var (kind, handle) = (ask.Text("type"), ask.Text("handle").Trim());
        // Lower case makes one key of all spellings of an address. The routes for a password reset
        // do the same by hand and must stay in step.
        if (kind == "email") return handle.Contains('@') ? (kind, handle.ToLowerInvariant()) : throw new Refused("wrong_email", "電郵地址不對。", "That address does not look right.");
        // The client sends the whole ProviderToken, but only the part before the dot is kept. The
        // mark behind it changes with ProviderKey and could not serve as a lasting key.
        if (kind is "google" or "apple") return IsProviders(handle) ? (kind, handle.Split('.')[0]) : throw new Refused("wrong_login", "登入沒有成功。", "Signing in did not work.");
        throw new Refused("wrong_login", "不認識這種登入方式。", "We do not know this way to sign in.");
    }

    /// <summary>
    /// Drawn anew whenever the server starts, so a confirmation written before a restart no longer
    /// passes.
    /// </summary>
    static readonly byte[] ProviderKey = RandomNumberGenerator.GetBytes(32);

    /// <summary>A confirmation that only this server's own page can write.</summary>
    internal static string ProviderToken(string who)
    {
        // Hex contains no dot, so the token splits into exactly two parts whatever the name holds:
        // "ann" becomes 616e6e. The mark is made over this hex text, and IsProviders must do the
        // same.
        var name = Convert.ToHexStringLower(Encoding.UTF8.GetBytes(who));
        return $"{name}.{Convert.ToHexStringLower(HMACSHA256.HashData(ProviderKey, Encoding.UTF8.GetBytes(name)))}";
    }

    static bool IsProviders(string token) => token.Split('.') is [var name, var mark]
        && CryptographicOperations.FixedTimeEquals(Encoding.UTF8.GetBytes(mark), Encoding.UTF8.GetBytes(Convert.ToHexStringLower(HMACSHA256.HashData(ProviderKey, Encoding.UTF8.GetBytes(name)))));

    static string Key(string kind, string handle) => $"{kind}:{handle}";

    void LinkTo(Player player, string kind, string handle, string password)
    {
        // Only an email account gets a password hash. GoodPassword throws before Add is called, so
        // a short password stores no account.
        _store.Add(Key(kind, handle), new Account { player = player.id, hash = kind == "email" ? Hash(GoodPassword(password)) : "" });
        if (kind == "email") player.email = handle;
        else player.google = handle;
        player.guest = false;
    }

    Player NewPlayer()
    {
        var number = ++Everyone.players;
        // LastKey must be read before anything else is added to the store. The displayID spreads
        // neighbouring numbers: player 1 gets 107919, player 2 gets 115838, and player 114 wraps
        // round to 102766.
        var player = _store.Add(NewId(), new Player());
        (player.id, player.playerID, player.displayID) = (LastKey, $"P{number:000000}", $"{100000 + number * 7919 % 900000}");
        var start = world["items"]["start"]!;
        Give(player, WorldData.Amounts(start["items"]));
        // The key is "row,column", which Whole splits at the comma again: the fourth item lies at
        // "0,3".
        foreach (var (slot, item) in start.Texts("hotbar").Index()) player.hotbar[$"0,{slot}"] = item;
        // MostHealth reads this entry without a check, so a player must not be without it.
        player.stats["hp"] = new() { value = start["hp"].Int("base") };
        foreach (var gift in start.List("gifts")) player.gifts.Add(new() { id = NewId(), name = gift.Text("name"), zh = gift.Text("zh"), en = gift.Text("en"), rewards = WorldData.Amounts(gift["rewards"]), until = Now.AddDays(gift.Int("days")) });
        Settle(player);
        return player;
    }

    string LastKey => _store.lastAdded;

    JsonNode SignIn(Player player)
    {
        var token = Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(24));
        // The store keeps only the hash of the token, so the token itself is known just from this
        // answer. Sessions on other devices are left as they are.
        _store.Add(SessionKey(token), new Session { player = player.id, since = Now });
        return Whole(player, token);
    }

    /// <summary>
    /// No salt here, unlike in Hash: the same token must give the same key each time, or the
    /// session could not be found.
    /// </summary>
    static string SessionKey(string token) => Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(token)));

    internal Player? PlayerOf(string? token)
        => token is { Length: > 0 } && _store.Find<Session>(SessionKey(token)) is { } session && _store.Find<Player>(session.player) is { off: false } player ? player : null;

    // ---- passwords and codes

    static string GoodPassword(string password) => password.Length >= 6 ? password : throw new Refused("weak_password", "密碼最少要有 6 個字。", "A password has at least 6 letters.");

    static string Hash(string password)
    {
        // A new salt each time gives equal passwords different hashes. It is stored in front of
        // the key, as "salt:key" in hex. Fits must use the same rounds, algorithm and length, and
        // changing them shuts out the passwords already stored.
        var salt = RandomNumberGenerator.GetBytes(16);
        return $"{Convert.ToHexString(salt)}:{Convert.ToHexString(Rfc2898DeriveBytes.Pbkdf2(password, salt, 100_000, HashAlgorithmName.SHA256, 32))}";
    }

    static bool Fits(string password, string hash) => hash.Split(':') is [var salt, var key]
        && CryptographicOperations.FixedTimeEquals(Convert.FromHexString(key), Rfc2898DeriveBytes.Pbkdf2(password, Convert.FromHexString(salt), 100_000, HashAlgorithmName.SHA256, 32));

    /// <summary>There is no mail and no telephone here: the log is the postman.</summary>
    void SendCode(string id, string to)
    {
        // The upper bound is exclusive, so codes run from 000000 to 999999. They are kept and
        // compared as text, with their zeros: 42 becomes "000042".
        var code = RandomNumberGenerator.GetInt32(1_000_000).ToString("000000");
        _store.Add(id, new Code { code = code, at = Now, about = to });
        options.log($"To {to}: your Streetlore code is {code}");
    }

    Code UseCode(string id, string given, bool forget)
    {
        var wrong = new Refused("wrong_code", "驗證碼不對。", "That code is not right.");
        // A missing, used, overguessed or outdated code is refused just like a wrong one. At
        // exactly ten minutes a code still passes.
        if (_store.Find<Code>(id) is not { code: not "" } sent || sent.tries >= MostGuesses || (Now - sent.at).TotalMinutes > CodeMinutes) throw wrong;
        if (sent.code != given)
        {
            Guessed(id);
            throw wrong;
        }
        if (forget) sent.code = "";
        return sent;
    }

    JsonNode Checked(Ask ask, bool forget, Action<Account> then)
    {
        var email = ask.Text("email").Trim().ToLowerInvariant();
        // Age is looked at first because UseCode would call an old code wrong, and the client is
        // to learn that it has expired. Where there is no code at all, UseCode refuses.
        var isOld = _store.Find<Code>("mail:" + email) is { } sent && (Now - sent.at).TotalMinutes > CodeMinutes;
        if (isOld) return new JsonObject { ["success"] = false, ["expired"] = true };
        UseCode("mail:" + email, ask.Text("code"), forget);
        // The account is there because a "mail:" code is only sent to an address that has one.
        // UseCode throws on a wrong code, so the change is not reached without the right one.
        then(_store.Find<Account>(Key("email", email))!);
        return new JsonObject { ["success"] = true, ["expired"] = false };
    }

    /// <summary>A wrong guess counts although its call is refused, and with it undone.</summary>
    void Guessed(string id) => _store.Afterwards(() => _store.Find<Code>(id)!.tries++);

    // ---- the whole player, as clients keep it

    JsonObject Whole(Player player, string? token = null)
    {
        // Comes before anything is read, so that the answer shows the player as Settle leaves
        // them.
        Settle(player);
        var whole = new JsonObject
        {
            ["player"] = new JsonObject
            {
                ["_id"] = player.id, ["playerID"] = player.playerID, ["displayID"] = player.displayID, ["name"] = player.name, ["gender"] = player.gender, ["profileImage"] = player.picture, ["level"] = 1, ["reputation"] = 0,
                ["email"] = player.email, ["phone"] = player.phone, ["verified"] = player.verified, ["status"] = 1, ["lastLogin"] = Now.Mark(), ["tutorialLevel"] = player.tutorialLevel,
                ["linkages"] = new JsonObject { ["guest"] = player.guest ? 1 : 0, ["email"] = player.email, ["google"] = player.google, ["fb"] = "", ["apple"] = "" },
                ["tutorialData"] = new JsonObject(player.tutorials.Select(entry => KeyValuePair.Create(entry.Key, (JsonNode?)entry.Value))),
            },
            ["inventory"] = player.items.Select(entry => (JsonNode)new JsonObject
            {
                ["_id"] = entry.Value.entry, ["itemID"] = WorldData.Id(entry.Key), ["playerID"] = player.playerID, ["count"] = entry.Value.count, ["unavailableCount"] = entry.Value.away, ["equipped"] = false, ["shortcutPos"] = 0,
            }).ToArray(),
            ["hotbar"] = player.hotbar.Select(slot => (JsonNode)new JsonObject { ["row"] = int.Parse(slot.Key.Split(',')[0]), ["column"] = int.Parse(slot.Key.Split(',')[1]), ["itemID"] = WorldData.Id(slot.Value) }).ToArray(),
            ["stats"] = player.stats.Select(stat => (JsonNode)new JsonObject { ["_id"] = $"{player.id}-{stat.Key}", ["playerID"] = player.playerID, ["statName"] = stat.Key, ["currentVal"] = stat.Value.value, ["points"] = stat.Value.points }).ToArray(),
            ["coupons"] = Coupons(player), ["memberships"] = player.partners.Select(partner => (JsonNode)new JsonObject { ["_id"] = $"{player.id}-{partner}", ["merchantID"] = "merchant-" + partner, ["playerID"] = player.playerID, ["referral"] = 0 }).ToArray(),
            ["citizens"] = Citizens(player), ["wallets"] = player.wallets.Select(wallet => (JsonNode)new JsonObject { ["_id"] = wallet.id, ["address"] = wallet.address, ["type"] = "metamask" }).ToArray(),
            ["mapTreasure"] = Treasures(player),
        };
        // Only Register and Login pass a token; other answers leave both keys out.
        if (token is not null) (whole["token"], whole["userToken"]) = (token, token);
        return whole;
    }

    /// <summary>
    /// With a base of 100, a multiplier of 10 and 3 points this gives 130.
    /// </summary>
    int MostHealth(Player player) => world["items"]["start"]!["hp"].Int("base") + world["items"]["start"]!["hp"].Int("multiplier") * player.stats["hp"].points;
}
