using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>A ball around the eye, and at night the stars on it.</summary>
sealed class Sky
{
    const float Dusk = 0.6f;

    readonly Meshes _dome = Painter.Ball();
    Meshes? _stars;
    readonly WorldShader _air = new("sky.vs", "sky.fs");
    WorldShader? _light;

    /// <summary>Lies behind all that is there already.</summary>
    public void Draw(Eye eye, Daylight light, Matrix4x4 onScreen)
    {
        _air.Set("sunDirection", Vector3.Normalize(light.toSun));
        _air.Set("fogColor", light.fog.ToVector());
        _air.Set("skyTop", light.skyTop.ToVector());
        _air.Set("skyBottom", light.skyBottom.ToVector());
        _air.Set("skyRange", light.skyRange);
        _air.Set("sunGlow", light.sunGlow.Color.ToVector() * light.sunGlow.Strength);
        _air.Begin(onScreen);
        Rlgl.DisableBackfaceCulling();
        _air.Draw(_dome.solid[0], Around(eye, 0.9f));
        Rlgl.EnableBackfaceCulling();
    }

    public static bool HasStars(Daylight light) => light.lamps > Dusk;

    /// <summary>Adds them to the sky, as far as they are out.</summary>
    /// <param name="seen">The part of the picture that is wanted.</param>
    public void DrawStars(Eye eye, Daylight light, Matrix4x4 onScreen, SKRect seen)
    {
        _light ??= new("star.vs", "star.fs");
        _light.Set("starlight", MathF.Min(1, (light.lamps - Dusk) / (1 - Dusk)));
        _light.Begin(onScreen, seen);
        Rlgl.DisableBackfaceCulling();
        foreach (var loaded in (_stars ??= Stars()).solid) _light.Draw(loaded, Around(eye, 0.88f));
        Rlgl.EnableBackfaceCulling();
    }

    static Matrix4x4 Around(Eye eye, float share) => Matrix4x4.CreateScale(eye.Far * share) * Matrix4x4.CreateTranslation(eye.Place.Translation);

    /// <summary>Each is a small square that faces the middle. Most of a sky is none, and there nobody pays for them.</summary>
    static Meshes Stars()
    {
        const int Count = 3000;
        const float Size = 0.0012f, Lowest = 0.05f;         // of the way there, and of the ball's height
        var (chance, corners) = (new Random(7), new Pieces<Corner>());
        for (var k = 0; k < Count; k++)
        {
            var height = Lowest + (1 - Lowest) * chance.NextSingle();
            var place = Solid.Around(chance.NextSingle(), MathF.Sqrt(1 - height * height), height);
            var aside = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, place)) * Size;
            var above = Vector3.Cross(place, aside);
            foreach (var corner in (ReadOnlySpan<Vector2>)[new(-1, -1), new(1, -1), new(1, 1), new(-1, -1), new(1, 1), new(-1, 1)])
                corners.Add(new(place + aside * corner.X + above * corner.Y, place, uint.MaxValue, 0, 0, corner));
        }
        return new(corners);
    }
}
