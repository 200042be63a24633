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
}
