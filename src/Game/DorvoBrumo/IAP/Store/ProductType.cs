namespace DorvoBrumo.IAP;

/// <summary>Whether a product is consumable, permanent, or a subscription.</summary>
public enum ProductType
{
    Consumable,
    NonConsumable,
    Subscription,
}
