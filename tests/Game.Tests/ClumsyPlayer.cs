using System.Numerics;

namespace Streetlore.Tests;

/// <summary>
/// Somebody who presses whatever there is, twice, too early and too late. Nothing may fail, and there is always a way on.
/// Each run finds another way, so it is called by hand, after larger changes: <c>STREETLORE_SEED=100 STREETLORE_PRESSES=5000</c>.
/// </summary>
[Explicit]
public class ClumsyPlayer : PlayedRoad
{
    static readonly int Presses = int.TryParse(Environment.GetEnvironmentVariable("STREETLORE_PRESSES"), out var many) ? many : 150;

    static readonly int Others = int.TryParse(Environment.GetEnvironmentVariable("STREETLORE_SEED"), out var seed) ? seed : 0;

    const string SignIn = "LoginScene";

    readonly Dictionary<string, int> _pressed = [];
    readonly Queue<string> _lately = [];
    Random _dice = null!;

    [TestCase(1, "MapScene")]
    [TestCase(2, "SuperFansScene")]
    [TestCase(3, "")]
    [TestCase(4, "MapScene", true)]
    [TestCase(5, "SuperFansScene", true)]
    [TestCase(6, "", true)]
    [TestCase(7, SignIn)]
    [TestCase(8, SignIn, true)]
    public void PressesWhateverThereIs(int seed, string scene, bool isLineBad = false)
    {
        seed += Others;
        using (Begin(seed % 2 == 0 ? LocalizationService.LanguageType.zh : LocalizationService.LanguageType.en))
        {
            (_dice, Chance.source) = (new(seed), new(seed));
            _pressed.Clear();
            _lately.Clear();
            if (scene == SignIn)
            {
                ViewModel.Instance.OnLogout();
                ApiService.SetAccessToken(null, null);
            }
            QimSceneTransitHandler.Instance.LoadIntoScene(scene == "" ? "MapScene" : scene);
            if (scene == "")
            {
                game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited && !QimSceneTransitHandler.Instance.loading, "the map");
                game.Run(() => Enter(EveryStage.Stages.ElementAt(seed % EveryStage.Stages.Count())));
            }
            var line = WebService.network;
            if (isLineBad) WebService.network = new BadLine(line, seed);
            try { Press(seed); }
            finally { WebService.network = line; }
        }
    }

    void Press(int seed)
    {
        for (var i = 0; i < Presses; i++)
        {
            Do(_dice.NextDouble());
            ClosePages();
            if (_dice.Next(3) > 0) game.Step((float)_dice.NextDouble() * 1.5f);
            if (Log.Errors.Count + _failures.Count > 0) Assert.Fail($"press {i}: {string.Join("\n", Log.Errors.Concat(_failures))}\nafter\n{string.Join("\n", _lately)}");
        }
        Look($"clumsy-{seed}");
    }

    /// <summary>Answers come late, not at all, or are lost after the server has done its work.</summary>
    sealed class BadLine(HttpMessageHandler line, int seed) : DelegatingHandler(line)
    {
        readonly Random _luck = new(seed);

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            double luck;
            lock (_luck) luck = _luck.NextDouble();
            if (luck < 0.06) throw new HttpRequestException("no line");
            var answer = await base.SendAsync(request, cancel);
            await Task.Delay((int)(luck * 200), cancel);
            return luck > 0.95 ? throw new HttpRequestException("lost on the way") : answer;
        }
    }

    void Do(double choice)
    {
        var size = game.host.device.size;
        Vector2 Somewhere() => new((float)_dice.NextDouble() * size.X, (float)_dice.NextDouble() * size.Y);
        if (AdventureSceneCore.IsReady()) choice = choice < 0.7 ? choice / 4 : 0.5;          // there is more to touch in the scene than on the canvas
        if (choice < 0.08) Note("a drag", () => game.Drag(Somewhere(), Somewhere(), 1 + _dice.Next(12)));
        else if (choice < 0.16) Note("a tap anywhere", () => game.Tap(Somewhere()));
        else
        {
            var buttons = Buttons();
            for (var patience = 0; buttons.Count == 0 && patience < 2000; patience++)
            {
                game.Step(0.02f);
                Thread.Sleep(patience > 200 ? 5 : 0);       // the server may be busy
                buttons = Buttons();
            }
            if (buttons.Count == 0)
            {
                Look("stuck");
                Assert.Fail($"There is nothing to press: {game.canvas.HitAt(size / 2)?.path} lies over all, after\n{string.Join("\n", _lately)}");
            }
            var button = buttons.MinBy(one => _pressed.GetValueOrDefault(one.path) + _dice.NextDouble())!;
            _pressed[button.path] = _pressed.GetValueOrDefault(button.path) + 1;
            Note(button.path, () =>
            {
                game.Tap(button);
                if (choice > 0.9 && button.IsAlive() && game.IsReachable(button)) game.Tap(button);
            });
        }
    }

    /// <summary>What has opened in the browser is closed again without an answer.</summary>
    static void ClosePages()
    {
        foreach (var page in Device.Current.opened)
            if (page.Split("back=") is [_, var back]) _ = Browser.GetAsync(Uri.UnescapeDataString(back) + "?error=cancelled");
        Device.Current.opened.Clear();
    }

    static readonly HttpClient Browser = new();

    void Note(string what, Action act)
    {
        _lately.Enqueue(what);
        if (_lately.Count > 12) _lately.Dequeue();
        act();
    }
}
