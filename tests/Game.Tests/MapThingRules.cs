/*
 * Checks parts of map buildings and the menus of places and stages against small pieces of JSON,
 * parsed by the game's own Parse methods. For the parts, Build sets up a house from a mMapChange,
 * hangs the part beneath it and lets it start; the test then looks at what the part switched on or
 * off. Menu tests call OpenScreens first, which puts the UIController on the canvas, and then work
 * through each screen's Instance. Time moves only by game.Step and game.Until, apart from the
 * device clock, which Nap puts forward.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>What buildings of the map carry, and the menus that lead from a place into its stages.</summary>
public class MapThingRules : ServerTest
{
    /// <summary>
    /// The rest is pasted straight after pointData, so it has to begin with a comma, as in
    /// ,"gamePoint":{...}.
    /// </summary>
    static mMapChange Change(string pointData, string rest = "") => mMapChange.Parse(Json.ReadObject($$"""{"_id":"c","type":"campaign","pointData":{{pointData}}{{rest}} }"""));

    /// <summary>A building with something on it, a few frames later.</summary>
    SceneObject Build(mMapChange change, Action<SceneObject> add)
    {
        // The order matters: the house gets its change through init before the part is added, so
        // the part finds its data as soon as it starts. The step of 0.2 seconds then gives it time
        // to do so.
        var house = new SceneObject("house");
        house.Add<CampaignBuilding>().init(change);
        var part = new SceneObject("part", house);
        add(part);
        game.Step(0.2f);
        return part;
    }

    /// <summary>What rested before the filter hid it rests again afterwards.</summary>
    [TestCase(true)]
    [TestCase(false)]
    public void AFilteredThingComesBackAsItWas(bool isPlaying)
    {
        var thing = new SceneObject("lantern");
        // A life of 9 keeps the sparks alive for the whole test, so only Clear or the filter can
        // stop them.
        var sparks = (Particles)new SceneObject("sparks", thing).Add(new Particles { burst = 3, loop = true, life = new(9) });
        game.Step(0.1f);
        // Clear brings the sparks to rest before the filter comes, which is the state that Resume
        // must not turn into playing.
        if (!isPlaying) sparks.Clear();
        var filter = thing.Add<HidedByMapFilter>();
        filter.Hide();
        Assert.That((sparks.enabled, sparks.isPlaying), Is.EqualTo((false, false)));
        filter.Resume();
        // Enabled again in both cases, but playing only if it was playing before. The filter also
        // takes itself off the thing once it has resumed.
        Assert.That((sparks.enabled, sparks.isPlaying, thing.Get<HidedByMapFilter>()),
            Is.EqualTo((true, isPlaying, (HidedByMapFilter?)null)));
    }

    [TestCase(0, true)]
    [TestCase(1, false)]                                    // there is only one picture
    public void ABoardShowsItsPictureOrNothing(int index, bool shown)
    {
        var screen = new SceneObject("screen");
        // imagePath has one entry, so index 0 finds a picture, while index 1 lies past the end:
        // the board is then switched off and the screen gets no picture, instead of an exception.
        var board = Build(Change("""{"imagePath":["icons/star"]}"""), part => part.Add(new MapBuildingImageBoard { _imagePathIndex = index, _imageRenderer = screen }));
        Assert.That((board.active, screen.Get<Material>()?.picture is not null), Is.EqualTo((shown, shown)));
    }

    [Test]
    public void AGameOpensWhenItsRestIsOver()
    {
        var (open, closed) = (new SceneObject("open"), new SceneObject("closed"));
        // Written in UTC with a Z, and cut to milliseconds. The nap of a full hour begins later
        // than this moment was taken, so it surely ends after it.
        var soon = DeviceClock.UtcNow.AddHours(1).ToString("yyyy-MM-ddTHH:mm:ss.fffZ");
        Build(Change("{}", $$""","gamePoint":{"_id":"g","status":false,"refreshAt":"{{soon}}"}"""), part => part.Add(new MapBuildingGamePoint { _showOnActive = [open], _hideOnActive = [closed] }));
        Assert.That((open.active, closed.active), Is.EqualTo((false, true)));
        using var nap = new Nap();
        nap.Take(TimeSpan.FromHours(1));
        // The part notices the new time only in a frame of its own, so one has to pass after the
        // nap.
        game.Step(0.1f);
        Assert.That((open.active, closed.active), Is.EqualTo((true, false)));
    }

    /// <summary>
    /// Counts its triggers, so a test can tell which of two functions with the same id was reached.
    /// </summary>
    sealed class Light : MapBuildingFunction
    {
        public int count;
        public override void Trigger() => count++;
        public override void End() { }
    }

    [Test]
    public void OfTwoFunctionsTheFirstCounts()
    {
        var (first, second) = (new Light { id = "lamp" }, new Light { id = "lamp" });
        new SceneObject("a").Add(first);
        new SceneObject("b").Add(second);
        // The second light never took over the id, so its end must not remove the entry of the
        // first. Trigger below would otherwise find no "lamp" at all.
        second.owner.DestroyNow();
        MapBuildingFunction.mapFunctionDict["lamp"].Trigger();
        // Now the holder of the id itself goes, and the entry has to go with it: the dictionary is
        // static and would carry a dead function on into other tests.
        first.owner.DestroyNow();
        Assert.That((first.count, MapBuildingFunction.mapFunctionDict.ContainsKey("lamp")), Is.EqualTo((1, false)));
    }

    /// <summary>
    /// A track of null means that the source stays silent and has no clip.
    /// </summary>
    [TestCase("""{}""", 1.2f, "Crafting")]                  // its own, after a moment
    [TestCase("""{"mapMusicData":{"musicAddress":"BackgroundMusic/Catalog"} }""", 1.2f, null)]      // left to whoever sets the place up
    public void ABuildingPlaysItsOwnMusicUnlessThePlaceHasSome(string point, float seconds, string? track)
    {
        new SceneObject("sound").Add<SoundManager>();
        var part = Build(Change(point), part =>
        {
            // The source has to exist first, because the manager is given it in its initializer.
            var source = part.Add<AudioSource>();
            part.Add(new MapBuildingSoundManager { audioSources = [source], soundAddress = "BackgroundMusic/Crafting" });
        });
        // Build has let 0.2 seconds pass, which is still too early for the building's own music.
        Assert.That(part.Get<AudioSource>()!.isPlaying, Is.False);
        game.Step(seconds);
        Assert.That((part.Get<AudioSource>()!.isPlaying, part.Get<AudioSource>()!.clip),
            Is.EqualTo((track is not null, track is null ? null : Assets.Find<Sound>("BackgroundMusic/" + track))));
    }

    // ---- menus

    void OpenScreens() => Content.Current["UIController"].Make(game.canvas.owner).rect!.Stretch();

    /// <summary>
    /// Takes a single objective, or an empty string for a stage with an empty list of objectives.
    /// </summary>
    static mScanResultStage Stage(string objective) => mScanResultStage.Parse(Json.ReadObject($$"""{"_id":"s","sceneID":"scene","name":"alley","displayName":{"en":"The Alley"},"objectives":[{{objective}}]}"""));

    [Test]
    public void AStageWithoutGoalsHasThePlainMenu()
    {
        OpenScreens();
        // With nothing to reach and no time limit, QrStageMenuUI hands over to SimpleStageMenuUI
        // and closes; the objective's name becomes the text of the button.
        QrStageMenuUI.Instance.Show(Stage("""{"objectiveType":"No","objectiveName":{"en":"Have a look"} }"""), null, null, null);
        game.Step(0.5f);
        Assert.That((SimpleStageMenuUI.Instance.isActive, SimpleStageMenuUI.Instance.startButtonText.text, QrStageMenuUI.Instance.isActive),
            Is.EqualTo((true, "Have a look", false)));
        SimpleStageMenuUI.Instance.Hide(0);
        // The type is "No" again, but a time limit, an event and two items are enough for the full
        // menu: 1 + 2 = 3 rows. As the objective has no name, the button falls back to the general
        // text.
        QrStageMenuUI.Instance.Show(Stage("""{"objectiveType":"No","isTimeLimited":true,"limitedTime":60,"targetEvents":[{"eventName":"a"}],"targetItems":[{"itemName":"x"},{"itemName":"y"}]}"""), null, null, null);
        game.Step(0.5f);
        var menu = QrStageMenuUI.Instance;
        Assert.That((menu.objectiveItems.Count(row => row.owner.active), menu.timerText.text, menu.startButtonText.text),
            Is.EqualTo((3, "60" + "second".Tr(), "start_adventure".Tr())));
    }

    [Test]
    public void AGatewayIsForgottenWhenTheMenuOpensAnew()
    {
        OpenScreens();
        var stage = Stage("");
        var menu = SimpleStageMenuUI.Instance;
        menu.ShowGateway(stage, null, null, mGatewayResultStage.Parse(Json.ReadObject("""{"sessionID":"session"}""")), "gate");
        menu.EnterStage();
        // Opened without a gateway this time, so the session given to ShowGateway must not live on
        // in the menu.
        menu.Show(stage, null, null, null);
        menu.EnterStage();
        // Waits for the error as well as for both requests; cleared any sooner, the list could
        // still receive it afterwards.
        game.Until(() => server.asked.Count == 2 && Log.Errors.Count == 1);         // the made-up answer holds no adventure
        Log.Errors.Clear();
        // The second word of each entry is the path. A gateway that was not forgotten would show
        // as gatewayStage twice.
        Assert.That(server.asked.ConvertAll(asked => asked.Split(' ')[1]),
            Is.EqualTo(new[] { "/points/gatewayStage", "/points/codeStage" }));
    }

    [Test]
    public void HiddenNamesStayWithTheirHouses()
    {
        OpenScreens();
        var names = BuildingPinUI.Instance;
        // The id serves as the owner's name too, so the text of a pin tells which house it belongs
        // to.
        BuildingPin Name(string id)
        {
            var change = mMapChange.Parse(Json.ReadObject($$"""{"_id":"{{id}}","type":"campaign","building":{"_id":"b","ownerName":"{{id}}"} }"""));
            var house = new SceneObject(id).Add<CampaignBuilding>();
            return names.AddPin(change, house);
        }
        names.Show(0);
        var first = Name("first");
        names.Hide(0);
        // Added while the names are hidden, so it has to turn up with the next Show.
        var second = Name("second");
        names.Show(0.3f);
        game.Step(0.5f);
        // Hiding takes 0.3 seconds and is broken off after 0.1 by the Show below. The full second
        // after that gives a leftover of the hiding time to do its harm before the pins are
        // checked.
        names.Hide(0.3f);
        game.Step(0.1f);
        names.Show(0.3f);                                   // somebody has changed their mind
        game.Step(1);
        Assert.That((first.nameText.text, first.isActive, second.nameText.text, second.isActive),
            Is.EqualTo(("first", true, "second", true)));
        names.RemovePin(first.data);
        // A removed pin is used again for the next house, so nobody may hold on to one after
        // RemovePin.
        Assert.That(Name("third"), Is.SameAs(first), "free again");
    }

    /// <summary>Of two doors side by side, the one where the story goes on keeps its pin, though the other is nearer.</summary>
    [Test]
    public void TheStorysNextDoorCanBeSeen()
    {
        OpenScreens();
        new SceneObject("eye").Add<Camera>();
        // Set before the doors get their pins, and equal to the name of the farther one.
        ViewModel.Instance.shownStage = "next";
        BuildingPinUI.Instance.Show(0);
        BuildingPin Door(string stage, float away)
        {
            var change = mMapChange.Parse(Json.ReadObject($$"""{"_id":"{{stage}}","type":"stage","pointData":{"codeSecond":"{{stage}}"} }"""));
            var house = new SceneObject(stage) { position = new(0, -30, away) }.Add<StageBuilding>();
            return BuildingPinUI.Instance.AddPin(change, house);
        }
        // At 100 and 101 from the eye the two pins fall on nearly the same spot, and there is room
        // for one. The near door also comes first in order, so only the story can speak for the
        // other.
        var (near, next) = (Door("near", 100), Door("next", 101));
        game.Step(0.5f);
        Assert.That((near.hasRoom, next.hasRoom), Is.EqualTo((false, true)));
    }

    /// <summary>
    /// Three stages have two stretches between them, so one finished stage is 1 / 2 = 50%. With all
    /// three finished the current stage is the first again, and progress reads 0%.
    /// </summary>
    [TestCase("true,false,false", 1, "50%")]
    [TestCase("true,true,true", 0, "0%")]                   // it begins anew
    public void APlaceTellsHowFarOneHasCome(string completed, int current, string progress)
    {
        OpenScreens();
        var stages = string.Join(",", completed.Split(',').Select((done, i) => $$"""{"_id":"{{i}}","completed":{{done}},"stage":{"type":"Puzzle"} }"""));
        PoiMenuUI.Instance.Show(mPoi.Parse(Json.ReadObject($$"""{"_id":"p","displayName":{"en":"The Pier"},"stages":[{{stages}}]}""")));
        // The menu opens with its loading sign, and the content follows later, hence the wait
        // before anything is counted.
        Assert.That((PoiMenuUI.Instance.Loading.active, PoiMenuUI.Instance.contentLayer.active), Is.EqualTo((true, false)));
        game.Until(() => PoiMenuUI.Instance.contentLayer.active);
        var menu = PoiMenuUI.Instance;
        var reached = menu.stageIcons.FindAll(icon => icon.circleImage.owner.active).Count;
        // With one stage finished two circles are lit, the finished one and the current one. With
        // all finished the three circles stay lit although the progress is back at 0%.
        Assert.That((menu.stageLineBackground.rect.width, menu.progressText.text, reached, menu.cardItemsLayer.active),
            Is.EqualTo((152f, progress, current == 0 ? 3 : 2, false)));
    }

    [Test]
    public void PointsNearbyTellWhetherTheyAreSpecial()
    {
        var row = Content.Current["NearbyEventListRow"].Make(game.canvas.owner).Get<NearbyEventListRow>()!;
        // The second point has no "featured" at all, which has to count as not special. Each item
        // shows exactly one of its two groups.
        row.Show([mTouchPoint.Parse(Json.ReadObject("""{"featured":true,"displayName":{"en":"A"} }""")), mTouchPoint.Parse(Json.ReadObject("""{"displayName":{"en":"B"} }"""))]);
        Assert.That(row.items.ConvertAll(item => (item.titleText.text, item.highlightGroup.active, item.openedGroup.active)),
            Is.EqualTo(new[] { ("A", true, false), ("B", false, true) }));
    }
}
