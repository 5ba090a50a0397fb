namespace Streetlore;

/// <summary>
/// A few seconds in which one only watches. They end with their time, with a tap, or with the object that plays them, and
/// play goes on from where it was.
/// </summary>
public abstract class ShortFilm : PropPartMonoComponent
{
    /// <summary>On while it plays.</summary>
    public SceneObject film = null!;
    float _left;

    public bool isPlaying { get; private set; }

    protected void Play(float seconds)
    {
        (_left, isPlaying) = (seconds, true);
        VogECS_Core.CallToPauseGameLogic();
        film.SetActive(true);
    }

    protected override void Frame()
    {
        if (!isPlaying) return;
        _left -= Host.Current.delta;
        if (_left <= 0) Stop();
        else Watch(_left);
    }

    /// <summary>Every frame, with the seconds that are left.</summary>
    protected virtual void Watch(float left) { }

    protected override void Disabled() => Stop();

    public void Stop()
    {
        if (!isPlaying) return;
        isPlaying = false;
        if (film.IsAlive()) film.SetActive(false);
        FilmUI.Here?.Hide(0.3f);
        VogECS_Core.ResumeFromPauseGame();
        Stopped();
    }

    protected virtual void Stopped() { }
}

/// <summary>What a stage tells of itself.</summary>
public sealed class mStageStory : mRecord<mStageStory>
{
    public List<mStageStoryLine> lines = [];
    /// <summary>The item that its big worry can't resist.</summary>
    public string? helps;

    /// <summary>What stands in the data of the prop that tells it.</summary>
    public static mStageStory Of(cPropPart part) => Parse(part.Prop.propBp.propData.customData.Get<JsonObject?>("story"));
}

public sealed class mStageStoryLine : mRecord<mStageStoryLine>
{
    /// <summary>Of the part that tells it.</summary>
    public string? status;
    public mLocaleText speaker = null!, text = null!;
    /// <summary>Of the speaker, who stands there in person.</summary>
    public string? model;
    public List<string?> friends = [];
}
