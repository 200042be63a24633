namespace Core.LiveOps.TowerTrap;

/// <summary>A height of the tower that depends on the number of wins.</summary>
public enum TowerTrapTowerEdge
{
    TopStation,

    /// <summary>The end of all that stands above the top station.</summary>
    ArtTop,
}
