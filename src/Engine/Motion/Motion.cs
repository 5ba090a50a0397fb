/*
 * Turns a clip into courses, each moving one lever through its pieces, and decides when one clip
 * gives way to another. Building a Motion fills the courses from its tracks and adds missing
 * levers to the given list. Course.Show then writes the value for a time, starting from or
 * blending with the lever's start, which must be set before. A Step parses a way's conditions
 * once; IsOpen tests them without changing anything, and Take uses up the triggers afterwards.
 */
using System.Globalization;
using System.Numerics;
using SkiaSharp;

namespace Engine;

/// <summary>A clip made ready for the parts of one object.</summary>
sealed class Motion
{
    public readonly Clip clip;
    public readonly List<Course> courses = [];

    public Motion(Clip clip, List<Lever> levers, SceneObject owner)
    {
        this.clip = clip;
        foreach (var track in clip.tracks)
        {
            var target = track.target ?? owner;
            var isEmpty = track.active is null;
            Add(Property.Position, Wide(track.from), Wide(track.to));
            Add(Property.Angles, Wide(track.rotFrom), Wide(track.rotTo));
            Add(Property.Scale, Wide(track.scaleFrom), Wide(track.scaleTo));
            Add(Property.Tint, Wide(track.tintFrom), Wide(track.tintTo));
            Add(Property.Shine, Wide(track.shineFrom), Wide(track.shineTo));
            Add(Property.Alpha, Wide(track.alphaFrom), Wide(track.alphaTo));
            if (track.active is { } on) Piece(Property.Active, null, new(on ? 1 : 0, 0, 0, 0));
            if (!isEmpty) continue;
            // Only these three go back to rest; tint, shine and alpha are left alone.
            Piece(Property.Position, null, null);
            Piece(Property.Angles, null, null);
            Piece(Property.Scale, null, null);

            void Add(Property property, Vector4? from, Vector4? to)
            {
                if (from is null && to is null) return;
                isEmpty = false;
                Piece(property, from, to);
            }

            void Piece(Property property, Vector4? from, Vector4? to)
            {
                // Motions built with the same list share a lever, so its rest stays that of the
                // first reading.
                var lever = levers.Find(lever => lever.target == target && lever.property == property);
                if (lever is null) levers.Add(lever = new(target, property));
                var course = courses.Find(course => course.lever == lever);
                if (course is null) courses.Add(course = new(lever));
                // In a clip of 2 seconds, a track at 0.5 without a length lasts 1.5; switching on
                // or off takes no time.
                var seconds = property == Property.Active ? 0 : track.seconds > 0 ? track.seconds : MathF.Max(0, clip.seconds - track.at);
                course.pieces.Add(new(track.at, seconds, track.ease ?? clip.ease, from, to ?? lever.rest));
            }
        }
    }

    static Vector4? Wide(Vector3? v) => v is { } known ? new(known, 0) : null;
    static Vector4? Wide(float? v) => v is { } known ? new(known, 0, 0, 0) : null;
    static Vector4? Wide(SKColor? v) => v is { } known ? Lever.Split(known) : null;
}

/// <summary>All that a clip does with one lever, piece after piece.</summary>
sealed class Course(Lever of)
{
    public readonly record struct Piece(float At, float Seconds, Ease Ease, Vector4? From, Vector4 To);

    public readonly Lever lever = of;
    /// <summary>
    /// In rising order of time, as the tracks list them; Show relies on it when it searches from
    /// the back.
    /// </summary>
    public readonly List<Piece> pieces = [];

    public Vector4 End => pieces[^1].To;

    public void Show(float time, float weight)
    {
        // The last piece that has begun counts, even when it is over. With pieces of 1 second at 0
        // and 2, time 1.5 holds the first one's To, and 2.5 is half way through the second.
        var i = pieces.Count - 1;
        while (i >= 0 && pieces[i].At > time) i--;
        if (i < 0) return;                                  // its time has not come
        var piece = pieces[i];
        var from = piece.From ?? (i > 0 ? pieces[i - 1].To : lever.start);
        var t = piece.Seconds > 0 ? MathF.Min(1, (time - piece.At) / piece.Seconds) : 1;
        var value = t >= 1 ? piece.To : from + (piece.To - from) * piece.Ease.Shape(t);
        // Blends from the fixed start, not from the current value, so repeated frames do not add
        // up.
        lever.value = weight < 1 ? Vector4.Lerp(lever.start, value, weight) : value;
    }
}

/// <summary>A way with its conditions taken apart.</summary>
sealed class Step
{
    readonly record struct Condition(string Name, bool Not, char Sign, float Value);

    readonly List<Condition> _conditions = [];
    readonly bool _onlyTriggers, _atEnd;
    public readonly Motion? from;
    public readonly Motion to;
    public readonly float blend;

    /// <param name="onlyTriggers">A number of the same name does not count.</param>
    public Step(Way way, List<Motion> motions, bool onlyTriggers)
    {
        (_onlyTriggers, _atEnd) = (onlyTriggers, way.atEnd || way.when == "");
        from = motions.Find(motion => motion.clip.Is(way.from));
        to = motions.Find(motion => motion.clip.Is(way.to))!;
        blend = way.blend ?? to.clip.blend;
        foreach (var part in way.when.Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            var text = part.TrimStart('!', ' ');
            var sign = text.IndexOfAny(['=', '<', '>']);
            // "SkillId = 2" becomes SkillId, '=' and 2. "!Move" becomes Move with Not set; its
            // sign '!' only asks whether the number differs from 0.
            _conditions.Add(sign < 0 ? new(text, part[0] == '!', '!', 0)
                : new(text[..sign].Trim(), part[0] == '!', text[sign], float.Parse(text[(sign + 1)..], CultureInfo.InvariantCulture)));
        }
    }

    public bool IsOpen(Dictionary<string, float> values, HashSet<string> triggers, bool isOver)
    {
        if (_atEnd && !isOver) return false;
        foreach (var (name, not, sign, wanted) in _conditions)
        {
            var value = values.GetValueOrDefault(name);
            var holds = sign switch { '=' => value == wanted, '<' => value < wanted, '>' => value > wanted, _ => value != 0 };
            // Fails when the result equals Not. An unknown name reads as 0, so "!Move" holds
            // without a Move.
            if (holds == not || _onlyTriggers && !triggers.Contains(name)) return false;
        }
        return true;
    }

    /// <summary>Uses up the triggers that opened it. False when there were none.</summary>
    public bool Take(Dictionary<string, float> values, HashSet<string> triggers)
    {
        var took = false;
        foreach (var condition in _conditions)
        {
            // Negated conditions use up nothing, and a number that is no waiting trigger keeps its
            // value.
            if (condition.Not || !triggers.Remove(condition.Name)) continue;
            values[condition.Name] = 0;
            took = true;
        }
        return took;
    }
}
