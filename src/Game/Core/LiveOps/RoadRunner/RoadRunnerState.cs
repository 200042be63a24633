namespace Core.LiveOps.RoadRunner;

/// <summary>One run of the streak ladder, as it is saved. Times are Unix milliseconds.</summary>
public sealed class RoadRunnerState
{
    public string? EventId { get; set; }
    public long StartMs { get; set; }
    public long EndMs { get; set; }
    public int ConfigVersion { get; set; }

    /// <summary>Null in a run that an older version saved.</summary>
    public List<RoadRunnerStepSnapshot>? Steps { get; set; }

    public int ContentVersion { get; set; }
    public List<int> ClaimableSteps { get; set; } = [];
    public List<int> ClaimedSteps { get; set; } = [];
    public Dictionary<int, string?> StepGrantIds { get; set; } = [];
    public bool CompletedSent { get; set; }
    public bool AnalyticsStartSent { get; set; }

    public bool HasEvent => !string.IsNullOrEmpty(EventId);
}
