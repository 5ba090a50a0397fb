/*
 * A shell game with five covers, run as a loop of states. StartClick leads from Ready through a
 * countdown to WaitForSwitch; Frame then goes back and forth between choosing two pairs and moving
 * them, until enough swaps are done and BallPicked may take one answer. After that a new countdown
 * begins with the same hidden one. Waiting is done by coroutines and movement by Frame, and status
 * decides which of them may act. Covers on the move leave ballList and come back when the swap is
 * over.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Somebody hides under one of a row of covers, which change places faster and faster. Where is it now?</summary>
public sealed class SwipeAndGuessSet : LastingElement
{
    public enum SysStatus { Startup, WaitForNewRotate, Rotating, WaitForPick, BallSettled, WaitForSwitch, Switching, Ready, Idle }

    /// <summary>
    /// Each swap takes four covers out of the row, so there must be at least four; with five, one
    /// stays where it is.
    /// </summary>
    const int Balls = 5;
    /// <summary>
    /// Apart is the distance between neighbours. Faster is the factor on the time of a swap, so
    /// each takes three quarters of the last.
    /// </summary>
    const float Apart = 1.2f, Faster = 0.75f;

    /// <summary>One cover, which is copied.</summary>
    public SwipeSingleScript ballTemplate = null!;
    public SceneObject ballContainer = null!, startButton = null!;
    public Text displayTxt = null!;
    public int shuffleTimes = 10;
    /// <summary>
    /// Seconds: the shortest a swap may get, and the limit for a pick to count as quick.
    /// </summary>
    public float minRotateTime = 0.4f, excellentTime = 2;

    /// <summary>
    /// A cover is in one of these three lists at a time. During a swap ballList holds just the one
    /// that rests.
    /// </summary>
    readonly List<SwipeSingleScript> ballList = [], ballOnSwitch = [], ballOnSwitch2 = [];
    int rotateTimes;
    float rotateTimer, maxRotateTime, lastWaitTime;

    public SysStatus status { get; private set; }
    public SwipeSingleScript realOne { get; private set; } = null!;
    public int correctAnswer { get; private set; }
    public IReadOnlyList<SwipeSingleScript> balls => ballList;

    public override int GetPossibleMaxPoint() => 5;

    protected override void FirstFrame()
    {
        GenBall();
        AnyHit.AddTo(startButton, (_, _) => StartClick(), alsoTaps: true);
        Say("street_shells_start");
        status = SysStatus.Ready;
    }

    void GenBall()
    {
        for (var i = 0; i < Balls; i++)
        {
            var thing = ballTemplate.owner.Clone(ballContainer);
            // Centred on the container: from -2.4 for the first, through 0 for the third, to 2.4
            // for the last.
            thing.position = thing.position with { X = (i - Balls / 2) * Apart };
            thing.SetActive(true);
            var ball = thing.Get<SwipeSingleScript>()!;
            // Setup hides the fox, so it has to run before the chosen cover is opened below.
            ball.Setup(this);
            ballList.Add(ball);
        }
        realOne = ballList[Chance.Next(Balls - 1)];
        realOne.Open(true);
    }

    public void StartClick()
    {
        // Ready is set once, in FirstFrame, so a second click can't start another countdown.
        if (status != SysStatus.Ready) return;
        startButton.SetActive(false);
        StartRoutine(DelaySetWaitForSwitch(1));
    }

    /// <summary>Counts down, covers the one who hides, and begins.</summary>
    IEnumerator DelaySetWaitForSwitch(int seconds)
    {
        status = SysStatus.Startup;
        // Zero is shown as well, so a start of 1 takes two seconds and a start of 3 takes four.
        for (var left = seconds; left >= 0; left--)
        {
            Show($"{left}");
            // Comes by at 1 and again at 0; Close lets the second call pass if the animation is
            // already running.
            if (left <= 1) realOne.Close();
            yield return Wait.Seconds(1);
        }
        Show("");
        (rotateTimes, maxRotateTime) = (1, 1);
        // Set last, as Frame starts swapping as soon as it sees this. The swap count and the speed
        // are back at their start by then.
        status = SysStatus.WaitForSwitch;
    }

    protected override void Frame()
    {
        if (status == SysStatus.WaitForSwitch) ActionWaitForSwitch();
        else if (status == SysStatus.Switching) ActionSwitching(Host.Current.delta);
    }

    /// <summary>Two pairs; every other time the one that counts is among them.</summary>
    void ActionWaitForSwitch()
    {
        // Taken first, while both pairs are empty, so there is sure to be room. The random picks
        // then fill up to two covers each.
        if (rotateTimes % 2 == 0) Take(realOne, ballOnSwitch);
        while (ballOnSwitch.Count < 2) Take(AnyBall(), ballOnSwitch);
        while (ballOnSwitch2.Count < 2) Take(AnyBall(), ballOnSwitch2);
        Hold(ballOnSwitch);
        Hold(ballOnSwitch2);
        rotateTimer = 0;
        status = SysStatus.Switching;
    }

    SwipeSingleScript AnyBall() => ballList[Chance.Next(Math.Max(1, ballList.Count - 1))];

    void Take(SwipeSingleScript ball, List<SwipeSingleScript> pair)
    {
        // Out of the row before the next pick, so no cover can be drawn for both places or both
        // pairs.
        ballList.Remove(ball);
        pair.Add(ball);
    }

    static void Hold(List<SwipeSingleScript> pair)
    {
        // Covers at -2.4 and 1.2 get the middle -0.6 and set off from -1.8 and 1.8 beside it.
        var middle = (pair[0].owner.position + pair[1].owner.position) / 2;
        foreach (var ball in pair) (ball.middle, ball.from) = (middle, ball.owner.position - middle);
    }

    /// <summary>The first pair goes round each other; of the second, one hops over the other.</summary>
    void ActionSwitching(float seconds)
    {
        // Capped at the full time, so the last frame makes exactly half a turn and each cover
        // lands where its partner stood.
        rotateTimer = MathF.Min(rotateTimer + seconds, maxRotateTime);
        // The direction changes with every swap. The angle is worked out from the whole time
        // passed, so small errors don't add up over the frames.
        var turn = (rotateTimes % 2 == 0 ? MathF.PI : -MathF.PI) * rotateTimer / maxRotateTime;
        foreach (var ball in ballOnSwitch) ball.Turn(Vector3.UnitY, turn);
        foreach (var ball in ballOnSwitch2) ball.Turn(Vector3.UnitZ, turn);
        if (rotateTimer < maxRotateTime) return;
        // Back in the row before the next choice. The order of the list no longer matches the
        // places on the table after this.
        ballList.AddRange([.. ballOnSwitch, .. ballOnSwitch2]);
        ballOnSwitch.Clear();
        ballOnSwitch2.Clear();
        // The count starts at 1, so shuffleTimes is exactly the number of swaps.
        if (rotateTimes >= shuffleTimes)
        {
            SetWaitForPick();
            return;
        }
        // From one second it goes 0.75, 0.56, 0.42 and then stays at minRotateTime, 0.4.
        maxRotateTime = MathF.Max(minRotateTime, maxRotateTime * Faster);
        rotateTimes++;
        status = SysStatus.WaitForSwitch;
    }

    void SetWaitForPick()
    {
        // The time from here to the pick decides whether a right answer was quick.
        lastWaitTime = Host.Current.time;
        Say("street_shells_ask");
        status = SysStatus.WaitForPick;
    }

    /// <summary>One pick for each question: right and quick, right, or at least tried.</summary>
    public void BallPicked(SwipeSingleScript ball)
    {
        // The state is changed at once, so a second touch on any cover during the result is
        // ignored.
        if (status != SysStatus.WaitForPick) return;
        status = SysStatus.BallSettled;
        Show("");
        var (isRight, isQuick) = (ball == realOne, Host.Current.time - lastWaitTime < excellentTime);
        if (isRight) correctAnswer++;
        // The hiding one comes out whichever cover was picked, glad if it was found. The points
        // rise over the picked cover.
        realOne.Open(isRight);
        GetPointAndEnd(!isRight ? Type.normal : isQuick ? Type.perfect : Type.excellent, ball.owner.worldPosition + Vector3.UnitY);
        StartRoutine(Again());
    }

    IEnumerator Again()
    {
        yield return Wait.Seconds(1.5f);
        // The hidden one isn't drawn again: it stays in view until the countdown reaches 1 and
        // covers it.
        yield return DelaySetWaitForSwitch(3);
    }

    void Say(string key) => Show(LocalizationService.Tr(key));

    void Show(string text)
    {
        displayTxt.text = text;
        // The text's parent goes away with an empty text, so no empty panel is left standing.
        displayTxt.owner.parent!.SetActive(text != "");
    }
}

/// <summary>One of the covers.</summary>
public sealed class SwipeSingleScript : Behaviour
{
    public SceneObject foxy = null!, touch = null!;
    public Animator foxyAnim = null!;

    /// <summary>While it changes places: the middle that it goes round, and where it set off from there.</summary>
    public Vector3 middle, from;

    public void Setup(SwipeAndGuessSet set)
    {
        foxy.SetActive(false);
        AnyHit.AddTo(touch, (_, _) => set.BallPicked(this), alsoTaps: true);
    }

    public void Turn(Vector3 axis, float angle)
    {
        // Half a turn makes -1.8 into 1.8. About the upright axis both covers stay on the table;
        // about the Z axis one rises while the other would sink.
        var way = Vector3.Transform(from, Quaternion.CreateFromAxisAngle(axis, angle));
        owner.position = middle + way with { Y = MathF.Max(0, way.Y) };                    // the table is in the way below
    }

    public void Open(bool isGlad)
    {
        foxy.SetActive(true);
        foxyAnim.SetTrigger(isGlad ? "correct" : "wrong");
    }

    public void Close()
    {
        // A second call would start the closing animation over again, so it is left alone while it
        // runs.
        if (!foxyAnim.IsIn("change")) foxyAnim.SetTrigger("change");
    }
}
