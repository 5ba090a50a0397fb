namespace Engine;

/// <summary>
/// What templates may name that did not come with the client. They are content, not code: they can build, show and move
/// things, but call nothing that the game has not put on this list.
/// </summary>
public sealed class Guests
{
    readonly Dictionary<Type, string[]> _allowed = [];

    public static Guests Default { get; } = new Guests().Allow<Animator>().Allow<AudioSource>().Allow<Body>().Allow<Button>().Allow<Collider>()
        .Allow<Colors>().Allow<Lamp>().Allow<Material>().Allow<Portrait>().Allow<Spin>()
        .Allow<BlobShadow>().Allow<FaceCamera>().Allow<Particles>().Allow<Ribbon>().Allow<Skeleton>().Allow<Trail>()
        .Allow<PathFollower>().Allow<Spline>().Allow<SplineFollower>().Allow<Timeline>().Allow<TriggerCalls>();

    /// <summary>Lets them use a behaviour, and call what it offers: everything, or only these methods.</summary>
    public Guests Allow<T>(params string[] calls) where T : Behaviour => Allow(typeof(T), calls);

    public Guests Allow(Type behaviour, params string[] calls)
    {
        _allowed[behaviour] = calls;
        return this;
    }

    /// <summary>What elements of ours bring along is free.</summary>
    public bool MayUse(Type behaviour)
        => _allowed.ContainsKey(behaviour) || behaviour.Assembly == typeof(Guests).Assembly && Vocabulary.ElementOf(behaviour) is not null;

    public bool MayCall(object target, string method)
        => target is SceneObject || _allowed.TryGetValue(target.GetType(), out var calls) && (calls.Length == 0 || calls.Contains(method));
}
