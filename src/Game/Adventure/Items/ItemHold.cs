namespace Streetlore;

/// <summary>
/// The finger on a slot of the hotbar: the first one counts until it is gone. The item that it holds charges, and is used
/// when the finger is lifted. A finger that is lost, to a film or with its slot, leaves the item in the hand.
/// </summary>
public sealed class ItemHold
{
    /// <summary>Noted with the finger, where others may look.</summary>
    const string Charging = "isStoringPower";

    GenericTouch? _finger;

    public bool isCharging => _finger?.customData.ContainsKey(Charging) == true;

    public bool Accepts(GenericTouch finger)
    {
        if (!finger.cancelled) _finger ??= finger;
        return _finger == finger;
    }

    public void Charge()
    {
        if (_finger?.customData.TryAdd(Charging, true) == true) AdventureAction.StartStorePowerToUseItemMainAction();
    }

    /// <summary>What is let go in a pause would fly off as soon as it ends. Nor does anybody throw who looks away from the window.</summary>
    static bool IsPlaying => Device.Current.hasFocus && !PlayTime.isPaused;

    /// <returns>Whether there was anything to use.</returns>
    public bool Use()
    {
        _finger?.customData.Remove(Charging);
        if (IsPlaying) return AdventureAction.ReleaseItemMainAction();
        AdventureAction.CancelItemUsage();
        return false;
    }

    /// <summary>Whatever ends it, nothing charges on without a finger, and this finger begins nothing new.</summary>
    public void End()
    {
        var wasCharging = _finger?.customData.Remove(Charging) == true;
        _finger?.Cancel();
        _finger = null;
        if (wasCharging) AdventureAction.CancelItemUsage();
    }
}
