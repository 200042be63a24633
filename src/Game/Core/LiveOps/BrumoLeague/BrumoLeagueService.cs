using Core.Gameplay;

namespace Core.LiveOps.BrumoLeague;

/// <summary>The weekly league. While none is held, levels earn no points.</summary>
public sealed class BrumoLeagueService : Service<BrumoLeagueService>
{
    public int PointsAtStakeFor(LevelDifficulty difficulty) => 0;

    /// <summary>1 for the lowest tier, 0 while the player is in none.</summary>
    public int CurrentLeague => 0;
}
