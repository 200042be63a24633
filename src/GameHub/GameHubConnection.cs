using System.Net;
using System.Net.WebSockets;
using System.Runtime.CompilerServices;
using System.Text.RegularExpressions;
using Engine.Logging;
using Engine.Loop;
using Microsoft.AspNetCore.Http.Connections;
using Microsoft.AspNetCore.Http.Connections.Client;
using Microsoft.AspNetCore.SignalR.Client;
using Microsoft.Extensions.DependencyInjection;
using ZarederIdeve.Contracts.MessagePackWire;

namespace DorvoBrumo.Backend;

/// <summary>
/// One connection to the game's server, which reconnects indefinitely when the transport is lost. It touches no game state: any
/// thread may use it, and its events are raised on the hub client's threads.
/// </summary>
public sealed partial class GameHubConnection : IAsyncDisposable
{
    static readonly TimeSpan s_answerTimeout = TimeSpan.FromSeconds(30);

    readonly HubConnection m_connection;
    readonly CancellationTokenSource m_disposal = new();
    readonly TimeProvider m_clock = Time.Provider;
    readonly Lock m_quietGate = new();
    int m_pendingCalls;
    long m_lastHeard;

    /// <summary>The first construction takes some tenths of a second, so keep it off the main thread.</summary>
    public GameHubConnection(HubSettings settings)
    {
        Settings = settings;
        var builder = new HubConnectionBuilder()
            .WithUrl(settings.Url, Configure)
            .WithAutomaticReconnect(new ForeverRetryPolicy(settings.RetryDelay));
        if (settings.UseMessagePack)
        {
            builder.AddMessagePackProtocol(options => options.SerializerOptions = WireFormat.MessagePackOptions);
            _ = Task.Run(WireFormat.WarmUpSerializers);
        }
        else
        {
            builder.AddJsonProtocol(options => WireFormat.ConfigureJson(options.PayloadSerializerOptions));
        }

        m_connection = builder.Build();
        ListenToPushes();
        m_connection.Reconnected += _ => LogAndRaise("Reconnected.", Reconnected);
        m_connection.Reconnecting += OnReconnecting;
        m_connection.Closed += OnClosed;
    }

    /// <summary>A lost transport is back.</summary>
    public event Action? Reconnected;

    /// <summary>The server has closed the connection, or it was disposed. Nothing is tried again.</summary>
    public event Action? Closed;

    public HubSettings Settings { get; }

    // Not inlined: in the game's frame code it would load the hub client even where there is never a connection.
    public bool IsConnected
    {
        [MethodImpl(MethodImplOptions.NoInlining)]
        get => m_connection.State == HubConnectionState.Connected && !m_disposal.IsCancellationRequested;
    }

    public bool IsReconnecting => m_connection.State == HubConnectionState.Reconnecting && !m_disposal.IsCancellationRequested;

    public bool IsClosed { get; private set; }

    /// <summary>How long the server has been silent while a call is pending; null if none is.</summary>
    public TimeSpan? QuietWhileWaiting
    {
        get
        {
            lock (m_quietGate) return m_pendingCalls > 0 ? m_clock.GetElapsedTime(m_lastHeard) : null;
        }
    }

    /// <summary>The HTTP status with which the server refused the connection, if that is why it failed.</summary>
    public static HttpStatusCode? RefusalOf(Exception? failure) => failure switch
    {
        null => null,
        HttpRequestException { StatusCode: { } status } => status,
        // Without negotiation the status appears only in the exception's message.
        WebSocketException when QuotedStatus().Match(failure.Message) is { Success: true } match =>
            Enum.Parse<HttpStatusCode>(match.Groups[1].Value),
        _ => RefusalOf(failure.InnerException),
    };

    public async Task ConnectAsync(CancellationToken cancellationToken)
    {
        await m_connection.StartAsync(cancellationToken).ConfigureAwait(false);
        Heard();
    }

    public async ValueTask DisposeAsync()
    {
        await m_disposal.CancelAsync().ConfigureAwait(false);
        await m_connection.DisposeAsync().ConfigureAwait(false);
    }

    /// <summary>Always ends in a later turn of the main thread, so that callers act alike however quick the server is.</summary>
    /// <exception cref="TimeoutException">The server is there, and has not answered within 30 seconds.</exception>
    public async Task<T> Invoke<T>(string method, object dto) => await CallAsync<T>(method, dto)
        .ConfigureAwait(ConfigureAwaitOptions.ContinueOnCapturedContext | ConfigureAwaitOptions.ForceYielding);

    async Task<T> CallAsync<T>(string method, object dto)
    {
        lock (m_quietGate)
        {
            // A further call must not hide a silence that began earlier.
            if (m_pendingCalls++ == 0) Heard();
        }

        using var timeout = new CancellationTokenSource(s_answerTimeout, m_clock);
        try
        {
            return await m_connection.InvokeAsync<T>(method, dto, timeout.Token).ConfigureAwait(false);
        }
        catch (OperationCanceledException) when (timeout.IsCancellationRequested)
        {
            throw new TimeoutException($"No answer within {s_answerTimeout.TotalSeconds:0} seconds.");
        }
        finally
        {
            lock (m_quietGate)
            {
                if (!timeout.IsCancellationRequested) Heard();
                m_pendingCalls--;
            }
        }
    }

    void Heard()
    {
        lock (m_quietGate) m_lastHeard = m_clock.GetTimestamp();
    }

    void Configure(HttpConnectionOptions options)
    {
        if (Settings.WebSocketsOnly) (options.SkipNegotiation, options.Transports) = (true, HttpTransportType.WebSockets);
        foreach (var (name, value) in Settings.Headers()) options.Headers[name] = value;
        // Fetching a token can take long, and disposal waits for the call that needs it.
        if (Settings.AccessTokenProvider is { } token) options.AccessTokenProvider = () => token().WaitAsync(m_disposal.Token);
    }

    Task OnReconnecting(Exception? cause)
    {
        Log(LogType.Warning, $"Connection lost, auto-reconnecting: {cause?.GetType().Name}: {cause?.Message}");
        return Task.CompletedTask;
    }

    Task OnClosed(Exception? cause)
    {
        IsClosed = true;
        if (cause == null) Log(LogType.Log, "Connection closed.");
        else Log(LogType.Warning, $"Connection closed: {cause.GetType().Name}: {cause.Message}");
        Closed?.Invoke();
        return Task.CompletedTask;
    }

    /// <summary>Logs a message from the server and passes it on.</summary>
    Task LogAndRaise(string line, Action? raise)
    {
        Heard();
        Log(LogType.Log, line);
        raise?.Invoke();
        return Task.CompletedTask;
    }

    void Log(LogType type, string line)
    {
        if (!m_disposal.IsCancellationRequested) EngineLog.Write(type, "[Backend] " + line);
    }

    [GeneratedRegex(@"'([0-9]{3})'")]
    private static partial Regex QuotedStatus();

    sealed class ForeverRetryPolicy(Func<long, TimeSpan> delay) : IRetryPolicy
    {
        public TimeSpan? NextRetryDelay(RetryContext retryContext) => delay(retryContext.PreviousRetryCount);
    }
}
