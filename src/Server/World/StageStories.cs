using System.Text.Json;
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// How a big worry comes in, and how a stage ends: told by a thing that nobody sees and that stands in every stage.
partial class WorldData
{
    const int StoryPlace = 14;

    JsonNode Storyteller(JsonNode stage)
    {
        var story = stage["story"];
        var told = new[] { "later", "end" }.Where(key => story?[key] is not null).ToList();
        return JsonSerializer.SerializeToNode(new
        {
            name = "story_" + stage.Text("name"), zh = stage.Text("zh"), en = stage.Text("en"), about = stage["about"].Both(),
            template = "Storyteller",
            parts = new[] { new { key = "main", status = told.Select(StoryStatus) } },
            story = new { lines = told.Select(key => StoryLine(key, story![key])), helps = WhatHelps(stage) },
        })!;
    }

    /// <summary>Where one comes again and again, the end is only true once something there has said that it is finished.</summary>
    static object StoryStatus(string key)
    {
        var done = new { when = "BroadCastMessage", key = "StoryDone", to = "end" };
        return new { key, on = key == "later" ? new[] { done } : [] };
    }

    object StoryLine(string key, JsonNode? line)
    {
        var speaker = Speaker(line.Text("who"));
        return new { status = key, speaker = speaker.Both(), model = speaker.Text("model"), text = line.Both(), friends = line.Texts("with") };
    }

    /// <summary>
    /// An opening is written as in a play: whoever stands before the colon says the rest. What cannot speak for itself, such as
    /// a pot that dreams, is quoted by Grandpa Mo.
    /// </summary>
    internal (JsonNode Who, Both Words) Opening(JsonNode stage)
    {
        var line = stage["story"]!["start"].Both();
        var (zh, en) = (line.zh.Split('：', 2), line.en.Split(": ", 2));
        var who = this["people"].List("people").Concat(this["creatures"].List("creatures")).FirstOrDefault(one => one.Text("zh").Contains(zh[0]));
        return who is null ? (Person("gm"), line) : (who, new(zh[^1], en[^1]));
    }

    JsonNode? Speaker(string name) => Find("people", "people", name) ?? Find("creatures", "creatures", name);

    /// <summary>Of what one is advised to bring, that which the stage's big worry has a weakness for.</summary>
    string WhatHelps(JsonNode stage)
    {
        var worries = Amounts(stage["goal"]?["monsters"]).Keys.Select(name => Find("creatures", "creatures", name));
        var weak = worries.SelectMany(worry => Weights(worry?["weak"])).Select(entry => entry.Key).ToHashSet();
        bool Works(string item) => Item(item)["attributes"] is JsonObject own && own.Any(entry => weak.Contains(entry.Key));
        var advice = stage.Texts("advice").ToList();
        return advice.Find(Works) ?? advice.FirstOrDefault("");
    }
}
