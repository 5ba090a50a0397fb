using System.Collections.Concurrent;
using System.ComponentModel;
using System.Diagnostics;
using System.Globalization;

namespace Engine;

/// <summary>The decoder is a program of the system, run beside the game. Every word it gets is one argument.</summary>
static class Ffmpeg
{
    static bool? _isThere;

    public static bool isThere
    {
        get
        {
            if (_isThere is { } known) return known;
            try
            {
                using var process = Start("ffmpeg", "-version");
                process.StandardOutput.ReadToEnd();
                _isThere = true;
            }
            catch (Win32Exception) { _isThere = false; }
            return _isThere.Value;
        }
        set => _isThere = value;                            // for tests
    }

    public static Process Start(string program, params string[] words)
    {
        var process = Process.Start(new ProcessStartInfo(program, words)
        {
            RedirectStandardOutput = true, RedirectStandardError = true, RedirectStandardInput = true,
            CreateNoWindow = true,                          // Windows would open a black one over the game
        })!;
        process.ErrorDataReceived += static (_, _) => { };  // read away, or it would wait for us
        process.BeginErrorReadLine();
        return process;
    }

    /// <param name="Rate">Pictures a second, as they are shown.</param>
    public readonly record struct Facts(int Width, int Height, float Rate, float Seconds, bool HasSound);

    static readonly ConcurrentDictionary<(string File, DateTime Written), Facts> Known = new();

    /// <summary>What a file holds. To ask takes longer than a start of the film, so it is asked once.</summary>
    public static Facts FactsOf(string file) => Known.GetOrAdd((file, File.GetLastWriteTimeUtc(file)), static film => Ask(film.File));

    static Facts Ask(string file)
    {
        using var process = Start("ffprobe", "-v", "error", "-protocol_whitelist", "file",
            "-show_entries", "stream=codec_type,width,height,r_frame_rate:format=duration", "-of", "default=noprint_wrappers=1", file);
        int width = 0, height = 0;
        var (rate, seconds, sound) = (0f, 0f, false);
        while (process.StandardOutput.ReadLine() is { } line)
        {
            var (name, value) = line.Split('=') is [var n, var v] ? (n, v) : ("", "");
            if (name == "codec_type") sound |= value == "audio";
            if (name == "width" && width == 0) width = int.Parse(value, CultureInfo.InvariantCulture);
            if (name == "height" && height == 0) height = int.Parse(value, CultureInfo.InvariantCulture);
            if (name == "r_frame_rate" && rate == 0 && value.Split('/') is [var pictures, not "0" and var time])          // a sound has 0/0
                rate = float.Parse(pictures, CultureInfo.InvariantCulture) / float.Parse(time, CultureInfo.InvariantCulture);
            if (name == "duration") _ = float.TryParse(value, CultureInfo.InvariantCulture, out seconds);
        }
        rate = rate > 0 ? MathF.Min(rate, FrameReader.Most) : FrameReader.Most;
        return width > 0 && height > 0 ? new(width, height, rate, seconds, sound) : throw new InvalidDataException($"{Path.GetFileName(file)} is no video.");
    }
}
