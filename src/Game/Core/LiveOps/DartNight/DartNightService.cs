namespace Core.LiveOps.DartNight;

/// <summary>The dart night. None is held yet.</summary>
public sealed class DartNightService : Service<DartNightService>
{
    public int PlayerScore => 0;

    public void OnLevelStarted() { }

    public void OnLevelFailed() { }

    public void NotifyLevelExited() { }
}
