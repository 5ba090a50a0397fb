/*
 * Plays the end of a playground: the box opens and throws out rewards, or it goes away. After
 * Setup, sCheckPlaygroundComplete calls either CallBoxOpen or CallBoxDisappear. The plain
 * controller flies the camera there and back in one coroutine; the timeline controller switches on
 * a timeline whose cues call back into it. Both take the stage, share BurstOutRewards and finish a
 * win in CompletePresentBoxIsOpenable, which gives the controls back and shows the result.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>
/// The box at the end of a playground. Won, it has the stage for a moment: the eye comes close, it opens, and the
/// rewards jump out. When the time is over it goes.
/// </summary>
public class AdventureHereFinalBoxController : SingletonBehaviour<AdventureHereFinalBoxController>
{
    /// <summary>
    /// Seconds: one flight of the camera, the rest after the rewards, and the gap between two
    /// items.
    /// </summary>
    const float FlightSeconds = 3, Pause = 1.5f, Between = 0.2f;

    public SceneObject? boxRenderer, beforeOpenView, readyOpenView, afterOpenView;
    public SceneObject dropPos = null!;
    public Sound? completeSound;
    public float openPresentTime = 2;

    public virtual void Setup(int maxPoint) => Show(beforeOpenView);

    /// <summary>
    /// At most one view is on at a time. Null switches all three off, and views that aren't set are
    /// passed over.
    /// </summary>
    protected void Show(SceneObject? view)
    {
        foreach (var one in (SceneObject?[])[beforeOpenView, readyOpenView, afterOpenView]) one?.SetActive(one == view);
    }

    public virtual void CallBoxDisappear() => StartRoutine(GoneBox());
    public virtual void CallBoxOpen() => StartRoutine(PresentBoxIsOpenable());

    /// <summary>From here on the box has the stage: nobody plays, and nobody touches anything.</summary>
    protected static void TakeStage()
    {
        // What is switched here is switched back in CompletePresentBoxIsOpenable. A way of opening
        // the box that doesn't end there leaves the player without controls.
        TouchManager.Here?.enabled = false;
        BattleUI.Instance.Hide(0.3f);
        MovieUI.Instance.Show(0.3f);
        MainSceneCore.Handle!.StartEvent();
    }

    /// <summary>
    /// The flight there, the ready view for openPresentTime, the rewards, a pause and the flight
    /// back follow one another, each waiting for the last.
    /// </summary>
    IEnumerator PresentBoxIsOpenable()
    {
        TakeStage();
        var eye = MainCamera.Instance.owner;
        // Taken before the camera is let go, since they are needed to put it back.
        var (parent, turn) = (eye.parent, eye.rotation);
        var (start, look) = (eye.worldPosition, eye.forward);
        // Five units in front of the box and a little above it. The camera ends up looking along
        // the box's backward direction, that is, at its front.
        var there = owner.worldPosition + owner.forward * 5 + new Vector3(0, 1.5f, 0);
        // Off its parent but left in place, so that the parent's movement doesn't disturb the
        // flight.
        eye.SetParentInPlace(null);
        SoundManager.Play2DSound(completeSound);
        yield return Fly(eye, start, there, look, -owner.forward);
        owner.GetOrAdd<ClickReactObject>();
        Show(readyOpenView);
        yield return Wait.Seconds(openPresentTime);
        yield return StartRoutine(OpenBox());
        yield return Wait.Seconds(Pause);
        yield return Fly(eye, there, start, -owner.forward, look);
        // Sits at zero under its parent again with the rotation it had, which wipes out what the
        // flight left over.
        eye.SetParent(parent);
        (eye.position, eye.rotation) = (default, turn);
        CompletePresentBoxIsOpenable();
    }

    /// <summary>
    /// The same move serves both ways with the ends swapped. The tween is returned so that the
    /// caller can wait for it.
    /// </summary>
    Tween Fly(SceneObject eye, Vector3 from, Vector3 to, Vector3 look, Vector3 lookTo) => Tween.Run(owner, 0, 1, FlightSeconds, t =>
    {
        eye.worldPosition = Directions.Slerp(from, to, t);
        eye.LookAlong(Directions.Slerp(look, lookTo, t));
    }, Ease.InOutExpo);

    IEnumerator OpenBox()
    {
        Show(afterOpenView);
        yield return StartRoutine(BurstOutRewards());
    }

    /// <summary>
    /// Used by both controllers; it needs dropPos and takes the rewards from the current zone. No
    /// rewards means nothing jumps out and no popup comes.
    /// </summary>
    protected IEnumerator BurstOutRewards()
    {
        var rewards = MainSceneCore.hereData?.playgroundRewards ?? [];
        foreach (var reward in rewards)
        {
            // Rewards of other kinds don't jump out and cost no wait, though the first in the list
            // still gets the popup, whatever its kind.
            if (!reward.IsItem) continue;
            DropItemFactory.BurstDropItem(reward.rewardName ?? "", dropPos.worldPosition, reward.count);
            yield return Wait.Seconds(Between);
        }
        if (rewards.Count > 0) BattleRewardPopupUI.Instance.Show(rewards[0]);
    }

    public virtual void CompletePresentBoxIsOpenable()
    {
        // From here Pay turns points down. Until now the playground was completed but not yet
        // ended.
        cAdventureHerePlayground.Here?.ended = true;
        TouchManager.Here?.enabled = true;
        MovieUI.Instance.Hide(0.3f);
        BattleUI.Instance.Show(0.3f);
        MainSceneCore.Handle!.EndEvent();
        GameFinishedUI.Instance.Show(true);
    }

    /// <summary>
    /// The lost case: no flight and no rewards. The event and the touch lock last for one frame, in
    /// which the box is taken away, and then the result is shown.
    /// </summary>
    IEnumerator GoneBox()
    {
        MainSceneCore.Handle!.StartEvent();
        TouchManager.Here?.enabled = false;
        yield return null;
        Show(null);
        MainSceneCore.Handle!.EndEvent();
        TouchManager.Here?.enabled = true;
        GameFinishedUI.Instance.Show(false);
    }
}

/// <summary>Opens in a little play of its own, which a touch cuts short until the rewards are out.</summary>
public sealed class AdventureHereFinalBoxTimeLineController : AdventureHereFinalBoxController
{
    /// <summary>Plays when it is switched on; its cues call the two signals below.</summary>
    public SceneObject OpenBoxPresentTimeline = null!;
    public SceneObject fullView = null!;
    public SceneObject? mainPresentCamera;
    /// <summary>
    /// skipTime is the place on the timeline a touch jumps to; waitTimeBeforeTimeline is the delay
    /// in seconds before it starts.
    /// </summary>
    public float skipTime, waitTimeBeforeTimeline;

    /// <summary>
    /// True while a touch may still cut the play short: from StartTimeline until the first touch or
    /// the rewards.
    /// </summary>
    public bool checkSkip { get; private set; }

    public override void Setup(int maxPoint)
    {
        Show(null);
        // Has to be off until the win, as it plays by being switched on.
        OpenBoxPresentTimeline.SetActive(false);
        mainPresentCamera?.SetActive(false);
    }

    public override void CallBoxDisappear()
    {
        fullView.SetActive(false);
        GameFinishedUI.Instance.Show(false);
    }

    public override void CallBoxOpen()
    {
        // Taken before the wait, so the player is already out of the game while the timeline is
        // still to come.
        TakeStage();
        StartRoutine(WaitForTimeline());
    }

    IEnumerator WaitForTimeline()
    {
        yield return Wait.Seconds(waitTimeBeforeTimeline);
        StartTimeline();
    }

    public void StartTimeline()
    {
        mainPresentCamera?.SetActive(true);
        OpenBoxPresentTimeline.SetActive(true);
        // Set before the routine starts, because its loop ends as soon as this is false.
        checkSkip = true;
        StartRoutine(SkipAhPresent());
    }

    IEnumerator SkipAhPresent()
    {
        while (checkSkip && Device.Current.fingers.touches.Count == 0) yield return null;
        // The loop ends through a touch or because the rewards are out, and in the second case
        // there is nothing left to skip. The fingers are read straight from the device, as
        // TouchManager was switched off in TakeStage.
        if (!checkSkip) yield break;
        OpenBoxPresentTimeline.Get<Timeline>()!.time = skipTime;
        checkSkip = false;
    }

    public void OnBurstOutRewardSignalReceived()
    {
        // Closes the way for skipping first, so that a late touch can't move the timeline once the
        // rewards are out.
        checkSkip = false;
        StartRoutine(BurstOutRewards());
    }

    public void OnPresentCompleteSignalReceive()
    {
        // The timeline's own camera has to go before the normal view and the controls come back.
        mainPresentCamera?.SetActive(false);
        CompletePresentBoxIsOpenable();
    }
}
