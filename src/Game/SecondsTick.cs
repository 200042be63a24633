using Engine.Loop;

namespace Core;

/// <summary>Throttles per-frame code to about once a second.</summary>
struct SecondsTick
{
    float m_seconds;

    public bool Next()
    {
        m_seconds += Time.UnscaledDelta;
        if (m_seconds < 1) return false;
        m_seconds = 0;
        return true;
    }
}
