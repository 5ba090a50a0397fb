/*
 * Drives the controls whose look moves with their value: two-way and many-way switches, a progress
 * bar and a slider. A screen gives a switch or slider its first value and a callback through Show,
 * which does not report back; a press on a switch then changes its state, starts the move and
 * reports. The switches share Knob for their motion, and a running tween is killed before the next
 * starts, so a new move sets out from where the last one stopped. The progress bar reports
 * nothing: SetValue sizes it as a share of the full size measured beforehand.
 */
using System.Collections;
using System.Numerics;
using SkiaSharp;

namespace Streetlore;

public class CustomSwitchButton : Behaviour
{
    protected const float MoveSeconds = 0.2f;

    public Image? backgroundImage;
    /// <summary>The shadow that the switch throws while it is on.</summary>
    public QimShadow? softShadow;
    public SceneObject circle = null!;
    public float inactiveX = -10, activeX = 10;
    public SKColor inactiveColor = new(217, 217, 217), activeColor = new(84, 195, 231);

    Tween? tween, tween2;
    Action<bool>? onValueChanged;

    public bool isEnabled { get; private set; } = true;

    /// <summary>
    /// Does not call changed, since UpdateLayout reports only when it animates.
    /// </summary>
    public void Show(bool value, Action<bool>? changed)
    {
        onValueChanged = changed;
        isEnabled = value;
        UpdateLayout(false);
    }

    public void OnPress()
    {
        isEnabled = !isEnabled;
        UpdateLayout(true);
    }

    public virtual void UpdateLayout(bool withAnimation)
    {
        tween?.Kill();
        tween2?.Kill();
        var seconds = withAnimation ? MoveSeconds : 0;
        tween = Knob.MoveX(circle, isEnabled ? activeX : inactiveX, seconds);
        if (backgroundImage is { } back)
        {
            // Starts from the colour now on the screen, so a press halfway through a move causes
            // no jump.
            var (from, to) = (back.color, isEnabled ? activeColor : inactiveColor);
            tween2 = Tween.Run(owner, 0, 1, seconds, t => back.color = Knob.Mix(from, to, t));
        }
        if (softShadow is not null) softShadow.enabled = isEnabled;
        // Reports as the move begins, with isEnabled already new. A direct call of
        // UpdateLayout(true) reports as well, even if nothing has changed.
        if (withAnimation) onValueChanged?.Invoke(isEnabled);
    }
}

/// <summary>Two words, of which the knob lies behind the chosen one.</summary>
public class CustomSwitchTextButton : CustomSwitchButton
{
    public Text text1 = null!, text2 = null!;
    public SKColor inactiveTextColor = new(204, 204, 204), activeTextColor = SKColors.White;

    /// <summary>
    /// text1 is the word for off, text2 the one for on. The base reports before the words are
    /// recoloured, so they follow isEnabled as the callback leaves it.
    /// </summary>
    public override void UpdateLayout(bool withAnimation)
    {
        base.UpdateLayout(withAnimation);
        text1.color = isEnabled ? inactiveTextColor : activeTextColor;
        text2.color = isEnabled ? activeTextColor : inactiveTextColor;
    }
}

public class CustomMultipleSwitchButton : Behaviour
{
    public SceneObject circle = null!;
    public List<float> buttonPosX = [];
    public List<Text> buttonText = [];
    public SKColor inactiveTextColor = new(204, 204, 204), activeTextColor = SKColors.White;

    Tween? tween;
    Action<int>? onValueChanged;

    /// <summary>
    /// Is -1 until Show, so no text is active and a plain press leads to position 0.
    /// </summary>
    public int selectedIndex { get; private set; } = -1;

    public void Show(int index, Action<int>? changed)
    {
        (selectedIndex, onValueChanged) = (index, changed);
        UpdateLayout(false);
    }

    /// <summary>
    /// Steps on and wraps: of three positions, 1 leads to 2 and 2 back to 0. The check keeps an
    /// empty list from a remainder by zero.
    /// </summary>
    public void OnPress() { if (buttonPosX.Count > 0) Select((selectedIndex + 1) % buttonPosX.Count); }
    public void OnPress(int index) { if (index != selectedIndex && index >= 0 && index < buttonPosX.Count) Select(index); }

    void Select(int index)
    {
        selectedIndex = index;
        UpdateLayout(true);
    }

    public virtual void UpdateLayout(bool withAnimation)
    {
        tween?.Kill();
        // An index outside the list leaves the knob where it stands.
        if (selectedIndex >= 0 && selectedIndex < buttonPosX.Count)
            tween = Knob.MoveX(circle, buttonPosX[selectedIndex], withAnimation ? 0.2f : 0);
        for (var i = 0; i < buttonText.Count; i++) buttonText[i].color = i == selectedIndex ? activeTextColor : inactiveTextColor;
        if (withAnimation) onValueChanged?.Invoke(selectedIndex);
    }
}

static class Knob
{
    public static Tween MoveX(SceneObject knob, float x, float seconds)
    {
        var place = knob.rect!;
        // Y is read anew at each step, so only X belongs to the tween.
        return Tween.Run(knob, place.anchoredPosition.X, x, seconds, to => place.anchoredPosition = place.anchoredPosition with { X = to });
    }

    /// <summary>
    /// Expects t from 0 to 1, as the cast to byte does not clamp. From 217 to 84 at 0.5 gives
    /// 150.5, which rounds to the even 150.
    /// </summary>
    public static SKColor Mix(SKColor from, SKColor to, float t)
    {
        byte Channel(byte a, byte b) => (byte)MathF.Round(a + (b - a) * t);
        return new(Channel(from.Red, to.Red), Channel(from.Green, to.Green), Channel(from.Blue, to.Blue), Channel(from.Alpha, to.Alpha));
    }
}

/// <summary>A bar that goes to its new value, and a pale one behind it that follows later.</summary>
public class CustomProgressBar : Behaviour
{
    public enum Direction { Vertical, Horizontal }

    public Direction direction = Direction.Horizontal;
    public CanvasRect valueBar = null!;
    public CanvasRect? shadowBar;
    public float duration = 0.3f, shadowDelay = 2, shadowDuration = 1;

    Vector2 _most, _shadowMost;
    Tween? valueBarAnim, shadowBarAnim;

    protected override void FirstFrame() => Measure();

    void Measure()
    {
        // The full size is taken once, before Resize alters the bar; later it would be a share of
        // a share. SetValue may come before the first frame, so it measures too.
        if (_most != default) return;
        rect.LayOutNow();                                   // it may have come into sight just now
        _most = new(valueBar.width, valueBar.height);
        if (shadowBar is not null) _shadowMost = new(shadowBar.width, shadowBar.height);
    }

    public virtual void SetValue(float value)
    {
        Measure();
        value = Math.Clamp(value, 0, 1);
        Resize(ref valueBarAnim, valueBar, _most, value, duration);
        if (shadowBar is not null && isOn) StartRoutine(Follow(value));
    }

    /// <summary>
    /// Runs once for each SetValue and is not stopped by the next. With a delay of 2, values set at
    /// 0 s and 1 s move the pale bar at 2 s and again at 3 s.
    /// </summary>
    IEnumerator Follow(float value)
    {
        yield return Wait.Seconds(shadowDelay);
        Resize(ref shadowBarAnim, shadowBar!, _shadowMost, value, shadowDuration);
    }

    void Resize(ref Tween? running, CanvasRect bar, Vector2 most, float value, float seconds)
    {
        running?.Kill();
        var from = bar.sizeDelta;
        // Only the side along the direction changes: a full size of 200 by 10 at 0.25 leads to a
        // width of 50.
        var to = direction == Direction.Horizontal ? new Vector2(most.X * value, bar.sizeDelta.Y)
            : new Vector2(bar.sizeDelta.X, most.Y * value);
        // At the end the target itself is set, free of rounding from Lerp.
        running = Tween.Run(owner, 0, 1, seconds, t => bar.sizeDelta = t == 1 ? to : Vector2.Lerp(from, to, t));
    }
}

/// <summary>Tells its screen what the player has set.</summary>
public class CustomSliderBar : Behaviour
{
    public Slider slider = null!;
    Action<float>? onValueChanged;

    public void Show(float value, Action<float>? onValueChanged)
    {
        this.onValueChanged = null;                         // nobody has touched it yet
        slider.value = value;
        this.onValueChanged = onValueChanged;
    }

    public void OnValueChanged(float value) => onValueChanged?.Invoke(value);
}
