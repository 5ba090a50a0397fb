using System.Collections;
using System.Runtime.CompilerServices;

namespace Streetlore;

// The one way in which screens reach the server.
partial class ViewModel
{
    /// <summary>Counts the players of this run: an answer for one who has signed out meanwhile changes nothing.</summary>
    int _session;

    /// <summary>
    /// Asks, and hands on what comes back. Whatever fails, also in <paramref name="then"/>, goes to the one error policy
    /// with a way to ask again.
    /// </summary>
    /// <param name="retry">Where more than the request has to be repeated.</param>
    /// <param name="onError">When the player has closed the message about it: a lost line has none, but a button to ask again.</param>
    /// <param name="onFailure">At once, whatever has failed.</param>
    async void Ask<T>(Func<Task<T>> request, Action<T> then, Action? retry = null, Action? onError = null, Action? onFailure = null)
    {
        var session = _session;
        bool IsOver() => session != _session || !this.IsAlive();
        try
        {
            var result = await Received(request);
            HandOver(() => { if (!IsOver()) then(result); });
        }
        catch (Exception e)
        {
            UncoverTry();
            if (IsOver()) return;
            onFailure?.Invoke();
            Common.HandleError(e, retry ?? (() => TryAgain(() => Ask(request, then, null, onError, onFailure))), onError);
        }
    }

    /// <summary>
    /// Between two scenes there is no screen that could show an answer, nor tell of a failure: either waits for those of the next one.
    /// </summary>
    async Task<T> Received<T>(Func<Task<T>> request)
    {
        try { return await request(); }
        finally { if (IsBetweenScenes) await NextScreens(); }
    }

    /// <summary>Whether the player is on the way to another scene.</summary>
    public static Func<bool> isOnTheWay = static () => false;

    static bool IsBetweenScenes => !UIController.HasInstance && isOnTheWay();

    Task NextScreens()
    {
        var arrival = new TaskCompletionSource();
        StartRoutine(Wait());
        return arrival.Task;

        IEnumerator Wait()
        {
            while (IsBetweenScenes) yield return null;
            arrival.SetResult();
        }
    }

    void Ask(Func<Task> request, Action then, Action? retry = null, Action? onError = null, Action? onFailure = null)
        => Ask(async () => { await request(); return true; }, _ => then(), retry, onError, onFailure);

    // ---- the second try: a failure takes away the cover of whoever asked, so there is one of ours until the player can go on

    bool _isCovered, _isRefreshCovered;

    void TryAgain(Action ask)
    {
        CoverTry();
        ask();
    }

    void CoverTry()
    {
        if (!UIController.HasInstance) return;
        LoadingUI.Instance.Show(0.3f);
        _isCovered = true;
    }

    void UncoverTry()
    {
        if (_isCovered) LoadingUI.Here?.Hide(0.3f);
        _isCovered = false;
    }

    /// <summary>A refresh that follows the answer is still part of the try.</summary>
    void HandOver(Action then)
    {
        _isRefreshCovered = _isCovered;
        UncoverTry();
        try { then(); }
        finally { _isRefreshCovered = false; }
    }

    // ---- what pays, gives or spends

    sealed class Press
    {
        public readonly string mark = Guid.NewGuid().ToString("N");
        public bool isUnderWay;
    }

    /// <summary>Those that have no answer yet, by what was pressed.</summary>
    readonly Dictionary<(string Call, object? What), Press> _presses = [];

    /// <summary>
    /// For every call that pays, gives or spends. The server knows a press by its mark, which stays until the answer is here:
    /// one press counts once, however often it has to be sent. Pressed again while it is under way, it has failed: nothing else
    /// will come of it.
    /// </summary>
    /// <param name="what">All that makes it another press, such as another thing or another number of it.</param>
    void AskOnce<T>(object? what, Func<Task<T>> request, Action<T> then, Action? onError = null, Action? onFailure = null,
        [CallerMemberName] string call = "")
    {
        var key = (call, what);
        if (!_presses.TryGetValue(key, out var press)) _presses[key] = press = new();
        if (press.isUnderWay)
        {
            onFailure?.Invoke();
            return;
        }
        press.isUnderWay = true;
        Ask(() => WebService.Marked(press.mark, request), result =>
        {
            _presses.Remove(key);
            then(result);
        }, Again, onError, onFailure: () =>
        {
            press.isUnderWay = false;
            onFailure?.Invoke();
        });

        void Again()
        {
            var isOpen = _presses.GetValueOrDefault(key) == press;          // else it has its answer by now
            if (isOpen) TryAgain(() => AskOnce(what, request, then, onError, onFailure, call));
        }
    }

    void AskOnce(object? what, Func<Task> request, Action then, Action? onError = null, [CallerMemberName] string call = "")
        => AskOnce(what, async () => { await request(); return true; }, _ => then(), onError, call: call);

    // ---- behind a cover

    /// <summary>Asks behind the cover of the home, which every answer takes away before anything else happens.</summary>
    void AskCovered<T>(Func<Task<T>> request, Action<T> then)
    {
        LoadingUI2.Instance.Show(1);
        Ask(request, result =>
        {
            LoadingUI2.Here?.Hide(1);
            then(result);
        }, retry: () => AskCovered(request, then), onFailure: () => LoadingUI2.Here?.Hide(1));
    }

    void AskCovered(Func<Task> request, Action then) => AskCovered(async () => { await request(); return true; }, _ => then());

    /// <summary>What needs the player's place cannot be asked without one.</summary>
    static Location Place
        => MyLocationService.GetCurrentLocation() ?? throw new InvalidOperationException("Nobody knows where the player is.");
}
