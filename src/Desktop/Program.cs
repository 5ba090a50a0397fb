using System.Runtime.InteropServices;
using Streetlore;
using Streetlore.Server;

// streetlore [link]: plays. Without STREETLORE_API the world of this installation is served from here.
var device = new WindowDevice("Streetlore") { launchLink = args.FirstOrDefault() ?? "" };
var post = Path.Combine(device.dataFolder, "links");
if (device.launchLink != "" && LinkPost.HandOver(post, device.launchLink)) return 0;      // the running game takes it

var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
TextKey.Offer(content);
VideoPlayer.sorry = () => LocalizationService.Tr("video_needs_ffmpeg");
Phone.Current = Phone.Current with { deviceId = device.id };

using var host = new Host(device);
var address = Environment.GetEnvironmentVariable("STREETLORE_API");
var starting = address is { Length: > 0 } ? null : Task.Run(StartServer);
void End(PosixSignalContext signal) => signal.Cancel = host.wantsToQuit = true;         // the server alone would end, and leave the window behind
using var interrupted = PosixSignalRegistration.Create(PosixSignal.SIGINT, End);
using var terminated = PosixSignalRegistration.Create(PosixSignal.SIGTERM, End);
try
{
    var reading = Task.Run(() => content.Prepare(Game.FirstTemplates));         // the system needs about as long for its window
    using var window = new Window(Canvas.Make(450, 800), 450, 800, "Streetlore", smooth: Environment.GetEnvironmentVariable("STREETLORE_SMOOTH") == "1");
    window.KeepPlace(Path.Combine(device.dataFolder, "window"));
    reading.Wait();
    Config.defaultApiUrl = starting?.Result.address ?? address!;
    using var links = LinkPost.Listen(post, link => host.Post(() => device.ReceiveLink(link)));
    Game.Open("SplashScreen");
    window.Run();
    return 0;
}
catch (NoDisplayException)
{
    Console.Error.WriteLine("Streetlore opens a window, but there is no display here.");
    return 1;
}
finally
{
    if (starting is not null) Task.Run(async () => await (await starting).DisposeAsync()).Wait();
}

async Task<GameServer> StartServer()
{
    var server = await GameServer.Start(new() { data = Path.Combine(device.dataFolder, "server"), port = ServerOptions.UsualPort, orAnyPort = true, appVersion = Phone.Current.appVersion, log = Console.WriteLine });
    _ = server.Prepare();
    return server;
}
