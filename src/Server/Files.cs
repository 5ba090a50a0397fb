/*
 * Answers the requests that bypass the JSON calls. GameServer asks TryAnswer first: true means the
 * response is settled, even as a 404, and false passes the request on to Pages and then to the
 * calls. Upload checks a picture, names it by its hash and has Calls keep it; a later GET finds it
 * by that name. Stickers and catalogue content are read from folders under world, beside the
 * program.
 */
using System.Security.Cryptography;

namespace Streetlore.Server;

/// <summary>What is not JSON in the envelope: map tiles, pictures that players send, and more content than a client comes with.</summary>
static class Files
{
    /// <summary>
    /// A level finer than 20 is a 404, but a valid tile coarser than 14 gets an empty body without
    /// asking the city.
    /// </summary>
    const int FinestTile = 20, CoarsestTile = 14;

    public static async Task<bool> TryAnswer(Calls calls, HttpContext context)
    {
        var (request, response) = (context.Request, context.Response);
        switch (request.Method, (request.Path.Value ?? "").Split('/', StringSplitOptions.RemoveEmptyEntries))
        {
            case ("GET", ["tiles", var zoom, var x, var y]):
                // A level has 2^level tiles each way: at level 3, column 7 passes because 7 >> 3
                // is 0, and 8 does not. The level is tested before the shifts because shift counts
                // wrap at 32. The row may carry a file ending, which is cut off.
                if (!int.TryParse(zoom, out var level) || !int.TryParse(x, out var column) || !int.TryParse(y.Split('.')[0], out var row)
                    || level is < 0 or > FinestTile || column < 0 || row < 0 || column >> level != 0 || row >> level != 0)
                    response.StatusCode = 404;
                else await Send(response, "application/vnd.mapbox-vector-tile",
                    level < CoarsestTile ? [] : calls.City.Make(level, column, row));
                return true;
            case ("POST", ["upload"]):
                await Upload(calls, context);
                return true;
            case ("GET", ["pictures", var name]):
                // Upload lets in only what TypeOf knows, and the ! leans on that.
                if (calls.Picture(name) is { } picture) await Send(response, TypeOf(picture)!, picture);
                else response.StatusCode = 404;
                return true;
            case ("GET", ["stickers", var name]) when calls.IsSticker(name) && File.Exists(Sticker(name)):
                response.ContentType = "image/png";
                await response.SendFileAsync(Sticker(name));
                return true;
            case ("GET", ["music", "harbour.wav"]):
                await Send(response, "audio/wav", Music.Harbour);
                return true;
            case ("GET", ["catalog", .. var path]):
                await Catalog(response, string.Join('/', path));
                return true;
        }
        return false;
    }

    internal static string Sticker(string name) => Path.Combine(AppContext.BaseDirectory, "world", "stickers", name);

    static Task Send(HttpResponse response, string type, byte[] bytes)
    {
        response.ContentType = type;
        // Browsers must keep to the type given here and not guess another from bytes that players
        // may have sent.
        response.Headers.XContentTypeOptions = "nosniff";
        return response.Body.WriteAsync(bytes).AsTask();
    }

    // ---- pictures

    /// <summary>A small file may hold a giant, and everybody who looks at it would have to make room.</summary>
    const int MostPixels = 4096;

    static string? TypeOf(byte[] bytes)
        => bytes switch { [0x89, (byte)'P', (byte)'N', (byte)'G', ..] => "image/png", [0xff, 0xd8, 0xff, ..] => "image/jpeg", _ => null };

    /// <summary>Only those who play may send, and only what is a picture. The answer is a bare list.</summary>
    static async Task Upload(Calls calls, HttpContext context)
    {
        const string Bearer = "Bearer ";
        var authorization = context.Request.Headers.Authorization.ToString();
        var own = context.Request.Headers["token"].ToString();
        // A bearer token wins; with any other authorization, or none, the token header counts,
        // empty when it is missing.
        var token = authorization.StartsWith(Bearer, StringComparison.OrdinalIgnoreCase) ? authorization[Bearer.Length..].Trim() : own;
        using var memory = new MemoryStream();
        if (context.Request.HasFormContentType && (await context.Request.ReadFormAsync()).Files.FirstOrDefault() is { } file)
            await file.CopyToAsync(memory);
        var bytes = memory.ToArray();
        // No form or no file leaves zero bytes, which TypeOf turns down, so that is a 415 too. It
        // is checked before the token, so a bad picture gets 415 whoever sends it. 4096 by 4096
        // passes, 4097 by 10 does not.
        if (TypeOf(bytes) is null || PictureSize.Of(bytes) is not { Width: > 0 and <= MostPixels, Height: > 0 and <= MostPixels })
        {
            context.Response.StatusCode = 415;
            return;
        }
        var name = Convert.ToHexStringLower(SHA256.HashData(bytes));                // sent again, it is still the same one
        if (!await calls.KeepPicture(token, name, bytes))
        {
            context.Response.StatusCode = 401;
            return;
        }
        await Send(context.Response, "application/json", Wire.Bytes(new[] { new { url = $"{calls.address}/pictures/{name}" } }));
    }

    // ---- content: whatever lies in a folder, listed with its hashes

    static readonly string Folder = Path.Combine(AppContext.BaseDirectory, "world", "content");

    static async Task Catalog(HttpResponse response, string name)
    {
        var names = Directory.Exists(Folder) ? Directory.GetFiles(Folder, "*", SearchOption.AllDirectories)
            .Select(file => Path.GetRelativePath(Folder, file).Replace('\\', '/')).Order().ToList() : [];
        if (name == "catalog.json") await Send(response, "application/json", Wire.Bytes(new { files = names.Select(Entry) }));
        else if (names.Contains(name))
            await response.SendFileAsync(Path.Combine(Folder, name));         // only what is listed, so no path leads anywhere else
        else response.StatusCode = 404;
    }

    /// <summary>
    /// Reads and hashes the file for each listing, so a changed file shows its new hash without a
    /// restart.
    /// </summary>
    static object Entry(string name)
    {
        var bytes = File.ReadAllBytes(Path.Combine(Folder, name));
        return new { path = name, hash = Convert.ToHexStringLower(SHA256.HashData(bytes)), size = bytes.Length };
    }
}
