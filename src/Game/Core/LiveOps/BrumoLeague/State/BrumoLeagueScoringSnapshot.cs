namespace Core.LiveOps.BrumoLeague;

/// <summary>What wins were worth when the week began.</summary>
public sealed class BrumoLeagueScoringSnapshot
{
    public int PointsPerWin { get; set; }
    public bool MultiplierEnabled { get; set; }

    /// <summary>By the level's difficulty.</summary>
    public List<int> Multipliers { get; set; } = [];
}
