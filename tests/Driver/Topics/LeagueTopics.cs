using Core.LiveOps.BrumoLeague;

namespace Driver;

/// <summary>The player's standing in the weekly league.</summary>
static class LeagueTopics
{
    [Topic("league", "tier, points, rank", OnRequest = true)]
    static object League()
    {
        var league = BrumoLeagueService.Instance;
        return new { Tier = $"{league.Tier}", league.Points, Rank = league.GetPlayerRank() };
    }
}
