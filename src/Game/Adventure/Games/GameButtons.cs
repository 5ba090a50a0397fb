namespace Streetlore;

/// <summary>
/// The buttons of a game that stands in the scene. While they are on, they lie on the player's screen in the place of the items,
/// and nothing is thrown.
/// </summary>
public sealed class GameButtons : Behaviour
{
    public SceneObject panel = null!;
    bool _shown;

    protected override void FirstFrame() { if (GameUI.HasInstance) panel.SetParent(GameUI.Instance.lockMarkLayer); }
    protected override void Frame() { if (panel.active != _shown) Show(!_shown); }

    void Show(bool on)
    {
        _shown = on;
        if (on) AdventureAction.DisableTap();
        else AdventureAction.EnableTap();
        if (on) BattleUI.Here?.battleControl.Hidden();
        else BattleUI.Here?.battleControl.Display();
    }

    protected override void Destroyed()
    {
        if (_shown) AdventureAction.EnableTap();
        if (panel.IsAlive()) panel.Destroy();
    }
}
