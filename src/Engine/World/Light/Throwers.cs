using System.Numerics;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What kind of shadow something throws.</summary>
enum ShadowKind { None, Still, Moving }

/// <summary>What has yet to be drawn of the shadows that stand still: all, once one is there that should have gone.</summary>
enum Missing { None, Some, All }

/// <summary>The way of shadows to the floor, and who looks there.</summary>
/// <param name="Eye">The way from the world to the picture.</param>
readonly record struct Fall(Vector3 ToSun, float Floor, Matrix4x4 Eye)
{
    public bool IsSeen(in Sight.Seen model) => Movers.IsShadowInSight(model.Meshes.bounds, model.Place, Eye, ToSun, Floor);
}

/// <summary>Finds out who throws which shadow, and whether those that have been drawn are still right.</summary>
/// <param name="isPatient">
/// Pieces of the town that have been made anew keep their old shadows for some frames. Where the processor draws, a flight down begins
/// with that, and has enough to do.
/// </param>
sealed class Throwers(bool isPatient)
{
    const int Patience = 10;                                // frames

    /// <summary>Those whose shadows are on the map, and those on the last one.</summary>
    HashSet<long> _drawn = [], _last = [];
    /// <summary>So many of those on the map are pieces of the town.</summary>
    int _town;
    SunView _from;
    int? _oldSince;

    public bool areOld => _oldSince is not null;

    /// <summary>It is time: they will be right again when all of the picture is drawn anew.</summary>
    public bool areLate => Host.Current.frame - _oldSince is < 0 or >= Patience;

    /// <summary>Notes on each model which shadow it throws. Those that move and that nobody sees are left out.</summary>
    /// <param name="figure">Keeps its own shadow, however long it stands.</param>
    /// <param name="isOpen">The map is not whole, or nobody sees it: what has changed of the town is left on it for now.</param>
    /// <returns>A number that stands for all that moves, and what is missing of the rest.</returns>
    public (long Moving, Missing Still) Sort(List<Sight.Seen> models, SunView sun, Vector3 ground, in Fall fall, Vector3? figure, bool isOpen)
    {
        const float Own = 2;                                // metres around the figure
        var (view, moving, things, town, hasMore) = (sun.From(ground), 0L, 0, 0, false);
        foreach (ref var model in CollectionsMarshal.AsSpan(models))
        {
            model.Shadow = ShadowKind.None;
            if (!IsNear(model, view, sun.Reach)) continue;
            if (model.IsStill && !IsAt(figure, model.Place.Translation, Own))
            {
                model.Shadow = ShadowKind.Still;
                if (!_drawn.Contains(PrintOf(model))) hasMore = hasMore || fall.IsSeen(model);
                else if (model.IsTown) town++;
                else things++;
            }
            else if (fall.IsSeen(model))
            {
                model.Shadow = ShadowKind.Moving;
                moving += PrintOf(model);
            }
        }
        var isRight = sun == _from && things == _drawn.Count - _town;
        var isTownOld = town < _town && !isOpen;
        _oldSince = isRight && isTownOld && isPatient ? _oldSince ?? Host.Current.frame : null;
        if (!isRight || isTownOld && (!isPatient || areLate)) return (moving, Missing.All);
        return (moving, hasMore && !isTownOld ? Missing.Some : Missing.None);
    }

    /// <summary>Its shadow may be seen, and is not there.</summary>
    public bool Lacks(in Sight.Seen model, in Fall fall) => model.Shadow == ShadowKind.Still && !_drawn.Contains(PrintOf(model)) && fall.IsSeen(model);

    public void Note(in Sight.Seen model)
    {
        _drawn.Add(PrintOf(model));
        if (model.IsTown) _town++;
    }

    /// <summary>Another map begins.</summary>
    /// <param name="wasWhole">One may see the last one until this one is, too.</param>
    public void Begin(SunView sun, bool wasWhole)
    {
        if (wasWhole) (_drawn, _last) = (_last, _drawn);
        _drawn.Clear();
        (_from, _town, _oldSince) = (sun, 0, null);
    }

    /// <summary>It is a piece of the town that is not on the map as it is now.</summary>
    public bool IsNew(in Sight.Seen model, bool onLast) => model.IsTown && model.throwsShadow && !(onLast ? _last : _drawn).Contains(PrintOf(model));

    static long PrintOf(in Sight.Seen model) => (model.Which * 31L + (long)model.Meshes.look) * 2654435761L + model.MovedIn;

    static bool IsNear(in Sight.Seen model, Matrix4x4 view, float reach)
    {
        if (model.Radius < reach / 200) return false;       // an eyelid: few points of the map, and those of its face
        if (!model.IsThere || !model.throwsShadow) return false;
        var middle = Vector3.Transform(Vector3.Transform(model.Meshes.bounds.middle, model.Place), view);
        return MathF.Max(MathF.Abs(middle.X), MathF.Abs(middle.Y)) <= reach + model.Radius;
    }

    static bool IsAt(Vector3? figure, Vector3 place, float around) => figure is { } at && new Vector2(place.X - at.X, place.Z - at.Z).Length() < around;
}
