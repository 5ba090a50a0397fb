using System.Text.Json;

namespace Streetlore.Server;

/// <summary>A name in both languages; places with a model of their own say which.</summary>
sealed record Name(string Zh, string En, string Kind = "", string? Model = null);

/// <summary>What streets and places are called, read from the world's buildings.json.</summary>
sealed class Names
{
    static readonly (string Zh, string En)[] Endings = [("街", "Street"), ("路", "Road"), ("巷", "Lane"), ("徑", "Walk")];

    readonly Dictionary<string, Name> _districts = [];
    readonly ILookup<string, Name> _places;

    public Names(string json)
    {
        using var document = JsonDocument.Parse(json);
        foreach (var district in document.RootElement.GetProperty("districts").EnumerateArray())
            _districts[Text(district, "name")] = new(Text(district, "zh"), Text(district, "en"));
        _places = document.RootElement.GetProperty("buildings").EnumerateArray().ToLookup(place => Text(place, "district"), place => new Name(
            Text(place, "zh"), Text(place, "en"), Text(place, "kind"), place.TryGetProperty("model", out var model) ? model.GetString() : null));

        static string Text(JsonElement element, string field) => element.GetProperty(field).GetString()!;
    }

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
