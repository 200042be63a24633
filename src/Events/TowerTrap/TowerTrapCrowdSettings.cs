namespace Core.LiveOps.TowerTrap;

/// <summary>How the visible crowd thins on its way up. It changes what is seen, never who finishes.</summary>
public sealed class TowerTrapCrowdSettings
{
    /// <summary>So many stations at the top keep their freed spots empty.</summary>
    [Authored] public int NoRefillStations { get; set; } = 2;

    [Authored] public FallRange NormalFalls { get; set; } = new() { Min = 1, Max = 2 };
    [Authored] public FallRange HardFalls { get; set; } = new() { Min = 2, Max = 3 };
    [Authored] public FallRange SuperHardFalls { get; set; } = new() { Min = 3, Max = 4 };

    /// <summary>Null for an unknown level type.</summary>
    public FallRange? FallsOf(string? levelType) =>
        levelType switch { "N" => NormalFalls, "H" => HardFalls, "SH" => SuperHardFalls, _ => null };
}

/// <summary>How many of the visible bots fall at one step. Both ends count, in either order.</summary>
public sealed record FallRange
{
    [Authored] public int Min { get; set; }
    [Authored] public int Max { get; set; }

    public int Fewest => Math.Max(0, Math.Min(Min, Max));
    public int Most => Math.Max(0, Math.Max(Min, Max));
}
