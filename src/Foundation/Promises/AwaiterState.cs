namespace Foundation.Promises;

/// <summary>Makes an awaiter count as one holder and take one outcome; a second would be another awaiter's.</summary>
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
