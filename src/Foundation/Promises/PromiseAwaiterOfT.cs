namespace Foundation.Promises;

/// <summary>Waits for a <see cref="Promise{T}"/> and hands out its result; see <see cref="PromiseAwaiter"/>.</summary>
public readonly struct PromiseAwaiter<T> : IPromiseAwaiter
{
    readonly Promise<T> m_promise;

    internal PromiseAwaiter(Promise<T> promise) => m_promise = promise;

    /// <inheritdoc cref="PromiseAwaiter.IsCompleted"/>
    public bool IsCompleted => m_promise.Untyped.Hold();

    /// <inheritdoc cref="PromiseAwaiter.GetResult"/>
    public T GetResult() => m_promise.HasLocalResult ? m_promise.LocalResult : m_promise.Untyped.TakeOutcome<T>();

    public PromiseEnumerator GetEnumerator() => new(m_promise.Untyped);

    public void OnCompleted(Action continuation) => m_promise.Untyped.Wait(continuation);

    public void UnsafeOnCompleted(Action continuation) => m_promise.Untyped.Wait(continuation);
}
