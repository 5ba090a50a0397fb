/*
 * Computes a tune as samples and packs it as a mono 16-bit WAV. Play adds the bells of Tune and
 * Bass and then the noise of Sea into one shared array, and Wave turns that into bytes. Harbour
 * does this once, when first asked, and keeps the result. Tune sets the length: 48 beats of half a
 * second make 24 s.
 */
using System.Buffers.Binary;
using System.Text;

namespace Streetlore.Server;

/// <summary>What the harbour radio plays: a slow waltz of small bells, with the sea behind it.</summary>
static class Music
{
    const int Rate = 16_000;
    const double Beat = 0.5;

    /// <summary>Steps above the lowest bell, one a beat; a dot lets the last one ring.</summary>
    const string Tune = "7.b 9.7 4.2 0.. 7.b 9.e c.9 7.. b.c e.c 9.7 4.. 2.4 7.4 2.2 0..";
    /// <summary>
    /// One step for each bar of three beats, so 16 of them span the tune's 48 beats.
    /// </summary>
    const string Bass = "0 5 4 0 0 5 2 7 7 4 5 0 2 4 7 0";
    static readonly double[] Scale = [0, 2, 4, 5, 7, 9, 11];

    public static int Seconds => (int)(Tune.Count(letter => letter != ' ') * Beat);
    public static byte[] Harbour => _harbour.Value;
    static readonly Lazy<byte[]> _harbour = new(Play);

    static byte[] Play()
    {
        var sound = new double[Seconds * Rate];
        foreach (var (beat, letter) in Tune.Where(letter => letter != ' ').Index())
            if (letter != '.') Ring(sound, beat * Beat, Convert.ToInt32($"{letter}", 16), 523.25, 0.2, 1.4);
        foreach (var (bar, step) in Bass.Split(' ').Index()) Ring(sound, bar * 3 * Beat, int.Parse(step), 130.8, 0.22, 1.6);
        Sea(sound);
        return Wave(sound);
    }

    /// <summary>A bell has a clear tone, a soft one above it, and fades.</summary>
    static void Ring(double[] sound, double at, int step, double lowest, double loud, double fades)
    {
        // Seven steps make an octave, and Scale counts semitones within it. Step b is 11: 11 / 7
        // is 1 and Scale[4] is 7, so 19 semitones above the lowest. The first division must stay a
        // whole one.
        var tone = lowest * Math.Pow(2, step / 7 + Scale[step % 7] / 12) * 2 * Math.PI / Rate;
        for (int i = 0, start = (int)(at * Rate); i < 2 * Rate && start + i < sound.Length; i++)
        {
            var strike = 0.3 * Math.Sin(2.76 * tone * i) * Math.Exp(-i / (0.1 * Rate));
            // Rises over 80 samples, 5 ms, to avoid a click, and falls to about 5 % after the
            // given seconds.
            var volume = loud * Math.Min(1, i / 80.0) * Math.Exp(-i / (fades * Rate / 3));
            sound[start + i] += volume * (Math.Sin(tone * i) + strike);
        }
    }

    static void Sea(double[] sound)
    {
        var chance = new Random(3);
        var wave = 0.0;
        for (var i = 0; i < sound.Length; i++)
        {
            wave += 0.04 * (chance.NextDouble() * 2 - 1 - wave);
            sound[i] += 0.5 * wave * (0.6 + 0.4 * Math.Sin(2 * Math.PI * i / (6.0 * Rate)));
        }
    }

    static byte[] Wave(double[] sound)
    {
        var bytes = new byte[44 + sound.Length * 2];
        Encoding.ASCII.GetBytes("RIFF    WAVEfmt ", bytes);
        Encoding.ASCII.GetBytes("data", bytes.AsSpan(36));
        // Offsets 20 and 32 each pack two 16-bit fields: PCM and one channel, then 2 bytes a
        // sample and 16 bits.
        foreach (var (at, value) in new[]
        {
            (4, bytes.Length - 8),
            (16, 16),
            (20, 1 | 1 << 16),
            (24, Rate),
            (28, Rate * 2),
            (32, 2 | 16 << 16),
            (40, sound.Length * 2),
        }) BinaryPrimitives.WriteInt32LittleEndian(bytes.AsSpan(at), value);
        foreach (var (i, value) in sound.Index())
            BinaryPrimitives.WriteInt16LittleEndian(bytes.AsSpan(44 + i * 2), (short)(Math.Clamp(value, -1, 1) * 32_000));
        return bytes;
    }
}
