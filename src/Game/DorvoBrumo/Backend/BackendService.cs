using DorvoBrumo.Backend.Auth;
using Engine.Loop;
using ZarederIdeve.Contracts.Entities.Players;

namespace DorvoBrumo.Backend;

/// <summary>
/// The game's only gateway to its server. Without an address it stays local: it never connects, and every call answers at once
/// with its empty result. All of it runs on the main thread, and all its events are raised there.
/// </summary>
public sealed partial class BackendService : Service<BackendService>
{
    internal const string FirebaseUserIdKey = "firebase_user_id";

    const string FirebaseIdTokenKey = "firebase_id_token";
    const double StaleSweepSeconds = 60;
    const float RemoteConfigWaitSeconds = 15;

    static readonly TimeSpan s_remoteConfigMaxAge = TimeSpan.FromMinutes(30);

    SynchronizationContext m_mainContext = null!;
    string m_url = "";
    double m_nextStaleSweep;

    /// <summary>A connection is up and all server-backed data has been refreshed. Raised after each reconnect too.</summary>
    public event Action? Connected;

    /// <summary>The address of the main hub, unless a setting names another.</summary>
    [Authored] public string Url { get; set; } = "";

    public override int ExecutionOrder => -50;

    public BackendRemoteConfig RemoteConfig { get; private set; } = null!;

    /// <summary>Null before the late creation.</summary>
    public BackendShop? Shop { get; private set; }

    /// <summary>Null while the game stays local.</summary>
    public BackendRoute? Route { get; private set; }

    /// <summary>Null while the game stays local.</summary>
    public BackendAuth? Auth { get; private set; }

    /// <summary>Null until the server has sent it over the present connection.</summary>
    public Player? Player { get; private set; }

    /// <summary>Empty until the first sign-in; known offline from then on.</summary>
    public string PlayerId => StoredPlayerId;

    public string DeviceId => CommonAnalyticsValues.DeviceId;

    public string ResolvedHubUrl => Route?.HubUrl ?? m_url;

    public bool IsConfigured => m_url.Length > 0 && BackendConfig.Enabled;

    public bool IsConnected => m_hub is { IsConnected: true };

    /// <summary>Also true during the work that follows a successful connect.</summary>
    public bool IsConnecting { get; private set; }

    public bool IsPlayerReady => IsConnected && Player != null;

    /// <summary>No account switch or save reset is pending, so nothing that is granted now will be overwritten.</summary>
    public bool IsSessionSettled => IsPlayerReady && !IsAccountChanging;

    internal static string StoredPlayerId => Config.Get(FirebaseUserIdKey, "");

    internal static string? FirebaseIdToken => Config.Get<string>(FirebaseIdTokenKey);

    internal static string PlatformName => ApplicationUtility.IsIOS ? "ios" : "android";

    bool HasBackendLogin => Auth?.Mode == BackendAuthMode.Backend;

    public static string Describe(Exception exception)
    {
        var cause = exception.GetBaseException();
        string text = $"{exception.GetType().Name}: {exception.Message}";
        return cause == exception ? text : $"{text} → {cause.GetType().Name}: {cause.Message}";
    }

    public override void OnCreate()
    {
        base.OnCreate();
        m_mainContext = MainThread.SynchronizationContext;
        RemoteConfig = new BackendRemoteConfig(LogInfo);
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        Shop = new BackendShop(m_mainContext, LogInfo);
        RemoteConfig.Applied += OnRemoteConfigApplied;
        MonetizationCounters.BumpSession();
        if (!RemoteConfig.IsReady) ForceRemoteConfigReadyAfterTimeoutAsync().Forget();
        RemoteConfig.ReportPendingExposures();
        OpenBoardsCache();

        m_url = BackendConfig.GetUrl(Url);
        LogInfo($"Init: backend_enabled={BackendConfig.Enabled}, url='{m_url}' (asset default '{Url}'), "
            + $"game='{BackendConfig.GameId}', env={ApplicationEnvironment.GetEnvironment()}, "
            + $"protocol={(BackendConfig.UseMessagePack ? "messagepack+lz4" : "json")}, "
            + $"transport={(BackendConfig.WebSocketsOnly ? "websockets-only" : "negotiated")}.");
        if (IsConfigured)
        {
            GoOnline();
            return;
        }

        LogInfo("Backend disabled (backend_enabled off or url empty) — staying local-only.");
        FirebaseAuthWrapper.PreferFirebaseIdentity();
    }

    public override void OnUpdate()
    {
        if (m_hub == null) return;
        RehostIfStale();
        WatchHubStall();
        if (Time.UnscaledNow < m_nextStaleSweep) return;
        m_nextStaleSweep = Time.UnscaledNow + StaleSweepSeconds;
        RefreshIfStale();
    }

    public override void OnFocus(bool hasFocus)
    {
        base.OnFocus(hasFocus);
        if (!hasFocus) return;
        if (HasBackendLogin) Auth!.OnForeground();
        else RefreshIdTokenQuietlyAsync().Forget();
        if (IsConfigured && !IsConnected && !IsConnecting) Fire(ConnectAsync());
        RefreshRemoteConfig();
        RefreshIfStale();
    }

    public override void OnQuit()
    {
        base.OnQuit();
        DisposeHub(m_hub);
    }

    /// <summary>Fire and forget: a failure of the task is logged.</summary>
    public void Fire(Task task) => _ = WatchAsync(task);

    async Task WatchAsync(Task task)
    {
        try { await task; }
        catch (OperationCanceledException) { }
        catch (Exception e) { Log.Warning("[BackendService] Backend task failed: " + Describe(e.GetBaseException())); }
    }

    void LogInfo(string line) => Log.Message($"[BackendService] {line}");

    void GoOnline()
    {
        Route = CreateRoute();
        // A desktop's device id could be forged, so it isn't used to sign in; the device key restores an account.
        Auth = new BackendAuth(
            Route, BackendConfig.GameId, () => "", PlatformName, CommonAnalyticsValues.BuildNumber,
            ApplicationUtility.IsSandbox, LogInfo);
        Auth.PlayerChanged += OnAuthPlayerChanged;
        RestoreSignedInProviders(PlayerId);
        Auth.Start();
        Fire(ConnectAsync());
    }

    void OnAuthPlayerChanged(string previousPlayerId, string playerId)
    {
        LogInfo($"Backend identity changed from '{previousPlayerId}' to '{playerId}'.");
        RestoreSignedInProviders(playerId);
        if (m_hub != null && !IsConnecting && !SwitchInProgress) Fire(ReconnectAsync());
    }

    void RefreshIfStale()
    {
        if (!IsConnected || IsConnectRefreshRunning) return;
        if (RemoteConfig.IsStale(s_remoteConfigMaxAge)) RefreshRemoteConfig();
        if (Shop is { IsStale: true }) Fire(Shop.Refresh(m_hub, force: false));
    }

    void RefreshRemoteConfig()
    {
        if (IsConnected) Fire(RemoteConfig.RefreshAsync(m_hub!, LogInfo));
    }

    /// <summary>Settings decide what the storefront holds, unless the server has just sent that, too.</summary>
    void OnRemoteConfigApplied()
    {
        bool wasJustPushed = BackendClock.UtcNow - Shop!.LastPushAppliedUtc < TimeSpan.FromSeconds(10);
        if (IsConnected && !wasJustPushed && !IsConnectRefreshRunning) RefreshShop();
    }

    async Promise ForceRemoteConfigReadyAfterTimeoutAsync()
    {
        await Promise.Wait(RemoteConfigWaitSeconds);
        RemoteConfig.ForceReady("first-fetch timeout");
    }

    static async Promise RefreshIdTokenQuietlyAsync()
    {
        if (!IsInitialized || BackendAuth.Firebase is not { } firebase) return;
        try { await firebase.RefreshTokenAsync(); }
        catch (Exception e) { Log.Warning("[Backend] Foreground ID token refresh failed: " + e.GetBaseException().Message); }
    }
}
