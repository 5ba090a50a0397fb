/*
 * Makes its pieces at the first switching on and throws the same ones again at each later one.
 * Enabled gives each a random speed and its full size; Frame then works out place and scale from
 * the age alone.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>Throws its first child about in copies that fly, fall and shrink: sparks, smoke, confetti.</summary>
public sealed class SparkBurst : Behaviour
{
    public SceneObject piece = null!;
    public int count = 10;
    public float speed = 2, seconds = 0.6f, gravity = 3, grow = 0;

    readonly List<(SceneObject Piece, Vector3 Speed, Vector3 Size)> _pieces = [];
    float _age;

    protected override void Enabled()
    {
        // The count must stay as it was at the first throw, because the list is filled only once.
        if (_pieces.Count == 0)
            for (var i = 0; i < count; i++)
            {
                // The piece itself is the first spark; only the others are clones.
                var copy = i == 0 ? piece : piece.Clone(owner);
                _pieces.Add((copy, default, piece.scale));
            }
        _age = 0;
        for (var i = 0; i < count; i++)
        {
            var way = Chance.In(new(-0.5f, -0.2f, -0.5f), new(0.5f, 0.6f, 0.5f)).Unit() * speed * Chance.Range(0.5f, 1.5f);
            var (one, _, size) = _pieces[i];
            _pieces[i] = (one, way, size);
            (one.position, one.scale) = (default, size);
            one.SetActive(true);
        }
    }

    protected override void Frame()
    {
        _age += Host.Current.delta;
        var part = MathF.Min(1, _age / seconds);
        foreach (var (one, way, size) in _pieces)
        {
            // Drag takes up to 40 percent off the way. With gravity 3, the fall after 0.6 seconds
            // is 0.54.
            one.position = way * _age * (1 - 0.4f * part) - Vector3.UnitY * (gravity * _age * _age / 2);
            // Without growth a piece has three quarters of its size at half time, then shrinks to
            // the floor of 0.001.
            one.scale = size * MathF.Max(0.001f, (1 + grow * part) * (1 - part * part));
        }
    }
}
