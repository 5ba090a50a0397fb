using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;
using SkiaSharp;

namespace Engine;

/// <summary>Reads the frames of a video a little ahead of the one that shows.</summary>
sealed class FrameReader : IDisposable
{
    /// <summary>Pictures a second: as many as a video has, and no more than these.</summary>
    public const int Most = 30;
    const int Ahead = 4;

    readonly BlockingCollection<SKImage> _frames = new(Ahead);
    readonly CancellationTokenSource _end = new();

    /// <param name="input">How the decoder finds the video: a file, or a camera of the system.</param>
    public FrameReader(int width, int height, float rate, params string[] input)
    {
        string[] output = ["-an", "-vf", string.Create(CultureInfo.InvariantCulture, $"fps={rate},scale={width}:{height}"), "-pix_fmt", "rgba", "-f", "rawvideo", "pipe:1"];
        var info = new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Opaque);
        new Thread(() => Read(["-v", "error", .. input, .. output], info)) { IsBackground = true, Name = "Video" }.Start();
    }

    public static FrameReader OfFile(string file, Ffmpeg.Facts facts, float from, bool loop) => new(facts.Width, facts.Height, facts.Rate,
    [
        "-protocol_whitelist", "file,pipe", .. loop ? ["-stream_loop", "-1"] : (string[])[],
        .. from > 0 ? ["-ss", from.ToString("0.###", CultureInfo.InvariantCulture)] : (string[])[], "-i", file,
    ]);

    /// <summary>Starts the decoder, too: that takes longer than a frame may.</summary>
    void Read(string[] command, SKImageInfo info)
    {
        try
        {
            using var process = Ffmpeg.Start("ffmpeg", command);
            using var film = process.StandardOutput.BaseStream;         // a decoder that was started by another program ends with it
            using var end = _end.Token.Register(() => Kill(process));
            while (Next(film, info) is { } frame) _frames.Add(frame, _end.Token);
        }
        catch (Exception e) when (e is OperationCanceledException or IOException or ObjectDisposedException or Win32Exception) { }
        finally
        {
            _frames.CompleteAdding();
            if (_end.IsCancellationRequested) while (Take() is { } late) late.Dispose();
        }
    }

    /// <summary>The bytes arrive where the picture keeps them.</summary>
    static unsafe SKImage? Next(Stream stream, SKImageInfo info)
    {
        using var pixels = SKData.Create(info.BytesSize);
        var bytes = new Span<byte>((void*)pixels.Data, info.BytesSize);
        return stream.ReadAtLeast(bytes, bytes.Length, throwOnEndOfStream: false) == bytes.Length ? SKImage.FromPixels(info, pixels) : null;
    }

    static void Kill(Process process)
    {
        try { process.Kill(); }
        catch (Exception e) when (e is InvalidOperationException or Win32Exception) { }      // it had ended by itself, or ends right now
    }

    public bool isOver => _frames.IsCompleted;
    /// <summary>Belongs to whoever takes it.</summary>
    public SKImage? Take() => _frames.TryTake(out var frame) ? frame : null;

    public void Dispose()
    {
        _end.Cancel();
        while (Take() is { } frame) frame.Dispose();
    }
}
