using System.Runtime.InteropServices;
using Streetlore;
using Streetlore.Server;

// streetlore [link]: plays. Without STREETLORE_API the world of this installation is served from here.
var device = new WindowDevice("Streetlore") { launchLink = args.FirstOrDefault() ?? "" };
var address = Environment.GetEnvironmentVariable("STREETLORE_API")?.Trim().TrimEnd('/');
if (address is { Length: > 0 } && !address.Contains("://")) address = "http://" + address;          // people write 192.168.1.20:5210
if (address is { Length: > 0 } && !(Downloads.IsUrl(address) && Uri.TryCreate(address, UriKind.Absolute, out _)))
    return Refuse($"{address} is no address of a server.");
// Another server would refuse the session of our own, and a guest has no other: each has a folder to itself.
if (address is { Length: > 0 }) device.dataFolder = Path.Combine(device.dataFolder, "servers", Uri.EscapeDataString(address));
var post = Path.Combine(device.dataFolder, "links");

using var host = new Host(device);
Task<GameServer>? starting = null;
// else the server alone would end, and leave the window behind
void End(PosixSignalContext signal) => signal.Cancel = host.wantsToQuit = true;
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
var isPlaying = false;
try
{
    OwnFiles.MakeFolder(device.dataFolder);
    using var links = LinkPost.Listen(post, link => host.Post(() => device.StartAgain(link)));
    // one game at a time: the running one comes to the front, and takes the link
    if (links is null && LinkPost.HandOver(post, device.launchLink)) return 0;
    if (address is null or "") starting = Task.Run(StartServer);
    var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
    TextKey.Offer(content);
    VideoPlayer.sorry = () => LocalizationService.Tr("video_needs_ffmpeg");
    Phone.Current = Phone.Current with { deviceId = device.id };
    var reading = Task.Run(() => content.Prepare(Game.FirstTemplates));         // the system needs about as long for its window
    if (!WindowDevice.CanWrite('a')) return Refuse("this computer has no fonts. Noto Sans CJK has every letter of the game.");
    var isSmooth = Environment.GetEnvironmentVariable("STREETLORE_SMOOTH") == "1";
    using var window = new Window(Canvas.Make(450, 800), 450, 800, "Streetlore", isSmooth);
    window.KeepPlace(Path.Combine(device.dataFolder, "window"));
    reading.Wait();
    Config.defaultApiUrl = starting?.GetAwaiter().GetResult().address ?? address!;
    Game.Open("SplashScreen");
    isPlaying = true;
    window.Run();
    return 0;
}
catch (NoDisplayException)
{
    Log.Warn("Streetlore opens a window, but there is no display here. On Linux it needs X11, which Wayland offers by Xwayland.");
    return 1;
}
catch (Exception failure) when (!isPlaying && failure.GetBaseException() is DllNotFoundException missing)
{
    var lines = missing.Message.Split('\n');                // most is advice for developers; one may name what a library of ours misses
    return Refuse(lines.Skip(1).FirstOrDefault(line => line.StartsWith("lib"), lines[0].Split(". ")[0]) + ".");
}
catch (Exception failure) when (!isPlaying)
{
    if (failure is not (IOException or UnauthorizedAccessException)) Log.Warn($"{failure}");
    return Refuse($"{failure.Message}\nIt keeps its things in {device.dataFolder}; STREETLORE_DATA names another folder.");
}
finally
{
    if (starting is not null) Task.WhenAny(starting).Wait();
    if (starting is { IsCompletedSuccessfully: true }) Task.Run(async () => await starting.Result.DisposeAsync()).Wait();
}

int Refuse(string reason)
{
    var words = $"Streetlore cannot begin: {reason}";
    Log.Warn(words);
    device.TellBeforeWindow(words);
    return 1;
}

async Task<GameServer> StartServer()
{
    var server = await GameServer.Start(new()
    {
        data = Path.Combine(device.dataFolder, "server"),
        port = ServerOptions.UsualPort,
        orAnyPort = true,
        appVersion = Phone.Current.appVersion,
        log = Log.Warn,
        post = letter => host.Post(() => LetterUI.Instance.Show(letter)),
    });
    _ = server.Prepare();
    return server;
}
