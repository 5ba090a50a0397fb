using NetTopologySuite.Features;
using NetTopologySuite.Geometries;
using NetTopologySuite.IO.VectorTiles;
using NetTopologySuite.IO.VectorTiles.Mapbox;
using Tile = NetTopologySuite.IO.VectorTiles.Tiles.Tile;

namespace Streetlore.Server;

/// <summary>
/// Collects what one tile shows. Streets and areas reach a little beyond its border, so that both neighbours draw the
/// same there; a building belongs whole to the tile that its middle lies in.
/// </summary>
sealed class Sheet
{
    const double Spare = 45, Step = 24;                         // metres: past the border, and between two points of a bent line
    const double Canal = 32, Quay = 46;                         // from the end of a belt: its canal, and the street beside it

    static readonly GeometryFactory _factory = new();

    readonly VectorTile _tile;
    readonly Belt _belt;
    readonly Plot _earth;
    readonly List<Geometry> _water = [];
    readonly bool _isAtEnd;

    public Sheet(VectorTile tile, Tile place, Belt belt)
    {
        (_tile, _belt) = (tile, belt);
        Spot low = belt.FromDegrees(place.Left, place.Bottom), high = belt.FromDegrees(place.Right, place.Top);
        _earth = new(low.X, low.Y, high.X, high.Y);
        _isAtEnd = !(_earth.Left - Spare > belt.limits.Left + Quay && _earth.Right + Spare < belt.limits.Right - Quay
            && _earth.Low - Spare > belt.limits.Low + Quay && _earth.High + Spare < belt.limits.High - Quay);
        seen = PlanUnder(_earth.Grown(Spare));
    }

    /// <summary>The part of the plan that the tile and its surroundings show.</summary>
    public Plot seen { get; }

    static Plot PlanUnder(Plot earth)
    {
        const int Parts = 8;                                    // of each side, since the border is bent in the plan
        var border = new List<Spot>();
        for (var k = 0; k <= Parts; k++)
        {
            var (x, y) = (earth.Left + earth.Width * k / Parts, earth.Low + earth.Height * k / Parts);
            border.AddRange([new(x, earth.Low), new(x, earth.High), new(earth.Left, y), new(earth.Right, y)]);
        }
        return Plot.Around(border.ConvertAll(Belt.Unbend)).Grown(10);
    }

    public bool Shows(Plot plot) => plot.Touches(seen);

    // ---- what a tile shows

    /// <summary>A street from one place of the plan to another.</summary>
    public void Add(Way way, Spot from, Spot to, Name? name = null, bool isBridge = false)
    {
        var line = Bent([from, to], isClosed: false);
        var first = line.FindIndex(IsNear);
        if (first < 0) return;
        var (start, end) = (Math.Max(first - 1, 0), Math.Min(line.FindLastIndex(IsNear) + 1, line.Count - 1));
        if (end == start) return;
        var shape = OnLand(_factory.CreateLineString([.. line[start..(end + 1)].Select(ToDegrees)]));
        if (shape.IsEmpty) return;
        Add("transportation", shape, ("class", way.Class), ("subclass", way.Subclass), ("brunnel", isBridge ? "bridge" : null));
        if (name is not null) Add("transportation_name", shape, Named(name, ("class", way.Class)));

        bool IsNear(Spot spot) => _earth.Grown(Spare).Contains(spot);
    }

    public void AddArea(string layer, string kind, Plot plot, Name? name = null)
    {
        if (Shows(plot) && OnLand(Area(plot)) is { IsEmpty: false } shape)
            Add(layer, shape, name is null ? [("class", kind)] : Named(name, ("class", kind)));
    }

    /// <summary>Nothing reaches across the canal at the end of a belt.</summary>
    Geometry OnLand(Geometry shape) => _isAtEnd ? shape.Intersection(ToDegrees(_belt.limits.Grown(-Quay))) : shape;

    public void AddWater(Plot plot) { if (Shows(plot)) _water.Add(Area(plot)); }

    public void AddPond(Spot middle, double width, double height)
    {
        var shore = Enumerable.Range(0, 14).Select(k => Math.Tau * k / 14)
            .Select(angle => middle + new Spot(Math.Cos(angle) * width * (1 + 0.13 * Math.Sin(angle * 3)), Math.Sin(angle) * height) * 0.5);
        if (Shows(Plot.Around(middle, width, height))) _water.Add(Polygon(shore.Select(Belt.Bend)));
    }

    /// <param name="middle">Of its plot in the plan.</param>
    /// <param name="outline">On the earth already.</param>
    /// <param name="turn">Where its front looks, in degrees right from north: for buildings with a model of their own.</param>
    public void AddBuilding(Spot middle, IReadOnlyCollection<Spot> outline, double height, Name? name = null, double turn = 0)
    {
        var place = Plot.Around(outline).Middle;
        if (!_earth.Contains(place) || _isAtEnd && !_belt.limits.Grown(-Quay - 22).Contains(place)) return;
        var (id, tall) = (IdOf(middle), Math.Round(height, 1));
        Add("building", Polygon(outline), ("id", id), ("render_height", tall), ("render_min_height", 0.0),
            ("model", name?.Model), ("turn", name?.Model is null ? null : Math.Round(turn)));
        if (name is null) return;
        Add("poi", _factory.CreatePoint(ToDegrees(place)), Named(name, ("class", name.Kind), ("building", id), ("render_height", tall)));
    }

    /// <summary>
    /// Made of its place, four metres to a step: so a building keeps it whatever becomes of the neighbours. The next one with the
    /// same id is more than a hundred kilometres away.
    /// </summary>
    static string IdOf(Spot middle)
    {
        var (column, row) = ((long)Math.Floor(middle.X / 4), (long)Math.Floor(middle.Y / 4));
        return $"bldg-{(column & 0x7FFF) << 16 | row & 0xFFFF}";
    }

    /// <summary>All water of its belt, with the canal at the belt's end.</summary>
    public IEnumerable<Geometry> Waters()
    {
        if (!_isAtEnd) return _water;
        var limits = _belt.limits with { Left = _belt.limits.Left - Spare * 2, Right = _belt.limits.Right + Spare * 2 };
        _water.Add(ToDegrees(limits).Difference(ToDegrees(_belt.limits.Grown(-Canal))));
        var quay = ToDegrees(_belt.limits.Grown(-Quay)).Boundary.Intersection(ToDegrees(_earth.Grown(Spare)));
        if (!quay.IsEmpty) Add("transportation", quay, ("class", Way.Street.Class));
        AddBridges();
        var reach = ToDegrees(limits.Grown(1));                 // a step too far, so that the next belt's water joins
        return _water.Select(water => water.Intersection(reach));
    }

    /// <summary>This belt's half of each bridge over the canal; the next one builds the other half at the same longitude.</summary>
    void AddBridges()
    {
        const double Every = 0.003;                             // degrees
        var (around, limits) = (_earth.Grown(Spare), _belt.limits);
        for (var number = Math.Ceiling(_belt.ToDegrees(new(around.Left, 0)).Longitude / Every); ; number++)
        {
            var x = _belt.FromDegrees(number * Every, 0).X;
            if (x >= around.Right) return;
            AddBridge(new(x, limits.High - Quay), new(x, limits.High));
            AddBridge(new(x, limits.Low + Quay), new(x, limits.Low));
        }

        void AddBridge(Spot bank, Spot end)
        {
            if (!Plot.Around([bank, end]).Touches(around)) return;
            var line = _factory.CreateLineString([ToDegrees(bank), ToDegrees(end)]);
            Add("transportation", line, ("class", Way.Street.Class), ("brunnel", "bridge"));
        }
    }

    /// <summary>Puts waters into the tile, cut at its border. Those that touch become one, so that no bank runs through them.</summary>
    public void Flood(IEnumerable<Geometry> waters)
    {
        var all = _factory.BuildGeometry([.. waters.Where(water => !water.IsEmpty)]).Union().Intersection(ToDegrees(_earth.Grown(Spare)));
        for (var k = 0; k < all.NumGeometries; k++)
            if (all.GetGeometryN(k) is Polygon part) Add("water", part, ("class", "river"));
    }

    // ---- shapes

    List<Spot> Bent(Spot[] corners, bool isClosed)
    {
        var line = new List<Spot>();
        for (var k = 0; k < (isClosed ? corners.Length : corners.Length - 1); k++)
        {
            Spot from = corners[k], way = corners[(k + 1) % corners.Length] - from;
            var parts = Math.Max(1, (int)Math.Ceiling(way.Length / Step));
            for (var part = 0; part < parts; part++) line.Add(Belt.Bend(from + way * (part / (double)parts)));
        }
        if (!isClosed) line.Add(Belt.Bend(corners[^1]));
        return line;
    }

    Polygon Area(Plot plot) => Polygon(Bent(plot.Corners, isClosed: true));

    Polygon Polygon(IEnumerable<Spot> outline)
    {
        var ring = outline.Select(ToDegrees).ToList();
        return _factory.CreatePolygon([.. ring, ring[0]]);
    }

    Polygon ToDegrees(Plot earth) => Polygon(earth.Corners);

    Coordinate ToDegrees(Spot earth)
    {
        var (longitude, latitude) = _belt.ToDegrees(earth);
        return new(longitude, latitude);
    }

    // ---- features

    static (string, object?)[] Named(Name name, params (string, object?)[] more)
        => [("name", name.Zh), ("name:zh", name.Zh), ("name:en", name.En), .. more];

    void Add(string layer, Geometry shape, params (string Name, object? Value)[] fields)
    {
        var features = _tile.Layers.FirstOrDefault(known => known.Name == layer);
        if (features is null) _tile.Layers.Add(features = new Layer { Name = layer });
        var table = new AttributesTable();
        foreach (var (name, value) in fields)
            if (value is not null) table.Add(name, value);
        features.Features.Add(new Feature(shape, table));
    }
}
