using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>Has everything ready before the player sees it: what is drawn for the first time takes longest.</summary>
sealed class Rehearsal(Painter painter, Artist artist)
{
    /// <summary>
    /// Draws a ball in every way that scenes ask for. The first time on a machine, the driver builds shaders for each of them, which
    /// takes it up to a sixth of a second: a cover that moves would stand still for so long.
    /// </summary>
    public void BuildShaders()
    {
        const int Size = 16;
        using var square = SKSurface.Create(new SKImageInfo(Size, Size));
        var (odd, even) = (Textures.Dot, Picture.Of(square.Snapshot()));       // sides that are powers of two count as another way
        var (plain, half) = (Finish.Plain, new Vector4(1, 1, 1, 0.5f));
        Finish[] finishes =
        [
            plain, plain with { Tint = half }, plain with { ShinesThrough = true },
            plain with { Picture = odd }, plain with { Picture = odd, Tint = half }, plain with { Picture = odd, Blend = Blend.Add },
            plain with { Picture = even },
        ];
        var (ball, sight, plate) = (Painter.Ball(), new Sight(), new Plate());
        foreach (var light in (Daylight[])[ModelPictures.Studio, new() { lamps = 1 }])
        {
            if (light.lamps > 0) sight.lamps.Add((new(), default, 0));
            foreach (var finish in finishes)
            {
                sight.models.Clear();
                sight.models.Add(new(ball, Matrix4x4.Identity, finish, Size: 1, Layer: 0));
                artist.Draw(sight, Eye.Usual, new(Size, Size, plate.Of(Size, Size)), light: light);
            }
        }
        plate.Tear();
    }

    /// <summary>Brings to the GPU some of what the player would see, while nobody sees it. True once all is there.</summary>
    public bool Prepare(Sight sight, Viewport game)
    {
        const float Budget = 8;                             // milliseconds
        var (start, isReady) = (Stopwatch.GetTimestamp(), true);
        sight.LookFrom(sight.eye, game.Width / (float)game.Height);
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(sight.models))
        {
            if (!model.IsInView) continue;
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > Budget) return false;
            _ = (model.Drawn.solid, model.Drawn.clear);
            isReady &= painter.Prepare(model.Finish.Picture);
        }
        return isReady;
    }

    /// <summary>
    /// Draws the shadows that the player will see, once <see cref="Prepare"/> is done. True when they are there: a large town takes
    /// some frames for them alone, and so does each of their textures.
    /// </summary>
    public bool Shade(Sight sight, Viewport window, Viewport game)
    {
        var eye = sight.eye.Taller(window.Height / (float)game.Height);
        return artist.IsReady(hasMovers: true)
            && artist.Shade(sight, eye, sight.daylight ?? Daylight.Noon, Pass.OnScreen(eye, window.Width, window.Height), isAhead: true);
    }
}
