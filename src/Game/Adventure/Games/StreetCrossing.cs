/*
 * Runs the parts of a street crossing game: a walker pushed along by its contact with the floor,
 * buses on three lanes, a trap, a target that hides when hit, and the combo and countdown on the
 * screen. The walker acts on collisions and triggers and passes its message to others by name
 * through PartRelay. The other playing parts wait for OnReaction; the bus and trap spawners then
 * run routines that do not end by themselves. The screen classes share one OstrelvanUI and change
 * its combo or timer before they hand the value to BattleUI.
 */
using System.Collections;
using System.Numerics;

namespace Streetlore;

/// <summary>Walks across the street by itself. What bumps into it takes it apart, the player excepted.</summary>
public sealed class OstrelAddForceOnColliderEnter : Behaviour, ICollision, ITrigger
{
    const string Ground = "Floor", Friend = "AdventurePlayer(Clone)";

    /// <summary>The far side, and a thing that also hears when somebody is hit.</summary>
    public string winColliName = "", objName = "", msg = "";
    /// <summary>
    /// maxSpeed is used twice: Frame cuts the speed down to it, and Touch gives a push only below
    /// it.
    /// </summary>
    public float forward = 4, up = 40, destroyTime = 20, maxSpeed = 1;
    public SceneObject particle = null!, aniGo = null!;
    public Engine.Body rigi = null!;
    public Animator ani = null!;
    public List<SceneObject> ragDollGos = [], soundEffect = [];
    public SceneObject? scorePos;
    /// <summary>
    /// True until the first arrival at the far side, so that one walker asks for its score only
    /// once.
    /// </summary>
    bool scorePosBool = true;
    float _age;

    public bool hited { get; private set; }

    protected override void Frame()
    {
        if ((_age += PlayTime.delta) >= destroyTime) owner.Destroy();
        // A pause wipes the velocity instead of storing it; afterwards the floor contact has to
        // push the walker up to speed again. Otherwise only the length is cut: at speed 4 with a
        // maximum of 1 the velocity is multiplied by 0.25 and keeps its direction. Once hit, the
        // body is no longer held back.
        if (PlayTime.isPaused) rigi.velocity = default;
        else if (!hited && rigi.velocity.Length() is var speed && speed > maxSpeed) rigi.velocity *= maxSpeed / speed;
    }

    public void CollisionEnter(Contact contact) => Touch(contact.collider.owner);
    /// <summary>
    /// A lasting contact counts like a new one, because the walker needs a push again whenever it
    /// has slowed down while standing on the floor.
    /// </summary>
    public void CollisionStay(Contact contact) => Touch(contact.collider.owner);

    void Touch(SceneObject other)
    {
        if (hited || PlayTime.isPaused || rigi.velocity.Length() >= maxSpeed) return;
        // Y is set to zero so that a tilted walker is not pushed into the ground or off it. The
        // force grows with the mass, so a heavier body needs no other value of forward.
        if (other.name == Ground) rigi.AddForce(owner.forward with { Y = 0 } * (forward * rigi.mass));
        else if (other.name != Friend) FallApart(other.worldPosition);
    }

    /// <summary>
    /// Swaps the animated figure for loose parts and throws them away from the point given. It runs
    /// once, since Touch turns back as soon as hited is set.
    /// </summary>
    void FallApart(Vector3 from)
    {
        hited = true;
        aniGo.SetActive(false);
        foreach (var part in ragDollGos)
        {
            part.SetActive(true);
            // The way from the other thing to the walker is not brought to length one, so a
            // greater distance throws harder. With the walker 1 to the right of it and up at 40,
            // the force is (40, 200, 0) times the mass of the walker's own body, not of the part.
            // The part is switched on before it is pushed.
            part.Get<Engine.Body>()?.AddForce((owner.worldPosition - from + Vector3.UnitY * 5) * (up * rigi.mass));
        }
        owner.FirstWithin<Collider>()?.enabled = false;
        // Both receivers get the same message: the thing named by objName and the far side itself.
        StartRoutine(PartRelay.ToNamed(objName, "partReaction", msg));
        StartRoutine(PartRelay.ToNamed(winColliName, "partReaction", msg));
    }

    /// <summary>
    /// Reaching the far side ends the walk: the effects start, and the body turns kinematic so that
    /// forces no longer move it.
    /// </summary>
    public void TriggerEnter(Collider other)
    {
        if (other.owner.name != winColliName) return;
        ani.SetTrigger("win");
        particle.SetActive(true);
        if (soundEffect.Count > 0) Chance.Of(soundEffect).SetActive(true);
        if (scorePosBool && scorePos is not null && ScoreCountTextSpawnController.HasInstance)
            ScoreCountTextSpawnController.Instance.SetTransList(scorePos);
        // Used up even when there was no score place or no controller, so a later entry does not
        // make up for it.
        scorePosBool = false;
        rigi.kinematic = true;
    }
}

/// <summary>Leaves one of several things in its place.</summary>
public sealed class OstrelSpawnHelper : Behaviour
{
    public List<Template> go = [];
    public SceneObject spawnPoint = null!;

    protected override void FirstFrame()
    {
        // The new thing takes its place from spawnPoint before this owner is destroyed, so the
        // helper works once and then is gone.
        var made = Chance.Of(go).Make();
        (made.worldPosition, made.worldRotation) = (spawnPoint.worldPosition, spawnPoint.worldRotation);
        owner.Destroy();
    }
}

/// <summary>Three lanes on which something comes again and again, in ever shorter breaks.</summary>
public sealed class OstrelvanBusSpawn : PropMessageReactor
{
    /// <summary>So many at the end of a list never come first.</summary>
    const int Late = 2;

    /// <summary>Seconds that the longest break loses each time.</summary>
    public float difficult = 0.2f;
    public string aniStr = "";
    public float startRandomPosMin, startRandomPosMax;
    public float rTimeMin0 = 2, rTimeMax0 = 4, rTimeMin1 = 2, rTimeMax1 = 4, rTimeMin2 = 2, rTimeMax2 = 4;
    public SceneObject spawnPoint0 = null!, spawnPoint1 = null!, spawnPoint2 = null!;
    public List<Template> bus0 = [], bus1 = [], bus2 = [];
    public bool speedBool, directionBool;

    /// <summary>
    /// Shared by all three lanes. With directionBool off it is drawn once for each reaction and
    /// every bus goes the same way; with it on, Place draws anew for each bus.
    /// </summary>
    int direction;

    public override void OnReaction()
    {
        direction = Chance.Next(2);
        StartRoutine(Drive(new(0, spawnPoint0, bus0), rTimeMin0, rTimeMax0));
        StartRoutine(Drive(new(1, spawnPoint1, bus1), rTimeMin1, rTimeMax1));
        StartRoutine(Drive(new(2, spawnPoint2, bus2), rTimeMin2, rTimeMax2));
    }

    protected override void Frame()
    {
        // Finds the buses as children of the three starting points, where Place has put them. A
        // bus hung elsewhere would go on moving during a pause.
        foreach (var start in (SceneObject[])[spawnPoint0, spawnPoint1, spawnPoint2])
            foreach (var bus in start.children) bus.FirstWithin<Animator>()?.speed = PlayTime.isPaused ? 0 : 1;
    }

    readonly record struct Lane(int Number, SceneObject Start, List<Template> Buses);

    /// <summary>
    /// One lane's endless course: a first bus at a random offset, a short wait, then bus after bus.
    /// The bounds are parameters, so the breaks shrink for this run only and the public fields keep
    /// their values.
    /// </summary>
    IEnumerator Drive(Lane lane, float shortest, float longest)
    {
        Place(lane, Chance.Range(startRandomPosMin, startRandomPosMax), true);
        yield return PlayTime.Seconds(Chance.Range(0, shortest));
        while (true)
        {
            var rest = Chance.Range(shortest, longest);
            Place(lane, 0, false);
            yield return PlayTime.Seconds(rest);
            // From 4 with steps of 0.2 the longest break becomes 3.8, then 3.6, and so on towards
            // 2. The test comes before the step, so the last step may end a little below the
            // shortest.
            if (shortest < longest) longest -= difficult;
        }
    }

    void Place(Lane lane, float offset, bool isStart)
    {
        // The first bus of a lane is drawn without the last two of the list: from five, only the
        // first three can come. Max keeps one choice open for lists of one or two; an empty list
        // is turned away on the next line.
        var choice = isStart ? Math.Max(1, lane.Buses.Count - Late) : lane.Buses.Count;
        if (lane.Buses.Count == 0) return;
        var bus = lane.Buses[Chance.Next(choice)].Make(lane.Start);
        var ani = bus.FirstWithin<Animator>();
        if (speedBool) ani?.SetNumber("speed", lane.Number);
        if (directionBool) direction = Chance.Next(2);
        // The direction must be settled by now, since it decides to which side the offset goes: 3
        // becomes -3 for direction 1.
        if (offset != 0) bus.worldPosition += Vector3.UnitZ * (direction == 1 ? -offset : offset);
        // The numbers are set ahead of the trigger, so that the animation it starts already finds
        // them.
        ani?.SetNumber("direction", direction);
        ani?.SetTrigger(aniStr);
    }
}

/// <summary>What one lane sends, as data.</summary>
[Record]
public sealed class OstrelvanPath
{
    public float rTimeMax, rTimeMin, difficult;
    public SceneObject? spawnPoint;
    public List<Template> bus = [];
    public string aniStr = "";
}

/// <summary>Somewhere in the street something opens and closes, more and more often.</summary>
public sealed class OstrelvanTrapSpawn : PropMessageReactor
{
    public float rTimeMin = 2, rTimeMax = 5, difficult = 0.2f, shakeTime = 1, loopTime = 2;
    public Vector3 spawnPointMin, spawnPointMax;
    public SceneObject trap = null!;

    public override void OnReaction() => StartRoutine(Snap());

    /// <summary>
    /// The place is drawn once, so all rounds of one run happen at the same spot. A round takes
    /// shakeTime, loopTime and a random rest: with the starting values 1 + 2 + 2 to 5, so 5 to 8
    /// seconds.
    /// </summary>
    IEnumerator Snap()
    {
        trap.worldPosition = Chance.In(spawnPointMin, spawnPointMax);
        var ani = trap.FirstWithin<Animator>()!;
        yield return PlayTime.Seconds(Chance.Range(0, rTimeMin));
        while (true)
        {
            ani.SetTrigger("shake");
            yield return PlayTime.Seconds(shakeTime);
            ani.SetTrigger("start");
            yield return PlayTime.Seconds(loopTime);
            ani.SetTrigger("end");
            yield return PlayTime.Seconds(Chance.Range(rTimeMin, rTimeMax));
            // This shortens the field itself, so a later reaction goes on with the shorter rests
            // already reached.
            if (rTimeMax > rTimeMin) rTimeMax -= difficult;
        }
    }
}

/// <summary>Hides when it is hit, and shows up elsewhere.</summary>
public sealed class OstrelvanOldPeopleHighScoreCheck : PropMessageReactor
{
    public SceneObject particle = null!, mesh = null!, minPoint = null!, maxPoint = null!;
    public Collider col = null!;
    public float waitTime = 3;
    public string aniStr = "";
    public bool disableParticleWhenStart;

    public override void OnReaction()
    {
        // The flag swallows the effect of one reaction only and then clears itself.
        if (disableParticleWhenStart) disableParticleWhenStart = false;
        else particle.SetActive(true);
        col.owner.SetActive(false);
        StartRoutine(ComeBack());
    }

    IEnumerator ComeBack()
    {
        yield return PlayTime.Seconds(Chance.Range(1, waitTime));
        col.owner.worldPosition = Chance.In(minPoint.worldPosition, maxPoint.worldPosition);
        col.owner.SetActive(true);
        particle.SetActive(false);
        // Moved while hidden, so that the next hit shows the effect where the target now stands.
        particle.worldPosition = col.owner.worldPosition;
        mesh.Get<Animator>()?.SetTrigger(aniStr);
    }
}

// ---- what the screen tells of it

public sealed class OstrelvanUI : Behaviour
{
    public int combo, timer = 30;
    public Sound? clip;

    public void SetTimer(int seconds) => timer = seconds;

    /// <summary>Sounds higher with every hit in a row.</summary>
    public void playSound() => SoundManager.Play2DSound(clip, pitch: 1 + 0.02f * combo);
}

public sealed class OstrelvanUICombo : PropMessageReactor
{
    public OstrelvanUI ui = null!;

    public override void OnReaction()
    {
        // Raised before the sound, so the first hit in a row already plays at pitch 1.02 and the
        // tenth at 1.2.
        ui.combo++;
        BattleUI.Here?.SetCombo(ui.combo);
        ui.playSound();
    }
}

public sealed class OstrelvanUIHit : PropMessageReactor
{
    public OstrelvanUI ui = null!;

    public override void OnReaction()
    {
        ui.combo = 0;
        BattleUI.Here?.SetCombo(0);
    }
}

/// <summary>Counts the seconds down, and says so when none is left.</summary>
public sealed class OstrelvanUITimer : PropMessageReactor
{
    public OstrelvanUI ui = null!;
    public string msg = "";
    Routine? _countdown;

    /// <summary>
    /// Brings up the display with the starting values; the counting itself waits for OnReaction.
    /// </summary>
    protected override void FirstFrame()
    {
        if (!BattleUI.HasInstance) return;
        BattleUI.Instance.ShowTimer();
        BattleUI.Instance.ShowCombo();
        BattleUI.Instance.SetCombo(ui.combo);
        Show();
    }

    void Show() => BattleUI.Here?.UpdateTimer(Math.Max(0, ui.timer));

    /// <summary>Asked twice, it still counts once a second.</summary>
    public override void OnReaction()
    {
        _countdown?.Stop();
        // The new count goes on from what ui.timer holds now; it does not go back to the starting
        // value.
        _countdown = StartRoutine(Count());
    }

    /// <summary>
    /// With 30 on the timer the message goes out after thirty waits of one second. At zero or below
    /// it goes out at once, and a count that is stopped early sends none.
    /// </summary>
    IEnumerator Count()
    {
        while (ui.timer > 0)
        {
            yield return PlayTime.Seconds(1);
            ui.timer--;
            Show();
        }
        Show();
        TellPart(msg);
    }
}
