namespace DorvoBrumo.IAP;

/// <summary>The store's listing of a product, in the player's language and currency.</summary>
public sealed record ProductMetadata(string? Title, string PriceString, decimal Price, string CurrencyCode);
