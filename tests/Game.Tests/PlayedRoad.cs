using System.Numerics;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>Plays as somebody would, against the game's own server. An error that nobody expected, of the game or of the server, fails the test.</summary>
public abstract class PlayedRoad
{
    string _folder = null!;
    /// <summary>Set to a folder, the test leaves pictures of its way there.</summary>
    internal static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>A game without a window takes no time for its films: the server's clock keeps up.</summary>
    protected const int Haste = 20;

    protected readonly List<string> _failures = [];
    ServerOptions _options = null!;
    GameServer _server = null!;                             // opens with the first test, so that a process which has none of them need not wait
    protected Headless game = null!;

    [SetUp]
    public async Task Open()
    {
        Log.Errors.Clear();
        if (_server is not null) return;
        _folder = Directory.CreateTempSubdirectory("streetlore-road-").FullName;
        Environment.SetEnvironmentVariable("STREETLORE_DATA", _folder);
        Log.isQuiet = true;
        var opened = DeviceClock.UtcNow;
        _options = new()
        {
            seed = 4,
            log = _failures.Add,
            now = () => opened + (DeviceClock.UtcNow - opened) * Haste,
            data = KeepsBooks ? Path.Combine(_folder, "server") : null,
        };
        _server = await GameServer.Start(_options);
        ApiService.overrideApuUrl = _server.address;
    }

    [TearDown]
    public void NothingWentWrong()
    {
        string[] told = [.. Log.Errors, .. _failures];
        _failures.Clear();
        Assert.That(told, Is.Empty);
    }

    /// <summary>Whether the server's books lie on the disk, so that it can start again.</summary>
    protected virtual bool KeepsBooks => false;

    /// <summary>Under the same address, with what it had written.</summary>
    protected async Task RestartServer()
    {
        await _server.DisposeAsync();
        _server = await GameServer.Start(_options with { port = new Uri(_server.address).Port });
    }

    [OneTimeTearDown]
    public async Task Close()
    {
        if (_server is null) return;
        ApiService.overrideApuUrl = "";
        ApiService.SetAccessToken(null, null);
        await _server.DisposeAsync();
        Directory.Delete(_folder, recursive: true);
    }

    /// <summary>The words of advice that a page greets with.</summary>
    protected void ReadTip()
    {
        game.Step(0.5f);
        for (; TipsUI.HasInstance && TipsUI.Instance.isActive; game.Step(0.4f)) TipsUI.Instance.OnPressClose();
        game.Step(0.5f);
    }

    /// <summary>What a finger can press right now.</summary>
    protected List<SceneObject> Buttons() => Reachable<Button>(button => button.interactable);

    protected List<SceneObject> Reachable<T>(Func<T, bool> isReady) where T : Behaviour
    {
        List<SceneObject> found = [];
        void Search(SceneObject thing)
        {
            if (!thing.isActive) return;
            if (thing.Get<T>() is { isOn: true } part && isReady(part) && thing.rect is { width: > 0 } place && IsInside(place.OnScreen(0.5f, 0.5f)) && game.IsReachable(thing)) found.Add(thing);
            foreach (var child in thing.children) Search(child);
        }
        foreach (var root in game.host.roots.ToArray()) Search(root);
        return found;
    }

    bool IsInside(Vector2 point) => point.X > 0 && point.Y > 0 && point.X < game.host.device.size.X && point.Y < game.host.device.size.Y;

    protected void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    /// <summary>A game in an empty scene, with somebody in it who has just arrived.</summary>
    protected Headless Begin(LocalizationService.LanguageType language)
    {
        LocalizationService.SetLanguage(language);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        mAdventureData.ClearCurrentAdventureData();         // the last game may have ended in the middle of an adventure
        ViewModel.startAdventureFromScene = "";
        game = new Headless();
        DeepLinkService.Init();
        Game.Open("EmptyScene");
        game.Run(Arrive);
        return game;
    }

    /// <summary>Signed in as somebody new, with the world's data at hand.</summary>
    protected static async Task Arrive()
    {
        var model = ViewModel.Instance;
        StorageService.SetLanguage(LocalizationService.lang.ToString());        // else the server's would count
        model.HandleGameConfigs(await ApiService.GetGameConfigs());
        (model.tutorials, model.newTutorials) = ([], []);   // nobody shows this one around
        AppConfig.Setup(await ApiService.GetAppConfigs());
        model.HandleAuthData(await ApiService.Register(null, null, null), true, true);
        model.HandleAuthData(await ApiService.CreatePlayer("Sunny", true, null), false, true);
        model.tutorials.Clear();                            // lessons would lie over what a road taps
        DataCollection.Set(await ApiService.GetGameData(""));
    }

    /// <summary>What one has by then, and what of it lies in the first row of the hotbar: the third is in the hand.</summary>
    protected async Task Pack(string stage, params string[] row)
    {
        await _server.Equip(ViewModel.Instance.player!.playerID!, stage);
        ViewModel.Instance.HandleAuthData(await ApiService.GetPlayer(), false, true);
        foreach (var (i, item) in row.Index()) ViewModel.Instance.SetHotbar(i, 0, "item-" + item, false);
    }

    protected async Task Enter(string stage)
    {
        await _server.Equip(ViewModel.Instance.player!.playerID!, stage);
        Common.GoToAdventureScene(await ApiService.StartQrStage("stage-" + stage, "scene-" + stage));
    }

    /// <summary>By its report alone.</summary>
    protected async Task ReportAWin(string stage, int health = 100, PlayerAction.ActionType goal = PlayerAction.ActionType.CompleteKillTargetMonster)
    {
        await _server.Equip(ViewModel.Instance.player!.playerID!, stage);
        var adventure = await ApiService.StartQrStage("stage-" + stage, "scene-" + stage);
        await Task.Delay(200);                              // the server's clock runs faster, and nobody wins at once
        PlayerActionReport won = new()
        {
            actions = [new() { type = goal },
                new() { type = PlayerAction.ActionType.EndGamePlayerStatus, playerRemainHp = health }],
            sCk = new(),
        };
        await ApiService.EndGame(won, adventure.key, adventure.scene!.adventureTypeID, adventure.stringData, 0, null, null, null);
    }

    /// <summary>Somebody's hand and eye. Without one, the test's own never errs.</summary>
    /// <param name="Spread">Degrees by which two of three aims are off at most.</param>
    /// <param name="Late">Seconds from seeing to doing.</param>
    /// <param name="ShortRest">Seconds of looking at it all before the next press, at least.</param>
    /// <param name="LongRest">And at most.</param>
    protected sealed record Hand(string Name, float Spread, float Late, float ShortRest = 0, float LongRest = 0)
    {
        public Random Dice { get; init; } = new(0);

        public float Pause() => ShortRest + Dice.NextSingle() * (LongRest - ShortRest);

        public float Error() => Spread * MathF.Sqrt(-2 * MathF.Log(1 - Dice.NextSingle())) * MathF.Cos(2 * MathF.PI * Dice.NextSingle());
    }

    protected Hand? hand;

    protected static Vector3 AnglesTo(Vector3 at)
    {
        var way = at - AdventurePlayerCameraController.Instance.eye.worldPosition;
        return new(-MathF.Atan2(way.Y, new Vector2(way.X, way.Z).Length()) * 180 / MathF.PI, MathF.Atan2(way.X, way.Z) * 180 / MathF.PI, 0);
    }

    /// <summary>Nobody looks behind in no time.</summary>
    protected void Turn(Vector3 at)
    {
        const float DegreesPerSecond = 200;
        var look = AdventurePlayerCameraController.Instance;
        var wanted = AnglesTo(at);
        var way = MathF.Abs(MathF.IEEERemainder(wanted.Y - look.targetRotation.Y, 360)) + MathF.Abs(wanted.X - look.targetRotation.X);
        look.SetLockingDirection(wanted);
        game.Step(way / DegreesPerSecond);
    }

    protected void Aim(Vector3 at)
    {
        var look = AdventurePlayerCameraController.Instance;
        if (hand is not null) Turn(at);
        look.SetLockingDirection(AnglesTo(at) + (hand is null ? default : new Vector3(hand.Error(), hand.Error(), 0)));
        look.eye.angles = look.targetRotation;              // nobody waits for the eye to get there
        game.Step(0.1f);
    }

    protected static Vector3 PlaceOf(cPropPart part) => part.Present.partCollider!.bounds.middle;

    /// <summary>Throws what the hand holds, as high as the line would show.</summary>
    protected void ThrowAt(Vector3 target)
    {
        const float Speed = 12.5f, Lift = 0.3f;
        var eye = AdventurePlayerCameraController.Instance.eye.worldPosition;
        var way = target - eye;
        var (far, time) = (new Vector2(way.X, way.Z).Length(), new Vector2(way.X, way.Z).Length() / Speed);
        Aim(eye + way with { Y = way.Y + 4.9f * time * time - Lift * far });
        game.Tap(BattleUI.Instance.battleControl.GetCurrentSlot().owner);
        game.Step(0.9f);
    }

    // ---- shots, with what the hand holds

    protected void Shoot(Vector3 at)
    {
        AimShot(at);
        game.Tap(BattleUI.Instance.battleControl.GetCurrentSlot().owner);
    }

    protected void AimShot(Vector3 at)
    {
        Aim(at);
        var look = AdventurePlayerCameraController.Instance;
        var above = MathF.Asin(AdventureAction.AimThrough(new(0.5f, 0.56f)).direction.Y) - MathF.Asin(look.eye.forward.Y);  // shots leave a little above the middle of the view
        look.SetLockingDirection(look.targetRotation + new Vector3(above * 180 / MathF.PI, 0, 0));
        look.eye.angles = look.targetRotation;
    }

    /// <summary>Aims at where something will be.</summary>
    protected void ShootMoving(SceneObject thing, Vector3 offset = default)
    {
        var before = thing.worldPosition;
        game.Step(0.1f);
        if (!thing.IsAlive()) return;
        var (now, eye) = (thing.worldPosition, AdventurePlayerCameraController.Instance.eye.worldPosition);
        Shoot(now + offset + (now - before) * 10 * (0.15f + Vector3.Distance(now, eye) / 20));
    }

    /// <summary>Takes an item of the hotbar into the hand.</summary>
    protected void TakeInHand(string item)
    {
        var bar = BattleUI.Instance.battleControl;
        if (bar.GetCurrentSlot().item?.itemName == item || bar.rows.SelectMany(row => row.slots).FirstOrDefault(slot => slot.item?.itemName == item) is not { } slot) return;
        game.Tap(slot.owner);
        game.Step(0.4f);
    }
}
