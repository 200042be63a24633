namespace Core.LiveOps.TowerTrap;

/// <summary>How a run ended.</summary>
public enum TowerTrapRunOutcome
{
    Won,
    Lost,
    TimedOut,
}
