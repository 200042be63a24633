using Engine.Device;
using Engine.Loop;
using ZarederIdeve.Contracts.Auth;

namespace DorvoBrumo.Backend.Auth;

/// <summary>Obtains a session: tries each stored credential in turn, and finally registers a new install.</summary>
/// <param name="accept">Takes the session that was obtained.</param>
sealed class SignIn(
    AuthRequests requests, Func<string> deviceId, string platform, Func<AuthSessionResponse, Task> accept, Action<string> log)
{
    public const string RefreshTokenKey = "qeb.refresh_token";
    public const string DeviceKeyKey = "qeb.device_key";
    public const string InstallRequestIdKey = "qeb.install_request_id";

    /// <summary>
    /// Set while an install request is unanswered. If the server then recognises the request, the install still counts as new.
    /// </summary>
    public const string InstallUnansweredPrefsKey = "qeb_identity_install_unanswered";

    const string ClientInstanceIdKey = "qeb.client_instance_id";
    const int MaxMigrationWaits = 5;
    const double MaxRetrySeconds = 30;
    const double FirebaseStateWaitSeconds = 120;

    string? m_clientInstanceId;
    int m_migrationWaits;
    bool m_hadLocalPlayerId;
    bool m_mustDropOldLogin;

    public Task StartAsync(bool hadLocalPlayerId, bool isFreshInstall)
    {
        (m_hadLocalPlayerId, m_mustDropOldLogin) = (hadLocalPlayerId, isFreshInstall);
        return ResolveUntilDoneAsync(fromDeviceKey: false);
    }

    public async Task ResolveUntilDoneAsync(bool fromDeviceKey)
    {
        double delay = 2;
        for (int attempt = 1; ; attempt++)
        {
            try
            {
                if (await ResolveOnceAsync(fromDeviceKey) is StepResult.Done or StepResult.Legacy) return;
            }
            catch (Exception e)
            {
                log($"Resolve attempt {attempt} threw {e.GetType().Name}: {e.Message}");
            }

            log($"Resolve attempt {attempt} could not reach the backend — retrying in {delay:0}s.");
            await BackendClock.Delay(delay);
            delay = Math.Min(MaxRetrySeconds, delay * 2);
        }
    }

    public async Task<AuthAnswer> RefreshAsync(string token)
    {
        await EnsureClientInstanceIdAsync();
        return await PostRefreshAsync(token);
    }

    /// <summary>Deletes the key only if it is still the stored one; a newer key stays.</summary>
    public static async Task ForgetDeviceKeyAsync(string key)
    {
        if (await SecureStore.GetAsync(DeviceKeyKey, SecureScope.Persistent) == key)
            await SecureStore.DeleteAsync(DeviceKeyKey, SecureScope.Persistent);
    }

    async Task<StepResult> ResolveOnceAsync(bool fromDeviceKey)
    {
        await EnsureClientInstanceIdAsync();
        if (m_mustDropOldLogin)
        {
            m_mustDropOldLogin = false;
            await SecureStore.DeleteAsync(RefreshTokenKey, SecureScope.DeviceOnly);
            log("Fresh install: dropped any refresh token the Keychain kept from before the uninstall.");
        }

        var result = fromDeviceKey ? StepResult.Next : await TryRefreshTokenAsync();
        if (result == StepResult.Next) result = await TryDeviceKeyAsync();
        if (result == StepResult.Next) result = await TryMigrateAsync();
        if (result == StepResult.Next) result = await TryDeviceIdAsync();
        return result == StepResult.Next ? await TryInstallAsync() : result;
    }

    async Task EnsureClientInstanceIdAsync()
    {
        m_clientInstanceId ??= await SecureStore.GetAsync(ClientInstanceIdKey, SecureScope.DeviceOnly);
        if (!string.IsNullOrEmpty(m_clientInstanceId)) return;
        m_clientInstanceId = Guid.NewGuid().ToString("N");
        await SecureStore.SetAsync(ClientInstanceIdKey, m_clientInstanceId, SecureScope.DeviceOnly);
    }

    async Task<StepResult> TryRefreshTokenAsync()
    {
        if (await SecureStore.GetAsync(RefreshTokenKey, SecureScope.DeviceOnly) is not { Length: > 0 } token)
            return StepResult.Next;
        var answer = await PostRefreshAsync(token);
        if (!answer.IsTerminal401) return await FinishStepAsync(answer);
        log($"Refresh token refused ({answer.Error}) — continuing with the device key.");
        await SecureStore.DeleteAsync(RefreshTokenKey, SecureScope.DeviceOnly);
        return StepResult.Next;
    }

    async Task<StepResult> TryDeviceKeyAsync()
    {
        if (await SecureStore.GetAsync(DeviceKeyKey, SecureScope.Persistent) is not { Length: > 0 } key) return StepResult.Next;
        var answer = await requests.PostAsync(
            "/auth/device", new AuthDeviceRequest { DeviceKey = key, ClientInstanceId = m_clientInstanceId, Platform = platform });
        if (answer.StatusCode != 401) return await FinishStepAsync(answer);
        log($"Device key refused ({answer.Error}) — forgetting it.");
        await ForgetDeviceKeyAsync(key);
        return StepResult.Next;
    }

    async Task<StepResult> TryMigrateAsync()
    {
        if (await WaitForFirebaseAsync() is not { } firebase)
        {
            if (!m_hadLocalPlayerId) return StepResult.Next;
            if (++m_migrationWaits < MaxMigrationWaits) return StepResult.Retry;
            TalvenAnalytics.SendEvent(new AuthMigrationFailedAnalyticsEvent(BackendService.StoredPlayerId, "firebase_unavailable"));
            return StepResult.Next;
        }

        if (firebase.RetainedUserId is not { Length: > 0 } oldId) return StepResult.Next;
        string? token;
        try
        {
            token = await firebase.GetIdTokenForMigrationAsync();
        }
        catch (Exception e)
        {
            log($"Could not get a Firebase token for migration ({e.GetType().Name}) — retrying.");
            return StepResult.Retry;
        }

        if (string.IsNullOrEmpty(token)) return StepResult.Next;
        var answer = await requests.PostAsync("/auth/migrate", new AuthMigrateRequest
        {
            FirebaseIdToken = token,
            ClientInstanceId = m_clientInstanceId,
            Platform = platform,
            DeviceId = deviceId(),
        });
        if (answer.StatusCode == 404) return StepResult.Next;
        if (answer.StatusCode != 401) return await FinishStepAsync(answer);
        log($"Migration refused ({answer.Error}) — continuing without the old id.");
        TalvenAnalytics.SendEvent(new AuthMigrationFailedAnalyticsEvent(oldId, answer.Error));
        return StepResult.Next;
    }

    async Task<FirebaseAuthWrapper?> WaitForFirebaseAsync()
    {
        // Only iOS keeps a Firebase user when the player's files are gone.
        if (!m_hadLocalPlayerId && !ApplicationUtility.IsIOS) return null;
        for (double start = Time.SinceStart; Time.SinceStart - start < FirebaseStateWaitSeconds; await BackendClock.Delay(0.25))
        {
            if (BackendAuth.Firebase is { AuthStateKnown: true } firebase) return firebase;
        }

        log("Firebase did not report its auth state in time.");
        return null;
    }

    async Task<StepResult> TryDeviceIdAsync()
    {
        if (deviceId() is not { Length: > 0 } id || platform != "android") return StepResult.Next;
        var answer = await requests.PostAsync(
            "/auth/device", new AuthDeviceRequest { DeviceId = id, ClientInstanceId = m_clientInstanceId, Platform = platform });
        return answer.StatusCode == 404 ? StepResult.Next : await FinishStepAsync(answer);
    }

    async Task<StepResult> TryInstallAsync()
    {
        for (int attempt = 0; attempt < 2; attempt++)
        {
            if (await EnsureInstallRequestIdAsync() is not { } requestId) break;
            var answer = await requests.PostAsync("/auth/install", new AuthInstallRequest
            {
                InstallRequestId = requestId,
                ClientInstanceId = m_clientInstanceId,
                Platform = platform,
                DeviceId = deviceId(),
            });
            if (answer.StatusCode != 401) return await FinishStepAsync(answer);
            log($"Install replay refused ({answer.Error}) — starting over as a new install.");
            await SecureStore.DeleteAsync(InstallRequestIdKey, SecureScope.Persistent);
        }

        return StepResult.Retry;
    }

    /// <summary>Null if the id can't be stored: after a lost answer, a different id would create a second account.</summary>
    async Task<string?> EnsureInstallRequestIdAsync()
    {
        if (await SecureStore.GetAsync(InstallRequestIdKey, SecureScope.Persistent) is { Length: > 0 } stored) return stored;
        Preferences.SetInt(InstallUnansweredPrefsKey, 1);
        Preferences.Save();
        string id = Guid.NewGuid().ToString("N");
        return await SecureStore.SetAsync(InstallRequestIdKey, id, SecureScope.Persistent) ? id : null;
    }

    async Task<StepResult> FinishStepAsync(AuthAnswer answer)
    {
        if (answer.Session is not { } session) return answer.ToStep();
        await accept(session);
        return StepResult.Done;
    }

    Task<AuthAnswer> PostRefreshAsync(string token) =>
        requests.PostAsync("/auth/refresh", new AuthRefreshRequest { RefreshToken = token, ClientInstanceId = m_clientInstanceId });
}
