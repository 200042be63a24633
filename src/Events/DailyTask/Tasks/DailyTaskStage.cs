namespace Core.LiveOps.DailyTask;

/// <summary>The tasks that open together, usually a day's.</summary>
public sealed class DailyTaskStage
{
    public int Index { get; set; }

    public List<DailyTaskDefinition> Tasks { get; set; } = [];
}
