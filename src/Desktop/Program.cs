using Streetlore;

var content = new Content(Path.Combine(AppContext.BaseDirectory, "content"));
TextKey.Offer(content);
using var host = new Host(new WindowDevice());
var canvas = Canvas.Make(375, 667);
using var window = new Window(canvas);
content["ThrowYard"].Make();
window.Run();
