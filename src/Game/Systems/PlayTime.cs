using System.Collections;

namespace Streetlore;

/// <summary>The clock of those who play for themselves: it stands while a menu or a speaker holds the scene.</summary>
public static class PlayTime
{
    public static bool isPaused => VogECS_Core.Here is { isPause: true };

    /// <summary>Seconds since the last frame.</summary>
    public static float delta => isPaused ? 0 : Host.Current.delta;

    /// <summary>For a routine to wait for.</summary>
    public static IEnumerator Seconds(float seconds)
    {
        for (; seconds > 1e-4f; seconds -= delta) yield return null;
    }
}
