namespace Foundation.Promises;

/// <summary>
/// Waits for a <see cref="Promise"/>, in promise methods and task methods alike. Made for <c>await</c>: ask
/// <see cref="IsCompleted"/> once and <see cref="GetResult"/> once.
/// </summary>
public readonly struct PromiseAwaiter : IPromiseAwaiter
{
    readonly Promise m_promise;

    internal PromiseAwaiter(Promise promise) => m_promise = promise;

    /// <summary>Also makes the awaiter a holder of the promise, so that the outcome waits for it.</summary>
    public bool IsCompleted => m_promise.Hold();

    /// <summary>Throws if the promise has failed.</summary>
    public void GetResult()
    {
        if (!m_promise.HasLocalResult) m_promise.TakeOutcome();
    }

    public PromiseEnumerator GetEnumerator() => new(m_promise);

    public void OnCompleted(Action continuation) => m_promise.Wait(continuation);

    public void UnsafeOnCompleted(Action continuation) => m_promise.Wait(continuation);
}
