var app = WebApplication.CreateBuilder(args).Build();
app.MapGet("/", () => "Streetlore");
app.Run("http://127.0.0.1:0");
