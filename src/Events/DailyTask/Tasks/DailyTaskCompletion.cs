namespace Core.LiveOps.DailyTask;

/// <summary>A task that has just been done.</summary>
/// <param name="PreviousProgress">Where the banner's bar starts.</param>
public readonly record struct DailyTaskCompletion(DailyTaskDefinition Task, int StageIndex, int Progress, int PreviousProgress)
{
    public DailyTaskCounterKind Kind => Task.Category.Kind;

    public bool IsValid => Task.IsValid;
}
