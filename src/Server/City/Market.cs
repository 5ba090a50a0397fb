/*
 * Sets a gate and rows of stalls along a straight line of the plan, leaving it to the sheet to
 * drop those whose middle lies outside the tile.
 */
namespace Streetlore.Server;

/// <summary>The street of the night market: a gate at its end, and stalls on both sides.</summary>
sealed class Market(Sheet sheet, Names names, Dice dice)
{
    public void Draw(Spot from, Spot to)
    {
        var length = (to - from).Length;
        Spot way = (to - from) * (1 / length), aside = new(-way.Y, way.X);
        var gate = from + way * 26;
        var name = names.PlacesIn(District.Alley).Find(place => place.Model == "market_gate");
        sheet.AddBuilding(gate, Footprint.Round(Belt.Bend(gate), 9), 11, name, way.X > 0.5 ? 90 : 0);
        // A street of 100 m has rows at 44 to 76; one of 64 m or less has only its gate.
        for (var at = 44; at < length - 20; at += 8)
            foreach (var side in (ReadOnlySpan<int>)[-1, 1])
            {
                // Rows lie 8 apart, so at - 1 and at + 1 never repeat a throw.
                if (dice.Throw(at + side) < 0.25) continue;
                var middle = from + way * at + aside * (side * 4.6);
                sheet.AddBuilding(middle, Footprint.Box(Plot.Around(middle, 4.8, 4.8), way.X > 0.5 ? Side.Low : Side.Left), 3.4);
            }
    }
}
