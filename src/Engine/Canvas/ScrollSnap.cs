namespace Engine;

/// <summary>
/// Lets the scroll view of its object come to rest only where one of the things in its content lies in the middle: for pages,
/// cards and rows that are leafed through.
/// </summary>
public sealed class ScrollSnap : Behaviour
{
    const float Seconds = 0.3f, ThrowSeconds = 0.15f;

    /// <summary>With the number of the page to which it goes, from 0.</summary>
    public Calls onChangePage = new(typeof(int));
    public event Action<int>? onPageChanged;

    ScrollView _view = null!;
    Tween? _move;
    int _start;

    public int page { get; private set; }
    public int pageCount
    {
        get
        {
            var count = 0;
            foreach (var child in _view.content.children) if (child.isActive) count++;
            return count;
        }
    }

    protected override void Created() => _view = owner.Get<ScrollView>() ?? throw new InvalidOperationException($"{path} needs a scroll view on its object.");

    protected override void Enabled()
    {
        _view.onDragStart += Take;
        _view.onDragEnd += Throw;
        _view.leaf = pages => GoTo(page + pages);
    }

    protected override void FirstFrame() => page = Nearest(_view.offset);

    protected override void Disabled()
    {
        _move?.Kill();
        _view.onDragStart -= Take;
        _view.onDragEnd -= Throw;
        _view.leaf = null;
    }

    /// <summary>Moves there; without any time at once.</summary>
    public void GoTo(int index, float seconds = Seconds)
    {
        index = Math.Clamp(index, 0, Math.Max(0, pageCount - 1));
        var isNew = index != page;
        page = index;
        _view.StopMovement();
        _move?.Kill();
        _move = Tween.Run(owner, _view.offset, PlaceOf(index), seconds, now => _view.offset = now);
        if (!isNew) return;
        onChangePage.Run(index);
        onPageChanged?.Invoke(index);
    }

    void Take()
    {
        _move?.Kill();
        _start = page;
    }

    /// <summary>A push is enough to leaf on, but never further than to the next page.</summary>
    void Throw()
    {
        var aimed = Nearest(_view.offset + _view.velocity * ThrowSeconds);
        GoTo(Math.Clamp(aimed, _start - 1, _start + 1));
    }

    int Nearest(float offset)
    {
        var (best, least) = (0, float.PositiveInfinity);
        for (int i = 0, count = pageCount; i < count; i++)
            if (MathF.Abs(PlaceOf(i) - offset) is var away && away < least) (best, least) = (i, away);
        return best;
    }

    /// <summary>How far the content has to move until a page lies in the middle, or as near as its ends allow.</summary>
    float PlaceOf(int index)
    {
        foreach (var child in _view.content.children)
        {
            if (!child.isActive || index-- > 0) continue;
            var place = child.rect!;
            var middle = _view.horizontal ? place.corner.X + place.width / 2 : _view.content.rect!.height - place.corner.Y - place.height / 2;
            return Math.Clamp(middle - (_view.horizontal ? _view.rect.width : _view.rect.height) / 2, 0, _view.hidden);
        }
        return 0;
    }
}
