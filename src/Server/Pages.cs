using System.Net;
using System.Security.Cryptography;

namespace Streetlore.Server;

/// <summary>
/// Small pages in the player's browser that stand in for other companies: a provider's sign-in, a store's counter, a
/// wallet. Each can say yes, no, or fail.
/// </summary>
static class Pages
{
    /// <summary>Chinese stands before the dot, English behind it. A page that knows the player's language says only that.</summary>
    static string In(string language, string text) => text.Split(" · ") is [var zh, var en] ? language switch { "zh" => zh, "en" => en, _ => text } : text;

    /// <param name="Question">Asked beside an input; none where a yes is enough.</param>
    /// <param name="Text">What there is to read.</param>
    sealed record About(string Title, string? Question, string Yes, string Text = "");

    static About? For(string path) => path switch
    {
        "/signin/google" or "/signin/apple" => new("登入 · Sign in", "你是誰？ · Who are you?", "登入 · Sign in"),
        "/pay" => new("櫃台 · The counter", null, "付款 · Pay with play money"),
        "/wallet" => new("錢包 · Wallet", "哪個錢包是你的？ · Which wallet is yours?", "連結 · Link"),
        "/done" => new("好了 · Done", null, "", "回到遊戲吧。 · Back to the game."),
        "/terms" => new("使用條款 · Terms", null, "", "好好玩，也讓別人好好玩。過馬路時看路，不看手機。 · Play, and let others play. Look at the road when you cross it, not at the phone."),
        "/privacy" => new("私隱政策 · Privacy", null, "", "你在哪裡、你是誰，只有這個遊戲的伺服器知道，也不會告訴別人。 · Where you are and who you are is known to this game's server alone, and it tells nobody."),
        "/menu" => new("今日菜單 · Today's menu", null, "", "點心一籠，耐心兩籠。 · One basket of dumplings, two of patience."),
        "/neighbours" => new("認識街坊 · Meet the neighbours", null, "", "新街坊常在合作商店門口等人。先打招呼，再問他們愛吃什麼。 · New neighbours like to wait at our partner shops. Say hello first, then ask what they like to eat."),
        "/town" => new("@fireflybay", null, "", "今天的照片：一隻貓坐在一號電車的位子上，買了票。四百個街坊說早晨。 · Today's picture: a cat in a seat on tram Number One. It has a ticket. Four hundred neighbours say good morning."),
        "/invitation" => new("一號電車的生日 · Number One's birthday", null, "", "三點切蛋糕。你的位子在第一排，蛋糕在第二排，所以請轉身。 · The cake is cut at three. You sit in the front row and the cake is in the second, so please turn round."),
        "/tickets/tram" => new("電車票 · Tram ticket", null, "", "一程，目的地由電車決定。給司機看這一頁。 · One ride; the tram decides where. Show this page to the driver."),
        _ => null,
    };

    public static async Task<bool> TryAnswer(Calls calls, HttpContext context)
    {
        var path = context.Request.Path.Value ?? "";
        if (For(path) is not { } about) return false;
        if (path == "/pay") about = about with { Text = calls.Offer(context.Request.Query["product"].ToString()) };
        var carried = context.Request.Query.ToDictionary(entry => entry.Key, entry => entry.Value.ToString());
        if (context.Request.Method == "GET" && path == "/wallet")
        {
            if (await calls.OpenWallet(carried.GetValueOrDefault("ticket", "")) is { } ticket) carried["ticket"] = ticket;
            else about = new(about.Title, null, "", "這一頁已經開過了，請從遊戲裡再開一次。 · This page was open before. Please open it from the game again.");
        }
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
        string Say(string text) => In(language, text);
        static string Hidden(string name, string value)
            => $"<input type=hidden name='{WebUtility.HtmlEncode(name)}' value='{WebUtility.HtmlEncode(value)}'>";
        var carried = carriedOn.Select(entry => Hidden(entry.Key, entry.Value));
        var question = about.Question is null ? "" : $"<p>{Say(about.Question)}<p><input name=who maxlength=60 required autofocus>";
        var text = about.Text == "" ? "" : $"<p>{WebUtility.HtmlEncode(Say(about.Text))}</p>";
        if (Owner(context) is { Length: > 0 and < 100 } owner) text += $"<p class=own>{WebUtility.HtmlEncode(owner)}</p>";
        var form = about.Yes == "" ? text : $"""
            <form method=post>{string.Concat(carried)}<input type=hidden name=receipt value={RandomNumberGenerator.GetHexString(16)}>{text}{question}
            <p><button class=yes name=answer value=yes>{Say(about.Yes)}</button>
            <p><button name=answer value=cancelled formnovalidate>{Say("取消 · Cancel")}</button> <button name=answer value=failed formnovalidate>{Say("出錯 · Fail")}</button></form>
            """;
        var response = context.Response;
        response.ContentType = "text/html; charset=utf-8";
        response.Headers.ContentSecurityPolicy = "default-src 'none'; style-src 'unsafe-inline'; frame-ancestors 'none'";
        response.Headers.CacheControl = "no-store";
        return response.WriteAsync($$"""
            <!doctype html><meta name=viewport content='width=device-width'><title>{{Say(about.Title)}}</title>
            <style>
            body { font: 18px sans-serif; color: #2b3a55; background: #fff3dc; margin: 0; text-align: center }
            main { max-width: 20em; margin: 12vh auto; padding: 1.5em; background: #fffbf2; border-radius: 1.5em; box-shadow: 0 .4em 1.5em #d9b98a80 }
            h1 { font-size: 1.3em } input, button { font: inherit; padding: .6em 1.2em; border: 0; border-radius: 2em; background: #f0e2c6; color: inherit }
            .yes { background: #ed3326; color: white }
            .own { border: 2px dashed #d9b98a; border-radius: .6em; padding: .6em; overflow-wrap: anywhere }
            </style><main><h1>{{Say(about.Title)}}</h1>{{form}}</main>
            """);
    }

    /// <summary>The answer goes back to the game on this machine, and nowhere else.</summary>
    static async Task<string> Back(Calls calls, string path, IFormCollection form)
    {
        var (who, error) = (form["who"].ToString().Trim(), form["answer"] == "yes" ? "" : form["answer"] == "cancelled" ? "cancelled" : "failed");
        if (error == "" && path != "/pay" && who.Length is 0 or > 60) error = "failed";
        if (error == "" && path == "/pay" && !await calls.Pay(form["user"].ToString(), form["product"].ToString(), form["receipt"].ToString()))
            error = "refused";
        if (error == "" && path == "/wallet" && !await calls.LinkWallet(form["ticket"].ToString(), who)) error = "refused";
        if (!Uri.TryCreate(form["back"], UriKind.Absolute, out var uri) || uri.Scheme != "http" || !uri.IsLoopback) return "/done?lang=" + Uri.EscapeDataString(form["lang"].ToString());
        var answer = error != "" ? "error=" + error : "token=" + (path.StartsWith("/signin/") ? Passwords.Seal(path[8..], who) : "yes");
        return $"{uri.AbsoluteUri}{(uri.Query == "" ? '?' : '&')}{answer}";
    }
}
