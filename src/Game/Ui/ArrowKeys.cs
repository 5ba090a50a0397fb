using System.Numerics;

namespace Streetlore;

/// <summary>What lies in the middle of the screen has the arrow keys: a list scrolls, and without a page the world moves.</summary>
public static class ArrowKeys
{
    const float NotchesOfAPage = 6;

    static Vector2 Middle => Device.Current.size / 2;

    public static bool isPageInFront => Canvas.Main?.HitAt(Middle) is not null;

    /// <summary>Once a frame, for all lists.</summary>
    internal static void Scroll()
    {
        var keyboard = Host.Current.keyboard;
        float Is(Key key) => keyboard.WasPressed(key) ? 1 : 0;
        var notches = Is(Key.Up) - Is(Key.Down) + NotchesOfAPage * (Is(Key.PageUp) - Is(Key.PageDown));
        if (notches != 0) Canvas.Main?.Turn(Middle, notches);
    }

    /// <summary>Where they lead in the world: right and up are above 0.</summary>
    public static Vector2 way
    {
        get
        {
            var keyboard = Host.Current.keyboard;
            float Is(Key key) => keyboard.IsDown(key) ? 1 : 0;
            var way = new Vector2(Is(Key.Right) - Is(Key.Left), Is(Key.Up) - Is(Key.Down));
            return way == default || isPageInFront ? default : way;
        }
    }
}
