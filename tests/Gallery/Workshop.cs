/*
 * Runs a small playground on the entity systems. FirstFrame wires the buttons and crates and then
 * starts the core; sPutBalls makes an entity for each ball, sTurnBack turns back those beyond the
 * edge, and sRoll spins the balls to match their speed. sTurnBack and Frame raise the static
 * counters, which Frame shows as rates about once a second and then clears.
 */
using System.Globalization;
using System.Numerics;

namespace Streetlore.Gallery;

/// <summary>
/// Keeps the scene of its name: balls that systems roll, crates that tell what a finger does to them, a pane that keeps
/// fingers away, and a day that can be hurried.
/// </summary>
sealed class Workshop : VogECS_Core
{
    /// <summary>
    /// Static, so that the nested sTurnBack can count its runs without holding a Workshop.
    /// </summary>
    static int _ticks, _frames;
    float _since;
    /// <summary>
    /// Presses of pause not yet answered by resume; after two pauses the label reads 2, and it
    /// takes two resumes to empty it.
    /// </summary>
    int _pauses;
    bool _isSilent;

    protected override void FirstFrame()
    {
        if (!TimeService.HasInstance) owner.Add<TimeService>();
        if (!SoundManager.HasInstance) owner.Add<SoundManager>();
        On("pause", () => { _pauses++; CallToPauseGameLogic(); });
        // The count stops at 0. Otherwise a resume too many would leave -1, and the next pause
        // would show nothing.
        On("resume", () => { _pauses = Math.Max(0, _pauses - 1); ResumeFromPauseGame(); });
        On("hurry", HurryOn);
        On("frames", () => Host.Current.frameRate = Host.Current.frameRate == 60 ? 30 : 60);
        On("music", () => { if (!_isSilent) SoundManager.PauseBgm(); else SoundManager.ResumeBgm(); _isSilent = !_isSilent; });
        foreach (var crate in owner.Find("crates")!.children) Answer(crate);
        SoundManager.PlayMapBgm();
        CoreStart();
    }

    static SceneObject Part(string name) => Canvas.Main!.owner.Find(name)!;
    static void On(string button, Action call) => Part(button).AddAndGetComponent<Button>().onClick.Add(call);

    protected override void Frame()
    {
        _frames++;
        // Gathers time until a whole second is full. The counts are then divided by the time that
        // really went by, so 66 frames in 1.1 seconds read 60/s.
        if ((_since += Host.Current.delta) < 1) return;
        void Show(string name, string text) => Part(name).Find("text")!.Get<Text>()!.text = text;
        Show("pace", $"{_ticks / _since:0}/s");
        Show("frames", $"{_frames / _since:0}/s");
        Show("clock", TimeService.Now.ToString("HH:mm", CultureInfo.InvariantCulture));
        Part("pause").Find("text")!.Get<Text>()!.text = _pauses > 0 ? _pauses.ToString() : "";
        (_since, _ticks, _frames) = (0, 0, 0);
    }

    /// <summary>To the last second of this time of the day.</summary>
    static void HurryOn()
    {
        // The end of the period is counted from midnight. An endHour of 24 with minute 0 is
        // already tomorrow, so one second is taken off to give 23:59:59; an end of 17:59 gets 59
        // seconds more and becomes 17:59:59. The eight hours come on top of that.
        var sky = SkyBallColorControl.Instance;
        var period = sky.timeColor[sky.currentSkyColorIndex];
        var end = DateTime.Today.AddHours(period.endHour).AddMinutes(period.endMinute);
        TimeService.Instance.Setup(new() { now = end.AddHours(8).AddSeconds(period.endHour == 24 ? -1 : 59).ToString("s", CultureInfo.InvariantCulture) });
    }

    // ---- crates

    static void Answer(SceneObject crate)
    {
        crate.SetLayer((int)Layer.React);                   // its lid as well: what lies on this layer is outlined
        var react = crate.Add<ClickReactObject>();
        // Taken once, before any touch. The jump and the growth start from these values and not
        // from the current ones, so quick repeated clicks don't shift the crate and a long press
        // doesn't multiply its own result.
        var (home, size) = (crate.position, crate.scale);
        react.OnTouchBegan += _ => Material.Of(crate).shine = 0.35f;
        // Undoes both the shine of the touch and the growth of a long press.
        react.OnTouchEnded += _ => (Material.Of(crate).shine, crate.scale) = (0, size);
        react.OnClick += _ => Tween.Run(crate, 0.6f, t => crate.position = home with { Y = MathVog.Parabola(t, 0.9f) }, Ease.Linear);
        // Growth follows the time beyond tapTime: 1 more gives 1.2 times the size, and from 1.25
        // on it stays at 1.25 times.
        react.OnLongPress += touch => crate.scale = size * (1 + MathF.Min(0.25f, (touch.touchTime - GenericTouch.tapTime) * 0.2f));
        react.OnDrag += touch => crate.angles += new Vector3(0, -touch.deltaPosition.X * 0.8f, 0);
    }

    // ---- balls

    public override void SetSetupSystem() { base.SetSetupSystem(); SetupSystem.AddSystem<sPutBalls>(); }

    public override void SetLogicSystem()
    {
        base.SetLogicSystem();
        LogicSystem.AddSystem<sTurnBack>();
        LogicSystem.AddSystem<sMove>();
    }

    public override void SetFpsSystem()
    {
        base.SetFpsSystem();
        FpsSystem.AddSystem<sSmoothMove>();
        FpsSystem.AddSystem<sRoll>();
    }

    sealed class sPutBalls : ECS_Systems
    {
        public override void Excute()
        {
            // Speeds rise with the index: 1.2, 1.7, 2.2 and so on, so that the balls don't move in
            // step.
            foreach (var (i, ball) in Instance.owner.Find("balls")!.children.Index())
            {
                var entity = Pool.AddEntity(ball.name);
                var move = entity.AddComponent<cMove>();
                (move.cT, move.cG, move.moveSpeed) = (entity.AddComponent<cTransform>(), entity.AddComponent<cObject>(), 1.2f + i * 0.5f);
                move.cG.sceneObject = ball;
                move.cT.position.Set(ball.worldPosition);
                // Even balls set out towards positive x, odd ones towards negative x.
                move.moveDir.ForceIntSet(i % 2 == 0 ? 1000 : -1000, 0, 0);
            }
        }
    }

    sealed class sTurnBack : ECS_Systems
    {
        const float Edge = 2.2f;

        public override void Excute()
        {
            _ticks++;
            // The product is positive only while a ball is heading outwards. At x 2.3 it is turned
            // once; if it is still at 2.3 on the next run, the product is negative and it is left
            // alone. Without this test it would flip on every run and stay stuck at the edge.
            foreach (var move in Pool.Each<cMove>())
                if (MathF.Abs(move.cT.position.x) > Edge && move.cT.position.x * move.moveDir.x > 0) move.moveDir.Scale(-1);
        }
    }

    sealed class sRoll : ECS_Systems
    {
        const float Radius = 0.09f;

        public override void Excute()
        {
            // A ball that rolls without slipping turns by distance / radius, here put into
            // degrees: 0.09 of way at scale 1 is one radian, about 57.3 degrees. The scale widens
            // the radius, so bigger balls turn more slowly.
            foreach (var move in Pool.Each<cMove>())
                move.cG.sceneObject!.angles -= new Vector3(0, 0, move.smoothVelocity.X * Host.Current.delta * 180 / (MathF.PI * Radius * move.cG.sceneObject.scale.X));
        }
    }
}
