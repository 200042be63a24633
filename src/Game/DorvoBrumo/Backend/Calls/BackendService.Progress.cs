/*
 * Sends the device's level, league, event steps and save to the server. SyncProgressAsync runs one
 * pass at a time: LearnServerLevelAsync asks for the server's level unless it is already known for
 * this player, then PushLevelAsync raises it towards LocalLevel. m_serverLevel means something
 * only together with m_serverLevelPlayerId, so a change of player discards it. Level wins and
 * event notifications are fired without waiting for an answer, and the progress sync holds off
 * during an account switch or a pending save reset.
 */
using System.Text.Json;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Errors;

namespace DorvoBrumo.Backend;

/// <summary>
/// Reports the player's progress to the server. The leaderboard level is only ever raised to the device's; restoring progress is
/// up to the cloud save.
/// </summary>
public sealed partial class BackendService
{
    const string CurrentLevelVariable = "Int_CurrentLevel";
    const string CurrentLeagueVariable = "Int_CurrentLeague";
    /// <summary>
    /// Lies below any learned level, as LearnServerLevelAsync clamps to 0 or more. So "not asked
    /// yet" differs from a known 0, and IsProgressSynced stays false until the level is known.
    /// </summary>
    const int UnknownLevel = -1;

    int m_serverLevel = UnknownLevel;
    string? m_serverLevelPlayerId;
    bool m_progressSyncRunning;
    bool m_saveResetHooked;

    /// <summary>The server refuses saves from this build.</summary>
    public event Action? SaveRefusedForClientUpdate;

    public static bool SaveResetPending => PlayerSaveService.Instance.IsSwitchResetPending;

    public static int LocalLevel => CountIn(CurrentLevelVariable);

    public static int CurrentLeague => CountIn(CurrentLeagueVariable);

    public int CurrentLevel => LocalLevel;

    /// <summary>The server is known to hold at least the device's level.</summary>
    public bool IsProgressSynced =>
        IsConnected && !IsAccountChanging && m_serverLevelPlayerId == PlayerId && m_serverLevel >= LocalLevel;

    public bool EventSyncEnabled => IsConnected && BackendConfig.EventsEnabled && BackendConfig.EventInstanceId.Length > 0;

    bool IsAccountChanging => SwitchInProgress || SaveResetPending;

    /// <summary>The "level" of a JSON object; 0 for anything else.</summary>
    public static int ParseLevel(string? payload)
    {
        if (string.IsNullOrEmpty(payload)) return 0;
        try
        {
            // {"level":12} gives 12, while {"level":"12"}, {"level":3.5} and a number beyond int
            // give 0. The ValueKind tests must come first: TryGetProperty and TryGetInt32 throw
            // InvalidOperationException on the wrong kind, which the catch below doesn't cover.
            return JsonElement.Parse(payload) is { ValueKind: JsonValueKind.Object } root
                && root.TryGetProperty("level", out var level) && level.ValueKind == JsonValueKind.Number
                && level.TryGetInt32(out int number)
                ? number
                : 0;
        }
        catch (JsonException)
        {
            return 0;
        }
    }

    /// <summary>
    /// The level sent is read from LocalLevel, possibly before the first await, so the variable
    /// must hold the new level by the time this is called.
    /// </summary>
    public void OnLevelWon(int completedLevel) => Fire(SyncProgressAsync());

    public async Task SyncProgressAsync()
    {
        // A call during a running pass is dropped, not queued. PushLevelAsync reads LocalLevel
        // again after each answer, which covers a level won while a push is under way.
        if (m_progressSyncRunning || !IsConnected || IsAccountChanging) return;
        m_progressSyncRunning = true;
        try
        {
            // Without the server's level there is nothing to compare with, so the push is left to
            // a later sync.
            if (await LearnServerLevelAsync()) await PushLevelAsync();
        }
        finally
        {
            m_progressSyncRunning = false;
        }
    }

    public void NotifyEventWin()
    {
        if (EventSyncEnabled)
            Fire(
                SendAsync("SetEventProgress", hub => hub.SetEventProgress(new(BackendConfig.EventInstanceId, """{"won":true}"""))));
    }

    public void NotifyEventStepsClaimed(int[]? steps)
    {
        if (EventSyncEnabled && steps is { Length: > 0 })
            Fire(SendAsync("ClaimStepRewards", hub => hub.ClaimStepRewards(new(BackendConfig.EventInstanceId, steps, null))));
    }

    public void NotifyEventFinalized()
    {
        if (EventSyncEnabled)
            Fire(SendAsync("FinalizeEvent", hub => hub.FinalizeEvent(new(BackendConfig.EventInstanceId, null))));
    }

    public Task<GetPlayerSaveResponseDto?> GetPlayerSaveAsync(DateTime? known) =>
        CallAsync("GetPlayerSave", hub => hub.GetPlayerSave(new GetPlayerSaveDto { KnownTimestamp = known }));

    public async Task<UpdatePlayerSaveResponseDto?> UpdatePlayerSaveAsync(UpdatePlayerSaveDto dto)
    {
        // Uses SendAsync and not CallAsync, because the error code below would be lost with the
        // envelope.
        var result = await SendAsync("UpdatePlayerSave", hub => hub.UpdatePlayerSave(dto));
        if (result is { Success: true }) return result.Value1;
        if (result?.ErrorCode != GameExceptions.ClientUpdateRequired) return null;

        Log.Warning("[BackendService] UpdatePlayerSave refused: this build must update before it may write the account's save.");
        // An exception from a handler stays here, so the awaiting caller gets the same null as for
        // other refusals.
        try { SaveRefusedForClientUpdate?.Invoke(); }
        catch (Exception e) { Log.Warning($"[BackendService] A SaveRefusedForClientUpdate handler threw: {e}"); }
        return null;
    }

    /// <summary>
    /// Gives 0 before the variables are initialized, for an unknown variable and for a negative
    /// value.
    /// </summary>
    static int CountIn(string variable) =>
        Variable.IsInitialized && Variable.TryGetValue(variable, out int value) ? Math.Max(value, 0) : 0;

    async Task<bool> LearnServerLevelAsync()
    {
        // Id and level change together, so the level of a previous player is never compared with
        // this one's.
        if (m_serverLevelPlayerId != PlayerId) (m_serverLevelPlayerId, m_serverLevel) = (PlayerId, UnknownLevel);
        if (m_serverLevel != UnknownLevel) return true;
        var result = await SendAsync("GetPlayerProgress", hub => hub.GetPlayerProgress(new GetPlayerProgressDto()));
        if (result is not { Success: true }) return false;
        // A successful answer without a readable level counts as a known 0, so any local level
        // above 0 is then pushed.
        m_serverLevel = Math.Max(ParseLevel(result.Value1?.Payload), 0);
        return true;
    }

    async Task PushLevelAsync()
    {
        // Only logged: the loop below doesn't start in this case, so the server's level is never
        // lowered.
        if (m_serverLevel > LocalLevel)
        {
            Log.Warning($"[BackendService] Server leaderboard level {m_serverLevel} is ahead of local level {LocalLevel}; "
                + "local progress remains authoritative (cloud restore is disabled).");
        }

        // Once more for a level that was won during the call.
        while (m_serverLevel < LocalLevel && !IsAccountChanging)
        {
            // LocalLevel may rise during the await, so this round works with a fixed copy. With
            // the server at 5 and the device at 7, 7 is sent; if 8 is won meanwhile, the next
            // round sends 8.
            int before = m_serverLevel, next = LocalLevel;
            string payload = $$"""{"level":{{next}}, "progression1":{{CurrentLeague}}}""";
            var result = await SendAsync($"SetPlayerProgress({next})", hub => hub.SetPlayerProgress(new(payload)));
            if (result is not { Success: true }) return;
            // The level in the server's answer wins over the one sent. If it has no positive
            // level, the sent one is taken as stored.
            m_serverLevel = ParseLevel(result.Value1?.ResultPayload) is > 0 and var level ? level : next;
            // Without a rise the loop must end: a server that keeps answering 5 to a 7 would
            // otherwise be called forever.
            if (m_serverLevel <= before) return;
        }
    }

    void HookSaveReset()
    {
        // A second subscription would start two syncs for each reset.
        if (m_saveResetHooked) return;
        m_saveResetHooked = true;
        PlayerSaveService.Instance.ResetCompleted += () => Fire(SyncAfterSaveResetAsync());
    }

    async Task SyncAfterSaveResetAsync()
    {
        if (!IsConnected) return;
        await SyncProfileAsync();
        await SyncProgressAsync();
    }
}
