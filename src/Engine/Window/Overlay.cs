using SkiaSharp;

namespace Engine;

/// <summary>
/// The canvas as it looks now, clear where the world shows through. Things move below it all the time while it stays as it
/// is, and laying it over them once more costs far less than drawing its words and shadows.
/// </summary>
sealed class Overlay(Easel easel) : IDisposable
{
    SKSurface? _paper;
    SKSizeI _size;
    readonly Patches _old = [];

    /// <summary>Draws what has changed since the last time.</summary>
    public void Update(Canvas canvas, List<SKRect> changed, SKSizeI size, bool isWhole)
    {
        _old.Clear();
        if (_paper is null || _size != size)
        {
            Forget();
            (_paper, _size, isWhole) = (easel.MakePaper(size), size, true);
        }
        if (isWhole) _old.Add(new SKRectI(0, 0, size.Width, size.Height));
        else
            foreach (var place in changed) _old.Add(place, size);
        if (_old.Count == 0) return;
        easel.Draw(_paper, _old, target =>
        {
            foreach (var part in _old)
            {
                target.Save();
                target.ClipRect(part);
                target.Clear();
                canvas.Draw(target);
                target.Restore();
            }
        });
    }

    public void Print(SKCanvas target) => easel.Print(_paper!, target);

    /// <summary>Nobody sees the world now, so the canvas is drawn by itself.</summary>
    public void Forget()
    {
        _paper?.Dispose();
        _paper = null;
    }

    public void Dispose() => Forget();
}
