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

/// <summary>Addresses and identifiers of the services behind the game. Settings of the environment stand over the built-in ones.</summary>
public static class Config
{
    internal static string Setting(string name, string otherwise) => Environment.GetEnvironmentVariable(name) is { Length: > 0 } set ? set : otherwise;

    public static readonly string crashReportDsn = Setting("STREETLORE_CRASH_REPORTS", "");
    /// <summary>What links that open the game begin with.</summary>
    public static readonly string ownLinks = Setting("STREETLORE_LINKS", "https://streetlore.example/");
    public static readonly string aosStoreUrl = Setting("STREETLORE_STORE_AOS", "https://streetlore.example/android");
    public static readonly string iosStoreUrl = Setting("STREETLORE_STORE_IOS", "https://streetlore.example/ios");
    public const Env env = Env.prod;
    /// <summary>The local server, which the program sets when it has started it, unless another one is named.</summary>
    public static string defaultApiUrl = Setting("STREETLORE_API", "http://127.0.0.1:5210");
    public static readonly string googleWebClientId = Setting("STREETLORE_SIGN_IN_ID", "streetlore-desktop");
    /// <summary>Shared with the server, which asks for it when a wallet is linked.</summary>
    public static readonly string walletWord = Setting("STREETLORE_WALLET_WORD", "paper-boat");
    public const string googleIosClientId = "streetlore-ios";
}

public enum Env { dev, uat, prod }

/// <summary>The address of the rehearsal before a release.</summary>
public static class VogEp
{
    public static readonly string apiUrl = Config.Setting("STREETLORE_REHEARSAL_API", "http://127.0.0.1:5211");
}

[Record]
public sealed record VogDate
{
    public int year = 2023, month = 1, day = 1, hour, minute;

    public string GetJsonFormat() => $"{year:0000}-{month:00}-{day:00}T{hour:00}:{minute:00}:00";
    public VogDate Copy() => new(this);
}

[Record]
public sealed record LocalizedText
{
    public string zh = "", en = "", cn = "";
}
