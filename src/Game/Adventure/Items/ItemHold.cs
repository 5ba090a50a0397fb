namespace Streetlore;

/// <summary>
/// The finger on a slot of the hotbar: the first one counts until it is gone. The item that it holds charges, and is used
/// when the finger is lifted. A finger that is lost, to a film or with its slot, leaves the item in the hand.
/// </summary>
public sealed class ItemHold
{
    GenericTouch? _finger;

    public bool isCharging { get; private set; }

    public bool Accepts(GenericTouch finger)
    {
        if (!finger.cancelled) _finger ??= finger;
        return _finger == finger;
    }

    public void Charge()
    {
        if (isCharging) return;
        isCharging = true;
        AdventureAction.StartStorePowerToUseItemMainAction();
    }

    /// <summary>What is let go in a pause would fly off as soon as it ends. Nor does anybody throw who looks away from the window.</summary>
    static bool IsPlaying => Device.Current.hasFocus && !PlayTime.isPaused;

    /// <returns>Whether there was anything to use.</returns>
    public bool Use()
    {
        isCharging = false;
        if (IsPlaying) return AdventureAction.ReleaseItemMainAction();
        AdventureAction.CancelItemUsage();
        return false;
    }

    /// <summary>Whatever ends it, nothing charges on without a finger, and this finger begins nothing new.</summary>
    public void End()
    {
        _finger?.Cancel();
        _finger = null;
        if (!isCharging) return;
        isCharging = false;
        AdventureAction.CancelItemUsage();
    }
}
