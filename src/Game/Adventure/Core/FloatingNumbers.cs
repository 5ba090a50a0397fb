/*
 * Shows short-lived numbers in the scene. An Order method first tries Reuse, which restarts an
 * idle display from the pool; if there is none, a TextProduce loads a new one under a holder
 * placed at the position and calls Play when the load completes. Play prepares the display and
 * starts Live, which calls the subclass's Step frame by frame until its seconds are over and then
 * gives the display back to the pool.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A number that jumps out of the scene for a moment, and is kept for the next one.</summary>
public abstract class FloatingNumber<T> : Behaviour where T : FloatingNumber<T>
{
    /// <summary>
    /// A static field of a generic type exists once per T, so damage and idea point displays never
    /// share a pool.
    /// </summary>
    static readonly ScenePool<T> Pool = new();

    protected abstract float seconds { get; }
    /// <summary>Goes on looking at the player.</summary>
    protected virtual bool turns => true;
    protected abstract void Begin(int number, float scale);
    protected abstract void Step(float dt);

    /// <summary>Shows it on one that is idle, if there is any.</summary>
    protected static bool Reuse(Vector3 position, int number, float scale)
    {
        if (Pool.Take() is not { } free) return false;
        free.owner.SetActive(true);
        // Moves the holder, not the display: Play sets the display back to the holder's origin and
        // the animation moves it from there.
        free.owner.parent!.worldPosition = position;
        free.Play(number, scale);
        return true;
    }

    internal void Play(int number, float scale)
    {
        // Clears the offset left by the last run. Facing comes before Begin, because
        // IdeaPointDisplay.Begin reads the direction the display has by then.
        owner.position = default;
        FacePlayer();
        Begin(number, scale);
        StartRoutine(Live());
    }

    IEnumerator Live()
    {
        // With seconds at 1 and frames of 0.25, Step runs four times before the display goes back.
        for (var left = seconds; left > 0; left -= Host.Current.delta)
        {
            Step(Host.Current.delta);
            yield return null;
            if (turns) FacePlayer();
        }
        PoolBack((T)this);
    }

    /// <summary>From close by it grows no larger: it would hide whom it belongs to, and the score.</summary>
    void FacePlayer()
    {
        const float Near = 5, Smallest = 0.2f;
        MainCamera.Face(owner);
        // At distance 2.5 the scale is 0.5; at 0.5 it would be 0.1 and is held at 0.2; from 5 on,
        // or without a camera, it is 1.
        owner.scale = new(MainCamera.Here is { } eye ? Math.Clamp((owner.worldPosition - eye.owner.worldPosition).Length() / Near, Smallest, 1) : 1);
    }

    public static void PoolBack(T display)
    {
        Pool.Keep(display);
        display.owner.SetActive(false);
    }

    public static void PoolClear() => Pool.Clear();
}

/// <summary>A number whose display is still on its way.</summary>
public abstract class TextProduce<T>(string address, string holderName, Vector3 position, int number, float scale)
    where T : FloatingNumber<T>
{
    readonly SceneObject _parent = new(holderName) { position = position };
    public void Produce() => Scenes.Instantiate(address, _parent).Completed += load => load.made?.Get<T>()?.Play(number, scale);
}

public sealed class DamageTextProduce(Vector3 position, int damage, float scale)
    : TextProduce<DamageDisplay>("DamageDisplay", "Damage Display Text", position, damage, scale);

public sealed class IdeaPointTextProduce(Vector3 position, int points)
    : TextProduce<IdeaPointDisplay>("IdeaPointDisplay", "Idea Point Text", position, points, 1);

/// <summary>What a blow has done.</summary>
public sealed class DamageDisplay : FloatingNumber<DamageDisplay>
{
    const float _jumpOutTime = 0.8f, _toDisplayTime = 2.5f;

    public Text damageText = null!;
    public SKColor normalColor = SKColors.White, criticalColor = new(255, 210, 63);
    public float targetHeight = 1;
    float progressedTime;

    public static void OrderDamageText(Vector3 position, int damage, float scale)
    {
        if (!Reuse(position, damage, scale)) new DamageTextProduce(position, damage, scale).Produce();
    }

    protected override float seconds => _toDisplayTime;

    protected override void Begin(int number, float scale)
    {
        damageText.text = FormattableString.Invariant($"{number}");
        // The scale only picks the colour here: above 1 counts as critical.
        damageText.color = scale > 1 ? criticalColor : normalColor;
        progressedTime = 0;
    }

    protected override void Step(float dt)
    {
        if (progressedTime >= _jumpOutTime) return;
        progressedTime += dt;
        // The Min ends the curve exactly at 1 when the last frame overshoots; the number then
        // rests there until 2.5 seconds are over.
        owner.position = Vector3.UnitY * targetHeight * Ease.OutBack.Shape(MathF.Min(progressedTime / _jumpOutTime, 1));
    }
}

/// <summary>Idea points that rise from where they were earned.</summary>
public sealed class IdeaPointDisplay : FloatingNumber<IdeaPointDisplay>
{
    const float _toDisplayTime = 1, Gravity = -2.5f, Start = 2.5f;

    public Text ideaText = null!;
    float _speedY;
    Vector3 _upwardDir;

    public static void OrderIdeaPointText(Vector3 position, int points)
    {
        if (!Reuse(position, points, 1)) new IdeaPointTextProduce(position, points).Produce();
    }

    protected override float seconds => _toDisplayTime;

    protected override void Begin(int number, float scale)
    {
        ideaText.text = FormattableString.Invariant($"{number}");
        _speedY = Start;
        // Kept from the start, so that turning to the player later does not bend the path.
        _upwardDir = owner.up;
    }

    protected override void Step(float dt)
    {
        owner.worldPosition += _upwardDir * (_speedY * dt);
        // The speed falls from 2.5 to 0 within the one second shown, a rise of about 1.25.
        _speedY += Gravity * dt;
    }
}
