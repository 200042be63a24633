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

/// <summary>What brought the player more moves.</summary>
public enum MovesGrantSource
{
    CoinPlayOn = 0,

    /// <summary>Earned by watching an ad.</summary>
    Rewarded = 1,

    /// <summary>Part of an offer at the level's end.</summary>
    LevelEndOffer = 2,
}
