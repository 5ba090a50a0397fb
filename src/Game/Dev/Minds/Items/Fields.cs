/*
 * Editors for single values, which report a text and the index of their line through the callback
 * given to Init. A UI_Field tests what was written against its regex, lets Read bring it into its
 * kept form, and then either reports it or restores the last good value. The subclasses for text,
 * float and int differ only in these rules. UI_StatusBool has no text to leave, so it notes a
 * change and reports when a touch begins elsewhere or Finish is called.
 */
using System.Globalization;
using System.Text.RegularExpressions;
using Engine;

namespace MainUI;

/// <summary>A field that reports what has been written once the writer leaves it. What does not fit is taken back.</summary>
public abstract class UI_Field<T> : UI_Item<T> where T : UI_Field<T>
{
    string _lineIndex = "", _valueBeforeChange = "";
    Action<string, string>? _OnFocusOutCallback;

    protected abstract InputField input { get; }
    protected virtual string regex => "^.*";
    protected virtual string kind => "Text";

    public void Init(string text, string lineIndex, Action<string, string> onFocusOut)
    {
        (_lineIndex, _valueBeforeChange, _OnFocusOutCallback) = (lineIndex, text, onFocusOut);
        input.text = text;
        // Init may run again on the same field, as with pooled rows; removing first keeps a single
        // handler, so one edit is reported once.
        input.onFocus.Remove(OnFocusIn);
        input.onFocus.Add(OnFocusIn);
        input.onEndEdit.Remove(OnFocusOut);
        input.onEndEdit.Add(OnFocusOut);
    }

    void OnFocusIn() => input.text = input.text.Trim();

    public void OnFocusOut()
    {
        // Both tests are needed: the regex judges the form, and Read may still return null for a
        // value that does not fit its type.
        if (Regex.IsMatch(input.text, regex) && Read(input.text) is { } value)
        {
            input.text = _valueBeforeChange = value;
            _OnFocusOutCallback?.Invoke(value, _lineIndex);
            return;
        }
        Log.Note($"{_lineIndex} : Invalid {kind}");
        input.text = _valueBeforeChange;
    }

    /// <summary>As it is kept; none for what cannot be. A text is never empty.</summary>
    protected virtual string? Read(string text) => text.Trim() is { Length: > 0 } words ? words : " ";
}

public sealed class UI_StatusText : UI_Field<UI_StatusText>
{
    public Text m_name = null!;
    public InputField m_value = null!;
    protected override InputField input => m_value;
}

public sealed class UI_StatusFloat : UI_Field<UI_StatusFloat>
{
    public Text m_name = null!;
    public InputField m_value = null!;
    protected override InputField input => m_value;
    /// <summary>
    /// ".5" and "-3" pass, while "5." and "1e3" do not, since digits must end the text. Read then
    /// turns ".50" into "0.5".
    /// </summary>
    protected override string regex => @"^-?[0-9]*[\.]?[0-9]+$";
    protected override string kind => "Float";
    protected override string? Read(string text) => float.Parse(text, CultureInfo.InvariantCulture).ToString(CultureInfo.InvariantCulture);
}

public sealed class UI_StatusInt : UI_Field<UI_StatusInt>
{
    public Text m_name = null!;
    public InputField m_value = null!;
    protected override InputField input => m_value;
    protected override string regex => "^-?[0-9]+$";
    protected override string kind => "Int";
    /// <summary>
    /// "007" is kept as "7"; "99999999999" passes the regex but overflows an int, so null brings
    /// the old value back.
    /// </summary>
    protected override string? Read(string text)
        => int.TryParse(text, CultureInfo.InvariantCulture, out var number) ? number.ToString(CultureInfo.InvariantCulture) : null;
}

/// <summary>A check box. It reports once the next click goes elsewhere.</summary>
public sealed class UI_StatusBool : UI_Item<UI_StatusBool>
{
    public Text m_name = null!;
    public Toggle m_value = null!;

    string _lineIndex = "", _valueBeforeChange = "";
    Action<string, string>? _OnFocusOutCallback;
    bool _isFocused;

    public void Init(string text, string lineIndex, Action<string, string> onFocusOut)
    {
        (_lineIndex, _valueBeforeChange, _OnFocusOutCallback) = (lineIndex, text, onFocusOut);
        m_value.value = text == "T";
        m_value.onValueChanged.Remove(OnFocusIn);
        m_value.onValueChanged.Add(OnFocusIn);
        // Lowered last, so that setting the value above cannot count as a change by the user.
        _isFocused = false;
    }

    void OnFocusIn() => _isFocused = true;

    protected override void Frame()
    {
        // A touch on this same toggle does not finish it, so it can be switched back and forth
        // before one report.
        foreach (var finger in Device.Current.fingers.touches)
            if (finger.phase == TouchPhase.Began && Canvas.Under(finger.position)?.Get<Toggle>() != m_value) Finish();
    }

    /// <summary>Reports if there is something to report.</summary>
    public void Finish() { if (_isFocused) OnFocusOut(); }

    /// <summary>
    /// Lowers the flag before reporting, so a later Finish stays silent until the toggle changes
    /// again.
    /// </summary>
    public void OnFocusOut()
    {
        (_isFocused, _valueBeforeChange) = (false, m_value.value ? "T" : "F");
        _OnFocusOutCallback?.Invoke(_valueBeforeChange, _lineIndex);
    }
}
