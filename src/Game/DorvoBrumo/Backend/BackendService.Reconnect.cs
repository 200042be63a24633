using Engine.Loop;

namespace DorvoBrumo.Backend;

/// <summary>
/// The hub restores a lost transport by itself. This handles the other cases: a close by the server, a change of host or player,
/// a failed connect or first call.
/// </summary>
public sealed partial class BackendService
{
    const int MaxReconnectDelaySeconds = 60;

    static readonly TimeSpan s_reconnectTimeout = TimeSpan.FromSeconds(30);

    /// <summary>Consecutive closes that came within a minute of their connect.</summary>
    int m_closedRedials;

    bool m_isReconnectScheduled;

    bool IsHubHealthy => IsPlayerReady && m_hub!.Settings.PlayerId == PlayerId;

    /// <summary>
    /// Reconnects after the delay unless the hub is healthy by then, and retries with backoff. Only one such loop runs.
    /// </summary>
    public async Task DelayedReconnectAsync(int seconds)
    {
        if (m_isReconnectScheduled || Route == null || !App.IsPlaying) return;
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
                    Log.Warning($"[BackendService] Delayed reconnect failed: {Describe(e)} — trying again in {seconds}s.");
                }
            }
            while (!IsHubHealthy && !(SwitchInProgress && IsConnected));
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
        Player = null;
        await DisposeHub(old).EndsWithin(s_disposalWait);
        if (m_hub == null) PublishPlayerChanged();

        var timeout = new CancellationTokenSource();
        var connect = ConnectAsync(timeout.Token);
        if (await connect.EndsWithin(s_reconnectTimeout))
        {
            if (!connect.IsCanceled) await connect;
            if (!IsConnected) throw new TimeoutException("Backend reconnect did not complete within 30 seconds.");
            return;
        }

        Fire(connect);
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

    void OnHubClosed(GameHubConnection hub)
    {
        if (!NeedsRedial(hub)) return;
        bool hasLasted = BackendClock.UtcNow - m_connectedAtUtc > TimeSpan.FromMinutes(1);
        m_closedRedials = hasLasted ? 0 : m_closedRedials + 1;
        int seconds = BackoffSeconds(m_closedRedials);
        LogInfo($"The server closed the connection — dialing again in {seconds}s.");
        Fire(RedialAfterCloseAsync(hub, seconds));
    }

    async Task RedialAfterCloseAsync(GameHubConnection hub, int seconds)
    {
        await BackendClock.Delay(seconds);
        if (NeedsRedial(hub)) await ConnectAsync();
    }

    bool NeedsRedial(GameHubConnection hub) =>
        hub == m_hub && !IsConnected && !IsConnecting && !SwitchInProgress && App.IsPlaying;
}
