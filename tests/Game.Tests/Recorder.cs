/*
 * Renders sound in memory, in step with the host's clock, so that tests can examine it. Start adds
 * a Voice to the playing list, and each Step extends the left and right buffers to the present
 * time and lets the voices add themselves to the new stretch. A voice loads its samples at its
 * first mix and then either enters itself in Heard or ends unheard. Step also notes music that
 * overlaps. Tell writes the list and the buffers to disk.
 */
using System.Numerics;
using System.Runtime.InteropServices;

namespace Streetlore.Tests;

/// <summary>A sound card that writes down what would be heard, and mixes it.</summary>
sealed class Recorder : Speaker
{
    const int Rate = 44100, HeaderOfAWave = 44;
    /// <summary>Below this nobody hears a track under another.</summary>
    const float Faint = 0.06f;

    /// <summary>
    /// At is in seconds since the recorder was made, and Decibels is the loudest sample of the file
    /// after the volume: a peak of half scale gives about -6.0.
    /// </summary>
    public readonly record struct Line(float At, string Sound, float Volume, float Decibels);

    /// <summary>By the sound's address: each game has its own folder for the files, and takes it along.</summary>
    static readonly Dictionary<string, short[]> _samplesOf = [];

    readonly List<Voice> _playing = [];
    /// <summary>
    /// One float per frame, where 1 is full scale. Both lists keep the same length, because Save
    /// walks them with one index.
    /// </summary>
    readonly List<float> _left = [], _right = [];
    readonly float _start = Host.Current.time;
    /// <summary>
    /// The time up to which the buffers are filled, and so the moment at which the next stretch
    /// begins.
    /// </summary>
    float _mixed;

    public List<Line> Heard { get; } = [];
    /// <summary>Moments at which two tracks of music were audible.</summary>
    public List<string> Clashes { get; } = [];
    /// <summary>
    /// Taken before Save clamps, so it can exceed 1 when voices add up. DefaultIfEmpty is needed
    /// because Max throws on an empty list.
    /// </summary>
    public float Peak => MathF.Max(_left.Select(MathF.Abs).DefaultIfEmpty().Max(), _right.Select(MathF.Abs).DefaultIfEmpty().Max());

    /// <summary>The track that plays now, or none.</summary>
    public string Music => _playing.Find(voice => voice.IsMusic && voice.Volume > Faint)?.Name ?? "";

    /// <summary>
    /// Nothing is read here. A Set or Seek made before the next Step therefore already counts for
    /// the first sample.
    /// </summary>
    public override Channel Start(Sound sound, bool loop)
    {
        var voice = new Voice(this, sound, loop);
        _playing.Add(voice);
        return voice;
    }

    public override void Step()
    {
        var now = Host.Current.time - _start;
        var from = _left.Count;
        // The length comes from the total time, not from adding up steps, so rounding does not
        // pile up: 1.5 s is 66150 frames.
        CollectionsMarshal.SetCount(_left, (int)(now * Rate));
        CollectionsMarshal.SetCount(_right, _left.Count);
        // SetCount does not blank what it adds, and the voices add to what is there, so the new
        // stretch must be zeroed first.
        CollectionsMarshal.AsSpan(_left)[from..].Clear();
        CollectionsMarshal.AsSpan(_right)[from..].Clear();
        foreach (var voice in _playing)
            voice.Mix(CollectionsMarshal.AsSpan(_left)[from..], CollectionsMarshal.AsSpan(_right)[from..], _mixed);
        // This comes after mixing, so a track that ended in this stretch is not counted as a clash
        // below.
        _playing.RemoveAll(voice => voice.isOver);
        _mixed = now;
        var music = _playing.Where(voice => voice.IsMusic && voice.Volume > Faint).Select(voice => voice.Name).ToList();
        // The entry starts with its time, so comparing the end lets the same tracks be noted once,
        // however many steps they overlap.
        if (music.Count > 1 && !Clashes.Exists(clash => clash.EndsWith(string.Join(" + ", music))))
            Clashes.Add($"{now:0.0} s: {string.Join(" + ", music)}");
    }

    /// <summary>Leaves the list and the mix beside the pictures of the road, where somebody wants them.</summary>
    public void Tell(string name)
    {
        if (PlayedRoad.Pictures is not { } folder) return;
        var lines = Heard.Select(line => $"{line.At,7:0.0} s  {line.Sound,-32} {line.Volume,5:0.00}  {line.Decibels,6:0.0} dB");
        File.WriteAllLines(Path.Combine(folder, name + ".txt"), [$"peak {20 * MathF.Log10(Peak):0.0} dB", .. Clashes, .. lines]);
        Save(Path.Combine(folder, name + ".wav"));
    }

    void Save(string file)
    {
        using var writer = new BinaryWriter(File.Create(file));
        // The size counts what follows the first 8 bytes: 36 of header and 4 for each frame, two
        // channels of 16 bits.
        writer.Write("RIFF"u8); writer.Write(36 + _left.Count * 4); writer.Write("WAVEfmt "u8);
        writer.Write(16); writer.Write((short)1); writer.Write((short)2); writer.Write(Rate); writer.Write(Rate * 4); writer.Write((short)4); writer.Write((short)16);
        writer.Write("data"u8); writer.Write(_left.Count * 4);
        for (var i = 0; i < _left.Count; i++)
        {
            writer.Write((short)(Math.Clamp(_left[i], -1, 1) * short.MaxValue));
            writer.Write((short)(Math.Clamp(_right[i], -1, 1) * short.MaxValue));
        }
    }

    sealed class Voice(Recorder card, Sound sound, bool loop) : Channel
    {
        short[]? _samples;
        float _volume = 1, _pitch = 1, _side;
        /// <summary>
        /// Position in frames, not in seconds or single samples. It is fractional because pitch is
        /// the step: at 1.5 it goes 0, 1.5, 3.
        /// </summary>
        double _at;
        bool _paused;

        public string Name => sound.address;
        public float Volume => _paused ? 0 : _volume;
        public bool IsMusic => Name.StartsWith("BackgroundMusic/");
        public bool isOver { get; private set; }
        /// <summary>A film brings a sound of its own kind, which is not mixed.</summary>
        public override bool isReady => true;

        public void Mix(Span<float> left, Span<float> right, float now)
        {
            // Only the first mix finds null. Even a file without samples leaves an empty array, so
            // Begin does not run twice.
            if (_samples is null) Begin(now);
            if (_paused || isOver) return;
            // Side weakens the opposite channel and leaves its own at full volume: at 0.5 left
            // gets half and right all, at -1 right is silent.
            float toLeft = _volume * (1 - MathF.Max(0, _side)), toRight = _volume * (1 + MathF.Min(0, _side));
            for (var i = 0; i < left.Length; i++, _at += _pitch)
            {
                // Left and right alternate in the array, so frame 10 is at 20 and 21.
                var sample = (int)_at * 2;
                if (sample + 1 >= _samples!.Length)
                {
                    isOver = !loop;
                    if (isOver) return;
                    (_at, sample) = (0, 0);
                }
                left[i] += _samples[sample] * toLeft / short.MaxValue;
                right[i] += _samples[sample + 1] * toRight / short.MaxValue;
            }
        }

        void Begin(float now)
        {
            // The cache is static, so a second recorder reuses the samples even if its game keeps
            // the file elsewhere.
            if (!_samplesOf.TryGetValue(Name, out _samples))
            {
                var file = sound.Prepare().Result.File;
                _samplesOf[Name] = _samples = file.EndsWith(".wav")
                    ? [.. MemoryMarshal.Cast<byte, short>(File.ReadAllBytes(file).AsSpan(HeaderOfAWave))] : [];
            }
            // A looping sound skips the IsDrowned test. One that is drowned ends here, before it
            // is listed or mixed.
            isOver = _samples.Length == 0 || !loop && card.IsDrowned(Name, _volume, _pitch);
            if (isOver) return;
            // The cast matters: Math.Abs of the short -32768 would overflow and throw. The small
            // addend below keeps silence at -120 dB instead of minus infinity.
            var loudest = _samples.Max(sample => Math.Abs((int)sample)) * _volume / short.MaxValue;
            card.Heard.Add(new(now, Name, _volume, 20 * MathF.Log10(loudest + 1e-6f)));
        }

        public override void Set(float volume, float pitch, float side) => (_volume, _pitch, _side) = (volume, pitch, side);
        public override void Seek(float seconds) => _at = seconds * Rate;
        public override void Pause() => _paused = true;
        public override void Resume() => _paused = false;
        public override void Stop() => isOver = true;
    }
}
