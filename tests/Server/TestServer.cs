using System.Collections.Concurrent;
using System.Net;
using Microsoft.AspNetCore.Builder;
using Microsoft.AspNetCore.Hosting;
using Microsoft.AspNetCore.Http;
using Microsoft.AspNetCore.SignalR;
using Microsoft.Extensions.DependencyInjection;
using Microsoft.Extensions.Hosting;
using ZarederIdeve.Contracts.MessagePackWire;

namespace Server;

/// <summary>The game's server for tests: real HTTP and a real hub on the loopback address. Thread-safe.</summary>
public sealed class TestServer : IDisposable
{
    const string HubPath = "/game";
    const string PackPath = "/levels.pack";

    readonly WebApplication m_host;
    readonly ServerState m_state;
    readonly Lock m_lock = new();
    int m_openRequests;

    /// <param name="state">The state of an earlier server.</param>
    /// <param name="port">0 for any free port.</param>
    public TestServer(TimeProvider clock, ServerState? state = null, int port = 0)
    {
        (Clock, m_state) = (clock, state ?? new ServerState());
        Faults = new Faults(clock);

        // An empty builder reads no settings, writes no log and watches no files.
        var builder = WebApplication.CreateEmptyBuilder(new WebApplicationOptions());
        builder.WebHost.UseKestrelCore().ConfigureKestrel(kestrel =>
        {
            kestrel.Listen(IPAddress.Loopback, port);
            // A busy machine must not pass for a slow client.
            (kestrel.Limits.MinRequestBodyDataRate, kestrel.Limits.MinResponseDataRate) = (null, null);
        });
        builder.Services.AddRouting().AddSingleton(this).AddSingleton<IHostLifetime, NoLifetime>();
        builder.Services.AddSignalR(ConfigureHub)
            .AddMessagePackProtocol(options => options.SerializerOptions = WireFormat.MessagePackOptions)
            .AddJsonProtocol(options => WireFormat.ConfigureJson(options.PayloadSerializerOptions));

        m_host = builder.Build();
        m_host.Use(CountAsync).Use(AdmitAsync);
        new IdentityEndpoints(this).Map(m_host);
        new SupportEndpoints(this).Map(m_host);
        m_host.MapHub<GameHub>(HubPath);
        m_host.MapGet(PackPath, context => context.Response.Body.WriteAsync(Read(state => state.LevelPack)).AsTask());
        Task.Run(() => m_host.StartAsync()).Wait();
        Address = m_host.Urls.Single();
    }

    public string Address { get; }

    public string HubUrl => Address + HubPath;

    public string PackUrl => Address + PackPath;

    public TimeProvider Clock { get; }

    public Faults Faults { get; }

    /// <summary>The hub methods and identity paths that were called, in order.</summary>
    public ConcurrentQueue<string> Calls { get; } = [];

    public int ConnectionCount => Connections.Count;

    /// <summary>No request is in progress, so the state won't change by itself.</summary>
    public bool IsIdle => m_openRequests == 0;

    /// <summary>Pushes to all connected games.</summary>
    public IGameHubClient Push => m_host.Services.GetRequiredService<IHubContext<GameHub, IGameHubClient>>().Clients.All;

    /// <summary>What the server's wall clock is ahead of the provider's.</summary>
    public TimeSpan ClockOffset { get; set; }

    internal DateTime Now => Clock.GetUtcNow().UtcDateTime + ClockOffset;

    internal ConcurrentDictionary<string, HubCallerContext> Connections { get; } = [];

    public T Read<T>(Func<ServerState, T> read)
    {
        lock (m_lock) return read(m_state);
    }

    public void Change(Action<ServerState> change)
    {
        lock (m_lock) change(m_state);
    }

    /// <summary>Sets a remote setting, or removes it for null. Connected games are notified.</summary>
    public void SetRemote(string key, string? value)
    {
        Change(state => state.SetRemote(key, value));
        _ = Push.OnRemoteConfigChanged(Read(state => state.RemoteConfig()));
    }

    /// <summary>As if another device of the account had saved this.</summary>
    public void WriteSave(string playerId, string key, object? value) =>
        Change(state => state.Accounts[playerId].Apply(new PlayerSaveUpdate { Data = { [key] = value } }, Now));

    /// <summary>Aborts all connections, as when a cable is pulled: the games try to reconnect at once.</summary>
    public void CutConnections()
    {
        foreach (var connection in Connections.Values) Cut(connection);
    }

    /// <summary>Closes all connections gracefully: the games reconnect after a delay.</summary>
    public void CloseConnections()
    {
        foreach (var connection in Connections.Values) connection.Abort();
    }

    /// <summary>
    /// Refuses all requests until <see cref="ComeBack"/>. The port stays bound, so that no other process takes it.
    /// </summary>
    public void GoAway()
    {
        Faults.IsAway = true;
        CutConnections();
    }

    public void ComeBack() => Faults.IsAway = false;

    public void Dispose()
    {
        GoAway();
        Task.Run(async () =>
        {
            await m_host.StopAsync(new CancellationToken(canceled: true));
            await m_host.DisposeAsync();
        }).Wait();
    }

    internal static void Cut(HubCallerContext connection)
    {
        try { connection.GetHttpContext()?.Abort(); }
        catch (Exception exception) when (exception is ObjectDisposedException or NullReferenceException)
        {
            // The connection has just closed by itself, and its context is empty.
        }
    }

    void ConfigureHub(HubOptions options)
    {
        options.MaximumReceiveMessageSize = 4 << 20;
        // These timeouts run in real time, so they must be long enough for a busy machine.
        options.HandshakeTimeout = options.ClientTimeoutInterval = TimeSpan.FromMinutes(10);
        options.MaximumParallelInvocationsPerClient = 16;
        options.AddFilter(new FaultFilter(this));
    }

    async Task CountAsync(HttpContext context, RequestDelegate next)
    {
        Interlocked.Increment(ref m_openRequests);
        try { await next(context); }
        finally { Interlocked.Decrement(ref m_openRequests); }
    }

    /// <summary>Rejects all requests while the server is away, and hub requests without a valid token.</summary>
    Task AdmitAsync(HttpContext context, RequestDelegate next)
    {
        if (Faults.IsAway)
        {
            context.Abort();
            return Task.CompletedTask;
        }

        if (!context.Request.Path.StartsWithSegments(HubPath)) return next(context);
        var session = Read(state => state.SessionOf(context));
        if (session is { IsRevoked: false } && session.AccessExpires > Now) return next(context);
        context.Response.StatusCode = session is { IsRevoked: true } ? 403 : 401;
        return Task.CompletedTask;
    }

    /// <summary>The default host lifetime would take over the signals of the process that hosts the server.</summary>
    sealed class NoLifetime : IHostLifetime
    {
        public Task WaitForStartAsync(CancellationToken cancellationToken) => Task.CompletedTask;

        public Task StopAsync(CancellationToken cancellationToken) => Task.CompletedTask;
    }
}
