/*
 * Turns the things of the world files into the records that clients read, and sets them out in a
 * stage. PropRecord describes a thing once, with its parts and statuses, while At puts one at a
 * place and points back to that record by its "prop-" id. Standing drives the second half: it
 * takes the things from Things, deals the stage's hidden items out among those that break, then
 * adds what lies on the ground and the storyteller.
 */
namespace Streetlore.Server;

// Things that stand around in adventures: what they do when something reaches them, and what they hide.
partial class WorldData
{
    /// <summary>
    /// An unknown name does not fail: it gives a new thing with that name and otherwise default
    /// fields, so callers need not expect null.
    /// </summary>
    Thing Thing(string name) => Props.props.Called(name) ?? new() { name = name };
    static string Model(Thing thing) => thing.model == "" ? thing.name : thing.model;
    /// <summary>
    /// Unrolls result, item and amount into one pair for each piece: "hit" with 2 of "coin" gives
    /// ("hit", "coin") twice. A thing that gives nothing yields an empty sequence.
    /// </summary>
    static IEnumerable<(string Result, string Item)> Gives(Thing thing)
        => (thing.gives ?? []).SelectMany(entry => entry.Value.SelectMany(item => Enumerable.Repeat((entry.Key, item.Key), item.Value)));

    /// <summary>
    /// The action is null for a thing that neither breaks nor gives. Distinct keeps one entry for a
    /// result that comes from both sides: a thing that breaks and gives under "hit" and "open"
    /// lists hit and open, and hit alone does damage.
    /// </summary>
    object PropRecord(Thing thing) => new
    {
        _id = "prop-" + thing.name,
        name = thing.name,
        displayName = thing.Both(),
        description = thing.about.Both(),
        type = "prop",
        display = true,
        image = "model:" + Model(thing),
        actionName = "",
        dropName = "",
        propData = new
        {
            propViewAddress = thing.view,
            propDisplayAddress = thing.map,
            hp = thing.hp,
            def = thing.def,
            suggestItem = thing.wants != "",
            suggestItemName = thing.wants,
            suggestionToolsName = thing.tools,
            isPickup = thing.pickup,
            parts = thing.parts.Select(PartRecord),
            customData = ForItsScripts(thing),
            infoData = thing.pages.Select(Info),
        },
        actionData = !thing.breaks && thing.gives is null ? null : new
        {
            _id = "action-" + thing.name,
            name = thing.name,
            type = "prop",
            data = thing.breaks ? [Answer("hit", "atk", 1)] : Array.Empty<object>(),
            resultData = Gives(thing).Select(entry => entry.Result).Concat(thing.breaks ? ["hit"] : []).Distinct().Select(result => new
            {
                resultName = result,
                hpDamage = result == "hit",
            }),
        },
    };

    /// <summary>What only the scripts of its template read.</summary>
    static object ForItsScripts(Thing thing)
    {
        // The first that is set wins: a thing with a story sends neither its growth nor its
        // questions.
        if (thing.story is { } story) return new { story };
        if (thing.grows is { } grows) return new { propProgressiveData = grows };
        if (thing.questions is null) return new { };
        // The right answer must stand first in the file, since the index sent is 0 for each
        // question.
        static object Ask(Question one)
            => new { question = one.q.Both(), choices = one.a.Select(choice => choice.Both()), correctAnswerIndex = 0 };
        return new { questions = thing.questions.Select(Ask) };
    }

    /// <summary>What a thing answers to. Who names no attribute answers to everything.</summary>
    static object Answer(string result, string attribute, int least, bool keeps = false) => new
    {
        result,
        actionPriority = 0,
        responseOnItem = keeps ? "TakeTheThrowItem" : "Keep",
        attribute = attribute == "" ? [] : new[] { new { field = attribute, value = least, check = "gte" } },
    };

    /// <summary>
    /// The first status in the file is the one a part starts in, so their order matters and a part
    /// needs at least one: First throws on an empty list.
    /// </summary>
    object PartRecord(ThingPart part) => new
    {
        key = part.key,
        defaultStatus = part.status.First().key,
        catchableLevel = part.@catch,
        status = part.status.Select(StatusRecord),
        shareKeyData = part.numbers.Select(entry => new { key = entry.Key, data = entry.Value }),
    };

    object StatusRecord(ThingStatus status)
    {
        var speaker = Speaker(status.who);
        // An empty page or link turns its request flag off, and OurPage hands it back unchanged.
        // For speech it is null that turns the flag off; an empty list would still ask for one.
        return new
        {
            key = status.key,
            toSceneSignal = status.signal,
            animationTriggerOnEnterStatus = status.shows,
            fromPartReactionMessage = status.words,
            gainScore = status.score,
            resultTriggerOnProp = status.gives,
            turnOnCatchable = status.catchable,
            statusHp = status.hp,
            displayUI = Shown(status),
            accident = Accidents(status.trouble),
            broadCastMessage = status.tells,
            requestWebView = status.page != "",
            openWebViewUrl = OurPage(status.page),
            requestJumpOutWeb = status.link != "",
            jumpOutWebUrl = OurPage(status.link),
            actions = status.takes.Select(way => Answer(way.result, way.attribute, way.least, way.keeps)),
            changes = status.on.Select(change => new
            {
                requirement = change.when,
                keyToTrigger = change.key,
                toStatus = change.to,
                time = change.after,
                timeCount = change.more,
                reactionKeyToOtherPart = change.calls,
            }),
            requestSpeech = status.says is not null,
            localSpeakerName = speaker?.Both(),
            speakerImageAddress = Picture(speaker?.model),
            broadCastOnSpeechEnd = status.afterwards == "" ? Array.Empty<string>() : [status.afterwards],
            speech = (status.says ?? []).Select(pages => new { localContent = pages.Select(page => page.Both()) }),
        };
    }

    /// <summary>A page of the game's own begins with "/".</summary>
    internal string OurPage(string page) => page.StartsWith('/') ? address + page : page;

    /// <summary>What floats over it: something to say, a wish, or a bar that fills in so many seconds.</summary>
    static object? Shown(ThingStatus status)
    {
        // One thing floats at a time, in this order: the bubble hides a wish, and a wish hides the
        // bar. A bar of 0 seconds is still sent, as null alone means none.
        if (status.bubble) return new { type = "TalkBubble" };
        if (status.wants != "") return new { type = "SuggestItem", itemName = status.wants };
        return status.fills is { } seconds ? new { type = "Time", value = seconds } : null;
    }

    /// <summary>What goes wrong now and then, and what helps.</summary>
    static object? Accidents(Trouble? trouble) => trouble is null ? null : new
    {
        performAccident = true,
        coolDown = trouble.every,
        maxRandTime = trouble.more,
        accident = trouble.of.Select(one => new { requestItemAttribute = one.needs, requestItem = one.item, probVal = one.odds }),
    };

    // ---- in a scene

    /// <summary>What a stage wants to have, each as often as its goal asks for it.</summary>
    IEnumerable<Thing> Things(Stage stage)
    {
        var needed = stage.goal.events.ToDictionary(entry => entry.key, entry => entry.count);
        // With a goal of 3 for a signal, a thing that wakes it is set out 3 times for each time
        // the stage lists it; a count of 0 leaves it out. Other things stand once per listing.
        int TimesOf(Thing thing) => Wakes(thing) is { } signal ? needed.GetValueOrDefault(signal, 1) : 1;
        return stage.props.Select(Thing).SelectMany(thing => Enumerable.Repeat(thing, TimesOf(thing)));
    }

    /// <summary>What stands where, and what lies in it. All that a stage hides is dealt out to the things that break.</summary>
    IEnumerable<object> Standing(Stage stage)
    {
        // Cut to the places there are before the breaking things are counted, so that nothing
        // hidden is dealt to a thing that does not stand.
        var things = Things(stage).Take(ThingPlaces).ToList();
        var hidden = stage.finds.SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value)).ToList();
        var breaking = things.Count(thing => thing.breaks);
        var turn = 0;
        foreach (var (i, thing) in things.Index())
        {
            // Deals like cards: of 5 hidden items and 2 breaking things, the first gets numbers 0,
            // 2 and 4, the second 1 and 3. The list is filled at once, before turn moves on; a
            // query left open would read the later value of turn.
            List<string> finds = thing.breaks ? [.. hidden.Where((_, n) => n % breaking == turn)] : [];
            if (thing.breaks) turn++;
            // A thing's own drop stands in where the deal gave it nothing, whether it breaks or
            // not.
            if (finds.Count == 0 && thing.drops != "") finds.Add(thing.drops);
            // Without a spot of its own a thing takes its position in the list, counted from 1.
            // Finds go under an empty result, gifts under their own.
            yield return At(thing.spot ?? i + 1, thing, finds.Select(find => ("", find)).Concat(Gives(thing)));
        }
        foreach (var thing in Lying(stage.lies, FirstGroundPlace, "prop")) yield return thing;
        yield return At(StoryPlace, Storyteller(stage), []);
    }

    /// <summary>What somebody has dropped there, each thing at the next place.</summary>
    IEnumerable<object> Lying(Amounts lies, int firstPlace, string kind)
        => lies.SelectMany(entry => Enumerable.Repeat(entry.Key, entry.Value))
            .Select((item, i) => At(firstPlace + i, Thing("found_thing"), [("", item)], kind));

    /// <param name="kind">Other kinds than "prop" stand at any free place for such.</param>
    static object At(int place, Thing thing, IEnumerable<(string Result, string Item)> holds, string kind = "prop") => new
    {
        key = $"{kind}{place}",
        propSpawn = $"{kind}{place}",
        pPointID = place,
        type = kind,
        prop = new
        {
            propID = "prop-" + thing.name,
            propName = thing.name,
            disable = false,
            drops = holds.Select((drop, n) => new
            {
                dropID = n + 1,
                itemID = Id(drop.Item),
                itemName = drop.Item,
                dropKey = drop.Result,
                count = 1,
                disabled = false,
            }),
        },
    };

    /// <summary>What a thing tells the scene once and for all; a stage needs as many of these as its goal asks for.</summary>
    static string? Wakes(Thing thing)
        => thing.parts.SelectMany(part => part.status).FirstOrDefault(status => status.signal != "" && status.on.Count == 0)?.signal;
}
