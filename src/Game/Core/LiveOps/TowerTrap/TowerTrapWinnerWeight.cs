namespace Core.LiveOps.TowerTrap;

/// <summary>A row of a winner table: how many finish a stage, the player included, and the row's weight.</summary>
public sealed class TowerTrapWinnerWeight
{
    [Authored] public int WinnerCount { get; set; }
    [Authored] public float Percent { get; set; }
}
