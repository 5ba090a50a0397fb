/*
 * Draws a button for following a star and carries out a press on it. BookmarkButton keeps only the
 * state and the action it was last handed; SuperFansBookmarkButton, on the same owner, holds the
 * star's flag, flips it on a press and shows the plain button anew. The look changes before the
 * requests go out, and their answers do not touch it.
 */
namespace Streetlore;

public sealed class BookmarkButton : Behaviour
{
    public Picture? bookmarkSprite, unbookmarkSprite;
    public string bookmarkString = "", unbookmarkString = "";
    public Image image = null!;
    public Text? text;

    Action? onPress;
    bool bookmarked;

    public void Show(bool bookmarked, Action onPress)
    {
        (this.bookmarked, this.onPress) = (bookmarked, onPress);
        owner.SetActive(true);
        UpdateLayout();
    }

    public void UpdateLayout()
    {
        owner.Wear(bookmarked ? "followed" : "follow");
        // The style name tells the present state, while picture and text tell what a press will
        // do, so a followed star gets the unbookmark pair.
        image.picture = bookmarked ? unbookmarkSprite : bookmarkSprite;
        if (text is not null) text.text = (bookmarked ? unbookmarkString : bookmarkString).Tr();
        rect.RefreshContentFitter(waitEndOfFrame: true);
    }

    public void OnPress() => onPress?.Invoke();
}

/// <summary>Follows a star or lets go of it. The last one stays.</summary>
public sealed class SuperFansBookmarkButton : Behaviour
{
    BookmarkButton? _button;
    mSuperFans data = null!;
    bool isBookmarked = true;

    BookmarkButton bookmarkButton => _button ??= owner.Get<BookmarkButton>()!;

    public void Show(mSuperFans data)
    {
        this.data = data;
        isBookmarked = data.IsBookmarked;
        owner.SetActive(true);
        UpdateLayout();
    }

    public void UpdateLayout() => bookmarkButton.Show(isBookmarked, OnPress);

    void OnPress()
    {
        var model = ViewModel.Instance;
        if (isBookmarked && model.SuperFansBookmarkCount() < 2)
        {
            NewPopupUI.Instance.Show(null, "SuperFansDetailUI__remove_bookmark_alert".Tr(), null, null, true);
            return;
        }
        isBookmarked = !isBookmarked;
        UpdateLayout();
        // Copied now, because the bookmark request may wait for StartSuperFans, and a later press
        // or Show would change the fields meanwhile.
        var (ids, follow) = (new List<string> { data._id ?? "" }, isBookmarked);
        if (data.GetPlayerSuperFansData() is not null) Bookmark();
        else Cover.Over<List<mPlayerSuperFans>>(next => model.StartSuperFans(ids, false, next), _ => Bookmark());

        void Bookmark() => Cover.Over<List<mPlayerSuperFans>>(next => model.BookmarkSuperFans(ids, follow, next), _ => { });
    }
}
