namespace Core.Gameplay;

/// <summary>The answer to the offer to continue.</summary>
public enum PlayOnDecision
{
    ContinueCoins = 0,
    ContinueRewarded = 1,
    ContinueIap = 2,
    Decline = 3,
    ToShop = 4,
}
