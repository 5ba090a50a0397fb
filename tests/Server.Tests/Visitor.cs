using System.Net.Http.Json;
using System.Text.Json.Nodes;

namespace Streetlore.Tests;

/// <summary>Somebody who plays by hand, and counts for themselves what the answers say.</summary>
sealed class Visitor(string address)
{
    static readonly HttpClient Http = new() { Timeout = TimeSpan.FromSeconds(30) };

    public readonly string address = address;
    public string token = "";
    public string language = "zh";
    /// <summary>Why the last call was refused; nothing when it was not.</summary>
    public string refusal = "";
    public readonly Dictionary<string, int> bag = [];

    /// <param name="call">"POST /qimapi/login", say.</param>
    /// <param name="mark">Of the press that it comes from.</param>
    /// <returns>The result, or nothing when the server refuses.</returns>
    public async Task<JsonNode?> Ask(string call, object? body = null, string? mark = null)
    {
        using var request = new HttpRequestMessage(new(call.Split(' ')[0]), address + call.Split(' ', 2)[1]);
        if (body is not null) request.Content = body is string text ? new StringContent(text) : JsonContent.Create(body);
        if (token != "") request.Headers.Add("token", token);
        request.Headers.Add("Accept-Language", language);
        if (mark is not null) request.Headers.Add("Idempotency-Key", mark);
        using var response = await Http.SendAsync(request);
        var reply = JsonNode.Parse(await response.Content.ReadAsStringAsync())!;
        refusal = (string?)reply["message_name"] ?? "";
        if (refusal != "")
            Assert.That((string?)reply["message"]!["zh"] != "" && (string?)reply["message"]!["en"] != "",
                $"{call}: a refusal without its words");
        return refusal == "" ? reply["result"]! : null;
    }

    /// <summary>Comes in as a guest, or in another way.</summary>
    public async Task<Visitor> Arrive(object? account = null, string call = "POST /qimapi/register")
    {
        var all = await Ask(call, account ?? new { });
        if (all is null) return this;
        token = (string)all["token"]!;
        foreach (var (item, count) in Inventory(all)) bag[item] = count;
        return this;
    }

    /// <summary>As much of a picture as a server looks at.</summary>
    public static byte[] Picture(byte wide, byte first = 0)
        => [0x89, .. "PNG"u8, .. new byte[8], .. "IHDR"u8, first, 0, wide, 0, 0, 0, 2, 0];

    public async Task<HttpResponseMessage> Send(byte[] picture)
    {
        using var form = new MultipartFormDataContent { { new ByteArrayContent(picture), "files", "photo.png" } };
        using var request = new HttpRequestMessage(HttpMethod.Post, address + "/upload") { Content = form };
        request.Headers.Authorization = new("Bearer", token == "" ? "nobody" : token);
        return await Http.SendAsync(request);
    }

    /// <returns>Where the picture lies now.</returns>
    public async Task<string> Upload(byte[] picture)
        => (string)JsonNode.Parse(await (await Send(picture)).Content.ReadAsStringAsync())![0]!["url"]!;

    public static Dictionary<string, int> Inventory(JsonNode all)
        => all["inventory"]!.AsArray().ToDictionary(entry => (string)entry!["itemID"]!, entry => (int)entry!["count"]!);

    public void Count(string item, int count)
    {
        bag[item] = bag.GetValueOrDefault(item) + count;
        if (bag[item] == 0) bag.Remove(item);
    }

    /// <summary>Puts into the bag what an answer hands over.</summary>
    public void Take(JsonNode? rewards)
    {
        foreach (var reward in rewards as JsonArray ?? [])
            if ((string?)reward!["rewardType"] == "item") Count((string)reward["rewardID"]!, (int)reward["count"]!);
    }
}
