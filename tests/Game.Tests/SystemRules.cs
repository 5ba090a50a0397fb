/*
 * Tests how groups order, time and drop their systems, and how signals, behaviours and moves are
 * carried out on pooled entities. Small systems append letters to the static _ran, so its text
 * shows who ran, how often and in what order. Forget empties it before each test, since a static
 * field would carry letters over. The behaviour and movement tests instead step the host, run a
 * system by hand and read the state it leaves.
 */
namespace Streetlore.Tests;

public class SystemRules : GameTest
{
    static string _ran = "";

    class sA : ECS_Systems { public override void Excute() => _ran += "A"; }
    /// <summary>
    /// Derives from sA so that the group test can tell a match by exact type from one that takes in
    /// subclasses.
    /// </summary>
    sealed class sB : sA { public override void Excute() => _ran += "B"; }
    sealed class sFails : ECS_Systems { public override void Excute() => throw new InvalidOperationException("oops"); }

    [SetUp] public void Forget() => _ran = "";

    [Test]
    public void GroupsRunInTheirOrder()
    {
        var (inner, group) = (new SystemsGroup(), new SystemsGroup());
        inner.AddSystem<sFails>();
        inner.AddSystem<sB>();
        group.AddSystem<sA>();
        group.AddNonDuplicateSystem<sA>();
        // The inner group runs as one entry, so a pass is A, the failure, B, then A again; the
        // refused duplicate adds no letter.
        group.AddSystemsGroup(inner);
        group.AddSystem<sA>();
        group.Excute();
        Assert.That(_ran, Is.EqualTo("ABA"), "whoever fails is passed over");
        ExpectErrors("sFails failed");
        group.AddSystem<sB>();
        // Both sA entries must go at once; with the inner group gone too, the second pass adds a
        // single B to "ABA".
        group.RemoveSystem(typeof(sA));
        group.RemoveSystem(typeof(SystemsGroup));
        group.Excute();
        Assert.That((_ran, group.ContainSystem(typeof(sA))), Is.EqualTo(("ABAB", false)), "its kin stays");
    }

    sealed class flagWord : ECS_Signal { public string word = ""; }

    sealed class sHears : SignalSystem<flagWord>
    {
        protected override void Hear(flagWord signal) => _ran += signal.word != "" ? signal.word : throw new InvalidOperationException("oops");
    }

    [Test]
    public void ASignalIsHeardOnceWhateverComesOfIt()
    {
        var group = new SystemsGroup();
        group.AddSystem<sHears>();
        // The empty word makes Hear throw between two good signals, so "AB" shows that B is still
        // heard and that the second pass repeats neither.
        foreach (var word in (string[])["A", "", "B"]) Pool.AddEntity("word").AddComponent<flagWord>().word = word;
        group.Excute();
        group.Excute();
        Assert.That(_ran, Is.EqualTo("AB"));
        ExpectErrors("sHears failed");
    }

    /// <summary>
    /// Time adds up and each run takes one step off: 0.12 runs twice and leaves 0.02, then 0.04
    /// more makes 0.06, which runs once and leaves 0.01. With step 0 each call runs once and
    /// nothing is saved or counted.
    /// </summary>
    [TestCase(0.05f, "0.12", "AA", 0.02f)]
    [TestCase(0.05f, "0.05", "", 0.05f)]                    // strictly more than a step
    [TestCase(0f, "0.3 0.3", "AA", 0f)]
    [TestCase(0.05f, "0.12 0.04", "AAA", 0.01f)]
    public void TimersRunWhatIsDue(float step, string deltas, string ran, float left)
    {
        var group = new SystemsGroup();
        group.AddSystem<sA>();
        group.SetTimer(step);
        foreach (var delta in deltas.Split(' ')) group.UpdateCall(float.Parse(delta, System.Globalization.CultureInfo.InvariantCulture));
        Assert.That((_ran, group.step), Is.EqualTo((ran, step > 0 ? ran.Length : 0)));
        Assert.That(group.lastExcuteTime, Is.EqualTo(left).Within(1e-5));
    }

    [Test]
    public void ARefusedStepWaits()
    {
        var group = new SystemsGroup();
        group.AddSystem<sA>();
        Assert.That((group.UpdateCall(1, () => false), group.lastExcuteTime), Is.EqualTo((false, 0f)),
            "without a step there is nothing to save up");
        group.SetTimer(0.05f);
        // The delay is paid off first: 0.14 less 0.1 is 0.04, under a step. Another 0.02 makes a
        // run due; refusing it returns false but keeps the time, so a call with 0 can still run
        // it.
        group.DelayTimer(0.1f);
        Assert.That((group.UpdateCall(0.14f, () => false), _ran), Is.EqualTo((true, "")), "nothing was due");
        Assert.That(group.UpdateCall(0.02f, () => false), Is.False);
        Assert.That((group.UpdateCall(0, () => true), _ran), Is.EqualTo((true, "A")));
    }

    sealed class Lantern : MonoUpdater
    {
        public float lit;
        public override void OnUpdate(float dt) => lit += dt;
    }

    [Test]
    public void BehavioursRunWithTheSystems()
    {
        var lantern = new SceneObject("lantern").Add<Lantern>();
        var system = new sMonoUpdate();
        game.host.Step(0.5f);
        system.Excute();
        lantern.enabled = false;
        system.Excute();
        Assert.That(lantern.lit, Is.EqualTo(0.5f), "only while it is switched on");
        lantern.owner.Destroy();
        game.host.Step();
        Assert.That(Pool.GetEntityWithComponent(typeof(cMonoUpdate)), Is.Empty);
    }

    [Test]
    public void MovesFollowTheirDirection()
    {
        var ball = Pool.AddEntity("ball");
        var thing = ball.AddComponent<cObject>().sceneObject = new SceneObject("ball");
        var move = ball.AddComponent<cMove>();
        (move.cT, move.cG, move.moveSpeed) = (ball.AddComponent<cTransform>(), ball.AccessComponent<cObject>()!, 10);
        move.moveDir.ForceIntSet(1000, 0, 0);
        ball.Hide<cMove>();
        // This run must pass over the hidden cMove: the two after UnHide move 0.5 each and reach
        // 1, where three would reach 1.5.
        new sMove().Excute();
        ball.UnHide<cMove>();
        new sMove().Excute();
        new sMove().Excute();
        Assert.That((move.cT.position.x, move.lastPosition.x, move.movedDistance), Is.EqualTo((1f, 0.5f, 0.5f)));
        for (var i = 0; i < 60; i++)
        {
            game.host.Step();
            new sSmoothMove().Excute();
        }
        Assert.That(thing.worldPosition.X, Is.EqualTo(1).Within(0.001), "what is seen glides there");
        Pool.ReleaseEntity(ball);
        game.host.Step();
        Assert.That(thing.IsAlive(), Is.False);
    }
}
