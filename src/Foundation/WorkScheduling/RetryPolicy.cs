namespace Foundation.WorkScheduling;

/// <summary>The retry schedule of a <see cref="Work"/>. Can be shared, since the work counts its own runs.</summary>
public sealed class RetryPolicy
{
    const float DefaultBackoffInterval = 5;
    const float DefaultBackoffMaxInterval = 30;

    /// <summary>For ever: after 5 seconds, then 10, 15 and so on up to 30.</summary>
    public static RetryPolicy Default => Linear();

    public RetryBackoffType BackoffType { get; init; }

    public float BackoffInterval { get; init; } = DefaultBackoffInterval;

    /// <summary>No limit if it isn't above zero.</summary>
    public float BackoffMaxInterval { get; init; } = DefaultBackoffMaxInterval;

    /// <summary>The most runs in all; no limit below 1.</summary>
    public int MaxRetries { get; init; } = -1;

    public static RetryPolicy Linear(
        float firstBackoffInterval = DefaultBackoffInterval,
        float maxBackoffInterval = DefaultBackoffMaxInterval, int maxRetries = -1) =>
        new()
        {
            BackoffType = RetryBackoffType.Linear,
            BackoffInterval = firstBackoffInterval,
            BackoffMaxInterval = maxBackoffInterval,
            MaxRetries = maxRetries,
        };

    public static RetryPolicy Constant(float backoffInterval = DefaultBackoffInterval, int maxRetries = -1) =>
        new() { BackoffInterval = backoffInterval, MaxRetries = maxRetries };

    /// <summary>False once the work has used up its runs.</summary>
    public bool GetNextRunTime(Work work, double now, out double nextRunTime)
    {
        nextRunTime = -1;
        if (MaxRetries >= 1 && work.RunCount >= MaxRetries) return false;

        float delay = BackoffInterval * BackoffType switch
        {
            RetryBackoffType.Linear => work.RunCount,
            RetryBackoffType.Exponential => MathF.Pow(2, work.RunCount - 1),
            _ => 1,
        };
        nextRunTime = now + (BackoffMaxInterval > 0 ? MathF.Min(delay, BackoffMaxInterval) : delay);
        return true;
    }
}

public enum RetryBackoffType
{
    Constant = 0,
    Linear = 1,
    Exponential = 2,
}
