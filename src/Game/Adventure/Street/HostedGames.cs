namespace Streetlore;

/// <summary>A part of a prop that is a game of a playground.</summary>
public abstract class PropPartGame : PropPartMonoComponent
{
    public EntertainmentElement Entertainment = null!;
    public override void Setup(cPropPart partComponent) => Entertainment.Setup(0, 0);
    public override void OnUpdate(float deltaTime) { }
}

/// <summary>Hosts the boiler.</summary>
public sealed class PressureGaugeSystem : PropPartGame;

/// <summary>Hosts the morning exercise.</summary>
public sealed class Pravinel_System : PropPartGame;
