namespace DorvoBrumo.IAP;

/// <summary>A product that the game asks the store for. Title and price are for a store that has no listing of its own.</summary>
/// <param name="Title">A string key, or the text itself.</param>
public sealed record ProductDefinition(string Id, ProductType Type, string? Title = null, float PriceUsd = 0);

/// <summary>Whether a product is consumable, permanent, or a subscription.</summary>
public enum ProductType
{
    Consumable,
    NonConsumable,
    Subscription,
}
