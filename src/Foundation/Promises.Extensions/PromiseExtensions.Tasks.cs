using System.Runtime.ExceptionServices;

namespace Foundation.Promises.Extensions;

/// <summary>
/// Conversions between promises and tasks. Either can be awaited directly in a method of the other kind; these are for passing
/// one on.
/// </summary>
public static partial class PromiseExtensions
{
    const ConfigureAwaitOptions Quietly =
        ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext;

    /// <summary>Fails with the task's own <see cref="AggregateException"/>, or as cancelled.</summary>
    public static async Promise ToPromise(this Task task)
    {
        await task.ConfigureAwait(Quietly);
        ThrowFailure(task, "Task");
    }

    /// <inheritdoc cref="ToPromise(Task)"/>
    public static async Promise<T> ToPromise<T>(this Task<T> task)
    {
        await ((Task)task).ConfigureAwait(Quietly);
        ThrowFailure(task, $"Task<{typeof(T).Name}>");
        return task.Result;
    }

    public static async Task ToTask(this Promise promise) => await promise;

    public static async Task<T> ToTask<T>(this Promise<T> promise) => await promise;

    static void ThrowFailure(Task task, string name)
    {
        if (task.Exception is { } exception) ExceptionDispatchInfo.Throw(exception);
        if (task.IsCanceled) throw new OperationCanceledException($"{name} was canceled");
    }
}
