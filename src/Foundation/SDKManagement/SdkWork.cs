using Foundation.WorkScheduling;

namespace Foundation;

/// <summary>Runs the retryable steps of a third-party service; a step never runs twice concurrently.</summary>
static class SdkWork
{
    /// <summary>A step that throws is tried again; one that is cancelled has failed.</summary>
    public static void Enqueue(string name, RetryPolicy retryPolicy, Func<Promise<WorkStatus>> step)
    {
        var work = new Work(work =>
        {
            Run(work, step).Forget();
            return WorkStatus.Pending;
        });
        WorkManager.Instance.Enqueue(work.SetName(name).SetUnique().SetRetryPolicy(retryPolicy));
    }

    static async Promise Run(Work work, Func<Promise<WorkStatus>> step)
    {
        WorkStatus status;
        try
        {
            status = await step();
        }
        catch (Exception exception)
        {
            bool isCancelled = exception.GetBaseException() is OperationCanceledException;
            status = isCancelled ? WorkStatus.Fail : WorkStatus.Retry;
            if (!isCancelled) Log.Exception(new InvalidOperationException($"{work.Name} failed", exception));
        }

        if (!Service.AppIsQuitting) WorkManager.Instance.UpdateWorkStatus(work, status);
    }
}
