namespace Core.Gameplay;

/// <summary>How the player paid to continue.</summary>
public enum PlayOnPayment
{
    Coins = 0,
    Ad = 1,
    Iap = 2,
}
