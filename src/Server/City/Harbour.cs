/*
 * Draws one bay from its plot and numbered throws, so that each tile showing it gets the same
 * mole, lighthouse and jetties.
 */
namespace Streetlore.Server;

/// <summary>A bay beside the river: a mole with the lighthouse, and jetties where the boats lie.</summary>
sealed class Harbour(Sheet sheet, Names names, Dice dice)
{
    public void Draw(Plot bay)
    {
        if (!sheet.Shows(bay.Grown(30))) return;
        var isLeft = dice.Throw(30) < 0.5;
        var light = new Spot(bay.Middle.X, bay.Low + 9);
        sheet.Add(Way.Mole, new(isLeft ? bay.Left - 4 : bay.Right + 4, light.Y), light);
        var house = names.PlacesIn(District.Pier).Find(place => place.Model == "lighthouse");
        // The middle stays in the plan, as the id is made from it; only the outline is bent.
        sheet.AddBuilding(light, Footprint.Round(Belt.Bend(light), 9), house?.Height ?? 29, house, isLeft ? 150 : 210);

        // Cutting off decimals gives 2, 3 or 4.
        var count = (int)dice.Throw(31, 2, 4.99);
        for (var k = 0; k < count; k++)
        {
            var x = bay.Left + bay.Width * (k + 0.5) / count;
            sheet.Add(Way.Pier, new(x, bay.High + 3), new(x, bay.High - dice.Throw(32 + k, 38, 60)));
        }
    }
}
