namespace Streetlore;

/// <summary>Sends points and claims one after the other; presses that come meanwhile travel together.</summary>
public sealed class NewSuperFansHomeUIAddPointsHelper
{
    public enum Type { AddPoints, ClaimRewards }

    public sealed class Request(Type type, string fanID, int points, Action<List<mReward>>? claimRewardsCallback)
    {
        public readonly Type type = type;
        public readonly string fanID = fanID;
        public int points = points;
        public readonly Action<List<mReward>>? claimRewardsCallback = claimRewardsCallback;
    }

    public readonly List<Request> requests = [];
    public bool callingApi { get; private set; }

    public void AddPoints(string fanID, int points)
    {
        if (requests.Find(request => request.type == Type.AddPoints && request.fanID == fanID) is { } waiting) waiting.points += points;
        else requests.Add(new(Type.AddPoints, fanID, points, null));
        CheckNext();
    }

    public void ClaimRewards(string fanID, Action<List<mReward>> callback)
    {
        requests.Add(new(Type.ClaimRewards, fanID, 0, callback));
        CheckNext();
    }

    public void CheckNext()
    {
        if (callingApi || requests.Count == 0) return;
        callingApi = true;
        var request = requests[0];
        requests.RemoveAt(0);
        if (request.type == Type.AddPoints) ViewModel.Instance.AddSuperFansPoints(request.fanID, request.points, Next, Next);
        else ViewModel.Instance.ClaimSuperFansPointsRewards(request.fanID, rewards =>
        {
            Next();
            request.claimRewardsCallback?.Invoke(rewards);
        }, Next);
    }

    /// <summary>Answered or refused: those that wait have their turn.</summary>
    void Next()
    {
        callingApi = false;
        CheckNext();
    }
}

/// <summary>Draws the particles of its object to a place, and tells of each that arrives.</summary>
public sealed class ParticleAttractorAdvanced : Behaviour
{
    /// <summary>Speeds and distances are told in a measure of its own: 35 of it are 782 canvas units.</summary>
    const float Unit = 782f / 35;

    public float suctionStrength = 0.1f, stopDistance = 0.1f, delayAbsorb = 0.5f;
    /// <summary>Where they fly; without any, straight up to the top of the screen.</summary>
    public CanvasRect? target;

    float timeCount;
    string? fanID;
    int toPoint;
    System.Numerics.Vector3 targetPosition;
    Particles ps = null!;

    /// <param name="fanID">Whose points they carry.</param>
    /// <param name="toPoint">How many there are with them.</param>
    public void SetToPoint(string? fanID, int toPoint) => (this.fanID, this.toPoint) = (fanID, toPoint);

    protected override void Enabled() => timeCount = 0;

    protected override void FirstFrame()
    {
        ps = owner.Get<Particles>()!;
        targetPosition = new(0.4f * Unit, Common.GetScreenSize().Y - Common.GetSafeAreaTopHeight(), 0);
        if (target is null) return;
        var way = (target.OnScreen(0.5f, 0.5f) - rect.OnScreen(0.5f, 0.5f)) / Canvas.Main!.pixelsPerUnit;
        targetPosition = new(way, 0);
    }

    protected override void LateFrame()
    {
        var seconds = Host.Current.delta;
        if (timeCount < delayAbsorb)
        {
            timeCount += seconds;
            return;
        }
        foreach (ref var particle in ps.alive)
        {
            var way = targetPosition - particle.position;
            var distance = way.Length();
            if (distance < stopDistance * Unit)
            {
                if (particle.remaining > 0 && NewSuperFansHomeUI.HasInstance)
                    NewSuperFansHomeUI.Instance.ShowCollideParticle(fanID, toPoint);
                particle.remaining = 0;
            }
            else particle.velocity += (way / distance * suctionStrength * Unit - particle.velocity) * Math.Clamp(2 * seconds, 0, 1);
        }
    }
}
