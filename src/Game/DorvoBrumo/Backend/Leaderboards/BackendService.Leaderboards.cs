/*
 * Serves the global and the country board from a LeaderboardCache and refreshes them together with
 * a single hub call. GetBoardAsync asks MayRefreshBoards, starts or joins the shared
 * m_boardsRefreshTask and then picks its board from the cache, so a refused call to the server
 * still yields what was held before. OpenBoardsCache must run before a refresh, because
 * RefreshBoardsAsync writes into m_boardsCache. PrefetchBoards starts the same path on its own if
 * no global entries are cached.
 */
using Engine.Loop;
using ZarederIdeve.Contracts.Communication.HubDtos;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace DorvoBrumo.Backend;

/// <summary>The leaderboards: shown from the cache at once, and fetched only when the server can have newer ones.</summary>
public sealed partial class BackendService
{
    const int MinLevelForBoardPrefetch = 2;

    /// <summary>
    /// Null until OpenBoardsCache has run; until then the cached boards read as null.
    /// </summary>
    LeaderboardCache? m_boardsCache;
    /// <summary>
    /// Starts out completed, so that the first GetBoardAsync may begin a refresh and an await
    /// without one returns at once.
    /// </summary>
    Task m_boardsRefreshTask = Task.CompletedTask;
    /// <summary>
    /// Negative infinity makes the time since the last fetch infinite, so the first fetch is never
    /// too soon.
    /// </summary>
    double m_lastBoardsFetchRealtime = double.NegativeInfinity;

    public static DateTime EstimatedServerUtcNow => LeaderboardCache.EstimatedServerUtcNow;

    public LeaderboardPlayer? CachedGlobalPlayerBoard => Boards?.GlobalPlayer;

    public LeaderboardPlayer? CachedCountryPlayerBoard => Boards?.CountryPlayer;

    /// <summary>False while no boards are cached.</summary>
    public bool AreCachedBoardsStale => Boards != null && !m_boardsCache!.IsCurrent;

    public string? CountryCode => Player?.CountryCode ?? CachedCountryPlayerBoard?.CountryCode;

    LeaderboardCollection? Boards => m_boardsCache?.Boards;

    /// <summary>Refreshed as far as the rules allow; null if there is none.</summary>
    public Task<LeaderboardPlayer?> GetGlobalPlayerBoardAsync(bool forceRefresh = false) =>
        GetBoardAsync(forceRefresh, "GetGlobalPlayerBoard", () => CachedGlobalPlayerBoard);

    /// <inheritdoc cref="GetGlobalPlayerBoardAsync"/>
    public Task<LeaderboardPlayer?> GetCountryPlayerBoardAsync(bool forceRefresh = false) =>
        GetBoardAsync(forceRefresh, "GetCountryPlayerBoard", () => CachedCountryPlayerBoard);

    void OpenBoardsCache() => m_boardsCache = new LeaderboardCache(line => Log.Warning($"[BackendService] {line}"));

    void PrefetchBoards()
    {
        if (CachedGlobalPlayerBoard?.Entries is { Count: > 0 } entries)
        {
            LogInfo($"Leaderboard cache holds {entries.Count} global entries — skipping the connect-time prefetch; "
                + "the screen binds the cache and refreshes on open.");
        }
        else if (CurrentLevel < MinLevelForBoardPrefetch)
        {
            LogInfo($"Leaderboard cache empty but local level {CurrentLevel} is below {MinLevelForBoardPrefetch} — skipping the "
                + "connect-time prefetch; the screen fetches on demand if it is opened.");
        }
        else
        {
            LogInfo("Leaderboard cache empty — prefetching the boards on connect.");
            // Asking for the global board is enough, as the refresh takes in the whole collection,
            // the country board included.
            Fire(GetGlobalPlayerBoardAsync());
        }
    }

    async Task<LeaderboardPlayer?> GetBoardAsync(bool forceRefresh, string caller, Func<LeaderboardPlayer?> pick)
    {
        // While a refresh is in flight the rules aren't even asked, and the caller waits for that
        // same task. Opening both boards at once thus costs one call, and forceRefresh doesn't
        // start a second one.
        if (m_boardsRefreshTask.IsCompleted && MayRefreshBoards(forceRefresh, caller))
            m_boardsRefreshTask = RefreshBoardsAsync(forceRefresh);
        await m_boardsRefreshTask;
        // Picked by a delegate after the await; a board read before it could be the one that the
        // refresh has just replaced.
        var board = pick();
        LogInfo($"{caller}: returning {(board == null ? "null" : $"board with {board.Entries!.Count} entries")}.");
        return board;
    }

    bool MayRefreshBoards(bool forceRefresh, string caller)
    {
        // Tested before anything else and regardless of forceRefresh, so force can't fetch again
        // while the held snapshot is current.
        if (m_boardsCache is { IsCurrent: true })
        {
            var lastSync = LeaderboardCache.LastSyncUtc;
            LogInfo($"{caller}: suppressed (force={forceRefresh}) — snapshot cadence window. Held snapshot {lastSync:u}; "
                + $"next bake servable {LeaderboardCache.NextSnapshotReadyUtc(lastSync):u}; "
                + $"server-now ~{EstimatedServerUtcNow:u}. Serving cache.");
            return false;
        }

        bool isTooSoon = Time.SinceStart - m_lastBoardsFetchRealtime < BackendConfig.LeaderboardMinRefreshSeconds;
        // The minimum interval binds only unforced calls with no boards held. With an interval of
        // 60, a fetch at 100 s that brought no boards makes such a call at 130 s fail (30 < 60)
        // and one at 160 s pass. Boards that are held but outdated may refresh at once.
        if (Boards == null && !forceRefresh && isTooSoon) return false;
        if (IsConnected) return true;
        LogInfo($"{caller}: offline (hub {(m_hub != null ? "not connected" : "never created")}) — "
            + $"serving {(Boards != null ? "cached boards" : "nothing (no cache)")}.");
        return false;
    }

    async Task RefreshBoardsAsync(bool forceRefresh)
    {
        // With no boards held, a LastSyncUtc from earlier must not be sent, or the server could
        // answer that the cache is current and leave the screen empty.
        var since = Boards != null ? LeaderboardCache.LastSyncUtc : DateTime.MinValue;
        var result = await SendAsync("GetLeaderboards", hub => hub.GetLeaderboards(new GetLeaderboardsDto(since)));
        // A failed call leaves the cache and the fetch time as they were, so it doesn't delay the
        // next attempt.
        if (result is not { Success: true }) return;
        var fresh = result.Value1?.LeaderboardCollection;
        LogInfo($"GetLeaderboards(since={since:u}, force={forceRefresh}): {Summarize(fresh)} — all-null means the server's "
            + $"freshness gate said \"cache current\"; serverTime={result.ServerProcessTime:u}.");
        m_lastBoardsFetchRealtime = Time.SinceStart;
        // Awaited, so that GetBoardAsync picks its board only after the cache has dealt with the
        // answer.
        await m_boardsCache!.TakeAsync(fresh, result.ServerProcessTime);
    }

    static string Summarize(LeaderboardCollection? boards)
    {
        return boards == null
            ? "no collection in response"
            : $"GlobalPlayer={Count(boards.GlobalPlayer)} entries, CountryPlayer={Count(boards.CountryPlayer)}, "
                + $"GlobalTeam={Presence(boards.GlobalTeam)}, CountryTeam={Presence(boards.CountryTeam)}";

        // Tells missing entries ("null") from an empty board ("0").
        static string Count(LeaderboardPlayer? board) => board?.Entries is { } entries ? $"{entries.Count}" : "null";

        static string Presence(LeaderboardTeam? board) => board != null ? "set" : "null";
    }
}
