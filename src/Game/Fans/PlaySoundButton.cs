/*
 * Plays voice clips on request, with the background music paused for as long as they last. Show
 * sets the button up with its urls; OnPress then leads through Load, or straight on if a clip is
 * at hand, to PlayAudioClip. StopAudioSource is the way back from Playing, whether by a press, the
 * end of the clip, a new Show or disabling, so that the music resumes.
 */
namespace Streetlore;

/// <summary>Lets a figure or a card speak, if the player has it. The music waits meanwhile.</summary>
public sealed class PlaySoundButton : Behaviour
{
    public enum Status { None, Play, Loading, Playing }

    const float SecondsBeforeVoice = 1;

    public SceneObject playObject = null!, loadingObject = null!, waveObject = null!;
    public Animator? waveAnimation;

    bool isOwned, canClick = true;
    List<string> audioUrls = [];
    string errorMessage = "";
    Sound? audioClip;
    AudioSource? audioSource;
    int nextIndex, _wish;                                   // each wish has a number: what was fetched for an earlier one is dropped

    public Status status { get; private set; }

    public void Show(mItemBlueprint data)
        => Show(ViewModel.Instance.GetPlayerItemCount(data._id) > 0, [data.GetVoiceUrl() ?? ""], "CardUI__voice_popup");

    /// <summary>Only where there is something to hear.</summary>
    public void Offer(mItemBlueprint data, bool isWanted)
    {
        if (isWanted && data.HaveVoice) Show(data);
        else owner.SetActive(false);
    }

    /// <summary>
    /// Entries without a value are dropped; if none remain, a press by an owner does nothing.
    /// </summary>
    public void Show(mSuperFansAvatar data) => Show(data.IsOwned, [.. data.media.OfType<string>()], "SuperFansPreviewUI__voice_popup");

    void Show(bool isOwned, List<string> urls, string error)
    {
        // Has to happen before the fields change, or the old voice would go on and the music stay
        // paused.
        if (status == Status.Playing) StopAudioSource();
        owner.SetActive(true);
        this.isOwned = isOwned;
        audioUrls = urls;
        errorMessage = error.Tr();
        nextIndex = 0;
        audioClip = null;
        _wish++;
        SetStatus(Status.Play);
    }

    public void SetStatus(Status status)
    {
        // Repeating a status changes nothing, so the wave does not start again.
        if (this.status == status) return;
        this.status = status;
        playObject.SetActive(status == Status.Play);
        loadingObject.SetActive(status == Status.Loading);
        waveObject.SetActive(status == Status.Playing);
        if (status == Status.Playing) Common.Delay(1, () => { if (waveAnimation.IsAlive()) waveAnimation.Play("wave"); });
    }

    public void OnPress()
    {
        if (!canClick) return;
        if (!isOwned) NewPopupUI.Instance.Show(null, errorMessage, null, null, true);
        else if (status == Status.Playing) StopAudioSource();
        else if (status == Status.Play && audioClip is not null) PlayAudioClip();
        else if (status == Status.Play && audioUrls.Count > 0) Load();
    }

    void Load()
    {
        SetStatus(Status.Loading);
        var (url, wish) = (audioUrls[nextIndex], _wish);
        // Goes round the list, with three urls 0, 1, 2, 0. A loaded clip is kept and replayed, so
        // the next url has its turn only when a press finds no clip, as after a failed load.
        nextIndex = (nextIndex + 1) % audioUrls.Count;
        StartRoutine(SoundManager.GetAudioClipFromUrl(owner, url, clip =>
        {
            // Show has already reset the button for its new content, so an outdated answer must
            // touch neither clip nor status.
            if (wish != _wish) return;
            audioClip = clip;
            if (clip is null) SetStatus(Status.Play);
            else PlayAudioClip();
        }));
    }

    public void PlayAudioClip()
    {
        SetStatus(Status.Playing);
        // Presses are ignored until the music reports that it has paused, so a stop cannot ask it
        // to resume halfway.
        canClick = false;
        SoundManager.PauseBgm(() => canClick = true);
        audioSource = SoundManager.Play2DSound(audioClip, SecondsBeforeVoice, false, 1, 1);
    }

    public void StopAudioSource()
    {
        SetStatus(Status.Play);
        audioSource?.Stop();
        audioSource = null;
        SoundManager.ResumeBgm();
    }

    /// <summary>
    /// A source that is missing counts as finished, just like one that has stopped playing.
    /// </summary>
    protected override void PhysicsStep() { if (status == Status.Playing && audioSource is not { isPlaying: true }) StopAudioSource(); }

    protected override void Disabled()
    {
        if (status == Status.Playing) StopAudioSource();
        if (status == Status.Loading) SetStatus(Status.Play);
        // Clears the lock even if the music has not called back yet, so the button can be pressed
        // when it returns.
        canClick = true;
    }
}
