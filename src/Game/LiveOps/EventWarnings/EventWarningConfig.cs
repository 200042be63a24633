namespace Core.LiveOps;

/// <summary>Which events warn before a level is given up, and which of them together.</summary>
public sealed class EventWarningConfig : DataAsset
{
    /// <summary>Each press of the button that gives up shows the next one. Events that none names belong to the last.</summary>
    [Authored] public List<WarningGroup> Groups { get; set; } = [];

    [Authored] public List<EventWarningCard> Content { get; set; } = [];

    public EventWarningCard? GetEntry(string type) => Content.Find(card => card.Event == type);

    public IEnumerable<string> EventsOf(WarningGroup group) => group != Groups[^1] ? group.Events
        : group.Events.Concat(Content.Select(static card => card.Event).Except(Groups.SelectMany(static each => each.Events)));

    public bool IsContentReady(string type)
    {
        var card = GetEntry(type);
        return card == null || card.FeatureKey.Length == 0 || LiveOpsAssetService.IsReady(card.FeatureKey);
    }

    public sealed class WarningGroup
    {
        /// <summary>The most important first.</summary>
        [Authored] public List<string> Events { get; set; } = [];

        /// <summary>Below 1 for no limit.</summary>
        [Authored] public int MaxShown { get; set; }
    }
}
