namespace Core.Events;

/// <summary>What brought the player more moves.</summary>
public enum MovesGrantSource
{
    CoinPlayOn = 0,

    /// <summary>Earned by watching an ad.</summary>
    Rewarded = 1,

    /// <summary>Part of an offer at the level's end.</summary>
    LevelEndOffer = 2,
}
