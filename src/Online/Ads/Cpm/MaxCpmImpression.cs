/*
 * Holds a snapshot that MaxCpmEngine fills in when TryTake picks an ad and hands out through
 * TakeImpression; its counts cover the journey up to that take, not later loads.
 */
namespace DorvoBrumo.Ads;

/// <summary>How the engine obtained an ad, recorded when the ad is taken and reported with its revenue.</summary>
public sealed class MaxCpmImpression
{
    public bool ScriptActive { get; init; }
    public string? Variant { get; init; }
    public string? AdUnit { get; init; }
    public string? ScriptSource { get; init; }
    public int ScriptContract { get; init; }
    public string? ScriptFingerprint { get; init; }
    public string? FallbackReason { get; init; }
    public string? Slot { get; init; }
    public bool FloorRequested { get; init; }
    public double FloorEcpm { get; init; }
    /// <summary>
    /// The slot's trial number, which rises by one with each no-fill under a floor.
    /// </summary>
    public int FloorStep { get; init; }
    public double LoadedEcpm { get; init; }
    public string? LoadedPrecision { get; init; }
    /// <summary>
    /// Settable because the creative is known only when the ad is displayed, after the snapshot.
    /// </summary>
    public string? CreativeId { get; set; }
    public int ReadyCandidates { get; init; }
    public int Attempts { get; init; }
    public int Loads { get; init; }
    public int Failures { get; init; }
    public int FloorAttempts { get; init; }
    public int FloorViolations { get; init; }
    public int KeepEmpties { get; init; }
    public long JourneyMs { get; init; }
    public int JourneyOmitted { get; init; }
    public string Journey { get; init; } = "[]";
}
