namespace Streetlore.Server;

/// <summary>Chance that hangs on a place alone: who throws again throws the same.</summary>
readonly record struct Dice(ulong Seed)
{
    public Dice For(long a, long b = 0) => new(Mix(Seed + Mix((ulong)a) * 3 + Mix(~(ulong)b) * 5));

    /// <summary>From 0 to just below 1. Each throw has a number, so that a new one leaves the others as they were.</summary>
    public double Throw(int number) => (Mix(Seed + (ulong)number) >> 11) / (double)(1UL << 53);

    public double Throw(int number, double from, double to) => from + Throw(number) * (to - from);

    public T Pick<T>(int number, IReadOnlyList<T> from) => from[(int)(Throw(number) * from.Count)];

    static ulong Mix(ulong x)
    {
        x += 0x9E3779B97F4A7C15;
        x = (x ^ x >> 30) * 0xBF58476D1CE4E5B9;
        x = (x ^ x >> 27) * 0x94D049BB133111EB;
        return x ^ x >> 31;
    }
}
