using DorvoBrumo.Backend.Auth;
using DorvoBrumo.Backend.Save;
using Engine.Loop;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.IAP;
using ZarederIdeve.Contracts.Entities.Players;
using ZarederIdeve.Contracts.Entities.Players.Auth;
using ZarederIdeve.Contracts.Entities.Referrals;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// The game's only gateway to its server. Without an address it stays local: it never connects, and every call answers at once
/// with its empty result. A call that is refused or gets no answer gives that too, and the log says why. All of it runs on the
/// main thread, and all its events are raised there.
/// </summary>
public sealed class BackendService : Service<BackendService>
{
    internal const string FirebaseUserIdKey = "firebase_user_id";

    const string FirebaseIdTokenKey = "firebase_id_token";
    const string AccountEntitlementsKey = "account_entitlements";
    const double StaleSweepSeconds = 60;
    const float RemoteConfigWaitSeconds = 15;

    static readonly TimeSpan s_remoteConfigMaxAge = TimeSpan.FromMinutes(30);

    readonly ConnectSync m_sync;
    string m_url = "";
    double m_nextStaleSweep;

    public BackendService()
    {
        Link = new HubLink(this, Listen, () => m_sync!.RunAsync());
        Session = new AccountSession(this);
        Profile = new ProfileSync(this);
        Progress = new ProgressSync(this);
        Attribution = new InstallAttribution(this);
        m_sync = new ConnectSync(this, Link, Session, OnUpToDate, RequestSwitchResume);
    }

    /// <summary>A connection is up and all server-backed data has been refreshed. Raised after each reconnect too.</summary>
    public event Action? Connected;

    /// <summary>Raised with null while a new connection is being made.</summary>
    public event Action<Player?>? PlayerChanged;

    /// <summary>A switch was cut short, and the sign-in has to finish it.</summary>
    public event Action<AccountSwitchDto>? SwitchResumeRequested;

    /// <summary>The server refuses saves from this build.</summary>
    public event Action? SaveRefusedForClientUpdate;

    public event Action<ReferralAttribution>? ReferralAttributionUpdated;

    public event Action<NewsItemDto>? NewsReceived;

    /// <summary>The address of the main hub, unless this run was started with another.</summary>
    [Authored] public string Url { get; set; } = "";

    public override int ExecutionOrder => -50;

    public HubLink Link { get; }

    public AccountSession Session { get; }

    public ProfileSync Profile { get; }

    public ProgressSync Progress { get; }

    public InstallAttribution Attribution { get; }

    public BackendRemoteConfig RemoteConfig { get; private set; } = null!;

    public Leaderboards Leaderboards { get; private set; } = null!;

    /// <summary>Null before the late creation.</summary>
    public BackendShop? Shop { get; private set; }

    /// <summary>Null while the game stays local.</summary>
    public BackendRoute? Route { get; private set; }

    /// <summary>Null while the game stays local.</summary>
    public BackendAuth? Auth { get; private set; }

    /// <summary>Null until the server has sent it over the present connection.</summary>
    public Player? Player { get; private set; }

    /// <summary>Set by the sign-in flow. Meanwhile nothing is synced, and only that flow may replace the hub.</summary>
    public bool SwitchInProgress { get; set; }

    /// <summary>The timestamp of the account's save, as the server reported it at the last connect.</summary>
    public DateTime? LastSaveCursor { get; set; }

    /// <summary>Empty until the first sign-in; known offline from then on.</summary>
    public string PlayerId => StoredPlayerId;

    public string DeviceId => CommonAnalyticsValues.DeviceId;

    public string ResolvedHubUrl => Route?.HubUrl ?? m_url;

    public bool IsConfigured => m_url.Length > 0 && BackendConfig.Enabled;

    public bool IsConnected => Link.IsConnected;

    public bool IsPlayerReady => IsConnected && Player != null;

    /// <summary>No account switch or save reset is pending, so nothing that is granted now will be overwritten.</summary>
    public bool IsSessionSettled => IsPlayerReady && !IsAccountChanging;

    /// <summary>A debug switch, which the next start remembers.</summary>
    public bool ForceRelay
    {
        get => Route?.Forced ?? false;
        set
        {
            RouteSetup.StoreForced(value);
            Route?.SetForced(value);
        }
    }

    public static bool SaveResetPending => PlayerSaveService.Instance.IsSwitchResetPending;

    public string? CountryCode => Player?.CountryCode ?? Leaderboards.CachedCountryPlayerBoard?.CountryCode;

    internal static string StoredPlayerId => Config.Get(FirebaseUserIdKey, "");

    internal static string? FirebaseIdToken => Config.Get<string>(FirebaseIdTokenKey);

    internal static string PlatformName => ApplicationUtility.IsIOS ? "ios" : "android";

    internal SynchronizationContext MainContext { get; private set; } = null!;

    internal bool HasHub => Link.Hub != null;

    /// <summary>Nothing of this device's game may reach the account that is signed in, nor the other way round.</summary>
    internal bool IsAccountChanging => SwitchInProgress || SaveResetPending || !PlayerSaveOwner.IsSignedIn;

    internal bool HasBackendLogin => Auth?.Mode == BackendAuthMode.Backend;

    public static string Describe(Exception exception)
    {
        var cause = exception.GetBaseException();
        string text = $"{exception.GetType().Name}: {exception.Message}";
        return cause == exception ? text : $"{text} → {cause.GetType().Name}: {cause.Message}";
    }

    public override void OnCreate()
    {
        base.OnCreate();
        MainContext = MainThread.SynchronizationContext;
        RemoteConfig = new BackendRemoteConfig(LogInfo);
    }

    public override void OnLateCreate()
    {
        base.OnLateCreate();
        Shop = new BackendShop(LogInfo);
        RemoteConfig.Applied += OnRemoteConfigApplied;
        MonetizationCounters.BumpSession();
        if (!RemoteConfig.IsReady) ForceRemoteConfigReadyAfterTimeoutAsync().Forget();
        RemoteConfig.ReportPendingExposures();
        Leaderboards = new Leaderboards(this);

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
        if (!HasHub) return;
        Link.Watch();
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
        if (IsConfigured && !IsConnected && !Link.IsConnecting) Fire(Link.ConnectAsync());
        RefreshRemoteConfig();
        RefreshIfStale();
    }

    public override void OnQuit()
    {
        base.OnQuit();
        Link.Close();
    }

    /// <summary>Fire and forget: a failure of the task is logged.</summary>
    /// <param name="kind">Names the task in the log.</param>
    public void Fire(Task task, string kind = "Backend") => _ = WatchAsync(task, kind);

    public bool HasEntitlement(string? name)
    {
        if (string.IsNullOrEmpty(name)) return false;
        if (Player?.Entitlements is { } held) return held.Contains(name);
        var remembered = Config.Get(AccountEntitlementsKey, "", ConfigFlags.Default).AsSpan();
        foreach (var part in remembered.Split(','))
        {
            if (remembered[part].SequenceEqual(name)) return true;
        }

        return false;
    }

    public void PublishPlayerChanged()
    {
        if (Player?.Entitlements is { } held) Config.Set(AccountEntitlementsKey, string.Join(',', held));
        Listeners.Notify(PlayerChanged, Player);
    }

    /// <summary>Fetches the player's record again. False if none has come for this account.</summary>
    public async Task<bool> RefreshPlayerAsync()
    {
        if (SwitchInProgress) return false;
        string playerId = PlayerId;
        var answer = await CallAsync("GetPlayer (refresh)", hub => hub.GetPlayer(new GetPlayerDto()));
        if (answer?.Player == null || SwitchInProgress || PlayerId != playerId) return false;
        TakePlayer(answer.Player);
        return true;
    }

    public void NoteProviderLinked(string? provider)
    {
        if (Player == null || string.IsNullOrEmpty(provider)) return;
        var links = (Player.SocialAuth ??= new PlayerSocialAuth()).Providers ??= [];
        links.TryAdd(provider, new SocialAuthProviderData { LinkDate = BackendClock.UtcNow });
        PublishPlayerChanged();
    }

    public Task<GetPlayerSaveResponseDto?> GetPlayerSaveAsync(DateTime? known) =>
        CallAsync("GetPlayerSave", hub => hub.GetPlayerSave(new GetPlayerSaveDto { KnownTimestamp = known }));

    public async Task<UpdatePlayerSaveResponseDto?> UpdatePlayerSaveAsync(UpdatePlayerSaveDto dto)
    {
        var result = await SendAsync("UpdatePlayerSave", hub => hub.UpdatePlayerSave(dto));
        if (result is { Success: true }) return result.Value1;
        if (result?.ErrorCode != GameExceptions.ClientUpdateRequired) return null;

        Log.Warning("[BackendService] UpdatePlayerSave refused: this build must update before it may write the account's save.");
        Listeners.Notify(SaveRefusedForClientUpdate,
            static e => Log.Warning($"[BackendService] A SaveRefusedForClientUpdate handler threw: {e}"));
        return null;
    }

    public void RefreshShop()
    {
        if (HasHub && Shop != null) Fire(Shop.Refresh(Link.Hub, force: true));
    }

    public async Task<bool> SaveIAPRecordsAsync(List<IAPRecord> records)
    {
        var result = await SendAsync("SaveIAPRecords", hub => hub.SaveIAPRecords(new SaveIAPRecordsDto(records)));
        if (result is not { Success: true }) return false;
        LogInfo($"SaveIAPRecords: stored {records.Count} record(s).");
        return true;
    }

    /// <summary>
    /// Unlike the other calls, this one throws if it doesn't get through, so that its job can retry. Applies the storefront that
    /// comes with the answer.
    /// </summary>
    public async Task<CallResult<SaveIAPRecordsResponseDto>?> SaveIAPRecords(SaveIAPRecordsDto dto)
    {
        if (!IsConnected) throw new InvalidOperationException("Cannot save IAP records while the backend is disconnected.");
        var result = await Shop!.SaveRecordsAsync(Link.Hub!, dto);
        if (result is { Success: true } && result.Value1?.Shop == null) RefreshShop();
        return result;
    }

    /// <summary>Any thread may call. The callback gets a sentence about the outcome, on the main thread.</summary>
    public void AdvertiseTestDevice(string? code, Action<string>? callback)
    {
        if (MainThread.IsCurrent) Fire(AdvertiseTestDeviceAsync(code, callback));
        else MainContext.Post(() => AdvertiseTestDevice(code, callback));
    }

    public Task<ReportReferralAttributionResponseDto?> ReportReferralAttributionAsync(ReportReferralAttributionDto dto) =>
        CallAsync("ReportReferralAttribution", hub => hub.ReportReferralAttribution(dto));

    public Task<GetReferralAttributionResponseDto?> GetReferralAttributionAsync() =>
        CallAsync("GetReferralAttribution", hub => hub.GetReferralAttribution(new GetReferralAttributionDto()));

    public Task<GetRefereeAttributionsResponseDto?> GetRefereeAttributionsAsync(int limit, DateTime updatedAfter) =>
        CallAsync("GetRefereeAttributions", hub => hub.GetRefereeAttributions(new GetRefereeAttributionsDto(limit, updatedAfter)));

    public Task<ReportAdEcpmResponseDto?> ReportAdEcpmAsync(ReportAdEcpmDto dto) =>
        CallAsync("ReportAdEcpm", hub => hub.ReportAdEcpm(dto));

    public async Task<List<NewsItemDto>?> GetNewsFeedAsync()
    {
        var result = await SendAsync("GetNewsFeed", hub => hub.GetNewsFeed(new GetNewsFeedDto()));
        return result is { Success: true } ? result.Value1?.Items ?? [] : null;
    }

    public async Task<List<IAPRecord>?> GetIAPRecordsAsync()
    {
        var result = await SendAsync("GetIAPRecords", hub => hub.GetIAPRecords(new GetIAPRecordsDto()));
        return result is { Success: true } ? result.Value1?.Records ?? [] : null;
    }

    public async Task<GetBakedDataResponseDto?> GetBakedDataAsync(string context, int knownVersion)
    {
        string label = $"GetBakedData({context})";
        var data = await CallAsync(label, hub => hub.GetBakedData(new() { Context = context, KnownVersion = knownVersion }));
        if (data != null) LogInfo($"{label}: {data.Code} v{data.Version}.");
        return data;
    }

    /// <summary>Whether the call succeeded. Logs the reason if not.</summary>
    public bool Ok(CallResult? result, string what)
    {
        if (result == null) Log.Warning($"[BackendService] {what} returned no envelope.");
        else if (result.ClientException is { } failure)
            Log.Warning($"[BackendService] {what} failed on the client: {failure.Message}");
        else if (!result.Success) Log.Warning($"[BackendService] {what} rejected (code {result.ErrorCode}): {result.Message}");
        else return true;
        return false;
    }

    /// <summary>Takes the newest record of the player, unless it is another one's, whose game hasn't come yet.</summary>
    internal void TakePlayer(Player? player)
    {
        if (player?.Id != PlayerSaveOwner.Id) return;
        Player = player;
        PublishPlayerChanged();
    }

    internal void ForgetPlayer() => Player = null;

    /// <summary>The answer's record if the call has succeeded.</summary>
    internal async Task<T?> CallAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call) where T : class =>
        await SendAsync(label, call) is { Success: true } result ? result.Value1 : null;

    /// <summary>The envelope, successful or not; null at once while there is no connection. Never throws.</summary>
    internal async Task<CallResult<T>?> SendAsync<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call)
    {
        if (!IsConnected) return null;
        try
        {
            var result = await call(Link.Hub!);
            Ok(result, label);
            return result;
        }
        catch (Exception e)
        {
            Log.Warning($"[BackendService] {label} transport failure: {e.Message}");
            return null;
        }
    }

    internal void RefreshRemoteConfig()
    {
        if (IsConnected) Fire(RemoteConfig.RefreshAsync(Link.Hub!, LogInfo));
    }

    internal void LogInfo(string line) => Log.Message($"[BackendService] {line}");

    void GoOnline()
    {
        Route = RouteSetup.Create(m_url, LogInfo);
        // A desktop's device id could be forged, so it isn't used to sign in; the device key restores an account.
        Auth = new BackendAuth(
            Route, BackendConfig.GameId, () => "", PlatformName, CommonAnalyticsValues.BuildNumber,
            ApplicationUtility.IsSandbox, LogInfo);
        Auth.PlayerChanged += OnAuthPlayerChanged;
        Session.Restore(PlayerId);
        Auth.Start();
        Fire(Link.ConnectAsync());
    }

    void OnAuthPlayerChanged(string previousPlayerId, string playerId)
    {
        LogInfo($"Backend identity changed from '{previousPlayerId}' to '{playerId}'.");
        Session.Restore(playerId);
        if (HasHub && !Link.IsConnecting && !SwitchInProgress) Fire(Link.ReconnectAsync());
    }

    /// <summary>Settings decide what the storefront holds, unless the server has just sent that, too.</summary>
    void OnRemoteConfigApplied()
    {
        bool wasJustPushed = BackendClock.UtcNow - Shop!.LastPushAppliedUtc < TimeSpan.FromSeconds(10);
        if (IsConnected && !wasJustPushed && !m_sync.IsRunning) RefreshShop();
    }

    async Promise ForceRemoteConfigReadyAfterTimeoutAsync()
    {
        await Promise.Wait(RemoteConfigWaitSeconds);
        RemoteConfig.ForceReady("first-fetch timeout");
    }

    void RefreshIfStale()
    {
        if (!IsConnected || m_sync.IsRunning) return;
        if (RemoteConfig.IsStale(s_remoteConfigMaxAge)) RefreshRemoteConfig();
        if (Shop is { IsStale: true }) Fire(Shop.Refresh(Link.Hub, force: false));
    }

    static async Promise RefreshIdTokenQuietlyAsync()
    {
        if (!IsInitialized || BackendAuth.Firebase is not { } firebase) return;
        try { await firebase.RefreshTokenAsync(); }
        catch (Exception e) { Log.Warning("[Backend] Foreground ID token refresh failed: " + e.GetBaseException().Message); }
    }

    void OnUpToDate()
    {
        Leaderboards.Prefetch();
        Listeners.Notify(Connected, static e => Log.Warning($"[BackendService] A Connected handler threw: {e}"));
    }

    /// <summary>Until the sign-in gets to it, the game goes on with the old account and sends all that belongs to it.</summary>
    void RequestSwitchResume(AccountSwitchDto lost)
    {
        LogInfo($"[Switch] Resuming lost switch {lost.SwitchId} to player {lost.PlayerId} ({lost.Reason}).");
        Listeners.Notify(SwitchResumeRequested, lost, static e =>
            Log.Exception(new InvalidOperationException("[BackendService] SwitchResumeRequested handler failed.", e)));
    }

    void Listen(GameHubConnection hub)
    {
        hub.ShopUpdated += shop => MainContext.Post(() => Shop!.OnPushed(shop, hub));
        hub.RemoteConfigChanged += config => MainContext.Post(() => OnRemoteConfigPushed(config));
        hub.NewsReceived += item => MainContext.Post(() => Listeners.Notify(NewsReceived, item));
        hub.AttributionResolved += push =>
        {
            if (push?.Attribution is { } verdict) MainContext.Post(() => Attribution.Take(verdict, InstallAttribution.PushSource));
        };
        hub.ReferralAttributionUpdated += push =>
        {
            if (push?.Attribution is { } referral) MainContext.Post(() => Listeners.Notify(ReferralAttributionUpdated, referral));
        };
    }

    void OnRemoteConfigPushed(GetRemoteConfigResponseDto push)
    {
        if (!RemoteConfig.TryTakePushed(push, LogInfo)) RefreshRemoteConfig();
    }

    async Task AdvertiseTestDeviceAsync(string? code, Action<string>? callback)
    {
        string outcome = await TestDevice.AdvertiseAsync(IsConnected ? Link.Hub : null, code);
        LogInfo("[TestUser] " + outcome);
        callback?.Invoke(outcome);
    }

    static async Task WatchAsync(Task task, string kind)
    {
        try { await task; }
        catch (OperationCanceledException) { }
        catch (Exception e) { Log.Warning($"[BackendService] {kind} task failed: {Describe(e.GetBaseException())}"); }
    }
}
