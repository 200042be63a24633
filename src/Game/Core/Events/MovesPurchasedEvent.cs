namespace Core.Events;

/// <summary>The player goes on with more moves.</summary>
public struct MovesPurchasedEvent(int addedMoves, MovesGrantSource source) : IEvent
{
    public bool IsConsumed { get; set; }

    public int Amount { get; set; } = addedMoves;

    public MovesGrantSource Source { get; set; } = source;

    /// <summary>0 when they were not bought with coins.</summary>
    public int PaidCoinAmount { get; set; }

    /// <summary>How often an ad may still earn moves in this level, where that is limited.</summary>
    public int? RewardedUsesLeftAfter { get; set; }
}
