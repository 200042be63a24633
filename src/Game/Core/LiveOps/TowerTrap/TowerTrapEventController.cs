namespace Core.LiveOps.TowerTrap;

/// <summary>The event in which a lost level ends the climb. It isn't held yet.</summary>
public sealed class TowerTrapEventController
{
    public static TowerTrapEventController? Instance => null;

    public static bool HasInstance => Instance != null;

    public bool IsRunAtStake => false;

    /// <summary>Its screens will show what came of the last level.</summary>
    public bool IsResolvePending => false;

    public void OnLevelFailed(FailCause cause) { }
}
