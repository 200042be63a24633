namespace Core.LiveOps.BrumoLeague;

/// <summary>The lobby's settings as they were when the week began.</summary>
public sealed class BrumoLeagueLeagueSnapshot
{
    public int LobbySize { get; set; }
    public int PromoteCount { get; set; }
    public int DemoteCount { get; set; }
    public int SimTickMinutes { get; set; }
    public int PromotionThreshold { get; set; }
    public int DemotionThreshold { get; set; }
}
