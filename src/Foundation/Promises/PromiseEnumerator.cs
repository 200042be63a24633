namespace Foundation.Promises;

/// <summary>
/// Waits where nothing can be awaited, such as in a routine that is stepped once a frame:
/// <c>foreach (var _ in awaiter) yield return null;</c>. The awaiter's GetResult has the outcome afterwards.
/// </summary>
public struct PromiseEnumerator
{
    readonly Promise m_promise;
    AwaiterState m_state;

    internal PromiseEnumerator(Promise promise) => m_promise = promise;

    /// <summary>Means nothing; only the steps count.</summary>
    public readonly byte Current => 0;

    /// <returns>Whether the promise is still pending.</returns>
    public bool MoveNext() => !m_state.IsCompleted(m_promise);
}
