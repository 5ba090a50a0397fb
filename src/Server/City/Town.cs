/*
 * Lays out one town of an endless grid on a map sheet. The constructor fixes the bounds and six
 * districts from dice taken for this column and row. Draw then adds water, quays, bridges and the
 * harbour, and gives the remaining land to Divide, which cuts it with streets until a piece is
 * small enough for Blocks. Throws and child dice are numbered, so a part skipped as out of sight
 * must not shift what the others get.
 */
namespace Streetlore.Server;

/// <summary>
/// One stretch of the endless city, 1400 m wide, from the quay of one river to that of the next. Streets divide it into
/// quarters, quarters into blocks, blocks into plots, and every part throws its own dice. So a tile follows only
/// those parts that it shows, and its neighbours still fit.
/// </summary>
sealed class Town
{
    public const double Size = 1400;
    const double River = 72, Quay = 10, Quarter = 500;

    readonly Sheet _sheet;
    readonly Names _names;
    readonly Dice _dice;
    readonly Plot _all;
    readonly District[] _places;

    public Town(Sheet sheet, Names names, Dice city, long column, long row)
    {
        (_sheet, _names, _dice) = (sheet, names, city.For(column, row));
        _all = new(column * Size, row * Size, (column + 1) * Size, (row + 1) * Size);
        _places = Places(_dice);
    }

    /// <summary>Two rows of three districts, in another order in every town; the harbour lies at the river.</summary>
    static District[] Places(Dice dice)
    {
        var places = District.All[1..].OrderBy(district => dice.Throw(Array.IndexOf(District.All, district))).ToList();
        // Slots 0 to 2 are the lower row, the one at the river; Bay finds its column by this
        // index.
        places.Insert((int)dice.Throw(10, 0, 3), District.Pier);
        return [.. places];
    }

    /// <summary>
    /// Columns are thirds of the width; the upper row begins above 742 m. A spot 500 m from the
    /// left and 800 m up gives 500 * 3 / 1400 = 1.07, so 1 + 3, place 4. The clamp keeps the right
    /// edge, which would give 3, in column 2.
    /// </summary>
    District At(Spot spot)
        => _places[Math.Clamp((int)((spot.X - _all.Left) * 3 / Size), 0, 2) + (spot.Y > _all.Low + Size * 0.53 ? 3 : 0)];

    public void Draw()
    {
        if (!_sheet.Shows(_all.Grown(50))) return;
        // Ends 10 m below the upper edge, where the next town draws its south quay street.
        var land = _all with { Low = _all.Low + River + Quay, High = _all.High - Quay };
        var bay = Bay();
        _sheet.AddWater(_all with { High = _all.Low + River });
        _sheet.AddWater(bay with { Low = _all.Low + River - 5 });
        DrawQuays(land, bay);
        new Harbour(_sheet, _names, _dice).Draw(bay);

        var (left, right, top) = (bay.Left - Quay, bay.Right + Quay, bay.High + Quay);
        var rims = new Rims(Way.Avenue.Half, Way.Street.Half, Way.Avenue.Half, Way.Street.Half);
        Divide(land with { Right = left }, rims with { Right = Way.Street.Half }, _dice.For(1));
        Divide(land with { Left = right }, rims with { Left = Way.Street.Half }, _dice.For(2));
        Divide(new(left, top, right, land.High), new(Way.Street.Half, Way.Street.Half, Way.Street.Half, Way.Street.Half), _dice.For(3));
    }

    Plot Bay()
    {
        var middle = _all.Left + Size * (Array.IndexOf(_places, District.Pier) + 0.5) / 3;
        var half = _dice.Throw(11, 85, 120);
        return new(middle - half, _all.Low + River, middle + half, _all.Low + River + _dice.Throw(12, 105, 145));
    }

    void DrawQuays(Plot land, Plot bay)
    {
        double south = _all.Low - Quay, north = land.Low, left = bay.Left - Quay, right = bay.Right + Quay, top = bay.High + Quay;
        var name = _names.Of(At(bay.Middle));
        _sheet.Add(Way.Street, new(_all.Left, south), new(_all.Right, south), _names.Street(_places[1], _dice.For(20)));
        _sheet.Add(Way.Street, new(_all.Left, north), new(left, north), name);
        _sheet.Add(Way.Street, new(right, north), new(_all.Right, north), name);
        _sheet.Add(Way.Street, new(left, top), new(right, top), name);
        _sheet.Add(Way.Street, new(left, north), new(left, land.High), _names.Street(At(new(left, land.High)), _dice.For(21)));
        _sheet.Add(Way.Street, new(right, north), new(right, land.High), _names.Street(At(new(right, land.High)), _dice.For(22)));
        _sheet.Add(Way.Avenue, new(_all.Left, north), new(_all.Left, land.High), _names.Of(_places[3]));
        AddBridge(Way.Avenue, _all.Left);
        AddBridge(Way.Street, _all.Left + Size * _dice.Throw(23, 0.28, 0.4));
        AddBridge(Way.Street, _all.Left + Size * _dice.Throw(24, 0.62, 0.74));

        void AddBridge(Way way, double x)
        {
            // Leaves out a bridge that would end at the bay. In the middle third, a bay reaching
            // 120 m each way puts left at 570, so a bridge at 560 is dropped and one at 545
            // stands.
            if (x < left - 20 || x > right + 20) _sheet.Add(way, new(x, south), new(x, north), isBridge: true);
        }
    }

    void Divide(Plot plot, Rims rims, Dice dice)
    {
        if (!_sheet.Shows(plot.Grown(30))) return;
        // The longer side decides: 1308 m halved twice is 327, and that piece goes to Blocks.
        if (Math.Max(plot.Width, plot.Height) < Quarter)
        {
            new Blocks(_sheet, _names, At(plot.Middle), dice).Draw(plot, rims);
            return;
        }
        var cut = plot.Cut(dice.Throw(0, 0.38, 0.62));
        _sheet.Add(Way.Street, cut.From, cut.To, _names.Street(At(plot.Middle), dice));
        var (first, second) = rims.Cut(cut.IsUpright, Way.Street.Half);
        Divide(cut.First, first, dice.For(1));
        Divide(cut.Second, second, dice.For(2));
    }
}
