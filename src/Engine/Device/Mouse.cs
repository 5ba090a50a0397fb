using System.Numerics;

namespace Engine;

/// <summary>
/// Turns a mouse into fingers: the left button is one, Ctrl adds a second that mirrors it, or with Shift goes along beside
/// it, and the wheel pinches with two more. The right button turns the phone.
/// </summary>
sealed class Mouse(Device device)
{
    const int Left = 0, Mirrored = 1, PinchA = Fingers.FirstOfWheel, PinchB = PinchA + 1;
    const float PinchStart = 120, PinchPerNotch = 1.2f, PinchSpeed = 0.25f, Beside = 40;

    Vector2 _last, _middle;
    bool _pressed, _pressedRight, _mirrors;
    float _apart, _wanted;                                  // how far the pinching fingers are from each other; 0 when there are none
    int _rested;                                            // frames since the wheel has turned

    /// <summary>How it is now; as often as anyone looks, so that no click is too short.</summary>
    public void Read(Vector2 point, bool left, bool right, bool control, float wheel, bool shift = false)
    {
        var fingers = device.fingers;
        var second = shift ? point + new Vector2(Beside, 0) : device.size - point;
        if (!right)                                         // else whoever aims would drag what they hold
        {
            fingers.Move(Left, point);
            fingers.Move(Mirrored, second);
        }
        if (left && !_pressed) fingers.Press(Left, point);
        if (!left && _pressed) fingers.Release(Left);
        if (left && control && !_mirrors) fingers.Press(Mirrored, second);
        if (_mirrors && !(left && control)) fingers.Release(Mirrored);
        (_pressed, _mirrors) = (left, left && control);
        if (right) device.attitude.Drag(point - _last);
        if (right && !_pressedRight) PressRight(point);
        _pressedRight = right;
        device.mouse = _last = point;
        device.TurnWheel(wheel);
        if (wheel != 0 && !(Canvas.Main is { } canvas && canvas.IsAlive() && canvas.Turn(point, wheel))) Pinch(point, wheel);
    }

    /// <summary>By itself: what a later call wants to know would else be kept at each look at the mouse.</summary>
    static void PressRight(Vector2 point) => Host.Current.Post(() => Canvas.PressRight(point));

    void Pinch(Vector2 point, float notches)
    {
        if (_apart == 0)
        {
            (_middle, _apart, _wanted) = (point, PinchStart, PinchStart);
            device.fingers.Press(PinchA, At(-1));
            device.fingers.Press(PinchB, At(1));
        }
        (_wanted, _rested) = (Math.Clamp(_wanted * MathF.Pow(PinchPerNotch, notches), 10, 2000), 0);
    }

    /// <summary>Once a frame: pinching takes some, as with a hand, so that whoever follows the fingers sees a way and not a jump.</summary>
    public void Step()
    {
        if (_apart == 0) return;
        const int Rest = 6;                                 // a touchpad turns by many parts of a notch, one after the other
        if (++_rested > Rest && MathF.Abs(_wanted - _apart) < 1)
        {
            device.fingers.Release(PinchA);
            device.fingers.Release(PinchB);
            _apart = 0;
            return;
        }
        _apart += (_wanted - _apart) * PinchSpeed;
        device.fingers.Move(PinchA, At(-1));
        device.fingers.Move(PinchB, At(1));
    }

    Vector2 At(int side) => _middle + new Vector2(side * _apart / 2, 0);
}
