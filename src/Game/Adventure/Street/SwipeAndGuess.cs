/*
 * Runs a shell game: balls are cloned in a row, one of them is the fox, and after a run of swaps
 * the player taps the one they take for it. Frame works by status: Ready, then WaitForSwitch and
 * Switching in turn, then WaitForPick, with countdown routines in between. The animations report
 * back through SwipeGuessAnimController and the ball, chiefly by morphToStoneComplete, which the
 * set polls and clears. During a swap four balls are out of ballList and hang on two pivots; they
 * must be back before the next draw.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

/// <summary>A fox hides among stones, which change places faster and faster. Where is it now?</summary>
public sealed class SwipeAndGuessSet : LastingElement
{
    public enum SysStatus { Startup, WaitForNewRotate, Rotating, WaitForPick, BallSettled, WaitForSwitch, Switching, Ready, Idle }

    const int EachSide = 2;
    const float Apart = 1.2f, Faster = 0.75f, HalfTurn = 180;

    /// <summary>One ball, which is copied.</summary>
    public SwipeSingleScript ballTemplate = null!;
    /// <summary>The row, and what two pairs of it turn around.</summary>
    public SceneObject ballContainer = null!, tempContainer = null!, tempContainer2 = null!;
    public SceneObject startButton = null!;
    public Collider startCollider = null!;
    public Text displayTxt = null!;

    readonly List<SwipeSingleScript> ballList = [], ballOnSwitch = [], ballOnSwitch2 = [];
    int shuffleTimes, _playerRating;
    float rotateTimer, minRotateTime, lastWaitTime, excellentTime;
    bool startClicked, gameRunning, _picked;
    Vector3 _emitPos;

    public SysStatus status { get; private set; }
    public SwipeSingleScript realOne { get; private set; } = null!;
    public int correctAnswer { get; private set; }
    public int rotateTimes { get; private set; }
    /// <summary>Seconds that the present swap takes.</summary>
    public float maxRotateTime { get; private set; }
    public IReadOnlyList<SwipeSingleScript> balls => ballList;

    public override int GetPossibleMaxPoint() => 5;

    protected override void FirstFrame()
    {
        startClicked = false;
        gameRunning = false;
        minRotateTime = 0.4f;
        correctAnswer = 0;
        shuffleTimes = 10;
        excellentTime = 2;
        GenBall();
        foreach (var ball in ballList) ball.Setup(this);
        Reset();
        // The fox's stone is tinted while the fox still shows; once changed, it stands out in red
        // until the first swap paints it white.
        Paint(SKColors.Red);
        (owner.Get<TapReactor>() ?? startButton.GetOrAdd<TapReactor>()).React += StartClick;
        status = SysStatus.Ready;
    }

    void GenBall()
    {
        for (var i = -EachSide; i <= EachSide; i++)
        {
            var thing = ballTemplate.owner.Clone(ballContainer);
            thing.position = thing.position with { X = i * Apart };
            thing.SetActive(true);
            ballList.Add(thing.Get<SwipeSingleScript>()!);
        }
        realOne = ballList[AnyButLast()];
        realOne.RealOne = true;
        foreach (var ball in ballList) (ball.RealOne ? ball.foxy : ball.stone).SetActive(true);
    }

    /// <summary>
    /// The limit is exclusive: five balls give index 0 to 3, and two or one give 0. The fox
    /// therefore never starts as the last of the row.
    /// </summary>
    int AnyButLast() => Chance.Next(Math.Max(1, ballList.Count - 1));

    void Reset()
    {
        status = SysStatus.Startup;
        ballOnSwitch.Clear();
        ballOnSwitch2.Clear();
        (rotateTimer, maxRotateTime) = (0, 1);
    }

    void Paint(SKColor real) { foreach (var ball in ballList) Material.Of(ball.stone).tint = ball.RealOne ? real : SKColors.White; }

    public void StartClick(Vector3 tapPos) => (startClicked, startCollider.enabled) = (true, false);

    protected override void Frame()
    {
        switch (status)
        {
            case SysStatus.WaitForPick: ActionWaitForPick(); break;
            case SysStatus.WaitForSwitch: ActionWaitForSwitch(); break;
            case SysStatus.Switching: ActionSwitching(PlayTime.delta); break;
            case SysStatus.Ready: ActionReady(); break;
        }
        // Taps are read in every status; BallPicked drops those that come at the wrong time.
        if (PointerRay.Pressed(out var hit)) hit.owner.Get<SwipeSingleScript>()?.BallClick();
    }

    // ---- the fox becomes a stone like the others

    void ActionReady()
    {
        // The status stays Ready during the countdown, so gameRunning keeps this from starting a
        // second one.
        if (!startClicked || gameRunning) return;
        if (!realOne.morphToStoneComplete)
        {
            MorphToStone();
            return;
        }
        gameRunning = true;
        DisableDisplay();
        CallSwitchBall(1);
    }

    public void MorphToStone()
    {
        if (realOne.foxyAnim.IsIn("change")) return;
        Log.Note("MorphToStone");
        realOne.foxyAnim.SetTrigger("change");
    }

    public void CallSwitchBall(int sec) => StartRoutine(DelaySetWaitForSwitch(sec));

    /// <summary>
    /// Zero is shown too, so the wait is sec + 1 seconds: 1 gives two, 3 gives four.
    /// </summary>
    IEnumerator DelaySetWaitForSwitch(int sec)
    {
        for (var left = sec; left >= 0; left--)
        {
            DisplayText($"{left}");
            // Only a count from 2 or more gets here; from 3, the fox has three seconds left to
            // change before the swap.
            if (left == 2) realOne.foxyAnim.SetTrigger("change");
            yield return Wait.Seconds(1);
        }
        DisableDisplay();
        SetWaitForSwitch();
    }

    // ---- swaps

    public void SetWaitForSwitch()
    {
        rotateTimer = 0;
        // Counted before the swap, so the first is 1; odd or even decides the direction and
        // whether the fox is sure to move.
        rotateTimes++;
        status = SysStatus.WaitForSwitch;
    }

    public void SetSwitching()
    {
        // The flag is still set from the change before the swaps; left so, ActionWaitForPick would
        // start a countdown at once.
        realOne.morphToStoneComplete = false;
        status = SysStatus.Switching;
    }

    public void SetIdle() => status = SysStatus.Idle;

    /// <summary>Two pairs; every other time the one that counts is among them.</summary>
    void ActionWaitForSwitch()
    {
        Paint(SKColors.White);
        // The fox is taken before the draws, while ballList still holds it; after them, IndexOf
        // might give -1.
        if (rotateTimes % 2 == 0) Take(ballList.IndexOf(realOne), ballOnSwitch);
        while (ballOnSwitch.Count < 2) Take(AnyButLast(), ballOnSwitch);
        while (ballOnSwitch2.Count < 2) Take(AnyButLast(), ballOnSwitch2);
        Hold(ballOnSwitch, tempContainer);
        Hold(ballOnSwitch2, tempContainer2);
        SetSwitching();
    }

    void Take(int index, List<SwipeSingleScript> pair)
    {
        pair.Add(ballList[index]);
        ballList.RemoveAt(index);
    }

    static void Hold(List<SwipeSingleScript> pair, SceneObject pivot)
    {
        pivot.worldPosition = (pair[0].owner.worldPosition + pair[1].owner.worldPosition) / 2;
        // The last swap left the pivot half turned. It is set straight before the balls are
        // attached, since turning it later would swing them along.
        pivot.rotation = Quaternion.Identity;
        foreach (var ball in pair) ball.owner.SetParentInPlace(pivot);
    }

    /// <summary>The first pair goes round each other; of the second, one hops over the other.</summary>
    void ActionSwitching(float seconds)
    {
        rotateTimer += seconds;
        var isOver = rotateTimer > maxRotateTime;
        // Cut to the full time, so that a long frame still ends at exactly 180 degrees, where the
        // two balls have changed places.
        if (isOver) rotateTimer = maxRotateTime;
        // For instance, 0.25 of 1 second gives 45 degrees, negative in odd swaps.
        var angle = (rotateTimes % 2 == 0 ? HalfTurn : -HalfTurn) * rotateTimer / maxRotateTime;
        (tempContainer.angles, tempContainer2.angles) = (new(0, angle, 0), new(0, 0, angle));
        if (!isOver) return;
        ReleaseFromSwitch(ballOnSwitch);
        ReleaseFromSwitch(ballOnSwitch2);
        if (rotateTimes >= shuffleTimes)
        {
            // Reset sets Startup, for which Frame does nothing, so SetWaitForPick has to follow
            // it. It leaves rotateTimes alone; BallPicked clears that.
            Reset();
            SetWaitForPick();
            return;
        }
        // The swaps take 1, 0.75, 0.5625 and about 0.42 seconds, then 0.4 each.
        maxRotateTime = MathF.Max(minRotateTime, maxRotateTime * Faster);
        SetWaitForSwitch();
    }

    void ReleaseFromSwitch(List<SwipeSingleScript> pair)
    {
        foreach (var ball in pair) ball.owner.SetParentInPlace(owner);
        // The ball that rested is now first in the list and the second pair last, so another ball
        // rests in the next swap.
        ballList.AddRange(pair);
        pair.Clear();
    }

    // ---- the question

    public void SetWaitForPick()
    {
        (lastWaitTime, _picked) = (Host.Current.time, false);
        DisplayText("street_fox_ask".Tr());
        status = SysStatus.WaitForPick;
    }

    /// <summary>When the fox is a stone again, they change places once more.</summary>
    void ActionWaitForPick()
    {
        if (!realOne.morphToStoneComplete) return;
        // Cleared first, so that one finished change starts one countdown, not one in each frame.
        realOne.morphToStoneComplete = false;
        CallSwitchBall(3);
    }

    /// <summary>One pick for each question: right and quick, right, or at least tried.</summary>
    internal void BallPicked(bool real, Vector3 position)
    {
        // The status stays WaitForPick after a pick, so _picked is what stops a second tap.
        if (status != SysStatus.WaitForPick || _picked) return;
        ShowRealone();
        _picked = true;
        rotateTimes = 0;
        _emitPos = position;
        DisableDisplay();
        if (real) correctAnswer++;
        // Wrong gives 1; right gives 3 in under two seconds, else 2, also at exactly two.
        _playerRating = !real ? 1 : Host.Current.time - lastWaitTime < excellentTime ? 3 : 2;
        realOne.foxyAnim.SetTrigger(real ? "correct" : "wrong");
    }

    public void ShowRealone()
    {
        realOne.stone.SetActive(false);
        realOne.foxy.SetActive(true);
    }

    /// <summary>The fox says when it has shown itself.</summary>
    public void ShowEmit() => GetPointAndEnd((Type)(_playerRating - 1), _emitPos, realOne.owner.worldPosition);

    public void DisplayText(string txt)
    {
        displayTxt.owner.parent!.SetActive(true);
        displayTxt.text = txt;
    }

    public void DisableDisplay() => displayTxt.owner.parent!.SetActive(false);
}

/// <summary>One of the balls: a stone, or the fox.</summary>
public sealed class SwipeSingleScript : Behaviour
{
    public bool RealOne;
    public SceneObject foxy = null!, stone = null!, smoke = null!;
    public Animator foxyAnim = null!, smokeAnim = null!;

    SwipeAndGuessSet sys = null!;
    /// <summary>
    /// Set by SmokeEnd, when the smoke has played out; the set waits for it before it starts a
    /// countdown.
    /// </summary>
    public bool morphToStoneComplete { get; set; }

    public void Setup(SwipeAndGuessSet set) => (sys, morphToStoneComplete) = (set, false);
    public void BallClick() => sys.BallPicked(RealOne, owner.worldPosition);

    public void PlaySmoke()
    {
        smoke.SetActive(true);
        smokeAnim.SetTrigger("smoke");
    }

    public void EnableStone() => stone.SetActive(true);
    public void DisableStone() => stone.SetActive(false);
    public void CallSwitchBall(int sec) => sys.CallSwitchBall(sec);
    public void GoEmit() => sys.ShowEmit();
}

/// <summary>Tells a ball what the animations of its parts have come to.</summary>
public sealed class SwipeGuessAnimController : Behaviour
{
    public SwipeSingleScript father = null!;

    public void DisableSelf() => owner.SetActive(false);
    public void EnableSelf() => owner.SetActive(true);
    public void PlaySmoke() => father.PlaySmoke();
    public void EndableStone() => father.EnableStone();
    public void DisableStone() => father.DisableStone();
    public void CallSwitchBall(int sec) => father.CallSwitchBall(sec);
    public void GoEmit() => father.GoEmit();

    public void SmokeEnd()
    {
        DisableSelf();
        father.morphToStoneComplete = true;
    }
}

/// <summary>Keeps facing the eye, upright.</summary>
public sealed class SwipeGuessLookAtCam : Behaviour
{
    /// <summary>
    /// Worked out again in each frame, since either may move; without a main camera the rotation
    /// stays as it is.
    /// </summary>
    protected override void Frame() { if (Camera.Main is { } eye) owner.LookAlong(eye.owner.worldPosition - owner.worldPosition); }
}
