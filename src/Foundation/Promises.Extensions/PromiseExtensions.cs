using System.Collections;
using System.Runtime.ExceptionServices;
using Engine.Loop;

namespace Foundation.Promises.Extensions;

/// <summary>What can be done with a promise besides awaiting it.</summary>
public static class PromiseExtensions
{
    const ConfigureAwaitOptions Quietly =
        ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ContinueOnCapturedContext;

    /// <summary>Lets the operation run on; a later failure is logged. Throws if it has failed already.</summary>
    public static void Forget(this Promise promise)
    {
        if (promise.LocalException is { } exception) ExceptionDispatchInfo.Throw(exception);
    }

    /// <inheritdoc cref="Forget(Promise)"/>
    public static void Forget<T>(this Promise<T> promise) => Forget((Promise)promise);

    /// <summary>
    /// Announces that many future awaiters: the outcome is kept for them, even if the promise ends before they come. They should
    /// come within 15 seconds.
    /// </summary>
    public static Promise Preserve(this Promise promise, int count = 1)
    {
        if (promise.LocalException is { } exception)
            Log.Exception(new PromiseException("Cannot preserve a promise that has a local exception.", exception));
        else if (promise.Source is not null) PreserveTimeouts.Preserve(promise, count);
        return promise;
    }

    /// <inheritdoc cref="Preserve(Promise, int)"/>
    public static Promise<T> Preserve<T>(this Promise<T> promise, int count = 1)
    {
        Preserve((Promise)promise, count);
        return promise;
    }

    /// <summary>Calls back when the promise has succeeded; its failure, or one of the callback, is logged.</summary>
    public static void ContinueWith(this Promise promise, Action? onCompleted)
    {
        ContinueAsync().Forget();

        async Promise ContinueAsync()
        {
            await promise;
            onCompleted?.Invoke();
        }
    }

    /// <inheritdoc cref="ContinueWith(Promise, Action)"/>
    public static void ContinueWith<T>(this Promise<T> promise, Action<T>? onCompleted)
    {
        ContinueAsync().Forget();

        async Promise ContinueAsync()
        {
            var result = await promise;
            onCompleted?.Invoke(result);
        }
    }

    /// <summary>A promise of what the function makes of the result.</summary>
    public static async Promise<TResult> ContinueWith<T, TResult>(this Promise<T> promise, Func<T, TResult> onCompleted) =>
        onCompleted(await promise);

    /// <summary>
    /// Fails with a <see cref="TimeoutException"/> when the promise takes longer. The operation itself isn't cancelled.
    /// </summary>
    public static async Promise Timeout(this Promise promise, long milliseconds)
    {
        if (!await EndsWithin(promise, milliseconds)) throw new TimeoutException("Promise timed out");
    }

    /// <returns>Whether the promise succeeded in time; its result is dropped.</returns>
    public static Promise<bool> Timeout<T>(this Promise<T> promise, long milliseconds) => EndsWithin(promise, milliseconds);

    /// <summary>For routines that the engine steps once a frame.</summary>
    public static IEnumerator ToCoroutine(this Promise promise)
    {
        var awaiter = promise.GetAwaiter();
        foreach (var _ in awaiter) yield return null;
        awaiter.GetResult();
    }

    /// <inheritdoc cref="ToCoroutine(Promise)"/>
    public static IEnumerator ToCoroutine<T>(this Promise<T> promise) => ToCoroutine((Promise)promise);

    /// <summary>Set it to false for a promise whose outcome only one awaiter may take.</summary>
    public static void SetAllowMultipleAwaiters(this Promise promise, bool allowMultipleAwaiters) =>
        promise.Source?.SetAllowMultipleAwaiters(promise.Handle, allowMultipleAwaiters);

    public static string? GetDebugInfo(this Promise promise) => promise.Source?.GetDebugInfo(promise.Handle);

    /// <summary>
    /// Fails with the task's own <see cref="AggregateException"/>, or as cancelled. Only for passing it on: a method that returns a
    /// promise can await the task itself, and the other way round.
    /// </summary>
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

    static async Promise<bool> EndsWithin(Promise promise, long milliseconds)
    {
        var start = Time.SinceStart;
        promise.Hold();
        while (!promise.IsCompleted)
        {
            if ((Time.SinceStart - start) * 1000 > milliseconds)
            {
                promise.ReleaseHold();
                return false;
            }
            await Promise.Yield();
        }
        promise.TakeOutcome();
        return true;
    }

    static void ThrowFailure(Task task, string name)
    {
        if (task.Exception is { } exception) ExceptionDispatchInfo.Throw(exception);
        if (task.IsCanceled) throw new OperationCanceledException($"{name} was canceled");
    }
}
