using System.Globalization;
using System.Text;
using SkiaSharp;

namespace Engine;

/// <summary>How a part of a text differs from the rest.</summary>
readonly record struct Mark(bool Bold, float Size, SKColor? Color, bool Underlined)
{
    public Lettering On(Lettering letters) => new(Size > 0 ? Size : letters.Size, Bold || letters.Bold, letters.Gap);
}

/// <summary>
/// The tags of a text: &lt;b&gt;, &lt;i&gt;, &lt;u&gt;, &lt;color=#336699&gt; and &lt;size=18&gt;, each until it is closed. Whatever else stands in angle brackets is
/// ordinary text. Slanted letters are not written here: what asks for them stays upright.
/// </summary>
sealed class Marks
{
    readonly List<(int Start, Mark Mark)> _marks = [(0, default)];
    readonly List<int> _places = [];

    public string Text { get; private set; } = "";
    /// <summary>Where each letter stands in the text with its tags; one more for its end.</summary>
    public IReadOnlyList<int> Places => _places;

    /// <summary>None where a text has no tags.</summary>
    public static Marks? In(string written)
    {
        if (!written.Contains('<')) return null;
        var marks = new Marks();
        marks.Read(written);
        return marks._places.Count == written.Length + 1 ? null : marks;
    }

    void Read(string written)
    {
        var shown = new StringBuilder();
        var open = new List<(string Name, Mark Before)>();
        var now = default(Mark);
        for (var i = 0; i < written.Length; i++)
        {
            var end = written[i] == '<' ? written.IndexOf('>', i) : -1;
            if (end > 0 && Follow(written[(i + 1)..end], open, ref now))
            {
                if (_marks[^1].Start == shown.Length) _marks.RemoveAt(_marks.Count - 1);
                _marks.Add((shown.Length, now));
                i = end;
                continue;
            }
            shown.Append(written[i]);
            _places.Add(i);
        }
        _places.Add(written.Length);
        Text = shown.ToString();
    }

    static bool Follow(string tag, List<(string Name, Mark Before)> open, ref Mark now)
    {
        if (tag.StartsWith('/'))
        {
            var last = open.FindLastIndex(entry => entry.Name.Equals(tag[1..], StringComparison.OrdinalIgnoreCase));
            if (last < 0) return false;
            now = open[last].Before;
            open.RemoveRange(last, open.Count - last);
            return true;
        }
        var parts = tag.Split('=', 2);
        var (name, value) = (parts[0].Trim().ToLowerInvariant(), parts.ElementAtOrDefault(1)?.Trim().Trim('"', '\'') ?? "");
        Mark? next = name switch
        {
            "b" => now with { Bold = true },
            "i" => now,
            "u" => now with { Underlined = true },
            "size" when float.TryParse(value, CultureInfo.InvariantCulture, out var size) && size is > 0 and <= 200 => now with { Size = size },
            "color" when Values.TryColor(value, out var color) => now with { Color = color },
            _ => null,
        };
        if (next is null) return false;
        open.Add((name, now));
        now = next.Value;
        return true;
    }

    /// <summary>How a letter is written, and where that ends.</summary>
    public (int End, Mark Mark) At(int letter)
    {
        var last = _marks.Count - 1;
        while (_marks[last].Start > letter) last--;
        return (last + 1 < _marks.Count ? _marks[last + 1].Start : int.MaxValue, _marks[last].Mark);
    }

    public int Shown(int written)
    {
        var place = _places.BinarySearch(written);
        return place >= 0 ? place : Math.Min(~place, _places.Count - 1);
    }
}
