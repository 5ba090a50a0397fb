using System.Text.Json.Nodes;

namespace Streetlore.Server;

// Things that stand around in adventures: what they do when something reaches them, and what they hide.
partial class WorldData
{
    JsonNode Thing(string name) => Find("props", "props", name) ?? new JsonObject { ["name"] = name };
    static string Model(JsonNode thing) => thing.Text("model", thing.Text("name"));
    static bool Breaks(JsonNode thing) => thing.Int("hp") > 0 && !thing.Flag("pickup");
    static IEnumerable<(string Result, string Item)> Gives(JsonNode thing)
        => (thing["gives"] as JsonObject ?? []).SelectMany(entry => Amounts(entry.Value).SelectMany(item => Enumerable.Repeat((entry.Key, item.Key), item.Value)));

    object PropRecord(JsonNode thing) => new
    {
        _id = "prop-" + thing.Text("name"), name = thing.Text("name"), displayName = thing.Both(), description = thing["about"].Both(), type = "prop", display = true, image = "model:" + Model(thing), actionName = "", dropName = "",
        propData = new
        {
            propViewAddress = thing["template"] is null ? "models/props/" + thing.Text("name") : "props/" + thing.Text("template"), propDisplayAddress = thing.Text("map"), hp = thing.Int("hp"), def = thing.Int("def"), suggestItem = thing["wants"] is not null, suggestItemName = thing.Text("wants"), isPickup = thing.Flag("pickup"), parts = thing.List("parts").Select(PartRecord),
            customData = ForItsScripts(thing), infoData = Array.Empty<object>(),
        },
        actionData = !Breaks(thing) && thing["gives"] is null ? null : new
        {
            _id = "action-" + thing.Text("name"), name = thing.Text("name"), type = "prop", data = Breaks(thing) ? [Answer("hit", "atk", 1)] : Array.Empty<object>(),
            resultData = Gives(thing).Select(entry => entry.Result).Concat(Breaks(thing) ? ["hit"] : []).Distinct().Select(result => new { resultName = result, hpDamage = result == "hit" }),
        },
    };

    /// <summary>What only the scripts of its template read.</summary>
    static object ForItsScripts(JsonNode thing)
    {
        if (thing["story"] is JsonNode story) return new { story };
        if (thing["grows"] is JsonNode grows) return new { propProgressiveData = grows };
        if (thing["questions"] is null) return new { };
        static object Question(JsonNode one)
            => new { question = one["q"].Both(), choices = one.List("a").Select(choice => choice.Both()), correctAnswerIndex = 0 };
        return new { questions = thing.List("questions").Select(Question) };
    }

    /// <summary>What a thing answers to. Who names no attribute answers to everything.</summary>
    static object Answer(string result, string attribute, int least, bool keeps = false) => new
    {
        result, actionPriority = 0, responseOnItem = keeps ? "TakeTheThrowItem" : "Keep", attribute = attribute == "" ? [] : new[] { new { field = attribute, value = least, check = "gte" } },
    };

    object PartRecord(JsonNode part) => new { key = part.Text("key"), defaultStatus = part.List("status").First().Text("key"), catchableLevel = part.Int("catch"), status = part.List("status").Select(StatusRecord), shareKeyData = (part["numbers"] as JsonObject ?? []).Select(entry => new { key = entry.Key, data = entry.Value }) };

    object StatusRecord(JsonNode status)
    {
        var speaker = Find("people", "people", status.Text("who")) ?? Find("creatures", "creatures", status.Text("who"));
        return new
        {
            key = status.Text("key"), toSceneSignal = status.Text("signal"), animationTriggerOnEnterStatus = status.Text("shows"), fromPartReactionMessage = status.Texts("words"), gainScore = status.Int("score"), resultTriggerOnProp = status.Text("gives"),
            turnOnCatchable = status["catchable"] is not null, statusHp = status.Int("hp"), displayUI = Shown(status), accident = Trouble(status["trouble"]), broadCastMessage = status.Text("tells"),
            requestWebView = status["page"] is not null, openWebViewUrl = OurPage(status.Text("page")), requestJumpOutWeb = status["link"] is not null, jumpOutWebUrl = OurPage(status.Text("link")),
            actions = status.List("takes").Select(way => Answer(way.Text("result"), way.Text("attribute"), way.Int("least"), way["keeps"] is not null)),
            changes = status.List("on").Select(change => new { requirement = change.Text("when"), keyToTrigger = change.Text("key"), toStatus = change.Text("to"), time = change.Number("after"), timeCount = change.Number("more"), reactionKeyToOtherPart = change.Text("calls") }),
            requestSpeech = status["says"] is not null, localSpeakerName = speaker?.Both(), speakerImageAddress = Picture(speaker), speech = status.List("says").Select(pages => new { localContent = pages.AsArray().Select(page => page.Both()) }),
        };
    }

    /// <summary>A page of the game's own begins with "/".</summary>
    string OurPage(string page) => page.StartsWith('/') ? address + page : page;

    /// <summary>What floats over it: something to say, a wish, or a bar that fills in so many seconds.</summary>
    static object? Shown(JsonNode status)
        => status["bubble"] is not null ? new { type = "TalkBubble" } : status["wants"] is not null ? new { type = "SuggestItem", itemName = status.Text("wants") } : status["fills"] is not null ? new { type = "Time", value = status.Number("fills") } : null;

    /// <summary>What goes wrong now and then, and what helps.</summary>
    static object? Trouble(JsonNode? trouble) => trouble is null ? null : new
    {
        performAccident = true, coolDown = trouble.Number("every"), maxRandTime = trouble.Number("more"), accident = trouble.List("of").Select(one => new { requestItemAttribute = one.Text("needs"), requestItem = one.Text("item"), probVal = one.Int("odds", 1) }),
    };

    // ---- in a scene

    /// <summary>What a stage wants to have, each as often as its goal asks for it.</summary>
    IEnumerable<JsonNode> Things(JsonNode stage)
    {
        var needed = stage["goal"].List("events").ToDictionary(entry => entry.Text("key"), entry => entry.Int("count", 1));
        int TimesOf(JsonNode thing) => Wakes(thing) is { } signal ? needed.GetValueOrDefault(signal, 1) : 1;
        return stage.Texts("props").Select(Thing).SelectMany(thing => Enumerable.Repeat(thing, TimesOf(thing)));
    }

    /// <summary>What stands where, and what lies in it. All that a stage hides is dealt out to the things that break.</summary>
    IEnumerable<object> Standing(JsonNode stage)
    {
        var things = Things(stage).Take(ThingPlaces).ToList();
        var (hidden, hiding, turn) = (Amounts(stage["finds"]).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).ToList(), things.Count(Breaks), 0);
        foreach (var (i, thing) in things.Index())
        {
            List<string> finds = Breaks(thing) ? [.. hidden.Where((_, n) => n % hiding == turn)] : [];
            if (Breaks(thing)) turn++;
            if (finds.Count == 0 && thing["drops"] is not null) finds.Add(thing.Text("drops"));
            yield return At(thing.Int("spot", i + 1), thing, finds.Select(find => ("", find)).Concat(Gives(thing)));
        }
        foreach (var thing in Lying(stage, FirstGroundPlace, "prop")) yield return thing;
        yield return At(StoryPlace, Storyteller(stage), []);
    }

    /// <summary>What somebody has dropped there, each thing at the next place.</summary>
    IEnumerable<object> Lying(JsonNode scene, int firstPlace, string kind)
        => Amounts(scene["lies"]).SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).Select((item, i) => At(firstPlace + i, Thing("found_thing"), [("", item)], kind));

    /// <param name="kind">Other kinds than "prop" stand at any free place for such.</param>
    static object At(int place, JsonNode thing, IEnumerable<(string Result, string Item)> holds, string kind = "prop") => new
    {
        key = $"{kind}{place}", propSpawn = $"{kind}{place}", pPointID = place, type = kind,
        prop = new
        {
            propID = "prop-" + thing.Text("name"), propName = thing.Text("name"), disable = false,
            drops = holds.Select((drop, n) => new { dropID = n + 1, itemID = Id(drop.Item), itemName = drop.Item, dropKey = drop.Result, count = 1, disabled = false }),
        },
    };

    /// <summary>What a thing tells the scene once and for all; a stage needs as many of these as its goal asks for.</summary>
    static string? Wakes(JsonNode thing) => thing.List("parts").SelectMany(part => part.List("status")).FirstOrDefault(status => status["signal"] is not null && status["on"] is null)?.Text("signal");
}
