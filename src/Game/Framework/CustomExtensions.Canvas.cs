using System.Collections;
using System.Numerics;

namespace Streetlore;

// What lies on a canvas: its place and its letters.
partial class CustomExtensions
{
    /// <summary>From now on the button does this and nothing else.</summary>
    public static void Only(this Button button, Action call)
    {
        button.onClick = new();
        button.onClick.Add(call);
    }

    public static Vector2 SetX(this Vector2 v, float x) => v with { X = x };
    public static Vector2 SetY(this Vector2 v, float y) => v with { Y = y };
    public static Vector2 GetSize(this CanvasRect rect) => new(rect.width, rect.height);
    public static float GetWidth(this CanvasRect rect) => rect.width;
    public static float GetHeight(this CanvasRect rect) => rect.height;
    public static float GetTop(this CanvasRect rect) => rect.offsetMax.Y;

    /// <summary>Exactly so large, whatever its anchors span.</summary>
    public static void SetSize(this CanvasRect rect, Vector2 size)
    {
        var around = rect.owner.parent?.rect is { } parent ? parent.GetSize() : default;
        rect.sizeDelta = size - (rect.anchorMax - rect.anchorMin) * around;
    }

    public static void SetSize(this CanvasRect rect, float width, float height) => rect.sizeDelta = new(width, height);
    public static void SetWidth(this CanvasRect rect, float width) => rect.sizeDelta = new(width, rect.height);
    public static void SetHeight(this CanvasRect rect, float height) => rect.sizeDelta = new(rect.sizeDelta.X, height);
    public static void SetLeft(this CanvasRect rect, float value) => rect.offsetMin = rect.offsetMin.SetX(value);
    public static void SetRight(this CanvasRect rect, float value) => rect.offsetMax = rect.offsetMax.SetX(-value);
    public static void SetTop(this CanvasRect rect, float value) => rect.offsetMax = rect.offsetMax.SetY(-value);
    public static void SetBottom(this CanvasRect rect, float value) => rect.offsetMin = rect.offsetMin.SetY(value);

    /// <summary>Takes the size of its content where that is wanted; otherwise it stays as it was placed.</summary>
    public static void FitContent(this CanvasRect rect, bool horizontal, bool vertical)
    {
        if (horizontal || vertical) rect.fit = horizontal && vertical ? Fit.Both : horizontal ? Fit.Width : Fit.Height;
    }

    /// <summary>Gives everything in it its final place, now or when the frame's work is done.</summary>
    public static void RefreshContentFitter(this CanvasRect? rect, bool waitEndOfFrame = false)
    {
        if (rect is null || !rect.owner.IsAlive()) return;
        if (!waitEndOfFrame) rect.LayOutNow();
        else if (rect.owner.behaviours.Find(behaviour => behaviour.isOn) is { } host) host.StartRoutine(Later());

        IEnumerator Later()
        {
            yield return Wait.EndOfFrame;
            rect.LayOutNow();
        }
    }

    // ---- letters

    const int UsualSize = 14;
    const string UsualColor = "585858";

    /// <summary>How the server wants a text to look; what it leaves open is as usual.</summary>
    public static void ApplyTextStyle(this Text text, mTextStyleData? style)
    {
        text.fontSize = style is { fontSize: not 0 } ? style.fontSize : UsualSize;
        text.color = (style?.color is { Length: > 0 } color ? color : UsualColor).HexToColor(100);
        text.bold = style?.bold ?? false;
    }
}
