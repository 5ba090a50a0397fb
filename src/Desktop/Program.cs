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
GameServer? server = null;
try
{
    using var window = new Window(Canvas.Make(450, 800), 450, 800, "Streetlore", smooth: Environment.GetEnvironmentVariable("STREETLORE_SMOOTH") == "1");
    if (Environment.GetEnvironmentVariable("STREETLORE_API") is { Length: > 0 } address) Config.defaultApiUrl = address;
    else
    {
        var starting = GameServer.Start(new() { data = Path.Combine(device.dataFolder, "server"), port = ServerOptions.UsualPort, orAnyPort = true, appVersion = Phone.Current.appVersion, log = Console.WriteLine });
        while (!starting.IsCompleted) window.Run(1);
        server = starting.Result;
        Config.defaultApiUrl = server.address;
    }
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
    if (server is not null) Task.Run(async () => await server.DisposeAsync()).Wait();
}
