/*
 * Describes the envelope around server replies and the version data that tells an app which server
 * and catalog to use. The result of a reply stays raw JSON, for the caller to parse into the type
 * it expects. Where values differ between Android and iOS, small getters choose by Phone.Current.
 */
namespace Streetlore;

/// <summary>What every reply of the server comes in.</summary>
public sealed class mApiResponse : mRecord<mApiResponse>
{
    public bool success;
    public string? message_name;
    public mLocaleText message = null!;
    /// <summary>A list or an object; none when the reply has no such key.</summary>
    [Own] public object? result;
    [WhenSet, ObjectOnly] public mVersion? version;
    [WhenSet, ObjectOnly] public mMaint? maint;

    protected override void Parsed(JsonObject dict)
    {
        // A list is kept as it is, and anything else is read as an object. The cast to object
        // gives the two sides of ?? a common type.
        if (dict.TryGetValue("result", out var value)) result = value as JsonList ?? (object)dict.Get<JsonObject>("result");
    }
}

/// <summary>The game data that the server publishes now, and the oldest apps it still talks to.</summary>
public sealed class mVersion : mRecord<mVersion>
{
    public string? gameDataVersion;
    public string? appVersionIOS;
    public string? appVersionAOS;

    public string? GetVersion() => Phone.Current.isAndroid ? appVersionAOS : appVersionIOS;
    /// <summary>
    /// Hides the inherited Parse so that null stays null instead of becoming a record. The base has
    /// to be named in the call, because a bare Parse(dict) would call this method again without
    /// end.
    /// </summary>
    public static new mVersion? Parse(JsonObject? dict) => dict is null ? null : mRecord<mVersion>.Parse(dict);
}

public sealed class mMaint : mRecord<mMaint>
{
    public bool maintCheck;
    [Required] public mLocaleText message = null!;

    public static new mMaint? Parse(JsonObject? dict) => dict is null ? null : mRecord<mMaint>.Parse(dict);
}

/// <summary>Which server and which catalog an app of this version uses.</summary>
public sealed class mAppVersionData : mRecord<mAppVersionData>
{
    [Own] public mAppVersion? currentVersion;
    [Required] public mVersionGlobleData globle = null!;

    protected override void Parsed(JsonObject dict)
    {
        // The app's own version is the key, so a version the server does not list leaves
        // currentVersion null.
        if (dict.TryGetValue(Phone.Current.appVersion, out var value)) currentVersion = new mAppVersion().Parse(value.AsDictionary());
    }

    public sealed class mAppVersion : mNewBaseModel<mAppVersion>
    {
        public mVersionData? ios, android;
        public mVersionData? GetVersionData() => Phone.Current.isAndroid ? android : ios;

        public sealed class mVersionData : mNewBaseModel<mVersionData>
        {
            public string? env;
            public string? catalog;
        }
    }

    public sealed class mVersionGlobleData : mNewBaseModel<mVersionGlobleData>
    {
        public AppUrls? apiUrls;
        public mPlatformString? catalogUrls;

        public sealed class AppUrls : mNewBaseModel<AppUrls>
        {
            public string? dev, uat, preProd, prod;
            /// <summary>
            /// Names must match exactly, including case: "preProd" finds an address, while
            /// "preprod" and null give null.
            /// </summary>
            public string? GetApiUrl(string? env)
                => env switch { "dev" => dev, "uat" => uat, "preProd" => preProd, "prod" => prod, _ => null };
        }
    }
}

public sealed class mPlatformString : mNewBaseModel<mPlatformString>
{
    public string? ios, android;
    public string? GetValue() => Phone.Current.isAndroid ? android : ios;
}

public sealed class mServerTime : mRecord<mServerTime>
{
    public string? now;
}
