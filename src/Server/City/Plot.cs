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

    public double Width => Right - Left;
    public double Height => High - Low;
    public Spot Middle => new((Left + Right) / 2, (Low + High) / 2);

    public bool Touches(Plot other) => Left < other.Right && other.Left < Right && Low < other.High && other.Low < High;
    public bool Contains(Spot spot) => spot.X >= Left && spot.X < Right && spot.Y >= Low && spot.Y < High;
    public Plot Grown(double by) => new(Left - by, Low - by, Right + by, High + by);

    /// <summary>What is left of it inside its rims.</summary>
    public Plot Within(Rims rims) => new(Left + rims.Left, Low + rims.Low, Right - rims.Right, High - rims.High);

    /// <summary>Cuts across the longer side, near a part of it.</summary>
    public (Plot, Plot, bool Upright) Cut(double part)
    {
        var isUpright = Width > Height;
        var at = isUpright ? Left + Width * part : Low + Height * part;
        return isUpright ? (this with { Right = at }, this with { Left = at }, true) : (this with { High = at }, this with { Low = at }, false);
    }
}

/// <summary>How much of a plot the streets on its four borders take.</summary>
readonly record struct Rims(double Left, double Low, double Right, double High)
{
    public (Rims, Rims) Cut(bool upright, double rim)
        => upright ? (this with { Right = rim }, this with { Left = rim }) : (this with { High = rim }, this with { Low = rim });
}
