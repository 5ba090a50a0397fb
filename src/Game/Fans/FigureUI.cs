/*
 * Shows a figure in full on the shared stage, either alone or in a list to choose from. Both
 * screens call Open, which stores the star and the closing callback, and then ShowAvatar, which
 * passes the avatar to FansSceneCore and fills in name, voice and the notice for avatars not
 * owned. Drags are handed on to SuperFansDragAvatarUI. In SuperFansAvatarUI the list snaps to an
 * index, the index picks the avatar, and Hide saves the choice if it differs from the one worn.
 */
namespace Streetlore;

/// <summary>A screen that shows a figure from head to foot, with its names and its voice around it, or without them.</summary>
public abstract class FigureUI<T> : BaseUI<T>, IDraggable where T : FigureUI<T>
{
    public UiObject uiContent = null!;
    public SceneObject hidePreviewButton = null!;
    public PlaySoundButton playSoundButton = null!;
    public Text groupNameText = null!, nameText = null!, avatarNameText = null!;
    public SuperFansNoFigureObject superFansNoFigureObject = null!;

    protected mSuperFans data { get; private set; } = null!;
    Action? onHide;

    protected void Open(mSuperFans data, Action? onHide, float sec)
    {
        (this.data, this.onHide) = (data, onHide);
        Show(sec);
        (nameText.text, groupNameText.text) = (data.DisplayName, data.GroupName);
    }

    /// <summary>
    /// Needs Open to have run, as it reads the star's picture from data.
    /// </summary>
    protected void ShowAvatar(mSuperFansAvatar avatar)
    {
        if (avatar.IsOwned) superFansNoFigureObject.Hide();
        else superFansNoFigureObject.Show(avatar);
        FansSceneCore.Instance.ChangeAvatar(avatar, data.GetImageUrl(), false);
        avatarNameText.text = avatar.DisplayName;
        if (avatar.media.Count == 0) playSoundButton.owner.SetActive(false);
        else playSoundButton.Show(avatar);
    }

    // The figure turns here as it does behind the page.
    static IDraggable? Stage => SuperFansDragAvatarUI.HasInstance ? SuperFansDragAvatarUI.Instance : null;
    public void OnBeginDrag(Pointer pointer) => Stage?.OnBeginDrag(pointer);
    public void OnDrag(Pointer pointer) => Stage?.OnDrag(pointer);
    public void OnEndDrag(Pointer pointer) => Stage?.OnEndDrag(pointer);

    /// <summary>The finger may still be down: nobody here will hear it lift.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        // Ends a drag that began on this screen, since its OnEndDrag can no longer arrive here.
        SuperFansDragAvatarUI.Here?.LetGo();
    }

    public void OnPressHidePreview()
    {
        // Lifting the finger after turning the figure must not count as a tap that brings the
        // words back.
        if (SuperFansDragAvatarUI.HasInstance && SuperFansDragAvatarUI.Instance.isDragging) return;
        hidePreviewButton.SetActive(false);
        uiContent.DoFade(1, 0.3f, 0);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        // Cleared after the call, so a later Hide does not run the callback again.
        onHide?.Invoke();
        onHide = null;
    }
}

/// <summary>The figure and nothing else, until a tap brings back the words.</summary>
public sealed class SuperFansPreviewUI : FigureUI<SuperFansPreviewUI>
{
    public void Show(mSuperFans data, Action? onHide)
    {
        Open(data, onHide, 0);
        uiContent.DoFade(0, 0);
        // Comes before the switch of view, because ShowAvatar gives the stage its figure and the
        // switch aims at the figure stored there.
        UpdateLayout();
        FansSceneCore.Instance.SwitchStatusForFigureDisplay(FanPageState.Full);
        FansSceneCore.Instance.ClickedFigure();
    }

    public void UpdateLayout() { if ((data.GetPlayerSuperFansData()?.avatar ?? data.defaultAvatar) is { } avatar) ShowAvatar(avatar); }
}

/// <summary>
/// All figures of a star in a row: the one in the middle stands on the stage, and is the player's choice when they leave.
/// </summary>
public sealed class SuperFansAvatarUI : FigureUI<SuperFansAvatarUI>
{
    const int None = -1;

    public QimListView listView = null!;
    public SnapToCenter snapToCenter = null!;
    public SuperFansPreviewButton previewButton = null!;
    /// <summary>The word below the voice.</summary>
    public Text audioButton = null!;

    List<mSuperFansAvatar> avatars = [];
    int oldIndex, currentIndex;

    static ViewModel Model => ViewModel.Instance;

    protected override void Created()
    {
        base.Created();
        snapToCenter.Setup(OnChangeIndex);
    }

    /// <summary>
    /// The player's own choice, or the default for someone who has no record or avatar yet. If both
    /// are missing, the shorter Show opens nothing.
    /// </summary>
    static mSuperFansAvatar? Worn(mSuperFans data) => data.GetPlayerSuperFansData()?.avatar ?? data.defaultAvatar;

    public void Show(mSuperFans data, Action? onHide) { if (Worn(data) is { } avatar) Show(data, avatar, onHide); }

    public void Show(mSuperFans data, mSuperFansAvatar avatar, Action? onHide)
    {
        Open(data, onHide, 0.3f);
        avatars = DataCollection.GetSuperFansAvatarsByFanId(data._id);
        // An avatar that is not in the list falls back to the first one.
        currentIndex = Math.Max(0, avatars.FindIndex(known => known._id == avatar._id));
        // None matches no index, so opening on an avatar that is not worn counts as a choice even
        // if nothing is moved. With the worn avatar at 1, leaving at 1 saves nothing and leaving
        // at 2 saves the one at 2.
        oldIndex = avatar._id == Worn(data)?._id ? currentIndex : None;
        hidePreviewButton.SetActive(false);
        listView.Show(avatars.Count, nameof(SuperFansAvatarListItem), 81.55f, 108,
            (index, item) => item.Get<SuperFansAvatarListItem>()!.Show(index, avatars[index], OnPressListItem));
        listView.JumpToIndex(currentIndex);
        UpdateLayout();
        FansSceneCore.Instance.SwitchStatusForFigureDisplay(FanPageState.Full);
    }

    public void UpdateLayout()
    {
        if (avatars.ElementAtOrDefault(currentIndex) is not { } avatar) return;
        ShowAvatar(avatar);
        previewButton.Show(avatar, OnPressPreview);
    }

    void OnPressListItem(int index) => snapToCenter.SnapToIndex(index);         // it tells when it has chosen

    void OnChangeIndex(int index)
    {
        // Settling on the same place again must not load the figure anew.
        if (index == currentIndex) return;
        currentIndex = index;
        UpdateLayout();
    }

    void OnPressPreview()
    {
        hidePreviewButton.SetActive(true);
        uiContent.DoFade(0, 0.3f);
        FansSceneCore.Instance.ClickedFigure();
    }

    public override void Hide(float sec)
    {
        // Worked out before oldIndex is overwritten; after that a second Hide finds both equal and
        // saves nothing. An empty list gives null and also saves nothing.
        var chosen = oldIndex == currentIndex ? null : avatars.ElementAtOrDefault(currentIndex);
        oldIndex = currentIndex;
        base.Hide(sec);
        if (chosen is null) return;
        // Captured because the requests may finish after the screen has been opened for another
        // star.
        var fans = data;
        // Saving needs the player's record for this star, so one is started first if it is
        // missing.
        if (fans.GetPlayerSuperFansData() is null)
            Cover.Over<List<mPlayerSuperFans>>(next => Model.StartSuperFans([fans._id ?? ""], true, false, next), _ => Save());
        else Save();

        void Save()
        {
            // The record is read again here, as it may have been created only a moment ago;
            // without one nothing is sent.
            if (fans.GetPlayerSuperFansData() is not { } own) return;
            Cover.Over(next => Model.EditSuperFansAvatar(chosen._id ?? "", own.avatarID, own.fanID ?? "", next, true), () => { });
        }
    }
}

public sealed class SuperFansAvatarListItem : ListItem
{
    public SuperFansAvatar superFansAvatar = null!;

    public void Show(int index, mSuperFansAvatar data, Action<int> onPress)
    {
        Show();
        // The press reports the index given at this Show, so a row used for another place must be
        // shown again with its new index.
        superFansAvatar.Show(data, () => onPress(index), true);
    }
}
