namespace Streetlore;

/// <summary>Numbers and kinds that the whole game shares.</summary>
public static class GameDefine
{
    /// <summary>The fixed step of the game logic, in seconds.</summary>
    public const float logicTime = 0.05f;
    public const float sendMessageTime = 0.08f, serverTime = 0.08f;
    public const int startWait = 1;
    public const int pixelPerUnit = 100, referenceScreenWidth = 750, referenceScreenHeight = 1334;
    public const float referenceCameraSize = 6.67f, worldWidth = 7.5f;
    /// <summary>The charge of one power level while an item is held back for a throw or shot.</summary>
    public const int powerLevelAmount = 1000;
    public const int actionConsumeEnergy = 100, energyPerSpeed = 20, hungryReduceAmountPerSecond = 1;

    public enum Check { equal, lte, lt, gt, gte }
    public enum ObjectType { Player, Minion, Monster, Prop, PropPart }
    public enum Element { Qim, Water, Fire, Earth, Ice, Electricity, Wood, Metal, Light, Dark, Soul, Love, Time, Mind }
    public enum EyeRotateMode { Lock, GyroMotion, GyroDelta, DragRotate }
}

public static class BattleDefine
{
    public const float BulletFlyDistance = 25;
    /// <summary>The side a unit fights for.</summary>
    public enum Group { Player, Minion, Monster, Building, ThirdParty, FourthParty, FifthParty, SixthParty, SeventhParty, Boss }
}
