namespace Core.Events;

/// <summary>A level has been loaded and begins.</summary>
public readonly struct LevelStartedEvent : IEvent
{
    public bool IsConsumed => false;
}

/// <summary>A level is as good as won: its last toys are falling.</summary>
public struct LevelSuccessEarlyEvent : IEvent
{
    public readonly bool IsConsumed => false;

    public int CompletedLevel { get; set; }

    public int LeftMoves { get; set; }

    public LevelDifficulty Difficulty { get; set; }
}

/// <summary>A level is won and its end has been celebrated.</summary>
public struct LevelSuccessEvent(int completedLevel) : IEvent
{
    public bool IsConsumed { get; set; }

    public readonly int CompletedLevel => completedLevel;
}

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

/// <summary>The player ran out of moves and doesn't go on: the level is lost.</summary>
public readonly struct AddMovesFailedEvent : IEvent
{
    public bool IsConsumed => false;
}
