/*
 * Starts the game server from two optional arguments, then waits until it is shut down.
 */
using Streetlore.Server;

// dotnet run --project src/Server -- [port] [data folder]
var own = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
// Disposed only once the wait below ends; a port that is no number throws before anything starts.
await using var server = await GameServer.Start(new()
{
    port = args.Length > 0 ? int.Parse(args[0]) : ServerOptions.UsualPort,
    data = args.Length > 1 ? args[1] : Path.Combine(own, "streetlore", "server"),
});
Engine.Log.Note($"Streetlore's server listens at {server.address}");
await server.WaitForShutdown();
