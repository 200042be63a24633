using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// What is synced after every connect and reconnect: the player, the save, the settings, the profile, the storefront.
/// </summary>
public sealed partial class BackendService
{
    DateTime m_connectedAtUtc;

    /// <summary>
    /// The number of running post-connect refreshes; more than one if the transport reconnected during the first.
    /// </summary>
    int m_connectRefreshes;

    /// <summary>The timestamp of the account's save, as the server reported it at the last connect.</summary>
    public DateTime? LastSaveCursor { get; set; }

    bool IsConnectRefreshRunning => m_connectRefreshes > 0;

    async Task AfterConnectAsync()
    {
        m_tokenRequestsSinceConnect = 0;
        int connection = ++m_hubConnection;
        if (!IsConnected) return;
        m_connectedAtUtc = BackendClock.UtcNow;
        var (hub, onRelay) = (m_hub!, m_hubOnRelay);

        AccountSwitchDto? lostSwitch;
        m_connectRefreshes++;
        try
        {
            if (await FetchPlayerAsync(hub) is not { } answer) return;
            lostSwitch = await FindLostSwitchAsync();
            if (hub != m_hub) return;
            TakePlayer(answer);
            await CatchUpAsync(hub, answer.SaveTimestamp);
        }
        finally
        {
            m_connectRefreshes--;
        }

        await Shop!.Refresh(m_hub, force: true);
        if (hub != m_hub || !IsConnected) return;
        if (connection == m_hubConnection && connection != m_hubStalledConnection)
            Route!.ReportAnswered(BackendRoute.Channel.Hub, onRelay);
        PrefetchBoards();
        try { Connected?.Invoke(); }
        catch (Exception e) { Log.Warning($"[BackendService] A Connected handler threw: {e}"); }
        if (lostSwitch != null) RequestSwitchResume(lostSwitch);
    }

    /// <summary>Null if this connection is of no use; another one follows.</summary>
    async Task<GetPlayerResponseDto?> FetchPlayerAsync(GameHubConnection hub)
    {
        if (IsHubOnOldHost)
        {
            LogInfo($"Route moved to '{Route!.HubUrl}' — leaving this connection to '{hub.Settings.Url}'.");
            Player = null;
            return null;
        }

        var call = CallAsync("GetPlayer", server => server.GetPlayer(new GetPlayerDto()));
        bool isAnswered = await call.EndsWithin(Timeout.InfiniteTimeSpan, Route!.HostChangedToken);
        if (isAnswered && await call is { Player: not null } answer) return answer;
        if (hub != m_hub) return null;

        Player = null;
        if (isAnswered) Log.Warning("[BackendService] GetPlayer failed on a live connection — reconnecting shortly.");
        else LogInfo($"Route moved to '{Route.HubUrl}' — leaving this connection.");
        Fire(DelayedReconnectAsync(AfterFailedConnectSeconds));
        return null;
    }

    /// <summary>Acknowledges a switch that a crash has cut short, and looks for one whose answer was lost.</summary>
    async Task<AccountSwitchDto?> FindLostSwitchAsync()
    {
        if (!HasBackendLogin) return null;
        await AcknowledgeSwitchAsync();
        return SwitchInProgress ? null : await ResumeLostSwitchAsync();
    }

    /// <summary>Until the sign-in gets to it, the game goes on with the old account and sends all that belongs to it.</summary>
    void RequestSwitchResume(AccountSwitchDto lost)
    {
        LogInfo($"[Switch] Resuming lost switch {lost.SwitchId} to player {lost.PlayerId} ({lost.Reason}).");
        try { SwitchResumeRequested?.Invoke(lost); }
        catch (Exception e)
        {
            Log.Exception(new InvalidOperationException("[BackendService] SwitchResumeRequested handler failed.", e));
        }
    }

    void TakePlayer(GetPlayerResponseDto answer)
    {
        var player = answer.Player!;
        (Player, LastSaveCursor) = (player, answer.SaveTimestamp);
        PublishPlayerChanged();
        if (HasBackendLogin) Fire(RefreshAuthSessionAsync());
        else if (SignedInProviders.Count > 0 || AuthSessionKind != null) TakeAuthSession([], null);

        if (player.Attribution != null)
        {
            HandleAttribution(player.Attribution, AttributionConnectSource);
            return;
        }

        LogInfo("[MMP] no backend attribution on the player yet "
            + $"(player.mmpId={(string.IsNullOrEmpty(player.MmpId) ? "NONE" : player.MmpId)}) "
            + "— waiting for the push notification; poll is the fallback.");
        MaybeStartAttributionPoll();
    }

    async Task CatchUpAsync(GameHubConnection hub, DateTime? saveTimestamp)
    {
        // Hooked first: a reset that the save triggers can finish before the remaining steps do.
        HookSaveReset();
        await PlayerSaveService.Instance.OnConnected(saveTimestamp);
        await RemoteConfig.RefreshAsync(hub, LogInfo);
        if (!RemoteConfig.HasFetched) Fire(EnsureFirstFetchAsync());
        await SyncProfileAsync();
        await SyncProgressAsync();
    }

    async Task EnsureFirstFetchAsync()
    {
        for (int attempt = 1; IsMissing(); attempt++)
        {
            int seconds = Math.Min(MaxRetryDelaySeconds, 5 * attempt);
            Log.Warning($"[BackendService] RemoteConfig: first fetch of the session not in yet — retrying in {seconds}s (attempt "
                + $"{attempt}).");
            await BackendClock.Delay(seconds);
            if (IsMissing()) await RemoteConfig.RefreshAsync(m_hub!, LogInfo);
        }

        bool IsMissing() => IsConnected && !RemoteConfig.HasFetched && !AppIsQuitting;
    }
}
