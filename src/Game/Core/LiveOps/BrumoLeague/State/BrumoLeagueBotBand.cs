namespace Core.LiveOps.BrumoLeague;

/// <summary>The zone that a bot is built to finish in.</summary>
public enum BrumoLeagueBotBand
{
    Mid = 0,
    Promote = 1,
    Demote = 2,
}
