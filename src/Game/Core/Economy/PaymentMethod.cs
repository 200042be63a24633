namespace Core.Economy;

public enum PaymentMethod
{
    /// <summary>Real money, in the store.</summary>
    Iap = 0,
    Coins = 1,

    /// <summary>Earned by watching an ad.</summary>
    Ad = 2,
    Free = 3,

    /// <summary>Done by the game itself: regenerated lives, expired minutes.</summary>
    Auto = 4,

    /// <summary>From the debug panel.</summary>
    Admin = 5,
}
