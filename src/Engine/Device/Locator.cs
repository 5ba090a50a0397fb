using System.Globalization;
using System.Numerics;

namespace Engine;

public enum LocatorStatus { Stopped, Initializing, Running, Failed }

/// <summary>
/// Where the player is. Nobody carries a desktop through the streets, so keys walk, Shift runs, and the figure goes where one points.
/// </summary>
public sealed class Locator
{
    public const double MetresPerDegree = 111_320;
    /// <summary>So far north and south there are maps. At the poles they would be endless.</summary>
    public const double MostLatitude = 85;
    const float WalkSpeed = 12, RunSpeed = 20, SecondsToFix = 0.1f;

    float _since;

    public LocatorStatus status { get; private set; }
    /// <summary>The player's own switch for the whole device.</summary>
    public bool isSwitchedOn { get; set; } = true;
    public double latitude { get; private set; }
    public double longitude { get; private set; }

    /// <summary>Where the first fix will be; none means that no position can be found.</summary>
    public (double Latitude, double Longitude)? start { get; set; } = (22.28795, 114.16301);
    /// <summary>
    /// Takes the first fix from a setting: "latitude,longitude", or "none" for a place without reception. What lies nowhere on earth,
    /// such as two numbers the wrong way round, changes nothing.
    /// </summary>
    public void SetStart(string? setting)
    {
        if (setting == "none") start = null;
        else if (setting?.Split(',') is [var north, var east] && double.TryParse(north, CultureInfo.InvariantCulture, out var latitude)
            && double.TryParse(east, CultureInfo.InvariantCulture, out var longitude)
            && Math.Abs(latitude) <= 90 && Math.Abs(longitude) <= 180) start = (latitude, longitude);
    }

    /// <summary>Keys walk. Switch it off where nobody would see it.</summary>
    public bool hasKeys { get; set; } = true;

    /// <summary>The way that "up" walks, in degrees from north: a map turns it with its camera.</summary>
    public float heading { get; set; }

    public void Start()
    {
        if (!isSwitchedOn || status is LocatorStatus.Running or LocatorStatus.Initializing) return;
        (status, _since) = (LocatorStatus.Initializing, 0);
    }

    public void Stop() => status = LocatorStatus.Stopped;

    public void MoveTo(double toLatitude, double toLongitude)
        => (latitude, longitude, status) = (Math.Clamp(toLatitude, -MostLatitude, MostLatitude), toLongitude, LocatorStatus.Running);

    /// <summary>So many metres to the east and north.</summary>
    public void Walk(float east, float north)
        => MoveTo(latitude + north / MetresPerDegree, longitude + east / (MetresPerDegree * Math.Cos(latitude * Math.PI / 180)));

    readonly Queue<(double Latitude, double Longitude)> _way = [];

    /// <summary>From one corner to the next, unless a key leads another way.</summary>
    public void GoTo(params IEnumerable<(double Latitude, double Longitude)> corners)
    {
        Stay();
        foreach (var corner in corners) _way.Enqueue(corner);
    }

    public void Stay() => _way.Clear();

    void Approach((double Latitude, double Longitude) goal, float step)
    {
        var north = (goal.Latitude - latitude) * MetresPerDegree;
        var east = (goal.Longitude - longitude) * MetresPerDegree * Math.Cos(latitude * Math.PI / 180);
        var rest = Math.Sqrt(north * north + east * east);
        if (rest > step) Walk((float)(east / rest * step), (float)(north / rest * step));
        else _way.TryDequeue(out _);
    }

    internal void Step(Keyboard keyboard, float seconds)
    {
        if (status == LocatorStatus.Initializing && (_since += seconds) >= SecondsToFix)
        {
            if (start is { } fix) MoveTo(fix.Latitude, fix.Longitude);
            else status = LocatorStatus.Failed;
        }
        if (status != LocatorStatus.Running) return;
        int Is(Key arrow, Key letter) => hasKeys && (keyboard.IsDown(arrow) || keyboard.IsDown(letter)) ? 1 : 0;
        var way = new Vector3(Is(Key.Right, Key.D) - Is(Key.Left, Key.A), 0, Is(Key.Up, Key.W) - Is(Key.Down, Key.S));
        if (way == Vector3.Zero)
        {
            if (_way.TryPeek(out var goal)) Approach(goal, WalkSpeed * seconds);
            return;
        }
        Stay();
        var step = (keyboard.IsDown(Key.Shift) ? RunSpeed : WalkSpeed) * seconds;
        way = Vector3.Transform(Vector3.Normalize(way), SceneObject.Turn(new(0, heading, 0))) * step;
        Walk(way.X, way.Z);
    }
}

/// <summary>The sensor that tells how the phone is held. It starts upright; the right mouse button turns the phone.</summary>
public sealed class Attitude
{
    const float DegreesPerPixel = 0.25f;

    static readonly Quaternion OnTable = SceneObject.Turn(new(90, 0, -90)), Facing = new(0, 0, 1, 0);

    /// <summary>Cheap phones have none.</summary>
    public bool isSupported { get; set; } = true;
    public bool isOn { get; private set; }

    /// <summary>Where the back of the phone looks. Positive looks down.</summary>
    public float pitch { get; set => field = Math.Clamp(value, -89, 89); }
    /// <summary>Positive turns right.</summary>
    public float yaw { get; set; }
    public float roll { get; set; }

    /// <summary>As the sensor says it: it counts from a phone that lies flat on a table.</summary>
    public Quaternion rotation => Quaternion.Inverse(OnTable) * SceneObject.Turn(new(pitch, yaw, roll)) * Quaternion.Inverse(Facing);

    public void Switch(bool on) => isOn = on && isSupported;

    public void Drag(Vector2 pixels)
    {
        yaw = (yaw + pixels.X * DegreesPerPixel) % 360;
        pitch -= pixels.Y * DegreesPerPixel;
    }
}
