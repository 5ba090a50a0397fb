/*
 * Plays a scene core frame by frame and checks which of its system groups ran, and in which order.
 * The nested core adds a note to the groups it overrides, and each note writes its group's name
 * into one shared diary, between the loading progress that the core reports. Begin starts such a
 * core; Running also plays it past its start and empties the diary. A test then steps the game,
 * and Take hands over what was written since the last Take, so the order of steps and Takes
 * decides what an assertion sees.
 */
namespace Streetlore.Tests;

/// <summary>A scene from its start to its end, with scripted frames.</summary>
public class LoopRules : GameTest
{
    sealed class Core : VogECS_Core
    {
        public string diary = "";
        /// <summary>
        /// Called by the note in the setup group, so whatever it registers is known before the
        /// scene leaves its setup.
        /// </summary>
        public Action? load;

        void Run(SystemsGroup group, string name) => group.AddSystemsGroup(new Note(this, name));

        /// <summary>
        /// The base call comes first, so the note stands behind whatever that call puts into the
        /// group. The overrides below keep the same order.
        /// </summary>
        public override void SetSetupSystem() { base.SetSetupSystem(); Run(SetupSystem, "setup"); }
        public override void SetPostSetupSystem() { base.SetPostSetupSystem(); Run(PostSetupSystem, "post"); }
        public override void SetLogicSystem() { base.SetLogicSystem(); Run(LogicSystem, "L"); }
        public override void SetFpsSystem() { base.SetFpsSystem(); Run(FpsSystem, "f"); }
        public override void SetEndCoreSystem() { base.SetEndCoreSystem(); Run(EndCoreSystem, "end"); }
        public override void SetGamePauseAndResumeSystem()
        {
            base.SetGamePauseAndResumeSystem();
            Run(GamePauseSystem, "pause");
            Run(GameResumeSystem, "resume");
        }

        /// <summary>
        /// The invariant culture keeps the point in "0.5" on a machine that would write a comma.
        /// Two places at most are shown, so 0.99 stays "0.99" and 1 is plain "1".
        /// </summary>
        public override void UpdateLoadingProgressPresent(float progress) => diary += FormattableString.Invariant($"{progress:0.##} ");

        sealed class Note(Core core, string name) : SystemsGroup
        {
            public override void Excute()
            {
                core.diary += name + " ";
                if (name == "setup") core.load?.Invoke();
            }
        }

        public string Take()
        {
            // Trimming takes off the space after the last entry, so that a Split on spaces yields
            // no empty name at the end.
            var taken = diary.Trim();
            diary = "";
            return taken;
        }
    }

    Core Begin(Action? load = null)
    {
        var core = new SceneObject("core").Add<Core>();
        // Has to be set before the setup group runs, as its note reads the field just once, at
        // that moment.
        core.load = load;
        core.CoreStart();
        return core;
    }

    Core Running()
    {
        var core = Begin();
        game.Step(0.1f);
        core.Take();
        return core;
    }

    [Test]
    public void AStartTakesItsFrames()
    {
        var core = Begin();
        var frames = new List<string>();
        for (var i = 0; i < 4; i++)
        {
            // Taken before the step: the first entry is what CoreStart wrote by itself, which is
            // nothing, and entry i belongs to frame i. What the fourth step writes is not looked
            // at.
            frames.Add(core.Take());
            game.host.Step();
        }
        Assert.That(frames, Is.EqualTo(new[] { "", "setup 1", "post", "f" }));
        core.CoreStart();
        game.Step(0.1f);
        Assert.That(core.diary, Does.Not.Contain("setup"), "started again, it keeps its scene");
    }

    [Test]
    public void TheSceneWaitsForWhatItLoads()
    {
        Assets.Gate = address => address == "tree" ? true : throw new IOException("gone");
        var core = Begin(() =>
        {
            // Two kinds of waiting: WaitFor follows a handle that ends by itself, RectLoading is
            // over only once ReportLoadComplete is called.
            VogECS_Core.Instance.WaitFor(Scenes.Instantiate("tree"));
            VogECS_Core.Instance.RectLoading();
        });
        game.Step(0.1f);
        Assert.That(core.Take(), Does.StartWith("setup 0.5 0.99 0.99"), "a load without a handle holds the start, not the bar");
        core.ReportLoadComplete();
        game.host.Step();
        Assert.That(core.Take(), Is.EqualTo("0.99 1"));

        // Both loads go through the one VogECS_Core.Instance, so the first core is gone before the
        // second begins.
        core.owner.Destroy();
        game.host.Step();
        core = Begin(() => VogECS_Core.Instance.WaitFor(Scenes.Instantiate("lost")));
        game.Step(0.2f);
        // The gate throws for "lost", and still the bar reaches 1 and the post group runs.
        Assert.That(core.Take(), Does.Contain("1 post"), "what cannot be loaded keeps nobody waiting");
    }

    [TestCase(60, 20)]
    [TestCase(30, 20)]
    [TestCase(10, 10)]                                      // at most one tick a frame: no burst of work after a slow one
    public void LogicKeepsItsPace(int frameRate, int ticks)
    {
        var core = Running();
        for (var i = 0; i < frameRate * 4; i++) game.host.Step(1f / frameRate);
        var ran = core.Take().Split(' ');
        Assert.That(ran.Count(name => name == "f"), Is.EqualTo(frameRate * 4));
        // Four seconds are played. At 60 frames a second that is 240 times "f" and about 80 times
        // "L"; at 10 frames both come to about 40. The one tick of tolerance is for where the last
        // one falls.
        Assert.That(ran.Count(name => name == "L"), Is.EqualTo(ticks * 4).Within(1));
    }

    [Test]
    public void NobodyPlaysInAWindowThatIsPutAway()
    {
        var core = Running();
        Device.Current.SetPaused(true);
        game.Step(0.2f);
        Assert.That(core.Take(), Is.EqualTo("pause"));
        Device.Current.SetPaused(false);
        game.Step(0.2f);
        Assert.That(core.Take(), Does.StartWith("resume f"));
    }

    [Test]
    public void PausesAreCounted()
    {
        var core = Running();
        VogECS_Core.CallToPauseGameLogic();
        VogECS_Core.CallToPauseGameLogic();
        VogECS_Core.ResumeFromPauseGame();
        game.Step(0.2f);
        // Two pauses less one resume leave one, so the scene still rests, and the second pause has
        // written nothing. The tuple reads isPause before Take empties the diary.
        Assert.That((core.isPause, core.Take()), Is.EqualTo((true, "pause")));
        VogECS_Core.ResumeFromPauseGame();
        VogECS_Core.ResumeFromPauseGame();
        // No frame is stepped here: the groups for pause and resume run within the call itself.
        Assert.That((core.isPause, core.Take()), Is.EqualTo((false, "resume resume")));
        VogECS_Core.CallToPauseGameLogic();
        Assert.That((core.isPause, core.Take()), Is.EqualTo((true, "pause")), "one resume too many is forgotten");
        VogECS_Core.CallToPauseGameLogic();
        // Two pauses are open, and one forced resume ends both.
        VogECS_Core.ForceResumeFromPauseGame();
        Assert.That((core.isPause, core.Take()), Is.EqualTo((false, "resume")));
        VogECS_Core.CallToPauseGameLogic();
        VogECS_Core.CallToEndGame();
        game.Step(0.2f);
        Assert.That(core.Take(), Is.EqualTo("pause end"), "a scene can end while it rests");
    }

    [Test]
    public void NobodyNeedsToKnowWhetherAGameRuns()
    {
        // No core exists here, so these static calls must neither throw nor bring one into being.
        VogECS_Core.CallToPauseGameLogic();
        VogECS_Core.ResumeFromPauseGame();
        VogECS_Core.CallToEndGame();
        VogECS_Core.OnEndGameCallBack();
        Assert.That(VogECS_Core.HasInstance, Is.False);
    }
}
