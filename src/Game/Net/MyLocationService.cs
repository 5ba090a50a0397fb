using System.Numerics;

namespace Streetlore;

/// <summary>
/// Where the player is. There is no receiver in a desktop: the arrow keys walk, Shift runs, and the start point is a
/// setting ("latitude,longitude"; "none" means that no position can be found).
/// </summary>
public sealed class MyLocationService : SingletonBehaviourNoDestroy<MyLocationService>
{
    public enum Status { Stopped, Initializing, Running, Failed }

    public const double MetresPerDegree = 111_300;
    const float WalkSpeed = 6, RunSpeed = 24, SecondsToFix = 0.2f;

    static readonly string Start = Environment.GetEnvironmentVariable("STREETLORE_POSITION") is { Length: > 0 } set ? set : "22.28795,114.16285";

    double _latitude, _longitude;
    float _since;

    public static Status status { get; private set; }
    public static bool IsReady => status == Status.Running;
    public static float Latitude => HasInstance ? (float)Instance._latitude : 0;
    public static float Longitude => HasInstance ? (float)Instance._longitude : 0;
    /// <summary>The same, finer than the wire carries it.</summary>
    public static (double latitude, double longitude) position => HasInstance ? (Instance._latitude, Instance._longitude) : default;

    public override void Initialise() => status = Status.Stopped;

    /// <summary>Looks for the player, also again after it has failed.</summary>
    public static void StartService()
    {
        if (!HasInstance || status is Status.Running or Status.Initializing) return;
        (status, Instance._since) = (Status.Initializing, 0);
    }

    public static void MoveTo(double latitude, double longitude)
    {
        if (!HasInstance) return;
        (Instance._latitude, Instance._longitude) = (latitude, longitude);
        status = Status.Running;
    }

    protected override void Frame()
    {
        if (status == Status.Initializing && (_since += Host.Current.delta) >= SecondsToFix) FindStart();
        if (status == Status.Running) Walk();
    }

    void FindStart()
    {
        var parts = Start.Split(',');
        if (parts.Length == 2 && double.TryParse(parts[0], System.Globalization.CultureInfo.InvariantCulture, out var latitude)
            && double.TryParse(parts[1], System.Globalization.CultureInfo.InvariantCulture, out var longitude)) MoveTo(latitude, longitude);
        else status = Status.Failed;
    }

    /// <summary>Which way "up" walks: the map turns it with its camera.</summary>
    public static float heading;

    void Walk()
    {
        var keys = Host.Current.keyboard;
        int Way(Key plus, Key minus) => (keys.IsDown(plus) ? 1 : 0) - (keys.IsDown(minus) ? 1 : 0);
        var way = new Vector3(Way(Key.Right, Key.Left), 0, Way(Key.Up, Key.Down));
        if (way == Vector3.Zero) return;
        way = Vector3.Transform(Vector3.Normalize(way), SceneObject.Turn(new(0, heading, 0))) * (keys.IsDown(Key.Shift) ? RunSpeed : WalkSpeed) * Host.Current.delta;
        _latitude += way.Z / MetresPerDegree;
        _longitude += way.X / (MetresPerDegree * Math.Cos(_latitude * Math.PI / 180));
    }
}
