/*
 * Starts tweens that carry a value of a canvas item or scene object from where it is to where it
 * is wanted, and blows that swing or shake it and bring it home. The first kind reads its start at
 * the call and hands Tween.Run a setter; vectors go through Way, colours through Mix. A blow is an
 * array of offsets, its turning points, which Swing adds to the rest value as On walks along them.
 * Two tables remember the last blow of each object, one for places and one for scales, so that
 * Swing can land it before the next begins.
 */
using System.Numerics;
using System.Runtime.CompilerServices;
using SkiaSharp;

namespace Engine;

/// <summary>The changes that screens and scenes ask for all the time, each from how it is now.</summary>
public static class Moves
{
    // ---- on a canvas

    public static Tween FadeTo(this CanvasGroup group, float alpha, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Tween.Run(group.owner, group.alpha, alpha, seconds, now => group.alpha = now, ease, done);

    /// <summary>
    /// Alpha runs from 0 to 1 here and becomes a byte: 0.5 gives 127.5, rounded to 128. It goes
    /// through ColorTo, so each step also writes back the red, green and blue found at the call.
    /// </summary>
    public static Tween FadeTo(this Graphic graphic, float alpha, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => graphic.ColorTo(graphic.color.WithAlpha((byte)MathF.Round(Math.Clamp(alpha, 0, 1) * 255)), seconds, ease, done);

    public static Tween ColorTo(this Graphic graphic, SKColor color, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
    {
        // Read once, outside the lambda: mixing from the current colour at each step would start
        // from an already mixed one and bend the curve.
        var from = graphic.color;
        return Tween.Run(graphic.owner, seconds, t => graphic.color = Mix(from, color, t), ease, done);
    }

    public static Tween FillTo(this Image image, float fill, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Tween.Run(image.owner, image.fill, fill, seconds, now => image.fill = now, ease, done);

    /// <summary>To an anchored position.</summary>
    public static Tween MoveTo(this CanvasRect rect, Vector2 position, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Way(rect.owner, rect.anchoredPosition, position, seconds, now => rect.anchoredPosition = now, ease, done);

    public static Tween ResizeTo(this CanvasRect rect, Vector2 size, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Way(rect.owner, rect.sizeDelta, size, seconds, now => rect.sizeDelta = now, ease, done);

    // ---- anywhere

    /// <summary>Within its parent in the world.</summary>
    public static Tween MoveTo(this SceneObject thing, Vector3 position, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Way(thing, thing.position, position, seconds, now => thing.position = now, ease, done);

    public static Tween ScaleTo(this SceneObject thing, Vector3 scale, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Way(thing, thing.scale, scale, seconds, now => thing.scale = now, ease, done);

    public static Tween ScaleTo(this SceneObject thing, float scale, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => thing.ScaleTo(new Vector3(scale), seconds, ease, done);

    /// <summary>Turns each of its angles there, also more than once around.</summary>
    public static Tween TurnTo(this SceneObject thing, Vector3 angles, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Way(thing, thing.angles, angles, seconds, now => thing.angles = now, ease, done);

    /// <summary>
    /// At t == 1 the target itself is set, because from + (to - from) can miss it by a rounding
    /// error. A t beyond 1 carries the value past the target.
    /// </summary>
    static Tween Way(SceneObject of, Vector2 from, Vector2 to, float seconds, Action<Vector2> set, Ease ease, Action? done)
        => Tween.Run(of, seconds, t => set(t == 1 ? to : from + (to - from) * t), ease, done);

    static Tween Way(SceneObject of, Vector3 from, Vector3 to, float seconds, Action<Vector3> set, Ease ease, Action? done)
        => Tween.Run(of, seconds, t => set(t == 1 ? to : from + (to - from) * t), ease, done);

    public static SKColor Mix(SKColor from, SKColor to, float t)
    {
        // The difference is an int and may be negative: from 200 to 100 at 0.25 gives 175. The
        // clamp is for a t outside 0 to 1: from 0 to 250 at 1.1 would be 275, too much for a byte.
        byte Part(byte a, byte b) => (byte)Math.Clamp(MathF.Round(a + (b - a) * t), 0, 255);
        return new(Part(from.Red, to.Red), Part(from.Green, to.Green), Part(from.Blue, to.Blue), Part(from.Alpha, to.Alpha));
    }

    // ---- blows: they end exactly where they began, and one that meets another ends that first

    static readonly ConditionalWeakTable<SceneObject, Tween> _moved = [], _scaled = [];

    /// <summary>Hits the position: it goes out by a vector and swings back.</summary>
    /// <param name="vibrato">Swings a second.</param>
    /// <param name="elasticity">How far it swings to the other side, from 0 to 1.</param>
    public static Tween PunchPosition(this SceneObject thing, Vector3 by, float seconds, int vibrato = 10, float elasticity = 1, Action? done = null)
        => SwingPosition(thing, Blows(by, seconds, vibrato, elasticity), seconds, done);

    /// <summary>
    /// Has its own table, so a blow to the scale does not end one to the position.
    /// </summary>
    public static Tween PunchScale(this SceneObject thing, Vector3 by, float seconds, int vibrato = 10, float elasticity = 1, Action? done = null)
        => Swing(_scaled, thing, () => thing.scale, now => thing.scale = now, Blows(by, seconds, vibrato, elasticity), seconds, done);

    /// <summary>Shakes around where it is, in ever new directions and ever less.</summary>
    public static Tween ShakePosition(this SceneObject thing, float seconds, float strength, int vibrato = 10, Action? done = null)
    {
        // One point more than there are swings. The first and last stay zero, so that it starts
        // and ends at rest.
        var ways = new Vector3[Swings(seconds, vibrato) + 1];
        var direction = Random.Shared.NextSingle() * 360;
        for (var i = 1; i < ways.Length - 1; i++)
        {
            // Turns by 90 to 270 degrees, so each way points into the half opposite to the last
            // one.
            direction += 180 + (Random.Shared.NextSingle() * 2 - 1) * 90;
            var (up, right) = MathF.SinCos(float.DegreesToRadians(direction));
            // Fades evenly: with 6 points the four in the middle get 1, 0.8, 0.6 and 0.4 of the
            // strength.
            ways[i] = new Vector3(right, up, 0) * strength * (1 - (i - 1f) / (ways.Length - 1));
        }
        return SwingPosition(thing, ways, seconds, done);
    }

    /// <summary>
    /// What has a canvas rect is swung by its anchored position, where z is dropped. Both cases
    /// share _moved, as they move the same object.
    /// </summary>
    static Tween SwingPosition(SceneObject thing, Vector3[] ways, float seconds, Action? done) => thing.rect is { } rect
        ? Swing(_moved, thing, () => new(rect.anchoredPosition, 0), now => rect.anchoredPosition = new(now.X, now.Y), ways, seconds, done)
        : Swing(_moved, thing, () => thing.position, now => thing.position = now, ways, seconds, done);

    static Tween Swing(ConditionalWeakTable<SceneObject, Tween> struck, SceneObject thing, Func<Vector3> get, Action<Vector3> set,
        Vector3[] ways, float seconds, Action? done)
    {
        // Must come before get(): in the middle of a swing the rest value would include the
        // offset, and the object would stay displaced by it.
        if (struck.TryGetValue(thing, out var last)) last.Land();
        var rest = get();
        // Linear, because On eases each swing by itself. Each step sets rest plus offset, so other
        // changes to the same value are overwritten while the blow runs.
        var blow = Tween.Run(thing, seconds, t => set(rest + On(ways, t)), Ease.Linear, done);
        struck.AddOrUpdate(thing, blow);
        return blow;
    }

    /// <summary>
    /// The fraction is cut off: 10 a second for 0.35 seconds make 3. At least 2, so that there is a
    /// turning point between the two ends.
    /// </summary>
    static int Swings(float seconds, int vibrato) => Math.Max(2, (int)(vibrato * seconds));

    /// <summary>Where it turns round: out and to the other side, each time less, and at last home.</summary>
    static Vector3[] Blows(Vector3 by, float seconds, int vibrato, float elasticity)
    {
        // Odd points lie along the vector, even ones opposite, scaled by elasticity. With 4 swings
        // and an elasticity of 0.5 the factors are 0, 1, -0.375, 0.5 and 0.
        var ways = new Vector3[Swings(seconds, vibrato) + 1];
        for (var i = 1; i < ways.Length - 1; i++)
            ways[i] = by * (i % 2 == 1 ? 1 : -elasticity) * (1 - (i - 1f) / (ways.Length - 1));
        return ways;
    }

    static Vector3 On(Vector3[] ways, float t)
    {
        // The whole part picks the swing, the rest is the way through it: with 6 points t = 0.3
        // gives 1.5, halfway from point 1 to point 2, which OutQuad makes 0.75.
        var at = t * (ways.Length - 1);
        // At t = 1 the whole part is the last index, which has no next point; the limit keeps the
        // last swing, then fully passed.
        var from = Math.Min((int)at, ways.Length - 2);
        return Vector3.Lerp(ways[from], ways[from + 1], Ease.OutQuad.Shape(at - from));
    }
}
