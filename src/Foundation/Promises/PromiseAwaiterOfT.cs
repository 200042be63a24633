namespace Foundation.Promises;

/// <summary>Waits for a <see cref="Promise{T}"/> and hands out its result; see <see cref="PromiseAwaiter"/>.</summary>
public struct PromiseAwaiter<T> : IPromiseAwaiter
{
    readonly Promise<T> m_promise;
    AwaiterState m_state;

    internal PromiseAwaiter(Promise<T> promise) => m_promise = promise;

    /// <inheritdoc cref="PromiseAwaiter.IsCompleted"/>
    public bool IsCompleted => m_state.IsCompleted(m_promise.Untyped);

    /// <inheritdoc cref="PromiseAwaiter.GetResult"/>
    public T GetResult()
    {
        m_state.TakeResult();
        return m_promise.HasLocalResult ? m_promise.LocalResult : m_promise.Untyped.TakeOutcome<T>();
    }

    public readonly PromiseEnumerator GetEnumerator() => new(m_promise.Untyped);

    public readonly void OnCompleted(Action continuation) => m_promise.Untyped.Wait(continuation);

    public readonly void UnsafeOnCompleted(Action continuation) => m_promise.Untyped.Wait(continuation);
}
