/*
 * Plays a dodging game: a runner moves left and right while waves of enemies drop things from
 * above. A message starts it through OnReaction, which reads the stage from JSON, clears the last
 * game away and starts the routine that sends the waves. Each enemy moves and shoots by its own
 * record, and its bullets call Hurt on the stage when they touch the player. The stage sends
 * "TriggerLose" when the hit points are gone, or "TriggerWin" when the waves are over without
 * that.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

// The game's own description: who comes when, how they move, and what they drop.

public sealed class Tiv_Halloween_Stage7 : mRecord<Tiv_Halloween_Stage7>
{
    public int playerHp, playerSpeed;
    /// <summary>Seconds before the first wave.</summary>
    public float startTime;
    public List<Tiv_Halloween_Stage7_EmenyGp> emenyGp = [];
}

public sealed class Tiv_Halloween_Stage7_EmenyGp : mRecord<Tiv_Halloween_Stage7_EmenyGp>
{
    /// <summary>
    /// Seconds from this wave to the next, or to the end of the game after the last one. It does
    /// not wait for the enemies to be gone.
    /// </summary>
    public float waitTime;
    public List<Tiv_Halloween_Stage7_Emeny> emeny = [];
}

public sealed class Tiv_Halloween_Stage7_Emeny : mRecord<Tiv_Halloween_Stage7_Emeny>
{
    /// <summary>
    /// id is an index into the stage's enemy templates, and moveWayId picks the movement in the
    /// enemy's Frame.
    /// </summary>
    public int id, moveWayId;
    /// <summary>
    /// attackSpeed is the pause in seconds between two shots, so a larger value means fewer of
    /// them. destroyTime is the enemy's life in seconds.
    /// </summary>
    public float attackSpeed, speed, spownPosX, spownPosY, spownPosZ, destroyTime;
    public Tiv_Halloween_Stage7_EmenyBullet emenyBullet = new();
}

public sealed class Tiv_Halloween_Stage7_EmenyBullet : mRecord<Tiv_Halloween_Stage7_EmenyBullet>
{
    public int id, moveWayId, attack, explosionId, hitPlayerEffectId;
    public float speed, destroyTime;
}

/// <summary>Somebody runs left and right under those who drop things.</summary>
public sealed class Prop_Tiv_Halloween_Stage7_MrDorvel : PropMessageReactor
{
    const float Edge = 5;
    const string Lost = "TriggerLose";

    public TextFile txt = null!;
    public SceneObject player = null!, playerObj = null!, Canvas = null!, emenyContent = null!;
    public List<Template> emeny = [], emenyBullet = [], explosion = [], hitPlayerEffect = [];
    /// <summary>Seconds in which a wave gathers.</summary>
    public int startTime;
    public Animator ani = null!;
    /// <summary>
    /// The keys' last known state, kept apart from leftBool and rightBool because the buttons on
    /// screen set those too.
    /// </summary>
    bool _leftKey, _rightKey;

    public string JSON { get; private set; } = "";
    public Tiv_Halloween_Stage7 stage { get; private set; } = new();
    public bool leftBool { get; private set; }
    public bool rightBool { get; private set; }
    public int playerHp { get; internal set; }
    public int playerSpeed { get; private set; }
    /// <summary>Until they lose interest.</summary>
    public float secondsLeft { get; private set; }

    public override void OnReaction()
    {
        JSON = txt.text;
        stage = Tiv_Halloween_Stage7.Parse(Json.ReadObject(JSON));
        StopRoutines();                                     // nothing of the last game reaches into this one
        // Enemies and their bullets are both made under emenyContent, so this clears them all. The
        // loop walks a copy, since it destroys what it lists.
        foreach (var thing in emenyContent.children.ToList()) thing.Destroy();
        leftBool = rightBool = _leftKey = _rightKey = false;
        // With a start of 3 seconds and waves of 10 and 15, this gives 28, the same span GameLogic
        // waits through.
        secondsLeft = stage.startTime + stage.emenyGp.Sum(wave => wave.waitTime);
        StartRoutine(GameLogic());
    }

    IEnumerator GameLogic()
    {
        (playerHp, playerSpeed) = (stage.playerHp, stage.playerSpeed);
        ani.SetTrigger("Scared_Idle");
        yield return PlayTime.Seconds(stage.startTime);
        foreach (var wave in stage.emenyGp)
        {
            // Runs as a routine of its own, so the time in which a wave gathers does not delay the
            // waves after it.
            StartRoutine(SpownEmeny(wave.emeny));
            yield return PlayTime.Seconds(wave.waitTime);
        }
        // With the canvas off, Frame no longer takes keys or moves the runner.
        Canvas.SetActive(false);
        playerObj.angles = new(0, 180, 0);
        // The waves run to their end even after a defeat, so the win is held back while the part
        // still carries the lost message.
        if (myPart?.monoMessageToPart != Lost) Send("TriggerWin");
    }

    public IEnumerator SpownEmeny(List<Tiv_Halloween_Stage7_Emeny> enemies)
    {
        yield return PlayTime.Seconds(startTime);
        foreach (var one in enemies)
        {
            // Both ids must be valid indexes into their lists; any other value throws and ends
            // this wave's routine.
            var made = emeny[one.id].Make(emenyContent);
            made.worldPosition = new(one.spownPosX, one.spownPosY, one.spownPosZ);
            // Setup comes before the object is switched on, because the enemy's first frame
            // already needs its record.
            made.Add<Prop_Tiv_Halloween_Stage7_Emeny>().Setup(this, one, emenyBullet[one.emenyBullet.id]);
            made.SetActive(true);
        }
    }

    public void Send(string text) => TellPart(text);

    /// <summary>The buttons are called after the sides of the one who runs, and looks at us.</summary>
    public void LeftBtn(bool held)
    {
        // A repeated call with the same state changes nothing, so the running animation is not
        // triggered again.
        if (held == leftBool) return;
        leftBool = held;
        Turn(140);
    }

    public void RightBtn(bool held)
    {
        if (held == rightBool) return;
        rightBool = held;
        Turn(220);
    }

    /// <summary>One way is often pressed before the other is let go.</summary>
    void Turn(float standing)
    {
        ani.SetTrigger(leftBool || rightBool ? "Run" : "Scared_Idle");
        // Right wins when both are held, as it does in Move. With neither held, the runner keeps
        // the angle of the side let go last.
        playerObj.angles = new(0, rightBool ? -90 : leftBool ? 90 : standing, 0);
    }

    protected override void Frame()
    {
        AdventurePlayerCameraController.Here?.hasKeys = false;
        secondsLeft -= PlayTime.delta;
        if (!Canvas.active) return;                         // the buttons went while a finger was on them: nobody runs on
        // Crossed on purpose: the right button moves towards smaller x, which is where the left
        // arrow points.
        Hold(Key.Left, ref _leftKey, RightBtn);
        Hold(Key.Right, ref _rightKey, LeftBtn);
        Move();
    }

    /// <summary>A key does what the button with its arrow does.</summary>
    static void Hold(Key key, ref bool was, Action<bool> button)
    {
        // Acts only when the key changes, so a key at rest does not cancel a button held on
        // screen.
        if (Device.Current.keyboard.IsDown(key) == was) return;
        was = !was;
        button(was);
    }

    void Move()
    {
        var (x, step) = (player.worldPosition.X, playerSpeed * PlayTime.delta);
        // Each direction checks only its own edge, so a runner beyond one can still turn back. The
        // check comes before the step: from -4.95 a step of 0.1 leads to -5.05, and there it
        // stops.
        if (rightBool) { if (x >= -Edge) player.worldPosition -= Vector3.UnitX * step; }
        else if (leftBool && x <= Edge) player.worldPosition += Vector3.UnitX * step;
    }

    /// <summary>
    /// Hit points may fall below zero, and further hits after that send the lost message again.
    /// </summary>
    internal void Hurt(int attack)
    {
        playerHp -= attack;
        ani.SetTrigger(leftBool || rightBool ? "Run_Hurt" : "Scared_Hurt");
        if (playerHp > 0) return;
        ani.SetTrigger("Dead");
        Send(Lost);
    }
}

/// <summary>Floats in, drops things, and leaves.</summary>
public sealed class Prop_Tiv_Halloween_Stage7_Emeny : Behaviour
{
    const float Fading = 2;
    Prop_Tiv_Halloween_Stage7_MrDorvel stage = null!;
    Tiv_Halloween_Stage7_Emeny emeny = null!;
    Template bullet = null!;
    float timer;

    internal void Setup(Prop_Tiv_Halloween_Stage7_MrDorvel stage, Tiv_Halloween_Stage7_Emeny emeny, Template bullet)
    {
        this.stage = stage;
        this.emeny = emeny;
        this.bullet = bullet;
    }

    protected override void FirstFrame() => StartRoutine(Shoot());

    IEnumerator Shoot()
    {
        while (true)
        {
            // The pause comes first, so an enemy does not shoot the moment it appears.
            yield return PlayTime.Seconds(emeny.attackSpeed);
            var shot = bullet.Make(stage.emenyContent);
            shot.worldPosition = owner.worldPosition;
            shot.Add<Prop_Tiv_Halloween_Stage7_EmenyBullet>().Setup(stage, emeny.emenyBullet);
            shot.SetActive(true);
        }
    }

    protected override void Frame()
    {
        timer += PlayTime.delta;
        if (timer >= emeny.destroyTime) owner.Destroy();
        // 0 and 1 drift sideways, 7 and 8 also sink. 2 to 4 come in and leave again, and 5 and 6
        // do so while drifting steadily. Any other number stays where it was made.
        switch (emeny.moveWayId)
        {
            case 0: Move("left", 1); break;
            case 1: Move("right", 1); break;
            case 2: Fade("left"); break;
            case 3: Fade("right"); break;
            case 4: Fade(""); break;
            case 5: Fade(""); Move("left", 1); break;
            case 6: Fade(""); Move("right", 1); break;
            case 7: Move("left", 1); Move("down", 1); break;
            case 8: Move("right", 1); Move("down", 1); break;
        }
    }

    void Move(string path, float factor)
    {
        // An empty path gives no movement, so Fade("") only goes down and up.
        var way = path switch { "down" => -Vector3.UnitY, "left" => -Vector3.UnitX, "right" => Vector3.UnitX, _ => default };
        owner.worldPosition += way * (PlayTime.delta * emeny.speed * factor);
    }

    /// <summary>Comes in ever more slowly, stays, and leaves the way it came.</summary>
    void Fade(string path)
    {
        var left = emeny.destroyTime - timer;
        if (timer >= Fading && left >= Fading) return;
        // The factor falls from 2 to 0 on arrival and runs from 0 to -2 on leaving. With a life of
        // 10 seconds it is 1.5 at 0.5, nothing moves from 2 to 8, and at 9 it is -1, which turns
        // down into up.
        var factor = timer < Fading ? Fading - timer : -left;
        Move("down", factor);
        Move(path, factor);
    }
}

/// <summary>What they drop: it falls, or flies to where somebody stood.</summary>
public sealed class Prop_Tiv_Halloween_Stage7_EmenyBullet : Behaviour, ITrigger
{
    const float EffectSeconds = 3;
    Tiv_Halloween_Stage7_EmenyBullet emenyBullet = null!;
    Prop_Tiv_Halloween_Stage7_MrDorvel stage = null!;
    /// <summary>
    /// A bullet of way 1 spends its first frame turning to the player and then flies straight on,
    /// so moving away after that dodges it.
    /// </summary>
    bool startAtFirst = true;
    float _age;

    internal void Setup(Prop_Tiv_Halloween_Stage7_MrDorvel stage, Tiv_Halloween_Stage7_EmenyBullet emenyBullet)
        => (this.stage, this.emenyBullet) = (stage, emenyBullet);

    protected override void Frame()
    {
        if ((_age += PlayTime.delta) >= emenyBullet.destroyTime) owner.Destroy();
        var step = PlayTime.delta * emenyBullet.speed;
        if (emenyBullet.moveWayId == 0) owner.worldPosition -= Vector3.UnitY * step;
        else if (emenyBullet.moveWayId == 1 && startAtFirst) owner.LookAlong(stage.player.worldPosition - owner.worldPosition);
        else if (emenyBullet.moveWayId == 1) owner.worldPosition += owner.forward * step;
        startAtFirst = false;
    }

    /// <summary>
    /// The explosion shows at any collider, but only the one tagged "Player" is hurt and uses the
    /// bullet up. Otherwise it flies on until its time is over.
    /// </summary>
    public void TriggerEnter(Collider other)
    {
        if (!stage.IsAlive()) return;
        Leave(stage.explosion, emenyBullet.explosionId);
        if (other.owner.tag != "Player") return;
        Leave(stage.hitPlayerEffect, emenyBullet.hitPlayerEffectId);
        stage.Hurt(emenyBullet.attack);
        owner.Destroy();
    }

    void Leave(List<Template> effects, int id)
    {
        // An id outside the list, such as -1, means no effect.
        if (id >= 0 && id < effects.Count) effects[id].ShowAt(owner.worldPosition, EffectSeconds);
    }
}

/// <summary>Marks the one who runs.</summary>
public sealed class Prop_Tiv_Halloween_Stage7_Player : Behaviour;

/// <summary>Shows what has not been lost yet, and for how long it must last.</summary>
public sealed class ChipsLeft : Behaviour
{
    public Prop_Tiv_Halloween_Stage7_MrDorvel game = null!;
    public List<SceneObject> chips = [];
    public Text seconds = null!;

    protected override void Frame()
    {
        // With 2 hit points left, chips 0 and 1 stay on and the rest go dark; at zero or below,
        // none is shown.
        foreach (var (i, chip) in chips.Index()) chip.SetActive(i < game.playerHp);
        seconds.text = $"{MathF.Max(0, MathF.Ceiling(game.secondsLeft))}";
    }
}
