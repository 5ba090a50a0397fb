namespace Streetlore;

/// <summary>A screen that looks again when the player follows other stars, or the same in another order.</summary>
public abstract class FollowingUI<T> : BaseUI<T> where T : FollowingUI<T>
{
    protected override void Created()
    {
        base.Created();
        ViewModel.Instance.FansChanged += UpdateLayoutAfterBookmark;
    }

    protected override void Destroyed()
    {
        base.Destroyed();
        ViewModel.Here?.FansChanged -= UpdateLayoutAfterBookmark;
    }

    public abstract void UpdateLayoutAfterBookmark();
}
