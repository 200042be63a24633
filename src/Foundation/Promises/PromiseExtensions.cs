using System.Runtime.ExceptionServices;

namespace Foundation.Promises;

/// <summary>What can be done with a promise besides awaiting it.</summary>
public static class PromiseExtensions
{
    /// <summary>Lets the operation run on; a later failure is logged. Throws if it has failed already.</summary>
    public static void Forget(this Promise promise)
    {
        if (promise.LocalException is not null) ExceptionDispatchInfo.Throw(promise.LocalException);
    }

    /// <inheritdoc cref="Forget(Promise)"/>
    public static void Forget<T>(this Promise<T> promise) => ((Promise)promise).Forget();

    /// <summary>
    /// Announces so many awaiters: the outcome is kept for them, even if the promise ends before they come. They should
    /// come within 15 seconds of its end.
    /// </summary>
    public static Promise Preserve(this Promise promise, int count = 1)
    {
        if (promise.LocalException is not null)
            PromiseLog.Exception(new PromiseException("Cannot preserve a promise that has a local exception.", promise.LocalException));
        else if (!promise.HasLocalResult) PreserveTimeouts.Preserve(promise, count);
        return promise;
    }

    /// <inheritdoc cref="Preserve(Promise, int)"/>
    public static Promise<T> Preserve<T>(this Promise<T> promise, int count = 1)
    {
        ((Promise)promise).Preserve(count);
        return promise;
    }

    /// <summary>The same operation, seen as one with a result.</summary>
    public static Promise<T> Convert<T>(this Promise promise) => new()
    {
        Source = promise.Source,
        Handle = promise.Handle,
        HasLocalResult = promise.HasLocalResult,
        LocalException = promise.LocalException,
    };
}
