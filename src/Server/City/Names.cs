namespace Streetlore.Server;

/// <summary>A name in both languages; places with a model of their own say which, and how high that is.</summary>
sealed record Name(string Zh, string En, string Kind = "", string? Model = null, double Height = 0);

/// <summary>What streets and places are called.</summary>
sealed class Names(BuildingsFile world)
{
    static readonly (string Zh, string En)[] Endings = [("街", "Street"), ("路", "Road"), ("巷", "Lane"), ("徑", "Walk")];

    readonly Dictionary<string, Name> _districts
        = world.districts.ToDictionary(district => district.name, district => new Name(district.zh, district.en));
    readonly ILookup<string, Name> _places = world.buildings.ToLookup(place => place.district, place => NameOf(place));

    static Name NameOf(Building place) => new(place.zh, place.en, $"{place.kind}", place.model == "" ? null : place.model, place.height);

    public Name Of(District district) => _districts[district.Name];

    public List<Name> PlacesIn(District district) => [.. _places[district.Name]];

    /// <summary>Streets are called after what one finds in them.</summary>
    public Name Street(District district, Dice dice)
    {
        var place = dice.Pick(70, [.. _places[district.Name].Where(place => place.Kind is "eat" or "shop" or "home")]);
        var (zh, en) = dice.Pick(71, Endings);
        return new(place.Zh + zh, $"{(place.En.StartsWith("The ") ? place.En[4..] : place.En)} {en}");
    }
}
