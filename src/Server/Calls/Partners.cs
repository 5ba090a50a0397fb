/*
 * Keeps a player's memberships and the notes that partners store. Partners() registers the routes:
 * a login and a referral both end in Join, while records are written by Note and read back by
 * Notes. Referral rewards travel as gifts that Thank adds to the player. Keys in player.done see
 * to it that a referral and a filled-in form pay once per player.
 */
namespace Streetlore.Server;

// Memberships, and what partners write down about a player.
partial class Calls
{
    const int MostNotes = 200, MostThanks = 10;

    void Partners()
    {
        On("POST /merchants/loginMembership", ask =>
        {
            if (ask.Text("loginName").Trim() == "" || ask.Text("password") == "")
                throw new Refused("wrong_login", "會員帳戶或密碼不對。", "Wrong member name or password.");
            return Join(ask.player, ask.Text("merchantName"));
        });
        On("POST /merchants/merchantReferral", ask =>
        {
            var partner = ask.Text("merchantName");
            var code = ask.Text("referralCode").Trim();
            if (world.Coupons.referrals.Find(known => known.partner == partner) is not { } referral) throw NotHere;
            // Asked here but marked only after the code has passed, so a mistyped code does not
            // use up the player's one referral for this partner.
            if (ask.player.done.Contains(Referral(partner)))
                throw new Refused("already_referred", "你已經輸入過推薦碼了。", "You have entered a code already.");
            // A neighbour's code is good too: then the player is thanked, and there is no friend
            // to thank.
            var friend = FriendAt(ask.player, code);
            if (friend is null && NeighbourAt(code) is null)
                throw new Refused("wrong_code", "這不是朋友的小屋代碼。", "That is not the code of a friend's home.");
            ask.player.done.Add(Referral(partner));
            Thank(ask.player, referral);
            // The comparison sees the count before this guest: 0 to 9 bring the friend a gift, the
            // eleventh guest of the day finds 10 and brings none. The guest's own gift does not
            // depend on it.
            if (friend is not null && Today(friend, "referral").total++ < MostThanks) Thank(friend, referral);     // a hundred guests may be one person
            return Join(ask.player, partner);
        });
        On("POST /merchants/savePlayerRecord", ask =>
        {
            var vote = world.Campaigns.vote;
            // Only the vote's own record name draws on the daily allowance, and before Note, so an
            // exception in Use leaves nothing written.
            if (ask.Text("recordName") == vote.name) Use(ask.player, "vote", world.PerDay("vote"), vote.voted.zh, vote.voted.en);
            Note(ask.player, ask.Text("merchantID"), ask.Text("recordName"), ask.Text("recordVal"),
                ask.body["recordData"].Text("timeStamp"));
            return null;
        });
        On("GET /merchants/playerRecords", ask => new
        {
            records = Notes(ask.player, ask.Query("merchantID"), ask.Query("recordName")).Select(note => new
            {
                _id = note.id,
                ask.player.playerID,
                note.name,
                merchantID = note.partner,
                recordVal = note.value,
                data = new { timeStamp = note.day },
            }),
        });
        On("POST /merchants/saveRecord", ask =>
        {
            if (ask.Text("info").Trim() == "") throw new Refused("nothing_written", "請先填寫號碼。", "Please fill it in first.");
            var (partner, record) = (ask.Text("merchantID"), ask.Text("recordName"));
            // The earlier entry under this name goes first, so a correction replaces it instead of
            // standing beside it.
            ask.player.notes.RemoveAll(note => note.partner == partner && note.name == "own:" + record);
            Note(ask.player, partner, "own:" + record, ask.Text("info"));
            var form = world.Campaigns.pages.SelectMany(page => page.pages.Concat(page.blocks)).Select(block => block.member)
                .FirstOrDefault(member => member?.partner == partner && member.record == record);
            // Without a matching form nothing is marked as done. With one, the first save pays and
            // later ones only change the text.
            return form is not null && ask.player.done.Add($"record:{partner}:{record}")
                ? Give(ask.player, form.rewards).FirstOrDefault() : null;
        });
        On("GET /merchants/record", ask =>
        {
            var note = Notes(ask.player, ask.Query("merchantID"), "own:" + ask.Query("recordName")).LastOrDefault();
            return new
            {
                record = note is null ? null : new
                {
                    valid = true,
                    _id = note.id,
                    name = ask.Query("recordName"),
                    info = note.value,
                    merchantID = note.partner,
                    ask.player.playerID,
                },
            };
        });
    }

    static string Referral(string partner) => "referral:" + partner;

    /// <summary>The other player who lives behind this code.</summary>
    Player? FriendAt(Player player, string code)
    {
        // Gives null unless the owner is not off, is somebody else and has a room with this code;
        // only then is the full player fetched from the store.
        var owner = _store.Crowd.OwnerOf(code);
        var isHome = owner is { off: false } && owner.id != player.id && owner.rooms.Exists(room => IsSame(room.code, code));
        return isHome ? _store.Find<Player>(owner!.id) : null;
    }

    /// <summary>By post, since the friend is elsewhere.</summary>
    void Thank(Player player, Referral referral)
    {
        var words = referral.gift.Both();
        // The rewards are copied, because claiming removes them from the gift one by one; a shared
        // dictionary would be emptied for everybody after.
        player.gifts.Add(new()
        {
            id = NewId(),
            name = "referral",
            zh = words.zh,
            en = words.en,
            rewards = new(referral.rewards),
            until = Now.AddDays(30),
        });
    }

    object? Join(Player player, string partner)
    {
        // Stores the name of the partner that was looked up; missions for members check this same
        // collection.
        player.partners.Add(world.Partner(partner).name);
        return null;
    }

    /// <param name="day">Where the player is it may be another one than in the city.</param>
    void Note(Player player, string partner, string name, string value, string day = "")
    {
        player.notes.Add(new()
        {
            id = NewId(),
            partner = Short(partner),
            name = Short(name),
            value = Short(value, 1000),
            day = day == "" ? CityTime.ToString("yyyy-MM-dd") : Short(day),
        });
        // One in, one out: the 201st note pushes out the oldest, whichever partner it belongs to,
        // even something the player filled in.
        if (player.notes.Count > MostNotes) player.notes.RemoveAt(0);
    }

    static List<Player.Note> Notes(Player player, string partner, string name)
        => player.notes.FindAll(note => note.partner == partner && note.name == name);
}
