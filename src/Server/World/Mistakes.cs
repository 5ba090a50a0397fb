namespace Streetlore.Server;

// A writer hears of a slip before a player does.
partial class WorldData
{
    readonly List<string> _slips;

    /// <summary>What the files' reader could not make sense of, and what is written well and still never seen.</summary>
    public IEnumerable<string> Mistakes() => _slips.Concat(Lost());

    IEnumerable<string> Lost()
    {
        foreach (var stage in Stages.stages)
            foreach (var thing in Things(stage).Skip(ThingPlaces))
                yield return $"stages.json {stage.name}: there are {ThingPlaces} places, and none is left for \"{thing.name}\"";
        foreach (var place in Stages.stages.Where(stage => stage.after == "").GroupBy(stage => stage.order))
            if (place.ElementAtOrDefault(1) is { } second)
                yield return $"stages.json {second.name}: \"{place.First().name}\" has the order {place.Key} already";
        foreach (var club in Coupons.clubs)
            if (club.partner.Contains('_'))
                yield return $"coupons.json clubs: \"{club.partner}\" is cut at its \"_\" where a mission leads to its club";
        foreach (var sticker in Coupons.codes)
            if (!File.Exists(Files.Sticker(sticker.code + ".png")))
                yield return $"coupons.json codes: nobody has drawn the sticker for \"{sticker.code}\" yet";
    }

    /// <summary>Files of the client's content, by their names and by their whole paths; none where only the server is installed.</summary>
    static IEnumerable<string> Templates()
    {
        var folder = AppContext.BaseDirectory;
        while (folder is not null && !File.Exists(Path.Combine(folder, "content", "styles.xml"))) folder = Path.GetDirectoryName(folder);
        if (folder is null) return [];
        folder = Path.Combine(folder, "content");
        return System.IO.Directory.EnumerateFiles(folder, "*.xml", SearchOption.AllDirectories)
            .Select(file => Path.ChangeExtension(Path.GetRelativePath(folder, file), null).Replace('\\', '/'))
            .SelectMany(name => new[] { name, name.Split('/')[^1] });
    }
}
