namespace Streetlore;

// What makes room for the notch and the home bar of a phone. A desktop has neither, so there nothing changes.

static class SafeArea
{
    public static float Height(bool top, bool bottom)
        => (top ? Common.GetSafeAreaTopHeight() : 0) + (bottom ? Common.GetSafeAreaBottomHeight() : 0);

    public static void Grow(CanvasRect rect, float by) { if (by != 0) rect.sizeDelta += new System.Numerics.Vector2(0, by); }

    public static void Pad(LayoutGroup? group, bool top, bool bottom, float leastTop = 0, float leastBottom = 0)
    {
        if (group is null) return;
        group.padding = group.padding with
        {
            Top = MathF.Max(leastTop, group.padding.Top + MathF.Round(Height(top, false))),
            Bottom = MathF.Max(leastBottom, group.padding.Bottom + MathF.Round(Height(false, bottom))),
        };
    }
}

/// <summary>Grows by what the screen's own edges cover.</summary>
public class QimSafeArea : Behaviour
{
    public bool top, bottom;
    public float originHeight { get; private set; }

    protected override void Created()
    {
        originHeight = rect.Measure();
        SafeArea.Grow(rect, SafeArea.Height(top, bottom));
    }
}

/// <summary>Keeps a row, column or grid off the screen's own edges by its padding.</summary>
public class QimSafeAreaLayoutGroup : Behaviour
{
    public bool top, bottom;
    public int minPaddingTop, minPaddingBottom;

    protected override void Created() => SafeArea.Pad(owner.Get<LayoutGroup>(), top, bottom, minPaddingTop, minPaddingBottom);
}

public class CustomBottomPanel : Behaviour
{
    protected override void Created() => SafeArea.Grow(rect, SafeArea.Height(false, true));
}

/// <summary>A list whose end stays clear of the panel with the back button.</summary>
public class ScrollViewWithBackButton : Behaviour
{
    public CanvasRect bottomPanelRt = null!;
    public LayoutGroup? content;
    public bool safeAreaTop, safeAreaBottom;

    protected override void FirstFrame()
    {
        if (safeAreaBottom)
        {
            SafeArea.Grow(bottomPanelRt, SafeArea.Height(false, true));
            if (content is not null) content.padding = content.padding with { Bottom = MathF.Round(bottomPanelRt.Measure()) };
        }
        if (safeAreaTop && content is not null) content.padding = content.padding with { Top = MathF.Round(SafeArea.Height(true, false)) };
    }
}
