namespace Streetlore.Tests;

/// <summary>The map: where one stands, what one sees there, and the door to an adventure.</summary>
public class MapRoad : PlayedRoad
{
    [Test]
    public void AStageIsEnteredFromTheMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("MapScene");
            game.Until(() => VectorMapController.HasInstance && VectorMapController.Instance.inited && !QimSceneTransitHandler.Instance.loading, "the map");
            game.Until(() => VectorMapController.Instance.map.isComplete, "the city");
            game.Step(2);
            ReadTip();
            var angle = GoogleMapEye.Instance.angle;
            game.Drag(new(187, 300), new(237, 300));
            Assert.That(GoogleMapEye.Instance.angle, Is.GreaterThan(angle + 5), () => "a finger turns the map, unless it meets " + Canvas.Main!.HitAt(new(187, 300))?.path);
            Look("1-map");
            NewMenuUI.Instance.Show(0.3f);
            game.Step(1);
            Look("2-menu");
            NewMenuUI.Instance.OnPressBack();
            game.Step(1);
            HomeUI.Instance.OnPressExplore();
            game.Step(1);
            Look("3-explore");
            Assert.That(ExplorePopupUI.Instance.buttonText.text, Is.Not.Empty);
            ExplorePopupUI.Instance.Hide(0);

            var door = VectorMapController.Instance.features.Values.Select(group => group.features[0].owner.Get<StageBuilding>()).First(stage => stage is not null)!;
            Assert.That(door.owner.worldPosition.Length(), Is.LessThan(200), "the first stage is told around the corner");
            door.OnClick(null!);
            game.Until(() => QrStageMenuUI.HasInstance && QrStageMenuUI.Instance.isActive, "the menu of the stage");
            game.Step(1);
            Look("4-stage");
            game.Tap("start");
            game.Until(AdventureSceneCore.IsReady, "the adventure");
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
