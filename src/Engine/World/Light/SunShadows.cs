using System.Diagnostics;
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;

namespace Engine;

/// <summary>
/// Where the sun arrives: the scene's depth as seen from there. What stands still is drawn once and kept; what moves is
/// drawn onto a copy of that whenever it has moved.
/// </summary>
sealed class SunShadows
{
    /// <summary>How far the map of what stands still is.</summary>
    enum Stage
    {
        Begun,
        /// <summary>One sees the last map until it is whole: where the processor draws, all shadows of a town take as long as the rest of a frame.</summary>
        BehindLast,
        Whole,
    }

    readonly bool _isSlow = Easel.isPlain;
    readonly List<DepthPlate.Sheet> _spare = [];
    readonly DepthPlate _still, _all;
    readonly WorldShader _depth = new("depth.vs", null);
    readonly ShadowPlace _place;
    readonly Throwers _throwers;
    Stage _stage;
    /// <summary>What the texture shows, of a ground that may have moved since.</summary>
    SunView _shown;
    Vector3 _ground;
    (long, Vector3?) _moved;
    int _usedIn, _changedIn = -1;

    /// <param name="isForWindow">There an eye flies, and the next picture follows soon: for some frames it may show old shadows.</param>
    public SunShadows(bool isForWindow = false)
        => (_still, _all, _place, _throwers) = (new(_spare), new(_spare), new(followsFlights: isForWindow), new(isPatient: isForWindow && _isSlow));

    public uint texture { get; private set; }
    /// <summary>From the world into the texture, 0 to 1.</summary>
    public Matrix4x4 matrix => _shown.OnMap(_ground);
    /// <summary>The size of one point of the texture, in itself and in the world; 0 while there are no shadows.</summary>
    public float texel => _still.size > 0 ? 1f / _still.size : 0;
    public float texelInWorld => _shown.Reach * 2 / _still.size;

    /// <summary>All of the picture must be drawn anew, or its parts would show different shadows: after a flight, these are finer.</summary>
    public bool haveChanged => _stage == Stage.BehindLast || _throwers.areLate || _changedIn == Host.Current.frame - 1;

    /// <summary>Something may stand in a shadow that it threw in another form: a flat roof lies lower once one sees its inner sides.</summary>
    public bool AreOldFor(in Sight.Seen model)
        => (_stage == Stage.BehindLast || _throwers.areOld) && _throwers.IsNew(model, onLast: _stage == Stage.BehindLast);

    /// <summary>Draws what throws shadows where an eye looks. Ends on the window.</summary>
    /// <param name="onScreen">The way from the world to the picture.</param>
    /// <param name="size">How many points the texture has in each direction; 0 for no shadows.</param>
    /// <param name="isAhead">Nobody sees it yet, so that what stands still may take several calls.</param>
    /// <param name="mayWait">All of the picture is drawn anew now, and the last shadows will do for some frames.</param>
    /// <returns>Whether all shadows are there.</returns>
    public bool Draw(Sight sight, Eye eye, Daylight light, Matrix4x4 onScreen, int size, bool isAhead, bool mayWait)
    {
        const float Ahead = 10, Share = 4;                  // milliseconds of a frame, without and with all else that it draws
        Resize(size);
        (_usedIn, _ground) = (Host.Current.frame, sight.ground);        // whatever moves along with the ground counts as still
        if (size == 0) return true;

        var (models, wasWhole, toSun) = (sight.models, _stage == Stage.Whole, Vector3.Normalize(light.toSun));
        var fall = new Fall(toSun, Movers.GroundAt(eye.middle, _ground.Y), onScreen);
        var (center, reach) = (eye.middle - _ground, eye.Shadows);
        var figure = eye.Subject is { } subject && new SightLine(subject, eye.Place.Translation).strength > 0 ? eye.Subject : null;      // in a SunnySpot
        var sun = _place.Find(center, reach, toSun, size);
        var (moving, missing) = _throwers.Sort(models, sun, _ground, fall, figure, isOpen: isAhead || !wasWhole);
        if (wasWhole && missing == Missing.None && (moving, figure) == _moved) return true;

        var lastWillDo = _isSlow && mayWait && !isAhead && (!wasWhole || missing == Missing.All)
            && texture == _all.texture && _shown.Holds(center, reach);             // the next ones are drawn onto the other texture
        var hasMovers = moving != 0 || figure is not null;
        Pass.Enter();
        Rlgl.Viewport(0, 0, size, size);
        if (missing == Missing.All) Begin(sun, wasWhole);
        var isWhole = missing == Missing.None || DrawStill(models, sun, fall, isAhead ? Ahead : lastWillDo ? Share : float.PositiveInfinity);
        if (isWhole && hasMovers) DrawMoving(models, sun, figure);
        Pass.Leave();
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());

        _stage = isWhole ? Stage.Whole : lastWillDo ? Stage.BehindLast : Stage.Begun;
        if (_stage == Stage.BehindLast) return false;
        if (wasWhole && sun != _shown && !mayWait && !isAhead) _changedIn = Host.Current.frame;
        (_shown, _moved, texture) = (sun, (moving, figure), hasMovers ? _all.texture : _still.texture);
        return isWhole;
    }

    void Begin(SunView sun, bool wasWhole)
    {
        _still.Begin();
        Rlgl.ClearScreenBuffers();
        _throwers.Begin(sun, wasWhole);
    }

    /// <summary>Adds the shadows that may be seen now. True when all of them are there.</summary>
    /// <param name="budget">Milliseconds: a large town throws more shadows than fit into a frame.</param>
    bool DrawStill(List<Sight.Seen> models, SunView sun, in Fall fall, float budget)
    {
        var start = Stopwatch.GetTimestamp();
        _still.Begin();
        _depth.Begin(sun.OnScreen(_ground));
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
        {
            if (!_throwers.Lacks(model, fall)) continue;
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > budget) return false;
            Draw(model, sun.Reach);
            _throwers.Note(model);
        }
        return true;
    }

    void DrawMoving(List<Sight.Seen> models, SunView sun, Vector3? figure)
    {
        _all.BeginOver(_still);
        if (figure is { } place) SunnySpot.Free(place, sun.OnMap(_ground), _all.size);
        _depth.Begin(sun.OnScreen(_ground));
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
            if (model.Shadow == ShadowKind.Moving) Draw(model, sun.Reach);
    }

    void Draw(in Sight.Seen model, float reach)
    {
        foreach (var loaded in model.Meshes.For(model.Radius / reach * 6).solid) _depth.Draw(loaded, model.Place);
    }

    /// <summary>Makes its textures ahead, one a call: a large one takes as long as a frame may. True once there is none left to make.</summary>
    /// <param name="hasMovers">Else one is enough.</param>
    public bool Prepare(int size, bool hasMovers = true)
    {
        if (size == _still.size) return !hasMovers || !_all.Fit(size);
        Resize(size);
        return size == 0;
    }

    /// <summary>Gives the textures back until the next time, once nobody has looked for some frames.</summary>
    public void Rest(int after)
    {
        if (Host.Current.frame - _usedIn <= after) return;
        Resize(0);
        foreach (var sheet in _spare) Rlgl.UnloadFramebuffer(sheet.FrameBuffer);           // the texture goes with it
        _spare.Clear();
    }

    void Resize(int size)
    {
        if (size == _still.size) return;
        _throwers.Begin(default, wasWhole: false);
        _stage = Stage.Begun;
        _still.Fit(size);
        _all.Fit(0);                                        // until something moves
    }
}
