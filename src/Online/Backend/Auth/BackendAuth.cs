using System.Diagnostics.CodeAnalysis;
using DorvoBrumo.Backend.Save;
using DorvoBrumo.IAP;
using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Auth;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Manages this install's account on the server and its session. Runs on the main thread, except for network and secure-store
/// calls; <see cref="GetAccessTokenAsync"/> may be called from any thread.
/// </summary>
public sealed class BackendAuth
{
    const string InstallMarkerPrefsKey = "qeb_identity_install_marker";
    const string CreatedPlayerPrefsKey = "qeb_identity_created_player";
    const string DeletedPlayerPrefsKey = "qeb_identity_deleted_player";

    /// <summary>
    /// Two markers on disk let the next connect finish a switch to another account after a crash: this one while the server's
    /// answer is awaited, the other until the switch has been acknowledged.
    /// </summary>
    const string SwitchPendingPrefsKey = "qeb_identity_switch_pending";

    const string SwitchAckPrefsKey = "qeb_identity_switch_ack";
    const double MaxTokenRetrySeconds = 15;

    static readonly TimeSpan s_refreshAhead = TimeSpan.FromSeconds(90);
    static readonly TimeSpan s_foregroundAhead = s_refreshAhead + TimeSpan.FromMinutes(2);

    readonly AuthRequests m_requests;
    readonly SignIn m_signIn;
    readonly Action<string>? m_log;

    readonly SynchronizationContext m_main = MainThread.SynchronizationContext;
    readonly CancellationToken m_appExit = App.ExitToken;
    readonly TaskCompletionSource m_ready = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <summary>Serializes changes of the login, each of which awaits the secure store.</summary>
    readonly SemaphoreSlim m_loginLock = new(1, 1);

    /// <summary>Grows when the login is replaced or forgotten, so that a refresh of the old one is dropped.</summary>
    int m_loginGeneration;

    string? m_refreshToken;
    string? m_accessToken;
    DateTime m_accessExpiresUtc;
    Task m_resolveInFlight = Task.CompletedTask;
    Task<bool> m_refreshInFlight = Task.FromResult(true);
    Task m_tokenWait = Task.CompletedTask;
    bool m_isFreshInstall;

    /// <param name="deviceId">Empty on platforms where it is no secret; sign-in by device id is then skipped.</param>
    public BackendAuth(
        BackendRoute route, string gameId, Func<string> deviceId, string platform, string build, bool sandbox, Action<string>? log)
    {
        m_log = log;
        m_requests = new AuthRequests(route, gameId, platform, build, sandbox, LogInfo, EnterLegacyMode);
        m_signIn = new SignIn(m_requests, deviceId, platform, session => AcceptAsync(session), LogInfo);
    }

    /// <summary>Raised with the previous id (empty if there was none) and the new one.</summary>
    public event Action<string, string>? PlayerChanged;

    /// <summary>The server has opened or renewed a session, and says whether this build must be updated.</summary>
    public event Action<bool>? SessionAnswered;

    public BackendAuthMode Mode { get; private set; }

    /// <summary>Completes with the first session, or when the server leaves the login to Firebase.</summary>
    public Task Ready => m_ready.Task;

    public bool IsReady => Ready.IsCompleted;

    public string? PlayerId { get; private set; }

    public string? SessionKind { get; private set; }

    /// <summary>How this run's first session came about: one of the <see cref="AuthOutcomes"/>.</summary>
    public string? StartupOutcome { get; private set; }

    /// <summary>A fresh install has got an existing account back.</summary>
    public bool RestoredWithoutLocalData { get; private set; }

    /// <summary>
    /// The account that the server has just made for this install, which inherits the progress on the disk. It is remembered,
    /// also across a restart, until the cloud save has copied that progress and calls <see cref="ForgetCreatedPlayer"/>.
    /// </summary>
    public string? CreatedThisLaunchPlayerId => Preferences.GetText(CreatedPlayerPrefsKey) is { Length: > 0 } id ? id : null;

    /// <summary>
    /// The account that was played here until the server deleted it. It is remembered, also across a restart, until nothing of it is
    /// left and the player knows.
    /// </summary>
    public string? DeletedPlayerId => Preferences.GetText(DeletedPlayerPrefsKey) is { Length: > 0 } id ? id : null;

    public bool IsSwitchAnswerPending => Preferences.GetInt(SwitchPendingPrefsKey) == 1;

    /// <summary>Null as long as the services are being created, since the login may begin before its kit is there.</summary>
    internal static FirebaseAuthWrapper? Firebase => SDKManager.HasInstance ? SDKManager.Instance.Firebase.Auth : null;

    internal bool IsWaitingForAnswer => m_requests.IsWaitingForAnswer;

    internal bool IsWaitingForToken => !m_tokenWait.IsCompleted;

    /// <inheritdoc cref="AuthRequests.RestBaseFromHubUrl"/>
    public static string RestBaseFromHubUrl(string? hubUrl) => AuthRequests.RestBaseFromHubUrl(hubUrl);

    /// <summary>Returns the id that was published before; empty for none.</summary>
    public static string PublishIdentity(string playerId)
    {
        string previous = BackendService.StoredPlayerId;
        if (Firebase is { } firebase) firebase.PublishIdentity(playerId);
        else Config.Set(BackendService.FirebaseUserIdKey, playerId);
        return previous;
    }

    public void Start()
    {
        bool hadLocalPlayerId = BackendService.StoredPlayerId.Length > 0;
        m_isFreshInstall = !Preferences.Has(InstallMarkerPrefsKey) && !hadLocalPlayerId;
        Preferences.SetInt(InstallMarkerPrefsKey, 1);
        Preferences.Save();
        m_resolveInFlight = m_signIn.StartAsync(hadLocalPlayerId, m_isFreshInstall);
    }

    public void NoteSessionKind(string? kind) => SessionKind = kind;

    public void ForgetCreatedPlayer() => DeletePreference(CreatedPlayerPrefsKey);

    public void ForgetDeletedPlayer() => DeletePreference(DeletedPlayerPrefsKey);

    /// <summary>Has no timeout. Cancelling ends only this caller's wait, not the refresh.</summary>
    public async Task<string?> GetAccessTokenAsync(CancellationToken cancellationToken = default)
    {
        if (!MainThread.IsCurrent) return await m_main.RunAsync(() => GetAccessTokenAsync(cancellationToken));
        await Ready;
        for (var margin = s_refreshAhead; Mode != BackendAuthMode.Legacy; margin = TimeSpan.Zero)
        {
            if (TryGetAccessToken(margin, out string? token)) return token;
            if (m_tokenWait.IsCompleted) m_tokenWait = RefreshUntilValidAsync();
            await m_tokenWait.WaitAsync(cancellationToken);
        }

        return BackendService.FirebaseIdToken;
    }

    /// <summary>Whether the token stays valid for at least the margin.</summary>
    public bool TryGetAccessToken(TimeSpan margin, out string? token)
    {
        token = m_accessToken;
        return token != null && BackendClock.UtcNow + margin < m_accessExpiresUtc;
    }

    /// <summary>The next request renews the token.</summary>
    public void InvalidateAccessToken() => m_accessExpiresUtc = DateTime.MinValue;

    public void OnForeground()
    {
        if (Mode == BackendAuthMode.Backend && !TryGetAccessToken(s_foregroundAhead, out _)) RefreshAsync().Abandon();
    }

    /// <summary>False after a failure that is worth retrying.</summary>
    public Task<bool> RefreshAsync() =>
        m_refreshInFlight.IsCompleted ? m_refreshInFlight = RefreshOnceAsync() : m_refreshInFlight;

    /// <summary>Signs in anew, beginning with the device's key.</summary>
    public Task OnSessionRevokedAsync() =>
        m_resolveInFlight.IsCompleted ? m_resolveInFlight = RestartFromDeviceKeyAsync() : m_resolveInFlight;

    public void MarkSwitchAnswerPending()
    {
        Preferences.SetInt(SwitchPendingPrefsKey, 1);
        Preferences.Save();
    }

    public void ClearSwitchAnswerPending() => DeletePreference(SwitchPendingPrefsKey);

    public bool TryGetPendingSwitchAck([NotNullWhen(true)] out string? switchId, [NotNullWhen(true)] out string? playerId)
    {
        (switchId, playerId) = Preferences.GetText(SwitchAckPrefsKey).Split(':', 2) is [{ Length: > 0 } id, var player]
            ? (id, player)
            : default;
        return switchId != null && playerId != null;
    }

    public void ClearPendingSwitchAck() => DeletePreference(SwitchAckPrefsKey);

    /// <summary>
    /// Adopts the other account's session. The device key is kept, and still signs in to the device's own account.
    /// </summary>
    public async Task AdoptSwitchAsync(AccountSwitchDto accountSwitch)
    {
        await m_loginLock.WaitAsync();
        try
        {
            m_loginGeneration++;
            if (!await StoreRefreshTokenAsync(accountSwitch.RefreshToken))
                LogInfo("Could not store the switched session's refresh token; the next launch reopens the phone account.");
            TakeSession(accountSwitch.PlayerId, accountSwitch.Kind, accountSwitch.AccessToken, accountSwitch.ExpiresIn);
        }
        finally
        {
            m_loginLock.Release();
        }

        string playerId = accountSwitch.PlayerId ?? "";
        Preferences.SetText(SwitchAckPrefsKey, accountSwitch.SwitchId + ":" + playerId);
        ClearSwitchAnswerPending();
        string previous = PublishIdentity(playerId);
        if (previous != playerId) Listeners.Notify(PlayerChanged, previous, playerId);
        LogInfo($"Switched to player {playerId} ({accountSwitch.Kind}, {accountSwitch.Reason}).");
    }

    /// <summary>After this, the next start counts as a new install. Nothing signs in again before then.</summary>
    public async Task ForgetLocalIdentityAsync()
    {
        await ForgetLoginAsync();
        if (await SecureStore.GetAsync(SignIn.DeviceKeyKey, SecureScope.Persistent) is { Length: > 0 } key)
            await SignIn.ForgetDeviceKeyAsync(key);
        await SecureStore.DeleteAsync(SignIn.InstallRequestIdKey, SecureScope.Persistent);
        ClearSwitchAnswerPending();
        ClearPendingSwitchAck();
        LogInfo("Local identity forgotten (refresh token, device key, install request id).");
    }

    /// <param name="expectedGeneration">For a refresh: the login that it belongs to.</param>
    async Task AcceptAsync(AuthSessionResponse session, int? expectedGeneration = null)
    {
        // Before the keys are stored: with them a restarted program would sign in as if the account had always been there.
        if (expectedGeneration == null)
        {
            NoteSignIn(session);
            await Preferences.SaveAsync();
        }

        if (session.DeviceKey is { Length: > 0 } key) await SecureStore.SetAsync(SignIn.DeviceKeyKey, key, SecureScope.Persistent);

        bool changed;
        await m_loginLock.WaitAsync();
        try
        {
            if (expectedGeneration is { } expected && expected != m_loginGeneration)
            {
                LogInfo("A token refresh that started before the login changed came back; its answer is dropped.");
                return;
            }

            if (!await StoreRefreshTokenAsync(session.RefreshToken))
                LogInfo("Could not store the refresh token; this launch keeps using it from memory.");
            changed = PlayerId != session.PlayerId;
            TakeSession(session.PlayerId, session.Kind, session.AccessToken, session.ExpiresIn);
        }
        finally
        {
            m_loginLock.Release();
        }

        Publish(session, changed);
        LogInfo($"Session open for player {session.PlayerId} ({session.Kind}, {session.Outcome}).");
        m_ready.TrySetResult();
    }

    void NoteSignIn(AuthSessionResponse session)
    {
        if (StartupOutcome == null)
        {
            StartupOutcome = session.Outcome;
            RestoredWithoutLocalData = m_isFreshInstall
                && session.Outcome is not (AuthOutcomes.Created or AuthOutcomes.InstallReplayed or AuthOutcomes.Refreshed);
        }

        bool isNew = session.Outcome == AuthOutcomes.Created
            || session.Outcome == AuthOutcomes.InstallReplayed && Preferences.Has(SignIn.InstallUnansweredPrefsKey);
        if (isNew) Preferences.SetText(CreatedPlayerPrefsKey, session.PlayerId!);
        // The device's own account was deleted, which isn't the one that is played while it visits another.
        bool isDeleted = session.Outcome == AuthOutcomes.Replaced
            && BackendService.Instance.Session.AuthSessionKind is null or AccountSession.HomeSessionKind;
        if (isDeleted) Preferences.SetText(DeletedPlayerPrefsKey, BackendService.StoredPlayerId);
        if (isNew || isDeleted) InFlightPurchases.HandOver(BackendService.StoredPlayerId, session.PlayerId!);
        Preferences.Delete(SignIn.InstallUnansweredPrefsKey);
        Preferences.Save();
    }

    async Task<bool> StoreRefreshTokenAsync(string? token)
    {
        m_refreshToken = token;
        return token != null && await SecureStore.SetAsync(SignIn.RefreshTokenKey, token, SecureScope.DeviceOnly);
    }

    void TakeSession(string? playerId, string? kind, string? accessToken, int expiresIn)
    {
        (PlayerId, SessionKind, Mode) = (playerId, kind, BackendAuthMode.Backend);
        m_accessToken = accessToken;
        m_accessExpiresUtc = BackendClock.UtcNow.AddSeconds(Math.Max(0, expiresIn));
        if (CreatedThisLaunchPlayerId != playerId) ForgetCreatedPlayer();
    }

    async Task RefreshUntilValidAsync()
    {
        for (double delay = 1; ; delay = Math.Min(MaxTokenRetrySeconds, delay * 2))
        {
            await RefreshAsync();
            if (TryGetAccessToken(TimeSpan.Zero, out _) || Mode == BackendAuthMode.Legacy) return;
            await BackendClock.Delay(delay, m_appExit);
        }
    }

    async Task<bool> RefreshOnceAsync()
    {
        int generation = m_loginGeneration;
        string? token = m_refreshToken ?? await SecureStore.GetAsync(SignIn.RefreshTokenKey, SecureScope.DeviceOnly);
        if (string.IsNullOrEmpty(token))
        {
            await OnSessionRevokedAsync();
            return true;
        }

        var answer = await m_signIn.RefreshAsync(token);
        if (generation != m_loginGeneration) LogInfo("A token refresh that started before the login changed came back; ignored.");
        else if (answer.Session is { } session) await AcceptAsync(session, generation);
        else if (answer.IsTerminal401) await OnSessionRevokedAsync();
        else
        {
            if (Mode != BackendAuthMode.Legacy)
                LogInfo($"Token refresh failed ({answer.StatusCode} {answer.Error}) — the hub will retry.");
            return false;
        }

        return true;
    }

    async Task RestartFromDeviceKeyAsync()
    {
        LogInfo("Session revoked — reopening the phone account.");
        await ForgetLoginAsync();
        await m_signIn.ResolveUntilDoneAsync(fromDeviceKey: true);
    }

    async Task ForgetLoginAsync()
    {
        m_accessToken = null;
        await m_loginLock.WaitAsync();
        try
        {
            m_loginGeneration++;
            (m_accessToken, m_refreshToken) = (null, null);
            await SecureStore.DeleteAsync(SignIn.RefreshTokenKey, SecureScope.DeviceOnly);
        }
        finally
        {
            m_loginLock.Release();
        }
    }

    /// <summary>A listener that throws must not make the sign-in fail.</summary>
    void Publish(AuthSessionResponse session, bool changed)
    {
        try
        {
            string playerId = session.PlayerId!;
            string previous = PublishIdentity(playerId);
            // Any other game than the one that is here brings its id along.
            bool inheritsGame = PlayerSaveOwner.StoredUid != playerId && !PlayerSaveOwner.IsReplaced;
            if (changed && inheritsGame && (previous.Length > 0 ? previous != playerId : !string.IsNullOrEmpty(session.TalvenId)))
            {
                Log.Guard("Failed to adopt the account's talven id at login.",
                    () => AnalyticsManager.Instance.AdoptTalvenIdForSwitch(session.TalvenId));
            }

            if (OutcomeAnalytics(playerId, session.Outcome) is { } outcome) TalvenAnalytics.SendEvent(outcome);
            if (changed || previous != playerId) Listeners.Notify(PlayerChanged, previous, playerId);
            Listeners.Notify(SessionAnswered, session.UpdateRequired);
        }
        catch (Exception e)
        {
            Log.Exception(e);
        }
    }

    AnalyticsEvent? OutcomeAnalytics(string playerId, string? outcome) => outcome switch
    {
        AuthOutcomes.Created => new AccountCreatedAnalyticsEvent(playerId, "install", ""),
        AuthOutcomes.Replaced => new AccountCreatedAnalyticsEvent(playerId, "phone_account_deleted", ""),
        AuthOutcomes.DeviceKey when !RestoredWithoutLocalData => null,
        AuthOutcomes.DeviceKey or AuthOutcomes.DeviceId or AuthOutcomes.Migrated or AuthOutcomes.LegacyDevice
            or AuthOutcomes.InstallReplayed => new AccountRestoredAnalyticsEvent(playerId, outcome, RestoredWithoutLocalData),
        _ => null,
    };

    void EnterLegacyMode()
    {
        if (Mode == BackendAuthMode.Legacy) return;
        Mode = BackendAuthMode.Legacy;
        LogInfo("The backend has the new login off for this game — using Firebase tokens this session.");
        FirebaseAuthWrapper.PreferFirebaseIdentity();
        Firebase?.ClaimIdentityForFirebase();
        m_ready.TrySetResult();
    }

    static void DeletePreference(string key)
    {
        Preferences.Delete(key);
        Preferences.Save();
    }

    void LogInfo(string line) => m_log?.Invoke("[Auth] " + line);
}

/// <summary>Which service authenticates the player.</summary>
public enum BackendAuthMode
{
    /// <summary>Not known yet.</summary>
    None = 0,

    Backend = 1,

    /// <summary>The server has its own login switched off and takes Firebase's tokens.</summary>
    Legacy = 2,
}
