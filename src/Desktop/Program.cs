using Streetlore;

var device = new WindowDevice("Streetlore") { launchLink = args.FirstOrDefault() ?? "" };
var post = Path.Combine(device.dataFolder, "links");
if (device.launchLink != "" && LinkPost.HandOver(post, device.launchLink)) return 0;      // the running game takes it

var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
TextKey.Offer(content);
VideoPlayer.sorry = () => LocalizationService.Tr("video_needs_ffmpeg");
using var host = new Host(device);
var canvas = Canvas.Make(450, 800);
try
{
    using var window = new Window(canvas, 450, 800, "Streetlore", smooth: Environment.GetEnvironmentVariable("STREETLORE_SMOOTH") == "1");
    using var links = LinkPost.Listen(post, link => host.Post(() => device.ReceiveLink(link)));
    content["ThrowYard"].Make();
    window.Run();
    return 0;
}
catch (NoDisplayException)
{
    Console.Error.WriteLine("Streetlore opens a window, but there is no display here.");
    return 1;
}
