namespace Engine;

/// <summary>
/// Plays a short scene: shows and hides things, moves them, and calls out on its way. Whoever it switches on may pause it
/// from there, and it goes on from the very moment.
/// </summary>
[MovesThings]
public sealed class Timeline : Behaviour
{
    public List<TimelineOutput> tracks = [];
    /// <summary>Plays from the start whenever it is switched on.</summary>
    public bool playAtOnce = true;
    public bool loop;
    public float speed = 1;
    /// <summary>Its length; without one it is as long as what happens in it.</summary>
    public float seconds;
    /// <summary>When it has ended or was stopped.</summary>
    public Calls stopped = new();

    readonly List<Actor> _actors = [];
    readonly List<Moment> _moments = [];
    readonly List<AudioSource> _sources = [];
    int _next;                                              // of the moments, the first that has not come
    float _time;

    public bool isPlaying { get; private set; }
    /// <summary>It waits for <see cref="Resume"/>.</summary>
    public bool isPaused { get; private set; }

    public float duration
    {
        get
        {
            if (seconds > 0) return seconds;
            var last = 0f;
            foreach (var track in tracks) last = MathF.Max(last, track.End);
            return last;
        }
    }

    /// <summary>Jumps to another moment: things are shown as they are then, but nobody is called for what lies between.</summary>
    public float time
    {
        get => _time;
        set
        {
            Bind();
            _time = Math.Clamp(value, 0, duration);
            _next = _moments.FindIndex(moment => moment.At > _time);
            if (_next < 0) _next = _moments.Count;
            ShowAll(_time);
            Pose();
        }
    }

    public void Play()
    {
        (isPlaying, isPaused, _next, _time) = (true, false, 0, 0);
        Bind(again: true);
        foreach (var actor in _actors) actor.Begin();
        ShowAll(float.NegativeInfinity);                    // who comes on at the very start comes in the first frame
    }

    public void Pause() => isPaused = isPlaying;
    public void Resume() => isPaused = false;

    public void Stop()
    {
        if (!isPlaying) return;
        (isPlaying, isPaused) = (false, false);
        stopped.Run();
    }

    protected override void Enabled() { if (playAtOnce) Play(); }
    protected override void Disabled() => Stop();

    protected override void Frame()
    {
        if (!isPlaying || isPaused) return;
        Bind();
        var (to, end) = (_time + Host.Current.delta * speed, duration);
        while (_next < _moments.Count && _moments[_next].At <= MathF.Min(to, end))
        {
            var moment = _moments[_next++];
            _time = MathF.Max(_time, moment.At);
            moment.Happen();
            if (isPlaying && !isPaused) continue;
            Pose();                                         // held or ended by what has just happened
            return;
        }
        _time = MathF.Min(to, end);
        Pose();
        if (to < end) return;
        if (!loop) Stop();
        else if (end > 0)
        {
            (_time, _next) = (0, 0);
            ShowAll(float.NegativeInfinity);
        }
    }

    void Pose() { foreach (var actor in _actors) actor.Pose(_time); }
    void ShowAll(float at) { foreach (var actor in _actors) actor.Show(at); }

    // ---- who takes part

    readonly record struct Moment(float At, Action Happen);

    /// <summary>Objects may be bound at any time.</summary>
    /// <param name="again">Also looks for those that have only a name.</param>
    void Bind(bool again = false)
    {
        var isNew = again || _actors.Count != tracks.Count;
        for (var i = 0; !isNew && i < tracks.Count; i++) isNew = _actors[i].bound != tracks[i].target;
        if (!isNew) return;
        _actors.Clear();
        _moments.Clear();
        foreach (var track in tracks)
        {
            var actor = new Actor(track, TargetOf(track), duration);
            _actors.Add(actor);
            foreach (var part in track.shows)
            {
                _moments.Add(new(part.from, () => actor.Switch(true)));
                if (part.to is { } end) _moments.Add(new(end, () => actor.Switch(false)));
            }
            foreach (var cue in track.cues) _moments.Add(new(cue.at, () => Run(cue, actor.target)));
        }
        var sorted = _moments.OrderBy(moment => moment.At).ToList();                 // in the order of the file where times are equal
        _moments.Clear();
        _moments.AddRange(sorted);
    }

    /// <summary>Who is bound to nothing plays with the object of its name in the same tree.</summary>
    SceneObject? TargetOf(TimelineOutput track)
    {
        if (track.target is not null) return track.target.IsAlive() ? track.target : null;
        if (track.name == "") return null;
        var root = owner;
        while (root.parent is not null) root = root.parent;
        return root.Find(track.name);
    }

    void Run(Cue cue, SceneObject? target)
    {
        if (cue.trigger != "" && target.IsAlive()) target!.Get<Animator>()?.SetTrigger(cue.trigger);
        if (cue.sound is not null)
        {
            var source = _sources.Find(source => !source.isPlaying);
            if (source is null) _sources.Add(source = owner.Add<AudioSource>());
            (source.clip, source.volume) = (cue.sound, AudioSource.effectsVolume);
            source.Play();
        }
        cue.call.Run();
    }

    sealed class Actor(TimelineOutput track, SceneObject? target, float duration)
    {
        public readonly SceneObject? target = target, bound = track.target;
        readonly List<Lever> _levers = [];
        Motion? _motion;

        public void Begin()
        {
            if (!target.IsAlive() || track.moves.Count == 0) return;
            _motion ??= new(new Clip { seconds = duration, tracks = track.moves }, _levers, target!);
            foreach (var course in _motion.courses) course.lever.start = course.lever.value;
        }

        public void Pose(float time)
        {
            if (!target.IsAlive() || track.moves.Count == 0) return;
            if (_motion is null) Begin();
            foreach (var course in _motion!.courses) course.Show(time, 1);
        }

        public void Switch(bool on) { if (target.IsAlive()) target!.SetActive(on); }

        public void Show(float time)
        {
            if (track.shows.Count > 0) Switch(track.shows.Exists(part => part.from <= time && !(part.to <= time)));
        }
    }
}

/// <summary>What one object does in a timeline.</summary>
[Record]
public sealed class TimelineOutput
{
    /// <summary>Of the object that it moves, for things that are only there when the game runs.</summary>
    public string name = "";
    public SceneObject? target;
    /// <summary>The times in which the object is switched on. Without any it is left as it is.</summary>
    public List<TimelineSpan> shows = [];
    public List<Track> moves = [];
    public List<Cue> cues = [];

    internal float End
    {
        get
        {
            var last = 0f;
            foreach (var part in shows) last = MathF.Max(last, part.to ?? part.from);
            foreach (var move in moves) last = MathF.Max(last, move.at + (move.seconds > 0 ? move.seconds : 1));
            foreach (var cue in cues) last = MathF.Max(last, cue.at);
            return last;
        }
    }
}

/// <summary>From a moment to another, or to the end and beyond.</summary>
[Record]
public sealed class TimelineSpan
{
    public float from;
    public float? to;
}

/// <summary>Something that happens at a moment: a trigger for the object's animator, a sound, a call.</summary>
[Record]
public sealed class Cue
{
    public float at;
    public string trigger = "";
    public Sound? sound;
    public Calls call = new();
}
