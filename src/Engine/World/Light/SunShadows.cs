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
    readonly List<DepthPlate.Sheet> _spare = [];
    readonly DepthPlate _still, _all;
    readonly WorldShader _depth = new("depth.vs", null);
    int _size, _usedIn;
    /// <summary>Those whose shadows are there, and the way from the ground to them.</summary>
    HashSet<long> _drawn = [];
    /// <summary>Those whose shadows are in the last whole picture, while the next one is drawn piece by piece.</summary>
    HashSet<long> _drawnLast = [];
    bool _showsLast;
    int _drawnTown;
    SunView _drawnFrom;
    (long, Vector3?) _moved;
    bool _isDone;
    readonly ShadowPlace _place;
    /// <summary>What the texture shows, of a ground that may have moved since.</summary>
    SunView _shown;
    Vector3 _ground;

    public uint texture { get; private set; }
    /// <summary>From the world into the texture, 0 to 1.</summary>
    public Matrix4x4 matrix => _shown.OnMap(_ground);
    /// <summary>The size of one point of the texture, in itself and in the world; 0 while there are no shadows.</summary>
    public float texel => _size > 0 ? 1f / _size : 0;
    public float texelInWorld => _shown.Reach * 2 / _size;

    readonly bool _followsFlights, _isSlow = Easel.isPlain;

    /// <param name="followsFlights">See <see cref="ShadowPlace"/>.</param>
    public SunShadows(bool followsFlights = false) => (_still, _all, _place, _followsFlights) = (new(_spare), new(_spare), new(followsFlights), followsFlights);

    /// <summary>Draws what throws shadows within reach of a point. Ends on the window.</summary>
    /// <param name="ground">Whatever moves along with it counts as still.</param>
    /// <param name="size">How many points the texture has in each direction; 0 for no shadows.</param>
    /// <param name="figure">Stands in a <see cref="SunnySpot"/>.</param>
    /// <param name="eye">The way from the world to the picture.</param>
    /// <param name="isAhead">Nobody sees it yet, so that what stands still may take several calls.</param>
    /// <param name="mayWait">All of the picture is drawn anew now, and the last shadows will do for some frames.</param>
    /// <returns>Whether all shadows are there.</returns>
    public bool Draw(List<Sight.Seen> models, Vector3 toSun, Vector3 center, float reach, Vector3 ground, int size, Vector3? figure,
        Matrix4x4 eye, bool isAhead, bool mayWait)
    {
        const float Share = 4;                              // milliseconds of a frame
        Resize(size);
        (_usedIn, _ground) = (Host.Current.frame, ground);
        if (_size == 0) return true;
        var floor = Movers.GroundAt(center, ground.Y);
        center -= ground;
        var sun = _place.Find(center, reach, toSun, _size);
        var isEnough = texture == _all.texture && _shown.Holds(center, reach);

        var (moving, isRight, hasMore) = Sort(models, sun.From(ground), sun.Reach, eye, toSun, floor, figure);
        var isBeside = sun != _drawnFrom && _isDone && _followsFlights && !mayWait && !isAhead;
        isRight &= sun == _drawnFrom;
        if (isRight && _isDone && _isTownOther && _followsFlights && _isSlow && !isAhead)
        {
            _otherSince ??= Host.Current.frame;
            (isRight, hasMore) = (!areLate, false);
        }
        else
        {
            isRight &= !_isTownOther || !_isDone || isAhead;
            _otherSince = null;
        }
        if (isRight && !hasMore && _isDone && (moving, figure) == _moved) return true;
        Pass.Enter();
        Rlgl.Viewport(0, 0, _size, _size);
        if (!isRight)
        {
            _still.Begin();
            Rlgl.ClearScreenBuffers();
            if (_isDone) (_drawn, _drawnLast) = (_drawnLast, _drawn);
            _drawn.Clear();
            (_drawnTown, _otherSince) = (0, null);
            _drawnFrom = sun;
        }
        var (wasDone, wasBegun) = (isRight && _isDone, isRight && !_isDone);
        var isSpread = _isSlow && mayWait && isEnough && !wasDone && !isAhead;
        _isDone = isRight && !hasMore || DrawStill(models, sun, eye, toSun, floor, isAhead ? Budget : isSpread ? Share : float.PositiveInfinity);
        if (_isDone && (moving != 0 || figure is not null))
        {
            _all.BeginOver(_still);
            if (figure is { } place) SunnySpot.Free(place, sun.OnMap(ground), _size);
            _depth.Begin(sun.OnScreen(ground));
            foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
                if (model.Shadow == ShadowKind.Moving) Draw(model, sun.Reach);
        }
        Pass.Leave();
        Rlgl.DisableFramebuffer();
        Rlgl.Viewport(0, 0, Raylib.GetRenderWidth(), Raylib.GetRenderHeight());
        _showsLast = isSpread && !_isDone;
        if (_showsLast) return false;
        if (isSpread && wasBegun || isBeside) _madeIn = Host.Current.frame;
        (_shown, _moved, texture) = (sun, (moving, figure), moving != 0 || figure is not null ? _all.texture : _still.texture);
        return _isDone;
    }

    int _madeIn = -1;

    /// <summary>
    /// Pieces of the town have been made anew. Where the processor draws, their old shadows will do for some frames: a flight down
    /// begins with that, and has enough to do.
    /// </summary>
    bool _isTownOther;
    int? _otherSince;

    /// <summary>Some of the town may stand in shadows that it threw in another form: a flat roof lies lower once one sees its inner sides.</summary>
    public bool areOld => _showsLast || _otherSince is not null;

    /// <summary>While they are old: whether that is so for this one.</summary>
    public bool IsNew(in Sight.Seen model) => model.IsTown && model.throwsShadow && !(_showsLast ? _drawnLast : _drawn).Contains(PrintOf(model));

    /// <summary>It is time: they will be right again when all of the picture is drawn anew.</summary>
    public bool areLate
    {
        get
        {
            const int Most = 10;                            // frames
            return Host.Current.frame - _otherSince is < 0 or >= Most;
        }
    }

    /// <summary>Parts of the picture may still show the last ones: after a flight, the next ones are finer.</summary>
    public bool areNew => _madeIn == Host.Current.frame - 1;

    /// <summary>A large town throws more shadows than fit into a frame.</summary>
    const float Budget = 10;                                // milliseconds

    /// <summary>Adds the shadows that may be seen now. True when all of them are there.</summary>
    bool DrawStill(List<Sight.Seen> models, SunView sun, Matrix4x4 eye, Vector3 toSun, float ground, float budget)
    {
        var start = Stopwatch.GetTimestamp();
        _still.Begin();
        _depth.Begin(sun.OnScreen(_ground));
        foreach (ref readonly var model in CollectionsMarshal.AsSpan(models))
        {
            if (model.Shadow != ShadowKind.Still || _drawn.Contains(PrintOf(model)) || !IsSeen(model, eye, toSun, ground)) continue;
            if (Stopwatch.GetElapsedTime(start).TotalMilliseconds > budget) return false;
            Draw(model, sun.Reach);
            _drawn.Add(PrintOf(model));
            if (model.IsTown) _drawnTown++;
        }
        return true;
    }

    /// <summary>Makes its textures ahead, one a call: a large one takes as long as a frame may. True once there is none left to make.</summary>
    /// <param name="hasMovers">Else one is enough.</param>
    public bool Prepare(int size, bool hasMovers = true)
    {
        if (size == _size) return !hasMovers || !_all.Fit(size);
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
        if (size == _size) return;
        (_size, _drawnFrom, _isDone) = (size, default, false);
        _still.Fit(size);
        _all.Fit(0);                                        // until something moves
    }

    static bool IsNear(in Sight.Seen model, Matrix4x4 view, float reach)
    {
        if (model.Radius < reach / 200) return false;       // an eyelid: few points of the map, and those of its face
        if (!model.IsThere || !model.throwsShadow) return false;
        var middle = Vector3.Transform(Vector3.Transform(model.Meshes.bounds.middle, model.Place), view);
        return MathF.Max(MathF.Abs(middle.X), MathF.Abs(middle.Y)) <= reach + model.Radius;
    }

    /// <summary>Finds out who throws which shadow. Those that move and that nobody sees are left out.</summary>
    /// <returns>
    /// A number that stands for all that moves, whether those that have been drawn are still there, and whether others are seen now.
    /// </returns>
    (long Moving, bool IsRight, bool HasMore) Sort(List<Sight.Seen> models, Matrix4x4 view, float reach, Matrix4x4 eye, Vector3 toSun, float ground, Vector3? figure)
    {
        const float Own = 2;                                // metres around the figure: it keeps its own shadow, however long it stands
        var (moving, there, town, hasMore) = (0L, 0, 0, false);
        foreach (ref var model in CollectionsMarshal.AsSpan(models))
        {
            model.Shadow = ShadowKind.None;
            if (!IsNear(model, view, reach)) continue;
            var print = PrintOf(model);
            if (model.IsStill && !IsAt(figure, model.Place.Translation, Own))
            {
                model.Shadow = ShadowKind.Still;
                if (_drawn.Contains(print))
                {
                    there++;
                    if (model.IsTown) town++;
                }
                else hasMore = hasMore || IsSeen(model, eye, toSun, ground);
            }
            else if (IsSeen(model, eye, toSun, ground))
            {
                model.Shadow = ShadowKind.Moving;
                moving += print;
            }
        }
        _isTownOther = town < _drawnTown;
        return (moving, there - town == _drawn.Count - _drawnTown, hasMore);
    }

    static long PrintOf(in Sight.Seen model) => (model.Which * 31L + (long)model.Meshes.look) * 2654435761L + model.MovedIn;

    static bool IsSeen(in Sight.Seen model, Matrix4x4 eye, Vector3 toSun, float ground)
        => Movers.IsShadowInSight(model.Meshes.bounds, model.Place, eye, toSun, ground);

    static bool IsAt(Vector3? figure, Vector3 place, float around) => figure is { } at && new Vector2(place.X - at.X, place.Z - at.Z).Length() < around;

    void Draw(in Sight.Seen model, float reach)
    {
        foreach (var loaded in model.Meshes.For(model.Radius / reach * 6).solid) _depth.Draw(loaded, model.Place);
    }
}

/// <summary>What kind of shadow something throws.</summary>
enum ShadowKind { None, Still, Moving }
