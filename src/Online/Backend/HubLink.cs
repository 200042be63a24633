using System.Globalization;
using System.Net;
using DorvoBrumo.Retention;
using Engine.Loop;

namespace DorvoBrumo.Backend;

/// <summary>
/// Keeps a connection to the hub: waits for the login, dials until the server answers, and dials again after a close, a change of
/// host or player, and a failed first call. The hub restores a lost transport by itself.
/// </summary>
/// <param name="listen">Called with each new hub, to receive what it pushes.</param>
/// <param name="afterConnect">Brings the game up to date after every connect and reconnect.</param>
public sealed class HubLink(BackendService backend, Action<GameHubConnection> listen, Func<Task> afterConnect)
{
    internal const int AfterFailedConnectSeconds = 10;
    internal const int MaxRetryDelaySeconds = 15;

    const int MaxReconnectDelaySeconds = 60;

    static readonly TimeSpan s_dialTimeout = TimeSpan.FromSeconds(30);
    static readonly TimeSpan s_loginReminder = TimeSpan.FromSeconds(10);
    static readonly TimeSpan s_reconnectTimeout = TimeSpan.FromSeconds(30);
    static readonly TimeSpan s_disposalWait = TimeSpan.FromSeconds(1);

    /// <summary>The most recent hub of the process, so that a restart of the services can close it.</summary>
    static GameHubConnection? s_lastHub;

    GameHubConnection? m_hub;
    bool m_hubOnRelay;

    /// <summary>Counts the connections, automatic reconnects included.</summary>
    int m_hubConnection;

    int m_tokenRequestsSinceConnect;
    int m_reconnectRunQueued;
    Task m_dial = Task.CompletedTask;
    DateTime m_connectedAtUtc;
    bool m_rehosting;

    /// <summary>The connection that has been counted as stalled; each counts once.</summary>
    int m_hubStalledConnection = -1;

    /// <summary>Consecutive closes that came within a minute of their connect.</summary>
    int m_closedRedials;

    bool m_isReconnectScheduled;

    static HubLink() => FreshStart.Add(static () => DisposeHub(Interlocked.Exchange(ref s_lastHub, null)));

    enum DialResult
    {
        Connected,
        Failed,
        RouteMoved,

        /// <summary>The hub was given up; the end of the connect schedules another one.</summary>
        TimedOut,

        /// <summary>Another attempt has taken over, or will.</summary>
        Superseded,
    }

    /// <summary>Null while there is none.</summary>
    internal GameHubConnection? Hub => m_hub;

    internal bool IsOnRelay => m_hubOnRelay;

    public bool IsConnected => m_hub is { IsConnected: true };

    /// <summary>Also true during the work that follows a successful connect.</summary>
    public bool IsConnecting { get; private set; }

    /// <summary>Overrides the hub client's reconnect delays, which run in real time; for tests.</summary>
    public Func<long, TimeSpan>? TransportRetryDelay { get; set; }

    /// <summary>
    /// A call is in flight. False during a reconnect, when calls only wait for that, which needs the main thread.
    /// </summary>
    public bool IsWaitingForAnswer => m_hub is { IsReconnecting: false, QuietWhileWaiting: not null };

    /// <summary>A call, a login or a connect is in flight; false during the pauses between retries.</summary>
    public bool IsWaitingForNetwork =>
        IsWaitingForAnswer
        || backend.Auth is { } auth && (auth.IsWaitingForAnswer || !m_dial.IsCompleted && !auth.IsWaitingForToken);

    /// <summary>The hub is reconnecting its transport. The pauses between its retries pass in real time.</summary>
    public bool IsRegainingTransport => m_hub is { IsReconnecting: true } && !backend.Auth!.IsWaitingForToken;

    /// <summary>The route has chosen another host since this hub was made.</summary>
    internal bool IsHubOnOldHost => m_hub != null && m_hub.Settings.Url != backend.Route!.HubUrl;

    bool IsHubHealthy => backend.IsPlayerReady && IsOwn(m_hub!);

    /// <summary>Completes when the post-connect work is done, or when another attempt has taken over.</summary>
    public async Task ConnectAsync(CancellationToken cancellationToken = default)
    {
        if (IsConnecting || IsConnected)
        {
            backend.LogInfo($"Connect skipped: {(IsConnected ? "already connected" : "a connect is already in flight")}.");
            return;
        }

        if (backend.Route == null) return;
        IsConnecting = true;
        try
        {
            using var stop = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, App.ExitToken);
            await WaitForAuthAsync(stop.Token);
            if (m_hub == null) await backend.Attribution.WaitForMmpIdAsync(stop.Token);
            if (!await DialUntilConnectedAsync(stop.Token)) return;
            backend.LogInfo($"Connected to {m_hub!.Settings.Url} as game '{BackendConfig.GameId}', player {backend.PlayerId}.");
            await afterConnect();
        }
        finally
        {
            IsConnecting = false;
            // A close or player change during the connect was ignored, so schedule a retry unless the hub is healthy.
            if (!IsHubHealthy && !backend.SwitchInProgress)
                backend.Fire(DelayedReconnectAsync(IsConnected ? AfterFailedConnectSeconds : 1));
        }
    }

    /// <summary>
    /// Reconnects after the delay unless the hub is healthy by then, and retries with backoff. Only one such loop runs.
    /// </summary>
    public async Task DelayedReconnectAsync(int seconds)
    {
        if (m_isReconnectScheduled || backend.Route == null || !App.IsPlaying) return;
        m_isReconnectScheduled = true;
        try
        {
            do
            {
                await BackendClock.Delay(seconds);
                // A running connect schedules its own retry if it fails.
                if (!App.IsPlaying || IsConnecting || IsHubHealthy) return;
                seconds = Math.Min(Math.Max(seconds, 5) * 2, MaxReconnectDelaySeconds);
                try { await ReconnectAsync(); }
                catch (Exception e)
                {
                    Log.Warning(
                        $"[BackendService] Delayed reconnect failed: {BackendService.Describe(e)} — trying again in {seconds}s.");
                }
            }
            while (!IsHubHealthy && !(backend.SwitchInProgress && IsConnected));
        }
        finally
        {
            m_isReconnectScheduled = false;
        }
    }

    /// <summary>Replaces the hub by a new one.</summary>
    /// <exception cref="TimeoutException">There is no connection after 30 seconds.</exception>
    public async Task ReconnectAsync()
    {
        var old = m_hub;
        m_hub = null;
        backend.ForgetPlayer();
        await DisposeHub(old).EndsWithin(s_disposalWait);
        if (m_hub == null) backend.PublishPlayerChanged();

        var timeout = new CancellationTokenSource();
        var connect = ConnectAsync(timeout.Token);
        if (await connect.EndsWithin(s_reconnectTimeout))
        {
            if (!connect.IsCanceled) await connect;
            if (!IsConnected) throw new TimeoutException("Backend reconnect did not complete within 30 seconds.");
            return;
        }

        backend.Fire(connect);
        if (IsConnected)
        {
            Log.Warning("[BackendService] Reconnect: connected, but the post-connect work is still running after 30 s — keeping "
                + "the connection.");
            return;
        }

        timeout.Cancel();
        _ = DisposeHub(m_hub);
        m_hub = null;
        throw new TimeoutException("Backend reconnect timed out after 30 seconds.");
    }

    /// <summary>What the hub answers is about the player who is signed in: a login may change during a connect.</summary>
    internal bool IsOwn(GameHubConnection hub) => hub == m_hub && hub.Settings.PlayerId == backend.PlayerId;

    /// <summary>Called every frame while there is a hub.</summary>
    internal void Watch()
    {
        RehostIfStale();
        WatchHubStall();
    }

    /// <summary>A connection or reconnection is up.</summary>
    /// <returns>Its number.</returns>
    internal int OnConnected()
    {
        m_tokenRequestsSinceConnect = 0;
        m_hubConnection++;
        if (IsConnected) m_connectedAtUtc = BackendClock.UtcNow;
        return m_hubConnection;
    }

    /// <summary>All that follows a connect was answered. The host is a good one, unless the connection has stalled since.</summary>
    internal void ReportAnswered(int connection, bool onRelay)
    {
        if (connection == m_hubConnection && connection != m_hubStalledConnection)
            backend.Route!.ReportAnswered(BackendRoute.Channel.Hub, onRelay);
    }

    internal void Close() => DisposeHub(m_hub);

    /// <summary>Seconds: 2, 4, 8, then always 15.</summary>
    static int BackoffSeconds(int attempt) => Math.Min(MaxRetryDelaySeconds, 1 << Math.Min(attempt, 4));

    /// <summary>The result needn't be awaited.</summary>
    static Task DisposeHub(GameHubConnection? hub)
    {
        var disposal = hub?.DisposeAsync().AsTask() ?? Task.CompletedTask;
        disposal.Abandon();
        return disposal;
    }

    async Task WaitForAuthAsync(CancellationToken cancellationToken)
    {
        if (!backend.Auth!.IsReady) backend.LogInfo("Waiting for the backend login before connecting...");
        while (!await backend.Auth.Ready.EndsWithin(s_loginReminder, cancellationToken))
        {
            cancellationToken.ThrowIfCancellationRequested();
            backend.LogInfo("Still waiting for the backend login...");
        }

        if (backend.HasBackendLogin || !string.IsNullOrEmpty(BackendService.FirebaseIdToken)) return;
        backend.LogInfo("Waiting for Firebase authentication before connecting...");
        for (int quarters = 1; string.IsNullOrEmpty(BackendService.FirebaseIdToken); quarters++)
        {
            await BackendClock.Delay(0.25, cancellationToken);
            if (quarters % 40 == 0) backend.LogInfo("Still waiting for Firebase authentication...");
        }

        backend.LogInfo("Firebase authenticated — proceeding to connect.");
    }

    async Task<bool> DialUntilConnectedAsync(CancellationToken cancellationToken)
    {
        var with = ReadHubSettings(backend.Route!.HubUrl);
        backend.LogInfo($"Connecting to '{with.Url}' as game '{with.GameId}', player {with.PlayerId} [build={with.Build} "
            + $"installBuild={with.InstallBuild} version={with.Version} platform={with.Platform} "
            + $"mmp={(string.IsNullOrEmpty(with.MmpId) ? "NONE" : with.MmpId)}] (unlimited attempts)...");
        for (int attempt = 1; ; attempt++)
        {
            cancellationToken.ThrowIfCancellationRequested();
            // Before connecting, so that a slow login doesn't count as a stall of the host.
            await backend.Auth!.GetAccessTokenAsync(cancellationToken);
            if (IsConnected)
            {
                backend.LogInfo("Connect: the hub reconnected itself while we were retrying — standing down.");
                return false;
            }

            if (IsHubOnOldHost) backend.LogInfo($"Route: dialing {backend.Route.HubUrl} instead of {m_hub!.Settings.Url}.");
            bool isUsable = m_hub is { IsClosed: false } && m_hub.Settings.PlayerId == backend.PlayerId && !IsHubOnOldHost;
            if (!isUsable && !await CreateHubAsync()) return false;

            var result = await DialAsync(m_hub!, attempt, cancellationToken);
            if (result is DialResult.Connected) return true;
            if (result is DialResult.TimedOut or DialResult.Superseded) return false;
            if (result is DialResult.Failed) await BackendClock.Delay(BackoffSeconds(attempt), cancellationToken);
        }
    }

    async Task<DialResult> DialAsync(GameHubConnection hub, int attempt, CancellationToken cancellationToken)
    {
        string name = $"Connect attempt {attempt} to '{hub.Settings.Url}'";
        bool onRelay = m_hubOnRelay;
        var hostChanged = backend.Route!.HostChangedToken;
        var stallAfter = backend.Route.StallTimeout;
        using var timeout = new CancellationTokenSource(s_dialTimeout, Time.Provider);
        using var dial = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, hostChanged, timeout.Token);
        var token = dial.Token;
        var connect = m_dial = Task.Run(() => hub.ConnectAsync(token), CancellationToken.None);
        connect.Abandon();

        bool stalled = !await connect.EndsWithin(stallAfter, token) && !token.IsCancellationRequested;
        if (stalled)
        {
            Log.Warning($"[BackendService] {name} has not finished after {stallAfter.TotalSeconds:0}s — counted as a stall.");
            backend.Route.ReportStall(BackendRoute.Channel.Hub, onRelay);
            await connect.EndsWithin(Timeout.InfiniteTimeSpan, token);
        }

        cancellationToken.ThrowIfCancellationRequested();
        if (hub != m_hub)
        {
            Log.Warning("[BackendService] Connect: this hub was replaced while it dialed — closing it.");
            _ = DisposeHub(hub);
            return DialResult.Superseded;
        }

        if (connect.IsCompletedSuccessfully) return DialResult.Connected;
        if (connect.IsFaulted && !token.IsCancellationRequested)
            return await OnDialFailedAsync(connect.Exception.InnerException!, attempt, onRelay, stalled, cancellationToken);

        _ = DisposeHub(hub);
        m_hub = null;
        if (hostChanged.IsCancellationRequested)
        {
            backend.LogInfo($"{name} dropped: the route moved to '{backend.Route.HubUrl}'.");
            return DialResult.RouteMoved;
        }

        Log.Warning($"[BackendService] {name}: no answer after {s_dialTimeout.TotalSeconds:0}s — abandoning the hub.");
        return DialResult.TimedOut;
    }

    async Task<DialResult> OnDialFailedAsync(
        Exception failure, int attempt, bool onRelay, bool stalled, CancellationToken cancellationToken)
    {
        if (IsConnected)
        {
            backend.LogInfo("Connect: the hub reconnected itself mid-attempt — standing down.");
            return DialResult.Superseded;
        }

        switch (GameHubConnection.RefusalOf(failure))
        {
            case HttpStatusCode.Forbidden:
                if (backend.HasBackendLogin) await backend.Auth!.OnSessionRevokedAsync().WaitAsync(cancellationToken);
                break;
            case HttpStatusCode.Unauthorized:
                backend.Auth!.InvalidateAccessToken();
                break;
            default:
                if (!stalled) backend.Route!.ReportFailure(BackendRoute.Channel.Hub, onRelay);
                break;
        }

        Log.Warning($"[BackendService] Connect attempt {attempt} failed ({BackendService.Describe(failure)}) — retrying in "
            + $"{BackoffSeconds(attempt)}s.");
        return DialResult.Failed;
    }

    /// <summary>Replaces the hub by one for the route's present host. False if that fails.</summary>
    async Task<bool> CreateHubAsync()
    {
        await DisposeHub(m_hub).EndsWithin(s_disposalWait);
        m_hub = null;
        var settings = ReadHubSettings(backend.Route!.GetHubUrl(out bool onRelay));
        try
        {
            m_hub = s_lastHub = await Task.Run(() => new GameHubConnection(settings));
        }
        catch (Exception e)
        {
            Log.Error("[BackendService] Hub construction failed — broken SignalR client setup, not connectivity: "
                + BackendService.Describe(e));
            return false;
        }

        m_hubOnRelay = onRelay;
        Listen(m_hub);
        return true;
    }

    HubSettings ReadHubSettings(string url) => ReadHubSettings(url, backend.PlayerId);

    HubSettings ReadHubSettings(string url, string playerId) => new(url, BackendConfig.GameId, playerId)
    {
        AccessTokenProvider = () => backend.MainContext.RunAsync(() => GetAccessTokenAsync(playerId)),
        WebSocketsOnly = BackendConfig.WebSocketsOnly,
        UseMessagePack = BackendConfig.UseMessagePack,
        RetryDelay = tries => (TransportRetryDelay ?? HubSettings.DefaultRetryDelay)(tries),
        DeviceId = backend.DeviceId,
        Platform = BackendService.PlatformName,
        Build = CommonAnalyticsValues.BuildNumber,
        Version = App.Version,
        InstallBuild = RetentionAnalyticsService.Instance.InstallBuild.ToString(CultureInfo.InvariantCulture),
        InstallVersion = RetentionAnalyticsService.Instance.InstallVersion,
        Sandbox = ApplicationUtility.IsSandbox ? "true" : "false",
        MmpId = InstallAttribution.MmpId,
    };

    /// <summary>
    /// A hub that regains its connection stays with its player: what was meant for that one would reach whoever is signed in by now.
    /// </summary>
    async Task<string?> GetAccessTokenAsync(string playerId)
    {
        if (!backend.HasBackendLogin) return BackendService.FirebaseIdToken;
        // A repeated request means that a connect failed, perhaps because of the token.
        if (++m_tokenRequestsSinceConnect >= 2) backend.Auth!.InvalidateAccessToken();
        string? token = await backend.Auth!.GetAccessTokenAsync();
        return playerId == backend.PlayerId ? token : throw new InvalidOperationException("The login leads to another player now.");
    }

    void Listen(GameHubConnection hub)
    {
        hub.Reconnected += () =>
        {
            if (Interlocked.Exchange(ref m_reconnectRunQueued, 1) == 0) backend.MainContext.Post(() => OnHubReconnected(hub));
        };
        hub.Closed += () => backend.MainContext.Post(() => OnHubClosed(hub));
        listen(hub);
    }

    void OnHubReconnected(GameHubConnection hub)
    {
        Volatile.Write(ref m_reconnectRunQueued, 0);
        if (hub == m_hub) backend.Fire(afterConnect());
        else DisposeHub(hub);
    }

    void OnHubClosed(GameHubConnection hub)
    {
        if (!NeedsRedial(hub)) return;
        bool hasLasted = BackendClock.UtcNow - m_connectedAtUtc > TimeSpan.FromMinutes(1);
        m_closedRedials = hasLasted ? 0 : m_closedRedials + 1;
        int seconds = BackoffSeconds(m_closedRedials);
        backend.LogInfo($"The server closed the connection — dialing again in {seconds}s.");
        backend.Fire(RedialAfterCloseAsync(hub, seconds));
    }

    async Task RedialAfterCloseAsync(GameHubConnection hub, int seconds)
    {
        await BackendClock.Delay(seconds);
        if (NeedsRedial(hub)) await ConnectAsync();
    }

    bool NeedsRedial(GameHubConnection hub) =>
        hub == m_hub && !IsConnected && !IsConnecting && !backend.SwitchInProgress && App.IsPlaying;

    void RehostIfStale()
    {
        if (IsHubOnOldHost && !m_rehosting && !IsConnecting && !backend.SwitchInProgress) backend.Fire(RehostAsync());
    }

    async Task RehostAsync()
    {
        m_rehosting = true;
        backend.LogInfo($"Route: reconnecting on {backend.Route!.HubUrl} (the hub was on {m_hub!.Settings.Url}).");
        try
        {
            await ReconnectAsync();
        }
        catch (Exception e)
        {
            Log.Warning($"[BackendService] Route: reconnecting on the new host failed ({BackendService.Describe(e)}) "
                + "— trying again shortly.");
            backend.Fire(DelayedReconnectAsync(5));
        }
        finally
        {
            m_rehosting = false;
        }
    }

    void WatchHubStall()
    {
        if (m_hubConnection == m_hubStalledConnection || !IsConnected) return;
        if (m_hub!.QuietWhileWaiting is not { } quiet || quiet < backend.Route!.StallTimeout) return;
        m_hubStalledConnection = m_hubConnection;
        Log.Warning($"[BackendService] No answer from '{m_hub.Settings.Url}' for {quiet.TotalSeconds:0}s while a call waits — "
            + "counted as a stall.");
        backend.Route.ReportStall(BackendRoute.Channel.Hub, m_hubOnRelay);
    }
}
