namespace Streetlore;

/// <summary>Addresses and identifiers of the services behind the game. Settings of the environment stand over the built-in ones.</summary>
public static class Config
{
    internal static string Setting(string name, string otherwise)
        => Environment.GetEnvironmentVariable(name) is { Length: > 0 } set ? set : otherwise;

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
