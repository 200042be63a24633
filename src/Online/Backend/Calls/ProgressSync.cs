using System.Text.Json;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// Reports the player's progress to the server, in levels and in events. The leaderboard level is only ever raised to the device's;
/// restoring progress is up to the cloud save.
/// </summary>
public sealed class ProgressSync(BackendService backend)
{
    const string CurrentLeagueVariable = "Int_CurrentLeague";
    const int UnknownLevel = -1;

    int m_serverLevel = UnknownLevel;
    string? m_serverLevelPlayerId;
    bool m_isSyncing;

    /// <summary>The one to be played next.</summary>
    public static int CurrentLevel => CountIn(PlayerSaveEngine.CurrentLevelKey);

    /// <summary>From 1 for the lowest; 0 for none.</summary>
    public static int CurrentLeague => CountIn(CurrentLeagueVariable);

    /// <summary>The server is known to hold at least the device's level.</summary>
    public bool IsProgressSynced => backend.IsConnected && !backend.IsAccountChanging
        && m_serverLevelPlayerId == backend.PlayerId && m_serverLevel >= CurrentLevel;

    public bool EventSyncEnabled => backend.IsConnected && !backend.IsAccountChanging
        && BackendConfig.EventsEnabled && BackendConfig.EventInstanceId.Length > 0;

    /// <summary>The "level" of a JSON object; 0 for anything else.</summary>
    public static int ParseLevel(string? payload)
    {
        if (string.IsNullOrEmpty(payload)) return 0;
        try
        {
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

    public void OnLevelWon(int completedLevel) => backend.Fire(SyncProgressAsync());

    public async Task SyncProgressAsync()
    {
        if (m_isSyncing || !backend.IsConnected || backend.IsAccountChanging) return;
        m_isSyncing = true;
        try
        {
            if (await LearnServerLevelAsync()) await PushLevelAsync();
        }
        finally
        {
            m_isSyncing = false;
        }
    }

    public void NotifyEventWin()
    {
        if (EventSyncEnabled)
            Report("SetEventProgress", hub => hub.SetEventProgress(new(BackendConfig.EventInstanceId, """{"won":true}""")));
    }

    public void NotifyEventStepsClaimed(int[]? steps)
    {
        if (EventSyncEnabled && steps is { Length: > 0 })
            Report("ClaimStepRewards", hub => hub.ClaimStepRewards(new(BackendConfig.EventInstanceId, steps, null)));
    }

    public void NotifyEventFinalized()
    {
        if (EventSyncEnabled) Report("FinalizeEvent", hub => hub.FinalizeEvent(new(BackendConfig.EventInstanceId, null)));
    }

    static int CountIn(string variable) =>
        Variable.IsInitialized && Variable.TryGetValue(variable, out int value) ? Math.Max(value, 0) : 0;

    void Report<T>(string label, Func<IGameHubServer, Task<CallResult<T>>> call) => backend.Fire(backend.SendAsync(label, call));

    async Task<bool> LearnServerLevelAsync()
    {
        if (m_serverLevelPlayerId != backend.PlayerId) (m_serverLevelPlayerId, m_serverLevel) = (backend.PlayerId, UnknownLevel);
        if (m_serverLevel != UnknownLevel) return true;
        var result = await backend.SendAsync("GetPlayerProgress", hub => hub.GetPlayerProgress(new GetPlayerProgressDto()));
        if (result is not { Success: true }) return false;
        m_serverLevel = Math.Max(ParseLevel(result.Value1?.Payload), 0);
        return true;
    }

    async Task PushLevelAsync()
    {
        if (m_serverLevel > CurrentLevel)
        {
            Log.Warning($"[BackendService] Server leaderboard level {m_serverLevel} is ahead of local level {CurrentLevel}; "
                + "local progress remains authoritative (cloud restore is disabled).");
        }

        // Once more for a level that was won during the call.
        while (m_serverLevel < CurrentLevel && !backend.IsAccountChanging)
        {
            int before = m_serverLevel, next = CurrentLevel;
            string payload = $$"""{"level":{{next}}, "progression1":{{CurrentLeague}}}""";
            var result = await backend.SendAsync($"SetPlayerProgress({next})", hub => hub.SetPlayerProgress(new(payload)));
            if (result is not { Success: true }) return;
            m_serverLevel = ParseLevel(result.Value1?.ResultPayload) is > 0 and var level ? level : next;
            if (m_serverLevel <= before) return;
        }
    }
}
