using System.Collections;

namespace Streetlore;

/// <summary>
/// How stories and broadcasts tell a page: letter by letter, and then until what plays beside it has ended. Who is in a
/// hurry has all of it at once.
/// </summary>
static class PageReading
{
    const float Check = 0.1f;

    public static IEnumerator Type(Text text, string words, float secondsALetter, Func<bool> isHurried)
    {
        var start = Host.Current.time;
        text.text = words;
        // slow frames have several at once
        for (var shown = 1; shown <= words.Length && !isHurried(); shown = 1 + (int)((Host.Current.time - start) / secondsALetter))
        {
            text.seen = shown;
            yield return null;
        }
        text.text = words;
    }

    /// <summary>Whatever goes round and round is not waited for.</summary>
    public static IEnumerator PlayOut(List<Timeline> timelines, float hurriedSpeed, Func<bool> isHurried)
    {
        var ending = timelines.FindAll(timeline => timeline.IsAlive() && !timeline.loop);
        var left = ending.Select(timeline => timeline.duration - timeline.time).Append(0).Max();
        for (; left > 0 && !isHurried(); left -= Check) yield return Wait.Seconds(Check);
        if (!isHurried()) yield break;
        foreach (var timeline in ending) if (timeline.IsAlive() && timeline.owner.isActive) timeline.speed = hurriedSpeed;
        if (left > 0) yield return Wait.Seconds(left / hurriedSpeed);
    }

    /// <summary>Gives a timeline's parts to those who are only there when the game runs, by their names.</summary>
    public static void Cast(Timeline timeline, Func<string, SceneObject?> find)
    {
        foreach (var part in timeline.tracks) if (part.name != "Markers" && part.target is null) part.target = find(part.name);
    }
}
