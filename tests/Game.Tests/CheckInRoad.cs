/*
 * Plays three ways that start at the map, each in an English game opened by Begin. Every change of
 * scene is waited for in the same manner: the new page or map must exist and be ready, and the
 * transit handler must have stopped loading. Where a test makes the UIController screens itself,
 * it waits for the loading to begin, destroys them, and then waits for the new scene. The device's
 * place, cameras, permissions and photo folder are set through Device.Current.
 */
namespace Streetlore.Tests;

/// <summary>Ways that lead off the map: to a photo with somebody from here, to the square, and to another part of the town.</summary>
public class CheckInRoad : PlayedRoad
{
    [Test]
    public void AnotherPlaceIsLookedAtAndLeft()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            Device.Current.locator.MoveTo(22.28795, 114.16285);
            // The place looked at is about a kilometre from where the player stands, so it cannot
            // be mistaken for the player's own surroundings.
            Common.StartPreviewMode(22.2801f, 114.1588f, true, true, () => { });
            game.Until(() => PreviewUI.HasInstance && PreviewUI.Instance.isActive && !QimSceneTransitHandler.Instance.loading,
                "the other place");
            Look("preview");
            Assert.That((Scenes.active, PreviewUI.Instance.isLive), Is.EqualTo(("MapPreviewScene", true)));
            PreviewUI.Instance.OnPressBack();
            game.Until(() => MapSceneController.HasInstance && VectorMapController.Instance.inited
                && !QimSceneTransitHandler.Instance.loading, "the map");
            // Changing the language replaces the map's controller. The old one is kept for
            // comparison, since the old map is already inited and would end the wait before
            // anything had been reloaded.
            var before = MapSceneController.Instance;
            LocalizationService.ChangeLanguage(LocalizationService.LanguageType.zh);
            game.Until(() => MapSceneController.Instance != before && VectorMapController.Instance.inited
                && !QimSceneTransitHandler.Instance.loading, "the map in another language");
            game.Step(2);
        }
    }

    [Test]
    public void TheSquareShowsWhatIsOnAndLeadsToTheMap()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var screens = Content.Current["UIController"].Make(game.canvas.owner);
            Device.Current.locator.MoveTo(22.28795, 114.16285);
            // Another tune is started on purpose, so that finding MapDay at the end proves that
            // entering the square changed the music.
            SoundManager.PlayBgm(SoundManager.BgmType.SuperFans);
            // The point arrives through a callback, so the popup opens some time after this call
            // and has to be waited for.
            ViewModel.Instance.GetRetailPoint("sunny_books_square", point => RetailDetailPopupUI.Instance.Show(point));
            game.Until(() => RetailDetailPopupUI.HasInstance && RetailDetailPopupUI.Instance.isActive, "the bookshop");
            game.Step(0.5f);
            // The button is picked by its position on the page. If the order of the buttons
            // changes, this index has to follow.
            game.Tap(RetailDetailPopupUI.Instance.infoPage.buttons[1].owner);
            // The start of the loading is awaited first. Otherwise the later test for "not
            // loading" could already hold before the change of scene has begun.
            game.Until(() => QimSceneTransitHandler.Instance.loading);
            screens.Destroy();                              // as the old scene's own do
            game.Until(() => CenterUI.HasInstance && CenterUI.Instance.isActive && !QimSceneTransitHandler.Instance.loading, "the square");
            game.Step(1);
            Look("square");
            Assert.That(CenterUI.Instance.iconParent.children.Count, Is.EqualTo(ViewModel.Instance.campaignIcons!.Count));
            Assert.That(SoundManager.Instance.currentBgmType, Is.EqualTo(SoundManager.BgmType.MapDay), "the club's music stays in the club");
            game.Tap("inactiveMapButton");
            game.Until(() => MapSceneController.HasInstance && VectorMapController.Instance.inited
                && !QimSceneTransitHandler.Instance.loading, "the map");
        }
    }

    [Test]
    public void APhotoProvesTheVisit()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var screens = Content.Current["UIController"].Make(game.canvas.owner);
            Device.Current.locator.MoveTo(22.28795, 114.16285);
            // The order matters: the finder begins with the first camera, which delivers a
            // picture, and changes to the second, which is there but gives null.
            Device.Current.cameras.AddRange([new PictureCamera(() => Path.Combine(AppContext.BaseDirectory,
                "content/wallpapers/default.jpg")), new PictureCamera(() => null)]);
            // Forbidden before the finder opens, so that it meets the refusal first.
            Device.Current.forbidden.Add("camera");
            Common.HandleRedirect("eventDetails", "glow_portrait");
            game.Until(() => EventDetailUI.HasInstance && EventDetailUI.Instance.isActive, "Old Glow's page");
            game.Step(0.5f);
            Look("glow-page");
            EventDetailUI.Instance.items[0].images[1].OnPress();
            game.Until(() => QimSceneTransitHandler.Instance.loading);
            screens.Destroy();                              // as the old scene's own do
            game.Until(() => SnapCheckInTakePhotoUI.HasInstance && SnapCheckInTakePhotoUI.Instance.isActive, "the finder");
            Assert.That((QimSceneTransitHandler.Instance.loading, SnapCheckInCore.Instance.overlayGraphic!.children.Count),
                Is.EqualTo((false, 1)), "somebody stands in the picture");

            var (finder, screen) = (SnapCheckInCore.Instance.webCamDisplayObject, SnapCheckInTakePhotoUI.Instance);
            game.Step(3);
            // After three seconds without permission the popup is up, the finder has no picture
            // and the text is still fully visible.
            Assert.That((PopupUI.Instance.isActive, PopupUI.Instance.descriptionText.text, finder.picture, screen.textCanvasGroup.alpha),
                Is.EqualTo((true, "camera_permission_popup".Tr(), (Picture?)null, 1)), "it asks, and waits");
            // Nobody presses anything after the permission is given: the popup has to close and
            // the picture has to appear by themselves.
            Device.Current.forbidden.Clear();
            game.Until(() => !PopupUI.Instance.isActive && finder.picture is not null, "the camera, allowed elsewhere");
            Look("finder");
            screen.OnPressChangeCamera();
            game.Step(1);
            Assert.That(finder.picture, Is.Null, "the other camera is still waking up");
            // With two cameras, a second change leads round to the first one again.
            screen.OnPressChangeCamera();
            game.Until(() => finder.picture is not null, "the first camera again");
            game.Step(4);
            // The text had an alpha of 1 while the finder was waiting. Four seconds after the
            // picture is back it must have faded out completely.
            Assert.That(screen.textCanvasGroup.alpha, Is.Zero);

            // The result page is opened directly with an empty picture of 30 by 40, so what
            // follows does not depend on the finder's shutter.
            SnapCheckInPhotoResultUI.Instance.Show(Picture.Of(SkiaSharp.SKImage.FromBitmap(new(30, 40))));
            game.Step(0.5f);
            var album = Device.Current.photoFolder;
            // The path of an existing file makes saving fail, which leads to the error message.
            // The real folder is kept in album and put back before the second try.
            Device.Current.photoFolder = Path.Combine(AppContext.BaseDirectory, "content/wallpapers/default.jpg");      // no folder can be there
            game.Tap("download");
            game.Step(0.5f);
            Assert.That(PopupUI.Instance.descriptionText.text, Is.EqualTo("unknown_error".Tr()));
            PopupUI.Instance.Hide(0);
            Device.Current.photoFolder = album;
            game.Tap("download");
            game.Step(0.5f);
            // Two tries must leave one photo, and the message must have changed from the error to
            // the success.
            Assert.That((Device.Current.Photos().Count, PopupUI.Instance.descriptionText.text),
                Is.EqualTo((1, "SnapCheckInPhotoResultUI__download_success".Tr())));
            PopupUI.Instance.Hide(0);
            game.Tap("upload");
            game.Until(() => NewBattleResultUI.HasInstance, "the result");
            Assert.That(ViewModel.Instance.GetPlayerItemCount("item-red_lantern"), Is.EqualTo(1));
            game.Step(1);
            Look("check-in-result");
            // A check-in shares the result screen with battles, but shows the default title and
            // hides the score.
            Assert.That((NewBattleResultUI.Instance.stageNameText.text, NewBattleResultUI.Instance.scoreGroup.active),
                Is.EqualTo(("NewBattleResultUI__default_title".Tr(), false)));
            // New items may be shown one after another. They are all dismissed before "next" is
            // tapped, with half a second after each press for the page to change or close.
            while (GetNewItemUI.HasInstance && GetNewItemUI.Instance.isActive)
            {
                GetNewItemUI.Instance.OnPressNext();
                game.Step(0.5f);
            }
            game.Tap("next");
            game.Until(() => Scenes.active == "MapScene" && !QimSceneTransitHandler.Instance.loading, "the map");
        }
    }
}
