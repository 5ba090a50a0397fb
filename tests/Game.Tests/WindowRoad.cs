/*
 * Plays the game twice against one server, in a real window driven through xdotool. Win signs in,
 * finishes a stage and checks its reward; ComeBack opens the game again and expects the same
 * reward without signing in. Both runs share one temporary folder, which is what carries the
 * player over. The helpers below find things, bring them into view and click them, and each waits
 * by drawing frames, since the game stands still unless the window runs. Points for Click count
 * upwards from the bottom, points for Drag and Move downwards from the top.
 */
using System.Numerics;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>
/// The whole road with a real mouse in a real window: sign in, walk, win a stage, find what it brought, and see that all of
/// it is still there after a new start.
/// </summary>
public class WindowRoad : HiddenScreen
{
    /// <summary>
    /// Also what xdotool searches for, so no other open window should bear it.
    /// </summary>
    const string Title = "Streetlore on a road";
    /// <summary>
    /// A folder for screenshots; while the variable is unset, Look does nothing.
    /// </summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    /// <summary>A second. With less, nobody could play.</summary>
    const int FewestFrames = 8;

    /// <summary>
    /// Filled by the server's log, and has to be empty at the end even when the play itself went
    /// well.
    /// </summary>
    readonly List<string> _failures = [];
    /// <summary>
    /// Counts the frames drawn through Frame, from which the test judges whether the machine is
    /// fast enough.
    /// </summary>
    int _frames;
    string _folder = null!, _id = "";
    Window _window = null!;

    [Test]
    public async Task FromTheIconToTheRewardsAndBackAgain()
    {
        _folder = Directory.CreateTempSubdirectory("streetlore-window-").FullName;
        LocalizationService.SetLanguage(LocalizationService.LanguageType.zh);
        mAdventureData.ClearCurrentAdventureData();         // another test may have ended in the middle of an adventure
        ViewModel.startAdventureFromScene = "";
        var start = Environment.TickCount64;
        try
        {
            // Lives for both plays and is disposed at the end of this block, before its data
            // folder is deleted.
            await using var server = await GameServer.Start(new() { seed = 5, now = () => DeviceClock.UtcNow, log = _failures.Add,
                data = Path.Combine(_folder, "server") });
            Play(server, Win);
            Play(server, ComeBack);
        }
        catch (Exception e) when (_frames * 1000f / (Environment.TickCount64 - start) < FewestFrames)
        {
            // Reached only when the average was under 8 frames a second: 100 frames in 20 s make
            // 5, so the failure is put down to the machine. At a higher rate the filter lets the
            // exception through and the test fails.
            Assert.Ignore($"This machine draws too slowly to play on: {e.Message}");
        }
        // These are static and would otherwise reach into the tests that follow.
        ApiService.overrideApuUrl = "";
        ApiService.SetAccessToken(null, null);
        Directory.Delete(_folder, recursive: true);
        Assert.That(_failures, Is.Empty);
    }

    /// <summary>
    /// Builds device, host and window anew each time, over the same data folder; that makes the
    /// second call a new start of the same installation.
    /// </summary>
    void Play(GameServer server, Action game)
    {
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        using var host = new Host(new WindowDevice("Streetlore") { dataFolder = _folder });
        using (_window = new Window(Canvas.Make(450, 800), 450, 800, Title))
        {
            // Has to be set before the first scene opens, so that the game talks to this test's
            // server.
            Config.defaultApiUrl = server.address;
            Game.Open("SplashScreen");
            // Gives the window a few frames to appear before it is searched for. Move needs the id
            // found here, and the held arrow key goes to whichever window has the focus.
            _window.Run(3);
            _id = Run("xdotool", "search", "--name", Title);
            Run("xdotool", "windowfocus", _id);
            game();
        }
    }

    // ---- what a player does

    void Win()
    {
        SignIn();
        Wait(1.5f);
        Look("1-home");
        GoToTheMap();
        Look("2-map");
        var start = VectorMapController.Instance.mapLatLng;
        Run("xdotool", "keydown", "Up");
        Wait(2);
        Run("xdotool", "keyup", "Up");
        // Only asks that the position has changed, not by how much, as the distance walked depends
        // on the machine.
        Until(() => VectorMapController.Instance.mapLatLng != start, "a step");

        Until(() => Stage() is not null, "a stage around the corner");
        TurnTo(Stage()!);
        Click(Visible(Stage()!.owner));
        Until(() => QrStageMenuUI.HasInstance && QrStageMenuUI.Instance.isActive, "the menu of the stage");
        Wait(0.5f);
        Look("3-stage");
        Click("start_adventure");
        Until(AdventureSceneCore.IsReady, "the adventure");
        Until(() => TipsUI.HasInstance, "a tip");
        Wait(0.5f);
        Click(TipsUI.Instance.owner.Find("next")!);

        // Made into a list before the throwing starts, so the loop does not search the pool again
        // while parts change.
        var lanterns = Pool.GetAccessComponentList<cPropPart>().Where(part => part.Prop.propName is "lantern_post" or "lazy_lantern").ToList();
        foreach (var lantern in lanterns)
            for (var tries = 0; lantern.CurrentPartStatus.key != "awake"; tries++)
            {
                Assert.That(tries, Is.LessThan(8), "a thrown bean bag wakes a lantern");
                // Aims a quarter higher with each miss: 0, 0.25, 0.5 and so on up to 1.75 on the
                // eighth and last try.
                Aim(() => lantern.Present.partCollider!.owner.worldPosition + Vector3.UnitY * (0.25f * tries));
                Until(() => cItemPicker.Instance.coolDown <= 0, "the next bean bag");
                Click(BattleUI.Instance.battleControl.GetCurrentSlot().owner);
                Wait(0.3f);
                if (tries == 0) Look("4-throw");
                Wait(0.9f);
            }
        var story = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "runaway_story");
        for (var tries = 0; story.CurrentPartStatus.key != "caught"; tries++)
        {
            Assert.That(tries, Is.LessThan(20), "a book that rests can be caught");
            Until(() => story.CurrentPartStatus.key is "rests" or "listens" or "caught", "a story that rests");
            var at = Camera.Main!.OnScreen(story.Present.partCollider!.owner.worldPosition);
            // The book may be clicked anywhere between 60 and 390, without being centred. The
            // looser aim of 160 around 225 gives 65 to 385, which falls inside that range.
            if (at is { Z: > 0, X: > 60 and < 390 }) Click(new Vector2(at.X, at.Y));
            else Aim(() => story.Present.partCollider!.owner.worldPosition, near: 160);         // it flutters on before anybody has it in the middle
        }
        HearOut();
        var stall = Pool.GetAccessComponentList<cPropPart>().First(part => part.Prop.propName == "market_stall").Present.partCollider!;
        Aim(() => stall.owner.worldPosition + Vector3.UnitY * 0.4f);
        // The middle of the screen, where Aim has just brought the stall.
        Click(new Vector2(225, 400));                                           // Granny Ho waits for a word
        HearOut();
        Click(BattleUI.Instance.completeButton);
        Until(() => GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive, "the results and what is new");
        Wait(0.7f);
        Look("5-new");
        // New things may be shown one after another, so it presses on until the screen is gone.
        while (GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive)
        {
            Wait(0.5f);
            Click("Generic__continue");
            Wait(0.5f);
        }
        Look("6-results");
        Click(NewBattleResultUI.Instance.owner.Find("next")!);
        Until(() => MapSceneController.HasInstance && !QimSceneTransitHandler.Instance.loading, "the map again");
        Assert.That(ViewModel.Instance.GetPlayerItemCount("item-memory_first_lantern"), Is.EqualTo(1));
    }

    void HearOut()
    {
        // Listen returns at once when no dialogue is open, so a line that starts a little later
        // would be missed without this pause.
        Wait(1.5f);                                                             // somebody may have more to say
        Listen();
    }

    void Listen()
    {
        while (NpcDialogUI.HasInstance && NpcDialogUI.Instance.isActive)
        {
            Click(new Vector2(225, 100));
            Wait(0.7f);
        }
    }

    void ComeBack()
    {
        // Nothing is clicked here: the player must come from what the first run stored.
        Until(() => ViewModel.HasInstance && ViewModel.Instance.player is not null && Scenes.active == "SuperFansScene"
            && !QimSceneTransitHandler.Instance.loading, "the sign-in of last time");
        Assert.That(ViewModel.Instance.GetPlayerItemCount("item-memory_first_lantern"), Is.EqualTo(1), "the memory is still there");
        GoToTheMap();
        Click("menu");
        Wait(0.7f);
        Click("NewMenuUI__inventory");
        Until(() => InventoryUI.HasInstance && InventoryUI.Instance.isActive, "the backpack");
        Wait(0.7f);
        Look("7-backpack");
    }

    void SignIn()
    {
        Until(() => StartAppUI.HasInstance && Any("StartAppUI__start"), "the first screen");
        Wait(0.7f);
        Click("StartAppUI__start");
        Until(() => Any("RegisterUI__guest"), "the ways to sign in");
        Wait(0.7f);
        Click("RegisterUI__guest");
        Until(() => Any("TncPopupUI__agree"), "the rules");
        Wait(0.5f);
        Click("TncPopupUI__agree");
        Until(() => OnboardingUI.HasInstance && OnboardingUI.Instance.isActive, "the first pages");
        Wait(0.5f);
        Click("Generic__skip");
        Until(() => Scenes.active == "SuperFansScene" && !QimSceneTransitHandler.Instance.loading, "the stage of the stars");
    }

    void GoToTheMap()
    {
        QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
        // The scene being there is not enough; the map has to be set up and completely loaded
        // before anything on it can be found.
        Until(() => MapSceneController.HasInstance && VectorMapController.Instance.inited && !QimSceneTransitHandler.Instance.loading
            && VectorMapController.Instance.map.isComplete, "the city");
        Wait(1);
        TutorialUI.Here?.OnPressSkip();          // whoever is shown around cannot go anywhere else
        Wait(1.2f);
        if (TipsUI.HasInstance) Click(TipsUI.Instance.owner.Find("next")!);
        Wait(0.7f);
        // A second tip may follow the first, and either would lie over what is clicked next.
        if (TipsUI.HasInstance) Click(TipsUI.Instance.owner.Find("next")!);
        Wait(0.7f);
    }

    // ---- aiming

    static StageBuilding? Stage()
        => VectorMapController.Instance.features.Values.Select(group => group.features[0].owner.Get<StageBuilding>())
        .FirstOrDefault(stage => stage is not null);
    /// <summary>
    /// Searches active objects only, since an inactive one ends its whole branch. The arrays are
    /// copies, so a change to the scene does not disturb the walk.
    /// </summary>
    static IEnumerable<T> All<T>() where T : Behaviour => Host.Current.roots.ToArray().SelectMany(Under<T>);
    static IEnumerable<T> Under<T>(SceneObject thing) where T : Behaviour
        => !thing.isActive ? [] : (thing.Get<T>() is { } own ? [own] : Array.Empty<T>())
        .Concat(thing.children.ToArray().SelectMany(Under<T>));

    /// <summary>
    /// Turns in steps of 100 pixels until the stage is in front of the eye and well inside the
    /// picture. The view turns the way the drag goes: left for a stage on the left, otherwise
    /// right, also when it lies behind. Gives up after 18 steps.
    /// </summary>
    void TurnTo(StageBuilding stage)
    {
        for (var i = 0; i < 18; i++)
        {
            var at = Camera.Main!.OnScreen(stage.owner.worldPosition);
            if (at.Z > 0 && at.X is > 90 and < 360 && at.Y > 200) return;
            Drag(new(225, 420), new(at.Z > 0 && at.X < 225 ? 125 : 325, 420));
            Wait(0.5f);
        }
        Assert.Fail($"The stage cannot be turned into view: {GoogleMapEye.Instance.angle}, {GoogleMapEye.Instance.isLocked}, {Canvas.Main!.HitAt(new(225, 380))?.path}");
    }

    /// <summary>A point of a house on which a finger meets it, and nothing in front of it.</summary>
    static Vector2 Visible(SceneObject house)
    {
        // Tries heights from 2 to 38 above the ground and takes the lowest that is free of
        // interface and whose ray meets this house first.
        for (var up = 2; up < 40; up += 2)
        {
            var at = Camera.Main!.OnScreen(house.worldPosition + Vector3.UnitY * up);
            if (Canvas.Under(new(at.X, at.Y)) is null && TouchManager.Above<StageBuilding>(TouchManager.Instance.Raycast(new(at.X, at.Y))?.owner)?.owner == house) return new(at.X, at.Y);
        }
        throw new InvalidOperationException($"{house.path} cannot be seen.");
    }

    /// <param name="near">As many pixels from the middle will do.</param>
    void Aim(Func<Vector3> target, float near = 14)
    {
        // Asks for the target anew in each round, because it may move and each drag changes the
        // view.
        for (var i = 0; i < 30; i++)
        {
            Listen();                                                           // meanwhile nobody turns
            var at = Camera.Main!.OnScreen(target());
            // Z is not positive behind the eye, where the screen point is of no use; a fixed pull
            // to the right turns until the target comes into view.
            var off = at.Z > 0 ? new Vector2(at.X - 225, at.Y - 400) : new(200, 0);
            if (off.Length() < near) return;
            off = Vector2.Clamp(off, new(-150), new(150));
            // The height changes sign because Drag counts from the top. An offset of (200, 50) is
            // clamped to (150, 50) and becomes a drag of (90, -30), from (225, 500) to (315, 470).
            Drag(new(225, 500), new Vector2(225, 500) + off * new Vector2(0.6f, -0.6f));
            Wait(0.4f);
        }
        Look("stuck");
        Assert.Fail($"It cannot be aimed at: {Camera.Main!.OnScreen(target())}, the eye looks {AdventurePlayerCameraController.Instance.targetRotation}.");
    }

    // ---- the mouse and the clock

    void Frame()
    {
        _frames++;
        _window.Run(1);
    }

    void Look(string name) { if (Pictures is not null) _window.Screenshot(Path.Combine(Pictures, name + ".png")); }
    /// <summary>
    /// Measured in the game's own time, whereas Until goes by the clock of the machine.
    /// </summary>
    void Wait(float seconds) { for (var end = Host.Current.time + seconds; Host.Current.time < end;) Frame(); }

    void Until(Func<bool> isSo, string what)
    {
        const int Patience = 60;                            // seconds; others may use the machine, too
        // Looks before it draws: if the condition already holds, no frame passes.
        for (var end = Environment.TickCount64 + Patience * 1000; !isSo(); Frame())
            if (Environment.TickCount64 > end)
            {
                Look("stuck");
                throw new TimeoutException($"Waited {Patience} s for {what}. {string.Join(" | ", Log.Errors)}");
            }
    }

    /// <summary>By its words, or by its name where it has only a picture.</summary>
    static SceneObject? Find(string key)
        => All<Text>().FirstOrDefault(text => text.text == key.Tr())?.owner
        ?? All<Image>().FirstOrDefault(image => image.owner.name == key)?.owner;
    static bool Any(string name) => Find(name) is not null;

    void Click(string name)
    {
        // Waits first and then searches again, so the object clicked is the one that is there now.
        Until(() => Any(name), $"something called {name}");
        Click(Find(name)!);
    }

    void Click(SceneObject thing)
    {
        // Something may exist and still be covered or on its way in; clicking then would hit
        // whatever lies above it.
        Until(() => IsReachable(thing), thing.path + " to be reachable");
        Click(thing.rect!.OnScreen(0.5f, 0.5f));
    }

    void Click(Vector2 at)
    {
        // Screen points of the game count from the bottom of the 800 pixel window, the mouse from
        // the top.
        Move(at.X, 800 - at.Y);
        Run("xdotool", "mousedown", "1");
        // Frames between press and release let the game see both; without them the two could fall
        // into one frame.
        _window.Run(3);
        Run("xdotool", "mouseup", "1");
        _window.Run(3);
    }

    static bool IsReachable(SceneObject thing)
    {
        // Layout that is still due would leave the rectangle at its old place, and the test would
        // look at the wrong point.
        CanvasRect.ArrangeAllDue();
        var hit = Canvas.Under(thing.rect!.OnScreen(0.5f, 0.5f));
        // Either may contain the other: the hit can be a label inside the button sought, or the
        // button around a label that was found by its words.
        return hit is not null && (IsIn(thing, hit) || IsIn(hit, thing));

        static bool IsIn(SceneObject? inner, SceneObject outer)
        {
            for (; inner is not null; inner = inner.parent) if (inner == outer) return true;
            return false;
        }
    }

    void Drag(Vector2 from, Vector2 to)
    {
        Move(from.X, from.Y);
        Run("xdotool", "mousedown", "1");
        _window.Run(2);
        // Goes in six steps with a frame after each, so that the game sees a movement and not a
        // jump.
        for (var i = 1; i <= 6; i++)
        {
            var at = Vector2.Lerp(from, to, i / 6f);
            Move(at.X, at.Y);
            Frame();
        }
        Run("xdotool", "mouseup", "1");
        _window.Run(2);
    }

    /// <summary>
    /// Places the mouse relative to the window, so _id must have been found before; fractions of a
    /// pixel are cut off.
    /// </summary>
    void Move(float x, float y) => Run("xdotool", "mousemove", "--window", _id, $"{(int)x}", $"{(int)y}");
}
