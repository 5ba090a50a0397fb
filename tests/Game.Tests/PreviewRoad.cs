using System.Numerics;

namespace Streetlore.Tests;

/// <summary>The map of another place: one looks around there, and comes back.</summary>
public class PreviewRoad : PlayedRoad
{
    [Test]
    public void APlaceFarAwayIsLookedAt()
    {
        using (Begin(LocalizationService.LanguageType.en))
        {
            var left = 0;
            Common.StartPreviewMode(22.2935f, 114.1612f, withLiveLabel: true, canRotate: true, onPressBack: () => left++);
            game.Until(() => PreviewUI.HasInstance && PreviewUI.Instance.isActive && !QimSceneTransitHandler.Instance.loading, "the place");
            game.Step(1.5f);
            Look("preview-1");
            Assert.That((PreviewUI.Instance.isLive, PreviewUI.Instance.backButton.active, PreviewUI.Instance.actionButton.button.active),
                Is.EqualTo((true, true, false)));
            var angle = GoogleMapEye.Instance.angle;
            game.Drag(new(150, 300), new(230, 300));
            Assert.That(GoogleMapEye.Instance.angle, Is.Not.EqualTo(angle).Within(3));
            game.Tap("backButton");
            game.Until(() => Scenes.active == "MapScene" && !QimSceneTransitHandler.Instance.loading, "the player's own map");
            Assert.That((left, Log.Errors.Concat(_failures)), Is.EqualTo((1, Array.Empty<string>())));
        }
    }
}
