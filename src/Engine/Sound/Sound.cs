using System.Security.Cryptography;
using System.Text;
using System.Xml.Linq;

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
    public float seconds => _seconds ??= isReady ? _ready!.Result.Seconds : Measure();

    /// <summary>The file that it plays from, made once.</summary>
    internal Task<(string File, float Seconds)> Prepare()
    {
        var folder = Path.Combine(Device.Current.dataFolder, "sounds");
        return _ready ??= Task.Run(() => Make(folder));
    }

    protected abstract (string File, float Seconds) Make(string folder);
    protected abstract float Measure();
}

/// <summary>A track or effect written in notes and numbers. Its samples stay on disk until somebody changes them.</summary>
sealed class WrittenSound(string address, XElement xml) : Sound(address)
{
    float[] Samples() => xml.Name == "track" ? Synth.Track(xml) : Synth.Effect(xml);
    static float SecondsOf(long samples) => samples / 2f / Synth.Rate;

    protected override float Measure() => SecondsOf(Samples().Length);

    protected override (string, float) Make(string folder)
    {
        var hash = Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(xml.ToString())))[..16];
        var file = Path.Combine(folder, $"{Path.GetFileName(this.address)}-{hash}.wav");
        if (File.Exists(file)) return (file, SecondsOf((new FileInfo(file).Length - 44) / 2));
        var samples = Samples();
        Directory.CreateDirectory(folder);
        File.WriteAllBytes(file + ".new", Synth.ToWav(samples));        // half a file never gets the name
        File.Move(file + ".new", file, overwrite: true);
        return (file, SecondsOf(samples.Length));
    }
}

/// <summary>All tracks and effects of the content folder, by the last part of their address.</summary>
sealed class SoundBook
{
    readonly Dictionary<string, Sound> _sounds = [];

    public SoundBook(string folder)
    {
        if (!Directory.Exists(folder)) return;
        foreach (var file in Directory.EnumerateFiles(Path.Combine(folder, "tracks"), "*.xml").Order())
            Add("BackgroundMusic/" + Path.GetFileNameWithoutExtension(file), XElement.Load(file));
        foreach (var effect in XElement.Load(Path.Combine(folder, "effects.xml")).Elements())
            Add("Audio/" + (string)effect.Attribute("name")!, effect);
    }

    void Add(string address, XElement xml) => _sounds[Path.GetFileName(address)] = new WrittenSound(address, xml);

    public IEnumerable<string> addresses => _sounds.Values.Select(sound => sound.address);
    public Sound? Find(string address) => _sounds.GetValueOrDefault(Path.GetFileName(address));
}
