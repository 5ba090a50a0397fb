using System.Numerics;

namespace Streetlore;

/// <summary>Marks, on what stands on a roof, a spot below which there must be roof.</summary>
public sealed class RoofDeco : Behaviour
{
    public SceneObject? dectectPoint;
}

/// <summary>
/// Dresses the houses of the map as the server says: some by their id, the others by their number and height. Houses are
/// built on other threads, so everything that they may wear is ready before.
/// </summary>
public sealed class BuildingOutlooks
{
    readonly mBuildingOutlook _rules;
    readonly Dictionary<string, (Ornament Shape, Vector3? Spot)> _ornaments = [];

    public BuildingOutlooks(mBuildingOutlook rules)
    {
        _rules = rules;
        var addresses = rules.specify.Values.Concat(rules.general.roof.Values).Concat(rules.general.side.Values)
            .SelectMany(rule => new[] { rule.roof, rule.side }).OfType<string>().Distinct().Where(address => Find(address) is not null).ToList();
        Content.Current.Prepare(addresses);                 // they are built side by side
        foreach (var address in addresses)
        {
            var thing = Find(address)!.Make();
            _ornaments[address] = (new(thing), thing.Get<RoofDeco>()?.dectectPoint?.worldPosition);
            thing.DestroyNow();
        }
    }

    public static Template? Find(string? address) => address.IsEmpty() ? null : Content.Current.Find(address);

    /// <summary>The rule for this very house.</summary>
    public mBuildingOutlookGeneralData? RuleOf(Building house) => _rules.specify.GetValueOrDefault(house.Id);

    public Dress? DressFor(Building house)
    {
        var number = VectorMapFeature.NumberOf(house.Id);
        var turn = number / 100f * 360;
        mBuildingOutlookGeneralData? Of(Dictionary<string, mBuildingOutlookGeneralData> rules)
        {
            foreach (var (numbers, rule) in rules)
                if (VectorMapFeature.IsMatch(number, numbers) && rule.conditions?.conform(house.Height) != false && Fits(house, rule, turn))
                    return rule;
            return null;
        }
        var own = RuleOf(house);
        var (roof, side, material) = (own ?? Of(_rules.general.roof), own ?? Of(_rules.general.side), own ?? Of(_rules.general.material));
        return roof is null && side is null && material is null ? null
            : new(Color(material?.wallMaterial), Color(material?.roofMaterial), ShapeAt(roof?.roof), ShapeAt(side?.side), turn);
    }

    Ornament? ShapeAt(string? address) => address is not null && _ornaments.TryGetValue(address, out var known) ? known.Shape : null;

    /// <summary>Whether there is a roof under all the spots that a rule looks at.</summary>
    bool Fits(Building house, mBuildingOutlookGeneralData rule, float turn)
    {
        var spots = rule.detectPoints.Concat(rule.roof is not null && _ornaments.TryGetValue(rule.roof, out var known)
            && known.Spot is { } spot ? [spot] : []);
        return spots.All(point => Vector3.Transform(point, SceneObject.Turn(new(0, turn, 0))) is var at
            && house.Contains(house.middle + new Vector2(at.X, at.Z)));
    }

    static uint? Color(string? hex)
        => hex is { Length: 6 } && uint.TryParse(hex, System.Globalization.NumberStyles.HexNumber, null, out var color) ? color : null;
}
