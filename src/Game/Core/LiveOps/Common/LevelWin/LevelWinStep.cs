namespace Core.LiveOps;

/// <summary>The order in which events are told of a won level.</summary>
public enum LevelWinStep
{
    RoadRunner,
    ProgressOffer,
    BrumoLeague,
    TroubleTrap,
    TowerTrap,
    PowerPlay,
}
