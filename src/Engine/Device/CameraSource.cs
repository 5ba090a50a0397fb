using SkiaSharp;

namespace Engine;

/// <summary>A camera of the device: the game takes its newest picture whenever it wants one.</summary>
public abstract class CameraSource
{
    public string name { get; init; } = "";
    public bool isFrontFacing { get; init; }
    public bool isRunning { get; private set; }

    /// <summary>What it sees now; none until it has woken up. Belongs to the camera.</summary>
    public SKImage? frame { get; protected set; }
    public int width => frame?.Width ?? 0;
    public int height => frame?.Height ?? 0;

    public void Start() { if (!isRunning) { isRunning = true; Begin(); } }

    public void Stop()
    {
        if (!isRunning) return;
        isRunning = false;
        End();
        frame?.Dispose();
        frame = null;
    }

    protected abstract void Begin();
    protected virtual void End() { }
}

/// <summary>Sees picture files: what a player drops on the window or puts into a folder.</summary>
public sealed class PictureCamera(Func<string?> newest) : CameraSource
{
    protected override void Begin() => Look();

    /// <summary>Looks again, as after another picture has come.</summary>
    public void Look()
    {
        if (!isRunning || newest() is not { } file || SKImage.FromEncodedData(file) is not { } picture) return;
        frame?.Dispose();
        frame = picture;
    }
}
