namespace Streetlore.Server;

static class Metres
{
    public const double InDegree = 111_320;

    public static double Between(double lat, double lng, double toLat, double toLng)
    {
        var (x, y) = ((toLng - lng) * Math.Cos(lat * Math.PI / 180), toLat - lat);
        return Math.Sqrt(x * x + y * y) * InDegree;
    }
}

/// <summary>A house of our stories, as the city has it here.</summary>
/// <param name="Away">Metres from whoever asks.</param>
sealed record House(CityPlace Place, Building Known, double Away)
{
    /// <summary>The city has built nothing special for it, so it can become anything.</summary>
    public bool isPlain => Known.model == "";
}

/// <summary>
/// The houses around somebody, nearest first, until something takes them. The city is cut into corners, and each has one kind
/// of shop or board, whoever asks: a house stays what it is while somebody walks past. There is room for sixteen kinds; while
/// there are fewer, some have a second house in the neighbourhood.
/// </summary>
sealed class FreeHouses
{
    const double CornerSize = 0.0014;                       // degrees, some 150 m
    const int Across = 4;
    /// <summary>How far one goes for a new story: its pin should be in sight.</summary>
    public const double Stroll = 150;

    /// <summary>The kinds of four by four corners, which repeat all over the earth. Eight apart lie as far apart as can be.</summary>
    static readonly int[,] Kinds =
    {
        { 0, 5, 2, 7 },
        { 3, 6, 1, 4 },
        { 10, 15, 8, 13 },
        { 9, 12, 11, 14 },
    };
    /// <summary>The first kind lies where everyone begins.</summary>
    const int FirstRow = 3, FirstColumn = 1;

    /// <summary>So far from one story's door to the next one's, in metres: else their pins cover each other.</summary>
    const double Apart = 50;

    readonly List<House> _free, _taken = [];
    /// <summary>The one house of each corner that a shop or a board takes.</summary>
    readonly Dictionary<House, int> _kinds;

    public FreeHouses(List<House> houses)
    {
        _free = houses;
        _kinds = houses.Where(house => house.isPlain).GroupBy(CornerOf)
            .ToDictionary(corner => corner.MinBy(house => house.Place.Building, StringComparer.Ordinal)!, corner => KindOf(corner.Key));
    }

    static (int Row, int Column) CornerOf(House house)
        => ((int)Math.Floor(house.Place.Latitude / CornerSize), (int)Math.Floor(house.Place.Longitude / CornerSize));

    static int KindOf((int Row, int Column) corner)
    {
        static int Place(int number) => (number % Across + Across) % Across;        // south and west count below 0
        return Kinds[Place(corner.Row - FirstRow), Place(corner.Column - FirstColumn)];
    }

    /// <summary>The house is no longer free. The nearest, where none is wanted; nothing when all are taken.</summary>
    public House? Take(House? wanted)
    {
        var house = wanted ?? _free.FirstOrDefault();
        if (house is null) return null;
        _free.Remove(house);
        _taken.Add(house);
        return house;
    }

    public House? Named(string name, double within) => _free.Find(house => house.Known.name == name && house.Away < within);

    /// <summary>One of those that somebody knows already.</summary>
    public House? Known(List<string> buildings, double within)
        => _free.Find(house => house.Away < within && buildings.Contains(house.Place.Building));

    /// <summary>A place that is worth a visit, else the nearest house that no shop will want; neither next door to another story.</summary>
    public House? ForStory()
        => _free.Find(house => !house.isPlain && house.Away < Stroll && IsApart(house))
            ?? _free.Find(house => house.isPlain && !_kinds.ContainsKey(house) && IsApart(house));

    bool IsApart(House house)
        => _taken.TrueForAll(other => Metres.Between(house.Place.Latitude, house.Place.Longitude, other.Place.Latitude, other.Place.Longitude) > Apart);

    /// <summary>The nearest ones for one of so many kinds.</summary>
    public IEnumerable<House> ForKind(int kind, int of)
    {
        for (; kind < Kinds.Length; kind += of)
            if (_free.Find(house => _kinds.TryGetValue(house, out var own) && own == kind) is { } house) yield return house;
    }

    /// <summary>Which one of its kind it is in the neighbourhood, from 0, whoever asks.</summary>
    public int NumberOf(House house, int of) => _kinds[house] / of;
}
