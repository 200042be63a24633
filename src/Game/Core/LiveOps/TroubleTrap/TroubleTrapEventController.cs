namespace Core.LiveOps.TroubleTrap;

/// <summary>The event in which a lost level puts the player out. It isn't held yet.</summary>
public sealed class TroubleTrapEventController
{
    public static TroubleTrapEventController? Instance => null;

    public static bool HasInstance => Instance != null;

    public bool IsJoined => false;

    /// <summary>Its screens will show what came of the last level.</summary>
    public bool IsResolvePending => false;

    public void OnLevelFailed(FailCause cause) { }
}
