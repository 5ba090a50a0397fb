using SkiaSharp;

namespace Engine;

/// <summary>
/// The canvas as it looks now, clear where the world shows through. Things move below it all the time while it stays as it
/// is, and laying it over them once more costs far less than drawing its words and shadows. So does a cover that comes or goes.
/// </summary>
sealed class Overlay(Easel easel) : IDisposable
{
    SKSurface? _paper, _coverPaper;
    (SceneObject? Thing, float Strength, SKMatrix Way) _cover;
    SKSizeI _size;
    readonly Patches _old = [];

    public bool isThere => _paper is not null;

    /// <summary>Draws what has changed since the last time.</summary>
    public void Update(Canvas canvas, ReadOnlySpan<SKRect> changed, SKSizeI size, bool isWhole)
    {
        var last = _cover.Thing;
        _cover = canvas.changes.cover;
        _old.Clear();
        if (_paper is null || _size != size)
        {
            Forget();
            (_paper, _size, isWhole) = (easel.MakePaper(size), size, true);
        }
        if (isWhole || _cover.Thing != last) _old.Add(new SKRectI(0, 0, size.Width, size.Height));
        else
            foreach (var place in changed) _old.Add(place, size);
        if (_cover.Thing is null) ForgetCover();
        if (_old.Count == 0) return;
        Draw(_paper, target => canvas.Draw(target, _cover.Thing));
        if (_cover.Thing is { } cover) Draw(_coverPaper ??= easel.MakePaper(size), target => Canvas.DrawSolid(target, cover, _cover.Way));
    }

    void Draw(SKSurface paper, Action<SKCanvas> draw) => easel.Draw(paper, _old, target =>
    {
        foreach (var part in _old)
        {
            target.Save();
            target.ClipRect(part);
            target.Clear();
            draw(target);
            target.Restore();
        }
    });

    public void Print(SKCanvas target)
    {
        easel.Print(_paper!, target);
        if (_coverPaper is null) return;
        using var veil = new SKPaint { Color = SKColors.Black.WithAlpha((byte)(255 * _cover.Strength)) };
        easel.Print(_coverPaper, target, veil);
    }

    /// <summary>Nobody sees the world now, so the canvas is drawn by itself.</summary>
    public void Forget()
    {
        _paper?.Dispose();
        _paper = null;
        ForgetCover();
    }

    void ForgetCover()
    {
        _coverPaper?.Dispose();
        _coverPaper = null;
    }

    public void Dispose() => Forget();
}
