namespace Foundation.Promises;

/// <summary>
/// Waits for a <see cref="Promise"/>, in promise methods and task methods alike. Made for <c>await</c>: ask
/// <see cref="IsCompleted"/> as often as need be, and <see cref="GetResult"/> once.
/// </summary>
public struct PromiseAwaiter : IPromiseAwaiter
{
    readonly Promise m_promise;
    AwaiterState m_state;

    internal PromiseAwaiter(Promise promise) => m_promise = promise;

    /// <summary>Also makes the awaiter a holder of the promise, so that the outcome waits for it.</summary>
    public bool IsCompleted => m_state.IsCompleted(m_promise);

    /// <summary>Throws if the promise has failed.</summary>
    public void GetResult()
    {
        m_state.TakeResult();
        if (!m_promise.HasLocalResult) m_promise.TakeOutcome();
    }

    public readonly PromiseEnumerator GetEnumerator() => new(m_promise);

    public readonly void OnCompleted(Action continuation) => m_promise.Wait(continuation);

    public readonly void UnsafeOnCompleted(Action continuation) => m_promise.Wait(continuation);
}
