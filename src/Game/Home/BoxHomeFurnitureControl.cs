/*
 * Turns raw pointer events into an ordered sequence and hands them to the camera or to the piece
 * of furniture being edited. inputStage holds the last accepted step, and Accept lets a step
 * through only after certain others: down, begin, drag, up, end. A step out of turn is dropped and
 * changes nothing. Init has to run first; until then events and frames are ignored.
 */
namespace Streetlore;

/// <summary>Lies below all buttons of the home and takes the fingers that are meant for the room, one step after the other.</summary>
public sealed class BoxHomeFurnitureControl : Behaviour, IPointerDown, IPointerUp, IDraggable
{
    BoxHomeManager manager = null!;
    BoxHomeSetupManager setup = null!;
    BoxHomeControl control = null!;
    public string inputStage { get; private set; } = "";

    bool IsEdit => manager.stage == BoxHomeManager.stageType.edit;

    public void Init()
    {
        manager ??= BoxHomeManager.Instance;
        setup ??= manager.setup;
        control ??= manager.control;
    }

    protected override void Frame()
    {
        if (setup is null) return;
        // With no finger down, realTransform is put back under the chosen piece, at floor height.
        if (control.touchCount == 0 && setup.currentObj is { } piece)
            setup.realTransform.worldPosition = piece.worldPosition with { Y = 0 };
        if (Device.Current.fingers.touches is [var finger, ..]) setup.mPos = finger.position;
    }

    bool Accept(string step, params ReadOnlySpan<string> after)
    {
        if (setup is null || !after.Contains(inputStage)) return false;
        inputStage = step;
        // Drags follow one another many times, so they stay out of the log.
        if (step != nameof(OnDrag)) BoxHomeLog.Log(step);
        return true;
    }

    /// <summary>A second finger starts nothing.</summary>
    public void OnPointerDown(Pointer pointer)
    {
        // touchCount still comes from the last frame, so the first finger finds 0 and passes. It
        // is tested before Accept, which would already change the stage.
        if (setup is null || control.touchCount > 0 || !Accept(nameof(OnPointerDown), "", nameof(OnPointerUp), nameof(EndDrag))) return;
        setup.mPos = pointer.position;
        setup.OnCurrentObjEnter(pointer.position);
    }

    public void OnBeginDrag(Pointer pointer) { if (Accept(nameof(OnBeginDrag), nameof(OnPointerDown)) && IsEdit) setup.OnBeginDrag(); }

    /// <summary>Two fingers come closer instead: each sends steps of its own, and together they would whirl the room around.</summary>
    public void OnDrag(Pointer pointer)
    {
        // Also before Accept: the stage stays, and the drag can go on once a single finger is
        // left.
        if (control is { touchCount: > 1 }) return;
        if (!Accept(nameof(OnDrag), nameof(OnBeginDrag), nameof(OnDrag))) return;
        if (!IsEdit) control.OnCameraDrag(pointer.position);
        else if (setup.currentObj is not null) setup.OnCurrentObjDrag(pointer.position);
        else
        {
            control.OnCameraEditDrag(pointer.position);
            setup.ShowButtons(PieceButtons.close);
        }
    }

    public void OnPointerUp(Pointer pointer)
    {
        // Accept stands first so that the stage moves on outside of editing too; otherwise the
        // next press would be refused after a drag.
        if (Accept(nameof(OnPointerUp), nameof(OnPointerDown), nameof(OnBeginDrag), nameof(OnDrag)) && IsEdit) setup.ShowButtons(PieceButtons.idle);
    }

    public void OnEndDrag(Pointer pointer) => EndDrag();
    public void EndDrag() { if (Accept(nameof(EndDrag), nameof(OnPointerUp)) && IsEdit) setup.OnEndDrag(); }
}
