namespace Core.LiveOps.BrumoLeague;

/// <summary>Between tiers and the numbers by which others know them.</summary>
public static class BrumoLeagueTiers
{
    public static BrumoLeagueTier Clamp(int tier) => (BrumoLeagueTier)Math.Clamp(tier, 0, (int)BrumoLeagueTier.Prestige);

    /// <param name="leagueIndex">1 for the lowest tier, 0 for a player who is in none.</param>
    public static bool TryFromLeagueIndex(int leagueIndex, out BrumoLeagueTier tier)
    {
        tier = Clamp(Math.Max(leagueIndex, 1) - 1);
        return leagueIndex >= 1;
    }
}
