using Sentry;

namespace Streetlore;

/// <summary>Tells our own crash service what went wrong. Off while nobody has named its address.</summary>
public static class CrashReportService
{
    public static void Init()
    {
        if (Config.crashReportDsn == "" || SentrySdk.IsEnabled) return;
        SentrySdk.Init(options =>
        {
            options.Dsn = Config.crashReportDsn;
            options.Environment = Environment;
            options.Release = Common.GetAppVersion();
            options.AttachStacktrace = true;
            options.DiagnosticLevel = SentryLevel.Error;
            options.SetBeforeSend(BeforeSend);
        });
        Log.Failed += Report;                               // a failing frame is caught, so nothing else would hear of it
    }

    internal static string Environment => ApiService.apiUrl.Contains("pre-prod") ? "Pre prod" : "Prod";

    static void Report(string text, Exception? cause)
    {
        if (cause is null) SentrySdk.CaptureMessage(text, SentryLevel.Error);
        else SentrySdk.CaptureException(cause);
    }

    public static SentryEvent BeforeSend(SentryEvent report) => report;

    public static void ConfigureUser(string? id, string? displayID) => SetUser(new() { Id = id, Username = displayID });
    public static void Logout() => SetUser(new());
    static void SetUser(SentryUser user) { if (SentrySdk.IsEnabled) SentrySdk.ConfigureScope(scope => scope.User = user); }
}
