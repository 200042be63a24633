namespace Core.LiveOps.DailyTask;

/// <summary>The look of a week. Documents store the number.</summary>
public enum DailyTaskTheme
{
    Week1 = 0,
    Week2 = 1,
}
