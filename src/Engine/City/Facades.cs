using System.Collections.Immutable;
using System.Numerics;

namespace Engine;

/// <summary>What the game wants of the houses of its map. Asked on other threads.</summary>
public sealed record Facades
{
    /// <summary>Ids of buildings that something else stands for.</summary>
    public ImmutableHashSet<string> Hidden { get; init; } = [];
    public Func<Building, Dress?>? Dress { get; init; }
    public Clearing? Clearing { get; init; }
}

/// <summary>
/// A round spot without houses, trees and lanterns, because something else stands there for a while. In metres, like what it is
/// compared with.
/// </summary>
public readonly record struct Clearing(Vector2 Middle, float Radius)
{
    /// <summary>Crowns and bumpers reach further than the middle of their thing.</summary>
    const float Overhang = 2.5f;

    public bool Holds(Vector2 at) => Vector2.Distance(at, Middle) < Radius + Overhang;
    public bool Touches(Building building) => building.IsNear(Middle, Radius);
    internal Clearing From(Vector2 corner) => this with { Middle = Middle - corner };
}

/// <summary>How one house differs from what its district would have built.</summary>
/// <param name="Wall">A colour, 0xRRGGBB; none keeps the usual one.</param>
/// <param name="Turn">Of what stands on the roof, in degrees.</param>
public sealed record Dress(uint? Wall, uint? Roof, Ornament? OnRoof, Ornament? OnWall, float Turn);

/// <summary>A model that becomes a part of houses, and costs no more than their walls do.</summary>
public sealed class Ornament
{
    readonly Draft _shape = new();

    /// <summary>Takes the shapes of a thing as it stands now.</summary>
    public Ornament(SceneObject thing)
    {
        var sight = new Sight();
        sight.Add(thing);
        foreach (var model in sight.models)
        {
            var corners = model.Meshes.corners;
            for (var k = 0; k + 2 < corners.Count; k += 3)
                _shape.Triangle([In(corners[k]), In(corners[k + 1]), In(corners[k + 2])], _ => default);
            Corner In(Corner corner) => corner with
            {
                Place = Vector3.Transform(corner.Place, model.Place),
                Normal = Vector3.Normalize(Vector3.TransformNormal(corner.Normal, model.Place))
            };
        }
        _shape.Close();
    }

    /// <param name="turn">In degrees right from north.</param>
    internal void Stamp(Draft onto, Vector3 at, float turn)
        => onto.Stamp(_shape, Matrix4x4.CreateRotationY(turn * MathF.PI / 180) * Matrix4x4.CreateTranslation(at));
}
