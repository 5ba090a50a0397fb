using System.Numerics;
using Engine;

namespace MainUI;

/// <summary>Shows one of the objects in it, by its name.</summary>
public sealed class PageSwitch : Behaviour
{
    public string selectedPage
    {
        get;
        set
        {
            field = value;
            foreach (var page in owner.children) page.SetActive(page.name == value);
        }
    } = "";
}

/// <summary>Tells code what a mouse does on its object.</summary>
public sealed class MouseEvents : Behaviour, IPointerClick, IRightClick
{
    public event Action<Vector2>? Clicked, RightClicked;

    public void OnPointerClick(Pointer pointer) => Clicked?.Invoke(pointer.position);
    public void OnRightClick(Vector2 pixel) => RightClicked?.Invoke(pixel);
}

/// <summary>The whole window: what lies on it is measured from its upper left corner, with y going down.</summary>
public sealed class UiRoot : Behaviour
{
    public const int Escape = 27;

    public static UiRoot Current { get; private set; } = null!;

    public event Action<int>? KeyDown;
    public event Action<Vector2>? PointerMoved;
    Vector2 _last;

    protected override void Created() => Current = this;

    protected override void Frame()
    {
        if (Device.Current.keyboard.WasPressed(Key.Escape)) KeyDown?.Invoke(Escape);
        if (Device.Current.mouse == _last) return;
        PointerMoved?.Invoke(_last = Device.Current.mouse);
    }
}

static class Placing
{
    /// <summary>For rectangles that hang at the upper left corner of what they lie in.</summary>
    public static Vector2 Place(this Behaviour thing) => new(thing.rect.anchoredPosition.X, -thing.rect.anchoredPosition.Y);
    public static void PutAt(this Behaviour thing, Vector2 at) => thing.rect.anchoredPosition = new(at.X, -at.Y);
    public static Vector2 Size(this Behaviour thing) => thing.rect.sizeDelta;

    /// <summary>A point of the window, as the object itself counts.</summary>
    public static Vector2 Local(this Behaviour thing, Vector2 pixel)
    {
        var point = thing.rect.FromScreen(pixel);
        return new(point.X, thing.Size().Y - point.Y);
    }
}

/// <summary>Rows of one kind that serve again and again; or buttons that its template has put there.</summary>
public sealed class UiList : Behaviour
{
    public string defaultItem = "";
    public List<Button> buttons = [];

    readonly List<Behaviour> _rows = [], _pool = [];
    public IReadOnlyList<Behaviour> rows => _rows;

    public Behaviour AddItemFromPool()
    {
        var row = _pool.Count > 0 ? _pool[^1] : MainUIBinder.Create(defaultItem, owner);
        _pool.Remove(row);
        row.owner.SetParent(owner);                         // as the last one
        row.owner.SetActive(true);
        _rows.Add(row);
        return row;
    }

    public void RemoveChildToPool(Behaviour row)
    {
        row.owner.SetActive(false);
        _rows.Remove(row);
        _pool.Add(row);
    }
}

/// <summary>One of several words; a click shows them all.</summary>
public sealed class ComboBox : Behaviour, IPointerClick
{
    public Text title = null!;

    public IReadOnlyList<string> items { get; set; } = [];
    /// <summary>Whoever listens; the last one counts.</summary>
    public Action? onChanged { get; set; }

    /// <summary>An unknown word stands for the first.</summary>
    public string value { get => title.text; set => title.text = items.Contains(value) || items.Count == 0 ? value : items[0]; }

    public void OnPointerClick(Pointer pointer) => UI_Enum_popup.CreateInstance(UiRoot.Current.owner).Open(this);

    internal void Choose(string item)
    {
        if (item == value) return;
        value = item;
        onChanged?.Invoke();
    }
}

/// <summary>The words of a combo box below it, or above where there is no room.</summary>
public sealed class UI_Enum_popup : UI_Item<UI_Enum_popup>
{
    const float RowHeight = 34;

    public UiList m_list = null!;
    public Template row = null!;

    public void Open(ComboBox box)
    {
        foreach (var item in box.items)
        {
            var button = row.Make<Button>(m_list.owner);
            button.owner.Get<Text>()!.text = item;
            button.onClick.Add(() =>
            {
                Close();
                box.Choose(item);
            });
        }
        var root = UiRoot.Current;
        var (at, height) = (root.Local(box.rect.OnScreen(0, 0)), box.items.Count * RowHeight + 16);
        m_list.PutAt(new(at.X, Math.Max(0, Math.Min(at.Y, root.rect.height - height))));
    }

    public void Close() => owner.Destroy();
}
