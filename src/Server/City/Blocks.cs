/*
 * Fills one quarter of a district by cutting it in two again and again. Draw picks at most one
 * sight and starts the first Divide, which lays a street along each cut until the pieces are small
 * enough to be blocks. DrawBlock makes a block a park or hands it to the second Divide, which cuts
 * it into plots for houses without streets between. Each half gets dice of its own from For, so a
 * half outside the sheet can be skipped without changing the other.
 */
namespace Streetlore.Server;

/// <summary>A quarter of one district: its small streets, parks and houses.</summary>
sealed class Blocks(Sheet sheet, Names names, District district, Dice quarter)
{
    /// <summary>The least side of a plot that a place with its own model takes.</summary>
    const double Special = 28;

    /// <summary>
    /// Places without a model lend their names to ordinary houses; gates and parks are not houses.
    /// </summary>
    readonly List<Name> _houses = names.PlacesIn(district).FindAll(place => place.Model is null && place.Kind is not ("gate" or "park"));
    readonly List<Name> _parks = names.PlacesIn(district).FindAll(place => place.Kind == "park");

    public void Draw(Plot plot, Rims rims)
    {
        var sights = names.PlacesIn(district).FindAll(place => place.Model is not (null or "lighthouse" or "market_gate"));
        // Not every quarter with sights to choose from gets one: the throw must be under 0.65.
        var special = sights.Count > 0 && quarter.Throw(61) < 0.65 ? quarter.Pick(60, sights) : null;
        Divide(plot, rims, quarter, special, isFirst: true);
    }

    /// <param name="special">A place to visit that must find its plot in here: it goes down one branch to the end.</param>
    void Divide(Plot plot, Rims rims, Dice dice, Name? special, bool isFirst)
    {
        // Grown by 20, so a plot just beyond the sheet is still cut and its streets drawn.
        if (!sheet.Shows(plot.Grown(20))) return;
        if (Math.Max(plot.Width, plot.Height) < district.Block)
        {
            DrawBlock(plot.Within(rims), dice, special);
            return;
        }
        var cut = plot.Cut(dice.Throw(0, 0.37, 0.63));
        // The main street can only be the first cut; later ones go by the direction of the cut.
        var way = (isFirst ? MainStreet(dice) : null) ?? (cut.IsUpright ? district.Across : district.Along);
        sheet.Add(way, cut.From, cut.To, way == Way.Market ? names.Of(district) : names.Street(district, dice));
        if (isFirst && district == District.Hill) sheet.Add(Way.Tram, cut.From, cut.To);
        if (way == Way.Market) new Market(sheet, names, dice).Draw(cut.From, cut.To);
        // Each half keeps half the street's width free on the side of the cut. The rims are taken
        // off only when the block is drawn.
        var (first, second) = rims.Cut(cut.IsUpright, way.Half);
        // The sight goes with one half and null with the other, so it cannot be drawn twice.
        var goesFirst = dice.Throw(1) < 0.5;
        Divide(cut.First, first, dice.For(1), goesFirst ? special : null, isFirst: false);
        Divide(cut.Second, second, dice.For(2), goesFirst ? null : special, isFirst: false);
    }

    /// <summary>Some quarters have a street of their own kind through their middle.</summary>
    Way? MainStreet(Dice dice)
    {
        // Null leaves the choice to the direction of the cut.
        if (district == District.Hill) return Way.Street;
        return district == District.Alley && dice.Throw(3) < 0.6 ? Way.Market : null;
    }

    void DrawBlock(Plot block, Dice dice, Name? special)
    {
        // A strip this thin is left bare.
        if (Math.Min(block.Width, block.Height) < 9) return;
        // Without a sight, chance makes the park, by the district's share of green. The striped
        // tent always stands in one; other sights get a plot among the houses.
        if (special is null && dice.Throw(2) < district.Green || special?.Model == "striped_tent")
        {
            DrawPark(block, dice, special);
            return;
        }
        sheet.AddArea("landuse", district.Use, block);
        // The block is passed twice: the first shrinks with each cut, the second stays, so that
        // Front can tell which edges lie on a street.
        Divide(block, block, dice, special);
    }

    void DrawPark(Plot park, Dice dice, Name? special)
    {
        sheet.AddArea("park", "public_park", park, _parks.Count > 0 ? dice.Pick(3, _parks) : null);
        sheet.AddArea("landcover", "grass", park.Grown(-4));
        var middle = park.Middle;
        // Measured on the shorter side, so a pitch of 42 by 26 fits either way round.
        var isLarge = Math.Min(park.Width, park.Height) > 55;
        if (special is not null) DrawSpecial(Plot.Around(middle, Special, Special), park, special);
        else if (isLarge && dice.Throw(4) < 0.4) sheet.AddPond(middle, park.Width * 0.5, park.Height * 0.5);
        else if (isLarge && dice.Throw(4) < 0.7)
            sheet.AddArea("landuse", "pitch", park.Width > park.Height ? Plot.Around(middle, 42, 26) : Plot.Around(middle, 26, 42));
        else
        {
            // A path from corner to corner; a large park gets a second one, from its left side to
            // the middle.
            sheet.Add(Way.Walk, new(park.Left, park.Low), new(park.Right, park.High));
            if (isLarge) sheet.Add(Way.Walk, new(park.Left, middle.Y), middle);
        }
    }

    // ---- plots

    void Divide(Plot plot, Plot block, Dice dice, Name? special)
    {
        if (!sheet.Shows(plot)) return;
        var longest = Math.Max(plot.Width, plot.Height);
        // Stops while the plot is still big enough: a longest side of 60 is cut again, as half is
        // 30, but at 50 half would be 25, below 28. Asked before the house test, so a small Lot
        // cannot turn the sight into a house.
        if (special is not null && longest / 2 < Special) DrawSpecial(plot, block, special);
        else if (longest < district.Lot) DrawHouse(plot, block, dice);
        else
        {
            var cut = plot.Cut(dice.Throw(0, 0.43, 0.57));
            var goesFirst = dice.Throw(1) < 0.5;
            Divide(cut.First, block, dice.For(1), goesFirst ? special : null);
            Divide(cut.Second, block, dice.For(2), goesFirst ? null : special);
        }
    }

    void DrawSpecial(Plot plot, Plot block, Name place)
    {
        // A sight is drawn even without a street beside it, and then faces the low side.
        var front = Front(plot, block, default) ?? Side.Low;
        sheet.AddBuilding(plot.Middle, Footprint.Round(Belt.Bend(plot.Middle), 12.5), place.Height, place, Footprint.Turn(plot, front));
    }

    void DrawHouse(Plot plot, Plot block, Dice dice)
    {
        if (Front(plot, block, dice) is not { } front) return;              // inside the block lie yards and gardens
        double Gap(double own, double end) => own == end ? 0.4 : district.Gap / 2;         // only a step to the street
        // Edges are compared exactly, so Cut must pass outer edges on unchanged. With a district
        // gap of 6, neighbours each give 3.
        var gaps = new Rims(Gap(plot.Left, block.Left), Gap(plot.Low, block.Low), Gap(plot.Right, block.Right), Gap(plot.High, block.High));
        var ground = plot.Within(gaps);
        var outline = Footprint.House(ground, front, dice, isRound: district == District.Square && dice.Throw(41) < 0.2);
        if (outline.Count == 0) return;
        // A corner plot touches the street on two adjoining sides.
        var isCorner = (plot.Left == block.Left || plot.Right == block.Right) && (plot.Low == block.Low || plot.High == block.High);
        // The power keeps most houses low and lets corners rise. From 10 to 30, a throw of 0.5
        // gives 20 at a corner, but about 16.6 elsewhere, as 0.5 to the power 1.6 is 0.33.
        var height = district.Lowest + (district.Highest - district.Lowest) * Math.Pow(dice.Throw(40), isCorner ? 1 : 1.6);
        // The name stays in the list, so several houses may bear it.
        var name = _houses.Count > 0 && dice.Throw(42) < 0.04 ? dice.Pick(43, _houses) : null;
        sheet.AddBuilding(plot.Middle, outline, height, name);
    }

    /// <summary>The side that faces a street; none when it has no street.</summary>
    static Side? Front(Plot plot, Plot block, Dice dice)
    {
        // A corner plot has several sides to choose from, and the dice decide.
        var sides = new List<Side>(4);
        if (plot.Low == block.Low) sides.Add(Side.Low);
        if (plot.High == block.High) sides.Add(Side.High);
        if (plot.Left == block.Left) sides.Add(Side.Left);
        if (plot.Right == block.Right) sides.Add(Side.Right);
        return sides.Count == 0 ? null : dice.Pick(44, sides);
    }
}
