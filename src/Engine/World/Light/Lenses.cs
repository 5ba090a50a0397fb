using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>Draws what all cameras of a scene see: first those with a picture of their own, then the player's and what lies over it.</summary>
sealed class Lenses(WorldView world, Func<LivePicture, SKImage?> frameOf)
{
    /// <summary>Gives the way from the world to the window.</summary>
    public Matrix4x4 Draw(Sight sight, int width, int height)
    {
        var light = sight.daylight ?? Daylight.Noon;
        foreach (var (camera, place) in sight.cameras)
        {
            if (camera is not { isOn: true, isOverlay: false, target: { isDisposed: false } target }) continue;
            Draw(sight, camera, camera.EyeAt(place), light, target.width, target.height, target.texture);
            if (frameOf(target) is { } frame) target.Show(frame);
        }
        return Draw(sight, sight.camera, sight.eye, light, width, height, null);
    }

    Matrix4x4 Draw(Sight sight, Camera? camera, Eye eye, Daylight light, int width, int height, RenderTexture2D? texture)
    {
        if (camera is null) return world.Draw(sight, eye, light, new(width, height, texture));
        var way = world.Draw(sight, eye, light, new(width, height, texture, camera.backdrop, camera.background, camera.layers));
        foreach (var above in camera.stack)
            if (above.IsAlive() && above.isOn)
                world.Draw(sight, sight.EyeOf(above), light, new(width, height, texture, Backdrop.Depth, default, above.layers));
        return way;
    }
}
