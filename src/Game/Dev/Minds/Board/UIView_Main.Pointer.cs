/*
 * Turns clicks, drags and the Escape key into changes of _runtime, the selection, the menus and
 * the side panels. A handler that changes the mind calls _runtime first and then DrawBoard, which
 * reads the result back from there. Selecting goes through SelectState or SelectTransition, so one
 * box or one arrow is selected at a time, and the menu buttons act on it. A new arrow starts in
 * OnButtonAddTransitionClick and follows the pointer through OnDragLineMove. It ends in
 * OnCompStateClick, which may add it, or in OnDragLineEnd, which drops it.
 */
using System.Numerics;
using Engine;
using MainUI;
using Streetlore;

namespace VisualState;

// What the mouse does on the board.
partial class UIView_Main
{
    /// <summary>
    /// It stands outside _transitionComponents, so DrawBoard neither hides nor moves it. Its owner
    /// being active is what tells OnCompStateClick that an arrow is being drawn.
    /// </summary>
    UI_CompLine _tempTransitionComponenet = null!;
    Tween? _timeTweener;

    void OnBoardCompClick(Vector2 at) => TogglePopup(Popup.Board, false, at);
    void OnBoardCompRightClick(Vector2 at) => TogglePopup(Popup.Board, true, at);
    void HidePopups() => TogglePopup(Popup.Board, false, Device.Current.mouse);

    /// <summary>
    /// Puts the three menus at one point and shows the one asked for, which hides the others. With
    /// on false none passes the test, so HidePopups may name any kind.
    /// </summary>
    public void TogglePopup(Popup popup, bool on, Vector2 pixel)
    {
        var at = GetClickPosition(pixel, true);
        Show(_view!.m_popup_stage, Popup.Board);
        Show(_view.m_popup_status, Popup.Status);
        Show(_view.m_popup_transition, Popup.Transition);

        void Show(Behaviour menu, Popup kind)
        {
            menu.PutAt(at);
            menu.owner.SetActive(on && popup == kind);
        }
    }

    // ---- boxes

    void OnButtonAddClick()
    {
        // With false the point is counted as the boxes are: on a board of 1000 by 600 scrolled to
        // (5000, 5000), the local point (600, 300) gives 600 + 5000 - 500 = 5100 and 300 + 5000 -
        // 300 = 5000.
        var at = GetClickPosition(Device.Current.mouse, false);
        AddNewState(at.X, at.Y);
        HidePopups();
    }

    public void AddNewState(float x, float y)
    {
        _runtime.AddNewStateFromUI(x, y);
        DrawBoard();
    }

    /// <summary>
    /// While the temporary arrow is shown, a click on a box ends it there. On the selected box with
    /// a status panel open it closes the panel but keeps the selection, so the next click opens it
    /// again. Otherwise it selects the box and opens its panel.
    /// </summary>
    void OnCompStateClick(UI_CompState box)
    {
        if (_tempTransitionComponenet.owner.active)
        {
            _tempTransitionComponenet.UpdateEndPosition(box);
            // Must run before Reset, which clears the two ends that are read here.
            CompleteTransition();
            _tempTransitionComponenet.Reset();
        }
        else if (box == _selectedStatus && _statusView is not null) HideStatusPanel();
        else
        {
            SelectState(box);
            ShowStatusPanel(box);
        }
    }

    void OnCompStateRightClick(UI_CompState box, Vector2 at)
    {
        SelectState(box);
        TogglePopup(Popup.Status, true, at);
    }

    void OnCompStateMove(UI_CompState box, Vector2 to)
    {
        // Only the stored position changes here; DrawBoard then moves the box to it.
        _runtime.UpdateStatusUIPosition(box.UiID, to.X, to.Y);
        DrawBoard();
    }

    void OnButtonSetAsStartStatusClick()
    {
        HidePopups();
        if (_selectedStatus is null) return;
        _runtime.SetStartStatus(_selectedStatus.UiID);
        DrawBoard();
    }

    void OnButtonRemoveStatusClick()
    {
        HidePopups();
        if (_selectedStatus is not null) AfterRemoving(_runtime.RemoveStateFromUI(_selectedStatus.UiID));
    }

    void AfterRemoving(List<string> uiIDs)
    {
        DrawBoard();
        _statusView?.CheckIfNeededToHide(uiIDs);
        _transitionView?.CheckIfNeededToHide(uiIDs);
    }

    // ---- arrows

    void OnCompTransitionClick(UI_CompLine arrow, Vector2 at)
    {
        if (arrow == _selectedTransition && _transitionView is not null) HideTransitionPanel();
        else
        {
            SelectTransition(arrow);
            ShowTransitionPanel(arrow);
        }
        OnBoardCompClick(at);
    }

    void OnCompTransitionRightClick(UI_CompLine arrow, Vector2 at)
    {
        SelectTransition(arrow);
        TogglePopup(Popup.Transition, true, at);
    }

    void OnButtonRemoveTransitionClick()
    {
        HidePopups();
        if (_selectedTransition is not null) AfterRemoving(_runtime.RemoveTransitionFromUI(_selectedTransition.UiID));
    }

    // ---- a new arrow, drawn from the selected box to the next one that is clicked

    void OnButtonAddTransitionClick()
    {
        HidePopups();
        if (_selectedStatus is null) return;
        StartDraggingLine();
        var at = GetClickPosition(Device.Current.mouse, false);
        TurnOnTempTransition(at.X, at.Y);
    }

    public void TurnOnTempTransition(float x, float y)
    {
        _tempTransitionComponenet.Reset();
        _tempTransitionComponenet.UpdateStartPosition(_selectedStatus!);
        _tempTransitionComponenet.UpdateEndPosition(x, y, 0);
        // Shown last, once both ends are set, so that it does not appear with the end of an
        // earlier drawing.
        _tempTransitionComponenet.owner.SetActive(true);
    }

    /// <summary>The click that begins it must not end it: the board listens a moment later.</summary>
    public void StartDraggingLine()
    {
        // Taking the handler off first keeps it attached once, even if drawing is begun twice in a
        // row. The board's Clicked is treated alike below.
        UiRoot.Current.PointerMoved -= OnDragLineMove;
        UiRoot.Current.PointerMoved += OnDragLineMove;
        _timeTweener?.Kill();
        _timeTweener = Tween.Run(_view!.owner, 0.01f, _ => { }, done: () =>
        {
            _timeTweener = null;
            var mouse = Board.owner.GetOrAdd<MouseEvents>();
            mouse.Clicked -= OnDragLineEnd;
            mouse.Clicked += OnDragLineEnd;
        });
    }

    void OnDragLineMove(Vector2 pixel)
    {
        // GetClickPosition reaches the board through _view, which is null after RemoveView.
        if (_view is null) return;
        var at = GetClickPosition(pixel, false);
        _tempTransitionComponenet.UpdateEndPosition(at.X, at.Y, 0);
    }

    void OnDragLineEnd(Vector2 at) => ExitDraggingLine();

    public void ExitDraggingLine()
    {
        _tempTransitionComponenet.Reset();
        UiRoot.Current.PointerMoved -= OnDragLineMove;
        Board.owner.GetOrAdd<MouseEvents>().Clicked -= OnDragLineEnd;
    }

    public void CompleteTransition()
    {
        // The line needs a box at both ends, as the ids are read from them. A pair that _runtime
        // does not accept adds nothing.
        var (start, end) = (_tempTransitionComponenet.StartStateUiID, _tempTransitionComponenet.EndStateUiID);
        if (!_runtime.IsTransitionValid(start, end)) return;
        _runtime.AddNewTransitionFromUI(start, end);
        DrawBoard();
    }

    // ---- what is selected

    void OnKeyDown(int key)
    {
        if (key != UiRoot.Escape) return;
        UnselectState();
        UnselectTransition();
    }

    public void SelectState(UI_CompState box)
    {
        // Unselecting comes first, or it would clear the new selection at once.
        UnselectTransition();
        UnselectState();
        _selectedStatus = box;
        box.m_IsSelected.selectedPage = "True";
    }

    public void SelectTransition(UI_CompLine arrow)
    {
        UnselectState();
        UnselectTransition();
        _selectedTransition = arrow;
        arrow.m_IsSelected.selectedPage = "True";
    }

    public void UnselectState()
    {
        if (_selectedStatus is not null) _selectedStatus.m_IsSelected.selectedPage = "False";
        _selectedStatus = null;
    }

    public void UnselectTransition()
    {
        if (_selectedTransition is not null) _selectedTransition.m_IsSelected.selectedPage = "False";
        _selectedTransition = null;
    }

    // ---- their panels: one at a time

    public void ShowStatusPanel(UI_CompState box)
    {
        HidePanels();
        _statusView = new(_runtime, box.UiID);
    }

    public void ShowTransitionPanel(UI_CompLine arrow)
    {
        HidePanels();
        _transitionView = new(_runtime, arrow.UiID);
    }

    void HidePanels()
    {
        HideStatusPanel();
        HideTransitionPanel();
    }

    public void HideStatusPanel()
    {
        var view = _statusView;
        // Cleared before RemoveView, so that a redraw or a second hide during the removal finds no
        // panel.
        _statusView = null;
        view?.RemoveView();
    }

    public void HideTransitionPanel()
    {
        var view = _transitionView;
        _transitionView = null;
        view?.RemoveView();
    }
}
