/*
 * Plays through the toy house as a player would: toys are placed, moved and deleted, sprites move
 * in, and the controls of each mode come and go. Each test starts a game with Begin and goes in
 * through Enter, then mixes taps with direct calls on the setup manager. Place leaves a toy in
 * hand, Settle puts it down, and Chair finds it again by its X. Stored reads the saved JSON, so
 * the assertions judge what was written and not just what is on screen. The game.Step calls
 * between actions let game time pass, so that a tap has its effect before the next one.
 */
using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The house that only this device knows.</summary>
public class ToyHouseRoad : PlayedRoad
{
    /// <summary>
    /// Looked up at each use, because the instance goes with the scene and a later Enter brings
    /// another.
    /// </summary>
    static InHomeManager House => InHomeManager.instance!;
    static InHomeSetupManager Floor => House.inHomeSetupManager;
    /// <summary>
    /// Parsed again at each access, so it shows what is saved at that moment.
    /// </summary>
    static List<InHomeObjData> Stored => InHomeObjData.ParseAll(Json.Read(StorageService.GetString("HomeObjDataJson")!) as JsonList);

    /// <summary>
    /// Also used to load the house again from inside it. The old manager can satisfy the first half
    /// of the condition then, so the check on loading is what makes it wait.
    /// </summary>
    void Enter()
    {
        QimSceneTransitHandler.Instance.LoadIntoScene("InHomeScene");
        game.Until(() => InHomeManager.instance?.inHomeGroup is not null && !QimSceneTransitHandler.Instance.loading, "the toy house");
        game.Step(1.5f);
    }

    /// <summary>
    /// Takes a toy from the backpack and returns it still in hand. The number is the position of
    /// its button, not an id, and the Y of the target is ignored: the toy keeps the height it was
    /// spawned at. The last step gives the game time to judge the new spot before a test reads
    /// canMove.
    /// </summary>
    SceneObject Place(int toy, Vector3 at)
    {
        game.Tap("_backpackBtn");
        game.Step(0.1f);
        game.Tap(House.inHomeGroup.backpackGp!.Get<InHomeBackPackPage>()!.spawnButtonGp.children[toy]);
        game.Step(0.1f);
        game.Tap("backpackDialogConfirmBtn");
        game.Step(0.2f);
        var made = Floor.currentSpawnObj!;
        made.worldPosition = made.worldPosition with { X = at.X, Z = at.Z };
        game.Step(0.3f);
        return made;
    }

    /// <summary>
    /// Compares X alone, so Chair(6) takes the first toy strictly between 5.5 and 6.5, whatever its
    /// Z. First throws if none stands there; null comes back only when the floor's owner is no
    /// longer alive.
    /// </summary>
    static SceneObject Chair(float x)
        => Floor.owner.IsAlive()
        ? Host.Current.roots.First(thing => thing.tag == "HomeObj" && MathF.Abs(thing.worldPosition.X - x) < 0.5f) : null!;

    /// <summary>
    /// A toy in hand carries an InHomeObject, and losing it is the sign of rest. Use this only
    /// where the toy may stand, as it waits for that sign.
    /// </summary>
    void Settle(SceneObject toy)
    {
        Floor.MoveBtnClick("Confirm");
        game.Until(() => toy.Get<InHomeObject>() is null, "a toy at rest");
    }

    [Test]
    public void ToysStayWhereTheyWerePut()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            Enter();
            Look("1-empty");
            // The second toy only gets its type here; it is taken from the chest further down.
            var (first, second) = (Place(2, new(-6, 0, 0)), default(SceneObject));
            Look("2-in-hand");
            Settle(first);
            Look("3-settled");
            // Half a unit from the first toy on Z, which is too close for both.
            second = Place(2, new(-6, 0, 0.5f));
            Assert.That(second.Get<InHomeObject>()!.canMove, Is.False, "two cannot be in one place");
            // Clicked directly and not through Settle, which would wait for a toy that must not
            // come to rest.
            Floor.MoveBtnClick("Confirm");
            Look("4-not-here");
            Assert.That(Floor.currentSpawnObj, Is.EqualTo(second), "and it stays in hand");
            game.PressKey(Key.Escape);
            // That loading is false shows that the key put the toy away and did not also lead out
            // of the house.
            Assert.That((Floor.currentSpawnObj, QimSceneTransitHandler.Instance.loading), Is.EqualTo(((SceneObject?)null, false)), "back into the chest");
            second = Place(2, new(-6, 0, 0.5f));
            // The same toy goes from the refused spot to a free one, so a refusal must not outlast
            // the place it was given for.
            second.worldPosition = second.worldPosition with { X = 6 };
            game.Step(0.3f);
            Settle(second);
            Assert.That(Stored.ConvertAll(toy => (toy._id, MathF.Round(toy.posX))), Is.EqualTo(new[] { ("2", -6f), ("2", 6f) }));

            // Loads the house anew, so the toys found from here on have to come from what was
            // saved.
            Enter();
            Look("5-again");
            game.Tap(Chair(6));
            game.Step(0.2f);
            Look("6-taken");
            Floor.MoveBtnClick("Move");
            // X stays at 6, so Chair(6) finds the toy whether or not Cancel works, and Z decides:
            // a toy left at 8 fails the tolerance of 0.7 around 0.
            Floor.currentSpawnObj!.worldPosition = new(6, 3, 8);
            game.Step(0.2f);
            Floor.MoveBtnClick("Cancel");
            Assert.That(Chair(6).worldPosition.Z, Is.EqualTo(0).Within(0.7f), "put back");
            game.Step(0.2f);
            game.Tap(Chair(6));
            game.Step(0.2f);
            Floor.MoveBtnClick("Move");
            var moved = Floor.currentSpawnObj!;
            moved.worldPosition = new(9, 1, 8);
            game.Step(0.2f);
            Settle(moved);
            Assert.That(Stored.ConvertAll(toy => MathF.Round(toy.posX)), Is.EqualTo(new[] { -6f, 9f }), "only the one that was moved");
            game.Step(0.2f);
            game.Tap(Chair(-6));
            game.Step(0.2f);
            Floor.MoveBtnClick("Delete");
            Assert.That(Stored.ConvertAll(toy => MathF.Round(toy.posX)), Is.EqualTo(new[] { 9f }));
        }
    }

    /// <summary>
    /// A toy at X -9.5 stands so far to the side that buttons around it could fall outside the
    /// screen. The middle of each button is measured against the canvas width, both ends included.
    /// </summary>
    [Test]
    public void WhatStandsAtTheEdgeCanStillBeMoved()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            Settle(Place(2, new(-9.5f, 0, 0)));
            game.Tap(Chair(-9.5f));
            game.Step(0.2f);
            var places = House.inHomeGroup.infoGp!.children.Select(button => button.rect!.OnScreen(0.5f, 0.5f).X);
            Assert.That(places, Is.All.InRange(0, game.canvas.pixels.X), "one of them moves it");
        }
    }

    [Test]
    public void SpritesMoveInAndWalkAbout()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            game.Tap("_charatorBtn");
            game.Step(0.2f);
            var page = game.canvas.owner.FirstWithin<InHomeCharactorBackpackGp>()!;
            // Three taps on the same entry add three sprites, and taking out the second leaves the
            // two that are expected below.
            for (var i = 0; i < 3; i++) game.Tap(page.createContent.children[0]);
            game.Tap(page.deleteContent.children[1]);
            Assert.That(page.homeCharactorDatas(), Has.Count.EqualTo(2));
            Look("1-who");
            game.Tap("ConfirmBtn");
            game.Step(0.2f);
            var resting = House.inHomeCharactorManager.charactorGp.children.ConvertAll(sprite => (sprite, place: sprite.worldPosition));
            game.Until(() =>                                    // one may be back, or at rest, when the other sets out
            {
                // A sprite is struck off the first time it is seen more than 1 unit from its
                // start, so the list shrinks while the condition is being polled.
                resting.RemoveAll(walker => Vector3.Distance(walker.sprite.worldPosition, walker.place) > 1);
                return resting.Count == 0;
            }, "a walk of each");
            Look("2-walking");
            Assert.Multiple(() =>
            {
                // Compared as text, so the field names and the lack of spaces count too.
                Assert.That(StorageService.GetString("HomeCharactorDataJson"), Is.EqualTo("""[{"_id":"0"},{"_id":"0"}]"""));
                Assert.That(page.owner.active, Is.False);
            });
        }
    }

    [Test]
    public void EachModeHasItsOwnControls()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Enter();
            // Joins the names that are found, in the order of the array, so the expected strings
            // must keep that order. With none on screen the result is empty.
            string Shown() => string.Join(' ', ((string[])["_menuBtn", "_bottomEditBtnGp", "_visitIdBtn", "_bottomVisitBtnGp"])
                .Where(name => game.All(name).Any()));
            game.Tap("_viewBtn");
            Assert.That((Shown(), Floor.stage), Is.EqualTo(("", 0)), "who only looks sees nothing but the house");
            game.Tap(new Vector2(180, 400));
            Assert.That((Shown(), Floor.stage), Is.EqualTo(("_menuBtn _bottomEditBtnGp", 1)), "a tap leads back");
            game.Tap("_menuBtn");
            game.Step(0.2f);
            game.Tap("_visitBtn");
            game.Step(0.2f);
            Look("1-doors");
            game.Tap("_searchVisitBtn");
            Assert.That((Shown(), game.All("_visitGp").Any()), Is.EqualTo(("_visitIdBtn _bottomVisitBtnGp", false)));
            game.Tap("_visitIdBtn");
            game.Step(0.2f);
            Look("2-visiting");
            game.Tap("_backBtn");
            game.Tap("_menuBtn");
            game.Step(0.2f);
            game.Tap(game.canvas.owner.FirstWithin<GoToBoxHomeButton>()!.owner);
            game.Until(() => BoxHomeManager.HasInstance && BoxHomeManager.Instance.spaceShip is not null, "the way home");
            game.Step(0.5f);
            // After the way out, the last scene must be the one from before the house and not the
            // house itself, and the manager must have let go of its static instance.
            Assert.That((QimSceneTransitHandler.Instance.lastSceneName, InHomeManager.instance),
                Is.EqualTo(("EmptyScene", (InHomeManager?)null)), "who goes out is where they came from");
            Enter();
            game.Tap("_exitBtn");
            // Waits for any scene but the house and names the right one afterwards, so a wrong way
            // out fails with its name and not as a timeout.
            game.Until(() => Scenes.active != "InHomeScene" && !QimSceneTransitHandler.Instance.loading, "the way out");
            Assert.That(Scenes.active, Is.EqualTo(SceneNames.BoxHome), "the toys stand in one's home");
        }
    }
}
