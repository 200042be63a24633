using System.Text.Json;
using ZarederIdeve.Contracts.Entities.Leaderboards;

namespace DorvoBrumo.Backend;

/// <summary>
/// The boards that the server sent last, in memory and on the disk. The server makes new ones at fixed times, so until the next of
/// these there is no point in asking.
/// </summary>
public sealed class LeaderboardCache
{
    const string CacheKey = "leaderboards";
    const string SyncKey = "leaderboard_last_sync_time";
    const string ServerClockOffsetKey = "backend_server_clock_offset";

    readonly Action<string> m_warn;
    readonly LocalCache<StoredBoards>? m_cache;
    LeaderboardCollection? m_boards;

    /// <summary>Parsed lazily: thousands of rows would delay the start.</summary>
    string? m_unreadJson;

    public LeaderboardCache(Action<string> warn)
    {
        m_warn = warn;
        try
        {
            m_cache = new LocalCache<StoredBoards>(CacheKey);
            if (m_cache.TryGet(CacheKey, out var stored)) m_unreadJson = stored.Json;
        }
        catch (Exception e)
        {
            WarnUnavailable(e);
        }

        if (m_unreadJson == null) Config.Set(SyncKey, 0L);
    }

    /// <summary>The device's clock, corrected by how far it was off at the last answer.</summary>
    public static DateTime EstimatedServerUtcNow => FromTicks(BackendClock.UtcNow.Ticks + Config.Get(ServerClockOffsetKey, 0L));

    /// <summary>By the server's clock.</summary>
    public static DateTime LastSyncUtc => FromTicks(Config.Get(SyncKey, 0L));

    /// <summary>Null if none ever came. Every board in it has a list of entries.</summary>
    public LeaderboardCollection? Boards
    {
        get
        {
            if (Interlocked.Exchange(ref m_unreadJson, null) is not { } json) return m_boards;
            try { Merge(JsonSerializer.Deserialize<LeaderboardCollection>(json)); }
            catch (JsonException e) { WarnUnavailable(e); }
            return m_boards;
        }
    }

    /// <summary>Boards are held, and the server can't have newer ones yet.</summary>
    public bool IsCurrent => Boards != null && EstimatedServerUtcNow < NextSnapshotReadyUtc(LastSyncUtc);

    /// <summary>
    /// When the server's next snapshot is ready: the next full interval after the sync, plus its processing time.
    /// </summary>
    public static DateTime NextSnapshotReadyUtc(DateTime lastSyncUtc)
    {
        long cadence = Math.Max(1, BackendConfig.LeaderboardSnapshotCadenceMinutes) * TimeSpan.TicksPerMinute;
        long delay = Math.Max(0, BackendConfig.LeaderboardSnapshotReadyDelaySeconds) * TimeSpan.TicksPerSecond;
        return FromTicks((lastSyncUtc.Ticks / cadence + 1) * cadence + delay);
    }

    /// <summary>A board that the answer lacks is unchanged; even an answer without any counts as a sync.</summary>
    public async Task TakeAsync(LeaderboardCollection? fresh, DateTime serverTime)
    {
        if (Merge(fresh) && m_cache != null) await StoreAsync(m_cache, m_boards!);
        Config.Set(SyncKey, serverTime.Ticks);
        Config.Set(ServerClockOffsetKey, serverTime.Ticks - BackendClock.UtcNow.Ticks);
    }

    public void Forget()
    {
        (m_boards, m_unreadJson) = (null, null);
        m_cache?.Clear();
        Config.Set(SyncKey, 0L);
    }

    static DateTime FromTicks(long ticks) => new(Math.Clamp(ticks, 0, DateTime.MaxValue.Ticks), DateTimeKind.Utc);

    bool Merge(LeaderboardCollection? fresh)
    {
        if (fresh is null or { GlobalPlayer: null, CountryPlayer: null, GlobalTeam: null, CountryTeam: null }) return false;
        foreach (var board in new[] { fresh.GlobalPlayer, fresh.CountryPlayer }) board?.Entries ??= [];
        foreach (var board in new[] { fresh.GlobalTeam, fresh.CountryTeam }) board?.Entries ??= [];
        var held = Boards;
        m_boards = new LeaderboardCollection(
            fresh.GlobalPlayer ?? held?.GlobalPlayer, fresh.CountryPlayer ?? held?.CountryPlayer,
            fresh.GlobalTeam ?? held?.GlobalTeam, fresh.CountryTeam ?? held?.CountryTeam);
        return true;
    }

    async Task StoreAsync(LocalCache<StoredBoards> cache, LeaderboardCollection boards)
    {
        try { cache.CreateOrUpdate(CacheKey, new StoredBoards { Json = await Task.Run(() => JsonSerializer.Serialize(boards)) }); }
        catch (Exception e) { m_warn($"Boards cache write failed (non-fatal): {e.GetType().Name}: {e.Message}"); }
    }

    void WarnUnavailable(Exception e) =>
        m_warn($"Boards cache unavailable ({e.GetType().Name}: {e.Message}) — starting uncached.");

    sealed class StoredBoards
    {
        public string? Json { get; set; }
    }
}
