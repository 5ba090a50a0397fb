using System.Numerics;

namespace Streetlore;

/// <summary>One big slime bounces in a pen. Who is hit becomes two smaller ones; the smallest pop.</summary>
public sealed class slimeSystem : LastingElement
{
    /// <summary>The first slime, and where it bounces.</summary>
    public Slime slimeTemplate = null!;
    public SceneObject pen = null!;

    public List<Slime> slimes { get; } = [];

    protected override void FirstFrame() => CreateSlime();

    public override int GetPossibleMaxPoint() => 20;

    public void CreateSlime() => Add(new(0, 5, 0), slimeTemplate.owner.scale, 3);

    /// <summary>One more, with so many hits left in it.</summary>
    public Slime Add(Vector3 place, Vector3 scale, int generation)
    {
        var thing = slimeTemplate.owner.Clone(pen);
        (thing.position, thing.scale) = (place, scale);
        thing.SetActive(true);
        var slime = thing.Get<Slime>()!;
        slimes.Add(slime);
        slime.Setup(this, generation);
        return slime;
    }

    public void GoodHit(Vector3 place) => GetNormalPointAndEnd(place);
    public void ExcellentHit(Vector3 place) => GetExcellentPointAndEnd(place);
    public void PerfectHit(Vector3 place) => GetPerfectPointAndEnd(place);
}

public sealed class Slime : Behaviour
{
    const float Bound = 6.5f, Smaller = 0.7f;

    public float accelaration = -18, horSpeed = 3, maxVerSpeed = 10;
    public Animator slimeAnim = null!;

    slimeSystem sys = null!;
    bool _popped;

    public int HP { get; private set; }
    public float verSpeed { get; set; }
    public float dirX { get; set; }
    public float dirZ { get; set; }
    public float slimeRadius => owner.scale.Y * 0.5f;

    public void Setup(slimeSystem system, int generation)
    {
        (sys, HP, verSpeed, _popped) = (system, generation, 0, false);
        AnyHit.AddTo(owner, (place, _) => OnShoot(place));
    }

    /// <summary>The halves fly apart, sideways to the shot.</summary>
    public void OnShoot(Vector3 hitPos)
    {
        if (_popped) return;
        _popped = true;
        var place = owner.worldPosition;
        if (HP >= 2)
        {
            var way = Flat(place - hitPos);
            foreach (var side in new[] { new Vector3(-way.Z, 0, way.X), new Vector3(way.Z, 0, -way.X) })
            {
                var half = sys.Add(owner.position + side * slimeRadius, owner.scale * Smaller, HP - 1);
                (half.dirX, half.dirZ) = (side.X, side.Z);
            }
        }
        sys.slimes.Remove(this);
        owner.Destroy();
        if (HP >= 3) sys.GoodHit(place);
        else if (HP == 2) sys.ExcellentHit(place);
        else sys.PerfectHit(place);
    }

    protected override void Frame() { if (sys is not null) Move(Host.Current.delta); }

    public void Move(float seconds)
    {
        verSpeed += seconds * accelaration;
        var (place, way) = (owner.position, Flat(new(dirX, 0, dirZ)) * horSpeed * seconds);
        place.Y += seconds * verSpeed;
        if (place.Y <= slimeRadius)
        {
            place.Y = slimeRadius;
            Bounce();
        }
        place += way;
        if (MathF.Abs(place.X) > Bound) (dirX, place.X) = (-dirX, place.X - 2 * way.X);
        if (MathF.Abs(place.Z) > Bound) (dirZ, place.Z) = (-dirZ, place.Z - 2 * way.Z);
        owner.position = place;
        foreach (var other in sys.slimes)
            if (other != this && Vector3.Distance(other.owner.position, place) < slimeRadius + other.slimeRadius) (dirX, dirZ) = (place.X - other.owner.position.X, place.Z - other.owner.position.Z);
    }

    void Bounce()
    {
        verSpeed = MathF.Min(-verSpeed, maxVerSpeed);
        (dirX, dirZ) = (Chance.Range(-0.5f, 0.5f), Chance.Range(-0.5f, 0.5f));
        slimeAnim.SetTrigger("bounce");
    }

    static Vector3 Flat(Vector3 way) => new Vector3(way.X, 0, way.Z) is var flat && flat.Length() > 1e-5f ? Vector3.Normalize(flat) : default;
}
