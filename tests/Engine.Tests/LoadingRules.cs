/*
 * Follows loads from the request to what they bring about: scenes, callbacks, waiting routines and
 * awaits. Start writes a small content folder and makes the Content before the game. A load moves
 * on only while the game steps, so the tests ask first, then step and then look. Assets.Gate can
 * hold a load back or make it fail, and Arrival writes down when it is created and has its first
 * frame, which shows the order.
 */
namespace Streetlore.Tests;

/// <summary>What is loaded comes later, in the right order, and a load that fails says so.</summary>
public class LoadingRules
{
    Headless _game = null!;
    string _folder = null!;

    [SetUp]
    public void Start()
    {
        Log.Errors.Clear();
        _folder = Directory.CreateTempSubdirectory().FullName;
        // Scenes.Load asks for "Yard" alone though the file lies under scenes, while Assets.Load
        // is given the whole address.
        Write("scenes/Yard", "<object><Arrival/></object>");
        Write("scenes/Street", "<object/>");
        Write("Broken", "<object><oops</object>");
        File.WriteAllText(Path.Combine(_folder, "story.txt"), "Once upon a time");
        _ = new Content(_folder);
        _game = new();
    }

    void Write(string address, string xml)
    {
        var file = Path.Combine(_folder, address + ".xml");
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, xml);
    }

    [TearDown]
    public void End()
    {
        _game.Dispose();
        Directory.Delete(_folder, recursive: true);
        Assert.That(Log.Errors, Is.Empty);
    }

    [Test]
    public void ASceneTakesThePlaceOfTheLast()
    {
        var old = new SceneObject("old");
        var kept = new SceneObject("kept") { survivesScenes = true };
        var load = Scenes.Load("Yard");
        Assert.That((load.isDone, old.IsAlive()), Is.EqualTo((false, true)), "nothing happens inside the call");
        _game.Step(0.1f);
        Assert.That((load.isDone, load.progress, Scenes.active, old.IsAlive(), kept.IsAlive()),
            Is.EqualTo((true, 1f, "Yard", false, true)));
    }

    [Test]
    public void AFailedLoadLeavesEverythingStanding()
    {
        var old = new SceneObject("old");
        var heard = 0;
        // The first address has no file, and for the second the gate throws. A success would add
        // 100, so 2 means two failures.
        foreach (var address in new[] { "Nowhere", "scenes/Street" })
        {
            Assets.Gate = name => name == "scenes/Street" ? throw new IOException("no network") : true;
            var load = Scenes.Load(address);
            load.Completed += done => heard += done.hasFailed ? 1 : 100;
            _game.Step(0.1f);
        }
        Assert.That((heard, old.IsAlive(), Assets.Find<Template>("Nowhere"), Assets.Find<Picture>("Nowhere")),
            Is.EqualTo((2, true, (Template?)null, (Picture?)null)));
    }

    [TestCase("scenes/Street", "")]                         // its place has gone, and nobody misses it
    [TestCase("Nowhere", "\"Nowhere\" could not be loaded")]
    public void AFailedLoadIsToldWhereItMatters(string address, string expected)
    {
        var (place, told, before) = (new SceneObject("place"), new StringWriter(), Console.Error);
        var load = Scenes.Instantiate(address, place);
        // The place must be gone before the load is done, and DestroyNow does not wait for the end
        // of a frame as Destroy does.
        place.DestroyNow();
        Console.SetError(told);
        _game.Step(0.1f);
        _game.Step(0.1f);
        // Put back before the check, so that a failing one does not leave the error stream
        // redirected.
        Console.SetError(before);
        Assert.That((load.hasFailed, told.ToString()[..expected.Length], told.ToString() == ""), Is.EqualTo((true, expected, expected == "")));
    }

    [Test]
    public void OneWhoFailsKeepsNobodyElseWaiting()
    {
        var heard = 0;
        var load = Assets.Load<TextFile>("story");
        load.Completed += _ => throw new InvalidOperationException("oops");
        load.Completed += _ => heard++;
        _game.Step(0.1f);
        // Single also asks that nothing else was logged; the second callback must be heard
        // although the first threw.
        Assert.That((heard, Log.Errors.Single()), Is.EqualTo((1, "What followed the load of \"story\" failed: oops")));
        Log.Errors.Clear();
    }

    [Test]
    public void ALoadCanBeHeldBack()
    {
        var isOpen = false;
        Assets.Gate = _ => isOpen;
        var text = Assets.Load<TextFile>("story");
        _game.Step(1);
        Assert.That(text.isDone, Is.False);
        isOpen = true;
        // One frame is enough once the gate says yes, so it has to be asked again while the load
        // waits.
        _game.host.Step();
        Assert.That(text.asset!.text, Is.EqualTo("Once upon a time"));
    }

    /// <summary>Set-up code counts on it: what has just arrived has registered itself before the waiting routine goes on.</summary>
    [Test]
    public void CreatedThenCallbackThenFirstFrameThenRoutine()
    {
        Arrival.Diary = "";
        // The object has to survive the change to Yard, or its routine would end with it.
        new SceneObject("waiting") { survivesScenes = true }.Add<Arrival>().StartRoutine(Steps());
        // This wipes away the waiting object's own "created". The first "first" below is its own;
        // "created" and the second "first" belong to the Arrival inside Yard.
        Arrival.Diary = "";
        _game.Step(0.2f);
        Assert.That(Arrival.Diary, Is.EqualTo("first created called first routine "));

        static System.Collections.IEnumerator Steps()
        {
            var load = Scenes.Load("Yard");
            load.Completed += _ => Arrival.Diary += "called ";
            yield return load;
            Arrival.Diary += "routine ";
        }
    }

    [Test]
    public async Task AnAwaitGoesOnInAFrame()
    {
        var thread = Environment.CurrentManagedThreadId;
        var went = Go();
        _game.Step(0.1f);
        // The await must have gone on within Step and on the same thread; resumed on the thread
        // pool, it could still be open here or bring another thread's number.
        Assert.That(went.IsCompleted);
        Assert.That(await went, Is.EqualTo((true, thread)));

        static async Task<(bool, int)> Go()
        {
            var load = Assets.Load<Template>("scenes/Street");
            await load;
            return (load.asset is not null, Environment.CurrentManagedThreadId);
        }
    }
}

/// <summary>
/// Yard names this class in its XML, so renaming it means changing the text in Start as well.
/// </summary>
public sealed class Arrival : Behaviour
{
    /// <summary>
    /// Static, since the scene makes its own Arrival and the test holds no reference to it.
    /// </summary>
    public static string Diary = "";
    protected override void Created() => Diary += "created ";
    protected override void FirstFrame() => Diary += "first ";
}
