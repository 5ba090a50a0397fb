using System.Collections;
using System.Numerics;

namespace Streetlore;

// Small scripts for scenes that want to look lively. What they write into materials is read by the looks at the end.

/// <summary>Flies after something, softly, and looks at it.</summary>
public sealed class CameraFollow : Behaviour
{
    public SceneObject target = null!;
    public float smoothSpeed = 0.125f;
    public Vector3 offset;

    protected override void PhysicsStep()
    {
        owner.worldPosition = Vector3.Lerp(owner.worldPosition, target.worldPosition + offset, Math.Clamp(smoothSpeed, 0, 1));
        owner.LookAt(target.worldPosition);
    }
}

/// <summary>Lets objects appear while something is near them.</summary>
public sealed class SetShadervalues : Behaviour
{
    public SceneObject target = null!;
    public string shaderID = "_PositionMoving";
    public float appearSpeed = 10, disappearSpeed = 5, radius = 12, radiusRandomRange;
    /// <summary>Particles that have appeared do not vanish again.</summary>
    public bool keep;
    public float minRangeRandomOffset = -3, maxRangeRandomOffset = 3;
    public List<SceneObject> objects = [];

    float[] values = [], offsets = [], radiusRandomRanges = [];

    protected override void FirstFrame()
    {
        values = new float[objects.Count];
        offsets = [.. objects.Select(_ => Chance.Range(minRangeRandomOffset, maxRangeRandomOffset))];
        radiusRandomRanges = [.. objects.Select(_ => Chance.Range(-radiusRandomRange, radiusRandomRange))];
    }

    protected override void Frame()
    {
        var at = target.worldPosition;
        Material.shared[shaderID] = new(at, 0);
        for (var i = 0; i < objects.Count; i++)
        {
            ref var v = ref values[i];
            if (Vector3.DistanceSquared(objects[i].worldPosition, at) < radius * radius + radiusRandomRanges[i])
                v += (1 - v) * Math.Clamp(Host.Current.delta * appearSpeed, 0, 1);
            else if (!keep) v -= v * Math.Clamp(Host.Current.delta * disappearSpeed, 0, 1);
            var material = Material.Of(objects[i]);
            material.SetNumber("_Moved", v);
            material.SetNumber("_RandomOffset", offsets[i]);
        }
    }
}

/// <summary>Disturbs a picture now and then, like a screen with bad reception.</summary>
public sealed class Glitch : Behaviour
{
    static readonly (float Strength, float Offset, float Wait)[] Cycle =
        [(0, 0, 0.25f), (0.5f, 0.5f, 0.25f), (0, 0, 0.5f), (0.2f, 0.5f, 0.1f), (0, 0, 0.1f), (0.3f, 0.5f, 0.1f), (0, 0, 0.4f), (0.1f, 0.5f, 0.3f)];

    public Material material { get; private set; } = null!;

    protected override void Created() => material = Material.Of(owner);
    protected override void Enabled() => StartRoutine(Disturb());

    IEnumerator Disturb()
    {
        while (true)
            foreach (var (strength, offset, wait) in Cycle)
            {
                material.SetNumber("_GlitchStrength", strength);
                material.SetNumber("_ScanlineOffset", offset);
                yield return Wait.Seconds(wait);
            }
    }
}

// ---- particles

/// <summary>What comes into a trigger bursts there.</summary>
public sealed class ParticleImpactHandler : Behaviour
{
    public Template? impactEffectTemplate;

    Particles ps = null!;

    protected override void Enabled()
    {
        ps = owner.Get<Particles>()!;
        ps.TriggerEntered += OnParticleTrigger;
    }

    protected override void Disabled() => ps.TriggerEntered -= OnParticleTrigger;

    void OnParticleTrigger(List<int> enterParticles)
    {
        foreach (var i in enterParticles)
        {
            Impact.Show(impactEffectTemplate, ps.PlaceOf(ps.alive[i]), Quaternion.Identity);
            ps.alive[i].remaining = 0;
        }
    }
}

/// <summary>Calls particles back once they have lived for a part of their time.</summary>
public sealed class ReturnToCenter : Behaviour
{
    public float returnDelay = 0.5f, returnSpeed = 20;

    protected override void LateFrame()
    {
        var ps = owner.Get<Particles>()!;
        var centerPoint = ps.FromWorld(owner.worldPosition);
        foreach (ref var particle in ps.alive)
            if (particle.age / particle.life > returnDelay) particle.velocity = (centerPoint - particle.position).Unit() * returnSpeed;
    }
}

/// <summary>The same, but they are drawn there, and to something else if it is named.</summary>
public sealed class SmoothReturnToCenter : Behaviour
{
    public SceneObject? centerTarget;
    public float returnDelay = 0.5f, interpolationFactor = 0.1f;

    protected override void LateFrame()
    {
        var ps = owner.Get<Particles>()!;
        var centerPoint = ps.FromWorld((centerTarget ?? owner).worldPosition);
        foreach (ref var particle in ps.alive)
            if (particle.age / particle.life > returnDelay)
                particle.position = Vector3.Lerp(particle.position, centerPoint, Math.Clamp(interpolationFactor, 0, 1));
    }
}

/// <summary>Shows where its body hits something.</summary>
public sealed class TargetImpact : Behaviour, ICollision
{
    public Template? impactEffectTemplate;

    public void CollisionEnter(Contact contact) => Impact.Show(impactEffectTemplate, contact.point, SceneObject.Towards(contact.normal));
}

static class Impact
{
    const float Seconds = 2;

    public static void Show(Template? effect, Vector3 at, Quaternion turn)
    {
        if (effect?.Make() is not { } made) return;
        (made.worldPosition, made.worldRotation) = (at, turn);
        made.DestroyIn(Seconds);
    }
}

/// <summary>Marks where an author wants items to stand.</summary>
public sealed class SetItemAsset : Behaviour
{
    public Template? itemTemplate;
    public List<string> itemNames = [];
    public List<Template> itemTemplates = [];
    public bool ItemObj, Home, Collider;
}

// ---- looks that follow those values

/// <summary>Grows out of the ground as far as its material says.</summary>
public sealed class RevealLook : Behaviour
{
    Vector3 _rest, _scale;

    protected override void Created() => (_rest, _scale) = (owner.position, owner.scale);

    protected override void LateFrame()
    {
        var material = Material.Of(owner.parent!);
        var moved = material.GetNumber("_Moved");
        owner.position = _rest + new Vector3(0, (1 - moved) * material.GetNumber("_RandomOffset"), 0);
        owner.scale = _scale * MathF.Max(moved, 0.001f);
    }
}

/// <summary>Its parts slip sideways, line by line, as strongly as the material says.</summary>
public sealed class GlitchLook : Behaviour
{
    protected override void LateFrame()
    {
        var material = Material.Of(owner);
        var (strength, offset) = (material.GetNumber("_GlitchStrength"), material.GetNumber("_ScanlineOffset"));
        foreach (var (line, part) in owner.children.Index())
            part.position = part.position with { X = strength * MathF.Sin(line * 2.4f + offset * 7) };
    }
}
