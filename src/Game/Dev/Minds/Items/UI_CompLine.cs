/*
 * Draws an arrow as a thin bar, stretched and turned between two points. The Update methods store
 * the ends and then call UpdatePosition, which computes place, length and angle from them. An end
 * is the middle of a box or, without one, a free point.
 */
using System.Numerics;
using Engine;

namespace MainUI;

/// <summary>The arrow from one box to another, or to a point while somebody still draws it.</summary>
public sealed class UI_CompLine : UI_Item<UI_CompLine>
{
    const float Thickness = 5;

    public PageSwitch m_IsSelected = null!;
    public Image m_direction_shadow = null!, m_graph = null!, m_direction = null!, m_touchArea = null!;

    Vector2 _endPos;

    public string UiID { get; set; } = "";
    public UI_CompState? StartObj { get; private set; }
    public UI_CompState? EndObj { get; private set; }
    public bool IsComplete => StartObj is not null && EndObj is not null;
    public string StartStateUiID => StartObj!.UiID;
    public string EndStateUiID => EndObj!.UiID;
    /// <summary>Degrees from the right, clockwise.</summary>
    public float rotation { get; private set; }

    public void UpdateStartPosition(UI_CompState start) => UpdatePosition(start, EndObj);
    public void UpdateEndPosition(UI_CompState end) => UpdatePosition(StartObj, end);
    public void UpdateEndPosition(float x, float y, float z)
    {
        _endPos = new(x, y);
        UpdatePosition(StartObj, null);
    }

    public void UpdatePosition(UI_CompState? start, UI_CompState? end)
    {
        (StartObj, EndObj) = (start, end);
        UpdatePosition();
    }

    public void UpdatePosition()
    {
        // Without a start box the line begins where it already lies.
        var start = StartObj is { } from ? Middle(from) : this.Place();
        var way = (EndObj is { } to ? Middle(to) : _endPos) - start;
        var length = way.Length();
        this.PutAt(start);
        rect.sizeDelta = new(length, Thickness);
        // Acos gives 0 to 180 and the sign of Y picks the side: (0, 10) gives 90, (0, -10) gives
        // -90. The clamp keeps rounding from producing NaN, and a line without length counts as 0.
        rotation = length < 1e-15f ? 0 : MathF.Acos(Math.Clamp(way.X / length, -1, 1)) * 57.29578f * (way.Y > 0 ? 1 : -1);
        owner.angles = new(0, 0, -rotation);
    }

    static Vector2 Middle(UI_CompState box) => box.Place() + box.Size() / 2;

    public void Reset()
    {
        (StartObj, EndObj) = (null, null);
        owner.SetActive(false);
    }
}
