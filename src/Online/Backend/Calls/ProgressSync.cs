using System.Text.Json;
using DorvoBrumo.Backend.Save;
using ZarederIdeve.Contracts.Communication.HubDtos;

namespace DorvoBrumo.Backend;

/// <summary>
/// Reports the player's progress to the server. The leaderboard level is only ever raised to the device's; restoring progress is
/// up to the cloud save.
/// </summary>
sealed class ProgressSync(BackendService backend)
{
    const string CurrentLeagueVariable = "Int_CurrentLeague";
    const int UnknownLevel = -1;

    int m_serverLevel = UnknownLevel;
    string? m_serverLevelPlayerId;
    bool m_isSyncing;

    public static int LocalLevel => CountIn(PlayerSaveEngine.CurrentLevelKey);

    public static int CurrentLeague => CountIn(CurrentLeagueVariable);

    /// <summary>The server is known to hold at least the device's level.</summary>
    public bool IsSynced => backend.IsConnected && !backend.IsAccountChanging
        && m_serverLevelPlayerId == backend.PlayerId && m_serverLevel >= LocalLevel;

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

    public async Task SyncAsync()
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

    static int CountIn(string variable) =>
        Variable.IsInitialized && Variable.TryGetValue(variable, out int value) ? Math.Max(value, 0) : 0;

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
        if (m_serverLevel > LocalLevel)
        {
            Log.Warning($"[BackendService] Server leaderboard level {m_serverLevel} is ahead of local level {LocalLevel}; "
                + "local progress remains authoritative (cloud restore is disabled).");
        }

        // Once more for a level that was won during the call.
        while (m_serverLevel < LocalLevel && !backend.IsAccountChanging)
        {
            int before = m_serverLevel, next = LocalLevel;
            string payload = $$"""{"level":{{next}}, "progression1":{{CurrentLeague}}}""";
            var result = await backend.SendAsync($"SetPlayerProgress({next})", hub => hub.SetPlayerProgress(new(payload)));
            if (result is not { Success: true }) return;
            m_serverLevel = ParseLevel(result.Value1?.ResultPayload) is > 0 and var level ? level : next;
            if (m_serverLevel <= before) return;
        }
    }
}
