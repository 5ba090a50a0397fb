using SkiaSharp;

namespace Engine;

/// <summary>Something that content names by its address and that many objects share.</summary>
public interface IAsset;

/// <summary>A tree of objects written in a file, ready to be made as often as wanted.</summary>
public sealed class Template : IAsset
{
    readonly Lazy<SceneObject> _original, _ready;

    internal Template(Content content, string address, Func<SceneObject> read)
    {
        this.address = address;
        _original = new(read);
        _ready = new(() =>
        {
            SceneObject ready = null!;
            // most are used by no other, and leave no second tree behind
            content.LogNew(() => ready = _original.IsValueCreated ? Copier.Copy(original, null) : read());
            ready.isFirst = true;
            Form.Melt(ready);
            return ready;
        });
    }

    public string address { get; }
    /// <summary>Lies on a canvas; everything else stands in the world.</summary>
    public bool isScreen => original.rect is not null;
    /// <summary>As it was written: what other templates use and change.</summary>
    internal SceneObject original => _original.Value;
    /// <summary>With its shapes melted into models: what copies are made of.</summary>
    public SceneObject ready => _ready.Value;

    /// <summary>Its meshes are there as well; they are built on other threads, from the first question on.</summary>
    internal bool isBuilt => Host.Current.Draw is null ? ready is not null : Model.AreBuilt(ready);

    /// <summary>Its meshes go where nobody has needed them for a while.</summary>
    internal void ForgetOld() { if (_ready.IsValueCreated) Model.ForgetOld(ready); }

    /// <summary>Makes the objects; when the call returns, their first hooks have run.</summary>
    public SceneObject Make(SceneObject? parent = null)
    {
        var made = Copier.Copy(ready, parent);
        made.WakeUp();
        return made;
    }

    public T Make<T>(SceneObject? parent = null) where T : Behaviour
        => Make(parent).Get<T>() ?? throw new InvalidOperationException($"{address} has no {typeof(T).Name} on its root.");
}

/// <summary>A picture to draw: pixels, or an outline on a field of 24 by 24 that takes the colour of its image.</summary>
public sealed class Picture : IAsset
{
    /// <summary>None until they have arrived, nor for an outline.</summary>
    public SKImage? pixels { get => sitter is null ? field : sitter.pixels; internal set; }
    /// <summary>The last frame in which somebody could see it.</summary>
    internal int seenIn { get; set; }
    /// <summary>The model that it shows, drawn when someone first looks.</summary>
    internal Sitter? sitter { get; init; }
    internal SKPath? outline { get; init; }
    /// <summary>The camera's picture that it shows, as long as that lives.</summary>
    internal LivePicture? live { get; set; }

    /// <summary>
    /// Decodes a picture file: png, jpg, webp or gif. Now, and not when it is first drawn: other threads read what comes from the net.
    /// </summary>
    /// <param name="most">Pixels a side. A few bytes may hold a giant: its size is looked at before anybody makes room for it.</param>
    public static Picture Read(string file, int most = int.MaxValue)
    {
        using var encoded = SKImage.FromEncodedData(file) ?? throw new InvalidDataException($"{Path.GetFileName(file)} is no picture.");
        if (encoded.Width > most || encoded.Height > most)
            throw new InvalidDataException($"A picture of {encoded.Width} by {encoded.Height} is too large.");
        return Of(encoded.ToRasterImage(true));
    }

    public static Picture Of(SKImage pixels) => new() { pixels = pixels };

    SKImage Pixels => pixels ?? throw new InvalidOperationException("This picture has no pixels.");

    /// <summary>A copy of another size.</summary>
    public Picture Resized(int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.DrawImage(Pixels, SKRect.Create(width, height), new SKSamplingOptions(SKCubicResampler.Mitchell));
        return Of(surface.Snapshot());
    }

    /// <summary>A part of it, measured from the lower left.</summary>
    public Picture Part(int x, int y, int width, int height)
    {
        using var surface = SKSurface.Create(new SKImageInfo(width, height));
        surface.Canvas.DrawImage(Pixels, -x, y + height - Pixels.Height, SKSamplingOptions.Default);
        return Of(surface.Snapshot());
    }

    /// <summary>Has edges of its own, which a model or an icon has not.</summary>
    public bool isPhoto => sitter is null && outline is null;

    /// <summary>Gives its memory back; who still shows it shows nothing. A model is taken again when somebody looks.</summary>
    public void Release()
    {
        if (sitter is not null)
        {
            sitter.Forget();
            return;
        }
        pixels?.Dispose();
        pixels = null;
    }

    /// <summary>As a file. A drawn icon has no pixels of its own to give.</summary>
    public byte[] ToPng()
    {
        using var png = Pixels.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }

    public float width => sitter is { isThere: true } ? Sitter.Usual : pixels?.Width ?? 24;
    public float height => sitter is { isThere: true } ? Sitter.Usual : pixels?.Height ?? 24;
}
