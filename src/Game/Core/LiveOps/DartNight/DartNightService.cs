namespace Core.LiveOps.DartNight;

/// <summary>The dart night. None is held yet.</summary>
public sealed class DartNightService : Service<DartNightService>
{
    public int PlayerScore => 0;

    /// <summary>The darts that the last won level brought.</summary>
    public int LastWinPoints => 0;

    public void OnLevelStarted() { }

    public void OnLevelFailed() { }

    public void NotifyLevelExited() { }
}
