/*
 * Checks two camera effects by reading back pixels. One test has a camera write its view to a
 * picture file; the other draws an outline through a second camera and looks for its colour in a
 * screenshot. Both run the window's frames by hand, because the pictures come about only as frames
 * pass.
 */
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
        // The capture is a routine that moves on with the frames. The cap of 200 ends the waiting
        // even if the routine does not.
        for (var patience = 200; patience > 0 && !work.isDone; patience--) window.Run(1);
        using var poster = SKBitmap.Decode(file);
        // The size must come from the call, not from the window of 100 by 100. The pixel must be
        // opaque, and the camera must have let go of its target afterwards.
        Assert.That((poster.Width, poster.Height, poster.GetPixel(5, 5).Alpha, eye.Get<Camera>()!.target),
            Is.EqualTo((320, 180, (byte)255, (LivePicture?)null)));
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void ALineRunsAroundTheThingsOfOneLayer()
    {
        using var host = new Host();
        using var window = new Window(Canvas.Make(200, 100), 200, 100);
        var eye = new SceneObject("eye") { position = new(0, 0, -4), tag = Camera.MainTag };
        eye.Add(new Camera { backdrop = Backdrop.Color, background = SKColors.Black });
        foreach (var (x, layer) in new[] { (-1.5f, Layer.React), (1.5f, Layer.Default) })
            new SceneObject("box") { position = new(x, 0, 0), layer = (int)layer }.Add(new Box { color = SKColors.Red, glow = 1 });
        var second = new SceneObject("second", eye);
        var edges = (EdgeOutlineRenderTextureSetup)second.Add(new EdgeOutlineRenderTextureSetup { outlineCam = second.Add<Camera>() });
        var line = (OutlineBlitFeature)eye.Add(new OutlineBlitFeature { outlineRT = edges, color = SKColors.Blue });

        // Only the middle row is searched, one half at a time: in a picture 200 wide, In(0) looks
        // at 0 to 99 and In(100) at 100 to 199. The limits on blue and red keep the red boxes and
        // the black backdrop from counting as a line.
        string Lined()
        {
            window.Run(3);
            var file = Path.GetTempFileName();
            window.Screenshot(file);
            using var seen = SKBitmap.Decode(file);
            File.Delete(file);
            bool In(int from) => Enumerable.Range(from, seen.Width / 2)
                .Any(x => seen.GetPixel(x, seen.Height / 2) is { Blue: > 150, Red: < 100 });
            return $"{(In(0) ? "left" : "")}{(In(seen.Width / 2) ? "right" : "")}";
        }
        Assert.That(Lined(), Is.EqualTo("left"));
        // With the feature off the line has to vanish, which shows that the blue came from it.
        line.enabled = false;
        Assert.That(Lined(), Is.Empty);
    }
}
