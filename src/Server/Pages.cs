using System.Net;
using System.Security.Cryptography;
using System.Text.Json;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>
/// Small pages in the player's browser that stand in for other companies: a provider's sign-in, a store's counter, a
/// wallet. Each can say yes, no, or fail.
/// </summary>
static class Pages
{
    /// <param name="Question">Asked beside an input; none where a yes is enough.</param>
    sealed record About(string Title, string? Question, string Yes);

    static About? For(string path) => path switch
    {
        "/signin/google" or "/signin/apple" or "/signin/facebook" => new("登入 · Sign in", "你是誰？ · Who are you?", "登入 · Sign in"),
        "/pay" => new("櫃台 · The counter", null, "付款 · Pay with play money"),
        "/wallet" => new("錢包 · Wallet", "哪個錢包是你的？ · Which wallet is yours?", "連結 · Link"),
        _ => null,
    };

    public static async Task<bool> TryAnswer(Calls calls, HttpContext context)
    {
        var path = context.Request.Path.Value ?? "";
        if (For(path) is not { } about) return false;
        if (context.Request.Method == "GET") await Show(context, about);
        else if (context.Request.HasFormContentType) context.Response.Redirect(Back(calls, path, await context.Request.ReadFormAsync()));
        else return false;
        return true;
    }

    static Task Show(HttpContext context, About about)
    {
        var carried = context.Request.Query.Select(entry => $"<input type=hidden name='{WebUtility.HtmlEncode(entry.Key)}' value='{WebUtility.HtmlEncode(entry.Value)}'>");
        var question = about.Question is null ? "" : $"<p>{about.Question}<p><input name=who required autofocus>";
        context.Response.ContentType = "text/html; charset=utf-8";
        return context.Response.WriteAsync($"""
            <!doctype html><meta name=viewport content='width=device-width'><title>{about.Title}</title>
            <style>body{"{"}font:20px sans-serif;max-width:20em;margin:4em auto;text-align:center{"}"}button,input{"{"}font:inherit;margin:.3em;padding:.4em 1em{"}"}</style>
            <h1>{about.Title}</h1><form method=post>{string.Concat(carried)}<input type=hidden name=receipt value={RandomNumberGenerator.GetHexString(16)}>{question}
            <p><button name=answer value=yes>{about.Yes}</button><p><button name=answer value=cancelled formnovalidate>取消 · Cancel</button><button name=answer value=failed formnovalidate>出錯 · Fail</button></form>
            """);
    }

    /// <summary>The answer goes back to the game on this machine, and nowhere else.</summary>
    static string Back(Calls calls, string path, IFormCollection form)
    {
        var error = form["answer"] == "yes" ? "" : form["answer"] == "cancelled" ? "cancelled" : "failed";
        var token = Calls.ProviderToken(form["who"].ToString());
        if (error == "" && path == "/pay" && !calls.Pay(form["user"].ToString(), form["product"].ToString(), form["receipt"].ToString())) error = "refused";
        if (error == "" && path == "/wallet" && !calls.LinkWallet(form["ticket"].ToString(), form["who"].ToString())) error = "refused";
        var back = form["back"].ToString();
        if (!Uri.TryCreate(back, UriKind.Absolute, out var uri) || uri.Scheme != "http" || !uri.IsLoopback) return "/done";
        return $"{back}{(uri.Query == "" ? '?' : '&')}{(error == "" ? "token=" + token : "error=" + error)}";
    }
}

/// <summary>More content than a client comes with: whatever lies in a folder, listed with its hashes.</summary>
static class Catalog
{
    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "world", "content");

    public static async Task<bool> TryAnswer(HttpContext context)
    {
        if (context.Request.Method != "GET" || !context.Request.Path.StartsWithSegments("/catalog", out var rest)) return false;
        var name = rest.Value!.TrimStart('/');
        if (name == "catalog.json") await context.Response.WriteAsync(new JsonObject { ["files"] = new JsonArray([.. Files.Select(Entry)]) }.ToJsonString());
        else if (Files.Contains(name)) await context.Response.SendFileAsync(Path.Combine(Folder, name));
        else context.Response.StatusCode = 404;
        return true;
    }

    /// <summary>Only what is listed is given out, so no path leads anywhere else.</summary>
    static string[] Files => Directory.Exists(Folder) ? [.. Directory.GetFiles(Folder, "*", SearchOption.AllDirectories).Select(file => Path.GetRelativePath(Folder, file).Replace('\\', '/')).Order()] : [];

    static JsonNode Entry(string name)
    {
        var bytes = File.ReadAllBytes(Path.Combine(Folder, name));
        return new JsonObject { ["path"] = name, ["hash"] = Convert.ToHexStringLower(SHA256.HashData(bytes)), ["size"] = bytes.Length };
    }
}
