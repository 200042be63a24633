namespace Core.LiveOps.OnePlusOneOffer;

/// <summary>How the shows of one sale window follow each other.</summary>
/// <param name="MinCycleMs">No show starts in a window that has less time left.</param>
public readonly record struct OnePlusOneOfferWindowRules(long CycleMs, long CooldownMs, int MaxCycles, bool ReshowUnbought,
    long MinCycleMs);
