namespace Streetlore.Server;

/// <summary>A house of our stories, as the city has it here.</summary>
/// <param name="Away">Metres from whoever asks.</param>
sealed record House(CityPlace Place, Building Known, double Away)
{
    /// <summary>The city has built nothing special for it, so it can become anything.</summary>
    public bool isPlain => Known.model == "";
}

/// <summary>
/// The houses around somebody, nearest first, until something takes them. The city is cut into corners, and each has one kind
/// of shop or board. Three by three of them have all kinds, whichever one stands in, so a house stays what it is while
/// somebody walks past. That is room for nine kinds.
/// </summary>
sealed class FreeHouses
{
    const double CornerSize = 0.0014;                       // degrees, some 150 m
    const int Across = 3;
    const int TeaFirst = 5;                                 // the first kind, around the place where everyone begins
    /// <summary>How far one goes for a new story: its pin should be in sight.</summary>
    public const double Stroll = 150;

    readonly List<House> _free;
    readonly (int Row, int Column) _here;
    readonly Dictionary<(int Row, int Column), House> _corners;

    public FreeHouses(List<House> houses, double lat, double lng)
    {
        _free = houses;
        _here = CornerOf(lat, lng);
        _corners = houses.Where(house => house.isPlain).GroupBy(house => CornerOf(house.Place.Latitude, house.Place.Longitude))
            .ToDictionary(corner => corner.Key, corner => corner.MinBy(house => house.Place.Building, StringComparer.Ordinal)!);
    }

    static (int Row, int Column) CornerOf(double lat, double lng) => ((int)Math.Floor(lat / CornerSize), (int)Math.Floor(lng / CornerSize));

    static int KindOf(int row, int column)
    {
        static int Place(int number) => (number % Across + Across) % Across;        // south and west count below 0
        return (Place(row) * Across + Place(column) + TeaFirst) % (Across * Across);
    }

    /// <summary>The house is no longer free. The nearest, where none is wanted; nothing when all are taken.</summary>
    public House? Take(House? wanted)
    {
        var house = wanted ?? _free.FirstOrDefault();
        if (house is not null) _free.Remove(house);
        return house;
    }

    public House? Named(string name, double within) => _free.Find(house => house.Known.name == name && house.Away < within);

    /// <summary>One of those that somebody knows already.</summary>
    public House? Known(List<string> buildings, double within)
        => _free.Find(house => house.Away < within && buildings.Contains(house.Place.Building));

    /// <summary>A place that is worth a visit, else the nearest house that no shop will want.</summary>
    public House? ForStory()
        => _free.Find(house => !house.isPlain && house.Away < Stroll) ?? _free.Find(house => house.isPlain && !_corners.ContainsValue(house));

    /// <summary>In the corner that has this kind; else so far away that nobody sees it change.</summary>
    public House? ForKind(int kind)
    {
        for (var row = _here.Row - 1; row <= _here.Row + 1; row++)
            for (var column = _here.Column - 1; column <= _here.Column + 1; column++)
                if (KindOf(row, column) == kind && _corners.TryGetValue((row, column), out var house) && _free.Contains(house))
                    return house;
        return _free.FindLast(house => house.isPlain);
    }
}
