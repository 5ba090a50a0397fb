using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>Is seen and touched in all of the window, also beside the game.</summary>
interface IReachesOut;

/// <summary>Stands over something in the world: also where that is seen beside the game.</summary>
public sealed class OverWorld : Behaviour, IReachesOut;

/// <summary>A page that gains from a wide window: there it is twice as wide, and its lists show two rows beside each other.</summary>
public sealed class Broad : Behaviour, IReachesOut
{
    /// <summary>So many units wide where there is room, for a page that needs more than twice the game's.</summary>
    public float most;

    protected override void Enabled() => Fit();
    protected override void Frame() => Fit();

    void Fit()
    {
        if (Canvas.Main is not { } canvas) return;
        var more = MathF.Max(canvas.units, MathF.Min(canvas.roomBeside, most - canvas.units));
        rect.sizeDelta = rect.sizeDelta with { X = canvas.roomBeside >= canvas.units ? more : 0 };
    }
}

/// <summary>Keeps the game's own edge clear: where the window is wider, it stands at the window's edge on its side.</summary>
public sealed class Aside : Behaviour, IReachesOut
{
    float _out;

    protected override void Enabled() => Fit();
    protected override void Frame() => Fit();

    void Fit()
    {
        if (Canvas.Main is not { } canvas) return;
        var side = (rect.anchorMin.X + rect.anchorMax.X) / 2 - 0.5f;
        var wanted = canvas.roomBeside * side;
        if (wanted == _out) return;
        rect.anchoredPosition += new Vector2(wanted - _out, 0);
        _out = wanted;
    }
}

/// <summary>What it means for the rest of a window that is wider or higher than the game.</summary>
public sealed partial class Canvas
{
    /// <summary>How much wider than the game the window is, in units.</summary>
    internal float roomBeside { get; set; }

    /// <summary>What goes on around the canvas: covers and veils in all of the window, and signs over things in the world.</summary>
    /// <param name="window">Where it lies, in pixels from the upper left corner of the canvas.</param>
    /// <param name="surroundings">Draws what lies around a page.</param>
    internal void DrawBeside(SKCanvas target, SKRect window, Action surroundings)
    {
        (_surroundings, _isBesideUsed) = (surroundings, false);
        target.Save();
        target.Scale(pixelsPerUnit);
        var around = new SKRect(window.Left / pixelsPerUnit, window.Top / pixelsPerUnit, window.Right / pixelsPerUnit, window.Bottom / pixelsPerUnit);
        DrawBeside(target, owner, 1, around);
        target.Restore();
    }

    Action _surroundings = null!;
    bool _isBesideUsed;

    void DrawBeside(SKCanvas target, SceneObject thing, float strength, SKRect window)
    {
        strength *= thing.rect!.strength;
        foreach (var behaviour in thing.behaviours)
        {
            if (!behaviour.isOn) continue;
            if (behaviour is Mask) return;
            if (behaviour is CanvasGroup group) strength *= group.alpha;
        }
        if (strength <= 0) return;
        if (strength < 1 && IsCover(thing))                 // one picture, as in the game
        {
            var whole = Enter(target, strength, window);
            DrawBesideAll(target, thing, 1, window);
            target.RestoreToCount(whole);
        }
        else DrawBesideAll(target, thing, strength, window);
    }

    void DrawBesideAll(SKCanvas target, SceneObject thing, float strength, SKRect window)
    {
        foreach (var behaviour in thing.behaviours)
            if (behaviour is Image { isOn: true } image)
            {
                if (image.wide) DrawBeside(target, image, strength, window);
                else if (_isBesideUsed && image.isSolid && FillsCanvas(thing.rect!)) ClearBeside(target, strength, window);
            }
        foreach (var child in thing.children)
        {
            if (!child.isActive || child.rect is not { } place) continue;
            if (child.Get<IReachesOut>() is null)
            {
                DrawBeside(target, child, strength, window);
                continue;
            }
            if (_isBesideUsed && IsBroadPage(child)) ClearBeside(target, strength * StrengthOf(child, out _), window);
            _isBesideUsed = true;
            var around = PlaceOf(thing.rect!);
            var (left, top) = (around.Left + place.corner.X, around.Bottom - place.corner.Y - place.height);
            var count = Enter(target, strength, strength < 1 ? place.WayFrom(left, top).MapRect(ReachOf(child)) : window);
            DrawTurned(target, child, left, top);
            target.RestoreToCount(count);
        }
    }

    bool IsBroadPage(SceneObject thing)
        => thing.Get<Broad>() is not null && thing.children.Exists(child => child.Get<Image>() is { isOn: true, isSolid: true } && FillsCanvas(child.rect!));

    /// <summary>A page lies over what reaches out: around it is the world again.</summary>
    void ClearBeside(SKCanvas target, float strength, SKRect window)
    {
        _isBesideUsed = false;
        var count = Enter(target, strength, window);
        target.ResetMatrix();
        _surroundings();
        target.RestoreToCount(count);
    }

    void DrawBeside(SKCanvas target, Image image, float strength, SKRect window)
    {
        var place = BesideOf(image, window);
        var count = Enter(target, strength, window);
        target.Translate(place.Left, place.Top);
        image.Draw(target, place.Width, place.Height);
        target.RestoreToCount(count);
    }

    /// <summary>A veil fills the window, a bar at the upper or lower edge all of its width. Pictures, and lines that lie around something, reach out by themselves.</summary>
    SKRect BesideOf(Image image, SKRect window)
    {
        var place = PlaceOf(image.rect);
        if (image.picture is not null || image.lineInset < 0) return place;
        var (low, high) = (image.rect.anchorMin.Y, image.rect.anchorMax.Y);
        return low < high ? window
            : low > 0.5f ? new(window.Left, window.Top, window.Right, place.Bottom)
            : new(window.Left, place.Top, window.Right, window.Bottom);
    }

    /// <summary>What is drawn until the canvas is restored to this count is as strong as what it lies in.</summary>
    static int Enter(SKCanvas target, float strength, SKRect reach)
    {
        Veil.Color = SKColors.Black.WithAlpha((byte)(255 * strength));
        return strength < 1 ? target.SaveLayer(reach, Veil) : target.Save();
    }

    /// <summary>In units from the upper left corner of the canvas.</summary>
    SKRect PlaceOf(CanvasRect thing)
    {
        var (low, high) = (thing.OnScreen(0, 0) / pixelsPerUnit, thing.OnScreen(1, 1) / pixelsPerUnit);
        return new(low.X, rect.height - high.Y, high.X, rect.height - low.Y);
    }

    bool FillsCanvas(CanvasRect thing)
    {
        const float Slack = 0.01f;
        var place = PlaceOf(thing);
        return place.Left <= Slack && place.Top <= Slack && place.Right >= rect.width - Slack && place.Bottom >= rect.height - Slack;
    }

    /// <summary>
    /// What covers all of the canvas also covers what lies around it: nobody reaches the world past a page. A sheet with round upper
    /// corners is none: all beside it stays in sight.
    /// </summary>
    SceneObject? HitBeside(SceneObject thing, Vector2 point)
    {
        var catches = false;
        foreach (var behaviour in thing.behaviours)
        {
            if (!behaviour.isOn) continue;
            if (behaviour is CanvasGroup { blocksTouches: false } || behaviour is Mask && !FillsCanvas(thing.rect!)) return null;
            catches |= CatchesTouches(behaviour);
        }
        for (var i = thing.children.Count - 1; i >= 0; i--)
        {
            var child = thing.children[i];
            if (!child.isActive || child.rect is not { } place) continue;
            var inside = place.Into(point);
            if (child.Get<IReachesOut>() is not null && Hit(child, inside) is { } seen) return seen;
            if (HitBeside(child, inside) is { } hit) return hit;
        }
        return catches && FillsCanvas(thing.rect!) && !IsSheet(thing) ? thing : null;
    }

    static bool IsSheet(SceneObject thing) => thing.Get<Image>() is { isSolid: true } image && image.radius.Left + image.radius.Top > 0;
}
