using SkiaSharp;

namespace Engine;

public enum InputKind { Text, Password, Number, Email }

/// <summary>A line, or several, that the player writes: with a caret, a selection and the clipboard.</summary>
public sealed class InputField : Graphic, IPointerDown, IDraggable
{
    const float BlinkSeconds = 0.53f, Margin = 2;

    public Text textComponent = null!;
    public InputKind kind;
    public int characterLimit;
    public bool multiLine, interactable = true;
    /// <summary>Worn by the field while it is written in, and otherwise.</summary>
    public string focusStyle = "", restStyle = "";
    public Calls onValueChanged = new(typeof(string)), onSubmit = new(typeof(string)), onEndEdit = new(typeof(string));

    string _text = "", _placeholder = "";
    int _caret, _anchor;
    float _blink;
    SKColor? _ink;

    public InputField() => color = SKColors.Transparent;

    [Field]
    public string text
    {
        get => _text;
        set
        {
            value ??= "";
            if (characterLimit > 0 && value.Length > characterLimit) value = value[..characterLimit];
            if (_text == value) return;
            _text = value;
            _caret = _anchor = Math.Min(_caret, value.Length);
            if (!isCreated) return;
            Refresh();
            onValueChanged.Run(value);
        }
    }

    [Field] public string placeholder { get => _placeholder; set { _placeholder = value ?? ""; if (isCreated) Refresh(); } }

    public bool isFocused => Host.Current.keyboard.writer == this;
    (int Start, int End) Selection => (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));

    protected override void Created() => Refresh();

    void Refresh()
    {
        _ink ??= textComponent.color;
        var isEmpty = _text == "";
        textComponent.text = isEmpty ? _placeholder : Shown(_text);
        textComponent.color = isEmpty ? new SKColor(0xFFB8AF9A) : _ink.Value;
    }

    string Shown(string words) => kind == InputKind.Password ? new string('●', words.Length) : words;

    // ---- focus

    public void Focus()
    {
        if (!interactable || isFocused) return;
        Host.Current.keyboard.writer?.Leave();
        Host.Current.keyboard.writer = this;
        _caret = _anchor = _text.Length;
        _blink = 0;
        if (focusStyle != "") owner.Wear(focusStyle);
    }

    public void Leave()
    {
        if (!isFocused) return;
        Host.Current.keyboard.writer = null;
        if (restStyle != "") owner.Wear(restStyle);
        onEndEdit.Run(_text);
    }

    protected override void Disabled() => Leave();
    protected override void Frame() => _blink += Host.Current.delta;

    // ---- writing

    internal void Write(string letters)
    {
        foreach (var letter in letters)
        {
            if (char.IsControl(letter) && !(multiLine && letter == '\n')) continue;
            if (kind == InputKind.Number && !char.IsAsciiDigit(letter)) continue;
            if (kind == InputKind.Email && char.IsWhiteSpace(letter)) continue;
            var (start, end) = Selection;
            if (characterLimit > 0 && _text.Length - (end - start) >= characterLimit) return;
            Replace(start, end, letter.ToString());
        }
    }

    void Replace(int start, int end, string by)
    {
        _text = _text[..start] + by + _text[end..];
        _caret = _anchor = start + by.Length;
        _blink = 0;
        Refresh();
        onValueChanged.Run(_text);
    }

    internal void Press(Key key, bool shift)
    {
        var (start, end) = Selection;
        switch (key)
        {
            case Key.Backspace when start < end: Replace(start, end, ""); break;
            case Key.Backspace when start > 0: Replace(start - (start > 1 && char.IsLowSurrogate(_text[start - 1]) ? 2 : 1), start, ""); break;
            case Key.Delete when start < end: Replace(start, end, ""); break;
            case Key.Delete when end < _text.Length: Replace(end, end + 1, ""); break;
            case Key.Left: Go(_caret - 1, shift); break;
            case Key.Right: Go(_caret + 1, shift); break;
            case Key.Home: Go(0, shift); break;
            case Key.End: Go(_text.Length, shift); break;
            case Key.SelectAll: (_anchor, _caret) = (0, _text.Length); break;
            case Key.Copy or Key.Cut when start < end && kind != InputKind.Password:
                Host.Current.keyboard.writeClipboard(_text[start..end]);
                if (key == Key.Cut) Replace(start, end, "");
                break;
            case Key.Paste: Write(Host.Current.keyboard.readClipboard().ReplaceLineEndings(multiLine ? "\n" : " ")); break;
            case Key.Enter when multiLine: Write("\n"); break;
            case Key.Enter: onSubmit.Run(_text); Leave(); break;
            case Key.Escape: Leave(); break;
        }
    }

    void Go(int to, bool select)
    {
        _caret = Math.Clamp(to, 0, _text.Length);
        if (!select) _anchor = _caret;
        _blink = 0;
    }

    void IPointerDown.OnPointerDown(Pointer pointer)
    {
        Focus();
        PointAt(rect.FromScreen(pointer.position).X, false);
    }

    void IDraggable.OnDrag(Pointer pointer) => PointAt(rect.FromScreen(pointer.position).X, true);

    /// <summary>Puts the caret where the finger is.</summary>
    void PointAt(float x, bool select)
    {
        var at = x - textComponent.rect.corner.X;
        var best = 0;
        for (var i = 0; i <= _text.Length; i++)
            if (MathF.Abs(WidthTo(i) - at) < MathF.Abs(WidthTo(best) - at)) best = i;
        Go(best, select);
    }

    float WidthTo(int index) => textComponent.Measure(Shown(_text[..index]));

    protected internal override void Draw(SKCanvas canvas, float width, float height)
    {
        if (!isFocused || textComponent.rect is not { } place) return;
        float left = place.corner.X, top = MathF.Max(Margin, (height - textComponent.lineHeight) / 2), low = MathF.Min(height - Margin, top + textComponent.lineHeight);
        var (start, end) = Selection;
        if (start < end) canvas.DrawRect(new SKRect(left + WidthTo(start), top, MathF.Min(width, left + WidthTo(end)), low), Ink(new SKColor(0x6654C3E7)));
        else if (_blink % (2 * BlinkSeconds) < BlinkSeconds)
        {
            var x = MathF.Min(width - Margin, left + WidthTo(_caret));
            canvas.DrawRect(new SKRect(x, top, x + 1.5f, low), Ink(new SKColor(0xFF267DA1)));
        }
    }
}
