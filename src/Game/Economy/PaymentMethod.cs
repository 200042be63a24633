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

public static class PaymentMethodExtensions
{
    /// <summary>The name under which it is reported.</summary>
    public static string ToContractString(this PaymentMethod payment) => payment switch
    {
        PaymentMethod.Iap => "iap",
        PaymentMethod.Coins => "coins",
        PaymentMethod.Ad => "ad",
        PaymentMethod.Auto => "auto",
        PaymentMethod.Admin => "admin",
        _ => "free",
    };
}
