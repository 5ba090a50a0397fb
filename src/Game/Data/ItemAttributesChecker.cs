/*
 * Compares the numbers an item carries with the demands of a prop action. CheckReact puts each
 * demand through Has, which looks up the item's own number and leaves the comparison to
 * ValidateValue.
 */
namespace Streetlore;

/// <summary>The one test of what an item can do to a thing. Who asks for nothing takes everything.</summary>
public static class ItemAttributesChecker
{
    public static bool ValidateValue(int properties, int targetValue, GameDefine.Check check) => check switch
    {
        GameDefine.Check.equal => properties == targetValue,
        GameDefine.Check.lte => properties <= targetValue,
        GameDefine.Check.lt => properties < targetValue,
        GameDefine.Check.gt => properties > targetValue,
        GameDefine.Check.gte => properties >= targetValue,
        _ => false,
    };

    /// <summary>
    /// A missing field fails under each check, so an absent number does not count as 0: lte 5
    /// refuses an item without the field.
    /// </summary>
    internal static bool Has(Dictionary<string, int> item, string? field, int value, GameDefine.Check check)
        => field is not null && item.TryGetValue(field, out var own) && ValidateValue(own, value, check);

    public static bool CheckReact(Dictionary<string, int> itemAttributes, List<PropAction.PropActionAttribute> wanted)
        => wanted.TrueForAll(one => Has(itemAttributes, one.field, one.value, one.check));
}
