namespace Core.LiveOps;

/// <summary>Which events warn before a level is given up, and which of them together.</summary>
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

    /// <summary>Each press of the button that gives up shows the next one.</summary>
    [Authored] public List<WarningGroup> Groups { get; set; } = [];

    [Authored] public List<EventWarningCard> Content { get; set; } = [];

    public EventWarningCard? GetEntry(EventType type) => Content.Find(card => card.Event == type);

    public bool IsContentReady(EventType type)
    {
        var card = GetEntry(type);
        return card == null || card.FeatureKey.Length == 0 || LiveOpsAssetService.IsReady(card.FeatureKey);
    }

    public sealed class WarningGroup
    {
        /// <summary>The most important first.</summary>
        [Authored] public List<EventType> Events { get; set; } = [];

        /// <summary>Below 1 for no limit.</summary>
        [Authored] public int MaxShown { get; set; }
    }
}
