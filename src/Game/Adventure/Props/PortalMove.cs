/*
 * Moves a part of a prop among listed spots, with a rest at each. Setup puts it at a random spot
 * and starts Live, which counts the rest in lastTime up to targetTime and then runs one Travel,
 * until a catch or an escape is reported. Travel switches catching off, glows the creature away,
 * flies the light, sets the creature down and switches catching on again. The catch handler works
 * against the same clock: while it is catching, the rest does not go on.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>
/// A shy creature: it rests somewhere for a while, then glows away, flies on as a point of light and comes back at another
/// place. It can be caught while it rests.
/// </summary>
public sealed class CatchablePropPartTimelyPortalMove : PropPartMonoComponent
{
    [Record]
    public sealed class TransitionInfo
    {
        public string animationKeyToTrigger = "";
        public Vector3 transformPosition, localRotation;
        /// <summary>Marks the spot of a prop that may stand anywhere.</summary>
        public SceneObject? place;
        /// <summary>
        /// Read anew at each call, so a place that moves is followed; the fixed position serves
        /// when there is none or it is gone.
        /// </summary>
        internal Vector3 Spot => place.IsAlive() ? place.worldPosition : transformPosition;
    }

    public Template? disappearEffect, performEffect, transitionPresentReference;
    public float disappearTime = 0.8f, performTime = 0.8f, minTransitionTime = 4, maxTransitionTime = 8;
    public Animator actor = null!;
    public SceneObject? viewObject;
    public List<TransitionInfo> transitionInfos = [];
    /// <summary>Of the light, in metres a second; without one it is there at once.</summary>
    public float transitionSpeed;
    public SceneObject traceLightPointPos = null!;
    public Vector3 lightPointOffset;

    int currentTransitIndex;
    float lastTime, targetTime;
    cPropPart partComponent = null!;
    Vector3 oriScale;
    PropPartCatchHandler? handler;
    bool notCatchYet = true, notEscapedYet = true;
    SceneObject? transitionPresent;

    /// <summary>On its way nobody catches it, whatever its status allows by then.</summary>
    public bool isTravelling { get; private set; }

    public override void Setup(cPropPart partComponent)
    {
        this.partComponent = partComponent;
        oriScale = owner.scale;
        propActive = true;
        handler = owner.Get<PropPartCatchHandler>();
        if (handler is null) Log.Note("catch handler missed");
        handler?.AssignMoveControl(this);
        Rest();
        // The index is still 0 here, so with two or more spots the first one is never the start.
        // With fewer it stays where it stands, and Live never travels.
        if (PlanNextRandomTransit() is { } spot) TransitToRandomPos(spot);
        if (transitionPresentReference is { } light)
        {
            transitionPresent = light.Make();
            transitionPresent.SetActive(false);
        }
        StartRoutine(Live());
    }

    public override void OnUpdate(float deltaTime) { }
    protected override void Destroyed() { if (transitionPresent.IsAlive()) transitionPresent.Destroy(); }

    public void ReportCaught() => notCatchYet = false;
    public void ReportEscaped() => notEscapedYet = false;

    public void ReportFailedAndRunNow()
    {
        // Makes the rest count as over, so Live sets off at its next turn, once the handler is no
        // longer catching.
        lastTime = targetTime;
        DisableCatch();
    }

    /// <summary>From the first journey on it answers nothing else: neither fingers nor shots.</summary>
    public void EnableCatch()
    {
        partComponent.onlyCatches = true;
        handler?.TurnOnCatchable();
    }

    public void DisableCatch()
    {
        partComponent.onlyCatches = true;
        handler?.TurnOffCatchable();
    }

    void Rest() => (lastTime, targetTime) = (0, Chance.Range(minTransitionTime, maxTransitionTime));

    public TransitionInfo? PlanNextRandomTransit()
    {
        if (transitionInfos.Count < 2) return null;
        // Draws from one fewer than there are and steps over the current index. With four spots
        // and the creature at 2, the draws 0, 1, 2 become 0, 1, 3.
        var next = Chance.Next(transitionInfos.Count - 1);
        currentTransitIndex = next < currentTransitIndex ? next : next + 1;        // any but the one where it is
        return transitionInfos[currentTransitIndex];
    }

    public void TransitToRandomPos(TransitionInfo spot)
    {
        owner.worldPosition = spot.Spot;
        owner.worldRotation = SceneObject.Turn(spot.localRotation);
        if (spot.animationKeyToTrigger != "") actor.SetTrigger(spot.animationKeyToTrigger);
    }

    IEnumerator Live()
    {
        // Looked at between turns: a catch or escape reported during a journey ends the loop after
        // that journey.
        while (notCatchYet && notEscapedYet)
        {
            // Without a handler the comparison with true still lets the clock run.
            if (propActive && handler?.isInCatching != true) lastTime += Host.Current.delta;
            if (lastTime < targetTime || handler?.isInCatching == true || transitionInfos.Count < 2) yield return null;
            else yield return Travel();
        }
    }

    IEnumerator Travel()
    {
        // Has to be read before PlanNextRandomTransit, which moves currentTransitIndex on. The
        // plan is not null, as Live travels with at least two spots.
        var here = transitionInfos[currentTransitIndex];
        var there = PlanNextRandomTransit()!;
        isTravelling = true;
        DisableCatch();
        Show(disappearEffect, traceLightPointPos.worldPosition, here);
        Show(performEffect, there.Spot, there);
        actor.speed = 0;
        Vector3 from = traceLightPointPos.worldPosition + lightPointOffset, to = there.Spot + lightPointOffset;
        if (transitionPresent is { } rising)
        {
            rising.worldPosition = from;
            rising.SetActive(true);
        }
        yield return Tween.Run(owner, disappearTime, part =>
        {
            // Full glow is reached at 0.55; the margin up to 0.6 gives a frame the chance to land
            // on the clamped full value. At 0.275 the strength is 0.5.
            if (part <= 0.6f) Glow(part / 0.55f);
            if (transitionPresent is { } light) light.scale = new(Ease.InBounce.Shape(part));
        }, Ease.Linear);
        actor.owner.SetActive(false);

        // Six metres at a speed of 3 take 2 seconds. A speed of 0 skips the flight, and so does a
        // missing light.
        var seconds = transitionSpeed > 0 ? Vector3.Distance(traceLightPointPos.worldPosition, there.Spot) / transitionSpeed : 0;
        if (seconds > 0 && transitionPresent is { } flying)
            yield return Tween.Run(owner, seconds, part => flying.worldPosition = Vector3.Lerp(from, to, part), Ease.InOutCubic);

        // Switched on and running again before TransitToRandomPos sets the animation trigger of
        // the new spot.
        actor.owner.SetActive(true);
        actor.speed = 1;
        TransitToRandomPos(there);
        transitionPresent?.SetActive(false);
        owner.scale = oriScale;
        // Stays at full glow for the first half, then fades: 0.75 gives 0.5, and 1 gives 0.
        yield return Tween.Run(owner, performTime, part => { if (part > 0.5f) Glow(2 - part * 2); }, Ease.Linear);
        Rest();
        isTravelling = false;
        EnableCatch();
        yield return null;
    }

    static void Show(Template? effect, Vector3 position, TransitionInfo spot)
    {
        if (effect is null) return;
        var shown = effect.Make();
        (shown.worldPosition, shown.worldRotation) = (position, SceneObject.Turn(spot.localRotation));
    }

    void Glow(float strength)
    {
        if (!viewObject.IsAlive()) return;
        // Clamped before the cast, since callers pass more than 1 and a byte would not hold it;
        // 0.5 becomes 127.
        var level = (byte)(Math.Clamp(strength, 0, 1) * 255);
        Material.Of(viewObject).emission = new SKColor(level, level, level);
    }
}
