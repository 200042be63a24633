using System.Runtime.CompilerServices;
using System.Runtime.ExceptionServices;

namespace Foundation.Promises;

/// <summary>Waits for a <see cref="Promise{T}"/> and hands out its result.</summary>
public struct PromiseAwaiter<T> : ICriticalNotifyCompletion
{
    readonly Promise<T> m_promise;
    AwaiterHold m_hold;

    internal PromiseAwaiter(Promise<T> promise) => m_promise = promise;

    /// <inheritdoc cref="PromiseAwaiter.IsCompleted"/>
    public bool IsCompleted
    {
        get
        {
            if (m_promise.HasLocalResult || m_promise.HasLocalException) return true;
            var isCompleted = m_hold.IsCompleted(m_promise.Source, m_promise.Handle, out var isStale);
            return isStale ? throw Stale() : isCompleted;
        }
    }

    /// <inheritdoc cref="PromiseAwaiter.GetResult"/>
    public T GetResult()
    {
        m_hold.TakeResult(m_promise.Source, m_promise.Handle);
        if (m_promise.LocalException is not null) ExceptionDispatchInfo.Throw(m_promise.LocalException);
        if (m_promise.HasLocalResult) return m_promise.LocalResult;
        if (m_promise.Source is null)
            throw new InvalidPromiseException(
                $"Cannot get result of invalid promise of type {typeof(T).Name} with handle {m_promise.Handle}. Source: null. " +
                "PromiseHandle is invalid and no local result available.");
        var result = PromiseResult<T>.Consume(m_promise.Handle);
        m_hold.Release(m_promise.Source, m_promise.Handle);
        return result;
    }

    public void OnCompleted(Action continuation) => UnsafeOnCompleted(continuation);

    public void UnsafeOnCompleted(Action continuation) =>
        AwaiterHold.Wait(m_promise.Source, m_promise.Handle, continuation);

    /// <inheritdoc cref="PromiseAwaiter.GiveUp"/>
    internal void GiveUp() => m_hold.Release(m_promise.Source, m_promise.Handle);

    readonly InvalidPromiseException Stale() => PromiseLog.MarkSilent(new InvalidPromiseException(
        $"Cannot await invalid promise of type {typeof(T).Name} with handle {m_promise.Handle}. " +
        $"Source: {m_promise.Source!.GetType().Name}"));
}
