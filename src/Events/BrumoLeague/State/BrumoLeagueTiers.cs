namespace Core.LiveOps.BrumoLeague;

/// <summary>Helpers for tiers: stepping between them, and their external numbers and names.</summary>
public static class BrumoLeagueTiers
{
    static readonly string[] s_ids = [.. Enum.GetNames<BrumoLeagueTier>().Select(static name => name.ToLowerInvariant())];

    public static BrumoLeagueTier Clamp(int tier) => (BrumoLeagueTier)Math.Clamp(tier, 0, (int)BrumoLeagueTier.Prestige);

    /// <param name="leagueIndex">1 for the lowest tier, 0 for a player who is in none.</param>
    public static bool TryFromLeagueIndex(int leagueIndex, out BrumoLeagueTier tier)
    {
        tier = Clamp(Math.Max(leagueIndex, 1) - 1);
        return leagueIndex >= 1;
    }

    public static BrumoLeagueTier Promote(BrumoLeagueTier tier) => Clamp((int)tier + 1);

    public static BrumoLeagueTier Demote(BrumoLeagueTier tier) => Clamp((int)tier - 1);

    public static bool CanPromote(BrumoLeagueTier tier) => tier < BrumoLeagueTier.Prestige;

    public static bool CanDemote(BrumoLeagueTier tier) => tier > BrumoLeagueTier.Bronze;

    /// <summary>The name in analytics and in the keys of settings, such as "gold".</summary>
    public static string Id(BrumoLeagueTier tier) => s_ids[(int)Clamp((int)tier)];

    public static BrumoLeagueOutcome ResolveOutcome(BrumoLeagueTier from, BrumoLeagueTier to) =>
        from < to ? BrumoLeagueOutcome.RankUp : from == to ? BrumoLeagueOutcome.Stayed : BrumoLeagueOutcome.RankDown;
}

/// <summary>What a week did to the player's tier.</summary>
public enum BrumoLeagueOutcome
{
    None = 0,
    RankUp = 1,
    RankDown = 2,
    Stayed = 3,
}
