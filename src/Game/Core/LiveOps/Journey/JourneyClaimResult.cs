namespace Core.LiveOps.Journey;

/// <summary>The answer of <see cref="JourneyService.TryClaim"/>.</summary>
public enum JourneyClaimResult
{
    Success = 0,

    /// <summary>The ladder has no such rung.</summary>
    Invalid = 1,

    NotReached = 2,
    AlreadyClaimed = 3,
}
