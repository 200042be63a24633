/*
 * Brings the hub from no connection to a finished post-connect sync. ConnectAsync waits for a
 * login, lets DialUntilConnectedAsync make attempts, then runs AfterConnectAsync; IsConnecting
 * stays set throughout and turns further calls away. Each DialAsync makes one attempt on the
 * current m_hub and returns a DialResult, which decides whether the loop ends, waits or dials
 * again at once. Since m_hub can be replaced during any await, an attempt keeps its own reference
 * and compares the two afterwards. Whatever way ConnectAsync ends, its finally block sees to the
 * next try.
 */
using System.Net;
using Engine.Loop;

namespace DorvoBrumo.Backend;

/// <summary>Connects the hub: waits for the login, then retries until the server answers.</summary>
public sealed partial class BackendService
{
    /// <summary>
    /// Also caps the wait between tries at the first settings fetch in EnsureFirstFetchAsync.
    /// </summary>
    const int MaxRetryDelaySeconds = 15;
    const int AfterFailedConnectSeconds = 10;

    /// <summary>
    /// Limits a whole attempt, counted from its start, including the time before a stall is
    /// reported.
    /// </summary>
    static readonly TimeSpan s_dialTimeout = TimeSpan.FromSeconds(30);
    static readonly TimeSpan s_loginReminder = TimeSpan.FromSeconds(10);

    Task m_dial = Task.CompletedTask;

    /// <summary>
    /// Connected and Superseded end the dial loop; Failed waits for the backoff first, and
    /// RouteMoved dials the new host without a wait.
    /// </summary>
    enum DialResult
    {
        Connected,
        Failed,
        RouteMoved,

        /// <summary>Another attempt has taken over, or will.</summary>
        Superseded,
    }

    /// <summary>Seconds: 2, 4, 8, then always 15.</summary>
    static int BackoffSeconds(int attempt) => Math.Min(MaxRetryDelaySeconds, 1 << Math.Min(attempt, 4));

    /// <summary>Completes when the post-connect work is done, or when another attempt has taken over.</summary>
    public async Task ConnectAsync(CancellationToken cancellationToken = default)
    {
        if (IsConnecting || IsConnected)
        {
            LogInfo($"Connect skipped: {(IsConnected ? "already connected" : "a connect is already in flight")}.");
            return;
        }

        if (Route == null) return;
        // Set before the first await, so that a second call made during the waits below returns at
        // once.
        IsConnecting = true;
        try
        {
            using var stop = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, App.ExitToken);
            await WaitForAuthAsync(stop.Token);
            if (m_hub == null) await WaitForMmpIdAsync(stop.Token);
            if (!await DialUntilConnectedAsync(stop.Token)) return;
            LogInfo($"Connected to {m_hub!.Settings.Url} as game '{BackendConfig.GameId}', player {PlayerId}.");
            await AfterConnectAsync();
        }
        finally
        {
            // Reached after cancellation and exceptions too. The next try comes after 10 s if the
            // hub is connected but not healthy, and after 1 s if there is no connection.
            IsConnecting = false;
            // A close or player change during the connect was ignored, so schedule a retry unless the hub is healthy.
            if (!IsHubHealthy && !SwitchInProgress) Fire(DelayedReconnectAsync(IsConnected ? AfterFailedConnectSeconds : 1));
        }
    }

    async Task WaitForAuthAsync(CancellationToken cancellationToken)
    {
        if (!Auth!.IsReady) LogInfo("Waiting for the backend login before connecting...");
        // The wait also ends when the token is cancelled, hence the check inside the loop; the 10
        // s only pace the log.
        while (!await Auth.Ready.EndsWithin(s_loginReminder, cancellationToken))
        {
            cancellationToken.ThrowIfCancellationRequested();
            LogInfo("Still waiting for the backend login...");
        }

        // Ready also completes when the server leaves the login to Firebase, whose token may not
        // be there yet, so it is polled for below.
        if (HasBackendLogin || !string.IsNullOrEmpty(FirebaseIdToken)) return;
        LogInfo("Waiting for Firebase authentication before connecting...");
        for (int quarters = 1; string.IsNullOrEmpty(FirebaseIdToken); quarters++)
        {
            await BackendClock.Delay(0.25, cancellationToken);
            // 40 quarters of a second, so one line every 10 s.
            if (quarters % 40 == 0) LogInfo("Still waiting for Firebase authentication...");
        }

        LogInfo("Firebase authenticated — proceeding to connect.");
    }

    async Task<bool> DialUntilConnectedAsync(CancellationToken cancellationToken)
    {
        var with = ReadHubSettings(Route!.HubUrl);
        LogInfo($"Connecting to '{with.Url}' as game '{with.GameId}', player {with.PlayerId} [build={with.Build} "
            + $"installBuild={with.InstallBuild} version={with.Version} platform={with.Platform} "
            + $"mmp={(string.IsNullOrEmpty(with.MmpId) ? "NONE" : with.MmpId)}] (unlimited attempts)...");
        // The attempt number is not reset when the route moves: a failure at attempt 1 waits 2 s,
        // a move at attempt 2 waits not at all, and a failure at attempt 3 waits 8 s.
        for (int attempt = 1; ; attempt++)
        {
            cancellationToken.ThrowIfCancellationRequested();
            // Before connecting, so that a slow login doesn't count as a stall of the host.
            await Auth!.GetAccessTokenAsync(cancellationToken);
            if (IsConnected)
            {
                LogInfo("Connect: the hub reconnected itself while we were retrying — standing down.");
                return false;
            }

            if (IsHubOnOldHost) LogInfo($"Route: dialing {Route.HubUrl} instead of {m_hub!.Settings.Url}.");
            // A hub is bound to the player and host in its settings, so a switch of either between
            // attempts calls for a new one, as does a closed hub.
            bool isUsable = m_hub is { IsClosed: false } && m_hub.Settings.PlayerId == PlayerId && !IsHubOnOldHost;
            if (!isUsable && !await CreateHubAsync()) return false;

            var result = await DialAsync(m_hub!, attempt, cancellationToken);
            if (result is DialResult.Connected or DialResult.Superseded) return result == DialResult.Connected;
            if (result == DialResult.Failed) await BackendClock.Delay(BackoffSeconds(attempt), cancellationToken);
        }
    }

    async Task<DialResult> DialAsync(GameHubConnection hub, int attempt, CancellationToken cancellationToken)
    {
        string name = $"Connect attempt {attempt} to '{hub.Settings.Url}'";
        // Read before the dial, as the route may change while it runs; reports must be charged to
        // the path that was really tried.
        bool onRelay = m_hubOnRelay;
        var hostChanged = Route!.HostChangedToken;
        var stallAfter = Route.StallTimeout;
        using var timeout = new CancellationTokenSource(s_dialTimeout, Time.Provider);
        using var dial = CancellationTokenSource.CreateLinkedTokenSource(cancellationToken, hostChanged, timeout.Token);
        var token = dial.Token;
        // The task itself gets no cancellation token, so the call always starts; cancelling
        // reaches it only through the token given to ConnectAsync.
        var connect = m_dial = Task.Run(() => hub.ConnectAsync(token), CancellationToken.None);
        connect.Abandon();

        // A wait cut short by a timeout, a moved route or the caller is no stall, which the second
        // condition rules out. A stall doesn't end the attempt: with a stall timeout of 8 s, it is
        // reported then, and the dial may still succeed until 30 s.
        bool stalled = !await connect.EndsWithin(stallAfter, token) && !token.IsCancellationRequested;
        if (stalled)
        {
            Log.Warning($"[BackendService] {name} has not finished after {stallAfter.TotalSeconds:0}s — counted as a stall.");
            Route.ReportStall(BackendRoute.Channel.Hub, onRelay);
            await connect.EndsWithin(Timeout.InfiniteTimeSpan, token);
        }

        cancellationToken.ThrowIfCancellationRequested();
        // Only the hub dialed here is closed; m_hub now belongs to another attempt.
        if (hub != m_hub)
        {
            Log.Warning("[BackendService] Connect: this hub was replaced while it dialed — closing it.");
            _ = DisposeHub(hub);
            return DialResult.Superseded;
        }

        // Tested before the token, so a connect that finishes just as the time runs out still
        // counts.
        if (connect.IsCompletedSuccessfully) return DialResult.Connected;
        // A fault after cancellation may be no more than its consequence, so it is handled as a
        // timeout or route change below.
        if (connect.IsFaulted && !token.IsCancellationRequested)
            return await OnDialFailedAsync(connect.Exception.InnerException!, attempt, onRelay, stalled, cancellationToken);

        _ = DisposeHub(hub);
        // Makes the next attempt create a new hub, as the abandoned dial may still be running on
        // this one.
        m_hub = null;
        if (hostChanged.IsCancellationRequested)
        {
            LogInfo($"{name} dropped: the route moved to '{Route.HubUrl}'.");
            return DialResult.RouteMoved;
        }

        Log.Warning($"[BackendService] {name}: no answer after {s_dialTimeout.TotalSeconds:0}s — abandoning the hub.");
        // Ends the dial loop instead of retrying in it; the finally block of ConnectAsync then
        // schedules a new connect, whose attempts count from 1 again.
        return DialResult.Superseded;
    }

    async Task<DialResult> OnDialFailedAsync(
        Exception failure, int attempt, bool onRelay, bool stalled, CancellationToken cancellationToken)
    {
        if (IsConnected)
        {
            LogInfo("Connect: the hub reconnected itself mid-attempt — standing down.");
            return DialResult.Superseded;
        }

        // A 403 replaces the session, while a 401 only expires the access token, which the loop's
        // GetAccessTokenAsync then renews before the next dial. Neither counts against the route,
        // since the server has answered.
        switch (GameHubConnection.RefusalOf(failure))
        {
            case HttpStatusCode.Forbidden:
                if (HasBackendLogin) await Auth!.OnSessionRevokedAsync().WaitAsync(cancellationToken);
                break;
            case HttpStatusCode.Unauthorized:
                Auth!.InvalidateAccessToken();
                break;
            default:
                // A stalled attempt has been reported already, so it isn't counted twice.
                if (!stalled) Route!.ReportFailure(BackendRoute.Channel.Hub, onRelay);
                break;
        }

        Log.Warning($"[BackendService] Connect attempt {attempt} failed ({Describe(failure)}) — retrying in "
            + $"{BackoffSeconds(attempt)}s.");
        return DialResult.Failed;
    }
}
