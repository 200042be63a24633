namespace Foundation.WorkScheduling;

public enum WorkStatus
{
    /// <summary>Waits for its time.</summary>
    None = 0,
    Success = 1,
    Fail = 2,
    Retry = 3,

    /// <summary>Continues asynchronously and reports its end with <see cref="WorkManager.UpdateWorkStatus"/>.</summary>
    Pending = 4,
}
