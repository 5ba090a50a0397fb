using System.Numerics;

namespace Streetlore;

/// <summary>Makes of what the phone's sensor says the angles of a view through the phone.</summary>
public sealed class GyroManager : SingletonBehaviourNoDestroy<GyroManager>
{
    /// <summary>Half a turn: the view looks out of the back of the phone.</summary>
    static readonly Quaternion _calRotation = Quaternion.Normalize(new(0, 0, 180, 0));

    Attitude _gyro = null!;
    bool _gyroActive;
    SceneObject _gyroTracer = null!;

    public override void Initialise()
    {
        _gyroTracer = new("", new SceneObject("Gyro Manager", owner) { angles = new(90, 0, -90) });
        EnableGyro();
    }

    /// <summary>In degrees, each from 0 to 360. A phone without a sensor looks at the floor.</summary>
    public Vector3 gyroRotation
    {
        get
        {
            if (!_gyroActive) EnableGyro();
            if (_gyroActive) _gyroTracer.rotation = _gyro.rotation * _calRotation;
            static float Turn(float angle) => (angle + 360) % 360;
            var angles = SceneObject.Angles(_gyroTracer.worldRotation);
            return new(Turn(angles.X), Turn(angles.Y), Turn(angles.Z));
        }
    }

    public void EnableGyro()
    {
        if (_gyroActive || !Device.Current.attitude.isSupported) return;
        _gyro = Device.Current.attitude;
        Switch(true);
    }

    public void DisableGyro() { if (_gyroActive) Switch(false); }

    void Switch(bool on)
    {
        _gyro.Switch(on);
        _gyroActive = _gyro.isOn;
    }
}
