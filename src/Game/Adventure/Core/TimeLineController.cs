/*
 * Connects timelines with the objects they move, and carries their signals back into the game.
 * Scene objects, props and timelines register with TimeLineController, which fills the empty
 * targets of the tracks by name. TimelineTrack plays a timeline and pauses it while an
 * iTimelineEvent on one of its tracks asks for that. Binding has to come before the track's first
 * start, since its events are looked up just once.
 */
namespace Streetlore;

/// <summary>Binds the scene's timelines to things that are only there when the game runs, by their names.</summary>
public sealed class TimeLineController : SingletonBehaviour<TimeLineController>
{
    public List<Timeline> timeLine = [];
    public List<SceneObject> defaultObj = [];
    readonly List<SceneObject> propsObj = [];

    public void ChangeActor() { foreach (var director in timeLine) ChangeActor(director); }

    public void ChangeActor(Timeline playableDirector)
    {
        // Targets already set are kept, and a name not found stays empty, so this can be called
        // again whenever more objects have registered.
        foreach (var output in playableDirector.tracks)
            if (output.name != "Markers") output.target ??= FindObject(output.name);
    }

    public SceneObject? FindObject(string name)
    {
        bool IsMeant(SceneObject thing) => thing.IsAlive() && thing.name == name;
        // Things of props go before those of the scene when both have the name.
        return propsObj.Find(IsMeant) ?? defaultObj.Find(IsMeant);
    }

    /// <summary>Things of props are called after the point at which their prop stands: "Lid_2".</summary>
    public void AddObjectsToTimeLine(List<SceneObject> goList, string type)
    {
        if (type != "prop") return;
        foreach (var thing in goList)
        {
            // This changes the object's name, so each thing may be handed over only once; a second
            // time would make "Lid_2_2".
            thing.name += "_" + SetName(thing);
            propsObj.Add(thing);
        }
    }

    /// <summary>
    /// Takes what follows the last underscore of the spawn point's name, or the whole name if it
    /// has none. Without a point above, the ending is empty.
    /// </summary>
    public static string SetName(SceneObject t) => TouchManager.Above<PropSpawnPoint>(t)?.owner.name.Split('_')[^1] ?? "";
    public static T? GetParentComponentByComponent<T>(SceneObject t) where T : Behaviour => TouchManager.Above<T>(t);
}

public sealed class RegisterObjectToTimelineController : Behaviour
{
    protected override void FirstFrame() { if (TimeLineController.HasInstance) TimeLineController.Instance.defaultObj.Add(owner); }
}

public sealed class RegisterTimelineToTimelineController : Behaviour
{
    protected override void FirstFrame()
    {
        if (!TimeLineController.HasInstance || owner.Get<Timeline>() is not { } director) return;
        TimeLineController.Instance.timeLine.Add(director);
        // Binds at once, with whatever has registered by now; objects that come later need another
        // ChangeActor.
        TimeLineController.Instance.ChangeActor(director);
    }
}

public sealed class sLinkUpTimeLineToSceneObject : ECS_Systems
{
    public override void Excute() { if (TimeLineController.HasInstance) TimeLineController.Instance.ChangeActor(); }
}

/// <summary>What timelines call out: "ani,Fox_1,jump", "key,Lid_2,open", "partReaction,Lid_2,shine" or "broadCastMsg,,start".</summary>
public sealed class TimelineSignalReceiveReactOnProp : Behaviour
{
    public void SetAnimation(string json)
    {
        // The text is split at commas, not read as JSON. Fewer than three parts are ignored, as is
        // everything after the third.
        if (!TimeLineController.HasInstance || json.Split(',') is not [var verb, var name, var word, ..]) return;
        if (verb == "broadCastMsg") flagBroadCastMessage.Send("BroadCastFromWayPoint", word);
        else PartRelay.Deliver(name, verb, word);
    }
}

/// <summary>Something that a timeline shows, and may wait for.</summary>
public interface iTimelineEvent
{
    Action<iTimelineEvent>? OnEventStartCallback { get; set; }
    Action<iTimelineEvent>? OnEventEndCallback { get; set; }
    /// <summary>
    /// Read at the start and again at the end, so it has to stay the same in between, or a held
    /// timeline wouldn't go on.
    /// </summary>
    bool IsPauseWhenShow { get; }
    void Setup();
}

/// <summary>Plays a timeline whenever it is switched on, and holds it while somebody in it talks.</summary>
public sealed class TimelineTrack : Behaviour
{
    public Timeline playableDirector = null!;
    public Calls OnPlayableDirectorPlay = new(), OnPlayableDirectorStop = new();
    bool _isInitialed;

    protected override void Enabled()
    {
        Init();
        Play();
    }

    public void Init()
    {
        // Runs once although Enabled comes often; otherwise the callbacks would pile up and the
        // stop calls would run several times.
        if (_isInitialed) return;
        _isInitialed = true;
        foreach (var output in playableDirector.tracks)
        {
            if (output.target?.Get<iTimelineEvent>() is not { } waiting) continue;
            waiting.Setup();
            waiting.OnEventStartCallback += OnEventStartCallback;
            waiting.OnEventEndCallback += OnEventEndCallback;
        }
        playableDirector.stopped.Add(() => OnPlayableDirectorStop.Run());
    }

    public void Play()
    {
        OnPlayableDirectorPlay.Run();
        playableDirector.Play();
    }

    public void OnEventStartCallback(iTimelineEvent timelineEvent) { if (timelineEvent.IsPauseWhenShow) playableDirector.Pause(); }

    public void OnEventEndCallback(iTimelineEvent timelineEvent)
    {
        // The talk may outlast the timeline, so it is resumed only if it still exists.
        if (timelineEvent.IsPauseWhenShow && playableDirector.IsAlive()) playableDirector.Resume();
    }
}
