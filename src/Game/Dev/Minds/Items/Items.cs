using Engine;

namespace MainUI;

public sealed class UI_MainUI_View : UI_Item<UI_MainUI_View>
{
    public UI_Board m_board = null!;
    public Button m_button_load = null!, m_button_add = null!, m_button_save = null!;
    public UI_StagePopup m_popup_stage = null!;
    public UI_StatusPopup m_popup_status = null!;
    public UI_TransitionPopup m_popup_transition = null!;
}

public sealed class UI_Board : UI_Item<UI_Board>
{
    /// <summary>
    /// BoardScroll moves this and both groups to the same corner, which keeps the boxes and arrows
    /// in step with the background.
    /// </summary>
    public UI_Board_Size m_board_size = null!;
    public UI_Board_Group m_group_line = null!, m_group_state = null!;
}

public sealed class UI_Board_Size : UI_Item<UI_Board_Size> { public Image m_board_region = null!; }
/// <summary>
/// The loader is the parent under which UIView_Main creates the boxes or arrows of the group.
/// </summary>
public sealed class UI_Board_Group : UI_Item<UI_Board_Group> { public SceneObject m_loader = null!; }

public sealed class UI_CompState : UI_Item<UI_CompState>
{
    /// <summary>
    /// Both are switched by the page names "True" and "False".
    /// </summary>
    public PageSwitch m_IsSelected = null!, m_IsStartState = null!;
    public Image m_bg_NormalState = null!, m_bg_StartState = null!;
    public Text m_name = null!;

    /// <summary>
    /// Set at each drawing; the handlers pass it to _runtime to say which status they mean.
    /// </summary>
    public string UiID { get; set; } = "";
}

// ---- menus of the right button, with their buttons in order

public sealed class UI_StagePopup : UI_Item<UI_StagePopup> { public UiList m_list = null!; }
/// <summary>
/// UIView_Main expects the buttons in this order: add a transition, set as start, remove.
/// </summary>
public sealed class UI_StatusPopup : UI_Item<UI_StatusPopup> { public UiList m_list = null!; }
public sealed class UI_TransitionPopup : UI_Item<UI_TransitionPopup> { public UiList m_list = null!; }

// ---- panels

public sealed class UI_HeadPanel : UI_Item<UI_HeadPanel>
{
    public Button m_button_save = null!;
    public UI_StatusEnum m_line_0 = null!;
    public UI_StatusList_Enum m_line_1 = null!;
    public UI_StatusList_Enum_Hor m_line_2 = null!;
}

public sealed class UI_StatusPanel : UI_Item<UI_StatusPanel>
{
    public Image m_bg = null!;
    public UI_StatusText m_line_0 = null!, m_line_7 = null!, m_line_8 = null!, m_line_9 = null!, m_line_10 = null!, m_line_12 = null!;
    public UI_StatusFloat m_line_1 = null!, m_line_13 = null!;
    public UI_StatusEnum m_line_2 = null!;
    public UI_StatusInt m_line_3 = null!, m_line_4 = null!, m_line_6 = null!;
    public UI_StatusList m_line_5 = null!, m_line_11 = null!, m_line_15 = null!;
    public UI_StatusBool m_line_14 = null!;
    public Button m_button_exit = null!;
}

public sealed class UI_TransitionPanel : UI_Item<UI_TransitionPanel>
{
    public Image m_bg = null!;
    public Button m_button_exit = null!;
    public UI_StatusTitle m_title_0 = null!;
    public UI_StatusEnum m_line_0 = null!;
    public UI_StatusText m_line_1 = null!;
    public UI_StatusFloat m_line_2 = null!, m_line_3 = null!;
}

public sealed class UI_StatusTitle : UI_Item<UI_StatusTitle>
{
    public PageSwitch m_c1 = null!;
    public Text m_name = null!;
}

public sealed class UI_StatusEnum : UI_Item<UI_StatusEnum>
{
    public PageSwitch m_Length = null!;
    public Image m_size_control = null!;
    public Text m_name = null!;
    public ComboBox m_value = null!;
}
