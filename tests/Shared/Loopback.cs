using System.Net;
using System.Net.Sockets;

namespace Tests.Shared;

/// <summary>For the small servers of tests.</summary>
static class Loopback
{
    const int Tries = 20;

    /// <summary>A listener at a free port of this machine.</summary>
    public static HttpListener Listen()
    {
        for (int tries = 1; ; tries++)
        {
            using var socket = new Socket(SocketType.Stream, ProtocolType.Tcp);
            socket.Bind(new IPEndPoint(IPAddress.Loopback, 0));
            int port = ((IPEndPoint)socket.LocalEndPoint!).Port;
            socket.Dispose();

            var listener = new HttpListener();
            listener.Prefixes.Add($"http://127.0.0.1:{port}/");
            try
            {
                listener.Start();
                return listener;
            }
            catch (HttpListenerException) when (tries < Tries)
            {
                // Another process took the port first.
            }
        }
    }

    /// <summary>One that answers each request in turn until it is closed.</summary>
    public static HttpListener Serve(Action<HttpListenerContext> answer)
    {
        var listener = Listen();
        Task.Run(async () =>
        {
            while (listener.IsListening)
            {
                HttpListenerContext context;
                try { context = await listener.GetContextAsync(); }
                catch (Exception) when (!listener.IsListening) { return; }
                answer(context);
            }
        });
        return listener;
    }
}
