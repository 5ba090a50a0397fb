using System.Net;
using System.Text;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>What is not JSON in the envelope: map tiles, pictures that players send, and the pages that a browser shows.</summary>
static class Files
{
    const int MostPictures = 500;
    static readonly Dictionary<string, byte[]> Pictures = [];

    public static async Task<bool> TryAnswer(Calls calls, HttpContext context)
    {
        var (request, response) = (context.Request, context.Response);
        var parts = (request.Path.Value ?? "").Split('/', StringSplitOptions.RemoveEmptyEntries);
        switch (request.Method, parts)
        {
            case ("GET", ["tiles", var zoom, var x, var y]):
                if (!int.TryParse(zoom, out var level) || !int.TryParse(x, out var column) || !int.TryParse(y.Split('.')[0], out var row) || level is < 0 or > 20 || column < 0 || row < 0 || column >> level != 0 || row >> level != 0) response.StatusCode = 404;
                else await Send(response, "application/vnd.mapbox-vector-tile", level < 14 ? [] : calls.City.Make(level, column, row));
                return true;
            case ("POST", ["upload"]):
                await Upload(calls, context);
                return true;
            case ("GET", ["pictures", var name]):
                byte[]? picture;
                lock (Pictures) Pictures.TryGetValue(name, out picture);
                if (picture is null) response.StatusCode = 404;
                else await Send(response, "image/png", picture);
                return true;
            case ("GET", ["signin", "google" or "apple" or "facebook"]):
                await Page(response, "Sign in", "Who is signing in?", "name", $"/signin/{parts[1]}", request.Query["back"]);
                return true;
            case ("GET", ["wallet"]):
                await Page(response, "Wallet", "Which wallet is yours?", "address", "/wallet", request.Query["back"]);
                return true;
            case ("POST", ["signin", _] or ["wallet"]) when request.HasFormContentType:
                var form = await request.ReadFormAsync();
                var who = form.ContainsKey("name") ? form["name"].ToString() : form["address"].ToString();
                response.Redirect(Back(form["back"].ToString(), who));
                return true;
        }
        return false;
    }

    static async Task Send(HttpResponse response, string type, byte[] bytes)
    {
        response.ContentType = type;
        await response.Body.WriteAsync(bytes);
    }

    /// <summary>Only those who play may send, and only what is a picture.</summary>
    static async Task Upload(Calls calls, HttpContext context)
    {
        if (!calls.Knows(context.Request.Headers["token"].FirstOrDefault() ?? context.Request.Headers.Authorization.FirstOrDefault()?.Split(' ')[^1]))
        {
            context.Response.StatusCode = 401;
            return;
        }
        byte[] bytes;
        using (var memory = new MemoryStream())
        {
            if (context.Request.HasFormContentType && (await context.Request.ReadFormAsync()).Files.FirstOrDefault() is { } file) await file.CopyToAsync(memory);
            else await context.Request.Body.CopyToAsync(memory);
            bytes = memory.ToArray();
        }
        if (bytes is not ([0x89, (byte)'P', (byte)'N', (byte)'G', ..] or [0xff, 0xd8, ..]))
        {
            context.Response.StatusCode = 415;
            return;
        }
        var name = Guid.NewGuid().ToString("N") + ".png";
        lock (Pictures)
        {
            if (Pictures.Count >= MostPictures) Pictures.Remove(Pictures.Keys.First());
            Pictures[name] = bytes;
        }
        context.Response.ContentType = "application/json";
        await context.Response.WriteAsync(new JsonArray(new JsonObject { ["url"] = $"{calls.address}/pictures/{name}" }).ToJsonString());
    }

    // ---- pages

    /// <summary>A confirmation goes back to the game on this machine, and nowhere else.</summary>
    static string Back(string back, string who)
        => Uri.TryCreate(back, UriKind.Absolute, out var uri) && (uri.Scheme == "streetlore" || uri.IsLoopback && uri.Scheme == "http")
            ? $"{back}{(back.Contains('?') ? '&' : '?')}token={Calls.ProviderToken(who)}&who={Uri.EscapeDataString(who)}" : "/";

    static Task Page(HttpResponse response, string title, string question, string field, string action, string? back)
    {
        response.ContentType = "text/html; charset=utf-8";
        return response.WriteAsync(new StringBuilder()
            .Append("<!doctype html><meta name=viewport content='width=device-width'><title>").Append(title).Append("</title><body style='font:20px sans-serif;max-width:24em;margin:4em auto;text-align:center'>")
            .Append("<h1>").Append(title).Append("</h1><form method=post action='").Append(action).Append("'><p>").Append(question).Append("</p><input name=").Append(field).Append(" required autofocus><input type=hidden name=back value='")
            .Append(WebUtility.HtmlEncode(back ?? "")).Append("'><p><button>OK</button></form>").ToString());
    }
}
