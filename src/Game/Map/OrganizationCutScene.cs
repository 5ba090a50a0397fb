using System.Numerics;

namespace Streetlore;

/// <summary>Says that the moment of a timeline has come; its cue calls <see cref="Raise"/>.</summary>
public sealed class TimelineSignal : Behaviour
{
    public event Action? Raised;
    public void Raise() => Raised?.Invoke();
}

/// <summary>A short scene of whoever has set up an adventure, drawn over the map by a camera of its own.</summary>
public sealed class OrganizationCutSceneHandler : Behaviour
{
    public const string Default = "DefaultOrganizationCutScene";

    public TimelineSignal? signal;
    Timeline? _timeLineDirector;
    Camera? _camera;
    bool _playing;

    public bool isPlaying => _playing;

    /// <summary>Whether there is something to play; otherwise it goes at once.</summary>
    public bool Setup()
    {
        (_camera, _timeLineDirector) = (owner.FirstWithin<Camera>(), owner.Get<Timeline>());
        if (_camera is not null && Camera.Main is { } main)
        {
            Fill(_camera);
            main.stack.Add(_camera);
        }
        _playing = signal is not null && _timeLineDirector is not null;
        if (_playing) signal!.Raised += OnCutSceneComplete;
        else owner.Destroy();
        return _playing;
    }

    /// <summary>In a wide window one looks at the gate from nearer by, and a little up, so that nobody sees that it stands on air.</summary>
    static void Fill(Camera eye)
    {
        const float GateFills = 0.95f;                      // a window so many times as wide as high
        const float Ground = 9.5f;                          // degrees below the horizon: further down it ends
        var nearer = Device.Current.window.X / Device.Current.window.Y / GateFills;
        if (nearer <= 1) return;
        eye.fov = float.RadiansToDegrees(2 * MathF.Atan(MathF.Tan(float.DegreesToRadians(eye.fov) / 2) / nearer));
        eye.owner.angles -= new Vector3(MathF.Max(0, eye.fov / 2 - Ground), 0, 0);
    }

    public void OnCutSceneComplete()
    {
        _playing = false;
        if (_camera is not null) Camera.Main?.stack.Remove(_camera);
    }

    protected override void Destroyed() => OnCutSceneComplete();
}
