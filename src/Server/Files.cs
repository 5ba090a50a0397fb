using System.Text.Json.Nodes;

namespace Streetlore.Server;

/// <summary>What is not JSON in the envelope: map tiles and the pictures that players send.</summary>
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
}
