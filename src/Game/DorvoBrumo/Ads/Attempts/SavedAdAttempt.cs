namespace DorvoBrumo.Ads;

/// <summary>
/// What is kept of a show while it lasts, so that the next start can report one that the program didn't survive.
/// </summary>
public sealed record SavedAdAttempt(
    string? Id, string? AdType, string? Placement, string? GameGuid, string? AdUnit, string? AppVersion,
    string? ServedFormat, string? SubstituteReason, long RequestedMs);
