using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>What a camera covers before it draws: everything with the sky or a colour, or only how near things are.</summary>
public enum Backdrop { Sky, Color, Depth, Nothing }

/// <summary>An eye in the scene: it looks along the z of its object.</summary>
public sealed class Camera : Behaviour
{
    public const string MainTag = "MainCamera";

    public float fov = 60, near = 0.1f, far = 300;
    /// <summary>How far ahead the middle of attention lies. With a subject, that is as far away as the subject, and no less than this.</summary>
    public float focus = 8;
    /// <summary>Seen from above, the houses of a map make room for it.</summary>
    public SceneObject? subject;
    /// <summary>How far around there things throw shadows: the less, the sharper. 0 goes by the focus.</summary>
    public float shadows;
    /// <summary>The layers that it sees, one bit each.</summary>
    public int layers = ~0;
    public Backdrop backdrop;
    public SKColor background = SKColors.Black;
    /// <summary>Draws only in the stack of another camera.</summary>
    public bool isOverlay;
    /// <summary>They draw over what this one has drawn, one after the other.</summary>
    public List<Camera> stack = [];

    /// <summary>Where its picture goes instead of the window.</summary>
    public LivePicture? target { get; set; }

    static readonly List<Camera> All = [];

    /// <summary>The eye that the player looks through: the one tagged as such, else the first that looks at the window.</summary>
    public static Camera? Main
    {
        get
        {
            Camera? first = null;
            foreach (var camera in All)
            {
                if (camera.isOverlay || camera.target is not null) continue;
                if (camera.owner.tag == MainTag) return camera;
                first ??= camera;
            }
            return first;
        }
    }

    /// <summary>The camera on an object of this name that is switched on.</summary>
    public static Camera? Find(string name) => All.Find(camera => camera.owner.name == name);

    internal static IReadOnlyList<Camera> all => All;

    protected override void Enabled() => All.Add(this);
    protected override void Disabled() => All.Remove(this);

    /// <summary>How large its picture is, in pixels.</summary>
    public Vector2 size => target is not null ? new(target.width, target.height) : Canvas.Main is { } canvas && canvas.IsAlive() ? canvas.pixels : new(375, 667);

    /// <summary>From its subject to the eye: what stands there is in the way.</summary>
    public SightLine? sightLine => subject.IsAlive() ? new(subject!.worldPosition, owner.worldPosition) : null;

    /// <summary>In a high window it sees more above and below, but no less at the sides: the field of view is that of the usual shape.</summary>
    float taller => target is null ? MathF.Max(1, size.Y / size.X / UsualShape) : 1;
    const float UsualShape = 1.78f;                         // so many times as high as wide

    float Slope => MathF.Tan(fov * MathF.PI / 360) * taller;

    /// <summary>From the eye through a point of its picture, in pixels from the lower left.</summary>
    public Ray RayThrough(Vector2 pixel) => RayThroughPart(pixel / size);

    /// <summary>From the eye through a point of its picture, which reaches from 0 to 1.</summary>
    public Ray RayThroughPart(Vector2 part)
    {
        var way = new Vector3((part.X * 2 - 1) * Slope * size.X / size.Y, (part.Y * 2 - 1) * Slope, 1);
        return new(owner.worldPosition, Vector3.Normalize(Vector3.Transform(way, owner.worldRotation)));
    }

    /// <summary>Where a point of the world is seen, in pixels; z is how far ahead it lies, below 0 behind.</summary>
    public Vector3 OnScreen(Vector3 point)
    {
        var at = Vector3.Transform(point - owner.worldPosition, Quaternion.Inverse(owner.worldRotation));
        var half = MathF.Max(0.0001f, MathF.Abs(at.Z)) * Slope;
        return new((at.X / (half * size.X / size.Y) + 1) / 2 * size.X, (at.Y / half + 1) / 2 * size.Y, at.Z);
    }

    float AheadFrom(Vector3 place) => subject.IsAlive() ? MathF.Max(focus, Vector3.Distance(subject!.worldPosition, place)) : focus;

    /// <summary>How far around there things throw shadows now, whoever decides it: what is between two views goes by this.</summary>
    public float shadowReach => shadows > 0 ? shadows : AheadFrom(owner.worldPosition) * ReachPerFocus;
    const float ReachPerFocus = 1.4f;

    Eye _last;

    /// <summary>An eye that only trembles with rounding errors stands still: else the whole world would be drawn anew for it.</summary>
    internal Eye EyeAt(Matrix4x4 place)
    {
        var ahead = AheadFrom(place.Translation);
        var reach = shadows > 0 ? shadows : ahead * ReachPerFocus;
        var middle = MathF.Min(ahead, MathF.Max(focus, reach / ReachPerFocus));             // in a street, the subject may be far away
        var eye = new Eye(place, fov, near, far, ahead, reach, subject.IsAlive() ? subject!.worldPosition : null, middle).Taller(taller);
        return _last = eye.IsLike(_last) ? _last : eye;
    }
}
