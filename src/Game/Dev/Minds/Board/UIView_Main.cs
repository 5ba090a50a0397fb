/*
 * Builds the view of the board over a UIData_Runtime and redraws it when that reports a change.
 * The constructor wires the buttons, makes the temporary arrow, draws once, centres the scroll and
 * then opens the head panel. DrawBoard hides the boxes and arrows it has made and shows again
 * those that _runtime still lists, finding them by uiID in two dictionaries. OnZooming scales the
 * board and leaves its placing to BoardScroll. RemoveView destroys the view and gives up its
 * subscriptions to _runtime and to the keys.
 */
using System.Numerics;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

/// <summary>
/// The board: a box for each status, an arrow for each way from one to another. It keeps nothing of its own: it changes the
/// mind that is open, and draws itself anew.
/// </summary>
public sealed partial class UIView_Main
{
    public enum Popup { Board, Status, Transition }

    readonly UIData_Runtime _runtime;
    /// <summary>
    /// Boxes stay here after their status is gone, merely hidden, so a uiID that returns gets its
    /// old box with the handlers still on it.
    /// </summary>
    readonly Dictionary<string, UI_CompState> _stateComponents = [];
    readonly Dictionary<string, UI_CompLine> _transitionComponents = [];
    UI_MainUI_View? _view;
    UI_Board_Group _groupState = null!, _groupLine = null!;
    UI_CompState? _selectedStatus;
    UI_CompLine? _selectedTransition;
    UIView_Status? _statusView;
    UIView_Transition? _transitionView;
    UIVIew_HeadPanel? _headPanel;

    UI_Board Board => _view!.m_board;
    BoardScroll Scroll => Board.owner.Get<BoardScroll>()!;
    float Scale => Board.owner.scale.X;

    public UIView_Main(UIData_Runtime runtime)
    {
        _runtime = runtime;
        runtime.OnUIDataUpdate += DrawBoard;
        _view = UI_MainUI_View.CreateInstance(UiRoot.Current.owner);
        InitButtons();
        InitBoard();
        ShowHeadPanel();
        UiRoot.Current.KeyDown += OnKeyDown;
    }

    void InitButtons()
    {
        var mouse = Board.owner.GetOrAdd<MouseEvents>();
        mouse.Clicked += OnBoardCompClick;
        mouse.RightClicked += OnBoardCompRightClick;
        _view!.m_popup_stage.m_list.buttons[0].Only(OnButtonAddClick);
        // The calls are matched to the buttons by position, so their order must be that of the
        // menu; Zip stops at the shorter of the two.
        Bind(_view.m_popup_status.m_list, OnButtonAddTransitionClick, OnButtonSetAsStartStatusClick, OnButtonRemoveStatusClick);
        _view.m_popup_transition.m_list.buttons[0].Only(OnButtonRemoveTransitionClick);
        _view.m_button_add.Only(() => AddNewState(Scroll.at.X, Scroll.at.Y));
        _view.m_button_load.Only(_runtime.Load);
        _view.m_button_save.Only(() => _runtime.Save());
    }

    static void Bind(UiList list, params Action[] calls) { foreach (var (button, call) in list.buttons.Zip(calls)) button.Only(call); }

    void InitBoard()
    {
        (_groupState, _groupLine) = (Board.m_group_state, Board.m_group_line);
        _tempTransitionComponenet = UI_CompLine.CreateInstance(_groupLine.m_loader);
        _tempTransitionComponenet.Reset();
        // Needs both groups, since boxes and arrows are made inside their loaders. The centre in
        // turn needs the boxes drawn here.
        DrawBoard();
        InitCenterPosition();
    }

    void ShowHeadPanel() => _headPanel = new(_runtime);

    public void RemoveView()
    {
        if (_view is null) return;
        _view.owner.Destroy();
        _view = null;
        // Otherwise the next change would call DrawBoard, which needs _view to size the board.
        _runtime.OnUIDataUpdate -= DrawBoard;
        UiRoot.Current.KeyDown -= OnKeyDown;
    }

    // ---- drawing

    public void DrawBoard()
    {
        BeforeDrawBoard();
        foreach (var status in _runtime.AllStatuses) DrawState(status);
        // Comes after the statuses, because an arrow takes its ends from boxes that must already
        // exist and be in place.
        foreach (var transition in _runtime.AllTransitions) DrawTransition(transition);
        CalculateBoardSize();
        _headPanel?.Init();
        _statusView?.Refresh();
        _transitionView?.Refresh();
    }

    void BeforeDrawBoard()
    {
        foreach (var box in _stateComponents.Values) box.owner.SetActive(false);
        foreach (var arrow in _transitionComponents.Values) arrow.owner.SetActive(false);
    }

    void DrawState(UIData_Status status)
    {
        if (GetStateComponent(status.uiID) is not { } box)
        {
            box = _stateComponents[status.uiID] = UI_CompState.CreateInstance(_groupState.m_loader);
            var (mouse, drags) = (box.owner.GetOrAdd<MouseEvents>(), box.owner.GetOrAdd<DragEvents>());
            // Attached only when the box is made; attached at each drawing, one click would be
            // handled several times.
            mouse.Clicked += _ => OnCompStateClick(box);
            mouse.RightClicked += at => OnCompStateRightClick(box, at);
            var grip = Vector2.Zero;
            // The grip is where in the box the pointer took hold, and keeps the box from jumping
            // to the pointer. Taken at (130, 70) with the box at (100, 50) it is (30, 20), so a
            // pointer at (180, 90) puts the box at (150, 70).
            drags.onBeginDrag.Add(() => grip = _groupState.Local(drags.last!.position) - box.Place());
            drags.onDrag.Add(() => OnCompStateMove(box, _groupState.Local(drags.last!.position) - grip));
        }
        box.UiID = status.uiID;
        box.PutAt(status.uiPosition);
        box.m_name.text = status.key ?? "";
        box.m_IsStartState.selectedPage = status.isStartStatus ? "True" : "False";
        box.owner.SetActive(true);
    }

    void DrawTransition(UIData_Transition transition)
    {
        // Without a box for either end the arrow stays hidden, as BeforeDrawBoard left it.
        if (GetStateComponent(transition.startStateUiID) is not { } start || GetStateComponent(transition.endStateUiID) is not { } end)
        {
            Log.Warn("InitBoard::AddNewTransition ERROR: " + transition.uiID);
            return;
        }
        if (GetTransitionComponent(transition.uiID) is not { } arrow)
        {
            arrow = _transitionComponents[transition.uiID] = UI_CompLine.CreateInstance(_groupLine.m_loader);
            var mouse = arrow.m_touchArea.owner.GetOrAdd<MouseEvents>();
            mouse.Clicked += at => OnCompTransitionClick(arrow, at);
            mouse.RightClicked += at => OnCompTransitionRightClick(arrow, at);
        }
        arrow.UiID = transition.uiID;
        arrow.owner.SetActive(true);
        arrow.UpdatePosition(start, end);
    }

    void CalculateBoardSize()
    {
        // Measured anew each time, so the board can shrink again, though not below the default. A
        // box of 200 by 80 at (9800, 300) reaches (10500, 880) with the margin, which makes the
        // default board 10500 by 10000.
        var size = Vector2.Max(Board.Size(), new(PanelUISettings.DEFAULT_BOARD_WIDTH, PanelUISettings.DEFAULT_BOARD_HEIGHT));
        var margin = new Vector2(PanelUISettings.DEFAULT_BOARD_MARGIN);
        foreach (var box in _stateComponents.Values)
            if (box.owner.active) size = Vector2.Max(size, box.Place() + box.Size() + margin);
        Scroll.size = size;
    }

    /// <summary>To the middle of all boxes.</summary>
    void InitCenterPosition()
    {
        var sum = _stateComponents.Values.Aggregate(Vector2.Zero, (sum, box) => sum + box.Place());
        // The mean of the boxes' places: (100, 100) and (300, 500) give (200, 300). Without boxes
        // the divisor is 1 rather than 0, and the board starts at (0, 0).
        Scroll.at = sum / Math.Max(1, _stateComponents.Count);
    }

    public UI_CompState? GetStateComponent(string uiID) => _stateComponents.GetValueOrDefault(uiID);
    public UI_CompLine? GetTransitionComponent(string uiID) => _transitionComponents.GetValueOrDefault(uiID);

    /// <summary>A point of the window as the board counts on the screen, or as its boxes do.</summary>
    public Vector2 GetClickPosition(Vector2 pixel, bool isBoardLocal)
        => Board.Local(pixel) is var point && isBoardLocal ? point * Scale : point + Scroll.at - Board.Size() / 2;

    // ---- zooming

    const string Zoomable = "board_region,touchArea,bg_NormalState";

    /// <param name="x">The mouse, from the lower left corner of the window.</param>
    public void OnZooming(float x, float y, float amount, bool toMouseCenter)
    {
        var mouse = new Vector2(x, y);
        // A named object under the mouse stops the zoom unless its name occurs in Zoomable.
        if (!Zoomable.Contains(Canvas.Under(mouse)?.name ?? "")) return;
        var part = Scroll.part;
        var wanted = Scale + amount * PanelUISettings.ZOOM_SPEED * Host.Current.delta;
        var scale = Math.Clamp(wanted, PanelUISettings.ZOOM_MIN, PanelUISettings.ZOOM_MAX);
        Board.owner.scale = new(scale, scale, 1);
        // The board grows as its scale shrinks, to go on filling the window: 1600 by 900 at scale
        // 0.5 needs 3200 by 1800.
        Board.rect.sizeDelta = UiRoot.Current.Size() / scale;
        // Not idle: the setter places the layers again, and their corner depends on the size that
        // has just changed.
        Scroll.at = Scroll.at;
        if (Board.Size().X > Scroll.size.X || Board.Size().Y > Scroll.size.Y) CalculateBoardSize();
        if (!toMouseCenter) Scroll.part = part;
        else if (scale is not (PanelUISettings.ZOOM_MIN or PanelUISettings.ZOOM_MAX))
        {
            // Left out at both limits of the zoom, where further turning would move the board
            // without changing its scale.
            Scroll.at = GetClickPosition(mouse, false);
            Log.Note($"OnZooming: [{Scroll.part.X}, {Scroll.part.Y}]");
        }
    }
}
