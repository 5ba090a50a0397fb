using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;
using Raylib_cs;

namespace Engine;

/// <summary>Something to hear. It gets its samples off the main thread, when someone first wants them.</summary>
public abstract class Sound(string address) : IAsset
{
    Task<(string File, float Seconds)>? _ready;
    float? _seconds;

    public string address { get; } = address;
    public bool isReady => _ready is { IsCompletedSuccessfully: true };
    public bool hasFailed => _ready is { IsFaulted: true };

    /// <summary>How long it plays. Waits for its samples where nobody has asked for them yet.</summary>
    public float seconds => _seconds ??= isReady ? _ready!.Result.Seconds : _measured?.GetAwaiter().GetResult() ?? Measure();

    Task<float>? _measured;

    /// <summary>Begins to find out how long it plays, beside the game: nobody who only waits for its end needs that at once.</summary>
    /// <returns>True once that is known.</returns>
    internal bool IsMeasured() => _seconds is not null || isReady || (_measured ??= Task.Run(Measure)).IsCompleted;

    /// <summary>The file that it plays from, made once.</summary>
    internal Task<(string File, float Seconds)> Prepare()
    {
        var folder = Folder;
        return _ready ??= Task.Run(() => Make(folder));
    }

    static string Folder => Path.Combine(Device.Current.dataFolder, "sounds");

    /// <summary>Makes the files of many sounds, one after the other beside the game, so that none comes late the first time.</summary>
    internal static void PrepareAll(IEnumerable<Sound> sounds)
    {
        var (folder, all) = (Folder, sounds.Where(sound => sound._ready is null).ToList());
        var last = Task.CompletedTask;
        foreach (var sound in all)
        {
            var ready = last.ContinueWith(_ => sound.Make(folder), TaskScheduler.Default);
            (sound._ready, last) = (ready, ready);
        }
    }

    protected abstract (string File, float Seconds) Make(string folder);
    protected abstract float Measure();
}

/// <summary>A track or effect written in notes and numbers. Its samples stay on disk until somebody changes them.</summary>
sealed class WrittenSound(string address, XElement xml) : Sound(address)
{
    float[] Samples() => xml.Name == "track" ? Synth.Track(xml) : Synth.Effect(xml);
    static float SecondsOf(long samples) => samples / 2f / Synth.Rate;

    /// <summary>A track's notes tell it: playing a minute of them takes some fifty megabytes.</summary>
    protected override float Measure() => xml.Name == "track" ? new Score(xml).seconds : SecondsOf(Samples().Length);

    protected override (string, float) Make(string folder)
    {
        var recipe = $"{Synth.TrackLoudness} {xml}";
        var hash = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(recipe)))[..16];
        var file = Path.Combine(folder, $"{Path.GetFileName(this.address)}-{hash}.wav");
        if (new FileInfo(file) is { Exists: true, Length: > Synth.WavHead } known)         // the power may have gone before it was full
            return (file, SecondsOf((known.Length - Synth.WavHead) / 2));
        var samples = Samples();
        Downloads.Keep(file, Synth.ToWav(samples));
        return (file, SecondsOf(samples.Length));
    }
}

/// <summary>A recording: wav, ogg, mp3 or flac, whatever the file is called.</summary>
sealed class RecordedSound(string address, string file) : Sound(address)
{
    /// <summary>The decoder goes by the ending, so a file with a wrong one gets a copy with the right one.</summary>
    string Named()
    {
        Span<byte> start = stackalloc byte[4];
        using (var stream = File.OpenRead(file)) stream.ReadAtLeast(start, 4, throwOnEndOfStream: false);
        var ending = start switch
        {
            [(byte)'R', (byte)'I', (byte)'F', (byte)'F'] => ".wav",
            [(byte)'O', (byte)'g', (byte)'g', (byte)'S'] => ".ogg",
            [(byte)'f', (byte)'L', (byte)'a', (byte)'C'] => ".flac",
            [(byte)'I', (byte)'D', (byte)'3', _] or [0xFF, >= 0xE0, ..] => ".mp3",
            _ => throw new InvalidDataException($"\"{address}\" is no sound."),
        };
        if (file.EndsWith(ending)) return file;
        if (!File.Exists(file + ending)) File.Copy(file, file + ending);
        return file + ending;
    }

    protected override float Measure()
    {
        var wave = Raylib.LoadWave(Named());
        if (wave.SampleRate == 0 || wave.SampleCount == 0) throw new InvalidDataException($"\"{address}\" is no sound.");
        var seconds = wave.SampleCount / (float)wave.SampleRate;        // it counts both channels as one
        Raylib.UnloadWave(wave);
        return seconds;
    }

    protected override (string, float) Make(string folder) => (Named(), Measure());
}

static class SoundBook
{
    /// <summary>The tracks and effects that are written in a folder.</summary>
    public static IEnumerable<Sound> Read(string folder)
    {
        var tracks = Path.Combine(folder, "tracks");
        if (Directory.Exists(tracks))
            foreach (var file in Directory.EnumerateFiles(tracks, "*.xml").Order())
                yield return new WrittenSound("BackgroundMusic/" + Path.GetFileNameWithoutExtension(file), XElement.Load(file));
        var effects = Path.Combine(folder, "effects.xml");
        if (File.Exists(effects))
            foreach (var effect in XElement.Load(effects).Elements())
                yield return new WrittenSound("Audio/" + (string)effect.Attribute("name")!, effect);
    }
}
