/*
 * Describes the things that stand in adventures, and places them in a stage. Props makes one
 * record for each thing in use, through Prop, Part and Status, with what it answers to and how its
 * parts change. Standing sets a stage's things on numbered points and deals the stage's finds out
 * among those that break, and Drops lists what each one holds. Both sides read the same entry
 * through Kind and join by the id "prop-" and the name.
 */
using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Things that stand around in adventures: what they do when something reaches them, and what they hide.
partial class WorldData
{
    /// <summary>
    /// A thing gets its record only if some stage or playground names it, and just one however many
    /// do.
    /// </summary>
    IEnumerable<JsonNode> Props() => this["stages"].List("stages").Concat(this["stages"].List("playgrounds")).SelectMany(place => place.Texts("props")).Distinct().Select(Prop);

    /// <summary>
    /// A name without an entry gives an empty object, so that callers can read from it without a
    /// check for null.
    /// </summary>
    JsonNode Kind(string prop) => Find("props", "props", prop) ?? new JsonObject();
    bool Breaks(string prop) => Kind(prop).Int("hp") > 0;

    /// <summary>What a thing answers to. Who names no attribute answers to everything.</summary>
    static JsonObject Key(string result, string attribute, int least, string item = "Keep") => new()
    {
        ["result"] = result, ["actionPriority"] = 0, ["responseOnItem"] = item, ["attribute"] = attribute == "" ? new JsonArray() : new JsonArray(new JsonObject { ["field"] = attribute, ["value"] = least, ["check"] = "gte" }),
    };

    JsonNode Prop(string name)
    {
        var kind = Kind(name);
        // Results are the names under gives, and "hit" for what breaks; "hit" alone costs hp. With
        // gives for "shake" and 3 hp there are two: shake without damage, and hit with it.
        var results = (kind["gives"] as JsonObject ?? []).Select(entry => entry.Key).Concat(Breaks(name) ? ["hit"] : []).Select(result => (JsonNode)new JsonObject { ["resultName"] = result, ["hpDamage"] = result == "hit" }).ToArray();
        return new JsonObject
        {
            ["_id"] = "prop-" + name, ["name"] = name, ["displayName"] = Wire.Both(name, name), ["type"] = "prop", ["display"] = true,
            ["propData"] = new JsonObject
            {
                ["propViewAddress"] = kind.Text("template") is { Length: > 0 } template ? "props/" + template : "models/props/" + name, ["hp"] = kind.Int("hp"), ["def"] = 0,
                ["parts"] = kind.List("parts").Select(Part).ToArray(), ["customData"] = kind["grows"] is JsonNode grows ? new JsonObject { ["propProgressiveData"] = grows.DeepClone() } : new JsonObject(), ["infoData"] = new JsonArray(),
            },
            ["actionData"] = results.Count == 0 ? null : new JsonObject
            {
                ["_id"] = "action-" + name, ["name"] = name, ["type"] = "prop", ["data"] = Breaks(name) ? new JsonArray(Key("hit", "atk", 1)) : new JsonArray(), ["resultData"] = results,
            },
        };
    }

    /// <summary>
    /// The first status in the list is the one it begins in, so their order matters and an empty
    /// list throws. Numbers are cloned because a JsonNode can have only one parent.
    /// </summary>
    JsonNode Part(JsonNode part) => new JsonObject
    {
        ["key"] = part.Text("key"), ["defaultStatus"] = part.List("status").First().Text("key"), ["catchableLevel"] = part.Int("catch"), ["status"] = part.List("status").Select(Status).ToArray(),
        ["shareKeyData"] = (part["numbers"] as JsonObject ?? []).Select(entry => (JsonNode)new JsonObject { ["key"] = entry.Key, ["data"] = entry.Value!.DeepClone() }).ToArray(),
    };

    JsonNode Status(JsonNode status)
    {
        // Without a speaker the name is null and the picture's address empty. Below, catchable,
        // bubble, says and keeps count by being there: even false turns them on.
        var speaker = Find("people", "people", status.Text("who"));
        return new JsonObject
        {
            ["key"] = status.Text("key"), ["toSceneSignal"] = status.Text("signal"), ["animationTriggerOnEnterStatus"] = status.Text("shows"), ["fromPartReactionMessage"] = status.Texts("words").Select(word => (JsonNode)word).ToArray(),
            ["gainScore"] = status.Int("score"), ["resultTriggerOnProp"] = status.Text("gives"), ["turnOnCatchable"] = status["catchable"] is not null,
            ["displayUI"] = status["bubble"] is null ? null : new JsonObject { ["type"] = "TalkBubble" },
            ["actions"] = status.List("takes").Select(way => (JsonNode)Key(way.Text("result"), way.Text("attribute"), way.Int("least"), way["keeps"] is null ? "Keep" : "TakeTheThrowItem")).ToArray(),
            ["changes"] = status.List("on").Select(change => (JsonNode)new JsonObject
            {
                ["requirement"] = change.Text("when"), ["keyToTrigger"] = change.Text("key"), ["toStatus"] = change.Text("to"), ["time"] = change.Number("after"),
            }).ToArray(),
            ["requestSpeech"] = status["says"] is not null, ["localSpeakerName"] = speaker?.Both(), ["speakerImageAddress"] = speaker is null ? "" : Picture(speaker),
            ["speech"] = status.List("says").Select(pages => (JsonNode)new JsonObject { ["localContent"] = pages!.AsArray().Select(page => (JsonNode)page!.Both()).ToArray() }).ToArray(),
        };
    }

    /// <summary>What stands where. All that a stage hides lies in the things that break, dealt out in turn.</summary>
    JsonArray Standing(JsonNode stage)
    {
        var events = stage["goal"].List("events").ToList();
        var named = stage.Texts("props").ToList();
        // Events need posts: counts of 2 and 1 give three lantern posts, and 5 is the most. They
        // come first, and so get the first points.
        var props = events.Count > 0 && named.Contains("lantern_post") ? Enumerable.Repeat("lantern_post", Math.Min(events.Sum(entry => entry.Int("count", 1)), 5)).ToList() : [];
        props.AddRange(named.Where(prop => !props.Contains(prop)));
        // Spreads amounts into single things: two shells and a coin become shell, shell, coin.
        var (finds, hiding) = (Amounts(stage["finds"]).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).ToList(), props.Count(Breaks));
        var turn = 0;
        return new([.. props.Take(PropPoints).Select((prop, i) =>
        {
            // With 5 finds and 2 things that break, the first gets numbers 0, 2 and 4 and the
            // second 1 and 3. ToList must run here, since the filter reads turn, which goes up on
            // the next line. The remainder never divides by zero, as this thing itself is counted
            // in hiding.
            var own = Breaks(prop) ? finds.Where((_, n) => n % hiding == turn).ToList() : [];
            if (Breaks(prop)) turn++;
            return (JsonNode)new JsonObject
            {
                ["key"] = $"p{i + 1}", ["propSpawn"] = $"p{i + 1}", ["pPointID"] = i + 1, ["type"] = "prop",
                ["prop"] = new JsonObject { ["propID"] = "prop-" + prop, ["propName"] = prop, ["disable"] = false, ["drops"] = Drops(prop, own) },
            };
        })]);
    }

    JsonArray Drops(string prop, List<string> finds)
    {
        var kind = Kind(prop);
        if (finds.Count == 0 && kind.Text("drops") is { Length: > 0 } usual) finds = [usual];
        // Finds, or the usual drop where there are none, go in with an empty key; what a result
        // gives carries that result's name. Two leaves under "shake" become two drops of one leaf
        // each.
        var drops = finds.Select(find => ("", find)).Concat((kind["gives"] as JsonObject ?? []).SelectMany(entry => Amounts(entry.Value).SelectMany(item => Enumerable.Repeat((entry.Key, item.Key), item.Value))));
        return new([.. drops.Select((drop, i) => (JsonNode)new JsonObject { ["dropID"] = i + 1, ["itemID"] = Id(drop.Item2), ["itemName"] = drop.Item2, ["dropKey"] = drop.Item1, ["count"] = 1, ["disabled"] = false })]);
    }
}
