/*
 * Does vector arithmetic on whole thousandths, with vectors that are reused instead of made anew,
 * and adds helpers for angles and a table of chances. Gen and the operators take a vector from the
 * free list, and Release clears it and puts it back; Set, Add, Min and Scale change a vector in
 * place. Lengths, angles and unit vectors are worked out in floating point, and are rounded to
 * thousandths again when stored. IntRand stands apart: it looks percentages up by seed, so equal
 * seeds and tables give equal results.
 */
using System.Numerics;

namespace VogTools.Int;

/// <summary>
/// A vector in thousandths from a free list. Who takes one, also as the result of an operator, releases it once.
/// </summary>
public sealed class IntVector : IntFloat
{
    /// <summary>
    /// Shared by the whole program and without a lock, so vectors are to be taken and released on
    /// one thread.
    /// </summary>
    static readonly Queue<IntVector> _pool = new();

    public int intX, intY, intZ;

    public IntVector() { }
    /// <summary>
    /// Whole numbers here are units, not thousandths: 2 is stored as 2000. Only ForceIntSet and the
    /// int fields take thousandths.
    /// </summary>
    public IntVector(int x, int y, int z) => ForceIntSet(x * IntFloatScale, y * IntFloatScale, z * IntFloatScale);
    public IntVector(float x, float y, float z) => ForceIntSet(ToI(x), ToI(y), ToI(z));
    public IntVector(double x, double y, double z) : this((float)x, (float)y, (float)z) { }

    public bool Released { get; private set; }
    public float x { get => ToF(intX); set => intX = ToI(value); }
    public float y { get => ToF(intY); set => intY = ToI(value); }
    public float z { get => ToF(intZ); set => intZ = ToI(value); }

    // ---- the free list

    public static IntVector GetObject()
    {
        // Needs no clearing: Release has set a used vector to zero, and a new one starts there.
        if (!_pool.TryDequeue(out var vector)) return new IntVector();
        vector.Released = false;
        return vector;
    }

    public static IntVector Gen() => GetObject().ForceIntSet(0, 0, 0);
    public static IntVector Gen(float x, float y, float z) => GetObject().ForceIntSet(ToI(x), ToI(y), ToI(z));
    public static IntVector Gen(double x, double y, double z) => Gen((float)x, (float)y, (float)z);
    public static IntVector Gen(int x, int y, int z) => GetObject().ForceIntSet(x * IntFloatScale, y * IntFloatScale, z * IntFloatScale);
    public static IntVector Gen(IntVector source) => GetObject().Set(source);

    public void Release()
    {
        if (Released) return;                               // two owners of one vector would write over each other
        ForceIntSet(0, 0, 0);
        Released = true;
        _pool.Enqueue(this);
    }

    // ---- in place

    public IntVector Set(IntVector source) => ForceIntSet(source.intX, source.intY, source.intZ);
    public IntVector Set(Vector3 source) => ForceIntSet(ToI(source.X), ToI(source.Y), ToI(source.Z));
    public IntVector ForceIntSet(int ix, int iy, int iz)
    {
        (intX, intY, intZ) = (ix, iy, iz);
        return this;
    }

    public void Add(IntVector iv) => ForceIntSet(intX + iv.intX, intY + iv.intY, intZ + iv.intZ);
    public void Min(IntVector iv) => ForceIntSet(intX - iv.intX, intY - iv.intY, intZ - iv.intZ);

    /// <summary>
    /// Stays in whole numbers, and the division cuts towards zero: 3 thousandths scaled by 0.5
    /// become 1500 / 1000 = 1, and -3 become -1.
    /// </summary>
    public void Scale(float f)
    {
        var a = ToI(f);
        ForceIntSet(a * intX / IntFloatScale, a * intY / IntFloatScale, a * intZ / IntFloatScale);
    }

    public void ToNormalize() => Set(Unit);

    // ---- answers

    Vector3 Floats => new(x, y, z);
    /// <summary>
    /// A vector without length has no direction and yields zero instead of a division by 0. Once
    /// stored, the unit is rounded: (1,1,0) becomes (0.707,0.707,0), with a length of about 0.9998.
    /// </summary>
    Vector3 Unit => Magnitude < float.Epsilon ? Vector3.Zero : Floats / Magnitude;

    public float Magnitude => Floats.Length();
    /// <summary>
    /// A further vector from the free list, to be released, while ToNormalize overwrites this one.
    /// </summary>
    public IntVector Normalize => GetObject().Set(Unit);
    public float Dot(IntVector iv) => Vector3.Dot(Floats, iv.Floats);
    /// <summary>
    /// Compares the thousandths exactly. The operator == is not overloaded and still asks whether
    /// both are the same object.
    /// </summary>
    public bool Equals(IntVector iv1) => (intX, intY, intZ) == (iv1.intX, iv1.intY, iv1.intZ);
    public static float Distance(IntVector iv1, IntVector iv2) => (iv1.Floats - iv2.Floats).Length();

    /// <summary>The signed angle from one to the other, in degrees, counter-clockwise positive.</summary>
    public static float CloestAngle_xy(IntVector iv1, IntVector iv2) => MathVog.Angle(iv1.x, iv1.y, iv2.x, iv2.y);
    public static float CloestAngle_xz(IntVector iv1, IntVector iv2) => MathVog.Angle(iv1.x, iv1.z, iv2.x, iv2.z);

    /// <summary>
    /// Each operator takes a vector from the free list. In a + b + c the first sum is one too, so
    /// keep it in a variable and release it, as sMove does.
    /// </summary>
    public static IntVector operator +(IntVector a, IntVector b) => Gen(ToF(a.intX + b.intX), ToF(a.intY + b.intY), ToF(a.intZ + b.intZ));
    public static IntVector operator -(IntVector a, IntVector b) => Gen(ToF(a.intX - b.intX), ToF(a.intY - b.intY), ToF(a.intZ - b.intZ));
    public static IntVector operator *(IntVector a, float f) => Gen(a.x * f, a.y * f, a.z * f);
    public static IntVector operator *(float f, IntVector a) => a * f;
    public static IntVector operator /(IntVector a, float f) => Gen(a.x / f, a.y / f, a.z / f);
    public static IntVector operator /(float f, IntVector a) => a / f;

    public string Show() => Released ? "You are using IntVector released" : ToString();
    public override string ToString() => FormattableString.Invariant($"[{x},{y},{z}]");
}

public static class IntEngine
{
    public static Vector3 Vector3(this IntVector intVect) => new(intVect.x, intVect.y, intVect.z);
    /// <summary>
    /// Comes from the free list, so the caller releases it.
    /// </summary>
    public static IntVector ToIntVector(this Vector3 vect) => IntVector.Gen(vect.X, vect.Y, vect.Z);
}

public static class MathVog
{
    /// <summary>
    /// The arctangent of cross and dot product: the lengths cancel out, and the result lies between
    /// -180 and 180. From (1,0) to (0,1) it is 90; if either direction is zero, it is 0.
    /// </summary>
    internal static float Angle(double x1, double y1, double x2, double y2)
        => (float)(Math.Atan2(x1 * y2 - y1 * x2, x1 * x2 + y1 * y2) * 180 / Math.PI);

    /// <summary>The signed angle between two directions seen from above, in degrees.</summary>
    public static float ClosetAngle_xz(Vector3 a, Vector3 b) => Angle(a.X, a.Z, b.X, b.Z);

    /// <summary>The direction of a compass angle: 0 along +z, 90 along +x.</summary>
    public static Vector3 AngleToVector3(float angle) => new(MathF.Sin(angle * MathF.PI / 180), 0, MathF.Cos(angle * MathF.PI / 180));

    /// <summary>Up to the height at half the way, and down again.</summary>
    public static float Parabola(float t, float height) => height * 0.5f * (MathF.Cos(t * MathF.PI * 2 + MathF.PI) + 1);
}

/// <summary>A replaceable table of percentages, read by a seed.</summary>
public sealed class IntRand
{
    const int Most = 100;
    static IntRand? mInstance;

    /// <summary>
    /// Until SetResult replaces it, entry n holds n, so seed 37 gives 0.37.
    /// </summary>
    int[] _randResult = [.. Enumerable.Range(0, Most)];

    IntRand() { }

    public static IntRand instance => mInstance ??= new();

    public static bool SetResult(int[] external) => instance.Take(external);
    public static float Rand(int seed) => instance.Read(seed);

    bool Take(int[] external)
    {
        // A table shorter than 100 sets its own length; of a longer one only the first 100 entries
        // are used.
        if (external.Length < Most) _randResult = new int[external.Length];
        else if (_randResult.Length != Most) _randResult = new int[Most];
        for (var i = 0; i < _randResult.Length; i++)
        {
            if (external[i] is < 0 or > 100) return false;
            _randResult[i] = external[i];
        }
        return true;
    }

    /// <summary>
    /// Each round through the table starts one entry later, so that rounds do not repeat exactly:
    /// with 100 entries, seed 99 reads entry 99, seed 100 entry 1 and seed 200 entry 2. Percentages
    /// come out as 0 to 1.
    /// </summary>
    float Read(int seed) => _randResult[(seed + seed / _randResult.Length) % _randResult.Length] / 100f;
}
