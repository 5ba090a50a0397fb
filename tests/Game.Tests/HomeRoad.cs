namespace Streetlore.Tests;

/// <summary>A room of one's own: what stands where, and what is kept.</summary>
public class HomeRoad : PlayedRoad
{
    [Test]
    public void FurnitureIsMovedTurnedAndKept()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            QimSceneTransitHandler.Instance.LoadIntoScene("BoxHomeScene");
            game.Until(() => BoxHomeManager.HasInstance && BoxHomeManager.Instance.spaceShip is not null && !QimSceneTransitHandler.Instance.loading, "the home");
            game.Step(1);
            Look("1-welcome");
            HomeOnboardingUI.Instance.OnPressEnd();
            game.Step(1);
            Look("2-room");
            var home = BoxHomeManager.Instance;
            Assert.That(home.setup.homeObjDatas, Has.Count.EqualTo(5));
            Assert.That(home.charactor.charactorGp, Has.Count.EqualTo(1));

            game.Tap("confirmBtn");
            game.Step(0.6f);
            Look("3-furnish");
            var chair = home.setup.furnitureContent.children.First(piece => piece.Get<FurnitureObj>()!._id == "item-wooden_chair");
            home.setup.currentObj = chair;
            home.UI.itemEditPanel.RotaBtnOnClick();
            Assert.That((chair.Get<BoxHomeObject>()!.homeObjData.rota, home.setup.CheckSelfData()), Is.EqualTo((180, false)));
            game.Step(0.6f);
            Look("4-turned");
            BoxHomeInventoryUI.Instance.Show(0.3f);
            game.Step(0.6f);
            Look("5-bag");
            BoxHomeInventoryUI.Instance.Hide(0);
            game.Tap("confirmBtn");
            game.Until(() => home.stage == BoxHomeManager.stageType.profile, "the saved room");
            game.Run(async () => Assert.That((await ApiService.GetBoxHomeProfileData()).rooms[0].furnitureData.Single(piece => piece.itemID == "item-wooden_chair").data.rota, Is.EqualTo(180)));
            home.UI.profilePanel.SwitchHomeSpaceShip();
            game.Step(1);
            Look("6-boat");
            Assert.That(Log.Errors.Concat(_failures), Is.Empty);
        }
    }
}
