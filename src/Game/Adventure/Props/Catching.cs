/*
 * Runs the catching of a prop part from the throw to its outcome. Setup prepares the part,
 * TurnOnCatchable opens it, and TryCatch checks the item and starts ProgressCatch, which shrinks
 * the part, waits and rolls the dice. The outcome goes to the part as monoMessageToPart and to the
 * movement, if one was assigned. While the routine runs, inCatch keeps further throws out.
 * CatchPresent stands apart and sets animation triggers for a scene.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// Lets a part be caught by what is thrown at it. It shrinks into the hit, stays away for a while, and then it is caught, or
/// it breaks free. Its status hears the end as "CatchSuccess", "CatchFailed" or "CatchFailedAndEscaped".
/// </summary>
public sealed class PropPartCatchHandler : Behaviour
{
    const float ScaleTime = 1, EffectSeconds = 2;

    /// <summary>What the item must have, and how much of it.</summary>
    [Record]
    public struct AddictionalCatchRequirement
    {
        public string key;
        public int value;
    }

    public float maxRandomTime = 8, minRandomTime = 1;
    /// <summary>In percent; every failure adds the increments.</summary>
    public int successRate = 50, successRateIncrement, escapeRate, escapeRateIncrement;
    public List<AddictionalCatchRequirement> addictionAttributeRequire = [];
    public Template? catchSuccesEffect, catchFailedEffect, catchingEffect;

    cPropPart mPart = null!;
    SceneObject disappearParent = null!;
    bool isCatchable, inCatch;
    internal CatchablePropPartTimelyPortalMove? movement;

    public int catchLevelRequire { get; private set; }
    public bool isInCatching => inCatch;

    /// <summary>
    /// Must come before TryCatch, which needs mPart and disappearParent. The part starts closed,
    /// until TurnOnCatchable is called.
    /// </summary>
    public void Setup(int catchLevelRequire, cPropPart propPart)
    {
        this.catchLevelRequire = catchLevelRequire;
        mPart = propPart;
        isCatchable = inCatch = false;
        disappearParent = new(propPart.PartKey + " Catch Parent", owner.parent);
    }

    public void AssignMoveControl(CatchablePropPartTimelyPortalMove mover) => movement = mover;
    public void TurnOnCatchable() => isCatchable = true;
    public void TurnOffCatchable() => isCatchable = false;

    /// <summary>Whether a catch has begun.</summary>
    public bool TryCatch(PickingItemData? item, Vector3 position)
    {
        if (item is null || !isCatchable || inCatch || movement is { isTravelling: true }) return false;
        // Every wish has to be met, and an empty list accepts any item. For a wish of 3, an
        // attribute of 3 is enough, while 2 or a missing key refuses the throw.
        if (!addictionAttributeRequire.TrueForAll(wish => item.itemAttributes.TryGetValue(wish.key, out var own) && own >= wish.value))
            return false;
        // Set before the routine starts, so that a second hit is refused at once.
        inCatch = mPart.progressingMonoLogic = true;
        StartRoutine(ProgressCatch(position));
        return true;
    }

    static SceneObject? Show(Template? effect, Vector3 position)
    {
        if (effect is null) return null;
        var shown = effect.Make();
        shown.worldPosition = position;
        if (MainCamera.Here is { } eye) shown.LookAt(eye.owner.worldPosition);
        return shown;
    }

    IEnumerator ProgressCatch(Vector3 position)
    {
        var catching = Show(catchingEffect, position);
        var anim = mPart.Present.anim;
        var speed = anim?.speed ?? 1;
        if (anim is not null) anim.speed = 0;
        var home = disappearParent.parent;
        disappearParent.worldPosition = position;
        // The helper is moved to the hit first and then takes the part in without shifting it.
        // Scaling the helper therefore draws the part towards the hit: a part 2 away is 1 away at
        // scale 0.5.
        owner.SetParentInPlace(disappearParent);
        yield return Tween.Run(disappearParent, 1, 0, ScaleTime, Scale, Ease.InCubic);
        yield return Wait.Seconds(Chance.Range(minRandomTime, maxRandomTime));
        catching?.Destroy();
        // The roll lies between 0 and 100, so 50 succeeds about half the time and 0 not at all.
        // After a success the part stays shrunk under the helper, with its animation halted.
        if (Chance.Range(0f, 100) < successRate)
        {
            mPart.monoMessageToPart = "CatchSuccess";
            movement?.ReportCaught();
            Show(catchSuccesEffect, position)?.DestroyIn(EffectSeconds);
        }
        else
        {
            Show(catchFailedEffect, position)?.DestroyIn(EffectSeconds);
            // Escape is rolled after a failed catch, so its rate is a share of the failures: with
            // successRate 50 and escapeRate 20, about one throw in ten ends in an escape.
            var escapes = Chance.Range(0f, 100) < escapeRate;
            mPart.monoMessageToPart = escapes ? "CatchFailedAndEscaped" : "CatchFailed";
            if (escapes) movement?.ReportEscaped();
            else movement?.ReportFailedAndRunNow();
            yield return Tween.Run(disappearParent, 0, 1, ScaleTime, Scale, Ease.OutBounce);
            // Goes back to the former parent once the helper has full size again, so that the part
            // regains its own size and place.
            owner.SetParentInPlace(home);
            if (anim is not null) anim.speed = speed;
            escapeRate += escapeRateIncrement;
            // The new rates count from the next throw on: 50 with an increment of 10 gives 50, 60,
            // 70.
            successRate += successRateIncrement;
        }
        // Cleared last, after the part has grown back, so it cannot be caught on its way out.
        inCatch = mPart.progressingMonoLogic = false;

        // flat things have no way back into their own space
        void Scale(float scale) => disappearParent.scale = new(MathF.Max(scale, 1e-4f));
    }
}

/// <summary>Shows how a catch goes. Scenes call it.</summary>
public sealed class CatchPresent : Behaviour
{
    public Animator animationControl = null!;
    PropPartCatchHandler? handler;

    public void CatchHappen(PropPartCatchHandler handler, Vector3 position)
    {
        this.handler = handler;
        animationControl.SetTrigger("StartCatch");
    }

    public void ProgressSuccessAnimation() => StartRoutine(Later(0, "catchSuccess"));
    public void ProgressFailedAnimation() => StartRoutine(Later(2, "catchFailed"));

    IEnumerator Later(float seconds, string trigger)
    {
        // With zero seconds it yields null, so the trigger comes a frame later and not within the
        // call.
        yield return seconds > 0 ? Wait.Seconds(seconds) : null;
        animationControl.SetTrigger(trigger);
    }

    public void Setup() { }
    public void PresentCatchSuccess() { }
    public void PresentCatchFailed() { }
}
