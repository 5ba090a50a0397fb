using System.Numerics;

namespace Streetlore;

/// <summary>
/// A key that presses the button it stands on, wherever a finger could: what lies above takes it first. Escape belongs to what goes
/// back or closes, Enter to the one main thing of a screen.
/// </summary>
public sealed class KeyButton : Behaviour
{
    public Key key;
    /// <summary>Where there is no way back, the main thing is the way out, too.</summary>
    public bool leadsOn;

    static readonly Key[] Keys = [Key.Escape, Key.Enter];
    /// <summary>A key that is held repeats itself for those who write; here it counts once.</summary>
    static readonly HashSet<Key> Held = [];

    /// <summary>Once a frame, for all screens.</summary>
    public static void Listen()
    {
        var keyboard = Host.Current.keyboard;
        foreach (var key in Keys)
        {
            if (keyboard.WasPressed(key) && !Held.Contains(key)) Press(key);
            if (keyboard.IsHeld(key)) Held.Add(key);
            else Held.Remove(key);
        }
    }

    static void Press(Key key)
    {
        var all = Canvas.Main!.owner.GetAllComponents<KeyButton>();
        var within = all.Where(button => button.AnswersTo(key) && button.IsWithinReach).ToList();
        if (within.Count == 0 && key == Key.Escape) Veil()?.Click();
        if (within.Count == 0 || key == Key.Enter && within.Count > 1) return;      // two main things: the player has to choose
        ButtonAround((within.FindLast(button => button.key == key) ?? within[^1]).owner)?.Click();
    }

    /// <summary>Without a button for it, Escape does what a press beside a sheet does.</summary>
    static Button? Veil()
    {
        var corner = Canvas.Main!.pixels - Vector2.One;
        return ButtonAround(Canvas.Main.HitAt(corner));
    }

    /// <summary>Some screens have their button around what they show in it.</summary>
    static Button? ButtonAround(SceneObject? thing)
    {
        while (thing is not null && thing.Get<Button>() is null) thing = thing.parent;
        return thing?.Get<Button>();
    }

    bool AnswersTo(Key pressed) => pressed == key || pressed == Key.Escape && leadsOn;

    bool IsWithinReach
    {
        get
        {
            if (!isOn || !owner.isActive) return false;
            for (var hit = Canvas.Main!.HitAt(rect.OnScreen(0.5f, 0.5f)); hit is not null; hit = hit.parent)
                if (hit == owner) return true;
            return false;
        }
    }
}
