using Server;

// Serves until it is interrupted. With a port, the address stays the same from one start to the next.
using var server = new TestServer(TimeProvider.System, port: args is [var port] ? int.Parse(port) : 0);
server.SetRemote("save_progress_config", """{"enabled":true}""");
Console.WriteLine($"./play --server {server.HubUrl}");
Thread.Sleep(Timeout.Infinite);
