using System.Numerics;

namespace Engine;

/// <summary>A value that the finger sets along its object: from left to right, or upwards.</summary>
public class Slider : Behaviour, IPointerDown, IPointerUp, IDraggable
{
    public float minValue, maxValue = 1;
    public bool wholeNumbers, vertical, interactable = true;
    /// <summary>Shows how much there is.</summary>
    public Image? fill;
    /// <summary>Lies where the value is.</summary>
    public CanvasRect? knob;
    /// <summary>With the value, whenever it changes; and once the finger has let go.</summary>
    public Calls onValueChanged = new(typeof(float)), onRelease = new(typeof(float));

    float _value;

    [Field] public float value
    {
        get => _value;
        set
        {
            if (isCreated) value = Inside(value);           // before, its ends may not be known
            if (value == _value) return;
            _value = value;
            if (!isCreated) return;
            Show();
            onValueChanged.Run(value);
        }
    }

    /// <summary>The value between its ends, from 0 to 1.</summary>
    public float normalizedValue
    {
        get => maxValue > minValue ? (_value - minValue) / (maxValue - minValue) : 0;
        set => this.value = float.Lerp(minValue, maxValue, value);
    }

    public Tween SlideTo(float value, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
        => Tween.Run(owner, _value, value, seconds, now => this.value = now, ease, done);

    float Inside(float value) => Math.Clamp(wholeNumbers ? MathF.Round(value) : value, minValue, MathF.Max(minValue, maxValue));

    protected override void Created()
    {
        _value = Inside(_value);
        Show();
    }

    int Axis => vertical ? 1 : 0;

    /// <summary>The knob stays within the bar: at the start it lies with its left edge, at the end with its right one.</summary>
    void Show()
    {
        if (fill is not null) fill.fill = normalizedValue;
        if (knob is null) return;
        var (low, high, pivot, place) = (knob.anchorMin, knob.anchorMax, knob.pivot, knob.anchoredPosition);
        (low[Axis], high[Axis], pivot[Axis], place[Axis]) = (normalizedValue, normalizedValue, normalizedValue, 0);
        (knob.anchorMin, knob.anchorMax, knob.pivot, knob.anchoredPosition) = (low, high, pivot, place);
    }

    void Follow(Pointer pointer)
    {
        if (!interactable || !CanvasGroup.Allows(owner)) return;
        var size = knob?.extent[Axis] ?? 0;
        normalizedValue = Math.Clamp((rect.FromScreen(pointer.position)[Axis] - size / 2) / MathF.Max(1, rect.extent[Axis] - size), 0, 1);
    }

    void IPointerDown.OnPointerDown(Pointer pointer) => Follow(pointer);
    void IPointerUp.OnPointerUp(Pointer pointer) { if (interactable) onRelease.Run(_value); }
    void IDraggable.OnInitializePotentialDrag(Pointer pointer) => pointer.dragsAtOnce = true;
    void IDraggable.OnDrag(Pointer pointer) => Follow(pointer);
}

/// <summary>Something that a tap switches on and off.</summary>
public class Toggle : Behaviour, IPointerClick
{
    /// <summary>Seen while it is on.</summary>
    public SceneObject? check;
    /// <summary>Worn by its object while it is on or off.</summary>
    public string onStyle = "", offStyle = "";
    public bool interactable = true;
    public Calls onValueChanged = new(typeof(bool));

    bool _value;

    [Field] public bool value
    {
        get => _value;
        set
        {
            if (value == _value) return;
            _value = value;
            if (!isCreated) return;
            Show();
            onValueChanged.Run(value);
        }
    }

    protected override void Created() => Show();

    void Show()
    {
        check?.SetActive(_value);
        if ((_value ? onStyle : offStyle) is { Length: > 0 } style) owner.Wear(style);
    }

    void IPointerClick.OnPointerClick(Pointer pointer) { if (interactable && CanvasGroup.Allows(owner)) value = !value; }
}
