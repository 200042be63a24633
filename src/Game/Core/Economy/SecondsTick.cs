namespace Core.Economy;

/// <summary>Lets something that is asked in every frame happen about once a second.</summary>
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
