namespace Core.LiveOps.TowerTrap;

/// <summary>How many of the visible bots fall at one step. Both ends count, in either order.</summary>
public sealed record FallRange
{
    [Authored] public int Min { get; set; }
    [Authored] public int Max { get; set; }

    public int Fewest => Math.Max(0, Math.Min(Min, Max));
    public int Most => Math.Max(0, Math.Max(Min, Max));
}
