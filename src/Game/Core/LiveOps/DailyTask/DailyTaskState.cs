namespace Core.LiveOps.DailyTask;

/// <summary>The week on record. It is saved under these names.</summary>
public sealed class DailyTaskState : PresentedRoundState
{
    /// <summary>Which of the legacy tables was current at the start.</summary>
    public int ConfigVersion { get; set; }

    public bool FromWeeklyRotation { get; set; }

    public int WeeklyRotationSlot { get; set; }

    public DailyTaskTheme Theme { get; set; }

    /// <summary>Copied from the settings at the start, as are the milestones and the length of the bar.</summary>
    public List<DailyTaskStage> StagesSnapshot { get; set; } = [];

    public List<LightningThresholdSnapshot> LightningThresholdsSnapshot { get; set; } = [];

    public int LightningBarMaxSnapshot { get; set; }

    public int ContentVersion { get; set; }

    public bool Joined { get; set; }

    public Dictionary<string, int> Counters { get; set; } = [];

    public List<string> ClaimedTasks { get; set; } = [];

    /// <summary>The local date, such as "2026-07-31".</summary>
    public string? LastLoginDay { get; set; }

    /// <summary>When it was counted. 0 in older saves, which have only the date.</summary>
    public long LastLoginMs { get; set; }

    public int UnlockAnimShownStage { get; set; }

    public int Lightnings { get; set; }

    /// <summary>Reached and not yet paid.</summary>
    public List<int> ToBeCollectedLightningThresholds { get; set; } = [];

    public List<int> CollectedLightningThresholds { get; set; } = [];

    public Dictionary<string, string> TaskGrantIds { get; set; } = [];

    public Dictionary<int, string> ThresholdGrantIds { get; set; } = [];

    public bool AnalyticsStartSent { get; set; }

    public bool IsIaaSegment { get; set; }

    /// <summary>Null in a save from before tasks were announced.</summary>
    public List<string>? AnnouncedTasks { get; set; }

    public bool HasSnapshot => StagesSnapshot.Count > 0;
}
