using SkiaSharp;

namespace Engine;

/// <summary>A camera of the device: the game takes its newest picture whenever it wants one.</summary>
public abstract class CameraSource
{
    /// <summary>Pixels: cameras begin with smaller pictures.</summary>
    public const int AwakeFrom = 100;

    public string name { get; init; } = "";
    public bool isFrontFacing { get; init; }
    public bool isRunning { get; private set; }

    /// <summary>What it sees now; none until it has woken up. Belongs to the camera.</summary>
    public SKImage? frame { get; private set; }
    /// <summary>What it sees now, to keep: the picture outlives the frame.</summary>
    public Picture? Look() => frame is { } seen ? Picture.Of(seen.Subset(SKRectI.Create(seen.Width, seen.Height))) : null;
    public int width => frame?.Width ?? 0;
    public int height => frame?.Height ?? 0;

    public void Start()
    {
        if (isRunning) return;
        isRunning = true;
        Begin();
    }

    public void Stop()
    {
        if (!isRunning) return;
        isRunning = false;
        End();
        See(null);
    }

    protected void See(SKImage? picture)
    {
        frame?.Dispose();
        frame = picture;
    }

    protected virtual void Begin() { }
    protected virtual void End() { }
    /// <summary>Once a frame while it runs.</summary>
    internal abstract void Step();
}

/// <summary>Sees a picture file: the last one that the player has dropped on the window or put into the folder.</summary>
public sealed class PictureCamera(Func<string?> newest) : CameraSource
{
    const int FramesBetween = 30;

    int _wait;
    string? _seen;

    protected override void Begin() => (_wait, _seen) = (2, null);

    internal override void Step()
    {
        if (--_wait > 0) return;
        _wait = FramesBetween;
        if (newest() is not { } file || file == _seen) return;
        _seen = file;
        if (SKImage.FromEncodedData(file) is { } picture) See(picture);
    }
}

/// <summary>A real camera, read through the video decoder.</summary>
sealed class VideoCamera(params string[] input) : CameraSource
{
    const int Width = 640, Height = 480;

    FrameReader? _reader;

    protected override void Begin() => _reader = new(Width, Height, FrameReader.Most, input);

    protected override void End()
    {
        _reader?.Dispose();
        _reader = null;
    }

    internal override void Step() { while (_reader?.Take() is { } next) See(next); }
}
