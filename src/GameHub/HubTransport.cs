using System.Net.WebSockets;
using Microsoft.AspNetCore.Http.Connections.Client;

namespace DorvoBrumo.Backend;

/// <summary>
/// Keeps a hub connection at the address that it was opened for. The hub client itself follows redirections, and goes wherever the
/// answer to its negotiation points: the player's id and token would go there, too.
/// </summary>
static class HubTransport
{
    static readonly HttpMessageInvoker s_webSockets = new(new SocketsHttpHandler { AllowAutoRedirect = false, UseCookies = false });

    public static void StayAt(Uri hub, HttpConnectionOptions options)
    {
        options.HttpMessageHandlerFactory = handler =>
        {
            ((HttpClientHandler)handler).AllowAutoRedirect = false;
            return new SameHostHandler(hub, handler);
        };
        options.WebSocketFactory = ConnectWebSocketAsync;
    }

    /// <summary>As the hub client does it, but for the redirections.</summary>
    static async ValueTask<WebSocket> ConnectWebSocketAsync(WebSocketConnectionContext context, CancellationToken cancellationToken)
    {
        var socket = new ClientWebSocket();
        try
        {
            foreach (var (name, value) in context.Options.Headers) socket.Options.SetRequestHeader(name, value);
            if (context.Options.AccessTokenProvider is { } provider && await provider() is { Length: > 0 } token)
                socket.Options.SetRequestHeader("Authorization", "Bearer " + token);
            await socket.ConnectAsync(context.Uri, s_webSockets, cancellationToken);
            return socket;
        }
        catch
        {
            socket.Dispose();
            throw;
        }
    }

    sealed class SameHostHandler(Uri hub, HttpMessageHandler inner) : DelegatingHandler(inner)
    {
        protected override Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            var address = request.RequestUri!;
            return (address.Scheme, address.Authority) == (hub.Scheme, hub.Authority)
                ? base.SendAsync(request, cancellationToken)
                : throw new HttpRequestException($"The server leads to another host, {address.Host}.");
        }
    }
}
