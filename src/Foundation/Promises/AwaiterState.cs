namespace Foundation.Promises;

/// <summary>
/// An awaiter's bookkeeping: it holds its promise once and takes the outcome once, since a second take would steal another
/// awaiter's.
/// </summary>
struct AwaiterState
{
    bool m_isHolder;
    bool m_hasTakenResult;

    public bool IsCompleted(Promise promise)
    {
        if (m_isHolder) return promise.IsCompleted;
        m_isHolder = true;
        return promise.Hold();
    }

    public void TakeResult()
    {
        if (m_hasTakenResult) ThrowTakenTwice();
        m_hasTakenResult = true;
    }

    static void ThrowTakenTwice() =>
        throw new PromiseException("GetResult called multiple times on the same awaiter. This is not allowed.");
}
