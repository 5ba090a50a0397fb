namespace Engine;

public enum Key
{
    Left, Right, Up, Down, Home, End, PageUp, PageDown, Backspace, Delete, Enter, Escape, Tab, Shift, Space, W, A, S, D, E,
    Copy, Cut, Paste, SelectAll, Undo,
}

/// <summary>What was typed since the last frame, which keys are down, and the clipboard.</summary>
public sealed class Keyboard
{
    readonly List<(char Letter, Key? Key)> _arrived = [];
    readonly HashSet<Key> _down = [], _pressed = [];

    /// <summary>Who writes now; every other use of the keys rests meanwhile.</summary>
    public InputField? writer { get; internal set; }

    public Func<string> readClipboard = () => _kept;
    public Action<string> writeClipboard = text => _kept = text;
    static string _kept = "";

    public void Type(string text) { foreach (var letter in text) _arrived.Add((letter, null)); }
    public void Press(Key key) => _arrived.Add(('\0', key));
    public void Hold(Key key, bool down) { if (down) _down.Add(key); else _down.Remove(key); }
    /// <summary>For one frame at least, however short it was pressed.</summary>
    public bool IsDown(Key key) => writer is null && (_down.Contains(key) || _pressed.Contains(key));
    /// <summary>Right now, whoever has the keys.</summary>
    public bool IsHeld(Key key) => _down.Contains(key);
    /// <summary>Went down in this frame, while nobody writes.</summary>
    public bool WasPressed(Key key) => _pressed.Contains(key);

    internal void Step()
    {
        if (writer is { isOn: false }) writer = null;
        _pressed.Clear();
        var shift = _down.Contains(Key.Shift);
        foreach (var (letter, key) in _arrived)
        {
            shift |= key == Key.Shift;                      // it may be up again
            if (writer is null)
            {
                if (key is { } free) _pressed.Add(free);
            }
            else if (key is { } pressed) writer.Press(pressed, shift);
            else writer.Write(letter.ToString());
        }
        _arrived.Clear();
    }
}
