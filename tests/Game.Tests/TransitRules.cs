/*
 * Checks how the transit handler leads from scene to scene: the cover over the change, the way
 * back, ways that fail, and where an adventure returns to. Depart runs before each test, makes the
 * handler and starts it in Skittles. A test then asks for a way and usually calls Arrive, which
 * waits for the end of loading and for the cover to be gone. Several tests set Assets.Gate, which
 * is called with the address of an asset, to note what is asked for or to make it fail by
 * throwing.
 */
namespace Streetlore.Tests;

/// <summary>The ways between scenes, and what becomes of a way that leads nowhere.</summary>
public class TransitRules : ServerTest
{
    /// <summary>
    /// A controller whose view the test switches on and off. The flag is static, so it also reaches
    /// controllers that Furnish makes later, and a test that changes it has to set it back for the
    /// others.
    /// </summary>
    sealed class Scene : SceneController
    {
        public static bool isThere = true;
        public override bool isInSight => isThere;
    }

    QimSceneTransitHandler _way = null!;

    /// <summary>
    /// The adventure data and the scene it started from are static and could still hold what an
    /// earlier test left, so both are cleared before the first scene is loaded.
    /// </summary>
    [SetUp]
    public void Depart()
    {
        Content.Current["SceneTransit"].Make(game.canvas.owner);
        _way = QimSceneTransitHandler.Instance;
        mAdventureData.ClearCurrentAdventureData();
        ViewModel.startAdventureFromScene = "";
        Go("Skittles");
    }

    /// <summary>As in every scene with screens.</summary>
    static void Furnish(string scene)
    {
        new SceneObject("controller").Add<Scene>();
        Content.Current["UIController"].Make(Canvas.Main!.owner).rect!.Stretch();
    }

    /// <summary>
    /// Goes past the handler, straight to Scenes.Load, so lastSceneName and the cover play no part.
    /// Furnishing waits until the load is done, so that the controller and screens land in the new
    /// scene.
    /// </summary>
    void Go(string scene)
    {
        var load = Scenes.Load(scene);
        game.Until(() => load.isDone);
        Furnish(scene);
    }

    /// <summary>
    /// The cover may still be there when loading ends, hence the extra 1.5 seconds before it is
    /// checked. If no way is under way, the wait ends at once.
    /// </summary>
    void Arrive()
    {
        game.Until(() => !_way.loading, "the end of the way");
        game.Step(1.5f);
        Assert.That(_way.background.owner.active, Is.False, "nothing covers the scene any more");
    }

    [Test]
    public void OneWayAtATimeAndBackAgain()
    {
        _way.LoadIntoScene("GardenWalk");
        // Asked for while the first way is still open, so it must be dropped: the test arrives in
        // GardenWalk, not ShortPlay.
        _way.LoadIntoScene("ShortPlay");
        game.Step(0.5f);
        Assert.That((Scenes.active, _way.background.owner.active, _way.background.canvasGroup.blocksTouches),
            Is.EqualTo(("Skittles", true, true)), "first the old scene is covered");
        Arrive();
        Assert.That((Scenes.active, _way.lastSceneName), Is.EqualTo(("GardenWalk", "Skittles")));
        // Going back makes the scene just left the new last one, so two returns from GardenWalk
        // lead to Skittles and then to GardenWalk again.
        foreach (var scene in (string[])["Skittles", "GardenWalk"])
        {
            _way.LoadIntoLastScene();
            Arrive();
            Assert.That(Scenes.active, Is.EqualTo(scene));
        }
    }

    [Test]
    public void TheWayToTheMapLeadsFirstToWhereTheAdventureBegan()
    {
        ViewModel.startAdventureFromScene = "GardenWalk";
        _way.LoadIntoMapScene();
        Arrive();
        Assert.That(Scenes.active, Is.EqualTo("GardenWalk"));
        // The same call again, now from the scene where the adventure began, must go on to the
        // map. The request for MapScene is proof enough, so the test does not wait to arrive.
        var asked = new List<string>();
        Assets.Gate = address =>
        {
            asked.Add(address);
            return false;
        };
        _way.LoadIntoMapScene();
        game.Step(1.5f);
        Assert.That(asked, Does.Contain("MapScene"));
    }

    [TestCase("NoSuchScene")]
    [TestCase("GardenWalk")]                                // it is there, but cannot be had now
    public void WhoCannotGetThereStaysWhereTheyWere(string scene)
    {
        // An object of the old scene. Its destruction shows that Skittles was loaded again and not
        // simply left standing.
        var before = game.All("Skittle").First();
        Assets.Gate = address => address != "GardenWalk" ? true : throw new IOException("no connection");
        _way.LoadIntoScene(scene);
        game.Until(() => before.IsDestroyed(), "the old scene, new");
        // The reload took the earlier screens with it, so they are made again before the popup
        // text is read.
        Furnish("Skittles");
        Arrive();
        Assert.That((Scenes.active, PopupUI.Instance.descriptionText.text), Is.EqualTo(("Skittles", "place_unavailable".Tr())));
        // A failed way must leave the handler free for the next one.
        _way.LoadIntoScene("ShortPlay");
        Arrive();
        Assert.That(Scenes.active, Is.EqualTo("ShortPlay"));
    }

    [Test]
    public void TheCoverWaitsForAView()
    {
        Scene.isThere = false;
        try
        {
            // Patience is the time until there is something to see. With 1 the view appears after
            // the one second stepped below, and the cover goes then. With 9 it does not appear,
            // and the cover gives up after 2.5 seconds, since Min(9, 2.5) is 2.5.
            foreach (var (scene, patience) in ((string, float)[])[("GardenWalk", 1), ("ShortPlay", 9)])
            {
                _way.LoadIntoScene(scene);
                game.Until(() => Scenes.active == scene);
                Furnish(scene);
                var arrived = Host.Current.time;
                game.Step(1);
                Assert.That(_way.loading, Is.True, "there is nothing to see yet");
                Scene.isThere = patience == 1;
                game.Until(() => !_way.loading);
                Assert.That(Host.Current.time - arrived, Is.EqualTo(MathF.Min(patience, 2.5f)).Within(0.2f));
                Scene.isThere = false;
                game.Step(1.5f);
            }
        }
        finally { Scene.isThere = true; }
    }

    /// <summary>And one that never gets done must not keep the player under it.</summary>
    [TestCase(30, 30)]
    [TestCase(int.MaxValue, 150)]
    public void TheCoverWaitsUntilTheWorldIsOnTheGraphicsCard(int needed, int asked)
    {
        // Counts how often the handler calls Prepare. With 30 needed, the 30th call answers true
        // and the asking stops; int.MaxValue is not reached, so the handler must stop by itself
        // after about 150 calls.
        var portions = 0;
        game.host.Prepare = () => ++portions >= needed;
        _way.LoadIntoScene("GardenWalk");
        Arrive();
        Assert.That(portions, Is.EqualTo(asked).Within(1));
    }

    [Test]
    public void AnAdventureWithoutAnAddressChangesNothing()
    {
        // Checked without any step in between, so nothing may even have begun.
        _way.LoadIntoAdventureScene(new());
        Assert.That((_way.loading, ViewModel.startAdventureFromScene), Is.EqualTo((false, "")));
    }

    /// <summary>Also when the last one was left for somewhere else.</summary>
    [Test]
    public void AnAdventureLeadsBackToWhereItBegan()
    {
        // Three dollar signs make three braces mark the inserted value, so the single and double
        // braces of the JSON stay as they are.
        mAdventureData Adventure(string scene)
            => mAdventureData.Parse(Json.ReadObject($$$"""{"mapAddress":"{{{scene}}}","data":{"standAloneSystem":true}}"""));
        string From(Action go)
        {
            go();
            Arrive();
            return ViewModel.startAdventureFromScene;
        }
        // Skittles is remembered on the way into the first adventure and kept on the way into the
        // second. The plain way to ShortPlay ends that, so the last adventure must remember
        // ShortPlay.
        Assert.That(From(() => _way.LoadIntoAdventureScene(Adventure("GardenWalk"))), Is.EqualTo("Skittles"));
        Assert.That(From(() => _way.LoadIntoAdventureScene(Adventure("Stall"))), Is.EqualTo("Skittles"), "out of one into the next");
        From(() => _way.LoadIntoScene("ShortPlay"));
        Assert.That(From(() => _way.LoadIntoAdventureScene(Adventure("GardenWalk"))), Is.EqualTo("ShortPlay"));
    }

    [TestCase("""{"mapAddress":"GardenWalk","data":{"standAloneSystem":true}}""", "GardenWalk", "Skittles")]
    [TestCase("torn", "Skittles", "")]
    public void AThingOnTheMapLeadsIntoTheAdventureThatItHolds(string adventure, string scene, string backTo)
    {
        var thing = new SceneObject("thing");
        thing.Add(new MapObject { simJson = adventure });
        // The test adds only the MapObject; this step gives it time to provide the
        // ClickReactObject that is clicked next.
        game.Step(0.1f);
        thing.Get<ClickReactObject>()!.OnClick!(null!);
        Arrive();
        Assert.That((Scenes.active, ViewModel.startAdventureFromScene), Is.EqualTo((scene, backTo)));
    }

    [Test]
    public void WhoSignsOutOnTheWayDoesNotArrive()
    {
        var asked = new HashSet<string>();
        // Add notes the address, and the rest makes the answer false whatever Add returns. A set
        // is used so that asking again for the same address does not count twice.
        Assets.Gate = address => !asked.Add(address) && false;
        _way.LoadIntoScene("GardenWalk");
        // After half a second the old scene is only being covered, so GardenWalk has not been
        // asked for yet. Signing out now must replace that way, leaving LoginScene as the only
        // address.
        game.Step(0.5f);
        Common.Logout(changeScene: true, restart: true, clearToken: true, clearTesterApiUrl: true);
        Arrive();
        Assert.That(asked, Is.EqualTo(new[] { "LoginScene" }));
    }

    /// <summary>
    /// Both values are static and would outlive a change of scene, so Logout has to clear them
    /// itself, here even without a restart.
    /// </summary>
    [Test]
    public void TheNextPlayerFindsNothingOfTheLastOne()
    {
        (Common.showCatalogBook, SuperFansSceneController.toFansDetailName) = (new(), "momo");
        Assets.Gate = _ => false;
        Common.Logout(changeScene: true, restart: false, clearToken: true, clearTesterApiUrl: true);
        Assert.That((Common.showCatalogBook, SuperFansSceneController.toFansDetailName), Is.EqualTo(((mCatalogBook?)null, "")));
    }

    [Test]
    public void TheMapOpensWithoutACover()
    {
        var asked = new List<string>();
        Assets.Gate = address =>
        {
            asked.Add(address);
            throw new IOException("not here");
        };
        var door = new SceneObject("door");
        door.Add<EnterMapSceneController>().ProcessLoadToMapScene();
        // The door must go away although its load failed, and MapScene must have been asked for
        // just once.
        game.Until(door.IsDestroyed);
        Assert.That((string.Join(" ", asked), _way.background.owner.active), Is.EqualTo(("MapScene", false)));
    }
}
