namespace Core.LiveOps.TowerTrap;

/// <summary>Spawns the tower's button.</summary>
public sealed class TowerTrapMenuButtonSpawner : FeatureButtonSpawner<TowerTrapEventController>;
