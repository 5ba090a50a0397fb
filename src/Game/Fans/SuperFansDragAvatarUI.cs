namespace Streetlore;

/// <summary>Lies under all fan screens: a drag turns the figure, a tap makes it greet.</summary>
public sealed class SuperFansDragAvatarUI : BaseUI<SuperFansDragAvatarUI>, IDraggable
{
    public bool isDragging { get; private set; }

    public void OnBeginDrag(Pointer pointer) => isDragging = true;

    public void OnDrag(Pointer pointer)
    {
        isDragging = true;
        FansSceneCore.Here?.DraggedFigure(pointer.delta);
    }

    public void OnEndDrag(Pointer pointer) => LetGo();
    public void LetGo() => Common.Delay(100, () => isDragging = false);
    public void OnPress() { if (!isDragging && FansSceneCore.HasInstance) FansSceneCore.Instance.ClickedFigure(); }
}
