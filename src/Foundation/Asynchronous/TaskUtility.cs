using Engine.Logging;

namespace Foundation.Asynchronous;

public static class TaskUtility
{
    /// <summary>Lets the task run on; its failure is logged, a cancellation isn't.</summary>
    public static async void Forget(this Task task)
    {
        await task.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing);
        if (task.Exception is { } exception) EngineLog.Exception(exception);
    }

    /// <summary>Ends as cancelled when the token is cancelled first; the task itself runs on.</summary>
    public static Task<T> WithCancellation<T>(this Task<T> task, CancellationToken ct) => task.WaitAsync(ct);
}
