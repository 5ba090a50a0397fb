using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What moves by clips, timelines and curves, written in templates as artists do.</summary>
public class MotionRules
{
    Headless _game = null!;
    TestContent _content = null!;

    [SetUp] public void Start() { Log.Errors.Clear(); (_game, _content) = (new(), new()); }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        _content.Dispose();
        Assert.That(Log.Errors, Is.Empty);
    }

    public sealed class Notes : Behaviour
    {
        public string text = "";
        public void Note(string word) => text += word + " ";
    }

    const string Chest = """
        <object>
          <Notes/>
          <Animator start="idle">
            <clips name="idle" seconds="1" loop="true" back="true"><tracks target="body" scaleTo="1 1.1 1"/></clips>
            <clips name="open" seconds="0.5">
              <tracks target="lid" rotTo="-100 0 0"/>
              <tracks target="gold" active="true" at="0.25"/>
              <events at="0.25" call="Note(creak)"/>
            </clips>
            <clips name="shake" seconds="0.2"><tracks target="body" from="0.1 0 0"/><tracks target="lid" rotTo="-20 0 0"/></clips>
            <clips name="walk" seconds="0.5" loop="true" speedBy="pace"><tracks target="body" to="0 1 0"/><events at="0.1" call="Note(step)"/></clips>
            <ways to="walk" when="Move, pace > 0.5"/>
            <ways from="walk" to="idle" when="!Move"/>
            <ways from="shake" to="idle"/>
          </Animator>
          <object id="body" pos="0 0 0"/>
          <object id="lid" pos="0 0.5 -0.3"/>
          <object id="gold" active="false"/>
        </object>
        """;

    (SceneObject, Animator) Make(string template)
    {
        var made = _content.Write(template).Make();
        return (made, made.Get<Animator>()!);
    }

    [Test]
    public void AClipMovesPartsCallsAndStaysAtItsEnd()
    {
        var (chest, animator) = Make(Chest);
        _game.Step(0.5f);
        animator.SetTrigger("open");
        _game.Step(0.2f);
        Assert.That((animator.state, chest.Find("gold")!.active), Is.EqualTo(("open", false)));
        _game.Step(1);
        var lid = chest.Find("lid")!;
        Assert.That((lid.angles.X, lid.position, chest.Find("gold")!.active, chest.Get<Notes>()!.text), Is.EqualTo((-100f, new Vector3(0, 0.5f, -0.3f), true, "creak ")));
        Assert.That(animator.normalizedTime, Is.GreaterThan(2), "it grows on, so that others can wait for the end");
        Assert.That(chest.Find("body")!.scale.Y, Is.EqualTo(1), "what the last state moved round and round has come to rest");
    }

    [Test]
    public void TriggersWaitForTheirWayAndAreUsedOnce()
    {
        var (_, animator) = Make("""
            <object><Animator start="sit">
              <clips name="sit"/><clips name="stand"/><clips name="jump" seconds="0.3"/>
              <ways from="sit" to="stand" when="up"/><ways from="stand" to="jump" when="hop"/><ways from="jump" to="stand"/>
            </Animator></object>
            """);
        animator.SetTrigger("hop");                         // nobody takes it while it sits
        _game.Step(0.5f);
        Assert.That(animator.state, Is.EqualTo("sit"));
        animator.SetTrigger("up");
        _game.host.Step();
        Assert.That(animator.state, Is.EqualTo("jump"), "through the one to the other in one frame");
        _game.Step(2);
        Assert.That(animator.state, Is.EqualTo("stand"), "it jumps once");

        animator.SetTrigger("hop");
        animator.ResetTrigger("hop");
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("stand"));
        animator.speed = 0;
        animator.SetTrigger("hop");
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("stand"), "frozen");
        animator.speed = 1;
        _game.host.Step();
        Assert.That(animator.state, Is.EqualTo("jump"), "and on");
    }

    [Test]
    public void NumbersAndSwitchesOpenWays()
    {
        var (chest, animator) = Make(Chest);
        animator.SetBool("Move", true);
        animator.SetNumber("pace", 0.5f);
        _game.Step(0.1f);
        Assert.That(animator.state, Is.EqualTo("idle"));
        animator.SetNumber("pace", 2);
        _game.Step(1);
        Assert.That((animator.state, chest.Get<Notes>()!.text), Is.EqualTo(("walk", "step step step step ")), "twice as fast");
        animator.SetBool("Move", false);
        _game.Step(0.5f);
        Assert.That((animator.state, chest.Find("body")!.position), Is.EqualTo(("idle", Vector3.Zero)));
    }

    [Test]
    public void WhoIsSwitchedOnAgainBeginsAfresh()
    {
        var (chest, animator) = Make(Chest);
        animator.SetTrigger("open");
        _game.Step(1);
        chest.position = new(3, 0, 0);
        animator.SetTrigger("shake");
        chest.SetActive(false);
        chest.SetActive(true);
        _game.Step(0.1f);
        Assert.That((animator.state, chest.Find("lid")!.angles.X, chest.Find("gold")!.active, chest.position.X), Is.EqualTo(("idle", 0f, false, 3f)));
    }
}
