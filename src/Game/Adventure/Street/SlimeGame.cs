/*
 * Plays a game in which a bouncing slime is shot into ever smaller ones. On its first frame the
 * system clones the template with three hits left; a hit on a slime that can still split asks the
 * system for two halves with one hit fewer, reports the hit and destroys the slime. One slime thus
 * becomes two and then four, which takes seven hits in all. Each slime moves itself in local
 * positions: it falls, bounces, turns at the walls and swerves on contact. A slime needs its
 * system and HP from Add, for without a system it neither moves nor takes hits.
 */
using System.Numerics;

namespace Streetlore;

/// <summary>One big slime bounces in a pen. Who is hit becomes two smaller ones; the smallest pop.</summary>
public sealed class slimeSystem : LastingElement
{
    static readonly Vector3 Above = new(0, 5, 0);

    /// <summary>The first slime, and where it bounces.</summary>
    public Slime slimeTemplate = null!;
    public SceneObject pen = null!;
    /// <summary>For trying it out: a press on a slime counts as a shot.</summary>
    public bool editorTest;

    public List<Slime> slimes { get; } = [];

    public override int GetPossibleMaxPoint() => 20;

    protected override void FirstFrame() => CreateSlime();

    public void CreateSlime()
    {
        var slime = Add(slimeTemplate, Above, slimeTemplate.owner.scale, 3);
        slimes.Add(slime);
    }

    /// <summary>One more like it, with so many hits left in it.</summary>
    internal Slime Add(Slime like, Vector3 place, Vector3 scale, int generation)
    {
        // The model may be a slime that was just hit, so the Setup below resets the speed and the
        // popped mark.
        var thing = like.owner.Clone(pen);
        (thing.position, thing.scale) = (place, scale);
        // Allows the template itself to stay switched off in the scene.
        thing.SetActive(true);
        var slime = thing.Get<Slime>()!;
        (slime.sys, slime.HP) = (this, generation);
        slime.Setup();
        return slime;
    }

    protected override void Frame()
    {
        if (!editorTest || !PointerRay.Pressed(out var hit) || hit.owner.Get<Slime>() is not { } slime) return;
        Log.Note("hIT " + hit.owner.name);
        // OnShoot does not look at the bullet, so null will do for a press.
        slime.OnShoot(null, hit.point);
    }

    public void GoodHit(Vector3 hitPos) => GetPointAndEnd(Type.normal, hitPos);
    public void ExcellentHit(Vector3 hitPos) => GetPointAndEnd(Type.excellent, hitPos);
    public void PerfectHit(Vector3 hitPos) => GetPointAndEnd(Type.perfect, hitPos);
}

public sealed class Slime : Behaviour, ITrigger
{
    /// <summary>
    /// The walls stand 6.5 either side of the middle. Each split scales by 0.7, so a slime of size
    /// 1 goes to 0.7 and then 0.49.
    /// </summary>
    const float Pen = 6.5f, Smaller = 0.7f;

    /// <summary>
    /// Only the direction of dirX and dirZ counts, since Move brings them to length 1; horSpeed
    /// sets the pace.
    /// </summary>
    public float verSpeed, maxVerSpeed = 10, accelaration = -18, horSpeed = 3, dirX, dirZ;
    public Animator slimeAnim = null!;

    internal slimeSystem? sys;
    bool _popped;

    public int HP { get; internal set; }
    public float slimeRadius { get; private set; }

    public void Setup(cPropPart? part = null)
    {
        verSpeed = 0;
        maxVerSpeed = 10;
        // Taken from the scale, so the scale must be set before Setup, as Add does.
        slimeRadius = owner.scale.Y * 0.5f;
        _popped = false;
        owner.GetOrAdd<ShootReactor>().React += OnShoot;
    }

    /// <summary>The halves fly apart, sideways to the shot.</summary>
    public void OnShoot(NervousBullet? bullet, Vector3 hitPos)
    {
        if (_popped || sys is null) return;
        var place = owner.worldPosition;
        _popped = true;                                     // two shots at once are one hit
        if (HP < 2)
        {
            sys.PerfectHit(place);
            owner.Destroy();
            return;
        }
        var way = Flat(place - hitPos);
        // The two directions at right angles to the shot: a way of (1, 0, 0) gives (0, 0, 1) and
        // (0, 0, -1).
        foreach (var side in new[] { new Vector3(-way.Z, 0, way.X), new Vector3(way.Z, 0, -way.X) })
        {
            var half = sys.Add(this, owner.position + side * slimeRadius, owner.scale * Smaller, HP - 1);
            (half.dirX, half.dirZ) = (side.X, side.Z);
        }
        // The first slime has 3 hits left and gives a good hit, its halves with 2 an excellent
        // one, and the smallest a perfect one above.
        if (HP == 3) sys.GoodHit(place);
        else sys.ExcellentHit(place);
        sys.slimes.Remove(this);
        owner.Destroy();
    }

    protected override void Frame() { if (sys is not null && !PlayTime.isPaused) Move(Host.Current.delta); }

    public void Move(float seconds)
    {
        verSpeed += seconds * accelaration;
        var (place, way) = (owner.position, Flat(new(dirX, 0, dirZ)) * horSpeed * seconds);
        place.Y += seconds * verSpeed;
        if (place.Y <= slimeRadius)
        {
            // Lifted back onto the ground, so that it does not sink in and bounce again in the
            // next frame.
            place.Y = slimeRadius;
            Bounce();
        }
        place += way;
        // Takes the step back and makes it the other way: from 6.4 a step of 0.2 leads to 6.6,
        // which becomes 6.2. The turned direction keeps it going inwards.
        if (MathF.Abs(place.X) > Pen) (dirX, place.X) = (-dirX, place.X - 2 * way.X);
        if (MathF.Abs(place.Z) > Pen) (dirZ, place.Z) = (-dirZ, place.Z - 2 * way.Z);
        owner.position = place;
    }

    void ITrigger.TriggerEnter(Collider other)
    {
        // A collider may belong to a body further up, and that is where the Slime or bullet is
        // looked for.
        var thing = other.body?.owner ?? other.owner;
        if (thing.Get<Slime>() is { } slime)
            (dirX, dirZ) = (owner.position.X - slime.owner.position.X, owner.position.Z - slime.owner.position.Z);
        else if (thing.Get<NervousBullet>() is null) Bounce();
    }

    void Bounce()
    {
        // The fall is turned round and capped: a speed of -12 would give 12 and becomes 10.
        verSpeed = MathF.Min(-verSpeed, maxVerSpeed);
        (dirX, dirZ) = (Chance.Range(-0.5f, 0.5f), Chance.Range(-0.5f, 0.5f));
        slimeAnim.SetTrigger("bounce");
    }

    static Vector3 Flat(Vector3 way) => (way with { Y = 0 }).Unit();
}
