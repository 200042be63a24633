namespace Core.Gameplay;

/// <summary>How the player paid for going on.</summary>
public enum PlayOnPayment
{
    Coins = 0,
    Ad = 1,
    Iap = 2,
}
