using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Auth;

namespace DorvoBrumo.Backend.Auth;

/// <summary>
/// Manages this install's account on the server and its session. Runs on the main thread, except for network and secure-store
/// calls; <see cref="GetAccessTokenAsync"/> may be called from any thread.
/// </summary>
/// <param name="deviceId">Empty on platforms where it is no secret; sign-in by device id is then skipped.</param>
public sealed partial class BackendAuth(
    BackendRoute route, string gameId, Func<string> deviceId, string platform, string build, bool sandbox, Action<string>? log)
{
    const string RefreshTokenKey = "qeb.refresh_token";
    const string DeviceKeyKey = "qeb.device_key";
    const string InstallRequestIdKey = "qeb.install_request_id";
    const string ClientInstanceIdKey = "qeb.client_instance_id";
    const string InstallMarkerPrefsKey = "qeb_identity_install_marker";
    const string CreatedPlayerPrefsKey = "qeb_identity_created_player";

    readonly SynchronizationContext m_main = MainThread.SynchronizationContext;
    readonly CancellationToken m_appExit = App.ExitToken;
    readonly TaskCompletionSource m_ready = new(TaskCreationOptions.RunContinuationsAsynchronously);

    /// <summary>Serializes changes of the login, each of which awaits the secure store.</summary>
    readonly SemaphoreSlim m_loginLock = new(1, 1);

    /// <summary>Grows when the login is replaced or forgotten, so that a refresh of the old one is dropped.</summary>
    int m_loginGeneration;

    string? m_refreshToken;
    Task m_resolveInFlight = Task.CompletedTask;
    bool m_hadLocalPlayerId;
    bool m_isFreshInstall;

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

    public void Start()
    {
        m_hadLocalPlayerId = BackendService.StoredPlayerId.Length > 0;
        m_isFreshInstall = m_mustDropOldLogin = !Preferences.Has(InstallMarkerPrefsKey) && !m_hadLocalPlayerId;
        Preferences.SetInt(InstallMarkerPrefsKey, 1);
        Preferences.Save();
        m_resolveInFlight = ResolveUntilDoneAsync(fromDeviceKey: false);
    }

    public void NoteSessionKind(string? kind) => SessionKind = kind;

    public void ForgetCreatedPlayer() => DeletePreference(CreatedPlayerPrefsKey);

    /// <param name="expectedGeneration">For a refresh: the login that it belongs to.</param>
    async Task<StepResult> AcceptAsync(AuthSessionResponse session, int? expectedGeneration = null)
    {
        bool isFirst = expectedGeneration == null && StartupOutcome == null;
        // Before the keys are stored: with them a restarted program would sign in as if the account had always been there.
        if (isFirst) NoteFirstSession(session);
        if (session.DeviceKey is { Length: > 0 } key) await SecureStore.SetAsync(DeviceKeyKey, key, SecureScope.Persistent);

        bool changed;
        await m_loginLock.WaitAsync();
        try
        {
            if (expectedGeneration is { } expected && expected != m_loginGeneration)
            {
                LogInfo("A token refresh that started before the login changed came back; its answer is dropped.");
                return StepResult.Done;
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
        return StepResult.Done;
    }

    void NoteFirstSession(AuthSessionResponse session)
    {
        StartupOutcome = session.Outcome;
        RestoredWithoutLocalData = m_isFreshInstall
            && session.Outcome is not (AuthOutcomes.Created or AuthOutcomes.InstallReplayed or AuthOutcomes.Refreshed);
        bool isNew = session.Outcome == AuthOutcomes.Created
            || session.Outcome == AuthOutcomes.InstallReplayed && Preferences.Has(InstallUnansweredPrefsKey);
        if (isNew && !m_bindingRefused) Preferences.SetText(CreatedPlayerPrefsKey, session.PlayerId!);
        Preferences.Delete(InstallUnansweredPrefsKey);
        Preferences.Save();
    }

    async Task<bool> StoreRefreshTokenAsync(string? token)
    {
        m_refreshToken = token;
        return token != null && await SecureStore.SetAsync(RefreshTokenKey, token, SecureScope.DeviceOnly);
    }

    void TakeSession(string? playerId, string? kind, string? accessToken, int expiresIn)
    {
        (PlayerId, SessionKind, Mode) = (playerId, kind, BackendAuthMode.Backend);
        m_accessToken = accessToken;
        m_accessExpiresUtc = BackendClock.UtcNow.AddSeconds(Math.Max(0, expiresIn));
        if (CreatedThisLaunchPlayerId != playerId) ForgetCreatedPlayer();
    }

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

    void LogInfo(string line) => log?.Invoke("[Auth] " + line);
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
