namespace Streetlore.Server;

readonly record struct Spot(double X, double Y)
{
    public static Spot operator +(Spot a, Spot b) => new(a.X + b.X, a.Y + b.Y);
    public static Spot operator -(Spot a, Spot b) => new(a.X - b.X, a.Y - b.Y);
    public static Spot operator *(Spot a, double by) => new(a.X * by, a.Y * by);
    public double Length => Math.Sqrt(X * X + Y * Y);
    public static double Dot(Spot a, Spot b) => a.X * b.X + a.Y * b.Y;
}

/// <summary>A rectangle of the plan, in metres east and north.</summary>
readonly record struct Plot(double Left, double Low, double Right, double High)
{
    public static Plot Around(Spot middle, double width, double height)
        => new(middle.X - width / 2, middle.Y - height / 2, middle.X + width / 2, middle.Y + height / 2);

    /// <summary>The smallest one that holds them all.</summary>
    public static Plot Around(IReadOnlyCollection<Spot> spots)
        => new(spots.Min(spot => spot.X), spots.Min(spot => spot.Y), spots.Max(spot => spot.X), spots.Max(spot => spot.Y));

    public double Width => Right - Left;
    public double Height => High - Low;
    public Spot Middle => new((Left + Right) / 2, (Low + High) / 2);
    public Spot[] Corners => [new(Left, Low), new(Right, Low), new(Right, High), new(Left, High)];

    public bool Touches(Plot other) => Left < other.Right && other.Left < Right && Low < other.High && other.Low < High;
    public bool Contains(Spot spot) => spot.X >= Left && spot.X < Right && spot.Y >= Low && spot.Y < High;
    public Plot Grown(double by) => new(Left - by, Low - by, Right + by, High + by);

    /// <summary>What is left of it inside its rims.</summary>
    public Plot Within(Rims rims) => new(Left + rims.Left, Low + rims.Low, Right - rims.Right, High - rims.High);

    /// <summary>Cuts across the longer side, at a part of it.</summary>
    public Cut Cut(double part)
    {
        var (across, along) = (Left + Width * part, Low + Height * part);
        return Width > Height ? new(this with { Right = across }, this with { Left = across }, IsUpright: true)
            : new(this with { High = along }, this with { Low = along }, IsUpright: false);
    }
}

/// <summary>Two plots that were one, and the line between them.</summary>
readonly record struct Cut(Plot First, Plot Second, bool IsUpright)
{
    public Spot From => new(Second.Left, Second.Low);
    public Spot To => IsUpright ? new(Second.Left, Second.High) : new(Second.Right, Second.Low);
}

/// <summary>How much of a plot the streets on its four borders take.</summary>
readonly record struct Rims(double Left, double Low, double Right, double High)
{
    /// <summary>Those of both parts, with a street along the cut.</summary>
    public (Rims First, Rims Second) Cut(bool isUpright, double rim)
        => isUpright ? (this with { Right = rim }, this with { Left = rim }) : (this with { High = rim }, this with { Low = rim });
}
