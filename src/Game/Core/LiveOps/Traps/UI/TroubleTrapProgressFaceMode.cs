namespace Core.LiveOps.Traps;

/// <summary>When a trap's button shows its ring.</summary>
public enum TroubleTrapProgressFaceMode
{
    /// <summary>Only while a win is played: it fades in, climbs and fades out.</summary>
    Switching,
    AlwaysVisible,
}
