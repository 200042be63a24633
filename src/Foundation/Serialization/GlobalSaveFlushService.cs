using Engine.Loop;

namespace Foundation;

/// <summary>Flushes changes to disk within a second, so that only urgent ones need an explicit save.</summary>
public sealed class GlobalSaveFlushService : Service<GlobalSaveFlushService>
{
    const double MinFlushInterval = 1;

    double m_lastFlush;

    public override void OnLateUpdate()
    {
        if (Time.SinceStart - m_lastFlush < MinFlushInterval) return;
        m_lastFlush = Time.SinceStart;
        GlobalSave.SaveToDisk();
    }
}
