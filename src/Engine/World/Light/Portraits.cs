using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>What stands before the camera when a picture of it is taken. It is taken when somebody first looks at it.</summary>
sealed class Sitter(Func<SceneObject?> find)
{
    public const int Usual = 256;
    const int Small = 128, Largest = 768;

    SKImage? _pixels;
    bool _isAsked;
    float _shown;                                           // the longest side among those who wait for it

    /// <summary>The pixels that will be there, in each direction.</summary>
    public int size = Usual;
    /// <summary>From the camera to the place of the thing; none frames it by itself.</summary>
    public (Matrix4x4 Way, float Fov)? camera;
    public Action? taken;
    internal Task<SKImage>? shrinking;

    /// <summary>None when it has gone in the meantime.</summary>
    public SceneObject? thing => find() is { } found && found.IsAlive() ? found : null;
    public int used { get; private set; }
    public int bytes => _pixels?.Info.BytesSize ?? 0;

    /// <summary>None yet where nobody has looked before.</summary>
    public SKImage? pixels
    {
        get
        {
            used = Host.Current.frame;
            if (_pixels is null) Ask();
            return _pixels;
        }
    }

    public bool isThere => _pixels is not null;

    /// <summary>Most stand in small slots, for which a quarter of the pixels is enough.</summary>
    public void ChooseSize() { if (_pixels is null && camera is null && size == Usual && _shown is > 0 and <= Small) size = Small; }

    /// <summary>Somebody shows it so large, maybe larger than it is.</summary>
    public void Want(float shown)
    {
        _shown = MathF.Max(_shown, shown);
        if (_pixels is null || shown <= size * (size < Usual ? 1 : 1.4f) || size >= Largest) return;
        size = Math.Min(Largest, size * (shown > size * 2 ? 3 : 2));
        Ask();
    }

    /// <summary>Does not wait until somebody looks.</summary>
    public void Ask()
    {
        if (_isAsked) return;
        _isAsked = true;
        ModelPictures.Ask(this);
    }

    /// <summary>A thing that has gone leaves the last picture that there was.</summary>
    public void Show(SKImage? taken)
    {
        shrinking = null;
        _isAsked = taken is null;
        if (taken is null) return;
        _pixels?.Dispose();
        _pixels = taken;
        var call = this.taken;
        this.taken = null;                                  // later it may be taken once more, only larger
        call?.Invoke();
    }

    /// <summary>Nobody waits for it any more.</summary>
    public void Cancel() => (_isAsked, shrinking) = (false, null);

    public void Forget()
    {
        _pixels?.Dispose();
        _pixels = null;
    }
}

/// <summary>Pictures of models and of things in the scene, for images on a canvas. They come some frames after they are first shown.</summary>
public static class Portraits
{
    const float UsualFov = 60;

    static readonly Dictionary<string, Picture> _known = [];
    static Content? _content;

    /// <summary>A model in named styles and in colours that it leaves open: <c>Portraits.Of("models/people/figure", "miner", ("hat", SKColors.Red))</c>.</summary>
    public static Picture Of(string model, string styles = "", params ReadOnlySpan<(string Name, SKColor Color)> colors)
    {
        if (_content != Content.Current) Clear();
        _content = Content.Current;
        var key = $"{model} {styles}";
        foreach (var (name, color) in colors) key += $" {name}{color}";
        if (_known.TryGetValue(key, out var known)) return known;
        var wanted = colors.ToArray();
        var dressed = new Lazy<SceneObject>(() => Dress(Content.Current[model], styles, wanted));
        return _known[key] = new() { sitter = new(() => dressed.Value) };
    }

    static SceneObject Dress(Template model, string styles, (string Name, SKColor Color)[] colors)
    {
        var copy = Copier.Copy(model.ready, null);
        if (styles != "") copy.Wear(styles);
        if (colors.Length == 0) return copy;
        var own = copy.GetOrAdd<Colors>();
        foreach (var (name, color) in colors) own[name] = color;
        return copy;
    }

    /// <summary>A part of a template as it is at rest: it never enters the scene, and nothing in it runs.</summary>
    /// <param name="choose">Finds the part in a copy that is there for the picture alone.</param>
    /// <param name="camera">Where it stands, measured from the part, and its angles; none frames it by itself.</param>
    /// <param name="taken">Called when the picture is there.</param>
    public static Picture Of(Template template, Func<SceneObject, SceneObject> choose,
        (Vector3 Position, Vector3 Angles)? camera = null, int size = 256, Action? taken = null)
    {
        var part = new Lazy<SceneObject>(() => choose(Copier.Copy(template.ready, null)));
        var sitter = new Sitter(() => part.Value) { size = size, taken = taken };
        if (camera is var (position, angles)) sitter.camera = (SceneObject.Way(position, angles, Vector3.One), UsualFov);
        sitter.Ask();
        return new() { sitter = sitter };
    }

    /// <summary>A thing of the scene as it is when the picture is taken, seen from a camera at a place beside it.</summary>
    /// <param name="taken">Called when the picture is there.</param>
    public static Picture Of(SceneObject thing, Vector3 position, Vector3 angles, int size = 256, float fov = UsualFov, Action? taken = null)
        => new() { sitter = new(() => thing) { size = size, camera = (SceneObject.Way(position, angles, Vector3.One), fov), taken = taken } };

    /// <summary>Forgets all that were made in styles and colours.</summary>
    public static void Clear() => _known.Clear();
}
