using System.Numerics;
using Streetlore.Server;

namespace Streetlore.Tests;

/// <summary>The first adventure, played from its door to the rewards and back, against the game's own server.</summary>
public partial class AdventureRoad
{
    static readonly string Folder = Directory.CreateTempSubdirectory("streetlore-road-").FullName;
    /// <summary>Set to a folder, the test leaves pictures of its way there.</summary>
    static readonly string? Pictures = Environment.GetEnvironmentVariable("STREETLORE_PICTURES");

    readonly List<string> _failures = [];
    GameServer _server = null!;
    Headless game = null!;

    [OneTimeSetUp]
    public async Task Open()
    {
        Environment.SetEnvironmentVariable("STREETLORE_DATA", Folder);
        _server = await GameServer.Start(new() { seed = 4, log = _failures.Add });
        ApiService.overrideApuUrl = _server.address;
    }

    [OneTimeTearDown]
    public async Task Close()
    {
        ApiService.overrideApuUrl = "";
        ApiService.SetAccessToken(null, null);
        await _server.DisposeAsync();
        Directory.Delete(Folder, recursive: true);
    }

    void Look(string name) { if (Pictures is not null) game.Screenshot(Path.Combine(Pictures, name + ".png")); }

    /// <summary>Signed in as somebody new, with the world's data at hand.</summary>
    async Task Arrive()
    {
        var model = ViewModel.Instance;
        model.HandleGameConfigs(await ApiService.GetGameConfigs());
        AppConfig.Setup(await ApiService.GetAppConfigs());
        model.HandleAuthData(await ApiService.Register(null, null, null), true, true);
        model.HandleAuthData(await ApiService.CreatePlayer("Sunny", true, null), false, true);
        DataCollection.Set(await ApiService.GetGameData(""));
    }

    async Task Enter(string stage) => Common.GoToAdventureScene(await ApiService.StartQrStage("stage-" + stage, "scene-" + stage));

    void Aim(Vector3 at)
    {
        var eye = AdventurePlayerCameraController.Instance;
        for (var i = 0; i < 40; i++)
        {
            var way = at - eye.eye.worldPosition;
            eye.SetLockingDirection(new(-MathF.Atan2(way.Y, new Vector2(way.X, way.Z).Length()) * 180 / MathF.PI, MathF.Atan2(way.X, way.Z) * 180 / MathF.PI, 0));
        }
        game.Step(0.1f);
    }

    [Test]
    public void TheFirstLanternIsWoken()
    {
        Log.Errors.Clear();
        LocalizationService.SetLanguage(LocalizationService.LanguageType.en);
        TextKey.Offer(new Content(Path.Combine(AppContext.BaseDirectory, "content")));
        using (game = new Headless())
        {
            Game.Open("EmptyScene");
            game.Run(Arrive);
            var glimmers = ViewModel.Instance.GetPlayerItemCount("item-glimmer");
            game.Run(() => Enter("first_lantern"));
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            game.Until(() => !VogECS_Core.Instance.isPause || TipsUI.HasInstance, "the end of the banner");
            game.Step(1);
            Look("0-tip");
            if (TipsUI.HasInstance) TipsUI.Instance.OnPressClose();
            game.Step(1);
            Look("1-alley");

            var lanterns = Pool.GetAccessComponentList<cPropPart>().Where(part => part.Prop.propName == "lantern_post").ToList();
            Assert.That(lanterns, Has.Count.EqualTo(4));
            foreach (var lantern in lanterns)
            {
                for (var tries = 0; tries < 6 && lantern.CurrentPartStatus.key == "asleep"; tries++)
                {
                    Aim(lantern.Present.partCollider!.owner.worldPosition + Vector3.UnitY * (0.3f * tries));      // a little higher each time
                    game.Tap(BattleUI.Instance.battleControl.GetCurrentSlot().owner);
                    game.Step(0.3f);
                    if (lantern == lanterns[0] && tries == 0) Look("2-throw");
                    game.Step(1.2f);
                }
                Assert.That(lantern.CurrentPartStatus.key, Is.EqualTo("awake"), () => "a thrown bean bag wakes it. " + string.Join(" | ", Log.Errors));
            }
            Look("3-awake");
            Assert.That(cAdventureObjective.Instance.objectiveCompleted);
            game.Tap(BattleUI.Instance.completeButton);
            game.Step(1);
            Look("4-complete");
            game.Until(() => NewBattleResultUI.HasInstance, "the results");
            game.Step(1);
            Look("5-results");
            while (GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive)
            {
                GetNewItemUI.Instance.OnPressNext();
                game.Step(0.5f);
            }
            Look("6-rewards");
            game.Tap("next");
            game.Until(() => Scenes.active == "EmptyScene" && !QimSceneTransitHandler.Instance.loading, "the way back");
            Assert.That(ViewModel.Instance.GetPlayerItemCount("item-glimmer"), Is.GreaterThan(glimmers), "the rewards have arrived");
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
