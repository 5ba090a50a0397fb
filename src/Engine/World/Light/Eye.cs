using System.Numerics;

namespace Engine;

/// <summary>From where a picture of the world is taken.</summary>
/// <param name="Middle">How far ahead the middle of its shadows lies, if not where it looks.</param>
readonly record struct Eye(Matrix4x4 Place, float Fov, float Near, float Far, float Focus, float Shadows, Vector3? Subject = null, float? Middle = null)
{
    /// <summary>For scenes without a camera.</summary>
    public static readonly Eye Usual = new(SceneObject.Way(new(0, 3.2f, -5), new(15, 0, 0), Vector3.One), 60, 0.1f, 300, 8, 12);

    /// <summary>How large one is, a metre ahead.</summary>
    public float PixelIn(int height) => 2 * MathF.Tan(Fov * MathF.PI / 360) / height;

    public Vector3 middle => Vector3.Transform(new(0, 0, Middle ?? Focus), Place);

    /// <summary>With all the room that <see cref="SunShadows"/> takes, so as not to be drawn anew at every step.</summary>
    public Sunshine In(Daylight light) => new(Vector3.Normalize(light.toSun), middle, Shadows * 1.4f * MathF.Sqrt(2));

    /// <summary>Nobody could tell their pictures from each other.</summary>
    public bool IsLike(Eye other)
    {
        const float Least = 1e-4f, Part = 1e-5f, Turn = 1e-5f;          // metres; of the way to what it looks at; of an axis
        var way = MathF.Max(Least, Part * Focus);           // high above a town, rounding errors are larger, and pixels, too
        static bool IsNear(Vector3 a, Vector3 b, float most) => Vector3.DistanceSquared(a, b) < most * most;
        return (Fov, Near, Far) == (other.Fov, other.Near, other.Far)
            && IsNear(Place.Translation, other.Place.Translation, way)
            && IsNear(Vector3.TransformNormal(Vector3.UnitX, Place), Vector3.TransformNormal(Vector3.UnitX, other.Place), Turn)
            && IsNear(Vector3.TransformNormal(Vector3.UnitZ, Place), Vector3.TransformNormal(Vector3.UnitZ, other.Place), Turn)
            && IsNear(new(Focus, Shadows, 0), new(other.Focus, other.Shadows, 0), way * 2)
            && Subject.HasValue == other.Subject.HasValue && IsNear(Subject ?? default, other.Subject ?? default, way);
    }

    public void Describe(ref Fingerprint print)
    {
        print.Add(Place);
        print.Add(new Vector4(Fov, Near, Far, Focus));
        print.Add(Shadows);
        print.Add(Subject ?? default);
    }

    /// <summary>The same picture with more above and below it.</summary>
    public Eye Taller(float times) => times == 1 ? this : this with { Fov = MathF.Atan(MathF.Tan(Fov * MathF.PI / 360) * times) * 360 / MathF.PI };
}
