using System.Numerics;
using Raylib_cs;
using SkiaSharp;

namespace Engine;

/// <summary>Draws a scene onto paper: first its shadows, then what somebody sees of it.</summary>
/// <param name="other">Whoever draws for the window leaves all other pictures to another one, so that these leave its shadows alone.</param>
sealed class Artist(Painter painter, Artist? other = null)
{
    const int PictureShadows = 1024;

    readonly bool _isForWindow = other is not null;
    readonly SunShadows _shadows = new(isForWindow: other is not null);

    int shadows => _isForWindow ? RenderQuality.Current.shadows : PictureShadows;

    /// <summary>Parts of the last picture may show other shadows than the next one.</summary>
    public bool hasOldShadows => _shadows.haveChanged;

    /// <summary>Has what it takes to draw: ask once a frame until then.</summary>
    /// <param name="hasMovers">Else all keep still.</param>
    public bool IsReady(bool hasMovers) => _shadows.Prepare(shadows, hasMovers);

    /// <summary>For when nobody wants a picture: gives back what has not been used for some frames.</summary>
    public void Rest(int after) => _shadows.Rest(after);

    /// <summary>What a camera sees, and over it what the cameras of its stack see.</summary>
    public void Draw(Sight sight, Camera? camera, Paper paper)
    {
        Draw(sight, sight.EyeOf(camera), camera is null ? paper : paper.For(camera));
        if (camera is not null) DrawAbove(sight, camera, paper);
    }

    /// <summary>What the cameras of a stack see stands elsewhere, in other shadows.</summary>
    public void DrawAbove(Sight sight, Camera camera, Paper paper)
    {
        foreach (var above in camera.stack)
            if (above.IsAlive() && above.isOn)
                (other ?? this).Draw(sight, sight.EyeOf(above), paper with { Backdrop = Backdrop.Depth, Color = default, Layers = above.layers });
    }

    /// <param name="light">That of the scene, unless told.</param>
    public void Draw(Sight sight, Eye eye, Paper paper, Whom whom = Whom.All, Daylight? light = null)
    {
        light ??= sight.daylight ?? Daylight.Noon;
        eye = eye.Taller(paper.Taller);
        sight.LookFrom(eye, paper.Width / (float)paper.Height, paper.Layers);
        var onScreen = Pass.OnScreen(eye, paper.Width, paper.Height);
        Shade(sight, eye, light, onScreen, mayWait: _isForWindow && (paper.IsFleeting || paper.Part == Movers.Everywhere));
        Raylib.BeginTextureMode(paper.Texture);
        paper.Cut();
        var seen = paper.Part is { } part ? SKRect.Inflate(part, 0.02f, 0.02f) : Movers.Everywhere;             // with some room around it
        sight.Choose(seen, onScreen, whom);
        painter.Paint(sight, eye, light, _shadows, onScreen, seen, paper, hasLoose: whom != Whom.Others);
        Rlgl.DisableScissorTest();
        Raylib.EndTextureMode();
    }

    /// <summary>True when all shadows are there that an eye sees.</summary>
    /// <param name="isAhead">See <see cref="SunShadows"/>, also for the next one.</param>
    public bool Shade(Sight sight, Eye eye, Daylight light, Matrix4x4 onScreen, bool isAhead = false, bool mayWait = false)
        => _shadows.Draw(sight, eye, light, onScreen, shadows, isAhead, mayWait);
}
