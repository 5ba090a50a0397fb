using SkiaSharp;

namespace Streetlore.Tests;

public class CaptureRules : HiddenScreen
{
    [Test]
    public void ACameraWritesWhatItSeesAsAPicture()
    {
        var folder = Directory.CreateTempSubdirectory("capture-").FullName;
        _ = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
        using var host = new Host();
        using var window = new Window(Canvas.Make(100, 100), 100, 100);
        var eye = new SceneObject("eye");
        eye.Add<Camera>();
        var file = Path.Combine(folder, "Poster.png");
        var work = eye.Add<VogScreenCapture>().StartRoutine(eye.Get<VogScreenCapture>()!.Capture(file, 320, 180));
        for (var patience = 200; patience > 0 && !work.isDone; patience--) window.Run(1);
        using var poster = SKBitmap.Decode(file);
        Assert.That((poster.Width, poster.Height, poster.GetPixel(5, 5).Alpha, eye.Get<Camera>()!.target), Is.EqualTo((320, 180, (byte)255, (LivePicture?)null)));
        Directory.Delete(folder, recursive: true);
    }
}
