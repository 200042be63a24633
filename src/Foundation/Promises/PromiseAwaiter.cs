using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Foundation.Promises;

/// <summary>Waits for a <see cref="Promise"/>, in promise methods and task methods alike.</summary>
public struct PromiseAwaiter : ICriticalNotifyCompletion
{
    readonly Promise m_promise;
    AwaiterHold m_hold;

    internal PromiseAwaiter(Promise promise) => m_promise = promise;

    /// <summary>The first question also announces this awaiter, so that the outcome waits for it.</summary>
    public bool IsCompleted
    {
        get
        {
            if (m_promise.HasLocalResult || m_promise.HasLocalException) return true;
            var isCompleted = m_hold.IsCompleted(m_promise.Source, m_promise.Handle, out var isStale);
            if (isStale && !m_promise.Source!.HasNoOutcome) LogStale();
            return isCompleted;
        }
    }

    /// <summary>Throws if the promise has failed. Ask once, when <see cref="IsCompleted"/> is true.</summary>
    public void GetResult()
    {
        m_hold.TakeResult(m_promise.Source, m_promise.Handle);
        if (m_promise.LocalException is not null) ExceptionDispatchInfo.Throw(m_promise.LocalException);
        if (m_promise.HasLocalResult) return;
        if (m_promise.Source is null)
            throw new InvalidPromiseException($"Cannot get result of invalid promise with handle {m_promise.Handle}. Source: null. PromiseHandle is invalid.");
        m_promise.TypedResults?.ConsumeIfExists(m_promise.Handle);
        m_hold.Release(m_promise.Source, m_promise.Handle);
    }

    public void OnCompleted(Action continuation) => UnsafeOnCompleted(continuation);

    public void UnsafeOnCompleted(Action continuation) =>
        AwaiterHold.Wait(m_promise.Source, m_promise.Handle, continuation);

    /// <summary>Stops waiting without taking the outcome.</summary>
    internal void GiveUp() => m_hold.Release(m_promise.Source, m_promise.Handle);

    readonly void LogStale() => PromiseLog.Exception(PromiseLog.MarkSilent(new InvalidPromiseException(
        $"Cannot await invalid promise with handle {m_promise.Handle}. Source: {m_promise.Source!.GetType().Name}")));
}
