/*
 * Checks how a prop answers the words sent to it: points, saved stages, timers, counters,
 * movement, broadcasts and timelines. The base class builds a fresh prop, part and scene before
 * each test. React hangs a reaction on the prop's scene object under a trigger word, and Say sends
 * such a word and runs the system that delivers it. The tests then look at what is left behind,
 * often the scene's score or the last message handed to the part. A reaction must be hung up
 * before its word is said, and effects that take time need a game.Step afterwards.
 */
using System.Globalization;
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>A prop with one part, and the systems that carry its words.</summary>
public abstract class PropTest : GameTest
{
    protected cProp prop = null!;
    protected cPropPart part = null!;
    protected SceneObject thing = null!;

    [SetUp]
    public void MakeProp()
    {
        // The record of stages and dates is static and outlives a single test, so it is set up
        // before anything else; a test that expects "Stage0" or an unknown date relies on this.
        PlayerStageRecord.InitActionRecord();
        thing = new("Box");
        (prop, part) = Place(thing, "Box", "Lid");
        // Gain and the score tests reach this component through cAdventureScene.Instance, not
        // through a field, so it has to exist before the first word is said.
        Pool.AddEntity("Scene").AddComponent<cAdventureScene>().score = 0;
    }

    /// <summary>
    /// Wires prop, set and part together by hand. The lists start empty and the blueprint gets a
    /// blank propData, so that reactions meet objects and not nulls. GetOrAdd lets a thing that
    /// already has a PropPart keep it.
    /// </summary>
    protected static (cProp, cPropPart) Place(SceneObject thing, string name, string key)
    {
        var prop = Pool.AddEntity("prop").AddComponent<cProp>();
        (prop.propName, prop.root, prop.partSignalReactor, prop.triggerKey, prop.propBp) = (name, thing, [], [],
            new() { propData = new() });
        var set = prop.Entity.AddComponent<cPropSet>();
        set.PropComponent = prop;
        var part = Pool.AddEntity("PropPart").AddComponent<cPropPart>();
        (part.PartKey, part.SetMother, part.Present, part.CurrentPartStatus, part.Status) = (key, set, thing.GetOrAdd<PropPart>(), new(), []);
        return (prop, part);
    }

    /// <summary>
    /// Word and settings are filled in before Add and Setup, so both see a finished reaction.
    /// Settings that Setup might read belong into fill; the returned reaction is for looking at it
    /// later or linking another one to it.
    /// </summary>
    protected T React<T>(string word, Action<T>? fill = null) where T : PropMessageReactor, new()
    {
        var reaction = new T { _reactionTriggerMessage = word };
        fill?.Invoke(reaction);
        thing.Add(reaction);
        reaction.Setup(prop, part);
        return reaction;
    }

    protected static void Run<T>() where T : ECS_Systems, new() => new T().Excute();

    /// <summary>
    /// Sending only leaves a signal; the system run right after it delivers the signal to the
    /// reactions. A test that sends signals by another way has to run the system itself.
    /// </summary>
    protected void Say(string word)
    {
        flagReactionSignalFromPropPart.Send("test", prop, word);
        Run<sReactionSignalFromPropPart>();
    }
}

/// <summary>What things do at a word of their prop.</summary>
public class PropWordRules : PropTest
{
    /// <summary>
    /// Gives the difference and not the total, so the hits of one test can be compared without
    /// adding up those before them.
    /// </summary>
    int Gain(string word)
    {
        var before = cAdventureScene.Instance.score;
        Say(word);
        return cAdventureScene.Instance.score - before;
    }

    [Test]
    public void FastHitsAreWorthMoreAndMore()
    {
        var row = React<PropMessageReactor_ComboTimeScoreDisplayCounter>("hit",
            row => (row.displayScoreTimeCount, row.comboScore, row.timerScore, row.feverTimer) = (10, 5, 3, 2));
        React<PropMessageReactor_CutComboTimeScoreDisplayCounter>("miss", cut => cut.component = row);
        // Each hit is worth 10 plus 5 for every hit in the row, plus 3 for every earlier hit while
        // the fever lasts: 10+5=15, 10+10+3=23, 10+15+6=31.
        Assert.That(new[] { Gain("hit"), Gain("hit"), Gain("hit") }, Is.EqualTo(new[] { 15, 23, 31 }));
        // Just past the fever of 2 seconds. The fourth hit loses its time bonus but keeps its
        // place in the row: 10 + 4*5 = 30. Only "miss" starts the row again at 15.
        game.Step(2.1f);
        Assert.That(Gain("hit"), Is.EqualTo(30), "the fever is over, the row goes on");
        Say("miss");
        Assert.That(Gain("hit"), Is.EqualTo(15));
    }

    /// <summary>
    /// With 15 points a loss of 20 stops at 0 and no text is shown, while 30 less 5 leaves 25 and
    /// shows "-5". A gain carries its plus sign.
    /// </summary>
    [TestCase(15, -20, 0, "")]
    [TestCase(30, -5, 25, "-5")]
    [TestCase(0, 7, 7, "+7")]
    public void PointsNeverFallBelowNothing(int score, int change, int left, string shown)
    {
        cAdventureScene.Instance.score = score;
        // The texts come from this controller, so it must be in the scene before the hit; they are
        // hung below disPlayScoreTransform, which is the thing itself here.
        new SceneObject("texts").Add(new ScoreCountTextSpawnController { go = Content.Current["props/ScoreText"] });
        React<PropMessageReactor_ScoreDisplayCounter>("hit",
            one => (one.displayScoreTimeCount, one.disPlayScoreTransform) = (change, thing));
        Say("hit");
        Assert.That((cAdventureScene.Instance.score, string.Concat(thing.children.Select(text => text.Get<ScoreCountText>()!.text.text))),
            Is.EqualTo((left, shown)));
        // The texts take themselves away again, at the latest after 2.1 seconds.
        game.Step(2.1f);
        Assert.That(thing.children, Is.Empty);
    }

    /// <summary>
    /// Five visits with an end index of 3: looping goes back to 0 after 3 and on to 1, otherwise
    /// the stage stays at 3.
    /// </summary>
    [TestCase(true, new[] { 1, 2, 3, 0, 1 })]
    [TestCase(false, new[] { 1, 2, 3, 3, 3 })]
    public void AStageRemembersItsChapter(bool loops, int[] chapters)
    {
        React<ReactionStageSave>("visit", save => (save.saveIntStr, save.endIndex, save.stageLoop) = ("chapter", 3, loops));
        React<ReactionStageLoad>("look", load => (load.loadStageStr, load.msg, load.haveStageMsg) = ("chapter", "Stage", true));
        // A look before the first visit finds nothing saved and must still answer, with stage 0.
        Say("look");
        Assert.That(part.monoMessageToPart, Is.EqualTo("Stage0"));
        foreach (var chapter in chapters)
        {
            Say("visit");
            Say("look");
            Assert.That(part.monoMessageToPart, Is.EqualTo("Stage" + chapter));
        }
    }

    [TestCase("M/d/yyyy")]
    [TestCase("dd/MM/yyyy")]
    [TestCase("yyyy年M月d日")]
    public void DatesAreReadAlikeEverywhere(string reader)
    {
        // The invariant culture itself is read-only, hence the clone, in which only the short date
        // pattern is changed.
        static CultureInfo Habit(string day)
        {
            var own = (CultureInfo)CultureInfo.InvariantCulture.Clone();
            own.DateTimeFormat.ShortDatePattern = day;
            return own;
        }
        // Day and month are both below 13, so a reader that swaps them would not fail but return 5
        // June for 6 May, and the comparison catches it.
        var (before, date) = (CultureInfo.CurrentCulture, new DateTime(2026, 5, 6, 19, 30, 0));
        try
        {
            CultureInfo.CurrentCulture = Habit("d.M.yyyy");
            PlayerStageRecord.CacheSaveDate("seen", date);
            CultureInfo.CurrentCulture = Habit(reader);
            Assert.That(PlayerStageRecord.GetCachedDate("seen", default), Is.EqualTo(date));
        }
        finally { CultureInfo.CurrentCulture = before; }
    }

    [Test]
    public void SomeWordsComeWhenTheTimeHasCome()
    {
        // The cooldown is 5 minutes: a date never saved counts as ripe, one saved just now has to
        // wait, and one 6 minutes old is ripe again.
        React<ReactionTimerLoad>("look",
            load => (load.loadTimerStr, load.successMsg, load.failMsg, load.cooldownMinute) = ("seen", "ripe", "wait", 5));
        Say("look");
        Assert.That(part.monoMessageToPart, Is.EqualTo("ripe"), "nobody has been here yet");
        PlayerStageRecord.CacheSaveDate("seen", DeviceClock.Now);
        Say("look");
        Assert.That(part.monoMessageToPart, Is.EqualTo("wait"));
        PlayerStageRecord.CacheSaveDate("seen", DeviceClock.Now.AddMinutes(-6));
        Say("look");
        Assert.That(part.monoMessageToPart, Is.EqualTo("ripe"));
    }

    [Test]
    public void ACounterTellsItsPartAndThingsMove()
    {
        React<PropMessageCounterObject>("knock", one => (one.counter, one.messageOnCountToZero) = (3, "open"));
        var target = new SceneObject("there") { position = new(2, 0, 0), angles = new(0, 90, 0) };
        // The way is 2 long and the speed 4, so a quarter of a second brings the thing 1 along.
        // After 0.75 seconds it could have gone 3, yet it must stand exactly on the target, turned
        // to its angles.
        React<PropMessageMoveObject>("knock", one => (one.targetObject, one.targetPosition, one.moveSpeed) = (thing, target, 4));
        Say("knock");
        Say("knock");
        Assert.That(part.monoMessageToPart, Is.Null);
        Say("knock");
        Assert.That(part.monoMessageToPart, Is.EqualTo("open"));
        game.Step(0.25f);
        Assert.That(thing.position.X, Is.EqualTo(1).Within(0.1));
        game.Step(0.5f);
        Assert.That((thing.position, MathF.Round(thing.angles.Y)), Is.EqualTo((target.position, 90)));
    }

    [Test]
    public void ABroadcastIsHeardInOneTick()
    {
        var told = new List<string>();
        void Listen(string word, Action then)
        {
            var one = new BroadCastMessageReaction_EngineEvent { _toReactBroadCastMessage = word };
            one.Reactions.Add(then);
            new SceneObject(word).Add(one);
        }
        Listen("first", () => { told.Add("first"); flagBroadCastMessage.Send("test", "second"); });
        Listen("second", () => told.Add("second"));
        game.host.Step();
        // Reacting comes before clearing; the other way round a word would be gone before anybody
        // heard it.
        void Tick() { Run<sReactBroadCastMessage>(); Run<sClearBroadcastMessage>(); }
        flagBroadCastMessage.Send("test", "first");
        // "second" is sent while this tick is still delivering "first". It must neither be heard
        // at once nor be lost in the clearing that follows.
        Tick();
        Assert.That(told, Is.EqualTo(new[] { "first" }));
        Tick();
        Tick();
        Assert.That(told, Is.EqualTo(new[] { "first", "second" }), "an answer is heard in the next tick, and once");
    }

    [Test]
    public void TimelinesReachPropsByTheirPoint()
    {
        new SceneObject("director").Add<TimeLineController>();
        var point = new SceneObject("PropSpawnPoint_2");
        point.Add<PropSpawnPoint>();
        // The signals below say "Box_2" for the Box that stands under PropSpawnPoint_2, so the
        // thing gets its parent before the door is set up.
        thing.SetParent(point);
        var door = thing.Add<PropPartReactToTimeline>();
        door.objects.Add(thing);
        door.Setup(part);
        var shone = 0;
        React<PropMessageCallEngineEvent>("shine", one => one.Reactions.Add(() => shone++));
        var signals = new SceneObject("signals").Add<TimelineSignalReceiveReactOnProp>();
        signals.SetAnimation("key,Box_2,open");
        signals.SetAnimation("partReaction,Box_2,shine");
        // Another number and a signal without its last field must both be passed over; if Box_1
        // were taken for this prop, shone would be 2.
        signals.SetAnimation("partReaction,Box_1,shine");
        signals.SetAnimation("partReaction,Box_2");
        Run<sReactionSignalFromPropPart>();
        Assert.That((part.monoMessageToPart, shone), Is.EqualTo(("open", 1)));
    }

    [Test]
    public void ATimelineWaitsForWhoeverTalks()
    {
        var talk = new SceneObject("talk");
        // Switched off before the speaker is added, so that it is the timeline's show that enables
        // it and thereby fires the start callback.
        talk.SetActive(false);
        var speaker = talk.Add<Speaker>();
        var line = new Timeline { playAtOnce = false, seconds = 1,
            tracks = [new() { name = "talk", target = talk, shows = [new() { from = 0.3f }] }] };
        var stage = new SceneObject("stage");
        stage.Add(line);
        stage.Add(new TimelineTrack { playableDirector = line });
        game.Step(0.8f);
        // The step goes to 0.8, but the line stops exactly where the show begins, at 0.3, and not
        // where the step would have ended.
        Assert.That((line.isPaused, line.time), Is.EqualTo((true, 0.3f)));
        // Ending the talk releases the line, which runs on from where it stood: 0.3 + 0.5 = 0.8.
        speaker.OnEventEndCallback!(speaker);
        game.Step(0.5f);
        Assert.That(line.time, Is.EqualTo(0.8f).Within(0.05));
    }

    sealed class Speaker : Behaviour, iTimelineEvent
    {
        public Action<iTimelineEvent>? OnEventStartCallback { get; set; }
        public Action<iTimelineEvent>? OnEventEndCallback { get; set; }
        public bool IsPauseWhenShow => true;
        public void Setup() { }
        protected override void Enabled() => OnEventStartCallback?.Invoke(this);
    }
}
