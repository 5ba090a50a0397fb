using Engine;

namespace MainUI;

/// <summary>Sizes of the board, and how far it can be zoomed.</summary>
public static class PanelUISettings
{
    public const int DEFAULT_BOARD_WIDTH = 10000, DEFAULT_BOARD_HEIGHT = 10000, DEFAULT_BOARD_MARGIN = 500;
    public const string DEFAULT_STATUS_NAME = "New State";
    public const float ZOOM_MIN = 0.25f, ZOOM_MAX = 1.5f, ZOOM_SPEED = 5;
}

/// <summary>Knows the class of each piece of the editor by the address of its template, so that lists can make rows of any kind.</summary>
public static class MainUIBinder
{
    static readonly SortedDictionary<string, Func<SceneObject?, Behaviour>> Makers = new(StringComparer.Ordinal);

    public static IEnumerable<string> Bound => Makers.Keys;

    public static void BindAll()
    {
        Bind<UI_Board>(); Bind<UI_Board_Group>(); Bind<UI_Board_Size>(); Bind<UI_CompLine>(); Bind<UI_CompState>(); Bind<UI_Enum_popup>();
        Bind<UI_HeadPanel>(); Bind<UI_MainUI_View>(); Bind<UI_StagePopup>(); Bind<UI_StatusPopup>(); Bind<UI_TransitionPopup>();
        Bind<UI_StatusBool>(); Bind<UI_StatusEnum>(); Bind<UI_StatusFloat>(); Bind<UI_StatusInt>(); Bind<UI_StatusText>(); Bind<UI_StatusTitle>();
        Bind<UI_StatusList>(); Bind<UI_StatusList_Enum>(); Bind<UI_StatusList_Enum_Hor>();
        Bind<UI_StatusListElement_String>(); Bind<UI_StatusListElement_Enum>(); Bind<UI_StatusListElement_Enum_Hor>();
        Bind<UI_StatusPanel>(); Bind<UI_TransitionPanel>();
    }

    static void Bind<T>() where T : UI_Item<T>
        => Makers[UI_Item<T>.URL] = parent => Content.Current[UI_Item<T>.URL.Replace("://", "/")].Make<T>(parent);

    public static Behaviour Create(string url, SceneObject? parent) => Makers[url](parent);
}

/// <summary>A piece of the editor: its template is called like its class, and fills its fields.</summary>
public abstract class UI_Item<T> : Behaviour where T : UI_Item<T>
{
    public static readonly string URL = "ui://MainUI/" + typeof(T).Name["UI_".Length..];

    public static T CreateInstance(SceneObject? parent = null) => (T)MainUIBinder.Create(URL, parent);
}
