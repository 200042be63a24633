using Core.LiveOps;
using Core.LiveOps.BrumoLeague;

namespace Core.Options;

/// <summary>The player's points and tier in the weekly league, its bots, and its settings.</summary>
sealed class BrumoLeagueOptions : DebugOptions
{
    const string BrumoLeague = "Brumo League";

    int m_botRandomPointsMax = 10;

    static BrumoLeagueService League => BrumoLeagueService.Instance;

    [Option(BrumoLeague)] public void Reset_Brumo_League() => League.DebugResetEvent();

    [Option(BrumoLeague)] public void Add_10_Collectibles() => AddLeaguePoints(10);

    [Option(BrumoLeague)] public void Add_100_Collectibles() => AddLeaguePoints(100);

    [Option(BrumoLeague)] public void Add_1000_Collectibles() => AddLeaguePoints(1000);

    [Option(BrumoLeague)] public void Remove_10_Collectibles() => AddLeaguePoints(-10);

    [Option(BrumoLeague)] public void Remove_100_Collectibles() => AddLeaguePoints(-100);

    [Option(BrumoLeague)] public void Remove_1000_Collectibles() => AddLeaguePoints(-1000);

    [Option(BrumoLeague)]
    public void Bots_Add_Random_Points() => League.DebugAddBotPoints(m_botRandomPointsMax);

    [Option(BrumoLeague)]
    public int Bots_Random_Points_Max
    {
        get => m_botRandomPointsMax;
        set => m_botRandomPointsMax = Math.Max(1, value);
    }

    [Option(BrumoLeague)]
    public void League_Promote() => League.DebugSetTier(BrumoLeagueTiers.Promote(League.Tier));

    [Option(BrumoLeague)]
    public void League_Demote() => League.DebugSetTier(BrumoLeagueTiers.Demote(League.Tier));

    [Option(BrumoLeague)] public void League_Test_Fetch_Seed() => BrumoLeagueService.TestFetchSeedAsync().Forget();

    [Option(BrumoLeague)] public bool AB_BrumoLeague_Enabled => BrumoLeagueFeature.Enabled;

    [Option(BrumoLeague)] public int League_Unlock_After_Level => BrumoLeagueConfig.UnlockAfterLevel;

    [Option(BrumoLeague)] public int League_Min_Remaining_Minutes => BrumoLeagueConfig.MinRemainingMinutes;

    [Option(BrumoLeague, "Week Window (UTC)")]
    public string League_Week_Window => StatusText.WeeklyWindow("week",
        (BrumoLeagueConfig.StartDay, BrumoLeagueConfig.StartHour, BrumoLeagueConfig.StartMinute),
        (BrumoLeagueConfig.EndDay, BrumoLeagueConfig.EndHour, BrumoLeagueConfig.EndMinute));

    static void AddLeaguePoints(int amount) => League.DebugAddPoints(amount);
}
