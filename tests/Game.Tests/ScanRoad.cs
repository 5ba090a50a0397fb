/*
 * Puts a drawn QR code before the two scanning screens, ScanUI with its tabs and ScanQrUI without.
 * Photo writes the code into a PNG, the test drops that file on the device, and a PictureCamera
 * passes on whatever Device.Current.PhotoInView returns. The second test gives the camera a source
 * that returns null, so that only the tabs and the campaign list are at work. Both make the
 * UIController and add the camera before a screen is shown.
 */
using SkiaSharp;
using ZXing;
using ZXing.Common;

namespace Streetlore.Tests;

/// <summary>A code is held before the camera.</summary>
public class ScanRoad : PlayedRoad
{
    /// <summary>A photo of a printed code, slightly turned and not quite white.</summary>
    static string Photo(string text, SKColor ink, string folder)
    {
        // The matrix is as large as the sheet below, 240 by 240, so each dark cell becomes a
        // square of one unit. The margin is counted in modules of the code, not in pixels.
        var code = new MultiFormatWriter()
            .encode(text, BarcodeFormat.QR_CODE, 240, 240, new Dictionary<EncodeHintType, object> { [EncodeHintType.MARGIN] = 2 });
        using var surface = SKSurface.Create(new SKImageInfo(640, 480));
        using var paint = new SKPaint { Color = ink };
        surface.Canvas.Clear(new SKColor(0xFF7A8B6C));
        // The turn goes round the sheet's own corner, because the origin is moved first. Its far
        // corner then lies near (404, 354), well inside the 640 by 480 picture.
        surface.Canvas.Translate(190, 90);
        surface.Canvas.RotateDegrees(6);
        using (var paper = new SKPaint { Color = new(0xFFF4ECDD) }) surface.Canvas.DrawRect(0, 0, 240, 240, paper);
        for (var x = 0; x < 240; x++)
            for (var y = 0; y < 240; y++)
                if (code[x, y]) surface.Canvas.DrawRect(x, y, 1, 1, paint);
        using var picture = surface.Snapshot();
        using var png = picture.Encode(SKEncodedImageFormat.Png, 90);
        var file = Path.Combine(folder, "seen.png");
        File.WriteAllBytes(file, png.ToArray());
        return file;
    }

    /// <summary>
    /// Inks are ARGB. The red of the pale one, 0xB8, is only 60 below the paper's 0xF4, while the
    /// dark ink's 0x12 is 226 below.
    /// </summary>
    [TestCase(true, 0xFF12303FU)]
    [TestCase(true, 0xFFB8AF9AU, TestName = "A pale one")]
    [TestCase(false, 0xFF12303FU)]
    public void ACodeIsReadFromTheCamera(bool withTabs, uint ink)
    {
        var folder = Directory.CreateTempSubdirectory();
        using (Begin(LocalizationService.LanguageType.en))
        {
            Content.Current["UIController"].Make(game.canvas.owner);
            var camera = new PictureCamera(Device.Current.PhotoInView);
            Device.Current.cameras.Add(camera);
            Device.Current.locator.MoveTo(22.28795, 114.16285);
            if (withTabs) ScanUI.Instance.Show(0.3f);
            else ScanQrUI.Instance.Show(0.3f);
            game.Step(1);
            ReadTip();
            ReadTip();
            Assert.That((camera.isRunning, withTabs ? ScanUI.Instance.isReading : ScanQrUI.Instance.isReading), Is.EqualTo((true, false)),
                "it sees nothing yet");
            Device.Current.Drop([Photo("https://streetlore.example/?c=HELLO-GLOW", new(ink), folder.FullName)]);
            // The screen may have closed between two looks, so its absence counts as much as its
            // reading.
            game.Until(() => withTabs ? !ScanUI.HasInstance || ScanUI.Instance.isReading : !ScanQrUI.HasInstance
                || ScanQrUI.Instance.isReading, "a picture");
            Look($"scan-{withTabs}-{ink:X}");
            game.Until(() => QimSceneTransitHandler.Instance.loading, "what the code leads to");
            game.Until(() => !camera.isRunning, "the camera to rest");
            Assert.That(Device.Current.PhotoInView(), Is.Null, "a code is read once");
        }
        folder.Delete(recursive: true);
    }

    [Test]
    public void CampaignsThatRunStandBesideTheCamera()
    {
        using (Begin(LocalizationService.LanguageType.zh))
        {
            Content.Current["UIController"].Make(game.canvas.owner);
            var camera = new PictureCamera(() => null);
            Device.Current.cameras.Add(camera);
            ScanUI.Instance.Show(0.3f);
            game.Step(1);
            ReadTip();
            ReadTip();
            ScanUI.Instance.tabBar.OnPress(1);
            game.Until(() => ScanUI.Instance.snapCampaignCustomListView.GetAllActiveItems().Count > 0, "the campaigns");
            // No step lies between the two presses, so a camera that tab 0 has asked for must
            // still be at rest once tab 1 is chosen.
            foreach (var tab in (int[])[0, 1]) ScanUI.Instance.tabBar.OnPress(tab);           // back before the camera has woken up
            game.Step(0.5f);
            Look("scan-campaigns");
            Assert.That((camera.isRunning, ScanUI.Instance.tabBar.items[1].dotText!.text),
                Is.EqualTo((false, $"{ScanUI.GetActiveSnapCampaigns().Count}")));
            // Nothing is pressed after this: the open list has to notice by itself that the
            // campaigns are over.
            foreach (var campaign in ViewModel.Instance.GetActiveSnapCampaigns()) campaign.endDate = TimeService.Now.AddDays(-1);
            game.Step(1.5f);
            Assert.That((ScanUI.Instance.noSnapCampaignBg.active, ScanUI.Instance.snapCampaignCustomListView.GetAllActiveItems().Count),
                Is.EqualTo((true, 0)), "they end while one looks at them");
            ScanUI.Instance.tabBar.OnPress(0);
            game.Step(0.5f);
            Assert.That(camera.isRunning, Is.True);
            // The camera is checked without another step, so going back has to stop it at once.
            ScanUI.Instance.OnPressBack();
            Assert.That(camera.isRunning, Is.False);
        }
    }
}
