/*
 * Maps payment methods to reported names; Free and any value without its own case become "free",
 * so a new method needs one.
 */
namespace Core.Economy;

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
