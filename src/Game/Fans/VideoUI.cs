using SkiaSharp;

namespace Streetlore;

/// <summary>Plays one video again and again, once the player wants it. The music waits for its end.</summary>
public sealed class VideoUI : BaseUI<VideoUI>
{
    public Image rawImage = null!;
    /// <summary>Keeps the picture in the shape of the video.</summary>
    public CanvasRect fitter = null!;
    public Text titleText = null!, contentText = null!;
    public VideoPlayer videoPlayer = null!;
    public CustomRawImage thumbnailImage = null!;
    public SceneObject playButton = null!;

    bool _hasPausedMusic;

    public void Show(string? thumbnailImageUrl, string title, string? content, string videoPath)
    {
        Show(0.3f);
        thumbnailImage.owner.SetActive(thumbnailImageUrl.NotEmpty());
        if (thumbnailImageUrl.NotEmpty()) thumbnailImage.SetImageUrl(thumbnailImageUrl);
        titleText.text = title;
        contentText.owner.parent!.SetActive(content.NotEmpty());
        contentText.text = content ?? "";
        rawImage.color = SKColors.White.WithAlpha(0);
        (videoPlayer.url, videoPlayer.loop) = (videoPath, true);
        videoPlayer.Prepared += OnVideoPrepared;
        videoPlayer.Failed += () => playButton.SetActive(false);        // the board in its place says why
        videoPlayer.Prepare();
    }

    void OnVideoPrepared()
    {
        if (!rawImage.IsAlive()) return;
        rawImage.picture = videoPlayer.picture;
        fitter.aspect = (float)videoPlayer.width / videoPlayer.height;
        rawImage.color = SKColors.White;
    }

    public void OnPressPlay()
    {
        if (!videoPlayer.isPrepared) return;
        SoundManager.PauseBgm();
        _hasPausedMusic = true;
        videoPlayer.Play();
        playButton.SetActive(false);
    }

    public override void Hide(float sec)
    {
        base.Hide(sec);
        BringBackMusic();
    }

    /// <summary>Also when its scene ends in the middle of it.</summary>
    protected override void Destroyed()
    {
        base.Destroyed();
        BringBackMusic();
    }

    void BringBackMusic()
    {
        if (_hasPausedMusic) SoundManager.ResumeBgm();
        _hasPausedMusic = false;
    }
}
