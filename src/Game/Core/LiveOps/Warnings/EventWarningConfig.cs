namespace Core.LiveOps;

/// <summary>Which events warn before a level is given up.</summary>
public sealed class EventWarningConfig : DataAsset
{
    public enum EventType
    {
        RoadRunner = 0,
        TroubleTrap = 1,
        PowerPlay = 2,
        DartNight = 3,
        BrumoLeague = 4,
        TowerTrap = 5,
    }
}
