/*
 * Puts the client and a server into one test. Arrive starts the server inside the test's own
 * process, points the client at its address, builds the screens and services, and signs a guest in
 * as a player; Leave resets the address and the tokens and stops the server. The three waits at
 * the end go in order: start data, registration, player. The server reads its time from `now`, so
 * a test moves the server's day by assigning that field.
 */
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The client and the server of one build, over a real connection, with a guest who has just arrived.</summary>
public class WithServer : GameTest
{
    protected GameServer server = null!;
    protected readonly List<string> said = [];
    protected DateTime now;
    protected static ViewModel Model => ViewModel.Instance;

    [SetUp]
    public void Arrive()
    {
        now = DeviceClock.UtcNow;
        said.Clear();
        Log.isQuiet = true;
        // Started on a pool thread, because blocking on Result here could otherwise hold up a
        // continuation that needs this thread.
        server = Task.Run(() => GameServer.Start(new() { now = () => now, seed = 4, log = said.Add, post = Bring })).Result;
        ApiService.overrideApuUrl = server.address;
        ApiService.SetAccessToken(null, null);
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        var services = new SceneObject("Services");
        services.Add<ViewModel>();
        services.Add<TimeService>();
        services.Add<WalletService>();
        Device.Current.locator.MoveTo(22.28795, 114.16285);
        Wait(done => Model.GetStartData(done));
        Wait(done => Model.Register(null, null, null, done));
        Wait(done => Model.CreatePlayer("Sunny", true, null, done));
    }

    void Bring(string letter) => game.host.Post(() => LetterUI.Instance.Show(letter));

    [TearDown]
    public void Leave()
    {
        ApiService.overrideApuUrl = "";
        ApiService.SetAccessToken(null, null);
        Task.Run(async () => await server.DisposeAsync()).Wait();
    }

    /// <summary>Until the call has come back; a message on the screen instead is a failure.</summary>
    protected void Wait(Action<Action> call)
    {
        var done = false;
        call(() => done = true);
        game.Until(() => done || PopupUI.HasInstance && PopupUI.Instance.isActive, "an answer");
        // An answer wins when a popup is open too; otherwise the popup's text becomes the failure.
        if (!done) Assert.Fail(PopupUI.Instance.descriptionText.text);
    }

    protected T Get<T>(Action<Action<T>> call)
    {
        T result = default!;
        // The answer is stored before done ends the wait, so the default is not what comes back.
        Wait(done => call(answer =>
        {
            result = answer;
            done();
        }));
        return result;
    }
}
