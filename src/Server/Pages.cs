/*
 * Serves small HTML pages outside the game and sends the player's answer back to it. TryAnswer
 * looks the path up in All. A GET goes to Show, which puts the query's values into hidden fields;
 * a form sent back goes to Back, which asks Refusal and builds a redirect carrying either error=
 * or token=. The entries in All are shared between requests, so what changes for one request is
 * changed on a copy.
 */
using System.Net;
using System.Security.Cryptography;
using Microsoft.Data.Sqlite;

namespace Streetlore.Server;

/// <summary>
/// Small pages in the player's browser that stand in for other companies: a provider's sign-in, a store's counter, a
/// wallet. Each can say yes, no, or fail.
/// </summary>
static class Pages
{
    /// <param name="Question">Asked beside an input; none where a yes is enough.</param>
    /// <param name="Text">What there is to read.</param>
    /// <param name="Sticker">A code for the game's scanner.</param>
    sealed record About(Both Title, Both? Question = null, Both? Yes = null, Both? Text = null, StickerCode? Sticker = null);

    static readonly Both SignIn = new("登入", "Sign in"), WhoAreYou = new("你是誰？", "Who are you?");

    /// <summary>
    /// Paths must match whole, letter case included. A Question adds an input and a Yes wraps the
    /// page in a form, so a page that wants an answer needs a Yes; the others are only read.
    /// </summary>
    static readonly Dictionary<string, About> All = new()
    {
        ["/signin/google"] = new(SignIn, WhoAreYou, SignIn),
        ["/signin/apple"] = new(SignIn, WhoAreYou, SignIn),
        ["/pay"] = new(new("櫃台", "The counter"), Yes: new("付款", "Pay with play money")),
        ["/wallet"] = new(new("錢包", "Wallet"), new("哪個錢包是你的？", "Which wallet is yours?"), new("連結", "Link")),
        ["/done"] = new(new("好了", "Done"), Text: new("回到遊戲吧。", "Back to the game.")),
        ["/terms"] = new(new("使用條款", "Terms"), Text: new(
            "好好玩，也讓別人好好玩。過馬路時看路，不看手機。",
            "Play, and let others play. Look at the road when you cross it, not at the phone.")),
        ["/privacy"] = new(new("私隱政策", "Privacy"), Text: new(
            "你在哪裡、你是誰，只有這個遊戲的伺服器知道，也不會告訴別人。",
            "Where you are and who you are is known to this game's server alone, and it tells nobody.")),
        ["/menu"] = new(new("今日菜單", "Today's menu"), Text: new("點心一籠，耐心兩籠。", "One basket of dumplings, two of patience.")),
        ["/neighbours"] = new(new("認識街坊", "Meet the neighbours"), Text: new(
            "新街坊常在合作商店門口等人。先打招呼，再問他們愛吃什麼。",
            "New neighbours like to wait at our partner shops. Say hello first, then ask what they like to eat.")),
        ["/town"] = new(new("@fireflybay", "@fireflybay"), Text: new(
            "今天的照片：一隻貓坐在一號電車的位子上，買了票。四百個街坊說早晨。",
            "Today's picture: a cat in a seat on tram Number One. It has a ticket. Four hundred neighbours say good morning.")),
        ["/invitation"] = new(new("一號電車的生日", "Number One's birthday"), Text: new(
            "三點切蛋糕。你的位子在第一排，蛋糕在第二排，所以請轉身。",
            "The cake is cut at three. You sit in the front row and the cake is in the second, so please turn round.")),
        ["/tickets/tram"] = new(new("電車票", "Tram ticket"), Text: new(
            "一程，目的地由電車決定。給司機看這一頁。",
            "One ride; the tram decides where. Show this page to the driver.")),
    };

    static readonly Both OpenBefore = new(
        "這一頁已經開過了，請從遊戲裡再開一次。",
        "This page was open before. Please open it from the game again.");

    static readonly Both StickerOfToday = new("今日貼紙：", "Today's sticker: "), HowToScan = new(
        "把它存成圖片，拖到遊戲的掃描頁上。",
        "Save it as a picture and drop it on the game's scanner.");

    static readonly Both Cancel = new("取消", "Cancel"), Fail = new("出錯", "Fail");

    /// <summary>A page that knows the player's language says only that.</summary>
    static string In(string language, Both text) => WebUtility.HtmlEncode(language switch
    {
        "zh" => text.zh,
        "en" => text.en,
        _ => text.zh == text.en ? text.zh : $"{text.zh} · {text.en}",
    });

    public static async Task<bool> TryAnswer(Calls calls, HttpContext context)
    {
        var path = context.Request.Path.Value ?? "";
        if (!All.TryGetValue(path, out var about)) return false;
        if (path == "/pay") about = about with { Text = calls.Offer(context.Request.Query["product"].ToString()) };
        if (path == "/town") about = about with { Sticker = calls.StickerOfToday };
        // Show makes hidden fields of these, which is how back, lang, user, product and ticket
        // reach Back and Refusal. A key given twice becomes one value joined by a comma.
        var carried = context.Request.Query.ToDictionary(entry => entry.Key, entry => entry.Value.ToString());
        if (context.Request.Method == "GET" && path == "/wallet")
            try
            {
                // The ticket returned here replaces the one in the address, and goes through the
                // form to LinkWallet. On null the page is rebuilt without Question and Yes, so it
                // has no form to send.
                if (await calls.OpenWallet(carried.GetValueOrDefault("ticket", "")) is { } ticket) carried["ticket"] = ticket;
                else about = new(about.Title, Text: OpenBefore);
            }
            catch (SqliteException e) { about = new(about.Title, Text: Store.WhyNot(e).words); }
        // A request that is neither a GET nor a form ends in false, and GameServer hands it to the
        // calls.
        if (context.Request.Method == "GET") await Show(context, about, carried);
        else if (context.Request.HasFormContentType)
            context.Response.Redirect(await Back(calls, path, await context.Request.ReadFormAsync()));
        else return false;
        return true;
    }

    /// <summary>Tickets have a number of their own, and invitations somebody's address.</summary>
    static string Owner(HttpContext context) => $"{context.Request.Path}" switch
    {
        "/tickets/tram" => $"{context.Request.Query["number"]}",
        "/invitation" => $"{context.Request.Query["for"]}",
        _ => "",
    };

    static Task Show(HttpContext context, About about, Dictionary<string, string> carriedOn)
    {
        var language = context.Request.Query["lang"].ToString();
        string Say(Both text) => In(language, text);
        // Attributes stand in single quotes; HtmlEncode escapes those too, so a value cannot end
        // its attribute early.
        static string Hidden(string name, string value)
            => $"<input type=hidden name='{WebUtility.HtmlEncode(name)}' value='{WebUtility.HtmlEncode(value)}'>";
        var body = about.Text is null ? "" : $"<p>{Say(about.Text)}</p>";
        if (Owner(context) is { Length: > 0 and < 100 } owner) body += $"<p class=own>{WebUtility.HtmlEncode(owner)}</p>";
        if (about.Sticker is { } sticker) body += $"""
            <p><img src='/stickers/{sticker.code}.png' width=200 height=200 alt=''>
            <p><b>{Say(StickerOfToday)}{Say(sticker.Both())}</b><p>{Say(HowToScan)}
            """;
        if (about.Question is not null) body += $"<p>{Say(about.Question)}<p><input name=who maxlength=60 required autofocus>";
        // The receipt is drawn when the page is shown, so the same page sent twice gives Pay the
        // same receipt. The formnovalidate lets Cancel and Fail through while the required name is
        // still empty.
        if (about.Yes is not null) body = $"""
            <form method=post>{string.Concat(carriedOn.Select(entry => Hidden(entry.Key, entry.Value)))}
            {Hidden("receipt", RandomNumberGenerator.GetHexString(16))}{body}
            <p><button class=yes name=answer value=yes>{Say(about.Yes)}</button>
            <p><button name=answer value=cancelled formnovalidate>{Say(Cancel)}</button>
            <button name=answer value=failed formnovalidate>{Say(Fail)}</button></form>
            """;
        var response = context.Response;
        response.ContentType = "text/html; charset=utf-8";
        // No script runs, images come from this server alone, as the sticker's does, and styles
        // only from within the page. Anything else added to a page stays blocked until it is
        // allowed here.
        response.Headers.ContentSecurityPolicy = "default-src 'none'; img-src 'self'; style-src 'unsafe-inline'; frame-ancestors 'none'";
        response.Headers.CacheControl = "no-store";
        // Two dollar signs make double braces the holes, so the style sheet can keep its single
        // ones.
        return response.WriteAsync($$"""
            <!doctype html><meta name=viewport content='width=device-width'><title>{{Say(about.Title)}}</title>
            <style>
            body { font: 18px sans-serif; color: #2b3a55; background: #fff3dc; margin: 0; text-align: center }
            main { max-width: 20em; margin: 12vh auto; padding: 1.5em; background: #fffbf2 }
            main { border-radius: 1.5em; box-shadow: 0 .4em 1.5em #d9b98a80 }
            h1 { font-size: 1.3em }
            input, button { font: inherit; color: inherit; padding: .6em 1.2em; border: 0; border-radius: 2em; background: #f0e2c6 }
            .yes { background: #ed3326; color: white }
            .own { border: 2px dashed #d9b98a; border-radius: .6em; padding: .6em; overflow-wrap: anywhere }
            </style><main><h1>{{Say(about.Title)}}</h1>{{body}}</main>
            """);
    }

    /// <summary>The answer goes back to the game on this machine, and nowhere else.</summary>
    static async Task<string> Back(Calls calls, string path, IFormCollection form)
    {
        var who = form["who"].ToString().Trim();
        // Anything but yes or cancelled, a missing answer included, counts as failed. Refusal is
        // asked only after a yes, so Cancel and Fail neither pay nor link.
        var error = $"{form["answer"]}" switch { "yes" => "", "cancelled" => "cancelled", _ => "failed" };
        try { if (error == "") error = await Refusal(calls, path, who, form); }
        catch (SqliteException e)                           // the game waits for an answer
        {
            calls.options.log($"{path}: {e.Message}");
            error = "failed";
        }
        // The address must be absolute, plain http and loopback. Anything else, or none, leads to
        // the done page in the player's language, without the answer.
        if (!Uri.TryCreate(form["back"], UriKind.Absolute, out var uri) || uri.Scheme != "http" || !uri.IsLoopback)
            return "/done?lang=" + Uri.EscapeDataString(form["lang"].ToString());
        // Cutting the 8 characters of /signin/ leaves the provider, which is sealed together with
        // the name typed in. The other pages just say yes.
        var answer = error != "" ? "error=" + error : "token=" + (path.StartsWith("/signin/") ? Passwords.Seal(path[8..], who) : "yes");
        // An address ending in ?state=7 becomes ?state=7&error=cancelled; one without a query gets
        // ?error=cancelled.
        return $"{uri.AbsoluteUri}{(uri.Query == "" ? '?' : '&')}{answer}";
    }

    /// <summary>What stands against a yes; empty when nothing does.</summary>
    static async Task<string> Refusal(Calls calls, string path, string who, IFormCollection form)
    {
        string Field(string name) => form[name].ToString();
        // Paying asks for no name, so it has to be settled before the length check, which would
        // fail it.
        if (path == "/pay") return await calls.Pay(Field("user"), Field("product"), Field("receipt")) ? "" : "refused";
        // The input's maxlength binds only the browser, so 60 is checked here again. Back has
        // trimmed the name, so blanks alone count as empty.
        if (who.Length is 0 or > 60) return "failed";
        // Signing in needs nothing beyond a name of 1 to 60 characters; LinkWallet is asked for
        // the wallet alone.
        return path != "/wallet" || await calls.LinkWallet(Field("ticket"), who) ? "" : "refused";
    }
}
