namespace Streetlore;

/// <summary>The player's health, wherever a template wants to show it.</summary>
public abstract class HpWidget : UiObject
{
    static bool IsInBattle => InventoryUI.HasInstance && InventoryUI.Instance.isFromBattle && cPlayer.HasInstance;
    static int Current => IsInBattle ? cPlayer.Instance.unit.hurtAble.hp : ViewModel.Instance.GetCurrentHp();

    public override void OnEnabled()
    {
        EventManager.Here?.Register(EventKeys.HpUpdate, OnHpUpdate);
        UpdateLayout(Current);
    }

    public override void OnDisabled() { if (EventManager.HasInstance) EventManager.Instance.Unregister(EventKeys.HpUpdate, OnHpUpdate); }
    public void OnHpUpdate(object[] args) => UpdateLayout((int)args[0]);
    public abstract void UpdateLayout(int currentHp);
}

public sealed class HpDisplay : HpWidget
{
    public Image progressImage = null!;

    public override void UpdateLayout(int currentHp)
        => progressImage.fill = ViewModel.Instance.GetMaxHp() is > 0 and var most
            ? Math.Clamp(currentHp / (float)most, 0, 1)
            : currentHp > 0 ? 1 : 0;

    public void OnPress() => InventoryUI.Instance.Show(false, Item.Type.Food);
}

public sealed class HpText : HpWidget
{
    public Text currentHpText = null!, maxHpText = null!;

    public override void UpdateLayout(int currentHp)
        => (currentHpText.text, maxHpText.text) = ($"{currentHp}", $"/{ViewModel.Instance.GetMaxHp()}");
}

public sealed class HealDisplay : UiObject
{
    public BattleProgressBarDisplay display = null!;

    protected override void Enabled()
    {
        base.Enabled();
        display.owner.scale = default;
        EventManager.Here?.Register(EventKeys.OnHeal, OnHeal);
    }

    protected override void Disabled()
    {
        base.Disabled();
        EventManager.Here?.Unregister(EventKeys.OnHeal, OnHeal);
    }

    public void OnHeal(object[] args) => display.Show((int)args[0]);
}
