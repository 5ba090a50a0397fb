namespace Streetlore;

/// <summary>The toy house: furniture without number, on a floor that only this device knows. Here its parts find each other.</summary>
public sealed class InHomeManager : Behaviour
{
    public static InHomeManager? instance { get; private set; }

    public InHomeSetupManager inHomeSetupManager = null!;
    public InHomeCharactorManager inHomeCharactorManager = null!;
    public InHomeControl inHomeControl = null!;
    /// <summary>Lies on the canvas, and comes to it by itself.</summary>
    public InHomeGroup inHomeGroup { get; set; } = null!;

    protected override void Created() => instance = this;
    protected override void Destroyed() { if (instance == this) instance = null; }

    protected override void FirstFrame()
    {
        SoundManager.PlayBgm(SoundManager.BgmType.EmotionalJourney);
        inHomeCharactorManager.Init();
        inHomeControl.Init();
        inHomeSetupManager.Init();
        inHomeGroup.Init();
    }
}
