namespace Core.LiveOps.TowerTrap;

/// <summary>Keeps the place of the tower's button.</summary>
public sealed class TowerTrapMenuButtonSpawner : FeatureButtonSpawner<TowerTrapEventController>;
