namespace Streetlore;

/// <summary>
/// Covers the game while something is under way that the player waits for. The answer takes the cover away before anything else
/// happens; a failure does so in <see cref="Common.HandleError"/>.
/// </summary>
public static class Cover
{
    public static void Over(Action<Action> ask, Action then) => Over<bool>(next => ask(() => next(true)), _ => then());

    public static void Over<T>(Action<Action<T>> ask, Action<T> then)
    {
        LoadingUI.Instance.Show(0.3f);
        // some calls answer twice: at once with what is known, and then with what is new
        var isCovered = true;
        try { ask(Answered); }
        catch
        {
            LoadingUI.Here?.Hide(0.3f);                     // nobody else would: the question has not been put
            throw;
        }

        void Answered(T answer)
        {
            if (isCovered) LoadingUI.Here?.Hide(0.3f);
            isCovered = false;
            then(answer);
        }
    }

    /// <summary>Goes on only if the screen is still there: the player may have left it meanwhile.</summary>
    public static void Over(Behaviour screen, Action<Action> ask, Action then)
        => Over<bool>(screen, next => ask(() => next(true)), _ => then());

    public static void Over<T>(Behaviour screen, Action<Action<T>> ask, Action<T> then) => Over<T>(ask, answer =>
    {
        if (screen.IsAlive()) then(answer);
    });
}
