namespace Foundation.AssetManagement;

/// <summary>
/// The waits between the tries of one download, each longer than the last, up to a limit. The policy of a <c>Work</c> is
/// <see cref="WorkScheduling.RetryPolicy"/>.
/// </summary>
/// <param name="maxInterval">No limit if it isn't above zero.</param>
/// <param name="maxRetries">No limit if it is below zero.</param>
public sealed class RetryPolicy(float firstInterval, float multiplicative, float additive, float maxInterval, int maxRetries)
{
    float m_nextInterval = firstInterval;
    float m_maxInterval = maxInterval;
    int m_maxRetries = maxRetries;

    public int CurrentRetries { get; private set; }

    public static RetryPolicy Exponential(float firstInterval, float maxInterval, int maxRetries, float backoffFactor = 2) =>
        new(firstInterval, backoffFactor, 0, maxInterval, maxRetries);

    public RetryPolicy SetMaxInterval(float maxInterval)
    {
        m_maxInterval = maxInterval;
        m_nextInterval = MathF.Min(m_nextInterval, maxInterval);
        return this;
    }

    public RetryPolicy SetMaxRetries(int maxRetries)
    {
        m_maxRetries = maxRetries;
        return this;
    }

    /// <summary>False once all retries are used up.</summary>
    public bool GetNextBackoffInterval(out float nextInterval)
    {
        nextInterval = 0;
        if (m_maxRetries >= 0 && CurrentRetries >= m_maxRetries) return false;

        nextInterval = m_nextInterval;
        CurrentRetries++;
        m_nextInterval = additive + m_nextInterval * multiplicative;
        if (m_maxInterval > 0) m_nextInterval = MathF.Min(m_nextInterval, m_maxInterval);
        return true;
    }
}
