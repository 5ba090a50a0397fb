/*
 * Edits a list of values as rows taken from a pool. UI_ListEditor makes the rows, while the
 * RowSetup given to Init fills each one through its editor, which is a text field or a combo box.
 * A changed row reports its own value under an index such as "5_2"; adding or removing a row
 * reports all values, joined by commas, under the index of the list. PanelUIHelper supplies the
 * setups for both kinds of row and turns names back into enum values.
 */
using Engine;
using Streetlore;

namespace MainUI;

/// <summary>A row of a list, and the button that takes it out.</summary>
public interface IListRow
{
    string value { get; }
    Button m_remove { get; }
    /// <summary>What shows the value, for whoever sets it up.</summary>
    object editor { get; }
}

public sealed class UI_StatusListElement_String : UI_Field<UI_StatusListElement_String>, IListRow
{
    public InputField m_title = null!;
    public Button m_button_remove = null!;
    protected override InputField input => m_title;

    /// <summary>
    /// Read from the field as it stands, so GetGroupString also sees text that has not been
    /// reported yet.
    /// </summary>
    public string value => m_title.text;
    public Button m_remove => m_button_remove;
    /// <summary>
    /// The whole row, because InitStringList calls the Init that it inherits from UI_Field; enum
    /// rows hand over their combo box instead.
    /// </summary>
    public object editor => this;
}

public abstract class UI_EnumRow<T> : UI_Item<T>, IListRow where T : UI_EnumRow<T>
{
    public ComboBox m_title = null!;
    public Button m_button_remove = null!;

    public string value => m_title.value;
    public Button m_remove => m_button_remove;
    public object editor => m_title;
}

public sealed class UI_StatusListElement_Enum : UI_EnumRow<UI_StatusListElement_Enum>;
public sealed class UI_StatusListElement_Enum_Hor : UI_EnumRow<UI_StatusListElement_Enum_Hor>;

/// <summary>Gives a row its value, its index and whom it reports to.</summary>
public delegate void RowSetup(object row, string text, string rowIndex, Action<string, string> changed);

/// <summary>A list whose rows report alone when one of them changes, and together when one comes or goes.</summary>
public abstract class UI_ListEditor<T> : UI_Item<T> where T : UI_ListEditor<T>
{
    public Text m_name = null!;
    public UiList m_list = null!;
    public Button m_button_add = null!;

    string _lineIndex = "";
    /// <summary>
    /// Kept so that the next Init can take it off again: a new lambda would not equal the old one,
    /// and a click would add several rows.
    /// </summary>
    Action? _add;

    /// <summary>What a new row begins with.</summary>
    protected virtual string fresh => "";

    /// <summary>
    /// Adds to the rows already present, so Clear must come first when a list is filled anew.
    /// </summary>
    public void Init(string[] texts, string lineIndex, RowSetup setUp, Action<string, string> changed)
    {
        _lineIndex = lineIndex;
        foreach (var text in texts) AddChild(text, setUp, changed);
        if (_add is not null) m_button_add.onClick.Remove(_add);
        m_button_add.onClick.Add(_add = () => AddLine(fresh, setUp, changed));
    }

    public void AddChild(string text, RowSetup setUp, Action<string, string> changed)
    {
        var row = (IListRow)m_list.AddItemFromPool();
        // The row is already counted here, hence the - 1: the third row of line "5" gets "5_2".
        // The setup must suit the editor, since it casts it to the type it expects.
        setUp(row.editor, text, $"{_lineIndex}_{m_list.rows.Count - 1}", changed);
        row.m_remove.Only(() => RemoveLine(row, changed));
    }

    public void AddLine(string text, RowSetup setUp, Action<string, string> changed)
    {
        // The row must be there before the report, or the joined text would lack it.
        AddChild(text, setUp, changed);
        changed(GetGroupString(), _lineIndex);
    }

    public void RemoveLine(IListRow row, Action<string, string> changed)
    {
        RemoveChild(row);
        changed(GetGroupString(), _lineIndex);
    }

    public void RemoveChild(IListRow row) => m_list.RemoveChildToPool((Behaviour)row);
    /// <summary>
    /// Goes from the last row to the first and reports nothing, unlike RemoveLine.
    /// </summary>
    public void Clear() { while (m_list.rows.Count > 0) RemoveChild((IListRow)m_list.rows[^1]); }
    public string GetGroupString() => string.Join(',', m_list.rows.Select(row => ((IListRow)row).value));
}

/// <summary>
/// A space rather than nothing, which is also what UI_Field keeps for blank text.
/// </summary>
public sealed class UI_StatusList : UI_ListEditor<UI_StatusList> { protected override string fresh => " "; }

public sealed class UI_StatusList_Enum : UI_ListEditor<UI_StatusList_Enum> { public PageSwitch? m_Color; }
public sealed class UI_StatusList_Enum_Hor : UI_ListEditor<UI_StatusList_Enum_Hor> { public PageSwitch? m_Color; }

public static class PanelUIHelper
{
    /// <summary>Offers the names of a kind but for the one that only counts them.</summary>
    public static void InitComboBox<T>(object box, string value, string listIndex, Action<string, string> changed) where T : struct, Enum
    {
        var combo = (ComboBox)box;
        combo.items = [.. Enum.GetNames<T>().Where(name => name != "COUNT")];
        combo.value = value;
        // Assigned, not added, so a combo box from the pool reports to its latest owner alone. The
        // value is read when the change happens.
        combo.onChanged = () => changed(combo.value, listIndex);
    }

    public static void InitComboBox<T>(object box, T value, string listIndex, Action<string, string> changed) where T : struct, Enum
        => InitComboBox<T>(box, $"{value}", listIndex, changed);

    /// <exception cref="ArgumentException">The kind has no such name: a number is none.</exception>
    public static T EnumParse<T>(string text) where T : struct, Enum
    {
        // Enum.Parse alone would also take a number such as "3", even one that no name stands for,
        // so the names are checked first. Case does not matter.
        if (!Enum.GetNames<T>().Contains(text, StringComparer.OrdinalIgnoreCase))
            throw new ArgumentException($"There is no {typeof(T).Name} called \"{text}\".");
        return Enum.Parse<T>(text, ignoreCase: true);
    }

    public static void InitStringList(object row, string text, string listIndex, Action<string, string> changed)
        => ((UI_StatusListElement_String)row).Init(text, listIndex, changed);
}
