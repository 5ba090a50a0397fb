/*
 * Moves the five slots of one row along their arc and decides which of them is selected. Taps
 * reach ChangeSlot and drags reach OnDragRow, both handed to the slots as callbacks in Setup; they
 * end in AnimateTo, which selects a slot and lets a tween carry the row there. currentIndex is the
 * moving position, from which the slots take their layout, and CurrentSlot is the one nearest to
 * it.
 */
namespace Streetlore;

/// <summary>Five items on an arc, of which the nearest to the middle is large.</summary>
public sealed class BattleControlRow : UIComponent
{
    /// <summary>
    /// A drag over the whole width of the screen moves the row by 3.4 slots.
    /// </summary>
    const float DragSpeed = 1.7f * 2, Middle = 2;

    public List<BattleControlSlot> slots = [];
    public int rowIndex { get; private set; }
    /// <summary>The place in the middle, between two while the row moves.</summary>
    public float currentIndex { get; private set; } = Middle;
    /// <summary>
    /// The slot last settled on, to which a drag returns when it would end on a hidden empty one.
    /// </summary>
    float lastIndex = Middle;
    BattleControl battleControl = null!;
    Tween? _move;

    /// <summary>
    /// Halves go to the even neighbour, so 1.5 and 2.5 both give 2. Positions beyond the ends give
    /// the first or last slot.
    /// </summary>
    static int Nearest(float index) => Math.Clamp((int)MathF.Round(index, MidpointRounding.ToEven), 0, cItemInGameHotKeySlot.Columns - 1);
    public BattleControlSlot CurrentSlot => slots[Nearest(currentIndex)];
    public bool isInView => content.alpha > 0.5f;
    public bool HaveEmptySlot => slots.Exists(slot => slot.IsEmpty);
    public bool ContainItem(string? id) => slots.Exists(slot => slot.Is(id));

    public void Setup(int rowIndex, BattleControl battleControl)
    {
        (this.rowIndex, this.battleControl) = (rowIndex, battleControl);
        lastIndex = currentIndex = Middle;
        content.alpha = rowIndex == 0 ? 1 : 0;
        WidgetList.Grow(slots, cItemInGameHotKeySlot.Columns);
        foreach (var (i, slot) in slots.Index()) slot.Setup(rowIndex, i, currentIndex, ChangeSlot, OnDragRow, battleControl, this);
    }

    void Arrange(float index)
    {
        currentIndex = index;
        foreach (var slot in slots) slot.UpdateLayout(index);
    }

    public void ResetAllSlots() { foreach (var slot in slots) slot.RemoveItem(); }
    public void OnSelected() => CurrentSlot.SetAsSelected();
    public void UpdateSlot(int slotIndex, cItem item) => slots[slotIndex].AssignItem(item);

    public int AddItem(cItem item)
    {
        // The slot that already holds the item comes before the first empty one; -1 says that
        // there was neither.
        var slot = slots.Find(slot => slot.Is(item.blueprint._id)) ?? slots.Find(slot => slot.IsEmpty);
        slot?.AssignItem(item);
        return slot?.slotIndex ?? -1;
    }

    public void ChangeSlot(int toSlotIndex)
    {
        if (!battleControl.hideEmptySlot || !slots[toSlotIndex].IsEmpty) AnimateTo(toSlotIndex, 0.3f);
    }

    /// <summary>A finger that rests keeps the row where it is, between two items if need be: it settles when the finger has gone.</summary>
    public void OnDragRow(GenericTouch touch)
    {
        // A finger going right brings lower slots to the middle: from 2, a tenth of the screen's
        // width leads to 1.66.
        var at = currentIndex - DragSpeed * touch.deltaPosition.X / Device.Current.size.X;
        if (!touch.isOver)
        {
            _move?.Kill();
            Arrange(at);
            return;
        }
        AnimateTo(battleControl.hideEmptySlot && slots[Nearest(at)].IsEmpty ? lastIndex : Nearest(at), 0.1f);
    }

    public void AnimateTo(float index, float animTime)
    {
        // Two tweens would both write currentIndex, so the old one is stopped and the new one
        // starts from where the row is.
        _move?.Kill();
        _move = Tween.Run(owner, currentIndex, index, animTime, Arrange);
        lastIndex = Nearest(index);
        var next = slots[Nearest(index)];
        // The others are unselected first, because SetAsUnselected hides the aim and the mode
        // label, which SetAsSelected then shows again for the new item. The choice counts at once,
        // before the row has arrived.
        foreach (var slot in slots) if (slot != next) slot.SetAsUnselected();
        next.SetAsSelected();
    }
}
