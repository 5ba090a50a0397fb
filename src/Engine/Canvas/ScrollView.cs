using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>
/// Shows a part of its content, which the finger moves. It glides on when the finger has gone, gives way at its ends and comes
/// back. What runs across it belongs to the scroll view around it.
/// </summary>
[Element("scroll")]
public class ScrollView : Mask, IDraggable
{
    const float Slowing = 0.135f, Least = 5, SpringSpeed = 14, PerNotch = 60, WheelSpeed = 16;

    public SceneObject content = null!;
    public bool horizontal;
    /// <summary>Glides on when the finger has gone.</summary>
    public bool inertia = true;
    /// <summary>Can be pulled over its ends, and springs back.</summary>
    public bool elastic = true;
    /// <summary>Shows for a moment where one is while it moves. What is leafed through does without.</summary>
    public bool bar = true;
    /// <summary>With how far it is, from the start of the content (0) to its end (1).</summary>
    public Calls onScroll = new(typeof(float));

    /// <summary>Its normalized position, whenever that changes.</summary>
    public event Action<Vector2>? onValueChanged;
    public event Action? moved, onDragStart, onDragEnd;
    /// <summary>The wheel wants more than there is, before the start or behind the end: once, until the content has changed its length.</summary>
    public event Action<bool>? pushed;

    float _speed, _rolled;
    (float Offset, float Hidden) _told;
    float _moved = float.NegativeInfinity;
    Vector2 _last;
    bool _held;
    ScrollView? _outer;                                     // has taken over the drag that began here

    CanvasRect Content => content.rect!;
    int Axis => horizontal ? 0 : 1;
    /// <summary>How much more there is than can be seen at once.</summary>
    public float hidden => content is null ? 0 : MathF.Max(0, Content.extent[Axis] - rect.extent[Axis]);
    internal bool canMove => hidden > 0.5f;
    internal bool takesWheel => canMove || pushed is not null;

    /// <summary>How far the content has moved from its start, in canvas units.</summary>
    public float offset
    {
        get => content is null ? 0 : horizontal ? -Content.corner.X : Content.corner.Y + Content.extent.Y - rect.extent.Y;
        set
        {
            var by = value - offset;
            if (by != 0 && content is not null) Content.anchoredPosition += horizontal ? new(-by, 0) : new(0, by);
            Tell();
        }
    }

    /// <summary>From the start of the content (0) to its end (1).</summary>
    public float progress { get => hidden > 0 ? offset / hidden : 0; set => offset = Math.Clamp(value, 0, 1) * hidden; }

    /// <summary>From the left and from below: a vertical one stands at y = 1 when it shows its start.</summary>
    public Vector2 normalizedPosition
    {
        get => horizontal ? new(progress, 0) : new(0, 1 - progress);
        set => progress = horizontal ? value.X : 1 - value.Y;
    }

    /// <summary>Units a second, towards the end.</summary>
    public float velocity { get => _speed; set => _speed = value; }
    public bool isDragged => _held;

    public void StopMovement() => _speed = _rolled = 0;

    /// <summary>Glides to a part of its length, from 0 to 1.</summary>
    public Tween ScrollTo(float progress, float seconds, Ease ease = Ease.OutQuad, Action? done = null)
    {
        StopMovement();
        return Tween.Run(owner, this.progress, progress, seconds, now => this.progress = now, ease, done);
    }

    void Tell()
    {
        if (_told == (offset, hidden)) return;
        if (_told.Offset != offset) _moved = Host.Current.time;
        _told = (offset, hidden);
        onScroll.Run(progress);
        onValueChanged?.Invoke(normalizedPosition);
        moved?.Invoke();
    }

    // ---- fingers

    public virtual void OnInitializePotentialDrag(Pointer pointer) => StopMovement();

    public virtual void OnBeginDrag(Pointer pointer)
    {
        _outer = Outer(pointer.position - pointer.start);
        if (_outer is not null)
        {
            _outer.OnBeginDrag(pointer);
            return;
        }
        _held = true;
        _last = rect.FromScreen(pointer.position - pointer.delta);
        onDragStart?.Invoke();
    }

    /// <summary>The one around it, when the finger goes the other way or there is nothing to move in here.</summary>
    ScrollView? Outer(Vector2 way)
    {
        var isAcross = MathF.Abs(way[Axis]) < MathF.Abs(way[1 - Axis]);
        if (!isAcross && canMove) return null;
        for (var up = owner.parent; up is not null; up = up.parent)
            if (up.Get<ScrollView>() is { isOn: true } view && (isAcross ? view.horizontal != horizontal : view.horizontal == horizontal)) return view;
        return null;
    }

    public virtual void OnDrag(Pointer pointer)
    {
        if (_outer is not null)
        {
            _outer.OnDrag(pointer);
            return;
        }
        if (!_held) return;
        var now = rect.FromScreen(pointer.position);
        var by = (now[Axis] - _last[Axis]) * (horizontal ? -1 : 1);
        _last = now;
        if (!canMove && !elastic) return;
        _speed = float.Lerp(_speed, by / MathF.Max(0.001f, Host.Current.delta), 0.5f);
        var to = offset + by;
        if (!elastic) to = Math.Clamp(to, 0, hidden);
        else if (Beyond(to) * by > 0) to = offset + by * MathF.Pow(MathF.Max(0, 1 - MathF.Abs(Beyond(offset)) / (rect.extent[Axis] * 0.5f)), 2);
        offset = to;
    }

    public virtual void OnEndDrag(Pointer pointer)
    {
        if (_outer is { } outer)
        {
            _outer = null;
            outer.OnEndDrag(pointer);
            return;
        }
        if (!_held) return;
        _held = false;
        if (!inertia) _speed = 0;
        onDragEnd?.Invoke();
    }

    /// <summary>How far a place lies over the ends: below 0 before the start.</summary>
    float Beyond(float place) => place - Math.Clamp(place, 0, hidden);

    /// <summary>Whoever stops on whole pages is told by the wheel how many to go on.</summary>
    public Action<int>? leaf { get; set; }

    float _part;                                            // of a notch: a touchpad turns by many small ones

    readonly float[] _pushed = [0, 0];                      // how long the content was then, at its start and at its end

    void Push(bool isBehind)
    {
        ref var length = ref _pushed[isBehind ? 1 : 0];
        if (pushed is null || length == Content.extent[Axis] || (isBehind ? offset < hidden - 1 : offset > 1)) return;
        length = Content.extent[Axis];
        pushed(isBehind);
    }

    internal bool Turn(float notches)
    {
        Push(isBehind: notches < 0);
        if (_part * notches < 0) _part = 0;                 // whoever turns back means it at once
        if (leaf is null) (_speed, _rolled) = (0, _rolled - notches * PerNotch);
        else if (MathF.Abs(_part += notches) >= 1)
        {
            leaf(-Math.Sign(_part));
            _part = 0;
        }
        return true;
    }

    protected override void Disabled()
    {
        StopMovement();
        _held = false;
    }

    // ---- on its own

    float _width;

    /// <summary>On a page that is broader now, more lies beside each other: who reads on finds about the same.</summary>
    void StayWithWidth()
    {
        if (_width == rect.extent.X) return;
        _width = rect.extent.X;
        if (!horizontal && _told.Hidden > 0 && _told.Hidden != hidden) progress = _told.Offset / _told.Hidden;
    }

    protected override void Frame()
    {
        if (content is null) return;                        // one that only hands its drags on
        StayWithWidth();
        Tell();                                             // somebody else may have moved the content
        if (_held)
        {
            if (_speed != 0) _speed *= MathF.Pow(0.001f, Host.Current.delta);       // a finger that rests throws nothing
            return;
        }
        var beyond = Beyond(offset);
        if (_speed == 0 && _rolled == 0 && beyond == 0) return;
        var seconds = Host.Current.delta;
        if (beyond != 0)
        {
            _rolled = 0;
            _speed *= MathF.Pow(0.0001f, seconds);
            var left = beyond * MathF.Exp(-SpringSpeed * seconds);
            offset += MathF.Abs(left) < 0.1f ? -beyond : left - beyond + _speed * seconds;
            if (MathF.Abs(left) < 0.1f) _speed = 0;
            return;
        }
        if (_rolled != 0)
        {
            var part = MathF.Abs(_rolled) < 0.5f ? _rolled : _rolled * MathF.Min(1, WheelSpeed * seconds);
            _rolled -= part;
            offset = Math.Clamp(offset + part, 0, hidden);
        }
        _speed *= MathF.Pow(Slowing, seconds);
        if (MathF.Abs(_speed) < Least) _speed = 0;
        else offset = elastic ? offset + _speed * seconds : Math.Clamp(offset + _speed * seconds, 0, hidden);
    }

    // ---- where one is

    const float BarWidth = 3, BarMargin = 3, BarSeconds = 0.7f, BarFade = 0.3f;
    static readonly SKPaint BarPaint = new() { IsAntialias = true };

    internal readonly Footprint footprint = new();

    float barStrength => Math.Clamp((_moved + BarSeconds + BarFade - Host.Current.time) / BarFade, 0, 1);
    internal bool isBarSeen => bar && leaf is null && barStrength > 0 && canMove;

    internal void DescribeBar(ref Fingerprint print)
    {
        print.Add(barStrength);
        print.Add(progress);
        print.Add(hidden);
    }

    internal void DrawBar(SKCanvas canvas, float width, float height)
    {
        if (!isBarSeen) return;
        var whole = (horizontal ? width : height) - 2 * BarMargin;
        var length = MathF.Max(24, whole * rect.extent[Axis] / Content.extent[Axis]);
        var start = BarMargin + Math.Clamp(progress, 0, 1) * (whole - length);
        BarPaint.Color = new SKColor(0x12, 0x30, 0x3F, (byte)(90 * barStrength));
        var place = horizontal ? SKRect.Create(start, height - BarMargin - BarWidth, length, BarWidth)
            : SKRect.Create(width - BarMargin - BarWidth, start, BarWidth, length);
        canvas.DrawRoundRect(place, BarWidth / 2, BarWidth / 2, BarPaint);
    }
}
