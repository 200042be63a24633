namespace Foundation.Asynchronous;

public static class TaskUtility
{
    /// <summary>Lets the task run on; its failure is logged, a cancellation isn't.</summary>
    public static void Forget(this Task task) => task.ContinueWith(
        static task => Log.Exception(task.Exception!), CancellationToken.None,
        TaskContinuationOptions.OnlyOnFaulted | TaskContinuationOptions.ExecuteSynchronously, TaskScheduler.Default);

    /// <summary>Ends as cancelled when the token is cancelled first; the task itself runs on.</summary>
    public static Task<T> WithCancellation<T>(this Task<T> task, CancellationToken ct) => task.WaitAsync(ct);

    /// <summary>The same, but returns the default instead of throwing.</summary>
    public static async Task<T?> WithCancellation<T>(this Task<T> task, CancellationToken ct, bool throwOnCancellation)
    {
        try
        {
            return await task.WithCancellation(ct);
        }
        catch (OperationCanceledException) when (!throwOnCancellation)
        {
            return default;
        }
    }
}
