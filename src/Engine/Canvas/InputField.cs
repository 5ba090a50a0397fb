/*
 * Keeps the written text with a caret and an anchor, and shows it through a Text component that
 * may hold a hint or dots instead. The field that the keyboard names as its writer has the focus,
 * so taking it means making the former writer leave first. Letters pass from Write through Takes
 * to Replace, which keeps the undo history, and on to Become, which refreshes the display and
 * reports the change. Keys and pointer presses mostly end in the selection property, which clamps
 * both ends to the text. Setting text from code goes another way: it clears the history and is not
 * checked against the kind.
 */
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Number, Decimal and Email restrict which letters can be written; Password only changes what is
/// shown and blocks copying.
/// </summary>
public enum InputKind { Text, Password, Number, Email, Decimal }

/// <summary>A line, or several, that the player writes: with a caret, a selection and the clipboard.</summary>
public sealed class InputField : Behaviour, IPointerDown, IDraggable
{
    /// <summary>
    /// Must be set before Created runs, which writes to it at once.
    /// </summary>
    public Text textComponent = null!;
    public InputKind kind;
    /// <summary>
    /// Counted in UTF-16 units, so an emoji outside the basic plane takes two. Zero or less means
    /// no limit.
    /// </summary>
    public int characterLimit;
    public bool multiLine, interactable = true;
    /// <summary>Worn by the field while it is written in, and otherwise.</summary>
    public string focusStyle = "", restStyle = "";
    public Calls onFocus = new(), onValueChanged = new(typeof(string)), onSubmit = new(typeof(string)), onEndEdit = new(typeof(string));

    /// <summary>Of what stands there while nobody has written anything.</summary>
    public SKColor placeholderColor = new(0xFFB8AF9A);

    /// <summary>Of what has been written; until it is set, the colour that its text came with.</summary>
    [Field] public SKColor? ink { get => _ink; set { _ink = value; if (isCreated) Refresh(); } }

    string _text = "", _placeholder = "";
    /// <summary>
    /// Positions between UTF-16 units, from 0 to the length of the text. They are equal when
    /// nothing is selected.
    /// </summary>
    int _caret, _anchor;
    float _pressed = -1;
    SKColor? _ink;

    [Field]
    public string text
    {
        get => _text;
        set
        {
            value ??= "";
            // With a limit of 5 and the first half of a pair at index 4, only 4 units stay.
            if (characterLimit > 0 && value.Length > characterLimit)
                value = value[..(char.IsHighSurrogate(value[characterLimit - 1]) ? characterLimit - 1 : characterLimit)];      // no half letters
            if (_text == value) return;
            _text = value;
            _before.Clear();
            _caret = _anchor = Math.Min(_caret, value.Length);
            // Before creation the value is only stored: Created shows it later, and no listener
            // hears of it.
            if (!isCreated) return;
            Refresh();
            onValueChanged.Run(value);
        }
    }

    [Field] public string placeholder { get => _placeholder; set { _placeholder = value ?? ""; if (isCreated) Refresh(); } }

    /// <summary>A password stands there in letters.</summary>
    public bool isRevealed { get; set { field = value; Refresh(); } }

    public bool isFocused => Host.Current.keyboard.writer == this;
    /// <summary>Where the next letter goes, and the other end of what is selected.</summary>
    public (int Caret, int Anchor) selection
    {
        get => (_caret, _anchor);
        set
        {
            (_anchor, _caret) = (Inside(value.Anchor), Inside(value.Caret));
            ShowCaret();
        }
    }
    (int Start, int End) Selected => (Math.Min(_caret, _anchor), Math.Max(_caret, _anchor));
    int Inside(int index) => Math.Clamp(index, 0, _text.Length);

    protected override void Created()
    {
        textComponent.isWritten = true;
        textComponent.lines = multiLine ? 0 : 1;
        Refresh();
    }

    void Refresh()
    {
        // Must come before the colour is overwritten below, or the hint's colour would be taken
        // for the ink.
        _ink ??= textComponent.color;
        var isEmpty = _text == "";
        // One dot for each UTF-16 unit, so that positions in the shown text also hold in _text.
        textComponent.text = isEmpty ? _placeholder : kind == InputKind.Password && !isRevealed ? new string('●', _text.Length) : _text;
        textComponent.color = isEmpty ? placeholderColor : _ink.Value;
        ShowCaret();
    }

    void ShowCaret()
    {
        var (start, end, caret) = _text == "" ? (0, 0, 0) : (Selected.Start, Selected.End, _caret);      // a hint is no text
        textComponent.mark = isFocused ? new(start, end, caret, Host.Current.time) : null;
    }

    // ---- focus

    public void Focus()
    {
        if (!interactable || isFocused || !CanvasGroup.Allows(owner)) return;
        // The former field runs its onEndEdit here, before this one becomes the writer and runs
        // onFocus.
        Host.Current.keyboard.writer?.Leave();
        Host.Current.keyboard.writer = this;
        _caret = _anchor = _text.Length;
        if (focusStyle != "") owner.Wear(focusStyle);
        ShowCaret();
        onFocus.Run();
    }

    public void Leave()
    {
        if (!isFocused) return;
        // Cleared first: ShowCaret then removes the mark, and a listener of onEndEdit that calls
        // Leave again gets nowhere.
        Host.Current.keyboard.writer = null;
        if (restStyle != "") owner.Wear(restStyle);
        ShowCaret();
        textComponent.scrolled = default;
        onEndEdit.Run(_text);
    }

    /// <summary>What Enter does; a button beside the field may do it, too.</summary>
    public void Submit()
    {
        // Listeners hear onSubmit before onEndEdit. If one of them already took the focus away,
        // Leave does nothing more.
        onSubmit.Run(_text);
        Leave();
    }

    protected override void Disabled() => Leave();

    /// <summary>On to the next field of the screen, or back to the one before.</summary>
    void FocusNext(bool back)
    {
        var all = Fields();
        // Wraps around at both ends: of three fields, back from index 0 gives (0 + 2) % 3 = 2, and
        // on from index 2 gives 0.
        if (all.Count > 1) all[(all.IndexOf(this) + (back ? all.Count - 1 : 1)) % all.Count].Focus();
    }

    /// <summary>In a form, Enter sends what stands in the last field; those before lead there.</summary>
    bool leadsOn => !onSubmit.isHeard && Fields().SkipWhile(other => other != this).Any(other => other.onSubmit.isHeard);

    /// <summary>All of the screen that can be written in.</summary>
    List<InputField> Fields()
    {
        // Climbs to the root and gathers from there in tree order, which is thus the order of Tab.
        // Inactive or wholly transparent branches are left out with all that lies in them.
        var top = owner;
        while (top.parent is not null) top = top.parent;
        var all = new List<InputField>();
        Gather(top, all);
        return all;

        static void Gather(SceneObject thing, List<InputField> to)
        {
            if (!thing.isActive || thing.Get<CanvasGroup>() is { alpha: 0 }) return;
            if (thing.Get<InputField>() is { interactable: true, isOn: true } field) to.Add(field);
            foreach (var child in thing.children) Gather(child, to);
        }
    }

    // ---- writing

    internal void Write(string letters)
    {
        foreach (var letter in letters)
        {
            var (start, end) = Selected;
            // A refused letter is skipped and the rest goes on: "12a3" pasted into a Number field
            // leaves "123".
            if (!Takes(letter, start, end)) continue;
            // What is selected will be replaced, so it counts as room: with a limit of 10, a full
            // field and 3 units selected, 3 fit. The first half of a pair needs room for both, and
            // once the room is gone the remaining letters are dropped.
            var room = characterLimit > 0 ? characterLimit - _text.Length + end - start : int.MaxValue;
            if (room < (char.IsHighSurrogate(letter) ? 2 : 1)) return;
            Replace(start, end, letter.ToString());
        }
    }

    /// <summary>
    /// The order of the cases matters: control characters and second halves are settled before the
    /// kind is asked. Decimal looks only at the text outside the selection, so a selected point may
    /// be replaced by another.
    /// </summary>
    bool Takes(char letter, int start, int end) => kind switch
    {
        _ when char.IsControl(letter) => multiLine && letter == '\n',
        _ when char.IsLowSurrogate(letter) => start > 0 && char.IsHighSurrogate(_text[start - 1]),     // its first half found no room
        InputKind.Number => char.IsAsciiDigit(letter),
        InputKind.Decimal => char.IsAsciiDigit(letter) || letter == '-' && start == 0 && !_text[end..].StartsWith('-')
            || letter == '.' && !_text[..start].Contains('.') && !_text[end..].Contains('.'),
        InputKind.Email => !char.IsWhiteSpace(letter),
        _ => true,
    };

    void Replace(int start, int end, string by)
    {
        // A change continues the row if nothing is selected, the caret is where the last change
        // left it, and both write or both delete. Typing "abc" into an empty field stores just
        // ("", 0), and one Undo takes all three letters back.
        var isRow = _caret == _anchor && _last == (_caret, by != "");
        if (!isRow) _before.Push((_text, _caret));
        Become(_text[..start] + by + _text[end..], start + by.Length);
        _last = (_caret, by != "");
    }

    /// <summary>
    /// Unlike the text setter, this keeps the history and checks no limit; its callers see to that.
    /// </summary>
    void Become(string text, int caret)
    {
        (_text, _caret, _anchor) = (text, caret, caret);
        Refresh();
        onValueChanged.Run(_text);
    }

    /// <summary>Letters written in a row go back together, as do those taken away.</summary>
    readonly Stack<(string Text, int Caret)> _before = [];
    (int Caret, bool HasWritten) _last;

    void Undo()
    {
        if (!_before.TryPop(out var before)) return;
        Become(before.Text, before.Caret);
        // The next letter written then stores a new state rather than joining the row that was
        // undone.
        _last = default;
    }

    internal void Press(Key key, bool shift)
    {
        // Cases with a selection stand before those without, so Backspace removes either the
        // selection or one letter. At the start of the text, with nothing selected, no case
        // matches and nothing happens.
        var (start, end) = Selected;
        switch (key)
        {
            case Key.Backspace when start < end: Replace(start, end, ""); break;
            case Key.Backspace when start > 0: Replace(Before(start), start, ""); break;
            case Key.Delete when start < end: Replace(start, end, ""); break;
            case Key.Delete when end < _text.Length: Replace(end, Behind(end), ""); break;
            // Without Shift, an arrow first collapses a selection to its edge instead of moving on
            // from the caret.
            case Key.Left: Go(start < end && !shift ? start : Before(_caret), shift); break;
            case Key.Right: Go(start < end && !shift ? end : Behind(_caret), shift); break;
            case Key.Up: GoLine(-1, shift); break;
            case Key.Down: GoLine(1, shift); break;
            case Key.Home: Go(multiLine ? textComponent.laidLines[textComponent.LineAt(_caret)].Start : 0, shift); break;
            case Key.End: Go(multiLine ? textComponent.laidLines[textComponent.LineAt(_caret)].End : _text.Length, shift); break;
            case Key.SelectAll: selection = (_text.Length, 0); break;
            case Key.Copy or Key.Cut when start < end && kind != InputKind.Password:
                Host.Current.keyboard.writeClipboard(_text[start..end]);
                if (key == Key.Cut) Replace(start, end, "");
                break;
            case Key.Paste:
                _last = default;                            // a row of its own
                Write(Host.Current.keyboard.readClipboard().ReplaceLineEndings(multiLine ? "\n" : " "));
                break;
            case Key.Enter when multiLine: Write("\n"); break;
            case Key.Enter when leadsOn: FocusNext(back: false); break;
            case Key.Enter: Submit(); break;
            case Key.Tab: FocusNext(back: shift); break;
            case Key.Undo: Undo(); break;
            case Key.Escape: Leave(); break;
        }
    }

    /// <summary>
    /// Steps over a pair as a whole: in "a" followed by an emoji, Before(3) gives 1 and Behind(1)
    /// gives 3.
    /// </summary>
    int Before(int index) => Inside(index - (index > 1 && char.IsLowSurrogate(_text[index - 1]) ? 2 : 1));
    int Behind(int index) => Inside(index + (index < _text.Length && char.IsHighSurrogate(_text[index]) ? 2 : 1));

    void Go(int to, bool select) => selection = (to, select ? _anchor : to);

    void GoLine(int by, bool select)
    {
        var lines = textComponent.laidLines;
        var to = textComponent.LineAt(_caret) + by;
        // An empty field has the hint laid out, whose lines must not guide the caret. Above the
        // first line it goes to the start, below the last to the end; otherwise it aims at the
        // middle of the new line, at the same distance from the left.
        if (_text == "" || to < 0 || to >= lines.Count) Go(by < 0 ? 0 : _text.Length, select);
        else Go(textComponent.IndexAt(new(textComponent.LeftOf(_caret), lines[to].Top - lines[to].Height / 2)), select);
    }

    // ---- pointing

    /// <summary>Puts the caret where the finger is; a second press selects the word there.</summary>
    void IPointerDown.OnPointerDown(Pointer pointer)
    {
        Focus();
        // Focus may have refused, as when the field is not interactable.
        if (!isFocused) return;
        var at = IndexAt(pointer);
        // Must be worked out before Go moves the caret: the second press counts only at the
        // position where the first left it.
        var isTwice = Host.Current.time - _pressed < Pointers.DoubleClick && at == _caret;
        _pressed = Host.Current.time;
        if (isTwice) SelectWord(at);
        else Go(at, Host.Current.keyboard.IsHeld(Key.Shift));
    }

    /// <summary>A form is full of fields: a finger that goes up or down moves the form, unless there are lines to select.</summary>
    void IDraggable.OnBeginDrag(Pointer pointer)
    {
        var way = pointer.position - pointer.start;
        var selects = MathF.Abs(way.X) > MathF.Abs(way.Y) || multiLine && _text != "";
        if (selects || Pointers.Above<ScrollView>(owner) is not { canMove: true } page) return;
        // Handing over pointer.drag sends further moves to the page, which must also be told that
        // the drag begins.
        pointer.drag = page;
        page.OnBeginDrag(pointer);
    }

    /// <summary>
    /// The anchor stays where the press put it, so the selection grows from there.
    /// </summary>
    void IDraggable.OnDrag(Pointer pointer) { if (isFocused) Go(IndexAt(pointer), true); }

    int IndexAt(Pointer pointer)
    {
        var scrolled = textComponent.scrolled;
        // The y of scrolled is turned round before it is added to the local position.
        return _text == "" ? 0 : textComponent.IndexAt(textComponent.rect.FromScreen(pointer.position) + new Vector2(scrolled.X, -scrolled.Y));
    }

    void SelectWord(int at)
    {
        // In "to be", position 4 widens to 3 and 5. Between two characters that are neither
        // letters nor digits, nothing is selected.
        int start = at, end = at;
        while (start > 0 && char.IsLetterOrDigit(_text[start - 1])) start--;
        while (end < _text.Length && char.IsLetterOrDigit(_text[end])) end++;
        selection = (end, start);
    }
}
