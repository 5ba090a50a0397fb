namespace Streetlore;

/// <summary>Asks for more when a list is pulled over its end and let go, or the wheel is turned on there.</summary>
public sealed class ScrollRectLoadMore : Behaviour
{
    public ScrollView? scrollRect;
    public float loadMoreThreshold = 100;
    public SceneObject? loadMoreIndicator;
    public Action? onLoadMore;

    bool isPulling, hasReachedThreshold;

    protected override void Created()
    {
        scrollRect ??= owner.Get<ScrollView>();
        scrollRect!.onDragStart += OnBeginDrag;
        scrollRect.onDragEnd += OnEndDrag;
        scrollRect.pushed += isBehind => { if (isBehind) onLoadMore?.Invoke(); };
        ResetIndicator();
    }

    public void OnBeginDrag() => (isPulling, hasReachedThreshold) = (!scrollRect!.horizontal, false);

    public void OnEndDrag()
    {
        isPulling = false;
        if (hasReachedThreshold) onLoadMore?.Invoke();
        else ResetIndicator();
    }

    protected override void Frame()
    {
        if (!isPulling) return;
        var beyond = scrollRect!.offset - scrollRect.hidden;
        if (beyond <= 0) return;
        loadMoreIndicator?.SetActive(true);
        if (beyond > loadMoreThreshold && !hasReachedThreshold) Log.Note("Reached Load More Threshold!");
        hasReachedThreshold = beyond == loadMoreThreshold ? hasReachedThreshold : beyond > loadMoreThreshold;
    }

    public void ResetIndicator() => loadMoreIndicator?.SetActive(false);

    public void LoadMoreCompleted()
    {
        scrollRect!.StopMovement();
        hasReachedThreshold = false;
        ResetIndicator();
    }
}

/// <summary>Asks for what came before when a list that shows its upper end is pulled further down, by a finger or the wheel.</summary>
public sealed class ScrollRectPullToRefresh : Behaviour
{
    public ScrollView? scrollRect;
    public float refreshThreshold = 100;
    /// <summary>Whoever loads shows and hides it.</summary>
    public SceneObject? refreshIndicator;
    public Action? onRefresh;

    bool isPulling, hasReachedThreshold;

    protected override void Created()
    {
        scrollRect ??= owner.Get<ScrollView>();
        scrollRect!.onDragStart += OnBeginDrag;
        scrollRect.onDragEnd += OnEndDrag;
        scrollRect.pushed += isBehind => { if (!isBehind) onRefresh?.Invoke(); };
    }

    public void OnBeginDrag() => (isPulling, hasReachedThreshold) = (!scrollRect!.horizontal && scrollRect.offset <= 1, false);

    public void OnEndDrag()
    {
        isPulling = false;
        if (hasReachedThreshold) onRefresh?.Invoke();
    }

    /// <summary>Once it has been pulled far enough, it counts, wherever the finger goes then.</summary>
    protected override void Frame() { if (isPulling && -scrollRect!.offset > refreshThreshold) hasReachedThreshold = true; }

    public void ResetIndicator() { }

    public void RefreshCompleted()
    {
        scrollRect!.StopMovement();
        scrollRect.ScrollTo(0, 0.3f, Ease.OutCubic, () => hasReachedThreshold = false);
    }
}
