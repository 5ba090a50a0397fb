/*
 * Picks, fills and sizes the rows of a fan chatroom. ChatRows maps an entry's type to a template
 * name and a first height; a row writes its own fields and calls the base Show, which stores the
 * entry, sets lock and like button and starts the routine that measures the row. The lock asks for
 * the price, sends the unlock and then reports to its row through TellLock and OnUnlocked. Row,
 * lock and callbacks hold the same mutable mFansContent, so a change to locked or likes reaches
 * them all. A row can be shown again with another entry, so late callbacks compare entries before
 * touching it.
 */
using System.Collections;

namespace Streetlore;

/// <summary>What each kind of entry looks like, and how high it is until it has been laid out.</summary>
static class ChatRows
{
    /// <summary>
    /// The type is matched exactly, case included. An unmatched type gives an empty template, and
    /// that empty name is the mark IsKnown tests, so a new kind of entry needs its line here before
    /// it can appear.
    /// </summary>
    static (string Template, float Height) Find(mFansContent entry) => entry.type switch
    {
        "chat" => ("Chat", 0),
        "text" => ("Text", 200),
        "image" => ("Image", 200),
        "video" => ("Video", 200),
        "voice" => ("Audio", 80),
        "timestamp" => ("Timestamp", 27),
        _ => ("", 0),
    };

    /// <summary>Others are left out of the list.</summary>
    public static bool IsKnown(mFansContent entry) => Find(entry).Template != "";

    /// <summary>
    /// Ask IsKnown first: an unknown type would still get a name here, only without its middle
    /// part. A "voice" entry gives "SuperFansChatroomAudioListItem" and 80, so the middle part need
    /// not equal the type.
    /// </summary>
    public static (string Template, float Height) Of(mFansContent entry)
        => ($"SuperFansChatroom{Find(entry).Template}ListItem", Find(entry).Height);
}

public abstract class SuperFansChatroomListItem : ListItem
{
    /// <summary>
    /// The nullable parts are optional in a template; the code below passes over those that are not
    /// set.
    /// </summary>
    public SuperFansChatroomLock? superFansChatroomLock;
    public Text? lockedText;
    public UiObject uiObject = null!;
    public ChatroomLikeButton? likeButton;

    public mFansContent data { get; private set; } = null!;

    public virtual void Show(mFansContent data, Action onSetupDone)
    {
        // Compared before the field is overwritten. Only a different entry object hides the row
        // until it is measured; showing the same one again refreshes it without a blink.
        var isNew = data != this.data;
        this.data = data;
        Show();
        if (isNew) uiObject.Hide(0);
        // Free wins over locked: an entry with both flags set counts as open and gets no lock.
        var isOpen = data.IsFree || !data.locked;
        if (isOpen) superFansChatroomLock?.owner.SetActive(false);
        else superFansChatroomLock?.Show(data, this);
        TellLock();
        likeButton?.Show(data.liked, data.likes);
        StartRoutine(Settle(onSetupDone));
    }

    /// <summary>
    /// Reads the flags afresh on each call, so the lock calls it again once it has set locked to
    /// false.
    /// </summary>
    public void TellLock()
    {
        var state = data.IsFree ? "free" : data.locked ? "locked" : "unlocked";
        if (lockedText is not null) lockedText.text = ("SuperFansChatroomUI__" + state).Tr();
    }

    /// <summary>Its place becomes as high as the row is; only then is it seen.</summary>
    IEnumerator Settle(Action onSetupDone)
    {
        // The height is read only after two frame ends, when the texts and whatever a subclass
        // sets after the base call have had time to be laid out.
        yield return Wait.EndOfFrame;
        yield return Wait.EndOfFrame;
        // The row must sit directly in a ListItemContainer. Without one the routine ends here,
        // before the callback and before the row is shown.
        if (owner.parent?.Get<ListItemContainer>() is not { } place) yield break;
        place.UpdateSize(place.rect.width, uiObject.rect.height);
        // The listener is told after the new size is in place, so it can work with the final
        // height, and one frame before the row is seen, so it can still move things unnoticed.
        onSetupDone();
        yield return Wait.EndOfFrame;
        uiObject.Show(0);
    }

    /// <summary>
    /// Called by the lock after a successful unlock, while this row still shows that entry;
    /// override it to swap in what was hidden.
    /// </summary>
    public virtual void OnUnlocked() { }

    public void OnPressLike()
    {
        // A like on a locked entry becomes a press on its lock, so the player is asked to unlock
        // it first.
        if (data is { IsFree: false, locked: true })
        {
            superFansChatroomLock?.OnPress();
            return;
        }
        if (data.liked) return;
        // The count goes up at once without waiting for the answer, so 7 likes read 8 right after
        // the press. Setting liked makes the check above stop a second press from sending or
        // counting again.
        ViewModel.Instance.LikeChatroomContent(data.fanID ?? "", data._id ?? "", () => { });
        data.liked = true;
        data.likes++;
        likeButton?.Show(true, data.likes);
    }

    protected bool IsLocked => data is { IsFree: false, locked: true };
    protected string Heading => $"{lockedText?.text}\n{data.GetDate()}";
}

public sealed class SuperFansChatroomChatListItem : SuperFansChatroomListItem
{
    public Text contentText = null!;

    public override void Show(mFansContent data, Action onSetupDone)
    {
        contentText.text = data.content ?? "";
        base.Show(data, onSetupDone);
    }
}

public sealed class SuperFansChatroomTextListItem : SuperFansChatroomListItem
{
    public Text contentText = null!;

    public override void Show(mFansContent data, Action onSetupDone)
    {
        contentText.text = data.title ?? "";
        base.Show(data, onSetupDone);
    }
}

/// <summary>One picture before it is unlocked, another after.</summary>
public sealed class SuperFansChatroomImageListItem : SuperFansChatroomListItem
{
    public CustomRawImage contentImage = null!;
    public Text contentText = null!;

    public override void Show(mFansContent data, Action onSetupDone)
    {
        contentText.text = data.title ?? "";
        base.Show(data, onSetupDone);
        // With two pictures, a locked entry shows media[0] and an unlocked one media[1]. A single
        // picture serves both states, and an empty list gives null.
        contentImage.SetImageUrl(data.media.ElementAtOrDefault(!data.locked && data.media.Count > 1 ? 1 : 0));
    }

    public override void OnUnlocked() { if (data.media.Count > 1) contentImage.SetImageUrl(data.media[1]); }

    public void OnPress()
    {
        if (!IsLocked) ImageUI.Instance.Show(Heading, data.title, data.media.ElementAtOrDefault(data.media.Count > 1 ? 1 : 0));
    }
}

public sealed class SuperFansChatroomVideoListItem : SuperFansChatroomListItem
{
    public CustomRawImage contentImage = null!;
    public Text contentText = null!;

    public override void Show(mFansContent data, Action onSetupDone)
    {
        contentText.text = data.title ?? "";
        base.Show(data, onSetupDone);
        contentImage.SetImageUrl(data.media.FirstOrDefault());
    }

    public void OnPress()
    {
        // The first medium is the video and the second, if there is one, goes along as the last
        // argument; otherwise that is an empty string.
        if (!IsLocked) VideoUI.Instance.Show(data.media.FirstOrDefault(), Heading, data.title, data.media.ElementAtOrDefault(1) ?? "");
    }
}

/// <summary>A row with a date that its template writes.</summary>
public class SuperFansChatroomDateListItem : SuperFansChatroomListItem { public Text dateText = null!; }

/// <summary>The day of the words below it.</summary>
public sealed class SuperFansChatroomTimestampListItem : SuperFansChatroomDateListItem
{
    public override void Show(mFansContent data, Action onSetupDone)
    {
        dateText.text = data.title ?? "";
        base.Show(data, onSetupDone);
    }
}

/// <summary>A voice message: played, paused, and wound by its slider. The music waits.</summary>
public sealed class SuperFansChatroomAudioListItem : SuperFansChatroomListItem
{
    public Slider slider = null!;
    public Text timeText = null!;
    public Text? contentText;
    public SceneObject playButton = null!, pauseButton = null!;

    Sound? audioClip;
    AudioSource? audioSource;
    /// <summary>
    /// isPlaying is what the player wants and what the buttons show. It can be true while no sound
    /// runs: before the clip has arrived, or while a finger holds the slider.
    /// </summary>
    bool isPlaying, isTouchingSlider, _holdsMusic;

    public override void Show(mFansContent data, Action onSetupDone)
    {
        // Must come before the base call, which overwrites this.data. Showing the same entry again
        // therefore leaves a running message alone.
        if (data != this.data) Fetch(data);
        if (contentText is not null) contentText.text = data.title ?? "";
        base.Show(data, onSetupDone);
    }

    void Fetch(mFansContent data)
    {
        // Stops the old sound while its clip is still known, since Stop writes that clip's length;
        // the next line then clears both clip and time.
        Stop();
        (audioClip, timeText.text) = (null, "");
        if (data.media.FirstOrDefault() is not { Length: > 0 } url) return;
        StartRoutine(SoundManager.GetAudioClipFromUrl(owner, url, clip =>
        {
            // Drops a clip that failed to load or that belongs to an entry this row no longer
            // shows.
            if (clip is null || this.data != data) return;
            audioClip = clip;
            Tell(clip.seconds);
            if (isPlaying) Play();                          // pressed before it was there
        }));
    }

    void Tell(float seconds) => timeText.text = Write(seconds);
    /// <summary>
    /// The cast cuts off fractions before the division: 75.9 seconds become 75 and read "1:15", and
    /// 5 seconds read "0:05".
    /// </summary>
    public static string Write(float seconds) => $"{(int)seconds / 60}:{(int)seconds % 60:00}";

    void HoldMusic(bool hold)
    {
        // Lets each row pause and resume the music just once per hold. Stop also runs on rows that
        // never played; without this check such a row would resume the music under another one's
        // message.
        if (hold == _holdsMusic) return;
        _holdsMusic = hold;
        if (hold) SoundManager.PauseBgm();
        else SoundManager.ResumeBgm();
    }

    void ShowState(bool isPlaying)
    {
        this.isPlaying = isPlaying;
        playButton.SetActive(!isPlaying);
        pauseButton.SetActive(isPlaying);
    }

    public void OnPressPlay()
    {
        if (isPlaying) return;
        ShowState(true);
        // Without a clip the press is only remembered in isPlaying, and Fetch starts the sound
        // when the clip arrives. The music is not held until then.
        if (audioClip is not null) Play();
    }

    void Play()
    {
        HoldMusic(true);
        // A paused source goes on where it stands. Otherwise a new one starts at the slider: 0.5
        // on a clip of 20 seconds begins at second 10.
        if (audioSource is { isPaused: true })
        {
            audioSource.Resume();
            return;
        }
        audioSource = SoundManager.Play2DSound(audioClip);
        if (audioSource is not null) audioSource.time = slider.value * audioClip!.seconds;
    }

    public void OnPressPause()
    {
        if (!isPlaying) return;
        ShowState(false);
        audioSource?.Pause();
        HoldMusic(false);
    }

    void Stop()
    {
        audioSource?.Stop();
        audioSource = null;
        slider.value = 0;
        if (audioClip is not null) Tell(audioClip.seconds);
        ShowState(false);
        HoldMusic(false);
    }

    public void OnSliderTouchDown()
    {
        isTouchingSlider = true;
        // Pauses the source but leaves isPlaying true, so that lifting the finger knows whether to
        // resume.
        if (audioSource is { isPlaying: true }) audioSource.Pause();
    }

    public void OnSliderTouchUp()
    {
        isTouchingSlider = false;
        if (isPlaying) audioSource?.Resume();
    }

    protected override void Frame()
    {
        if (audioClip is not { } clip) return;
        // The finger comes first: while it is down the slider sets the time, and afterwards the
        // time sets the slider. The last branch takes a source that neither plays nor is paused as
        // finished, and winds the row back to the start.
        if (isTouchingSlider)
        {
            var at = slider.value * clip.seconds;
            if (audioSource is not null) audioSource.time = at;
            Tell(at);
        }
        else if (isPlaying && audioSource is { isPlaying: true } source)
        {
            slider.value = source.time / clip.seconds;
            Tell(source.time);
        }
        else if (isPlaying && audioSource is { isPlaying: false, isPaused: false }) Stop();
    }

    /// <summary>The finger on its slider may still be there, and nobody tells a row that has gone of its lifting.</summary>
    protected override void Disabled()
    {
        isTouchingSlider = false;
        if (isPlaying || audioSource is not null) Stop();
    }
}

/// <summary>Lies over an entry that has to be unlocked, and says what that costs.</summary>
public sealed class SuperFansChatroomLock : Behaviour
{
    public ItemObject requestItemObject = null!;
    mFansContent data = null!;
    mItemBlueprint? requestItem;
    SuperFansChatroomListItem superFansChatroomListItem = null!;

    public void Show(mFansContent data, SuperFansChatroomListItem row)
    {
        (this.data, superFansChatroomListItem) = (data, row);
        owner.SetActive(true);
        requestItem = DataCollection.GetItemById(data.reqItemID);
        // The price is passed as a negative count, so a cost of 5 goes in as -5.
        if (requestItem is not null) requestItemObject.Show(requestItem, -data.reqCount, false);
    }

    public void OnPress()
    {
        var owned = ViewModel.Instance.GetPlayerItemCount(data.reqItemID);
        var name = requestItem?.displayName.GetValue();
        // Owning exactly the required count is enough: 5 of 5 goes on to the question, 4 of 5 ends
        // with the notice.
        if (owned < data.reqCount)
        {
            NewPopupUI.Instance.Show(null, "Generic__dont_have_enough_item".Tr().ReplaceAll("{{name}}", name), null, null, true);
            return;
        }
        var question = (data.unlockPoints > 0 ? "SuperFansChatroomUI__unlock_earn_point_popup" : "SuperFansChatroomUI__unlock_popup").Tr()
            .ReplaceAll("{{name}}", name)
            .ReplaceAll("{{count}}", $"{data.reqCount}")
            .ReplaceAll("{{point}}", $"{data.unlockPoints}")
            .ReplaceAll("{{remain}}", $"{owned}");
        NewPopupUI.Instance.Show(null, question, "Generic__confirm".Tr(), () =>
        {
            NewPopupUI.Instance.Hide(0.3f);
            Unlock();
        }, true);
    }

    void Unlock()
    {
        // Both are captured now because Show can give this lock another entry while the request
        // runs.
        var (entry, shown) = (data, superFansChatroomListItem);
        Cover.Over(next => ViewModel.Instance.UnlockFansContent(entry._id ?? "", next), () =>
        {
            // The entry is marked and the points refreshed even if the lock is gone or shows
            // something else; only the steps after the next check touch the row.
            entry.locked = false;
            if (ViewModel.Instance.GetPlayerSuperFansByID(entry.fanID) is not null && NewSuperFansHomeUI.HasInstance)
                NewSuperFansHomeUI.Instance.UpdatePointText(true, true);
            if (!this.IsAlive() || data != entry) return;
            owner.SetActive(false);
            shown.TellLock();
            shown.OnUnlocked();
        });
    }
}

public sealed class ChatroomLikeButton : Behaviour
{
    public SceneObject likeIcon0 = null!, likeIcon1 = null!;
    public Text countText = null!;

    public void Show(bool isLiked, int likedCount)
    {
        likeIcon0.SetActive(!isLiked);
        likeIcon1.SetActive(isLiked);
        countText.text = $"{likedCount}";
    }
}
