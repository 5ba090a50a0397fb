/*
 * Shows pages over the adventure, and runs a game of dropping fruit into a box. FruitManager holds
 * one fruit over the box, shows the next, and keeps a list of those let go; PointerUp moves the
 * held one to that list and, after a wait, SpawnFruit brings up another. In each physics step
 * RoundThings moves the list and returns the touching pairs, and Combime hands equal ones to
 * FruitCombine. A fruit over the line whose time of grace is up ends the game through Result, and
 * InitGame clears everything for a new one.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>A page that lies over the adventure for as long as its object is on.</summary>
public sealed class OverlayPage : Behaviour
{
    public Template page = null!;
    public Calls closed = new();
    /// <summary>
    /// Shared by all overlays; Enabled and Disabled keep it to those that are on.
    /// </summary>
    static readonly List<OverlayPage> Open = [];
    SceneObject? _page;

    /// <summary>The adventure below is over.</summary>
    public static void CloseAll() { foreach (var one in Open.ToArray()) one.owner.SetActive(false); }

    protected override void Enabled()
    {
        Open.Add(this);
        _page = page.Make(UIController.Instance.contentLayer);
        _page.rect!.Stretch();
        if (_page.Get<OverlayClose>() is { } close) close.overlay = this;
    }

    protected override void Disabled()
    {
        // This changes the list while CloseAll is turning pages off, which is why CloseAll goes
        // through a copy.
        Open.Remove(this);
        _page?.Destroy();
    }
}

public sealed class OverlayClose : Behaviour
{
    internal OverlayPage? overlay;
    /// <summary>
    /// Only runs what is attached to closed. The page itself goes when the overlay's object is
    /// turned off.
    /// </summary>
    public void OnPressClose() => overlay?.closed.Run();
}

/// <summary>A thing that opens such a page when it is told to, and says so to its part when the page is closed.</summary>
public sealed class PropMessageMiniGameDemo : PropMessageReactor
{
    public SceneObject startTimeLine = null!, canvas = null!;
    public string msg = "";

    public override void OnReaction()
    {
        canvas.SetActive(true);
        startTimeLine.SetActive(true);
        BattleUI.Here?.Hide(0.3f);
    }

    public void CloseBtn()
    {
        canvas.SetActive(false);
        startTimeLine.SetActive(false);
        BattleUI.Here?.Show(0.3f);
        TellPart(msg);
    }
}

/// <summary>Two alike that touch become one of the next kind. When the pile reaches the line, it is over.</summary>
public sealed class FruitManager : Behaviour
{
    /// <summary>Pixels of a fruit of scale 1.</summary>
    internal const float Unit = 100;

    public static FruitManager? instance { get; private set; }

    public Text scoreText = null!, resultPanelScoreText = null!;
    public List<FruitGo> fruitGos = [];
    public CanvasRect twoDGroup = null!, wallL = null!, wallR = null!, nextFruitGroup = null!, fruitGroup = null!, fruitEndYLine = null!;
    public SceneObject resultPanel = null!;
    public float twoDGroupOffSetX, twoDGroupOffSetY, spawnTimer = 0.6f, scaleFruitSize = 0.4f;
    public int maxRandomSpawnIndex = 4;

    readonly List<FruitGo> _falling = [];
    FruitGo? currentFruitGo, nextFruitGo;
    float spawnHeight;
    /// <summary>Between the walls.</summary>
    float Left => wallL.localPosition.X + wallL.width / 2;
    float Right => wallR.localPosition.X - wallR.width / 2;
    /// <summary>
    /// updateBool is the leave to merge one pair: PhysicsStep gives it, FruitCombine uses it up.
    /// </summary>
    bool endBool, moveBool, updateBool = true;
    int _score;

    public int score
    {
        get => _score;
        // The assignment within the text is what stores the score.
        private set => scoreText.text = resultPanelScoreText.text = $"Score : {_score = value}";
    }

    internal IReadOnlyList<FruitGo> fruits => _falling;
    internal FruitGo? waiting => currentFruitGo;
    public bool isOver => endBool;

    protected override void Created() => instance ??= this;
    /// <summary>
    /// A second manager that goes away must not clear the first one's place.
    /// </summary>
    protected override void Destroyed() { if (instance == this) instance = null; }

    protected override void FirstFrame()
    {
        // Left and Right rely on wallL being the left one, so walls placed the other way round are
        // swapped.
        if (wallL.localPosition.X > wallR.localPosition.X) (wallL, wallR) = (wallR, wallL);
        twoDGroup.anchoredPosition = new(twoDGroupOffSetX, twoDGroupOffSetY);
        // Measured by the last kind that can be drawn, so that its lower edge hangs 50 pixels
        // above the line: at size 1 its middle is 100 above.
        spawnHeight = fruitEndYLine.localPosition.Y + (0.5f * fruitGos[maxRandomSpawnIndex - 1].size + 0.5f) * Unit;
        InitGame();
    }

    public void ResetBtn() => InitGame();

    public void InitGame()
    {
        endBool = moveBool = false;                         // a finger that was down at the end was not heard when it left
        currentFruitGo = null;
        nextFruitGo = null;
        score = 0;
        _falling.Clear();
        // Listed first, since destroying them changes the children being read.
        foreach (var fruit in fruitGroup.owner.children.Concat(nextFruitGroup.owner.children).ToList()) fruit.Destroy();
        resultPanel.SetActive(false);
        // Needed before SpawnFruit, which takes the next fruit into the hand and then makes
        // another.
        SpawnNextFruit();
        SpawnFruit();
    }

    FruitGo Copy(int index, CanvasRect holder)
    {
        var fruit = fruitGos[index].owner.Clone(holder.owner).Get<FruitGo>()!;
        fruit.owner.SetActive(true);
        return fruit;
    }

    public void SpawnNextFruit()
    {
        // Only the first maxRandomSpawnIndex kinds are drawn; later ones come from merging.
        nextFruitGo = Copy(Chance.Next(maxRandomSpawnIndex), nextFruitGroup);
        nextFruitGo.position = default;
        nextFruitGo.owner.scale = new(scaleFruitSize);
    }

    public void SpawnFruit()
    {
        // Also stops a wait that began before a reset: it finds a fruit already held.
        if (endBool || currentFruitGo is not null || nextFruitGo is null) return;
        currentFruitGo = nextFruitGo;
        currentFruitGo.owner.SetParent(fruitGroup.owner);
        currentFruitGo.SpawnFruit();
        // Set after the change of parent, as the position is relative to it.
        currentFruitGo.position = new(0, spawnHeight);
        SpawnNextFruit();
    }

    // ---- the finger

    public void PointerDown() => moveBool = !endBool;

    public void PointerUp()
    {
        if (endBool) return;
        moveBool = false;
        // Nothing is held between a drop and the end of spawnTimer, so a tap then drops nothing.
        if (currentFruitGo is not { } fruit) return;
        Take(fruit);
        currentFruitGo = null;
        StartRoutine(WaitSpawnFruit());
    }

    /// <summary>Lets it fall.</summary>
    internal void Take(FruitGo fruit)
    {
        fruit.PointerUp();
        _falling.Add(fruit);
    }

    IEnumerator WaitSpawnFruit()
    {
        yield return Wait.Seconds(spawnTimer);
        SpawnFruit();
    }

    /// <summary>Where a finger points, from the middle of the box.</summary>
    Vector2 RayHit(Vector2 canvasPoint) => fruitGroup.FromScreen(canvasPoint) - new Vector2(fruitGroup.width, fruitGroup.height) / 2;

    protected override void Frame()
    {
        if (!moveBool || currentFruitGo is not { } fruit || Device.Current.fingers.touches is not [var finger, ..]) return;
        // Kept a radius away from each wall: between -200 and 200, a fruit of radius 50 can go
        // from -150 to 150.
        fruit.position = new(Math.Clamp(RayHit(finger.position).X, Left + fruit.radius, Right - fruit.radius), spawnHeight);
    }

    // ---- what happens in the box

    protected override void PhysicsStep()
    {
        updateBool = true;
        // The pairs are a list of their own, so FruitCombine may change _falling during this loop.
        foreach (var (one, other) in RoundThings.Step(_falling, Left, Right, -fruitGroup.height / 2)) one.Combime(other);
        var line = fruitEndYLine.owner.Get<FruitEndYLine>()!;
        foreach (var fruit in _falling) if (fruit.position.Y + fruit.radius > fruitEndYLine.localPosition.Y) line.Touch(fruit);
    }

    /// <summary>One pair a step; whoever touches both of them has to wait.</summary>
    public void FruitCombine(FruitGo go1, FruitGo go2, int index)
    {
        // The remaining pairs of this step may still name a fruit that has just been destroyed;
        // updateBool keeps them out.
        if (endBool || !updateBool) return;
        updateBool = false;
        var middle = (go1.position + go2.position) / 2;
        foreach (var fruit in (FruitGo[])[go1, go2])
        {
            _falling.Remove(fruit);
            fruit.owner.Destroy();
        }
        // Index 0 means that two of the last kind met: they vanish and leave nothing behind.
        if (index != 0)
        {
            var next = Copy(index, fruitGroup);
            next.SpawnFruit();
            next.position = middle;
            next.owner.PunchScale(new(0.12f), 0.2f);
            // Gives the new fruit a time of grace of its own, so growing near the line does not
            // end the game at once.
            Take(next);
        }
        // Counted once for the pair, with the score of the kind that was merged.
        score += go1.score;
        SoundManager.Play2DSound("Audio/PickUp");
    }

    public void Result()
    {
        if (endBool) return;
        endBool = true;
        resultPanel.SetActive(true);
        SoundManager.Play2DSound("Audio/Whistle");
    }
}

/// <summary>Above it the box is full. Who has just been let go may cross it.</summary>
public sealed class FruitEndYLine : Behaviour
{
    public void Touch(FruitGo fruit) { if (fruit.triggerEndTime <= 0) FruitManager.instance?.Result(); }
}

/// <summary>One fruit: first shown as the next one, then held over the box, then part of the pile.</summary>
public sealed class FruitGo : Behaviour
{
    /// <summary>
    /// triggerEndTime is first the seconds of grace after letting go, then -1 as the mark that this
    /// fruit may end the game. Copies change only their own.
    /// </summary>
    public float size = 1, triggerEndTime = 1;
    public int index, score;

    internal Vector2 velocity;
    /// <summary>
    /// Size 1 gives a radius of 50 pixels.
    /// </summary>
    internal float radius => size * FruitManager.Unit / 2;
    internal Vector2 position { get => rect.anchoredPosition; set => rect.anchoredPosition = value; }

    public void SpawnFruit() => owner.scale = new(size);
    public void PointerUp() => StartRoutine(StartTriggerEnd());

    IEnumerator StartTriggerEnd()
    {
        yield return Wait.Seconds(triggerEndTime);
        triggerEndTime = -1;
    }

    public void Combime(FruitGo other)
    {
        // The remainder wraps round after the last kind: of 5 kinds, index 4 gives 0.
        if (other.index == index && FruitManager.instance is { } game) game.FruitCombine(this, other, (index + 1) % game.fruitGos.Count);
    }
}

/// <summary>Discs that fall, roll and pile up between two walls. Each step moves them, then pushes apart what overlaps.</summary>
static class RoundThings
{
    const float Gravity = 1500, Seconds = 0.02f, Fastest = 1400, Drag = 0.995f;
    /// <summary>A fruit that has just grown makes room for itself; that must not shoot its neighbours out of the box.</summary>
    const float FastestUp = 250;
    const int Rounds = 8;

    /// <returns>The pairs that touch.</returns>
    public static List<(FruitGo, FruitGo)> Step(List<FruitGo> things, float left, float right, float floor)
    {
        // The whole step is worked out on now, and before is kept so that the speed can be taken
        // from the way really gone.
        Vector2[] before = new Vector2[things.Count], now = new Vector2[things.Count];
        for (var i = 0; i < things.Count; i++)
        {
            before[i] = things[i].position;
            // Each step adds 1500 × 0.02 = 30 pixels a second downwards.
            things[i].velocity = things[i].velocity * Drag - new Vector2(0, Gravity * Seconds);
            now[i] = before[i] + things[i].velocity * Seconds;
        }
        var contacts = new List<(FruitGo, FruitGo)>();
        // Parting one pair can press either of them into a neighbour, so this is repeated; what
        // still overlaps is left to the next step.
        for (var round = 0; round < Rounds; round++)
        {
            for (var i = 0; i < things.Count; i++)
                for (var j = i + 1; j < things.Count; j++)
                {
                    var (way, reach) = (now[j] - now[i], things[i].radius + things[j].radius);
                    // Compares squares to save a root. Discs that just meet do not count as
                    // touching.
                    if (way.LengthSquared() >= reach * reach) continue;
                    // Noted in the first round only, so that no pair is listed twice.
                    if (round == 0) contacts.Add((things[i], things[j]));
                    var distance = way.Length();
                    // With both middles almost in one place there is no direction to divide out,
                    // so the second one goes up.
                    var push = (distance > 0.01f ? way / distance : Vector2.UnitY) * (reach - distance);
                    var (a, b) = (things[i].radius * things[i].radius, things[j].radius * things[j].radius);
                    // Shared by area, so the smaller gives way more: radii 50 and 100 move 80 and
                    // 20 percent of the overlap.
                    now[i] -= push * (b / (a + b));
                    now[j] += push * (a / (a + b));
                }
            for (var i = 0; i < things.Count; i++)
            {
                var radius = things[i].radius;
                // Comes after the pairs, so each round ends with everyone inside. The box must be
                // wider than its widest fruit, as Math.Clamp throws when its bounds cross.
                now[i] = new(Math.Clamp(now[i].X, left + radius, right - radius), MathF.Max(now[i].Y, floor + radius));
            }
        }
        for (var i = 0; i < things.Count; i++)
        {
            // Taken from the way really gone, so a fruit stopped by the floor or a neighbour loses
            // its speed.
            var way = now[i] - before[i];
            var speed = way / Seconds;
            // Shortens both parts alike, which keeps the direction.
            if (speed.Length() is > Fastest and var fast) speed *= Fastest / fast;
            things[i].velocity = speed with { Y = MathF.Min(speed.Y, FastestUp) };
            things[i].position = now[i];
            // Rolls without slipping: 10 pixels to the right at radius 50 is 0.2 radians, about
            // 11.5 degrees, taken off the angle.
            things[i].owner.angles -= new Vector3(0, 0, way.X / things[i].radius * 57.3f);
        }
        return contacts;
    }
}
