using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>One spark, leaf or drop.</summary>
public struct Particle
{
    public Vector3 position, velocity;
    /// <summary>Seconds so far, and how many it has in all.</summary>
    public float age, life;
    /// <summary>Degrees, and how many a second.</summary>
    public float turn, spin;
    public float size;
    public SKColor color;
    internal bool isInside;

    public float remaining { readonly get => life - age; set => life = age + value; }
}

public enum Source { Point, Ball, Ring, Box }

/// <summary>
/// Throws out particles: some at once, some a second, for a while or without end. Sizes and colours run evenly over the
/// life of each. On a canvas it counts in canvas units.
/// </summary>
public sealed class Particles : Loose
{
    /// <summary>How many come at once when it starts, and how many a second after that.</summary>
    public int burst;
    public float rate;
    /// <summary>How long it throws; then it begins again if it loops.</summary>
    public float seconds = 1;
    public bool loop;
    /// <summary>Starts whenever it is switched on.</summary>
    public bool playAtOnce = true;
    /// <summary>Ends its object when the last particle has gone, of all emitters on it.</summary>
    public bool destroyAtEnd;
    public int most = 500;

    /// <summary>Where they come from, and how large that is.</summary>
    public Source source;
    public Vector3 extent = new(0.2f), offset;
    /// <summary>How far they stray from the way up of its object, in degrees; 180 is everywhere. From a ball or a ring they fly outwards by <see cref="outwards"/>.</summary>
    public float spread = 30, outwards;

    /// <summary>Each lies between two numbers; one is enough where all are the same.</summary>
    public Vector2 life = new(1), speed = new(1), size = new(0.1f), spin, turn;
    public float gravity;
    /// <summary>The part of its speed that a particle loses in a second.</summary>
    public float drag;
    public List<float> sizes = [];
    public List<SKColor> colors = [];
    /// <summary>They stay where they are when the object moves on.</summary>
    public bool staysBehind = true;

    /// <summary>The last particle has gone, and no more will come.</summary>
    public Calls stopped = new();

    internal override Picture? shown => picture ?? Textures.Dot;

    /// <summary>Places that particles may come into.</summary>
    public List<Collider> triggers = [];
    /// <summary>Which of those alive have just done so.</summary>
    public event Action<List<int>>? TriggerEntered;
    readonly List<int> _entering = [];

    Particle[] _all = [];
    int _count;
    float _time, _due;
    bool _throws, _wakes;

    public bool isPlaying => _throws || _count > 0;

    /// <summary>From its start until its last particle has gone, once around.</summary>
    public float duration => seconds + MathF.Max(life.X, life.Y);

    /// <summary>Those in the air, to be read and changed; one without remaining life goes.</summary>
    public Span<Particle> alive => _all.AsSpan(0, _count);

    public void Play()
    {
        (_throws, _wakes, _time, _due) = (true, false, 0, 0);
        for (var k = 0; k < burst; k++) Throw();
    }

    /// <summary>No more come; those in the air fly on.</summary>
    public void Stop() => _throws = _wakes = false;

    public void Clear() => (_throws, _wakes, _count) = (false, false, 0);

    protected override void Created()
    {
        if (owner.rect is not null && owner.Get<ParticleGraphic>() is null) owner.Add(new ParticleGraphic { touchable = false });
    }

    /// <summary>Whoever has made its object may only now put it into its place: the first come with the next frame.</summary>
    protected override void Enabled() { if (playAtOnce) _throws = _wakes = true; }
    protected override void Disabled() => Clear();

    protected override void Frame()
    {
        if (!isPlaying) return;
        if (_wakes)
        {
            Play();
            return;
        }
        var delta = Host.Current.delta;
        Move(delta);
        if (TriggerEntered is not null) Notice();
        if (_throws) Go(delta);
        if (isPlaying) return;
        stopped.Run();
        if (IsOver(owner)) owner.Destroy();
    }

    static bool IsOver(SceneObject thing)
    {
        var ends = false;
        foreach (var behaviour in thing.behaviours)
        {
            if (behaviour is not Particles particles) continue;
            if (particles.isPlaying) return false;
            ends |= particles.destroyAtEnd;
        }
        return ends;
    }

    void Go(float delta)
    {
        _time += delta;
        for (_due += rate * delta; _due >= 1; _due--) Throw();
        if (_time < seconds) return;
        _throws = false;
        if (loop) Play();
    }

    void Move(float delta)
    {
        var kept = 0;
        for (var k = 0; k < _count; k++)
        {
            ref var particle = ref _all[k];
            particle.age += delta;
            if (particle.age >= particle.life) continue;
            particle.velocity = particle.velocity * MathF.Max(0, 1 - drag * delta) - new Vector3(0, gravity * delta, 0);
            particle.position += particle.velocity * delta;
            particle.turn += particle.spin * delta;
            _all[kept++] = particle;
        }
        _count = kept;
    }

    void Notice()
    {
        _entering.Clear();
        for (var k = 0; k < _count; k++)
        {
            ref var particle = ref _all[k];
            var (wasInside, at) = (particle.isInside, PlaceOf(particle));
            particle.isInside = triggers.Exists(trigger => trigger.isOn && Vector3.DistanceSquared(trigger.ClosestPoint(at), at) < 1e-6f);
            if (particle.isInside && !wasInside) _entering.Add(k);
        }
        if (_entering.Count > 0) TriggerEntered!(_entering);
    }

    /// <summary>In the world.</summary>
    public Vector3 PlaceOf(in Particle particle) => staysBehind ? particle.position : owner.TransformPoint(particle.position);
    /// <summary>A point of the world as its particles count.</summary>
    public Vector3 FromWorld(Vector3 point) => staysBehind ? point : owner.InverseTransformPoint(point);

    void Throw()
    {
        if (_count >= most) return;
        if (_count == _all.Length) Array.Resize(ref _all, Math.Min(most, Math.Max(16, _count * 2)));
        var (from, outside) = Begin();
        var (sin, cos) = MathF.SinCos(MathF.Sqrt(Random.Shared.NextSingle()) * spread * MathF.PI / 180);
        var (east, north) = MathF.SinCos(Random.Shared.NextSingle() * MathF.Tau);
        var way = Vector3.Normalize(Vector3.Lerp(new(sin * east, cos, owner.rect is null ? sin * north : 0), outside, outwards) + new Vector3(0, 1e-5f, 0));
        var particle = new Particle
        {
            position = offset + from,
            velocity = way * Between(speed),
            life = Between(life),
            size = Between(size),
            spin = Between(spin),
            turn = Between(turn),
            color = SKColors.White,
        };
        if (staysBehind && owner.rect is null)
        {
            var place = owner.world;
            (particle.position, particle.velocity) = (Vector3.Transform(particle.position, place), Vector3.TransformNormal(particle.velocity, place));
            particle.size *= Vector3.TransformNormal(Vector3.UnitY, place).Length();
        }
        _all[_count++] = particle;
    }

    /// <summary>A place to start from, and the way from the middle to there.</summary>
    (Vector3 From, Vector3 Outside) Begin()
    {
        if (source == Source.Point) return (default, Vector3.UnitY);
        var somewhere = new Vector3(Random.Shared.NextSingle(), Random.Shared.NextSingle(), Random.Shared.NextSingle()) * 2 - Vector3.One;
        if (source == Source.Box) return (somewhere * extent / 2, Vector3.UnitY);
        if (source == Source.Ring) somewhere.Y = 0;
        somewhere = Vector3.Normalize(somewhere + new Vector3(1e-5f, 0, 0));
        return (somewhere * extent, somewhere);
    }

    static float Between(Vector2 range) => float.Lerp(range.X, range.Y, Random.Shared.NextSingle());

    /// <summary>How large and in which colour it shows right now.</summary>
    internal (float Size, SKColor Color) Look(in Particle particle)
    {
        var part = Math.Clamp(particle.age / particle.life, 0, 1);
        var color = particle.color;
        if (colors.Count > 0)
        {
            var (k, between) = At(colors.Count, part);
            var (a, b) = (colors[k], colors[Math.Min(k + 1, colors.Count - 1)]);
            byte Mix(byte from, byte to, byte own) => (byte)((from + (to - from) * between) * own / 255);
            color = new(Mix(a.Red, b.Red, color.Red), Mix(a.Green, b.Green, color.Green), Mix(a.Blue, b.Blue, color.Blue), Mix(a.Alpha, b.Alpha, color.Alpha));
        }
        if (sizes.Count == 0) return (particle.size, color);
        var (at, rest) = At(sizes.Count, part);
        return (particle.size * float.Lerp(sizes[at], sizes[Math.Min(at + 1, sizes.Count - 1)], rest), color);
    }

    static (int Before, float Between) At(int count, float part)
    {
        var along = part * (count - 1);
        return ((int)along, along - (int)along);
    }

    internal override void Paint(Brush brush, Matrix4x4 place)
    {
        foreach (ref readonly var particle in alive)
        {
            var (size, color) = Look(particle);
            brush.Dot(staysBehind ? particle.position : Vector3.Transform(particle.position, place), new(size), particle.turn, Solid.Pack(color));
        }
    }
}

/// <summary>Draws the particles of its object on the canvas, around the middle of its rectangle.</summary>
sealed class ParticleGraphic : Graphic
{
    Particles? particles => field ??= owner.Get<Particles>();

    protected internal override void Describe(ref Fingerprint print)
    {
        if (particles is null) return;
        print.Add((ulong)particles.blend);
        print.Add(particles.picture);
        foreach (ref readonly var particle in particles.alive)
        {
            var (size, color) = particles.Look(particle);
            print.Add(particle.position);
            print.Add(particle.turn);
            print.Add(size);
            print.Add(color);
        }
    }

    protected internal override SKRect Reach(float width, float height)
    {
        var reach = SKRect.Empty;
        if (particles is null) return reach;
        foreach (ref readonly var particle in particles.alive)
        {
            var half = particles.Look(particle).Size * 0.71f;       // it may stand on its tip
            float x = width / 2 + particle.position.X, y = height / 2 - particle.position.Y;
            var place = new SKRect(x - half, y - half, x + half, y + half);
            if (reach.IsEmpty) reach = place;
            else reach.Union(place);
        }
        return reach;
    }

    protected internal override void Draw(SKCanvas canvas, float width, float height)
    {
        if (particles is null) return;
        foreach (ref readonly var particle in particles.alive)
        {
            var (size, color) = particles.Look(particle);
            var paint = Ink(color);
            if (particles.blend == Blend.Add) paint.BlendMode = SKBlendMode.Plus;
            canvas.Save();
            canvas.Translate(width / 2 + particle.position.X, height / 2 - particle.position.Y);
            canvas.RotateDegrees(-particle.turn);
            if (particles.picture?.outline is { } outline) Stamps.Draw(canvas, outline, -size / 2, -size / 2, size, paint);
            else if (particles.picture?.pixels is { } pixels) canvas.DrawImage(pixels, SKRect.Create(-size / 2, -size / 2, size, size), SKSamplingOptions.Default, paint);
            else canvas.DrawCircle(0, 0, size / 2, paint);
            canvas.Restore();
            paint.BlendMode = SKBlendMode.SrcOver;
        }
    }
}
