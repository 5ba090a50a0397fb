using Engine;
using MainUI;

namespace VisualState;

/// <summary>Opens the editor on a mind.</summary>
public sealed class Main : Behaviour
{
    /// <summary>Turning the wheel brings what is under the mouse into the middle.</summary>
    public bool IsZoomingToMouseCenter;

    UIData_Runtime? _runtimeData;
    UIView_Main? _mainView;

    public VisualMonsterDecision? LoadInData { get; set; }

    protected override void FirstFrame()
    {
        MainUIBinder.BindAll();
        if (LoadInData is null) return;
        _runtimeData = new(LoadInData);
        _mainView = new(_runtimeData);
    }

    protected override void Frame()
    {
        var (mouse, wheel) = (Device.Current.mouse, Device.Current.wheel);
        if (MathF.Abs(wheel) > 0.00001f) _mainView?.OnZooming(mouse.X, mouse.Y, wheel, IsZoomingToMouseCenter);
    }
}
