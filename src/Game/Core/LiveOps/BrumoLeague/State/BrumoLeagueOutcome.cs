namespace Core.LiveOps.BrumoLeague;

/// <summary>What a week did to the player's tier.</summary>
public enum BrumoLeagueOutcome
{
    None = 0,
    RankUp = 1,
    RankDown = 2,
    Stayed = 3,
}
