namespace Streetlore.Server;

// How a big worry comes in, what is said halfway, and how a stage ends: told by a thing that nobody sees and that stands in every stage.
partial class WorldData
{
    const int StoryPlace = 14;

    Thing Storyteller(Stage stage)
    {
        var lines = new List<(string Key, StoryLine Line)> { ("end", stage.story.end) };
        if (stage.story.later is { } later) lines.Insert(0, ("later", later));
        return new()
        {
            name = "story_" + stage.name,
            zh = stage.zh,
            en = stage.en,
            about = stage.about,
            template = "Storyteller",
            parts = [new() { key = "main", status = [.. lines.Select(line => StoryStatus(line.Key))] }],
            story = new([.. lines.Select(line => Ending(line.Key, line.Line)), .. Halfway(stage)], WhatHelps(stage)),
        };
    }

    /// <summary>Where one comes again and again, the end is only true once something there has said that it is finished.</summary>
    static ThingStatus StoryStatus(string key)
    {
        var done = new StatusChange { when = ChangeRequirement.BroadCastMessage, key = "StoryDone", to = "end" };
        return new() { key = key, on = key == "later" ? [done] : [] };
    }

    EndingLine Ending(string key, StoryLine line)
    {
        var speaker = Speaker(line.who);
        return new(key, speaker.Both(), speaker?.model ?? "", line.Both(), line.with);
    }

    /// <summary>A line without a speaker is told by nobody in particular.</summary>
    IEnumerable<EndingLine> Halfway(Stage stage)
    {
        if (stage.story.middle is not { } middle) yield break;
        var (who, words) = Quote(middle);
        yield return new("middle", who?.Both() ?? new("", ""), null, words, []);
    }

    /// <summary>What cannot speak for itself, such as a pot that dreams, is quoted by Grandpa Mo.</summary>
    internal (Speaker Who, Both Words) Opening(Stage stage)
    {
        var (who, words) = Quote(stage.story.start);
        return (who ?? Person("gm"), words);
    }

    /// <summary>Lines are written as in a play: whoever stands before the colon says the rest.</summary>
    (Speaker? Who, Both Words) Quote(Words words)
    {
        var line = words.Both();
        var (zh, en) = (line.zh.Split('：', 2), line.en.Split(": ", 2));
        var who = zh.Length < 2 ? null : People.people.Concat<Speaker>(Creatures.creatures).FirstOrDefault(one => one.zh.Contains(zh[0]));
        return who is null ? (null, line) : (who, new(zh[^1], en[^1]));
    }

    Speaker? Speaker(string name) => (Speaker?)People.people.Called(name) ?? Creatures.creatures.Called(name);

    /// <summary>Of what one is advised to bring, that which the stage's big worry has a weakness for.</summary>
    string WhatHelps(Stage stage)
    {
        var worries = stage.goal.monsters.Keys.Select(name => Creatures.creatures.Called(name));
        var weak = worries.OfType<Creature>().SelectMany(worry => worry.weak.Keys).ToHashSet();
        bool Works(string item) => Item(item).attributes.Keys.Any(weak.Contains);
        return stage.advice.Find(Works) ?? stage.advice.FirstOrDefault("");
    }
}
