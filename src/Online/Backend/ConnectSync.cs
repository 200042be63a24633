using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// What is synced after every connect and reconnect: the player, the save, the settings, the profile, the storefront.
/// </summary>
/// <param name="completed">Called when all of it is up to date.</param>
/// <param name="switchLost">Called last, with a switch that the server has made and whose answer never came.</param>
sealed class ConnectSync(
    BackendService backend, HubLink link, AccountSession session, Action completed, Action<AccountSwitchDto> switchLost)
{
    /// <summary>
    /// The number of running post-connect refreshes; more than one if the transport reconnected during the first.
    /// </summary>
    int m_connectRefreshes;

    bool m_saveResetHooked;

    public bool IsRunning => m_connectRefreshes > 0;

    public async Task RunAsync()
    {
        int connection = link.OnConnected();
        if (!backend.IsConnected) return;
        var (hub, onRelay) = (link.Hub!, link.IsOnRelay);

        AccountSwitchDto? lostSwitch;
        m_connectRefreshes++;
        try
        {
            if (await FetchPlayerAsync(hub) is not { } answer) return;
            lostSwitch = await FindLostSwitchAsync();
            if (!link.IsOwn(hub)) return;
            OnPlayerFetched(answer);
            await CatchUpAsync(hub, answer.SaveTimestamp);
        }
        finally
        {
            m_connectRefreshes--;
        }

        await backend.Shop!.Refresh(link.Hub, force: true);
        if (hub != link.Hub || !backend.IsConnected) return;
        link.ReportAnswered(connection, onRelay);
        completed();
        if (lostSwitch != null) switchLost(lostSwitch);
    }

    /// <summary>Null if this connection is of no use; another one follows.</summary>
    async Task<GetPlayerResponseDto?> FetchPlayerAsync(GameHubConnection hub)
    {
        if (link.IsHubOnOldHost)
        {
            backend.LogInfo($"Route moved to '{backend.Route!.HubUrl}' — leaving this connection to '{hub.Settings.Url}'.");
            backend.ForgetPlayer();
            return null;
        }

        var call = AskForPlayerAsync();
        bool isAnswered = await call.EndsWithin(Timeout.InfiniteTimeSpan, backend.Route!.HostChangedToken);
        if (isAnswered && await call is { } answer) return answer;
        if (hub != link.Hub) return null;

        backend.ForgetPlayer();
        if (isAnswered) Log.Warning("[BackendService] GetPlayer failed on a live connection — reconnecting shortly.");
        else backend.LogInfo($"Route moved to '{backend.Route.HubUrl}' — leaving this connection.");
        backend.Fire(link.DelayedReconnectAsync(HubLink.AfterFailedConnectSeconds));
        return null;
    }

    /// <summary>Null also if the login has changed since the call, or leads to an account whose save doesn't come.</summary>
    async Task<GetPlayerResponseDto?> AskForPlayerAsync()
    {
        while (true)
        {
            var answer = await backend.CallAsync("GetPlayer", hub => hub.GetPlayer(new GetPlayerDto()));
            if (answer?.Player?.Id is not { } player || player != backend.PlayerId) return null;
            if (!PlayerSaveOwner.IsReplaced) return answer;

            // Asked again afterwards: the save may be newer than this answer.
            if (!await PlayerSaveService.Instance.FollowLoginAsync()) return null;
        }
    }

    /// <summary>Acknowledges a switch that a crash has cut short, and looks for one whose answer was lost.</summary>
    async Task<AccountSwitchDto?> FindLostSwitchAsync()
    {
        if (!backend.HasBackendLogin) return null;
        await session.AcknowledgeSwitchAsync();
        return backend.SwitchInProgress ? null : await session.ResumeLostSwitchAsync();
    }

    void OnPlayerFetched(GetPlayerResponseDto answer)
    {
        var player = answer.Player!;
        backend.LastSaveCursor = answer.SaveTimestamp;
        backend.TakePlayer(player);
        if (backend.HasBackendLogin) backend.Fire(session.RefreshAuthSessionAsync());
        else if (session.SignedInProviders.Count > 0 || session.AuthSessionKind != null) session.Take([], null);

        if (player.Attribution != null)
        {
            backend.Attribution.Take(player.Attribution, InstallAttribution.ConnectSource);
            return;
        }

        backend.LogInfo("[MMP] no backend attribution on the player yet "
            + $"(player.mmpId={(string.IsNullOrEmpty(player.MmpId) ? "NONE" : player.MmpId)}) "
            + "— waiting for the push notification; poll is the fallback.");
        backend.Attribution.MaybeStartPoll();
    }

    async Task CatchUpAsync(GameHubConnection hub, DateTime? saveTimestamp)
    {
        // Hooked first: a reset that the save triggers can finish before the remaining steps do.
        HookSaveReset();
        await PlayerSaveService.Instance.OnConnected(saveTimestamp);
        await backend.RemoteConfig.RefreshAsync(hub, backend.LogInfo);
        if (!backend.RemoteConfig.HasFetched) backend.Fire(EnsureFirstFetchAsync());
        await backend.Profile.SyncAsync();
        await backend.Progress.SyncProgressAsync();
    }

    async Task EnsureFirstFetchAsync()
    {
        for (int attempt = 1; IsMissing(); attempt++)
        {
            int seconds = Math.Min(HubLink.MaxRetryDelaySeconds, 5 * attempt);
            Log.Warning($"[BackendService] RemoteConfig: first fetch of the session not in yet — retrying in {seconds}s (attempt "
                + $"{attempt}).");
            await BackendClock.Delay(seconds);
            if (IsMissing()) await backend.RemoteConfig.RefreshAsync(link.Hub!, backend.LogInfo);
        }

        bool IsMissing() => backend.IsConnected && !backend.RemoteConfig.HasFetched && !Service.AppIsQuitting;
    }

    void HookSaveReset()
    {
        if (m_saveResetHooked) return;
        m_saveResetHooked = true;
        PlayerSaveService.Instance.ResetCompleted += () => backend.Fire(SyncAfterSaveResetAsync());
    }

    async Task SyncAfterSaveResetAsync()
    {
        if (!backend.IsConnected) return;
        await backend.Profile.SyncAsync();
        await backend.Progress.SyncProgressAsync();
    }
}
