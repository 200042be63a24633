/*
 * Hands out the hub's access token and renews it. GetAccessTokenAsync returns the token in memory
 * while it lasts; otherwise its callers wait on one RefreshUntilValidAsync, which repeats
 * RefreshAsync until a token is valid or the mode is Legacy. A refresh that has no refresh token,
 * or meets a terminal 401, signs in again from the device's key. The in-flight tasks are checked
 * and replaced without a lock, which holds only on the main thread.
 */
using Engine.Loop;

namespace DorvoBrumo.Backend.Auth;

/// <summary>The hub's short-lived access token and its refresh, which concurrent callers share.</summary>
public sealed partial class BackendAuth
{
    const double MaxTokenRetrySeconds = 15;

    static readonly TimeSpan s_refreshAhead = TimeSpan.FromSeconds(90);
    /// <summary>
    /// 90 s + 120 s = 210 s: a token with 200 s left is renewed on return to the foreground, though
    /// GetAccessTokenAsync would still hand it out.
    /// </summary>
    static readonly TimeSpan s_foregroundAhead = s_refreshAhead + TimeSpan.FromMinutes(2);

    string? m_accessToken;
    DateTime m_accessExpiresUtc;
    /// <summary>
    /// Starts out completed, so that the first RefreshAsync begins a request instead of joining
    /// one.
    /// </summary>
    Task<bool> m_refreshInFlight = Task.FromResult(true);
    Task m_tokenWait = Task.CompletedTask;

    internal bool IsWaitingForToken => !m_tokenWait.IsCompleted;

    /// <summary>Has no timeout. Cancelling ends only this caller's wait, not the refresh.</summary>
    public async Task<string?> GetAccessTokenAsync(CancellationToken cancellationToken = default)
    {
        if (!MainThread.IsCurrent) return await m_main.RunAsync(() => GetAccessTokenAsync(cancellationToken));
        await Ready;
        // Later passes ask for no margin: a token that lives 60 s would never pass the 90 s test,
        // and the loop would refresh without end.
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

    async Task RefreshUntilValidAsync()
    {
        for (double delay = 1; ; delay = Math.Min(MaxTokenRetrySeconds, delay * 2))
        {
            await RefreshAsync();
            // After a failed refresh the old token will do while it is valid; otherwise the waits
            // are 1, 2, 4, 8, then 15 s.
            if (TryGetAccessToken(TimeSpan.Zero, out _) || Mode == BackendAuthMode.Legacy) return;
            await BackendClock.Delay(delay, m_appExit);
        }
    }

    async Task<bool> RefreshOnceAsync()
    {
        // Taken before the first await: if the login changes meanwhile, the answer, even a 401,
        // belongs to the old login and must not touch the new one.
        int generation = m_loginGeneration;
        string? token = m_refreshToken ?? await SecureStore.GetAsync(RefreshTokenKey, SecureScope.DeviceOnly);
        if (string.IsNullOrEmpty(token))
        {
            await OnSessionRevokedAsync();
            return true;
        }

        await EnsureClientInstanceIdAsync();
        var answer = await PostRefreshAsync(token);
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
        await ResolveUntilDoneAsync(fromDeviceKey: true);
    }

    async Task ForgetLoginAsync()
    {
        // Cleared before waiting for the lock, so that nobody is given the old token meanwhile,
        // and again inside, as the lock's holder may have set another.
        m_accessToken = null;
        await m_loginLock.WaitAsync();
        try
        {
            m_loginGeneration++;
            (m_accessToken, m_refreshToken) = (null, null);
            await SecureStore.DeleteAsync(RefreshTokenKey, SecureScope.DeviceOnly);
        }
        finally
        {
            m_loginLock.Release();
        }
    }
}
