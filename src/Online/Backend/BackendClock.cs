using Engine.Loop;

namespace DorvoBrumo.Backend;

/// <summary>Delays and timeouts of the server connection: in real time, by the engine's clock, which tests can move.</summary>
static class BackendClock
{
    public static DateTime UtcNow => Time.UtcNow.UtcDateTime;

    public static Task Delay(double seconds, CancellationToken cancellationToken = default) =>
        Task.Delay(TimeSpan.FromSeconds(seconds), Time.Provider, cancellationToken);

    /// <summary>Waits for the task without observing its result. False on timeout or cancellation.</summary>
    public static async Task<bool> EndsWithin(this Task task, TimeSpan time, CancellationToken cancellationToken = default)
    {
        await task.WaitAsync(time, Time.Provider, cancellationToken)
            .ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext);
        return task.IsCompleted;
    }

    /// <summary>Tests the condition once a frame. False if the time ran out first.</summary>
    public static async Promise<bool> WaitUntilAsync(Func<bool> condition, double maxSeconds)
    {
        for (double start = Time.SinceStart; !condition(); await Promise.NextFrame())
        {
            if (Time.SinceStart - start > maxSeconds) return false;
        }

        return true;
    }

    /// <summary>For a task whose outcome no longer matters: its failure isn't reported as unobserved.</summary>
    public static void Abandon(this Task task) =>
        task.ContinueWith(static failed => failed.Exception, TaskContinuationOptions.OnlyOnFaulted);
}
