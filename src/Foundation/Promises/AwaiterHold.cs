using System.Runtime.ExceptionServices;

namespace Foundation.Promises;

/// <summary>What both awaiters remember: whether they count as a holder of the promise's entry, and whether they are done.</summary>
struct AwaiterHold
{
    bool m_hasAsked;
    bool m_isHolder;
    bool m_hasTakenResult;

    /// <summary>The first question makes the awaiter a holder of the entry, so that the outcome waits for it.</summary>
    /// <returns>False only while the promise is pending; a promise whose entry is gone counts as completed.</returns>
    public bool IsCompleted(PromiseSource? source, PromiseHandle handle, out bool isStale)
    {
        isStale = false;
        if (source is null) return true;
        if (!m_hasAsked)
        {
            PromiseSource.CheckThread();
            m_hasAsked = true;
            isStale = !source.IsValid(handle);
            if (isStale) return true;
            source.IncrementAwaiterCount(handle);
            m_isHolder = true;
        }
        return source.GetIsCompleted(handle);
    }

    /// <summary>Throws the failure that waits for this awaiter, if there is one.</summary>
    public void TakeResult(PromiseSource? source, PromiseHandle handle)
    {
        if (m_hasTakenResult)
            throw new PromiseException("GetResult called multiple times on the same awaiter. This is not allowed.");
        m_hasTakenResult = true;
        if (!PromiseExceptions.TryConsume(handle, out var exception)) return;
        Release(source, handle);
        ExceptionDispatchInfo.Throw(exception);
    }

    public void Release(PromiseSource? source, PromiseHandle handle)
    {
        if (m_isHolder) source!.DecrementAwaiterCount(handle);
        m_isHolder = false;
    }

    public static void Wait(PromiseSource? source, PromiseHandle handle, Action continuation)
    {
        var waiter = continuation.Target as StateMachineContainer ?? ContinuationContainer.Rent(continuation);
        source!.RegisterStateMachine(handle, waiter.Handle);
    }
}
