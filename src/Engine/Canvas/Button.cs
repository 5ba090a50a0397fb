namespace Engine;

/// <summary>Does something when tapped. Whatever is drawn on its object is the button.</summary>
public sealed class Button : Behaviour, IPointerDown, IPointerUp, IPointerClick
{
    const float Pressed = 0.95f, PressSeconds = 0.1f;

    [Short("tap")] public Calls onClick = new();

    /// <summary>How much of it is seen while it is off.</summary>
    public float offStrength = 0.45f;

    bool _interactable = true, _held;
    Tween? _move;

    /// <summary>Off, it looks pale and does nothing.</summary>
    [Field] public bool interactable
    {
        get => _interactable;
        set
        {
            _interactable = value;
            if (owner.rect is { } place) place.strength = value ? 1 : offStrength;
        }
    }

    /// <summary>What fills the whole view lies behind other things: its edges would show.</summary>
    bool IsBackdrop => Canvas.Main is { } canvas && canvas.IsAlive() && rect.width >= canvas.rect.width && rect.height >= canvas.rect.height;

    bool Answers => interactable && isOn && CanvasGroup.Allows(owner);

    /// <summary>Some button has been pressed: for the click that one hears.</summary>
    public static Action? pressed;

    public void Click()
    {
        if (!Answers) return;
        pressed?.Invoke();
        onClick.Run();
    }

    /// <summary>It gives way under the finger, and comes back when the finger has gone.</summary>
    void IPointerDown.OnPointerDown(Pointer pointer)
    {
        if (!Answers || IsBackdrop) return;
        _held = true;
        Press(Pressed);
    }

    void IPointerUp.OnPointerUp(Pointer pointer)
    {
        _held = false;
        if (_move is { isDone: true }) Press(1);
    }

    /// <summary>A page that closes under the finger never hears that it is lifted.</summary>
    protected override void Disabled()
    {
        _held = false;
        _move?.Kill();
        if (owner.rect is { } place) place.pressed = 1;
    }

    void IPointerClick.OnPointerClick(Pointer pointer) => Click();

    void Press(float size)
    {
        _move?.Kill();
        _move = Tween.Run(owner, rect.pressed, size, PressSeconds, s => rect.pressed = s, done: () => { if (!_held && rect.pressed < 1) Press(1); });
    }
}

/// <summary>Turns its object, evenly and without end: for rings that wait and rays that shine.</summary>
public sealed class Spin : Behaviour
{
    /// <summary>Degrees a second, clockwise.</summary>
    public float speed = 360;

    protected override void Frame() => owner.angles = owner.angles with { Z = (owner.angles.Z - speed * Host.Current.delta) % 360 };
}
