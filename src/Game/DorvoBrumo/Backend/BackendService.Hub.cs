using System.Globalization;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Referrals;

namespace DorvoBrumo.Backend;

/// <summary>Builds the hub connection and passes its messages to the main thread.</summary>
public sealed partial class BackendService
{
    static readonly TimeSpan s_disposalWait = TimeSpan.FromSeconds(1);

    /// <summary>The most recent hub of the process, so that a restart of the services can close it.</summary>
    static GameHubConnection? s_lastHub;

    GameHubConnection? m_hub;
    bool m_hubOnRelay;

    /// <summary>Counts the connections, automatic reconnects included.</summary>
    int m_hubConnection;

    int m_tokenRequestsSinceConnect;
    int m_reconnectRunQueued;

    static BackendService() => FreshStart.Add(static () => DisposeHub(Interlocked.Exchange(ref s_lastHub, null)));

    public event Action<ReferralAttribution>? ReferralAttributionUpdated;

    public event Action<NewsItemDto>? NewsReceived;

    /// <summary>Overrides the hub client's reconnect delays, which run in real time; for tests.</summary>
    public Func<long, TimeSpan>? TransportRetryDelay { get; set; }

    /// <summary>
    /// A call is in flight. False during a reconnect, when calls only wait for that, which needs the main thread.
    /// </summary>
    public bool IsWaitingForAnswer => m_hub is { IsReconnecting: false, QuietWhileWaiting: not null };

    /// <summary>A call, a login or a connect is in flight; false during the pauses between retries.</summary>
    public bool IsWaitingForNetwork =>
        IsWaitingForAnswer || Auth != null && (Auth.IsWaitingForAnswer || !m_dial.IsCompleted && !Auth.IsWaitingForToken);

    /// <summary>The hub is reconnecting its transport. The pauses between its retries pass in real time.</summary>
    public bool IsRegainingTransport => m_hub is { IsReconnecting: true } && !Auth!.IsWaitingForToken;

    /// <summary>The result needn't be awaited.</summary>
    static Task DisposeHub(GameHubConnection? hub)
    {
        var disposal = hub?.DisposeAsync().AsTask() ?? Task.CompletedTask;
        disposal.Abandon();
        return disposal;
    }

    /// <summary>Replaces the hub by one for the route's present host. False if that fails.</summary>
    async Task<bool> CreateHubAsync()
    {
        await DisposeHub(m_hub).EndsWithin(s_disposalWait);
        m_hub = null;
        var settings = ReadHubSettings(Route!.GetHubUrl(out bool onRelay));
        try
        {
            m_hub = s_lastHub = await Task.Run(() => new GameHubConnection(settings));
        }
        catch (Exception e)
        {
            Log.Error("[BackendService] Hub construction failed — broken SignalR client setup, not connectivity: " + Describe(e));
            return false;
        }

        m_hubOnRelay = onRelay;
        Listen(m_hub);
        return true;
    }

    HubSettings ReadHubSettings(string url) => new(url, BackendConfig.GameId, PlayerId)
    {
        AccessTokenProvider = () => m_mainContext.RunAsync(GetAccessTokenAsync),
        WebSocketsOnly = BackendConfig.WebSocketsOnly,
        UseMessagePack = BackendConfig.UseMessagePack,
        RetryDelay = tries => (TransportRetryDelay ?? HubSettings.DefaultRetryDelay)(tries),
        DeviceId = DeviceId,
        Platform = PlatformName,
        Build = CommonAnalyticsValues.BuildNumber,
        Version = App.Version,
        InstallBuild = Config.Get("AbInstallBuild", 0).ToString(CultureInfo.InvariantCulture),
        InstallVersion = Config.Get("AbInstallVersion", ""),
        Sandbox = ApplicationUtility.IsSandbox ? "true" : "false",
        MmpId = MmpId,
    };

    async Task<string?> GetAccessTokenAsync()
    {
        if (!HasBackendLogin) return FirebaseIdToken;
        // A repeated request means that a connect failed, perhaps because of the token.
        if (++m_tokenRequestsSinceConnect >= 2) Auth!.InvalidateAccessToken();
        return await Auth!.GetAccessTokenAsync();
    }

    void Listen(GameHubConnection hub)
    {
        hub.Reconnected += () =>
        {
            if (Interlocked.Exchange(ref m_reconnectRunQueued, 1) == 0) m_mainContext.Post(() => OnHubReconnected(hub));
        };
        hub.Closed += () => m_mainContext.Post(() => OnHubClosed(hub));
        hub.ShopUpdated += shop => Shop!.OnPushed(shop, hub);
        hub.RemoteConfigChanged += config => m_mainContext.Post(() => OnRemoteConfigPushed(config));
        hub.NewsReceived += item => m_mainContext.Post(() => NewsReceived?.Invoke(item));
        hub.AttributionResolved += push =>
        {
            if (push?.Attribution is { } verdict) m_mainContext.Post(() => HandleAttribution(verdict, AttributionPushSource));
        };
        hub.ReferralAttributionUpdated += push =>
        {
            if (push?.Attribution is { } referral) m_mainContext.Post(() => ReferralAttributionUpdated?.Invoke(referral));
        };
    }

    void OnHubReconnected(GameHubConnection hub)
    {
        Volatile.Write(ref m_reconnectRunQueued, 0);
        if (hub == m_hub) Fire(AfterConnectAsync());
        else DisposeHub(hub);
    }

    /// <summary>A push without values only announces the current version.</summary>
    void OnRemoteConfigPushed(GetRemoteConfigResponseDto push)
    {
        if (!push.NotModified)
        {
            RemoteConfig.ApplyPushed(push, LogInfo);
        }
        else if (push.Version == RemoteConfig.Version)
        {
            LogInfo($"RemoteConfig push: version {push.Version} already held — nothing fetched.");
        }
        else
        {
            LogInfo($"RemoteConfig push: version {push.Version} differs from {RemoteConfig.Version} — fetching.");
            RefreshRemoteConfig();
        }
    }
}
