using SkiaSharp;

namespace Engine;

/// <summary>
/// What lies around a page: the world, far away. While a page hides the game, nobody needs a sharp world, and a small soft
/// picture of it costs next to nothing.
/// </summary>
sealed class Surroundings : IDisposable
{
    const int Smaller = 8, Softness = 4;
    const float Seconds = 0.3f;
    /// <summary>So much of a new picture comes at once.</summary>
    const byte Anew = 0x60;

    /// <summary>So much of the scene is lost in its haze.</summary>
    const float Far = 0.55f;

    SKSurface? _soft;
    SKImage? _shown;
    /// <summary>How far it has come: from nothing to all that can be seen.</summary>
    float _share;

    public bool hidesWorld => _share >= 1;

    /// <summary>Comes with a page and goes with it. True while it does.</summary>
    public bool Step(bool hasPage, float seconds)
    {
        var before = _share;
        if (before == 0) _taken = 0;
        _share = Math.Clamp(_share + (hasPage ? seconds : -seconds) / Seconds, 0, 1);
        return _share != before;
    }

    /// <summary>After so many pictures everything has arrived: then it stays as it is, and so does the window.</summary>
    const int Enough = 12;

    int _taken;
    string _scene = "";

    /// <summary>Whether it is time for another picture.</summary>
    /// <param name="isTurn">The next one may come now.</param>
    public bool WantsPicture(bool isTurn)
    {
        if (Scenes.active != _scene) _taken = 0;
        _scene = Scenes.active;
        return _taken == 0 || isTurn && _taken < Enough;
    }

    /// <summary>How large a picture it wants.</summary>
    public static SKSizeI SizeIn(SKSizeI window) => new(Math.Max(1, window.Width / Smaller), Math.Max(1, window.Height / Smaller));

    /// <summary>Later pictures come in bit by bit, so that whoever moves there only drifts.</summary>
    public void Show(Easel easel, SKImage world)
    {
        _taken++;
        var isOther = _shown is null || (_shown.Width, _shown.Height) != (world.Width, world.Height);
        if (isOther)
        {
            _soft?.Dispose();
            _soft = easel.MakePaper(new(world.Width, world.Height));
        }
        using var blur = SKImageFilter.CreateBlur(Softness, Softness, SKShaderTileMode.Clamp);
        using var paint = new SKPaint { ImageFilter = blur, Color = SKColors.White.WithAlpha(isOther || !hidesWorld ? (byte)255 : Anew) };
        _soft!.Canvas.DrawImage(world, 0, 0, SKSamplingOptions.Default, paint);
        _shown?.Dispose();
        _shown = _soft.Snapshot();
    }

    public void Draw(SKCanvas target, SKRect window)
    {
        if (_share <= 0 || _shown is null) return;
        using var paint = new SKPaint { Color = SKColors.White.WithAlpha((byte)(255 * _share)) };
        target.DrawImage(_shown, window, new SKSamplingOptions(SKFilterMode.Linear), paint);
        paint.Color = Daylight.Current.haze.WithAlpha((byte)(255 * Far * _share));
        target.DrawRect(window, paint);
    }

    public void Dispose()
    {
        _shown?.Dispose();
        _soft?.Dispose();
    }
}
