/*
 * Plays the game by chance and fails on any logged error, on a screen with nothing to press, or
 * when the player's items differ from the server's. PressesWhateverThereIs brings the player to a
 * scene, may put a BadLine in front of the network, and hands over to Press. Each round there may
 * press a pin, lets Do choose a drag, a tap, a button or something odd, closes browser pages and
 * then looks for errors. Acts go through Note, whose short history is printed with a failure. At
 * the end the good line is put back and the inventory is compared.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>
/// Somebody who presses whatever there is, twice, too early and too late. Nothing may fail, and there is always a way on.
/// Each run finds another way, so it is called by hand, after larger changes: <c>STREETLORE_SEED=100 STREETLORE_PRESSES=5000</c>.
/// </summary>
[Explicit]
public class ClumsyPlayer : PlayedRoad
{
    /// <summary>
    /// A missing or unreadable number falls back to 150 presses for each case.
    /// </summary>
    static readonly int Presses = int.TryParse(Environment.GetEnvironmentVariable("STREETLORE_PRESSES"), out var many) ? many : 150;

    /// <summary>
    /// Added to the seed of each case: with 100, case 1 plays seed 101. An odd number also swaps
    /// the languages, since even seeds play in Chinese.
    /// </summary>
    static readonly int Others = int.TryParse(Environment.GetEnvironmentVariable("STREETLORE_SEED"), out var seed) ? seed : 0;

    const string SignIn = "LoginScene", Street = "the street";

    /// <summary>
    /// How often each button was pressed, by its path, so that Do can prefer the neglected ones.
    /// </summary>
    readonly Dictionary<string, int> _pressed = [];
    readonly Queue<string> _lately = [];
    Random _dice = null!;
    Nap _nap = null!;

    [TestCase(1, "MapScene")]
    [TestCase(2, "SuperFansScene")]
    [TestCase(3, "")]
    [TestCase(4, "MapScene", true)]
    [TestCase(5, "SuperFansScene", true)]
    [TestCase(6, "", true)]
    [TestCase(7, SignIn)]
    [TestCase(8, SignIn, true)]
    [TestCase(9, "BoxHomeScene")]
    [TestCase(10, "BoxHomeScene", true)]
    [TestCase(11, "MapScene", true, true)]
    [TestCase(12, "MapScene", false, true)]
    [TestCase(13, Street, false, true)]
    [TestCase(14, Street, true, true)]
    public void PressesWhateverThereIs(int seed, string scene, bool isLineBad = false, bool isRich = false)
    {
        seed += Others;
        using (Begin(seed % 2 == 0 ? LocalizationService.LanguageType.zh : LocalizationService.LanguageType.en))
        {
            (_dice, Chance.source) = (new(seed), new(seed));
            // NUnit by default uses one instance for all cases, so what the last case collected
            // has to be cleared.
            _pressed.Clear();
            _lately.Clear();
            if (scene == SignIn)
            {
                ViewModel.Instance.OnLogout();
                ApiService.SetAccessToken(null, null);
            }
            if (isRich) game.Run(() => Pack("good_night"));
            if (scene == SceneNames.BoxHome)                // its door leads back to where one has come from
            {
                QimSceneTransitHandler.Instance.LoadIntoScene(SceneNames.Fans);
                game.Until(() => !QimSceneTransitHandler.Instance.loading, "another place");
            }
            // Both special names begin on the map. The empty one then enters an adventure
            // directly, while Street leaves it to GoDown to press pins.
            QimSceneTransitHandler.Instance.LoadIntoScene(scene is "" or Street ? "MapScene" : scene);
            if (scene == "")
            {
                game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited
                    && !QimSceneTransitHandler.Instance.loading, "the map");
                // The remainder keeps the index within the list, so different seeds reach
                // different stages.
                game.Run(() => Enter(EveryStage.Stages.ElementAt(seed % EveryStage.Stages.Count())));
            }
            var line = WebService.network;
            if (isLineBad) WebService.network = new BadLine(line, seed);
            // The good line is put back in finally, also when a press fails. Otherwise the checks
            // below and the following cases would still run over the bad one.
            using (_nap = new())
                try { Press(seed, scene == Street); }
                finally { WebService.network = line; }
            game.Until(() => !WebService.isAsking, "the last answers");         // the next game would wait for what this one has begun to read
            game.Step(0.5f);
            SeesWhatIsThere();
        }
    }

    void Press(int seed, bool playsInTheStreet)
    {
        for (var i = 0; i < Presses; i++)
        {
            if (playsInTheStreet) GoDown();
            Do(_dice.NextDouble());
            ClosePages();
            // A third of the rounds go on without a step, and half do not wait for the answers, so
            // presses also fall into loading and unfinished requests.
            if (_dice.Next(3) > 0) game.Step((float)_dice.NextDouble() * 1.5f);
            if (_dice.Next(2) > 0) game.Until(() => !WebService.isAsking, "the end of all questions");
            // Checked after every press, so that the message names the press at which the failure
            // showed.
            if (Log.Errors.Count + _failures.Count > 0)
                Assert.Fail($"press {i}: {string.Join("\n", Log.Errors.Concat(_failures))}\nafter\n{string.Join("\n", _lately)}");
        }
        Look($"clumsy-{seed}");
    }

    /// <summary>Whoever is back on the map presses the next pin.</summary>
    void GoDown()
    {
        // Goes on only on a ready map with no page in front, and then in one of five rounds.
        if (MainSceneCore.IsBusy || ArrowKeys.isPageInFront || VectorMapController.Here is not { inited: true } || _dice.Next(5) > 0) return;
        // Without an active pin, new ones are asked for and a later round can press them. The
        // callback looks at the map again, because the player may have left it before the answer
        // came.
        if (AdventureHereUI.Here?.GetAllPins().Find(pin => pin.isActive) is { } next) Note("a pin", next.OnPress);
        else
            ViewModel.Instance.GetAdventureHereData(AdventureHereController.Instance.GetPoints(),
                found => { if (VectorMapController.Here is { inited: true }) AdventureHereUI.Instance.Show(found); });
    }

    /// <summary>What the game shows as the player's own is what the server holds. Within an adventure it is told only at the end.</summary>
    void SeesWhatIsThere()
    {
        if (ViewModel.Instance.player is null || AdventureSceneCore.Handle.IsAlive() || MainSceneCore.IsBusy) return;
        // Makes lists comparable as text: entries with a count of zero are dropped and the rest
        // are sorted, so neither empty entries nor the order make a difference.
        static string Count(IEnumerable<mPlayerItem> items)
            => string.Join(" ", items.Where(item => item.count > 0).Select(item => $"{item.count} {item.itemID}").Order());
        var held = "";
        // The two sides may need a while to agree. Up to 40 tries give the game 0.2 seconds and
        // the server 100 real milliseconds each, at least 4 real seconds in all, before a
        // difference counts.
        for (var patience = 0; patience < 40; patience++)
        {
            game.Run(async () => held = Count((await ApiService.GetPlayer()).inventory!));
            if (held == Count(ViewModel.Instance.inventory)) return;
            game.Step(0.2f);
            Thread.Sleep(100);
        }
        Assert.That(Count(ViewModel.Instance.inventory), Is.EqualTo(held), $"after\n{string.Join("\n", _lately)}");
    }

    /// <summary>Answers come late, not at all, or are lost after the server has done its work.</summary>
    sealed class BadLine(HttpMessageHandler line, int seed) : DelegatingHandler(line)
    {
        readonly Random _luck = new(seed);

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancel)
        {
            double luck;
            // Requests may run at the same time, and Random must not be used by several threads at
            // once.
            lock (_luck) luck = _luck.NextDouble();
            // One draw decides everything. Below 0.06 the server is never reached; 0.5 delays the
            // answer by 100 milliseconds; above 0.85 it takes 600; above 0.95 it is also thrown
            // away, although the server has done the work.
            if (luck < 0.06) throw new HttpRequestException("no line");
            var answer = await base.SendAsync(request, cancel).ConfigureAwait(false);       // also when the game that asked has ended
            await Task.Delay(luck > 0.85 ? 600 : (int)(luck * 200), cancel).ConfigureAwait(false);        // some find the player elsewhere
            return luck > 0.95 ? throw new HttpRequestException("lost on the way") : answer;
        }
    }

    void Do(double choice)
    {
        var size = game.host.device.size;
        Vector2 Somewhere() => new((float)_dice.NextDouble() * size.X, (float)_dice.NextDouble() * size.Y);
        // In an adventure 0.4 becomes 0.1, a tap, and 0.8 becomes 0.5, a button. Drags and taps
        // thus take about 64 of 100 choices instead of 16, and the second tap above 0.9 does not
        // occur.
        if (AdventureSceneCore.IsReady()) choice = choice < 0.7 ? choice / 4 : 0.5;          // there is more to touch in the scene than on the canvas
        if (_dice.Next(8) == 0) DoSomethingOdd();
        else if (choice < 0.08) Note("a drag", () => game.Drag(Somewhere(), Somewhere(), 1 + _dice.Next(12)));
        else if (choice < 0.16) Note("a tap anywhere", () => game.Tap(Somewhere()));
        else
        {
            var buttons = Buttons();
            // Waits up to 2000 short steps, 40 seconds of game time, for a button to appear. If
            // none does, the player is stuck and the test fails with what lies in the middle of
            // the canvas.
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
            // The least pressed button wins. The random part stays below 1, so it decides only
            // between equal counts: a button pressed three times never beats one pressed twice.
            var button = buttons.MinBy(one => _pressed.GetValueOrDefault(one.path) + _dice.NextDouble())!;
            _pressed[button.path] = _pressed.GetValueOrDefault(button.path) + 1;
            Note(button.path, () =>
            {
                game.Tap(button);
                // The first tap may have removed or covered the button, so it is looked at again
                // before the second.
                if (choice > 0.9 && button.IsAlive() && game.IsReachable(button)) game.Tap(button);
            });
        }
    }

    /// <summary>
    /// Texts that fields handle badly: empty or blank, wide, joined emoji, markup, quotes, a number
    /// beyond 64 bits, a change of writing direction, line breaks, great length and placeholders.
    /// </summary>
    static readonly string[] Texts =
    [
        "", " ", "寬闊字寬闊字寬闊字寬闊字寬闊字寬闊字", "👩‍👩‍👧‍👦👩‍👩‍👧‍👦🦊🦊🦊", "<size=400>big</size>", "'; --", "a@b.example", "99999999999999999999", "-1", "\u202Eback", "\n\n\n",
        new('W', 3000), "{0} {name} %s",
    ];

    /// <summary>What else players do, and what happens to their machines.</summary>
    void DoSomethingOdd()
    {
        // The cases are tried in order, so of twelve throws four are Escape, three Enter, three
        // writing, one a sleep and one a restart.
        switch (_dice.Next(12))
        {
            case < 4: Note("Escape", () => game.PressKey(Key.Escape)); break;
            case < 7: Note("Enter", () => game.PressKey(Key.Enter)); break;
            case < 10: WriteSomewhere(); break;
            case 10: Note("a sleep", () => _nap.Take(TimeSpan.FromHours(_dice.Next(1, 30)) / Haste)); break;
            case 11: Note("the server starts again", () => game.Run(() => Task.Run(RestartServer))); break;
        }
    }

    void WriteSomewhere()
    {
        // With no field in reach the round passes without an act.
        var fields = Reachable<InputField>(field => field.interactable);
        if (fields.Count == 0) return;
        var (field, text) = (fields[_dice.Next(fields.Count)], Texts[_dice.Next(Texts.Length)]);
        Note($"{text[..Math.Min(20, text.Length)]} in {field.path}", () =>
        {
            game.Tap(field);
            game.Type(text);
            if (_dice.Next(2) == 0) game.PressKey(Key.Enter);
        });
    }

    protected override bool KeepsBooks => true;

    /// <summary>What has opened in the browser is closed again without an answer.</summary>
    static void ClosePages()
    {
        // The text after "back=" is the escaped address to return to; pages without it are
        // skipped. The call is not awaited, so its result plays no part in the test.
        foreach (var page in Device.Current.opened)
            if (page.Split("back=") is [_, var back]) _ = Browser.GetAsync(Uri.UnescapeDataString(back) + "?error=cancelled");
        // Cleared so that the next round does not answer the same pages again.
        Device.Current.opened.Clear();
    }

    /// <summary>
    /// A client of its own, so these calls do not pass through BadLine.
    /// </summary>
    static readonly HttpClient Browser = new();

    void Note(string what, Action act)
    {
        // Noted before it is done, so that an act that throws is already in the history, which
        // keeps the last twelve.
        _lately.Enqueue(what);
        if (_lately.Count > 12) _lately.Dequeue();
        act();
    }
}
