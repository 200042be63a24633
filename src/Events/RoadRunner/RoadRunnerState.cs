namespace Core.LiveOps.RoadRunner;

/// <summary>One run of the streak ladder, as it is saved. Times are Unix milliseconds.</summary>
public sealed class RoadRunnerState : TimedRoundState
{
    public int ConfigVersion { get; set; }

    /// <summary>Null in a run that an older version saved.</summary>
    public List<RoadRunnerStepSnapshot>? Steps { get; set; }

    public int ContentVersion { get; set; }
    public List<int> ClaimableSteps { get; set; } = [];
    public List<int> ClaimedSteps { get; set; } = [];
    public Dictionary<int, string?> StepGrantIds { get; set; } = [];
    public bool CompletedSent { get; set; }
}
