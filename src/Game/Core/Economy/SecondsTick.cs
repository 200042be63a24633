namespace Core.Economy;

/// <summary>Throttles per-frame code to about once a second.</summary>
struct SecondsTick
{
    float m_seconds;

    public bool Next()
    {
        m_seconds += TimeUtility.UnscaledDeltaTime;
        if (m_seconds < 1) return false;
        m_seconds = 0;
        return true;
    }
}
