using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace DorvoBrumo.Backend;

/// <summary>The leaderboards: shown from the cache at once, and fetched only when the server can have newer ones.</summary>
public sealed class Leaderboards(BackendService backend)
{
    const int MinLevelForBoardPrefetch = 2;

    readonly LeaderboardCache m_cache = new(line => Log.Warning($"[BackendService] {line}"));
    Task m_refreshTask = Task.CompletedTask;
    double m_lastFetchRealtime = double.NegativeInfinity;

    public LeaderboardPlayer? CachedGlobalPlayerBoard => Boards?.GlobalPlayer;

    public LeaderboardPlayer? CachedCountryPlayerBoard => Boards?.CountryPlayer;

    /// <summary>False while no boards are cached.</summary>
    public bool AreCachedBoardsStale => Boards != null && !m_cache.IsCurrent;

    LeaderboardCollection? Boards => m_cache.Boards;

    /// <summary>Refreshed as far as the rules allow; null if there is none.</summary>
    public Task<LeaderboardPlayer?> GetGlobalPlayerBoardAsync(bool forceRefresh = false) =>
        GetBoardAsync(forceRefresh, "GetGlobalPlayerBoard", () => CachedGlobalPlayerBoard);

    /// <inheritdoc cref="GetGlobalPlayerBoardAsync"/>
    public Task<LeaderboardPlayer?> GetCountryPlayerBoardAsync(bool forceRefresh = false) =>
        GetBoardAsync(forceRefresh, "GetCountryPlayerBoard", () => CachedCountryPlayerBoard);

    /// <summary>Also on the disk.</summary>
    public void Forget() => m_cache.Forget();

    internal void Prefetch()
    {
        if (CachedGlobalPlayerBoard?.Entries is { Count: > 0 } entries)
        {
            backend.LogInfo($"Leaderboard cache holds {entries.Count} global entries — skipping the connect-time prefetch; "
                + "the screen binds the cache and refreshes on open.");
        }
        else if (ProgressSync.CurrentLevel < MinLevelForBoardPrefetch)
        {
            backend.LogInfo($"Leaderboard cache empty but local level {ProgressSync.CurrentLevel} is below "
                + $"{MinLevelForBoardPrefetch} — skipping the connect-time prefetch; the screen fetches on demand if it is opened.");
        }
        else
        {
            backend.LogInfo("Leaderboard cache empty — prefetching the boards on connect.");
            backend.Fire(GetGlobalPlayerBoardAsync());
        }
    }

    async Task<LeaderboardPlayer?> GetBoardAsync(bool forceRefresh, string caller, Func<LeaderboardPlayer?> pick)
    {
        if (m_refreshTask.IsCompleted && MayRefreshBoards(forceRefresh, caller))
            m_refreshTask = RefreshBoardsAsync(forceRefresh);
        await m_refreshTask;
        var board = pick();
        backend.LogInfo($"{caller}: returning {(board == null ? "null" : $"board with {board.Entries!.Count} entries")}.");
        return board;
    }

    bool MayRefreshBoards(bool forceRefresh, string caller)
    {
        if (m_cache.IsCurrent)
        {
            var lastSync = LeaderboardCache.LastSyncUtc;
            backend.LogInfo($"{caller}: suppressed (force={forceRefresh}) — snapshot cadence window. Held snapshot {lastSync:u}; "
                + $"next bake servable {LeaderboardCache.NextSnapshotReadyUtc(lastSync):u}; "
                + $"server-now ~{LeaderboardCache.EstimatedServerUtcNow:u}. Serving cache.");
            return false;
        }

        bool isTooSoon = Time.SinceStart - m_lastFetchRealtime < BackendConfig.LeaderboardMinRefreshSeconds;
        if (Boards == null && !forceRefresh && isTooSoon) return false;
        if (backend.IsConnected) return true;
        backend.LogInfo($"{caller}: offline (hub {(backend.HasHub ? "not connected" : "never created")}) — "
            + $"serving {(Boards != null ? "cached boards" : "nothing (no cache)")}.");
        return false;
    }

    async Task RefreshBoardsAsync(bool forceRefresh)
    {
        var since = Boards != null ? LeaderboardCache.LastSyncUtc : DateTime.MinValue;
        var result = await backend.SendAsync("GetLeaderboards", hub => hub.GetLeaderboards(new GetLeaderboardsDto(since)));
        if (result is not { Success: true }) return;
        var fresh = result.Value1?.LeaderboardCollection;
        backend.LogInfo($"GetLeaderboards(since={since:u}, force={forceRefresh}): {Summarize(fresh)} — all-null means the server's "
            + $"freshness gate said \"cache current\"; serverTime={result.ServerProcessTime:u}.");
        m_lastFetchRealtime = Time.SinceStart;
        await m_cache.TakeAsync(fresh, result.ServerProcessTime);
    }

    static string Summarize(LeaderboardCollection? boards)
    {
        return boards == null
            ? "no collection in response"
            : $"GlobalPlayer={Count(boards.GlobalPlayer)} entries, CountryPlayer={Count(boards.CountryPlayer)}, "
                + $"GlobalTeam={Presence(boards.GlobalTeam)}, CountryTeam={Presence(boards.CountryTeam)}";

        static string Count(LeaderboardPlayer? board) => board?.Entries is { } entries ? $"{entries.Count}" : "null";

        static string Presence(LeaderboardTeam? board) => board != null ? "set" : "null";
    }
}
