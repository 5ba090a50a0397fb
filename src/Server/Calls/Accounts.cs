/*
 * Maps requests for registering, signing in, linking, profiles and start-up data to handlers, and
 * keeps sessions and uploaded pictures. An Account is stored under a key such as "google:" plus
 * the person and points to a Player; a Session is stored under a digest of its token and points
 * there too. Slow password work runs in HashPassword or CheckPassword ahead of the handler, which
 * then reads and changes the store. Register and Login end in SignIn, which makes a token, or in
 * ComeIn, which brings the player up to date. Later requests find their player through PlayerOf,
 * and Sweep clears out what has expired.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Who is who: signing in, and what a player tells about themselves.
partial class Calls
{
    const int MostWrong = 10, SessionDays = 180;
    static readonly TimeSpan WrongFor = TimeSpan.FromMinutes(15);

    void Accounts()
    {
        // HashPassword leaves its result in ask.hash, from where LinkTo takes it into the new
        // account.
        OnOpen("POST /qimapi/register", Register, HashPassword);
        OnOpen("POST /qimapi/login", Login, CheckPassword);
        On("POST /qimapi/createPlayer", ask =>
        {
            ask.player.name = CleanName(ask.Text("name"));
            ask.player.gender = ask.Text("gender") == "female" ? "female" : "male";
            if (ask.Text("profileImage") is { Length: > 0 } picture) ask.player.picture = OwnPicture(picture);
            return Whole(ask.player, ask.language);
        });
        On("GET /players/profile", ask => ask.Query("fields") == "mapTreasure"
            ? new { mapTreasure = OwnTreasures(ask.player) }
            : Whole(ask.player, ask.language));
        On("PUT /players/editProfile", ask =>
        {
            // An empty or missing name leaves the old one. The removal flag is looked at last, so
            // it wins over a picture in the same request.
            if (ask.Text("name") is { Length: > 0 } name) ask.player.name = CleanName(name);
            if (ask.Text("profileImage") is { Length: > 0 } picture) ask.player.picture = OwnPicture(picture);
            if (ask.body.Flag("removeProfileImg")) ask.player.picture = "";
            return null;
        });
        On("POST /qimapi/updatePlayerTutorialLevel", ask =>
        {
            Learn(ask.player, ask.body["tutorialData"] as JsonObject);
            return null;
        });
        On("POST /qimapi/updatePushToken", _ => null);              // nothing is pushed from here
        On("POST /qimapi/disableAccount", ask =>
        {
            // The accounts must go before the next lines empty the fields, because Handles builds
            // their keys from those fields. Sessions may stay behind: PlayerOf turns away a player
            // who is off.
            foreach (var handle in Handles(ask.player)) _store.Remove<Account>(handle);
            ask.player.off = true;
            ask.player.email = ask.player.google = ask.player.apple = ask.player.phone = ask.player.hkid = ask.player.picture = "";
            return null;
        });
        On("POST /qimapi/link", Link, HashPassword);
        Codes();

        // what the game asks for when it starts
        OnOpen("GET /utility/now", _ => new { now = CityTime });
        OnOpen("GET /qimapi/gameData", _ => world.gameData);
        OnOpen("GET /qimapi/appConfig", _ => world.AppConfigs());
        OnOpen("GET /game/gameConfig", ask => GameConfigs(ask.language, ask.player.tutorials));
    }

    /// <summary>
    /// The outlook is worked out by the first call and shared by later ones while _outlook is set;
    /// language and lessons differ from call to call.
    /// </summary>
    object GameConfigs(string language, Dictionary<string, int> heard)
        => new { gameConfigs = world.GameConfigs(address, Now, _outlook ??= Outlook(), language, heard) };
    /// <summary>
    /// The bytes are thrown away. What counts is what the work leaves behind, such as a filled
    /// _outlook, so that the first player need not wait for it.
    /// </summary>
    internal Task Prepare() => Task.WhenAll(Task.Run(() => _store.Do(() => Wire.Bytes(GameConfigs("zh", [])))), Task.Run(() => world.gameData));

    static string CleanName(string name)
    {
        // Put into one line first, so the limit applies to what is kept. Length counts UTF-16
        // units: many an emoji takes two of the 24.
        name = InOneLine(name);
        return name.Length is > 0 and <= 24 ? name : throw new Refused("wrong_name", "名字要有 1 至 24 個字。", "A name has 1 to 24 letters.");
    }

    /// <summary>
    /// Others see it too, so it must be one that was sent here. It is kept without our address, which may be another one
    /// tomorrow.
    /// </summary>
    string OwnPicture(string url)
    {
        const string Pictures = "/pictures/";
        // Only the path counts, whatever the host, and a query is dropped. A full URL with the
        // path /pictures/a.jpg is kept as "/pictures/a.jpg", provided the store has a.jpg.
        var path = Uri.TryCreate(url, UriKind.Absolute, out var uri) ? uri.AbsolutePath : "";
        var isOurs = path.StartsWith(Pictures, StringComparison.Ordinal) && _store.HasFile(path[Pictures.Length..]);
        return isOurs ? path : throw new Refused("wrong_picture", "這張照片用不了。", "This picture cannot be used.");
    }

    /// <summary>
    /// Turns what OwnPicture kept back into a full URL. An empty picture, or one that is a full URL
    /// already, passes unchanged.
    /// </summary>
    string Url(string picture) => picture.StartsWith('/') ? address + picture : picture;

    /// <summary>Nobody is sent back to a lesson that they have had.</summary>
    static void Learn(Player player, JsonObject? levels)
    {
        // The names come from the client, so their length and number are limited. With 200 screens
        // known, a new one is passed over, while a known one can still rise: level 3 stays 3 when
        // 2 is sent, and becomes 5 when 5 is sent.
        foreach (var (screen, _) in levels ?? [])
            if (screen.Length <= 60 && (player.tutorials.Count < 200 || player.tutorials.ContainsKey(screen)))
                player.tutorials[screen] = Math.Max(player.tutorials.GetValueOrDefault(screen), levels.Int(screen));
    }

    // ---- in

    static async Task<Ask> HashPassword(Ask ask)
        => ask.Text("type") != "email" ? ask : ask with { hash = await Task.Run(() => Passwords.Hash(GoodPassword(ask))) };
    /// <summary>
    /// Called inside HashPassword's task, so a refusal comes out of its await before any player or
    /// account is made.
    /// </summary>
    static string GoodPassword(Ask ask)
        => ask.Text("password") is { Length: >= 6 and <= 200 } password
            ? password : throw new Refused("weak_password", "密碼至少要有 6 個字。", "A password has at least 6 letters.");

    async Task<Ask> CheckPassword(Ask ask)
    {
        if (ask.Text("type") != "email") return ask;
        var key = Handle(ask);
        // Only the lookup happens within the store; the slow comparison follows outside, so that
        // others need not wait for it. The answer is the hash that fitted rather than a yes, which
        // lets Login notice if the account has changed in between.
        var hash = await _store.Do(() =>
        {
            var account = _store.Find<Account>(key);
            StopGuessing(account);
            return account?.hash;
        });
        return await Task.Run(() => Passwords.Fits(ask.Text("password"), hash)) ? ask with { fits = hash! } : ask;
    }

    void StopGuessing(Account? account)
    {
        // An unknown account passes, since null >= 10 is false. A try refused here is not counted,
        // so the wait ends 15 minutes after the last counted one.
        if (account?.wrong >= MostWrong && IsWithin(WrongFor, account.wrongAt))
            throw new Refused("too_many_tries", "試得太多了，請過一會兒再來。", "Too many tries. Please come back in a while.");
    }

    object Register(Ask ask)
    {
        // Must come before UseUpSeal: a repeated request carries the same seal, which its first
        // arrival has used up, and would be refused.
        if (FirstArrival(ask) is { } known) return SignIn(known, ask.language);
        UseUpSeal(ask);
        // A guest gets a player but no Account, so the session token is their only way back.
        var isGuest = ask.Text("type") == "";
        if (!isGuest && _store.Find<Account>(Handle(ask)) is not null)
            throw new Refused("account_exists", "這個帳戶已經註冊了。", "There is an account for this already.");
        var player = NewPlayer();
        RememberArrival(ask, player);
        if (!isGuest) LinkTo(player, ask);
        return SignIn(player, ask.language);
    }

    object Login(Ask ask)
    {
        // The token stays the same and no new session is made.
        if (ask.Text("type") == "")                         // with the token alone
            return ask.player.id != "" ? ComeIn(ask.player, ask.language, ask.token)
                : throw new Refused("invalid_token", "請重新登入。", "Please sign in again.");
        var key = Handle(ask);
        var isEmail = ask.Text("type") == "email";
        var account = _store.Find<Account>(key);
        if (isEmail) StopGuessing(account);                 // a hundred guesses at once were all let in before the first was counted
        // An unknown address and a wrong password get the same answer.
        if (isEmail && (account is null || ask.fits != account.hash))
        {
            // Nine wrong tries up to 12:00 and one more at 12:14 make ten, which closes the
            // account until 12:29. Had the tenth come at 12:16, the count would have begun again
            // at 1. The count has to outlive the refusal below, hence leavesItsMark.
            if (account is not null) (account.wrong, account.wrongAt) = (IsWithin(WrongFor, account.wrongAt) ? account.wrong + 1 : 1, Now);
            throw new Refused("wrong_login", "電郵或密碼不對。", "Wrong address or password.") { leavesItsMark = true };
        }
        if (!isEmail) return ComeFromProvider(ask, account);
        account!.wrong = 0;
        return SignIn(_store.Find<Player>(account.player) ?? BeginAnew(account, key), ask.language);
    }

    object ComeFromProvider(Ask ask, Account? account)
    {
        if (FirstArrival(ask) is { } known) return SignIn(known, ask.language);
        UseUpSeal(ask);
        // Somebody new needs no registration first: their player and account are made here.
        var player = account is null ? NewPlayer() : _store.Find<Player>(account.player) ?? BeginAnew(account, Handle(ask));
        if (account is null) LinkTo(player, ask);
        RememberArrival(ask, player);
        return SignIn(player, ask.language);
    }

    /// <summary>What somebody had can't be read any more; they still have their way in.</summary>
    Player BeginAnew(Account account, string key)
    {
        var player = NewPlayer();
        // Both directions have to be set: the account names the player, and Name writes the
        // address into the player, where Handles looks for it. The account's hash stays, so the
        // old password still fits.
        account.player = player.id;
        Name(player, key);
        return player;
    }

    object? Link(Ask ask)
    {
        UseUpSeal(ask);
        // Handle refuses an empty type, so there is no linking as a guest. Linking one's own
        // account again succeeds and changes nothing, not even the password.
        var known = _store.Find<Account>(Handle(ask));
        if (known is not null && known.player != ask.player.id)
            throw new Refused("already_linked", "這個帳戶已經有人用了。", "Somebody uses this account already.");
        if (known is null) LinkTo(ask.player, ask);
        return null;
    }

    /// <summary>How somebody signs in: an address of their own, or whom a provider's page has let in.</summary>
    static string Handle(Ask ask)
    {
        // The result is the key of the Account and must be the same at each sign-in. Addresses are
        // therefore trimmed and put in lower case, and for a provider the person inside the seal
        // counts, not the seal itself.
        var (kind, handle) = (ask.Text("type"), ask.Text("handle").Trim());
        if (kind == "email")
            return IsAddress(handle) ? $"email:{handle.ToLowerInvariant()}"
                : throw new Refused("wrong_email", "電郵地址不對。", "That address does not look right.");
        if (kind is "google" or "apple" && Passwords.Unseal(kind, handle) is { } person) return $"{kind}:{person}";
        throw new Refused("wrong_login", "登入沒有成功。", "Signing in did not work.");
    }

    /// <summary>What a provider's page has confirmed opens an account once: it stays behind in the browser's history.</summary>
    void UseUpSeal(Ask ask)
    {
        // IsFirstUse also marks the seal as used, so it may run only once for a request. It is
        // trimmed as in Handle; otherwise an added space would make a used seal look new.
        if (ask.Text("type") is "" or "email" || IsFirstUse(ask.Text("handle").Trim())) return;
        throw new Refused("wrong_login", "登入沒有成功。", "Signing in did not work.");
    }

    bool IsFirstUse(string seal)
    {
        var id = "seal/" + Passwords.OfToken(seal);
        if (_store.Find<Once>(id) is not null) return false;
        _store.Add(id, new Once { at = Now });
        return true;
    }

    static bool IsAddress(string text)
        => text.Length <= 200 && text.Split('@') is [{ Length: > 0 }, { Length: > 2 } host] && host.Contains('.')
            && !text.Any(letter => char.IsWhiteSpace(letter) || char.IsControl(letter));

    /// <summary>
    /// These keys must be spelled as Handle spells them, or disableAccount would miss accounts and
    /// LinkTo would allow a second one of a kind.
    /// </summary>
    static IEnumerable<string> Handles(Player player)
    {
        if (player.email != "") yield return $"email:{player.email}";
        if (player.google != "") yield return $"google:{player.google}";
        if (player.apple != "") yield return $"apple:{player.apple}";
    }

    void LinkTo(Player player, Ask ask)
    {
        // Callers have made sure that the key is free. Here only the kind before the colon is
        // compared, so a player has at most one account of each.
        var key = Handle(ask);
        if (player.off || Handles(player).Any(own => own.Split(':')[0] == key.Split(':')[0]))
            throw new Refused("already_linked", "你已經連結了一個這樣的帳戶。", "You have linked an account of this kind already.");
        _store.Add(key, new Account { player = player.id, hash = key.StartsWith("email:") ? ask.hash : "" });
        Name(player, key);
    }

    static void Name(Player player, string key)
    {
        // Cut at the first colon only, so a person's id may contain others. Handle makes just
        // three kinds, which leaves apple for the last branch.
        var person = key[(key.IndexOf(':') + 1)..];
        if (key.StartsWith("email:")) player.email = person;
        else if (key.StartsWith("google:")) player.google = person;
        else player.apple = person;
    }

    Player NewPlayer()
    {
        var id = NewId();
        var number = ++Everyone.players;
        // Number 200 becomes P000200 and, from 200 * 7919 = 1,583,800, which leaves 683,800, the
        // displayID 783800. As 7919 shares no factor with 900,000, a displayID comes back only
        // after 900,000 players; the L keeps the product from overflowing an int.
        var player = _store.Add(id, new Player
        {
            id = id,
            playerID = $"P{number:000000}",
            displayID = $"{100_000 + number * 7919L % 900_000}",
        });
        var start = world.Items.start;
        Give(player, start.items);
        foreach (var (column, item) in start.hotbar.Index()) player.hotbar[$"0,{column}"] = item;
        player.stats["hp"] = new() { value = world.Skill("hp").@base };
        foreach (var gift in start.gifts)
        {
            // With mornings 2 and days 3, a gift opens at midnight two days from today and closes
            // three days after that. Without mornings it opens at once.
            var from = gift.mornings is { } mornings ? Now.Date.AddDays(mornings) : Now;
            player.gifts.Add(new()
            {
                id = NewId(),
                name = gift.name,
                zh = gift.zh,
                en = gift.en,
                rewards = new(gift.rewards),
                from = from,
                until = from.AddDays(gift.days),
            });
        }
        MoveIn(player);
        return player;
    }

    object SignIn(Player player, string language)
    {
        var token = Passwords.NewToken();
        // The store gets only the digest; the token itself goes to the player. Earlier sessions
        // stay, so signing in on one device does not end another's.
        _store.Add(Passwords.OfToken(token), new Session { player = player.id, last = Now });
        return ComeIn(player, language, token);
    }

    /// <summary>
    /// What has changed in the world since somebody moved in: tools that have joined the first bag are theirs, too, since the stages
    /// count on them, and clubs keep their members when they get another name.
    /// </summary>
    object ComeIn(Player player, string language, string token)
    {
        foreach (var partner in world.Coupons.partners)
            if (partner.once != "" && player.partners.Remove(partner.once)) player.partners.Add(partner.name);
        foreach (var (name, count) in world.Items.start.items)
        {
            // everHeld remembers what has left the bag as well, so nothing is handed out twice
            // however often somebody comes in.
            if (!world.IsItem(name) || !world.Item(name).endless || player.everHeld.ContainsKey(name)) continue;
            Give(player, name, count);
        }
        return Whole(player, language, token);
    }

    /// <summary>Nobody has used it for long. A guest's never ends, for there is no other way back to what they have.</summary>
    bool IsOver(Session session)
        => (Now - session.last).TotalDays > SessionDays && _store.Find<Player>(session.player) is not { isGuest: true, off: false };

    /// <summary>Whose session it is.</summary>
    Player? PlayerOf(string token)
    {
        // An empty token, an unknown or expired session and a disabled player all give null.
        // Looking does not prolong the session; Prolong does that.
        if (token == "" || _store.Find<Session>(Passwords.OfToken(token)) is not { } session || IsOver(session)) return null;
        return _store.Find<Player>(session.player) is { off: false } player ? player : null;
    }

    /// <summary>Once a day, together with what the player has done: who only looks needs no disk.</summary>
    void Prolong(string token)
    {
        if (_store.Find<Session>(Passwords.OfToken(token)) is { } session && !IsWithin(TimeSpan.FromDays(1), session.last))
            session.last = Now;
    }

    /// <summary>Throws away what nobody can use any more. Where the disk takes nothing, it stays for another day.</summary>
    internal void Sweep()
    {
        // Waits for the store on the calling thread. GetResult throws the exception itself, where
        // Wait would wrap it in an AggregateException that the catch below does not match.
        try { _store.Do(ForgetOld).GetAwaiter().GetResult(); }
        catch (System.Data.Common.DbException e) { options.log($"Nothing old could be thrown away: {e.Message}"); }
    }

    bool ForgetOld()
    {
        foreach (var session in _store.Keys<Session>(IsOver)) _store.Remove<Session>(session);
        foreach (var code in _store.Keys<Code>(code => (Now - code.at).TotalDays > 1)) _store.Remove<Code>(code);
        // A used seal is remembered for as many days as replies are.
        foreach (var once in _store.Keys<Once>(once => (Now - once.at).TotalDays > ReplyDays)) _store.Remove<Once>(once);
        _store.ForgetReplies(Morning(Now) - ReplyDays);
        return true;
    }

    // ---- pictures that players send

    internal byte[]? Picture(string name) => _store.File(name);

    internal async Task<bool> KeepPicture(string token, string name, byte[] bytes)
    {
        // Whose token it is and the daily count are settled within the store, the writing of the
        // file after it. A picture that is there already costs nothing of the day's number. False
        // means that the token belongs to nobody.
        var isKnown = await _store.Do(() =>
        {
            if (PlayerOf(token) is not { } player) return false;
            if (_store.HasFile(name)) return true;
            Use(player, "upload", world.PerDay("upload"), "今天的照片夠多了，明天再來。", "That's enough pictures for today.");
            return true;
        });
        if (isKnown) await _store.KeepFile(name, bytes);
        return isKnown;
    }
}
