namespace Streetlore;

/// <summary>
/// Leafs through pages for those who have no finger to swipe with: a click anywhere leads on, and the arrow keys lead both ways.
/// </summary>
public sealed class PageTurner : Behaviour, IPointerClick
{
    public ScrollView pages = null!;

    protected override void Frame()
    {
        var keyboard = Host.Current.keyboard;
        if (keyboard.WasPressed(Key.Right)) Turn(1);
        if (keyboard.WasPressed(Key.Left)) Turn(-1);
    }

    public void Next() => Turn(1);
    void IPointerClick.OnPointerClick(Pointer pointer) => Next();
    void Turn(int by) => pages.leaf?.Invoke(by);
}
