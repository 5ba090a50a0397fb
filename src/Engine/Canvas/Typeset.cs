using SkiaSharp;

namespace Engine;

/// <summary>How words are written. The gap keeps letters apart whose outlines would touch.</summary>
readonly record struct Lettering(float Size, bool Bold, float Gap)
{
    /// <summary>16 for captions, 20 for body, 24 for titles, 28 and 40 for large numbers.</summary>
    public float LineHeight => MathF.Round(Size * (Size < 20 ? 1.4f : 1.17f) / 4) * 4;
}

/// <summary>A text with its tags taken out, measured letter by letter and broken into lines.</summary>
sealed class Typeset
{
    const float Smallest = 12;
    static readonly float[] Sizes = [34, 24, 18, 16, 14, Smallest];
    const string NeverFirst = "，。！？、；：」』）》〉】…％,.!?;:)%", NeverLast = "「『（《〈【(", Pauses = "，。！？；：,.!?;:";

    static ushort[] _glyphs = new ushort[64];
    static float[] _widths = new float[64];

    readonly List<float> _x = [];                           // where each letter would begin if all stood in one line, and the end of the last
    readonly List<Range> _lines = [];
    Marks? _marks;
    Lettering _letters;
    bool _isMeasured;

    /// <summary>What shows.</summary>
    public string text { get; private set; } = "";
    public List<Range> lines => _lines;
    public Lettering letters => _letters;

    public void Read(string written, bool hasTags)
    {
        _marks = hasTags ? Marks.In(written) : null;
        (text, _isMeasured) = (_marks?.Text ?? written, false);
        _lines.Clear();
    }

    /// <summary>From a place in the text as it was written to one in what shows, and back.</summary>
    public int Shown(int written) => _marks?.Shown(written) ?? Math.Clamp(written, 0, text.Length);
    public int Written(int shown) => _marks?.Places[shown] ?? shown;

    // ---- measuring

    /// <summary>The width of some words in one line, tags and all.</summary>
    public static float WidthOf(ReadOnlySpan<char> words, Lettering letters)
    {
        var width = 0f;
        while (!words.IsEmpty)
        {
            var font = Fonts.For(words, letters, out var length);
            width += font.MeasureText(words[..length]) + length * letters.Gap;
            words = words[length..];
        }
        return width;
    }

    public void Measure(Lettering letters)
    {
        if (_isMeasured && letters == _letters) return;
        (_letters, _isMeasured) = (letters, true);
        _x.Clear();
        var x = 0f;
        for (var start = 0; start < text.Length;)
        {
            if (char.IsControl(text[start]))
            {
                _x.Add(x);
                start++;
                continue;
            }
            var (font, end) = Run(start, text.Length, out var own);
            var words = text.AsSpan(start, end - start);
            var count = Glyphs(words, font);
            font.GetGlyphWidths(_glyphs.AsSpan(0, count), _widths.AsSpan(0, count), default, null);
            for (int i = 0, glyph = 0; i < words.Length; i++)
            {
                _x.Add(x);
                if (!char.IsLowSurrogate(words[i]) && glyph < count) x += _widths[glyph++] + own.Gap;
            }
            start = end;
        }
        _x.Add(x);
    }

    /// <summary>The letters from a place on that are written alike, with the same font.</summary>
    (SKFont Font, int End) Run(int start, int most, out Lettering own)
    {
        var (end, style) = _marks?.At(start) ?? (most, default);
        own = style.On(_letters);
        end = Math.Min(end, most);
        for (var i = start; i < end; i++) if (char.IsControl(text[i])) end = i;
        return (Fonts.For(text.AsSpan(start, end - start), own, out var length), start + length);
    }

    static int Glyphs(ReadOnlySpan<char> words, SKFont font)
    {
        if (words.Length > _glyphs.Length) (_glyphs, _widths) = (new ushort[words.Length * 2], new float[words.Length * 2]);
        var count = font.CountGlyphs(words);
        font.GetGlyphs(words, _glyphs.AsSpan(0, count));
        return count;
    }

    /// <summary>How far a letter stands from the beginning of its line.</summary>
    public float Left(int letter, Range line) => _x[letter] - _x[line.Start.Value];
    public float Width(Range line) => Left(line.End.Value, line);

    /// <summary>The longest line, if none had to break.</summary>
    public float natural
    {
        get
        {
            var widest = 0f;
            for (int start = 0, end; start <= text.Length; start = end + 1)
            {
                end = text.IndexOf('\n', start);
                if (end < 0) end = text.Length;
                widest = MathF.Max(widest, _x[end] - _x[start]);
            }
            return widest;
        }
    }

    /// <summary>Of its largest letters: they make the line's height.</summary>
    public float SizeOf(Range line)
    {
        var largest = _letters.Size;
        for (var at = line.Start.Value; _marks is not null && at < line.End.Value;)
        {
            (at, var mark) = _marks.At(at);
            largest = MathF.Max(largest, mark.Size);
        }
        return largest;
    }

    // ---- breaking

    /// <summary>Breaks into lines that fit; where they find no room, in the next smaller size. Tells how many lines may show.</summary>
    public int Fit(Lettering letters, float width, float height, int most)
    {
        while (true)
        {
            Measure(letters);
            var torn = Break(width);
            var room = Math.Max(1, (int)((height + 1) / letters.LineHeight));
            if (most > 0) room = Math.Min(room, most);
            if (!torn && _lines.Count <= room || letters.Size <= Smallest) return room;
            letters = letters with { Size = Array.Find(Sizes, size => size < letters.Size) };
        }
    }

    /// <summary>Tells whether a word had to be torn apart.</summary>
    /// <param name="isEven">No sentence ends with a word alone in its line.</param>
    public bool Break(float width, bool isEven = false)
    {
        _lines.Clear();
        var torn = false;
        for (var start = 0; start <= text.Length;)
        {
            var end = text.IndexOf('\n', start);
            if (end < 0) end = text.Length;
            var first = _lines.Count;
            torn |= Break(start, end, width);
            if (isEven && !torn) Even(start, end, width, first);
            start = end + 1;
        }
        return torn;
    }

    bool Break(int start, int end, float width)
    {
        var torn = false;
        do
        {
            while (start < end && text[start] == ' ' && _lines.Count > 0) start++;
            var next = Fitting(start, end, width + 0.5f, ref torn);
            _lines.Add(start..next);
            start = next;
        }
        while (start < end);
        return torn;
    }

    /// <summary>
    /// The lines above a short last one hand down some of their words, as long as that costs no line; at best all that follows a comma or a stop.
    /// </summary>
    void Even(int start, int end, float width, int first)
    {
        const float Short = 1 / 3f, Step = 0.04f;
        var count = _lines.Count;
        bool Fits(float narrow)
        {
            _lines.RemoveRange(first, _lines.Count - first);
            return !Break(start, end, narrow) && _lines.Count == count;
        }
        var (best, isShort) = (width, count > first + 1 && Width(_lines[^1]) < width * Short);
        if (!isShort) return;
        for (var narrow = width; Fits(narrow) && Width(_lines[^1]) < width * 2 * Short; narrow -= width * Step)
        {
            var last = Width(_lines[^1]);
            var above = text.AsSpan(start, _lines[^1].Start.Value - start).TrimEnd();
            if (last > width * Short / 2 && above is [.., var pause] && Pauses.Contains(pause)) return;
            if (isShort) (best, isShort) = (narrow, width * Short > last);
        }
        Fits(best);
    }

    int Fitting(int start, int end, float width, ref bool torn)
    {
        var limit = _x[start] + width;
        if (_x[end] <= limit) return end;
        var fits = start;
        while (fits < end && _x[fits + 1] <= limit) fits++;
        for (var i = fits; i > start; i--)
            if (MayBreak(text[i - 1], text[i])) return i;
        torn = true;
        if (fits > start && char.IsLowSurrogate(text[fits])) fits--;
        return fits > start ? fits : start + (char.IsHighSurrogate(text[start]) ? 2 : 1);
    }

    /// <summary>English breaks at blanks, Chinese anywhere, but no line starts with a comma or ends with an open bracket.</summary>
    static bool MayBreak(char before, char after)
        => after == ' ' || before == ' ' || (IsChinese(before) || IsChinese(after)) && !NeverFirst.Contains(after) && !NeverLast.Contains(before);

    static bool IsChinese(char letter) => letter >= '⺀' && !char.IsSurrogate(letter);

    /// <summary>How much of a line can stay when what follows is left out, and the dots that say so.</summary>
    public (Range Line, string Dots) Shorten(Range line, float width)
    {
        var start = line.Start.Value;
        var end = text.IndexOf('\n', start);
        if (end < 0) end = text.Length;
        var dots = start < text.Length && IsChinese(text[start]) ? "…" : "...";         // the typeface lifts "…" to the middle, as Chinese wants it
        var room = _x[start] + width - WidthOf(dots);
        while (end > start && _x[end] > room) end--;
        while (end > start && (text[end - 1] == ' ' || end < text.Length && char.IsLowSurrogate(text[end]))) end--;
        return (start..end, dots);
    }

    public float WidthOf(string dots) => Fonts.Get(_letters.Size, _letters.Bold).MeasureText(dots) + _letters.Gap * dots.Length;

    // ---- writing

    /// <summary>The letters of a line as ink, one piece for each colour, from the line's beginning on.</summary>
    public void Write(Range line, int number, string dots, List<Stroke> to)
    {
        var (start, most) = (line.Start.Value, line.End.Value);
        for (var at = start; at < most;)
        {
            var (end, mark) = _marks?.At(at) ?? (most, default);
            end = Math.Min(end, most);
            using var builder = new SKTextBlobBuilder();
            for (var from = at; from < end;)
            {
                if (char.IsControl(text[from])) { from++; continue; }
                var (font, next) = Run(from, end, out _);
                Add(builder, font, from, next, start);
                from = next;
            }
            if (builder.Build() is { } blob) to.Add(new(blob, number, mark.Color, mark.Underlined ? (Left(at, line), Left(end, line)) : default));
            at = end;
        }
        if (dots != "") to.Add(new(Dots(dots, Left(most, line)), number, null, default));
    }

    SKTextBlob Dots(string dots, float x)
    {
        var font = Fonts.Get(_letters.Size, _letters.Bold);
        var places = font.GetGlyphOffsets(dots, x);
        for (var i = 0; i < places.Length; i++) places[i] += i * _letters.Gap;
        using var builder = new SKTextBlobBuilder();
        builder.AddHorizontalRun(font.GetGlyphs(dots), font, places, 0);
        return builder.Build()!;
    }

    void Add(SKTextBlobBuilder builder, SKFont font, int start, int end, int lineStart)
    {
        var words = text.AsSpan(start, end - start);
        var count = Glyphs(words, font);
        for (int i = 0, glyph = 0; i < words.Length && glyph < count; i++)
            if (!char.IsLowSurrogate(words[i])) _widths[glyph++] = _x[start + i] - _x[lineStart];
        builder.AddHorizontalRun(_glyphs.AsSpan(0, count), font, _widths.AsSpan(0, count), 0);
    }
}

/// <summary>A piece of one line, ready to be drawn.</summary>
/// <param name="Color">None takes that of the text.</param>
readonly record struct Stroke(SKTextBlob Blob, int Line, SKColor? Color, (float From, float To) Underline);
