/*
 * Drives the system for map events by hand against a made-up server and checks which events it
 * picks, how many it shows and how they leave. Begin builds the layer the events hang in, sets up
 * their handle and waits for a position; Tell then gives the server its answer and ticks until the
 * events have arrived. From there a test mixes Tick, which runs the system without letting time
 * pass, with game.Step, which lets time pass for looks and movements. Two tests leave out the
 * system and create a single event object directly.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What drifts over the map: which one comes next, how many at once, and how they come and go.</summary>
public class MapEventRules : ServerTest
{
    /// <summary>
    /// Chance with a known outcome: NextSingle gives the same value at each call, whereas the other
    /// methods of Random stay as they are.
    /// </summary>
    sealed class Always(float value) : Random { public override float NextSingle() => value; }

    readonly sMapEventUpdate _system = new();
    static cMapEventHandle Handle => cMapEventHandle.Instance;

    /// <summary>
    /// NUnit runs the set-up of the base class first, so the made-up server is already in place
    /// here.
    /// </summary>
    [SetUp]
    public void Begin()
    {
        var layers = new SceneObject("layers");
        var layer = layers.Add<MapObjectLayer>();
        layer.EventLayer = new SceneObject("events", layers);
        new sSetupMapEvent().Excute();
        Device.Current.locator.MoveTo(22.28795, 114.16285);
        // The position arrives some frames after the move, and the tests start only once it is
        // known.
        game.Until(() => MyLocationService.GetCurrentLocation() is not null);
    }

    /// <summary>
    /// Chance.source is static and would carry a fixed outcome into the tests that follow.
    /// </summary>
    [TearDown] public void Forget() => Chance.source = new();

    void Tick(int times = 1)
    {
        for (var i = 0; i < times; i++) _system.Excute();
    }

    static string Event(string id, string type, float weight = 1, string code = "") => $$"""{"_id":"{{id}}","type":"{{type}}","address":"models/items/apple","probVal":{{weight}},"data":{"code":"{{code}}"} }""";

    /// <summary>The server has told of these; each waits for two seconds.</summary>
    void Tell(string events, int limit = 9, int total = 0, int max = 2, int pipeline = 9)
    {
        // With minTime and maxTime both 2 the wait has no chance in it. A test varies just limit,
        // total, max and pipeline; the five of maxEvent is the same for all.
        server.Answer("/points/events", $$"""{"events":[{{events}}],"limitTime":30,"limitCount":{{limit}},"total":{{total}},"config":{"max":{{max}},"pipeline":{{pipeline}},"minTime":2,"maxTime":2,"performTime":300,"maxEvent":5} }""");
        // This tick puts the question. The answer comes later, which is why the next line waits
        // for it.
        Tick();
        game.Until(() => Handle.eventData is not null, "the events");
    }

    /// <summary>
    /// The weights 1, 0 and 3 add up to 4. A chance of 0.2 is 0.8 of that and lies within the 1 of
    /// "a"; 0.3 is 1.2, past "a" and past "b", which takes up no room, and so lands on "c".
    /// </summary>
    [TestCase(0.3f, "c")]
    [TestCase(0, "a")]                                      // whatever its weight
    [TestCase(0.2f, "a")]
    public void TheWeightsDecide(float chance, string expected)
    {
        Chance.source = new Always(chance);
        Tell($"{Event("a", "map")},{Event("b", "map", 0)},{Event("c", "map", 3)}");
        Assert.That(sMapEventUpdate.GetAnRandomEvent()!._id, Is.EqualTo(expected));
    }

    [Test]
    public void OnlySoManyFlyAndTheGroundTakesTheRest()
    {
        // The ground event has weight 0 and is shown nevertheless: two flying ones reach the max
        // of 2, and the other three of the five places go to the ground.
        Tell($"{Event("a", "map")},{Event("g", "ground", 0)}", pipeline: 1);
        Tick(300);
        Assert.That((Handle.flyingEventCount, Handle.performingEvent.Count(shown => shown is not FlyEvent)), Is.EqualTo((2, 3)),
            "five may be shown");
    }

    [Test]
    public void WhoHasHadAllGetsNoMore()
    {
        // The total has already reached the limit of 5, so even 200 ticks must leave the pipeline
        // empty.
        Tell(Event("a", "map"), limit: 5, total: 5);
        Tick(200);
        Assert.That(Handle.pipelineEvent, Is.Empty);
    }

    [Test]
    public void AnotherCellAsksAnew()
    {
        Tell(Event("a", "map"));
        Pool.AddEntity("cell").AddComponent<flagClearEventDataOnCellIdChanged>();
        Tick();
        // The first tick with the flag only drops the old events and asks nothing yet; the
        // question goes out with the second.
        Assert.That((Handle.eventData, Handle.waitingCallBack), Is.EqualTo(((mMapEvent?)null, false)));
        Tick();
        Assert.That(Handle.waitingCallBack, Is.True);
    }

    [Test]
    public void ARefusedOneMakesRoomOnceThePlayerHasReadWhy()
    {
        Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();
        server.Refuse("/points/doEvent", "no_such_event");
        Tell(Event("g", "ground"), pipeline: 1);
        Tick(45);
        // Single fails unless exactly one event is shown, so the checks below can mean no other.
        var shown = Handle.performingEvent.Single();
        game.Until(() => shown.isReadyView, "its look");
        game.Step(2.2f);
        Assert.That(shown.owner.children[0].scale, Is.EqualTo(new Vector3(4)), "it has settled");
        shown.OnClickMe(null!);
        game.Until(() => PopupUI.HasInstance && PopupUI.Instance.isActive, "the reason");
        Tick();
        // As long as the popup is open the event stays in the list and counts as reporting,
        // although the refusal has already arrived.
        Assert.That((shown.isReporting, Handle.performingEvent), Is.EqualTo((true, new[] { shown })));
        PopupUI.Instance.OnPressClose();
        Tick();
        // The tick takes it off the list; the step gives its object time to go.
        game.Step(0.1f);
        Assert.That((Handle.performingEvent.Contains(shown), shown.IsAlive()), Is.EqualTo((false, false)));
    }

    /// <summary>
    /// The names come from the content folder beside the tests, so a look added there gets its own
    /// case without a change here.
    /// </summary>
    static IEnumerable<string?> Looks
        => Directory.GetFiles(Path.Combine(AppContext.BaseDirectory, "content", "map", "events")).Select(Path.GetFileNameWithoutExtension);

    /// <summary>Also where it shows a film.</summary>
    [TestCaseSource(nameof(Looks))]
    public void AnEventIsCaughtInItsMiddle(string name)
    {
        server.Answer("/points/doEvent", """{"rewards":[]}""");
        var happening = new SceneObject("holder").Add<MapEventObject>();
        var told = Event("a", "ground").Replace("models/items/apple", "map/events/" + name);
        happening.CreateObject(mMapEventData.Parse(Json.ReadObject(told)));
        game.Until(() => happening.isReadyView, "its look");
        game.Step(2.2f);
        var look = happening.owner.children[0];
        // The middle of the collider and not the object's origin, which may lie elsewhere, for
        // instance at its foot. The eye stands 40 in front and looks at it, so a tap on the middle
        // of the screen has to hit.
        var middle = look.Get<Collider>()!.bounds.middle;
        var eye = new SceneObject("eye") { worldPosition = middle + look.forward * 40 };
        eye.LookAt(middle);
        eye.Add<Camera>();
        eye.Add<TouchManager>();
        game.Step(0.1f);
        game.Tap(Device.Current.size / 2);
        Assert.That(happening.isReporting);
    }

    [Test]
    public void ADoorWithoutACodeNeverOpens()
    {
        Tell(Event("s", "groundStage", code: "only-one"));
        Tick(45);
        game.Step(0.1f);
        // The layer is counted as well, so an object that was made but never listed would be
        // noticed.
        Assert.That((Handle.performingEvent.Count, MapObjectLayer.Instance.EventLayer.children.Count), Is.EqualTo((0, 0)));
    }

    [Test]
    public void WhoeverIsBlockedForLongTurnsBack()
    {
        var holder = new SceneObject("bird");
        var bird = holder.Add<FlyEvent>();
        bird.CreateObject(mMapEventData.Parse(Json.ReadObject(Event("a", "map"))));
        game.Until(() => bird.isReadyView, "its look");
        var look = holder.children[0];
        // The wall stands 40 ahead, turned like the bird, 60 by 60 wide and on the layer of flying
        // things, so it lies square across the way.
        var wall = new SceneObject("wall") { worldPosition = look.worldPosition + look.forward * 40, rotation = look.worldRotation,
            layer = (int)Layer.MapFlying };
        wall.Add(new Collider { size = new(60, 60, 1) });
        var start = look.worldPosition;
        game.Step(9);
        Assert.That(look.worldPosition, Is.EqualTo(start), "it waits");
        game.Step(3);
        // The dot product measures the way along the bird's own forward direction; below -5 means
        // it has gone back by more than five.
        Assert.That(Vector3.Dot(look.worldPosition - start, look.forward), Is.LessThan(-5));
    }
}
