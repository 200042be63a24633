namespace DorvoBrumo.Ads;

/// <summary>The saved form of a running show, so that the next start can report one that the program's end interrupted.</summary>
public sealed record SavedAdAttempt(
    string? Id, string? AdType, string? Placement, string? GameGuid, string? AdUnit, string? AppVersion,
    string? ServedFormat, string? SubstituteReason, long RequestedMs);
