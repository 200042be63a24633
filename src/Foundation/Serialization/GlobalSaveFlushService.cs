using Engine.Loop;

namespace Foundation;

/// <summary>Saves whatever has changed within a second, so that only what can't wait has to ask.</summary>
public sealed class GlobalSaveFlushService : Service<GlobalSaveFlushService>
{
    const double MinFlushInterval = 1;

    double m_lastFlush;

    public override bool NeedsUpdate => true;

    public override void OnLateUpdate()
    {
        if (Time.SinceStart - m_lastFlush < MinFlushInterval) return;
        m_lastFlush = Time.SinceStart;
        GlobalSave.SaveToDisk();
    }
}
