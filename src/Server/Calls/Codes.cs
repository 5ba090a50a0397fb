/*
 * Sends six-digit codes and checks them when they come back, to verify a signed-in player's
 * telephone or to let somebody without a session set a new password. SendCode stores a Code under
 * "sms:" and the player's id, or "mail:" and the address, and UseCode checks what is given against
 * it. For a password the calls go request, verify, update; the code outlives verify because update
 * checks it again.
 */
using System.Security.Cryptography;

namespace Streetlore.Server;

// Codes that prove who reads a mailbox or holds a telephone.
partial class Calls
{
    const int MostGuesses = 5, CodesADay = 10;
    static readonly TimeSpan CodeLasts = TimeSpan.FromMinutes(10), Cooldown = TimeSpan.FromSeconds(30);
    static readonly Both NoMoreCodes = new("今天的驗證碼用完了，請明天再試。", "No more codes today. Please try again tomorrow.");
    /// <summary>
    /// UseCode counts a wrong try just before it throws this. The flag is there because that count
    /// has to outlast the refused call, or MostGuesses would limit nothing.
    /// </summary>
    static Refused WrongCode => new("wrong_code", "驗證碼不對，或者已經過期。", "That code is wrong, or too old.") { leavesItsMark = true };

    void Codes()
    {
        On("POST /qimapi/verify", ask =>
        {
            // "+1 (23) 45 678" becomes "+12345678", nine characters with the plus, and passes. A
            // number refused here does not use up one of the day's codes.
            var phone = string.Concat(ask.Text("phone").Where(letter => char.IsAsciiDigit(letter) || letter == '+'));
            if (phone.Length is < 8 or > 16) throw new Refused("wrong_phone", "電話號碼不對。", "That phone number does not look right.");
            Use(ask.player, "sms", CodesADay, NoMoreCodes.zh, NoMoreCodes.en);
            SendCode("sms:" + ask.player.id, phone, ask.Text("hkid") is { Length: <= 8 } hkid ? hkid : "", ask.language);
            return null;
        });
        On("POST /qimapi/otp", ask =>
        {
            var sent = UseCode("sms:" + ask.player.id, ask.Text("code"));
            _store.Remove<Code>("sms:" + ask.player.id);
            // The number is the one the code was sent to, not one from this request, so a player
            // can't prove one telephone and enter another.
            ask.player.phone = sent.about;
            ask.player.hkid = sent.more;
            ask.player.verified = true;
            return null;
        });
        OnOpen("POST /reset-password/request", ask =>
        {
            var email = AddressOf(ask);
            if (!IsAddress(email)) throw new Refused("wrong_email", "電郵地址不對。", "That address does not look right.");
            var isCooling = _store.Find<Code>("mail:" + email) is { } last && IsWithin(Cooldown, last.at);
            if (!isCooling) SendMailCode(email, ask.language);
            return new { success = !isCooling, cooldown = isCooling };          // the same whether anybody has this address
        });
        OnOpen("POST /reset-password/verify", ask =>
        {
            var id = "mail:" + AddressOf(ask);
            // An old code is told apart from a wrong one here, and costs no try.
            if (_store.Find<Code>(id) is { } sent && !IsWithin(CodeLasts, sent.at)) return new { success = false, expired = true };
            UseCode(id, ask.Text("code"));
            return new { success = true, expired = false };
        });
        OnOpen("POST /reset-password/update", ask =>
        {
            var email = AddressOf(ask);
            UseCode("mail:" + email, ask.Text("code"));
            var account = _store.Find<Account>("email:" + email) ?? throw WrongCode;        // closed since the code was sent
            // The hash was made by the function at the end of this registration, before the call
            // had its turn, so that slow work holds up no other call.
            account.hash = ask.hash;
            account.wrong = 0;
            _store.Remove<Code>("mail:" + email);
            foreach (var session in _store.Keys<Session>(session => session.player == account.player))
                _store.Remove<Session>(session);      // whoever knew the old one is out
            return new { success = true };
        }, async ask => ask with { hash = await Task.Run(() => Passwords.Hash(GoodPassword(ask))) });
    }

    /// <summary>
    /// Each code may be guessed a few times, so they have their number a day. An address without an account counts alike.
    /// </summary>
    void SendMailCode(string email, string language)
    {
        var id = "mail:" + email;
        // The day is the city's: a code sent at 15:50 by Now and the next at 16:10 fall on two
        // days, and the second is number 1 again.
        var number = _store.Find<Code>(id) is { } last && last.at.AddHours(8).Date == CityTime.Date ? last.number + 1 : 1;
        if (number > CodesADay) throw new Refused("limit_reached", NoMoreCodes.zh, NoMoreCodes.en);
        if (_store.Find<Account>("email:" + email) is not null) SendCode(id, email, "", language);
        else _store.Add(id, new Code { at = Now, tries = MostGuesses });
        // Set last, because SendCode replaces the whole record and the number with it.
        _store.Find<Code>(id)!.number = number;
    }

    static string AddressOf(Ask ask) => ask.Text("email").Trim().ToLowerInvariant();

    void SendCode(string id, string to, string more, string language)
    {
        // The draw runs from 0 to 999999 and is padded, so 42 is sent as 000042.
        var code = RandomNumberGenerator.GetInt32(1_000_000).ToString("000000");
        _store.Remove<Code>(id);
        _store.Add(id, new Code { code = code, at = Now, about = to, more = more });
        var letter = language == "en" ? $"To {to}: your Streetlore code is {code}" : $"給 {to}：你的 Streetlore 驗證碼是 {code}";
        (options.post ?? options.log)(letter);
    }

    /// <summary>
    /// Gives back the stored code but does not remove it; a caller that is done with it must.
    /// Missing, expired, used up and wrong all end in the same refusal. After five wrong tries even
    /// the right code fails, which is also how a record made with tries at MostGuesses can never
    /// fit.
    /// </summary>
    Code UseCode(string id, string given)
    {
        var sent = _store.Find<Code>(id);
        if (sent is not null && sent.tries < MostGuesses && IsWithin(CodeLasts, sent.at) && Passwords.Same(sent.code, given)) return sent;
        if (sent is not null) sent.tries++;
        throw WrongCode;
    }
}
